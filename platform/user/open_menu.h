#pragma once

// A menu as it stands on the screen: in a window of its own, or as the bar below a window's title.

#include "platform/base/rects.h"
#include "platform/gdi/drawing.h"
#include "platform/user/menus_internal.h"
#include "platform/user/window_internal.h"

namespace platform {

// A text as it shows, and the place of the letter that chooses it.
struct ItemText {
    static constexpr std::size_t kNoLetter = std::wstring::npos;

    std::wstring label, shortcut;
    std::size_t letter = kNoLetter;

    explicit ItemText(std::wstring const& text);
    UINT GetLetter() const; // the marked one, else the first
};

struct OpenItem {
    MenuItem item;
    ItemText text;
    // Set once, to be measured and then drawn. The second is null where there is no shortcut.
    std::shared_ptr<Label> label, shortcut;
    RECT place; // in the client area, before it is scrolled; those of a bar lie above it

    OpenItem(MenuItem const& listed, ItemText const& shown);
};

struct OpenMenu {
    static constexpr std::size_t kNone = std::wstring::npos;

    HWND window = nullptr; // its own, or the one with the bar
    bool isBar = false;
    FrameLook look; // of the window that it belongs to
    std::vector<OpenItem> items; // as they were when it opened
    int edge = ToPixels(3); // around the items
    int end = edge; // above the first item and below the last, with arrows where there is more
    int margin;
    SIZE size = {0, 0};
    std::size_t highlighted = kNone;
    int scrolled = 0;
    bool showsLetters; // the marked ones, underlined

    OpenMenu(Menu const& menu, FrameLook const& frame);
    // The first item of a bar opens the window's own menu. It has no place, so only keys reach it.
    OpenMenu(Window const& owner, HMENU ownMenu);

    void FitInto(SIZE screen); // where a longer menu has arrows
    bool IsSeparator(std::size_t index) const { return items[index].item.type & MFT_SEPARATOR; }
    std::size_t FindAt(POINT screen) const;
    RECT GetBounds() const; // on the screen
    RECT GetPlace(std::size_t index) const; // on the screen
    bool HasArrows() const { return end > edge; }
    int GetArrowAt(POINT screen) const; // 1 for the lower one, -1 for the upper one, 0 for none
    void Highlight(std::size_t index);
    void BeginWithCurrent(); // which is highlighted before, or has a mark in a long menu
    void Scroll(int by);
    bool CanScroll(int direction) const;
    void Draw(cairo_t* cairo) const; // in the coordinates of the client area
    void Close();
};

// As screen readers ask for it: the client area of its own window, or the menu bar of another one.
// Null when it is closed.
OpenMenu* FindOpenMenu(HWND window, LONG id);

inline bool IsDisabled(MenuItem const& item)
{
    return item.state & (MF_GRAYED | MF_DISABLED);
}

} // namespace platform
