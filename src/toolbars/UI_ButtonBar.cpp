#include "zylui/toolbars/UI_ButtonBar.h"

#include "ui/NameFromNodeID.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_PictureButton.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/ui/KeyboardEvent.h"

#include <cmath>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

UI_ButtonBar::UI_ButtonBar()
{
    UI_SetNodeID("UI_ButtonBar");
    SetAccessibleRole(accessibility::kRoleGrouping);
}

// The buttons

boost::intrusive_ptr<UI_Button> UI_ButtonBar::AddTextButton(UTF16String const& text, double value)
{
    boost::intrusive_ptr<UI_TextButton> const button(new UI_TextButton);
    button->SetText(text);
    button->SetDisplayBorderNever(true);
    ChildPushBack(button);
    AddButton_(button, "_TextButton_",
        UI_TextButton::UI_GetRecommendedSize(GetMeasuringSupplier_(), text, DefaultTextSize()),
        value);
    return button;
}

boost::intrusive_ptr<UI_Button> UI_ButtonBar::AddImageButton(
    ui::ConstMessageCallback const& imageSupply, double value)
{
    boost::intrusive_ptr<UI_PictureButton> const button(new ui::NamedByToolTip<UI_PictureButton>);
    ChildPushBack(button); // the host is asked for a picture that suits this place
    button->SetImageSupplyFunction(imageSupply);
    button->SetImageBorder({6, 6});
    AddButton_(button, "_ImageButton_", PointT<float>(button->GetImageRect().GetSize()), value);
    return button;
}

void UI_ButtonBar::AddButton_(
    boost::intrusive_ptr<UI_Button> button, char const* kind, PointT<float> size, double value)
{
    Long32 const number = zylcore::geom::RoundToInt(std::trunc(value));
    button->UI_SetNodeID(UI_GetNodeID() + kind + std::to_string(number));
    button->SetSpringLoaded(false);
    button->NotifyWhenChanged(
        mHeard.Add([this](UI_ButtonChangedMessage* message) { SelectionChanged(message); }));
    float const height = std::max(size.y, UI_GetLocalRectF(false).Height());
    button->UI_SetLocalRectF({mNextButtonX, 0, size.x, height});
    mNextButtonX += std::ceil(size.x) + 1;
    mButtons.push_back({button, value});
    button->UI_Show(true);
}

float UI_ButtonBar::GetButtonbarWidth() const
{
    constexpr float kMargins = 4;
    if (mButtons.empty())
        return 0;
    return mButtons.back().button->UI_GetLocalRectF(true).Right() + kMargins
        - mButtons.front().button->UI_GetLocalRectF(true).Left();
}

float UI_ButtonBar::GetButtonbarHeight() const
{
    float height = 0;
    for (Entry_ const& entry : mButtons)
        height = std::max(height, entry.button->UI_GetLocalRectF(true).Height());
    return height;
}

void UI_ButtonBar::UI_SizeChanged(RectT<float> const& bounds)
{
    for (std::size_t i = 0; i < mButtons.size(); ++i) {
        auto const button = mButtons[i].button;
        button->UI_SetLocalRectF(
            RectT<float>(button->UI_GetLocalRectF(true)).SetHeight(bounds.Height()));
    }
    UI_ControlView::UI_SizeChanged(bounds);
}

UI_ButtonBar::Entries_::const_iterator UI_ButtonBar::FindValue_(double value) const
{
    return std::find_if(mButtons.begin(), mButtons.end(),
        [&](Entry_ const& entry) { return entry.value == value; });
}

UI_ButtonBar::Entries_::const_iterator UI_ButtonBar::FindButton_(UI_Button const* button) const
{
    return std::find_if(mButtons.begin(), mButtons.end(),
        [&](Entry_ const& entry) { return entry.button == button; });
}

void UI_ButtonBar::UI_SetButtonEnabled(double value, bool enabled)
{
    auto const found = FindValue_(value);
    if (found != mButtons.end())
        found->button->UI_SetEnabled(enabled);
}

void UI_ButtonBar::UI_SetEnabled(bool enabled)
{
    auto const keepAlive = HoldIfCounted(this);
    for (std::size_t i = 0; i < mButtons.size(); ++i)
        mButtons[i].button->UI_SetEnabled(enabled);
    UI_ControlView::UI_SetEnabled(enabled);
}

// The value

void UI_ButtonBar::SetValue(double value)
{
    auto const found = FindValue_(value);
    if (found != mButtons.end())
        Select_(*found);
}

void UI_ButtonBar::Select_(Entry_ entry)
{
    auto const keepAlive = HoldIfCounted(this);
    UI_Button* const previous = std::exchange(mSelectedButton, entry.button.get());
    if (previous && previous != mSelectedButton)
        previous->SetValue(kButtonOff);
    mSelectedButton->SetValue(kButtonOn);
    SetKnownValue_(entry.value, mValue);
}

void UI_ButtonBar::SetValueUnknown()
{
    auto const keepAlive = HoldIfCounted(this);
    if (UI_Button* const previous = std::exchange(mSelectedButton, nullptr))
        previous->SetValue(kButtonOff);
    UI_ControlView::SetValueUnknown();
}

void UI_ButtonBar::SelectionChanged(UI_ButtonChangedMessage* message)
{
    auto const found = FindButton_(message->GetControlAs<UI_Button>());
    if (found != mButtons.end())
        SelectByUser_(*found);
}

// A press on the chosen button leaves it down. Subclasses may choose another one in SetValue().
void UI_ButtonBar::SelectByUser_(Entry_ entry)
{
    auto const keepAlive = HoldIfCounted(this);
    bool const wasKnown = IsValueKnown();
    double const before = mValue;
    SetValue(entry.value);
    if (IsValueKnown() && mValue == entry.value)
        Select_(entry); // of several with that value
    else
        entry.button->SetValue(kButtonOff);
    TellSelectedButton_();
    if (IsValueKnown() && (!wasKnown || mValue != before))
        SendValueChangedMessage();
}

// Keys

bool UI_ButtonBar::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    return UI_WantsKeyboardFocus() && UI_ControlView::UI_GainKeyboardFocus(reason);
}

void UI_ButtonBar::UI_FocusChanged(ui::FocusChangeReason reason)
{
    UI_ControlView::UI_FocusChanged(reason);
    TellSelectedButton_();
}

// For readers the chosen button has the keys, as a row of a list does.
void UI_ButtonBar::TellSelectedButton_() const
{
    if (mSelectedButton && UI_HasKeyboardFocus(/*leafOnly=*/true))
        mSelectedButton->Acc_GetAccessibilityHandler().NotifyAccessibleEvent(
            accessibility::kAccEventFocus);
}

bool UI_ButtonBar::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (IsDisabled())
        return false;
    bool const forward = event.CompareCode(ui::kKeyCodeRightArrow);
    if (!event.IsActionKeyDown() || !(forward || event.CompareCode(ui::kKeyCodeLeftArrow)))
        return UI_ControlView::UI_DoKeyboardEvent(target, event);

    auto const canBeChosen = [](Entry_ const& entry) {
        return entry.button->UI_IsEnabled() && entry.button->UI_IsShown();
    };
    auto const selected = FindButton_(mSelectedButton);
    if (forward || selected == mButtons.end()) {
        auto const first = selected == mButtons.end() ? mButtons.begin() : std::next(selected);
        auto const next = std::find_if(first, mButtons.cend(), canBeChosen);
        if (next != mButtons.end())
            SelectByUser_(*next);
    } else {
        auto const next =
            std::find_if(std::make_reverse_iterator(selected), mButtons.crend(), canBeChosen);
        if (next != mButtons.crend())
            SelectByUser_(*next);
    }
    return true;
}

// Its buttons are drawn a little larger than they are, up to the lines between them.
void UI_ButtonBar::UI_Invalidate(RectT<Long32> const*, Flags<ULong32> flags)
{
    UI_ControlView::UI_Invalidate(nullptr, flags);
}

// The mouse

bool UI_ButtonBar::UI_HitTest(PointT<float> const& point) const
{
    return UI_ControlView::UI_HitTest(point) && UI_GetLocalRectF(false).Contains(point);
}

// Reading aloud

bool UI_ButtonBar::Acc_GetName(UTF16String& name) const
{
    name = ui::GetToolTip(*this);
    return true;
}

bool UI_ButtonBar::Acc_GetValue(UTF16String& value) const
{
    value.clear();
    if (IsValueKnown())
        accessibility::FindNameForAccessibleObject(mSelectedButton, value);
    return true;
}

} // namespace zylui::controls
