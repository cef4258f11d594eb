#include "zylui/dialogs/UI_DialogViewContainer.h"

#include "CommitFocusedNode.h"
#include "ui/AnsweringPeople.h"
#include "ui/FocusKeeper.h"
#include "ui/OpenerWatch.h"
#include "ui/PendingCharacter.h"
#include "ui/TabOrder.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/controls/UI_HotText.h"
#include "zylui/controls/UI_PictureButton.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/OS_Dialog.h"

namespace zylui::ui {

using controls::UI_Button;
using zylcore::utility::HoldIfCounted;

namespace {

constexpr Flags<unsigned char> kNoModifiers;
constexpr wchar_t kEscape = 0x1B; // the character

bool IsReturn(KeyboardEvent const& event, Flags<unsigned char> modifiers)
{
    return event.CompareShortcut(kKeyCodeEnter, modifiers)
        || event.CompareShortcut(kKeyCodeNumEnter, modifiers);
}

bool AcceptsLines(controls::UI_TextEdit const& edit)
{
    return edit.IsMultiline() && !edit.GetFlags().IsSet(controls::kEditTextFlag_ReadOnly);
}

constexpr unsigned char GetBit(UI_DialogViewContainer::Response response)
{
    return static_cast<unsigned char>(1 << response);
}

// Some leave the keys to the control that opened them.
bool HasOpenPopup(UI_Node const& node)
{
    auto const& openers = popupNews.openers;
    return std::any_of(openers.begin(), openers.end(), [&node](UI_Node const* opener) {
        return opener && Concerns(&node, opener, /*includeDescendants=*/true);
    });
}

} // namespace

UI_DialogViewContainer::UI_DialogViewContainer(bool noBackground, bool doubleBuffered)
    : OS_ViewContainer(doubleBuffered)
    , mNoBackground(noBackground)
    , mKeyboardFilter(UI_NodeManager::Get(), this)
{
}

// Buttons

void UI_DialogViewContainer::SetButton_(
    Response answer, boost::intrusive_ptr<UI_Button> const& button, MessageCallback const& pressed)
{
    (answer == kResponseOK ? mOkButton : mCancelButton) = button;
    if (button && answer == kResponseCancel)
        button->SetChangeFocusOnClick(false); // nor does Escape
    if (!button || !pressed)
        return;
    Connections& presses = mPresses[{button.get(), answer}];
    presses.Clear(); // one press asks once
    button->NotifyWhenChanged(presses.Add(pressed));
    if (answer == kResponseOK)
        button->SetDefaultAppearance(true);
    else
        button->NotifyWhenChanged(presses.Add([this] { TakeBackInPalette_(); }));
}

void UI_DialogViewContainer::SetOkButton(boost::intrusive_ptr<UI_Button> button, bool connect)
{
    SetButton_(kResponseOK, button,
        connect ? MessageCallback(Callback([this] { DefaultCloseOk(); })) : nullptr);
}

void UI_DialogViewContainer::SetCancelButton(boost::intrusive_ptr<UI_Button> button, bool connect)
{
    SetButton_(kResponseCancel, button,
        connect ? MessageCallback(Callback([this] { DefaultCloseCancel(); })) : nullptr);
}

void UI_DialogViewContainer::SetButtons(
    boost::intrusive_ptr<UI_Button> ok, boost::intrusive_ptr<UI_Button> cancel)
{
    SetOkButton(ok, true);
    SetCancelButton(cancel, true);
}

UI_Button* UI_DialogViewContainer::FindOkButton_()
{
    UI_Button* const button = FindDefaultButton(this);
    return button ? button : mOkButton.get();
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

// People type at once. Where a button comes first, Return does the same as without a focus.
UI_Node* UI_DialogViewContainer::FindInitialFocus_()
{
    auto const first = FindInTabOrder(kFocusForward, /*startIndex=*/-1, *this, IsTabStop);
    accessibility::Role role = accessibility::kRoleNone;
    if (first)
        first->Acc_GetRole(role);
    bool const isButton =
        role == accessibility::kRolePushButton || role == accessibility::kRoleLink;
    if (first && !isButton)
        return first.get();
    UI_Button* const button = FindOkButton_();
    return button && button->UI_WantsKeyboardFocus() ? button : nullptr;
}

// Closing

bool UI_DialogViewContainer::IsOwnerAnswering_(Response response) const
{
    return mAsked.IsSet(GetBit(response));
}

bool UI_DialogViewContainer::Ask_(Response response)
{
    auto const keepAlive = HoldIfCounted(this);
    PostCloseCallback const callback = mPostClose;
    mResponse = response;
    if (response == kResponseOK)
        mLastKey = response;
    if (IsOwnerAnswering_(response))
        return true; // he closes it by himself
    mHandled[response] = false;
    mAsked.Set(GetBit(response));
    zylcore::utility::ScAtEnd const answered([this, response] { mAsked.Clear(GetBit(response)); });
    mHandled[response] = CallFunction(callback, response);
    return !mHandled[response];
}

void UI_DialogViewContainer::UI_NodeChanged(NodeChange change)
{
    OS_ViewContainer::UI_NodeChanged(change);
    if (change == kNodeChangeVisibility)
        CallFunction(mVisibilityChanged);
}

void UI_DialogViewContainer::UI_SizeChanged(RectT<float> const& bounds)
{
    if (mDrawBorder)
        UI_InvalidateAll(); // it goes with the edges
    OS_ViewContainer::UI_SizeChanged(bounds);
}

// Keys

// Return begins a new line where there are many, and may be no more than the end of the editing.
bool UI_DialogViewContainer::IsForTextEdit_(UI_Node* target, KeyboardEvent const& event) const
{
    auto const* const edit = FindParentNodeOfType<controls::UI_TextEdit>(target, true);
    if (!edit || !IsReturn(event, kNoModifiers))
        return false;
    return (AcceptsLines(*edit) && event.CompareCode(kKeyCodeEnter))
        || (!mTextEditReturnCloses && edit->UI_HasKeyboardFocus(false));
}

// Return and Escape answer the dialog, whichever control has the focus. Only buttons may take
// Return first, and who has a popup open both.
bool UI_DialogViewContainer::UI_DoPreKeyboardEvent(UI_Node* target, KeyboardEvent const& event)
{
    bool const isOurs =
        target == this || target == UI_GetParentNode() || target->UI_IsChildOf(*this);
    if (isOurs && event.IsActionKeyDown() && !event.IsRepeat())
        mLastKey = kResponseNone;
    bool const isForButton = IsReturn(event, kNoModifiers)
        && (dynamic_cast<controls::UI_TextButton*>(target)
            || dynamic_cast<controls::UI_PictureButton*>(target));
    if (mPreventPreKeyboard || !isOurs || isForButton || HasOpenPopup(*target)
        || IsForTextEdit_(target, event))
        return false; // it comes here on its way up
    return UI_DoKeyboardEvent(target, event);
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
        return Answer_(kResponseOK, target, event);
    if (!event.CompareShortcut(kKeyCodeEsc, kNoModifiers))
        return false;
    bool closesPopup = false;
    popupNews.escapeInDialog.Tell(*this, closesPopup);
    return closesPopup || Answer_(kResponseCancel, target, event);
}

// The one way of Return and Escape. What people typed is told before the owner hears of an OK, and
// taken back when the dialog ends by an Escape. If it stays, people go on where they were, but for
// an Escape in a palette: that asks nothing, and so takes back what they type.
bool UI_DialogViewContainer::Answer_(Response answer, UI_Node* focused, KeyboardEvent const& event)
{
    auto const keepAlive = HoldIfCounted(this);
    auto const keepFocusedAlive = HoldIfCounted(focused);
    if (!event.IsRepeat()) { // of a press that had its effect, maybe in another window
        mLastKey = answer;
        zylcore::config::ErrorManager::Get().Run([&] { Press_(answer, event.GetModKey()); });
    }
    bool const hasEnded = !event.IsRepeat() && mLastKey == kResponseNone;
    if (hasEnded)
        return true;
    UI_Node const* const now = UI_GetKeyboardFocusLeafNode();
    if (!now || focused->UI_IsChildOf(*now))
        FocusKeeper::Get().ReturnTo(*focused);
    if (answer == kResponseCancel && !event.IsRepeat() && UI_GetKeyboardFocusLeafNode() == focused)
        TakeBackInPalette_();
    return true;
}

void UI_DialogViewContainer::TakeBackInPalette_()
{
    UI_Node const* const focused = UI_GetKeyboardFocusLeafNode();
    bool const isQuestion = FocusKeeper::Get().GetModalWindow() == UI_GetRootNode();
    if (!isQuestion && focused && focused->UI_IsChildOf(*this) && UI_TextEditControlHasFocus())
        CommitFocusedNode(kCommitChangeReason_Cancel);
}

void UI_DialogViewContainer::Press_(Response answer, Flags<unsigned char> modifiers)
{
    bool const accepts = answer == kResponseOK;
    boost::intrusive_ptr<UI_Button> const button(accepts ? FindOkButton_() : mCancelButton.get());
    NotifyFunction const callback = accepts ? mReturnKey : mEscapeKey;
    bool const isHeard = callback && *callback;
    // Where nobody asked to be called, the dialog itself hears of it. Else the character tells it.
    bool const isForDialog = !button && !isHeard && !mPostClose;
    auto* const dialog = isForDialog ? dynamic_cast<OS_Dialog*>(UI_GetParentNode()) : nullptr;
    auto const keepDialogAlive = HoldIfCounted(dialog);
    if (button || isHeard || dialog)
        DiscardPendingCharacter(accepts ? L'\r' : kEscape);
    if (!button && isHeard)
        CallFunction(callback); // which also ends what people are changing
    else if (accepts && !CommitFocusedNode(kCommitChangeReason_Commit))
        return;
    else if (!button)
        Ask_(answer);
    else if (!accepts || button->UI_AreAllParentsVisible())
        button->PerformAction(true, modifiers, /*interactive=*/false);
    if (dialog)
        accepts ? dialog->OnReturnKey() : dialog->OnEscapeKey();
}

// A press on OK or Cancel is what Return or Escape is: people stay in a text that is refused, and
// nobody hears of one that they give up. With a Cancel button, so is the close box.
UI_Node::PressWhileTyping UI_DialogViewContainer::UI_DoPressWhileTyping(UI_Node* target)
{
    auto const isOn = [=](UI_Button const* button) {
        return button && Concerns(target, button, /*includeDescendants=*/true);
    };
    if (isOn(mCancelButton.get()) || (mCancelButton && target == UI_GetRootNode())) {
        NoteEscape_();
        return kPressGivesUpTyping;
    }
    if (!isOn(FindOkButton_()) && !isOn(mOkButton.get()))
        return OS_ViewContainer::UI_DoPressWhileTyping(target);
    ScAnswering const answering(/*isKey=*/true);
    return CommitFocusedNode(kCommitChangeReason_Commit) ? kPressEndsTyping : kPressIsOver;
}

void UI_DialogViewContainer::DialogEnds_()
{
    UI_Node const* const focused = UI_GetKeyboardFocusLeafNode();
    if (std::exchange(mLastKey, kResponseNone) == kResponseCancel && focused
        && focused->UI_IsChildOf(*this))
        CommitFocusedNode(kCommitChangeReason_Cancel);
}

// Drawing

void UI_DialogViewContainer::UI_Draw(drawbot::Drawbot* drawbot) const
{
    auto* const dialog = dynamic_cast<OS_Dialog*>(UI_GetWindow(GetParent(GetPlatformWindow())));
    if (mNoBackground && dialog) {
        dialog->PaintBehind_(drawbot->GetSurface());
        UI_DispatchDrawFromRoot(drawbot::ColorRGBA(0, 0), drawbot,
            /*throughIntermediateSurface=*/false); // which would hide that
    } else {
        UI_DispatchDrawFromRoot(
            mNoBackground ? GetColor(kColorWindow) : GetThemeColor(kColorWindow), drawbot,
            UI_GetDoubleBuffered());
    }
    if (mDrawBorder)
        utils::DrawOutline(drawbot, UI_GetLocalRectF(false), GetThemeColor(kColorFrame),
            /*radius=*/0, utils::kAllEdges, /*width=*/1);
}

} // namespace zylui::ui
