#include "DropDown.h"

#include "PopupChoice.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

DropDown::DropDown(UI_Popup& popup, MakeWindow const& makeWindow)
    : mPopup(popup)
    , mChoice(PopupChoice::Of(popup))
    , mMakeWindow(makeWindow)
{
}

DropDown::~DropDown()
{
    if (mWindow)
        mWindow->ForgetPopup_();
}

void DropDown::Open(RectT<Long32> const& place, bool takesFocus)
{
    if (IsOpen())
        return Fit(place);
    if (mWindow && !mWindow->GetPlatformWindow())
        mWindow.reset(); // the system has destroyed it with the window around the popup
    if (!mWindow)
        mWindow = mMakeWindow();
    mChoice.BeginToOpen();
    if (mPopup.IsEditingInPlace())
        mPopup.UI_LoseKeyboardFocus(); // the typing is a change of its own
    if ((mPopup.IsEditingInPlace() && mChoice.IsChanging()) || !mChoice.CanOpen())
        return; // as its owner wants
    mChoice.KeepAsKnown();
    mPopup.SetDownState(true);
    mWindow->Place_(place);
    mWindow->Open_(takesFocus);
    if (IsOpen()) // who lost the focus may have closed it
        mChoice.BeginChange();
}

void DropDown::Fit(RectT<Long32> const& place)
{
    if (mWindow)
        mWindow->Place_(place);
}

void DropDown::Close(bool cancelled, bool takesFocus)
{
    auto const keepAlive = HoldIfCounted(&mPopup);
    if (mWindow && mWindow->Close_())
        mChoice.HandleDropDownEnd(cancelled, takesFocus);
}

} // namespace zylui::controls
