// The loop in which the user chooses from open menus.

#include "platform/accessibility/window_object.h"
#include "platform/user/open_menu.h"
#include "zylui/platform/base/translation.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <optional>

namespace platform {
namespace {

constexpr auto kNone = OpenMenu::kNone;
constexpr int kWheelStep = 22; // units, as high as an item
constexpr UINT_PTR kScrollTimer = 1;
constexpr UINT kScrollInterval = 50; // milliseconds for each step
constexpr UINT_PTR kRestTimer = 2;
constexpr UINT kRest = 150; // milliseconds, after which a hand has stopped

std::weak_ptr<OpenMenu> usedBar; // whose menus the user looks through
std::vector<class MenuLoop*> runningLoops;

// A window's own menu
HMENU MakeOwnMenu(Window const& window)
{
    struct {
        std::wstring text;
        UINT command;
        bool possible;
    } const kCommands[] = {
        {GetText("$$$/platform/menus/Restore=&Restore"), SC_RESTORE, window.Is(WS_MAXIMIZE)},
        {GetText("$$$/platform/menus/Minimize=Mi&nimize"), SC_MINIMIZE, window.Is(WS_MINIMIZEBOX)},
        {GetText("$$$/platform/menus/Maximize=Ma&ximize"), SC_MAXIMIZE,
            window.Is(WS_MAXIMIZEBOX) && !window.Is(WS_MAXIMIZE)},
        {GetText("$$$/platform/menus/Close=&Close") + L"\tAlt+F4", SC_CLOSE, true},
    };
    auto const menu = std::make_shared<Menu>();
    for (auto const& [text, command, possible] : kCommands) {
        MenuItem item;
        item.text = text;
        item.command = command;
        item.state = possible ? 0 : MF_GRAYED;
        menu->items.push_back(item);
    }
    return MakeHandle<HMENU>(menu);
}

// Beside the rectangle that must stay in sight: below or above it first, or to its right or left.
// What has no room there lies over it, on the same screen.
RECT FindPlace(SIZE size, POINT anchor, RECT const& inSight, UINT flags)
{
    auto const work = GetWorkArea(inSight);
    size.cy = std::min(size.cy, GetHeight(work));

    int const x = std::max(std::min(anchor.x, work.right - size.cx), work.left);
    int const y = std::max(std::min(anchor.y, work.bottom - size.cy), work.top);
    std::array<POINT, 4> corners = {
        {{x, std::max(anchor.y, inSight.bottom)}, {x, inSight.top - size.cy},
            {std::max(anchor.x, inSight.right), y}, {inSight.left - size.cx, y}}};
    if (!(flags & TPM_VERTICAL)) {
        std::rotate(corners.begin(), corners.begin() + 2, corners.end());
        if (flags & TPM_RIGHTALIGN)
            std::swap(corners[0], corners[1]);
    }
    for (auto const& corner : corners) {
        auto const place = MakeRect(corner, size);
        if (AreSame(Intersect(place, work), place))
            return place;
    }
    return MakeRect({x, y}, size);
}

// From a place to what lies beside it, such as a sub-menu
LONG GetGap(POINT place, RECT const& target)
{
    return std::max(target.left - place.x, place.x - target.right);
}

// Whether a hand that comes from there may be going to any part of the target. Hands are not exact.
bool IsOnWay(POINT from, POINT place, RECT const& target)
{
    constexpr int kTolerance = 11; // units above and below

    double const whole = std::max(GetGap(from, target), LONG{1});
    auto const done = std::clamp(1 - GetGap(place, target) / whole, 0.0, 1.0);
    auto const getEdge = [&](LONG edge) { return from.y + (edge - from.y) * done; };
    int const tolerance = ToPixels(kTolerance);
    return place.y >= getEdge(target.top) - tolerance
        && place.y <= getEdge(target.bottom) + tolerance;
}

class MenuLoop {
public:
    explicit MenuLoop(HWND owner)
        : mOwner(owner)
    {
        if (auto const window = FindWindow(owner))
            mLook = GetFrameLook(GetTopLevel(*window));
        mBelongsToUsable = IsOwnerUsable();
    }
    ~MenuLoop() { CloseBehind(0); }

    void BeginWith(std::shared_ptr<OpenMenu> const& bar, std::size_t index)
    {
        mOpen.push_back(bar);
        bar->Highlight(index);
    }

    // Answers the menu's window, null where there is nothing to choose.
    HWND Open(HMENU handle, POINT anchor, RECT const& inSight, UINT flags)
    {
        auto const menu = Find<Menu>(handle);
        if (!menu || menu->items.empty())
            return nullptr;
        auto const open = std::make_shared<OpenMenu>(*menu, mLook);
        if (!mOpen.empty())
            open->showsLetters = mOpen.back()->showsLetters;
        open->FitInto(GetSize(GetWorkArea(inSight)));
        if (flags & TPM_RIGHTALIGN)
            anchor.x -= open->size.cx;
        auto const place = FindPlace(open->size, anchor, inSight, flags);
        open->window = CreateWindowExW(WS_EX_NOACTIVATE | WS_EX_TOPMOST, kMenuClass, nullptr,
            WS_POPUP, place.left, place.top, GetWidth(place), GetHeight(place), mOwner, nullptr,
            nullptr, nullptr);
        if (!open->window)
            return nullptr; // its owner is gone
        FindWindow(open->window)->control = open;
        ShowWindow(open->window, SW_SHOWNA);
        if (open->HasArrows())
            SetTimer(open->window, kScrollTimer, kScrollInterval, nullptr);
        if (mOpen.empty()) // else the item has the keys from which it opened
            NotifyWinEvent(EVENT_OBJECT_FOCUS, open->window, OBJID_CLIENT, CHILDID_SELF);
        mOpen.push_back(open);
        open->BeginWithCurrent();
        return open->window;
    }

    bool OpenSubMenu()
    {
        auto const& menu = *mOpen.back();
        if (menu.highlighted == kNone)
            return false;
        auto const& item = menu.items[menu.highlighted].item;
        if (!item.subMenu || IsDisabled(item))
            return false;
        auto const row = menu.GetPlace(menu.highlighted);
        mLooksThroughBar |= menu.isBar;
        return menu.isBar ? Open(item.subMenu, {row.left, row.bottom}, row, TPM_VERTICAL)
                          : Open(item.subMenu, {row.right, row.top - menu.edge}, row,
                              GoesLeft() ? TPM_RIGHTALIGN : 0);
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
        if (!EnterSubMenu() && !item.subMenu && !IsDisabled(item)) {
            mCommand = item.command;
            ReleaseCapture();
        }
    }

    // The command chosen, 0 for none. The window gets the capture.
    UINT Run(HWND handle)
    {
        mFollowed = handle;
        runningLoops.push_back(this);
        if (auto const window = FindWindow(handle); window && !mCommand)
            FollowPointer(*window, [this](MSG const& message) { return Handle(message); });
        runningLoops.pop_back();
        return mCommand;
    }

    // Its menus go at once. The loop ends when those that began within it have.
    bool End()
    {
        bool const isOpen = !mOpen.empty();
        CloseBehind(0);
        if (isOpen && GetCapture() == mFollowed)
            ReleaseCapture();
        return isOpen;
    }

private:
    bool IsOwnerUsable() const
    {
        auto const window = FindWindow(mOwner);
        return window && IsWindowVisible(mOwner) && MayHaveFocus(*window);
    }

    // Whether the last menu had room only there. Elsewhere the next one would cover the others.
    bool GoesLeft() const
    {
        auto const count = mOpen.size();
        return count > 1 && !mOpen[count - 2]->isBar
            && mOpen[count - 1]->GetBounds().left < mOpen[count - 2]->GetBounds().left;
    }

    void CloseBehind(std::size_t count)
    {
        while (mOpen.size() > count) {
            mOpen.back()->Close();
            mOpen.pop_back();
        }
    }

    // By as much as belongs to the time that the pointer has rested on an arrow
    void ScrollByArrow(DWORD now)
    {
        auto const steps = static_cast<int>((now - mScrolledAt) / kScrollInterval);
        mScrolledAt += static_cast<DWORD>(steps) * kScrollInterval;
        for (auto const& menu : mOpen) {
            int const direction = mPointer ? menu->GetArrowAt(*mPointer) : 0;
            if (direction && steps)
                menu->Scroll(direction * steps * ToPixels(kWheelStep));
        }
    }

    // Of the menu under the pointer, or that of none
    std::size_t FindLevelAt(POINT screen) const
    {
        auto level = mOpen.size();
        while (level > 0 && !Contains(mOpen[level - 1]->GetBounds(), screen))
            --level;
        return level - 1;
    }

    // The straight way to a sub-menu leads over other items. It ends where the hand turns or rests.
    bool IsOnWayToSubMenu(MSG const& move)
    {
        constexpr int kStep = 5; // units, which show where a hand goes
        constexpr int kTremble = 2;

        auto const way = move.pt - mSteppedTo;
        bool const isStep = std::max(std::abs(way.x), std::abs(way.y)) >= ToPixels(kStep);
        auto const before = isStep ? std::exchange(mSteppedTo, move.pt) : mSteppedTo;
        auto const subMenu = FindLevelAt(move.pt) + 1;
        if (subMenu == 0 || subMenu >= mOpen.size() || mOpen[subMenu - 1]->isBar)
            return false;
        auto const& menu = *mOpen[subMenu - 1];
        bool const isOnItem = menu.FindAt(move.pt) == menu.highlighted;
        if (isOnItem)
            mLeftItemAt = move.pt;
        if (isStep || isOnItem)
            mSteppedAt = move.time;
        auto const& target = *mOpen[subMenu];
        auto const bounds = target.GetBounds();
        bool const turns = isStep
            && (GetGap(move.pt, bounds) > GetGap(before, bounds) + ToPixels(kTremble)
                || !IsOnWay(mLeftItemAt, move.pt, bounds));
        auto const rest = move.time - mSteppedAt;
        if (isOnItem || rest >= kRest || turns)
            return false;
        SetTimer(target.window, kRestTimer, kRest - rest, nullptr);
        return true;
    }

    // False when the pointer is over none of the menus.
    bool Point(POINT screen)
    {
        auto const level = FindLevelAt(screen);
        if (level == kNone)
            return false;
        auto& menu = *mOpen[level];
        auto const index = menu.FindAt(screen);
        bool const isBesideItems = index == kNone && !menu.GetArrowAt(screen);
        if (index != menu.highlighted && !(isBesideItems && level + 1 < mOpen.size())) {
            CloseBehind(level + 1);
            menu.Highlight(index);
            if (!menu.isBar || mLooksThroughBar)
                OpenSubMenu();
        }
        return true;
    }

    // Over a menu that shows all of its items it is meant for the one that opened last.
    void TurnWheel(MSG const& message)
    {
        auto const level = FindLevelAt(message.pt);
        bool const isLong = level != kNone && mOpen[level]->HasArrows();
        auto& menu = isLong ? *mOpen[level] : *mOpen.back();
        menu.Scroll(-GET_WHEEL_DELTA_WPARAM(message.wParam) * ToPixels(kWheelStep) / 120);
        Point(message.pt);
    }

    // As if nothing had been highlighted
    void GoToEnd(int direction)
    {
        mOpen.back()->highlighted = kNone;
        Step(-direction);
    }

    bool EnterSubMenu()
    {
        bool const isOpen = OpenSubMenu();
        if (isOpen)
            GoToEnd(-1); // also where a long one shows its current item
        return isOpen;
    }

    // A letter that several items share goes from one to the next.
    bool ChooseByLetter(UINT letter)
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
        return matches > 0;
    }

    // Once one menu of the bar was open, each next one opens, also behind a title without a menu.
    void StepAlongBar(int direction)
    {
        if (!mOpen[0]->isBar)
            return;
        CloseBehind(1);
        Step(direction);
        if (mLooksThroughBar)
            EnterSubMenu();
    }

    // A finger comes to a place only to press there, and opens no menu before that.
    static bool IsBeforeTouch(MSG const& move)
    {
        return GetMessageExtraInfo() == kFromTouch && !(move.wParam & MK_LBUTTON);
    }

    // A second press on the title of an open menu
    bool ClosesBar(POINT screen) const
    {
        auto const& first = *mOpen[0];
        return first.isBar && mOpen.size() > 1 && first.FindAt(screen) == first.highlighted;
    }

    // Beside open menus it only closes them. Where no more than the bar waits for keys, people
    // mean what they press.
    void HandlePress(POINT screen)
    {
        bool const closesBar = ClosesBar(screen);
        if (!closesBar && Point(screen))
            return;
        if (!closesBar && mOpen.back()->isBar)
            PutInputBack();
        ReleaseCapture();
    }

    void HandleKey(MSG const& message)
    {
        bool const isBar = mOpen.back()->isBar;
        bool const isInSubMenu = mOpen.size() > (mOpen[0]->isBar ? 2 : 1);
        bool const isChoice = message.wParam == VK_RETURN || message.wParam == VK_F10;
        if (isChoice && message.lParam & kWasDown)
            return; // of the press that opened the menu
        switch (message.wParam) {
        case VK_DOWN:
        case VK_UP:
            if (isBar)
                EnterSubMenu(); // a title may be a command itself, which is not meant
            else
                Step(message.wParam == VK_DOWN ? 1 : -1);
            return;
        case VK_RIGHT:
            if (isBar || !EnterSubMenu())
                StepAlongBar(1);
            return;
        case VK_LEFT:
            return isInSubMenu ? CloseBehind(mOpen.size() - 1) : StepAlongBar(-1);
        case VK_HOME:
        case VK_PRIOR:
            return GoToEnd(-1);
        case VK_END:
        case VK_NEXT:
            return GoToEnd(1);
        case VK_ESCAPE:
            mLooksThroughBar &= isInSubMenu;
            if (mOpen.size() > 1)
                return CloseBehind(mOpen.size() - 1);
            [[fallthrough]];
        case VK_F10:
            ReleaseCapture();
            return;
        case VK_RETURN:
            return Choose();
        default:
            TranslateMessage(&message);
        }
    }

    bool Handle(MSG const& message)
    {
        if (mOpen.empty())
            return false;
        if (mBelongsToUsable && !IsOwnerUsable()) { // any more
            ReleaseCapture();
            return IsInput(message);
        }
        if (message.message == WM_TIMER || IsInput(message))
            ScrollByArrow(message.time);
        bool const isPointing = mPointer.has_value(); // else the press that opened the menu ends
        if (message.message == WM_MOUSEMOVE || message.message == WM_LBUTTONDOWN
            || message.message == WM_RBUTTONDOWN)
            mPointer = message.pt;
        else if (IsInput(message))
            mPointer.reset();
        switch (message.message) {
        case WM_MOUSEMOVE:
            if (!IsBeforeTouch(message) && !IsOnWayToSubMenu(message))
                Point(message.pt);
            break;
        case WM_TIMER:
            if (message.wParam == kRestTimer && FindOpenMenu(message.hwnd, OBJID_CLIENT)) {
                KillTimer(message.hwnd, kRestTimer);
                if (mPointer)
                    Point(*mPointer);
            }
            break;
        case WM_LBUTTONDOWN:
        case WM_RBUTTONDOWN:
            HandlePress(message.pt);
            break;
        case WM_LBUTTONUP:
        case WM_RBUTTONUP:
            if (isPointing && Point(message.pt))
                Choose();
            break;
        case WM_MOUSEWHEEL:
            TurnWheel(message);
            break;
        case WM_KEYDOWN:
        case WM_SYSKEYDOWN:
            if (!(message.lParam & kWasDown))
                mLastKey = message.wParam;
            HandleKey(message);
            break;
        case WM_SYSKEYUP:
            if (message.wParam == VK_MENU && mLastKey == VK_MENU) // alone, as who leaves a program
                ReleaseCapture();
            break;
        case WM_CHAR:
        case WM_SYSCHAR:
            if (!ChooseByLetter(static_cast<UINT>(message.wParam)))
                ChooseByLetter(GetKeyLetter(message.lParam)); // people may type in another script
            break;
        }
        return IsInput(message);
    }

    HWND mOwner;
    bool mBelongsToUsable = false; // menus may be opened over a disabled window, too
    FrameLook mLook = GetFrameLook(GetRoot());
    std::vector<std::shared_ptr<OpenMenu>> mOpen; // each from an item of the one before
    bool mLooksThroughBar = false;
    std::optional<POINT> mPointer; // none while people press keys, or after a click
    POINT mLeftItemAt = {0, 0}; // that has the sub-menu
    POINT mSteppedTo = {0, 0};
    DWORD mSteppedAt = 0;
    DWORD mScrolledAt = 0;
    WPARAM mLastKey = 0; // that went down
    UINT mCommand = 0;
    HWND mFollowed = nullptr; // has the capture
};

// The command chosen, 0 for none. When people have left since the press that asks for the menu, it
// would open behind their back and take the pointer from them.
BOOL Track(HWND owner, HMENU menu, POINT anchor, RECT const& inSight, UINT flags)
{
    if (IsPressLeft())
        return 0;
    MenuLoop loop(owner);
    auto* const window = loop.Open(menu, anchor, inSight, flags);
    return static_cast<BOOL>(loop.Run(window));
}

enum class OpenedBy { Nothing, Pointer, Key };

// `find` answers the item of the bar to begin with.
template <class Find> void UseBar(Window& window, Find const& find, OpenedBy opened)
{
    auto* const ownMenu = window.Is(WS_SYSMENU) ? MakeOwnMenu(window) : nullptr;
    auto const bar = std::make_shared<OpenMenu>(window, ownMenu);
    auto const first = find(*bar);
    if (first < bar->items.size() && !bar->IsSeparator(first)) {
        usedBar = bar;
        bar->showsLetters |= opened != OpenedBy::Pointer;
        auto* const handle = window.handle;
        MenuLoop loop(handle);
        loop.BeginWith(bar, first);
        if (opened == OpenedBy::Pointer)
            loop.OpenSubMenu();
        else if (opened == OpenedBy::Key)
            loop.Choose();
        if (auto const command = LOWORD(loop.Run(handle)))
            PostMessageW(handle, bar->highlighted == 0 ? WM_SYSCOMMAND : WM_COMMAND, command, 0);
    }
    DestroyMenu(ownMenu);
}

} // namespace

void OpenBarByKey(Window& window, UINT letters)
{
    UINT const letter = LOWORD(letters);
    auto const find = [=](OpenMenu const& bar) {
        if (letter == 0 || letter == L' ')
            return std::size_t{letter ? 0u : 1u};
        auto const end = bar.items.end();
        auto const findLetter = [&](UINT wanted) {
            return std::find_if(bar.items.begin(), end,
                [=](OpenItem const& each) { return each.text.GetLetter() == ToUpper(wanted); });
        };
        auto const found = findLetter(letter);
        return static_cast<std::size_t>(
            (found == end ? findLetter(HIWORD(letters)) : found) - bar.items.begin());
    };
    UseBar(window, find, letter ? OpenedBy::Key : OpenedBy::Nothing);
}

void PressBar(Window& window, POINT screen)
{
    UseBar(
        window, [=](OpenMenu const& bar) { return bar.FindAt(screen); }, OpenedBy::Pointer);
}

void DrawBar(Window const& window, cairo_t* cairo)
{
    auto const height = GetBarHeight(window);
    if (!height)
        return;
    auto const used = usedBar.lock();
    cairo_save(cairo);
    cairo_translate(cairo, window.client.left, window.client.top);
    cairo_rectangle(cairo, 0, -height, GetWidth(window.client), height);
    cairo_clip(cairo);
    if (used && used->window == window.handle)
        used->Draw(cairo);
    else
        OpenMenu(window, nullptr).Draw(cairo);
    cairo_restore(cairo);
}

OpenMenu* FindOpenMenu(HWND handle, LONG id)
{
    auto const bar = usedBar.lock();
    if (id == OBJID_MENU)
        return bar && bar->window == handle ? bar.get() : nullptr;
    auto const window = FindWindow(handle);
    bool const isMenu = window && window->type && window->type->procedure == MenuProcedure;
    return id == OBJID_CLIENT && isMenu ? static_cast<OpenMenu*>(window->control.get()) : nullptr;
}

LRESULT MenuProcedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto const window = FindWindow(handle);
    if (message != WM_PAINT || !window->control) // no menu is open in it
        return DefWindowProcW(handle, message, wParam, lParam);
    PAINTSTRUCT paint;
    auto const cairo = OpenCairo(BeginPaint(handle, &paint));
    std::static_pointer_cast<OpenMenu>(window->control)->Draw(cairo.get());
    EndPaint(handle, &paint);
    return 0;
}

} // namespace platform

using namespace platform;

BOOL TrackPopupMenu(HMENU menu, UINT flags, int x, int y, int, HWND owner, RECT const*)
{
    return Track(owner, menu, {x, y}, {x, y, x, y}, flags | TPM_VERTICAL);
}

BOOL TrackPopupMenuEx(HMENU menu, UINT flags, int x, int y, HWND owner, TPMPARAMS* parameters)
{
    if (!parameters)
        return TrackPopupMenu(menu, flags, x, y, 0, owner, nullptr);
    return Track(owner, menu, {x, y}, parameters->rcExclude, flags);
}

BOOL EndMenu()
{
    bool hasEnded = false;
    for (auto* const loop : runningLoops)
        hasEnded |= loop->End();
    return hasEnded;
}
