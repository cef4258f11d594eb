#pragma once

#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/toolbars/InactiveEdges.h"

namespace zylui::controls {

// The base of what hosts put into a tool bar besides buttons, such as a search field. The bar
// decides on its size, and the subclass places its controls in that and listens to them:
//
//     class SearchTool : public UI_CustomControlWrapper {
//     public:
//         SearchTool()
//         {
//             mField->UI_Show(true);
//             ChildPushBack(mField);
//         }
//
//     protected:
//         void PlaceControls() override { mField->UI_SetLocalRectF(UI_GetLocalRectF(false)); }
//
//     private:
//         boost::intrusive_ptr<UI_SearchBox> const mField{new UI_SearchBox(true, true)};
//     };
class ZYLUI_API UI_CustomControlWrapper : public UI_InteractiveControlView {
public:
    using ToolTipFunction = boost::shared_ptr<boost::function<UTF16String()>>;

    // It shows no other tool tip than that of the function.
    void SetGetTooltipFunction(ToolTipFunction const& function) { mGetTooltipFunction = function; }

    // UI_Node
    UTF16String UI_GetToolTip() override;

    virtual void SetInactiveEdges(float top, float bottom, float left, float right);

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    virtual void PlaceControls() { } // after the size or the edges changed

    bool mHasInactiveEdges = false;
    InactiveEdges mInactiveEdges; // to keep the controls out of

private:
    ToolTipFunction mGetTooltipFunction;
};

} // namespace zylui::controls
