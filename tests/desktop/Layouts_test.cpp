#include "RealDeskTest.h"
#include "zylcore/text/Convert.h"
#include "zylui/ui/OS_Input.h"

#include <X11/XKBlib.h>
#include <X11/extensions/XTest.h>
#include <sys/stat.h>

#include <sstream>

namespace {

using namespace zylui::ui;

using Texts = std::vector<std::string>;

struct LayoutGroup {
    char const* name;
    Texts layouts; // as setxkbmap takes them
};

// The Latin layouts of Debian's installer, and the largest others, which it puts behind the US one.
LayoutGroup const kLayoutGroups[] = {
    {"English", {"us", "us intl", "us dvorak", "gb", "ie", "ph", "mt", "kr", "jp 106"}},
    {"Romance", {"fr", "fr latin9", "be", "ca fr", "ca multix", "ch fr", "it", "ro", "vn"}},
    {"Iberian", {"es", "es cat", "es ast", "latam", "pt", "br", "epo", "dz", "al"}},
    {"Germanic", {"de", "de nodeadkeys", "ch", "at", "nl", "dk", "no", "no smi", "se"}},
    {"Eastern", {"fi", "is", "ee", "lv", "lt", "pl", "tr", "tr f", "hu"}},
    {"Slavic", {"cz", "sk", "sk qwerty", "si", "hr", "ba", "rs latin"}},
    {"Cyrillic", {"us,ru", "us,ua", "us,bg", "us,gr"}},
    {"Arabic", {"us,ara", "us,ir", "us,pk", "us,il"}},
    {"Indian", {"us,in", "us,bd", "us,th"}},
};

constexpr unsigned kShiftKey = 50, kAltGrKey = 108, kCapsLockKey = 66, kCtrlKey = 37, kAltKey = 64;
constexpr unsigned kSpaceKey = 65, kPauseKey = 127;
constexpr LPARAM kSpaceScanCode = 0x39;

enum {
    kAlone,
    kWithShift,
    kWithAltGr,
    kWithBoth,
    kWithCapsLock,
    kWithCtrl,
    kWithAlt,
    kWithCtrlAndShift
};
struct {
    char const* name;
    std::vector<unsigned> keys;
} const kHeldKeys[] = {{"alone", {}}, {"with Shift", {kShiftKey}}, {"with AltGr", {kAltGrKey}},
    {"with AltGr and Shift", {kAltGrKey, kShiftKey}}, {"with Caps Lock", {kCapsLockKey}},
    {"with Ctrl", {kCtrlKey}}, {"with Alt", {kAltKey}},
    {"with Ctrl and Shift", {kCtrlKey, kShiftKey}}};

// The keys that type, by what is printed on them in the USA. The last ones are beside the left
// Shift in Europe, and beside the right one and Backspace in Japan.
constexpr std::string_view kKeyNames = "1234567890-=qwertyuiop[]asdfghjkl;'`\\zxcvbnm,./<_|";
struct {
    unsigned first, last; // as X numbers them
} constexpr kTypingKeys[] = {
    {10, 21}, {24, 35}, {38, 49}, {51, 61}, {94, 94}, {97, 97}, {132, 132}};

class LayoutsTest : public RealDeskTest, public testing::WithParamInterface<LayoutGroup> {
protected:
    // What came of each key, alone and with others: the shortcut and the text, up to the space bar
    using Results = std::vector<Texts>;

    ~LayoutsTest() override
    {
        Run("setxkbmap us");
        XCloseDisplay(mDisplay);
    }

    static void Activate(std::string const& title)
    {
        // The search fails when another window goes meanwhile.
        Run("until xdotool search --onlyvisible --name ^" + title
            + "$ windowactivate --sync; do sleep 0.1; done 2>/dev/null");
    }

    void Press(unsigned key, bool down) { XTestFakeKeyEvent(mDisplay, key, down, CurrentTime); }
    void Type(unsigned key)
    {
        Press(key, true);
        Press(key, false);
    }
    void Hold(unsigned key, bool down) { key == kCapsLockKey ? Type(key) : Press(key, down); }

    // The space bar writes the accent that waits for a letter.
    void TypeAll(std::string const& layout)
    {
        Run("setxkbmap " + layout + " 2>/dev/null");
        XkbLockGroup(mDisplay, XkbUseCoreKbd, layout.find(',') != std::string::npos);
        for (auto const& [first, last] : kTypingKeys)
            for (unsigned key = first; key <= last; ++key) {
                for (auto const& held : kHeldKeys) {
                    for (unsigned const each : held.keys)
                        Hold(each, true);
                    Type(key);
                    for (unsigned const each : held.keys)
                        Hold(each, false);
                    Type(kSpaceKey);
                }
                Type(kPauseKey);
            }
        XFlush(mDisplay);
    }

    Results TypeInGtk(std::string const& layout, std::istream& lines)
    {
        TypeAll(layout);
        Results results(kKeyNames.size());
        for (auto& key : results) {
            std::string line, field;
            std::getline(lines, line);
            for (std::istringstream fields(line); std::getline(fields, field, '\t');)
                key.push_back(field);
        }
        return results;
    }

    Results TypeHere(std::string const& layout)
    {
        mResults = {{""}};
        TypeAll(layout);
        EXPECT_TRUE(Await([&] { return mResults.size() > kKeyNames.size(); }));
        return mResults;
    }

    // Of "Ctrl+A "; else 0
    static char GetSign(std::string const& result)
    {
        for (std::string const prefix : {"Ctrl+", "Alt+"})
            if (result.rfind(prefix, 0) == 0)
                return result[prefix.size()];
        return 0;
    }

    // As windows make events of keys
    static std::string GetShortcut(OS_Event const& event)
    {
        constexpr std::pair<char const*, unsigned char> kModifiers[] = {{"Ctrl+", kModKeyControl},
            {"Alt+", kModKeyAlt}, {"Ctrl+Alt+", kModKeyControl | kModKeyAlt}};
        auto const key = UI_GetKeyboardEventFromOSEvent(&event);
        for (char character = '!'; character <= '~'; ++character) {
            auto const code = KeyboardCode::CreateFromKeyboardChar(character, /*keypad=*/false);
            for (auto const& [name, modifiers] : kModifiers)
                if (key.CompareShortcut(code, zylui::Flags(modifiers)))
                    return std::string(name) + character;
        }
        return {};
    }

    LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override
    {
        switch (message) {
        case WM_KEYDOWN:
        case WM_SYSKEYDOWN:
            if (wParam == VK_PAUSE)
                mResults.push_back({""});
            else
                mResults.back().back() += GetShortcut({window, message, wParam, lParam});
            return 0;
        case WM_CHAR:
            if (wParam >= L' ' && wParam != 0x7F)
                mResults.back().back() +=
                    zylcore::utility::UTF16to8(std::wstring(1, static_cast<wchar_t>(wParam)));
            return 0;
        case WM_KEYUP:
            if ((lParam >> 16 & 0xFF) == kSpaceScanCode) // it is no blank behind an accent
                mResults.back().emplace_back();
            return 0;
        case WM_SYSKEYUP:
        case WM_SYSCHAR:
            return 0; // no menu opens
        default:
            return RealDeskTest::Answer(window, message, wParam, lParam);
        }
    }

    // GTK has no shortcut where a key has an accent, or where its American sign is elsewhere in the
    // layout, and it takes a sign on a key for the letter that the layout lacks. People expect
    // these. Nor do they look for what another layout has there with Shift.
    static bool IsMeant(std::string const& here, Texts const& gtk, std::size_t held, char american)
    {
        char const sign = GetSign(here);
        char const gtkSign = GetSign(gtk[held]);
        if (held == kWithCtrlAndShift || held == kWithBoth) {
            char const typed = gtk[kWithShift].front();
            return sign ? sign == typed : here == " " && gtkSign && gtkSign != typed;
        }
        bool const isAlt = held == kWithAltGr && gtk[kWithAltGr] == gtk[kWithAlt];
        if (!sign || (held != kWithCtrl && held != kWithAlt && !isAlt))
            return false;
        bool const isLacking = std::isalpha(american) && !std::isalpha(GetSign(gtk[kWithCtrl]));
        return sign == gtk[kAlone].front()
            || (sign == std::toupper(american) && (gtk[held] == " " || isLacking));
    }

    static std::string GetDifferences(Results here, Results gtk)
    {
        std::string result;
        for (std::size_t held = 0; held < std::size(kHeldKeys); ++held) {
            std::string different;
            for (std::size_t key = 0; key < kKeyNames.size(); ++key) {
                here[key].resize(std::size(kHeldKeys));
                if (here[key][held] != gtk[key][held]
                    && !IsMeant(here[key][held], gtk[key], held, kKeyNames[key]))
                    different += std::string("  ") + kKeyNames[key] + " ‹" + here[key][held]
                        + "› not ‹" + gtk[key][held] + "›";
            }
            if (!different.empty())
                result += std::string("\n") + kHeldKeys[held].name + ":" + different;
        }
        return result;
    }

private:
    Display* const mDisplay = XOpenDisplay(nullptr);
    Results mResults;
};

TEST_P(LayoutsTest, TypeAndRunShortcutsAsGtkDoes)
{
    TemporaryFolder const folder;
    std::string const path = folder.path / "lines";
    ASSERT_EQ(mkfifo(path.c_str(), 0600), 0);
    Program const program(Shell("exec /usr/bin/python3 desktop/type_in_gtk.py >" + path));
    std::ifstream lines(path);
    Activate("gtk");
    std::vector<std::pair<std::string, Results>> layouts;
    for (auto const& layout : GetParam().layouts) {
        auto const results = TypeInGtk(layout, lines);
        layouts.emplace_back(layout, results);
        auto const comma = layout.find(',');
        if (comma == std::string::npos)
            continue;
        // GTK has no shortcuts with such a layout alone. Here they are the same as behind a switch.
        auto const alone = layout.substr(comma + 1);
        layouts.emplace_back(alone, TypeInGtk(alone, lines));
        for (std::size_t key = 0; key < results.size(); ++key)
            for (std::size_t held = 0; held < results[key].size(); ++held)
                if (auto& result = layouts.back().second[key].at(held); result == " ")
                    result = results[key][held];
    }

    Make(L"main", WS_POPUP, {100, 100, 500, 400});
    Activate("main");
    for (auto const& [layout, results] : layouts) {
        auto const differences = GetDifferences(TypeHere(layout), results);
        if (!differences.empty())
            ADD_FAILURE() << layout << differences;
    }
}
INSTANTIATE_TEST_SUITE_P(, LayoutsTest, testing::ValuesIn(kLayoutGroups),
    [](auto const& group) { return group.param.name; });

} // namespace
