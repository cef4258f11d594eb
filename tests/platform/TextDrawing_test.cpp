/*
 * Draws and measures text on small canvases and compares the results with each other, as the
 * letters differ between machines. Measure gives the size of a text and Draw the pixels of a fixed
 * sample on a fresh canvas; DrawOn does the same after a change to that canvas. Most expectations
 * say that two ways to the same picture agree pixel by pixel. Where an empty picture could pass as
 * well, some tests also compare with a blank canvas.
 */
#include "support/Canvas.h"

#include <gtest/gtest.h>

#include <sys/resource.h>

#include <cstdlib>
#include <limits>
#include <set>
#include <string_view>
#include <thread>

namespace Gdiplus {
namespace {

// Text is compared with itself, since other machines have other letters.
class TextDrawingTest : public testing::Test {
protected:
    using Pixels = std::vector<ARGB>;

    // A width of 0 means no box, so lines break only where the text says so. A length of -1 reads
    // up to the terminator.
    RectF Measure(wchar_t const* text, REAL width = 0, INT length = -1)
    {
        RectF bounds;
        EXPECT_EQ(canvas->MeasureString(text, length, &font, {0, 0, width, 0}, tight, &bounds), Ok);
        return bounds;
    }

    Pixels Draw(RectF const& layout, StringFormat const* format = nullptr)
    {
        return DrawOn(layout, format, [](Canvas&) {});
    }

    // The canvas is new for each picture, so nothing from an earlier one can hide a difference.
    // Without a format the tight one is used.
    template <class Prepare>
    Pixels DrawOn(RectF const& layout, StringFormat const* format, Prepare const& prepare)
    {
        Canvas fresh(120, 60);
        prepare(fresh);
        EXPECT_EQ(
            fresh->DrawString(L"Wavy fjord", -1, &font, layout, format ? format : tight, &black),
            Ok);
        return fresh.GetPixels();
    }

    Canvas canvas{120, 60};
    SolidBrush const black{0xFF000000};
    // No family has this name, so a substitute is used that the test does not choose. The em is 12
    // pixels, on which the numbers below rest.
    Font const font{L"a family that nobody has", 12, FontStyleRegular, UnitPixel};
    StringFormat const* const tight = StringFormat::GenericTypographic();
};

TEST_F(TextDrawingTest, MeasuresWhatIsSeen)
{
    auto const label = Measure(L"Label");
    EXPECT_GT(label.Width, 0);
    // Blanks at the end do not count, while those between letters do.
    EXPECT_EQ(Measure(L"Label  ").Width, label.Width);
    EXPECT_EQ(Measure(L"\u0915\u093E ").Width, Measure(L"\u0915\u093E").Width); // with its vowel
    EXPECT_GT(Measure(L"Label  x").Width, Measure(L"Label x").Width);
    // The first five letters of the longer word.
    EXPECT_EQ(Measure(L"Labels", 0, 5).Width, label.Width);
    EXPECT_EQ(Measure(L"Label", 0, 100).Width, label.Width); // not beyond the terminator
    EXPECT_EQ(Measure(L"").Width, 0);
    // The sum must equal the product exactly, so no rounding error may build up over the letters.
    constexpr int kMany = 400000;
    EXPECT_EQ(Measure(std::wstring(kMany, L'm').c_str()).Width, kMany * Measure(L"m").Width);

    StringFormat withBlanks(tight);
    withBlanks.SetFormatFlags(StringFormatFlagsMeasureTrailingSpaces);
    RectF bounds;
    canvas->MeasureString(L"Label  ", -1, &font, {}, &withBlanks, &bounds);
    // The letter at the end makes the blanks count in the tight format too. Less its own width,
    // that leaves the label with its two blanks.
    EXPECT_EQ(bounds.Width, Measure(L"Label  x").Width - Measure(L"x").Width);

    // Other formats leave a sixth of the em free at both ends.
    RectF loose;
    canvas->MeasureString(L"Label", -1, &font, {}, nullptr, &loose);
    // A sixth of 12 is 2, at both ends 4.
    EXPECT_EQ(loose.Width, label.Width + 4);
}

TEST_F(TextDrawingTest, SeveralLinesAreNotBoldAfterABoldOne)
{
    FontFamily family;
    font.GetFamily(&family);
    Font const bold(&family, 17, FontStyleBold, UnitPixel);
    RectF bounds;
    // Uses the bold font first, so that a style left behind would show in the next text.
    canvas->MeasureString(L"Label", -1, &bold, {}, tight, &bounds);
    // The second line is the widest, so the whole is as wide as that line alone.
    RectF const lines = Measure(L"m\nmmmmmmmm");
    EXPECT_EQ(lines.Width, Measure(L"mmmmmmmm").Width);
}

TEST_F(TextDrawingTest, BreaksLinesAtBlanksAndInsideLongWords)
{
    auto const label = Measure(L"Label");
    struct {
        wchar_t const* text;
        REAL width;
        int lines;
    } const cases[] = {
        {L"Label Label", 0, 1},
        {L"Label Label", label.Width, 2},
        {L"Label\nLabel", 0, 2},
        {L"Label\r\nLabel", 0, 2},
        {L"LabelLabel", label.Width, 2},
        {L"Label", 1, 5},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(testing::PrintToString(c.text));
        // The number of lines follows from the height. In a width of 1 no letter fits, yet each
        // gets a line, which makes 5 for the label; a carriage return with a line feed is one
        // break.
        EXPECT_FLOAT_EQ(Measure(c.text, c.width).Height, static_cast<REAL>(c.lines) * label.Height);
    }
}

TEST_F(TextDrawingTest, LettersKeepTheirDistances)
{
    auto const expected = Draw({20, 10, 0, 0});
    // Else all the comparisons below could hold for empty pictures.
    EXPECT_NE(expected, Canvas(120, 60).GetPixels());
    EXPECT_EQ(Draw({20, 10, 0, 0}), expected); // now from the kept picture

    // With the shift of 4.5 the text starts at 19.1, 19.7 and 19.9, and must look each time as it
    // does at 20, with no letter moved against its neighbours.
    for (REAL const part : {-0.4f, 0.2f, 0.4f}) {
        SCOPED_TRACE(part);
        EXPECT_EQ(DrawOn({15 + part, 10, 0, 0}, nullptr,
                      [](Canvas& fresh) { fresh->TranslateTransform(4.5f, 0); }),
            expected);
    }

    auto const width = Measure(L"Wavy fjord").Width;
    canvas->SetTextRenderingHint(TextRenderingHintSingleBitPerPixelGridFit);
    // Hard edges must not change how much room a text takes.
    EXPECT_EQ(Measure(L"Wavy fjord").Width, width);
}

// A program that has many files open may have no handle left for a moment.
TEST_F(TextDrawingTest, ShowsTextsLaterWhoseFontsCouldNotBeOpened)
{
    // Uses fonts for other letters and a text of two lines. The picture is boiled down to a number
    // in text form, as it has to fit into an environment variable.
    auto const draw = [&] {
        Canvas fresh(200, 60);
        Font const other(L"DejaVu Sans Mono", 12, FontStyleRegular, UnitPixel);
        fresh->DrawString(L"Label", -1, &other, {0, 0, 0, 0}, tight, &black);
        for (auto const* const text : {L"\u05E9\u05DC\u05D5\u05DD", L"two\nlines"})
            fresh->DrawString(text, -1, &font, {60, 0, 0, 0}, tight, &black);
        auto const& pixels = fresh.GetPixels();
        return std::to_string(std::hash<std::string_view>()(
            {reinterpret_cast<char const*>(pixels.data()), pixels.size() * sizeof(ARGB)}));
    };
    constexpr char kExpected[] = "EXPECTED_PICTURE";
    // The death test starts this program again and runs the test from its top. The new process
    // inherits the variable and skips the drawing, so its fonts are still unopened when the limit
    // comes.
    if (!std::getenv(kExpected))
        setenv(kExpected, draw().c_str(), /*overwrite=*/true);
    auto const drawTwice = [&] {
        // Opens the font of the fixture while that is still possible; the others are first needed
        // under the limit.
        Draw({});
        rlimit before;
        getrlimit(RLIMIT_NOFILE, &before);
        // Leaves room for the three standard handles only, so opening another file fails. The
        // upper limit stays, which allows going back.
        rlimit const none{3, before.rlim_max};
        setrlimit(RLIMIT_NOFILE, &none);
        // What this shows does not matter, but the failure must not be remembered: the next
        // drawing has to be complete.
        draw();
        setrlimit(RLIMIT_NOFILE, &before);
        // The exit code carries the result to the first process.
        std::_Exit(draw() == std::getenv(kExpected) ? 0 : 1);
    };
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // in a program that has drawn nothing yet
    EXPECT_EXIT(drawTwice(), testing::ExitedWithCode(0), "");
    unsetenv(kExpected);
}

TEST_F(TextDrawingTest, EveryWayGivesTheSamePixels)
{
    auto const expected = Draw({20, 10, 0, 0});

    Canvas shaded(120, 60);
    // Black at both ends, so it looks like the plain brush but is a brush of another kind.
    LinearGradientBrush const gradient({0, 0}, {9, 0}, 0xFF000000, 0xFF000000);
    shaded->DrawString(L"Wavy fjord", -1, &font, {20, 10, 0, 0}, tight, &gradient);
    EXPECT_EQ(shaded.GetPixels(), expected);

    Canvas scaled(120, 60);
    Matrix const twice(2, 0, 0, 2, 0, 0);
    scaled->SetTransform(&twice);
    // Doubled by the transform, size 6 at 10,5 becomes size 12 at 20,10.
    Font const half(L"", 6, FontStyleRegular, UnitPixel);
    scaled->DrawString(L"Wavy fjord", -1, &half, {10, 5, 0, 0}, tight, &black);
    EXPECT_EQ(scaled.GetPixels(), expected);
}

TEST_F(TextDrawingTest, AlignsAroundAPointAndInABox)
{
    auto const width = Measure(L"Wavy fjord").Width;
    StringFormat centered(tight), right(tight);
    centered.SetAlignment(StringAlignmentCenter);
    right.SetAlignment(StringAlignmentFar);

    // Without a width the text ends at the point itself.
    EXPECT_EQ(Draw({60, 10, 0, 0}, &right), Draw({60 - width, 10, 0, 0}));
    // The box reaches from 10 to 110, and the text ends at its right side.
    EXPECT_EQ(Draw({10, 10, 100, 0}, &right), Draw({110 - width, 10, 0, 0}));
    EXPECT_EQ(Draw({10 + width / 2, 10, 0, 0}, &centered), Draw({10, 10, 0, 0}));
    // The middle of the box is at width / 2 - 40 + 50, so half the width to the left of it the
    // text begins at 10.
    EXPECT_EQ(Draw({width / 2 - 40, 10, 100, 0}, &centered), Draw({10, 10, 0, 0}));
}

TEST_F(TextDrawingTest, LinesRunAsTheirFirstLetterDoes)
{
    auto const draw = [&](wchar_t const* text, REAL width, StringFormat const* format) {
        Canvas fresh(120, 60);
        fresh->DrawString(text, -1, &font, {10, 10, width, 0}, format, &black);
        return fresh.GetPixels();
    };
    struct {
        wchar_t const* text;
        wchar_t const* seen; // from the left, as the first sign keeps all letters
    } const cases[] = {
        {L"\u05E9\u05DC a 25.", L"\u202D.a 25 \u05DC\u05E9"},
        {L"a \u05E9\u05DC 25.", L"\u202Da 25 \u05DC\u05E9."},
        {L"\u05E9\u05DC  ", L"\u202D\u05DC\u05E9"},
    };
    for (auto const& c : cases)
        EXPECT_EQ(draw(c.text, 0, tight), draw(c.seen, 0, tight)) << testing::PrintToString(c.text);

    // In a box they begin at the side where it does.
    StringFormat right(tight);
    right.SetAlignment(StringAlignmentFar);
    // A text that begins in Hebrew stands at the right side in both formats, one that begins with
    // a Latin letter does not.
    EXPECT_EQ(draw(L"\u05E9\u05DC a", 100, tight), draw(L"\u05E9\u05DC a", 100, &right));
    EXPECT_NE(draw(L"a \u05E9\u05DC", 100, tight), draw(L"a \u05E9\u05DC", 100, &right));
}

// In a zoomed view, which sets each line by itself, as elsewhere
TEST_F(TextDrawingTest, BrokenLinesRunLikeTheirParagraph)
{
    for (auto const hint : {TextRenderingHintAntiAliasGridFit, TextRenderingHintAntiAlias}) {
        auto const draw = [&](wchar_t const* text) {
            Canvas fresh(120, 60);
            fresh->SetTextRenderingHint(hint);
            fresh->DrawString(text, -1, &font, {0, 0, 60, 0}, tight, &black);
            return fresh.GetPixels();
        };
        // The box of 60 breaks the line before the Latin word. The second text breaks there by
        // itself and adds an unseen mark that makes the new line run from the right, as the
        // paragraph does. Without that rule the Latin word would turn its line around.
        EXPECT_EQ(draw(L"\u05E9\u05DC\u05D5\u05DD\u05E9\u05DC\u05D5 file 2."),
            draw(L"\u05E9\u05DC\u05D5\u05DD\u05E9\u05DC\u05D5 \n\u200Ffile 2."));
        // The same the other way round: the Hebrew line keeps running from the left.
        EXPECT_EQ(draw(L"some words \u05E9\u05DC\u05D5\u05DD\u05E9."),
            draw(L"some words \n\u200E\u05E9\u05DC\u05D5\u05DD\u05E9."));
    }
}

TEST_F(TextDrawingTest, LettersStandOnOneLineWhateverTheTextBeginsWith)
{
    Font const large(L"a family that nobody has", 120, FontStyleRegular, UnitPixel);
    StringFormat right(tight);
    right.SetAlignment(StringAlignmentFar);
    // The text ends at the right side of a canvas that is narrower than one em. The blanks push
    // the first letter out of sight, so only the height at which the last one stands can differ.
    auto const drawEnd = [&](std::wstring const& first) {
        Canvas fresh(60, 150);
        auto const text = first + L"     \u0561"; // an Armenian letter, of another font
        fresh->DrawString(text.c_str(), -1, &large, {60, 0, 0, 0}, &right, &black);
        return fresh.GetPixels();
    };
    EXPECT_EQ(drawEnd(L"\u02EA"), drawEnd(L"a")); // a sign that Chinese is spelled with
}

TEST_F(TextDrawingTest, TurnsWithTheTarget)
{
    auto const pixels = DrawOn({2, -10, 0, 0}, nullptr, [](Canvas& fresh) {
        // Maps x,y to -y,x, so 2,-10 comes to stand at 10,2 and the text runs downwards.
        Matrix const quarterTurn(0, 1, -1, 0, 0, 0);
        fresh->SetTransform(&quarterTurn);
    });
    // The height of the line now lies across, so only the first 15 columns may be touched.
    for (std::size_t i = 0; i < pixels.size(); ++i)
        EXPECT_TRUE(pixels[i] == 0xFFFFFFFF || i % 120 < 15) << i % 120 << ", " << i / 120;
    EXPECT_NE(pixels, Canvas(120, 60).GetPixels());
}

TEST_F(TextDrawingTest, HardEdgesHaveTwoColours)
{
    auto const pixels = DrawOn({5, 5, 0, 0}, nullptr, [](Canvas& fresh) {
        fresh->SetTextRenderingHint(TextRenderingHintSingleBitPerPixelGridFit);
    });
    // No shade between the two may occur, and both must.
    EXPECT_EQ(std::set(pixels.begin(), pixels.end()), (std::set<ARGB>{0xFF000000, 0xFFFFFFFF}));
}

// Callers find the end of a text by its last pixel that is not zero.
TEST_F(TextDrawingTest, LeavesPixelsBetweenLettersAlone)
{
    std::vector<DWORD> memory(60 * 20);
    // The picture works on this memory itself, at 60 pixels of 4 bytes or 240 to a row. The memory
    // must therefore live as long as the picture.
    Bitmap picture(60, 20, 240, PixelFormat32bppRGB, reinterpret_cast<BYTE*>(memory.data()));
    Graphics graphics(&picture);
    SolidBrush const white(0xFFFFFFFF);
    graphics.DrawString(L"l     l", -1, &font, {0, 0, 0, 0}, tight, &white);

    std::string columns;
    for (std::size_t x = 0; x < 60; ++x) {
        auto isSet = false;
        for (std::size_t y = 0; y < 20; ++y)
            isSet |= memory[y * 60 + x] != 0;
        // Adds a sign only where it changes, so a run of equal columns counts once. The result
        // reads as gap, letter, gap, letter, gap.
        if (columns.empty() || columns.back() != (isSet ? '#' : '.'))
            columns += isSet ? '#' : '.';
    }
    EXPECT_EQ(columns, ".#.#.");
}

TEST_F(TextDrawingTest, FindsFontsAndTheirMetrics)
{
    // Asking for the family by name fails, whereas a font of that name has a family after all.
    EXPECT_EQ(FontFamily(L"a family that nobody has").GetLastStatus(), FontFamilyNotFound);
    FontFamily family;
    ASSERT_EQ(font.GetFamily(&family), Ok);
    for (auto const style : {FontStyleRegular, FontStyleBoldItalic}) {
        auto const cell = family.GetCellAscent(style) + family.GetCellDescent(style);
        EXPECT_GT(family.GetCellAscent(style), family.GetCellDescent(style));
        EXPECT_GE(cell, family.GetEmHeight(style));
        EXPECT_GE(family.GetLineSpacing(style), cell);
    }
    // None of these sizes can be drawn: zero, negative, not a number and far too large.
    for (REAL const size : {0.f, -1.f, std::numeric_limits<REAL>::quiet_NaN(), 1e9f})
        EXPECT_FALSE(Font(L"", size, FontStyleRegular, UnitPixel).IsAvailable()) << size;
}

TEST_F(TextDrawingTest, ThreadsSetTextSideBySide)
{
    auto const expected = Draw({20, 10, 0, 0});
    std::vector<std::thread> threads;
    // Has its full size before the threads start, so their references stay valid and each thread
    // writes to a place of its own.
    std::vector<Pixels> drawn(4);
    for (auto& pixels : drawn)
        threads.emplace_back([&] { pixels = Draw({20, 10, 0, 0}); });
    // The pictures may be read only after all threads are done.
    for (auto& thread : threads)
        thread.join();
    EXPECT_EQ(drawn, std::vector<Pixels>(4, expected));
}

} // namespace
} // namespace Gdiplus
