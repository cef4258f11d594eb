/*
 * Checks what a surface does around plain drawing: underlining text, choosing and placing images,
 * trimming rects, caching, and saving its state. The recording surface writes what reaches it as
 * lines of text, and PopLines empties that list, so a check covers the calls since the one before.
 * Tests steer the results through the matrix, the clip and the anti-alias policy, which stay
 * changed until a saved state is put back.
 */
#include "support/NodeTest.h"
#include "support/RaisedCode.h"
#include "support/RecordingSurface.h"
#include "zylui/drawbot/BasicSurfaceReferenceInterface.h"
#include "zylui/drawbot/CacheInterface.h"
#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/CustomSettingsManager.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>

namespace zylui::drawbot {
namespace {

using testing::ElementsAre;

constexpr ColorRGBA kBlack(0, 1);

class SurfaceInterfaceTest : public testing::Test {
protected:
    std::vector<std::string> PopLines() { return std::exchange(surface.lines, {}); }

    // The brush, pen and font are made with this supplier, so it is declared before them and
    // outlives them.
    RecordingSupplier supplier;
    RecordingSurface surface{&supplier};
    BrushP brush{&supplier, kBlack};
    PenP pen{&supplier, kBlack, 1};
    FontP font{&supplier, L"Sans", nullptr, 10}; // letters are 5 wide
};

TEST_F(SurfaceInterfaceTest, UnderlinesTheLettersWhereverTheTextIsAligned)
{
    // Both ends of a range are included, and the line lies 2 below the point of the text. "Save"
    // is 20 wide: centred on 100 it starts at 90, so letter 1 spans 95 to 100. A range that runs
    // past the text stops at its last letter, here 115 to 120.
    struct {
        char const* name;
        TextAlignment alignment;
        Long32 first, last;
        char const* line;
        wchar_t const* text = L"Save";
    } const cases[] = {
        {"first letter", kTextLeft, 0, 0, "stroke #000000FF w1 sharp M100,22 L105,22 Z"},
        {"run inside", kTextLeft, 1, 2, "stroke #000000FF w1 sharp M105,22 L115,22 Z"},
        {"centred", kTextCenter, 1, 1, "stroke #000000FF w1 sharp M95,22 L100,22 Z"},
        {"at the right", kTextRight, 3, 3, "stroke #000000FF w1 sharp M95,22 L100,22 Z"},
        {"end beyond the text", kTextLeft, 3, 9, "stroke #000000FF w1 sharp M115,22 L120,22 Z"},
        {"Hebrew begins at the right", kTextLeft, 0, 0,
            "stroke #000000FF w1 sharp M115,22 L120,22 Z", L"\u05E9\u05DE\u05D5\u05E8"},
        {"Hebrew with a number, between English", kTextLeft, 2, 2,
            "stroke #000000FF w1 sharp M125,22 L130,22 Z", L"a \u05E9\u05DE 1 b"},
        {"Hebrew before English", kTextLeft, 0, 0, "stroke #000000FF w1 sharp M125,22 L130,22 Z",
            L"\u05E9\u05DE ab."},
        {"English behind Hebrew", kTextLeft, 4, 4, "stroke #000000FF w1 sharp M110,22 L115,22 Z",
            L"\u05E9\u05DE ab."},
    };
    // Ranges count letters as stored, but the line goes where a letter is shown. In the Hebrew
    // between English, letter 2 is shown sixth from the left, so its line starts at 100 + 5 x 5 =
    // 125. Text that begins with Hebrew runs from the right as a whole, which puts its "b", letter
    // 4, third from the left, at 110.
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        surface.DrawStringWithUnderline(
            brush, font, pen, c.text, {100, 20}, c.alignment, kTruncateNone, 0, c.first, c.last);
        EXPECT_THAT(PopLines(), ElementsAre(c.line, testing::StartsWith("text")));
    }

    // The letter was cut off, and the dots in its place are not underlined.
    surface.DrawStringWithUnderline(
        brush, font, pen, L"Save", {100, 20}, kTextLeft, kTruncateEnd, 11, 3, 3);
    surface.DrawStringWithUnderline(
        brush, font, pen, L"Save as", {100, 20}, kTextLeft, kTruncateEndEllipsis, 30, 2, 2);
    // A width of 11 holds two letters of 5, so letter 3 is gone; at 30 the dots begin at letter 2.
    EXPECT_THAT(PopLines(),
        ElementsAre("text #000000FF \"Sa\" 100,20 left", "text #000000FF \"Sa...\" 100,20 left"));

    // None of these leaves a line or an open state. Two ranges start before the text or end before
    // they start; the third is proper, but its text is 35 wide, with a limit of 5 and no
    // truncation.
    for (auto const& [first, last] : {std::pair(-1, 0), {2, 1}, {0, 6}})
        surface.DrawStringWithUnderline(
            brush, font, pen, L"Save as", {0, 0}, kTextLeft, kTruncateNone, 5, first, last);
    EXPECT_THAT(PopLines(), ElementsAre());
    EXPECT_EQ(surface.depth, 0);
}

TEST_F(SurfaceInterfaceTest, MeasuresTheWidestLine)
{
    // Line ends add no width, so "abc" gives 3 x 5 = 15.
    EXPECT_EQ(surface.MeasureMaximumMultiLineStringWidth(font, L"a\r\n\r\nabc\r\nab\r\n"), 15);
    EXPECT_EQ(surface.MeasureMaximumMultiLineStringWidth(font, L""), 0);
}

TEST_F(SurfaceInterfaceTest, TrimsHiddenColumnsAndRows)
{
    surface.clip = {10, 20, 30, 40};
    // The clip spans 10 to 40 across and 20 to 60 down, so a row from 0 to 12 keeps 10 to 12. An
    // empty rect comes back as it is, while a full one wholly outside keeps its last pixel and
    // does not turn empty.
    struct {
        RectT<Long32> rect, visible;
    } const cases[] = {
        {{15, 25, 5, 5}, {15, 25, 5, 5}},
        {{0, 0, 100, 100}, {10, 20, 30, 40}},
        {{0, 30, 12, 1}, {10, 30, 2, 1}},
        {{5, 5, 0, 10}, {5, 5, 0, 10}},
        {{0, 0, 5, 5}, {4, 4, 1, 1}},
    };
    for (auto const& c : cases)
        EXPECT_EQ(surface.GetMinimumClipBounds(c.rect), c.visible);
}

TEST_F(SurfaceInterfaceTest, DrawsTheVersionForTheScreenOnWholePixels)
{
    RecordedImage image("1x", 8, 8);
    image.AppendVariant(2, new RecordedImage("2x", 16, 16));
    // Positions go up to the next whole pixel: 4.2 at double scale is 8.4 and becomes 9. An excess
    // as small as 0.0004 is dropped instead, or the image would jump by a pixel. At 1.5 the larger
    // version is taken and drawn at 8 x 1.5 = 12.
    struct {
        char const* name;
        float scale, x, y;
        PointT<float> point;
        char const* line;
    } const cases[] = {
        {"between pixels", 1, 10.3f, 20, {0, 0}, "image 1x 11,20 8x8 opacity 1"},
        {"nearly on a pixel", 1, 10.0004f, 20, {0, 0}, "image 1x 10,20 8x8 opacity 1"},
        {"double", 2, 0, 0, {3, 4}, "image 2x 6,8 16x16 opacity 1"},
        {"double, between pixels", 2, 0.5f, 0, {3, 4.2f}, "image 2x 7,9 16x16 opacity 1"},
        {"nearest of two", 1.5f, 0, 0, {3, 3}, "image 2x 5,5 12x12 opacity 1"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // Transform adds to the matrix in force, so without this the scales would pile up from
        // case to case.
        ScSaveSurfaceState const saved(&surface);
        MatrixT<float> matrix(true);
        matrix.Scale(c.scale, c.scale, 0, 0);
        surface.Transform(matrix.Translate(c.x, c.y));
        surface.DrawImage(image, c.point, 1);
        EXPECT_THAT(PopLines(), ElementsAre(c.line));
    }
}

TEST_F(SurfaceInterfaceTest, MarksImagesOfAnotherScaleWhenTheHostWantsToSeeThem)
{
    platform::TestDesk const desk;
    utility::StartupShutdownGdiPlus const gdiplus;
    ui::TestNodeManager const manager;
    manager.GetCustomSettingsManager()->SetCustomSetting(ui::HIGHLIGHT_SCALED_IMAGE_DRAWING, true);
    RecordedImage image("1x", 8, 8);
    surface.DrawImage(image, {3, 4}, 1);
    EXPECT_EQ(PopLines().size(), 1u);
    // Now 8 pixels cover 4 units, which does not match the surface's scale of 1, so a see-through
    // red is painted over the same rect.
    image.SetScaleRatio(2);
    surface.DrawImage(image, {3, 4}, 1);
    EXPECT_THAT(PopLines(), ElementsAre("image 1x 3,4 4x4 opacity 1", "paint #FF000040 3,4 4x4"));
}

TEST_F(SurfaceInterfaceTest, StretchesAPartOfAnImage)
{
    RecordedImage image("2x", 16, 16);
    image.SetScaleRatio(2);
    RectT<float> const part(2, 2, 4, 4);
    // The part is given in units, of which the image has 16 / 2 = 8 each way. Stretching 4x4 to
    // 8x4 doubles the width only, so the whole image becomes 16x8 and starts at 100 - 2 x 2 = 96
    // and 100 - 2 = 98; the clip hides the rest.
    surface.DrawImage(supplier, image, {100, 100, 8, 4}, &part, 0.5f);
    EXPECT_THAT(PopLines(), ElementsAre("clip R100,100 8x4", "image 2x 96,98 16x8 opacity 0.5"));

    RectT<float> const nothing;
    surface.DrawImage(supplier, image, {100, 100, 8, 4}, &nothing, 1);
    surface.DrawImage(supplier, image, nothing, nullptr, 1);
    EXPECT_THAT(PopLines(), ElementsAre());
}

TEST_F(SurfaceInterfaceTest, ACacheMovesByWholePixelsAndDiesOfOtherChanges)
{
    auto const move = [&](float x, float y) {
        surface.Transform(MatrixT<float>(true).Translate(x, y));
    };
    RectT<float> const rect(0.5f, 0.5f, 10, 10);
    move(3, 4);
    auto const cache = surface.PushCacheStack(rect, kCacheDefault);
    ASSERT_TRUE(cache);
    // The rect spans 0.5 to 10.5 and is widened to whole pixels, 0 to 11.
    EXPECT_EQ(cache->GetSurface()->GetClipBounds(), (RectT<Long32>(0, 0, 11, 11)));

    move(10, 20);
    EXPECT_TRUE(cache->IsValid(surface, rect));
    surface.DrawCache(*cache);
    // The moves add up: 3 + 10 = 13 and 4 + 20 = 24.
    EXPECT_THAT(PopLines(), ElementsAre("image surface 13,24 11x11 opacity 1"));

    EXPECT_FALSE(cache->IsValid(surface, {0, 0, 10, 10}));
    // Half a pixel would put the edges elsewhere within their pixels, so the cache no longer fits;
    // the second half makes the total move whole again.
    move(0.5f, 0);
    EXPECT_FALSE(cache->IsValid(surface, rect));
    move(0.5f, 0);
    EXPECT_TRUE(cache->IsValid(surface, rect));
    surface.SetAntiAliasPolicy(kAntiAliasNone);
    EXPECT_FALSE(cache->IsValid(surface, rect));

    EXPECT_FALSE(surface.PushCacheStack({}, kCacheDefault));
    EXPECT_FALSE(surface.PushCacheStack({0, 0, 30000, 30000}, kCacheDefault)); // as when zoomed in
}

TEST_F(SurfaceInterfaceTest, AScopeThatCannotPutTheStateBackEndsQuietly)
{
    // Both helpers put the state back in their destructors, where an exception that got out would
    // end the program. The last check shows that this surface really throws.
    struct BrokenSurface : RecordingSurface {
        using RecordingSurface::RecordingSurface;
        void PopStateStack() override { throw std::runtime_error("no state"); }
    } broken(&supplier);
    {
        ScSaveSurfaceState const saved(&broken);
        BasicSurfaceReferenceInterface const reference(&supplier, &broken, false, nullptr);
    }
    EXPECT_THROW(broken.PopStateStack(), std::runtime_error);
}

TEST_F(SurfaceInterfaceTest, AReferenceHandsOnAndLeavesTheStateAlone)
{
    {
        RectT<Long32> const rect(1, 2, 3, 4);
        // The reference holds a saved state while it lives, so the depth is 1 inside the block and
        // 0 behind it.
        BasicSurfaceReferenceInterface reference(&supplier, &surface, false, &rect);
        reference.ClipToReferenceSurface(&supplier);
        reference.DrawString(brush, font, L"OK", {0, 0}, kTextLeft, kTruncateNone, 0);
        EXPECT_EQ(surface.depth, 1);
    }
    EXPECT_EQ(surface.depth, 0);
    EXPECT_THAT(PopLines(), ElementsAre("clip R1,2 3x4", "text #000000FF \"OK\" 0,0 left"));
    EXPECT_THROW(
        BasicSurfaceReferenceInterface(&supplier, nullptr, false, nullptr), zylcore::config::Error);
}

} // namespace
} // namespace zylui::drawbot
