#pragma once

#include "zylui/controls/UI_Button.h"

namespace zylui::controls {

// A button that its owner paints. It tells of presses as UI_Button does.
class ZYLUI_API UI_OwnerDrawButton : public UI_Button {
public:
    using DrawFunction = boost::shared_ptr<
        boost::function<void(boost::intrusive_ptr<UI_OwnerDrawButton>, drawbot::Drawbot*)>>;

    UI_OwnerDrawButton() { UI_SetNodeID("UI_OwnerDrawButton"); }

    void SetOwnerDrawFunction(DrawFunction const& function) { mDrawFunction = function; }

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

private:
    DrawFunction mDrawFunction;
};

} // namespace zylui::controls
