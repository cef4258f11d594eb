#pragma once

#include "zylui/popups/DropDownWindow.h"

#include <functional>

namespace zylui::controls {

class PopupChoice;
class UI_Popup;

// What a popup opens in place of the menu: a window, made at the first opening, that shows a node.
// Each opening is one interactive change of the popup.
class DropDown {
public:
    using MakeWindow = std::function<DropDownWindow*()>;

    DropDown(UI_Popup& popup, MakeWindow const& makeWindow);
    ~DropDown();

    bool IsOpen() const { return mWindow && mWindow->IsOpen_(); }
    DropDownWindow& GetWindow() const { return *mWindow; } // once it has opened

    void Open(RectT<Long32> const& place, bool takesFocus); // an open one only moves
    void Fit(RectT<Long32> const& place); // moves it, also while it is closed
    void Close(bool cancelled, bool takesFocus);

protected:
    UI_Popup& mPopup;
    PopupChoice& mChoice;

private:
    MakeWindow const mMakeWindow;
    boost::intrusive_ptr<DropDownWindow> mWindow;
};

} // namespace zylui::controls
