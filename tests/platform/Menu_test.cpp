#include "WindowTest.h"

#include "platform/base/rects.h"

namespace {

constexpr UINT kTrack = TPM_RETURNCMD | TPM_NONOTIFY;

class MenuTest : public WindowTest {
protected:
    ~MenuTest() override { DestroyMenu(menu); }

    static void Add(HMENU target, UINT command, wchar_t const* text, HMENU subMenu = nullptr)
    {
        MENUITEMINFOW info = {};
        info.cbSize = sizeof info;
        info.fMask = MIIM_ID | (text ? MIIM_STRING : 0) | (subMenu ? MIIM_SUBMENU : 0);
        info.wID = command;
        info.hSubMenu = subMenu;
        info.dwTypeData = const_cast<wchar_t*>(text);
        ASSERT_TRUE(InsertMenuItemW(target, UINT(-1), TRUE, &info));
    }

    static std::wstring GetText(HMENU from, UINT item, UINT flags)
    {
        std::wstring text(
            static_cast<std::size_t>(GetMenuStringW(from, item, nullptr, 0, flags)), L'\0');
        GetMenuStringW(from, item, text.data(), static_cast<int>(text.size()) + 1, flags);
        return text;
    }

    HWND main = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, 400, 300});
    HMENU menu = CreatePopupMenu();
    HMENU more = CreatePopupMenu();

    void SetUp() override
    {
        Add(menu, 1, L"&Open\tCtrl+O");
        Add(menu, 2, nullptr);
        Add(menu, 3, L"Sa&ve");
        Add(menu, 4, L"More", more);
        Add(more, 5, L"Send");
        Add(more, 6, L"Shred");
    }
};

TEST_F(MenuTest, ItemsAreFoundByPositionOrByCommandAlsoInSubMenus)
{
    EXPECT_EQ(GetMenuItemCount(menu), 4);
    EXPECT_EQ(GetText(menu, 0, MF_BYPOSITION), L"&Open\tCtrl+O");
    EXPECT_EQ(GetText(menu, 6, 0), L"Shred");
    EXPECT_EQ(GetMenuState(menu, 1, MF_BYPOSITION), MFT_SEPARATOR);
    EXPECT_EQ(GetMenuState(menu, 9, 0), UINT(-1));

    EnableMenuItem(menu, 5, MF_GRAYED | MF_DISABLED);
    CheckMenuItem(menu, 3, MF_CHECKED);
    CheckMenuRadioItem(menu, 5, 6, 6, 0);
    EXPECT_EQ(GetMenuState(more, 0, MF_BYPOSITION), MF_GRAYED | MF_DISABLED);
    EXPECT_EQ(GetMenuState(menu, 3, 0), MF_CHECKED);
    EXPECT_EQ(GetMenuState(menu, 6, 0), MF_CHECKED | MFT_RADIOCHECK);

    RemoveMenu(menu, 3, MF_BYPOSITION);
    EXPECT_EQ(GetMenuItemCount(more), 2);
    Add(menu, 4, L"More", more);
    DeleteMenu(menu, 4, 0);
    EXPECT_EQ(GetMenuItemCount(more), -1);
}

TEST_F(MenuTest, AChoiceIsMadeWithKeysOrThePointer)
{
    EnableMenuItem(menu, 3, MF_GRAYED | MF_DISABLED);
    struct {
        char const* name;
        std::vector<int> keys;
        int chosen;
    } const cases[] = {
        {"first item", {VK_DOWN, VK_RETURN}, 1},
        {"around the end, into the sub-menu", {VK_UP, VK_RIGHT, VK_RETURN}, 5},
        {"past the separator, on a disabled item", {VK_DOWN, VK_DOWN, VK_RETURN, VK_ESCAPE}, 0},
        {"by a marked letter", {'O'}, 1},
        {"by first letters", {'M', 'S', VK_RETURN}, 6},
        {"out of the sub-menu and of the menu", {'M', VK_ESCAPE, VK_ESCAPE}, 0},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        for (int const key : c.keys)
            desk.Later([=] { desk.Press(key); });
        EXPECT_EQ(TrackPopupMenu(menu, kTrack, 50, 50, 0, main, nullptr), c.chosen);
    }

    desk.Later([&] { desk.Press(VK_LBUTTON); }); // outside
    EXPECT_EQ(TrackPopupMenu(menu, kTrack, 50, 50, 0, main, nullptr), 0);

    desk.Later([&] { desk.MoveTo({70, 65}); });
    desk.Later([&] { desk.Press(VK_LBUTTON); });
    EXPECT_EQ(TrackPopupMenu(menu, kTrack, 50, 50, 0, main, nullptr), 1);
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(MenuTest, TheProgramGoesOnMeanwhile)
{
    SetTimer(main, 1, 10, nullptr);
    On("main", WM_TIMER, [&](HWND, WPARAM, LPARAM) { return DestroyWindow(main); });
    EXPECT_EQ(TrackPopupMenu(menu, kTrack, 50, 50, 0, main, nullptr), 0);

    main = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, 400, 300});
    PostQuitMessage(7);
    EXPECT_EQ(TrackPopupMenu(menu, kTrack, 50, 50, 0, main, nullptr), 0);
    MSG message;
    EXPECT_FALSE(GetMessageW(&message, nullptr, 0, 0));
    EXPECT_EQ(message.wParam, 7u);
}

TEST_F(MenuTest, ADoubledAmpersandShowsAsOneAlsoInAShortcut)
{
    auto const getPixels = [&](wchar_t const* text) {
        HMENU const single = CreatePopupMenu();
        Add(single, 1, text);
        std::vector<std::uint32_t> pixels;
        desk.Later([&] {
            pixels = desk.GetScreenshot(GetTopWindow(nullptr)).pixels;
            desk.Press(VK_ESCAPE);
        });
        TrackPopupMenu(single, kTrack, 50, 50, 0, main, nullptr);
        DestroyMenu(single);
        return pixels;
    };
    EXPECT_EQ(getPixels(L"Save && Go\tCtrl+&&"), getPixels(L"Save && Go\tCtrl+&"));
}

TEST_F(MenuTest, AMenuNeverCoversWhatItBelongsTo)
{
    struct {
        char const* side;
        RECT button;
        UINT flags;
    } const cases[] = {
        {"below", {100, 100, 180, 120}, TPM_VERTICAL},
        {"above", {100, 1000, 180, 1020}, TPM_VERTICAL}, // no room at the bottom of the screen
        {"on the right", {100, 100, 180, 120}, 0},
        {"on the left", {1800, 100, 1900, 120}, 0},
    };
    for (auto const& c : cases) {
        RECT place = {};
        desk.Later([&] {
            GetWindowRect(GetTopWindow(nullptr), &place);
            desk.Press(VK_ESCAPE);
        });
        TPMPARAMS parameters = {sizeof parameters, c.button};
        bool const isVertical = c.flags & TPM_VERTICAL;
        TrackPopupMenuEx(menu, kTrack | c.flags, isVertical ? c.button.left : c.button.right,
            isVertical ? c.button.bottom : c.button.top, main, &parameters);
        EXPECT_STREQ(place.top >= c.button.bottom ? "below"
                : place.bottom <= c.button.top    ? "above"
                : place.left >= c.button.right    ? "on the right"
                : place.right <= c.button.left    ? "on the left"
                                                  : "over it",
            c.side);
    }
}

} // namespace
