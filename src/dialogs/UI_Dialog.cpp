#include "zylui/dialogs/UI_Dialog.h"

#include "CommitFocusedNode.h"
#include "ui/FocusKeeper.h"
#include "zylcore/text/Convert.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/KeyboardFocus.h"
#include "zylui/ui/PrefManager.h"
#include "zylui/utility/WinConversions.h"

#include <boost/make_shared.hpp>

namespace zylui::ui {

using controls::UI_Button;
using zylcore::utility::HoldIfCounted;

namespace {

constexpr char kNoPlace[] = "UI_Dialog"; // the identifier of dialogs that are put anywhere

// What a dialog says is not lost because the window under it has been closed meanwhile.
DialogParent FindOpenParent(DialogParent const& parent)
{
    return !parent.window || IsWindow(parent.window) ? parent : GetActiveWindow();
}

} // namespace

UI_Dialog::UI_Dialog(drawbot::SupplierInterface const* supplier, UTF16String const& title,
    PointT<float> position, PointT<float> const& contentSize, bool resizable, DialogParent parent,
    bool center, bool frameless, bool themedBackground, bool doubleBuffered, ULong32 style,
    Flags<ULong32> const& flags, ViewContainerFactory const& factory)
    : OS_Dialog(title, position, contentSize, resizable, FindOpenParent(parent), center, frameless,
        themedBackground, doubleBuffered, style, flags, factory)
    , mSupplier(supplier)
    , mTitle(title)
{
    UI_SetNodeID(kNoPlace);
    mContainer =
        zylcore::utility::CheckedDynamicCast<UI_DialogViewContainer>(GetViewContainer().get());
    InstallThemeChangedFunction(mHeard.Add([this] { mContainer->UI_InvalidateAll(); }));
    mContainer->SetOnReturnKeyCallBack(mHeard.Add([this] { OnReturnKey(); }));
    mContainer->SetOnEscapeKeyCallBack(mHeard.Add([this] { OnEscapeKey(); }));
}

// Buttons

void UI_Dialog::SetOkButton(boost::intrusive_ptr<UI_Button> button)
{
    mContainer->SetButton_(UI_DialogViewContainer::kResponseOK, button,
        mHeard.Add([this] { PeopleAnswer_(UI_DialogViewContainer::kResponseOK); }));
}

void UI_Dialog::SetCancelButton(boost::intrusive_ptr<UI_Button> button)
{
    mContainer->SetButton_(UI_DialogViewContainer::kResponseCancel, button,
        mHeard.Add([this] { PeopleAnswer_(UI_DialogViewContainer::kResponseCancel); }));
}

void UI_Dialog::SetButtons(
    boost::intrusive_ptr<UI_Button> ok, boost::intrusive_ptr<UI_Button> cancel)
{
    SetOkButton(ok);
    SetCancelButton(cancel);
}

// Closing

void UI_Dialog::SetResponse(Response response)
{
    mContainer->SetResponse(response);
}

void UI_Dialog::Close_(Response response)
{
    if (IsClosed())
        return;
    auto const keepAlive = HoldIfCounted(this);
    SavePosition();
    try {
        if (mContainer->Ask_(response) && !IsClosed())
            PostClose();
    } catch (...) {
        bool const isModal = FocusKeeper::Get().GetModalWindow() == this;
        if (isModal && response == UI_DialogViewContainer::kResponseCancel)
            PostClose(); // or people could never go back to the program
        throw;
    }
}

void UI_Dialog::DefaultCloseOk()
{
    Close_(UI_DialogViewContainer::kResponseOK);
}

void UI_Dialog::DefaultCloseCancel()
{
    Close_(UI_DialogViewContainer::kResponseCancel);
}

void UI_Dialog::PeopleAnswer_(Response response)
{
    if (mContainer->IsOwnerAnswering_(response))
        return;
    if (response == UI_DialogViewContainer::kResponseOK)
        DefaultCloseOk();
    else
        DefaultCloseCancel();
}

// The container calls these when it has no button to press, and the window for a character that no
// key made.

void UI_Dialog::OnReturnKey()
{
    auto const keepAlive = HoldIfCounted(this);
    UI_Button const* const ok = mContainer->GetOkButton();
    if (ok && ok->UI_IsDisabled())
        return;
    if (CommitFocusedNode(kCommitChangeReason_Commit))
        PeopleAnswer_(UI_DialogViewContainer::kResponseOK);
}

void UI_Dialog::OnEscapeKey()
{
    auto const keepAlive = HoldIfCounted(this);
    if (auto const capture = UI_NodeManager::Get()->GetInputCapture())
        capture->Cancel();
    mContainer->NoteEscape_();
    PeopleAnswer_(UI_DialogViewContainer::kResponseCancel);
}

void UI_Dialog::OnCloseButton()
{
    UI_Button const* const cancel = mContainer->GetCancelButton();
    if (!cancel || !cancel->UI_IsDisabled())
        PeopleAnswer_(UI_DialogViewContainer::kResponseCancel);
}

// The place on the screen

bool UI_Dialog::HasPlaceOfItsOwn_() const
{
    return UI_GetNodeID() != kNoPlace && PrefManager::GetPrefManager();
}

void UI_Dialog::Position()
{
    RectT<Long32> rect = UI_GetGlobalStructureRect();
    if (HasPlaceOfItsOwn_()
        && PrefManager::GetPrefManager()->GetWindowPosition(
            zylcore::utility::UTF8to16(UI_GetNodeID()), rect)) {
        UI_SetGlobalStructureRect(rect);
        MoveIntoSight_();
    } else {
        Center();
    }
}

void UI_Dialog::SavePosition() const
{
    if (!HasPlaceOfItsOwn_() || !GetPlatformWindow())
        return;
    WINDOWPLACEMENT placement = {};
    placement.length = sizeof placement;
    bool const isMaximized =
        IsZoomed(GetPlatformWindow()) && GetWindowPlacement(GetPlatformWindow(), &placement);
    PrefManager::GetPrefManager()->SetWindowPosition(zylcore::utility::UTF8to16(UI_GetNodeID()),
        isMaximized ? utility::WINtoZYL(placement.rcNormalPosition) : UI_GetGlobalStructureRect());
}

// With that of its owner, say. The system has hidden it before.
void UI_Dialog::UI_DuringClose()
{
    if (mUse != Use_::None)
        SavePosition();
    OS_Dialog::UI_DuringClose();
}

// The focus

bool UI_Dialog::UI_GainKeyboardFocus(FocusChangeReason reason)
{
    bool const isFirst = std::exchange(mUse, Use_::HadFocus) != Use_::HadFocus;
    if (isFirst && !(mInitialFocus && mInitialFocus->UI_IsChildOf(*this)))
        mInitialFocus = mContainer->FindInitialFocus_();
    auto const first = std::exchange(mInitialFocus, nullptr);
    if (!first || !first->UI_IsChildOf(*this))
        return OS_Dialog::UI_GainKeyboardFocus(reason);
    if (!first->UI_IsDisabled() && first->UI_WantsKeyboardFocus()
        && first->UI_AreAllParentsVisible())
        return first->UI_GainKeyboardFocus(reason);
    return UI_AdvanceFocus(true, first->UI_GetIndex(), first->UI_GetParentContainer());
}

void UI_Dialog::UI_NodeChanged(NodeChange change)
{
    OS_Dialog::UI_NodeChanged(change);
    if (UI_IsShown()) {
        mUse = std::max(mUse, Use_::Shown);
        return;
    }
    UI_NodeManager* const manager = UI_NodeManager::Get();
    if (std::exchange(mUse, Use_::None) == Use_::HadFocus
        && manager) // what opens again begins anew
        manager->ReplaceWindowFocusNode(this, nullptr, /*includeDescendants=*/true);
}

// Drawing and reading aloud

drawbot::SupplierInterface const* UI_Dialog::UI_GetDrawSupplier() const
{
    // Its parent may be in no window, and have none.
    return mSupplier ? mSupplier : UI_NodeManager::GetConst()->GetOSDrawSupplier();
}

void UI_Dialog::UI_SetTitle(UTF16String const& title)
{
    mTitle = title;
    OS_Dialog::UI_SetTitle(title);
}

bool UI_Dialog::Acc_GetName(UTF16String& name) const
{
    name = mTitle;
    return true;
}

bool UI_Dialog::Acc_GetRole(accessibility::Role& role) const
{
    role = accessibility::kRoleDialog;
    return true;
}

} // namespace zylui::ui
