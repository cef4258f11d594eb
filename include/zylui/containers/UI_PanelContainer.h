#pragma once

#include "zylui/containers/UI_TabView.h"
#include "zylui/containers/UI_TabViewContainer.h"
#include "zylui/lists/UI_ListBox.h"

namespace zylui::controls {

// Pages of which people choose one from a list beside them. It grows with its largest page. A page
// that goes to another parent leaves the list, and one that is added again only moves. Subclasses
// hear of a choice in HandleListSelection().
class ZYLUI_API UI_PanelContainer : public ui::UI_SubView {
public:
    static constexpr std::size_t npos = static_cast<std::size_t>(-1);

    UI_PanelContainer();

    void AddTab(boost::intrusive_ptr<UI_TabView> page, std::size_t index);
    void DisplayTab(std::size_t index);
    std::size_t GetSelectedListItemIndex() const; // npos without one

    // The width of the list is x. The recommended one shows the longest name.
    PointT<float> GetSelectionControlSize() const { return mSelectionControlSize; }
    void SetSelectionControlSize(PointT<float> const& size) { mSelectionControlSize = size; }
    PointT<float> GetRecommendedSelectionControlSize() const { return mRecommendedSize; }

    // UI_Node
    bool UI_InvalidateOnKeyboardFocusChange(bool) const override { return UI_IsEnabled(); }
    bool UI_WantsKeyboardFocus() const override { return true; }

    // A new page is shown at once. The container moves to its parent's origin, large enough for
    // every page.
    virtual void AddTab(boost::intrusive_ptr<UI_TabView> page) { AddTab(page, GetTabCount()); }
    virtual void HandleListSelection(Flags<unsigned char> modifiers);

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    // UI_Container
    void ChildAdded(boost::intrusive_ptr<ui::UI_Node> child) override;

private:
    friend class UI_TabViewContainer;

    virtual RectT<float> RecalculateSize();
    virtual std::size_t GetTabCount() const { return GetTabViewContainer()->ChildSize(); }
    virtual RectT<float> GetListRect() { return GetList()->UI_GetLocalRectF(false); }
    virtual RectT<float> GetTabViewRect() { return GetTabViewContainer()->UI_GetLocalRectF(false); }

    struct Row_ {
        boost::intrusive_ptr<ui::UI_Node> page;
        UI_ListBox::ItemP item;
    };

    UI_ListBox* GetList() const { return ChildGetAs<UI_ListBox>(0, /*plain=*/false); }
    UI_TabViewContainer* GetTabViewContainer() const
    {
        return ChildGetAs<UI_TabViewContainer>(1, /*plain=*/false);
    }
    void ListPages_();
    bool ListNextPage_();
    RectT<float> LocalRectToListRect(RectT<float> const& rect) const;
    RectT<float> LocalRectToTabViewRect(RectT<float> const& rect) const;

    std::vector<Row_> mRows; // as in the list
    PointT<float> mSelectionControlSize{150, 0};
    PointT<float> mRecommendedSize{0, 0};
    Connections mHeard;
};

} // namespace zylui::controls
