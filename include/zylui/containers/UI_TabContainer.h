#pragma once

#include "zylui/Mutable.h"
#include "zylui/containers/TabItemAction.h"
#include "zylui/containers/UI_TabView.h"
#include "zylui/containers/UI_TabViewContainer.h"

#include <utility>

namespace zylui::controls {

class UI_TabItem;
class UI_TabWell;

// A tabbed panel: a strip of tabs with the page of the front tab below it.
//
//     boost::intrusive_ptr<UI_TabView> const page(new UI_TabView);
//     page->SetName(L"Effects");
//     tabs->AddTab(page); // comes to the front
//     std::size_t const tab = tabs->GetFrontTabIndex();
//     tabs->GetTabWell()->GetTabItem(tab)->SetWantsKeyboardFocus(true); // so that Tab reaches it
//
// Pages and tabs match by their position. To close one, remove the page from its container first
// and then the tab from the well. Before people bring a tab to the front, the function of
// SetRequestTabClickedNotify() is asked. Nobody hears when they press a close box: hosts whose tabs
// are closed or dragged have a UI_TabWell of their own.
class ZYLUI_API UI_TabContainer : public ui::UI_SubView {
public:
    // Whether people may bring that tab to the front
    using RequestTabClickedFunction = boost::shared_ptr<
        boost::function<bool(boost::intrusive_ptr<UI_TabContainer>, std::size_t index)>>;

    UI_TabContainer();
    ~UI_TabContainer() override;

    std::size_t GetFrontTabIndex() const;
    // Null without such a page
    UI_TabView* GetTabView(std::size_t index) const
    {
        return GetTabViewContainer()->GetTabView(index);
    }
    UI_TabView* GetFocusedTabView() const; // the page around the focus, of any container
    void SetFocusedTabView(UI_TabView* page);

    // In place of the last one; null asks nobody.
    void SetRequestTabClickedNotify(RequestTabClickedFunction const& function)
    {
        mRequestTabClicked = function;
    }

    // The first two children. A host may put in his own and lay them out anew. His well then tells
    // HandleTabItemAction() what it hears.
    UI_TabWell* GetTabWell() { return Mutable(std::as_const(*this).GetTabWell()); }
    UI_TabWell const* GetTabWell() const;
    UI_TabViewContainer* GetTabViewContainer()
    {
        return Mutable(std::as_const(*this).GetTabViewContainer());
    }
    UI_TabViewContainer const* GetTabViewContainer() const
    {
        return ChildGetAs<UI_TabViewContainer>(1, /*plain=*/false);
    }

    RectT<float> LocalRectToTabWellRect(RectT<float> const& content) const;
    RectT<float> LocalRectToTabViewRect(RectT<float> const& content) const;
    void UpdateForTabContainerChanges(); // lays the well and the pages out again

    bool GetDrawBorders() const { return mDrawBorders; }
    void SetDrawBorders(bool draw) { mDrawBorders = draw; } // shows at the next paint
    void DrawBorders(drawbot::Drawbot* drawbot) const;

    // What the well tells. A press on a tab brings it to the front and its page the focus.
    void HandleTabItemAction(TabItemAction action, std::size_t index, RectT<Long32> const* pointer);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_InvalidateOnKeyboardFocusChange(bool) const override { return UI_IsEnabled(); }
    bool UI_WantsKeyboardFocus() const override { return true; }

    // A new page comes to the front.
    virtual void AddTab(boost::intrusive_ptr<UI_TabView> page, std::size_t index);
    virtual void AddTab(boost::intrusive_ptr<UI_TabView> page) { AddTab(page, GetTabCount()); }
    virtual void BringTabToFront(std::size_t index);
    virtual RectT<float> GetTabWellRect() { return LocalRectToTabWellRect(mContentRect); }
    virtual RectT<float> GetTabViewRect() { return LocalRectToTabViewRect(mContentRect); }
    virtual std::size_t GetTabCount() const { return GetTabViewContainer()->ChildSize(); }

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    friend class UI_TabWell;

    void FollowTabs_(); // when they have moved
    // Brings a tab to the front for people, unless the owner refuses. Null when it is not.
    boost::intrusive_ptr<UI_TabItem> ChooseTab_(std::size_t index);

    RequestTabClickedFunction mRequestTabClicked;
    RectT<float> mContentRect; // without the borders
    float mNeededTabHeight; // when they moved last
    bool mDrawBorders = true;
    Connections mHeard;
};

} // namespace zylui::controls
