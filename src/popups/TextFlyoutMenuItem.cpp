#include "zylui/popups/TextFlyoutMenuItem.h"

#include "zylui/controls/BasicMenuItem.h"

namespace zylui::controls {

TextFlyoutMenuItem::TextFlyoutMenuItem(boost::intrusive_ptr<BasicMenuItem> record, bool selected,
    utility::ResourceManager const& resources, utility::DrawbotImageResourceCache const& images)
    : BasicFlyoutMenuItem(selected, resources, images)
{
    UI_SetNodeID("TextFlyoutMenuItem");
    ShowTexts_(*record);
}

void TextFlyoutMenuItem::UI_SizeChanged(RectT<float> const& bounds)
{
    LayOut_(bounds);
    BasicFlyoutMenuItem::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
