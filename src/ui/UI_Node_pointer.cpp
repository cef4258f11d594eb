#include "AnsweringPeople.h"
#include "CaptureKeeper.h"
#include "InputHooks.h"
#include "PressedRow.h"
#include "Routing.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/GestureCapture.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/OS_Window.h"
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

// A copy that the routing moves along. The many mouse events go without the heap, but for those to
// which a host has added something, such as the pressure of a pen.
template <class Event, class Route> bool RouteCopy(Event const& event, Route route)
{
    if (typeid(event) == typeid(MouseEvent)) {
        MouseEvent copy(static_cast<MouseEvent const&>(event));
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

} // namespace

bool UI_Node::UI_DispatchPointerEvent(PointerEvent const& event, bool skipNativeChildren)
{
    return RouteCopy(event, [&](PointerEvent& copy) {
        return UI_RoutePointerEvent_(UI_GetPointerProxy(&copy), copy, skipNativeChildren);
    });
}

bool UI_Node::UI_DispatchPointerEventToTarget(
    UI_Node* node, PointerEvent const& event, bool skipNativeChildren)
{
    return RouteCopy(event,
        [&](PointerEvent& copy) { return UI_RoutePointerEvent_(node, copy, skipNativeChildren); });
}

bool UI_Node::UI_RoutePointerEvent_(UI_Node* node, PointerEvent& event, bool skipNativeChildren)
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
    if (mouse && PressedRow::Get().Follow(*node, static_cast<MouseEvent&>(event)))
        return true;
    if (mouse || gesture) {
        return (mouse ? node->UI_DispatchCapturedMouseEvent(*mouse)
                      : node->UI_DispatchCapturedGestureEvent(*gesture))
            || node->UI_RouteUncapturedPointerEvent_(event, skipNativeChildren);
    }

    auto const* const touch = MultiTouchEvent::GetMultiTouchEventForPointerEvent(&event);
    if (!touch)
        return false;
    if (node->UI_DispatchCapturedTouchEvent(*touch))
        return true;
    // Not one that moves there, which may be the mouse in a drag
    bool const isPress = touch->GetAction() == PointerEvent::kActionDown;
    if (isPress && captures.HasAny() && captures.GetView() != node)
        captures.EndAll(/*cancel=*/false);
    TouchMap const touches = ToLocal(touch->GetAllTouchEvents(), *node);
    MultiTouchEvent local(touches.begin()->second, touches);
    return node->UI_RouteUncapturedPointerEvent_(local, skipNativeChildren);
}

bool UI_Node::UI_RouteUncapturedPointerEvent_(PointerEvent& event, bool skipNativeChildren)
{
    PointT<float> const position = event.GetPosition();
    HitResult_ const hit = UI_RouteTowardsLeaf_(event, skipNativeChildren);
    event.SetPosition(position);
    return hit.consumed || UI_RouteTowardsRoot_(hit.target, event);
}

std::pair<bool, UI_Node*> UI_Node::UI_DispatchPointerEventTowardsLeaf(
    PointerEvent const& event, bool skipNativeChildren)
{
    UI_Node* target = nullptr;
    bool const consumed = RouteCopy(event, [&](PointerEvent& copy) {
        HitResult_ const hit = UI_RouteTowardsLeaf_(copy, skipNativeChildren);
        target = hit.target;
        return hit.consumed;
    });
    return {consumed, target};
}

bool UI_Node::UI_DispatchPointerEventTowardsRoot(UI_Node* target, PointerEvent const& event)
{
    return RouteCopy(event, [&](PointerEvent& copy) { return UI_RouteTowardsRoot_(target, copy); });
}

bool UI_Node::UI_RouteTowardsRoot_(UI_Node* target, PointerEvent& event)
{
    return OfferTowardsRoot(this, target, event.GetPosition(),
        [&](UI_Node& node, UI_Node* deepest, PointT<float> const& point) {
            event.SetPosition(point);
            return node.UI_OfferPointerEvent(deepest, event);
        });
}

// Those who get a press before the node under the pointer may change the panel: typing ends in a
// field, or the row is chosen in which the node lies, and the owner makes all anew. What has gone
// by then gets nothing, and neither does what lies there instead. But a row may be there again.
UI_Node::HitResult_ UI_Node::UI_RouteTowardsLeaf_(PointerEvent& event, bool skipNativeChildren)
{
    bool const isPress = event.GetAction() == PointerEvent::kActionDown;
    auto const isThere = [this, isPress](UI_Node const& node) {
        bool const isSeen = !isPress || UI_AreAllParentsVisible(); // long for each move
        return isSeen && (&node == this || node.UI_IsChildOf(*this));
    };
    bool const wasThere = isThere(*this);
    auto const hasGone = [&](UI_Node const& node) { return wasThere && !isThere(node); };
    PressedRow& row = PressedRow::Get();
    PointT<float> start = event.GetPosition();
    if (isPress && (!row.Press(*this, start) || hasGone(*this)))
        return {true, this, HoldIfCounted(this)};
    bool isFiltered = false;
    bool isGone = false;
    bool isAgain = false; // and those on the way there have had it
    auto const offer = [&](UI_Node& node, UI_Node* target, PointT<float> const& position) {
        event.SetPosition(position);
        if (&node != target)
            return !(isAgain && !target) && node.UI_OfferPointerEvent(target, event);
        bool const wasSeen = isPress && node.UI_AreAllParentsVisible();
        if (!hasGone(node) && !std::exchange(isFiltered, true)
            && UI_DispatchPrePointerEvent(target, event))
            return true;
        isGone = hasGone(node) || (wasSeen && !node.UI_AreAllParentsVisible())
            || (isPress && !isAgain && row.IsElsewhere());
        return isGone || node.UI_OfferPointerEvent(target, event);
    };
    HitResult_ const hit = OfferTowardsLeaf<HitResult_>(*this, start, skipNativeChildren, offer);
    isAgain = isGone && isPress && isThere(*this) && row.GoAfter(*this, start);
    return isAgain ? OfferTowardsLeaf<HitResult_>(*this, start, skipNativeChildren, offer) : hit;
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
    if (answer)
        return *answer;
    // A press may tell owners first what people have typed elsewhere.
    bool const isStep = event.GetAction() == PointerEvent::kActionWheel;
    ScAnswering const itself(isStep ? node : nullptr);
    return node->UI_DoPointerEvent(target, event);
}

bool UI_Node::UI_DispatchCustomPointerEventToNode(
    UI_Node* target, boost::intrusive_ptr<UI_Node> node, PointerEvent const& event, bool& stop)
{
    return CallEventFunctions(node->mPointerFunctions, target, event, stop);
}

bool UI_Node::UI_DispatchCustomMouseEventToNode(
    UI_Node* target, boost::intrusive_ptr<UI_Node> node, MouseEvent const& event, bool& stop)
{
    return CallEventFunctions(node->mMouseFunctions, target, event, stop);
}

bool UI_Node::UI_DispatchCustomPreMouseEventToNode(
    UI_Node* target, boost::intrusive_ptr<UI_Node> node, MouseEvent const& event, bool& stop)
{
    return CallEventFunctions(node->mPreMouseFunctions, target, event, stop);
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

UI_Node::PressWhileTyping UI_Node::UI_DoPressWhileTyping(UI_Node* target)
{
    UI_Node* const parent = UI_GetParentNode();
    return parent ? parent->UI_DoPressWhileTyping(target) : kPressEndsTyping;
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
    return RouteCopy(event, [&](PointerEvent& copy) {
        auto& local = static_cast<MouseEvent&>(copy);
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
    });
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
    CaptureKeeper::Get().EndStale(); // whose node has gone, and would get no touch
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
