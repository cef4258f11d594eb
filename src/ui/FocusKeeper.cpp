#include "FocusKeeper.h"

#include "GetNativeWindow.h"
#include "ModalOwners.h"
#include "Routing.h"
#include "controls/ItemsMadeAnew.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/OS_EditTextItem_WIN.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/KeyboardFocus.h"

#include <algorithm>
#include <utility>

namespace zylui::ui {

using zylcore::utility::HoldIfCounted;

bool Concerns(UI_Node const* kept, UI_Node const* node, bool includeDescendants)
{
    return kept && (kept == node || (includeDescendants && kept->UI_IsChildOf(*node)));
}

void Haven::Replace(UI_Node const* node, UI_Node* replacement, bool includeDescendants)
{
    if (!Concerns(mNode.Get(), node, includeDescendants))
        return;
    for (UI_Node* out = mNode.Get(); out != replacement && out; out = out->UI_GetParentNode())
        mOut.emplace_back(out);
    if (!replacement)
        mOut.clear();
    mNode = replacement;
}

bool Haven::StandsFor(UI_Node const* node) const
{
    return std::any_of(
        mOut.begin(), mOut.end(), [=](auto const& out) { return node && out.Get() == node; });
}

void Haven::PutBack(UI_Node const& node)
{
    auto const isBack = [&](WeakNode<UI_Node> const& out) {
        return Concerns(out.Get(), &node, /*includeDescendants=*/true) && IsInATree(*out.Get())
            && mNode && out->UI_GetRootNode() == mNode->UI_GetRootNode();
    };
    auto const back = std::find_if(mOut.begin(), mOut.end(), isBack);
    if (back == mOut.end())
        return;
    mNode = *back;
    mOut.erase(back, mOut.end());
}

FocusKeeper& FocusKeeper::Get()
{
    static auto& keeper = *new FocusKeeper;
    return keeper;
}

void FocusKeeper::MoveTo(UI_Node* leaf)
{
    UI_Node const* const window = leaf ? leaf->UI_GetRootNode() : nullptr;
    if (leaf)
        Remember();
    mByWindow.erase(window);
    mNow = {{mNow.leaf}, leaf};
    ++mMoves;
}

void FocusKeeper::SetGap(UI_Node* parent, int index)
{
    mNow.gapParent = parent;
    mNow.gapIndex = index;
}

namespace {

// While the window is hidden, nothing in it is visible, and all may have the focus.
bool IsUsable(UI_Node& node)
{
    return node.UI_IsEnabled()
        && (node.UI_GetRootNode()->UI_IsHidden() || node.UI_AreAllParentsVisible());
}

// Whether people typed in the node. A control of which that is a part, such as a slider with a
// field, stands for it, and a list in which it lies does not: there is more than controls between.
bool StandsFor(UI_Node const& node, FocusKeeper::Typed const& typed)
{
    UI_Node const* part = typed.control.Get();
    if (part && node.UI_IsChildOf(*part))
        return Concerns(typed.caret.Get(), &node, /*includeDescendants=*/true);
    while (part && part != &node)
        part = dynamic_cast<controls::UI_ControlView const*>(part->UI_GetParentNode());
    return part != nullptr;
}

} // namespace

// Gives the focus back to the leaf, and restores the place from which Tab goes on.
void FocusKeeper::ReturnTo(Left const& left)
{
    TabStart const start = left;
    UI_Node* const leaf = left.leaf.Get();
    auto const keepAlive = HoldIfCounted(leaf);
    ReturnTo(*leaf);

    // Focus handlers may have taken out the other nodes of the place.
    auto const isThere = [](UI_Node* node) { return !node || IsInATree(*node); };
    // When the leaf did not want the focus, a node around it has it, or none.
    bool const isBack = !mNow.leaf || Concerns(leaf, mNow.leaf, /*includeDescendants=*/true);
    if (isBack && isThere(start.previous.Get()) && isThere(start.gapParent.Get()))
        mNow = {start, mNow.leaf};
}

// Who ends the typing in a text that is at its end, such as to save each result, brings nobody
// back.
void FocusKeeper::ReturnTo(UI_Node& leaf)
{
    auto const closed = FindClosed(&leaf);
    if (std::count(mEnding.begin(), mEnding.end(), &leaf) > 0)
        AddTyping(*FindParentNodeOfType<controls::OS_EditText>(&leaf, false)->GetNode());
    else if (closed != mClosed.end())
        return GoOn(*closed);
    GiveTo(leaf);
}

void FocusKeeper::GiveTo(UI_Node& leaf)
{
    auto const keepAlive = HoldIfCounted(&leaf);
    if (!IsInATree(leaf))
        return;
    if (IsUsable(leaf)) {
        // UI_GainKeyboardFocus() might give it to a field in the node or to a node around.
        leaf.UI_TakeKeyboardFocus(kFocusRestored);
        return;
    }
    // When the leaf is in a field that a control shows only while people type, the control gets the
    // focus.
    for (UI_Node* around = leaf.UI_GetParentNode(); around; around = around->UI_GetParentNode()) {
        if (!around->UI_WantsKeyboardFocusFromAdvance() || !around->UI_WantsKeyboardFocus())
            continue;
        if (IsUsable(*around)) {
            around->UI_GainKeyboardFocus(kFocusRestored);
            return;
        }
    }
    if (UI_Container* const container = leaf.UI_GetParentContainer())
        UI_AdvanceFocus(true, leaf.UI_GetIndex(), container);
}

// Windows

HWND FocusKeeper::GetWindow() const
{
    HWND const active = GetActiveWindow();
    if (!active)
        return mUsed.empty() ? nullptr : mUsed.back();
    OS_Window const* window = OS_Window::UI_GetWindow(active);
    if (!window && mNow.leaf) // in a panel that lies in a window of the host's own
        window = dynamic_cast<OS_Window const*>(mNow.leaf->UI_GetRootNode());
    while (window && window->GetOwner())
        window = OS_Window::UI_GetWindow(window->GetOwner()->GetPlatformWindow(false));
    return window ? window->GetPlatformWindow() : active;
}

HWND FocusKeeper::FindLastUsed(HWND except) const
{
    auto const last = std::find_if(mUsed.rbegin(), mUsed.rend(),
        [=](HWND window) { return window != except && FindUsableWindow(window) == window; });
    return last == mUsed.rend() ? nullptr : *last;
}

void FocusKeeper::Activate(HWND window)
{
    HWND const outermost = GetOutermostWindow(window);
    SetActiveWindow(outermost);
    OS_Window* const node = OS_Window::UI_GetWindow(window);
    if (!GetActiveWindow())
        NoteUse(window);
    else if (node && GetActiveWindow() == outermost)
        Welcome(*node); // when it was active, or lies in a window of the host's own
}

// People come back from a popup to the window that it belongs to.
void FocusKeeper::NoteUse(HWND window)
{
    OS_Window const* const node = OS_Window::UI_GetWindow(window);
    if (!node || node->GetOwner())
        return;
    mUsed.erase(std::remove_if(mUsed.begin(), mUsed.end(),
                    [=](HWND used) { return used == window || !IsWindow(used); }),
        mUsed.end());
    mUsed.push_back(window);
}

void FocusKeeper::Welcome(UI_Node& window)
{
    if (window.UI_HasKeyboardFocus(/*leafOnly=*/false))
        return;
    UI_Node const* const before = mNow.leaf;
    auto const found = mByWindow.find(&window);
    Left const left = found == mByWindow.end() ? Left() : found->second;
    if (left.leaf.Get())
        ReturnTo(left);
    // When a focus handler led people on, such as to a dialog, they stay there.
    if (!mNow.leaf || mNow.leaf == before)
        window.UI_GainKeyboardFocus(kFocusRestored);
    if (!left.interrupted.IsAnywhere() || !window.UI_HasKeyboardFocus(/*leafOnly=*/false))
        return;
    KeepInterrupted(left.interrupted);
    UI_Node* const control = left.interrupted.control.Get();
    if (control && control->UI_GetRootNode() == &window)
        ResumeIn(*control);
}

void FocusKeeper::Remember()
{
    if (mNow.leaf && IsInATree(*mNow.leaf)) // else the node that was taken out counts as a window
        mByWindow[mNow.leaf->UI_GetRootNode()] = {
            mNow, mNow.leaf, IsInterrupted() ? mInterrupted.place : Typed()};
}

// Typing

bool FocusKeeper::ReturnsTo(UI_Node const& node) const
{
    return std::any_of(mByWindow.begin(), mByWindow.end(), [&](auto const& entry) {
        return Concerns(entry.second.leaf.Get(), &node, /*includeDescendants=*/true);
    });
}

bool FocusKeeper::IsTyping(UI_Node const& text) const
{
    return std::any_of(
        mTyping.begin(), mTyping.end(), [&](auto const& edited) { return edited.Get() == &text; });
}

bool FocusKeeper::AddTyping(UI_Node& text)
{
    if (IsTyping(text))
        return true;
    mTyping.emplace_back(&text);
    return false;
}

bool FocusKeeper::KeepTyping(UI_Node const& text)
{
    if (!ReturnsTo(text))
        ForgetTyping(text);
    return IsTyping(text);
}

void FocusKeeper::ForgetTyping(UI_Node const& text)
{
    auto const isText = [&](auto const& edited) { return edited.Get() == &text; };
    mTyping.erase(std::remove_if(mTyping.begin(), mTyping.end(), isText), mTyping.end());
}

void FocusKeeper::EndTyping(UI_Node const* node)
{
    auto const isOver = [&](WeakNode<UI_Node> const& text) {
        return !text || (node && Concerns(text.Get(), node, /*includeDescendants=*/true))
            || !(text->UI_HasKeyboardFocus(false) || ReturnsTo(*text.Get()));
    };
    // ReportFocusLost() tells the owner, who may change the list, so each search begins anew.
    for (;;) {
        auto const ended = std::find_if(mTyping.begin(), mTyping.end(), isOver);
        if (ended == mTyping.end())
            return;
        auto const text = HoldIfCounted(ended->Get());
        mTyping.erase(ended);
        if (text)
            dynamic_cast<controls::OS_EditText&>(*text).ReportFocusLost();
    }
}

bool FocusKeeper::IsEnding(Typed const& typed) const
{
    return std::count(mEnding.begin(), mEnding.end(), typed.caret.Get()) > 0;
}

void FocusKeeper::TellEnd(Typed const& typed, std::function<void()> const& tell)
{
    auto const isOutdated = [&](Typed const& left) {
        return !left.control || left.caret.Get() == typed.caret.Get();
    };
    mLeft.erase(std::remove_if(mLeft.begin(), mLeft.end(), isOutdated), mLeft.end());
    mLeft.push_back(typed);
    mEnding.push_back(typed.caret.Get());
    zylcore::utility::ScAtEnd const told([this] { mEnding.pop_back(); });
    tell();
}

// Nobody else may have moved the focus meanwhile.
bool FocusKeeper::IsInterrupted() const
{
    return mInterrupted.place.IsAnywhere() && mInterrupted.moves == mMoves;
}

bool FocusKeeper::IsLost(UI_Node const* pressed) const
{
    UI_Node const* const place = mInterrupted.place.control.Get();
    return pressed ? !pressed->UI_IsEnabled()
                   : !mNow.leaf || (place && place->UI_IsChildOf(*mNow.leaf));
}

void FocusKeeper::Interrupt(std::function<void()> const& moveOn)
{
    Left const before = {mNow, mNow.leaf};
    WeakNode<UI_Node> const leaf = mNow.leaf;
    // One control after the other may be disabled.
    bool const isNext = IsInterrupted();
    Typed const first = isNext ? mInterrupted.place : Typed();
    Selecting selecting = isNext ? mInterrupted.selecting : Selecting();
    if (auto const* const text = dynamic_cast<controls::OS_EditTextItem_WIN*>(leaf.Get());
        text && !isNext) {
        auto const [anchor, caret] = text->GetAnchorAndCaret();
        HWND const window = text->GetPlatformWindow();
        selecting = {caret < anchor, GetCapture() == window ? window : nullptr};
    }
    {
        zylcore::utility::ScAtEnd const interrupted(
            [this, outer = std::exchange(mInterrupting, leaf)] { mInterrupting = outer; });
        moveOn();
    }
    auto const closed = FindClosed(leaf.Get()); // whose control opens it again
    KeepInterrupted(first.control     ? first
            : closed != mClosed.end() ? *closed
                                      : Typed{leaf, leaf, [=] { ReturnTo(before); }},
        selecting);
}

bool FocusKeeper::IsInterrupting(UI_Node const& node) const
{
    return Concerns(mInterrupting.Get(), &node, /*includeDescendants=*/true);
}

void FocusKeeper::CallWhenLeft(
    UI_Node& node, std::function<bool()> const& isBack, std::function<void()> const& call) const
{
    if (!IsInterrupting(node))
        return call();
    zylcore::threads::AsyncCallFromMainThread([left = WeakNode<UI_Node>(&node), isBack, call] {
        if (left && !isBack())
            call();
    });
}

bool FocusKeeper::HasInterrupted(UI_Node const& node) const
{
    return IsInterrupted()
        && Concerns(mInterrupted.place.control.Get(), &node, /*includeDescendants=*/true);
}

void FocusKeeper::KeepInterrupted(Typed const& place, Selecting const& selecting)
{
    mInterrupted = {
        place, mMoves, utility::CurrentTime(), utility::OS_Time::GetLastMessageTime(), selecting};
}

// Here, and in windows that people left for a message in the middle
template <class Change> void FocusKeeper::ForEachInterrupted(Change const& change)
{
    change(mInterrupted.place);
    for (auto& [window, left] : mByWindow)
        change(left.interrupted);
}

void FocusKeeper::ResumeIn(UI_Node const& node)
{
    UI_Node* place = mInterrupted.place.control.Get();
    bool const isGone = mInterrupted.place.around && (!place || !IsInATree(*place));
    if (isGone)
        place = mInterrupted.place.around.Get();
    if (!Concerns(place, &node, /*includeDescendants=*/true) || !IsInterrupted()
        || !place->UI_IsEnabled() || !place->UI_AreAllParentsVisible())
        return;
    // Later people have seen that a button has the keys no more, and press them for something else.
    bool const isSameMoment = utility::OS_Time::GetLastMessageTime() - mInterrupted.message == 0;
    if (!isSameMoment && dynamic_cast<controls::UI_Button*>(mInterrupted.place.caret.Get()))
        return;
    if (isGone) {
        auto const keepAlive = HoldIfCounted(place);
        controls::GoOnAtNewItems(); // one of which may stand for it
        if (IsInterrupted()) {
            mInterrupted.place = {};
            place->UI_GainKeyboardFocus(kFocusRestored);
        }
        return;
    }
    Selecting const selecting = mInterrupted.selecting;
    GoOn(std::exchange(mInterrupted.place, {}));
    auto* const text = dynamic_cast<controls::OS_EditTextItem_WIN*>(mNow.leaf);
    if (!text)
        return;
    if (auto const [start, end] = text->GetSelection(); selecting.isBackwards)
        text->SetSelection({end, start});
    if (selecting.holder && utility::GetRecentEventMouseButtonState())
        text->GoOnWithPress(selecting.holder);
}

void FocusKeeper::HandlePress(UI_Node& window, UI_Node const* pressed)
{
    if (IsInterrupted() && IsLost(pressed))
        return;
    mInterrupted = {};
    auto const isOver = [&](Typed const& typed) {
        UI_Node* const control = typed.control.Get();
        return !control
            || (control->UI_GetRootNode() == window.UI_GetRootNode() && !IsEnding(typed));
    };
    mLeft.erase(std::remove_if(mLeft.begin(), mLeft.end(), isOver), mLeft.end());
}

// Who works with shortcuts meanwhile is no longer at the field.
bool FocusKeeper::HandleKey(
    UI_Node& window, KeyboardEvent const& event, std::function<bool()> const& dispatch)
{
    if (!event.IsActionKeyDown())
        return dispatch();
    HandlePress(window, /*pressed=*/nullptr);
    auto const before = mInterrupted.moves;
    bool const isUsed = dispatch();
    if (isUsed && mInterrupted.moves == before && !event.CompareCode(kKeyCodeTab))
        mInterrupted = {};
    return isUsed;
}

bool FocusKeeper::SendBack(UI_Node const& node)
{
    if (IsTypingIn(node))
        return true;
    auto const last = std::find_if(
        mLeft.rbegin(), mLeft.rend(), [&](Typed const& typed) { return StandsFor(node, typed); });
    if (last == mLeft.rend())
        return false;
    GoOn(*last);
    return true;
}

// Who hears of the end types no more.
controls::UI_TextEdit* FocusKeeper::FindTypingField() const
{
    bool const isTyping = UI_Node::UI_TextEditControlHasFocus()
        && std::count(mEnding.begin(), mEnding.end(), mNow.leaf) == 0;
    return isTyping ? FindParentNodeOfType<controls::UI_TextEdit>(mNow.leaf, /*allowNull=*/true)
                    : nullptr;
}

bool FocusKeeper::IsTypingIn(UI_Node const& node) const
{
    auto* const field = FindTypingField();
    return field && StandsFor(node, {mNow.leaf, field, {}});
}

// Controls around the field show the same value in other ways, and a scroll bar chooses nothing.
bool FocusKeeper::TellTypedBefore(UI_Node& chosen)
{
    auto* const field = FindTypingField();
    if (!field || !(field->HasTyped() || field->HasNewValue()))
        return true;
    auto const told = FindUnfinished(*field);
    if (told && told->result.text == field->GetValue())
        return true;
    UI_Node const* whole = field;
    while (dynamic_cast<controls::UI_ControlView const*>(whole->UI_GetParentNode()))
        whole = whole->UI_GetParentNode();
    bool const scrolls = dynamic_cast<controls::UI_ScrollBar const*>(&chosen)
        || dynamic_cast<controls::UI_ScrollBar const*>(chosen.UI_GetParentNode());
    if (Concerns(&chosen, whole, /*includeDescendants=*/true) || field->UI_IsChildOf(chosen)
        || field->UI_GetRootNode() != chosen.UI_GetRootNode() || scrolls)
        return true;
    auto const keepAlive = HoldIfCounted(&chosen);
    field->TellResultSoFar();
    return IsInATree(chosen) && chosen.UI_IsEnabled();
}

void FocusKeeper::KeepRewritten(UI_Node const& field, Rewritten const& text)
{
    for (Typed& left : mLeft) {
        bool const isResult = left.caret && left.caret->UI_HasKeyboardFocus(/*leafOnly=*/true);
        if (left.control.Get() == &field && IsEnding(left) && !isResult) // which Enter asks for
            left.rewritten = text;
    }
}

FocusKeeper::Typed const* FocusKeeper::FindLeft(UI_Node const& field) const
{
    auto const isIt = [&](Typed const& typed) {
        UI_Node const* const control = typed.control.Get();
        return control && (control == &field || control == field.UI_GetParentNode());
    };
    auto const last = std::find_if(mLeft.rbegin(), mLeft.rend(), isIt);
    return last == mLeft.rend() ? nullptr : &*last;
}

std::optional<FocusKeeper::Rewritten> FocusKeeper::FindRewritten(UI_Node const& field) const
{
    Typed const* const left = FindLeft(field);
    return left ? left->rewritten : std::nullopt;
}

void FocusKeeper::KeepUnfinished(UI_Node const& field, Unfinished const& editing)
{
    for (Typed& left : mLeft) {
        if (Concerns(left.caret.Get(), &field, /*includeDescendants=*/true))
            left.unfinished = editing;
    }
}

std::optional<FocusKeeper::Unfinished> FocusKeeper::FindUnfinished(UI_Node const& field) const
{
    constexpr double kMoment = 1; // later the field may stand for something else
    bool const isSoon = utility::CurrentTime() - mInterrupted.time < kMoment;
    Typed const* const left = isSoon ? FindLeft(field) : nullptr;
    return left ? left->unfinished : std::nullopt;
}

UI_Node* FocusKeeper::FindNextField(UI_Node const& text) const
{
    auto* const field = mNow.leaf
        ? FindParentNodeOfType<controls::UI_TextEdit>(mNow.leaf, /*allowNull=*/true)
        : nullptr;
    Typed const* const left = field && !text.UI_IsChildOf(*field) ? FindLeft(*field) : nullptr;
    bool const isNext = left && Concerns(left->caret.Get(), &text, /*includeDescendants=*/true);
    return isNext ? field : nullptr;
}

void FocusKeeper::GoOn(Typed const& typed)
{
    auto const control = HoldIfCounted(typed.control.Get());
    auto const goOn = typed.goOn; // the lists change
    ForgetClosed(typed.caret.Get());
    if (!control || !IsInATree(*control))
        return;
    if (IsUsable(*control))
        goOn();
    else
        GiveTo(*control);
}

void FocusKeeper::RememberClosed(
    UI_Node const& field, UI_Node& control, std::function<void()> const& open)
{
    for (Typed& left : mLeft) {
        if (!Concerns(left.caret.Get(), &field, /*includeDescendants=*/true))
            continue;
        left.control = &control;
        left.goOn = open;
        ForgetClosed(left.caret.Get());
        mClosed.push_back(left);
        ForEachInterrupted([&](Typed& interrupted) {
            if (left.unfinished && interrupted.caret.Get() == left.caret.Get())
                interrupted = left;
        });
        for (auto& [window, place] : mByWindow) { // whose owner takes it out behind a message
            if (place.leaf.StandsFor(left.caret.Get()))
                place.interrupted = left;
        }
    }
    if (!Concerns(mInterrupted.place.control.Get(), &field, /*includeDescendants=*/true))
        return;
    // People are at the control now, or will be when it can be used again.
    bool const isThere = IsInATree(control) && IsUsable(control);
    mInterrupted.place =
        isThere ? Typed() : Typed{&control, &control, [this, &control] { GiveTo(control); }};
}

std::vector<FocusKeeper::Typed>::const_iterator FocusKeeper::FindClosed(UI_Node const* caret) const
{
    return std::find_if(mClosed.begin(), mClosed.end(),
        [&](Typed const& typed) { return caret && typed.caret.Get() == caret; });
}

void FocusKeeper::ForgetClosed(UI_Node const* caret)
{
    auto const isOver = [&](Typed const& closed) {
        return !closed.caret || closed.caret.Get() == caret;
    };
    mClosed.erase(std::remove_if(mClosed.begin(), mClosed.end(), isOver), mClosed.end());
}

void FocusKeeper::Replace(UI_Node const* node, UI_Node* replacement, bool includeDescendants)
{
    mNow.previous.Replace(node, replacement, includeDescendants);
    ForEachInterrupted([&](Typed& interrupted) {
        if (replacement && Concerns(interrupted.control.Get(), node, includeDescendants))
            interrupted.around = replacement;
    });
    ReplaceInMemory(node, replacement, includeDescendants);
}

void FocusKeeper::ReplaceInMemory(
    UI_Node const* node, UI_Node* replacement, bool includeDescendants)
{
    for (auto& [window, left] : mByWindow) {
        left.leaf.Replace(node, replacement, includeDescendants);
        left.previous.Replace(node, replacement, includeDescendants);
        if (Concerns(left.gapParent.Get(), node, includeDescendants))
            left.gapParent = nullptr;
    }
}

void FocusKeeper::PutBack(UI_Node const& node)
{
    mNow.previous.PutBack(node);
    for (auto& [window, left] : mByWindow) {
        left.leaf.PutBack(node);
        left.previous.PutBack(node);
    }
    ResumeIn(node);
}

void FocusKeeper::Forget(UI_Node const* window)
{
    mByWindow.erase(window);
    auto const isWindow = [&](ModalWindow const& modal) { return modal.window == window; };
    mModalWindows.erase(
        std::remove_if(mModalWindows.begin(), mModalWindows.end(), isWindow), mModalWindows.end());
}

void FocusKeeper::Clear()
{
    mNow = {{}, mNow.leaf};
    mByWindow.clear();
    mLeft.clear();
    mClosed.clear();
    mInterrupted = {};
}

} // namespace zylui::ui
