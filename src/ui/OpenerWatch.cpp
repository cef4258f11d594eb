#include "OpenerWatch.h"

#include "GetNativeWindow.h"
#include "zylcore/threads/Threads.h"

namespace zylui::ui {

OpenerWatch::OpenerWatch(UI_Node* opener, boost::function<void()> gone)
    : mOpener(opener)
    , mWatched(opener)
    , mGone(gone)
{
    popupNews.openers.push_back(mWatched);
    if (opener && IsOfUse(*opener)) {
        opener->UI_InstallDisabledStateChangedNotifyFunction(mHeard.Add([this] { CheckOpener(); }));
        popupNews.openerChanged.Add(mHeard.Add([this](UI_Node const& node) {
            if (&node == mOpener.Get())
                CheckOpener();
        }));
    }
}

OpenerWatch::~OpenerWatch()
{
    auto& openers = popupNews.openers;
    openers.erase(std::find(openers.begin(), openers.end(), mWatched));
}

// An owner may hide, disable or take out the opener for a moment.
void OpenerWatch::CheckOpener()
{
    if (mOpener.Get() && IsOfUse(*mOpener.Get()))
        return;
    boost::shared_ptr<boost::function<void()>> const end = mHeard.Add([this] { EndWithOpener(); });
    zylcore::threads::AsyncCallFromMainThread([end] {
        if (*end)
            (*end)();
    });
}

void OpenerWatch::EndWithOpener()
{
    if (mOpener.Get() && IsOfUse(*mOpener.Get()))
        return;
    mHeard.Clear();
    auto const gone = mGone; // may end this object
    gone();
}

} // namespace zylui::ui
