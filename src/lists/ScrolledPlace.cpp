#include "zylui/lists/ScrolledPlace.h"

#include "zylui/containers/UI_ScrollView.h"
#include "zylui/ui/UI_SubView.h"

#include <utility>

namespace zylui::controls {

namespace {

// The same as of GetViewedContentRectF(), but quick: each row that goes asks for it.
float GetScrolledTop(UI_ScrollView const& view)
{
    auto const matrix = view.GetContentView()->UI_GetSelfToParentMatrix();
    return -matrix.GetTranslation().y / matrix.GetScaleY();
}

} // namespace

// Who has scrolled since then stays where that is now.
bool ScrolledPlace::IsLeft(UI_ScrollView const& view) const
{
    return mIsKept && GetScrolledTop(view) == mShown;
}

// A press on the scroll bar that ends before the next layout may lead back to where it began.
void ScrolledPlace::Follow(UI_ScrollView const& view)
{
    float const first = mShown - mDistance.value_or(mShown); // its top
    mShown = GetScrolledTop(view);
    mDistance = mShown > 0 ? std::optional(mShown - first) : std::nullopt;
}

void ScrolledPlace::Keep(UI_ScrollView const& view, FindTop const& findTop)
{
    if (IsLeft(view))
        return; // one thing goes after the other
    std::optional<float> const top = findTop();
    mIsKept = top.has_value();
    mIsBack = mIsLaidOut = false;
    mShown = GetScrolledTop(view);
    mDistance = top && mShown > 0 ? std::optional(mShown - *top) : std::nullopt;
}

void ScrolledPlace::LayOut(
    UI_ScrollView& view, FindTop const& findTop, std::function<void()> const& layout)
{
    if (mIsKept && !std::exchange(mIsLaidOut, true))
        Follow(view);
    mIsKept = IsLeft(view);
    layout();
    std::optional<float> const top = mIsKept ? findTop() : std::nullopt;
    mIsBack = top.has_value();
    if (top && mDistance)
        view.OffsetScroll({0, GetScrolledTop(view) - *top - *mDistance}, nullptr, nullptr,
            /*updateNow=*/false);
    mShown = GetScrolledTop(view);
}

} // namespace zylui::controls
