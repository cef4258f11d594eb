#include "zylui/lists/ScrolledPlace.h"

#include "zylui/containers/UI_ScrollView.h"
#include "zylui/ui/UI_SubView.h"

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

void ScrolledPlace::Keep(UI_ScrollView const& view, FindTop const& findTop)
{
    if (IsLeft(view))
        return; // one thing goes after the other
    std::optional<float> const top = findTop();
    mIsKept = top.has_value();
    mIsBack = false;
    mShown = GetScrolledTop(view);
    mDistance = top && mShown > 0 ? std::optional(mShown - *top) : std::nullopt;
}

void ScrolledPlace::LayOut(
    UI_ScrollView& view, FindTop const& findTop, std::function<void()> const& layout)
{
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
