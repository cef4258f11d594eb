#include "utility/Axis.h"
#include "zylcore/errors/Contract.h"
#include "zylui/containers/UI_SingleTab.h"
#include "zylui/containers/UI_TabContainer.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/containers/UI_TabWellFlyout.h"
#include "zylui/containers/UI_TabsContainer.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/sliders/UI_TabSlider.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

constexpr short kScrollBarHeight = 6;
constexpr short kTablessHeight = 10;

} // namespace

// Heights and scale

RectT<float> UI_TabWell::GetLastTabRect() const
{
    auto const count = static_cast<unsigned long long>(GetTabCount());
    return count > 0 ? GetTab_(count - 1)->UI_GetLocalRectF(/*inParent=*/true) : RectT<float>();
}

float UI_TabWell::GetTabsWidth_() const
{
    return GetLastTabRect().Right() + (mShowFlyout ? GetFlyoutWidth() : 0);
}

short UI_TabWell::GetTabWellHeight(Long32 width) const
{
    return ShouldDisplayTabless()
        ? kTablessHeight
        : static_cast<short>(GetTabWellItemHeight() + GetTabScrollbarHeight(width));
}

short UI_TabWell::GetTabScrollbarHeight(Long32 width) const
{
    float const available =
        width != 0 ? static_cast<float>(width) : UI_GetLocalRectF(false).Width();
    bool const isNeeded = GetTabCount() > 1 && GetTabsWidth_() > available;
    return isNeeded ? kScrollBarHeight : static_cast<short>(0);
}

// In a well that is not high enough for the bar, this makes all else smaller. So the tabs may as
// well do without it as long as they fit at such a size.
float UI_TabWell::GetStripHeight_() const
{
    float const tabHeight = GetTabWellItemHeight();
    float const available = UI_GetLocalRectF(false).Width() / GetScaleForHeight_(tabHeight);
    if (GetTabCount() < 2 || GetTabsWidth_() <= available)
        return tabHeight;
    float const fitting =
        available > 0 ? tabHeight * GetTabsWidth_() / available : GetTabWellMinHeight();
    return std::min<float>(fitting, GetTabWellMinHeight());
}

float UI_TabWell::GetScaleForHeight_(float height) const
{
    float const thickness = utility::Axis(!mIsVertical).GetLength(UI_GetLocalRectF(false));
    bool const fillsWell = mAllowScrollie || GetPart_<UI_SingleTab>(kSingleTab_).UI_IsViewVisible();
    return thickness > 0 && fillsWell ? thickness / height : 1.f;
}

RectT<float> UI_TabWell::GetChildBounds_() const
{
    RectT<float> bounds = UI_GetLocalRectF(false);
    ScaleMatrixT<float> toChildren = UI_GetMatrix();
    toChildren.Invert(/*raiseIfSingular=*/true);
    toChildren.Transform(bounds);
    return bounds;
}

bool UI_TabWell::SetTabWellIsVertical(bool vertical)
{
    return std::exchange(mIsVertical, vertical) != vertical;
}

void UI_TabWell::UI_SizeChanged(RectT<float> const& bounds)
{
    ShowSingleTab_(ShouldDisplayTabless());
    UpdateTabPositions(FindTabWithNewWidth_(), -1); // the theme may have another font
    CatchUp_();
    UI_SubView::UI_SizeChanged(bounds);
}

void UI_TabWell::ShowSingleTab_(bool show)
{
    GetPart_<UI_SingleTab>(kSingleTab_).UI_Show(show);
    GetTabs_().UI_Show(!show);
    GetPart_<UI_TabWellFlyout>(kFlyout_).UI_Show(!show && mShowFlyout);
}

void UI_TabWell::ReturnFromSingleTab_()
{
    if (GetPart_<UI_SingleTab>(kSingleTab_).UI_IsViewVisible() && !ShouldDisplayTabless())
        ShowSingleTab_(false);
}

// The places of the tabs

void UI_TabWell::SetTabMargin(float margin)
{
    CatchUp_();
    SetMargin(margin / UI_GetMatrix().GetScaleX());
}

void UI_TabWell::SetMargin(float margin)
{
    ZYL_REQUIRE(std::isfinite(margin));
    bool const isNew = std::exchange(mMargin, margin) != margin;
    if (isNew || FindTabWithNewWidth_() < GetTabs_().ChildSize())
        UpdateTabPositions(0, -1); // else people stay where they have scrolled
}

void UI_TabWell::PlaceTab(boost::intrusive_ptr<UI_TabItem> tab)
{
    float const height = GetTabWellItemHeight();
    if (tab->UI_GetLocalRectF(false).Height() != height)
        tab->UI_SetLocalRectF({0, 0, 0, height});
    auto const index = static_cast<unsigned long long>(tab->UI_GetIndex());
    tab->UpdateRect(index == 0
            ? mMargin
            : GetTab_(index - 1)->UI_GetLocalRectF(true).Right() + UI_TabItem::GetTabSpacing());
}

unsigned long long UI_TabWell::FindTabWithNewWidth_() const
{
    unsigned long long index = 0;
    while (index < GetTabs_().ChildSize()
        && GetTab_(index)->GetNeededWidth_() == GetTab_(index)->mGivenWidth)
        ++index;
    return index;
}

void UI_TabWell::UpdateTabPositions(unsigned long long first, long long last)
{
    auto const keepAlive = HoldIfCounted(this);
    for (auto i = static_cast<long long>(first); i < GetTabCount() && (last < 0 || i <= last); ++i)
        PlaceTab(GetTab_(static_cast<unsigned long long>(i)));
    mIsLayoutDue = true;
    UI_InvalidateAll();
    if (UI_TabContainer* const panel = FindPanel_())
        panel->FollowTabs_();
}

void UI_TabWell::CatchUp_() const
{
    if (mIsLayoutDue)
        const_cast<UI_TabWell*>(this)->UpdateTabContainerSize();
}

bool UI_TabWell::UI_HitTest(PointT<float> const& point) const
{
    CatchUp_();
    return UI_SubView::UI_HitTest(point);
}

void UI_TabWell::UpdateTabContainerSize()
{
    auto const keepAlive = HoldIfCounted(this);
    mIsLayoutDue = false;
    float const scale = GetScaleForHeight_(GetPart_<UI_SingleTab>(kSingleTab_).UI_IsViewVisible()
            ? kTablessHeight
            : GetStripHeight_());
    if (UI_GetMatrix().GetScaleX() != scale)
        UI_SetMatrix(ScaleMatrixT<float>({0, 0}, {scale, scale}));
    RectT<float> const bounds = GetChildBounds_();
    GetSingleTab()->UI_SetLocalRectF(bounds);

    UI_TabSlider& scrollBar = *GetTabScrollbar();
    bool const scrolls = mAllowScrollie && GetStripHeight_() == GetTabWellMinHeight();
    float const start =
        scrolls && scrollBar.UI_IsShown() ? -GetTabs_().UI_GetLocalRectF(true).Left() : 0;
    scrollBar.UI_SetLocalRectF({bounds.Left(), bounds.Top(), bounds.Width(), kScrollBarHeight});
    scrollBar.UI_Show(scrolls);

    // The tabs stand on the lower edge. The last one can be scrolled clear of the flyout.
    float const top = mAllowScrollie ? GetStripHeight_() - GetTabWellItemHeight() : 0;
    GetTabs_().UI_SetLocalRectF(
        {-start, top, GetTabCount() > 0 ? GetTabsWidth_() : 0, GetLastTabRect().Bottom()});
    ScrollTo_(start);
    UpdateTabFlyoutPosition();
    ScrollFrontmostToView();
}

void UI_TabWell::UpdateTabFlyoutPosition()
{
    RectT<float> const bounds = GetChildBounds_();
    float const top = GetTabs_().UI_GetLocalRectF(true).Top();
    GetFlyout()->UI_SetLocalRectF({bounds.Right() - GetFlyoutWidth(), top, GetFlyoutWidth(),
        std::max(0.f, bounds.Bottom() - top)});
}

// Scrolling

void UI_TabWell::ScrollTo_(float start)
{
    RectT<float> frame = GetTabs_().UI_GetLocalRectF(true);
    float const length = GetChildBounds_().Width();
    start = std::max(0.f, std::min(start, frame.Width() - length));
    GetTabScrollbar()->SetExtent({0.f, frame.Width()});
    GetTabScrollbar()->SetValueRange({start, start + length});
    frame.Offset(-start - frame.Left(), 0);
    GetTabs_().UI_SetLocalRectF(frame);
}

void UI_TabWell::ScrollBarChanged(UI_InteractiveControlChangedMessage* message)
{
    if (message->GetChangeMessage() == message->kContinueChange)
        ScrollTo_(GetTabScrollbar()->GetValue().first);
}

void UI_TabWell::ScrollFrontmostToView()
{
    if (mIsLayoutDue || !FrontmostIsValid() || !GetTabScrollbar()->UI_IsShown())
        return;
    RectT<float> const tab = FindFrontTab_()->UI_GetLocalRectF(true);
    auto const [start, end] = GetTabScrollbar()->GetValue();
    float const covered = mShowFlyout ? GetFlyoutWidth() : 0;
    if (start > tab.Left())
        ScrollTo_(tab.Left());
    else if (tab.Right() > end - covered)
        ScrollTo_(std::min(tab.Left(), tab.Right() + covered - (end - start)));
}

} // namespace zylui::controls
