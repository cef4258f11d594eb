#include "zylui/containers/UI_PanelContainer.h"

#include "ui/AddShown.h"
#include "zylcore/errors/Contract.h"
#include "zylui/drawbot/FontP.h"

#include <algorithm>
#include <vector>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

UI_PanelContainer::UI_PanelContainer()
{
    UI_SetNodeID("UI_PanelContainer");
    auto const list = ui::AddShown(*this,
        new UI_ListBox(/*horizontal=*/false, /*showCheckbox=*/false, /*trackHighlight=*/false,
            /*wrap=*/false));
    list->Init();
    ui::AddShown(*this, new UI_TabViewContainer);
}

// Also a list that a host puts in place of ours, unless he wants to hear of its choices himself
void UI_PanelContainer::ChildAdded(boost::intrusive_ptr<UI_Node> child)
{
    UI_SubView::ChildAdded(child);
    auto* const list = dynamic_cast<UI_ListBox*>(child.get());
    if (list && !list->mItemSelectedCallback)
        list->SetItemSelectedCallback(
            mHeard.Add([this](Flags<unsigned char> modifiers) { HandleListSelection(modifiers); }));
}

// Pages

// Each has its row, in the same order, whoever adds, moves or takes out a page.
void UI_PanelContainer::ListPages_()
{
    auto const keepAlive = HoldIfCounted(this);
    std::size_t const chosen = GetSelectedListItemIndex();
    UI_ListBox::ItemP const chosenItem = GetList()->GetItem(chosen);
    while (ListNextPage_()) { }
    if (!chosenItem || chosenItem->IsSelected() || mRows.empty())
        return;
    auto const moved = std::find_if(
        mRows.begin(), mRows.end(), [&](Row_ const& row) { return row.item == chosenItem; });
    DisplayTab(moved != mRows.end() ? static_cast<std::size_t>(moved - mRows.begin())
                                    : std::min(chosen, mRows.size() - 1));
}

// Looks at all anew, since a row with the focus tells of it when it goes. False when none is left.
bool UI_PanelContainer::ListNextPage_()
{
    auto const [row, page] = std::mismatch(mRows.begin(), mRows.end(),
        GetTabViewContainer()->ChildBegin(), GetTabViewContainer()->ChildEnd(),
        [](Row_ const& each, auto const& child) { return each.page == child; });
    auto const index = static_cast<std::size_t>(row - mRows.begin());
    if (row != mRows.end() && row->page->UI_GetParentContainer() != GetTabViewContainer()) {
        mRows.erase(row);
        GetList()->RemoveItem(index);
        return true;
    }
    if (page == GetTabViewContainer()->ChildEnd())
        return false;
    auto const old = std::find_if(
        row, mRows.end(), [child = *page](Row_ const& each) { return each.page == child; });
    if (old != mRows.end()) {
        std::rotate(row, old, old + 1);
    } else {
        UI_TabView const* const view = GetTabViewContainer()->GetTabView(index);
        mRows.insert(row, {*page, GetList()->CreateItem(view ? view->GetName() : L"")});
    }
    GetList()->InsertItem(index, UI_ListBox::ItemP(mRows[index].item));
    return true;
}

void UI_PanelContainer::AddTab(boost::intrusive_ptr<UI_TabView> page, std::size_t index)
{
    constexpr float kRoomBesideName = 10;

    ZYL_REQUIRE(page && index <= GetTabCount());
    auto const keepAlive = HoldIfCounted(this);
    GetTabViewContainer()->ChildInsert(index, page);
    if (GetTabViewContainer()->ChildFind(page) != GetTabViewContainer()->ChildEnd())
        DisplayTab(static_cast<std::size_t>(page->UI_GetIndex()));

    drawbot::FontP const font(ui::UI_NodeManager::GetConst()->GetOSDrawSupplier(),
        GetThemeFontName(0).c_str(), /*styleName=*/nullptr,
        GetThemeFontSize(UI_ControlView::DefaultTextSizeId()));
    UTF16String const name = page->GetName();
    mRecommendedSize.x = std::max(mRecommendedSize.x,
        font->MeasureStringWidth(name.c_str(), static_cast<Long32>(name.size())) + kRoomBesideName);

    UI_SetLocalRectF(RecalculateSize());
    UI_InvalidateAll();
}

void UI_PanelContainer::DisplayTab(std::size_t index)
{
    GetList()->SelectItem(index, /*replace=*/true, /*select=*/true);
}

std::size_t UI_PanelContainer::GetSelectedListItemIndex() const
{
    auto const& selected = GetList()->GetSelectedItems();
    return selected.empty() ? npos : *selected.begin();
}

void UI_PanelContainer::HandleListSelection(Flags<unsigned char>)
{
    auto const keepAlive = HoldIfCounted(this);
    std::size_t const row = GetSelectedListItemIndex();
    auto const page = row < mRows.size() ? mRows[row].page : nullptr;
    if (page && page->UI_GetParentContainer() == GetTabViewContainer()) // else it is about to leave
        GetTabViewContainer()->ShowPage_(page);
}

// Layout

RectT<float> UI_PanelContainer::LocalRectToListRect(RectT<float> const& rect) const
{
    return RectT<float>(rect).SetWidth(std::min(mSelectionControlSize.x, rect.Width()));
}

RectT<float> UI_PanelContainer::LocalRectToTabViewRect(RectT<float> const& rect) const
{
    float const left = LocalRectToListRect(rect).Right();
    return {left, rect.Top(), std::max(0.f, rect.Right() - left), rect.Height()};
}

RectT<float> UI_PanelContainer::RecalculateSize()
{
    RectT<float> size;
    std::for_each(GetTabViewContainer()->ChildBegin(), GetTabViewContainer()->ChildEnd(),
        [&](auto const& page) { size.Union(page->UI_GetLocalRectF(false)); });
    return size.SetWidth(size.Width() + mSelectionControlSize.x);
}

void UI_PanelContainer::UI_SizeChanged(RectT<float> const& bounds)
{
    GetList()->UI_SetLocalRectF(LocalRectToListRect(bounds));
    GetTabViewContainer()->UI_SetLocalRectF(LocalRectToTabViewRect(bounds));
    GetTabViewContainer()->FitPages_();
    UI_SubView::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
