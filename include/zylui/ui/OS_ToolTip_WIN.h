#pragma once

#include "zylui/platform/platform.h"
#include "zylui/ui/UI_ToolTip.h"

namespace zylui::ui {

// A tool tip in the system's own tool-tip window.
class ZYLUI_API OS_ToolTip_WIN : public UI_ToolTip {
public:
    OS_ToolTip_WIN(UTF16String const& text, UI_Node const* owner, Long32 width);
    OS_ToolTip_WIN(
        UTF16String const& text, UI_Node const* owner, PointT<float> const& location, Long32 width);
    ~OS_ToolTip_WIN() override;

    // UI_ToolTip
    void UpdateTooltipText(UTF16String const& text) override;
    void SetLocation(PointT<float> const& location) override;

private:
    void Create_();
    PointT<Long32> GetLocation() const; // on the screen, beside the cursor

    HWND mWindow = nullptr;
};

} // namespace zylui::ui
