/*
 * Draws paths into a small picture and compares it with text, to pin down how arcs, lines and
 * rects join. Fill and Stroke paint the fixture's one path, which a test builds first. The last
 * test asks the path itself whether it is still on whole numbers.
 */
#include "support/Picture.h"
#include "zylui/drawbot/OSPathInterface.h"

namespace zylui::drawbot {
namespace {

class OSPathInterfaceTest : public PictureTest {
protected:
    std::string Fill()
    {
        Picture picture(supplier.get(), 8, 5);
        picture->FillPath(BrushP(supplier.get(), kBlack), path, kFillWinding);
        return picture.AsText();
    }
    std::string Stroke()
    {
        Picture picture(supplier.get(), 8, 5);
        picture->StrokePath(PenP(supplier.get(), kBlack, 1), path);
        return picture.AsText();
    }

    PathP path{supplier.get()};
};

TEST_F(OSPathInterfaceTest, AnArcAfterAMoveIsASliceOfPie)
{
    path->MoveTo(PointT<float>(0, 0));
    // The arc is joined to the current point by a line, and closing leads back to it. Y grows
    // downwards, so the quarter from 0 to 90 degrees lies below.
    path->AddArc({0, 0}, 5, 0, 90);
    path->ClosePath();
    EXPECT_EQ(Fill(),
        "#####...\n"
        "#####...\n"
        "####....\n"
        "####....\n"
        "##......\n");
}

TEST_F(OSPathInterfaceTest, AnArcWithoutARadiusIsALineToItsCentre)
{
    path->MoveTo(PointT<float>(1, 1));
    path->AddArc({5, 1}, 0, 0, 360);
    path->LineTo(PointT<float>(5, 3));
    path->LineTo(PointT<float>(1, 3));
    EXPECT_EQ(Fill(),
        "........\n"
        ".####...\n"
        ".####...\n"
        "........\n"
        "........\n");
}

TEST_F(OSPathInterfaceTest, LinesGoOnFromTheOriginOfARect)
{
    path->AddRect(RectT<Long32>(3, 1, 3, 2));
    // The rect starts at (3, 1) and is 3 by 2. Its origin is the current point afterwards, so this
    // line runs left along row 1.
    path->LineTo(PointT<Long32>(0, 1));
    EXPECT_EQ(Stroke(),
        "........\n"
        "#######.\n"
        "...#..#.\n"
        "...####.\n"
        "........\n");
}

TEST_F(OSPathInterfaceTest, OneFractionalCallTakesThePathOffTheGrid)
{
    auto const& osPath = static_cast<OSPathInterface const&>(*path.GetImpl());
    path->MoveTo(PointT<Long32>(1, 1));
    path->LineTo(PointT<Long32>(2, 1));
    path->AddRect(RectT<Long32>(3, 1, 3, 2));
    EXPECT_TRUE(osPath.IsIntegral());
    // The coordinates are whole, but the call for floats is enough to end it, and the whole
    // numbers that follow do not bring it back.
    path->LineTo(PointT<float>(2, 2));
    path->LineTo(PointT<Long32>(3, 3));
    EXPECT_FALSE(osPath.IsIntegral());
}

} // namespace
} // namespace zylui::drawbot
