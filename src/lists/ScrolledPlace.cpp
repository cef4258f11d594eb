#include "zylui/lists/ScrolledPlace.h"

#include "ui/ModalOwners.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/ui/UI_SubView.h"

#include <utility>

namespace zylui::controls {

namespace {

// As it is painted, to whole pixels. Quick, since each row that comes or goes asks for it.
PointT<float> GetShown(UI_ScrollView const& view)
{
    auto const matrix = view.GetContentView()->UI_GetSelfToParentMatrix();
    PointT<float> const distance = -matrix.GetTranslation();
    return {distance.x / matrix.GetScale().x, distance.y / matrix.GetScale().y};
}

// Exactly, since small changes add up
PointT<float> GetScrolled(UI_ScrollView const& view)
{
    PointT<float> const scale = view.GetScale();
    return {view.GetScrollBarX()->GetValue().first / scale.x,
        view.GetScrollBarY()->GetValue().first / scale.y};
}

} // namespace

// Who has scrolled since then stays where that is now.
bool ScrolledPlace::IsLeft(UI_ScrollView const& view) const
{
    return mIsKept && GetShown(view) == mShown;
}

void ScrolledPlace::Keep(UI_ScrollView const& view, FindFirst const& findFirst)
{
    if (IsLeft(view))
        return; // one thing goes after the other
    std::optional<PointT<float>> const first = findFirst();
    mIsKept = first.has_value();
    mIsBack = mIsLaidOut = false;
    mShown = GetShown(view);
    mScrolled = GetScrolled(view);
    mFirst = first.value_or(mShown);
}

void ScrolledPlace::LayOut(
    UI_ScrollView& view, FindFirst const& findFirst, std::function<void()> const& layout)
{
    // A press on the scroll bar that ends before the next layout may lead back to where it began.
    if (mIsKept && !std::exchange(mIsLaidOut, true)) {
        mShown = GetShown(view);
        mScrolled = GetScrolled(view);
    }
    bool const haveScrolled = mIsKept && !IsLeft(view); // and stay there, whatever has come
    mIsKept = IsLeft(view);
    layout();
    std::optional<PointT<float>> const first = mIsKept ? findFirst() : std::nullopt;
    mIsBack = first || haveScrolled;
    if (first) {
        // What had not been scrolled begins at its start.
        PointT<float> way = GetScrolled(view) - *first - mScrolled + mFirst;
        way = {mScrolled.x > 0 ? way.x : 0, mScrolled.y > 0 ? way.y : 0};
        view.DoOffsetScroll(way *= view.GetScale(), nullptr, nullptr, /*updateNow=*/false,
            /*trackVelocity=*/false); // also while people pan
    }
    mShown = GetShown(view);
}

bool ScrolledPlace::Leave(UI_ScrollView const& view)
{
    if (mIsKept && (view.UI_IsDisabled() || ui::IsBehindMessage(view)))
        return false;
    Forget();
    return true;
}

} // namespace zylui::controls
