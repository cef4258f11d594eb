#pragma once

#include "zylui/ui/UI_Node.h"

#include <functional>

namespace zylui::ui {

// A node without a native window: the base of every control and view. It has a frame in its parent,
// can scale what is in it, and can keep its children in place when its size changes. What of them
// lies beyond its bounds is neither hit nor repainted. A new one is hidden until UI_Show(true). One
// that draws by itself may draw beyond its bounds, unless UI_SetClipToSelfEnabled(true).
class ZYLUI_API UI_SubView : public UI_Node {
public:
    // How a view follows its parent's edges. Left and right together move it without resizing.
    enum LayoutBinding : unsigned char {
        kBindLeftEdge = 1, // keeps its distance to the parent's right edge
        kBindTopEdge = 2, // ... bottom edge
        kBindRightEdge = 4,
        kBindBottomEdge = 8,
        kCenterHorizontal = 16,
        kCenterVertical = 32,
    };

    UI_SubView();
    ~UI_SubView() override;

    // UI_Node
    bool UI_IsSubView() const override { return true; }
    ScaleMatrixT<float> UI_GetSelfToParentMatrix() const override;
    RectT<Long32> UI_GetLocalRect(bool inParent) const override;
    RectT<float> UI_GetLocalRectF(bool inParent) const override;
    void UI_SetLocalRect(RectT<Long32> const& frame) override;
    void UI_SetLocalRectF(RectT<float> const& frame) override;
    void UI_Show(bool show) override;
    // An empty frame counts as hidden.
    bool UI_IsShown() const override { return UI_IsViewVisible() && !mFrame.IsEmpty(); }
    bool UI_IsViewVisible() const { return mViewFlags.IsSet(kShown_); } // whatever its size
    void UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags) override;
    void UI_UpdateNow(Flags<ULong32> flags) override;
    void UI_SetOpacity(float) override { }
    void UI_SetParent(UI_Container* parent) override;
    bool UI_SupportsDrawbot() const override { return true; }
    void UI_SetCapture() override;
    void UI_ReleaseCapture() override;
    bool UI_ReceivesEventsFromOS() const override { return false; }
    float GetViewScaleFactor() const override;

    // A scale and offset of the view's own, for itself and its children or for the children alone
    virtual ScaleMatrixT<float> const& UI_GetMatrix() const { return mMatrix; }
    void UI_SetMatrix(ScaleMatrixT<float> const& matrix);

    // What the top left corner is in the view's own coordinates, (0, 0) at first
    void UI_SetLocalOrigin(PointT<float> const& origin);

    bool UI_GetMatrixOnlyForChildren() const { return mMatrixOnlyForChildren; }
    void UI_SetMatrixOnlyForChildren(bool onlyForChildren);

    bool UI_GetLayoutsChildren() const { return mViewFlags.IsSet(kLayoutsChildren_); }
    virtual void UI_SetLayoutsChildren(bool layouts) { mViewFlags.Set(kLayoutsChildren_, layouts); }
    Flags<unsigned char> UI_GetLayoutBinding() const { return mLayoutBinding; } // LayoutBinding
    virtual void UI_SetLayoutBinding(Flags<unsigned char> binding) { mLayoutBinding = binding; }

    // A byte for subclasses that arrange their children
    Flags<unsigned char> UI_GetSubViewLayoutFlags() const { return mSubViewLayoutFlags; }
    virtual void UI_SetSubViewLayoutFlags(Flags<unsigned char> flags)
    {
        mSubViewLayoutFlags = flags;
    }

    void UI_TurnMnemonicsOnOffForAllChildren(bool on);

protected:
    // UI_Node
    void UI_NodeChanged(NodeChange change) override;
    void UI_HandleOSEvent(OS_Event*) override { }
    bool UI_DispatchEvent(OS_Event*) override { return true; }
    void UI_SetKeyboardFocusWithOS() override;

    // What has to be painted when the whole view has changed: more than its bounds where it draws
    // beyond them. Empty for an empty view.
    virtual RectT<Long32> GetPaintedRect_() const { return UI_GetLocalRect(false); }

    // Moves the children by their bindings after the size changed.
    virtual void UI_LayoutChildren(PointT<float> oldSize, PointT<float> newSize);
    // For a layout that has waited until all of the view is painted, as what moves then is, too
    void LayOutWhilePainting_(std::function<void()> const& layOut) const;

    void UI_RemoveSubViewTimers(); // of this view and all sub-views below

private:
    friend class ChildPlaces;

    enum ViewFlag_ : unsigned char {
        kShown_ = 1,
        kLayoutsChildren_ = 2,
        kHadFirstLayout_ = 4, // a size to start from exists
    };

    Flags<unsigned char> mViewFlags;
    Flags<unsigned char> mLayoutBinding;
    Flags<unsigned char> mSubViewLayoutFlags;
    RectT<float> mFrame{0, 0, 0, 0};
    PointT<float> mLocalOrigin;
    ScaleMatrixT<float> mMatrix{true};
    bool mMatrixOnlyForChildren = false;
    mutable int mLayingOut = 0; // children that change meanwhile are repainted together
    PointT<float> mLaidOutSize{0, 0}; // what the children followed last
};

} // namespace zylui::ui
