/*
 * Checks which parts of windows are asked to paint, in which order, and what then shows on the
 * screen. The fixture's Make gives each window a WM_PAINT handler that notes its name and the
 * invalid area, and PopPainted runs the desktop and hands over these notes. Later tests replace
 * the handler or compare screenshots instead, among them those for layered windows.
 */
#include "WindowTest.h"

#include "platform/base/rects.h"

namespace {

using platform::AreSame;

class PaintTest : public WindowTest {
protected:
    // Hides the Make of WindowTest, adds WS_VISIBLE and notes each painting as "name left,top
    // widthxheight" in the window's own coordinates.
    HWND Make(std::string const& name, DWORD style, RECT const& bounds, HWND parent = nullptr)
    {
        auto* const window = WindowTest::Make(name, style | WS_VISIBLE, bounds, parent);
        On(name, WM_PAINT, [=](HWND, WPARAM, LPARAM) {
            PAINTSTRUCT paint;
            // This pair makes the area valid again. Without it WM_PAINT would come again and
            // again, and Run would find no end.
            BeginPaint(window, &paint);
            EndPaint(window, &paint);
            auto const& area = paint.rcPaint;
            mPainted.push_back(name + " " + std::to_string(area.left) + ","
                + std::to_string(area.top) + " " + std::to_string(platform::GetWidth(area)) + "x"
                + std::to_string(platform::GetHeight(area)));
            return 0;
        });
        return window;
    }

    Heard PopPainted()
    {
        desk.Run();
        return std::exchange(mPainted, {});
    }

private:
    Heard mPainted;
};

TEST_F(PaintTest, OnlyWhatIsInvalidIsPainted)
{
    auto* const main = Make("main", WS_POPUP | WS_CLIPCHILDREN, {0, 0, 200, 100});
    auto* const box = Make("box", WS_CHILD, {50, 50, 100, 100}, main);
    EXPECT_EQ(PopPainted(), (Heard{"main 0,0 200x100", "box 0,0 50x50"}));

    RECT const small = {40, 40, 60, 60};
    InvalidateRect(main, &small, FALSE);
    EXPECT_EQ(PopPainted(), Heard{"main 40,40 20x20"}); // the child is cut out

    // Now the parent paints over its child, which has to repair the overlap: 50 to 60 on the
    // screen is 0 to 10 in the box.
    SetWindowLongW(main, GWL_STYLE, GetWindowLongW(main, GWL_STYLE) & ~WS_CLIPCHILDREN);
    InvalidateRect(main, &small, FALSE);
    EXPECT_EQ(PopPainted(), (Heard{"main 40,40 20x20", "box 0,0 10x10"})); // painted over

    RECT const outside = {300, 0, 400, 100};
    InvalidateRect(main, &outside, FALSE);
    ShowWindow(box, SW_HIDE);
    // Drops the repainting of main where the box has been. A hidden window then gets no painting
    // of its own.
    PopPainted();
    InvalidateRect(box, nullptr, FALSE);
    EXPECT_EQ(PopPainted(), Heard{});
}

TEST_F(PaintTest, AParentThatPaintsAllTheTimeHoldsNoChildUp)
{
    auto* const main = Make("main", WS_POPUP | WS_CLIPCHILDREN, {0, 0, 200, 100});
    auto* const box = Make("box", WS_CHILD, {50, 50, 100, 100}, main);
    desk.Run();
    int turns = 0, turnOfBox = 0;
    auto const paint = [&](HWND window, WPARAM, LPARAM) {
        PAINTSTRUCT painting;
        BeginPaint(window, &painting);
        EndPaint(window, &painting);
        // Notes how often the parent had painted before the box had its turn: once, not a hundred
        // times. The limit below lets Run come to an end.
        if (window == box)
            turnOfBox = turns;
        else if (++turns < 100)
            InvalidateRect(main, nullptr, FALSE);
        return 0;
    };
    On("main", WM_PAINT, paint);
    On("box", WM_PAINT, paint);
    InvalidateRect(main, nullptr, FALSE);
    InvalidateRect(box, nullptr, FALSE);
    desk.Run();
    EXPECT_EQ(turnOfBox, 1);
    EXPECT_EQ(turns, 100);
}

TEST_F(PaintTest, AWindowMayMoveToASmallerOneWhileItPaints)
{
    auto* const wide = Make("wide", WS_POPUP, {0, 0, 400, 50});
    auto* const narrow = Make("narrow", WS_POPUP, {0, 100, 100, 150});
    auto* const box = Make("box", WS_CHILD, {300, 0, 350, 50}, wide);
    desk.Run();
    // The box lies 300 pixels from the left when its canvas is taken, but its new parent is only
    // 100 wide. Releasing the canvas must not draw beyond that or widen it.
    auto* const dc = GetDC(box);
    SetParent(box, narrow);
    ReleaseDC(box, dc);
    EXPECT_EQ(desk.GetScreenshot(narrow).width, 100);
}

TEST_F(PaintTest, AMessageThatNamesNoCanvasPaintsNothing)
{
    auto* const main = Make("main", WS_POPUP, {0, 0, 200, 100});
    std::vector windows = {main};
    for (auto* const type : {L"EDIT", L"tooltips_class32", L"#32770", L"#32768"})
        windows.push_back(CreateWindowExW(
            0, type, L"", WS_POPUP, 0, 0, 100, 50, main, nullptr, nullptr, nullptr));
    // A handle whose canvas no longer exists. With null and a window handle it makes three values
    // that name no canvas; the test passes if every window survives them.
    auto* const gone = CreateCompatibleDC(nullptr);
    DeleteDC(gone);
    for (auto* const window : windows) {
        for (UINT const message : {WM_ERASEBKGND, WM_PRINTCLIENT, WM_CTLCOLOREDIT, WM_PAINT}) {
            for (void* const canvas : std::initializer_list<void*>{nullptr, gone, main})
                SendMessageW(window, message, reinterpret_cast<WPARAM>(canvas), 0);
        }
    }
}

TEST_F(PaintTest, OneColourMayShowWhatLiesBehind)
{
    auto* const window = Make("window", WS_POPUP, {0, 0, 2, 1});
    SetWindowLongW(window, GWL_EXSTYLE, WS_EX_LAYERED);
    // White pixels become fully transparent, 0, while the black one beside them stays opaque.
    EXPECT_TRUE(SetLayeredWindowAttributes(window, 0xFFFFFF, 0, LWA_COLORKEY));
    desk.Run();
    auto* const dc = GetDC(window);
    PatBlt(dc, 0, 0, 1, 1, WHITENESS);
    ReleaseDC(window, dc);
    EXPECT_EQ(desk.GetScreenshot(window).pixels, (std::vector<DWORD>{0, 0xFF000000}));
}

TEST_F(PaintTest, ALayeredWindowShowsItsPictureWithAlpha)
{
    auto* const splash = Make("splash", WS_POPUP, {0, 0, 10, 10});
    SetWindowLongW(splash, GWL_EXSTYLE, WS_EX_LAYERED);

    // The negative height puts the top row first, so the pixels below are in reading order.
    BITMAPINFO info = {{sizeof(BITMAPINFOHEADER), 2, -2, 1, 32, BI_RGB, 0, 0, 0, 0, 0}, {}};
    void* bits = nullptr;
    auto* const bitmap = CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
    // Colours are already multiplied by their alpha: 0x80800000 is pure red at half strength.
    DWORD const pixels[] = {0, 0x80800000, 0xFF00FF00, 0x01000001};
    std::copy(std::begin(pixels), std::end(pixels), static_cast<DWORD*>(bits));
    auto* const dc = CreateCompatibleDC(nullptr);
    SelectObject(dc, bitmap);

    POINT position = {50, 60}, start = {0, 0};
    SIZE size = {2, 2};
    BLENDFUNCTION blend = {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA};
    EXPECT_TRUE(
        UpdateLayeredWindow(splash, nullptr, &position, &size, dc, &start, 0, &blend, ULW_ALPHA));
    auto* const painting = GetDC(splash);
    // Painting into the window afterwards must not replace the picture it was given.
    PatBlt(painting, 0, 0, 2, 2, WHITENESS);
    ReleaseDC(splash, painting);
    auto const shown = desk.GetScreenshot(splash);
    EXPECT_EQ(shown.pixels, std::vector<DWORD>(std::begin(pixels), std::end(pixels)));
    RECT bounds;
    GetWindowRect(splash, &bounds);
    // The call also moves and resizes the window, from 10x10 to the picture's 2x2 at 50,60.
    EXPECT_TRUE(AreSame(bounds, {50, 60, 52, 62}));
    // First the canvas, since a bitmap cannot be deleted while it is selected into one.
    DeleteDC(dc);
    DeleteObject(bitmap);
}

} // namespace
