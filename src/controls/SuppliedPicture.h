#pragma once

#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/Theme.h"
#include "zylui/themes/ThemeClient.h"
#include "zylui/ui/MessageT.h"

namespace zylui::controls {

class DrawButtonParameters;
class UI_Button;
class UI_PictureSupplyMessage;

// All zero without an image
inline RectT<Long32> GetImageBounds(drawbot::ImageInterface const* image)
{
    return image ? RectT<Long32>(0, 0, image->GetWidth(), image->GetHeight()) : RectT<Long32>();
}

// The library's icon of that name, drawn for dark or for light themes: for those that are asked
// for, or for that of the control.
drawbot::ImageInterface const* GetIcon(
    drawbot::SupplierInterface const* supplier, UTF8String name, ui::IconType type);
drawbot::ImageInterface const* GetIcon(ui::ThemeClient const& control,
    drawbot::SupplierInterface const* supplier, UTF8String const& name);
drawbot::ImageInterface const* GetIcon(
    UI_PictureSupplyMessage const& message, UTF8String const& name);

// For SetImageSupplyFunction(): always that icon. It knows nothing of whoever installs it.
ui::ConstMessageCallback SupplyIcon(char const* name);

// Lets the surface draw in the units of a picture of that height, whose left edge has its middle at
// the point. A negative x scale mirrors it to the other side. False: it is too small to be seen.
bool TransformToPicture(drawbot::SurfaceInterface* surface, PointT<float> const& leftMiddle,
    float height, PointT<float> const& scale);

// What image radio buttons and check boxes show their picture in
inline drawbot::ImageInterface const* GetWell(
    ui::ThemeClient const& control, drawbot::SupplierInterface const* supplier)
{
    return GetIcon(control, supplier, "SP_IconWell_N");
}

// For pictures that have no frame of a button: only while the control has the focus
void DrawFocusRing(
    DrawButtonParameters const& params, RectT<float> const& rect, drawbot::Drawbot* drawbot);

// Pictures have the frame of a button only while the mouse or the keys use it.
void ChooseFrame(UI_Button const& button, DrawButtonParameters& params);

// How image radio buttons and check boxes show their picture: in a well with the label beside it.
void DrawWellAndLabel(DrawButtonParameters const& params, drawbot::ImageInterface const* well,
    drawbot::ImageInterface const* picture, UTF16String const& text, float fontSize,
    drawbot::Drawbot* drawbot);

} // namespace zylui::controls
