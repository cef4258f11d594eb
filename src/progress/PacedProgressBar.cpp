#include "PacedProgressBar.h"

#include "zylui/ui/UI_NodeManager.h"

#include <utility>

namespace zylui::utility {
namespace {

constexpr double kPace = 0.25; // seconds

} // namespace

PacedProgressBar::PacedProgressBar(boost::shared_ptr<boost::function<void()>> const& showNews)
    : mShowNews(showNews)
    , mPaceTimer(ui::UI_NodeManager::Get()->GetUniqueTimerID())
{
}

void PacedProgressBar::Report()
{
    if (mNewsWaits)
        return;
    OS_Time const now = CurrentTime();
    double const elapsed = mLastReport.IsValid() ? now - mLastReport : kPace;
    if (elapsed >= kPace) {
        mLastReport = now;
        ShowNews();
    } else {
        mNewsWaits = true;
        UI_InstallTimer(static_cast<float>(kPace - elapsed), mPaceTimer);
    }
}

void PacedProgressBar::ShowNews()
{
    if (auto const showNews = *mShowNews)
        showNews();
}

bool PacedProgressBar::UI_DoTimerNotify(Long32 id)
{
    if (id != mPaceTimer)
        return UI_ProgressBar::UI_DoTimerNotify(id);
    if (std::exchange(mNewsWaits, false)) {
        mLastReport = CurrentTime();
        ShowNews();
    }
    return false;
}

// Outside of a window there are no timers.
void PacedProgressBar::UI_NodeChanged(NodeChange change)
{
    UI_ProgressBar::UI_NodeChanged(change);
    if (mNewsWaits && (change == kNodeChangeParent || change == kNodeChangeNativeWindow))
        UI_InstallTimer(static_cast<float>(kPace), mPaceTimer);
}

// It stands at the beginning of the row.
bool PacedProgressBar::Acc_GetName(UTF16String& name) const
{
    accessibility::AccessibleObject* above = const_cast<PacedProgressBar*>(this);
    accessibility::Role role = accessibility::kRoleNone;
    while (above->Acc_GetParent(&above) && above)
        if (above->Acc_GetRole(role) && role == accessibility::kRoleOutlineItem)
            return above->Acc_GetName(name);
    return UI_ProgressBar::Acc_GetName(name);
}

} // namespace zylui::utility
