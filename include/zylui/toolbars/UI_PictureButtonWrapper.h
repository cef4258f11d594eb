#pragma once

#include "zylui/controls/UI_PictureButton.h"
#include "zylui/toolbars/InactiveEdges.h"

namespace zylui::controls {

// The button of a tool. It shows no other tool tip than that of its function.
class ZYLUI_API UI_PictureButtonWrapper : public UI_PictureButton {
public:
    using ToolTipFunction = boost::shared_ptr<boost::function<UTF16String()>>;

    void SetGetTooltipFunction(ToolTipFunction const& function) { mGetTooltipFunction = function; }

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    UTF16String UI_GetToolTip() override;

    // UI_Button
    void PerformAction(bool value, Flags<unsigned char> modifiers, bool interactive) override;

    // Bands along the edges in which a press goes on to what lies around the button
    virtual void SetInactiveEdges(float top, float bottom, float left, float right);

private:
    ToolTipFunction mGetTooltipFunction;
    InactiveEdges mInactiveEdges;
};

} // namespace zylui::controls
