#pragma once

#include "zylui/popups/BasicFlyoutMenuItem.h"

namespace zylui::controls {

// A row with a second column, between the check mark and the text.
class ZYLUI_API IconColumnMenuItem : public BasicFlyoutMenuItem {
public:
    Long32 GetIconColumnWidth() const { return mIconColumnWidth; }
    void SetIconColumnWidth(Long32 width) { mIconColumnWidth = width; }
    void SetIconAlignments(IconHorizontalAlignment horizontal, IconVerticalAlignment vertical);

protected:
    using BasicFlyoutMenuItem::BasicFlyoutMenuItem;

    // BasicFlyoutMenuItem
    Long32 GetTextIndent_() const override { return mIconColumnWidth; }

    void PlaceInIconColumn_(ui::UI_SubView& icon, PointT<float> const& size) const;

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    Long32 mIconColumnWidth = 22;
    IconHorizontalAlignment mHorizontalAlignment = kIconAlignCenter;
    IconVerticalAlignment mVerticalAlignment = kIconAlignMiddle;
};

} // namespace zylui::controls
