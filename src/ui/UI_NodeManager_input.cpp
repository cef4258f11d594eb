#include "GetNativeWindow.h"
#include "Routing.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/GestureCapture.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/KeyboardFocus.h"
#include "zylui/ui/OS_Input.h"
#include "zylui/ui/SubWindow.h"
#include "zylui/ui/TouchCapture.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/UI_ToolTipManager.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace zylui::ui {

using zylcore::config::ErrorManager;
using zylcore::utility::HoldIfCounted;
using zylcore::utility::ScIncDec;

namespace {

// Filters may be members of nodes that outlive the manager.
bool IsAlive(UI_NodeManager const* manager)
{
    return manager == UI_NodeManager::GetConst();
}

bool Concerns(UI_Node const* cached, UI_Node const* node, bool includeDescendants)
{
    return cached && (cached == node || (includeDescendants && cached->UI_IsChildOf(*node)));
}

// A node that was taken out, or whose window was closed, maybe by the press itself, follows the
// pointer no more.
bool HasLostItsPlace(PointerCapture const& capture)
{
    auto const node = capture.GetNode();
    return node && !IsInATree(*node);
}

// The press may have opened a dialog, which then got the release. Made-up presses have no message.
bool WasReleasedElsewhere(MouseEvent const& initial)
{
    return initial.IsAction(PointerEvent::kActionDown) && initial.GetOSEvent().GetMsg() != 0
        && utility::GetRecentEventMouseButtonState() == 0;
}

// The same filter may be there several times.
template <class Filters> void RemoveNewest(Filters& filters, UI_Node* node)
{
    auto const [first, last] = filters.equal_range(node);
    if (first != last)
        filters.erase(std::prev(last));
}

} // namespace

// Cached nodes

void UI_NodeManager::SetKeyboardFocusLeafNode(UI_Node* node)
{
    if (node && mFocusLeaf && mFocusLeaf->UI_GetRootNode() != node->UI_GetRootNode())
        RememberWindowFocus(mFocusLeaf->UI_GetRootNode());
    mPreviousFocusLeaf = mFocusLeaf;
    mFocusLeaf = node;
    mFocusGap = {};
}

void UI_NodeManager::RememberWindowFocus(UI_Node* window)
{
    if (Concerns(mFocusLeaf, window, /*includeDescendants=*/true))
        mWindowFocus[window] = mFocusLeaf;
    else
        mWindowFocus.erase(window);
}

boost::intrusive_ptr<UI_Node> UI_NodeManager::TakeWindowFocus(UI_Node* window)
{
    auto const entry = mWindowFocus.extract(window);
    return entry ? HoldIfCounted(entry.mapped()) : nullptr;
}

void UI_NodeManager::ReplaceInAllCachedNodes(
    UI_Node const* oldNode, UI_Node* replacement, bool includeDescendants)
{
    auto const matches = [&](UI_Node const* cached) {
        return Concerns(cached, oldNode, includeDescendants);
    };

    if (mToolTipManager)
        mToolTipManager->DisposeTipIn(*oldNode);
    if (matches(mMouseOverLeaf))
        InheritMouseOver(replacement);
    if (matches(mMouseOverRoot))
        mMouseOverRoot = replacement;
    if (matches(mFocusGap.parent))
        mFocusGap = {};
    if (matches(mFocusLeaf)) {
        UI_Node* const oldLeaf = mFocusLeaf;
        ScIncDec<int> const updating(&mUpdatingFocus);
        if (replacement)
            replacement->UI_GainKeyboardFocus(kFocusFromChild);

        // No one above it wants the focus.
        if (mFocusLeaf == oldLeaf && includeDescendants)
            const_cast<UI_Node*>(oldNode)->UI_UpdateKeyboardFocusStateDueToLoss();
        else if (mFocusLeaf == oldLeaf)
            SetKeyboardFocusLeafNode(nullptr);
        if (mFocusLeaf && Concerns(replacement, mFocusLeaf, /*includeDescendants=*/true))
            mFocusGap = {replacement, std::max(0, oldNode->UI_GetIndex())}; // -1 if all go at once
    }
    if (matches(mPreviousFocusLeaf))
        mPreviousFocusLeaf = replacement;
    ReplaceWindowFocusNode(oldNode, replacement, includeDescendants);
}

void UI_NodeManager::ReplaceWindowFocusNode(
    UI_Node const* oldNode, UI_Node* replacement, bool includeDescendants)
{
    for (ModalWindow& modal : mModalWindows) {
        if (Concerns(modal.focus, oldNode, includeDescendants))
            modal.focus = replacement;
    }
    for (auto entry = mWindowFocus.begin(); entry != mWindowFocus.end();) {
        auto const current = entry++;
        if (!Concerns(current->second, oldNode, includeDescendants))
            continue;
        if (replacement)
            current->second = replacement;
        else
            mWindowFocus.erase(current);
    }
}

void UI_NodeManager::InheritMouseOver(UI_Node* node)
{
    mMouseOverLeaf = node;
    mMouseOverIsInherited = true;
}

void UI_NodeManager::ForgetDyingNode(UI_Node* node)
{
    if (mToolTipManager && mToolTipManager->OwnerOfDisplayedTip(node)) {
        mToolTipManager->ClearOwnerOfDisplayedTip();
        mToolTipManager->DisposeTip();
    }
    ReplaceInAllCachedNodes(node, nullptr, false);
    mMouseFilters.erase(node);
    mKeyboardFilters.erase(node);
    mWindowFocus.erase(node);
    if (mCaptureView == node) {
        ErrorManager::Get().Run([this] { EndActiveCaptures(true); });
        mCaptureView = nullptr;
    }
    SubWindow::ForgetDyingProxy(node);
}

void UI_NodeManager::DropKeyboardFocus()
{
    if (mFocusLeaf)
        mFocusLeaf->UI_GetRootNode()->UI_UpdateKeyboardFocusStateDueToLoss();
}

void UI_NodeManager::FlushCachedNodes()
{
    if (mMouseOverLeaf)
        UI_Node::UI_DispatchMouseExitedToTarget(mMouseOverLeaf->UI_GetRootNode(), nullptr);
    mMouseOverLeaf = nullptr;
    if (mToolTipManager)
        mToolTipManager->DisposeTip();
    mMouseOverRoot = nullptr;
    DropKeyboardFocus();
    mPreviousFocusLeaf = nullptr;
    mWindowFocus.clear();
}

// Captures. Whatever ends is taken out of the manager first, so that the capture's own code finds
// it gone and may begin the next one.

void UI_NodeManager::PrepareCaptureView(PointerCapture const& capture)
{
    if (mCaptureView && mCaptureView != capture.GetView())
        EndActiveCaptures(true);
}

template <class Capture>
void UI_NodeManager::BeginCapture(
    boost::intrusive_ptr<Capture>& held, boost::intrusive_ptr<Capture> capture)
{
    PrepareCaptureView(*capture);
    EndCapture(held, true);
    EndCapture(held, true); // what the end of the old one began
    if (HasLostItsPlace(*capture))
        return;
    held = capture;
    mCaptureView = capture->GetView();
    UI_Node::UI_InvalidateMouseOverNodes(); // which no longer show the mouse
    capture->InvokeBegin();
}

template <class Capture>
void UI_NodeManager::EndCapture(boost::intrusive_ptr<Capture>& held, bool cancel)
{
    if (auto const capture = std::exchange(held, nullptr)) {
        // It may end in the middle of a change of its node, which must not stop there.
        ErrorManager::Get().Run([&] { capture->InvokeEnd(cancel); });
        CaptureEnded();
    }
}

void UI_NodeManager::CaptureEnded()
{
    if (!HasCapture())
        mCaptureView = nullptr;
    UI_Node::UI_InvalidateMouseOverNodes();
}

void UI_NodeManager::BeginInputCapture(boost::intrusive_ptr<InputCapture> capture)
{
    if (!WasReleasedElsewhere(capture->mInitialEvent))
        BeginCapture(mInputCapture, capture);
}

void UI_NodeManager::EndInputCapture(bool cancel)
{
    bool const wasWheel = mInputCapture && mInputCapture->IsMouseWheelCapture();
    EndCapture(mInputCapture, cancel);
    if (wasWheel) // the mouse may rest on something new
        UI_Node::UI_UpdateToolTipsAfterMouseOverChange();
}

void UI_NodeManager::LoseSystemCapture(HWND window)
{
    if (mInputCapture && mInputCapture->mWindow == window)
        EndInputCapture(true);
}

boost::intrusive_ptr<InputCapture> UI_NodeManager::GetInputCapture() const
{
    return mInputCapture;
}

bool UI_NodeManager::HasInputCapture() const
{
    return mInputCapture != nullptr;
}

boost::intrusive_ptr<InputCapture> UI_NodeManager::GetActiveInputCapture(UI_Node const* node) const
{
    bool const matches = mInputCapture && !mInputCapture->HasBeenCancelled()
        && (!node || mInputCapture->GetNode() == node);
    return matches ? mInputCapture : nullptr;
}

void UI_NodeManager::BeginGestureCapture(boost::intrusive_ptr<GestureCapture> capture)
{
    BeginCapture(mGestureCapture, capture);
}

void UI_NodeManager::EndGestureCapture(bool cancel)
{
    EndCapture(mGestureCapture, cancel);
}

boost::intrusive_ptr<GestureCapture> UI_NodeManager::GetGestureCapture() const
{
    return mGestureCapture;
}

bool UI_NodeManager::HasGestureCapture() const
{
    return mGestureCapture != nullptr;
}

void UI_NodeManager::BeginTouchCapture(boost::intrusive_ptr<TouchCapture> capture)
{
    PrepareCaptureView(*capture);
    auto const old = mTouchCaptures.find(capture->GetTouchID());
    if (old != mTouchCaptures.end())
        EndTouchCapture(old->second, true);
    if (HasLostItsPlace(*capture))
        return;
    mTouchCaptures[capture->GetTouchID()] = capture;
    mCaptureView = capture->GetView();
    capture->InvokeBegin();
}

void UI_NodeManager::EndTouchCapture(boost::intrusive_ptr<TouchCapture> capture, bool cancel)
{
    auto const held = mTouchCaptures.find(capture->GetTouchID());
    if (held == mTouchCaptures.end() || held->second != capture)
        return; // it has ended
    mTouchCaptures.erase(held);
    ErrorManager::Get().Run([&] { capture->InvokeEnd(cancel); });
    CaptureEnded();
}

std::vector<boost::intrusive_ptr<TouchCapture>> UI_NodeManager::GetTouchCaptures() const
{
    std::vector<boost::intrusive_ptr<TouchCapture>> captures;
    for (auto const& [id, capture] : mTouchCaptures) {
        if (!capture->HasBeenCancelled())
            captures.push_back(capture);
    }
    return captures;
}

std::vector<boost::intrusive_ptr<TouchCapture>> UI_NodeManager::GetActiveTouchCapture(
    UI_Node const* node) const
{
    std::vector<boost::intrusive_ptr<TouchCapture>> captures;
    for (auto const& [id, capture] : mTouchCaptures) {
        if (node && capture->GetNode() == node && !capture->HasBeenCancelled())
            captures.push_back(capture);
    }
    return captures;
}

boost::intrusive_ptr<TouchCapture> UI_NodeManager::GetTouchCaptureForID(int touchID) const
{
    auto const found = mTouchCaptures.find(touchID);
    bool const active = found != mTouchCaptures.end() && !found->second->HasBeenCancelled();
    return active ? found->second : nullptr;
}

bool UI_NodeManager::HasTouchCapture() const
{
    return std::any_of(mTouchCaptures.begin(), mTouchCaptures.end(),
        [](auto const& entry) { return !entry.second->HasBeenCancelled(); });
}

void UI_NodeManager::EndActiveCaptures(bool cancel)
{
    EndInputCapture(cancel);
    for (auto const& [id, capture] : std::map(mTouchCaptures))
        EndTouchCapture(capture, cancel);
    EndGestureCapture(cancel);
}

template <class Condition> void UI_NodeManager::EndCapturesIf(Condition const& condition)
{
    auto const cancels = [](PointerCapture const& capture) {
        return !capture.HasBeenCancelled() && !capture.mEndsInPlace;
    };
    if (mInputCapture && condition(*mInputCapture))
        EndInputCapture(cancels(*mInputCapture));
    if (mGestureCapture && condition(*mGestureCapture))
        EndGestureCapture(cancels(*mGestureCapture));
    for (auto const& [id, capture] : std::map(mTouchCaptures)) {
        if (condition(*capture))
            EndTouchCapture(capture, cancels(*capture));
    }
}

// Captures may cancel themselves. A node that was taken out may have a new place by the next event.
void UI_NodeManager::EndStaleCaptures()
{
    EndCapturesIf([](PointerCapture const& capture) {
        return capture.HasBeenCancelled() || HasLostItsPlace(capture);
    });
}

void UI_NodeManager::EndCapturesIn(UI_Node const& node)
{
    EndCapturesIf([&](PointerCapture const& capture) {
        return Concerns(capture.GetNode().get(), &node, /*includeDescendants=*/true);
    });
}

bool UI_NodeManager::HasCapture() const
{
    return HasTouchCapture() || HasInputCapture() || HasGestureCapture();
}

// Event filters

void UI_NodeManager::AddMouseEventFilterNode(UI_Node* node)
{
    if (node)
        mMouseFilters.emplace(node, ++mAddedFilters);
}

void UI_NodeManager::RemoveMouseEventFilterNode(UI_Node* node)
{
    RemoveNewest(mMouseFilters, node);
}

void UI_NodeManager::AddKeyboardEventFilterNode(UI_Node* node)
{
    if (node)
        mKeyboardFilters.emplace(node, ++mAddedFilters);
}

void UI_NodeManager::RemoveKeyboardEventFilterNode(UI_Node* node)
{
    RemoveNewest(mKeyboardFilters, node);
}

bool UI_NodeManager::DispatchPreKeyboardEvent(UI_Node* target, KeyboardEvent const& event)
{
    if (event.GetModKey() != mLastModifiers) {
        mLastModifiers = event.GetModKey();
        DispatchCursorToMouseOverRootNode(mLastModifiers);
    }

    return OfferToFilters(mKeyboardFilters, [&](UI_Node& filter) {
        bool stop = false;
        bool const answer =
            UI_Node::UI_DispatchCustomPreKeyboardEventToNode(target, &filter, event, stop);
        return stop ? answer : filter.UI_DoPreKeyboardEvent(target, event);
    });
}

bool UI_NodeManager::DispatchCursorToMouseOverRootNode(Flags<unsigned char> const& modifiers)
{
    UI_Node* const root = mMouseOverRoot;
    if (!root)
        return false;
    auto const keepAlive = HoldIfCounted(root);
    PointT<Long32> const point = root->UI_GlobalToLocal(GetGlobalMousePosition());
    return root->UI_DispatchCursor(PointT<float>(point), modifiers, false);
}

bool UI_NodeManager::CompareControlActivateShortcut(KeyboardEvent const& event) const
{
    Flags<unsigned char> const none;
    Flags<unsigned char> const control(kModKeyControl);
    if (event.IsActionKeyDown() && !event.IsRepeat())
        return event.CompareShortcut(kKeyCodeSpace, none)
            || event.CompareShortcut(kKeyCodeNumEnter, control)
            || event.CompareShortcut(kKeyCodeEnter, control);
    return event.IsActionKeyUp()
        && (event.CompareShortcut(kKeyCodeSpace, none) || event.CompareCode(kKeyCodeNumEnter)
            || event.CompareCode(kKeyCodeEnter));
}

// The program in front, and text editing

void UI_NodeManager::SetApplicationFrontmost(bool frontmost)
{
    // Each window hears of it.
    if (std::exchange(mApplicationFrontmost, frontmost) == frontmost)
        return;
    if (!IsUpdatingFocus()) {
        if (frontmost) {
            // The user may have come back by another window.
            if (mPreviousFocusLeaf && GetRootWindow(*mPreviousFocusLeaf) == GetActiveWindow())
                UI_RestoreFocus(*mPreviousFocusLeaf);
        } else {
            EndActiveCaptures(false);
            DropKeyboardFocus();
        }
    }
    mActivationFunctions.Tell(frontmost);
}

void UI_NodeManager::InstallApplicationActivationChangedFunction(ActivationChangedFunction function)
{
    mActivationFunctions.Add(function);
}

void UI_NodeManager::InstallTextEditFocusChangedFunction(TextEditFocusChangedFunction function)
{
    mTextEditFocusFunctions.Add(function);
}

void UI_NodeManager::NotifyTextEditFocusChanged(bool focused) const
{
    mTextEditFocusFunctions.Tell(focused);
}

// Scopes

UI_NodeManager::GroupingFocusChanges::GroupingFocusChanges(
    UI_NodeManager* manager, bool rememberFocus)
    : mManager(manager)
{
    if (manager->IsGroupingFocusChanges())
        return;
    if (rememberFocus)
        mFocus = HoldIfCounted(manager->mFocusLeaf);
    if (manager->mFocusLeaf)
        manager->mFocusLeaf->UI_GetRootNode()->UI_LoseKeyboardFocus();
    if (!manager->mFocusLeaf) // else a listener keeps it, and hears of each try to take it away
        mGrouping.Reset(new ScIncDec<int>(&manager->mGroupingFocus));
}

UI_NodeManager::GroupingFocusChanges::~GroupingFocusChanges()
{
    if (!mGrouping)
        return;
    ErrorManager::Get().Run([this] {
        auto focus = HoldIfCounted(mManager->mFocusLeaf);
        if (focus)
            focus->UI_GetRootNode()->UI_LoseKeyboardFocus();
        mGrouping.Reset();
        if (mFocus && IsInATree(*mFocus))
            focus = mFocus;
        if (focus)
            UI_RestoreFocus(*focus);
    });
}

UI_NodeManager::AddAndRemoveMouseEventFilterNode::AddAndRemoveMouseEventFilterNode(
    UI_NodeManager* manager, UI_Node* node)
    : mManager(manager)
    , mNode(node)
{
    manager->AddMouseEventFilterNode(node);
}

UI_NodeManager::AddAndRemoveMouseEventFilterNode::~AddAndRemoveMouseEventFilterNode()
{
    if (IsAlive(mManager))
        mManager->RemoveMouseEventFilterNode(mNode);
}

UI_NodeManager::AddAndRemoveKeyboardEventFilterNode::AddAndRemoveKeyboardEventFilterNode(
    UI_NodeManager* manager, UI_Node* node)
    : mManager(manager)
    , mNode(node)
{
    manager->AddKeyboardEventFilterNode(node);
}

UI_NodeManager::AddAndRemoveKeyboardEventFilterNode::~AddAndRemoveKeyboardEventFilterNode()
{
    if (IsAlive(mManager))
        mManager->RemoveKeyboardEventFilterNode(mNode);
}

} // namespace zylui::ui
