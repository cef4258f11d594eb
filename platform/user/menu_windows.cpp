// Open menus: their windows, and the loop in which the user chooses from them.

#include "platform/gdi/drawing.h"
#include "platform/user/menus_internal.h"
#include "platform/user/window_internal.h"

#include <algorithm>
#include <array>

namespace platform {
namespace {

constexpr int kItemHeight = 22;
constexpr int kSeparatorHeight = 7;
constexpr int kEdge = 3; // above the first item and below the last
constexpr int kMargin = 11; // beside the texts, not counting their marks
constexpr int kShortcutGap = 24;

constexpr Colour kFace = 0xF9FAFB;
constexpr Colour kLine = 0xC4CAD0;
constexpr Colour kText = 0x1B2026;
constexpr Colour kDisabledText = 0x9AA2AA;
constexpr Colour kHighlight = 0xD6E4F2;

constexpr std::size_t kNone = std::wstring::npos;

// A text as it shows, and the place of the letter that chooses it.
struct ItemText {
    std::wstring label, shortcut;
    std::size_t letter = kNone;

    explicit ItemText(std::wstring const& text)
    {
        std::wstring shown;
        for (std::size_t i = 0; i < text.size(); ++i) {
            if (text[i] == L'&' && i + 1 < text.size()) {
                ++i;
                if (text[i] != L'&')
                    letter = shown.size();
            }
            shown += text[i];
        }
        auto const tab = std::min(shown.find(L'\t'), shown.size());
        label = shown.substr(0, tab);
        if (tab < shown.size())
            shortcut = shown.substr(tab + 1);
    }

    // The marked letter, else the first.
    UINT GetLetter() const
    {
        auto const place = letter == kNone ? 0 : letter;
        return place < label.size() ? ToUpper(static_cast<UINT>(label[place])) : 0;
    }
};

bool IsDisabled(MenuItem const& item)
{
    return item.state & (MF_GRAYED | MF_DISABLED);
}

struct OpenItem {
    MenuItem item;
    ItemText text;
    RECT place; // in the window, before it is scrolled
};

struct OpenMenu {
    HWND window = nullptr;
    std::vector<OpenItem> items; // as they were when it opened
    int margin = kMargin;
    SIZE size = {0, 0};
    std::size_t highlighted = kNone;
    int scrolled = 0;

    explicit OpenMenu(Menu const& menu)
    {
        if (!(menu.style & MNS_NOCHECK))
            margin += GetSystemMetrics(SM_CXMENUCHECK);
        int labels = 0, shortcuts = 0;
        for (auto const& item : menu.items) {
            ItemText const text(item.text);
            labels = std::max<int>(labels, Label(text.label).GetSize().cx);
            if (!text.shortcut.empty())
                shortcuts =
                    std::max<int>(shortcuts, kShortcutGap + Label(text.shortcut).GetSize().cx);
            items.push_back({item, text, {}});
        }
        size = {2 * margin + labels + shortcuts, kEdge};
        for (auto& each : items) {
            int const height = each.item.type & MFT_SEPARATOR ? kSeparatorHeight : kItemHeight;
            each.place = MakeRect({0, size.cy}, {size.cx, height});
            size.cy += height;
        }
        size.cy += kEdge;
    }

    bool IsSeparator(std::size_t index) const { return items[index].item.type & MFT_SEPARATOR; }

    std::size_t FindAt(POINT screen) const
    {
        ScreenToClient(window, &screen);
        screen.y += scrolled;
        for (std::size_t i = 0; i < items.size(); ++i) {
            if (Contains(items[i].place, screen) && !IsSeparator(i))
                return i;
        }
        return kNone;
    }

    void Highlight(std::size_t index)
    {
        highlighted = index;
        if (index != kNone) {
            auto const& place = items[index].place;
            int const missing = place.bottom + kEdge - scrolled - GetHeight();
            Scroll(std::max(missing, 0));
            Scroll(std::min(place.top - kEdge - scrolled, 0));
        }
        InvalidateRect(window, nullptr, FALSE);
    }

    // A menu may be longer than the screen is high.
    void Scroll(int by)
    {
        scrolled = std::max(std::min(scrolled + by, size.cy - GetHeight()), 0);
        InvalidateRect(window, nullptr, FALSE);
    }

    int GetHeight() const
    {
        RECT area;
        GetClientRect(window, &area);
        return area.bottom;
    }
};

void DrawMark(cairo_t* cairo, MenuItem const& item, POINT centre)
{
    if (auto const bitmap = Find<BitmapObject>(item.checkedMark)) {
        auto* const picture = bitmap->pixels.get();
        cairo_save(cairo);
        cairo_set_operator(cairo, CAIRO_OPERATOR_MULTIPLY); // its white shows what lies below
        cairo_set_source_surface(cairo, picture,
            centre.x - cairo_image_surface_get_width(picture) / 2,
            centre.y - cairo_image_surface_get_height(picture) / 2);
        cairo_paint(cairo);
        cairo_restore(cairo);
    } else if (item.type & MFT_RADIOCHECK) {
        cairo_new_path(cairo);
        cairo_arc(cairo, centre.x, centre.y, 3, 0, 7);
        cairo_fill(cairo);
    } else {
        cairo_move_to(cairo, centre.x - 4, centre.y);
        cairo_line_to(cairo, centre.x - 1, centre.y + 3);
        cairo_line_to(cairo, centre.x + 4, centre.y - 4);
        cairo_stroke(cairo);
    }
}

void DrawItem(cairo_t* cairo, OpenItem const& open, int margin, bool highlighted)
{
    auto const& place = open.place;
    int const middle = (place.top + place.bottom) / 2;
    if (open.item.type & MFT_SEPARATOR) {
        FillRect(cairo, {margin, middle, place.right - kMargin, middle + 1}, kLine);
        return;
    }
    if (highlighted)
        FillRect(
            cairo, {place.left + kEdge, place.top, place.right - kEdge, place.bottom}, kHighlight);

    auto const colour = IsDisabled(open.item) ? kDisabledText : kText;
    Label label(open.text.label);
    BOOL showsLetters = FALSE;
    SystemParametersInfoW(SPI_GETKEYBOARDCUES, 0, &showsLetters, 0);
    if (showsLetters && open.text.letter != kNone)
        label.Underline(std::wstring_view(open.text.label).substr(0, open.text.letter));
    int const top = middle - label.GetSize().cy / 2;
    label.Draw(cairo, {margin, top}, colour);
    Label const shortcut(open.text.shortcut);
    shortcut.Draw(cairo, {place.right - margin - shortcut.GetSize().cx, top}, colour);

    SetColour(cairo, colour);
    cairo_set_line_width(cairo, 1.5);
    if (open.item.state & MF_CHECKED)
        DrawMark(cairo, open.item, {margin / 2 + 1, middle});
    if (open.item.subMenu) {
        cairo_move_to(cairo, place.right - 12, middle - 4);
        cairo_line_to(cairo, place.right - 8, middle);
        cairo_line_to(cairo, place.right - 12, middle + 4);
        cairo_stroke(cairo);
    }
}

void Paint(OpenMenu const& menu)
{
    PAINTSTRUCT paint;
    auto const cairo = OpenCairo(BeginPaint(menu.window, &paint));
    RECT area;
    GetClientRect(menu.window, &area);
    FillRect(cairo.get(), area, kLine);
    FillRect(cairo.get(), {1, 1, area.right - 1, area.bottom - 1}, kFace);
    cairo_rectangle(cairo.get(), 1, 1, area.right - 2, area.bottom - 2);
    cairo_clip(cairo.get());
    cairo_translate(cairo.get(), 0, -menu.scrolled);
    for (std::size_t i = 0; i < menu.items.size(); ++i)
        DrawItem(cairo.get(), menu.items[i], menu.margin, i == menu.highlighted);
    EndPaint(menu.window, &paint);
}

// Beside the rectangle that must stay in sight: below or above it first, or to its right or left.
RECT FindPlace(SIZE size, POINT anchor, RECT const& inSight, bool vertical)
{
    MONITORINFO screen = {sizeof(MONITORINFO), {}, {}, 0};
    auto const around = MakeRect(anchor, {1, 1});
    GetMonitorInfoW(MonitorFromRect(&around, MONITOR_DEFAULTTONEAREST), &screen);
    auto const& work = screen.rcWork;
    size.cy = std::min(size.cy, GetHeight(work));

    int const x = std::max(std::min(anchor.x, work.right - size.cx), work.left);
    int const y = std::max(std::min(anchor.y, work.bottom - size.cy), work.top);
    std::array<POINT, 4> corners = {
        {{x, std::max(anchor.y, inSight.bottom)}, {x, inSight.top - size.cy},
            {std::max(anchor.x, inSight.right), y}, {inSight.left - size.cx, y}}};
    if (!vertical)
        std::rotate(corners.begin(), corners.begin() + 2, corners.end());
    for (auto const& corner : corners) {
        auto const place = MakeRect(corner, size);
        if (AreSame(Intersect(place, work), place))
            return place;
    }
    return MakeRect(corners[0], size);
}

class MenuLoop {
public:
    explicit MenuLoop(HWND owner)
        : mOwner(owner)
    {
    }
    ~MenuLoop() { CloseBehind(0); }

    // The command chosen, 0 for none.
    UINT Run(HMENU menu, POINT anchor, RECT const& inSight, UINT flags)
    {
        Open(menu, anchor, inSight, flags);
        if (mOpen.empty())
            return 0;
        auto const window = FindWindow(mOpen[0]->window);
        FollowPointer(*window, [this](MSG const& message) { return Take(message); });
        return mCommand;
    }

private:
    void Open(HMENU handle, POINT anchor, RECT const& inSight, UINT flags)
    {
        auto const menu = Find<Menu>(handle);
        if (!menu || menu->items.empty())
            return;
        auto const open = std::make_shared<OpenMenu>(*menu);
        if (flags & TPM_RIGHTALIGN)
            anchor.x -= open->size.cx;
        auto const place = FindPlace(open->size, anchor, inSight, flags & TPM_VERTICAL);
        open->window = CreateWindowExW(WS_EX_NOACTIVATE | WS_EX_TOPMOST, kMenuClass, nullptr,
            WS_POPUP, place.left, place.top, GetWidth(place), GetHeight(place), mOwner, nullptr,
            nullptr, nullptr);
        FindWindow(open->window)->control = open;
        ShowWindow(open->window, SW_SHOWNA);
        mOpen.push_back(open);
    }

    bool OpenSubMenu()
    {
        auto const& menu = *mOpen.back();
        if (menu.highlighted == kNone)
            return false;
        auto const& [item, text, place] = menu.items[menu.highlighted];
        if (!item.subMenu || IsDisabled(item))
            return false;
        POINT origin = {0, -menu.scrolled};
        ClientToScreen(menu.window, &origin);
        auto const row = place + origin;
        Open(item.subMenu, {row.right, row.top - kEdge}, row, 0);
        return true;
    }

    void CloseBehind(std::size_t count)
    {
        while (mOpen.size() > count) {
            DestroyWindow(mOpen.back()->window);
            mOpen.pop_back();
        }
    }

    // False when the pointer is over none of the menus.
    bool Point(POINT screen)
    {
        for (auto level = mOpen.size(); level-- > 0;) {
            auto& menu = *mOpen[level];
            RECT bounds;
            GetWindowRect(menu.window, &bounds);
            if (!Contains(bounds, screen))
                continue;
            auto const index = menu.FindAt(screen);
            bool const isOnTheWay = index == kNone && level + 1 < mOpen.size(); // to a sub-menu
            if (index != menu.highlighted && !isOnTheWay) {
                CloseBehind(level + 1);
                menu.Highlight(index);
                OpenSubMenu();
            }
            return true;
        }
        return false;
    }

    // To the next item up or down, past separators and around the ends.
    void Step(int direction)
    {
        auto& menu = *mOpen.back();
        int const count = static_cast<int>(menu.items.size());
        int index = static_cast<int>(menu.highlighted);
        if (menu.highlighted == kNone)
            index = direction > 0 ? -1 : 0;
        for (int i = 0; i < count; ++i) {
            index = (index + direction + count) % count;
            if (!menu.IsSeparator(static_cast<std::size_t>(index)))
                return menu.Highlight(static_cast<std::size_t>(index));
        }
    }

    void Choose()
    {
        auto const& menu = *mOpen.back();
        if (menu.highlighted == kNone)
            return;
        auto const& item = menu.items[menu.highlighted].item;
        if (OpenSubMenu()) {
            Step(1);
        } else if (!item.subMenu && !IsDisabled(item)) {
            mCommand = item.command;
            ReleaseCapture();
        }
    }

    // A letter that several items share goes from one to the next.
    void ChooseByLetter(UINT letter)
    {
        auto& menu = *mOpen.back();
        auto const count = menu.items.size();
        std::size_t found = kNone;
        std::size_t matches = 0;
        for (std::size_t i = 1; i <= count; ++i) {
            auto const index = (menu.highlighted + i) % count; // from the first when there is none
            if (menu.items[index].text.GetLetter() != ToUpper(letter))
                continue;
            found = matches++ ? found : index;
        }
        if (found != kNone)
            menu.Highlight(found);
        if (matches == 1)
            Choose();
    }

    void TakeKey(MSG const& message)
    {
        bool const isFirst = mOpen.size() == 1;
        switch (message.wParam) {
        case VK_DOWN:
            return Step(1);
        case VK_UP:
            return Step(-1);
        case VK_RIGHT:
            if (OpenSubMenu())
                Step(1);
            return;
        case VK_LEFT:
            if (!isFirst)
                CloseBehind(mOpen.size() - 1);
            return;
        case VK_ESCAPE:
            if (!isFirst)
                return CloseBehind(mOpen.size() - 1);
            [[fallthrough]];
        case VK_MENU:
            ReleaseCapture();
            return;
        case VK_RETURN:
            return Choose();
        default:
            TranslateMessage(&message);
        }
    }

    bool Take(MSG const& message)
    {
        switch (message.message) {
        case WM_MOUSEMOVE:
            Point(message.pt);
            break;
        case WM_LBUTTONDOWN:
        case WM_RBUTTONDOWN:
            if (!Point(message.pt))
                ReleaseCapture();
            break;
        case WM_LBUTTONUP:
        case WM_RBUTTONUP:
            if (Point(message.pt))
                Choose();
            break;
        case WM_MOUSEWHEEL:
            mOpen.back()->Scroll(-GET_WHEEL_DELTA_WPARAM(message.wParam) * kItemHeight / 120);
            break;
        case WM_KEYDOWN:
        case WM_SYSKEYDOWN:
            TakeKey(message);
            break;
        case WM_CHAR:
        case WM_SYSCHAR:
            ChooseByLetter(static_cast<UINT>(message.wParam));
            break;
        }
        return IsInput(message);
    }

    HWND mOwner;
    std::vector<std::shared_ptr<OpenMenu>> mOpen; // each from an item of the one before
    UINT mCommand = 0;
};

} // namespace

LRESULT MenuProcedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto const window = FindWindow(handle);
    if (message != WM_PAINT)
        return DefWindowProcW(handle, message, wParam, lParam);
    Paint(*std::static_pointer_cast<OpenMenu>(window->control));
    return 0;
}

} // namespace platform

using namespace platform;

BOOL TrackPopupMenu(HMENU menu, UINT flags, int x, int y, int, HWND owner, RECT const*)
{
    return static_cast<BOOL>(MenuLoop(owner).Run(menu, {x, y}, {x, y, x, y}, flags | TPM_VERTICAL));
}

BOOL TrackPopupMenuEx(HMENU menu, UINT flags, int x, int y, HWND owner, TPMPARAMS* parameters)
{
    if (!parameters)
        return TrackPopupMenu(menu, flags, x, y, 0, owner, nullptr);
    return static_cast<BOOL>(MenuLoop(owner).Run(menu, {x, y}, parameters->rcExclude, flags));
}
