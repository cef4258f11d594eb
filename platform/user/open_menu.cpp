// The look of menus and menu bars.

#include "platform/user/open_menu.h"

#include "platform/accessibility/window_object.h"
#include "zylui/platform/desktop/settings.h"

#include <algorithm>

namespace platform {
namespace {

// In units of the interface
constexpr int kItemHeight = 22;
constexpr int kSeparatorHeight = 7;
// Height of the strip at either end once FitInto finds the menu taller than the screen.
constexpr int kArrowHeight = 13;
constexpr int kMargin = 11; // beside the texts, not counting their marks
// Between the widest label and the widest shortcut; a menu without shortcuts leaves it out.
constexpr int kShortcutGap = 24;
constexpr int kBarHeight = 24;
constexpr int kBarMargin = 9; // beside each text

// Used for disabled items and for an arrow whose direction has nothing more to show.
constexpr double kDisabledShade = 0.45;

Colour GetHighlight(OpenMenu const& menu)
{
    auto const& look = menu.look;
    return Mix(menu.isBar ? look.ground : look.GetPaper(), 0x2A7FE0, look.isDark ? 0.4 : 0.2);
}

// Black on white; its white shows what lies below.
void DrawPicture(cairo_t* cairo, cairo_surface_t* picture, bool isDark)
{
    constexpr double kSize = 15;

    int const width = cairo_image_surface_get_width(picture);
    int const height = cairo_image_surface_get_height(picture);
    // Brings a picture of any size to 15 by 15 units: one of 30 pixels is scaled by 0.5. The scale
    // and the clip stay set, so the caller must save and restore around this.
    cairo_scale(cairo, kSize / width, kSize / height);
    cairo_rectangle(cairo, -width / 2, -height / 2, width, height);
    // Paint and the padded edge would otherwise spread over the whole surface.
    cairo_clip(cairo);
    // The inversion happens in a group of its own, so that the difference is taken against the
    // plain colour and not against the menu.
    cairo_push_group(cairo);
    // The flag serves as a number: black for light menus, which leaves the picture as it is, and
    // white for dark ones, which inverts it.
    cairo_set_source_rgb(cairo, isDark, isDark, isDark);
    cairo_paint(cairo);
    cairo_set_operator(cairo, CAIRO_OPERATOR_DIFFERENCE); // white on black for dark menus
    cairo_set_source_surface(cairo, picture, -width / 2, -height / 2);
    cairo_pattern_set_extend(cairo_get_source(cairo), CAIRO_EXTEND_PAD); // its edge stays white
    cairo_paint(cairo);
    cairo_pop_group_to_source(cairo);
    // Multiplying by white or screening with black leaves the ground unchanged, so just the
    // strokes of the picture show.
    cairo_set_operator(cairo, isDark ? CAIRO_OPERATOR_SCREEN : CAIRO_OPERATOR_MULTIPLY);
    cairo_paint(cairo);
}

// Around the origin
void DrawMark(cairo_t* cairo, MenuItem const& item, bool isDark)
{
    // The item's own picture goes before the dot, and the dot before the tick.
    if (auto const bitmap = Find<BitmapObject>(item.checkedMark)) {
        DrawPicture(cairo, bitmap->pixels.get(), isDark);
    } else if (item.type & MFT_RADIOCHECK) {
        cairo_new_path(cairo);
        // 7 radians is more than a full turn of about 6.28, so the circle closes.
        cairo_arc(cairo, 0, 0, 3, 0, 7);
        cairo_fill(cairo);
    } else {
        cairo_move_to(cairo, -4, 0);
        cairo_line_to(cairo, -1, 3);
        cairo_line_to(cairo, 4, -4);
        cairo_stroke(cairo);
    }
}

// Its point is the origin.
void DrawArrow(cairo_t* cairo)
{
    cairo_move_to(cairo, -4, -4);
    cairo_line_to(cairo, 0, 0);
    cairo_line_to(cairo, -4, 4);
    cairo_stroke(cairo);
}

// Draws in units of the interface around a point.
template <class Draw> void DrawAt(cairo_t* cairo, POINT centre, Draw const& draw)
{
    double const scale = GetSystemSettings().interfaceScale;
    // Confines the scale, clip and rotation that draw sets to this one mark.
    cairo_save(cairo);
    cairo_translate(cairo, centre.x, centre.y);
    cairo_scale(cairo, scale, scale);
    draw();
    cairo_restore(cairo);
}

bool MustShowLetters()
{
    // Stays FALSE if the call below fails.
    BOOL always = FALSE;
    SystemParametersInfoW(SPI_GETKEYBOARDCUES, 0, &always, 0);
    return always;
}

int GetShortcutWidth(OpenItem const& item)
{
    return item.shortcut ? item.shortcut->GetSize().cx : 0;
}

void DrawItem(cairo_t* cairo, OpenMenu const& menu, std::size_t index)
{
    auto const& open = menu.items[index];
    auto const& item = open.item;
    auto const& place = open.place;
    auto const& look = menu.look;
    int const middle = (place.top + place.bottom) / 2;
    if (item.type & MFT_SEPARATOR) {
        FillRect(cairo, {menu.margin, middle, place.right - menu.margin, middle + GetLineWidth()},
            look.GetShade(0.15));
        return;
    }
    if (index == menu.highlighted)
        FillRect(cairo, {place.left + menu.edge, place.top, place.right - menu.edge, place.bottom},
            GetHighlight(menu));

    auto const colour = IsDisabled(item) ? look.GetShade(kDisabledShade) : look.text;
    auto const& label = open.label;
    // The place of the letter is passed on as the text before it: "E" for "E&xit", and nothing for
    // "&Open".
    if (menu.showsLetters && open.text.letter != ItemText::kNoLetter)
        label->Underline(std::wstring_view(open.text.label).substr(0, open.text.letter));
    auto const size = label->GetSize();
    POINT const left = {place.left + menu.margin, middle - size.cy / 2};
    // Bars end here and show neither shortcuts, marks nor arrows.
    if (menu.isBar)
        return label->Draw(cairo, left, colour);
    // Shortcuts share a left edge only if equally wide, as they end at the right margin. The label
    // gets what lies between, which may be too little after FitInto has narrowed the menu.
    int const right = place.right - menu.margin - GetShortcutWidth(open);
    if (size.cx > right - left.x)
        label->Shorten(std::max(right - left.x, 0));
    label->Draw(cairo, left, colour);
    if (open.shortcut)
        open.shortcut->Draw(cairo, {right, left.y}, colour);

    SetColour(cairo, colour);
    cairo_set_line_width(cairo, 1.5);
    // The left margin doubles as the column for marks, the right one as that for arrows.
    if (item.state & MF_CHECKED)
        DrawAt(cairo, {menu.margin / 2 + 1, middle}, [&] { DrawMark(cairo, item, look.isDark); });
    if (item.subMenu)
        DrawAt(cairo, {place.right - ToPixels(8), middle}, [&] { DrawArrow(cairo); });
}

void DrawArrowAtEnd(cairo_t* cairo, OpenMenu const& menu, int direction)
{
    constexpr double kQuarter = 1.5707963;

    auto const size = GetSize(menu.GetBounds());
    // The middle of the strip: with a height of 400 and an end of 13, 394 for down and 6 for up.
    POINT const centre = {size.cx / 2, direction > 0 ? size.cy - menu.end / 2 : menu.end / 2};
    SetColour(cairo, menu.look.GetShade(menu.CanScroll(direction) ? 1 : kDisabledShade));
    cairo_set_line_width(cairo, 1.5);
    DrawAt(cairo, centre, [=] {
        // DrawArrow points right, and y grows downwards, so a quarter turn points down for 1 and
        // up for -1.
        cairo_rotate(cairo, direction * kQuarter);
        // The arrow reaches from -4 to 0 along its direction; moving it by 2 centres it.
        cairo_translate(cairo, 2, 0);
        DrawArrow(cairo);
    });
}

} // namespace

ItemText::ItemText(std::wstring const& text)
{
    std::wstring shown;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // "&&" yields a plain "&", and a lone "&" at the end is kept. "Save && E&xit" becomes
        // "Save & Exit" with letter 8. Of several marked letters the last one counts.
        if (text[i] == L'&' && i + 1 < text.size()) {
            ++i;
            if (text[i] != L'&')
                letter = shown.size();
        }
        shown += text[i];
    }
    // Without a tab, find gives npos and the minimum makes the whole text the label.
    // "&Open\tCtrl+O" splits into "Open" and "Ctrl+O".
    auto const tab = std::min(shown.find(L'\t'), shown.size());
    label = shown.substr(0, tab);
    if (tab < shown.size())
        shortcut = shown.substr(tab + 1);
}

UINT ItemText::GetLetter() const
{
    // With no marked letter the first one of the label serves; an empty label gives 0.
    auto const place = letter == kNoLetter ? 0 : letter;
    return place < label.size() ? ToUpper(static_cast<UINT>(label[place])) : 0;
}

OpenItem::OpenItem(MenuItem const& listed, ItemText const& shown)
    : item(listed)
    , text(shown)
    , label(MakeLabel(text.label))
    , shortcut(text.shortcut.empty() ? nullptr : MakeLabel(text.shortcut))
    , place()
{
}

OpenMenu::OpenMenu(Menu const& menu, FrameLook const& frame)
    : look(frame)
    , margin(ToPixels(kMargin))
    , showsLetters(MustShowLetters())
{
    // Applied to both sides, since the width below counts the margin twice.
    if (!(menu.style & MNS_NOCHECK))
        margin += GetSystemMetrics(SM_CXMENUCHECK);
    int labels = 0, shortcuts = 0;
    items.reserve(menu.items.size());
    for (auto const& item : menu.items) {
        auto const& open = items.emplace_back(item, ItemText(item.text));
        labels = std::max<int>(labels, open.label->GetSize().cx);
        if (open.shortcut)
            shortcuts = std::max(shortcuts, ToPixels(kShortcutGap) + GetShortcutWidth(open));
    }
    // Widths must be known for all items before any is placed, as every row spans the full width.
    // Margins of 26, labels of 100 and shortcuts of 60 make 212. The height starts with the upper
    // end.
    size = {2 * margin + labels + shortcuts, end};
    for (auto& each : items) {
        int const height =
            ToPixels(each.item.type & MFT_SEPARATOR ? kSeparatorHeight : kItemHeight);
        // Rows stack without gaps: at scale 1, an item, a separator and an item begin at 0, 22 and
        // 29 below the upper end.
        each.place = MakeRect({0, size.cy}, {size.cx, height});
        size.cy += height;
    }
    size.cy += end;
}

OpenMenu::OpenMenu(Window const& owner, HMENU ownMenu)
    : window(owner.handle)
    , isBar(true)
    , look(GetFrameLook(owner))
    , margin(ToPixels(kBarMargin))
    , showsLetters(MustShowLetters() || (IsHighlighted(owner) && GetKeyState(VK_MENU) < 0))
{
    // Item 0 stands for ownMenu and has an empty place, so the items of the bar begin at index 1.
    // It is added even if the window has no bar.
    MenuItem own;
    own.type = ownMenu ? 0 : MFT_SEPARATOR;
    own.subMenu = ownMenu;
    size.cy = GetBarHeight(owner);
    items.emplace_back(own, ItemText({})).place = MakeRect({0, -size.cy}, {0, 0});
    // A height above 0 also means that owner.menu was found, which the loop below relies on.
    if (!size.cy)
        return;
    for (auto const& item : Find<Menu>(owner.menu)->items) {
        auto& open = items.emplace_back(item, ItemText(item.text));
        int const width = 2 * margin + open.label->GetSize().cx;
        // The bar lies above the client area, so its places run from -size.cy to 0.
        open.place = MakeRect({size.cx, -size.cy}, {width, size.cy});
        size.cx += width;
    }
}

void OpenMenu::FitInto(SIZE screen)
{
    size.cx = std::min(size.cx, screen.cx);
    // What each end must grow by to hold an arrow. With an end of 1 at scale 1 this is 12: the
    // ends become 13, the height grows by 24 and the items move down by 12.
    int const more = size.cy > screen.cy ? ToPixels(kArrowHeight) - end : 0;
    end += more;
    size.cy += 2 * more;
    for (auto& each : items) {
        each.place = each.place + POINT{0, more};
        each.place.right = std::min(each.place.right, size.cx);
    }
}

int OpenMenu::GetArrowAt(POINT screen) const
{
    auto const bounds = GetBounds();
    if (!HasArrows() || !Contains(bounds, screen))
        return 0;
    // With bounds from 100 to 500 and an end of 13, y from 487 on gives 1 and y below 113 gives
    // -1.
    return screen.y >= bounds.bottom - end ? 1 : screen.y < bounds.top + end ? -1 : 0;
}

std::size_t OpenMenu::FindAt(POINT screen) const
{
    // Items scrolled beneath an arrow strip must not be hit through it.
    if (GetArrowAt(screen))
        return kNone;
    for (std::size_t i = 0; i < items.size(); ++i) {
        if (Contains(GetPlace(i), screen) && !IsSeparator(i))
            return i;
    }
    return kNone;
}

RECT OpenMenu::GetBounds() const
{
    RECT bounds = {0, -size.cy, size.cx, 0};
    // The client area can be lower than size.cy, and that difference is how far the menu scrolls.
    if (!isBar)
        GetClientRect(window, &bounds);
    POINT origin = {0, 0};
    ClientToScreen(window, &origin);
    return bounds + origin;
}

RECT OpenMenu::GetPlace(std::size_t index) const
{
    POINT origin = {0, -scrolled};
    ClientToScreen(window, &origin);
    return items[index].place + origin;
}

void OpenMenu::Highlight(std::size_t index)
{
    highlighted = index;
    // Child ids count from 1, as MenuObject expects them.
    if (index != kNone)
        NotifyWinEvent(EVENT_OBJECT_FOCUS, window, isBar ? OBJID_MENU : OBJID_CLIENT,
            static_cast<LONG>(index) + 1);
    // Scrolling by 0 moves nothing but still asks for the redraw that shows the new highlight.
    if (isBar || index == kNone)
        return Scroll(0);
    auto const& place = items[index].place;
    // How far the item reaches below the visible part. With a height of 400, an end of 13 and a
    // bottom at 422, it is 35.
    int const missing = place.bottom + end - scrolled - GetHeight(GetBounds());
    Scroll(std::max(missing, 0));
    // Reads scrolled again after the step above. Coming second, it lets the top of the item win if
    // both ends cannot fit.
    Scroll(std::min(place.top - end - scrolled, 0));
}

void OpenMenu::BeginWithCurrent()
{
    // A menu long enough for arrows also opens at its checked item; a short one shows it anyway.
    UINT const marks = HasArrows() ? MF_HILITE | MF_CHECKED : MF_HILITE;
    auto const current = std::find_if(
        items.begin(), items.end(), [=](OpenItem const& each) { return each.item.state & marks; });
    if (current == items.end())
        return;
    Highlight(static_cast<std::size_t>(current - items.begin()));
    // Scroll takes a distance, so what Highlight has scrolled is taken off. A top at 800 in a
    // height of 400 ends up scrolled to 600, limits permitting.
    Scroll(current->place.top - GetHeight(GetBounds()) / 2 - scrolled); // to the middle
}

bool OpenMenu::CanScroll(int direction) const
{
    return direction > 0 ? scrolled < size.cy - GetHeight(GetBounds()) : scrolled > 0;
}

void OpenMenu::Scroll(int by)
{
    if (!isBar) {
        // The outer maximum comes last, so a menu that fits stays at 0 although its limit is
        // negative.
        scrolled = std::max(std::min(scrolled + by, size.cy - GetHeight(GetBounds())), 0);
        InvalidateRect(window, nullptr, FALSE);
    } else if (auto const owner = FindWindow(window)) {
        // A bar is part of its owner's frame, so that is redrawn instead.
        InvalidateFrame(*owner);
    }
}

void OpenMenu::Draw(cairo_t* cairo) const
{
    auto const area = MakeRect({0, 0}, GetSize(GetBounds()));
    if (!isBar) {
        FillPaper(cairo, area, look);
        for (int const direction : {-1, 1}) {
            if (HasArrows())
                DrawArrowAtEnd(cairo, *this, direction);
        }
        // Set after the arrows are drawn, this keeps scrolled items off the strips, or off the
        // outermost pixel if there are none.
        int const top = HasArrows() ? end : 1;
        cairo_rectangle(cairo, 1, top, area.right - 2, area.bottom - 2 * top);
        cairo_clip(cairo);
        cairo_translate(cairo, 0, -scrolled);
    }
    // Item 0 of a bar has no width and is left out.
    for (std::size_t i = isBar ? 1 : 0; i < items.size(); ++i) {
        auto const& place = items[i].place;
        if (isBar || (place.bottom > scrolled && place.top < scrolled + area.bottom))
            DrawItem(cairo, *this, i);
    }
}

void OpenMenu::Close()
{
    // A bar has no window of its own to destroy; window is its owner there.
    if (isBar)
        Highlight(kNone);
    else
        DestroyWindow(window);
}

int GetBarHeight(Window const& window)
{
    // The 0 also tells the constructor for bars that there is nothing to list.
    return window.Is(WS_CAPTION) && Find<Menu>(window.menu) ? ToPixels(kBarHeight) : 0;
}

} // namespace platform
