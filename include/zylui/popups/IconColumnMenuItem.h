#pragma once

#include "zylui/popups/BasicFlyoutMenuItem.h"

namespace zylui::controls {

// A row with a second column, between the check mark and the text.
class ZYLUI_API IconColumnMenuItem : public BasicFlyoutMenuItem {
public:
    Long32 GetIconColumnWidth() const override { return mIconColumnWidth; }
    void SetIconColumnWidth(Long32 width) { mIconColumnWidth = width; }
    void SetIconAlignments(IconHorizontalAlignment horizontal, IconVerticalAlignment vertical);

protected:
    using BasicFlyoutMenuItem::BasicFlyoutMenuItem;

    void PlaceInIconColumn_(ui::UI_SubView& icon, PointT<float> const& size) const;

private:
    Long32 mIconColumnWidth = 22;
    IconHorizontalAlignment mHorizontalAlignment = kIconAlignCenter;
    IconVerticalAlignment mVerticalAlignment = kIconAlignMiddle;
};

} // namespace zylui::controls
