/*
 * Checks the conversions between the library's colours, rects and regions and those of Windows,
 * partly against a real window.
 */
#include "support/PlainWindow.h"
#include "zylui/utility/ScDeleteGDIObject.h"
#include "zylui/utility/WinConversions.h"

#include <gtest/gtest.h>

namespace zylui::utility {
namespace {

TEST(WinConversionsTest, ColorsClampAndLoseTheirAlpha)
{
    // A COLORREF holds red in its lowest byte: 0xFF red, 0x80 green, no blue.
    EXPECT_EQ(ZYLtoWIN(drawbot::ColorRGBA(1, 0.5f, 0, 0.2f)), 0x0080FFu);
    EXPECT_EQ(ZYLtoWIN(drawbot::ColorRGBA(1.2f, -0.1f, 1, 1)), 0xFF00FFu);
    auto const color = WINtoZYL(COLORREF(0xFF8000));
    EXPECT_EQ(color.GetRed(), 0);
    // 0x80 / 255 = 0.502.
    EXPECT_NEAR(color.GetGreen(), 0.502f, 0.001f);
    EXPECT_FLOAT_EQ(color.GetBlue(), 1);
    EXPECT_FLOAT_EQ(color.GetAlpha(), 1);
}

TEST(WinConversionsTest, RectsMoveBetweenScreenAndWindow)
{
    // The width is right minus left, 5 - 10 = -5: a reversed rect is not put in order.
    EXPECT_EQ(WINtoZYL(RECT{10, 20, 5, 25}), RectT<Long32>(10, 20, -5, 5));

    PlainWindow const window;
    RectT<Long32> const rect(110, 220, 5, 6);
    // The window's client area starts at 100, 200.
    EXPECT_EQ(GlobalToLocal(window, rect), RectT<Long32>(10, 20, 5, 6));
    EXPECT_EQ(LocalToGlobal(window, GlobalToLocal(window, rect)), rect);
}

TEST(WinConversionsTest, RegionsComeApartIntoRects)
{
    PlainWindow const window;
    // GetUpdateRgn fills a region that exists already, hence the empty one.
    auto const region = CreateRectRgn(0, 0, 0, 0);
    ScDeleteGDIObject const owner(region);
    // Clears what is still to be painted, so the first round finds no rects.
    UpdateWindow(window);
    std::vector<RectT<Long32>> rects;
    for (RectT<Long32> const& rect : {RectT<Long32>(1, 2, 3, 4), RectT<Long32>(20, 30, 5, 6)}) {
        GetUpdateRgn(window, region, FALSE);
        EXPECT_EQ(GetRegionData(region), rects);
        auto const invalid = ZYLtoWIN(rect);
        InvalidateRect(window, &invalid, FALSE);
        rects.push_back(rect);
    }
    GetUpdateRgn(window, region, FALSE);
    EXPECT_EQ(GetRegionData(region), rects);
}

} // namespace
} // namespace zylui::utility
