#pragma once

#include "zylui/Mutable.h"
#include "zylui/containers/UI_ScrollTransformView.h"
#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/utility/OS_Time.h"

#include <map>
#include <utility>

namespace zylui::ui {
class UI_SuspendToolTips;
}

namespace zylui::controls {

class UI_InteractiveControlChangedMessage;
class UI_ScrollBar;

enum ScrollViewOption : ULong32 {
    kScrollViewPassive = 1, // no scroll bars, no mouse: only the owner scrolls
    kScrollViewAlwaysShowScrollBars = 2,
    kScrollViewNoVerticalScrollBar = 4,
    kScrollViewNoHorizontalScrollBar = 8,
    kScrollViewPanWithLeftButton = 16, // instead of scroll bars
    kScrollViewWheelZoom = 32, // with the Control key
    kScrollViewWheelNeedsControl = 64,
    kScrollViewNoPan = 128,
    kScrollViewPassEventsThrough = 256, // ancestors see what began to scroll, too
    kScrollViewHorizontalWheelWithSlider = 512,
};

// A window onto a larger content, with scroll bars where it does not fit. The content is put into
// GetContentView(). When its extent changes, the owner calls SetContentRectF() and then Update().
// One that is to be as wide as the view, such as a text, has a width of 0 there. It hears of its
// place in UI_SizeChanged() and gives the height for that.
//
// The position is where the content lies, in units of this view. The owner moves it by
// OffsetScroll(), since Update() sets the scroll bars by it. Whatever the user does to scroll is a
// change of this view, which NotifyWhenChangedInteractively() follows.
class ZYLUI_API UI_ScrollView : public UI_InteractiveControlView {
public:
    explicit UI_ScrollView(Flags<ULong32> options = Flags<ULong32>(), // ScrollViewOption
        boost::intrusive_ptr<ui::UI_SubView> content = nullptr);
    ~UI_ScrollView() override;

    void Update() { Layout(UI_GetLocalRectF(false)); } // arranges everything anew

    RectT<float> const& GetContentRectF() const { return mContentRect; }
    void SetContentRectF(RectT<float> const& rect) { mContentRect = rect; } // shows after Update()
    PointT<float> GetScale() const { return mScale; }
    void SetScale(PointT<float> const& scale); // of the content
    float GetScrollBarSize() const { return mScrollBarSize; }
    void SetScrollBarSize(float size);

    // What the scroll bars leave, from (0, 0), and the part of the content that is visible there
    RectT<float> GetViewableRectF() const { return GetTransformView()->UI_GetLocalRectF(false); }
    RectT<float> GetViewedContentRectF() const;

    // Moves the content by the delta, from the start values of the scroll bars if there are any.
    void OffsetScroll(PointT<float> const& delta, std::pair<float, float> const* startX,
        std::pair<float, float> const* startY, bool updateNow);
    void ScrollIntoView(RectT<float> const& rect, bool updateNow); // a part of the content

    UI_ScrollBar* GetScrollBarX() { return Mutable(std::as_const(*this).GetScrollBarX()); }
    UI_ScrollBar const* GetScrollBarX() const;
    UI_ScrollBar* GetScrollBarY() { return Mutable(std::as_const(*this).GetScrollBarY()); }
    UI_ScrollBar const* GetScrollBarY() const;
    ui::UI_SubView* GetContentView() { return Mutable(std::as_const(*this).GetContentView()); }
    ui::UI_SubView const* GetContentView() const;

    // Small views before the scroll bars, in place of the last ones; null for none
    ui::UI_SubView* GetHorizInlineView() { return mHorizInlineView.get(); }
    ui::UI_SubView const* GetHorizInlineView() const { return mHorizInlineView.get(); }
    void SetHorizInlineView(boost::intrusive_ptr<ui::UI_SubView> view);
    ui::UI_SubView* GetVertInlineView() { return mVertInlineView.get(); }
    ui::UI_SubView const* GetVertInlineView() const { return mVertInlineView.get(); }
    void SetVertInlineView(boost::intrusive_ptr<ui::UI_SubView> view);

    // The wheel. `scrolled` becomes true when the content moved under the mouse, which
    // EndWheelMouseEvent() wants to know when the wheel rests.
    void SetHorizontalMouseWheelScrollsWithSlider(bool withSlider);
    bool DoWheelMouseEvent(ui::MouseEvent const& event, bool& scrolled);
    void EndWheelMouseEvent(ui::MouseEvent const& event, bool scrolled);

    // With animation the content keeps moving after a drag or a turn of the wheel, until the
    // friction has stopped it.
    bool GetAnimationEnabled() const { return mAnimationEnabled; }
    void SetAnimationEnabled(bool enabled);
    float GetDefaultAnimationFriction() const { return 2; }
    float GetAnimationFriction() const { return mAnimationFriction; }
    void SetAnimationFriction(float friction) { mAnimationFriction = friction; }

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoCursor(
        ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers) override;
    bool UI_DoTimerNotify(Long32 id) override;
    void UI_PrepareForKeyboardFocusFromAdvance(ui::UI_Node* candidate) override; // scrolls to it

    // AccessibleObject
    bool Acc_IsAccessible() const override { return false; }

protected:
    // Shifts the content to where the scroll bars are. Tracking makes its speed the velocity.
    virtual void SetTransformMatrixFromScroll(bool trackVelocity);

    // Shifts the content itself, to the nearest whole pixel.
    bool SetTransform_(PointT<float> const& translation); // whether it moved
    void Layout(RectT<float> const& bounds);
    void ScrollBarChanged(UI_InteractiveControlChangedMessage* message);
    UI_ScrollTransformView* GetTransformView()
    {
        return Mutable(std::as_const(*this).GetTransformView());
    }
    UI_ScrollTransformView const* GetTransformView() const
    {
        return ChildGetAs<UI_ScrollTransformView>(0, /*plain=*/false);
    }

    PointT<float> GetAnimationVelocity() const { return mAnimationVelocity; } // per second
    void SetAnimationVelocity(PointT<float> velocity);
    void UpdateAnimation(); // one step

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_NodeChanged(NodeChange change) override;

    // UI_Container
    void ChildAdded(boost::intrusive_ptr<ui::UI_Node> child) override;
    void ChildRemoved(boost::intrusive_ptr<ui::UI_Node> child) override;

private:
    friend class PanScrollCapture;
    friend class ScrolledPlace;
    friend class WheelScrollCapture;

    struct ShownBars_ {
        bool horizontal = false;
        bool vertical = false;
    };
    struct WheelStep_ {
        bool backward; // towards the start
        bool byPage;
        float count;
    };

    virtual void DoOffsetScroll(PointT<float> const& delta, std::pair<float, float> const* startX,
        std::pair<float, float> const* startY, bool updateNow, bool trackVelocity);

    bool HasScrollBars_() const;
    bool CanPan_() const;
    ShownBars_ ChooseBars_(PointT<float> content, PointT<float> all, PointT<float> inner) const;
    ShownBars_ PlaceBars_(PointT<float> contentSize, RectT<float>& visible);
    static void PlaceInlineView_(
        boost::intrusive_ptr<ui::UI_SubView> const& view, PointT<float> const& origin);
    void SetInlineView_(boost::intrusive_ptr<ui::UI_SubView>& member,
        boost::intrusive_ptr<ui::UI_SubView> const& view);

    bool IsHandled_() const { return mOptions.IsClear(kScrollViewPassEventsThrough); }
    bool ScrollsByWheel_(ui::MouseEvent const& event) const;
    bool ZoomsByWheel_(ui::MouseEvent const& event) const;
    UI_ScrollBar* GetScrollBarForWheel_(ui::MouseEvent const& event);
    void ZoomByWheel_(ui::MouseEvent const& event, bool& scrolled);
    void TellIfMoved_(RectT<float> const& before, Flags<unsigned char> modifiers); // by people
    WheelStep_ GetWheelStep_(UI_ScrollBar const& bar, ui::MouseEvent const& event) const;
    void Coast_(UI_ScrollBar const& bar, WheelStep_ const& step);

    float GetDeceleration_() const; // units per second, each second
    // After a drag. It carries the content on by no more than that distance.
    PointT<float> GetVelocityAtRelease_(float farthest) const;
    void SetVelocityFromScrollChange(bool trackVelocity);

    PointT<float> mScale{1, 1};
    RectT<float> mContentRect;
    Flags<ULong32> mOptions;
    boost::intrusive_ptr<ui::UI_SubView> mHorizInlineView;
    boost::intrusive_ptr<ui::UI_SubView> mVertInlineView;
    float mScrollBarSize;
    int mLayouts = 0; // so far
    int mLayoutsUnderWay = 0; // one within the other, as the content answers its new size
    std::map<ui::UI_Node const*, Connections> mHeard; // of each scroll bar

    bool mAnimationEnabled = false;
    Long32 mAnimationTimerID = 0; // while it moves
    int mAnimationSteps = 0; // running now
    utility::OS_Time mLastAnimationTime;
    utility::OS_Time mLastScrollChangeTime;
    PointT<float> mLastContentPosition; // in this view
    PointT<float> mAnimationVelocity;
    float mAnimationFriction = GetDefaultAnimationFriction();
    zylcore::utility::ScopedPtr<ui::UI_SuspendToolTips> mSuspendedToolTips; // while it moves
};

} // namespace zylui::controls
