#include "zylui/lists/ScrolledPlace.h"

#include "zylui/containers/UI_ScrollView.h"

namespace zylui::controls {

namespace {

float GetScrolledTop(UI_ScrollView const& view)
{
    return view.GetViewedContentRectF().Top();
}

} // namespace

// Who has scrolled since then, or seen the list empty, stays where that is now.
bool ScrolledPlace::IsLeft(UI_ScrollView const& view) const
{
    return mThing != 0 && GetScrolledTop(view) == mShown
        && utility::OS_Time::GetLastMessageTime() - mTime == 0;
}

void ScrolledPlace::Keep(UI_ScrollView const& view, GetThing const& getThing)
{
    if (IsLeft(view))
        return; // one thing goes after the other
    mTop = mShown = GetScrolledTop(view);
    mThing = mTop > 0 ? getThing(mTop) : 0;
    mTime = utility::OS_Time::GetLastMessageTime();
}

void ScrolledPlace::LayOut(
    UI_ScrollView& view, GetThing const& getThing, std::function<void()> const& layout)
{
    bool const isLeft = IsLeft(view);
    layout();
    if (!isLeft) {
        mThing = 0;
        return;
    }
    float const top = GetScrolledTop(view);
    if (top < mTop && getThing(mTop) == mThing)
        view.OffsetScroll({0, top - mTop}, nullptr, nullptr, /*updateNow=*/false);
    mShown = GetScrolledTop(view);
}

} // namespace zylui::controls
