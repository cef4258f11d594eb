#include "zylui/toolbars/ToolBarItemWell.h"

#include "zylcore/objects/ScIncDec.h"
#include "zylui/popups/UI_PicturePopup.h"
#include "zylui/toolbars/SpacerToolBarItem.h"

#include <algorithm>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

ToolBarItemWell::ToolBarItemWell(UTF16String const& toolBarID, ui::MessageCallback notify,
    boost::intrusive_ptr<UI_PicturePopup> chevronPopup, ChevronMenuMap& chevronMenuMap,
    ToolBarItemsInfo& itemsInfo)
    : mToolBarID(toolBarID)
    , mChevronPopup(chevronPopup)
    , mChevronMenuMap(&chevronMenuMap)
    , mItemsInfo(&itemsInfo)
    , mNotifyFunction(notify)
{
    UI_SetNodeID("ToolBarItemWell");
}

ToolBarItemWell::~ToolBarItemWell() = default;

void ToolBarItemWell::ForgetToolBar_()
{
    mChevronMenuMap = &mNoChevronMenuMap;
    mItemsInfo = &mNoItemsInfo;
    PrepareForDeletion();
}

void ToolBarItemWell::PrepareForDeletion()
{
    auto const keepAlive = HoldIfCounted(this);
    RemoveAllItems();
    mItemsInfo->clear();
    UpdatedToolBarItems(); // controls that went may have turned to the bar
}

// Settings

void ToolBarItemWell::SetDrawPictureButtonsPlain(bool plain)
{
    mDrawPictureButtonsPlain = plain;
    mMargin = 0;
    UI_InvalidateAll();
    UpdatedToolBarItems();
}

void ToolBarItemWell::SetEditingMode(bool editing)
{
    mEditingMode = editing;
    mGap.reset();
    UI_InvalidateAll();
    UpdatedToolBarItems();
}

UTF16String ToolBarItemWell::UI_GetToolTip()
{
    bool const hasReservedSpace = mReservedRightSpace > 0 && mReservedSpaceToolID != 0;
    if (!hasReservedSpace || !mSource.getTooltip || !*mSource.getTooltip)
        return UI_SubView::UI_GetToolTip();
    UTF16String text;
    CallFunction(mSource.getTooltip, mReservedSpaceToolID, text);
    return text;
}

// The views

void ToolBarItemWell::UpdatedToolBarItems()
{
    auto const keepAlive = HoldIfCounted(this);
    RefreshToolBarItems();
    RepositionToolBarItems();
}

// A tool keeps its view as long as it can, for what people typed or pressed there. A control is
// that of its record: another one may be for another document. The host may change the bar whenever
// a view is made, loses the focus, comes or goes. Then this begins anew, and the run before ends.
void ToolBarItemWell::RefreshToolBarItems()
{
    unsigned const refresh = ++mRefreshes;
    if (mMaking > 0)
        return; // it begins anew when the host has made its control
    ViewsByTool_ old;
    for (auto const* const views : {&mViews, &mSpareViews}) {
        for (View_ const& view : *views)
            old.emplace(view->GetToolID(), view);
    }

    ToolBarItemsInfo const all = *mItemsInfo;
    for (auto look = mLooks.begin(); look != mLooks.end();)
        look =
            std::count(all.begin(), all.end(), look->first) ? std::next(look) : mLooks.erase(look);
    std::vector<View_> views;
    for (Tool_ const& tool : GetShownTools_()) {
        View_ view = PopView_(old, *tool);
        if (!view) {
            view = MakeView_(tool);
            if (refresh != mRefreshes)
                return RefreshToolBarItems();
        }
        Equip_(*view, tool);
        if (refresh != mRefreshes)
            return;
        views.push_back(view);
    }
    std::vector<View_> spareViews;
    for (Tool_ const& tool : all) {
        if (View_ const view = PopView_(old, *tool))
            spareViews.push_back(view);
    }

    std::vector<View_> const before[] = {
        std::exchange(mViews, views), std::exchange(mSpareViews, spareViews)}; // until all is done
    MakeViewsTheChildren_();
}

// Null when none of them can show the tool
ToolBarItemWell::View_ ToolBarItemWell::PopView_(
    ViewsByTool_& views, ToolBarItemInfo const& tool) const
{
    auto const [first, last] = views.equal_range(tool.GetToolID());
    auto const found =
        std::find_if(first, last, [&](auto const& each) { return CanShow_(*each.second, tool); });
    return found != last ? views.extract(found).mapped() : nullptr;
}

ToolBarItemWell::View_ ToolBarItemWell::MakeView_(Tool_ const& tool)
{
    zylcore::utility::ScIncDec<int> const making(&mMaking);
    View_ const view = CreateToolBarItem(tool);
    view->SetToolInfo(tool);
    mSpareViews.push_back(view); // where the next refresh finds it
    return view;
}

void ToolBarItemWell::MakeViewsTheChildren_()
{
    unsigned const refresh = mRefreshes;
    std::vector<View_> const views = mViews;
    for (std::size_t i = 0; i < views.size() && refresh == mRefreshes; ++i) {
        if (views[i]->UI_GetParentNode() != this || views[i]->UI_GetIndex() != int(i))
            ChildInsert(std::min(i, ChildSize()), views[i]);
    }
    while (refresh == mRefreshes && ChildSize() > views.size())
        ChildRemove(ChildEnd() - 1);
}

bool ToolBarItemWell::CanShow_(ToolBarItem const& view, ToolBarItemInfo const& tool) const
{
    auto const* const control = dynamic_cast<CustomToolBarItem const*>(&view);
    return view.GetToolInfo()->GetToolbarItemType() == tool.GetToolbarItemType()
        && (mDrawPictureButtonsPlain || !view.GetDrawPictureButtonsPlain())
        && (!control
            || (control->GetToolInfo() == &tool
                && control->GetCreateFunction_() == mCreateCustomControlFunction));
}

ToolBarItemWell::View_ ToolBarItemWell::CreateToolBarItem(Tool_ const& tool) const
{
    if (tool->GetToolbarItemType() == ToolBarItemInfo::kSpacer)
        return new SpacerToolBarItem(mToolBarID);
    boost::intrusive_ptr<PictureToolBarItem> const view(
        tool->GetToolbarItemType() == ToolBarItemInfo::kPictureButton
            ? new PictureToolBarItem(mToolBarID, mSource.resources, mSource.images)
            : new CustomToolBarItem(mToolBarID, mSource.resources, mSource.images,
                mCreateCustomControlFunction, tool->GetToolID()));
    view->NotifyWhenChanged(mNotifyFunction);
    return view;
}

void ToolBarItemWell::Equip_(ToolBarItem& view, Tool_ const& tool) const
{
    view.Follow_(tool);
    if (auto* const picture = dynamic_cast<PictureToolBarItem*>(&view))
        picture->SetSource_(mSource);
    if (mDrawPictureButtonsPlain && !view.GetDrawPictureButtonsPlain())
        view.SetDrawPictureButtonsPlain();
    view.SetEditingMode(mEditingMode);

    auto const found = mLooks.find(tool);
    Look_ const look = found != mLooks.end() ? found->second : Look_();
    view.SetSpringLoaded(look.isSpringLoaded.value_or(view.GetToolInfo()->IsSpringLoaded()));
    view.ResetColors();
    view.SetColorChangeMap(look.colors, /*setDownColor=*/false);
    if (look.downColor)
        view.SetDownColor(*look.downColor);
    view.UI_InvalidateAll();
}

void ToolBarItemWell::RemoveAllItems()
{
    ++mRefreshes;
    ++mPass;
    mGap.reset();
    std::vector<View_> const before[] = {std::exchange(mViews, {}), std::exchange(mSpareViews, {}),
        std::exchange(mViewsWithoutRoom, {})};
    DeleteChildren();
}

// Single tools

boost::intrusive_ptr<ToolBarItem> ToolBarItemWell::FindToolByID(ULong32 toolID) const
{
    auto const found = std::find_if(mViews.begin(), mViews.end(),
        [toolID](View_ const& view) { return view->GetToolID() == toolID; });
    return found != mViews.end() ? *found : nullptr;
}

bool ToolBarItemWell::IsToolEnabled(ULong32 toolID) const
{
    View_ const view = FindToolByID(toolID);
    return view && view->IsEnabled();
}

bool ToolBarItemWell::GetDownState(ULong32 toolID) const
{
    View_ const view = FindToolByID(toolID);
    return view && view->GetDownState();
}

// The state of a tool is in its records, whether it shows or not.
template <class Change>
void ToolBarItemWell::ChangeTool_(ULong32 toolID, Change const& change) const
{
    for (Tool_ const& tool : *mItemsInfo) {
        if (tool->GetToolID() == toolID)
            change(*tool);
    }
}

template <class Change> void ToolBarItemWell::ChangeLook_(ULong32 toolID, Change const& change)
{
    for (Tool_ const& tool : *mItemsInfo) {
        if (tool->GetToolID() == toolID)
            change(mLooks[tool]);
    }
}

void ToolBarItemWell::EnableTool(ULong32 toolID, bool enable)
{
    ChangeTool_(toolID, [enable](ToolBarItemInfo& tool) { tool.SetEnabled(enable); });
    if (View_ const view = FindToolByID(toolID))
        view->Enable(enable);
}

void ToolBarItemWell::SuspendTools_(bool suspend)
{
    for (Tool_ const& tool : *mItemsInfo)
        tool->SetSuspended(suspend);
    for (View_ const& view : std::vector(mViews))
        view->Follow_(view->GetToolInfo());
}

void ToolBarItemWell::SetDownState(ULong32 toolID, bool down)
{
    ChangeTool_(toolID, [down](ToolBarItemInfo& tool) { tool.SetDown(down); });
    if (View_ const view = FindToolByID(toolID))
        view->SetDownState(down);
}

void ToolBarItemWell::ToggleDownState(ULong32 toolID)
{
    if (View_ const view = FindToolByID(toolID))
        view->ToggleDownState();
    else
        ChangeTool_(toolID, [](ToolBarItemInfo& tool) { tool.SetDown(!tool.IsDown()); });
}

void ToolBarItemWell::SetCycleIndex(ULong32 toolID, ULong32 index)
{
    if (View_ const view = FindToolByID(toolID))
        view->SetCycleIndex(index);
    ChangeTool_(toolID, [index](ToolBarItemInfo& tool) { tool.SetCycleIndex(index); });
}

void ToolBarItemWell::SetSpringLoaded(ULong32 toolID, bool springLoaded)
{
    ChangeLook_(toolID, [=](Look_& look) { look.isSpringLoaded = springLoaded; });
    if (View_ const view = FindToolByID(toolID))
        view->SetSpringLoaded(springLoaded);
}

void ToolBarItemWell::SetDownColor(ULong32 toolID, drawbot::ColorRGBA color)
{
    ChangeLook_(toolID, [&](Look_& look) { look.downColor = color; });
    if (View_ const view = FindToolByID(toolID))
        view->SetDownColor(color);
}

void ToolBarItemWell::SetColorChangeMap(
    ULong32 toolID, ColorChangeMap const& map, bool setDownColor)
{
    if (setDownColor && !map.empty())
        SetDownColor(toolID, GetThemeColor(map.begin()->second));
    ChangeLook_(toolID, [&](Look_& look) { look.colors.insert(map.begin(), map.end()); });
    if (View_ const view = FindToolByID(toolID))
        view->SetColorChangeMap(map, /*setDownColor=*/false);
}

void ToolBarItemWell::ResetColors(ULong32 toolID)
{
    ChangeLook_(toolID, [](Look_& look) {
        look.downColor.reset();
        look.colors.clear();
    });
    if (View_ const view = FindToolByID(toolID))
        view->ResetColors();
}

} // namespace zylui::controls
