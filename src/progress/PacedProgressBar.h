#pragma once

#include "zylui/meters/UI_ProgressBar.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::utility {

// The bar for jobs that report as often as they like. Its owner shows what is new at the first
// report and then every quarter of a second, so that the last report shows, too.
class PacedProgressBar : public controls::UI_ProgressBar {
public:
    explicit PacedProgressBar(boost::shared_ptr<boost::function<void()>> const& showNews);

    void Report(); // next to free while news waits
    void ShowNews();

    // UI_Node
    bool UI_DoTimerNotify(Long32 id) override;

    // AccessibleObject
    bool Acc_GetName(UTF16String& name) const override; // the job's

protected:
    // UI_Node
    void UI_NodeChanged(NodeChange change) override;

private:
    boost::shared_ptr<boost::function<void()>> const mShowNews; // emptied when its owner is gone
    OS_Time mLastReport; // that was shown
    bool mNewsWaits = false;
    Long32 mPaceTimer;
};

} // namespace zylui::utility
