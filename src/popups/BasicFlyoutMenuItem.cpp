#include "zylui/popups/BasicFlyoutMenuItem.h"

#include "ui/AddShown.h"
#include "zylcore/text/Convert.h"
#include "zylui/controls/BasicMenuItem.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_Divider.h"
#include "zylui/controls/UI_StaticImage.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/popups/UI_IconFlyoutMenu.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/themes/Theme.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using ui::PointerEvent;

BasicFlyoutMenuItem::BasicFlyoutMenuItem(bool selected, utility::ResourceManager const& resources,
    utility::DrawbotImageResourceCache const& images)
    : mCheckImage(new UI_StaticImage)
    , mTextLabel(new UI_StaticText)
    , mShortcutLabel(new UI_StaticText)
    , mResources(&resources)
    , mImages(&images)
    , mSelected(selected)
{
    InitializeDefaultLayoutParameters();
    mCheckImage->SetImageSupplyFunction(
        mHeard.Add([this](UI_PictureSupplyMessage* message) { GetItemSelectedImage(message); }));
    mTextLabel->SetAlignment(kAlignStart);
    mShortcutLabel->SetAlignment(kAlignEnd);
    ui::AddShown(*this, mCheckImage.get());
    ui::AddShown(*this, mTextLabel.get());
    ui::AddShown(*this, mShortcutLabel.get());
}

BasicFlyoutMenuItem::BasicFlyoutMenuItem(
    utility::ResourceManager const& resources, utility::DrawbotImageResourceCache const& images)
    : mDivider(new UI_Divider)
    , mResources(&resources)
    , mImages(&images)
{
    UI_SetNodeID("FlyoutMenuItemSeparator");
    InitializeDefaultLayoutParameters();
    ui::AddShown(*this, mDivider.get());
}

BasicFlyoutMenuItem::~BasicFlyoutMenuItem() = default;

void BasicFlyoutMenuItem::InitializeDefaultLayoutParameters()
{
    mSelectionColumnWidth = 20;
    mItemHeight = 24;
    mCheckMarkNormal = L"SP_SelectedToolFlyout_Xs_N";
    mCheckMarkDark = L"SP_SelectedToolFlyout_Xs_N_D";
    mItemDisabled = false;
}

void BasicFlyoutMenuItem::ShowTexts_(BasicMenuItem const& record)
{
    mTextLabel->SetValue(record.GetName());
    mShortcutLabel->SetValue(record.GetShortcutString());
}

void BasicFlyoutMenuItem::SetTextLabelFontSize(Long32 size)
{
    if (mTextLabel)
        mTextLabel->SetCustomFontSize(float(size));
}

void BasicFlyoutMenuItem::SetItemTextFont(UTF16String const& style)
{
    if (mTextLabel)
        mTextLabel->SetFontStyleName(style);
}

void BasicFlyoutMenuItem::SetItemEnabled(bool enabled)
{
    if (enabled == IsItemEnabled())
        return;
    mItemDisabled = !enabled;
    UI_SetDisabled(!enabled);
    if (mCheckImage)
        mCheckImage->SetAlpha(enabled ? 1 : 0.5f);
}

// Pictures

drawbot::ImageInterface const* BasicFlyoutMenuItem::GetImage_(UTF16String const& name) const
{
    return mImages // which keeps it
        ->GetImage(mResources, UI_GetDrawSupplier(), zylcore::utility::UTF16to8(name),
            drawbot::kImageFilePNG)
        .get();
}

bool BasicFlyoutMenuItem::HasDarkTheme_() const
{
    return UI_GetCurrentTheme()->GetIconType() == ui::kIconsForDarkTheme;
}

void BasicFlyoutMenuItem::SetRectAsCheckStyle(bool rect)
{
    if (!rect)
        return;
    mCheckMarkNormal = L"SP_PopupToolSelect_11x11_N";
    mCheckMarkDark = L"SP_PopupToolSelect_11x11_N_D";
}

// A host with pictures of its own need not have one for this.
void BasicFlyoutMenuItem::GetItemSelectedImage(UI_PictureSupplyMessage* message)
{
    UTF16String const& name = HasDarkTheme_() ? mCheckMarkDark : mCheckMarkNormal;
    drawbot::ImageInterface const* const own = GetImage_(name);
    message->SetImage(own ? own
                          : ui::UI_NodeManager::GetConst()->GetImage(UI_GetDrawSupplier(),
                              zylcore::utility::UTF16to8(name), drawbot::kImageFilePNG));
}

PointT<float> BasicFlyoutMenuItem::GetCheckMarkSize_() const
{
    drawbot::ImageInterface const* const image = GetImage_(mCheckMarkNormal);
    return image && image->GetWidth() > 0
        ? PointT<float>(float(image->GetWidth()), float(image->GetHeight()))
        : PointT<float>(10, 9);
}

// Layout

void BasicFlyoutMenuItem::SetCheckMarker()
{
    if (!mCheckImage)
        return;
    RectT<float> const column(0, 0, float(mSelectionColumnWidth), float(mItemHeight));
    mCheckImage->UI_SetLocalRectF(mSelected ? AlignSizeInRect(column, GetCheckMarkSize_(),
                                      /*margin=*/2, kIconAlignCenter, kIconAlignMiddle)
                                            : RectT<float>());
}

void BasicFlyoutMenuItem::LayOut_(RectT<float> const& bounds)
{
    if (IsItemASeparator()) {
        float const middle = std::ceil((bounds.Top() + bounds.Bottom()) / 2);
        RectT<float> line;
        line.SetEdges(bounds.Left() + 4, middle - 1, bounds.Right() - 4, middle + 1);
        if (mVerticalSeparator) {
            line.SetLeft(bounds.Left() + float(mSelectionColumnWidth) + 2);
            line.SetRight(bounds.Right() - 2);
        }
        mDivider->UI_SetLocalRectF(line);
        return;
    }

    constexpr float kGap = 8; // before the shortcut

    SetCheckMarker();
    RectT<float> shortcut(bounds);
    shortcut.SetRight(bounds.Right() - 8);
    mShortcutLabel->UI_SetLocalRectF(shortcut);
    RectT<float> text(bounds);
    text.SetLeft(float(mSelectionColumnWidth + GetTextIndent_()) + 4);
    if (float const width = mShortcutLabel->GetTextWidth(); width > 0)
        text.SetRight(std::max(text.Left(), shortcut.Right() - width - kGap));
    mTextLabel->UI_SetLocalRectF(text);
}

Long32 BasicFlyoutMenuItem::GetMinimumWidth() const
{
    if (IsItemASeparator())
        return 0;
    float const texts = mTextLabel->GetTextWidth() + mShortcutLabel->GetTextWidth();
    return Long32(std::ceil(texts)) + mSelectionColumnWidth + GetTextIndent_()
        + GetMenuItemAdditionalSpacing();
}

// Drawing

void BasicFlyoutMenuItem::UI_Draw(drawbot::Drawbot* drawbot) const
{
    drawbot->GetSurface()->PaintRect(
        GetThemeColor(
            mHighlighted && IsItemHighlightable() ? ui::kColorFlyoutSelection : ui::kColorFlyout),
        UI_GetLocalRectF(false));
    UI_Node::UI_Draw(drawbot);
}

// The mouse

UI_IconFlyoutMenu const* BasicFlyoutMenuItem::GetIconFlyoutMenu() const
{
    return ui::FindParentNodeOfType<UI_IconFlyoutMenu const>(this, /*allowNull=*/false);
}

UI_IconFlyoutMenu* BasicFlyoutMenuItem::GetIconFlyoutMenu()
{
    return ui::FindParentNodeOfType<UI_IconFlyoutMenu>(this, /*allowNull=*/false);
}

// The release of the click that opened a menu under the mouse chooses nothing.
bool BasicFlyoutMenuItem::IsChosenBy_(ui::MouseEvent const& event, UI_IconFlyoutMenu& menu) const
{
    bool const released = event.IsAction(PointerEvent::kActionUp);
    if (!menu.GetAdjustPositionOfSelectedItem())
        return released || event.IsAction(PointerEvent::kActionDown);
    if (event.IsAction(PointerEvent::kActionDown))
        menu.mPressSeen = true;
    return released && std::exchange(menu.mPressSeen, false);
}

bool BasicFlyoutMenuItem::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    UI_IconFlyoutMenu& menu = *GetIconFlyoutMenu();
    auto const keepAlive = zylcore::utility::HoldIfCounted(&menu);
    if (IsChosenBy_(event, menu)) {
        if (IsItemHighlightable())
            menu.SelectItem(mIndex);
        return true;
    }
    if (event.IsAction(PointerEvent::kActionMove))
        menu.Highlight_(this);
    else if (event.IsAction(PointerEvent::kActionMouseOver) && mHighlighted)
        menu.ClearHighlight(/*repaint=*/true);
    return false;
}

} // namespace zylui::controls
