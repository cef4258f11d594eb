#include "CaptureKeeper.h"
#include "FocusKeeper.h"
#include "GetNativeWindow.h"
#include "KeysInRow.h"
#include "Routing.h"
#include "TypingKeeper.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/GestureCapture.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/OS_Input.h"
#include "zylui/ui/TouchCapture.h"
#include "zylui/ui/UI_ModKeyNotifier.h"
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

// The same filter may be there several times.
template <class Filters> void RemoveNewest(Filters& filters, UI_Node* node)
{
    auto const [first, last] = filters.equal_range(node);
    if (first != last)
        filters.erase(std::prev(last));
}

} // namespace

// Cached nodes

UI_Node* UI_NodeManager::GetKeyboardFocusLeafNode() const
{
    return UI_Node::UI_GetKeyboardFocusLeafNode();
}

void UI_NodeManager::SetKeyboardFocusLeafNode(UI_Node* node)
{
    FocusKeeper::Get().MoveTo(node);
}

UI_Node* UI_NodeManager::GetPreviousKeyboardFocusLeafNode() const
{
    return FocusKeeper::Get().GetPlace().previous.Get();
}

void UI_NodeManager::SetPreviousKeyboardFocusLeafNode(UI_Node* node)
{
    FocusKeeper::Get().SetPrevious(node);
}

void UI_NodeManager::ReplaceInAllCachedNodes(
    UI_Node const* oldNode, UI_Node* replacement, bool includeDescendants)
{
    auto const matches = [&](UI_Node const* cached) {
        return Concerns(cached, oldNode, includeDescendants);
    };

    if (mToolTipManager)
        mToolTipManager->DisposeTipIn_(*oldNode);
    if (matches(mMouseOverLeaf))
        InheritMouseOver_(replacement);
    if (matches(mMouseOverRoot))
        mMouseOverRoot = replacement;
    if (matches(FocusKeeper::Get().GetPlace().gapParent.Get()))
        FocusKeeper::Get().SetGap(nullptr, 0);
    if (UI_Node* const oldLeaf = FocusKeeper::Get().GetPlace().leaf; matches(oldLeaf)) {
        ScIncDec<int> const updating(&mUpdatingFocus);
        auto const keepAlive = HoldIfCounted(replacement ? oldLeaf : nullptr); // else it is dying
        if (replacement)
            replacement->UI_GainKeyboardFocus(kFocusFromChild);

        // No one above it wants the focus.
        if (FocusKeeper::Get().GetPlace().leaf == oldLeaf && includeDescendants)
            const_cast<UI_Node*>(oldNode)->UI_UpdateKeyboardFocusStateDueToLoss();
        else if (FocusKeeper::Get().GetPlace().leaf == oldLeaf)
            FocusKeeper::Get().MoveTo(nullptr);
        if (replacement)
            FocusKeeper::Get().ExpectBack(*oldLeaf);
        KeysInRow::Get().RecallLater();
        UI_Node const* const leaf = FocusKeeper::Get().GetPlace().leaf;
        if (leaf && Concerns(replacement, leaf, /*includeDescendants=*/true))
            FocusKeeper::Get().SetGap(replacement,
                std::clamp(oldNode->UI_GetIndex(), 0,
                    static_cast<int>(replacement->ChildSize()))); // 0 if all go at once
    }
    FocusKeeper::Get().Replace(oldNode, replacement, includeDescendants);
    TypingKeeper::Get().End();
}

void UI_NodeManager::ReplaceWindowFocusNode(
    UI_Node const* oldNode, UI_Node* replacement, bool includeDescendants)
{
    FocusKeeper::Get().ReplaceInMemory(oldNode, replacement, includeDescendants);
    TypingKeeper::Get().End();
}

void UI_NodeManager::InheritMouseOver_(UI_Node* node)
{
    mMouseOverLeaf = node;
    mMouseOverIsInherited = true;
}

void UI_NodeManager::ForgetDyingNode_(UI_Node* node)
{
    if (mToolTipManager && mToolTipManager->OwnerOfDisplayedTip(node)) {
        mToolTipManager->ClearOwnerOfDisplayedTip();
        mToolTipManager->DisposeTip();
    }
    ReplaceInAllCachedNodes(node, nullptr, false);
    mMouseFilters.erase(node);
    mKeyboardFilters.erase(node);
    FocusKeeper::Get().Forget(node);
    CaptureKeeper::Get().ForgetView(node);
    RowInUse::ForgetDead();
}

void UI_NodeManager::LeaveForNow_()
{
    if (UI_Node* const leaf = FocusKeeper::Get().GetPlace().leaf)
        leaf->UI_GetRootNode()->UI_LeaveForNow();
}

void UI_NodeManager::FlushCachedNodes()
{
    if (mMouseOverLeaf)
        UI_Node::UI_DispatchMouseExitedToTarget(mMouseOverLeaf->UI_GetRootNode(), nullptr);
    mMouseOverLeaf = nullptr;
    if (mToolTipManager)
        mToolTipManager->DisposeTip();
    mMouseOverRoot = nullptr;
    LeaveForNow_();
    FocusKeeper::Get().Clear();
}

// Captures

void UI_NodeManager::BeginInputCapture(boost::intrusive_ptr<InputCapture> capture)
{
    auto& keeper = CaptureKeeper::Get();
    if (keeper.WasReleasedElsewhere(capture->mInitialEvent))
        return;
    keeper.Begin(CaptureKeeper::kMouse, capture);
    if (keeper.WasReleasedElsewhere(capture->mInitialEvent)) // over what its Begin() showed
        keeper.End(capture.get(), /*cancel=*/true);
}

void UI_NodeManager::EndInputCapture(bool cancel)
{
    CaptureKeeper::Get().End(GetInputCapture().get(), cancel);
}

boost::intrusive_ptr<InputCapture> UI_NodeManager::GetInputCapture() const
{
    return CaptureKeeper::Get().Find<InputCapture>(CaptureKeeper::kMouse);
}

bool UI_NodeManager::HasInputCapture() const
{
    return GetInputCapture() != nullptr;
}

boost::intrusive_ptr<InputCapture> UI_NodeManager::GetActiveInputCapture(UI_Node const* node) const
{
    auto const capture = GetInputCapture();
    bool const matches =
        capture && !capture->HasBeenCancelled() && (!node || capture->GetNode() == node);
    return matches ? capture : nullptr;
}

void UI_NodeManager::BeginGestureCapture(boost::intrusive_ptr<GestureCapture> capture)
{
    CaptureKeeper::Get().Begin(CaptureKeeper::kGesture, capture);
}

void UI_NodeManager::EndGestureCapture(bool cancel)
{
    CaptureKeeper::Get().End(GetGestureCapture().get(), cancel);
}

boost::intrusive_ptr<GestureCapture> UI_NodeManager::GetGestureCapture() const
{
    return CaptureKeeper::Get().Find<GestureCapture>(CaptureKeeper::kGesture);
}

bool UI_NodeManager::HasGestureCapture() const
{
    return GetGestureCapture() != nullptr;
}

void UI_NodeManager::BeginTouchCapture(boost::intrusive_ptr<TouchCapture> capture)
{
    CaptureKeeper::Get().Begin(CaptureKeeper::kTouch, capture, capture->GetTouchID());
}

void UI_NodeManager::EndTouchCapture(boost::intrusive_ptr<TouchCapture> capture, bool cancel)
{
    CaptureKeeper::Get().End(capture.get(), cancel);
}

std::vector<boost::intrusive_ptr<TouchCapture>> UI_NodeManager::GetTouchCaptures() const
{
    std::vector<boost::intrusive_ptr<TouchCapture>> captures;
    CaptureKeeper::Get().ForEachTouch([&](PointerCapture* capture) {
        captures.emplace_back(static_cast<TouchCapture*>(capture));
    });
    return captures;
}

std::vector<boost::intrusive_ptr<TouchCapture>> UI_NodeManager::GetActiveTouchCapture(
    UI_Node const* node) const
{
    auto captures = GetTouchCaptures();
    auto const isElsewhere = [&](auto const& capture) {
        return !node || capture->GetNode() != node;
    };
    captures.erase(std::remove_if(captures.begin(), captures.end(), isElsewhere), captures.end());
    return captures;
}

boost::intrusive_ptr<TouchCapture> UI_NodeManager::GetTouchCaptureForID(int touchID) const
{
    auto* const capture = CaptureKeeper::Get().Find<TouchCapture>(CaptureKeeper::kTouch, touchID);
    return capture && !capture->HasBeenCancelled() ? capture : nullptr;
}

bool UI_NodeManager::HasTouchCapture() const
{
    return !GetTouchCaptures().empty();
}

void UI_NodeManager::EndActiveCaptures(bool cancel)
{
    CaptureKeeper::Get().EndAll(cancel);
}

bool UI_NodeManager::HasCapture() const
{
    return CaptureKeeper::Get().HasAny();
}

UI_Node* UI_NodeManager::GetCaptureView() const
{
    return CaptureKeeper::Get().GetView();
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

    return OfferToFilters(mKeyboardFilters, target, [&](UI_Node& filter) {
        auto const answer = CallEventFunctions(filter.mPreKeyboardFunctions, target, event);
        return answer ? *answer : filter.UI_DoPreKeyboardEvent(target, event);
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
    return event.IsActionKeyUp() // whatever went down meanwhile
        && (event.CompareCode(kKeyCodeSpace) || event.CompareCode(kKeyCodeNumEnter)
            || event.CompareCode(kKeyCodeEnter));
}

// The program in front, and text editing

void UI_NodeManager::SetApplicationFrontmost(bool frontmost)
{
    // Each window hears of it.
    if (std::exchange(mApplicationFrontmost, frontmost) == frontmost)
        return;
    if (!frontmost && !IsUpdatingFocus()) {
        // What people hold they go on with: only the keys go elsewhere.
        if (!utility::GetRecentEventMouseButtonState() && !HasTouchCapture())
            EndActiveCaptures(false);
        LeaveForNow_();
    }
    // Those who hear of it find people where they have come back to.
    OS_Window* const window = frontmost ? OS_Window::UI_GetWindow(GetActiveWindow()) : nullptr;
    if (window && !IsUpdatingFocus())
        FocusKeeper::Get().Welcome(*window);
    mActivationFunctions.Tell(frontmost);
    UI_ModKeyNotifier::Get().DispatchModKeyEvent(
        frontmost ? utility::GetCurrentModKeys() : Flags<unsigned char>());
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
    UI_Node* const leaf = manager->GetKeyboardFocusLeafNode();
    if (rememberFocus)
        mFocus = HoldIfCounted(leaf);
    if (leaf)
        leaf->UI_GetRootNode()->UI_LoseKeyboardFocus();
    // Else a listener keeps it, and hears of each try to take it away.
    if (!manager->GetKeyboardFocusLeafNode())
        mGrouping.Reset(new ScIncDec<int>(&manager->mGroupingFocus));
}

UI_NodeManager::GroupingFocusChanges::~GroupingFocusChanges()
{
    if (!mGrouping)
        return;
    ErrorManager::Get().Run([this] {
        auto focus = HoldIfCounted(mManager->GetKeyboardFocusLeafNode());
        if (focus)
            focus->UI_GetRootNode()->UI_LoseKeyboardFocus();
        mGrouping.Reset();
        if (mFocus && IsInATree(*mFocus) && (!focus || MayHaveFocus(*mFocus)))
            focus = mFocus;
        if (focus)
            FocusKeeper::Get().ReturnTo(*focus);
    });
}

UI_NodeManager::Scope_::Scope_(UI_NodeManager* manager, boost::function<void()> end)
    : mManager(manager)
    , mEnd(end)
{
}

UI_NodeManager::Scope_::~Scope_()
{
    if (mManager == GetConst())
        ErrorManager::Get().Run(mEnd);
}

UI_NodeManager::AddAndRemoveMouseEventFilterNode::AddAndRemoveMouseEventFilterNode(
    UI_NodeManager* manager, UI_Node* node)
    : Scope_(manager, [=] { manager->RemoveMouseEventFilterNode(node); })
{
    manager->AddMouseEventFilterNode(node);
}

UI_NodeManager::AddAndRemoveKeyboardEventFilterNode::AddAndRemoveKeyboardEventFilterNode(
    UI_NodeManager* manager, UI_Node* node)
    : Scope_(manager, [=] { manager->RemoveKeyboardEventFilterNode(node); })
{
    manager->AddKeyboardEventFilterNode(node);
}

} // namespace zylui::ui
