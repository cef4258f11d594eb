/*
 * Checks that a pen returns the settings it was given and refuses values outside its enums, then
 * draws a line to see its caps.
 */
#include "support/Picture.h"
#include "support/RaisedCode.h"

namespace zylui::drawbot {
namespace {

using OSPenInterfaceTest = PictureTest;

TEST_F(OSPenInterfaceTest, AnswersWhatItWasToldAndRefusesTheRest)
{
    PenP pen(supplier.get(), kBlack, 2);
    EXPECT_EQ(pen->GetMiterLimit(), 3);
    EXPECT_EQ(pen->GetLineJoin(), kLineJoinMiter);
    for (LineCapType const cap : {kLineCapButt, kLineCapRound, kLineCapSquare}) {
        pen->SetLineCap(cap);
        EXPECT_EQ(pen->GetLineCap(), cap);
    }
    EXPECT_EQ(RaisedCode([&] { pen->SetLineCap(static_cast<LineCapType>(3)); }), 26);
    EXPECT_EQ(RaisedCode([&] { pen->SetLineJoin(static_cast<LineJoinType>(3)); }), 27);

    float const dashes[] = {3, 1};
    EXPECT_EQ(pen->GetDashCount(), 0);
    pen->SetDashArray(dashes, 2);
    float read[2] = {};
    pen->GetDashArray(pen->GetDashCount(), read);
    EXPECT_EQ(read[0], 3);
    // Room for no dashes is refused, as the pen has two.
    EXPECT_EQ(RaisedCode([&] { pen->GetDashArray(0, read); }), 30);
}

TEST_F(OSPenInterfaceTest, SquareCapsReachBeyondTheEnds)
{
    Picture picture(supplier.get(), 8, 4);
    PathP path(supplier.get());
    path->MoveTo(PointT<float>(3, 2));
    path->LineTo(PointT<float>(5, 2));
    PenP pen(supplier.get(), kBlack, 2);
    // The line runs from 3 to 5. A square cap adds half the pen's width, here 1, at both ends, so
    // columns 2 to 5 are painted.
    pen->SetLineCap(kLineCapSquare);
    picture->StrokePath(pen, path);
    EXPECT_EQ(picture.AsText(),
        "........\n"
        "..####..\n"
        "..####..\n"
        "........\n");
}

} // namespace
} // namespace zylui::drawbot
