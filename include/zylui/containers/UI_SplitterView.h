#pragma once

#include "zylcore/objects/SharedFunctions.h"
#include "zylui/ui/UI_SubView.h"

namespace zylui::controls {

// Two panes with a bar between them, which the user drags. The split is a part of the whole, so the
// panes keep their proportion when the splitter is resized. NotifyWhenSplitChanged() tells of each
// move, also by the owner. A pane that goes to another parent leaves its room to the other one.
class ZYLUI_API UI_SplitterView : public ui::UI_SubView {
public:
    enum SplitDirection : int {
        kSplitHorizontal = 0, // panes above and below the bar
        kSplitVertical = 1,
    };
    using SplitChangedFunction = boost::shared_ptr<boost::function<void(float percentage)>>;
    using SplitValidationFunction = boost::shared_ptr<boost::function<float(float percentage)>>;

    explicit UI_SplitterView(SplitDirection direction = kSplitHorizontal, float percentage = 0.5f,
        float splitterSize = 6);

    SplitDirection GetSplitDirection() const { return mSplitDirection; }
    void SetSplitDirection(SplitDirection direction) { mSplitDirection = direction; } // shows later
    bool GetDisableSplitterResize() const { return mDisableSplitterResize; }
    void SetDisableSplitterResize(bool disable) { mDisableSplitterResize = disable; }
    // Tab then stops at the bar between the panes, and arrow keys move it. The bar is a child, too.
    void SetBarWantsKeyboardFocus(bool wants);

    // Where the far edge of the bar is, from 0 to 1
    float GetSplitPercentage() const { return mSplitPercentage; }
    void SetSplitPercentage(float percentage);

    // Hears of each drag and of SetSplitPercentage(), but not of resizes, which keep the split.
    void NotifyWhenSplitChanged(SplitChangedFunction function);
    // Answers the split to take in place of a new one, also after a resize.
    void SetSplitValidationFunction(SplitValidationFunction function);

    RectT<float> GetSplitArea() const { return mSplitArea; } // the bar; empty without both panes

    boost::intrusive_ptr<ui::UI_Node> GetTopLeftView() const { return mTopLeftView; }
    void SetTopLeftView(boost::intrusive_ptr<ui::UI_Node> view);
    boost::intrusive_ptr<ui::UI_Node> GetBottomRightView() const { return mBottomRightView; }
    void SetBottomRightView(boost::intrusive_ptr<ui::UI_Node> view);

    static void Draw(RectT<float> const& bar, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoCursor(
        ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers) override;

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    // UI_Container
    void ChildRemoved(boost::intrusive_ptr<ui::UI_Node> child) override;

    // UI_SubView
    void UI_LayoutChildren(PointT<float>, PointT<float>) override { } // the panes follow the bar

    void LayoutChildren(RectT<float> const& bounds);

private:
    static void DrawBar_(
        RectT<float> const& bar, ui::Theme const& theme, drawbot::Drawbot* drawbot);

    void SetPane_(boost::intrusive_ptr<ui::UI_Node>& member,
        boost::intrusive_ptr<ui::UI_Node>& other, boost::intrusive_ptr<ui::UI_Node> const& view);
    void AcceptSplit_(float percentage);
    bool CanDragAt_(PointT<float> const& point, float beside) const; // the bar

    SplitDirection mSplitDirection;
    float mSplitPercentage;
    float mSplitterSize;
    bool mDisableSplitterResize = false;
    RectT<float> mSplitArea;
    boost::intrusive_ptr<ui::UI_Node> mTopLeftView;
    boost::intrusive_ptr<ui::UI_Node> mBottomRightView;
    boost::intrusive_ptr<ui::UI_Node> mBar; // if it wants the keys
    zylcore::utility::SharedFunctions<SplitChangedFunction> mSplitChangedFunctions;
    SplitValidationFunction mSplitValidationFunction;
    int mTelling = 0; // owners of the split
    int mLayouts = 0; // so far
};

} // namespace zylui::controls
