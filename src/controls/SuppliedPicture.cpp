#include "SuppliedPicture.h"

#include "MarkAndLabel.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/DrawButtonParameters.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/UI_NodeManager.h"

#include <algorithm>

namespace zylui::controls {

using drawbot::ImageInterface;

ImageInterface const* GetIcon(
    drawbot::SupplierInterface const* supplier, UTF8String name, ui::IconType type)
{
    if (type == ui::kIconsForDarkTheme)
        name += "_D";
    return ui::UI_NodeManager::GetConst()->GetImage(supplier, name, drawbot::kImageFilePNG);
}

ImageInterface const* GetIcon(ui::ThemeClient const& control,
    drawbot::SupplierInterface const* supplier, UTF8String const& name)
{
    return GetIcon(supplier, name, control.UI_GetCurrentTheme()->GetIconType());
}

ImageInterface const* GetIcon(UI_PictureSupplyMessage const& message, UTF8String const& name)
{
    return GetIcon(*message.GetControl(), message.GetDrawSupplier(), name);
}

ui::ConstMessageCallback SupplyIcon(char const* name)
{
    return Callback(
        [name](UI_PictureSupplyMessage* message) { message->SetImage(GetIcon(*message, name)); });
}

void DrawFocusRing(
    DrawButtonParameters const& params, RectT<float> const& rect, drawbot::Drawbot* drawbot)
{
    if (params.IsFocused())
        utils::DrawOutline(drawbot, rect, params.GetColor(ui::kColorFocusRing));
}

void ChooseFrame(UI_Button const& button, DrawButtonParameters& params)
{
    bool const isIdle =
        params.GetControlState().IsEmpty() || (params.IsDisabled() && !params.IsDown());
    bool const drawsOutline =
        button.ShouldDisplayBorderAlways() || (!isIdle && !button.ShouldDisplayBorderNever());
    params.SetDrawOutline(drawsOutline);
    params.SetDrawContainer(button.ShouldDisplayContainerAlways()
        || (drawsOutline && !button.ShouldDisplayContainerNever()));
}

void DrawWellAndLabel(DrawButtonParameters const& params, ImageInterface const* well,
    ImageInterface const* picture, UTF16String const& text, float fontSize,
    drawbot::Drawbot* drawbot)
{
    drawbot::SurfaceInterface* const surface = drawbot->GetSurface();
    drawbot::ScSaveSurfaceState const saved(surface);
    surface->SetAntiAliasPolicy(drawbot::kAntiAliasNormal);
    surface->SetInterpolationPolicy(drawbot::kInterpolationLow);
    utils::ClipToRect(params.GetRectF(), drawbot);

    ui::Theme const& theme = ui::ThemeOrDefault(params.GetTheme());
    RectT<float> label = params.GetRectF();
    if (well) {
        PointT<float> const size(
            float(well->GetWidth()), std::min(float(well->GetHeight()), label.Height()));
        RectT<float> place(label.GetOrigin(), size);
        label.SetHeight(size.y);
        label.SetLeft(place.Right() + kMarkLabelGap);
        if (!text.empty() && fontSize > 0)
            MakeRoomForLabel(place, label, params.GetRectF(),
                drawbot::FontP(
                    drawbot->GetSupplier(), theme.GetFontName(0).c_str(), nullptr, fontSize));
        surface->DrawImage(*well, place.GetOrigin(), 1);
        if (picture) {
            PointT<float> const inset(std::max(0.f, (size.x - float(picture->GetWidth())) / 2),
                std::max(0.f, (size.y - float(picture->GetHeight())) / 2));
            surface->DrawImage(*picture, place.GetOrigin() + inset,
                params.IsDisabled() ? params.GetColor(ui::kColorDisabledOpacity).GetAlpha() : 1);
        }
        DrawFocusRing(params, place, drawbot);
    }

    if (text.empty())
        return;
    drawbot::ColorRGBA const& color =
        theme.GetColor(params.IsDisabled() ? ui::kColorButtonLabelDisabled
                : params.IsRollover()      ? ui::kColorButtonLabelRollover
                                           : ui::kColorButtonLabel);
    utils::DrawString(drawbot, theme.GetFontName(0), color, text.c_str(), label, fontSize,
        drawbot::kTextLeft, drawbot::kTruncateNone, params.GetDisplayMnemonics(),
        params.GetAllowMnemonics(), params.GetMnemonicLocation(), nullptr);
}

} // namespace zylui::controls
