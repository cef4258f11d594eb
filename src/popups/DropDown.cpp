#include "DropDown.h"

#include "PopupChoice.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

DropDown::DropDown(UI_Popup& popup, char const* windowID, ui::UI_Node& shown,
    DropDownWindow::CloseFunction const& close, bool hasFrame)
    : mPopup(popup)
    , mChoice(PopupChoice::Of(popup))
    , mMakeWindow([=, &popup, &shown] {
        return new DropDownWindow(popup, windowID, shown, close, hasFrame);
    })
{
}

DropDown::~DropDown()
{
    if (mWindow)
        mWindow->ForgetPopup();
}

void DropDown::Open(RectT<Long32> const& place, bool takesFocus)
{
    if (IsOpen())
        return mWindow->Open(place, takesFocus);
    if (mWindow && !mWindow->GetPlatformWindow())
        mWindow.reset(); // the system has destroyed it with the window around the popup
    if (!mWindow)
        mWindow = mMakeWindow();
    if (mPopup.IsEditingInPlace())
        mPopup.UI_LoseKeyboardFocus(); // the typing is a change of its own
    if ((mPopup.IsEditingInPlace() && mChoice.IsChanging()) || !mChoice.CanOpen())
        return; // as its owner wants
    mChoice.KeepAsKnown();
    mPopup.SetDownState(true);
    mWindow->Open(place, takesFocus);
    if (IsOpen()) // who lost the focus may have closed it
        mChoice.BeginChange();
}

void DropDown::Close(bool cancelled, bool takesFocus)
{
    auto const keepAlive = HoldIfCounted(&mPopup);
    if (mWindow && mWindow->Close())
        mChoice.HandleDropDownEnd(cancelled, takesFocus);
}

} // namespace zylui::controls
