#include "PaletteView.h"

#include "zylui/toolbars/SpacerToolBarItem.h"

namespace zylui::controls {

namespace {

constexpr PointT<float> kPaletteCell{44, 28};
constexpr float kPaletteGap = 8;

RectT<float> CalculateButtonBounds(ToolBarItemInfo const& tool)
{
    PointT<float> const cell = kPaletteCell + PointT<float>(kPaletteGap, kPaletteGap);
    return {{static_cast<float>(tool.GetPaletteColumn()) * cell.x,
                static_cast<float>(static_cast<Long32>(tool.GetPaletteRow())) * cell.y},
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
        boost::intrusive_ptr<PictureToolBarItem> picture;
        if (tool->GetToolbarItemType() != ToolBarItemInfo::kSpacer) {
            picture = new PictureToolBarItem(mToolBarID, mSource.resources, mSource.images);
            picture->SetSource_(mSource);
            view = picture;
        } else if (!tool->IsActiveControl()) {
            view = new SpacerToolBarItem(mToolBarID);
        } else {
            continue; // one on the bar
        }
        view->SetToolInfo(tool);
        view->SetEditingMode(true);
        if (picture)
            picture->GetPictureButton()->SetValue(kButtonOff); // whether it is in use or not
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
    return content.GetBottomRight();
}

} // namespace zylui::controls
