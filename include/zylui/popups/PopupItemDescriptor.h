#pragma once

#include "zylui/Types.h"
#include "zylui/drawbot/ColorRGBA.h"

namespace zylui::controls {

// One item of a popup. Without a text it is a separator.
struct PopupItemDescriptor {
    PopupItemDescriptor(wchar_t const* itemText)
        : text(itemText)
    {
    }
    PopupItemDescriptor(UTF16String const& itemText)
        : text(itemText)
    {
    }
    PopupItemDescriptor(UTF16String const& itemText, UTF16String const& icon)
        : text(itemText)
        , iconName(icon)
    {
    }
    PopupItemDescriptor(UTF16String const& itemText, drawbot::ColorRGBA const& swatch)
        : text(itemText)
        , color(swatch)
        , hasColor(true)
    {
    }

    bool IsSeparator() const { return text.empty(); }
    bool HasPicture() const { return !iconName.empty() || hasColor || hasCustomIcon; }

    UTF16String text;
    UTF16String iconName; // of the library's images
    drawbot::ColorRGBA color{0, 0, 0, 1};
    UTF16String fontStyle; // in custom-drawn menus
    bool hasColor = false;
    bool hasCustomIcon = false; // the owner supplies its image
};

// The text alone tells items apart.
inline bool operator==(PopupItemDescriptor const& a, PopupItemDescriptor const& b)
{
    return a.text == b.text;
}
inline bool operator!=(PopupItemDescriptor const& a, PopupItemDescriptor const& b)
{
    return !(a == b);
}

} // namespace zylui::controls
