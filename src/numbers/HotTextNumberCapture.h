#pragma once

#include "ScrubCapture.h"
#include "ui/Cursor.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/numbers/UI_HotTextNumberT.h"

#include <optional>

namespace zylui::controls {

// A press on a number: a drag changes the value, a click opens the editor. The interactive change
// of a click goes on until the editing ends.
template <class Editor> class HotTextNumberCapture : public ScrubCapture {
public:
    HotTextNumberCapture(UI_HotTextNumberT<Editor>* number, ui::MouseEvent const& press)
        : ScrubCapture(number, press,
            {number->mHorizontalIncrementScalar, number->mVerticalIncrementScalar,
                number->mVerticalIncrementScalar})
        , mDecimalPlaces(number->GetDecimalPlaces())
        , mAnchor(press.GetPosition())
    {
    }

    // PointerCapture
    void Begin() override
    {
        BeginChange_();
        mIsTextLeft = !ui::UI_Node::UI_TextEditControlHasFocus();
        GetHotTextNumber()->StartScrubbing();
    }

    void End() override
    {
        auto const number = GetHotTextNumber();
        zylcore::utility::ScAtEnd const finished(
            [&] { zylcore::config::ErrorManager::Get().Run([&] { number->FinishScrubbing(); }); });
        number->SetDecimalPlaces(mDecimalPlaces); // fine steps may have added some
        if (HasBeenCancelled() || HasScrubbed())
            ScrubCapture::End();
        else
            Click(*number);
    }

    bool DoCursor(PointT<float> const& position, Flags<unsigned char> modifiers) override
    {
        auto const number = GetHotTextNumber();
        double const value = number->mNumber.GetValue();
        return number->UI_DoCursor(number.get(), position, modifiers)
            || ui::DisplayCursor(value == number->mNumber.GetMinValue() ? ui::kOnlyUpCursor
                    : value == number->mNumber.GetMaxValue()            ? ui::kOnlyDownCursor
                                                                        : ui::kLeftRightCursor);
    }

private:
    boost::intrusive_ptr<UI_HotTextNumberT<Editor>> GetHotTextNumber() const
    {
        return zylcore::utility::CheckedDynamicCast<UI_HotTextNumberT<Editor>>(GetNode().get());
    }

    // ScrubCapture
    void Scrub(double steps, ui::MouseEvent const& event) override
    {
        auto const number = GetHotTextNumber();
        if (!mStart) {
            mStart = number->GetState_();
            mStartValue = number->GetValue();
            mReached = mAnchorValue = number->GetKept_();
        }
        bool const followsSegments = number->HasSegments_()
            && number->GetMinValue() != number->GetMaxValue()
            && event.IsAction(ui::PointerEvent::kActionMove);
        double const whole = followsSegments ? std::trunc(CountStepsAlongSegments(steps, event))
                                             : PopWholeSteps(steps);
        if (whole == 0)
            return;
        BeginChange_();
        if (number->GetKept_() != mReached) // the owner has rounded it
            number->SetState_({mReached, -1, true});
        number->SetByPeople_(
            [&] { number->IncrementValue(whole, event.GetModKey(), /*raiseDecimalPlaces=*/true); });
        mReached = number->GetKept_();
        number->ContinueInteractiveChange(event.GetModKey());
    }

    // The way from the anchor leads to a place on the track, and that to a value, as the owner
    // knows it.
    double CountStepsAlongSegments(double steps, ui::MouseEvent const& event)
    {
        auto const number = GetHotTextNumber();
        bool const turnsBack = (mWay > 0 && steps < 0 && mReached == number->GetMaxValue())
            || (mWay < 0 && steps > 0 && mReached == number->GetMinValue());
        if (turnsBack) { // what went beyond the limit does not count
            mAnchor = GetPreviousMouseEvent().GetPosition();
            mAnchorValue = mReached;
        }
        mWay = CountSteps(event.GetPosition() - mAnchor);
        double const place = number->ModelValueToSliderValue(mAnchorValue)
            + mWay / (number->GetMaxValue() - number->GetMinValue());
        double const target = number->GetNumberFor_(number->SliderValueToModelValue(place));
        double const step = number->mNumber.GetStep_(event.GetModKey());
        return step == 0 ? 0 : (target - number->GetNumberFor_(mReached)) / step;
    }

    // ChangeCapture
    void RestoreValue_() override
    {
        if (!mStart)
            return;
        auto const number = GetHotTextNumber();
        number->SetValueAndText_(mStartValue);
        number->SetState_(*mStart); // which may have been a named one, or none
    }

    void TellResult_() override
    {
        if (GetHotTextNumber()->GetState_() != mStart)
            ScrubCapture::TellResult_();
    }

    void Click(UI_HotTextNumberT<Editor>& number) const
    {
        bool const areSentBack = mIsTextLeft && ui::UI_Node::UI_TextEditControlHasFocus();
        if (!areSentBack)
            number.BeginInPlaceEdit(/*beginChange=*/false, ui::kFocusMouse, kNoInitialText);
        if (number.IsChangePending() && !number.IsEditingInPlace())
            number.CancelInteractiveChange();
    }

    std::optional<typename UI_HotTextNumberT<Editor>::State_> mStart; // of the drag
    double mStartValue = 0; // the host's
    double mReached = 0; // by it, whatever the owner made of that
    Long32 const mDecimalPlaces;
    bool mIsTextLeft = false; // by the press, unless people are sent back there
    PointT<float> mAnchor; // of a drag along segments
    double mAnchorValue = 0;
    double mWay = 0;
};

} // namespace zylui::controls
