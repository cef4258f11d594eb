#include "zylui/toolbars/PictureToolBarItem.h"

#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylcore/text/Convert.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/OSImageInterface.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/OS_SendData.h"

#include <exception>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

PictureToolBarItem::PictureToolBarItem(UTF16String const& toolBarID,
    utility::ResourceManager const* resources, utility::DrawbotImageResourceCache* images)
    : ToolBarItem(toolBarID)
    , mPictureButton(new UI_PictureButtonWrapper)
    , mSource{resources, images, nullptr, nullptr}
    , mKeyboardFilter(ui::UI_NodeManager::Get(), this)
{
    UI_SetNodeID("PictureToolBarItem");
    mPictureButton->SetImageSupplyFunction(
        mHeard.Add([this](UI_PictureSupplyMessage* message) { GetImage(message); }));
    mPictureButton->SetGetTooltipFunction(mHeard.Add([this] { return GetToolTip(); }));
    mPictureButton->UI_AddCustomMouseEventFunction(
        mHeard.Add([this](ui::UI_Node* target, ui::MouseEvent const& event, bool& handled) {
            return PictureButtonMouseEventHandler(target, event, handled);
        }));
    mPictureButton->NotifyWhenChanged(mHeard.Add([this](auto*) {
        SetDown_(GetDownState()); // the record says so before the owner hears of it
    }));
    mPictureButton->SetNotificationOnMouseDown(true);
    mPictureButton->SetDownOffset({0, 0});
    mPictureButton->SetDisplayBorderAlways(true);
    mPictureButton->SetWantsKeyboardFocus(true);
    mPictureButton->SetChangeFocusOnClick(false); // people go on where they were
    mPictureButton->UI_SetLocalRectF({{0, 0}, ToolBarItemInfo::kUsualSize});
    mPictureButton->UI_Show(true);
    ChildPushBack(mPictureButton);
}

// The state

void PictureToolBarItem::Enable(bool enable)
{
    auto const keepAlive = HoldIfCounted(this);
    ToolBarItem::Enable(enable);
    EnableButton_();
}

void PictureToolBarItem::SetEditingMode(bool editing)
{
    auto const keepAlive = HoldIfCounted(this);
    ToolBarItem::SetEditingMode(editing);
    EnableButton_();
}

// Everything can be dragged, whether it acts at the moment or not.
void PictureToolBarItem::EnableButton_()
{
    mPictureButton->SetDisabled(!WasEnabled_() && !InEditingMode());
}

void PictureToolBarItem::SetDownState(bool down)
{
    if (down != GetDownState())
        SetDown_(down);
}

void PictureToolBarItem::SetDown_(bool down)
{
    if (auto const info = GetToolInfo())
        info->SetDown(down);
    if (down != GetDownState())
        mPictureButton->SetValue(down ? kButtonOn : kButtonOff);
}

void PictureToolBarItem::SetSpringLoaded(bool springLoaded)
{
    mPictureButton->SetSpringLoaded(springLoaded);
}

// The look

void PictureToolBarItem::SetDownColor(drawbot::ColorRGBA color)
{
    SetAndInvalidateIfChanged(*this, std::optional(color), mDownColor);
}

void PictureToolBarItem::SetColorChangeMap(ColorChangeMap const& map, bool setDownColor)
{
    if (setDownColor && !map.empty())
        SetDownColor(GetThemeColor(map.begin()->second));
    std::size_t const before = mPictureButton->GetColorChangeMap().size();
    for (auto const& [from, to] : map)
        mPictureButton->ReplaceColor(from, to);
    if (mPictureButton->GetColorChangeMap().size() != before)
        mPictureButton->UI_InvalidateAll();
}

void PictureToolBarItem::ResetColors()
{
    if (mDownColor)
        SetDownColor(GetThemeColor(ui::kColorTrough));
    mDownColor.reset(); // the theme may change
    if (mPictureButton->GetColorChangeMap().empty())
        return;
    mPictureButton->ResetColors();
    mPictureButton->UI_InvalidateAll();
}

void PictureToolBarItem::SetDrawPictureButtonsPlain()
{
    ToolBarItem::SetDrawPictureButtonsPlain();
    mPictureButton->SetDisplayBorderNever(true);
    mPictureButton->SetDisplayContainerNever(true);
}

void PictureToolBarItem::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (GetDrawPictureButtonsPlain() && GetDownState())
        utils::DrawRect(drawbot, UI_GetLocalRectF(false).InsetByEdges(0, 0, 1, 1),
            mDownColor.value_or(GetThemeColor(ui::kColorTrough)));
    UI_Node::UI_Draw(drawbot);
}

// Pictures and texts

void PictureToolBarItem::SetGetImageFunction(GetImageFunction const& function)
{
    SetAndInvalidateIfChanged(*this, function, mSource.getImage);
}

// Hosts name a dark icon for each tool, but need not have a picture for it.
void PictureToolBarItem::GetImage(UI_PictureSupplyMessage* message) const
{
    UTF16String const name = GetToolInfo()->GetToolIconNormal();
    if (mSource.getImage && *mSource.getImage) { // which chooses by itself
        CallFunction(mSource.getImage, message, name);
        return;
    }
    UTF16String const dark = GetToolInfo()->GetToolIconNormalDark();
    if (!dark.empty() && UI_GetCurrentTheme()->GetIconType() == ui::kIconsForDarkTheme)
        DrawImageWithName(message, dark);
    if (!message->GetImage())
        DrawImageWithName(message, name);
}

// A tool without its picture is still a tool.
void PictureToolBarItem::DrawImageWithName(
    UI_PictureSupplyMessage* message, UTF16String const& name) const
{
    if (!mSource.resources || !mSource.images)
        return;
    try {
        message->SetImage(mSource.images
                              ->GetImage(mSource.resources, message->GetDrawSupplier(),
                                  zylcore::utility::UTF16to8(name), drawbot::kImageFilePNG)
                              .get());
    } catch (std::exception const&) {
    }
}

UTF16String PictureToolBarItem::GetToolTip()
{
    if (!mSource.getTooltip || !*mSource.getTooltip)
        return ToolBarItem::GetToolTip();
    UTF16String text;
    zylcore::config::ErrorManager::Get().Run(
        [&] { CallFunction(mSource.getTooltip, GetToolID(), text); });
    return text;
}

// The picture hangs by its middle.
void PictureToolBarItem::SetDragImage_(datatransfer::OS_SendData& data)
{
    UI_PictureSupplyMessage message(
        Flags<ULong32>(), *mPictureButton, Flags<unsigned char>(), data.GetImageDrawSupplier());
    GetImage(&message);
    auto const* const picture = dynamic_cast<drawbot::OSImageInterface const*>(message.GetImage());
    if (!picture)
        return;
    drawbot::ImageP image(const_cast<drawbot::OSImageInterface*>(picture)); // which is only read
    data.SetDragImage(image,
        {-static_cast<float>(picture->GetWidth()) / 2,
            -static_cast<float>(picture->GetHeight()) / 2});
}

// The button

void PictureToolBarItem::NotifyWhenChanged(ui::MessageCallback callback)
{
    mPictureButton->NotifyWhenChanged(callback);
}

void PictureToolBarItem::SetDragSupportFxn(UI_Button::DragSupportFunction const& function)
{
    mPictureButton->SetDragSupportFxn(function);
}

void PictureToolBarItem::SetInactiveEdges(float top, float bottom, float left, float right)
{
    mPictureButton->SetInactiveEdges(top, bottom, left, right);
}

void PictureToolBarItem::SetControlSize(RectT<float> const& size)
{
    if (!size.IsEmpty())
        mPictureButton->UI_SetLocalRectF(size);
}

void PictureToolBarItem::UI_SizeChanged(RectT<float> const& bounds)
{
    mPictureButton->UI_SetLocalRectF(bounds);
    ToolBarItem::UI_SizeChanged(bounds);
}

// Nothing acts while it is edited. Else the button gets what comes from there, and what the parts
// of the tool leave. What lies in a part, such as a text, has presses of its own.
bool PictureToolBarItem::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    bool const isOnButton = std::exchange(mIsOnButton, false);
    if (ToolBarItem::UI_DoMouseEvent(target, event) || InEditingMode())
        return true;
    bool const isLeft = target == this
        || (target && target != mPictureButton && target->UI_GetParentNode() == this);
    return (isOnButton || isLeft) && mPictureButton->UI_DoMouseEvent(target, event);
}

bool PictureToolBarItem::PictureButtonMouseEventHandler(
    ui::UI_Node* target, ui::MouseEvent const& event, bool& handled)
{
    auto const keepAlive = HoldIfCounted(this);
    mIsOnButton = true;
    zylcore::utility::ScAtEnd const left([this] { mIsOnButton = false; });
    handled = true; // the button has had it by then
    return UI_DoMouseEvent(target, event);
}

} // namespace zylui::controls
