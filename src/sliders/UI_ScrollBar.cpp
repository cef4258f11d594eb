#include "zylui/sliders/UI_ScrollBar.h"

#include "ui/CaptureKeeper.h"
#include "ui/CustomSetting.h"
#include "utility/Axis.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/sliders/UI_ScrollButton.h"
#include "zylui/sliders/UI_ScrollThumb.h"

#include <algorithm>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

bool IsScrollBarArrowPositionTogether()
{
    return ui::GetCustomSetting(ui::SCROLLBAR_ARROW_TOGETHER, false);
}

UI_ScrollBar::UI_ScrollBar(Flags<ULong32> flags)
    : UI_SliderT(flags.IsSet(kScrollBarHorizontal))
    , mFlags(flags)
    , mScrollButtonsTogether(IsScrollBarArrowPositionTogether())
{
    UI_SetNodeID("UI_ScrollBar");
    SetAccessibleRole(accessibility::kRoleScrollBar);
    bool const isVertical = flags.IsSet(kScrollBarVertical);
    InstallSliderThumb(new UI_ScrollThumb(isVertical, mScrollButtonsTogether));
    if (HasArrows_())
        InstallScrollButtons(new UI_ScrollButton(true, isVertical, mScrollButtonsTogether),
            new UI_ScrollButton(false, isVertical, mScrollButtonsTogether));
}

// The arrows

void UI_ScrollBar::InstallScrollButtons(UI_Button* first, UI_Button* second)
{
    boost::intrusive_ptr<UI_Button> const arrows[] = {first, second};
    for (std::size_t i = std::min<std::size_t>(ChildSize(), 3); i-- > 1;) {
        boost::intrusive_ptr<ui::UI_Node> const old = ChildGet(i);
        ui::CaptureKeeper::Get().EndIn(*old); // while it is heard
        if (old != first && old != second)
            ChildRemove(old);
    }
    mArrowFunctions.Clear();
    ui::MessageCallback const callback = mArrowFunctions.Add(
        [this](UI_InteractiveControlChangedMessage* message) { ScrollButtonChanged(message); });
    std::size_t place = 0;
    for (auto const& arrow : arrows) { // before what the host has added
        if (++place >= ChildSize() || ChildGet(place) != arrow)
            ChildInsert(place, arrow);
        arrow->NotifyWhenChangedInteractively(callback);
        arrow->UI_Show(true);
    }
    UpdateChildPositions();
}

void UI_ScrollBar::SetScrollButtonsTogether(bool together)
{
    mScrollButtonsTogether = together;
    UpdateChildPositions();
    UpdateThumb();
}

void UI_ScrollBar::UpdateChildPositions()
{
    constexpr double kArrowLengthToThickness = 15 / 11.0;

    if (!HasArrows_())
        return;
    utility::Axis const axis(IsVertical());
    RectT<float> const bar = UI_GetLocalRectF(false);
    float const thickness = axis.GetOther().GetLength(bar);
    float const length = axis.GetLength(bar);
    float arrow = zylcore::geom::RoundToInt((thickness - 2) * kArrowLengthToThickness);
    arrow = zylcore::geom::Clamp(0.f, arrow, length / 2);

    auto const place = [&](bool first, float start) {
        GetScrollButton(first)->UI_SetLocalRectF(axis.Place(bar, start, arrow));
    };
    place(true, mScrollButtonsTogether ? length - 2 * arrow : 0);
    place(false, length - arrow);
}

void UI_ScrollBar::ScrollButtonChanged(UI_InteractiveControlChangedMessage* message)
{
    using Message = UI_InteractiveControlChangedMessage;

    auto const keepAlive = HoldIfCounted(this);
    auto const change = message->GetChangeMessage();
    if (change != Message::kBeginChange && IsChanging_() && HasStepped_())
        GoBackTo_({WithPresentLength_(mReached.first), mReached.second}); // whatever he shows
    if (change == Message::kCancelChange && HasStepped_())
        return FinishWithNewValue_(); // who lets go beside the arrow has scrolled all the same
    if (change != Message::kContinueChange)
        return ForwardInteractiveControlMessageFromChild(message);
    Range_ const before = GetValueRange();
    Scroll(message->GetSubject() == GetScrollButton(true), /*page=*/false, 1);
    if (GetValueRange() != before)
        ContinueInteractiveChange(message->GetModKeys());
    mReached = GetState_(); // with the owner's answer
}

bool UI_ScrollBar::AcceptStep_(UI_InteractiveControlChangedMessage&)
{
    mReached = GetState_();
    return true;
}

// The thumb

UI_ScrollThumb const* UI_ScrollBar::GetScrollThumb() const
{
    return zylcore::utility::CheckedDynamicCast<UI_ScrollThumb>(GetSliderThumb());
}

RectT<float> UI_ScrollBar::GetSlideableRect() const
{
    RectT<float> const all = UI_GetLocalRectF(false);
    if (!HasArrows_())
        return all;
    utility::Axis const axis(IsVertical());
    auto const [first, firstEnd] = axis.GetSpan(GetScrollButton(true)->UI_GetLocalRectF(true));
    float const second = axis.GetSpan(GetScrollButton(false)->UI_GetLocalRectF(true)).first;
    return mScrollButtonsTogether ? axis.PlaceBetween(all, 0, first)
                                  : axis.PlaceBetween(all, firstEnd, second);
}

void UI_ScrollBar::UpdateThumb()
{
    if (HasArrows_()) {
        bool const isSlideable = IsSlideable();
        for (bool const first : {true, false})
            GetScrollButton(first)->SetDisabled(!isSlideable);
    }
    UI_SliderT::UpdateThumb();
}

auto UI_ScrollBar::KeepWithinContent_(Range_ range) const -> Range_
{
    float const lowest = GetExtent().first;
    return MoveRange_({lowest, lowest + range.second - range.first}, range.first - lowest);
}

void UI_ScrollBar::UI_SizeChanged(RectT<float> const& bounds)
{
    UpdateChildPositions();
    UI_SliderT::UI_SizeChanged(bounds);
}

// Accessibility

bool UI_ScrollBar::Acc_GetValue(UTF16String& value) const
{
    auto const [lowest, highest] = GetExtent();
    float const length = highest - lowest;
    float const percent = length == 0 ? 0 : (GetValueRange().first - lowest) * 100 / length;
    value = zylcore::utility::NumberToString(percent, 0, 0, Flags<unsigned short>());
    return true;
}

} // namespace zylui::controls
