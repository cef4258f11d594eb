#pragma once

#include "zylui/Types.h"
#include "zylui/panels/ColorInterface.h"

namespace zylui::sharedui {

// The system's own window for choosing a colour. It can run again:
//
//     OS_ColorPicker picker;
//     picker.SetColor(background);
//     picker.RunModal();
//     if (picker.GetResponse() == OS_ColorPicker::kResponseOK)
//         background = picker.GetColorRGB();
class ZYLUI_API OS_ColorPicker : public ColorInterface {
public:
    enum Response : Long32 { kResponseCancel = 0, kResponseOK = 1 };

    static constexpr PointT<Long32> kCentered{-1, -1};

    OS_ColorPicker() = default;
    // The position is that of the window on the screen. The parent, if any, lies in its owner.
    OS_ColorPicker(PointT<Long32> const& position, drawbot::ColorRGBA const& initialColor,
        drawbot::ColorRGBA const& chosenColor, ui::UI_Node* parent);

    // ColorInterface
    drawbot::ColorRGBA GetColorRGB() const override { return mChosenColor; }
    void SetColor(drawbot::ColorRGBA const& color) override { mInitialColor = color; }

    virtual Response GetResponse() const { return mResponse; }
    virtual void RunModal(); // returns when people have chosen or given up

private:
    drawbot::ColorRGBA mInitialColor{1, 1, 1, 1};
    Response mResponse = kResponseCancel;
    drawbot::ColorRGBA mChosenColor{1, 1, 1, 1};
    ui::UI_Node* mParent = nullptr;
    PointT<Long32> mPosition = kCentered;
};

} // namespace zylui::sharedui
