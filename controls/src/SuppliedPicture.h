#pragma once

#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/DefaultTheme.h"

namespace zylui::controls {

class DrawButtonParameters;

// All zero without an image
inline RectT<Long32> GetImageBounds(drawbot::ImageInterface const* image)
{
    return image ? RectT<Long32>(0, 0, image->GetWidth(), image->GetHeight()) : RectT<Long32>();
}

// The library's icon of that name, drawn for dark or for light themes
drawbot::ImageInterface const* GetIcon(drawbot::SupplierInterface const* supplier, UTF8String name,
    ui::IconType type = ui::GetIconType());

// How image radio buttons and check boxes show their picture: in a well with the label beside it.
void DrawWellAndLabel(DrawButtonParameters const& params, drawbot::ImageInterface const* well,
    drawbot::ImageInterface const* picture, UTF16String const& text, float fontSize,
    drawbot::Drawbot* drawbot);

} // namespace zylui::controls
