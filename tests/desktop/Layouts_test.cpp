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
constexpr std::string_view kKeyNamesWithShift =
    "!@#$%^&*()_+QWERTYUIOP{}ASDFGHJKL:\"~|ZXCVBNM<>?>_|";
struct {
    unsigned first, last; // as X numbers them
} constexpr kTypingKeys[] = {
    {10, 21}, {24, 35}, {38, 49}, {51, 61}, {94, 94}, {97, 97}, {132, 132}};

// GTK overlooks that the Urdu layout has the point elsewhere, too. Here both a Turkish i and its
// brother without a dot are shown as I.
constexpr std::pair<std::string_view, char> kOtherInGtk[] = {
    {"pk", '.'}, {"us,pk", '.'}, {"tr f", 'r'}};

class LayoutsTest : public RealDeskTest, public testing::WithParamInterface<LayoutGroup> {
protected:
    // What came of each key, alone and with others: the shortcut and the text, up to the space bar
    using Results = std::vector<Texts>;

    ~LayoutsTest() override
    {
        Run("setxkbmap us");
        XCloseDisplay(mDisplay);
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
            key.resize(std::size(kHeldKeys));
        }
        return results;
    }

    Results TypeHere(std::string const& layout)
    {
        mResults = {{""}};
        TypeAll(layout);
        EXPECT_TRUE(Await([&] { return mResults.size() > kKeyNames.size(); }));
        mResults.resize(kKeyNames.size());
        for (auto& key : mResults)
            key.resize(std::size(kHeldKeys));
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
    // layout. In other scripts it mixes their signs with the American letters. Here shortcuts go by
    // the accent, and in other scripts by all that Americans have.
    static bool IsMeant(
        std::string const& here, Results const& gtk, std::size_t key, std::size_t held)
    {
        auto const& results = gtk[key];
        bool const isWithShift = held == kWithCtrlAndShift || held == kWithBoth;
        bool const isAlt = held == kWithAltGr && results[kWithAltGr] == results[kWithAlt];
        if (!isWithShift && !isAlt && held != kWithCtrl && held != kWithAlt)
            return false;
        bool const isLatin = !(gtk[kKeyNames.find('a')][kAlone][0] & 0x80); // as ASCII is
        char const sign = GetSign(here);
        if (!sign)
            return here == " " && isWithShift && !isLatin;
        char const american = (isWithShift ? kKeyNamesWithShift : kKeyNames)[key];
        return sign == results[isWithShift ? kWithShift : kAlone][0]
            || (sign == std::toupper(american) && (results[held] == " " || !isLatin));
    }

    // GTK has none with a layout of another script alone. Here they are the same as behind a
    // switch.
    static void AddShortcuts(Results& alone, Results const& behindSwitch)
    {
        for (std::size_t key = 0; key < kKeyNames.find('<'); ++key) // Americans have no more
            for (std::size_t held = 0; held < std::size(kHeldKeys); ++held)
                if (alone[key][held] == " ")
                    alone[key][held] = behindSwitch[key][held];
    }

    static std::string GetDifferences(
        std::string const& layout, Results const& here, Results const& gtk)
    {
        auto const isOther = [&](char key) {
            return std::count(std::begin(kOtherInGtk), std::end(kOtherInGtk),
                std::pair(std::string_view(layout), key));
        };
        std::string result;
        for (std::size_t held = 0; held < std::size(kHeldKeys); ++held) {
            std::string different;
            for (std::size_t key = 0; key < kKeyNames.size(); ++key) {
                if (here[key][held] != gtk[key][held] && !isOther(kKeyNames[key])
                    && !IsMeant(here[key][held], gtk, key, held))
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
    Results mResults = {{""}}; // keys of the test before may come late
};

TEST_P(LayoutsTest, TypeAndRunShortcutsAsGtkDoes)
{
    std::vector<std::pair<std::string, Results>> here;
    Make(L"main", WS_POPUP, {100, 100, 500, 400});
    Activate("main");
    for (auto const& layout : GetParam().layouts) {
        here.emplace_back(layout, TypeHere(layout));
        auto const comma = layout.find(',');
        if (comma != std::string::npos)
            here.emplace_back(layout.substr(comma + 1), TypeHere(layout.substr(comma + 1)));
    }

    // GTK comes last, since each key there keeps the window manager busy.
    TemporaryFolder const folder;
    std::string const path = folder.path / "lines";
    ASSERT_EQ(mkfifo(path.c_str(), 0600), 0);
    Program const program(Shell("exec /usr/bin/python3 desktop/type_in_gtk.py >" + Quote(path)));
    std::ifstream lines(path);
    Activate("gtk");
    Results behindSwitch;
    for (auto const& [layout, results] : here) {
        auto gtk = TypeInGtk(layout, lines);
        if (layout.find(',') != std::string::npos)
            behindSwitch = gtk;
        else if (!behindSwitch.empty())
            AddShortcuts(gtk, behindSwitch);
        auto const differences = GetDifferences(layout, results, gtk);
        if (!differences.empty())
            ADD_FAILURE() << layout << differences;
    }
}
INSTANTIATE_TEST_SUITE_P(, LayoutsTest, testing::ValuesIn(kLayoutGroups),
    [](auto const& group) { return group.param.name; });

} // namespace
