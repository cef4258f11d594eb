#pragma once

#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/ui/UI_SubView.h"

#include <boost/function.hpp>
#include <boost/shared_ptr.hpp>

namespace zylui::sharedui {

// The new colour over the one that the picker was opened with, which a click brings back. A compact
// picker has room for the new one only.
class ZYLUI_API ColorPickerChipView : public ui::UI_SubView {
public:
    using ColorManageFunction = boost::shared_ptr<boost::function<void(drawbot::ColorRGBA&)>>;

    // The size is that of a compact picker.
    ColorPickerChipView(bool isCustomControl, float width, float height);

    void SetInitColor(drawbot::ColorRGBA const& color) { mInitColor = color; } // shows later
    void SetColor(drawbot::ColorRGBA const& color);

    float GetBorder() const { return 2; }
    int GetWidth() const { return 60; } // of a full picker's chip
    int GetHeight() const { return 68; }

    void InstallColorManageFunction(ColorManageFunction function); // for what is painted

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

    // AccessibleObject
    bool Acc_GetName(UTF16String& name) const override;

private:
    void DrawColor_(
        RectT<float> const& rect, drawbot::ColorRGBA color, drawbot::Drawbot* drawbot) const;

    drawbot::ColorRGBA mInitColor{0, 1};
    drawbot::ColorRGBA mNewColor{0, 1};
    ColorManageFunction mColorManage;
    bool const mIsCustomControl;
    PointT<float> const mSize;
};

} // namespace zylui::sharedui
