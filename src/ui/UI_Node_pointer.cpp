#include "CaptureKeeper.h"
#include "InputHooks.h"
#include "Routing.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/ui/GestureCapture.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/ui/PaintedItems.h"
#include "zylui/ui/TouchCapture.h"
#include "zylui/ui/UI_NodeManager.h"

#include <algorithm>
#include <optional>
#include <typeinfo>
#include <utility>

namespace zylui::ui {

using zylcore::config::ErrorManager;
using zylcore::utility::HoldIfCounted;

namespace {

using TouchMap = MultiTouchEvent::TouchMap;

// A copy that the routing moves along. The many mouse events go without the heap.
template <class Route> bool RouteCopy(PointerEvent const& event, Route route)
{
    if (auto const* const mouse = MouseEvent::GetMouseEventForPointerEvent(&event)) {
        MouseEvent copy(*mouse);
        return route(copy);
    }
    boost::shared_ptr<PointerEvent> const copy = event.Clone();
    return route(*copy);
}

// Touches come in screen coordinates.
TouchMap ToLocal(TouchMap touches, UI_Node const& node)
{
    for (auto& [id, touch] : touches)
        touch.SetPosition(ScreenToNode(touch.GetPosition(), node));
    return touches;
}

boost::intrusive_ptr<UI_Node> GetCapturingNode(int touchID)
{
    auto const* const capture =
        CaptureKeeper::Get().FindActive<TouchCapture>(CaptureKeeper::kTouch, touchID);
    return capture ? capture->GetNode() : nullptr;
}

// By which people know what they press: its own name and that of its row. A tree names its rows,
// and in a panel the labels beside a button do.
struct NameForPeople {
    UTF16String own, row, before, behind;

    bool operator==(NameForPeople const& other) const
    {
        return own == other.own && row == other.row && before == other.before
            && behind == other.behind;
    }
    // In another order, one may have the label beside it that the other one had.
    bool IsLike(NameForPeople const& other) const
    {
        bool const isInSameRow = (!before.empty() && before == other.before)
            || (!behind.empty() && behind == other.behind);
        return *this == other || (own == other.own && row == other.row && isInSameRow);
    }
};

UTF16String GetLabel(UI_Container const* panel, int place)
{
    bool const isAny = panel && place >= 0 && place < static_cast<int>(panel->ChildSize());
    auto const node = isAny ? panel->ChildGet(static_cast<std::size_t>(place)) : nullptr;
    UTF16String label;
    if (node && node->Acc_ProvidesNameForOthers())
        node->Acc_GetName(label);
    return label;
}

NameForPeople GetNameForPeople(UI_Node& node)
{
    NameForPeople name;
    node.Acc_GetName(name.own);
    accessibility::AccessibleObject* around = &node;
    while (dynamic_cast<UI_Node*>(around) && around->Acc_GetParent(&around)) { }
    if (around && !dynamic_cast<UI_Node*>(around)) {
        around->Acc_GetName(name.row);
    } else if (dynamic_cast<controls::UI_Button const*>(&node)) {
        name.before = GetLabel(node.UI_GetParentContainer(), node.UI_GetIndex() - 1);
        name.behind = GetLabel(node.UI_GetParentContainer(), node.UI_GetIndex() + 1);
    }
    return name;
}

bool HasAnother(UI_Node& around, UI_Node const& button, NameForPeople const& name)
{
    if (around.UI_IsHidden())
        return false;
    if (&around != &button && typeid(around) == typeid(button)
        && GetNameForPeople(around).IsLike(name))
        return true;
    return std::any_of(around.ChildBegin(), around.ChildEnd(),
        [&](auto const& child) { return HasAnother(*child, button, name); });
}

// The control of which a button is a part, such as a list or a group, or else the window
UI_Node& FindAround(UI_Node& button)
{
    UI_Node* around = button.UI_GetRootNode();
    for (UI_Node* node = button.UI_GetParentNode(); node; node = node->UI_GetParentNode()) {
        if (dynamic_cast<controls::UI_ControlView const*>(node))
            around = node;
    }
    return *around;
}

// None for one of several buttons that say the same, such as "Delete" in each row: where it was,
// there may be that of the next row a moment later.
std::optional<NameForPeople> FindNameForPeople(UI_Node& node)
{
    NameForPeople const name = GetNameForPeople(node);
    bool const isButton = dynamic_cast<controls::UI_Button const*>(&node);
    if (isButton && HasAnother(FindAround(node), node, name))
        return std::nullopt;
    return name;
}

// People may have just typed another text for the selected row, in which they press something. It
// still lies between the same ones. None for another row, or for one that is alone.
using Neighbours = std::pair<UTF16String, UTF16String>;

std::optional<Neighbours> FindNeighboursOfSelectedRow(UI_Node& node)
{
    using namespace accessibility;

    if (dynamic_cast<controls::UI_Button const*>(&node))
        return std::nullopt;
    auto const is = [](AccessibleObject const& object, AccState wanted) {
        Flags<ULong32> state;
        return object.Acc_GetState(state) && state.IsSet(wanted);
    };
    AccessibleObject* row = &node;
    while (!is(*row, kAccStateSelectable)) {
        if (!row->Acc_GetParent(&row))
            return std::nullopt;
    }
    AccessibleObject* list = nullptr;
    ULong32 place = 0;
    if (!is(*row, kAccStateSelected) || !row->Acc_GetParent(&list)
        || !list->Acc_GetIndexOfChild(row, place))
        return std::nullopt;
    auto const getName = [&](ULong32 index) { // wraps below 0
        AccessibleObject* child = nullptr;
        UTF16String name;
        if (list->Acc_GetChildFromIndex(index, &child) && is(*child, kAccStateSelectable))
            child->Acc_GetName(name);
        return name;
    };
    Neighbours const neighbours(getName(place - 1), getName(place + 1));
    return neighbours == Neighbours() ? std::nullopt : std::optional(neighbours);
}

// The node under the pointer. Those who get a press before it may change the panel: typing ends in
// a field, or the row is chosen in which the node lies, and the owner makes all anew. Then the same
// control of the new panel is meant, but no other one, and none when the window is closed.
class MeantNode {
public:
    MeantNode(UI_Node& root, PointerEvent const& event)
        : mRoot(root)
        , mEvent(event)
        , mIsPress(event.GetAction() == PointerEvent::kActionDown)
        , mWasThere(IsThere(root))
    {
    }

    // When they made it anew on the way there, those around it have had the event.
    bool IsPastOthers() const { return mType && !mIsFiltered; }
    bool IsMadeAnew() const { return mIsGone && IsThere(mRoot); } // to be looked for once more

    // Whether it gets the event, after the filters, which get that once
    template <class Filter> bool Reach(UI_Node& node, Filter const& takesEvent)
    {
        if (!IsMeant(node) || IsGone(node))
            return false;
        if (!std::exchange(mIsFiltered, true) && takesEvent())
            return false;
        return !IsGone(node);
    }

private:
    bool IsMeant(UI_Node& node)
    {
        if (mType)
            return *mType == typeid(node) && (!mIsPress || SaysTheSame(node));
        mType = &typeid(node);
        if (mIsPress) { // which it may not know any more once it has gone
            mName = FindNameForPeople(node);
            mNeighbours = FindNeighboursOfSelectedRow(node);
            if (auto* const items = dynamic_cast<PaintedItems*>(&node))
                items->PreparePress(mEvent.GetPosition());
        }
        return true;
    }
    bool SaysTheSame(UI_Node& node) const
    {
        return (mName && mName == FindNameForPeople(node))
            || (mNeighbours && mNeighbours == FindNeighboursOfSelectedRow(node));
    }
    bool IsGone(UI_Node const& node) { return mIsGone = mWasThere && !IsThere(node); }
    bool IsThere(UI_Node const& node) const
    {
        bool const isSeen = !mIsPress || mRoot.UI_AreAllParentsVisible(); // long for each move
        return isSeen && (&node == &mRoot || node.UI_IsChildOf(mRoot));
    }

    UI_Node const& mRoot;
    PointerEvent const& mEvent; // in coordinates of the node that is offered it
    bool const mIsPress;
    bool const mWasThere;
    std::type_info const* mType = nullptr;
    std::optional<NameForPeople> mName;
    std::optional<Neighbours> mNeighbours;
    bool mIsFiltered = false;
    bool mIsGone = false;
};

} // namespace

bool UI_Node::UI_DispatchPointerEvent(PointerEvent const& event, bool skipNativeChildren)
{
    return RouteCopy(event, [&](PointerEvent& copy) {
        return UI_DispatchPointerEventToTarget(UI_GetPointerProxy(&copy), copy, skipNativeChildren);
    });
}

bool UI_Node::UI_DispatchPointerEventToTarget(
    UI_Node* node, PointerEvent& event, bool skipNativeChildren)
{
    auto const keepAlive = HoldIfCounted(node);
    auto const* const mouse = MouseEvent::GetMouseEventForPointerEvent(&event);
    auto const* const gesture =
        mouse ? nullptr : GestureEvent::GetGestureEventForPointerEvent(&event);
    if (mouse && inputHooks.watcher)
        inputHooks.watcher->RecordMouse(*node, *mouse);
    if (gesture && inputHooks.gesture)
        inputHooks.gesture(*node, *gesture);

    auto& captures = CaptureKeeper::Get();
    captures.EndStale();
    if (mouse || gesture) {
        return (mouse ? node->UI_DispatchCapturedMouseEvent(*mouse)
                      : node->UI_DispatchCapturedGestureEvent(*gesture))
            || node->UI_DispatchUncapturedPointerEvent(event, skipNativeChildren);
    }

    auto const* const touch = MultiTouchEvent::GetMultiTouchEventForPointerEvent(&event);
    if (!touch)
        return false;
    if (node->UI_DispatchCapturedTouchEvent(*touch))
        return true;
    if (captures.HasAny() && captures.GetView() != node)
        captures.EndAll(/*cancel=*/false);
    TouchMap const touches = ToLocal(touch->GetAllTouchEvents(), *node);
    MultiTouchEvent local(touches.begin()->second, touches);
    return node->UI_DispatchUncapturedPointerEvent(local, skipNativeChildren);
}

bool UI_Node::UI_DispatchUncapturedPointerEvent(PointerEvent& event, bool skipNativeChildren)
{
    PointT<float> const position = event.GetPosition();
    HitResult const hit = UI_DispatchPointerEventTowardsLeaf(event, skipNativeChildren);
    if (hit.consumed)
        return true;
    return OfferTowardsRoot(this, hit.target, position,
        [&](UI_Node& node, UI_Node* deepest, PointT<float> const& point) {
            event.SetPosition(point);
            return node.UI_OfferPointerEvent(deepest, event);
        });
}

UI_Node::HitResult UI_Node::UI_DispatchPointerEventTowardsLeaf(
    PointerEvent& event, bool skipNativeChildren)
{
    MeantNode meant(*this, event);
    auto const offer = [&](UI_Node& node, UI_Node* target, PointT<float> const& position) {
        event.SetPosition(position);
        if (!target && meant.IsPastOthers())
            return false;
        if (&node == target
            && !meant.Reach(node, [&] { return UI_DispatchPrePointerEvent(target, event); }))
            return true;
        return node.UI_OfferPointerEvent(target, event);
    };
    PointT<float> const start = event.GetPosition();
    HitResult const hit = OfferTowardsLeaf<HitResult>(*this, start, skipNativeChildren, offer);
    return meant.IsMadeAnew() ? OfferTowardsLeaf<HitResult>(*this, start, skipNativeChildren, offer)
                              : hit;
}

bool UI_Node::UI_OfferPointerEvent(UI_Node* target, PointerEvent const& event)
{
    return UI_IsEnabled() && UI_DispatchPointerEventToLeaf(this, target, event);
}

bool UI_Node::UI_DispatchPrePointerEvent(UI_Node* target, PointerEvent const& event)
{
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    if (!manager || manager->mMouseFilters.empty())
        return false;

    auto const* const mouse = MouseEvent::GetMouseEventForPointerEvent(&event);
    bool answer = false;
    OfferToFilters(manager->mMouseFilters, target, [&](UI_Node& filter) {
        auto const stopped =
            mouse ? CallEventFunctions(filter.mPreMouseFunctions, target, *mouse) : std::nullopt;
        answer = stopped ? *stopped : filter.UI_DoPrePointerEvent(target, event);
        return stopped || answer;
    });
    return answer;
}

bool UI_Node::UI_DispatchPointerEventToLeaf(
    UI_Node* node, UI_Node* target, PointerEvent const& event)
{
    std::optional<bool> answer;
    if (!node->mMouseFunctions.empty()) {
        if (auto const* const mouse = MouseEvent::GetMouseEventForPointerEvent(&event))
            answer = CallEventFunctions(node->mMouseFunctions, target, *mouse);
    }
    if (!answer)
        answer = CallEventFunctions(node->mPointerFunctions, target, event);
    return answer ? *answer : node->UI_DoPointerEvent(target, event);
}

void UI_Node::UI_AddCustomPointerEventFunction(EventFunction<PointerEvent> function)
{
    mPointerFunctions.Add(function);
}

void UI_Node::UI_AddCustomMouseEventFunction(EventFunction<MouseEvent> function)
{
    mMouseFunctions.Add(function);
}

void UI_Node::UI_AddCustomPreMouseEventFunction(EventFunction<MouseEvent> function)
{
    mPreMouseFunctions.Add(function);
}

// What a node does by itself

bool UI_Node::UI_DoPrePointerEvent(UI_Node* target, PointerEvent const& event)
{
    auto const* const mouse = MouseEvent::GetMouseEventForPointerEvent(&event);
    return mouse && UI_DoPreMouseEvent(target, *mouse);
}

bool UI_Node::UI_DoPointerEvent(UI_Node* target, PointerEvent const& event)
{
    auto const* const mouse = MouseEvent::GetMouseEventForPointerEvent(&event);
    return mouse && UI_DoMouseEvent(target, *mouse);
}

// Captures. Each handler may end its capture and begin another, so only a capture that is still
// held is ended for it. The release ends it also when its listeners fail.

bool UI_Node::UI_DispatchCapturedMouseEvent(MouseEvent const& event)
{
    auto& captures = CaptureKeeper::Get();
    boost::intrusive_ptr const capture = captures.FindActive<InputCapture>(CaptureKeeper::kMouse);
    if (!capture)
        return false;

    UI_DispatchCapturedCursor(event.GetPosition(), event.GetModKey());
    MouseEvent local(event);
    if (UI_Node const* const node = capture->GetNode().get())
        local.SetPosition(ConvertPoint(event.GetPosition(), *this, *node));

    bool handled = false;
    ErrorManager::Get().Run(
        [&] { captures.Work([&] { handled = capture->DoMouseEvent(local); }); });
    if (!handled && local.IsEndDragEvent(capture->mInitialEvent))
        captures.End(capture.get(), /*cancel=*/false);
    if (!local.IsAction(PointerEvent::kActionMouseOver))
        capture->mPreviousEvent = local;
    return handled || !capture->IsMouseWheelCapture();
}

bool UI_Node::UI_DispatchCapturedGestureEvent(GestureEvent const& event)
{
    auto& captures = CaptureKeeper::Get();
    boost::intrusive_ptr const capture = captures.Find<GestureCapture>(CaptureKeeper::kGesture);
    if (!capture)
        return false;

    GestureEvent local(event);
    if (UI_Node const* const node = capture->GetNode().get())
        local.SetPosition(ConvertPoint(event.GetPosition(), *this, *node));
    bool goesOn = local.GetAction() != PointerEvent::kActionGestureEnd;
    ErrorManager::Get().Run([&] { goesOn = capture->DoGesture(local); });
    if (!goesOn)
        captures.End(capture.get(), /*cancel=*/false);
    capture->mPreviousGesture = local;
    return true;
}

bool UI_Node::UI_DispatchCapturedTouchEvent(MultiTouchEvent const& event)
{
    auto& captures = CaptureKeeper::Get();
    boost::intrusive_ptr const capture =
        captures.FindActive<TouchCapture>(CaptureKeeper::kTouch, event.GetTouchID());
    if (!capture)
        return false;

    TouchMap touches = event.GetAllTouchEvents();
    if (capture->GetNode())
        touches = ToLocal(std::move(touches), *capture->GetNode());
    MultiTouchEvent const local(touches.begin()->second, touches);
    bool handled = true;
    ErrorManager::Get().Run([&] { handled = capture->DoTouchEvent(local); });
    for (auto const& [id, touch] : touches) {
        if (touch.GetAction() == PointerEvent::kActionUp)
            captures.End(captures.FindActive<TouchCapture>(CaptureKeeper::kTouch, id), false);
    }
    capture->mPreviousEvent = local;
    return handled;
}

void UI_Node::UI_DispatchTouchEvent(MultiTouchEvent const& event)
{
    auto const dispatch = [](MultiTouchEvent const& part, boost::intrusive_ptr<UI_Node> node) {
        if (inputHooks.touch)
            inputHooks.touch(node.get(), part);
        OS_Window::DispatchTouchEventToNode(part, node);
    };
    TouchMap touches = event.GetAllTouchEvents();
    auto const isCaptured = [](auto const& touch) { return GetCapturingNode(touch.first); };
    for (;;) {
        auto const first = std::find_if(touches.begin(), touches.end(), isCaptured);
        if (first == touches.end())
            break;

        // All touches that one node follows reach it together.
        auto const node = GetCapturingNode(first->first);
        TouchMap sameNode;
        for (auto touch = first; touch != touches.end();) {
            auto const current = touch++;
            if (GetCapturingNode(current->first) == node)
                sameNode.insert(touches.extract(current));
        }
        dispatch(MultiTouchEvent(sameNode.begin()->second, sameNode), node);
    }
    for (auto const& [id, touch] : touches)
        dispatch(MultiTouchEvent(touch, {}), nullptr);
}

} // namespace zylui::ui
