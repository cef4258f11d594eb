#include "LinkedNumber.h"

#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_HotTextUnitNumber.h"

#include <cmath>
#include <limits>
#include <utility>

namespace zylui::controls {

using Message = UI_InteractiveControlChangedMessage;
using zylcore::utility::HoldIfCounted;

template <class Field> void LinkedNumberT<Field>::Connect(boost::intrusive_ptr<Field> field)
{
    mHeard.Clear();
    mField = std::move(field);
    mField->NotifyWhenChangedInteractively(
        mHeard.Add([this](Message* message) { FieldChanged(*message); }));
    mField->NotifyWhenChanged(mHeard.Add([this] { mWhole.FinishedUserChange(); }));
    mField->UI_Show(true);
    mWhole.ChildPushBack(mField);
}

// By the owner

template <class Field>
template <class Change>
void LinkedNumberT<Field>::ChangeByOwner(Change change)
{
    if (!mField || mQuiet > 0)
        return;
    auto const keepAlive = HoldIfCounted(&mWhole);
    Turn(change);
    if (mTyping == kBeginning)
        return;
    FollowField();
    if (!mWhole.IsChanging())
        mBefore = mField->GetValue();
}

template <class Field> void LinkedNumberT<Field>::Set(double number)
{
    if (mTyping == kBeginning)
        return;
    // Who answers to a step of the track, while people type, corrects that. All else is news.
    bool const isAnswer = mTyping == kTyping && mWhole.GetSetter() == SetBy::kAnswer
        && mField->GetSetter() == SetBy::kOwner;
    ChangeByOwner([&] {
        if (isAnswer)
            mField->SetValueAndText(number);
        else
            mField->SetValue(number);
    });
}

template <class Field> void LinkedNumberT<Field>::SetUnknown()
{
    if (mTyping != kBeginning)
        ChangeByOwner([&] { mField->SetValueUnknown(); });
}

template <class Field> void LinkedNumberT<Field>::SetLimits(double least, double most)
{
    ChangeByOwner([&] {
        mField->SetMinValue(std::numeric_limits<double>::lowest()); // or the new end may clip it
        mField->SetMaxValue(most);
        mField->SetMinValue(least);
    });
}

// By people, in the field

template <class Field> bool LinkedNumberT<Field>::LeaveToField(ui::MouseEvent const& event)
{
    if (!mField)
        return false;
    if (mField->UI_GetLocalRectF(true).ContainsHalfOpen(event.GetPosition()))
        return true;
    if (mTyping && event.IsAction(ui::PointerEvent::kActionDown))
        mField->UI_LoseKeyboardFocus();
    return false;
}

template <class Field> void LinkedNumberT<Field>::FollowField()
{
    Turn([&] { mShow(mField->IsValueUnknown() ? std::nan("") : mField->GetValue()); });
}

template <class Field> void LinkedNumberT<Field>::FieldChanged(Message& message)
{
    if (mQuiet > 0)
        return;
    auto const keepAlive = HoldIfCounted(&mWhole);
    auto const change = message.GetChangeMessage();
    if (change == Message::kBeginChange) {
        mBefore = mField->GetValue();
        return;
    }
    if (change == Message::kContinueChange && !mTyping) {
        mTyping = kBeginning;
        mWhole.BeginInteractiveChange();
    }
    if (!mTyping) // nobody has typed, or a listener to the beginning ended it
        return;
    mTyping = change == Message::kContinueChange ? kTyping : kNotTyping;
    FollowField();
    if (change == Message::kContinueChange)
        mWhole.ContinueInteractiveChange(&message);
    else if (change == Message::kFinishChange)
        mWhole.FinishInteractiveChange();
    else
        mWhole.CancelInteractiveChange();
}

// By people, with the track. A step while they type is a part of that change.

template <class Field> void LinkedNumberT<Field>::FollowTrack(UI_ControlView const& track)
{
    double const number =
        track.IsValueUnknown() ? std::nan("") : mRead(mTyping ? mField->GetValue() : mBefore);
    bool const isUnknown = std::isnan(number);
    if (isUnknown && mTyping) // an emptied field
        return;
    Turn([&] {
        if (isUnknown)
            mField->SetValueUnknown();
        else if (mField->IsValueUnknown() || mField->GetValue() != number)
            mField->SetValueAndText(number);
        if (!mTyping) // the owner hears of it at once
            mField->GoOnFromHere();
    });
    FollowField(); // as the number may be rounded or have other limits
}

template <class Field> void LinkedNumberT<Field>::TrackChanged(Message& message)
{
    if (!mField || mTyping == kBeginning)
        return;
    auto const keepAlive = HoldIfCounted(&mWhole);
    bool const isStep = message.GetChangeMessage() == Message::kContinueChange;
    if (isStep)
        FollowTrack(*message.GetControl());
    else
        mBefore = mField->GetValue();
    if (message.GetControl() == &mWhole)
        return;
    if (!mTyping)
        mWhole.ForwardInteractiveControlMessageFromChild(&message);
    else if (isStep)
        mWhole.ContinueInteractiveChange(&message);
}

template class LinkedNumberT<UI_HotTextNumber>;
template class LinkedNumberT<UI_HotTextUnitNumber>;
template class LinkedNumberT<UI_UnitNumberEdit>;

} // namespace zylui::controls
