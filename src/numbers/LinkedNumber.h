#pragma once

#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_InteractiveControlView.h"

namespace zylui::controls {

// The number of a control, the "whole", that shows it on a track and in a field. Both tell this
// class of what people do there, and the whole tells its owners: each drag, step or typed number is
// one change of it. Who only looks at the field changes nothing. A typed number may lie beyond the
// track.
template <class Field> class LinkedNumberT {
public:
    // How to show a number on the track, or not-a-number for an unknown one, and how to read it
    // there. Where the track still stands at the number from before, that is the answer, since a
    // track knows fewer digits.
    using ShowNumber = std::function<void(double number)>;
    using ReadNumber = std::function<double(double before)>;
    LinkedNumberT(UI_InteractiveControlView& whole, ShowNumber show, ReadNumber read)
        : mWhole(whole)
        , mShow(std::move(show))
        , mRead(std::move(read))
    {
    }
    void Connect(boost::intrusive_ptr<Field> field); // a new child, in place of the last one

    // For the owner. While he hears that people begin to type, there still is the number from
    // before, and he cannot set it: their first step comes next.
    double Get() const { return mIsBeginning ? mDraft.GetKnown() : mField->GetValue(); }
    void Set(double number);
    void SetUnknown();
    void SetLimits(double least, double most);
    void LimitField(double least, double most); // and leave the track to its owner

    // Whether a mouse event is the field's. A press beside it ends what people type there.
    bool LeaveToField(ui::MouseEvent const& event);

    void FollowField(); // whatever has changed it
    void FollowStep(UI_ControlView const& track); // before its result is told
    void TrackHasResult(UI_ControlView const& track); // of its own
    void TrackChanged(UI_InteractiveControlChangedMessage& message);
    bool AcceptFromField(UI_InteractiveControlChangedMessage const& message); // or is it a look

private:
    template <class Change> void ChangeByOwner(Change const& change);
    void FollowTrack(UI_ControlView const& track);

    UI_InteractiveControlView& mWhole;
    ShowNumber const mShow;
    ReadNumber const mRead;
    boost::intrusive_ptr<Field> mField;
    Connections mHeard;
    Draft<double> mDraft; // in the field
    bool mIsBeginning = false; // the owner hears that people type
    bool mIsTold = false; // the result of a change in one step, before its end
};

} // namespace zylui::controls
