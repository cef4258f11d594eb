/*
 * Draws small shapes through the GDI+ classes onto a Canvas, whose arrow operator leads to its
 * Graphics, and compares the pixels. Where a result can be drawn by hand, it is text with '#' for
 * black, '.' for white and digits for shades between. Elsewhere the same shape is drawn in two
 * ways, such as whole and in strips or near and far out, and both must agree. Pixel centres lie at
 * whole coordinates, so a shape with whole edges needs a shift by half a pixel to look sharp under
 * antialiasing.
 */
#include "WindowTest.h"
#include "support/Canvas.h"

#include <functional>
#include <limits>

namespace Gdiplus {
namespace {

Color const kBlack(0xFF000000);

// Each line starts where the one before ended, so the points become one figure. It stays open:
// callers chain CloseFigure() on the returned path where they want the last edge. Fewer than two
// points add nothing.
GraphicsPath& Polyline(GraphicsPath& path, std::vector<PointF> const& points)
{
    for (std::size_t i = 1; i < points.size(); ++i)
        path.AddLine(points[i - 1], points[i]);
    return path;
}

// Without smoothing, a pixel is painted if its centre lies inside: {1, 1, 3, 2} spans 1 to 4,
// which takes the centre at 1 and leaves the one at 4. With smoothing the covered area counts:
// unshifted, the edge pixels are half covered ('5') and the corners a quarter ('3').
TEST(GraphicsTest, FillsPixelsByTheirCentres)
{
    struct {
        char const* name;
        RectF rect;
        SmoothingMode smoothing;
        bool shifted; // as callers do for soft edges
        float scale;
        char const* picture;
    } const cases[] = {
        {"whole numbers", {1, 1, 3, 2}, SmoothingModeNone, false, 1, R"(
......
.###..
.###..
......)"},
        {"centres on the edge belong to the left and top", {0.5, 0.5, 3, 2}, SmoothingModeNone,
            false, 1, R"(
......
.###..
.###..
......)"},
        {"noise decides nothing", {1.0001f, 0.9999f, 3, 2}, SmoothingModeNone, false, 1, R"(
......
.###..
.###..
......)"},
        {"soft edges, shifted: sharp", {1, 1, 3, 2}, SmoothingModeAntiAlias, true, 1, R"(
......
.###..
.###..
......)"},
        {"soft edges, as they are: half a pixel off", {1, 1, 3, 1}, SmoothingModeAntiAlias, false,
            1, R"(
......
.3553.
.3553.
......)"},
        {"scaled", {1, 1, 2, 1}, SmoothingModeAntiAlias, true, 1.5f, R"(
......
.3553.
.5##5.
......)"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Canvas canvas(6, 4);
        SolidBrush const brush(kBlack);
        Matrix const scale(c.scale, 0, 0, c.scale, 0, 0);
        canvas->SetTransform(&scale);
        canvas->SetSmoothingMode(c.smoothing);
        // Appended, the shift comes after the scale and stays half a device pixel. In the scaled
        // case {1, 1, 2, 1} becomes 1 to 4 across and 1 to 2.5 down, hence soft sides and top but
        // a sharp bottom.
        if (c.shifted)
            canvas->TranslateTransform(-0.5f, -0.5f, MatrixOrderAppend);

        canvas->FillRectangle(&brush, c.rect);

        EXPECT_EQ(canvas.GetText(), c.picture);
    }
}

// Plain rectangles take a shorter way to the pixels than other shapes.
TEST(GraphicsTest, EveryWayGivesTheSamePixels)
{
    for (ARGB const color : {0xFF336699, 0x80336699, 0x01FFFFFFu, 0x00123456u}) {
        SCOPED_TRACE(color);
        SolidBrush const brush(color);
        GraphicsPath rectangle, corners;
        rectangle.AddRectangle({1, 1, 3, 2});
        Polyline(corners, {{1, 1}, {4, 1}, {4, 3}, {1, 3}}).CloseFigure();

        Canvas first(6, 4), second(6, 4), third(6, 4);
        first->FillRectangle(&brush, {1, 1, 3, 2});
        second->FillPath(&brush, &rectangle);
        third->FillPath(&brush, &corners);

        EXPECT_EQ(first.GetPixels(), second.GetPixels());
        EXPECT_EQ(first.GetPixels(), third.GetPixels());
    }
}

TEST(GraphicsTest, VeilsLookOnEvenGroundAsOnAnyOther)
{
    constexpr int kWidth = 11;

    SolidBrush const black(kBlack), veil(0x6514508C);
    // Starts at 5, since on black the last pixels of both canvases would be equal and the final
    // check would fail. At 5 the veil, with alpha 0x65, still leaves a difference of about 5 * 154
    // / 255 = 3.
    for (unsigned ground = 5; ground < 256; ground += 5) {
        SolidBrush const grey(0xFF000000 | ground * 0x10101);
        Canvas even(kWidth, 1), uneven(kWidth, 1);
        even->FillRectangle(&grey, {0, 0, kWidth, 1});
        uneven->FillRectangle(&grey, {0, 0, kWidth - 1, 1});
        uneven->FillRectangle(&black, {kWidth - 1, 0, 1, 1});
        for (Canvas* const canvas : {&even, &uneven})
            (*canvas)->FillRectangle(&veil, {0, 0, kWidth, 1});
        for (int x = 0; x < kWidth - 1; ++x)
            EXPECT_EQ(even.At(x, 0), uneven.At(x, 0)) << x << " on " << ground;
        EXPECT_NE(even.At(kWidth - 1, 0), uneven.At(kWidth - 1, 0));
    }
}

// The soft edges of small shapes are kept, those of large ones are not.
TEST(GraphicsTest, SmallShapesLookLikePartsOfLargeOnes)
{
    constexpr int kSize = 30;

    LinearGradientBrush const shaded({0, -1}, {0, kSize + 1}, 0xFF14508C, 0xFFE6C878);
    LinearGradientBrush const even({0, -1}, {0, kSize + 1}, 0xFFC5C5C5, 0xFFC5C5C5);
    SolidBrush const solid(0xFF14508C), clear(0x6514508C);
    struct {
        char const* name;
        Brush const& brush;
    } const cases[] = {
        {"a gradient", shaded},
        {"one that is no gradient", even},
        {"a colour", solid},
        {"a colour that lets the ground show through", clear},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Canvas small(kSize, kSize), large(kSize, kSize);
        for (int ground = 0; ground < 256; ground += 5) {
            for (Canvas* const canvas : {&small, &large}) {
                // Wipes out the round before. From the second round on smoothing is switched on,
                // so a rectangle from 0 would cover the first row and column by half; the margin
                // of one pixel prevents that.
                SolidBrush const grey(Color(0xFF000000 | unsigned(ground) * 0x10101));
                (*canvas)->FillRectangle(&grey, {-1, -1, kSize + 2, kSize + 2});
                GraphicsPath path;
                Polyline(path, {{1.3f, 2.6f}, {27.9f, 9.2f}, {16.1f, 28.4f}}).CloseFigure();
                // The second figure lies far outside the 30 pixels of the canvas. It makes the
                // path large without changing what can be seen.
                if (canvas == &large)
                    Polyline(path, {{900, 1}, {901, 2}, {900, 29}}).CloseFigure();
                (*canvas)->SetSmoothingMode(SmoothingModeAntiAlias);
                (*canvas)->FillPath(&c.brush, &path);
            }
            EXPECT_EQ(small.GetPixels(), large.GetPixels()) << "on " << ground;
        }
    }
}

TEST(GraphicsTest, DrawsCrispThinLines)
{
    struct {
        char const* name;
        std::function<void(GraphicsPath&, Pen&)> prepare;
        char const* picture;
    } const cases[] = {
        {"rectangle",
            [](auto& path, auto&) {
                // The pen runs along the edges, centred on columns 1 and 5, so a width of 4 covers
                // 5 columns.
                path.AddRectangle({1, 1, 4, 2});
            },
            R"(
.......
.#####.
.#...#.
.#####.
.......)"},
        {"line with both ends",
            [](auto& path, auto&) {
                Polyline(path, {{1, 1}, {5, 1}});
            },
            R"(
.......
.#####.
.......
.......
.......)"},
        {"slanting",
            [](auto& path, auto&) {
                Polyline(path, {{1, 0}, {5, 4}});
            },
            R"(
.#.....
..#....
...#...
....#..
.....#.)"},
        {"thinner than a pixel",
            [](auto& path, auto& pen) {
                Polyline(path, {{1, 1}, {1, 3}, {5, 3}});
                pen.SetWidth(0.2f);
            },
            R"(
.......
.#.....
.#.....
.#####.
.......)"},
        {"dashes in pen widths",
            [](auto& path, auto& pen) {
                Polyline(path, {{0, 2}, {6, 2}});
                // Lengths count in pen widths, here 1 pixel: two painted, one free, which gives 0,
                // 1, 3, 4 and 6.
                REAL const dashes[] = {2, 1};
                pen.SetDashPattern(dashes, 2);
            },
            R"(
.......
.......
##.##.#
.......
.......)"},
        {"round caps lie on the ends only",
            [](auto& path, auto& pen) {
                Polyline(path, {{1.5f, 2}, {4.5f, 2}});
                pen.SetWidth(2);
                // Square caps add half the pen width at each end: 1.5 to 4.5 grows to 0.5 to 5.5,
                // columns 1 to 5. The sides reach from 1 to 3, and the centres at 3 stay out.
                pen.SetLineCap(LineCapSquare, LineCapSquare, DashCapFlat);
            },
            R"(
.......
.#####.
.#####.
.......
.......)"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Canvas canvas(7, 5);
        GraphicsPath path;
        Pen pen(kBlack);
        c.prepare(path, pen);

        EXPECT_EQ(canvas->DrawPath(&pen, &path), Ok);

        EXPECT_EQ(canvas.GetText(), c.picture);
    }
}

TEST(GraphicsTest, FramesAreEvenlyThickAtAnyScale)
{
    struct {
        REAL scale;
        RectF rect;
        char const* picture;
    } const cases[] = {{1.5f, {1, 1, 4, 2.67f}, R"(
.........
.#######.
.#.....#.
.#.....#.
.#.....#.
.#######.
.........)"},
        {2, {1, 1, 2.5f, 1.5f}, R"(
.........
.#######.
.#######.
.##...##.
.#######.
.#######.
.........)"}};
    // At 1.5 the pen would be one and a half pixels wide, which by centres alone could give one
    // side 1 pixel and another 2; the picture wants 1 on each side. At 2 the left side spans 1 to
    // 3 and the right one 6 to 8, two whole pixels each.
    for (auto const& c : cases) {
        SCOPED_TRACE(c.scale);
        Canvas canvas(9, 7);
        GraphicsPath frame;
        frame.AddRectangle(c.rect);
        Pen const pen(kBlack);
        Matrix const matrix(c.scale, 0, 0, c.scale, 0, 0);
        canvas->SetTransform(&matrix);
        canvas->DrawPath(&pen, &frame);
        EXPECT_EQ(canvas.GetText(), c.picture);
    }
}

TEST(GraphicsTest, JoinsFiguresAndFillsByMode)
{
    struct {
        FillMode mode;
        char const* picture;
    } const cases[] = {{FillModeAlternate, R"(
.......
.#####.
.#...#.
.#####.
.......)"},
        {FillModeWinding, R"(
.......
.#####.
.#####.
.#####.
.......)"}};
    for (auto const& c : cases) {
        Canvas canvas(7, 5);
        SolidBrush const brush(kBlack);
        GraphicsPath path(c.mode);
        path.AddRectangle({1, 1, 5, 3});
        // Left open, yet filled as if closed. It runs the same way round as the rectangle, so its
        // inside is wound twice: not zero, hence filled by winding, but even, hence a hole by
        // alternate.
        Polyline(path, {{2, 2}, {5, 2}, {5, 3}, {2, 3}});
        canvas->FillPath(&brush, &path);
        EXPECT_EQ(canvas.GetText(), c.picture);
    }
}

TEST(GraphicsTest, ArcsStartWhereTheFigureEnds)
{
    GraphicsPath pie;
    PointF last;
    EXPECT_NE(pie.GetLastPoint(&last), Ok);
    // A line without length sets the centre as the start of the figure. The arc begins at (20,
    // 10), is joined to the centre by a straight line and ends at (10, 20), where GetLastPoint
    // finds it.
    pie.AddLine({10, 10}, {10, 10});
    pie.AddArc({0, 0, 20, 20}, 0, 90); // clockwise from the right
    EXPECT_EQ(pie.GetLastPoint(&last), Ok);
    EXPECT_NEAR(last.X, 10, 1e-5);
    EXPECT_NEAR(last.Y, 20, 1e-5);
    pie.CloseFigure();

    Canvas canvas(20, 20);
    SolidBrush const brush(kBlack);
    canvas->FillPath(&brush, &pie);
    // Inside the lower right quarter. (19, 19) is about 12.7 from the centre and thus beyond the
    // radius of 10; the other two lie in the neighbouring quarters.
    EXPECT_EQ(canvas.At(15, 15), 0xFF000000);
    EXPECT_EQ(canvas.At(19, 19), 0xFFFFFFFF);
    EXPECT_EQ(canvas.At(5, 15), 0xFFFFFFFF);
    EXPECT_EQ(canvas.At(15, 5), 0xFFFFFFFF);
}

TEST(GraphicsTest, GradientsRepeatAndCirclesEnd)
{
    Canvas canvas(8, 1);
    LinearGradientBrush line({0, 0}, {4, 0}, kBlack, kBlack);
    Color const colors[] = {0xFF000000, 0xFF000000, 0xFFFFFFFF, 0xFFFFFFFF};
    // Two stops at 0.5 make a hard change of colour. The shift puts pixel centres at 0.5, 1.5 and
    // so on, so of each 4 pixels the first two are black, and the pattern repeats after 4.
    REAL const positions[] = {0, 0.5f, 0.5f, 1};
    EXPECT_EQ(line.SetInterpolationColors(colors, positions, 4), Ok);
    canvas->TranslateTransform(-0.5f, -0.5f, MatrixOrderAppend);
    canvas->FillRectangle(&line, {0, 0, 8, 1});
    EXPECT_EQ(canvas.GetText(), "\n##..##..");
    EXPECT_NE(line.SetInterpolationColors(colors, positions, 3), Ok); // ends before 1

    Canvas upright(1, 4);
    LinearGradientBrush sharedEnd({0, 0}, {0, 3}, kBlack, kBlack);
    Color const lastIsWhite[] = {0xFF000000, 0xFF000000, 0xFFFFFFFF};
    // The last row has its centre at 3, exactly on the end of the line. There the last of the two
    // stops counts, not the black one nor a new start.
    REAL const twoAtTheEnd[] = {0, 1, 1};
    sharedEnd.SetInterpolationColors(lastIsWhite, twoAtTheEnd, 3);
    upright->SetSmoothingMode(SmoothingModeAntiAlias);
    upright->FillRectangle(&sharedEnd, {-0.5f, -0.5f, 1, 4});
    EXPECT_EQ(upright.GetText(), "\n#\n#\n#\n.");

    Canvas round(5, 5);
    GraphicsPath circle;
    circle.AddEllipse({1, 1, 3, 3});
    // Paints nothing outside its path, although the rectangle covers the whole canvas. The corner
    // pixels of the 3 by 3 square still belong to the circle: their centres are about 1.41 from
    // the middle, the radius is 1.5.
    PathGradientBrush spot(&circle);
    INT count = 1;
    spot.SetCenterColor(kBlack);
    spot.SetSurroundColors(&kBlack, &count);
    round->TranslateTransform(-0.5f, -0.5f, MatrixOrderAppend);
    round->FillRectangle(&spot, {0, 0, 5, 5});
    EXPECT_EQ(round.GetText(), R"(
.....
.###.
.###.
.###.
.....)");
}

// Both have short ways of their own, which one more corner closes.
TEST(GraphicsTest, RectanglesLookLikeOtherPathsOfTheirShape)
{
    auto const draw = [](bool isRectangle, auto const& drawPath) {
        GraphicsPath path;
        path.AddLine({2, 1}, {12, 1});
        path.AddLine({12, 1}, {12, 17});
        path.AddLine({12, 17}, {2, 17});
        // The extra point lies on the edge that CloseFigure draws anyway, so the shape stays the
        // same while the path no longer has just four corners.
        if (!isRectangle)
            path.AddLine({2, 17}, {2, 9});
        path.CloseFigure();
        Canvas canvas(16, 20);
        canvas->SetSmoothingMode(SmoothingModeAntiAlias);
        canvas->TranslateTransform(-0.5f, -0.5f, MatrixOrderAppend);
        drawPath(canvas, path);
        return canvas.GetPixels();
    };
    auto const expectSame = [&](auto const& drawPath) {
        auto const pixels = draw(true, drawPath);
        auto const expected = draw(false, drawPath);
        for (std::size_t i = 0; i < pixels.size(); ++i) {
            for (int const shift : {0, 8, 16, 24})
                EXPECT_NEAR(int(pixels[i] >> shift & 0xFF), int(expected[i] >> shift & 0xFF), 1)
                    << i % 16 << ", " << i / 16;
        }
    };

    for (bool const isUpwards : {false, true}) {
        SCOPED_TRACE(isUpwards);
        expectSame([&](Canvas& canvas, GraphicsPath const& path) {
            PointF const top{2, 1}, bottom{2, 12}; // begins anew before the end
            LinearGradientBrush gradient(
                isUpwards ? bottom : top, isUpwards ? top : bottom, kBlack, kBlack);
            Color const colors[] = {0xFF204060, 0xFFF08020, 0xFF10E0C0};
            REAL const positions[] = {0, 0.3f, 1};
            gradient.SetInterpolationColors(colors, positions, 3);
            canvas->FillPath(&gradient, &path);
        });
    }
    for (REAL const width : {1.f, 2.f, 3.f}) {
        SCOPED_TRACE(width);
        expectSame([&](Canvas& canvas, GraphicsPath const& path) {
            // Takes back the shift made by draw for odd widths. The edge at x = 2 then covers 1.5
            // to 2.5 with width 1, and without it 0.5 to 2.5 with width 2: whole pixels either
            // way. The pen is half transparent, so corners painted twice would be too dark.
            if (width != 2)
                canvas->TranslateTransform(0.5f, 0.5f);
            Pen const pen(0x80402010, width);
            canvas->DrawPath(&pen, &path);
        });
    }
}

TEST(GraphicsTest, RestoringTakesEverythingBack)
{
    Canvas canvas(4, 3);
    SolidBrush const brush(kBlack);

    auto const first = canvas->Save();
    canvas->SetClip(Rect{1, 0, 2, 3});
    canvas->SetSmoothingMode(SmoothingModeAntiAlias);
    canvas->TranslateTransform(1, 1);
    auto const second = canvas->Save();
    // An empty clip, under which nothing could be painted. The fill after Restore(second) shows
    // that it is gone while the clip, smoothing and shift set before that Save remain.
    canvas->SetClip(Rect{0, 0, 0, 0}, CombineModeIntersect);
    canvas->Save();
    EXPECT_EQ(canvas->Restore(second), Ok);
    canvas->FillRectangle(&brush, {-0.5f, -0.5f, 9, 1});
    EXPECT_EQ(canvas.GetText(), "\n....\n.##.\n....");

    EXPECT_EQ(canvas->Restore(first), Ok);
    EXPECT_EQ(canvas->GetSmoothingMode(), SmoothingModeNone);
    EXPECT_NE(canvas->Restore(second), Ok); // went with the first
    canvas->FillRectangle(&brush, {0, 0, 9, 1});
    EXPECT_EQ(canvas.GetText(), "\n####\n.##.\n....");
}

TEST(GraphicsTest, ClipsAreWholePixels)
{
    Canvas canvas(7, 5);
    SolidBrush const brush(kBlack);
    GraphicsPath diamond;
    Polyline(diamond, {{3, -1}, {6, 2}, {3, 5}, {0, 2}}).CloseFigure();
    canvas->SetSmoothingMode(SmoothingModeAntiAlias);

    Region region;
    canvas->GetClip(&region);
    EXPECT_TRUE(region.IsInfinite(nullptr));

    // Smoothing is on, yet the picture has no shades: a pixel is in the clip or out of it. In row
    // 1 the diamond spans 1 to 5, which takes the centres 1 to 4.
    canvas->SetClip(&diamond, CombineModeIntersect);
    canvas->SetClip(Rect{0, 1, 7, 9}, CombineModeIntersect);
    canvas->FillRectangle(&brush, {-0.5f, -0.5f, 20, 20});
    EXPECT_EQ(canvas.GetText(), R"(
.......
.####..
######.
.####..
..##...)");

    canvas->GetClip(&region);
    EXPECT_FALSE(region.IsInfinite(nullptr));
    // Maps x to 2x + 1, so the clipped device columns 0 to 6 go back to -0.5 to 2.5 and the rows 1
    // to 5 to 0.5 to 2.5. Rounded outwards, that is -1 to 3 and 0 to 3.
    Matrix const twice(2, 0, 0, 2, 1, 0);
    canvas->SetTransform(&twice);
    Rect bounds;
    canvas->GetVisibleClipBounds(&bounds);
    EXPECT_EQ(
        std::vector({bounds.X, bounds.Y, bounds.Width, bounds.Height}), std::vector({-1, 0, 4, 3}));
}

// A window paints no more than what has changed, and nobody shall see where that began.
TEST(GraphicsTest, PartsOfAShapeMatchTheWhole)
{
    constexpr int kWide = 32;

    GraphicsPath shape, frame;
    Polyline(shape, {{3.3f, 2.1f}, {29.7f, 9.4f}, {22.2f, 30.9f}, {7.6f, 17.3f}});
    frame.AddRectangle({5, 4, 20, 22});
    Canvas whole(kWide, kWide), parts(kWide, kWide);
    auto const draw = [&](Canvas& target, Rect const& part) {
        target->SetSmoothingMode(SmoothingModeAntiAlias);
        target->SetClip(part);
        target->SetClip(&frame, CombineModeIntersect);
        for (Color const color : {kBlack, Color(0x60FF8000)}) {
            SolidBrush const brush(color);
            EXPECT_EQ(target->FillPath(&brush, &shape), Ok);
        }
    };
    draw(whole, {0, 0, kWide, kWide});
    // Strips of 3 columns side by side, the last reaching past the edge. SetClip in draw replaces
    // the strip before. If two strips shared a column, the half transparent colour would lie there
    // twice.
    for (int x = 0; x < kWide; x += 3)
        draw(parts, {x, 0, 3, kWide});
    EXPECT_EQ(parts.GetPixels(), whole.GetPixels());
}

TEST(GraphicsTest, HandsRegionsOverInDeviceCoordinates)
{
    Canvas canvas(6, 3), copy(6, 3);
    SolidBrush const brush(kBlack);
    GraphicsPath corner;
    Polyline(corner, {{1, 0}, {5, 0}, {5, 1}, {2, 1}, {2, 3}, {1, 3}}).CloseFigure();
    canvas->SetClip(&corner);
    Region region;
    canvas->GetClip(&region);

    auto const handle = region.GetHRGN(nullptr);
    // Must have no effect on the clip, since a region handle is in device pixels. It does apply to
    // the fill, which at -20 to 277 still covers the canvas.
    Matrix const anywhere(3, 0, 0, 3, 7, 7);
    copy->SetTransform(&anywhere);
    EXPECT_EQ(copy->SetClip(handle, CombineModeIntersect), Ok);
    copy->FillRectangle(&brush, {-9, -9, 99, 99});
    EXPECT_EQ(copy.GetText(), "\n.####.\n.#....\n.#....");

    DeleteObject(handle);
    EXPECT_NE(copy->SetClip(handle), Ok);
}

TEST(GraphicsTest, SurvivesAbsurdNumbers)
{
    auto const infinity = std::numeric_limits<REAL>::infinity();
    auto const nan = std::numeric_limits<REAL>::quiet_NaN();
    Canvas canvas(3, 2);
    SolidBrush const brush(kBlack);

    // One flattens the plane and cannot be inverted, the other holds a NaN. Both are refused and
    // leave the transform as it was, or the last picture would differ.
    Matrix const flat(1, 0, 0, 0, 0, 0), none(nan, 0, 0, 1, 0, 0);
    EXPECT_NE(canvas->SetTransform(&flat), Ok);
    EXPECT_NE(canvas->MultiplyTransform(&none), Ok);
    for (auto const value : {infinity, nan}) {
        SCOPED_TRACE(value);
        GraphicsPath path;
        Polyline(path, {{0, 0}, {value, 1}, {1, 1}});
        EXPECT_EQ(canvas->FillPath(&brush, &path), ValueOverflow);
    }
    canvas->FillRectangle(&brush, {0, 0, nan, 2});
    EXPECT_EQ(canvas.GetText(), "\n...\n...");

    canvas->SetSmoothingMode(SmoothingModeAntiAlias);
    // Pixel 1 reaches from 0.5 to 1.5 and is covered from 0.7 on, which gives the '8'. Edges as
    // far out as 1e30 must not disturb that.
    canvas->FillRectangle(&brush, {0.7f, -1e30f, 1e30f, 2e30f});
    EXPECT_EQ(canvas.GetText(), "\n.8#\n.8#");
}

// An hour on a timeline is millions of pixels wide.
TEST(GraphicsTest, ShapesThatReachFarOutLookLikeNearOnes)
{
    SolidBrush const brush(kBlack);
    struct {
        char const* name;
        std::function<void(Graphics&, REAL end)> draw;
    } const cases[] = {
        {"rectangle",
            [&](Graphics& g, REAL end) {
                g.FillRectangle(&brush, {2, 1, end, 3});
            }},
        {"corners",
            [&](Graphics& g, REAL end) {
                GraphicsPath path;
                Polyline(path, {{2, 1}, {end, 1}, {end, 4}, {4, 4}}).CloseFigure();
                g.FillPath(&brush, &path);
            }},
        {"round end",
            [&](Graphics& g, REAL end) {
                GraphicsPath path;
                path.AddArc({2, 0, 5, 5}, 90, 180);
                path.AddLine({end, 0}, {end, 5});
                path.CloseFigure();
                g.FillPath(&brush, &path);
            }},
        {"frame",
            [&](Graphics& g, REAL end) {
                GraphicsPath path;
                path.AddRectangle({2, 1, end, 3});
                Pen const pen(kBlack, 1);
                g.DrawPath(&pen, &path);
            }},
        {"open line",
            [&](Graphics& g, REAL end) {
                GraphicsPath path;
                Polyline(path, {{1, 5}, {3, 1}, {end, 1}});
                Pen const pen(kBlack, 1);
                g.DrawPath(&pen, &path);
            }},
        {"gradient",
            [&](Graphics& g, REAL end) {
                LinearGradientBrush const gradient({0, 1}, {0, 4}, kBlack, 0xFFFFFFFF);
                g.FillRectangle(&gradient, {2, 1, end, 3});
            }},
        {"clip",
            [&](Graphics& g, REAL end) {
                GraphicsPath path;
                Polyline(path, {{2, 1}, {end, 1}, {end, 4}, {4, 4}}).CloseFigure();
                g.SetClip(&path);
                g.FillRectangle(&brush, {0, 0, 99, 99});
            }},
        {"picture",
            [&](Graphics& g, REAL end) {
                Bitmap column(1, 2, PixelFormat32bppPARGB);
                Graphics(&column).FillRectangle(&brush, {0, 0, 1, 1});
                g.DrawImage(&column, {2, 1, end, 4}, 0, 0, 1, 2, UnitPixel, nullptr);
            }},
    };

    for (auto const& c : cases) {
        for (auto const smoothing : {SmoothingModeNone, SmoothingModeAntiAlias}) {
            SCOPED_TRACE(c.name + std::to_string(smoothing));
            auto const draw = [&](REAL end) {
                Canvas canvas(8, 6);
                canvas->SetSmoothingMode(smoothing);
                c.draw(*canvas.operator->(), end);
                return canvas.GetText();
            };
            auto const near = draw(100);
            // Guards against agreement by drawing nothing: the near picture must differ from an
            // empty canvas.
            EXPECT_NE(near, Canvas(8, 6).GetText());
            // Each end lies far right of the 8 columns, so the visible part is the same. At 5e6 a
            // float still has steps of 0.5, at 1e12 they are 65536, so small offsets vanish in
            // sums such as 2 + end.
            EXPECT_EQ(draw(5e6f), near);
            EXPECT_EQ(draw(1e12f), near);
        }
    }
}

TEST(GraphicsTest, LooksTheSameFarAlong)
{
    auto const draw = [](REAL scroll) {
        Canvas canvas(9, 3);
        canvas->TranslateTransform(-scroll, 0);
        Rect bounds;
        canvas->GetVisibleClipBounds(&bounds);
        EXPECT_EQ(bounds.X, scroll);
        EXPECT_EQ(bounds.Width, 9);

        LinearGradientBrush const level({scroll, 0}, {scroll + 8, 0}, kBlack, 0xFFFFFFFF);
        canvas->FillRectangle(&level, {scroll, 0, 8, 1});
        GraphicsPath circle;
        circle.AddEllipse({scroll, -3, 8, 8});
        PathGradientBrush round(&circle);
        round.SetCenterColor(kBlack);
        INT count = 1;
        Color const white(0xFFFFFFFF);
        round.SetSurroundColors(&white, &count);
        canvas->FillRectangle(&round, {scroll, 1, 8, 1});
        GraphicsPath path;
        Polyline(path, {{scroll, 2}, {scroll + 2, 2}, {scroll + 2, 3}, {scroll, 3}});
        SolidBrush const brush(kBlack);
        canvas->FillPath(&brush, &path);
        return canvas.GetText();
    };
    auto const near = draw(0);
    // Whole numbers that a float holds exactly, also with 8 added. At 6e6 its steps are 0.5, so
    // finer fractions are lost unless the scroll is taken off before they are worked out.
    for (REAL const scroll : {2e4f, 7e5f, 6e6f})
        EXPECT_EQ(draw(scroll), near) << scroll;
}

// A failure inside cairo stays with the surface.
TEST(GraphicsTest, DrawsOnAfterTinyAndHugeGradients)
{
    Canvas canvas(3, 2);
    LinearGradientBrush const gradient({0, 0}, {0, 1}, kBlack, kBlack);
    for (REAL const scale : {1e-6f, 1e7f}) {
        SCOPED_TRACE(scale);
        auto const state = canvas->Save();
        Matrix const matrix(scale, 0, 0, scale, 0, 0);
        canvas->SetTransform(&matrix);
        // Dividing by the scale keeps the rectangle at 3 by 1 pixels, while the gradient shrinks
        // to a millionth of a pixel or grows to ten million. By the picture below neither fill
        // leaves a mark; what counts is that the next one works.
        canvas->FillRectangle(&gradient, {0, 0, 3 / scale, 1 / scale});
        canvas->Restore(state);
    }
    EXPECT_EQ(canvas->FillRectangle(&gradient, {1, 0, 1, 2}), Ok);
    EXPECT_EQ(canvas.GetText(), "\n.#.\n.#.");
}

TEST(GraphicsTest, IsBusyWhileItsDcIsOut)
{
    Canvas canvas(3, 1);
    SolidBrush const brush(kBlack);
    auto const dc = canvas->GetHDC();
    ASSERT_NE(dc, nullptr);
    // Refused while the DC is out, so pixel 0 stays white in the picture below. Pixel 1 comes from
    // the Graphics on that DC, which ends before the DC is released, and pixel 2 from the canvas
    // afterwards.
    EXPECT_EQ(canvas->FillRectangle(&brush, {0, 0, 1, 1}), ObjectBusy);
    {
        Graphics onDC(dc);
        onDC.FillRectangle(&brush, {1, 0, 1, 1});
    }
    canvas->ReleaseHDC(dc);
    EXPECT_EQ(canvas->FillRectangle(&brush, {2, 0, 1, 1}), Ok);
    EXPECT_EQ(canvas.GetText(), "\n.##");
    EXPECT_NE(Graphics(dc).GetLastStatus(), Ok);
}

using GraphicsOnWindowTest = WindowTest;

TEST_F(GraphicsOnWindowTest, DrawsInsideTheWindowInItsCoordinates)
{
    // Never drawn on. Declared first, it outlives the Graphics and the brush below.
    Canvas const started(1, 1);
    auto* const main = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, 40, 30});
    auto* const box = Make("box", WS_CHILD | WS_VISIBLE, {10, 5, 30, 15}, main);
    auto* const dc = GetDC(box);
    {
        Graphics graphics(dc);
        SolidBrush const red(0xFFFF0000);
        Region region;
        graphics.GetClip(&region);
        // The initial clip counts as infinite although the visible bounds are those of the window,
        // 20 by 10.
        EXPECT_TRUE(region.IsInfinite(&graphics));
        Rect bounds;
        graphics.GetVisibleClipBounds(&bounds);
        EXPECT_EQ(std::vector({bounds.X, bounds.Y, bounds.Width, bounds.Height}),
            std::vector({0, 0, 20, 10}));
        graphics.SetClip(Rect{5, 0, 100, 100});
        // Reaches past the box on each side. With the box at (10, 5) and the clip from column 5
        // on, red may cover 15 to 29 and 5 to 14 of the main window; the checks below take two
        // corners and the pixels next to them.
        graphics.FillRectangle(&red, {-50, -50, 200, 200});
    }
    ReleaseDC(box, dc);

    auto const shot = desk.GetScreenshot(main);
    auto const isRed = [&](int x, int y) { return shot.At(x, y) == 0xFFFF0000; };
    EXPECT_TRUE(isRed(15, 5) && isRed(29, 14));
    EXPECT_FALSE(isRed(14, 5) || isRed(15, 4) || isRed(30, 14) || isRed(29, 15));
}

TEST(GraphicsTest, MakesNothingBeforeStartUp)
{
    // No Canvas lives in this test. As in GDI+, the classes get their memory from the library, so
    // new answers null before start-up instead of throwing.
    EXPECT_EQ(new SolidBrush(kBlack), nullptr);
}

} // namespace
} // namespace Gdiplus
