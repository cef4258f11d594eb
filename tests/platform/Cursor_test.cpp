#include "WindowTest.h"

namespace {

class CursorTest : public WindowTest {
protected:
    // A picture of 2 x 1: half see-through red, and nothing
    static HCURSOR MakeCursor()
    {
        BITMAPINFO info = {};
        info.bmiHeader.biWidth = 2;
        info.bmiHeader.biHeight = -1;
        info.bmiHeader.biPlanes = 1;
        info.bmiHeader.biBitCount = 32;
        void* bits = nullptr;
        ICONINFO icon = {FALSE, 1, 0, CreateBitmap(2, 1, 1, 1, nullptr),
            CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0)};
        static_cast<DWORD*>(bits)[0] = 0x80FF0000;
        auto* const cursor = CreateIconIndirect(&icon);
        DeleteObject(icon.hbmMask);
        DeleteObject(icon.hbmColor);
        return cursor;
    }
};

TEST_F(CursorTest, TheSystemKeepsItsOwn)
{
    auto* const arrow = LoadCursorW(nullptr, IDC_ARROW);
    EXPECT_EQ(LoadCursorW(nullptr, IDC_ARROW), arrow);
    SetCursor(arrow);
    EXPECT_EQ(SetCursor(LoadCursorW(nullptr, IDC_WAIT)), arrow);
    EXPECT_EQ(GetCursor(), LoadCursorW(nullptr, IDC_WAIT));
    DestroyCursor(arrow);
    ICONINFO info;
    EXPECT_TRUE(GetIconInfo(arrow, &info));
    BITMAP mask;
    EXPECT_TRUE(GetObjectW(info.hbmMask, sizeof mask, &mask));
    EXPECT_EQ(mask.bmHeight, 64); // two pictures in one, since there are no colours
    DeleteObject(info.hbmMask);
}

TEST_F(CursorTest, ThePointerLooksAsItsPlaceWants)
{
    auto* const main = Make(
        "main", WS_CAPTION | WS_THICKFRAME | WS_VISIBLE | WS_CLIPCHILDREN, {100, 100, 400, 300});
    CreateWindowExW(
        0, L"EDIT", nullptr, WS_CHILD | WS_VISIBLE, 0, 0, 50, 50, main, nullptr, nullptr, nullptr);
    struct {
        char const* name;
        POINT position;
        LPCWSTR cursor;
    } const cases[] = {
        {"left edge", {101, 200}, IDC_SIZEWE},
        {"corner", {399, 299}, IDC_SIZENWSE},
        {"title", {200, 115}, IDC_ARROW},
        {"text", {120, 140}, IDC_IBEAM},
        {"a window that does not care", {200, 200}, IDC_IBEAM},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        desk.MoveTo(c.position);
        EXPECT_EQ(GetCursor(), LoadCursorW(nullptr, c.cursor));
    }
}

TEST_F(CursorTest, IsShownAsOftenAsItWasHidden)
{
    CURSORINFO info = {sizeof info, 0, nullptr, {}};
    ShowCursor(FALSE);
    ShowCursor(FALSE);
    ShowCursor(TRUE);
    EXPECT_TRUE(GetCursorInfo(&info));
    EXPECT_EQ(info.flags, 0u);
    EXPECT_EQ(ShowCursor(TRUE), 0);
    EXPECT_TRUE(GetCursorInfo(&info));
    EXPECT_EQ(info.flags, CURSOR_SHOWING);
}

TEST_F(CursorTest, PicturesOutliveTheirBitmapsAndAreDrawnWithTheirAlpha)
{
    auto* const cursor = MakeCursor();
    ICONINFO info;
    ASSERT_TRUE(GetIconInfo(cursor, &info));
    EXPECT_EQ(info.xHotspot, 1u);
    DeleteObject(info.hbmMask);
    DeleteObject(info.hbmColor);

    auto* const window = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, 10, 10});
    On("main", WM_PAINT, [=](HWND, WPARAM, LPARAM) {
        PAINTSTRUCT paint;
        auto* const dc = BeginPaint(window, &paint);
        PatBlt(dc, 0, 0, 10, 10, WHITENESS);
        DrawIconEx(dc, 3, 2, cursor, 0, 0, 0, nullptr, 3);
        EndPaint(window, &paint);
        return 0;
    });
    auto const shot = desk.GetScreenshot(window);
    EXPECT_EQ(shot.At(3, 2), 0xFFFF7F7Fu);
    EXPECT_EQ(shot.At(4, 2), 0xFFFFFFFFu);

    EXPECT_TRUE(DestroyCursor(cursor));
    EXPECT_FALSE(GetIconInfo(cursor, &info));
}

} // namespace
