#pragma once

#include "controls/ChangeCapture.h"
#include "zylui/panels/ColorPickerGradientView.h"

#include <optional>

namespace zylui::sharedui {

class UI_ColorPickerControlsContainer;

// Picks from a gradient until the release. The arrow keys move the marker meanwhile.
class ColorPickerCapture : public controls::ChangeCapture {
public:
    ColorPickerCapture(ColorPickerGradientView* view, UI_ColorPickerControlsContainer& panel,
        ui::MouseEvent const& press);
    ~ColorPickerCapture() override;

    // PointerCapture
    void End() override;
    bool DoKeyboardEvent(ui::KeyboardEvent const& event) override;
    bool DoCursor(PointT<float> const& position, Flags<unsigned char> modifiers) override;

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override;

private:
    void GiveValueBack() override;

    ColorPickerGradientView& GetView() const;
    void Pick(PointT<float> const& point, Flags<unsigned char> modifiers);

    boost::intrusive_ptr<UI_ColorPickerControlsContainer> const mPanel;
    ColorPickerModel const mBefore;
    PointT<float> mPoint; // picked last
    bool mHasPicked = false;
    std::optional<ui::MouseEvent> mRelease; // that picks
};

} // namespace zylui::sharedui
