#include "zylui/controls/UI_RadioGroup.h"

#include "ui/ArrowKeys.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/themes/Theme.h"

#include <algorithm>
#include <iterator>

namespace zylui::controls {

namespace {

// One that is off already may be unknown, and stays so.
void TurnOff(UI_RadioButton& button)
{
    if (button.GetValue() == kRadioOn)
        button.SetValue(kRadioOff);
}

bool CanChoose(UI_RadioButton const& button)
{
    return button.IsEnabled() && button.UI_AreAllParentsVisible();
}

} // namespace

UI_RadioGroup::UI_RadioGroup(bool drawBorder)
    : mDrawBorder(drawBorder)
{
    UI_SetNodeID("UI_RadioGroup");
    SetAccessibleRole(accessibility::kRoleGrouping);
    FilterKeyboardEvents_();
}

// Members

void UI_RadioGroup::ChildAdded(boost::intrusive_ptr<ui::UI_Node> child)
{
    UI_ControlView::ChildAdded(child);
    if (auto* const button = dynamic_cast<UI_RadioButton*>(child.get())) {
        button->NotifyWhenChanged(mHeard[button].Add(
            [this](UI_ControlChangedMessage* message) { RadioChanged(message); }));
        AssociateRadioButton(button);
        OrderChildren_();
    }
}

void UI_RadioGroup::ChildRemoved(boost::intrusive_ptr<ui::UI_Node> child)
{
    mHeard.erase(child.get());
    mButtons.erase(std::remove(mButtons.begin(), mButtons.end(), child), mButtons.end());
    UI_ControlView::ChildRemoved(child);
}

void UI_RadioGroup::ChildOrderChanged()
{
    UI_ControlView::ChildOrderChanged();
    OrderChildren_();
}

void UI_RadioGroup::AssociateRadioButton(boost::intrusive_ptr<UI_RadioButton> const& button)
{
    if (std::count(mButtons.begin(), mButtons.end(), button) == 0)
        mButtons.push_back(button);
}

// They change places among themselves, and the others stay between them.
void UI_RadioGroup::OrderChildren_()
{
    auto place = mButtons.begin();
    for (std::size_t i = 0; i < ChildSize(); ++i) {
        auto* const button = ChildGetAs<UI_RadioButton>(i, /*plain=*/true);
        if (!button)
            continue;
        place = std::find_if(place, mButtons.end(),
            [this](auto const& each) { return each->UI_GetParentContainer() == this; });
        if (place == mButtons.end())
            return; // it is only just being added
        *place++ = button;
    }
}

// The choice

void UI_RadioGroup::TurnOffOthers_(UI_RadioButton const& chosen)
{
    if (chosen.GetValue() != kRadioOn)
        return; // one who heard of it first has taken it back
    for (std::size_t i = 0; i < ChildSize(); ++i) {
        auto* const button = ChildGetAs<UI_RadioButton>(i, /*plain=*/true);
        if (button && button != &chosen)
            TurnOff(*button);
    }
}

void UI_RadioGroup::RadioChanged(UI_ControlChangedMessage* message)
{
    TurnOffOthers_(*message->GetControlAs<UI_RadioButton>()); // a subclass may tell by itself
    ForwardControlMessageFromChild(message);
}

boost::intrusive_ptr<UI_RadioButton> UI_RadioGroup::GetSelectedRadioButton() const
{
    auto const chosen = std::find_if(mButtons.begin(), mButtons.end(),
        [](auto const& button) { return button->GetValue() == kRadioOn; });
    return chosen != mButtons.end() ? *chosen : nullptr;
}

long long UI_RadioGroup::GetIndex() const
{
    auto const isOn = [](auto const& child) {
        auto const* const button = dynamic_cast<UI_RadioButton const*>(child.get());
        return button && button->GetValue() == kRadioOn;
    };
    return std::find_if(ChildBegin(), ChildEnd(), isOn) - ChildBegin();
}

void UI_RadioGroup::SetIndex(long long index)
{
    for (std::size_t i = 0; i < ChildSize(); ++i) {
        auto* const button = ChildGetAs<UI_RadioButton>(i, /*plain=*/true);
        if (!button)
            continue;
        bool const isChosen = static_cast<long long>(i) == index;
        button->SetValue(isChosen ? kRadioOn : kRadioOff);
        if (isChosen)
            SetValueKnown();
    }
}

void UI_RadioGroup::SetValueUnknown()
{
    for (std::size_t i = 0; i < ChildSize(); ++i) {
        if (auto* const button = ChildGetAs<UI_RadioButton>(i, /*plain=*/true))
            TurnOff(*button);
    }
    UI_ControlView::SetValueUnknown();
    UI_InvalidateAll();
}

// Keys

bool UI_RadioGroup::IsTabStop_(UI_RadioButton const& button) const
{
    if (std::count(mButtons.begin(), mButtons.end(), &button) == 0)
        return true;

    UI_RadioButton const* first = nullptr;
    UI_RadioButton const* chosen = nullptr;
    for (auto const& candidate : mButtons) {
        if (!candidate->UI_WantsKeyboardFocus() || !candidate->UI_AreAllParentsVisible())
            continue;
        if (candidate->UI_HasKeyboardFocus(false))
            return candidate == &button;
        if (!first)
            first = candidate.get();
        if (!chosen && candidate->GetValue() == kRadioOn)
            chosen = candidate.get();
    }
    return &button == (chosen ? chosen : first);
}

// The program and the group's mnemonic mean the choice.
bool UI_RadioGroup::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    if (reason == ui::kFocusAdvance || reason == ui::kFocusRestored
        || reason == ui::kFocusMnemonic) {
        for (auto const& button : Buttons_(mButtons)) {
            if (IsTabStop_(*button))
                return button->UI_GainKeyboardFocus(ui::kFocusRestored);
        }
    }
    return UI_ControlView::UI_GainKeyboardFocus(reason);
}

bool UI_RadioGroup::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (IsDisabled())
        return false;
    boost::intrusive_ptr<UI_RadioButton> const chosen = GetSelectedRadioButton();
    // The group itself has the focus when the owner has taken out the button with it.
    auto* const focused = target == this ? chosen.get() : dynamic_cast<UI_RadioButton*>(target);
    if (!focused)
        return UI_ControlView::UI_DoKeyboardEvent(target, event);
    PointT<float> const way = ui::GetArrowWay(event);
    if (way == PointT<float>())
        return false;
    bool const forward = way.x + way.y > 0;
    UI_RadioButton* const current = chosen ? chosen.get() : focused;
    UI_RadioButton* next = GetNeighbour_(*current, forward);
    if (!next) // the owner may have chosen one that he hides
        next = !forward && CanChoose(*current) ? current : focused;
    if (CanChoose(*next))
        Choose_(*next, event.GetModKey());
    return true;
}

// The next button that can be chosen
UI_RadioButton* UI_RadioGroup::GetNeighbour_(UI_RadioButton const& button, bool forward) const
{
    int const count = static_cast<int>(mButtons.size());
    auto const found = std::find(mButtons.begin(), mButtons.end(), &button);
    int const step = forward ? 1 : -1;
    int index = found == mButtons.end() ? 0 : static_cast<int>(found - mButtons.begin());
    for (index += step; index >= 0 && index < count; index += step) {
        UI_RadioButton* const candidate = mButtons[std::size_t(index)].get();
        if (CanChoose(*candidate))
            return candidate;
    }
    return nullptr;
}

// A press turns the button on, unless a subclass refuses, and then the other children off. The
// group does not hear of one that is only associated.
void UI_RadioGroup::Choose_(UI_RadioButton& chosen, Flags<unsigned char> modifiers)
{
    boost::intrusive_ptr<UI_RadioButton> const keepAlive(&chosen);
    auto const isChild = [this](UI_Node const& button) {
        return button.UI_GetParentContainer() == this;
    };
    for (auto const& button : Buttons_(mButtons)) {
        if (button != &chosen && !(isChild(chosen) && isChild(*button)))
            TurnOff(*button);
    }
    chosen.UI_PrepareForKeyboardFocusFromAdvance(&chosen); // in a scrolled view it comes into sight
    chosen.UI_GainKeyboardFocus(ui::kFocusRestored);
    chosen.PerformAction(true, modifiers, /*interactive=*/false);
}

// The rest

void UI_RadioGroup::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (mDrawBorder)
        DrawOutlineBoxFrame(
            UI_GetLocalRectF(false), 0, 0, 0, 0, {}, 0, drawbot, UI_GetCurrentTheme());
    UI_Node::UI_Draw(drawbot);
}

bool UI_RadioGroup::Acc_GetName(UTF16String& name) const
{
    name.clear();
    return true;
}

} // namespace zylui::controls
