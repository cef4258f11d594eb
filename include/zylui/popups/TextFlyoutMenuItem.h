#pragma once

#include "zylui/popups/BasicFlyoutMenuItem.h"

namespace zylui::controls {

class ZYLUI_API TextFlyoutMenuItem : public BasicFlyoutMenuItem {
public:
    using BasicFlyoutMenuItem::BasicFlyoutMenuItem; // for separators
    TextFlyoutMenuItem(boost::intrusive_ptr<BasicMenuItem> record, bool selected,
        utility::ResourceManager const& resources,
        utility::DrawbotImageResourceCache const& images);

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
};

} // namespace zylui::controls
