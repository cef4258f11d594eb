#include "zylui/popups/IconFlyoutMenuItem.h"

#include "ui/AddShown.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/CustomIconMenuItem.h"
#include "zylui/controls/IconMenuItem.h"
#include "zylui/controls/UI_StaticImage.h"

namespace zylui::controls {

IconFlyoutMenuItem::IconFlyoutMenuItem(
    utility::ResourceManager const& resources, utility::DrawbotImageResourceCache const& images)
    : IconColumnMenuItem(resources, images)
{
}

IconFlyoutMenuItem::IconFlyoutMenuItem(boost::intrusive_ptr<IconMenuItem> record, bool selected,
    utility::ResourceManager const& resources, utility::DrawbotImageResourceCache const& images)
    : IconColumnMenuItem(selected, resources, images)
    , mIconRecord(record)
{
    Init_(*record);
}

IconFlyoutMenuItem::IconFlyoutMenuItem(boost::intrusive_ptr<CustomIconMenuItem> record,
    bool selected, utility::ResourceManager const& resources,
    utility::DrawbotImageResourceCache const& images)
    : IconColumnMenuItem(selected, resources, images)
    , mCustomIconRecord(record)
{
    Init_(*record);
}

IconFlyoutMenuItem::~IconFlyoutMenuItem() = default;

void IconFlyoutMenuItem::Init_(BasicMenuItem const& record)
{
    UI_SetNodeID("IconFlyoutMenuItem");
    ShowTexts_(record);
    mIconView = new UI_StaticImage;
    mIconView->SetImageSupplyFunction(
        mHeard.Add([this](UI_PictureSupplyMessage* message) { GetIconItemImage(message); }));
    ui::AddShown(*this, mIconView.get());
}

// A picture that its owner fails to give is left out.
void IconFlyoutMenuItem::GetIconItemImage(UI_PictureSupplyMessage* message)
try {
    if (mCustomIconRecord) {
        CallFunction(mCustomIconRecord->GetCustomIconItemImageFunction(), message,
            mCustomIconRecord->GetID());
        return;
    }
    // The whole row is what the mouse is over, not the icon.
    Flags<ULong32> state = message->GetStateFlags();
    state.Set(kControlStateRollover, UI_IsMouseOver(/*leafOnly=*/false));
    UTF16String const name = mIconRecord->GetImageName(state, HasDarkTheme_());
    if (!name.empty())
        message->SetImage(GetImage_(name));
} catch (...) {
}

bool IconFlyoutMenuItem::HasIcon_() const
{
    if (mCustomIconRecord)
        return mCustomIconRecord->GetCustomIconItemImageFunction() != nullptr;
    return !mIconRecord->GetImageName(Flags<ULong32>(), /*dark=*/false).empty();
}

void IconFlyoutMenuItem::SetItemEnabled(bool enabled)
{
    IconColumnMenuItem::SetItemEnabled(enabled);
    if (mIconView)
        mIconView->SetAlpha(enabled ? 1 : 0.5f);
}

void IconFlyoutMenuItem::UI_SizeChanged(RectT<float> const& bounds)
{
    if (mIconView) {
        PointT<float> const size =
            HasIcon_() ? PointT<float>(mIconView->GetImageRect().GetSize()) : PointT<float>(15, 15);
        PlaceInIconColumn_(*mIconView, size);
    }
    IconColumnMenuItem::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
