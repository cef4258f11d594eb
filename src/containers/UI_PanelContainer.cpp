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

// Tells which page has left, whoever took it.
class PanelPages : public UI_TabViewContainer {
public:
    using LeftFunction = boost::shared_ptr<boost::function<void(std::size_t index)>>;

    explicit PanelPages(LeftFunction left)
        : mLeft(std::move(left))
    {
    }

private:
    // UI_Container
    void ChildAdded(boost::intrusive_ptr<UI_Node> page) override
    {
        mPages.insert(mPages.begin() + page->UI_GetIndex(), page.get());
        UI_TabViewContainer::ChildAdded(page);
    }
    void ChildRemoved(boost::intrusive_ptr<UI_Node> page) override
    {
        auto const found = std::find(mPages.begin(), mPages.end(), page.get());
        auto const index = static_cast<std::size_t>(found - mPages.begin());
        mPages.erase(found);
        UI_TabViewContainer::ChildRemoved(page);
        CallHook(mLeft, index);
    }

    LeftFunction const mLeft;
    std::vector<UI_Node*> mPages; // as in the list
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
    mPages = ui::AddShown(*this, new PanelPages(mHeard.Add([this](std::size_t index) {
        bool const wasChosen = index == GetSelectedListItemIndex();
        mList->RemoveItem(index);
        if (wasChosen && GetTabCount() > 0)
            DisplayTab(std::min(index, GetTabCount() - 1));
    })));
}

// Pages

void UI_PanelContainer::AddTab(boost::intrusive_ptr<UI_TabView> page, std::size_t index)
{
    constexpr float kRoomBesideName = 10;

    ZYL_REQUIRE(page && index <= GetTabCount());
    auto const keepAlive = HoldIfCounted(this);
    mPages->ChildInsert(index, page);
    mList->InsertItem(index, page->GetName());
    DisplayTab(index);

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
