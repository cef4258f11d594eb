/*
 * Checks GDI calls against results worked out by hand. The drawing and copying tests paint through
 * the DC of a Sheet and read its memory back as text, so a failure prints as a picture. The region
 * tests let a window gather invalid rectangles and ask for its update region, after desk.Run() has
 * left that window with nothing to repaint. The last test draws on the desktop's DC and looks at
 * screenshots of the windows beneath.
 */
#include "WindowTest.h"

#include <gmock/gmock.h>

#include <array>

using ::testing::ElementsAre;

namespace {

// Both have a full top byte and GetText compares whole pixels, so a black whose top byte is 0
// would show as '?'.
constexpr DWORD kBlack = 0xFF000000;
constexpr DWORD kWhite = 0xFFFFFFFF;

// The sign of the height sets the order of rows: a positive one puts the bottom row first in
// memory, a negative one the top row, as Sheet needs for pixels[y * width + x].
BITMAPINFO Describe(int width, int height)
{
    BITMAPINFO info = {};
    info.bmiHeader.biSize = sizeof info.bmiHeader;
    info.bmiHeader.biWidth = width;
    info.bmiHeader.biHeight = height;
    info.bmiHeader.biPlanes = 1;
    info.bmiHeader.biBitCount = 32;
    return info;
}

// A DC in memory over a white picture, compared as text: '#' for black, '.' for white, else '?'.
class Sheet {
public:
    Sheet(int width, int height)
        : mWidth(width)
        , mHeight(height)
    {
        auto const info = Describe(width, -height);
        void* memory = nullptr;
        mBitmap = CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &memory, nullptr, 0);
        pixels = static_cast<DWORD*>(memory);
        SelectObject(dc, mBitmap);
        PatBlt(dc, 0, 0, width, height, WHITENESS);
    }
    // The DC goes first, since the bitmap is still selected in it and a selected bitmap cannot be
    // deleted.
    ~Sheet()
    {
        DeleteDC(dc);
        DeleteObject(mBitmap);
    }
    Sheet(Sheet const&) = delete;
    Sheet& operator=(Sheet const&) = delete;

    std::string GetText() const
    {
        std::string text;
        for (int i = 0; i < mWidth * mHeight; ++i) {
            // A line break before each row lets the expected raw strings begin on a line of their
            // own.
            if (i % mWidth == 0)
                text += '\n';
            text += pixels[i] == kBlack ? '#' : pixels[i] == kWhite ? '.' : '?';
        }
        return text;
    }

    HDC const dc = CreateCompatibleDC(nullptr);
    DWORD* pixels;

private:
    int mWidth, mHeight;
    HBITMAP mBitmap;
};

TEST(GdiObjectTest, SelectingAnswersWhatWasSelectedBefore)
{
    auto* const dc = CreateCompatibleDC(nullptr);
    auto* const other = CreateCompatibleDC(nullptr);
    auto* const bitmap = CreateCompatibleBitmap(dc, 4, 4);
    auto* const brush = CreateSolidBrush(0);

    // A new memory DC already holds a bitmap of its own. Selecting that one again later is what
    // takes the new bitmap out and frees it for another DC.
    auto* const firstBitmap = SelectObject(dc, bitmap);
    EXPECT_TRUE(firstBitmap);
    EXPECT_FALSE(SelectObject(other, bitmap)) << "it sits in one DC at a time";
    EXPECT_EQ(SelectObject(dc, firstBitmap), bitmap);
    EXPECT_TRUE(SelectObject(other, bitmap));

    auto* const firstBrush = SelectObject(dc, brush);
    EXPECT_TRUE(firstBrush);
    // Stock objects belong to the system: the call succeeds without effect, and the next line can
    // still select this brush.
    EXPECT_TRUE(DeleteObject(GetStockObject(NULL_BRUSH))) << "harmless";
    EXPECT_EQ(SelectObject(dc, GetStockObject(NULL_BRUSH)), brush);

    EXPECT_TRUE(DeleteObject(brush));
    EXPECT_FALSE(DeleteObject(brush));
    EXPECT_FALSE(SelectObject(dc, brush)) << "it is gone";
    DeleteDC(dc);
    EXPECT_FALSE(SelectObject(dc, firstBrush));

    // The bitmap is still selected here, and deleting the DC sets it free.
    DeleteDC(other);
    EXPECT_TRUE(SelectObject(CreateCompatibleDC(nullptr), bitmap)) << "its last DC is gone";
    DeleteObject(bitmap);
}

TEST(GdiDrawingTest, ShapesHaveHardEdges)
{
    Sheet sheet(9, 7);
    SelectObject(sheet.dc, GetStockObject(NULL_BRUSH));
    // Right and bottom lie outside the shape: 1 to 8 and 1 to 6 cover columns 1 to 7 and rows 1 to
    // 5.
    Rectangle(sheet.dc, 1, 1, 8, 6);
    EXPECT_EQ(sheet.GetText(), R"(
.........
.#######.
.#.....#.
.#.....#.
.#.....#.
.#######.
.........)");
}

// R2_NOTXORPEN stores the inverse of pen XOR ground. A black pen is all zero, which leaves the
// inverse of the ground, and inverting twice gives the first value back.
TEST(GdiDrawingTest, DrawingAnInvertingLineTwiceRemovesIt)
{
    Sheet sheet(9, 7);
    LOGBRUSH const black = {BS_SOLID, 0, 0};
    auto* const pen = ExtCreatePen(PS_GEOMETRIC | PS_SOLID, 3, &black, 0, nullptr);
    SelectObject(sheet.dc, pen);
    EXPECT_EQ(SetROP2(sheet.dc, R2_NOTXORPEN), R2_COPYPEN);
    sheet.pixels[3 * 9 + 4] = kBlack;

    auto const draw = [&] {
        MoveToEx(sheet.dc, 3, 3, nullptr);
        LineTo(sheet.dc, 5, 3);
        // With three points in one place the curve is a straight line down column 4. Being 3 wide
        // with a round end, it covers columns 3 to 5 of rows 0 and 1. The other line takes rows 2
        // to 4, so no pixel is inverted twice within one call.
        POINT const curve[] = {{4, -9}, {4, -9}, {4, -9}, {4, 0}};
        PolyBezier(sheet.dc, curve, 4);
    };
    draw();
    EXPECT_EQ(sheet.GetText(), R"(
...###...
...###...
..#####..
..##.##..
..#####..
.........
.........)");
    draw();
    EXPECT_EQ(sheet.GetText(), R"(
.........
.........
.........
....#....
.........
.........
.........)");
    DeleteObject(pen);
}

TEST(GdiDrawingTest, RestoringGivesClipAndToolsBack)
{
    Sheet sheet(6, 2);
    auto* const left = CreateRectRgn(-5, 0, 3, 2);
    EXPECT_EQ(SaveDC(sheet.dc), 1);
    EXPECT_EQ(SelectClipRgn(sheet.dc, left), SIMPLEREGION);
    DeleteObject(left); // the DC keeps a copy
    EXPECT_EQ(SaveDC(sheet.dc), 2);

    RECT box;
    EXPECT_EQ(GetClipBox(sheet.dc, &box), SIMPLEREGION);
    EXPECT_THAT((std::array{box.left, box.top, box.right, box.bottom}), ElementsAre(0, 0, 3, 2));
    SelectObject(sheet.dc, GetStockObject(NULL_BRUSH));
    Rectangle(sheet.dc, 0, 0, 6, 2);
    EXPECT_EQ(sheet.GetText(), "\n###...\n###...");

    EXPECT_FALSE(RestoreDC(sheet.dc, 3));
    // Goes back to before the clip was set and drops state 2 along with 1, which leaves nothing
    // for -1, the latest state.
    EXPECT_TRUE(RestoreDC(sheet.dc, 1));
    EXPECT_FALSE(RestoreDC(sheet.dc, -1)) << "the later state went with it";
    Rectangle(sheet.dc, 0, 0, 6, 2);
    EXPECT_EQ(sheet.GetText(), "\n######\n######");
}

TEST(GdiBitmapTest, CopyingStaysWithinBothPictures)
{
    Sheet source(3, 3);
    source.pixels[4] = kBlack;
    Sheet target(5, 4);
    // Pixels move by 2 columns and 0 rows, so (1, 1) lands on (3, 1). Column -1 has no source and
    // leaves column 1 of the target alone; of the 9 by 9 pixels asked for, 3 by 2 exist.
    EXPECT_TRUE(BitBlt(target.dc, 1, 1, 9, 9, source.dc, -1, 1, SRCCOPY));
    target.pixels[0] = kBlack;
    EXPECT_EQ(target.GetText(), R"(
#....
...#.
.....
.....)");

    // As when a content is scrolled
    EXPECT_TRUE(BitBlt(target.dc, 1, 1, 9, 9, target.dc, 0, 0, SRCCOPY));
    // (0, 0) went to (1, 1) and (3, 1) to (4, 2). Source and target overlap: copying in plain
    // order from the top left would read the new (1, 1) again and smear it down the diagonal.
    EXPECT_EQ(target.GetText(), R"(
#....
.#...
....#
.....)");
}

TEST(GdiBitmapTest, RowsOfASectionRunInTheWishedDirection)
{
    for (bool const fromTop : {true, false}) {
        auto info = Describe(2, fromTop ? -2 : 2);
        void* memory = nullptr;
        auto* const section = CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &memory, nullptr, 0);
        DWORD const pixels[] = {1, 2, 3, 4};
        std::memcpy(memory, pixels, sizeof pixels);

        std::array<DWORD, 4> read;
        // Reads from the top in both rounds. A section that starts at the bottom holds 1, 2 in its
        // lower row, so 3, 4 come first.
        info.bmiHeader.biHeight = -2;
        EXPECT_EQ(GetDIBits(nullptr, section, 0, 9, read.data(), &info, DIB_RGB_COLORS), 2);
        EXPECT_THAT(read, fromTop ? ElementsAre(1, 2, 3, 4) : ElementsAre(3, 4, 1, 2));

        BITMAP description;
        EXPECT_EQ(GetObjectW(section, sizeof description, &description), int{sizeof description});
        EXPECT_EQ(description.bmBits, memory);
        DeleteObject(section);
    }
}

TEST(GdiBitmapTest, OneBitForEachPixelIsBlackOrWhite)
{
    // Rows are padded to 2 bytes, so the second one starts at 0x80. The highest bit is the
    // leftmost pixel: 0x40 reads as 0, 1 and 0x80 as 1, 0, where 1 is white.
    BYTE const bits[] = {0x40, 0, 0x80, 0};
    auto* const bitmap = CreateBitmap(2, 2, 1, 1, bits);
    auto info = Describe(2, -2);
    std::array<DWORD, 4> read;
    EXPECT_EQ(GetDIBits(nullptr, bitmap, 0, 2, read.data(), &info, DIB_RGB_COLORS), 2);
    EXPECT_THAT(read, ElementsAre(0, 0xFFFFFF, 0xFFFFFF, 0));
    BITMAP description;
    GetObjectW(bitmap, sizeof description, &description);
    EXPECT_EQ(description.bmBitsPixel, 1);
    EXPECT_EQ(description.bmWidthBytes, 2);
    DeleteObject(bitmap);
}

TEST(GdiBitmapTest, ImpossibleSizesAreRefused)
{
    void* memory = nullptr;
    // The bare braces take their type from the first entry. The fourth size would need 2^62 bytes
    // at 4 a pixel, and the least int has no positive counterpart, so its sign cannot be turned.
    for (auto const& [width, height] : {std::pair(0, 1), {-1, 1}, {1, 0}, {1 << 30, 1 << 30},
             {1, std::numeric_limits<int>::min()}}) {
        auto const info = Describe(width, height);
        EXPECT_FALSE(CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &memory, nullptr, 0));
        EXPECT_FALSE(CreateCompatibleBitmap(nullptr, width, height));
    }
}

TEST(GdiTextTest, ExtentsFollowTextAndFont)
{
    auto* const dc = CreateCompatibleDC(nullptr);
    auto const measure = [&](wchar_t const* text) {
        SIZE size = {};
        EXPECT_TRUE(GetTextExtentPoint32W(dc, text, int(std::wcslen(text)), &size));
        return size;
    };
    auto const normal = measure(L"Open");
    EXPECT_GT(measure(L"Open ").cx, normal.cx) << "blanks at the end count";

    LOGFONTW font = {};
    font.lfHeight = -48;
    auto* const large = CreateFontIndirectW(&font);
    SelectObject(dc, large);
    EXPECT_GT(measure(L"Open").cx, 2 * normal.cx);
    EXPECT_GT(measure(L"Open").cy, 48) << "a negative height is that of the letters alone";
    DeleteDC(dc);
    DeleteObject(large);
}

class RegionTest : public WindowTest { };

TEST_F(RegionTest, DataComesInBandsFromTheTop)
{
    auto* const window = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, 100, 100});
    desk.Run();
    for (RECT const& part : {RECT{10, 10, 30, 30}, RECT{20, 20, 40, 40}})
        InvalidateRect(window, &part, FALSE);
    auto* const region = CreateRectRgn(0, 0, 1, 1);
    EXPECT_EQ(GetUpdateRgn(window, region, FALSE), COMPLEXREGION);

    std::vector<char> buffer(GetRegionData(region, 0, nullptr));
    auto* const data = reinterpret_cast<RGNDATA*>(buffer.data());
    auto const size = static_cast<DWORD>(buffer.size());
    EXPECT_EQ(GetRegionData(region, size - 1, data), 0u);
    ASSERT_EQ(GetRegionData(region, size, data), size);
    std::string text;
    for (auto const* rect = reinterpret_cast<RECT const*>(data->Buffer);
         rect != reinterpret_cast<RECT const*>(data->Buffer) + data->rdh.nCount; ++rect)
        text += std::to_string(rect->left) + "," + std::to_string(rect->top) + " "
            + std::to_string(rect->right) + "," + std::to_string(rect->bottom) + "\n";
    // From 10 to 20 just the first part is there, from 20 to 30 both merge into one rectangle,
    // from 30 to 40 just the second is left.
    EXPECT_EQ(text, "10,10 30,20\n10,20 40,30\n20,30 40,40\n");

    // In this band the region ends with column 29. The gap starts at 31 and misses it, the edge
    // starts at 29 and shares that one column.
    RECT const gap = {31, 10, 40, 20};
    RECT const edge = {29, 10, 40, 20};
    EXPECT_FALSE(RectInRegion(region, &gap));
    EXPECT_TRUE(RectInRegion(region, &edge));

    auto* const apart = CreateRectRgnIndirect(&gap);
    EXPECT_EQ(CombineRgn(region, region, apart, RGN_AND), NULLREGION);
    DeleteObject(apart);
    EXPECT_EQ(CombineRgn(region, region, apart, RGN_AND), ERROR);
    DeleteObject(region);
}

TEST_F(RegionTest, MeetsARectPixelByPixel)
{
    constexpr int kSize = 100;

    auto* const window = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, kSize, kSize});
    desk.Run();
    for (int i = 0; i < 12; ++i) {
        RECT const part = {i * 37 % 90, i * 53 % 80, i * 37 % 90 + 5 + i, i * 53 % 80 + 20 - i};
        InvalidateRect(window, &part, FALSE);
    }
    auto* const all = CreateRectRgn(0, 0, 1, 1);
    GetUpdateRgn(window, all, FALSE);
    // The last one is a single pixel beyond the parts, which reach no further than 91 to the right
    // and 96 down, so the result there must be empty.
    for (RECT const& rect : {RECT{0, 0, 100, 100}, RECT{30, 20, 70, 60}, RECT{50, 0, 52, 100},
             RECT{0, 41, 100, 42}, RECT{99, 99, 100, 100}}) {
        auto* const rectangle = CreateRectRgnIndirect(&rect);
        auto* const both = CreateRectRgn(0, 0, 1, 1);
        CombineRgn(both, all, rectangle, RGN_AND);
        int wrong = 0;
        for (int i = 0; i < kSize * kSize; ++i) {
            RECT const pixel = {i % kSize, i / kSize, i % kSize + 1, i / kSize + 1};
            wrong += RectInRegion(both, &pixel)
                != (RectInRegion(all, &pixel) && RectInRegion(rectangle, &pixel));
        }
        EXPECT_EQ(wrong, 0) << rect.left << ',' << rect.top;
        DeleteObject(rectangle);
        DeleteObject(both);
    }
    DeleteObject(all);
}

// Such as the bars of many meters, each at a height of its own
TEST_F(RegionTest, ThingsSideBySideStayWhole)
{
    constexpr int kSize = 100;

    auto* const window = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, kSize, kSize});
    desk.Run();
    std::vector<RECT> parts;
    auto const change = [&](RECT const& part) {
        InvalidateRect(window, &part, FALSE);
        parts.push_back(part);
    };
    for (int i = 0; i < 30; ++i)
        change({3 * i, i * 37 % 60, 3 * i + 2, i * 37 % 60 + 10 + i * 7 % 30});
    auto* const region = CreateRectRgn(0, 0, 1, 1);
    GetUpdateRgn(window, region, FALSE);
    std::vector<char> buffer(GetRegionData(region, 0, nullptr));
    auto* const data = reinterpret_cast<RGNDATA*>(buffer.data());
    GetRegionData(region, static_cast<DWORD>(buffer.size()), data);
    // Bars are 2 wide with a free column between them, i = 1 giving {3, 37, 5, 54}. Cut into bands
    // they would fall apart at the tops and bottoms of their neighbours and give far more than 30
    // rectangles.
    EXPECT_EQ(data->rdh.nCount, parts.size());

    change({10, 50, 80, 53}); // across them
    GetUpdateRgn(window, region, FALSE);
    int wrong = 0;
    for (int i = 0; i < kSize * kSize; ++i) {
        int const x = i % kSize, y = i / kSize;
        RECT const pixel = {x, y, x + 1, y + 1};
        bool const hasChanged = std::any_of(parts.begin(), parts.end(), [=](RECT const& part) {
            return x >= part.left && x < part.right && y >= part.top && y < part.bottom;
        });
        wrong += RectInRegion(region, &pixel) != hasChanged;
    }
    EXPECT_EQ(wrong, 0);
    DeleteObject(region);
}

class ScreenDCTest : public WindowTest { };

TEST_F(ScreenDCTest, LinesLieOverAllWindowsUntilDrawnAgain)
{
    desk.SetScreens({{{-100, 0, 0, 100}, {-100, 0, 0, 100}, false, L"LEFT"},
        {{0, 0, 100, 100}, {0, 0, 100, 100}, true, L"RIGHT"}});
    auto* const left = Make("left", WS_POPUP | WS_VISIBLE, {-50, 10, -10, 50});
    auto* const right = Make("right", WS_POPUP | WS_VISIBLE, {0, 10, 40, 50});
    auto* const inner = Make("inner", WS_CHILD | WS_VISIBLE, {0, 0, 40, 40}, right);
    desk.Run();
    auto const before = desk.GetScreenshot(right).pixels;
    // Lists the rows in which column 20 differs from the ground, for both windows taken from the
    // first pixel of the right one. The top byte is left out of the comparison.
    auto const getFlipped = [&](HWND window) {
        auto const shot = desk.GetScreenshot(window);
        std::string text;
        for (int y = 0; y < shot.height; ++y)
            if ((shot.At(20, y) & 0xFFFFFF) != (before[0] & 0xFFFFFF))
                text += std::to_string(y) + " ";
        return text;
    };

    auto const draw = [&] {
        auto* const screen = GetWindowDC(GetDesktopWindow());
        LOGBRUSH const black = {BS_SOLID, 0, 0};
        auto* const pen = ExtCreatePen(PS_GEOMETRIC | PS_SOLID, 3, &black, 0, nullptr);
        auto* const old = SelectObject(screen, pen);
        SetROP2(screen, R2_NOTXORPEN);
        MoveToEx(screen, -90, 20, nullptr);
        LineTo(screen, 90, 20);
        SelectObject(screen, old);
        DeleteObject(pen);
        ReleaseDC(GetDesktopWindow(), screen);
    };
    PopHeard();
    draw();
    // The line is 3 wide around y = 20, thus rows 19 to 21 of the screen; both windows start at
    // 10, which makes 9 to 11.
    EXPECT_EQ(getFlipped(left), "9 10 11 ");
    EXPECT_EQ(getFlipped(right), "9 10 11 ");

    InvalidateRect(inner, nullptr, FALSE);
    desk.Run();
    EXPECT_EQ(getFlipped(right), "9 10 11 ") << "it also lies over what is painted meanwhile";

    // Drops what the repaint above caused, so that the last check hears the second drawing alone.
    PopHeard();
    draw();
    EXPECT_EQ(getFlipped(left), "");
    EXPECT_EQ(desk.GetScreenshot(right).pixels, before);
    EXPECT_THAT(PopHeard(), ElementsAre()) << "no window repaints";
}

} // namespace
