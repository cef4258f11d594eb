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
    if (std::exchange(mDraft, {}).IsTyped()) // the last one is no longer heard when it ends that
        mIsTold ? mWhole.FinishInteractiveChange() : mWhole.FinishWithNewValue_();
    mHeard.Clear();
    mField = std::move(field);
    mField->NotifyWhenChanged(mHeard.Add([this] { mIsTold = true; }));
    mWhole.FollowPart_(
        *mField, mHeard, [this](Message& message) { return AcceptFromField(message); });
    mField->UI_Show(true);
    mWhole.ChildPushBack(mField);
}

// By the owner

template <class Field>
template <class Change>
void LinkedNumberT<Field>::ChangeByOwner(Change const& change)
{
    if (!mField || mIsBeginning)
        return;
    auto const keepAlive = HoldIfCounted(&mWhole);
    change();
    FollowField();
    if (!mWhole.IsChanging_())
        mDraft.SetKnown(mField->GetValue());
}

template <class Field> void LinkedNumberT<Field>::Set(double number)
{
    ChangeByOwner([&] {
        bool const answersTrack = mDraft.IsTyped() && mWhole.GetSetter_() == SetBy::kAnswer
            && mField->GetSetter_() != SetBy::kAnswer;
        if (answersTrack)
            mField->SetValueAndText_(number);
        else
            mField->SetValue(number);
    });
}

template <class Field> void LinkedNumberT<Field>::SetUnknown()
{
    ChangeByOwner([&] { mField->SetValueUnknown(); });
}

template <class Field> void LinkedNumberT<Field>::SetLimits(double least, double most)
{
    ChangeByOwner([&] { LimitField(least, most); });
}

// A field tells of a number that its limits move, so that is moved before.
template <class Field> void LinkedNumberT<Field>::LimitField(double least, double most)
{
    if constexpr (std::is_base_of_v<UI_TextEdit, Field>) {
        double const number = zylcore::geom::Clamp(least, mField->GetValue(), most);
        if (mField->IsValueKnown() && !mField->HasTyped_() && number != mField->GetValue())
            mField->SetValue(number);
    }
    mField->SetMinValue(std::numeric_limits<double>::lowest()); // or the new end may clip it
    mField->SetMaxValue(most);
    mField->SetMinValue(least);
}

// By people, in the field

template <class Field> bool LinkedNumberT<Field>::LeaveToField(ui::MouseEvent const& event)
{
    if (!mField)
        return false;
    if (mField->UI_GetLocalRectF(true).ContainsHalfOpen(event.GetPosition()))
        return true;
    if (mDraft.IsTyped() && event.IsAction(ui::PointerEvent::kActionDown))
        mField->UI_LoseKeyboardFocus();
    return false;
}

template <class Field> void LinkedNumberT<Field>::FollowField()
{
    mShow(mField->IsValueUnknown() ? std::nan("") : mField->GetValue());
}

template <class Field> bool LinkedNumberT<Field>::AcceptFromField(Message const& message)
{
    auto const change = message.GetChangeMessage();
    if (change == Message::kBeginChange) {
        mIsTold = false;
        // People who drag meanwhile began with another number, which may lie beyond the track.
        mDraft.Begin(mWhole.IsChanging_() ? mDraft.GetKnown() : mField->GetValue());
        return false;
    }
    if (!mField->IsChangePending()) { // the program has stepped it, or limited it
        FollowField();
        return true;
    }
    if (change == Message::kContinueChange && !mDraft.IsTyped()) {
        mDraft.Type();
        mIsBeginning = true;
        mWhole.BeginInteractiveChange();
        mIsBeginning = false;
    }
    if (!mDraft.IsTyped()) // nobody has typed, or a listener to the beginning ended it
        return false;
    if (change != Message::kContinueChange)
        mDraft.Begin(mField->GetValue());
    mWhole.SetByPeople_([this] { FollowField(); });
    double const typed = mField->GetValue();
    double const taken = mField->IsValueKnown() && !std::isnan(typed) ? mRead(typed) : typed;
    if (taken < typed || taken > typed) // a host has rounded it
        mField->SetValue(taken);
    return true;
}

// By people, with the track. A step while they type is a part of that change.

template <class Field> void LinkedNumberT<Field>::FollowTrack(UI_ControlView const& track)
{
    bool const isTyped = mDraft.IsTyped();
    double const shown = mField->GetValue();
    double number = track.IsValueUnknown() ? std::nan("") : mRead(shown);
    if (!isTyped && !std::isnan(number) && number != shown)
        number = mRead(mDraft.GetKnown());
    if (!std::isnan(number)) {
        if (mField->IsValueUnknown() || shown != number)
            mField->SetValueAndText_(number);
    } else if (isTyped) { // an emptied field
        return;
    } else {
        mField->SetValueUnknown();
    }
    if (!isTyped) // the owner hears of it at once
        mField->GoOnFromHere();
    FollowField(); // as the number may be rounded or have other limits
}

template <class Field> void LinkedNumberT<Field>::FollowStep(UI_ControlView const& track)
{
    if (mField && mWhole.IsChanging_() && !mDraft.IsTyped())
        FollowTrack(track);
}

template <class Field> void LinkedNumberT<Field>::TrackHasResult(UI_ControlView const& track)
{
    if (!mField || mIsBeginning || mDraft.IsTyped())
        return;
    auto const keepAlive = HoldIfCounted(&mWhole);
    FollowStep(track);
    mWhole.FinishedUserChange();
}

template <class Field> void LinkedNumberT<Field>::TrackChanged(Message& message)
{
    if (!mField || mIsBeginning)
        return;
    auto const keepAlive = HoldIfCounted(&mWhole);
    auto const change = message.GetChangeMessage();
    bool const isStep = change == Message::kContinueChange;
    // A device of the host's may have moved the track without a step.
    bool const mayBeBehind = change == Message::kCancelChange
        || (change == Message::kFinishChange && !mWhole.HasStepped_());
    if (isStep || (mayBeBehind && !mDraft.IsTyped()))
        FollowTrack(*message.GetControl());
    if (!isStep)
        mDraft.SetKnown(mField->GetValue());
    if (message.GetControl() == &mWhole)
        return;
    if (!mDraft.IsTyped())
        mWhole.PassOn_(message);
    else if (isStep)
        mWhole.ContinueInteractiveChange(&message);
}

template class LinkedNumberT<UI_HotTextNumber>;
template class LinkedNumberT<UI_HotTextUnitNumber>;
template class LinkedNumberT<UI_UnitNumberEdit>;

} // namespace zylui::controls
