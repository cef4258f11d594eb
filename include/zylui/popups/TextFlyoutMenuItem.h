#pragma once

#include "zylui/popups/BasicFlyoutMenuItem.h"

namespace zylui::controls {

class ZYLUI_API TextFlyoutMenuItem : public BasicFlyoutMenuItem {
public:
    TextFlyoutMenuItem(boost::intrusive_ptr<BasicMenuItem> record, bool selected,
        utility::ResourceManager const& resources,
        utility::DrawbotImageResourceCache const& images);
    TextFlyoutMenuItem(utility::ResourceManager const& resources,
        utility::DrawbotImageResourceCache const& images); // a separator
};

} // namespace zylui::controls
