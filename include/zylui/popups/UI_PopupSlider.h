#pragma once

#include "zylui/popups/UI_Popup.h"

namespace zylui::controls {

class DropDown;
class UI_Slider;

// A button that drops down a slider. The owner sets the slider up and follows it like any other.
//
//     mOpacity = new UI_PopupSlider(150, 16);
//     mOpacity->GetSlider()->NotifyWhenChangedInteractively(
//         Callback([this] { SetOpacity(mOpacity->GetValue()); })); // from 0 to 100 at first
//
// The slider stays open until people turn elsewhere or press Enter or Tab. A new value is one
// change of the button then. Escape cancels it, and the slider goes back to where it was.
class ZYLUI_API UI_PopupSlider : public UI_Popup {
public:
    UI_PopupSlider(int popupWidth, int popupHeight);
    ~UI_PopupSlider() override;

    boost::intrusive_ptr<UI_Slider> GetSlider() const;
    double GetValue() const; // of the slider

    // In node units, from the next opening on
    int GetPopupWidth() const { return mPopupWidth; }
    void SetPopupWidth(int width) { mPopupWidth = width; }
    int GetPopupHeight() const { return mPopupHeight; }
    void SetPopupHeight(int height) { mPopupHeight = height; }

    // Runs before each opening. A slider that it leaves without limits does not open.
    void SetPreCallback(boost::function<void()> const& function) { mPreCallback = function; }

    // AccessibleObject
    bool Acc_GetValue(UTF16String& value) const override; // of the slider

protected:
    // UI_Popup
    void DoPopupMenu(Flags<unsigned char> modifiers) override;

    void PopupWindowClosing(bool cancelled); // closes it, too
    void ItemHandledMouseEventFunction(ui::MouseEvent const& event);

private:
    class InnerSlider_;

    boost::intrusive_ptr<InnerSlider_> mSlider;
    int mPopupWidth;
    int mPopupHeight;
    boost::function<void()> mPreCallback;
    std::unique_ptr<DropDown> const mDropDown;
};

} // namespace zylui::controls
