#include "zylui/containers/UI_PanelContainer.h"

#include "lists/CallHook.h"
#include "ui/AddShown.h"
#include "zylcore/errors/Contract.h"
#include "zylui/drawbot/FontP.h"

#include <algorithm>
#include <vector>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

// Tells when a page has come, left or changed its place, whoever did it.
class PanelPages : public UI_TabViewContainer {
public:
    using ChangedFunction = boost::shared_ptr<boost::function<void()>>;

    explicit PanelPages(ChangedFunction changed)
        : mChanged(std::move(changed))
    {
    }

private:
    // UI_Container
    void ChildAdded(boost::intrusive_ptr<UI_Node> page) override
    {
        UI_TabViewContainer::ChildAdded(page);
        CallHook(mChanged);
    }
    void ChildRemoved(boost::intrusive_ptr<UI_Node> page) override
    {
        UI_TabViewContainer::ChildRemoved(page);
        CallHook(mChanged);
    }
    void ChildOrderChanged() override
    {
        UI_TabViewContainer::ChildOrderChanged();
        CallHook(mChanged);
    }

    ChangedFunction const mChanged;
};

} // namespace

UI_PanelContainer::UI_PanelContainer()
{
    UI_SetNodeID("UI_PanelContainer");
    mList = ui::AddShown(*this,
        new UI_ListBox(/*horizontal=*/false, /*showCheckbox=*/false, /*trackHighlight=*/false,
            /*wrap=*/false));
    mList->Init();
    mList->SetItemSelectedCallback(
        mHeard.Add([this](Flags<unsigned char> modifiers) { HandleListSelection(modifiers); }));
    mPages = ui::AddShown(*this, new PanelPages(mHeard.Add([this] { ListPages(); })));
}

// Pages

// Each has its row, in the same order.
void UI_PanelContainer::ListPages()
{
    auto const keepAlive = HoldIfCounted(this);
    std::size_t const chosen = GetSelectedListItemIndex();
    UI_ListBox::ItemP const chosenRow = mList->GetItem(chosen);
    for (std::size_t row = mListed.size(); row-- > 0;) {
        if (row < mListed.size() && mPages->ChildFind(mListed[row]) == mPages->ChildEnd()) {
            mListed.erase(mListed.begin() + static_cast<std::ptrdiff_t>(row));
            mList->RemoveItem(row);
        }
    }
    for (std::size_t row = 0; row < mPages->ChildSize(); ++row) {
        auto const page = mPages->ChildGet(row);
        auto const before = std::find(mListed.begin(), mListed.end(), page);
        auto const place = static_cast<std::size_t>(before - mListed.begin());
        if (place == row && before != mListed.end())
            continue;
        UI_ListBox::ItemP item = mList->GetItem(place);
        if (before != mListed.end())
            mListed.erase(before);
        else
            item = mList->CreateItem(mPages->GetTabView(row)->GetName());
        mListed.insert(mListed.begin() + static_cast<std::ptrdiff_t>(row), page);
        mList->InsertItem(row, item);
    }
    if (!chosenRow || chosenRow->IsSelected() || mListed.empty())
        return;
    std::size_t next = 0;
    while (next < mListed.size() && mList->GetItem(next) != chosenRow)
        ++next;
    DisplayTab(std::min(next < mListed.size() ? next : chosen, mListed.size() - 1));
}

void UI_PanelContainer::AddTab(boost::intrusive_ptr<UI_TabView> page, std::size_t index)
{
    constexpr float kRoomBesideName = 10;

    ZYL_REQUIRE(page && index <= GetTabCount());
    auto const keepAlive = HoldIfCounted(this);
    mPages->ChildInsert(index, page);
    if (mPages->ChildFind(page) != mPages->ChildEnd())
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
    mList->SelectItem(index, /*replace=*/true, /*select=*/true);
}

std::size_t UI_PanelContainer::GetSelectedListItemIndex() const
{
    auto const& selected = mList->GetSelectedItems();
    return selected.empty() ? npos : *selected.begin();
}

void UI_PanelContainer::HandleListSelection(Flags<unsigned char>)
{
    auto const keepAlive = HoldIfCounted(this);
    if (UI_TabView* const chosen = mPages->GetTabView(GetSelectedListItemIndex()))
        mPages->ShowPage(chosen);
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
    std::for_each(mPages->ChildBegin(), mPages->ChildEnd(),
        [&](auto const& page) { size.Union(page->UI_GetLocalRectF(false)); });
    return size.SetWidth(size.Width() + mSelectionControlSize.x);
}

void UI_PanelContainer::UI_SizeChanged(RectT<float> const& bounds)
{
    mList->UI_SetLocalRectF(LocalRectToListRect(bounds));
    mPages->UI_SetLocalRectF(LocalRectToTabViewRect(bounds));
    mPages->FitPages();
    UI_SubView::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
