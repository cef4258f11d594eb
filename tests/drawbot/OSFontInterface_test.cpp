/*
 * Checks text from two sides: what a font measures, and where the ink lands when a surface draws
 * the same text. The fixture holds a font of size 12, and the drawing tests paint into a Picture,
 * flush it and look through its pixels for ink. Most of them compare the two sides, so measuring
 * and drawing have to agree on scale, line breaks and alignment.
 */
#include "support/NodeTest.h"
#include "support/Picture.h"
#include "support/RaisedCode.h"
#include "zylui/drawbot/OSSurfaceInterface.h"

#include <cmath>
#include <future>

namespace zylui::drawbot {
namespace {

constexpr wchar_t kHebrew[] = L"\u05E9\u05DC\u05D5\u05DD \u05E2\u05D5\u05DC\u05DD";
constexpr wchar_t kArabic[] = L"\u0645\u0631\u062D\u0628\u0627";
constexpr wchar_t kAccents[] = L"\u1EA4\u00C5\u00C9\u00D6";

class OSFontInterfaceTest : public PictureTest {
protected:
    // A count of -1 measures up to the terminating null.
    float Width(wchar_t const* text) const { return font->MeasureStringWidth(text, -1); }

    // The supplier belongs to the base class, so it exists before this member is initialised.
    FontP font{supplier.get(), L"DejaVu Sans", nullptr, 12};
};

TEST_F(OSFontInterfaceTest, WidthsFollowTheInkAndTheBlanksBehindIt)
{
    EXPECT_EQ(Width(L""), 0);
    EXPECT_EQ(font->MeasureStringWidth(nullptr, 5), 0);
    // A count beyond the end stops at the end of the text.
    EXPECT_EQ(font->MeasureStringWidth(L"Value", 100), Width(L"Value"));
    EXPECT_EQ(font->MeasureStringWidth(L"Value", 3), Width(L"Val"));
    // Two blanks at the end must count as much as two between letters, which is what the right
    // side isolates.
    EXPECT_EQ(Width(L"Value  ") - Width(L"Value"), Width(L"x  x") - Width(L"xx"));
    EXPECT_GT(Width(L"Value  "), Width(L"Value"));
    EXPECT_GT(Width(L"12.5"), Width(L"12"));
}

TEST_F(OSFontInterfaceTest, HeightsCountTheLinesOfTheWidth)
{
    auto const height = [&](float width) {
        return font->MeasureMultiLineStringHeight(L"one two three four", width, -1);
    };
    // At this width the text stays on one line, which gives the unit for the checks below.
    float const line = height(1000);
    EXPECT_GE(line, font->GetAscent() + font->GetDescent() + font->GetLeading() - 0.01f);
    // At 50 every word takes a line of its own, hence four lines.
    EXPECT_NEAR(height(50), 4 * line, 0.01f);
    // A width of 0 means no wrapping, not a break at every chance.
    EXPECT_EQ(height(0), line);
}

TEST_F(OSFontInterfaceTest, StylesGoByTheirExactNames)
{
    auto const width = [&](wchar_t const* style) {
        return FontP(supplier.get(), L"DejaVu Sans", style, 30)->MeasureStringWidth(L"mmmm", -1);
    };
    EXPECT_GT(width(L"Bold"), width(nullptr));
    // A style in the wrong case is not found and falls back to the regular face, as an empty name
    // does.
    EXPECT_EQ(width(L"bold"), width(L""));
}

TEST_F(OSFontInterfaceTest, AFaceIsFoundByEachOfItsNames)
{
    auto const width = [&](wchar_t const* face) {
        return FontP(supplier.get(), face, L"", 30)->MeasureStringWidth(L"Hamburgefonts", -1);
    };
    EXPECT_NEAR(width(L"Roboto Medium"), width(L"Roboto"), 5);
    // The substitute for an unknown face is more than 5 wider than Roboto. So the check above,
    // with its tolerance of 5, could not pass if Roboto Medium were merely replaced.
    EXPECT_GT(width(L"No Such Face"), width(L"Roboto") + 5);
}

TEST_F(OSFontInterfaceTest, UnknownFacesGiveWayButImpossibleSizesRaise)
{
    EXPECT_GT(FontP(supplier.get(), L"No Such Face", L"", 12)->GetAscent(), 0);
    EXPECT_GT(FontP(supplier.get(), nullptr, nullptr, 12)->GetAscent(), 0);
    // NaN and infinity are listed because a plain test for size <= 0 would let both through.
    for (float const size : {0.f, -1.f, NAN, INFINITY}) {
        SCOPED_TRACE(size);
        EXPECT_EQ(RaisedCode([&] { FontP(supplier.get(), L"Sans", L"", size); }), 34);
    }
}

TEST_F(OSFontInterfaceTest, ASupplierThatGoesLeavesTheWidthsOfOthersTrue)
{
    float const width = Width(L"Value");
    // The temporary dies at the end of this statement, so a second supplier has come and gone
    // before anything more is measured.
    boost::intrusive_ptr<SupplierInterface>{NewOSSupplier()};
    FontP other(supplier.get(), L"DejaVu Sans", nullptr, 24);
    EXPECT_GT(other->MeasureStringWidth(L"Value", -1), width);
    EXPECT_EQ(Width(L"Value"), width);
}

TEST_F(OSFontInterfaceTest, ThreadsMeasureAsIfTheyWereAlone)
{
    // Each call has a font of its own, but both share the supplier. The text differs in every
    // round, so a hundred different strings are measured.
    auto const measure = [this] {
        FontP const own(supplier.get(), L"DejaVu Sans", nullptr, 14);
        float sum = 0;
        for (int i = 0; i < 100; ++i)
            sum += own->MeasureStringWidth((L"Item " + std::to_wstring(i) + L" ").c_str(), -1);
        return sum;
    };
    // The async policy forces a second thread; the default policy could put the work off until
    // get() and run it on this one.
    auto other = std::async(std::launch::async, measure);
    float const sum = measure();
    // Both threads add the same numbers in the same order, so the float sums can be compared
    // exactly.
    EXPECT_EQ(other.get(), sum);
}

// The columns that a text paints, from the first to the one behind the last.
std::pair<int, int> GetInk(Picture& picture)
{
    picture->Flush();
    // These starting values survive if nothing was painted, so an empty picture gives {width, 0}.
    int left = picture.width;
    int right = 0;
    for (std::size_t i = 0; i < picture.pixels.size(); ++i) {
        int const x = static_cast<int>(i % picture.width);
        if (picture.pixels[i] != 0) {
            left = std::min(left, x);
            right = std::max(right, x + 1);
        }
    }
    return {left, right};
}

TEST_F(OSFontInterfaceTest, TextsStandAtTheirPoint)
{
    BrushP const brush(supplier.get(), kBlack);
    for (wchar_t const* const text : {L"Value", L"12.5", L"Save as", kHebrew, kArabic, kAccents}) {
        SCOPED_TRACE(text);
        auto const draw = [&](TextAlignment alignment) {
            Picture picture(supplier.get(), 200, 20);
            picture->SetAntiAliasPolicy(kAntiAliasNormal);
            picture->DrawString(brush, font, text, {100, 15}, alignment, kTruncateNone, 0);
            return GetInk(picture);
        };
        auto const left = draw(kTextLeft);
        auto const center = draw(kTextCenter);
        auto const right = draw(kTextRight);
        // The text is placed at x = 100. Its ink may begin a little beside that, as letters have
        // some space of their own at the sides.
        EXPECT_NEAR(left.first, 101, 2);
        // The sum of both edges is twice the middle, so 200 means centred on 100.
        EXPECT_NEAR(center.first + center.second, 200, 4);
        EXPECT_NEAR(right.second, 99, 2);
        EXPECT_EQ(left.second - left.first, right.second - right.first);
        EXPECT_LE(left.second - left.first, Width(text));
    }
}

TEST_F(OSFontInterfaceTest, NothingIsCutOffOrAdded)
{
    BrushP const brush(supplier.get(), kBlack);
    auto const draw = [&](UTF16String const& text, bool exact) {
        Picture picture(supplier.get(), 200, 40);
        picture->SetAntiAliasPolicy(kAntiAliasNormal);
        auto* const surface = static_cast<OSSurfaceInterface*>(picture.surface.GetMutableImpl());
        surface->SetExactTextWidths(exact);
        // With exact widths a text stands one pixel further right of its point, so it starts one
        // to the left to give the same picture.
        float const x = exact ? 99 : 100;
        picture->DrawString(brush, font, text.c_str(), {x, 25}, kTextLeft, kTruncateNone, 0);
        picture->Flush();
        return picture.pixels;
    };
    for (UTF16String const text : {L"Value", kHebrew, kArabic, kAccents}) {
        SCOPED_TRACE(testing::PrintToString(text));
        auto const expected = draw(text, false);
        EXPECT_EQ(draw(text, true), expected);
        // A line break at the end must neither paint anything nor move the text.
        EXPECT_EQ(draw(text + L"\n", true), expected);
    }
}

TEST_F(OSFontInterfaceTest, WidthsFollowTheScaleOfTheInterface)
{
    platform::TestDesk const desk;
    ui::TestNodeManager manager;
    std::vector<float> widths;
    // The font is never told of the scale, yet its widths follow the manager. Going back to 1
    // shows that no width measured at 1.5 is kept for it.
    for (float const scale : {1.f, 1.5f, 1.f}) {
        manager.SetScaleMatrix({{0, 0}, {scale, scale}});
        widths.push_back(Width(L"iiiiiiiiiiii"));
    }
    EXPECT_NE(widths[1], widths[0]); // letters take whole pixels
    EXPECT_EQ(widths[2], widths[0]);
}

TEST_F(OSFontInterfaceTest, InAZoomedViewTextsAreAsWideAsTheyWereMeasured)
{
    BrushP const brush(supplier.get(), kBlack);
    wchar_t const* const text = L"Illumination of the still life";
    for (float const scale : {0.5f, 0.75f, 1.5f}) {
        SCOPED_TRACE(scale);
        Picture picture(supplier.get(), 400, 40);
        picture->SetAntiAliasPolicy(kAntiAliasNormal);
        picture->Transform(MatrixT<float>(true).Scale(scale, scale, 0, 0));
        picture->DrawString(brush, font, text, {0, 20}, kTextLeft, kTruncateNone, 0);
        // The ink is counted in pixels, so it is divided by the scale before it is compared with
        // the measured units.
        EXPECT_NEAR(GetInk(picture).second / scale, Width(text), 0.05f * Width(text));
    }
}

TEST_F(OSFontInterfaceTest, InAZoomedViewLinesEndWhereTheyDidWhenMeasured)
{
    BrushP const brush(supplier.get(), kBlack);
    float const line = font->GetAscent() + font->GetDescent() + font->GetLeading();
    wchar_t const* const text = L"The quick brown fox jumps over the lazy dog and runs away.";
    for (float const scale : {1.25f, 1.5f, 1.75f}) {
        // Many widths are tried because a break moves to another word at just a few of them, where
        // a small difference between measuring and drawing would show.
        for (float width = 40; width < 200; width += 7) {
            SCOPED_TRACE(testing::PrintToString(std::pair(scale, width)));
            Picture picture(supplier.get(), 400, 400);
            picture->SetAntiAliasPolicy(kAntiAliasNormal);
            picture->Transform(MatrixT<float>(true).Scale(scale, scale, 0, 0));
            picture->DrawMultiLineString(brush, font, text, {0, 0, width, 0}, kTextLeft);
            // The right edge may fall inside a pixel, which then still belongs to the text: 47 by
            // 1.25 is 58.75, so 59 columns are allowed.
            EXPECT_LE(GetInk(picture).second, std::ceil(width * scale));
            float const height = font->MeasureMultiLineStringHeight(text, width, -1);
            auto const isDrawn = [&](float y) {
                // The row is made whole before it is multiplied by 400; otherwise the span would
                // begin in the middle of a row.
                auto const row = picture.pixels.begin() + 400 * int(y * scale);
                // The span is about one line high, and something is drawn in it if not all of its
                // pixels are blank.
                return std::count(row, row + int(400 * line * scale), 0u) < int(400 * line * scale);
            };
            // The last measured line must hold ink and the space below the measured height none,
            // so drawing has broken the text into as many lines as measuring did.
            EXPECT_TRUE(isDrawn(height - line));
            EXPECT_FALSE(isDrawn(height + 1));
        }
    }
}

TEST_F(OSFontInterfaceTest, TheLineOfAMnemonicLiesUnderItsLetter)
{
    BrushP const brush(supplier.get(), kBlack);
    FontP const large(supplier.get(), L"DejaVu Sans", nullptr, 24);
    for (Long32 const letter : {0, 1, 2}) {
        SCOPED_TRACE(letter);
        Picture picture(supplier.get(), 100, 40);
        picture->DrawStringWithUnderline(brush, large, PenP(supplier.get(), kBlack, 1), L"HHH",
            {10, 30}, kTextLeft, kTruncateNone, 0, letter, letter);
        picture->Flush();
        // The columns where black begins and ends
        auto const getEdges = [&](int row) {
            std::vector<int> edges;
            // Starts at 1 because each pixel is compared with the one to its left.
            for (int x = row * 100 + 1; x < row * 100 + 100; ++x) {
                if ((picture.pixels[std::size_t(x)] != 0)
                    != (picture.pixels[std::size_t(x - 1)] != 0))
                    edges.push_back(x - row * 100);
            }
            return edges;
        };
        // The baseline is at 30, so row 28 cuts through the stems and row 32 through the
        // underline.
        std::vector<int> const stems = getEdges(28), line = getEdges(32);
        ASSERT_EQ(stems.size(), 12u); // two stems a letter
        ASSERT_EQ(line.size(), 2u);
        // Each H has four edges, two for each stem. For letter 1 the line must run from edge 4 to
        // edge 7.
        EXPECT_NEAR(line[0], stems[std::size_t(letter) * 4], 3);
        EXPECT_NEAR(line[1], stems[std::size_t(letter) * 4 + 3], 3);
    }
}

TEST_F(OSFontInterfaceTest, CentredLinesFillTheHeightThatIsMeasured)
{
    BrushP const brush(supplier.get(), kBlack);
    wchar_t const* const text = L"The quick brown fox jumps over the lazy dog and runs away.";
    float const line = font->GetAscent() + font->GetDescent() + font->GetLeading();
    for (float width = 60; width < 120; width += 4) {
        SCOPED_TRACE(width);
        Picture picture(supplier.get(), 200, 200);
        float const height = font->MeasureMultiLineStringHeight(text, width, -1);
        picture->DrawMultiLineString(brush, font, text, {0, 0, width, height}, kTextCenter);
        picture->Flush();
        // Everything from the start of the last measured line down to the end of the picture.
        // Fewer blanks than pixels means that this line was drawn.
        auto const lastLine = picture.pixels.begin() + 200 * int(height - line);
        EXPECT_LT(std::count(lastLine, picture.pixels.end(), 0u), picture.pixels.end() - lastLine);
    }
}

TEST_F(OSFontInterfaceTest, LinesFillTheirRectFromTheTop)
{
    BrushP const brush(supplier.get(), kBlack);
    for (float const width : {0.f, 60.f}) {
        SCOPED_TRACE(width);
        Picture picture(supplier.get(), 200, 40);
        picture->DrawMultiLineString(brush, font, L"|", {100, 20, width, 0}, kTextCenter);
        picture->Flush();
        auto const above = picture.pixels.begin() + 200 * 20;
        EXPECT_EQ(std::count(picture.pixels.begin(), above, 0u), 200 * 20);
        // The bar stands in the middle of the rect: at 100 when the width is 0, at 130 when it is
        // 60.
        EXPECT_NEAR(GetInk(picture).first, 100 + width / 2, 1);
    }
}

} // namespace
} // namespace zylui::drawbot
