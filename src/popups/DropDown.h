#pragma once

#include "DropDownWindow.h"

#include <functional>

namespace zylui::controls {

class PopupChoice;
class UI_Popup;

// What a popup opens in place of the menu: a window, made at the first opening, that shows a node.
// Each opening is one interactive change of the popup.
class DropDown {
public:
    DropDown(UI_Popup& popup, char const* windowID, ui::UI_Node& shown,
        DropDownWindow::CloseFunction const& close, bool hasFrame = false);
    ~DropDown();

    bool IsOpen() const { return mWindow && mWindow->IsOpen(); }
    bool IsOpening() const { return mWindow && mWindow->IsOpening(); }
    DropDownWindow& GetWindow() const { return *mWindow; } // once it has opened

    void Open(RectT<Long32> const& place, bool takesFocus); // an open one only moves
    void Close(bool cancelled, bool takesFocus);

protected:
    UI_Popup& mPopup;
    PopupChoice& mChoice;

private:
    std::function<DropDownWindow*()> const mMakeWindow;
    boost::intrusive_ptr<DropDownWindow> mWindow;
};

} // namespace zylui::controls
