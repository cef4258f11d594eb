/*
 * Checks the arithmetic of rects and points: overlap and union, moving single edges, hit tests and
 * rounding to whole pixels. Rects are given as left, top, width and height, so the expected sizes
 * follow from the distance between the edges.
 */
#include "zylcore/values/RectT.h"

#include <gtest/gtest.h>

#include <limits>

namespace zylcore::geom {

// Failed expectations then show values instead of bytes.
template <class T> void PrintTo(RectT<T> const& rect, std::ostream* out)
{
    *out << '(' << rect.Left() << ", " << rect.Top() << ", " << rect.Width() << ", "
         << rect.Height() << ')';
}

namespace {

using RectF = RectT<float>;
using Rect32 = RectT<Long32>;

TEST(RectTTest, OverlapsAndUnions)
{
    RectF const none;
    RectF const rect(0, 0, 10, 10);
    // Rects without area add nothing to a union: the third case returns rect alone. If both are
    // empty, the result is the second one, as the last case shows.
    struct {
        RectF a, b, overlap, both;
    } const cases[] = {
        {rect, {5, 5, 10, 10}, {5, 5, 5, 5}, {0, 0, 15, 15}},
        {rect, {10, 0, 5, 5}, none, {0, 0, 15, 10}}, // they only touch
        {rect, {20, 20, 5, 0}, none, rect},
        {{7, 7, 0, 5}, {1, 2, 3, 4}, none, {1, 2, 3, 4}},
        {{7, 7, 0, 5}, {1, 2, 0, 4}, none, {1, 2, 0, 4}},
    };
    for (auto const& c : cases) {
        EXPECT_EQ(c.a.Intersection(c.b), c.overlap);
        EXPECT_EQ(c.a.GetUnion(c.b), c.both);
    }
}

TEST(RectTTest, EdgesMoveAlone)
{
    RectF rect(0, 0, 10, 10);
    // The opposite edge stays where it is: moving left from 0 to 2 reduces the width from 10 to 8.
    rect.SetLeft(2);
    rect.SetTop(3);
    EXPECT_EQ(rect, RectF(2, 3, 8, 7));
    rect.SetRight(4);
    rect.SetBottom(5);
    EXPECT_EQ(rect, RectF(2, 3, 2, 2));

    // Sizes may become negative and are not cut off at zero: 10 - 2 * 6 = -2.
    EXPECT_EQ(Rect32(0, 0, 10, 10).Inset(6, 6), Rect32(6, 6, -2, -2));
    // The edges are left, top, right and bottom, so the width is 10 - 1 - 3 = 6 and the height 10
    // - 2 - 4 = 4.
    EXPECT_EQ(InsetRectByEdges<float>({0, 0, 10, 10}, {1, 2, 3, 4}), RectF(1, 2, 6, 4));
    // The center is rounded down, not toward zero: -1.5 becomes -2.
    EXPECT_EQ(Rect32(0, 0, 5, -3).GetCenter(), PointT<Long32>(2, -2));
}

TEST(RectTTest, RightAndBottomEdgesBelongToOneOfTheTwoTests)
{
    // The rect reaches from 1 to 5 in both directions, so 5 lies on its right or bottom edge.
    RectF const rect(1, 1, 4, 4);
    struct {
        PointT<float> point;
        bool inside, insideHalfOpen;
    } const cases[] = {
        {{1, 1}, true, true},
        {{5, 3}, true, false},
        {{3, 5}, true, false},
        {{5.5f, 3}, false, false},
        {{3, 0.5f}, false, false},
    };
    for (auto const& c : cases) {
        EXPECT_EQ(rect.Contains(c.point), c.inside);
        EXPECT_EQ(rect.ContainsHalfOpen(c.point), c.insideHalfOpen);
    }
    // A rect without width does not even contain its own corner.
    EXPECT_FALSE(RectF(1, 1, 0, 4).Contains({1, 1}));
}

TEST(RectTTest, RoundsToWholePixels)
{
    // The edges are rounded, not the size. They lie at 0.5 and 2.7 across and at -0.5 and 1.7
    // down. Outward gives 0 to 3 and -1 to 2, inward 1 to 2 and 0 to 1, nearest 1 to 3 and 0 to 2.
    RectF const rect(0.5f, -0.5f, 2.2f, 2.2f);
    EXPECT_EQ(RectToWholePixels(rect, PixelRounding::kOutward), Rect32(0, -1, 3, 3));
    EXPECT_EQ(RectToWholePixels(rect, PixelRounding::kInward), Rect32(1, 0, 1, 1));
    EXPECT_EQ(RectToWholePixels(rect, PixelRounding::kNearest), Rect32(1, 0, 2, 2));

    EXPECT_EQ(PointToWholePixels({2.5f, 2.49f}), PointT<Long32>(3, 2));
    EXPECT_EQ(PointToWholePixels({2.9f, -0.1f}, PixelRounding::kInward), PointT<Long32>(2, -1));

    // A rect without bounds still covers every window.
    auto const huge = RectToWholePixels({-1e30f, -1e30f, 2e30f, 2e30f}, PixelRounding::kOutward);
    // Coordinates beyond the range of Long32 have to be limited so that neither the conversion nor
    // the right and bottom edges overflow.
    EXPECT_EQ(huge.GetUnion({-50000, -50000, 100000, 100000}), huge);
}

} // namespace
} // namespace zylcore::geom
