#include "zylui/popups/TextFlyoutMenuItem.h"

#include "zylui/controls/BasicMenuItem.h"

namespace zylui::controls {

TextFlyoutMenuItem::TextFlyoutMenuItem(boost::intrusive_ptr<BasicMenuItem> record, bool selected,
    utility::ResourceManager const& resources, utility::DrawbotImageResourceCache const& images)
    : BasicFlyoutMenuItem(selected, resources, images)
    , mRecord(record)
{
    UI_SetNodeID("TextFlyoutMenuItem");
    ShowTexts(*mRecord);
}

TextFlyoutMenuItem::TextFlyoutMenuItem(
    utility::ResourceManager const& resources, utility::DrawbotImageResourceCache const& images)
    : BasicFlyoutMenuItem(resources, images)
{
}

TextFlyoutMenuItem::~TextFlyoutMenuItem() = default;

Long32 TextFlyoutMenuItem::GetMinimumWidth() const
{
    return BasicFlyoutMenuItem::GetMinimumWidth();
}

void TextFlyoutMenuItem::SetItemEnabled(bool enabled)
{
    BasicFlyoutMenuItem::SetItemEnabled(enabled);
}

void TextFlyoutMenuItem::UI_SizeChanged(RectT<float> const& bounds)
{
    LayOut(bounds, /*iconColumnWidth=*/0);
    BasicFlyoutMenuItem::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
