#include "zylui/sliders/UI_ScrollBar.h"

#include "ui/CustomSetting.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/sliders/UI_ScrollButton.h"
#include "zylui/sliders/UI_ScrollThumb.h"

namespace zylui::controls {

using zylcore::utility::CheckedDynamicCast;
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
    bool const isVertical = flags.IsSet(kScrollBarVertical);
    InstallSliderThumb(new UI_ScrollThumb(isVertical, mScrollButtonsTogether));
    if (HasArrows())
        InstallScrollButtons(new UI_ScrollButton(true, isVertical, mScrollButtonsTogether),
            new UI_ScrollButton(false, isVertical, mScrollButtonsTogether));
}

// The arrows

void UI_ScrollBar::InstallScrollButtons(UI_Button* first, UI_Button* second)
{
    while (ChildSize() > 1)
        ChildRemove(ChildGet(1));
    mArrowFunctions.Clear();
    ui::MessageCallback const callback = mArrowFunctions.Add(
        [this](UI_InteractiveControlChangedMessage* message) { ScrollButtonChanged(message); });
    for (UI_Button* const button : {first, second}) {
        ChildPushBack(button);
        button->NotifyWhenChangedInteractively(callback);
        button->UI_Show(true);
    }
    UpdateChildPositions();
}

UI_Button* UI_ScrollBar::GetScrollButton(bool first)
{
    return ChildGetAs<UI_Button>(first ? 1 : 2, /*plain=*/false);
}

UI_Button const* UI_ScrollBar::GetScrollButton(bool first) const
{
    return ChildGetAs<UI_Button>(first ? 1 : 2, /*plain=*/false);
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

    if (!HasArrows())
        return;
    RectT<float> const bar = UI_GetLocalRectF(false);
    float const thickness = IsHorizontal() ? bar.Height() : bar.Width();
    float const length = IsHorizontal() ? bar.Width() : bar.Height();
    float arrow = zylcore::geom::RoundToInt((thickness - 2) * kArrowLengthToThickness);
    arrow = zylcore::geom::Clamp(0.f, arrow, length / 2);

    auto const place = [&](bool first, float start) {
        GetScrollButton(first)->UI_SetLocalRectF(IsHorizontal()
                ? RectT<float>(start, 0, arrow, thickness)
                : RectT<float>(0, start, thickness, arrow));
    };
    place(true, mScrollButtonsTogether ? length - 2 * arrow : 0);
    place(false, length - arrow);
}

void UI_ScrollBar::ScrollButtonChanged(UI_InteractiveControlChangedMessage* message)
{
    if (message->GetChangeMessage() != UI_InteractiveControlChangedMessage::kContinueChange) {
        ForwardInteractiveControlMessageFromChild(message);
        return;
    }
    auto const keepAlive = HoldIfCounted(this);
    Range const before = GetValueRange();
    Scroll(message->GetSubject() == GetScrollButton(true), /*page=*/false, 1);
    if (GetValueRange() != before)
        ContinueInteractiveChange(message->GetModKeys());
}

// The thumb

UI_ScrollThumb* UI_ScrollBar::GetScrollThumb()
{
    return CheckedDynamicCast<UI_ScrollThumb>(GetSliderThumb());
}

UI_ScrollThumb const* UI_ScrollBar::GetScrollThumb() const
{
    return CheckedDynamicCast<UI_ScrollThumb>(GetSliderThumb());
}

RectT<float> UI_ScrollBar::GetSlideableRect() const
{
    RectT<float> track = UI_GetLocalRectF(false);
    if (!HasArrows())
        return track;
    RectT<float> const first = GetScrollButton(true)->UI_GetLocalRectF(true);
    RectT<float> const second = GetScrollButton(false)->UI_GetLocalRectF(true);
    if (IsHorizontal()) {
        track.SetRight(mScrollButtonsTogether ? first.Left() : second.Left());
        if (!mScrollButtonsTogether)
            track.SetLeft(first.Right());
    } else {
        track.SetBottom(mScrollButtonsTogether ? first.Top() : second.Top());
        if (!mScrollButtonsTogether)
            track.SetTop(first.Bottom());
    }
    return track;
}

void UI_ScrollBar::UpdateThumb()
{
    if (HasArrows()) {
        bool const isSlideable = IsSlideable();
        for (bool const first : {true, false})
            GetScrollButton(first)->SetDisabled(!isSlideable);
    }
    RectT<float> const before = GetThumbRect();
    UI_SliderT::UpdateThumb();
    if (GetThumbRect() != before)
        UI_InvalidateAll(); // the thumb's shadow lies beside it
}

auto UI_ScrollBar::GetPresentRange(Range start) const -> Range
{
    Range const now = GetValueRange();
    return MoveRange(now, start.first - now.first);
}

void UI_ScrollBar::UI_SizeChanged(RectT<float> const& bounds)
{
    UpdateChildPositions();
    UI_SliderT::UI_SizeChanged(bounds);
}

// Accessibility

bool UI_ScrollBar::Acc_GetRole(accessibility::Role& role) const
{
    role = accessibility::kRoleScrollBar;
    return true;
}

bool UI_ScrollBar::Acc_GetValue(UTF16String& value) const
{
    auto const [lowest, highest] = GetExtent();
    float const length = highest - lowest;
    float const percent = length == 0 ? 0 : (GetValueRange().first - lowest) * 100 / length;
    value = zylcore::utility::NumberToString(percent, 0, 0, Flags<unsigned short>());
    return true;
}

} // namespace zylui::controls
