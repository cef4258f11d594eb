#include "WindowTest.h"

#include "platform/desktop/headless.h"
#include "support/Canvas.h"
#include "support/EditState.h"
#include "support/TemporaryFolder.h"
#include "zylui/platform/ole/ole.h"

#include <malloc.h>
#include <sys/resource.h>

#include <climits>
#include <fstream>
#include <iterator>
#include <optional>
#include <random>
#include <set>

namespace {

class EditTest : public WindowTest {
protected:
    HWND main = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, 400, 300});
    HWND edit = nullptr;
    std::vector<UINT> notified;

    void Open(DWORD style, int width = 300)
    {
        On("main", WM_COMMAND, [this](HWND, WPARAM wParam, LPARAM) {
            notified.push_back(HIWORD(wParam));
            return 0;
        });
        DestroyWindow(edit);
        edit = CreateWindowExW(0, L"EDIT", nullptr, WS_CHILD | WS_VISIBLE | style, 0, 0, width, 100,
            main, nullptr, nullptr, nullptr);
        SetFocus(edit);
        desk.Run();
        notified.clear();
    }

    std::wstring GetState() const { return GetEditState(edit); }

    void SetText(wchar_t const* text) { SetWindowTextW(edit, text); }
    void SetHundredLines()
    {
        std::wstring text;
        for (int i = 0; i < 100; ++i)
            text += L"line\r\n";
        SetText(text.c_str());
    }
    LRESULT Send(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const
    {
        return SendMessageW(edit, message, wParam, lParam);
    }
    void Replace(wchar_t const* text) { Send(EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(text)); }

    // On which lines its characters are, and where some of them stand
    static std::vector<LRESULT> GetLines(HWND window, std::size_t length)
    {
        std::vector<LRESULT> lines{SendMessageW(window, EM_GETLINECOUNT, 0, 0)};
        auto const getPoint = [=](std::size_t place) {
            auto const point = SendMessageW(window, EM_POSFROMCHAR, place, 0);
            return POINT{GET_X_LPARAM(point), GET_Y_LPARAM(point)};
        };
        auto const first = getPoint(0); // which may be out of view
        for (std::size_t place = 0; place <= length; place += 3)
            lines.push_back(SendMessageW(window, EM_LINEFROMCHAR, place, 0));
        for (std::size_t place = 0; place <= length; place += 1 + length / 10) {
            lines.push_back(getPoint(place).x - first.x);
            lines.push_back(getPoint(place).y - first.y);
        }
        return lines;
    }

    // As people see it, or nothing
    std::optional<POINT> FindCaret()
    {
        auto const shown = desk.GetScreenshot(main);
        HideCaret(edit);
        auto const hidden = desk.GetScreenshot(main);
        ShowCaret(edit);
        for (LONG y = 0; y < 100; ++y) {
            for (LONG x = 0; x < 300; ++x) {
                if (shown.At(x, y) != hidden.At(x, y))
                    return POINT{x, y};
            }
        }
        return std::nullopt;
    }
};

TEST_F(EditTest, KeysMoveSelectAndDelete)
{
    Open(ES_MULTILINE | ES_AUTOHSCROLL);
    struct {
        int key;
        std::initializer_list<int> held;
        wchar_t const* state;
    } const cases[] = {
        {VK_RIGHT, {}, L"o|ne two\r\nthree"},
        {VK_RIGHT, {VK_CONTROL}, L"one |two\r\nthree"},
        {VK_END, {VK_SHIFT}, L"one [two]\r\nthree"},
        {VK_RIGHT, {VK_SHIFT}, L"one [two\r\n]three"}, // past both characters of the line's end
        {VK_LEFT, {}, L"one |two\r\nthree"},
        {VK_DOWN, {}, L"one two\r\nthre|e"},
        {VK_HOME, {}, L"one two\r\n|three"},
        {VK_BACK, {}, L"one two|three"},
        {VK_RETURN, {}, L"one two\r\n|three"},
        {VK_UP, {}, L"|one two\r\nthree"},
        {VK_DELETE, {VK_CONTROL}, L"|two\r\nthree"},
        {'X', {}, L"x|two\r\nthree"},
        {'Z', {VK_CONTROL}, L"[one ]two\r\nthree"},
        {'Z', {VK_CONTROL}, L"[x]two\r\nthree"},
        {'A', {VK_CONTROL}, L"[xtwo\r\nthree]"},
        {VK_DELETE, {}, L"|"},
    };
    SetText(L"one two\r\nthree");
    for (auto const& c : cases) {
        desk.Press(c.key, c.held);
        EXPECT_EQ(GetState(), c.state);
    }
}

// As an input method has it under construction
TEST_F(EditTest, TheCaretStopsBesideWhatReadersSeeAsOneCharacter)
{
    struct {
        char const* name;
        std::wstring character;
    } const cases[] = {
        {"a letter with an accent of its own", L"e\u0301"},
        {"a thumb with a skin tone", L"\U0001F44D\U0001F3FD"},
        {"a family", L"\U0001F468\u200D\U0001F469\u200D\U0001F466"},
        {"a flag", L"\U0001F1E9\U0001F1EA"},
        {"a Thai syllable", L"\u0E01\u0E34"},
        {"joined Hindi consonants", L"\u0915\u094D\u0937\u093F"},
        {"a Chinese character", L"\u4E2D"},
    };
    Open(ES_AUTOHSCROLL);
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        std::wstring const& one = each.character;
        SetText((L"a" + one + one + L"\u05E9").c_str()); // in a line of both directions
        Send(EM_SETSEL, 1, 1);
        desk.Press(VK_RIGHT);
        EXPECT_EQ(GetState(), L"a" + one + L"|" + one + L"\u05E9");
        desk.Press(VK_LEFT);
        EXPECT_EQ(GetState(), L"a|" + one + one + L"\u05E9");
        SetText((one + one + one).c_str());
        desk.Press(VK_RIGHT);
        EXPECT_EQ(GetState(), one + L"|" + one + one);
        desk.Press(VK_END);
        EXPECT_EQ(FindCaret()->x, GET_X_LPARAM(Send(EM_POSFROMCHAR, 3 * one.size())));
        desk.Press(VK_LEFT);
        EXPECT_EQ(GetState(), one + one + L"|" + one);
        desk.Press(VK_DELETE);
        EXPECT_EQ(GetState(), one + one + L"|");
    }
}

TEST_F(EditTest, BackspaceTakesTheLastSignOfASyllable)
{
    struct {
        char const* name;
        wchar_t const* typed;
        wchar_t const* left;
    } const cases[] = {
        {"Thai, a wrong tone", L"\u0E17\u0E35\u0E48", L"\u0E17\u0E35|"},
        {"Hindi, a wrong vowel", L"\u0915\u094D\u0937\u093F", L"\u0915\u094D\u0937|"},
        {"Hebrew with a vowel", L"\u05D1\u05B8", L"\u05D1|"},
        {"a letter with an accent of its own", L"e\u0301", L"|"},
        {"a thumb with a skin tone", L"\U0001F44D\U0001F3FD", L"|"},
        {"a family", L"\U0001F468\u200D\U0001F469\u200D\U0001F466", L"|"},
        {"a flag", L"\U0001F1E9\U0001F1EA", L"|"},
        {"a key", L"1\uFE0F\u20E3", L"|"},
    };
    Open(ES_AUTOHSCROLL);
    for (auto const& each : cases) {
        SetText(each.typed);
        desk.Press(VK_END);
        desk.Press(VK_BACK);
        EXPECT_EQ(GetState(), each.left) << each.name;
    }
}

TEST_F(EditTest, TheCaretStandsWhereTheNextLetterComes)
{
    struct {
        char const* name;
        std::wstring text;
        bool runsRight;
    } const cases[] = {
        {"English", L"abc", true},
        {"Hebrew", L"\u05E9\u05DC\u05D5", false},
        {"Hebrew after English", L"abc \u05E9\u05DC\u05D5", false},
        {"English after Hebrew", L"\u05E9\u05DC\u05D5 abc", true},
        {"a blank after Hebrew", L"\u05E9\u05DC\u05D5 ", false},
        {"a full stop after Hebrew", L"\u05E9\u05DC\u05D5.", false},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        Open(ES_AUTOHSCROLL);
        desk.Type(each.text);
        auto const last = each.text.size() - 1;
        auto const getX = [&](std::size_t place) {
            return GET_X_LPARAM(Send(EM_POSFROMCHAR, place));
        };
        int const width = std::abs(getX(last) - getX(last - 1));
        auto const caret = FindCaret();
        ASSERT_TRUE(caret);
        int const distance = (caret->x - getX(last)) * (each.runsRight ? 1 : -1);
        EXPECT_GT(distance, 0);
        EXPECT_LT(distance, 2 * width);
    }
}

TEST_F(EditTest, EachLetterTypedIsSeen)
{
    std::wstring const hebrew = L"\u05E9\u05DC\u05D5\u05DD ", english = L"word ";
    for (auto const& [before, word] : {std::pair(english, english), std::pair(hebrew, hebrew),
             std::pair(english, hebrew), std::pair(hebrew, english)}) {
        Open(ES_AUTOHSCROLL, 100);
        for (int i = 0; i < 10; ++i)
            desk.Type(before);
        for (std::size_t i = 0; i < 4; ++i) {
            desk.Type(word.substr(i, 1));
            auto const x = GET_X_LPARAM(Send(EM_POSFROMCHAR, 10 * before.size() + i));
            EXPECT_GE(x, 0) << i;
            EXPECT_LE(x, 100) << i;
        }
    }
}

TEST_F(EditTest, ALongTextBeginsInViewWhateverItsScript)
{
    Open(ES_AUTOHSCROLL, 100);
    for (std::wstring const word : {L"word ", L"\u05E9\u05DC\u05D5\u05DD "}) {
        std::wstring text;
        for (int i = 0; i < 100; ++i)
            text += word;
        SetText(text.c_str());
        auto const first = GET_X_LPARAM(Send(EM_POSFROMCHAR, 0));
        EXPECT_GE(first, 0);
        EXPECT_LE(first, 100);
    }
}

TEST_F(EditTest, EachLineBeginsAtTheSideOfItsFirstLetter)
{
    for (DWORD const style : {ES_AUTOHSCROLL, ES_MULTILINE, ES_MULTILINE | ES_AUTOHSCROLL}) {
        Open(style);
        auto const getX = [&](std::size_t place) {
            return GET_X_LPARAM(Send(EM_POSFROMCHAR, place));
        };
        SetText(L"\u05E9\u05DC a");
        EXPECT_GT(getX(0), 290) << style;
        SetText(L"a \u05E9\u05DC");
        EXPECT_EQ(getX(0), 0) << style;
    }
}

TEST_F(EditTest, ASignTurnsTheLettersBehindIt)
{
    Open(ES_AUTOHSCROLL);
    auto const draw = [&](wchar_t const* text) {
        SetText(text);
        return desk.GetScreenshot(main).pixels;
    };
    EXPECT_EQ(draw(L"ab \u202Ec(d\u202C e"), draw(L"ab d)c e"));
    EXPECT_EQ(draw(L"ab \u202D\u05E9\u05DC"), draw(L"ab \u05DC\u05E9"));
}

TEST_F(EditTest, LettersStandOnOneLineWhateverTheTextBeginsWith)
{
    Open(ES_AUTOHSCROLL);
    LOGFONTW description = {};
    description.lfHeight = -200;
    auto* const font = CreateFontIndirectW(&description);
    Send(WM_SETFONT, reinterpret_cast<WPARAM>(font));
    auto const drawEnd = [&](std::wstring const& first) {
        SetText((first + L"        \u0561").c_str()); // an Armenian letter, of another font
        desk.Press(VK_END);
        return desk.GetScreenshot(main).pixels;
    };
    EXPECT_EQ(drawEnd(L"\u02EA"), drawEnd(L"a")); // a sign that Chinese is spelled with
    DeleteObject(font);
}

TEST_F(EditTest, TheCaretIsInViewAfterEachStep)
{
    struct {
        char const* name;
        std::vector<std::wstring> parts;
    } const scripts[] = {
        {"Hebrew", {L"\u05E9", L"\u05DC\u05D5\u05DD ", L" ", L"25", L"a.mov", L"("}},
        {"Arabic", {L"\u0633", L"\u0644\u0627\u0645 ", L" ", L"\u0662\u0665", L"a.mov", L"\u202E"}},
        {"Thai", {L"\u0E17\u0E35\u0E48", L"\u0E19\u0E31\u0E48\u0E07", L" ", L"a"}},
        {"Hindi", {L"\u0915\u094D\u0937\u093F", L"\u0924\u093F\u091C", L" ", L"a"}},
        {"emoji", {L"\U0001F44D\U0001F3FD", L"\U0001F468\u200D\U0001F469", L"\u05E9", L"a "}},
    };
    constexpr int kKeys[] = {
        VK_LEFT, VK_RIGHT, VK_HOME, VK_END, VK_BACK, VK_DELETE, VK_UP, VK_DOWN};
    // In a picture it may hide in the frame of a character that no font has.
    auto& scene = dynamic_cast<platform::HeadlessDesktop&>(platform::Desktop::Get()).scene;
    scene.hasInputMethod = true;
    for (DWORD const style : {ES_AUTOHSCROLL, ES_MULTILINE, ES_MULTILINE | ES_AUTOHSCROLL}) {
        for (auto const& script : scripts) {
            Open(style, 90);
            std::mt19937 random(1);
            auto const pick = [&](std::size_t below) { return random() % below; };
            for (int i = 0; i < 100; ++i) {
                if (pick(2))
                    desk.Type(script.parts[pick(script.parts.size())]);
                else if (pick(10) == 0)
                    desk.Press(VK_RETURN);
                else if (auto const key = kKeys[pick(std::size(kKeys))]; pick(4))
                    desk.Press(key);
                else
                    desk.Press(key, {pick(2) ? VK_SHIFT : VK_CONTROL});
                auto const& place = scene.writingPlace; // below the caret
                ASSERT_TRUE(
                    place && place->x >= 0 && place->x < 90 && place->y > 0 && place->y <= 100)
                    << script.name << ", style " << style << ", step " << i;
            }
        }
    }
}

// Whoever holds an arrow key gets through a line of both directions and sees each step.
TEST_F(EditTest, ArrowsGoThroughMixedLinesAsPeopleSeeThem)
{
    for (std::wstring const text : {
             L"abc \u05E9\u05DC\u05D5\u05DD 25 \u05D8\u05D5\u05D1 def",
             L"\u05E9\u05DC\u05D5\u05DD file.mov 25 \u05D8\u05D5\u05D1.",
             L"25 \u05E9\u05DC file",
             L"\u05E9\u05DC\u05D5\u05DD",
         }) {
        Open(ES_AUTOHSCROLL);
        SetText(text.c_str());
        bool const runsRight = text[0] == L'a';
        desk.Press(runsRight ? VK_HOME : VK_END);
        int x = FindCaret()->x;
        std::set<std::wstring> states = {GetState()};
        for (std::size_t i = 0; i < text.size(); ++i) {
            desk.Press(VK_RIGHT);
            int const next = FindCaret()->x;
            EXPECT_GT(next, x) << i;
            x = next;
            states.insert(GetState());
        }
        EXPECT_EQ(states.size(), text.size() + 1);
        desk.Press(VK_RIGHT);
        EXPECT_EQ(FindCaret()->x, x);
    }
}

// Wherever it begins, and whatever shares a place there.
TEST_F(EditTest, AnArrowThatIsHeldReachesBothEnds)
{
    for (std::wstring const text : {
             L"\u0662\u0665-\u0662\u0665", // a date
             L"a \u0662\u0665 \u0662\u0665",
             L"\u05E9 a\u0915\u094D\u0937\u093F",
         }) {
        Open(ES_AUTOHSCROLL);
        SetText(text.c_str());
        bool const runsRight = text[0] != L'\u05E9';
        for (bool const right : {runsRight, !runsRight}) {
            for (std::size_t i = 0; i <= text.size(); ++i)
                desk.Press(right ? VK_RIGHT : VK_LEFT);
            EXPECT_EQ(GetState(), right == runsRight ? text + L"|" : L"|" + text);
        }
    }
}

TEST_F(EditTest, HomeLeadsToWhereABrokenLineBegins)
{
    Open(ES_MULTILINE, 60);
    for (std::wstring const text : {L"some \u05E9\u05DC\u05D5\u05DD\u05E9\u05DC\u05D5",
             L"\u05E9\u05DC\u05D5\u05DD file.mov"}) {
        SetText(text.c_str());
        Send(EM_SETSEL, 7, 7);
        desk.Press(VK_HOME);
        EXPECT_EQ(GetState(), std::wstring(text).insert(5, L"|"));
        EXPECT_EQ(FindCaret()->x, text[0] == L's' ? 0 : 59);
        desk.Press(text[0] == L's' ? VK_RIGHT : VK_LEFT);
        EXPECT_NE(GetState(), text + L"|") << "it goes through the word";
    }
}

TEST_F(EditTest, UpAndDownGoOnFromWhereTheProgramPutsTheCaret)
{
    Open(ES_MULTILINE);
    SetText(L"one\r\ntwo\r\nsix");
    desk.Press(VK_END);
    desk.Press(VK_DOWN);
    Send(EM_SETSEL, 5, 5);
    desk.Press(VK_DOWN);
    EXPECT_EQ(GetState(), L"one\r\ntwo\r\n|six");
}

TEST_F(EditTest, UpAndDownLeadNowhereFromTheOnlyLine)
{
    Open(ES_MULTILINE);
    SetText(L"abc \u05E9\u05DC\u05D5\u05DD def");
    for (int const key : {VK_UP, VK_DOWN, VK_PRIOR, VK_NEXT}) {
        Send(EM_SETSEL, 4, 4); // where the word ends, too, as people see it
        desk.Press(key, {VK_SHIFT});
        EXPECT_EQ(GetState(), L"abc |\u05E9\u05DC\u05D5\u05DD def");
    }
}

TEST_F(EditTest, ALineBrokenInsideAWordHasItsEndBehindTheLastCharacter)
{
    Open(ES_MULTILINE, 100);
    for (std::wstring const& text : {std::wstring(L"/volumes/projects/takes/2024"),
             std::wstring(60, L'\u4E2D'), std::wstring(60, L'\u05E9')}) {
        SetText(text.c_str());
        std::size_t second = 0;
        while (Send(EM_LINEFROMCHAR, second) == 0)
            ++second;
        ASSERT_LT(second, text.size());
        auto const expected = std::wstring(text).insert(second, L"|");
        desk.Press(VK_END);
        EXPECT_EQ(GetState(), expected);
        EXPECT_LT(FindCaret()->y, 5);
        desk.Press(VK_END);
        desk.Press(VK_HOME);
        EXPECT_EQ(GetState(), L"|" + text);
        desk.Click({text[0] == L'\u05E9' ? 0 : 99, 5});
        EXPECT_EQ(GetState(), expected);
        desk.Advance(1000);
    }
}

TEST_F(EditTest, ADoubleClickSelectsAWordOrANumber)
{
    Open(ES_AUTOHSCROLL);
    struct {
        wchar_t const* text;
        std::size_t place;
        wchar_t const* state;
    } const cases[] = {
        {L"25.40 mm", 0, L"[25.40] mm"},
        {L"1,000.5", 0, L"[1,000.5]"},
        {L"1. Day", 0, L"[1]. Day"},
        {L"No.5", 0, L"[No].5"},
        {L"Don't stop", 4, L"[Don't] stop"},
        {L"l\u2019amour", 3, L"[l\u2019amour]"},
        {L"\u201CHello\u201D she said", 5, L"\u201C[Hello]\u201D she said"},
        {L"night\u2014day", 6, L"night\u2014[day]"},
        {L"take\u2026two", 1, L"[take]\u2026two"},
        {L"10\u00A0000 frames", 7, L"10\u00A0000 [frames]"},
        {L"\u4F60\u597D\u3002\u518D\u89C1", 1, L"[\u4F60\u597D]\u3002\u518D\u89C1"},
        {L"\u0E40\u0E1E\u0E37\u0E48\u0E2D\u0E19\u0E14\u0E35", 0,
            L"[\u0E40\u0E1E\u0E37\u0E48\u0E2D\u0E19]\u0E14\u0E35"},
        {L"\u05E9\u05DC\u05D5\u05DD file", 1, L"[\u05E9\u05DC\u05D5\u05DD] file"},
    };
    for (auto const& each : cases) {
        SetText(each.text);
        auto const getX = [&](std::size_t place) {
            return GET_X_LPARAM(Send(EM_POSFROMCHAR, place));
        };
        int const x = getX(each.place);
        desk.Click({x + (getX(each.place + 1) < x ? -2 : 2), 5}, 2);
        EXPECT_EQ(GetState(), each.state);
        desk.Advance(1000);
    }
}

TEST_F(EditTest, AnEmojiIsAWordByItself)
{
    Open(ES_AUTOHSCROLL);
    for (std::wstring const emoji : {L"\U0001F44D\U0001F3FD", L"\u2764\uFE0F",
             L"\U0001F468\u200D\U0001F469\u200D\U0001F466", L"\U0001F1E9\U0001F1EA"}) {
        SetText((L"great " + emoji).c_str());
        desk.Click({299, 5}, 2);
        EXPECT_EQ(GetState(), L"great [" + emoji + L"]");
        desk.Press(VK_END);
        desk.Press(VK_BACK, {VK_CONTROL});
        EXPECT_EQ(GetState(), L"great |");
        desk.Advance(1000);
    }
}

TEST_F(EditTest, ADragGoesOnByWhatItsPressesSelected)
{
    Open(ES_MULTILINE);
    SetText(L"one two three\r\nfour five\r\nsix");
    auto const getPoint = [&](std::size_t place) {
        auto const found = Send(EM_POSFROMCHAR, place);
        return POINT{GET_X_LPARAM(found) + 2, GET_Y_LPARAM(found) + 5};
    };
    struct {
        int presses;
        std::size_t to;
        wchar_t const* state;
    } const cases[] = {
        {2, 5, L"one [two] three\r\nfour five\r\nsix"},
        {2, 10, L"one [two three]\r\nfour five\r\nsix"},
        {2, 1, L"[one two] three\r\nfour five\r\nsix"},
        {3, 5, L"[one two three]\r\nfour five\r\nsix"},
        {3, 17, L"[one two three\r\nfour five]\r\nsix"},
    };
    for (auto const& each : cases) {
        desk.Click(getPoint(5), each.presses - 1);
        desk.Hold(VK_LBUTTON);
        desk.MoveTo(getPoint(each.to));
        desk.Release(VK_LBUTTON);
        EXPECT_EQ(GetState(), each.state);
        desk.Advance(1000);
    }
}

TEST_F(EditTest, ADraftShowsAtTheCaretAndStaysWhenThatMoves)
{
    Open(0);
    SetText(L"one two");
    desk.Press(VK_RIGHT);
    auto const getPixels = [&] { return desk.GetScreenshot(main).pixels; };
    auto const before = getPixels();
    platform::Desktop::Event draft;
    draft.type = platform::Desktop::Event::Type::Draft;
    for (auto const* const text : {L"k", L"ka"}) {
        draft.text = text;
        desk.Push(draft);
        desk.Run();
    }
    EXPECT_EQ(GetState(), L"o|ne two");
    EXPECT_NE(getPixels(), before);

    desk.Click({299, 5});
    EXPECT_EQ(GetState(), L"okane two|");
}

TEST_F(EditTest, ADraftStandsWhereItsTextWillBe)
{
    std::wstring const hebrew = L"\u05E9\u05DC\u05D5\u05DD";
    struct {
        char const* name;
        DWORD style;
        std::wstring text;
        std::size_t start, end; // of the selection
        std::wstring draft;
    } const cases[] = {
        {"within a word", 0, L"one two", 1, 1, L"ka"},
        {"instead of a word", 0, L"one two", 0, 3, L"ka"},
        {"Hebrew", 0, hebrew + L' ' + hebrew, 5, 5, hebrew},
        {"Hebrew in English", 0, L"one two", 4, 4, hebrew},
        {"beyond the field", ES_AUTOHSCROLL, std::wstring(20, L'a'), 20, 20, L"ka"},
        {"on the next line", ES_MULTILINE, L"one two three ", 14, 14, L"four"},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        Open(each.style, 80);
        HideCaret(edit);
        SetText(each.text.c_str());
        Send(EM_SETSEL, each.start, static_cast<LPARAM>(each.end));
        platform::Desktop::Event event;
        event.type = platform::Desktop::Event::Type::Draft;
        event.text = each.draft;
        desk.Push(event);
        auto const drafted = desk.GetScreenshot(main);
        event.type = platform::Desktop::Event::Type::DraftEnd;
        desk.Push(event);
        auto const typed = desk.GetScreenshot(main);
        EXPECT_EQ(static_cast<int>(Send(WM_GETTEXTLENGTH)),
            static_cast<int>(each.text.size() + each.draft.size() + each.start - each.end));
        std::set<LONG> rows; // in which they differ
        for (LONG y = 0; y < 100; ++y) {
            for (LONG x = 0; x < 80; ++x) {
                if (drafted.At(x, y) != typed.At(x, y))
                    rows.insert(y);
            }
        }
        EXPECT_EQ(rows.size(), 1) << "but for the line under it";
    }
}

TEST_F(EditTest, ThePointerSelects)
{
    Open(0);
    SetText(L"one two three");
    desk.Click({0, 5});
    EXPECT_EQ(GetState(), L"|one two three");
    desk.Advance(1000);
    desk.Drag({0, 5}, {299, 5});
    EXPECT_EQ(GetState(), L"[one two three]");
    desk.Click({3, 5}, 2);
    EXPECT_EQ(GetState(), L"[one] two three");
    desk.Advance(1000);
    Send(EM_SETPASSWORDCHAR, L'*');
    desk.Click({3, 5}, 2);
    EXPECT_EQ(GetState(), L"[one two three]"); // nobody sees where its words end
}

TEST_F(EditTest, ThePointerFindsPlacesBetweenLettersThatAreDrawnAsOne)
{
    Open(ES_AUTOHSCROLL);
    SetText(L"office");
    std::set<int> places;
    for (int x = 0; x < 100; ++x)
        places.insert(LOWORD(Send(EM_CHARFROMPOS, 0, MAKELPARAM(x, 5))));
    EXPECT_EQ(places, (std::set{0, 1, 2, 3, 4, 5, 6}));
}

TEST_F(EditTest, ASelectionGrowsWhileThePointerRestsBesideTheText)
{
    Open(0, 100);
    std::wstring const text(200, L'm');
    SetText(text.c_str());
    desk.MoveTo({5, 5});
    desk.Hold(VK_LBUTTON);
    for (int const x : {101, -1}) {
        SetCapture(main);
        SetCapture(edit); // gets the mouse back
        desk.MoveTo({x, 5});
        desk.Advance(20'000);
        EXPECT_EQ(GetState(), x > 0 ? L"[" + text + L"]" : L"|" + text);
    }
    desk.MoveTo({101, 5});
    auto const state = GetState();
    desk.Release(VK_LBUTTON);
    desk.Advance(1000);
    EXPECT_EQ(GetState(), state);
}

// Also in the last row, which mostly is seen in part
TEST_F(EditTest, TheMouseSelectsWhatItPointsAt)
{
    Open(ES_MULTILINE);
    SetHundredLines();
    int const height = GET_Y_LPARAM(Send(EM_POSFROMCHAR, 6)), row = 100 / height;
    ASSERT_NE(row * height, 100);
    auto const getSelection = [&] {
        auto const selection = Send(EM_GETSEL);
        return std::pair<int, int>(LOWORD(selection), HIWORD(selection));
    };
    int const start = 6 * row;
    desk.Click({1, 99}, 2);
    EXPECT_EQ(getSelection(), std::pair(start, start + 4));
    desk.Advance(1000);
    for (LONG const from : {99, 0}) {
        desk.MoveTo({0, from});
        desk.Hold(VK_LBUTTON);
        for (LONG i = 0; i < 8; ++i) { // an unsteady hand
            desk.MoveTo({i % 2, 99});
            desk.Advance(100);
        }
        EXPECT_EQ(getSelection(), std::pair(from ? start : 0, start));
        EXPECT_EQ(Send(EM_GETFIRSTVISIBLELINE), 0);
        desk.Release(VK_LBUTTON);
        desk.Advance(1000);
    }
    desk.Hold(VK_LBUTTON);
    desk.MoveTo({0, 105}); // below the text, which comes up
    desk.Advance(20'000);
    EXPECT_EQ(getSelection(), std::pair(start, 600));
}

TEST_F(EditTest, AClickInALongLineShowsItsCaret)
{
    for (int width = 80; width < 100; ++width) { // which cut the letters at other places
        Open(0, width);
        SetText(L"The quick brown fox jumps over the lazy dog");
        desk.Click({width - 2, 5});
        auto const caret = FindCaret();
        EXPECT_TRUE(caret && caret->x > width - 20) << width;
        desk.Advance(1000);
    }
}

// Such as on its frame, for as long as people take
TEST_F(EditTest, AClickBesideALongLineSelectsNothing)
{
    Open(0, 100);
    Send(EM_SETMARGINS, EC_LEFTMARGIN, MAKELPARAM(4, 0));
    SetText(std::wstring(200, L'm').c_str());
    desk.Press(VK_END);
    desk.MoveTo({1, 5});
    desk.Hold(VK_LBUTTON);
    desk.Advance(300);
    desk.MoveTo({0, 5});
    desk.Release(VK_LBUTTON);
    auto const selection = Send(EM_GETSEL);
    EXPECT_EQ(LOWORD(selection), HIWORD(selection));
    EXPECT_GT(LOWORD(selection), 100);
}

TEST_F(EditTest, WhatIsSelectedIsHighlightedInEachDirectionOfWriting)
{
    Open(0);
    SetText(L"abc שלום עולם def"); // the first Hebrew word stands to the right of the other
    auto const getHighlight = [&](WPARAM start, LPARAM end) {
        Send(EM_SETSEL, start, end);
        auto const picture = desk.GetScreenshot(main);
        std::vector<int> columns;
        for (int x = 0; x < 300; ++x) {
            if ((picture.At(x, 1) & 0xFFFFFF) == 0x2F7BD1)
                columns.push_back(x);
        }
        return columns;
    };
    auto const word = getHighlight(4, 8);
    auto const more = getHighlight(2, 8);
    EXPECT_FALSE(word.empty());
    EXPECT_GT(more.size(), word.size());
    EXPECT_TRUE(std::includes(more.begin(), more.end(), word.begin(), word.end()));
}

TEST_F(EditTest, TheLimitHoldsForInputOnly)
{
    Open(0);
    Send(EM_LIMITTEXT, 4);
    desk.Type(L"abcdef");
    EXPECT_EQ(GetState(), L"abcd|");
    SetText(L"longer than that");
    Send(EM_SETSEL, 0, -1);
    Replace(L"123456\r\n78");
    EXPECT_EQ(GetState(), L"1234|");
    Send(EM_SETSEL, 0, -1);
    Replace(L"cafe\u0301");
    EXPECT_EQ(GetState(), L"caf|");

    Open(ES_MULTILINE);
    Send(EM_LIMITTEXT, 3);
    desk.Type(L"ab");
    desk.Press(VK_RETURN); // there is room for half a line end
    EXPECT_EQ(GetState(), L"ab|");
}

TEST_F(EditTest, EveryChangeIsTold)
{
    Open(0);
    SetText(L"a");
    desk.Press('B');
    Replace(L"c");
    SetFocus(main);
    EXPECT_EQ(notified, (std::vector<UINT>{EN_CHANGE, EN_CHANGE, EN_CHANGE, EN_KILLFOCUS}));

    Open(ES_MULTILINE);
    SetText(L"a");
    EXPECT_EQ(notified, std::vector<UINT>{});
}

TEST_F(EditTest, TheEndOfALineLooksTheSameHoweverLongItIs)
{
    Open(ES_AUTOHSCROLL);
    std::set<std::vector<DWORD>> pictures;
    for (int length : {100, 100'000}) {
        SetText((std::wstring(length, L'-') + L"end").c_str());
        desk.Press(VK_END);
        pictures.insert(desk.GetScreenshot(main).pixels);
    }
    EXPECT_EQ(pictures.size(), 1u);
    SetText(L"");
    pictures.insert(desk.GetScreenshot(main).pixels);
    EXPECT_EQ(pictures.size(), 2u);
}

TEST_F(EditTest, TabsLeadToTheSameColumnsWhateverStandsBeforeThem)
{
    Open(ES_MULTILINE | ES_AUTOHSCROLL);
    auto const getX = [&](std::wstring const& line) {
        SetText((line + L"end").c_str());
        return GET_X_LPARAM(Send(EM_POSFROMCHAR, line.size()));
    };
    auto const column = getX(L"\t");
    for (std::wstring const cell : {L"a\t", L"a \u05E9\u05DC\t", L"a \u05E9\u05DC 25\t",
             L"a line as long as some that programs write into their logs, with a path and "
             L"more\t"}) {
        std::wstring line;
        for (int i = 0; i < 40; ++i) {
            line += cell;
            EXPECT_EQ(getX(line) % column, 0) << "behind " << line.size() << " letters";
        }
    }
}

// Such as those of a file's name, which has no blank where a line could be parted
TEST_F(EditTest, ArabicLettersJoinEachOtherInALongWord)
{
    std::wstring name;
    for (int i = 0; i < 20; ++i)
        name += L"\u0645\u0643\u062A\u0628\u062A\u0646_";
    SetWindowPos(main, nullptr, 0, 0, 1000, 100, 0);
    std::set<std::vector<DWORD>> pictures;
    for (DWORD const style : {ES_AUTOHSCROLL, ES_MULTILINE}) { // which is measured as a whole
        Open(style, 990);
        SetText(name.c_str());
        HideCaret(edit);
        desk.Press(VK_HOME);
        pictures.insert(desk.GetScreenshot(main).pixels);
    }
    EXPECT_EQ(pictures.size(), 1u);
}

// Before any other test, since a program reads the user's settings for fonts once.
TEST(EditDeathTest, LettersStayTheSameWhenAnotherScriptJoinsThem)
{
    auto const getPicture = [](wchar_t const* text) {
        platform::TestDesk desk;
        HWND const edit = CreateWindowExW(0, L"EDIT", nullptr, WS_POPUP | WS_VISIBLE, 0, 0, 60, 20,
            nullptr, nullptr, nullptr, nullptr);
        SetWindowTextW(edit, text);
        desk.Run();
        Canvas canvas(60, 20);
        Gdiplus::Font const font(L"Tahoma", 12, Gdiplus::FontStyleRegular, Gdiplus::UnitPixel);
        Gdiplus::SolidBrush const black(0xFF000000);
        canvas->DrawString(
            text, -1, &font, {0, 0, 0, 0}, Gdiplus::StringFormat::GenericTypographic(), &black);
        return std::pair(desk.GetScreenshot(edit).pixels, canvas.GetPixels());
    };
    for (std::string const setting : {
             "<edit name='hinting'><bool>false</bool></edit>"
             "<edit name='antialias'><bool>false</bool></edit>",
             "<edit name='hintstyle'><const>hintfull</const></edit>",
             "<edit name='rgba'><const>rgb</const></edit>",
             "<edit name='fontfeatures'><string>smcp</string></edit>",
             // The font that has the other script is a tall one.
             "<test name='family' compare='not_eq'><string>Roboto</string></test><edit "
             "name='pixelsize'><times><name>pixelsize</name><double>1.5</double></times></edit>",
         }) {
        TemporaryFolder const folder;
        std::filesystem::create_directory(folder.path / "fontconfig");
        std::ofstream(folder.path / "fontconfig/fonts.conf")
            << "<fontconfig><match target='font'>" + setting + "</match></fontconfig>";
        auto const staySame = [&] {
            setenv("XDG_CONFIG_HOME", folder.path.c_str(), 1);
            return getPicture(L"Joined letters") == getPicture(L"Joined letters \u0416\u05D0");
        };
        EXPECT_EXIT(std::_Exit(staySame() ? 0 : 1), testing::ExitedWithCode(0), "") << setting;
    }
}

TEST_F(EditTest, LinesBreakAtWordsAndScroll)
{
    Open(ES_MULTILINE, 100);
    std::wstring text = L"several words that need more than a single line";
    for (int i = 0; i < 20; ++i)
        text += L"\r\nand more";
    SetText(text.c_str());
    auto const count = Send(EM_GETLINECOUNT);
    EXPECT_GT(count, 21);
    EXPECT_EQ(Send(EM_LINEFROMCHAR, 0), 0);
    EXPECT_EQ(Send(EM_LINEFROMCHAR, text.size()), count - 1);

    Send(EM_SETSEL, 0, 0);
    desk.Press(VK_END);
    EXPECT_EQ(Send(EM_LINEFROMCHAR, static_cast<WPARAM>(-1)), 0); // not the start of the next
    Send(EM_LINESCROLL, 0, 2);
    EXPECT_EQ(Send(EM_GETFIRSTVISIBLELINE), 2);
    EXPECT_EQ(HIWORD(Send(EM_CHARFROMPOS, 0, MAKELPARAM(0, 0))), 2);
    Send(EM_LINESCROLL, 0, INT_MAX);
    EXPECT_GT(Send(EM_GETFIRSTVISIBLELINE), 2);
    desk.Press(VK_HOME, {VK_CONTROL});
    EXPECT_EQ(Send(EM_GETFIRSTVISIBLELINE), 0);
}

// Only the surroundings of a change are laid out anew. That must lead to the same lines.
TEST_F(EditTest, ChangedLinesBreakAsFreshOnesDo)
{
    for (DWORD const style : {0u, ES_AUTOHSCROLL}) {
        Open(ES_MULTILINE | style, 150);
        auto* const fresh = CreateWindowExW(0, L"EDIT", nullptr, WS_CHILD | ES_MULTILINE | style, 0,
            0, 150, 100, main, nullptr, nullptr, nullptr);
        std::mt19937 random(1);
        auto const pick = [&](std::size_t below) { return random() % below; };
        std::wstring text;
        for (int i = 0; i < 200; ++i) {
            static constexpr wchar_t const* kParts[] = {L"", L"a", L" ", L"\r\n", L"\n",
                L"several words ", L"longwordwithoutanyblanks", L"\u05E9\u05DC\u05D5\u05DD ",
                L"\u05E9", L"25 ", L"\u0633\u0644\u0627\u0645 ", L"\u0662\u0665 ", L"(", L") ",
                L"\t"};
            std::wstring part = kParts[pick(std::size(kParts))];
            if (pick(30) == 0) {
                auto const* const words = pick(2) ? L"a long line " : L"manywords";
                for (int count = 0; count < 60; ++count)
                    part += words;
            }
            auto const start = pick(text.size() + 1);
            auto const end = std::min(text.size(), start + pick(pick(20) ? 4 : 400));
            Send(EM_SETSEL, start, static_cast<LPARAM>(end));
            Replace(part.c_str());
            text.replace(start, end - start, part);

            SetWindowTextW(fresh, text.c_str());
            ASSERT_EQ(GetLines(edit, text.size()), GetLines(fresh, text.size()))
                << "after step " << i;
        }
        DestroyWindow(fresh);
    }
}

// Most letters leave all ends of lines where they are, and some matter for those far behind them.
TEST_F(EditTest, LinesBreakAsFreshOnesDoWhileTheyAreTyped)
{
    using Parts = std::vector<std::wstring>;
    for (auto const& parts : {
             Parts{L"a", L"W", L"f", L"i", L"t", L" ", L"longwordwithoutanyblanks"},
             Parts{L"a", L" ", L"-", L"(", L"\u201D", L"1,000.5", L"\u00AD", L"e\u0301", L"\u0416"},
             Parts{L"a", L" ", L"\u0E20\u0E32\u0E29\u0E32\u0E44\u0E17\u0E22", L"\u0E17",
                 L"\u0928\u092E\u0938\u094D\u0924\u0947 ", L"\u0915"},
             Parts{L"a", L" ", L"\u4E2D", L"\u3002", L"\uAC00", L"\U0001F44D\U0001F3FD"},
         }) {
        SCOPED_TRACE(::testing::PrintToString(parts));
        Open(ES_MULTILINE, 120);
        auto* const fresh = CreateWindowExW(0, L"EDIT", nullptr, WS_CHILD | ES_MULTILINE, 0, 0, 120,
            100, main, nullptr, nullptr, nullptr);
        std::mt19937 random(1);
        std::wstring text;
        std::size_t caret = 0;
        for (int i = 0; i < 300; ++i) {
            if (random() % 20 == 0)
                caret = random() % (text.size() + 1);
            bool const deletes = random() % 5 == 0 && caret < text.size();
            auto const part = deletes ? L"" : parts[random() % parts.size()];
            Send(EM_SETSEL, caret, static_cast<LPARAM>(caret + deletes));
            Replace(part.c_str());
            text.replace(caret, deletes, part);
            caret += part.size();
            SetWindowTextW(fresh, text.c_str());
            ASSERT_EQ(GetLines(edit, text.size()), GetLines(fresh, text.size()))
                << "after step " << i;
        }
        DestroyWindow(fresh);
    }
}

// A bracket runs as what stands around it once it is closed, which may be some lines below.
TEST_F(EditTest, ABracketTurnsWhenItIsClosed)
{
    std::wstring const text =
        L"They say \u05E9\u05DC\u05D5\u05DD (\u05D8\u05D5\u05D1 is good, and so are "
        L"others) here";
    for (int const width : {120, 180}) {
        auto const getLines = [&](auto const& write) {
            Open(ES_MULTILINE, width);
            write();
            std::vector<LRESULT> places;
            for (std::size_t place = 0; place <= text.size(); ++place)
                places.push_back(Send(EM_POSFROMCHAR, place));
            return places;
        };
        EXPECT_EQ(getLines([&] { desk.Type(text); }), getLines([&] { SetText(text.c_str()); }));
    }
}

// Only the surroundings of a change are laid out anew, from a line that may begin with other
// letters than its paragraph.
TEST_F(EditTest, ALineOfArabicBreaksByItsParagraph)
{
    std::wstring const arabic = L"\u0633\u0644\u0627\u0645 ";
    Open(ES_MULTILINE, 50);
    SetText((L"some words " + arabic + arabic).c_str());
    EXPECT_EQ(Send(EM_GETLINECOUNT), 4);
    Send(EM_SETSEL, 18, -1);
    Replace(L"  ");
    auto const changed = Send(EM_GETLINECOUNT);
    SetText((L"some words " + arabic + arabic.substr(0, 2) + L"  ").c_str());
    EXPECT_EQ(changed, Send(EM_GETLINECOUNT));
}

// Its number belongs to the Hebrew words around it.
TEST_F(EditTest, ABrokenLineIsInTheOrderOfItsParagraph)
{
    Open(ES_MULTILINE, 60);
    SetText(L"abc \u05E9\u05DC\u05D5\u05DD 25 \u05D8\u05D5\u05D1 def");
    constexpr std::size_t kNumber = 9, kWord = 12;
    ASSERT_EQ(Send(EM_LINEFROMCHAR, kNumber - 1), 0);
    ASSERT_EQ(Send(EM_LINEFROMCHAR, kNumber), 1);
    auto const getX = [&](std::size_t place) { return GET_X_LPARAM(Send(EM_POSFROMCHAR, place)); };
    EXPECT_GT(getX(kNumber), getX(kWord));
}

// Programs may put it there.
TEST_F(EditTest, KeysGoOnFromWithinALineEnd)
{
    for (DWORD const style : {0u, ES_AUTOHSCROLL}) {
        Open(ES_MULTILINE | style);
        for (int const key : {VK_RIGHT, VK_LEFT}) {
            SetText(L"\u05E9\u05DC\r\na");
            Send(EM_SETSEL, 3, 3);
            desk.Press(key);
            desk.Press('X');
            EXPECT_EQ(Send(EM_GETLINECOUNT), 2);
        }
    }
}

TEST_F(EditTest, ATabLeadsToTheSameColumnAboveHebrew)
{
    Open(ES_MULTILINE);
    auto const getEnd = [&](wchar_t const* below) {
        SetText((std::wstring(L"a\t\r\n") + below).c_str());
        return Send(EM_POSFROMCHAR, 2);
    };
    EXPECT_EQ(getEnd(L"\u05E9"), getEnd(L"b"));
}

// Nothing is put there, such as a hyphen.
TEST_F(EditTest, ABrokenWordReachesTheRightEdge)
{
    Open(ES_MULTILINE | ES_RIGHT, 100);
    SetText(L"mmmmmmmmmmmmmmm");
    auto const getX = [&](std::size_t place) { return GET_X_LPARAM(Send(EM_POSFROMCHAR, place)); };
    auto const length = static_cast<int>(getX(1) - getX(0));
    std::size_t next = 1;
    while (Send(EM_LINEFROMCHAR, next) == 0)
        ++next;
    EXPECT_EQ(getX(next - 1) + length, 99) << "beside the place of the caret";
}

// Not between the two, where the layout would end the program
TEST_F(EditTest, LinesBreakAroundSignsThatLackTheirLetter)
{
    Open(ES_MULTILINE, 1); // as when a window is dragged down to nothing
    for (auto const* text : {L"d\u05DC \u0301\u0E17", L"a\U0001F3FD\u200D\u1100"}) {
        SetText(text);
        EXPECT_GT(Send(EM_GETLINECOUNT), 1);
    }
}

TEST_F(EditTest, AWordMovesUpOnceItFits)
{
    struct {
        char const* name;
        std::wstring text;
        std::size_t start, end; // of what a blank replaces
    } const cases[] = {
        {"broken there", L" aaaaaaaaaaaa", 9, 9},
        {"shortened behind Hebrew", L"a aa\u05E9aaaaaaaa", 7, 13},
    };
    Open(ES_MULTILINE, 60);
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        SetText(each.text.c_str());
        EXPECT_EQ(Send(EM_LINEFROMCHAR, 2), 1);
        Send(EM_SETSEL, each.start, static_cast<LPARAM>(each.end));
        Replace(L" ");
        EXPECT_EQ(Send(EM_LINEFROMCHAR, 2), 0);
    }
}

TEST_F(EditTest, ThePointerStopsWhereKeysDo)
{
    Open(0);
    SetText(L"\u0915\u094D\u0937\u093F\u0915\u094D\u0937\u093F"); // two syllables of Hindi
    std::set<std::wstring> clicked, stepped;
    for (int x = 0; x < 300; x += 2) {
        desk.Click({x, 5});
        clicked.insert(GetState());
        desk.Advance(1000);
    }
    desk.Press(VK_HOME);
    for (int i = 0; i < 9; ++i) {
        stepped.insert(GetState());
        desk.Press(VK_RIGHT);
    }
    EXPECT_EQ(clicked, stepped);
}

TEST_F(EditTest, APressGoesToTheNearestEndOfALetter)
{
    Open(ES_AUTOHSCROLL);
    for (std::wstring const letter : {L"m", L"m\u0303", L"\u05E9\u05B8", L"\u05E9"}) {
        SetText(letter.c_str());
        int const before = GET_X_LPARAM(Send(EM_POSFROMCHAR, 0));
        int const behind = GET_X_LPARAM(Send(EM_POSFROMCHAR, letter.size()));
        int const step = behind > before ? 1 : -1;
        desk.Click({before + step, 5});
        EXPECT_EQ(GetState(), L"|" + letter);
        desk.Advance(1000);
        desk.Click({behind - 2 * step, 5});
        EXPECT_EQ(GetState(), letter + L"|");
        desk.Advance(1000);
    }
}

TEST_F(EditTest, APressLeavesTheViewAlone)
{
    Open(ES_AUTOHSCROLL, 90);
    std::wstring const hebrew = L"\u05E9\u05DC\u05D5\u05DD \u05D8\u05D5\u05D1 ";
    SetText((L"some words " + hebrew + hebrew + L"file").c_str());
    for (int const key : {VK_HOME, VK_END}) {
        desk.Press(key);
        for (int x = 10; x < 80; x += 10) {
            auto const first = Send(EM_POSFROMCHAR, 0);
            desk.Click({x, 5});
            EXPECT_EQ(Send(EM_POSFROMCHAR, 0), first) << x;
            desk.Advance(1000);
        }
    }
}

// Lines far behind the first ones are broken when somebody gets there.
TEST_F(EditTest, AHugeTextFollowsTheWidth)
{
    std::wstring text;
    for (int i = 0; i < 3000; ++i)
        text += L"take " + std::to_wstring(i) + (i % 3 ? L"\r\n" : L" has several words\r\n");
    auto const getLines = [&](int width, int widthAtFirst) {
        Open(ES_MULTILINE, widthAtFirst);
        SetText(text.c_str());
        desk.Run();
        SetWindowPos(edit, nullptr, 0, 0, width, 100, SWP_NOZORDER);
        desk.Run();
        std::vector<LRESULT> lines;
        for (int y = 0; y < 100; y += 5) // as they show
            lines.push_back(Send(EM_CHARFROMPOS, 0, MAKELPARAM(0, y)));
        lines.push_back(Send(EM_GETLINECOUNT));
        for (std::size_t place = 0; place <= text.size(); place += 1001)
            lines.push_back(Send(EM_LINEFROMCHAR, place));
        return lines;
    };
    for (int const width : {60, 90, 300})
        EXPECT_EQ(getLines(width, 120), getLines(width, width)) << width;
}

// It shows the lines that it has once all are broken.
TEST_F(EditTest, AHugeTextStaysWhenTheRestIsBroken)
{
    Open(ES_MULTILINE | WS_VSCROLL, 120);
    std::wstring text;
    for (int i = 0; i < 3000; ++i)
        text += L"take " + std::to_wstring(i) + L" has more words than a line has room for\r\n";
    SetText(text.c_str());
    desk.Run();
    desk.Drag({115, 3}, {115, 300});
    EXPECT_LT(GET_Y_LPARAM(Send(EM_POSFROMCHAR, text.size())), 100);

    auto const getShown = [&] {
        std::vector<int> places;
        for (int y = 0; y < 90; y += 10)
            places.push_back(LOWORD(Send(EM_CHARFROMPOS, 0, MAKELPARAM(0, y))));
        return places;
    };
    for (int const width : {300, 80, 200}) {
        SetWindowPos(edit, nullptr, 0, 0, width, 100, SWP_NOZORDER);
        Send(EM_LINESCROLL, 0, -500);
        desk.Run();
        auto const shown = getShown();
        Send(EM_GETLINECOUNT);
        EXPECT_EQ(getShown(), shown) << width;
    }
}

TEST_F(EditTest, PeopleGetToTheEndOfAHugeText)
{
    constexpr int kParagraphs = 15000;
    Open(ES_MULTILINE, 80);
    std::wstring text = L"words for two lines";
    for (int i = 1; i < kParagraphs; ++i)
        text += L"\r\nwords for two lines";
    SetText(text.c_str());
    desk.Press(VK_END, {VK_CONTROL});
    auto const getTopPlace = [&] { return LOWORD(Send(EM_CHARFROMPOS, 0, MAKELPARAM(0, 0))); };
    auto const top = getTopPlace();
    EXPECT_EQ(Send(EM_GETLINECOUNT), 2 * kParagraphs);
    EXPECT_EQ(getTopPlace(), top);
    EXPECT_LT(2 * kParagraphs - Send(EM_GETFIRSTVISIBLELINE), 10);
}

TEST_F(EditTest, TheHalvesOfALineEndMeet)
{
    Open(ES_MULTILINE, 150);
    SetWindowTextW(edit, L"a\r.\nb");
    EXPECT_EQ(Send(EM_GETLINECOUNT), 3);
    Send(EM_SETSEL, 2, 3);
    Replace(L"");
    EXPECT_EQ(Send(EM_GETLINECOUNT), 2);
}

// As some programs copy them
TEST_F(EditTest, LinesEndAtEachSignForIt)
{
    for (std::wstring const end : {L"\r\n", L"\n", L"\r", L"\u2028", L"\u2029"}) {
        SCOPED_TRACE(testing::PrintToString(end));
        for (DWORD const style : {0u, ES_AUTOHSCROLL}) {
            Open(ES_MULTILINE | style);
            SetText((L"a" + end + L"b").c_str());
            EXPECT_EQ(Send(EM_GETLINECOUNT), 2);
            desk.Press(VK_END);
            EXPECT_EQ(GetState(), L"a|" + end + L"b");
        }
        Open(ES_AUTOHSCROLL);
        SetText(std::wstring(end.size(), L' ').insert(0, L"a").append(L"b").c_str());
        auto const withBlanks = desk.GetScreenshot(main).pixels;
        SetText((L"a" + end + L"b").c_str());
        EXPECT_EQ(desk.GetScreenshot(main).pixels, withBlanks);
        Send(EM_SETSEL, 0, -1);
        Replace((L"c" + end + L"d").c_str());
        EXPECT_EQ(GetState(), L"c|");
    }
}

TEST_F(EditTest, FineWheelsTurnLineByLine)
{
    Open(ES_MULTILINE);
    SetHundredLines();
    auto const turn = [&](int count, short by) {
        for (; count > 0; --count)
            Send(WM_MOUSEWHEEL, MAKEWPARAM(0, by));
        return Send(EM_GETFIRSTVISIBLELINE);
    };
    EXPECT_EQ(turn(1, -120), 3);
    EXPECT_EQ(turn(1, -30), 3);
    EXPECT_EQ(turn(3, -30), 6);
    EXPECT_EQ(turn(4, 30), 3);
}

// Who sets all of a text anew may have changed a part of it, or come to another one.
TEST_F(EditTest, WhoReadsATextThatIsSetAnewStaysThere)
{
    Open(ES_MULTILINE);
    auto const getLines = [](int from, int to) {
        std::wstring text;
        for (int i = from; i < to; ++i)
            text += L"line " + std::to_wstring(i) + L"\r\n";
        return text;
    };
    struct {
        char const* name;
        std::wstring text;
        int firstLine;
    } const cases[] = {
        {"a line above", L"another\r\n" + getLines(0, 100), 31},
        {"a line below", getLines(0, 101), 30},
        {"both", L"another\r\n" + getLines(0, 101), 31},
        {"other numbers above and below", L"L" + getLines(0, 99).substr(1) + L"and more\r\n", 30},
        {"another text", getLines(200, 300), 0},
        {"another text that begins with the last line", getLines(99, 100) + getLines(200, 300), 0},
    };
    for (auto const& c : cases) {
        SetText(L"");
        SetText(getLines(0, 100).c_str());
        Send(EM_LINESCROLL, 0, 30);
        SetText(c.text.c_str());
        EXPECT_EQ(Send(EM_GETFIRSTVISIBLELINE), c.firstLine) << c.name;
    }
}

TEST_F(EditTest, WhoReadsALogStaysThereThoughItDropsItsFirstEntries)
{
    Open(ES_MULTILINE);
    auto const setEntries = [&](int from, int to) {
        std::wstring text;
        for (int i = from; i < to; ++i)
            text += L"frame " + std::to_wstring(i) + L" is done\r\n\r\n";
        SetText(text.c_str());
    };
    for (int const firstLine : {30, 31}) { // an entry, and the blank line behind it
        SetText(L"");
        setEntries(0, 100);
        Send(EM_LINESCROLL, 0, firstLine);
        setEntries(1, 101);
        EXPECT_EQ(Send(EM_GETFIRSTVISIBLELINE), firstLine - 2);
    }
}

TEST_F(EditTest, WhoSeesTheEndOfALogGoesOnThereHoweverMuchOfItIsNew)
{
    auto const getEntries = [](int from, int to) {
        std::wstring text;
        for (int i = from; i < to; ++i)
            text += L"frame " + std::to_wstring(i) + L" is done\r\n";
        return text;
    };
    struct {
        char const* name;
        std::wstring before, now;
    } const cases[] = {
        {"its newer half is left", getEntries(0, 100), getEntries(60, 100)},
        {"most of it is new", getEntries(0, 100), getEntries(95, 195)},
        {"and its last entry goes on", getEntries(0, 100) + L"frame 100: 20%",
            getEntries(70, 100) + L"frame 100: 80%"},
    };
    for (auto const& c : cases) {
        Open(ES_MULTILINE | ES_READONLY);
        SetText(c.before.c_str());
        Send(EM_LINESCROLL, 0, INT_MAX);
        SetText(c.now.c_str());
        auto const end = GET_Y_LPARAM(Send(EM_POSFROMCHAR, c.now.size()));
        EXPECT_GT(end, 50) << c.name;
        EXPECT_LT(end, 100) << c.name;
    }
}

TEST_F(EditTest, PageKeysTurnWholePages)
{
    struct {
        char const* name;
        DWORD style;
        int pagesAfterWheel;
    } const cases[] = {
        {"people write on where they were", 0, 2},
        {"and read on from what they see", ES_READONLY, 6},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Open(ES_MULTILINE | c.style);
        SetHundredLines();
        int const page = 100 / GET_Y_LPARAM(Send(EM_POSFROMCHAR, 6));
        auto const press = [&](int key) {
            desk.Press(key);
            return Send(EM_GETFIRSTVISIBLELINE);
        };
        EXPECT_EQ(press(VK_NEXT), page);
        EXPECT_EQ(press(VK_NEXT), 2 * page);
        EXPECT_EQ(press(VK_PRIOR), page);
        Send(EM_LINESCROLL, 0, 4 * page);
        EXPECT_EQ(press(VK_NEXT), c.pagesAfterWheel * page);
        auto const caret = FindCaret();
        EXPECT_TRUE(caret && caret->y < 50);
        for (int i = 0; i < 20; ++i)
            press(VK_NEXT);
        EXPECT_EQ(LOWORD(Send(EM_GETSEL)), 600) << "the end";
    }
}

TEST_F(EditTest, TheScrollBarTurnsPagesAndIsDragged)
{
    Open(ES_MULTILINE | WS_VSCROLL);
    SetHundredLines();
    desk.Click({295, 90});
    auto const page = Send(EM_GETFIRSTVISIBLELINE);
    EXPECT_GT(page, 3);
    EXPECT_LT(page, 10);
    desk.Advance(1000);
    desk.Drag({295, 10}, {295, 300});
    EXPECT_EQ(Send(EM_GETFIRSTVISIBLELINE), 101 - page);
}

TEST_F(EditTest, TheScrollBarGrowsWithTheInterface)
{
    platform::SetInterfaceScale(2);
    Open(ES_MULTILINE | WS_VSCROLL);
    SetHundredLines();
    desk.Click({275, 90}); // left of a bar for the usual scale
    EXPECT_GT(Send(EM_GETFIRSTVISIBLELINE), 0);
}

TEST_F(EditTest, FontAndColoursComeFromOutside)
{
    Open(ES_MULTILINE, 100);
    SetText(L"several words in a row");
    auto const count = Send(EM_GETLINECOUNT);
    LOGFONTW description = {};
    description.lfHeight = -24;
    auto* const font = CreateFontIndirectW(&description);
    Send(WM_SETFONT, reinterpret_cast<WPARAM>(font));
    EXPECT_GT(Send(EM_GETLINECOUNT), count);

    auto* const brush = CreateSolidBrush(0x0000FF); // red
    On("main", WM_CTLCOLOREDIT, [=](HWND, WPARAM dc, LPARAM) {
        SetTextColor(reinterpret_cast<HDC>(dc), 0xFF0000);
        return reinterpret_cast<LRESULT>(brush);
    });
    auto const picture = desk.GetScreenshot(main);
    EXPECT_EQ(picture.At(99, 99) & 0xFFFFFF, 0xFF0000u);
    EXPECT_TRUE(std::any_of(picture.pixels.begin(), picture.pixels.end(),
        [](auto pixel) { return (pixel & 0xFFFFFF) == 0x0000FF; }));
    DeleteObject(font);
    DeleteObject(brush);
}

// A program that has many files open may have no handle left for a moment.
TEST_F(EditTest, ShowsATextLaterWhoseFontCouldNotBeOpened)
{
    Open(0);
    SetText(L"Sea");
    auto const draw = [&] {
        InvalidateRect(edit, nullptr, FALSE);
        return desk.GetScreenshot(main).pixels;
    };
    LOGFONTW description = {};
    description.lfHeight = -20;
    auto* const known = CreateFontIndirectW(&description);
    Send(WM_SETFONT, reinterpret_cast<WPARAM>(known));
    draw(); // the sanitizers open something when they first see a font
    description.lfWeight = FW_BOLD;
    std::wcscpy(description.lfFaceName, L"DejaVu Serif");
    auto* const font = CreateFontIndirectW(&description);
    rlimit before;
    getrlimit(RLIMIT_NOFILE, &before);
    rlimit const none{3, before.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    Send(WM_SETFONT, reinterpret_cast<WPARAM>(font));
    draw();
    setrlimit(RLIMIT_NOFILE, &before);
    auto const shown = draw();
    Send(WM_SETFONT, reinterpret_cast<WPARAM>(font));
    EXPECT_TRUE(draw() == shown);
    DeleteObject(font);
    DeleteObject(known);
}

TEST_F(EditTest, HugeFontsDoNoHarm)
{
    Open(ES_MULTILINE, 100);
    SetText(L"word");
    for (LONG const size : {100000, INT_MAX}) {
        LOGFONTW description = {};
        description.lfHeight = -size;
        auto* const font = CreateFontIndirectW(&description);
        Send(WM_SETFONT, reinterpret_cast<WPARAM>(font));
        desk.GetScreenshot(main);
        EXPECT_GT(Send(EM_GETLINECOUNT), 0);
        DeleteObject(font);
    }
}

TEST_F(EditTest, TheClipboardTakesTextButNoPassword)
{
    Open(ES_MULTILINE);
    SetText(L"a\r\nb");
    Send(EM_SETSEL, 0, -1);
    Send(WM_CUT);
    EXPECT_EQ(desk.GetClipboardText(), L"a\nb");
    desk.SetClipboardText(L"c\nd"); // from another program
    Send(WM_PASTE);
    EXPECT_EQ(GetState(), L"c\r\nd|");

    Open(0);
    Send(EM_SETPASSWORDCHAR, L'*');
    SetText(L"secret");
    Send(EM_SETSEL, 0, -1);
    Send(WM_CUT);
    EXPECT_EQ(desk.GetClipboardText(), L"c\nd");
    EXPECT_EQ(GetState(), L"[secret]");
}

TEST_F(EditTest, ALineIsPastedWithoutTheEndOfTheOneBeforeIt)
{
    Open(0);
    SetText(L"old");
    Send(EM_SETSEL, 0, -1);
    for (auto const& [copied, state] :
        {std::pair(L"\n", L"[old]"), std::pair(L"\nnew\n", L"new|")}) {
        desk.SetClipboardText(copied);
        Send(WM_PASTE);
        EXPECT_EQ(GetState(), state);
    }
}

// Such as a subtitle into a cell
TEST_F(EditTest, LinesArePastedIntoOneAsItsWords)
{
    Open(0);
    desk.SetClipboardText(L"I never said\n\nthat you lied.\n");
    Send(WM_PASTE);
    EXPECT_EQ(GetState(), L"I never said that you lied.|");
}

// There is one step, so it is the one that people would miss.
TEST_F(EditTest, UndoBringsBackWhatPeopleWouldMiss)
{
    std::wstring const written = L"[An hour of writing]", other = L"Another hour of it";
    auto const writeOver = [&](std::wstring const& text) {
        desk.Press('A', {VK_CONTROL});
        desk.Type(text);
    };
    auto const add = [&](WPARAM place, wchar_t const* text) { // by the program
        auto const caret = LOWORD(Send(EM_GETSEL));
        Send(EM_SETSEL, place, LPARAM(place));
        Send(EM_REPLACESEL, FALSE, reinterpret_cast<LPARAM>(text));
        Send(EM_SETSEL, caret, caret);
    };
    struct {
        char const* name;
        std::function<void()> change;
        std::wstring state; // after it
    } const cases[] = {
        {"a letter over all, and Backspace",
            [&] {
                writeOver(L"s");
                desk.Press(VK_BACK);
            },
            written},
        {"all deleted, and a letter",
            [&] {
                desk.Press('A', {VK_CONTROL});
                desk.Press(VK_DELETE);
                desk.Type(L"s");
            },
            written},
        {"another text with a correction",
            [&] {
                writeOver(L"Ah");
                desk.Press(VK_BACK);
                desk.Type(other);
            },
            written},
        {"all taken back, and a letter",
            [&] {
                desk.Press('Z', {VK_CONTROL});
                desk.Type(L"s");
            },
            written},
        {"all taken back, and a letter that is deleted",
            [&] {
                desk.Press('Z', {VK_CONTROL});
                desk.Type(L"s");
                desk.Press(VK_BACK);
            },
            written},
        {"all taken back, and another text",
            [&] {
                desk.Press('Z', {VK_CONTROL});
                desk.Type(other);
            },
            L"|"},
        {"all taken back, and another text pasted",
            [&] {
                desk.Press('Z', {VK_CONTROL});
                desk.SetClipboardText(other);
                Send(WM_PASTE);
            },
            L"|"},
        {"a pasted text taken back, and the word before it deleted",
            [&] {
                desk.SetClipboardText(other);
                Send(WM_PASTE);
                desk.Press('Z', {VK_CONTROL});
                desk.Press(VK_BACK, {VK_CONTROL});
            },
            L"An hour of [writing]"},
        {"a letter over all, and a line of the program",
            [&] {
                writeOver(L"s");
                add(0, L"1 letter\r\n");
            },
            L"1 letter\r\n" + written},
        {"a letter over all, and a line of the program below",
            [&] {
                writeOver(L"s");
                add(1, L"\r\n1 letter");
            },
            written + L"\r\n1 letter"},
        {"a number over all, to which the program adds its unit",
            [&] {
                writeOver(L"1");
                add(1, L" kg");
                desk.Type(L"5");
            },
            written},
        {"a price over all, to which the program adds its currency",
            [&] {
                writeOver(L"5");
                add(0, L"$");
            },
            written},
        {"all deleted, and a pasted text",
            [&] {
                desk.Press('A', {VK_CONTROL});
                desk.Press(VK_DELETE);
                desk.SetClipboardText(other);
                Send(WM_PASTE);
            },
            written},
        {"a word of what was just written", [&] { desk.Press(VK_BACK, {VK_CONTROL}); },
            L"An hour of [writing]"},
        {"another text, and a letter over that",
            [&] {
                writeOver(other);
                writeOver(L"s");
            },
            L"[" + other + L"]"},
        {"a short text, and a letter over that",
            [&] {
                writeOver(L"Mine");
                writeOver(L"s");
            },
            L"[Mine]"},
        {"a short text, and a word of it",
            [&] {
                writeOver(L"My hour");
                desk.Press(VK_LEFT, {VK_CONTROL, VK_SHIFT});
                desk.Press(VK_DELETE);
            },
            L"My [hour]"},
        {"a short text, and later a number behind it",
            [&] {
                writeOver(L"Mine");
                desk.Press(VK_END);
                desk.Type(L" 2");
            },
            L"Mine|"},
        {"a short text, and a letter over that when the keys are back",
            [&] {
                writeOver(L"Mine");
                SetFocus(main);
                SetFocus(edit);
                Send(EM_SETSEL, 0, -1);
                desk.Type(L"s");
            },
            L"[Mine]"},
        {"a text of the program alone",
            [&] {
                SetText(L"");
                add(0, L"Intro");
            },
            L"|Intro"},
        {"the start of a word, which the program changes with what is behind it",
            [&] {
                Send(EM_SETSEL, 3, 7);
                desk.Type(L"ho");
                SetText(L"An hour with writing");
            },
            L"An ho|ur with writing"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Open(ES_MULTILINE);
        desk.Type(L"An hour of writing");
        c.change();
        desk.Press('Z', {VK_CONTROL});
        EXPECT_EQ(GetState(), c.state);
    }
}

TEST_F(EditTest, AReadOnlyTextChangesByTheProgramAlone)
{
    Open(ES_MULTILINE | ES_READONLY);
    SetText(L"log");
    Send(EM_SETSEL, 3, 3);
    desk.Type(L"x");
    desk.Press(VK_BACK);
    Send(WM_PASTE);
    EXPECT_EQ(GetState(), L"log|");
    Replace(L"ged");
    EXPECT_EQ(GetState(), L"logged|");
}

TEST_F(EditTest, ARightClickOpensAMenu)
{
    struct {
        char const* name;
        DWORD style;
        std::vector<int> keys;
        wchar_t const* state;
    } const cases[] = {
        {"cut", 0, {'C', VK_RETURN}, L"|"},
        {"delete", 0, {'D'}, L"|"},
        {"select all", 0, {'S'}, L"[one]"},
        {"a read-only text stays", ES_READONLY, {'D', VK_ESCAPE}, L"[one]"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Open(c.style);
        SetText(L"one");
        Send(EM_SETSEL, 0, 3);
        for (int const key : c.keys)
            desk.Later([=] { desk.Press(key); });
        desk.MoveTo({20, 8});
        desk.Press(VK_RBUTTON);
        EXPECT_EQ(GetState(), c.state);
    }

    for (bool const isMenuKey : {true, false}) {
        SCOPED_TRACE(isMenuKey);
        Open(0);
        SetText(L"one");
        desk.Later([=] { desk.Press('S'); });
        isMenuKey ? desk.Press(VK_APPS) : desk.Press(VK_F10, {VK_SHIFT});
        EXPECT_EQ(GetState(), L"[one]");
    }
}

// Programs put a procedure of their own before it, and may end the window there.
TEST_F(EditTest, ItsProcedureMayGetAMessageAfterItsEnd)
{
    Open(0);
    auto const procedure = reinterpret_cast<WNDPROC>(GetWindowLongPtrW(edit, GWLP_WNDPROC));
    DestroyWindow(edit);
    EXPECT_EQ(CallWindowProcW(procedure, edit, WM_KEYDOWN, VK_DELETE, 0), 0);
}

// As in a clock that runs for days
TEST_F(EditTest, ForgetsWhatItHasShown)
{
    constexpr int kTexts = 4000;
    constexpr std::size_t kMostBytes = 400000; // the sanitizers have a memory of their own

    Open(0);
    std::size_t before = 0;
    for (int i = 0; i < 2 * kTexts; ++i) {
        SetText((L"\u6642\u9593 " + std::to_wstring(i)).c_str());
        Send(EM_POSFROMCHAR, 1);
        if (i == kTexts)
            before = mallinfo2().uordblks;
    }
    EXPECT_LT(mallinfo2().uordblks, before + kMostBytes);
}

} // namespace
