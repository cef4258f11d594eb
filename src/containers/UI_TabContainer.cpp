#include "zylui/containers/UI_TabContainer.h"

#include "ui/AddShown.h"
#include "zylcore/errors/Contract.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/ScSaveSurfaceState.h"
#include "zylui/ui/MouseEvent.h"

#include <algorithm>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

// Leaves the wheel to the view around the panel.
class TabStrip : public UI_TabWell {
public:
    using UI_TabWell::UI_TabWell;

    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override
    {
        return event.GetMouseWheelDelta() == 0 && UI_TabWell::UI_DoMouseEvent(target, event);
    }
};

} // namespace

UI_TabContainer::UI_TabContainer()
    : mNeededTabHeight(UI_TabWell::GetTabWellItemHeight())
{
    UI_SetNodeID("UI_TabContainer");
    auto const handleAction =
        mHeard.Add([this](TabItemAction action, int index, RectT<Long32> const* rect) {
            HandleTabItemAction(action, static_cast<std::size_t>(index), rect);
        });
    ui::AddShown(*this, new TabStrip(handleAction, /*showFlyout=*/false));
    ui::AddShown(*this, new UI_TabViewContainer);
}

UI_TabContainer::~UI_TabContainer() = default;

UI_TabWell const* UI_TabContainer::GetTabWell() const
{
    return ChildGetAs<UI_TabWell>(0, /*plain=*/false);
}

// Pages

void UI_TabContainer::AddTab(boost::intrusive_ptr<UI_TabView> page, std::size_t index)
{
    ZYL_REQUIRE(page && index <= GetTabCount());
    auto const keepAlive = HoldIfCounted(this);
    // A field on the page in front tells its owner what people typed, who may add and move pages.
    auto const front = GetTabViewContainer()->mChosenPage;
    if (front && front != page && front->UI_HasKeyboardFocus(/*leafOnly=*/false))
        front->UI_LoseKeyboardFocus();
    index = std::min(index, GetTabCount());
    auto const isHere = [&] { return page->UI_GetParentContainer() == GetTabViewContainer(); };
    if (isHere()) { // its tab moves along
        auto const from = static_cast<unsigned long long>(page->UI_GetIndex());
        GetTabViewContainer()->ChildInsert(index, page);
        GetTabWell()->MoveTab(from, static_cast<unsigned long long>(page->UI_GetIndex()));
        return BringTabToFront(static_cast<std::size_t>(page->UI_GetIndex()));
    }
    GetTabViewContainer()->ChildInsert(index, page);
    if (!isHere())
        return; // who heard of it has put it elsewhere
    boost::intrusive_ptr<UI_TabItem> const tab = GetTabWell()->AddTab(index,
        page->GetName().c_str(), page->ShowClose(), page->ShowGripper(), page->AllowTabless());
    if (isHere())
        page->UI_SetLocalRectF({{0, 0}, GetTabViewRect().GetSize()});
    if (tab->UI_GetIndex() >= 0)
        BringTabToFront(static_cast<std::size_t>(tab->UI_GetIndex()));
    UI_InvalidateAll();
}

std::size_t UI_TabContainer::GetFrontTabIndex() const
{
    return static_cast<std::size_t>(GetTabWell()->GetFrontmost());
}

void UI_TabContainer::BringTabToFront(std::size_t index)
{
    GetTabWell()->SetFrontmost(static_cast<long long>(index));
}

void UI_TabContainer::HandleTabItemAction(
    TabItemAction action, std::size_t index, RectT<Long32> const*)
{
    auto const keepAlive = HoldIfCounted(this);
    if (action == kTabItemAction_Select) {
        auto const tab = ChooseTab_(index);
        if (tab && UI_IsEnabled() && UI_AreAllParentsVisible())
            SetFocusedTabView(GetTabView(static_cast<std::size_t>(tab->UI_GetIndex())));
        return;
    }
    if (index >= GetTabCount())
        return;
    UI_TabViewContainer& pages = *GetTabViewContainer();
    auto const page = pages.ChildGet(index);
    if (action == kTabItemAction_BecameFrontmost)
        pages.ShowPage_(page);
    else if (action == kTabItemAction_LostFrontmost && pages.mChosenPage == page)
        pages.ShowPage_(nullptr);
}

// The function may close the tab or move it, and hide or disable them all.
boost::intrusive_ptr<UI_TabItem> UI_TabContainer::ChooseTab_(std::size_t index)
{
    auto const keepAlive = HoldIfCounted(this);
    boost::intrusive_ptr<UI_TabItem> const tab = GetTabWell()->GetTabItem(index);
    if (mRequestTabClicked) {
        auto const mayBeSelected = *mRequestTabClicked;
        if (!mayBeSelected(this, index) || tab->UI_GetIndex() < 0)
            return nullptr;
    }
    BringTabToFront(static_cast<std::size_t>(tab->UI_GetIndex()));
    return tab->IsFrontmost() ? tab : nullptr;
}

// Focus

UI_TabView* UI_TabContainer::GetFocusedTabView() const
{
    ui::UI_Node* const leaf = UI_GetKeyboardFocusLeafNode();
    if (auto* const page = dynamic_cast<UI_TabView*>(leaf))
        return page;
    return leaf ? ui::FindParentNodeOfType<UI_TabView>(leaf, /*allowNull=*/true) : nullptr;
}

void UI_TabContainer::SetFocusedTabView(UI_TabView* page)
{
    auto const keepAlive = HoldIfCounted(this);
    if (page && !page->UI_HasKeyboardFocus(/*leafOnly=*/false))
        page->UI_GainKeyboardFocus(ui::kFocusRestored);
    UI_InvalidateAll();
}

// Layout

RectT<float> UI_TabContainer::LocalRectToTabWellRect(RectT<float> const& content) const
{
    auto const width = static_cast<Long32>(content.Width());
    return RectT<float>(content).SetHeight(GetTabWell()->GetTabWellHeight(width));
}

RectT<float> UI_TabContainer::LocalRectToTabViewRect(RectT<float> const& content) const
{
    float const top = LocalRectToTabWellRect(content).Bottom();
    return {content.Left(), top, content.Width(), std::max(0.f, content.Bottom() - top)};
}

void UI_TabContainer::UI_SizeChanged(RectT<float> const& bounds)
{
    float const border = UI_TabWell::GetFrontmostFocusedStrokeSize();
    mContentRect = {bounds.Left() + border, bounds.Top(),
        std::max(0.f, bounds.Width() - 2 * border), std::max(0.f, bounds.Height() - border)};
    UpdateForTabContainerChanges();
    UI_SubView::UI_SizeChanged(bounds);
}

void UI_TabContainer::UpdateForTabContainerChanges()
{
    auto const keepAlive = HoldIfCounted(this);
    GetTabWell()->UI_SetLocalRectF(GetTabWellRect());
    GetTabViewContainer()->UI_SetLocalRectF(GetTabViewRect());
    GetTabViewContainer()->FitPages_();
    UI_InvalidateAll(); // the line around the pages begins at the tabs
}

// The tabs have the height that they need, unless a host has given them another one.
void UI_TabContainer::FollowTabs_()
{
    float const height = GetTabWell()->UI_GetLocalRectF(false).Height();
    float const needed = GetTabWellRect().Height();
    bool const isPlacedHere = std::exchange(mNeededTabHeight, needed) == height;
    if (isPlacedHere && needed != height)
        UpdateForTabContainerChanges();
}

// Drawing

void UI_TabContainer::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (mDrawBorders)
        DrawBorders(drawbot);
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    UI_ClipToRect(mContentRect, drawbot);
    UI_SubView::UI_Draw(drawbot);
}

// They stand around the pages and go on where the line under the tabs ends.
void UI_TabContainer::DrawBorders(drawbot::Drawbot* drawbot) const
{
    if (mContentRect.IsEmpty())
        return;
    bool const focused =
        UI_HasKeyboardFocus(/*leafOnly=*/false) && !GetTabWell()->IsChildOfDialog();
    drawbot::ColorRGBA const& color =
        GetThemeColor(focused ? ui::kColorPanelFocus : ui::kColorPanelEdge);

    drawbot::SurfaceInterface* const surface = drawbot->GetSurface();
    auto const [content, width] = utils::FitToPixels(surface, mContentRect);
    float const top =
        utils::FitToPixels(surface, GetTabWell()->UI_GetLocalRectF(true)).rect.Bottom() - width;
    RectT<float> const side(
        content.Left() - width, top, width, std::max(0.f, content.Bottom() + width - top));
    surface->PaintRect(color, side);
    surface->PaintRect(color, RectT<float>(side).Offset(content.Width() + width, 0));
    surface->PaintRect(color, {side.Left(), content.Bottom(), content.Width() + 2 * width, width});
}

} // namespace zylui::controls
