/*
 * Turns a press on a colour picker's square or slider into one change that can be taken back. The
 * base class holds the picker's panel and its model from before, and tracks what was picked last.
 * The two subclasses add only the type of their view.
 */
#pragma once

#include "zylui/controls/ChangeCapture.h"
#include "zylui/panels/ColorPickerSliderView.h"
#include "zylui/panels/ColorPickerSquareView.h"

#include <optional>

namespace zylui::sharedui {

class UI_ColorPickerControlsContainer;

// Picks from a gradient of a colour picker until the release. The arrow keys move the marker
// meanwhile. The view must be in a picker.
class ZYLUI_API ColorPickerCapture_ : public controls::ChangeCapture {
public:
    ~ColorPickerCapture_() override;

    // PointerCapture
    void End() override;
    bool DoKeyboardEvent(ui::KeyboardEvent const& event) override;
    bool DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers) override;

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override;

protected:
    ColorPickerCapture_(ColorPickerGradientView* view, ui::MouseEvent const& press);

private:
    // ChangeCapture
    void RestoreValue_() override;

    ColorPickerGradientView& GetView_() const;
    void Pick_(PointT<float> const& point, Flags<unsigned char> modifiers);

    // Counted, so the panel lives as long as the capture, even if the view leaves it meanwhile.
    boost::intrusive_ptr<UI_ColorPickerControlsContainer> const mPanel;
    ColorPickerModel const mBefore;
    PointT<float> mPoint; // picked last
    // Until this is true, mPoint holds no pick, though its initial value could pass for one.
    bool mHasPicked = false;
    std::optional<ui::MouseEvent> mRelease; // that picks
};

class ZYLUI_API ColorPickerSquareCapture : public ColorPickerCapture_ {
public:
    ColorPickerSquareCapture(ColorPickerSquareView* view, ui::MouseEvent const& press)
        : ColorPickerCapture_(view, press)
    {
    }

    virtual boost::intrusive_ptr<ColorPickerSquareView> GetSquareView()
    {
        // The cast is unchecked and relies on the constructor taking only this kind of view.
        return static_cast<ColorPickerSquareView*>(GetNode().get());
    }
};

class ZYLUI_API ColorPickerSliderCapture : public ColorPickerCapture_ {
public:
    ColorPickerSliderCapture(ColorPickerSliderView* view, ui::MouseEvent const& press)
        : ColorPickerCapture_(view, press)
    {
    }

    virtual boost::intrusive_ptr<ColorPickerSliderView> GetSliderView()
    {
        // The plain pointer becomes a counted one again on return, so callers share in keeping the
        // view alive.
        return static_cast<ColorPickerSliderView*>(GetNode().get());
    }
};

} // namespace zylui::sharedui
