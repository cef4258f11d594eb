#include "zylui/popups/ColorFlyoutMenuItem.h"

#include "ui/AddShown.h"
#include "zylui/controls/ColorMenuItem.h"
#include "zylui/controls/UI_Swatch.h"
#include "zylui/drawbot/AbstractVisual.h"

#include <algorithm>

namespace zylui::controls {

ColorFlyoutMenuItem::ColorFlyoutMenuItem(
    utility::ResourceManager const& resources, utility::DrawbotImageResourceCache const& images)
    : IconColumnMenuItem(resources, images)
{
}

ColorFlyoutMenuItem::ColorFlyoutMenuItem(boost::intrusive_ptr<ColorMenuItem> record, bool selected,
    utility::ResourceManager const& resources, utility::DrawbotImageResourceCache const& images)
    : IconColumnMenuItem(selected, resources, images)
    , mSwatch(new UI_Swatch)
{
    UI_SetNodeID("ColorFlyoutMenuItem");
    ShowTexts_(*record);
    mSwatch->SetValue(new drawbot::UnManagedRGBA(record->GetItemColor()));
    mSwatch->SetDisplayBorder(true);
    mSwatch->SetDisplayInset(false);
    ui::AddShown(*this, mSwatch.get());
    UI_SetStateFlags(UI_GetStateFlags().Set(kStateFiltersChildren)); // or the swatch takes clicks
}

ColorFlyoutMenuItem::~ColorFlyoutMenuItem() = default;

void ColorFlyoutMenuItem::UI_SizeChanged(RectT<float> const& bounds)
{
    if (mSwatch) {
        float const side = float(std::min(GetIconColumnWidth(), GetItemHeight_()) - 2);
        PlaceInIconColumn_(*mSwatch, {side, side});
    }
    IconColumnMenuItem::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
