/*
 * Checks a text that rolls through its rectangle, first how it is laid out and painted, then how
 * it moves with time. The drawing fixture needs no window: it builds a control or its parameters
 * directly and turns the resulting lines into strings. The other fixture shows one control and
 * reads its offset as the desk's clock advances. An offset equal to the rectangle's height puts
 * the text at the top, so 50 is that place throughout.
 */
#include "zylui/entry/UI_TextCrawl.h"

#include "support/ControlTest.h"
#include "support/PainterTest.h"
#include "zylcore/text/Convert.h"

namespace zylui::controls {

namespace {

using ::testing::FloatNear;
using ::testing::HasSubstr;

class TextCrawlTest : public ControlTest {
protected:
    // Runs the desk first, so pending work is done before the offset is read. Some callers drop
    // the result and want just that.
    float GetOffset()
    {
        desk.Run();
        return DrawTextCrawlParameters(crawl.get()).GetCrawlOffset();
    }

    boost::intrusive_ptr<UI_TextCrawl> crawl = Show(new UI_TextCrawl, {0, 0, 100, 50});
};

// Letters are half as wide as their font is high.
class TextCrawlDrawTest : public PainterTest {
protected:
    // The lines with the way from one baseline to the next, and the size of other fonts than 10
    std::string Break(wchar_t const* text, float width)
    {
        UI_TextCrawl crawl;
        // The control lives on the stack, so no reference count may delete it.
        crawl.SetNeverDelete();
        crawl.SetFontSize(10);
        crawl.SetCrawlText(text);
        crawl.UI_SetLocalRectF({0, 0, width, 50});
        crawl.UI_GetRecommendedSize(&drawbot);
        std::string result;
        float y = 0;
        for (TextCrawlLine const& line : DrawTextCrawlParameters(&crawl).GetTextLines()) {
            result += (result.empty() ? "" : "/") + zylcore::utility::UTF16to8(line.text);
            // The first line is measured from 0. For "far+20/apart+15" the baselines are at 20 and
            // 35.
            if (line.y - y != UI_TextCrawl::DEFAULT_LINE_SPACING)
                result += "+" + std::to_string(int(line.y - y));
            if (line.font->GetSize() != 10)
                result += "@" + std::to_string(int(line.font->GetSize()));
            y = line.y;
        }
        return result;
    }
};

} // namespace

TEST_F(TextCrawlDrawTest, LinesBreakAtWords)
{
    // A letter is 5 wide at size 10: "one two" takes 35 of 41, but " three" would make it 65.
    // Width 0 sets no limit, and a word that is too wide stays whole. Tags that are understood
    // vanish from the text, while unknown or lower-case ones stay in it.
    struct {
        wchar_t const* text;
        float width;
        char const* lines;
    } const cases[] = {
        {L"one two three", 0, "one two three"}, {L"one two three", 41, "one two/three"},
        {L"one   two", 20, "one/two"}, {L"one\r\n\r\ntwo", 100, "one//two"},
        {L"much too long a word", 21, "much/too/long/a/word"},
        {L"endless", 10, "endless"}, // as the last word
        {L"endless word", 21, "endless/word"}, {L"<B><S4>Title\ntext", 100, "Title@14/text"},
        {L"<P7>far\n<L2>apart", 100, "far+20/apart+15"},
        {L"<b>no <X>tag < 3 <", 200, "<b>no <X>tag < 3 <"}, {L"<S4><X>", 100, "<X>@14"},
        {L"endless\n<S4>text", 21, "endless/<S4>text"}, // goes on as the same paragraph
    };
    for (auto const& c : cases)
        EXPECT_EQ(Break(c.text, c.width), c.lines) << c.text;
}

TEST_F(TextCrawlDrawTest, LinesFadeAtTheEdges)
{
    DrawTextCrawlParameters params;
    params.SetRectF({0, 0, 100, 50});
    drawbot::FontP const font(&supplier, L"", nullptr, 10);
    params.SetTextLines({{L"a", 10, font}, {L"b", 30, font}, {L"c", 60, font}});
    params.SetFadeInOutDist(10);
    params.SetTextColor({1, 0, 0, 1});
    // With the offset at the height of 50, each line is painted at its own y, so 60 is below the
    // bottom.
    params.SetCrawlOffset(50);
    UI_TextCrawl::Draw(params, &drawbot);
    // Near the edge a has alpha 33 hex, which is 51 of 255 or a fifth; b is opaque.
    EXPECT_THAT(surface.lines,
        ::testing::IsSupersetOf(
            {"text #FF000033 \"a\" 0,10 left", "text #FF0000FF \"b\" 0,30 left"}));
    EXPECT_THAT(surface.lines, ::testing::Not(::testing::Contains(HasSubstr("\"c\""))));
}

TEST_F(TextCrawlTest, TheFirstPaintingStartsIt)
{
    crawl->SetCrawlText(L"text");
    crawl->SetCrawlRate(5);
    EXPECT_EQ(GetOffset(), 50); // at the top
    desk.Advance(1000);
    EXPECT_THAT(GetOffset(), FloatNear(55, 1));
    crawl->UI_Pause();
    desk.Advance(1000);
    crawl->UI_Play();
    desk.Advance(1000);
    // Three seconds have gone by, but the paused one does not count: 50 + 2 * 5.
    EXPECT_THAT(GetOffset(), FloatNear(60, 1));
    content->UI_Show(false);
    desk.Advance(10000);
    content->UI_Show(true);
    EXPECT_THAT(GetOffset(), FloatNear(60, 1));
}

TEST_F(TextCrawlTest, ItRollsInAgainOrRests)
{
    struct {
        char const* name;
        // In seconds. Below 0 the first means that it does not start by itself, the second that it
        // stops with the text at the top.
        float beforeStart, beforeRestart;
        // At 40 a second the way is 50 + 41 = 91, so 120 after three seconds is about 29 of the
        // next round, within the tolerance of 27.
        float offsets[5]; // after each second
    } const cases[] = {
        {"again at once", 0, 0, {0, 40, 80, 27, 67}},
        {"again after a pause", 0, 1.5f, {0, 40, 80, 0, 7}},
        {"at rest", 0, -1, {0, 40, 50, 50, 50}},
        {"waits for its start", 2, -1, {0, 0, 0, 40, 50}},
        {"waits for the host", -1, -1, {0, 0, 0, 0, 0}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        content->ChildRemove(crawl);
        crawl = Show(new UI_TextCrawl, {0, 0, 100, 50});
        crawl->SetCrawlText(L"a\nb\nc"); // 41 high
        crawl->SetInitialOffset(0);
        crawl->SetCrawlRate(40);
        crawl->SetPauseBeforeStart(c.beforeStart);
        crawl->SetPauseBeforeRestart(c.beforeRestart);
        for (float const offset : c.offsets) {
            EXPECT_THAT(GetOffset(), FloatNear(offset, 3));
            desk.Advance(1000);
        }
    }
}

TEST_F(TextCrawlTest, ItStandsWhereItIsWithoutARate)
{
    for (float const beforeRestart : {0.f, -1.f}) {
        crawl->SetCrawlText(L"text");
        crawl->SetPauseBeforeRestart(beforeRestart);
        crawl->SetInitialOffset(0);
        // 20 + 0 + 20 gives 40, still short of 50, so neither a rest nor a new round can hide an
        // error.
        for (float const rate : {20.f, 0.f, 20.f}) {
            crawl->SetCrawlRate(rate);
            GetOffset();
            desk.Advance(1000);
        }
        EXPECT_THAT(GetOffset(), FloatNear(40, 3));
    }
}

TEST_F(TextCrawlTest, ItPausesBeforeEachStart)
{
    crawl->SetCrawlText(L"text");
    crawl->SetCrawlRate(5);
    crawl->SetPauseBeforeStart(2);
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(GetOffset(), 50);
        desk.Advance(1900);
        EXPECT_EQ(GetOffset(), 50);
        // Four seconds in all, of which two are the pause, give 50 + 2 * 5.
        desk.Advance(2100);
        EXPECT_THAT(GetOffset(), FloatNear(60, 1));
        crawl->StartCrawl();
    }
}

} // namespace zylui::controls
