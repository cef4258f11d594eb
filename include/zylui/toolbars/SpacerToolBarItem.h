#pragma once

#include "zylui/toolbars/ToolBarItem.h"

namespace zylui::controls {

// A gap between tools. It shows as an outline while people can drag it.
class ZYLUI_API SpacerToolBarItem : public ToolBarItem {
public:
    explicit SpacerToolBarItem(UTF16String const& toolBarID);

    // ToolBarItem
    bool IsEnabled() override { return true; }
    bool GetDownState() const override { return false; }
    void SetDownState(bool) override { }
    void ToggleDownState() override { }
    void SetSpringLoaded(bool) override { }
    void SetDownColor(drawbot::ColorRGBA) override { }

protected:
    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
};

} // namespace zylui::controls
