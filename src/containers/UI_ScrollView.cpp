#include "zylui/containers/UI_ScrollView.h"

#include "MouseInput.h"
#include "ScrollCaptures.h"
#include "ui/AddShown.h"
#include "ui/Cursor.h"
#include "ui/GiveRole.h"
#include "zylcore/errors/Contract.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/OS_EditTextItem_WIN.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/ui/UI_ToolTipManager.h"

#include <cmath>

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_NodeManager;
using zylcore::geom::Clamp;
using zylcore::utility::HoldIfCounted;
using zylcore::utility::ScIncDec;
using Range = std::pair<float, float>;

namespace {

constexpr Flags<ULong32> kNow(ui::UI_Node::kUpdateWindowNow);

bool IsShown(boost::intrusive_ptr<ui::UI_SubView> const& view)
{
    return view && view->UI_IsShown();
}

// The part of the extent that shows in a view of that length. What is shorter begins at its start.
Range GetVisibleRange(float scroll, float length, Range extent)
{
    length = std::max(length, 0.f);
    if (length >= extent.second - extent.first)
        return {extent.first, extent.first + length};
    float const first = Clamp(extent.first, scroll, extent.second - length);
    return {first, std::min(first + length, extent.second)};
}

// What is longer than the view, such as a time line, fills that by the shortest way. People who see
// nothing of it come to its beginning.
Range GetPartToShow(Range const& wanted, Range const& seen)
{
    float const length = seen.second - seen.first;
    bool const isSeen = wanted.first < seen.second && seen.first < wanted.second;
    if (!isSeen || wanted.second - wanted.first <= length)
        return wanted;
    float const first = std::clamp(seen.first, wanted.first, wanted.second - length);
    return {first, first + length};
}

RectT<float> GetPartToShow(RectT<float> const& wanted, RectT<float> const& seen)
{
    auto const [left, right] =
        GetPartToShow(Range{wanted.Left(), wanted.Right()}, {seen.Left(), seen.Right()});
    auto const [top, bottom] =
        GetPartToShow(Range{wanted.Top(), wanted.Bottom()}, {seen.Top(), seen.Bottom()});
    return {left, top, right - left, bottom - top};
}

float RoundToSteps(float value, float stepsPerUnit)
{
    return stepsPerUnit > 0 ? std::round(value * stepsPerUnit) / stepsPerUnit : value;
}

void RoundToWholeUnits(UI_ScrollBar& bar)
{
    auto const round = [](Range range) {
        return Range(std::round(range.first), std::round(range.second));
    };
    bar.SetValue(round(bar.GetValue()));
    bar.SetExtent(round(bar.GetExtent()));
}

// The owner of a disabled scroll view may still show another part of it.
bool MoveBar(UI_ScrollBar& bar, float distance, Range const* start)
{
    if (bar.UI_GetSelfDisabled())
        return false;
    Range const before = bar.GetValue();
    if (start) // what is visible may have another length by now
        distance += start->first - before.first;
    bar.OffsetScroll(distance);
    return bar.GetValue() != before;
}

} // namespace

UI_ScrollView::UI_ScrollView(Flags<ULong32> options, boost::intrusive_ptr<ui::UI_SubView> content)
    : mOptions(options)
    , mScrollBarSize(UI_ScrollBar::GetDefaultSize())
{
    UI_SetNodeID("UI_ScrollView");
    ui::AddShown(*this, new UI_ScrollTransformView);
    if (!content)
        content = new ui::UI_SubView;
    content->UI_Show(true);
    GetTransformView()->ChildPushBack(content);

    auto const addBar = [&](ScrollBarFlag direction, ScrollViewOption without) {
        boost::intrusive_ptr<UI_ScrollBar> const bar(new UI_ScrollBar(Flags<ULong32>(direction)));
        ChildPushBack(bar);
        bar->SetDisabled(options.IsSet(without));
    };
    addBar(kScrollBarHorizontal, kScrollViewNoHorizontalScrollBar);
    addBar(kScrollBarVertical, kScrollViewNoVerticalScrollBar);

    if (options.IsSet(kScrollViewWheelNeedsControl))
        UI_SetStateFlags(UI_GetStateFlags().Set(kStateFiltersChildren));
    Update();
}

UI_ScrollView::~UI_ScrollView() = default;

// The parts

UI_ScrollBar const* UI_ScrollView::GetScrollBarX() const
{
    return ChildGetAs<UI_ScrollBar>(1, /*plain=*/false);
}

UI_ScrollBar const* UI_ScrollView::GetScrollBarY() const
{
    return ChildGetAs<UI_ScrollBar>(2, /*plain=*/false);
}

ui::UI_SubView const* UI_ScrollView::GetContentView() const
{
    auto const content = GetTransformView()->ChildGet(0);
    ZYL_REQUIRE(content->UI_IsSubView());
    return static_cast<UI_SubView const*>(content.get()); // asked too often for a dynamic_cast
}

void UI_ScrollView::SetInlineView_(
    boost::intrusive_ptr<UI_SubView>& member, boost::intrusive_ptr<UI_SubView> const& view)
{
    auto const keepAlive = HoldIfCounted(this);
    ui::GiveRole(*this, member, &member == &mHorizInlineView ? mVertInlineView : mHorizInlineView,
        view, ChildSize());
    Update();
}

void UI_ScrollView::SetHorizInlineView(boost::intrusive_ptr<UI_SubView> view)
{
    SetInlineView_(mHorizInlineView, view);
}

void UI_ScrollView::SetVertInlineView(boost::intrusive_ptr<UI_SubView> view)
{
    SetInlineView_(mVertInlineView, view);
}

// Also one that a host puts in place of ours. While people hold it the view lives, so that owners
// who make their panel anew as they hear of a step hear of the end, too.
void UI_ScrollView::ChildAdded(boost::intrusive_ptr<UI_Node> child)
{
    UI_InteractiveControlView::ChildAdded(child);
    auto* const bar = dynamic_cast<UI_ScrollBar*>(child.get());
    if (!bar)
        return;
    boost::intrusive_ptr<UI_ScrollView> held;
    bar->NotifyWhenChangedInteractively(
        mHeard[bar].Add([this, bar, held](UI_InteractiveControlChangedMessage* message) mutable {
            auto const keepAlive = held;
            auto const phase = message->GetChangeMessage();
            if (phase == message->kBeginChange)
                held = HoldIfCounted(this);
            else if (phase != message->kContinueChange)
                held = nullptr;
            int const place = bar->UI_GetIndex();
            if (place == 1 || place == 2) // else it is an inline view
                ScrollBarChanged(message);
        }));
}

void UI_ScrollView::ChildRemoved(boost::intrusive_ptr<UI_Node> child)
{
    mHeard.erase(child.get());
    UI_InteractiveControlView::ChildRemoved(child);
    for (auto* const member : {&mHorizInlineView, &mVertInlineView}) {
        if (child != *member)
            continue;
        *member = nullptr; // it has another place now
        if (ChildSize() > 0) // else all go
            Update();
    }
}

// Layout

void UI_ScrollView::UI_SizeChanged(RectT<float> const& bounds)
{
    Layout(bounds);
    UI_InteractiveControlView::UI_SizeChanged(bounds);
}

void UI_ScrollView::SetScale(PointT<float> const& scale)
{
    ScaleMatrixT<float>({0, 0}, scale).Invert(/*raiseIfSingular=*/true);
    auto const keepAlive = HoldIfCounted(this);
    if (SetLook_(scale, mScale))
        Update();
}

void UI_ScrollView::SetScrollBarSize(float size)
{
    mScrollBarSize = size;
    Update();
}

bool UI_ScrollView::HasScrollBars_() const
{
    return mOptions.IsClear(kScrollViewPassive) && mOptions.IsClear(kScrollViewPanWithLeftButton);
}

// Each bar takes room from the other direction: the inner size is what both leave.
UI_ScrollView::ShownBars_ UI_ScrollView::ChooseBars_(
    PointT<float> content, PointT<float> all, PointT<float> inner) const
{
    bool const hasInlineX = IsShown(mHorizInlineView);
    bool const hasInlineY = IsShown(mVertInlineView);
    bool const wantsX = hasInlineX || mOptions.IsClear(kScrollViewNoHorizontalScrollBar);
    bool const wantsY = hasInlineY || mOptions.IsClear(kScrollViewNoVerticalScrollBar);
    if (mOptions.IsSet(kScrollViewAlwaysShowScrollBars))
        return {wantsX, wantsY};
    if (!hasInlineX && !(wantsX && content.x > all.x) && !(wantsY && content.y > all.y))
        return {};
    return {hasInlineX || (wantsX && content.x > inner.x),
        hasInlineY || (wantsY && content.y > inner.y)};
}

void UI_ScrollView::PlaceInlineView_(
    boost::intrusive_ptr<UI_SubView> const& view, PointT<float> const& origin)
{
    if (IsShown(view))
        view->UI_SetLocalRectF({origin, view->UI_GetLocalRectF(true).GetSize()});
}

// Takes the room for the bars from the visible part.
UI_ScrollView::ShownBars_ UI_ScrollView::PlaceBars_(
    PointT<float> contentSize, RectT<float>& visible)
{
    constexpr int kLayoutsToSettle = 2;

    RectT<float> const all = visible;
    // A bar that has no room stays within the view all the same.
    PointT<float> const size(
        std::min(mScrollBarSize, all.Width()), std::min(mScrollBarSize, all.Height()));
    RectT<float> barX(all.Left(), all.Bottom() - size.y, all.Width() - size.x + 1, size.y);
    RectT<float> barY(all.Right() - size.x, all.Top(), size.x, all.Height() - size.y + 1);
    PointT<float> const inner(barY.Left() - all.Left(), barX.Top() - all.Top());
    PointT<float> const beforeX(0, barX.Top());
    PointT<float> const beforeY(barY.Left(), 0);
    if (IsShown(mHorizInlineView))
        barX.SetLeft(beforeX.x + mHorizInlineView->UI_GetLocalRectF(true).Width());
    if (IsShown(mVertInlineView))
        barY.SetTop(beforeY.y + mVertInlineView->UI_GetLocalRectF(true).Height());

    ShownBars_ shown = ChooseBars_(contentSize, all.GetSize(), inner);
    // A picture as wide as its place may fit beside a bar, and need that again without it.
    if (mLayoutsUnderWay > kLayoutsToSettle) {
        shown.horizontal |= GetScrollBarX()->UI_IsViewVisible();
        shown.vertical |= GetScrollBarY()->UI_IsViewVisible();
    }
    if (shown.horizontal) {
        if (!shown.vertical)
            barX.SetRight(all.Right());
        GetScrollBarX()->UI_SetLocalRectF(barX);
        visible.SetHeight(inner.y);
    }
    if (shown.vertical) {
        if (!shown.horizontal)
            barY.SetBottom(all.Bottom());
        GetScrollBarY()->UI_SetLocalRectF(barY);
        visible.SetWidth(inner.x);
    }
    int const layout = mLayouts;
    PlaceInlineView_(mHorizInlineView, beforeX);
    if (layout == mLayouts)
        PlaceInlineView_(mVertInlineView, beforeY);
    return shown;
}

void UI_ScrollView::Layout(RectT<float> const& bounds)
{
    if (ChildSize() == 0)
        return;
    auto const keepAlive = HoldIfCounted(this);
    ScIncDec<int> const underWay(&mLayoutsUnderWay);
    UI_ScrollTransformView& transform = *GetTransformView();
    UI_SubView& content = *GetContentView();
    // Who hears of a step may change the content or take out an inline view. Then all has been laid
    // out anew, and what is left of this layout is out of date.
    auto const runInTurn = [this, layout = ++mLayouts](auto const&... steps) {
        return ((steps(), layout == mLayouts) && ...);
    };
    PointT<float> const scroll = -transform.UI_GetMatrix().GetTranslation();
    if (!runInTurn([&] { SetTransform_(-scroll); })) // there may be a new scale
        return;
    ScaleMatrixT<float> const toView = content.UI_GetSelfToParentMatrix().Translate(
        -transform.UI_GetMatrix().GetTranslation()); // there may be other pixels, too
    ScaleMatrixT<float> toContent = toView;
    toContent.Invert(/*raiseIfSingular=*/true);
    RectT<float> extent = mContentRect;
    toView.Transform(extent);
    Range const extentX(extent.Left(), extent.Right());
    Range const extentY(extent.Top(), extent.Bottom());

    RectT<float> visible = bounds;
    ShownBars_ shown;
    auto const placeBars = [&] {
        if (HasScrollBars_())
            shown = PlaceBars_(extent.GetSize(), visible);
    };
    if (!runInTurn(placeBars))
        return;
    Range const valueX = GetVisibleRange(scroll.x, visible.Width(), extentX);
    Range const valueY = GetVisibleRange(scroll.y, visible.Height(), extentY);
    auto const updateBar = [&](UI_ScrollBar& bar, Range range, Range value, bool show) {
        bar.SetExtent(range);
        bar.SetValue(value);
        if (HasScrollBars_())
            bar.SetDisabled(!show || !bar.IsScrollable()); // it no longer moves the content
    };
    auto const placeTransform = [&] {
        if (!visible.IsEmpty())
            transform.UI_SetLocalRectF(visible);
    };

    // The content view also fills what the content leaves free. Some content begins before (0, 0).
    PointT<float> begin(std::min(extentX.first, 0.f), std::min(extentY.first, 0.f));
    PointT<float> end(
        std::max(extentX.second, valueX.second), std::max(extentY.second, valueY.second));
    toContent.Transform(begin);
    toContent.Transform(end);
    RectT<float> const whole(begin, end - begin);

    runInTurn([&] { transform.UI_Show(!visible.IsEmpty()); }, placeTransform,
        [&] { updateBar(*GetScrollBarX(), extentX, valueX, shown.horizontal); },
        [&] { GetScrollBarX()->UI_Show(shown.horizontal); },
        [&] { updateBar(*GetScrollBarY(), extentY, valueY, shown.vertical); },
        [&] { GetScrollBarY()->UI_Show(shown.vertical); },
        [&] {
            int const stays = valueX.first == scroll.x && valueY.first == scroll.y;
            mAnimationSteps += stays; // what people have set in motion goes on
            zylcore::utility::ScAtEnd const done([&] { mAnimationSteps -= stays; });
            SetTransformMatrixFromScroll(/*trackVelocity=*/false);
        },
        [&] { content.UI_SetLocalOrigin(begin); }, [&] { content.UI_SetLocalRectF(whole); });
}

// Scrolling

RectT<float> UI_ScrollView::GetViewedContentRectF() const
{
    ScaleMatrixT<float> toContent = GetContentView()->UI_GetSelfToParentMatrix();
    toContent.Invert(/*raiseIfSingular=*/true);
    RectT<float> rect = GetViewableRectF();
    toContent.Transform(rect);
    return rect;
}

// Lines between pixels would be blurred. Every node of the content hears of a new matrix.
bool UI_ScrollView::SetTransform_(PointT<float> const& translation)
{
    UI_ScrollTransformView& transform = *GetTransformView();
    ScaleMatrixT<float> const& matrix = transform.UI_GetMatrix();
    PointT<float> const pixels = UI_GetSelfToRootMatrix(transform).GetScale();
    PointT<float> const whole(
        RoundToSteps(translation.x, pixels.x), RoundToSteps(translation.y, pixels.y));
    if (matrix.GetTranslation() == whole && matrix.GetScale() == mScale)
        return false;
    transform.UI_SetMatrix({whole, mScale});
    return true;
}

void UI_ScrollView::SetTransformMatrixFromScroll(bool trackVelocity)
{
    auto const keepAlive = HoldIfCounted(this);
    // The bars of a disabled scroll view keep their place. Content that fits stays where it is, as
    // long as all of it shows there.
    auto const getScroll = [](UI_ScrollBar const& bar, float length) {
        auto const [first, end] = bar.GetExtent();
        if (!bar.UI_GetSelfDisabled())
            return bar.GetValue().first;
        return std::min(first, end - first <= length ? std::max(end - length, 0.f) : 0.f);
    };
    PointT<float> const room = GetViewableRectF().GetSize();
    PointT<float> const scroll(
        getScroll(*GetScrollBarX(), room.x), getScroll(*GetScrollBarY(), room.y));
    if (SetTransform_(-scroll))
        GetContentView()->UI_InvalidateAll();
    SetVelocityFromScrollChange(trackVelocity);
    UpdateAnimation();
}

void UI_ScrollView::OffsetScroll(
    PointT<float> const& delta, Range const* startX, Range const* startY, bool updateNow)
{
    // People who pan have the content until they let go, though the owner follows a film, say.
    auto const held = UI_NodeManager::GetConst()->GetActiveInputCapture(this);
    if (HasStepped_() && GetSetter_() == SetBy::kOwner
        && dynamic_cast<PanScrollCapture const*>(held.get()))
        return;
    DoOffsetScroll(delta, startX, startY, updateNow, /*trackVelocity=*/false);
}

void UI_ScrollView::DoOffsetScroll(PointT<float> const& delta, Range const* startX,
    Range const* startY, bool updateNow, bool trackVelocity)
{
    auto const keepAlive = HoldIfCounted(this);
    bool const movedX = MoveBar(*GetScrollBarX(), -delta.x, startX);
    bool const movedY = MoveBar(*GetScrollBarY(), -delta.y, startY);
    if (!movedX && !movedY)
        return;
    SetTransformMatrixFromScroll(trackVelocity);
    if (updateNow)
        UI_UpdateNow(kNow);
}

void UI_ScrollView::ScrollIntoView(RectT<float> const& rect, bool updateNow)
{
    auto const getDelta = [](Range visible, Range wanted) {
        if (visible.first > wanted.first)
            return visible.first - wanted.first;
        // A rect that is too long shows its start.
        return std::min(
            0.f, std::max(visible.first - wanted.first, visible.second - wanted.second));
    };
    RectT<float> const visible = GetViewedContentRectF();
    PointT<float> delta(getDelta({visible.Left(), visible.Right()}, {rect.Left(), rect.Right()}),
        getDelta({visible.Top(), visible.Bottom()}, {rect.Top(), rect.Bottom()}));
    delta *= GetContentView()->UI_GetSelfToParentMatrix().GetScale();
    OffsetScroll(delta, nullptr, nullptr, updateNow);
}

void UI_ScrollView::UI_PrepareForKeyboardFocusFromAdvance(ui::UI_Node* candidate)
{
    auto const keepAlive = HoldIfCounted(this);
    RectT<float> const before = GetViewedContentRectF();
    ui::UI_SubView const& content = *GetContentView();
    if (mOptions.IsClear(kScrollViewPassive) && candidate->UI_IsChildOf(content)
        && candidate->UI_AreAllParentsVisible()) {
        RectT<float> rect = candidate->UI_GetLocalRectF(false);
        UI_GetSelfToSpecificParentMatrix(*candidate, &content).Transform(rect);
        ScrollIntoView(GetPartToShow(rect, GetViewedContentRectF()), /*updateNow=*/false);
    }
    UI_InteractiveControlView::UI_PrepareForKeyboardFocusFromAdvance(candidate);
    TellIfMoved_(before, Flags<unsigned char>());
}

void UI_ScrollView::ScrollBarChanged(UI_InteractiveControlChangedMessage* message)
{
    constexpr float kTolerance = 1e-6f;

    auto const keepAlive = HoldIfCounted(this);
    bool const isFinish = message->GetChangeMessage() == message->kFinishChange;
    if (!isFinish && message->GetChangeMessage() != message->kContinueChange)
        return ForwardInteractiveControlMessageFromChild(message);
    auto& bar = *zylcore::utility::CheckedDynamicCast<UI_ScrollBar>(message->GetSubject());
    if (isFinish) {
        // A short way along the bar may be a long one in the content.
        PointT<float> const velocity = GetVelocityAtRelease_(bar.GetEffectivePageSize());
        SetTransformMatrixFromScroll(/*trackVelocity=*/false); // whatever the owner has shown since
        SetAnimationVelocity(velocity);
        return FinishInteractiveChange(); // forwarding it would also tell of a new value
    }
    PointT<float> const scale = UI_GetSelfToRootMatrix(*GetContentView()).GetScale();
    if (std::abs(scale.x - 1) <= kTolerance && std::abs(scale.y - 1) <= kTolerance)
        RoundToWholeUnits(bar);
    // A line or a page is a step, and has no speed.
    SetTransformMatrixFromScroll(
        bar.IsSliderThumbCaptured(UI_NodeManager::Get()->GetInputCapture()));
    ContinueInteractiveChange(message->GetModKeys());
    GetTransformView()->UI_UpdateNow(kNow);
}

// The mouse

bool UI_ScrollView::CanPan_() const
{
    return mOptions.IsClear(kScrollViewNoPan)
        && (GetScrollBarX()->IsSlideable() || GetScrollBarY()->IsSlideable());
}

bool UI_ScrollView::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (mOptions.IsSet(kScrollViewPassive) || IsDisabled())
        return false;

    UI_NodeManager* const manager = UI_NodeManager::Get();
    // The text of a field takes a press when nobody else has. A film is panned.
    bool const isPanPress = event.IsMiddleButtonSingleDown()
        || (mOptions.IsSet(kScrollViewPanWithLeftButton) && event.IsLeftButtonSingleDown()
            && !dynamic_cast<OS_EditTextItem_WIN*>(target));
    if (isPanPress && CanPan_()) {
        if (!GetHeldModifiers(event).IsEmpty())
            return false;
        manager->BeginInputCapture(new PanScrollCapture(this, event));
        return IsHandled_();
    }
    if (!event.IsAction(PointerEvent::kActionWheel)
        || !(ZoomsByWheel_(event) || (ScrollsByWheel_(event) && GetScrollBarForWheel_(event))))
        return false;

    // A gesture that is under way has had this turn already.
    if (!manager->GetActiveInputCapture(this)) {
        boost::intrusive_ptr<WheelScrollCapture> const gesture(new WheelScrollCapture(this, event));
        manager->BeginInputCapture(gesture);
        gesture->Turn(event);
    }
    return IsHandled_();
}

bool UI_ScrollView::UI_DoCursor(
    ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers)
{
    return mOptions.IsSet(kScrollViewPanWithLeftButton) && CanPan_()
        ? ui::DisplayCursor(ui::kOpenHandCursor)
        : UI_InteractiveControlView::UI_DoCursor(target, point, modifiers);
}

} // namespace zylui::controls
