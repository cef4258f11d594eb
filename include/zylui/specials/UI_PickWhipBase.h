#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::controls {

// The line that people drag from a control to whatever they want to link. It lies over all windows
// of the screen and is drawn by inverting, so that drawing the same again removes it.
//
// The control sets mFeedbackOn after BeginFeedback() and calls ContinueFeedback() from a timer.
// Whoever draws on the screen meanwhile suspends the feedback of the active whip and resumes it.
class ZYLUI_API UI_PickWhipBase {
public:
    virtual ~UI_PickWhipBase();

    static UI_PickWhipBase* GetActive() { return sActivePickWhip; }
    static UI_PickWhipBase* SetActive(UI_PickWhipBase* whip); // answers the last one

    virtual void SuspendFeedback(); // also shows the cursor again
    virtual void ResumeFeedback(); // also hides the cursor
    virtual PointT<float> GetCurrentStart() const = 0; // on the screen
    virtual void BeginFeedback();
    virtual void ContinueFeedback();
    virtual void EndFeedback() { }

    // Lets the line spring back to its start: within a fifth of a second, or slowly in 19.
    void WhipBackAnimation(bool slow);

    static void WhipOut(PointT<float> const& from, PointT<float> const& to);
    static void EnableCursor(bool show); // counts

protected:
    bool mFeedbackOn = false;
    bool mFeedbackResumed = false;

private:
    void DrawLine_(PointT<float> const& start, PointT<float> const& end);
    void FlipLine_() const; // draws it, or removes it again

    static UI_PickWhipBase* sActivePickWhip;

    PointT<float> mStart; // of the line on the screen; the same as its end for none
    PointT<float> mEnd;
};

} // namespace zylui::controls
