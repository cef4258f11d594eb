#pragma once

#include "zylcore/objects/ScIncDec.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_InteractiveControlView.h"

namespace zylui::controls {

// The number of a control that shows it on a track and in a field, of which it is the only
// listener. Each drag, step or typed number is one change of the whole, and a look at the field is
// none. What is typed may lie beyond the track.
template <class Field> class LinkedNumberT {
public:
    // The track may be the whole itself. It shows a number, not-a-number for an unknown one. A
    // known one is read from where it stands: the number from before if that is its place.
    using ShowNumber = std::function<void(double number)>;
    using ReadNumber = std::function<double(double before)>;
    LinkedNumberT(UI_InteractiveControlView& whole, ShowNumber show, ReadNumber read)
        : mWhole(whole)
        , mShow(std::move(show))
        , mRead(std::move(read))
    {
    }
    void Connect(boost::intrusive_ptr<Field> field); // a new child, in place of the last one

    // The owner's changes tell nobody. At the beginning of a change its first step comes next, so a
    // number says nothing then.
    double Get() const { return mTyping == kBeginning ? mBefore : mField->GetValue(); }
    void Set(double number);
    void SetUnknown();
    void SetLimits(double least, double most);

    // People turn the track. The result reaches the field with the message that tells of it.
    template <class Change> void Turn(Change change)
    {
        zylcore::utility::ScIncDec<int> const quiet(&mQuiet);
        change();
    }

    // Whether a mouse event is the field's. A press beside it ends what people type there.
    bool LeaveToField(ui::MouseEvent const& event);

    void TrackChanged(UI_InteractiveControlChangedMessage& message);
    void FieldChanged(UI_InteractiveControlChangedMessage& message);

private:
    // Whether the field has told a step of a change that goes on. At its beginning owners hear of
    // that, with the number from before.
    enum Typing : unsigned char { kNotTyping, kBeginning, kTyping };

    template <class Change> void ChangeByOwner(Change change);
    void FollowField();
    void FollowTrack(UI_ControlView const& track);

    UI_InteractiveControlView& mWhole;
    ShowNumber const mShow;
    ReadNumber const mRead;
    boost::intrusive_ptr<Field> mField;
    Connections mHeard;
    double mBefore = 0; // the present change
    Typing mTyping = kNotTyping;
    int mQuiet = 0; // above 0 one part follows the other
};

} // namespace zylui::controls
