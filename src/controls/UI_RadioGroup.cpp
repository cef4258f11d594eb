#include "zylui/controls/UI_RadioGroup.h"

#include "zylui/controls/ControlMessages.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/KeyboardFocus.h"

#include <algorithm>

namespace zylui::controls {

namespace {

// In a scrolled view it comes into sight.
bool FocusByKey(UI_RadioButton& button)
{
    button.UI_PrepareForKeyboardFocusFromAdvance(&button);
    return button.UI_GainKeyboardFocus(ui::kFocusAdvance);
}

} // namespace

UI_RadioGroup::UI_RadioGroup(bool drawBorder)
    : mDrawBorder(drawBorder)
{
    UI_SetNodeID("UI_RadioGroup");
    FilterKeyboardEvents(); // Tab has to be seen before the buttons get it
}

UI_RadioGroup::~UI_RadioGroup()
{
    for (Member const& member : mMembers) {
        if (member.callback)
            member.callback->clear();
    }
}

// Members

void UI_RadioGroup::ChildAdded(boost::intrusive_ptr<ui::UI_Node> child)
{
    UI_ControlView::ChildAdded(child);
    auto* const button = dynamic_cast<UI_RadioButton*>(child.get());
    if (!button)
        return;
    ui::MessageCallback const callback = MakeMessageHandler<UI_ControlChangedMessage>(
        [this](UI_ControlChangedMessage* message) { RadioChanged(message); });
    button->NotifyWhenChanged(callback);
    mMembers.push_back({button, callback});
}

void UI_RadioGroup::ChildRemoved(boost::intrusive_ptr<ui::UI_Node> child)
{
    auto const member = std::find_if(mMembers.begin(), mMembers.end(),
        [&](Member const& candidate) { return candidate.button == child && candidate.callback; });
    if (member != mMembers.end()) {
        member->callback->clear();
        mMembers.erase(member);
    }
    UI_ControlView::ChildRemoved(child);
}

void UI_RadioGroup::AssociateRadioButton(boost::intrusive_ptr<UI_RadioButton> const& button)
{
    bool const isKnown = std::any_of(mMembers.begin(), mMembers.end(),
        [&](Member const& member) { return member.button == button; });
    if (!isKnown)
        mMembers.push_back({button, nullptr});
}

// The choice

void UI_RadioGroup::RadioChanged(UI_ControlChangedMessage* message)
{
    auto const* const sender = message->GetControlAs<UI_RadioButton>();
    for (std::size_t i = 0; i < ChildSize(); ++i) {
        auto* const button = ChildGetAs<UI_RadioButton>(i, /*plain=*/true);
        if (button && button != sender && button->GetValue() == kRadioOn)
            button->SetValue(kRadioOff);
    }
    ForwardControlMessageFromChild(message);
}

boost::intrusive_ptr<UI_RadioButton> UI_RadioGroup::GetSelectedRadioButton() const
{
    for (Member const& member : mMembers) {
        if (member.button->GetValue() == kRadioOn)
            return member.button;
    }
    return nullptr;
}

long long UI_RadioGroup::GetIndex() const
{
    std::size_t index = 0;
    for (; index < ChildSize(); ++index) {
        auto const* const button = ChildGetAs<UI_RadioButton>(index, /*plain=*/true);
        if (button && button->GetValue() == kRadioOn)
            break;
    }
    return static_cast<long long>(index);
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
    SetIndex(-1);
    UI_ControlView::SetValueUnknown();
    UI_InvalidateAll();
}

// Keys

bool UI_RadioGroup::UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (!event.IsActionKeyDown() || !event.CompareCode(ui::kKeyCodeTab) || ChildSize() == 0
        || !target || ui::FindParentNodeOfType<UI_RadioGroup>(target, true) != this)
        return false;

    // From one radio button to the next the arrow keys lead. Other controls in the group are still
    // reached with Tab.
    bool const forward = event.GetModKey().IsClear(ui::kModKeyShift);
    int const count = static_cast<int>(ChildSize());
    int const neighbour = (target->UI_GetIndex() + (forward ? 1 : count - 1)) % count;
    ui::UI_Node* const next = ChildGet(static_cast<std::size_t>(neighbour)).get();
    bool const staysInside = !dynamic_cast<UI_RadioButton*>(next)
        && (next->UI_WantsKeyboardFocus() || next->UI_GetFirstFocusableChildNode());
    return !staysInside && UI_AdvanceFocus(forward, UI_GetIndex(), UI_GetParentContainer());
}

bool UI_RadioGroup::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (IsDisabled())
        return false;
    auto* const focused = dynamic_cast<UI_RadioButton*>(target);
    if (!focused)
        return UI_ControlView::UI_DoKeyboardEvent(target, event);
    if (!event.IsActionKeyDown())
        return false;

    bool forward = false;
    switch (event.GetCode().GetValue(/*withKeypadBit=*/false)) {
    case ui::kKeyCodeLeftArrow:
    case ui::kKeyCodeUpArrow:
        break;
    case ui::kKeyCodeRightArrow:
    case ui::kKeyCodeDownArrow:
        forward = true;
        break;
    default:
        return false;
    }

    boost::intrusive_ptr<UI_RadioButton> const current = GetSelectedRadioButton();
    UI_RadioButton* const next = GetNeighbour(current.get(), forward);
    Choose(next ? *next : *focused, event.GetModKey());
    return true;
}

// The next button that can be chosen. Without one to start from the first counts as chosen.
UI_RadioButton* UI_RadioGroup::GetNeighbour(UI_RadioButton const* button, bool forward) const
{
    int const count = static_cast<int>(mMembers.size());
    int index = 0;
    for (int i = 0; i < count; ++i) {
        if (mMembers[std::size_t(i)].button == button)
            index = i;
    }
    int const step = forward ? 1 : -1;
    for (index += step; index >= 0 && index < count; index += step) {
        UI_RadioButton* const candidate = mMembers[std::size_t(index)].button.get();
        if (candidate->IsEnabled() && candidate->UI_AreAllParentsVisible())
            return candidate;
    }
    return nullptr;
}

void UI_RadioGroup::Choose(UI_RadioButton& chosen, Flags<unsigned char> modifiers)
{
    boost::intrusive_ptr<UI_RadioButton> const keepAlive(&chosen);
    for (Member const& member : std::vector<Member>(mMembers))
        member.button->SetValue(member.button == &chosen ? kRadioOn : kRadioOff);
    chosen.PerformAction(true, modifiers, /*interactive=*/false);
    FocusByKey(chosen);
}

bool UI_RadioGroup::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    if (reason == ui::kFocusAdvance) {
        boost::intrusive_ptr<UI_RadioButton> const selected = GetSelectedRadioButton();
        if (selected && selected->UI_WantsKeyboardFocus())
            return FocusByKey(*selected);
    }
    return UI_ControlView::UI_GainKeyboardFocus(reason);
}

// The rest

void UI_RadioGroup::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (mDrawBorder)
        DrawOutlineBoxFrame(
            UI_GetLocalRectF(false), 0, 0, 0, 0, {}, 0, drawbot, UI_GetCurrentTheme());
    UI_Node::UI_Draw(drawbot);
}

bool UI_RadioGroup::Acc_ProvidesNameForSelf() const
{
    return true;
}

bool UI_RadioGroup::Acc_GetName(UTF16String& name) const
{
    name.clear();
    return true;
}

bool UI_RadioGroup::Acc_GetRole(accessibility::Role& role) const
{
    role = accessibility::kRoleGrouping;
    return true;
}

} // namespace zylui::controls
