#pragma once

#include "zylcore/errors/ErrorManager.h"
#include "zylui/numbers/UI_HotTextNumberT.h"
#include "zylui/resources/ResourceManager.h"
#include "zylui/ui/InputCapture.h"

#include <cmath>

namespace zylui::controls {

// A press on a number: a drag changes the value, a click opens the editor. The interactive change
// of a click goes on until the editing ends.
template <class Editor> class HotTextNumberCapture : public ui::InputCapture {
public:
    HotTextNumberCapture(UI_HotTextNumberT<Editor>* number, ui::MouseEvent const& press)
        : InputCapture(number, press)
        , mStart(number->GetState())
        , mDecimalPlaces(number->GetDecimalPlaces())
        , mAnchor(press.GetPosition())
        , mAnchorValue(number->GetValue())
    {
    }

    // PointerCapture
    void Begin() override
    {
        auto const number = GetHotTextNumber();
        number->BeginInteractiveChange();
        number->StartScrubbing();
    }

    void End() override
    {
        auto const number = GetHotTextNumber();
        number->FinishScrubbing();
        number->mNumber.SetDecimalPlaces(mDecimalPlaces); // fine steps may have added some
        number->UpdateStringFromValue();
        if (HasBeenCancelled())
            GoBack(*number);
        else if (mIsScrubbing)
            Finish(*number);
        else
            Click(*number);
    }

    bool DoCursor(PointT<float> const& position, Flags<unsigned char> modifiers) override
    {
        constexpr int kOnlyUp = 26;
        constexpr int kOnlyDown = 27;
        constexpr int kBothWays = 15;

        auto const number = GetHotTextNumber();
        double const value = number->mNumber.GetValue();
        if (!number->UI_DoCursor(number.get(), position, modifiers))
            ui::UI_NodeManager::GetConst()->GetResourceManager()->DisplayCursor(
                value == number->mNumber.GetMinValue()       ? kOnlyUp
                    : value == number->mNumber.GetMaxValue() ? kOnlyDown
                                                             : kBothWays);
        return true;
    }

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        if (event.IsAction(ui::PointerEvent::kActionWheel)) {
            mIsScrubbing = true;
            Step(event.GetMouseWheelDelta() * GetHotTextNumber()->mVerticalIncrementScalar,
                event.GetModKey());
            return true;
        }
        if (!event.IsAction(ui::PointerEvent::kActionMove))
            return false;

        constexpr float kThreshold = 4;
        PointT<float> const way = event.GetPosition() - GetInitialMouseEvent().GetPosition();
        mIsScrubbing = mIsScrubbing || std::abs(way.x - way.y) >= kThreshold;
        double const steps = Scale(event.GetPosition() - GetPreviousMouseEvent().GetPosition());
        if (!mIsScrubbing || steps == 0)
            return true;
        if (FollowsSegments())
            StepAlongSegments(steps, event);
        else
            Step(steps, event.GetModKey());
        return true;
    }

private:
    boost::intrusive_ptr<UI_HotTextNumberT<Editor>> GetHotTextNumber() const
    {
        return zylcore::utility::CheckedDynamicCast<UI_HotTextNumberT<Editor>>(GetNode().get());
    }

    double Scale(PointT<float> const& way) const // to the right and up
    {
        auto const number = GetHotTextNumber();
        return way.x * number->mHorizontalIncrementScalar
            - way.y * number->mVerticalIncrementScalar;
    }

    // Whole steps; the rest waits for the next move.
    void Step(double steps, Flags<unsigned char> modifiers)
    {
        mRest += steps;
        double const whole = std::trunc(mRest);
        mRest -= whole;
        if (whole == 0)
            return;
        auto const number = GetHotTextNumber();
        number->IncrementValue(whole, modifiers, /*raiseDecimalPlaces=*/true);
        number->ContinueInteractiveChange(modifiers);
    }

    bool FollowsSegments() const
    {
        auto const number = GetHotTextNumber();
        return number->HasSegments() && number->GetMinValue() != number->GetMaxValue();
    }

    // The way from the anchor leads to a place on the track, and that to a value, as the owner
    // knows it.
    void StepAlongSegments(double steps, ui::MouseEvent const& event)
    {
        auto const number = GetHotTextNumber();
        double const value = number->GetValue();
        bool const turnsBack = (mWay > 0 && steps < 0 && value == number->GetMaxValue())
            || (mWay < 0 && steps > 0 && value == number->GetMinValue());
        if (turnsBack) { // what went beyond the limit does not count
            mAnchor = GetPreviousMouseEvent().GetPosition();
            mAnchorValue = value;
        }
        mWay = Scale(event.GetPosition() - mAnchor);
        double const place = number->ModelValueToSliderValue(mAnchorValue)
            + mWay / (number->GetMaxValue() - number->GetMinValue());
        double const target = number->GetNumberFor(number->SliderValueToModelValue(place));
        double const step = number->mNumber.GetStep(event.GetModKey());
        mRest = 0;
        if (step != 0)
            Step((target - number->mNumber.GetValue()) / step, event.GetModKey());
    }

    void GoBack(UI_HotTextNumberT<Editor>& number) const
    {
        // A listener that fails must not leave the change open.
        zylcore::config::ErrorManager::Get().Run([&] {
            auto const [value, special, wasKnown] = mStart;
            number.TakeSpecialValue(special);
            number.TakeValue(value);
            if (!wasKnown)
                number.SetValueUnknown();
            number.ContinueInteractiveChange(Flags<unsigned char>());
        });
        number.CancelInteractiveChange();
    }

    void Finish(UI_HotTextNumberT<Editor>& number) const
    {
        number.FinishInteractiveChange();
        if (number.GetState() != mStart)
            number.FinishedUserChange();
    }

    void Click(UI_HotTextNumberT<Editor>& number) const
    {
        number.BeginInPlaceEdit(/*beginChange=*/false, ui::kFocusMouse, kNoInitialText);
        if (number.IsChangePending() && !number.IsEditingInPlace())
            number.CancelInteractiveChange();
    }

    typename UI_HotTextNumberT<Editor>::State const mStart;
    Long32 const mDecimalPlaces;
    bool mIsScrubbing = false;
    double mRest = 0;
    PointT<float> mAnchor; // of a drag along segments
    double mAnchorValue;
    double mWay = 0;
};

} // namespace zylui::controls
