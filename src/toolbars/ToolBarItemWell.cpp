#include "zylui/toolbars/ToolBarItemWell.h"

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

void ToolBarItemWell::ForgetToolBar()
{
    auto const keepAlive = HoldIfCounted(this);
    mChevronMenuMap = &mNoChevronMenuMap;
    mItemsInfo = &mNoItemsInfo;
    PrepareForDeletion();
}

void ToolBarItemWell::PrepareForDeletion()
{
    auto const keepAlive = HoldIfCounted(this);
    mItemsInfo->clear();
    RemoveAllItems();
}

// Settings

void ToolBarItemWell::SetResourceManagerImageCache(
    utility::ResourceManager const* resources, utility::DrawbotImageResourceCache* images)
{
    mResourceManager = resources;
    mImageCache = images;
}

void ToolBarItemWell::SetGetImageFunction(PictureToolBarItem::GetImageFunction const& function)
{
    mGetImageFunction = function;
}

void ToolBarItemWell::SetGetTooltipFunction(PictureToolBarItem::GetTooltipFunction const& function)
{
    mGetTooltipFunction = function;
}

void ToolBarItemWell::SetCreateCustomControlFunction(
    CustomToolBarItem::CreateFunction const& function)
{
    mCreateCustomControlFunction = function;
}

void ToolBarItemWell::SetGetControlHeightFunction(
    CustomToolBarItem::GetControlHeightFunction const& function)
{
    mGetControlHeightFunction = function;
}

void ToolBarItemWell::SetDrawPictureButtonsPlain(bool plain)
{
    mDrawPictureButtonsPlain = plain;
    mMargin = 0;
}

void ToolBarItemWell::SetEditingMode(bool editing)
{
    auto const keepAlive = HoldIfCounted(this);
    mEditingMode = editing;
    mGap.reset();
    for (View const& view : std::vector(mViews))
        view->SetEditingMode(editing);
    UI_InvalidateAll();
    ResizeVariableWidthItems();
    RepositionToolBarItems();
}

UTF16String ToolBarItemWell::UI_GetToolTip()
{
    bool const hasReservedSpace = mReservedRightSpace > 0 && mReservedSpaceToolID != 0;
    if (!hasReservedSpace || !mGetTooltipFunction || !*mGetTooltipFunction)
        return UI_SubView::UI_GetToolTip();
    UTF16String text;
    zylcore::utility::SharedFunctions<PictureToolBarItem::GetTooltipFunction>::CallOne(
        mGetTooltipFunction, mReservedSpaceToolID, text);
    return text;
}

// The views

void ToolBarItemWell::UpdatedToolBarItems()
{
    auto const keepAlive = HoldIfCounted(this);
    RefreshToolBarItems();
    UpdateFormatProperties();
    ResizeVariableWidthItems();
    RepositionToolBarItems();
}

// A tool keeps its view as long as it can, for what people typed or pressed there.
void ToolBarItemWell::RefreshToolBarItems()
{
    unsigned const pass = ++mPass;
    std::multimap<ULong32, View> old;
    for (auto* const views : {&mViews, &mSpareViews}) {
        for (View const& view : std::exchange(*views, {}))
            old.emplace(view->GetToolID(), view);
    }
    auto const take = [&old](ToolBarItemInfo const& tool) -> View {
        auto const found = old.find(tool.GetToolID());
        return found != old.end() ? old.extract(found).mapped() : nullptr;
    };

    ToolBarItemsInfo const all = *mItemsInfo;
    for (Tool const& tool : GetShownTools()) {
        View const before = take(*tool);
        View view = before;
        if (!view || !CanShow(*view, *tool))
            view = CreateToolBarItem(tool, before);
        if (pass != mPass)
            return; // whoever made the control began anew
        if (!view)
            continue;
        if (tool->IsSpringLoaded() != view->GetToolInfo()->IsSpringLoaded())
            view->SetSpringLoaded(tool->IsSpringLoaded());
        view->SetToolInfo(tool);
        view->SetDownState(tool->IsDown());
        Equip(*view);
        mViews.push_back(view);
    }
    for (Tool const& tool : all) {
        bool const isShown = tool->IsActiveControl() && tool->GetRow() < mMaxRows;
        View view = take(*tool);
        if (!view && !isShown && tool->GetToolbarItemType() == ToolBarItemInfo::kPictureButton)
            view = CreateToolBarItem(tool, nullptr);
        if (view)
            mSpareViews.push_back(view);
    }

    std::vector<View> const views = mViews;
    for (std::size_t i = 0; i < views.size() && pass == mPass; ++i) {
        if (views[i]->UI_GetParentNode() != this || views[i]->UI_GetIndex() != int(i))
            ChildInsert(std::min(i, ChildSize()), views[i]);
    }
    while (pass == mPass && ChildSize() > views.size())
        ChildRemove(ChildEnd() - 1);
}

bool ToolBarItemWell::CanShow(ToolBarItem const& view, ToolBarItemInfo const& tool) const
{
    auto const* const control = dynamic_cast<CustomToolBarItem const*>(&view);
    return view.GetToolInfo()->GetToolbarItemType() == tool.GetToolbarItemType()
        && (mDrawPictureButtonsPlain || !view.GetDrawPictureButtonsPlain())
        && (!control || control->GetCreateFunction() == mCreateCustomControlFunction);
}

ToolBarItemWell::View ToolBarItemWell::CreateToolBarItem(Tool const& tool, View const& old)
{
    View view;
    if (tool->GetToolbarItemType() == ToolBarItemInfo::kSpacer) {
        view = new SpacerToolBarItem(mToolBarID);
        view->SetToolInfo(tool);
    } else {
        boost::intrusive_ptr<PictureToolBarItem> const picture(
            tool->GetToolbarItemType() == ToolBarItemInfo::kPictureButton
                ? new PictureToolBarItem(mToolBarID, mResourceManager, mImageCache)
                : new CustomToolBarItem(mToolBarID, mResourceManager, mImageCache,
                    mCreateCustomControlFunction, tool->GetToolID()));
        view = picture;
        picture->SetToolInfo(tool);
        picture->SetSpringLoaded(tool->IsSpringLoaded());
        picture->NotifyWhenChanged(mNotifyFunction);
        picture->SetControlSize(tool->GetControlSize(!mEditingMode));
        if (auto* const before = dynamic_cast<PictureToolBarItem*>(old.get()))
            picture->TakeLook(*before);
    }
    return view;
}

void ToolBarItemWell::Equip(ToolBarItem& view) const
{
    if (auto* const picture = dynamic_cast<PictureToolBarItem*>(&view)) {
        picture->SetResourceManagerImageCache(mResourceManager, mImageCache);
        picture->SetGetImageFunction(mGetImageFunction);
        picture->SetGetTooltipFunction(mGetTooltipFunction);
    }
    if (auto* const control = dynamic_cast<CustomToolBarItem*>(&view))
        control->SetGetControlHeightFunction(mGetControlHeightFunction);
    if (mDrawPictureButtonsPlain && !view.GetDrawPictureButtonsPlain())
        view.SetDrawPictureButtonsPlain();
    view.SetEditingMode(mEditingMode);
}

void ToolBarItemWell::RemoveAllItems()
{
    ++mPass;
    mGap.reset();
    mViews.clear();
    mSpareViews.clear();
    mViewsWithoutRoom.clear();
    DeleteChildren();
}

// Single tools

ToolBarItemWell::View ToolBarItemWell::FindView(std::vector<View> const& views, ULong32 toolID)
{
    auto const found = std::find_if(views.begin(), views.end(),
        [toolID](View const& view) { return view->GetToolID() == toolID; });
    return found != views.end() ? *found : nullptr;
}

boost::intrusive_ptr<ToolBarItem> ToolBarItemWell::FindToolByID(ULong32 toolID) const
{
    return FindView(mViews, toolID);
}

// A tool that is off the bar looks right when it comes back.
template <class Change> void ToolBarItemWell::ChangeTool(ULong32 toolID, Change const& change) const
{
    for (auto* const views : {&mViews, &mSpareViews}) {
        if (View const view = FindView(*views, toolID)) {
            change(*view);
            return;
        }
    }
}

bool ToolBarItemWell::IsToolEnabled(ULong32 toolID) const
{
    View const view = FindToolByID(toolID);
    return view && view->IsEnabled();
}

bool ToolBarItemWell::GetDownState(ULong32 toolID) const
{
    View const view = FindToolByID(toolID);
    return view && view->GetDownState();
}

// The record keeps the state for the time when the tool shows.
void ToolBarItemWell::EnableTool(ULong32 toolID, bool enable)
{
    for (Tool const& tool : *mItemsInfo) {
        if (tool->GetToolID() == toolID)
            tool->SetEnabled(enable);
    }
    ChangeTool(toolID, [enable](ToolBarItem& view) { view.Enable(enable); });
}

void ToolBarItemWell::SetDownState(ULong32 toolID, bool down)
{
    for (Tool const& tool : *mItemsInfo) {
        if (tool->GetToolID() == toolID)
            tool->SetDown(down);
    }
    ChangeTool(toolID, [down](ToolBarItem& view) { view.SetDownState(down); });
}

void ToolBarItemWell::ToggleDownState(ULong32 toolID)
{
    ChangeTool(toolID, [](ToolBarItem& view) { view.ToggleDownState(); });
}

void ToolBarItemWell::SetSpringLoaded(ULong32 toolID, bool springLoaded)
{
    ChangeTool(toolID, [=](ToolBarItem& view) { view.SetSpringLoaded(springLoaded); });
}

void ToolBarItemWell::SetDownColor(ULong32 toolID, drawbot::ColorRGBA color)
{
    ChangeTool(toolID, [&](ToolBarItem& view) { view.SetDownColor(color); });
}

void ToolBarItemWell::SetCycleIndex(ULong32 toolID, ULong32 index)
{
    ChangeTool(toolID, [=](ToolBarItem& view) { view.SetCycleIndex(index); });
}

void ToolBarItemWell::SetColorChangeMap(
    ULong32 toolID, ColorChangeMap const& map, bool setDownColor)
{
    ChangeTool(toolID, [&](ToolBarItem& view) { view.SetColorChangeMap(map, setDownColor); });
}

void ToolBarItemWell::ResetColors(ULong32 toolID)
{
    ChangeTool(toolID, [](ToolBarItem& view) { view.ResetColors(); });
}

} // namespace zylui::controls
