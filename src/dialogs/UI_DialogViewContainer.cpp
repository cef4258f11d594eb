#include "zylui/dialogs/UI_DialogViewContainer.h"

#include "CommitFocusedNode.h"
#include "ui/PendingCharacter.h"
#include "ui/TabOrder.h"
#include "zylui/controls/UI_HotText.h"
#include "zylui/controls/UI_PictureButton.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/KeyboardFocus.h"

namespace zylui::ui {

using controls::UI_Button;
using controls::UI_ControlChangedMessage;
using zylcore::utility::HoldIfCounted;

namespace {

constexpr Flags<unsigned char> kNoModifiers;
constexpr wchar_t kEscape = 0x1B; // the character

bool IsReturn(KeyboardEvent const& event, Flags<unsigned char> modifiers)
{
    return event.CompareShortcut(kKeyCodeEnter, modifiers)
        || event.CompareShortcut(kKeyCodeNumEnter, modifiers);
}

bool TakesLines(controls::UI_TextEdit const& edit)
{
    return edit.IsMultiline() && !edit.GetFlags().IsSet(controls::kEditTextFlag_ReadOnly);
}

bool IsTabStop(UI_Node& node)
{
    return node.UI_IsEnabled() && node.UI_WantsKeyboardFocus()
        && node.UI_WantsKeyboardFocusFromAdvance() && node.UI_AreAllParentsVisible();
}

} // namespace

UI_DialogViewContainer::UI_DialogViewContainer(bool noBackground, bool doubleBuffered)
    : OS_ViewContainer(doubleBuffered)
    , mNoBackground(noBackground)
    , mKeyboardFilter(UI_NodeManager::Get(), this)
{
}

UI_DialogViewContainer::~UI_DialogViewContainer() = default;

// Buttons

void UI_DialogViewContainer::Connect(
    UI_Button& button, void (UI_DialogViewContainer::*handler)(UI_ControlChangedMessage*))
{
    button.NotifyWhenChanged(mHeard.Add(
        [this, handler](UI_ControlChangedMessage* message) { (this->*handler)(message); }));
}

void UI_DialogViewContainer::SetOkButton(boost::intrusive_ptr<UI_Button> button, bool connect)
{
    mOkButton = button;
    if (!button || !connect)
        return;
    Connect(*button, &UI_DialogViewContainer::OkButtonChanged);
    button->SetDefaultAppearance(true);
}

void UI_DialogViewContainer::SetCancelButton(boost::intrusive_ptr<UI_Button> button, bool connect)
{
    mCancelButton = button;
    if (button && connect)
        Connect(*button, &UI_DialogViewContainer::CancelButtonChanged);
}

void UI_DialogViewContainer::SetButtons(
    boost::intrusive_ptr<UI_Button> ok, boost::intrusive_ptr<UI_Button> cancel)
{
    SetOkButton(ok, true);
    SetCancelButton(cancel, true);
}

void UI_DialogViewContainer::OkButtonChanged(UI_ControlChangedMessage*)
{
    DefaultCloseOk();
}

void UI_DialogViewContainer::CancelButtonChanged(UI_ControlChangedMessage*)
{
    DefaultCloseCancel();
}

// Each child comes after what lies in it.
UI_Button* UI_DialogViewContainer::FindDefaultButton(UI_Container* container)
{
    for (std::size_t i = 0; i < container->ChildSize(); ++i) {
        boost::intrusive_ptr<UI_Node> const child = container->ChildGet(i);
        if (UI_Button* const inside = FindDefaultButton(child.get()))
            return inside;
        auto* const button = dynamic_cast<UI_Button*>(child.get());
        if (button && button->GetDefaultAppearance() && button->UI_IsEnabled()
            && button->UI_AreAllParentsVisible())
            return button;
    }
    return nullptr;
}

// The initial focus

// Return does the same as without a focus.
UI_Node* UI_DialogViewContainer::FindInitialFocus()
{
    auto const first = FindInTabOrder(kFocusForward, /*startIndex=*/-1, *this, IsTabStop);
    accessibility::Role role = accessibility::kRoleNone;
    if (first)
        first->Acc_GetRole(role);
    bool const isButton =
        role == accessibility::kRolePushButton || role == accessibility::kRoleLink;
    auto const* const edit = dynamic_cast<controls::UI_TextEdit const*>(first.get());
    if (first && !isButton && !(edit && (TakesLines(*edit) || !mTextEditReturnCloses)))
        return first.get();
    UI_Button* const defaultButton = FindDefaultButton(this);
    UI_Button* const button = defaultButton ? defaultButton : mOkButton.get();
    return button && button->UI_WantsKeyboardFocus() ? button : nullptr;
}

// Closing

void UI_DialogViewContainer::DefaultCloseOk()
{
    auto const keepAlive = HoldIfCounted(this);
    mResponse = kResponseOK;
    mCloseOkHandled = false;
    if (PostCloseCallback const callback = mPostClose)
        mCloseOkHandled = (*callback)(kResponseOK);
}

void UI_DialogViewContainer::DefaultCloseCancel()
{
    auto const keepAlive = HoldIfCounted(this);
    mResponse = kResponseCancel;
    mCloseCancelHandled = false;
    if (PostCloseCallback const callback = mPostClose)
        mCloseCancelHandled = (*callback)(kResponseCancel);
}

void UI_DialogViewContainer::UI_NodeChanged(NodeChange change)
{
    OS_ViewContainer::UI_NodeChanged(change);
    if (NotifyFunction const callback = mVisibilityChanged;
        callback && change == kNodeChangeVisibility)
        (*callback)();
}

void UI_DialogViewContainer::UI_SizeChanged(RectT<float> const& bounds)
{
    if (mDrawBorder)
        UI_InvalidateAll(); // it goes with the edges
    OS_ViewContainer::UI_SizeChanged(bounds);
}

// Keys

bool UI_DialogViewContainer::UI_WantsKeyboardFocus() const
{
    return true;
}

// Return begins a new line where there are many, and may be no more than the end of the editing.
bool UI_DialogViewContainer::IsForTextEdit(UI_Node* target, KeyboardEvent const& event) const
{
    auto const* const edit = FindParentNodeOfType<controls::UI_TextEdit>(target, true);
    if (!edit || !IsReturn(event, kNoModifiers))
        return false;
    return (TakesLines(*edit) && event.CompareCode(kKeyCodeEnter))
        || (!mTextEditReturnCloses && edit->UI_HasKeyboardFocus(false));
}

bool UI_DialogViewContainer::UI_DoPreKeyboardEvent(UI_Node* target, KeyboardEvent const& event)
{
    bool const isOurs =
        target == this || target == UI_GetParentNode() || target->UI_IsChildOf(*this);
    if (mPreventPreKeyboard || !isOurs || IsForTextEdit(target, event))
        return false;

    // A button with the focus may use the key itself; if not, it comes back on its way up.
    bool const isForButton = IsReturn(event, kNoModifiers)
        && (dynamic_cast<controls::UI_TextButton*>(target)
            || dynamic_cast<controls::UI_PictureButton*>(target));
    return !isForButton && UI_DoKeyboardEvent(target, event);
}

bool UI_DialogViewContainer::UI_DoKeyboardEvent(UI_Node* target, KeyboardEvent const& event)
{
    if (!event.IsActionKeyDown())
        return false;
    if (target->UI_DoAdvanceKeyboardFocus(target, event))
        return true;
    if (UI_NodeManager::Get()->IsBlockingDialogsFromStealingHotTextEditTextKeys()
        && (FindParentNodeOfType<controls::UI_HotText>(target, true)
            || FindParentNodeOfType<controls::UI_TextEdit>(target, true)))
        return false;
    if (IsReturn(event, mReturnWithAnyModifier ? event.GetModKey() : kNoModifiers))
        return HandleReturnKey(event);
    if (event.CompareShortcut(kKeyCodeEsc, kNoModifiers))
        return HandleEscapeKey(event);
    return false;
}

bool UI_DialogViewContainer::HandleReturnKey(KeyboardEvent const& event)
{
    auto const keepAlive = HoldIfCounted(this);
    UI_Button* const defaultButton = FindDefaultButton(this);
    boost::intrusive_ptr<UI_Button> const button(defaultButton ? defaultButton : mOkButton.get());
    if (button) {
        DropPendingCharacter(L'\r');
        auto const focused = HoldIfCounted(UI_GetKeyboardFocusLeafNode());
        CommitFocusedNode(kCommitChangeReason_Commit);
        if (button->UI_IsEnabled())
            button->PerformAction(true, event.GetModKey(), /*interactive=*/false);
        else if (focused)
            UI_RestoreFocus(*focused); // something is missing yet
    } else {
        OnReturnKey();
    }
    return true;
}

bool UI_DialogViewContainer::HandleEscapeKey(KeyboardEvent const& event)
{
    auto const keepAlive = HoldIfCounted(this);
    if (boost::intrusive_ptr<UI_Button> const button = mCancelButton) {
        DropPendingCharacter(kEscape);
        CommitFocusedNode(kCommitChangeReason_Cancel);
        button->PerformAction(true, event.GetModKey(), /*interactive=*/false);
    } else {
        OnEscapeKey();
    }
    return true;
}

void UI_DialogViewContainer::OnReturnKey()
{
    if (NotifyFunction const callback = mReturnKey) {
        DropPendingCharacter(L'\r');
        (*callback)();
    } else {
        DefaultCloseOk();
    }
}

void UI_DialogViewContainer::OnEscapeKey()
{
    if (NotifyFunction const callback = mEscapeKey) {
        DropPendingCharacter(kEscape);
        (*callback)();
    } else {
        DefaultCloseCancel();
    }
}

// Drawing

void UI_DialogViewContainer::UI_Draw(drawbot::Drawbot* drawbot) const
{
    // Without a background, that of the dialog behind it shows.
    UI_DispatchDrawFromRoot(mNoBackground ? GetColor(kColorWindow) : GetThemeColor(kColorWindow),
        drawbot, UI_GetDoubleBuffered());
    if (mDrawBorder)
        utils::DrawOutline(drawbot, UI_GetLocalRectF(false), GetThemeColor(kColorFrame),
            /*radius=*/0, utils::kAllEdges, /*width=*/1);
}

} // namespace zylui::ui
