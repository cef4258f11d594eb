#pragma once

#include "zylui/Mutable.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabsContainer.h"
#include "zylui/ui/UI_SubView.h"

#include <optional>
#include <utility>

namespace zylui::controls {

class UI_ControlChangedMessage;
class UI_InteractiveControlChangedMessage;
class UI_SingleTab;
class UI_TabContainer;
class UI_TabSlider;
class UI_TabWellFlyout;

enum TabWellDrawFlag : ULong32 {
    kTabWellDraw_Dialog = 1,
    kTabWellDraw_Focused = 2,
    kTabWellDraw_FlyoutJoinsSpace = 4, // between the last tab and the flyout
};

inline short GetTabWellMinHeight() // with the scroll bar
{
    return 27;
}

// The strip of tabs above a panel. One of them is in front; which one is up to the owner, who hears
// of all that people do here through one function (TabItemAction) and calls SetFrontmost().
//
//     well->AddTab(0, L"Effects", /*canClose=*/true, /*showGripper=*/false, /*tabless=*/false);
//
// The well draws everything at the scale of its own height, so give it the height that it asks for.
// Tabs that do not fit become a little smaller; when that is not enough, they scroll. A flyout at
// its right end opens a menu of the owner. A single tab that is tabless shows as a thin gripper
// from the next change of size on.
class ZYLUI_API UI_TabWell : public ui::UI_SubView {
public:
    UI_TabWell(TabItemActionFunction actionFunction, bool showFlyout);
    ~UI_TabWell() override;

    static float GetFlyoutWidth() { return 39; }
    static float GetDefaultMargin() { return 0; }
    static float GetStrokeSize() { return 1; }
    static float GetFrontmostFocusedStrokeSize() { return 1; }
    static short GetTabWellItemHeight() { return 21; }

    // A new tab leaves the front one in front, unless it comes before that: then the tab behind the
    // new one takes its place. The first tab comes to the front.
    boost::intrusive_ptr<UI_TabItem> AddTab(unsigned long long index, wchar_t const* name,
        bool canClose, bool showGripper, bool tabless);
    boost::intrusive_ptr<UI_TabItem> RemoveTab(unsigned long long index);
    void MoveTab(unsigned long long from, unsigned long long to);

    void UpdateTabName(unsigned long long index, wchar_t const* name);
    void UpdateTabToolTip(unsigned long long index, wchar_t const* text)
    {
        GetTab_(index)->SetToolTip(text);
    }
    void UpdateTabColor(unsigned long long index, drawbot::ColorRGBA const& color);
    void SetMultitab(unsigned long long index, bool multitab);
    void SetLockable(unsigned long long index, bool lockable);
    void SetCanClose(unsigned long long index, bool canClose);
    void SetTabless(unsigned long long index, bool tabless); // shows at the next size
    bool GetLocked(unsigned long long index) const { return GetTab_(index)->GetLocked(); }
    void SetLocked(unsigned long long index, bool locked) { GetTab_(index)->SetLocked(locked); }

    // -1 stands for none.
    long long GetFrontmost() const;
    void SetFrontmost(long long index) { SetFrontmostAndBroadcast(index, /*broadcast=*/true, 0); }
    bool FrontmostIsValid() const { return GetFrontmost() >= 0; }
    bool IsFrontmostFocused() const; // the focus is in the well's parent
    void InvalidateDueToFocusChange(); // for the owner, when the focus enters its panel or leaves

    void SetTabMargin(float margin); // before the first tab, in units of the well
    void RestoreDefaultMargin() { SetMargin(GetDefaultMargin()); }
    void SetAllowScrollie(bool allow) { mAllowScrollie = allow; } // nor scaling, from the next size
    void SetShowTabsOnly(bool tabsOnly) { mShowTabsOnly = tabsOnly; } // as in dialogs
    bool GetTabWellIsVertical() const { return mIsVertical; }
    bool SetTabWellIsVertical(bool vertical); // from the next size; answers whether it is new

    bool ShouldDisplayTabless() const { return GetTabCount() == 1 && GetTab_(0)->IsTabless(); }
    bool IsChildOfDialog() const; // or looks like one
    bool DoesFlyoutEdgeJoinsEmptySpace() const;

    // How high a well of that width is at scale 1, and what the scroll bar has of that. A width of
    // 0 stands for the well as it is.
    short GetTabWellHeight(Long32 width) const;
    short GetTabScrollbarHeight(Long32 width) const;
    RectT<float> GetLastTabRect() const; // in the tabs container; empty without tabs

    drawbot::ImageInterface const* GetImage(
        drawbot::SupplierInterface const* supplier, UTF8String const& name) const;

    UI_TabItem* GetTabItem(unsigned long long index)
    {
        return Mutable(std::as_const(*this).GetTabItem(index));
    }
    UI_TabItem const* GetTabItem(unsigned long long index) const;
    UI_TabsContainer* GetTabsContainer()
    {
        return Mutable(std::as_const(*this).GetTabsContainer());
    }
    UI_TabsContainer const* GetTabsContainer() const;
    UI_TabWellFlyout* GetFlyout() { return Mutable(std::as_const(*this).GetFlyout()); }
    UI_TabWellFlyout const* GetFlyout() const;
    UI_SingleTab* GetSingleTab() { return Mutable(std::as_const(*this).GetSingleTab()); }
    UI_SingleTab const* GetSingleTab() const;

    // The flags are TabWellDrawFlag. A vertical well looks the same.
    static void DrawBackground(RectT<float> const& rect, Flags<ULong32> flags,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme, bool isVertical);

    // UI_Node
    bool UI_HitTest(PointT<float> const& point) const override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

protected:
    friend class UI_TabItem;
    friend class UI_TabsContainer;
    friend class UI_TabWellFlyout;

    // The offset is added to the indices that the owner is told.
    void SetFrontmostAndBroadcast(long long index, bool broadcast, long long offset);
    void DoFlyoutMenu(UI_ControlChangedMessage* message);

    // Layout. Everything in the well is placed in its children's units, in which a tab is 21 high.
    void PlaceTab(boost::intrusive_ptr<UI_TabItem> tab);
    void UpdateTabPositions(unsigned long long first, long long last); // -1 is the last tab
    void UpdateTabContainerSize();
    void UpdateTabFlyoutPosition();
    void SetMargin(float margin);

    // Scrolling
    void ScrollFrontmostToView();
    void ScrollTabWell(float delta)
    {
        ScrollTo_(-GetTabsContainer()->UI_GetLocalRectF(true).Left() - delta);
    }
    void ScrollBarChanged(UI_InteractiveControlChangedMessage* message);
    UI_TabSlider* GetTabScrollbar() { return Mutable(std::as_const(*this).GetTabScrollbar()); }
    UI_TabSlider const* GetTabScrollbar() const;

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    // UI_Container
    void ChildAdded(boost::intrusive_ptr<ui::UI_Node> child) override;

    void PrepareToDraw_() const override;

private:
    // The line on which the tabs stand, at the foot of the rect
    static void DrawBaseline_(RectT<float> const& rect, bool focused, drawbot::Drawbot* drawbot,
        boost::intrusive_ptr<ui::Theme> theme);

    // All tabs hear of each move of their container. So while tabs come and go, it waits until
    // someone looks.
    void CatchUp_() const;

    enum Part_ : std::size_t { kTabs_, kFlyout_, kScrollBar_, kSingleTab_ };

    // These do not catch up.
    template <class Part> Part& GetPart_(Part_ part) const
    {
        return *ChildGetAs<Part>(part, /*plain=*/false);
    }
    UI_TabsContainer& GetTabs_() const { return GetPart_<UI_TabsContainer>(kTabs_); }
    UI_TabItem* GetTab_(unsigned long long index) const
    {
        return GetTabs_().ChildGetAs<UI_TabItem>(index, /*plain=*/false);
    }
    unsigned long long FindTabWithNewWidth_() const; // the first that needs one, or their number
    UI_TabContainer* FindPanel_(); // whose tabs these are, or null
    // By keys, which stay with the tabs, or a screen reader. A panel asks its owner first.
    void ChooseTab_(long long index);
    // The first from there on that is neither disabled nor hidden, or -1
    long long FindTabToChoose_(long long index, int step) const;
    long long GetTabCount() const { return static_cast<long long>(GetTabs_().ChildSize()); }
    boost::intrusive_ptr<UI_TabItem> FindFrontTab_() const; // null without one
    template <class Value>
    void ChangeTab_(unsigned long long index, Value (UI_TabItem::*get)() const,
        void (UI_TabItem::*set)(Value), Value const& value);

    RectT<float> GetChildBounds_() const; // the well in its children's units
    float GetTabsWidth_() const; // with what the flyout would cover
    float GetStripHeight_() const; // in its children's units, also when a single tab stands for it
    float GetScaleForHeight_(float height) const; // of the children that would fill the well
    void ShowSingleTab_(bool show);
    void ReturnFromSingleTab_(); // as soon as it no longer stands for the only tab
    void ScrollTo_(float start); // as far as there are tabs

    TabItemActionFunction mActionFunction;
    float mMargin = GetDefaultMargin();
    ui::WeakNode<UI_TabItem> mFrontTab; // or one that has left
    bool mShowFlyout;
    bool mShowTabsOnly = false;
    bool mAllowScrollie = true;
    bool mIsVertical = false;
    bool mIsLayoutDue = false;
    Connections mHeard;
};

} // namespace zylui::controls
