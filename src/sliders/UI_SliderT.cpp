#include "zylui/sliders/UI_SliderT.h"

#include "ui/ArrowKeys.h"
#include "ui/CaptureKeeper.h"
#include "utility/Axis.h"
#include "zylui/controls/UI_Button.h"

#include <cmath>
#include <limits>

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_NodeManager;
using zylcore::geom::Clamp;
using zylcore::geom::RoundToInt;
using zylcore::utility::HoldIfCounted;

template <class T>
UI_SliderT<T>::UI_SliderT(bool horizontal)
    : mHorizontal(horizontal)
{
    UI_SetNodeID("UI_SliderT");
}

// The value

template <class T> void UI_SliderT<T>::SetValueRange(Range_ range)
{
    if (ChangeCapture::Postpone_(*this, [=] { SetValueRange(range); }))
        return;
    bool const isByPeople = ui::CaptureKeeper::Get().IsAtWork() && GetSetter_() != SetBy::kAnswer;
    if (!isByPeople) // a view gets another size, say
        mLengthByOwner = range.second - range.first;
    auto const keepAlive = HoldIfCounted(this);
    if (SetKnownValue_(range, mValueRange))
        UpdateThumb();
}

template <class T> void UI_SliderT<T>::GoBackTo_(State_ const& state)
{
    SetValueRange(KeepWithinContent_(state.first));
    if (state.second)
        SetValueUnknown();
}

template <class T> void UI_SliderT<T>::SetExtent(Range_ extent)
{
    if (!this->SetLook_(extent, mExtent))
        return;
    this->ClearSegments_();
    UpdateThumb();
}

template <class T> void UI_SliderT<T>::AddSliderSegment(NumberSegmentT<T> const& point)
{
    UI_SegmentSupport<T>::AddSliderSegment(point);
    UpdateThumb();
}

template <class T> void UI_SliderT<T>::SetTicks(std::vector<float> const& ticks)
{
    auto const keepAlive = HoldIfCounted(this);
    if (!SetKnownValue_(ticks, mTicks))
        return;
    UpdateThumb();
    if (!mTicks.empty())
        mSnapToIntegralValues = false;
}

template <class T> void UI_SliderT<T>::SetSnapOnTicks(bool snap)
{
    auto const keepAlive = HoldIfCounted(this);
    if (SetKnownValue_(snap, mSnapOnTicks))
        UpdateThumb();
}

template <class T> void UI_SliderT<T>::SetSnapToIntegralValues(bool snap)
{
    mSnapToIntegralValues = snap;
    if (snap)
        this->SetLook_({}, mTicks);
}

template <class T> T UI_SliderT<T>::GetDefaultScrollSize(bool page) const
{
    T size = GetLength_();
    if (size == 0)
        size = (mExtent.second - mExtent.first) / 5;
    return page ? size : size / 10;
}

template <class T> T UI_SliderT<T>::GetScrollSize(bool page) const
{
    T const size = page ? mPageSize : mLineSize;
    return size == 0 ? GetDefaultScrollSize(page) : size;
}

// Keeps the range within the extent and on whole numbers.
template <class T> auto UI_SliderT<T>::MoveRange_(Range_ range, T delta) const -> Range_
{
    T const lowest = mExtent.first;
    T const length = range.second - range.first;
    T const highest = // a view may be larger than what it shows
        length > mExtent.second - lowest ? lowest + length : mExtent.second;
    delta =
        delta > 0 ? std::min(delta, highest - range.second) : std::max(delta, lowest - range.first);
    auto const move = [&](T end) {
        double moved = end + delta;
        if (mSnapToIntegralValues) {
            bool const isLine = delta != 0 && std::abs(delta) == mLineSize;
            moved = !isLine ? std::floor(moved + 0.5)
                : delta < 0 ? std::ceil(moved)
                            : std::floor(moved);
        }
        return Clamp(lowest, static_cast<T>(moved), highest);
    };
    return {move(range.first), move(range.second)};
}

template <class T> bool UI_SliderT<T>::OffsetScroll(T delta)
{
    if (delta == 0 || std::isnan(delta))
        return false;
    auto const keepAlive = HoldIfCounted(this);
    Range_ const before = mValueRange;
    SetValueRange(MoveRange_(before, delta));
    return mValueRange != before;
}

template <class T> void UI_SliderT<T>::Scroll(bool backward, bool page, T count)
{
    T distance = GetScrollSize(page) * count;
    if (mSnapToIntegralValues && distance > 0)
        distance = std::max<T>(1, distance); // or the value would be rounded back
    OffsetScroll(backward ? -distance : distance);
}

template <class T> template <class Change> void UI_SliderT<T>::ChangeByUser_(Change change)
{
    ChangeInOneStep_([&] {
        auto const before = GetState_();
        change();
        return GetState_() != before;
    });
}

template <class T> void UI_SliderT<T>::DoScroll(bool backward, bool page, T count)
{
    ChangeByUser_([=] { Scroll(backward, page, count); });
}

// The thumb

template <class T> void UI_SliderT<T>::InstallSliderThumb(UI_ControlView* thumb)
{
    boost::intrusive_ptr<ui::UI_Node> const old = ChildSize() ? ChildGet(0) : nullptr;
    ChildInsert(ChildBegin(), thumb);
    if (!old || old == thumb)
        return;
    if (thumb->UI_GetLocalRectF(true).IsEmpty())
        thumb->UI_SetLocalRectF(old->UI_GetLocalRectF(true)); // whose size may be that of the owner
    ChildRemove(old);
}

template <class T> void UI_SliderT<T>::SetThumbSize(double width, double height)
{
    RectT<float> frame = GetThumbRect();
    frame.SetWidth(static_cast<float>(width)).SetHeight(static_cast<float>(height));
    GetSliderThumb()->UI_SetLocalRectF(frame);
    mAutoThumbSize = false;
    UpdateThumb();
    UI_InvalidateAll(); // the track and its ticks begin under the middle of the thumb
}

template <class T> RectT<float> UI_SliderT<T>::GetThumbRect() const
{
    return ChildGet(0)->UI_GetLocalRectF(true);
}

template <class T> RectT<float> UI_SliderT<T>::GetSlideableRect() const
{
    return UI_GetLocalRectF(false);
}

template <class T> float UI_SliderT<T>::GetMinThumbSize() const
{
    return utility::Axis(IsVertical()).GetOther().GetLength(GetSlideableRect());
}

template <class T> bool UI_SliderT<T>::IsSlideable() const
{
    return IsValueKnown() && mExtent.first <= mValueRange.first
        && mValueRange.second <= mExtent.second && mValueRange != mExtent
        && mExtent.first < mExtent.second;
}

template <class T> T UI_SliderT<T>::GetFreeLength_() const
{
    return (mExtent.second - mExtent.first) - GetLength_();
}

template <class T> T UI_SliderT<T>::GetThumbPercent_() const
{
    if (this->HasSegments_())
        return this->ModelValueToSliderValue(mValueRange.first);
    T const free = GetFreeLength_();
    return free > 0 ? Clamp<T>(0, (mValueRange.first - mExtent.first) / free, 1) : 0;
}

template <class T> RectT<float> UI_SliderT<T>::GetCalculatedThumbRect(T percent) const
{
    RectT<float> const track = GetSlideableRect();
    float const trackLength = AlongTrack_(track.GetSize());
    if (!mAutoThumbSize) {
        PointT<float> const size = GetThumbRect().GetSize();
        auto const way = static_cast<float>(percent * (trackLength - AlongTrack_(size)));
        return mHorizontal ? RectT<float>({track.Left() + way, track.Bottom() - size.y}, size)
                           : RectT<float>({track.Left(), track.Top() + way}, size);
    }
    if (!(GetFreeLength_() > 0)) // else ticks have their places, also while there is no thumb
        return {};

    T const part = GetLength_() / (mExtent.second - mExtent.first);
    float const length = std::max<float>(RoundToInt(part * trackLength), GetMinThumbSize());
    float const start =
        RoundToInt(percent * (trackLength - length) + AlongTrack_(track.GetOrigin()));
    return utility::Axis(IsVertical()).Place(track, start, length);
}

template <class T> void UI_SliderT<T>::UpdateThumb()
{
    boost::intrusive_ptr<ui::UI_Node> const thumb = ChildGet(0);
    bool const fits = !mAutoThumbSize
        || (IsSlideable() && GetMinThumbSize() * 1.5f <= AlongTrack_(GetSlideableRect().GetSize()));
    if (fits)
        thumb->UI_SetLocalRectF(GetCalculatedThumbRect(GetThumbPercent_()));
    thumb->UI_Show(fits);
}

template <class T>
bool UI_SliderT<T>::IsSliderThumbCaptured(boost::intrusive_ptr<ui::InputCapture> capture) const
{
    return dynamic_cast<SliderThumbCapture<T>*>(capture.get()) && capture->GetNode() == this;
}

// Dragging

template <class T> T UI_SliderT<T>::GetNearestTick_(T value) const
{
    bool const isEven = !this->HasSegments_();
    T const length = mExtent.second - mExtent.first;
    T const percent =
        isEven ? (value - mExtent.first) / length : this->ModelValueToSliderValue(value);
    T nearest = percent;
    T distance = std::numeric_limits<T>::max();
    for (float const tick : mTicks) {
        T const tickDistance = std::abs(tick - percent);
        if (tickDistance <= distance) {
            nearest = tick;
            distance = tickDistance;
        }
    }
    return isEven ? nearest * length + mExtent.first : this->SliderValueToModelValue(nearest);
}

template <class T>
void UI_SliderT<T>::DoScrollThumb(
    PointT<float> const& offset, Flags<unsigned char> modifiers, Range_ startValue)
{
    T const travel =
        AlongTrack_(GetSlideableRect().GetSize()) - AlongTrack_(GetThumbRect().GetSize());
    T const free = GetFreeLength_();
    if (!(travel > 0 && free > 0))
        return;

    auto const keepAlive = HoldIfCounted(this);
    auto const before = GetState_();
    Range_ value = KeepWithinContent_(WithPresentLength_(startValue));
    T const way = AlongTrack_(offset) / travel;
    if (way != 0) {
        T delta = this->HasSegments_()
            ? this->SliderValueToModelValue(way + this->ModelValueToSliderValue(value.first))
                - value.first
            : way * free;
        T const line = GetEffectiveLineSize();
        if (mSnapLinesOnThumbScroll && line != 0)
            delta = std::round(delta / line) * line;
        value = MoveRange_(value, delta);
    }
    SetValueRange(value);
    if (way != 0 && !mTicks.empty() && mSnapOnTicks
        && (!mDoSnapToTicks || !*mDoSnapToTicks || CallFunction(mDoSnapToTicks, modifiers))) {
        T const tick = GetNearestTick_(mValueRange.first);
        SetValueRange({tick, tick});
    }
    if (GetState_() != before)
        ContinueInteractiveChange(modifiers);
}

template <class T>
void UI_SliderT<T>::ScrollToMousePosition(
    PointT<float> const& position, Flags<unsigned char> modifiers)
{
    auto const keepAlive = HoldIfCounted(this);
    auto const before = GetState_();
    T const length = GetLength_();
    T const lowest = mExtent.first;
    Range_ const start(lowest, std::isnan(length) ? lowest : lowest + length);
    SetValueRange(start);
    auto const atStart = GetState_();
    DoScrollThumb(position - GetThumbRect().GetCenter(), modifiers, start);
    if (atStart != before && GetState_() == atStart)
        ContinueInteractiveChange(modifiers); // otherwise it was sent
}

// The mouse

template <class T>
bool UI_SliderT<T>::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (IsDisabled())
        return false;

    SendHover(event);
    if (event.IsAction(PointerEvent::kActionDown)
        && event.IsButton(ui::kLeftButton | ui::kRightButton))
        return Press_(target, event);
    if (!event.IsAction(PointerEvent::kActionWheel) || event.GetMouseWheelDelta() == 0)
        return false;
    TurnWheel_(event);
    return true;
}

template <class T> bool UI_SliderT<T>::IsOnOverhang_(PointT<float> const& point) const
{
    float const overhang = AlongTrack_(GetThumbRect().GetSize()) * mSlideableDrawInsetPercent;
    float const place = AlongTrack_(point);
    return place <= overhang || place >= AlongTrack_(UI_GetLocalRectF(false).GetSize()) - overhang;
}

template <class T> bool UI_SliderT<T>::Press_(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (UI_WantsKeyboardFocus())
        UI_GainKeyboardFocus(ui::kFocusMouse);
    UI_ControlView const* const thumb = GetSliderThumb();
    bool const isOnThumb = target == thumb;
    if (!isOnThumb && target != this)
        return false;
    if (IsDisabled())
        return true; // by what followed from the loss of the focus elsewhere

    bool const isRightClick = event.IsButton(ui::kRightButton)
        || (mAltIsRightClick && !isOnThumb && event.GetModKey().IsSet(ui::kModKeyAlt));
    SliderBackgroundClickBehavior const behavior =
        isRightClick ? mRightClickBehavior : mLeftClickBehavior;
    UI_NodeManager* const manager = UI_NodeManager::Get();
    if (isOnThumb) {
        if (!isRightClick || behavior != kSliderBackgroundClick_None)
            manager->BeginInputCapture(new SliderThumbCapture<T>(this, event, /*jump=*/false));
        return true;
    }

    if (mIgnoreOverhangClicks && IsOnOverhang_(event.GetPosition()))
        return true;
    if (behavior == kSliderBackgroundClick_JumpToClick) {
        manager->BeginInputCapture(new SliderThumbCapture<T>(this, event, /*jump=*/true));
    } else if (behavior == kSliderBackgroundClick_Page && thumb->UI_IsShown()) {
        bool const isBefore =
            AlongTrack_(event.GetPosition()) < AlongTrack_(GetThumbRect().GetCenter());
        manager->BeginInputCapture(new SliderPagingCapture<T>(this,
            /*backward=*/isBefore != this->HasMostAtStart_(),
            UI_Button::GetDefaultButtonRepeatInterval(), event));
    }
    return true;
}

template <class T> void UI_SliderT<T>::TurnWheel_(ui::MouseEvent const& event)
{
    auto lines = static_cast<T>(event.GetMouseWheelDelta());
    Flags<unsigned char> const modifiers = event.GetModKey();
    if (mShiftIsFactor && modifiers.IsSet(ui::kModKeyShift))
        lines *= mShiftIncrement;
    if (mCmdIsFactor && modifiers.IsSet(ui::kModKeyControl))
        lines *= mCmdIncrement;
    if (mOptionIsFactor && modifiers.IsSet(ui::kModKeyAlt))
        lines *= mOptionIncrement;
    DoScroll((lines > 0) != mKeyboardAlternateIncrement, /*page=*/false, std::abs(lines));
}

// The keyboard

template <class T>
bool UI_SliderT<T>::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (IsDisabled())
        return false;
    if (!event.IsActionKeyDown())
        return UI_InteractiveControlView::UI_DoKeyboardEvent(target, event);

    PointT<float> const way = ui::GetArrowWay(event);
    if (float const forward = way.x + (mHorizontal ? -way.y : way.y); forward != 0) {
        DoScroll((forward < 0) != mKeyboardAlternateIncrement,
            event.GetModKey().IsSet(ui::kModKeyShift), 1);
        return true;
    }

    T const length = GetLength_();
    Range_ end = mValueRange;
    if (event.CompareCode(ui::kKeyCodeHome))
        end = {mExtent.first, mExtent.first + length};
    else if (event.CompareCode(ui::kKeyCodeEnd) && !(GetFreeLength_() < 0))
        end = {mExtent.second - length, mExtent.second};
    if (end == mValueRange)
        return UI_InteractiveControlView::UI_DoKeyboardEvent(target, event);
    ChangeByUser_([=] { SetValueRange(end); });
    return true;
}

// What follows from changes elsewhere

template <class T> void UI_SliderT<T>::UI_SizeChanged(RectT<float> const& bounds)
{
    UpdateThumb();
    UI_InteractiveControlView::UI_SizeChanged(bounds);
}

template <class T> void UI_SliderT<T>::UI_FocusChanged(ui::FocusChangeReason reason)
{
    UI_InteractiveControlView::UI_FocusChanged(reason);
    GetSliderThumb()->UI_InvalidateAll(); // it shows the focus
}

template <class T> void UI_SliderT<T>::KnownValueStateChanged()
{
    auto const keepAlive = HoldIfCounted(this);
    UI_InteractiveControlView::KnownValueStateChanged();
    UpdateThumb();
}

template class UI_SliderT<float>;
template class UI_SliderT<double>;

} // namespace zylui::controls
