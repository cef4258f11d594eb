/*
 * Drives one tracking tooltip through raw window messages and checks that its text wraps, that no
 * text makes it outgrow the screen, and that showing it takes neither activation nor clicks from
 * its owner.
 */
#include "WindowTest.h"

#include "platform/base/rects.h"

namespace {

using platform::GetHeight;
using platform::GetWidth;

TEST_F(WindowTest, AToolTipFitsItsTextAndTakesNothingAway)
{
    auto* const main = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, 400, 300});
    auto* const tip = CreateWindowExW(WS_EX_TOPMOST, L"tooltips_class32", nullptr,
        WS_POPUP | TTS_NOPREFIX | TTS_ALWAYSTIP, 0, 0, CW_USEDEFAULT, CW_USEDEFAULT, main, nullptr,
        nullptr, nullptr);
    wchar_t text[] = L"Several words that make a rather long line";
    TOOLINFOW info = {
        64, TTF_IDISHWND | TTF_TRACK | TTF_ABSOLUTE, main, 0, {}, nullptr, text, 0, nullptr};
    auto const getBounds = [=] {
        RECT bounds;
        GetWindowRect(tip, &bounds);
        return bounds;
    };

    EXPECT_TRUE(SendMessageW(tip, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&info)));
    auto const inOneLine = getBounds();
    SendMessageW(tip, TTM_SETMAXTIPWIDTH, 0, 100);
    EXPECT_LE(GetWidth(getBounds()), 120);
    EXPECT_GT(GetHeight(getBounds()), GetHeight(inOneLine));

    // The w's offer no place to break and strain the width, while 20,000 line breaks strain the
    // height.
    for (auto const character : {L'w', L'\n'}) {
        std::wstring longest(20'000, character);
        // The tip is given a pointer into a string that ends with this round, so info must point
        // to text again before it is next sent.
        info.lpszText = longest.data();
        SendMessageW(tip, TTM_SETMAXTIPWIDTH, 0, 0);
        SendMessageW(tip, TTM_UPDATETIPTEXTW, 0, reinterpret_cast<LPARAM>(&info));
        EXPECT_LE(GetWidth(getBounds()), 1920) << "as the screen";
        EXPECT_LE(GetHeight(getBounds()), 1040);
    }

    info.lpszText = text;
    SendMessageW(tip, TTM_UPDATETIPTEXTW, 0, reinterpret_cast<LPARAM>(&info));
    SendMessageW(tip, TTM_TRACKPOSITION, 0, MAKELPARAM(50, 60));
    SendMessageW(tip, TTM_TRACKACTIVATE, TRUE, reinterpret_cast<LPARAM>(&info));
    EXPECT_TRUE(IsWindowVisible(tip));
    EXPECT_EQ(GetActiveWindow(), main);
    // The point lies 5 pixels inside the tip's corner at (50, 60), yet the window found is the one
    // below.
    EXPECT_EQ(WindowFromPoint({55, 65}), main);
    EXPECT_EQ(getBounds().left, 50);
    EXPECT_EQ(desk.GetScreenshot(tip).width, GetWidth(getBounds()));

    DestroyWindow(main);
    EXPECT_FALSE(IsWindow(tip));
}

} // namespace
