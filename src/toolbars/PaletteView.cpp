#include "PaletteView.h"

#include "zylui/toolbars/SpacerToolBarItem.h"

namespace zylui::controls {

namespace {

constexpr PointT<float> kPaletteCell{44, 28};
constexpr float kPaletteGap = 8;
constexpr PointT<float> kPaletteMargin{11, 10};

RectT<float> CalculateButtonBounds(ToolBarItemInfo const& tool)
{
    PointT<float> const cell = kPaletteCell + PointT<float>(kPaletteGap, kPaletteGap);
    return {kPaletteMargin
            + PointT<float>(static_cast<float>(tool.GetPaletteColumn()) * cell.x,
                static_cast<float>(static_cast<Long32>(tool.GetPaletteRow())) * cell.y),
        kPaletteCell};
}

} // namespace

PaletteView::PaletteView(UTF16String const& toolBarID, PictureToolBarItem::Source_ source)
    : mToolBarID(toolBarID)
    , mSource(std::move(source))
{
    UI_SetNodeID("PaletteView");
}

void PaletteView::SetItems(ToolBarItemsInfo items)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    DeleteChildren();
    for (auto const& tool : items) {
        boost::intrusive_ptr<ToolBarItem> view;
        if (tool->GetToolbarItemType() != ToolBarItemInfo::kSpacer) {
            boost::intrusive_ptr<PictureToolBarItem> const picture(
                new PictureToolBarItem(mToolBarID, mSource.resources, mSource.images));
            picture->SetSource_(mSource);
            view = picture;
        } else if (!tool->IsActiveControl()) {
            view = new SpacerToolBarItem(mToolBarID);
        } else {
            continue; // one on the bar
        }
        view->SetToolInfo(tool);
        view->SetEditingMode(true);
        view->UI_SetLocalRectF(CalculateButtonBounds(*tool));
        view->UI_Show(true);
        ChildPushBack(view);
    }
}

PointT<float> PaletteView::GetContentSize() const
{
    RectT<float> content;
    for (std::size_t i = 0; i < ChildSize(); ++i)
        content.Union(ChildGet(i)->UI_GetLocalRectF(true));
    return content.GetBottomRight() + kPaletteMargin;
}

} // namespace zylui::controls
