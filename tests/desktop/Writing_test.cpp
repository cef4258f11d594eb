#include "RealDeskTest.h"

#include "support/EditState.h"
#include "zylcore/text/Convert.h"

#include <gmock/gmock.h>

#include <cwchar>
#include <random>
#include <set>
#include <sstream>

namespace {

using zylcore::utility::UTF16to8;
using zylcore::utility::UTF8to16;

struct Script {
    char const* name;
    std::wstring text; // with "|" at the caret
    bool runsLeft = false;
};

std::vector<Script> const scripts = {
    {"Latin", L"Please le|ave now"},
    {"accents", L"cafe\u0301 re\u0301|sume\u0301 ole\u0301"},
    {"Greek",
        L"\u03BA\u03B1\u03BB\u03AE \u03B5\u03B2|\u03B4\u03BF\u03BC\u03AC\u03B4\u03B1 \u03C3\u03B5"},
    {"Russian", L"\u043D\u0430 \u0434\u043E|\u0431\u0440\u043E\u0435 \u0443\u0442\u0440\u043E"},
    {"Hebrew", L"\u05E9\u05DC\u05D5\u05DD \u05E2\u05D5|\u05DC\u05DD \u05D8\u05D5\u05D1", true},
    {"Arabic", L"\u0635\u0628\u0627\u062D \u0627\u0644|\u062E\u064A\u0631 \u0644\u0643", true},
    {"Hebrew with English",
        L"\u05E9\u05DC\u05D5\u05DD ta|ke 25 \u05D8\u05D5\u05D1 \u05DE\u05D0\u05D5\u05D3.", true},
    {"Hebrew before English",
        L"\u05E9\u05DC\u05D5\u05DD |take 25 \u05D8\u05D5\u05D1 \u05DE\u05D0\u05D5\u05D3.", true},
    {"Hebrew before a number",
        L"\u05E9\u05DC\u05D5\u05DD |25 \u05D8\u05D5\u05D1 \u05DE\u05D0\u05D5\u05D3.", true},
    {"English with Hebrew", L"the word \u05E9\u05DC|\u05D5\u05DD is here"},
    {"English before Hebrew", L"the word |\u05E9\u05DC\u05D5\u05DD is here"},
    {"Hindi",
        L"\u0928\u092E\u0938\u094D\u0924\u0947 \u0915\u093F\u0924\u093E|\u092C\u0947\u0902 "
        L"\u0939\u0948"},
    {"Bengali", L"\u0986\u09AE\u09BE\u09B0 \u09A6\u09BF|\u09A8\u09C7\u09B0 \u09AC\u09BE"},
    {"Tamil", L"\u0BA8\u0BBE\u0BA9\u0BCD \u0BA4\u0BAE\u0BBF|\u0BB4\u0BCD \u0BA8\u0BBE"},
    {"Thai", L"\u0E40\u0E1E\u0E37\u0E48|\u0E2D\u0E19\u0E14\u0E35\u0E21\u0E32\u0E01"},
    {"Chinese", L"\u4F60\u597D\u3002\u518D|\u89C1\u3002\u670B\u53CB"},
    {"Japanese", L"\u4ECA\u65E5\u3001\u5927|\u962A\u3002\u660E\u65E5"},
    {"Korean", L"\uD55C\uAD6D\uC5B4\uB97C \uC4F0|\uB294 \uC0AC\uB78C"},
};

// What a hand does, as xdotool calls it. ON is the arrow towards the end of the text, BACK the
// other one, HERE the letter behind the caret and FIRST that of the text. No press is where the
// last one was, or it would be a double click.
struct Act {
    char const* name;
    std::string here;
    std::string there = here; // what comes to the same in the other program
};

std::string Key(std::string const& keys)
{
    return "key --delay 0 " + keys + "\n";
}

std::string Press(std::string const& place, std::string const& button)
{
    return "mousemove " + place + ' ' + button + '\n';
}

// Words end here where the next one begins, as on Windows, and there with their last letter.
std::string const nextWord = Key("ctrl+ON ctrl+ON ctrl+BACK");
std::string const nextWordSelected = Key("ctrl+shift+ON ctrl+shift+ON ctrl+shift+BACK");

std::vector<Act> const acts = {
    {"back", Key("BACK")},
    {"on", Key("ON")},
    {"Home", Key("Home")},
    {"End", Key("End")},
    {"click", Press("HERE", "click 1")},
    {"Shift, back", Key("shift+BACK shift+BACK")},
    {"Shift, on", Key("shift+ON shift+ON")},
    {"Shift, Home", Key("shift+Home")},
    {"Shift, End", Key("shift+End")},
    {"drag", Press("FIRST", "mousedown 1") + Press("HERE", "mouseup 1")},
    {"back from a selection", Key("shift+ON shift+ON BACK")},
    {"on from a selection", Key("shift+BACK shift+BACK ON")},
    {"Ctrl, back", Key("ctrl+BACK")},
    {"Ctrl, on", Key("ctrl+ON"), nextWord},
    {"Ctrl, Shift, back", Key("ctrl+shift+BACK")},
    {"Ctrl, Shift, on", Key("ctrl+shift+ON"), nextWordSelected},
    {"double click", Press("HERE", "click --repeat 2 --delay 0 1")},
    {"Backspace", Key("BackSpace")},
    {"Delete", Key("Delete")},
    {"Ctrl, Backspace", Key("ctrl+BackSpace")},
    {"Ctrl, Delete", Key("ctrl+Delete"), nextWordSelected + Key("Delete")},
    {"Shift, click", "keydown shift\n" + Press("FIRST", "click 1") + "keyup shift\n"},
};

// What our fields do otherwise: an arrow leads to that end of the selection which people see on its
// side.
std::set<std::string> const knownDifferences = {"Hebrew with English, on from a selection"};

void Replace(std::string const& word, std::string const& by, std::string& text)
{
    for (auto at = text.find(word); at != text.npos; at = text.find(word))
        text.replace(at, word.size(), by);
}

// Each text as it becomes by each act
using Answers = std::vector<std::wstring>;

// Where letters are on the screen
struct Places {
    std::string here, first;
};

class WritingTest : public RealDeskTest {
protected:
    // Clicks would go by way of the window manager, and come later than keys.
    WritingTest() { sManager.reset(); }

    Answers AskOtherProgram()
    {
        std::ofstream texts(folder.path / "texts");
        for (auto const& script : scripts)
            for (std::size_t i = 0; i < acts.size(); ++i)
                texts << UTF16to8(script.text) << '\n';
        texts.close();
        Program program(Shell("GTK_IM_MODULE=gtk-im-context-simple GSETTINGS_BACKEND=memory"
                              " NO_AT_BRIDGE=1 PATH=/usr/bin:$PATH exec python3"
                              " desktop/text_view.py <"
            + Quote(folder.path / "texts") + " >" + Quote(folder.path / "answers")));
        auto const read = [&] {
            std::ifstream file(folder.path / "answers");
            std::vector<std::string> lines;
            for (std::string line; std::getline(file, line);)
                lines.push_back(line);
            return lines;
        };

        auto const count = scripts.size() * acts.size();
        if (!Await([&] { return read().size() == count || program.HasEnded(); }))
            return {};
        std::vector<Places> places;
        for (auto const& line : read()) {
            std::istringstream numbers(line);
            std::string x, y, firstX, firstY;
            numbers >> x >> y >> firstX >> firstY;
            places.push_back({x + ' ' + y, firstX + ' ' + firstY});
        }
        GiveFocus("theirs");
        Work(places, &Act::there);
        EXPECT_TRUE(Await([&] { return program.HasEnded(); }));
        Answers theirs;
        for (auto const& line : read())
            theirs.push_back(UTF8to16(line));
        theirs.erase(theirs.begin(), theirs.begin() + static_cast<std::ptrdiff_t>(places.size()));
        return theirs;
    }

    Answers AskField()
    {
        auto* const window = Make(L"ours", WS_POPUP, {100, 100, 1100, 200});
        field = CreateWindowExW(0, L"EDIT", L"", WS_CHILD | WS_VISIBLE | ES_AUTOHSCROLL, 0, 0, 1000,
            100, window, nullptr, nullptr, nullptr);
        LOGFONTW look = {};
        look.lfHeight = -40; // large letters, so that a pixel more or less is none of the next
        std::wcscpy(look.lfFaceName, L"Tahoma");
        auto* const font = CreateFontIndirectW(&look);
        SendMessageW(field, WM_SETFONT, reinterpret_cast<WPARAM>(font), FALSE);
        GiveFocus("ours");
        EXPECT_TRUE(Await([&] { return GetActiveWindow() == window; }));
        SetFocus(field);

        std::vector<Places> places;
        for (auto const& script : scripts) {
            auto const caret = Load(script);
            places.insert(places.end(), acts.size(), {Find(caret), Find(0)});
        }
        Load(scripts.front());
        sCurrent = this;
        sProcedure = reinterpret_cast<WNDPROC>(SetWindowLongPtrW(
            field, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(&WritingTest::HandleMessage)));
        Work(places, &Act::here);
        // A busy machine takes its time for all of them.
        for (auto count = ours.size(); count < places.size(); count = ours.size()) {
            if (!Await([&] { return ours.size() > count; }))
                break;
        }
        DestroyWindow(window);
        DeleteObject(font);
        return ours;
    }

    TemporaryFolder const folder;

private:
    static void GiveFocus(std::string const& title) // as a window manager does
    {
        Run("xdotool search --onlyvisible --name '^" + title + "$' windowfocus --sync");
    }

    // Both programs answer the Pause key with what they have then, and go on to the next text.
    void Work(std::vector<Places> const& places, std::string Act::*act)
    {
        std::ofstream hand(folder.path / "hand");
        for (std::size_t i = 0; i < places.size(); ++i) {
            bool const runsLeft = scripts[i / acts.size()].runsLeft;
            auto todo = acts[i % acts.size()].*act;
            Replace("ON", runsLeft ? "Left" : "Right", todo);
            Replace("BACK", runsLeft ? "Right" : "Left", todo);
            Replace("HERE", places[i].here, todo);
            Replace("FIRST", places[i].first, todo);
            hand << todo << Key("Pause");
        }
        hand.close();
        Run("xdotool " + Quote(folder.path / "hand"));
    }

    std::size_t Load(Script const& script) const
    {
        auto text = script.text;
        auto const caret = text.find(L'|');
        SetWindowTextW(field, text.erase(caret, 1).c_str());
        SendMessageW(field, EM_SETSEL, caret, static_cast<LPARAM>(caret));
        return caret;
    }

    // A little way into a letter
    std::string Find(std::size_t place) const
    {
        auto const getX = [&](std::size_t each) {
            return GET_X_LPARAM(SendMessageW(field, EM_POSFROMCHAR, each, 0));
        };
        POINT point = {getX(place) + (getX(place + 1) < getX(place) ? -3 : 3), 20};
        ClientToScreen(field, &point);
        return std::to_string(point.x) + ' ' + std::to_string(point.y);
    }

    static LRESULT CALLBACK HandleMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
    {
        if (message != WM_KEYDOWN || wParam != VK_PAUSE)
            return CallWindowProcW(sProcedure, window, message, wParam, lParam);
        auto& ours = sCurrent->ours;
        ours.push_back(GetEditState(window));
        if (auto const next = ours.size() / acts.size(); next < scripts.size())
            sCurrent->Load(scripts[next]);
        return 0;
    }

    inline static WritingTest* sCurrent = nullptr;
    inline static WNDPROC sProcedure = nullptr;

    HWND field = nullptr;
    Answers ours;
};

TEST_F(WritingTest, TextsAreEditedAsInOtherPrograms)
{
    auto const there = AskOtherProgram();
    ASSERT_EQ(there.size(), scripts.size() * acts.size());
    auto const here = AskField();
    ASSERT_EQ(here.size(), there.size());
    auto stillDiffer = knownDifferences;
    for (std::size_t i = 0; i < here.size(); ++i) {
        auto const name =
            scripts[i / acts.size()].name + std::string(", ") + acts[i % acts.size()].name;
        bool const isKnown = stillDiffer.erase(name);
        if (here[i] != there[i] && !isKnown)
            ADD_FAILURE() << name << " leads to " << UTF16to8(here[i]) << ", elsewhere to "
                          << UTF16to8(there[i]);
        if (here[i] == there[i] && isKnown)
            ADD_FAILURE() << name << " is mended and can leave the list";
    }
    EXPECT_THAT(stillDiffer, testing::IsEmpty());
}

std::size_t FindLineEnd(std::vector<POINT> const& letters, std::size_t begin)
{
    auto end = begin;
    while (end < letters.size() && letters[end].y == letters[begin].y)
        ++end;
    return end;
}

// What stands at the edges of a broken line goes by words on other lines.
TEST_F(WritingTest, BrokenLinesAreInTheSameOrderAsInOtherPrograms)
{
    constexpr int kWidth = 200;
    constexpr wchar_t const* kWords[] = {L"\u05E9\u05DC\u05D5\u05DD", L"\u05D8\u05D5\u05D1",
        L"\u0633\u0644\u0627\u0645", L"\u0644\u0627", L"take", L"a.mov", L"25", L"1,000.5", L"-3",
        L"7%", L"\u0662\u0665", L"...", L"/", L"!", L"(cut", L"\u05D0\u05EA)"};
    std::mt19937 random(1);
    std::vector<std::wstring> texts;
    std::ofstream file(folder.path / "texts");
    for (int i = 0; i < 100; ++i) {
        auto& text = texts.emplace_back(i % 2 ? L"\u05E1\u05E8\u05D8" : L"film");
        for (int words = i; words > 0; --words)
            text.append(L" ").append(kWords[random() % std::size(kWords)]);
        file << UTF16to8(text) << '\n';
    }
    file.close();
    Run("GSETTINGS_BACKEND=memory NO_AT_BRIDGE=1 PATH=/usr/bin:$PATH python3 "
        "desktop/text_places.py "
        + std::to_string(kWidth) + " <" + Quote(folder.path / "texts") + " >"
        + Quote(folder.path / "answers"));

    auto* const window = Make(L"ours", WS_POPUP, {100, 100, 400, 900});
    auto* const edit = CreateWindowExW(0, L"EDIT", L"", WS_CHILD | ES_MULTILINE, 0, 0, kWidth, 800,
        window, nullptr, nullptr, nullptr);
    std::ifstream answers(folder.path / "answers");
    int compared = 0;
    for (auto const& text : texts) {
        SetWindowTextW(edit, text.c_str());
        std::string line;
        ASSERT_TRUE(std::getline(answers, line));
        std::istringstream numbers(line);
        std::vector<POINT> here(text.size()), there(text.size());
        for (std::size_t i = 0; i < text.size(); ++i) {
            auto const place = SendMessageW(edit, EM_POSFROMCHAR, i, 0);
            here[i] = {GET_X_LPARAM(place), GET_Y_LPARAM(place)};
            ASSERT_TRUE(numbers >> there[i].x >> there[i].y);
        }
        for (std::size_t begin = 0; begin < text.size();) {
            auto const end = FindLineEnd(here, begin);
            if (end != FindLineEnd(there, begin))
                break; // a pixel more or less has moved a word
            for (auto i = begin; i < end; ++i)
                EXPECT_NEAR(here[i].x - here[begin].x, there[i].x - there[begin].x, 3)
                    << "letter " << i << " of " << UTF16to8(text);
            compared += static_cast<int>(end - begin);
            begin = end;
        }
    }
    EXPECT_GT(compared, 10000);
}

} // namespace
