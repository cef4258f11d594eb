#include "Hand.h"
#include "RealDeskTest.h"
#include "zylcore/text/Convert.h"

#include <X11/keysym.h>

#include <algorithm>
#include <thread>

namespace {

// By X's numbers, and named as on American keyboards
constexpr unsigned kCtrl = 37, kShift = 50, kAlt = 64, kAltGr = 108, kSuper = 133, kMenu = 135;
constexpr unsigned kCapsLock = 66, kNumLock = 77, kKeypadPoint = 91, kKeypad1 = 87;
constexpr unsigned kA = 38, kB = 56, kC = 54, kE = 26, kL = 46, kQ = 24, kS = 39, kX = 53;
constexpr unsigned kY = 29, kMinus = 20, kEqual = 21, kBracket = 34, kSemicolon = 47;
constexpr unsigned kQuote = 48, kSlash = 61, kSpace = 65, kPause = 127, kEscape = 9;
constexpr unsigned kBesideLeftShift = 94, kBesideRightShift = 97; // which Americans lack

class RealKeyboardTest : public RealDeskTest {
protected:
    RealKeyboardTest()
    {
        main = Make(L"main", WS_POPUP, {100, 100, 500, 400});
        Activate("main");
        EXPECT_TRUE(Await([&] { return GetActiveWindow() == main; }));
    }
    ~RealKeyboardTest() override
    {
        hand.Reset();
        Use("us");
    }

    static void Use(std::string const& keyboard)
    {
        Run("setxkbmap -option '' " + keyboard + " 2>/dev/null");
    }

    // Keys of a group are held together, from the first to the last. All has happened when the call
    // returns.
    void Type(std::vector<std::vector<unsigned>> const& groups)
    {
        for (auto const& group : groups) {
            for (unsigned const key : group)
                hand.Press(key, true);
            for (auto key = group.rbegin(); key != group.rend(); ++key)
                hand.Press(*key, false);
        }
        hand.Type(kPause);
        EXPECT_TRUE(Await([&] { return !keys.empty() && keys.back() == VK_PAUSE; }));
        keys.pop_back();
    }

    struct Typing {
        char const* keyboard;
        std::vector<std::vector<unsigned>> keys;
        wchar_t const* typed;
    };
    void ExpectToType(std::vector<Typing> const& cases)
    {
        for (auto const& c : cases) {
            SCOPED_TRACE(c.keyboard);
            Use(c.keyboard);
            typed.clear();
            Type(c.keys);
            EXPECT_EQ(typed, c.typed) << zylcore::utility::UTF16to8(typed);
            EXPECT_FALSE(hasOpenedMenu);
            hand.Reset();
        }
    }

    LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override
    {
        constexpr WPARAM kForOthers = 0xE5; // such as another switch between the levels of keys
        constexpr WPARAM kModifiers[] = {
            VK_SHIFT, VK_CONTROL, VK_MENU, VK_CAPITAL, VK_NUMLOCK, kForOthers};
        switch (message) {
        case WM_KEYDOWN:
            std::this_thread::sleep_for(work);
            if (std::count(std::begin(kModifiers), std::end(kModifiers), wParam) == 0)
                keys.push_back(static_cast<int>(wParam));
            if (wParam != VK_PAUSE)
                letter = MapVirtualKeyW(static_cast<UINT>(wParam), MAPVK_VK_TO_CHAR);
            pressed = static_cast<UINT>(wParam);
            break;
        case WM_CHAR:
            typed += static_cast<wchar_t>(wParam);
            if (auto const scanCode = LOBYTE(HIWORD(lParam))) { // else no single key made it
                EXPECT_EQ(MapVirtualKeyW(scanCode, MAPVK_VSC_TO_VK), pressed);
            }
            break;
        case WM_LBUTTONDOWN:
            ctrlAtClick = GetKeyState(VK_CONTROL) < 0;
            break;
        case WM_CONTEXTMENU:
        case WM_SYSCOMMAND:
            hasOpenedMenu = true;
            return 0;
        }
        return RealDeskTest::Answer(window, message, wParam, lParam);
    }

    HWND main;
    Hand hand;
    std::vector<int> keys; // but for modifiers
    std::chrono::milliseconds work{}; // that each makes
    UINT pressed = 0; // of all, the last one
    UINT letter = 0; // by which shortcuts go, of the last one
    std::wstring typed;
    bool hasOpenedMenu = false;
    std::optional<bool> ctrlAtClick;
};

// Also while the program was busy between two of them
TEST_F(RealKeyboardTest, KeysTypeWhatTheUserHasMadeOfThem)
{
    ExpectToType({
        {"de", {{kNumLock}, {kKeypadPoint}, {kNumLock}}, L","},
        {"de", {{kEqual}, {kE}, {kAltGr, kQ}, {kBracket}}, L"\u00E9@\u00FC"}, // a dead key first
        {"de", {{kCapsLock}, {kBracket}, {kCapsLock}, {kBracket}}, L"\u00DC\u00FC"},
        {"tr", {{kCapsLock}, {kQuote}, {kCapsLock}}, L"\u0130"},
        {"il", {{kCapsLock}, {kA}, {kCapsLock}, {kA}}, L"A\u05E9"},
        {"us -option ctrl:nocaps", {{kCapsLock, kA}, {kA}}, L"\1a"},
        {"us -option caps:backspace", {{kCapsLock}}, L"\b"},
        {"us; xmodmap -e 'keycode 66 = BackSpace'", {{kCapsLock}}, L"\b"}, // and still locks
        {"us intl", {{kCtrl, kQuote}, {kE}}, L"e"}, // a shortcut waits for no letter
        {"us intl", {{kQuote}, {kEscape}, {kE}}, L"e"}, // the dialog stays
        {"us -option compose:menu", {{kMenu}, {kA}, {kEscape}, {kMenu}, {kA}, {kX}, {kE}}, L"e"},
        {"us", {{kCtrl, kAlt, kX}, {kCtrl, kX}}, L"\x18"},
    });
}

TEST_F(RealKeyboardTest, KeysThatSwitchTheLayoutDoNothingElse)
{
    ExpectToType({
        {"us,ru -option grp:alt_shift_toggle", {{kAlt, kShift}, {kS}}, L"\u044B"},
        {"us,ru -option grp:alt_shift_toggle", {{kShift, kAlt}, {kS}}, L"\u044B"},
        {"us,ru -option grp:lalt_toggle", {{kAlt}, {kS}}, L"\u044B"},
        {"us,de -option grp:lalt_toggle", {{kSlash}, {kAlt}}, L"/"},
        {"us,ru -option grp:menu_toggle", {{kMenu}, {kS}}, L"\u044B"},
        {"us,ru -option grp:win_space_toggle", {{kSuper, kSpace}, {kS}}, L"\u044B"},
    });
}

// While people type at a remote desktop, it gives each letter that the layout lacks a key of its
// own.
TEST_F(RealKeyboardTest, LettersOnSpareKeysAreTypedAndRunShortcuts)
{
    constexpr std::pair<unsigned, KeySym> kText[] = {{248, XK_Greek_mu}, {247, XK_odiaeresis},
        {230, XK_Cyrillic_ya}, {kBesideRightShift, XK_lstroke}, {222, XK_EuroSign}};
    for (auto const& [key, symbol] : kText) {
        hand.Give(key, symbol);
        hand.Type(key);
    }
    Type({});
    EXPECT_EQ(typed, L"\u03BC\u00F6\u044F\u0142\u20AC") << zylcore::utility::UTF16to8(typed);

    struct {
        char const* keyboard;
        KeySym symbol; // on a spare key
        unsigned held;
        wchar_t const* typed;
    } const cases[] = {{"us", XK_Cyrillic_es, kShift, L"\u0421"},
        {"us", XK_Cyrillic_es, kCtrl, L""}, {"ru", XK_c, kCtrl, L"\3"}, {"gr", XK_c, kCtrl, L"\3"},
        {"gr", XK_f, kAlt, L""}};
    for (unsigned const spare : {248u, kBesideRightShift})
        for (auto const& c : cases) {
            SCOPED_TRACE(c.keyboard + std::string(" with ") + std::to_string(c.held));
            Use(c.keyboard);
            hand.Give(spare, c.symbol);
            typed.clear();
            Type({{c.held, spare}});
            EXPECT_EQ(typed, c.typed) << zylcore::utility::UTF16to8(typed);
            EXPECT_EQ(std::exchange(hasOpenedMenu, false), c.held == kAlt);
        }

    Use("ru");
    hand.Give(kBesideRightShift, XK_a);
    typed.clear();
    Type({{kCtrl, kC}});
    EXPECT_EQ(typed, L"\3") << "as without it";
}

TEST_F(RealKeyboardTest, AccentsWaitForALetterOnASpareKey)
{
    for (char const* const keyboard : {"us", "us intl", "de", "fr", "es"}) {
        SCOPED_TRACE(keyboard);
        Use(keyboard);
        typed.clear();
        hand.Give(248, XK_dead_acute);
        hand.Type(248);
        hand.Give(247, XK_Greek_alpha);
        Type({{247}});
        EXPECT_EQ(typed, L"\u03AC") << zylcore::utility::UTF16to8(typed);
    }
}

TEST_F(RealKeyboardTest, ModifiersAreWhatTheyChange)
{
    struct {
        char const* keyboard;
        unsigned key;
        int modifier;
    } const cases[] = {{"us -option caps:ctrl_modifier", kCapsLock, VK_CONTROL},
        {"us -option altwin:meta_win", kSuper, VK_LWIN}, {"us", kAlt, VK_MENU}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.keyboard);
        Use(c.keyboard);
        hand.Press(c.key, true);
        EXPECT_TRUE(Await([&] { return GetKeyState(c.modifier) < 0; }));
        hand.Press(c.key, false);
        EXPECT_TRUE(Await([&] { return GetKeyState(c.modifier) >= 0; }));
        EXPECT_EQ(GetKeyState(VK_CAPITAL) & 1, 0);
    }
}

// By the letter where the layout has it, else by that of the first one that does
TEST_F(RealKeyboardTest, ShortcutsGoByLatinLettersInEveryLayout)
{
    struct {
        char const* keyboard;
        unsigned key;
        int letter;
    } const cases[] = {
        {"us", kY, 'Y'},
        {"de", kY, 'Z'},
        {"fr", kQ, 'A'},
        {"fr", kSemicolon, 'M'},
        {"us dvorak", kSemicolon, 'S'},
        {"ru", kC, 'C'},
        {"gr", kQ, 'Q'},
        {"il", kQ, 'Q'},
        {"ru,de", kY, 'Z'},
        {"ru,fr", kQ, 'A'},
        {"de", kSlash, '-'},
        {"br", kQuote, '~'},
        {"br", kBesideRightShift, '/'},
        {"ru", kBracket, '['},
        {"de", kBracket, L'\u00DC'},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.keyboard);
        Use(c.keyboard);
        keys.clear();
        Type({{kCtrl, c.key}});
        ASSERT_EQ(keys.size(), 1u);
        EXPECT_EQ(MapVirtualKeyW(static_cast<UINT>(keys[0]), MAPVK_VK_TO_CHAR), UINT(c.letter));
    }
}

TEST_F(RealKeyboardTest, ShortcutsFollowASwitchOfTheLayout)
{
    struct {
        char const* keyboard;
        std::vector<int> letters; // with each of its layouts
    } const cases[] = {
        {"us,de", {'Y', 'Z'}},
        {"us,ru,de", {'Y', 'Y', 'Z'}}, // who writes Russian reads them from the first one
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.keyboard);
        Use(c.keyboard);
        keys.clear();
        for (unsigned number = 0; number < c.letters.size(); ++number) {
            hand.SwitchLayout(number);
            Type({{kCtrl, kY}});
        }
        EXPECT_EQ(keys, c.letters);
    }
}

// Else who types @ would run the command of Q, and who calls the desktop that of A.
TEST_F(RealKeyboardTest, AltGrAndSuperMakeAnotherKey)
{
    struct {
        char const* keyboard;
        unsigned held, key;
        UINT letter;
    } const cases[] = {{"de", kAltGr, kQ, L'@'}, {"pl", kAltGr, kL, L'\u0141'},
        {"us", kSuper, kA, L'\0'}, {"us", kCtrl, kA, L'A'}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.keyboard);
        Use(c.keyboard);
        Type({{c.held, c.key}});
        EXPECT_EQ(letter, c.letter);
    }
}

TEST_F(RealKeyboardTest, ArrowsAreWhereTheUserHasThem)
{
    Use("de neo");
    Type({{kBesideLeftShift, kS}});
    EXPECT_EQ(keys, std::vector<int>{VK_LEFT});
    EXPECT_EQ(typed, L"");
}

// Ctrl and minus makes a picture smaller; the key that has its place in English does not.
TEST_F(RealKeyboardTest, NoTwoKeysAreTheSame)
{
    Use("de");
    Type({{kSlash}, {kMinus}});
    ASSERT_EQ(keys.size(), 2u);
    EXPECT_EQ(keys[0], VK_OEM_MINUS);
    EXPECT_NE(keys[1], VK_OEM_MINUS);
    EXPECT_EQ(typed, L"-\u00DF");
}

// Keymaps may give any bit to any of them.
TEST_F(RealKeyboardTest, ModifiersAreWhereTheKeymapHasThem)
{
    EXPECT_EQ(VkKeyScanW(L'\u0141'), -1); // before people have such a keyboard
    Use("pl");
    EXPECT_EQ(VkKeyScanW(L'\u0141'), 0x700 | 'L'); // with Shift, Ctrl and Alt
    Run("xkbcomp -w0 $DISPLAY - | sed 's/Mod1/Other/; s/Mod5/Mod1/; s/Mod2/Mod5/; s/Other/Mod2/'"
        " | xkbcomp -w0 - $DISPLAY");
    Type({{kAltGr, kL}, {kNumLock}, {kKeypad1}, {kNumLock}, {kAlt, kX}, {kA}});
    EXPECT_EQ(typed, L"\u01421a") << zylcore::utility::UTF16to8(typed);
}

// People who type with one finger tap them before the key.
TEST_F(RealKeyboardTest, ModifiersCountWithoutBeingHeld)
{
    hand.SetSticky(true);
    Type({{kShift}, {kA}, {kB}, {kCtrl}, {kC}, {kCtrl}});
    EXPECT_EQ(typed, L"Ab\3");
    Run("xdotool mousemove 300 300");
    hand.Type(kCtrl);
    hand.Click();
    EXPECT_TRUE(Await([&] { return ctrlAtClick.has_value(); }));
    EXPECT_EQ(ctrlAtClick, true);
    hand.Reset();

    // Another program sets them.
    typed.clear();
    hand.Lock(ShiftMask, true);
    hand.Type(kA);
    hand.Lock(ShiftMask, false);
    hand.Lock(LockMask | Mod2Mask, true);
    hand.Type(kB);
    hand.Type(kKeypad1);
    hand.Lock(LockMask | Mod2Mask, false);
    Type({{kC}});
    EXPECT_EQ(typed, L"AB1c");
}

TEST_F(RealKeyboardTest, AKeyThatIsHeldComesUpInTheNextWindow)
{
    Make(L"other", WS_POPUP, {600, 100, 900, 400});
    for (char const* const window : {"main", "other"}) {
        Activate(window);
        hand.Press(kA, true);
        EXPECT_TRUE(Await([] { return GetKeyState('A') < 0; }));
        Activate(window == std::string("main") ? "other" : "main");
        hand.Press(kA, false);
        EXPECT_TRUE(Await([] { return GetKeyState('A') >= 0; }));
    }
}

// As in a list whose owner shows a preview of each clip. People let go when they see theirs.
TEST_F(RealKeyboardTest, AKeyThatIsHeldEndsWithItsReleaseThoughEachTakesLong)
{
    work = std::chrono::milliseconds(100);
    Run("xdotool keydown Down sleep 2 keyup Down");
    EXPECT_GT(keys.size(), 5u);
    EXPECT_LT(keys.size(), 24u); // of 34
}

// Or the letter of its key, for who types in another script than the menu has
TEST_F(RealKeyboardTest, MenusTakeTheLetterThatIsTyped)
{
    HMENU const menu = CreatePopupMenu();
    for (std::wstring name : {L"Lublin", L"\u0141\u00F3d\u017A", L"Save", L"\u0412\u0438\u0434"}) {
        MENUITEMINFOW item = {};
        item.cbSize = sizeof item;
        item.fMask = MIIM_STRING | MIIM_ID;
        item.wID = static_cast<UINT>(name.front());
        item.dwTypeData = name.data();
        InsertMenuItemW(menu, 0, TRUE, &item);
    }
    struct {
        char const* keyboard;
        char const* keys;
        int chosen;
    } const cases[] = {{"pl", "keydown 108 key 46 keyup 108", 0x141}, {"pl", "key 46", 'L'},
        {"ru", "key 39", 'S'}, {"ru", "key 40", 0x412}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.keys);
        Use(c.keyboard);
        Program const person(
            Shell("sleep 0.5; xdotool " + std::string(c.keys) + "; sleep 2; xdotool key Escape"));
        EXPECT_EQ(TrackPopupMenuEx(menu, TPM_RETURNCMD, 200, 200, main, nullptr), c.chosen);
    }
    DestroyMenu(menu);
}

// In a list it adds to what is selected, while a plain one would lose that.
TEST_F(RealKeyboardTest, TheClickThatActivatesKnowsTheKeysHeld)
{
    Program const other({GetHost("plain")});
    Run("xdotool search --sync --onlyvisible --name 'platform layer' windowactivate --sync");
    ASSERT_TRUE(Await([] { return !GetActiveWindow(); }));
    for (bool const ctrl : {true, false}) {
        SCOPED_TRACE(ctrl);
        ctrlAtClick.reset();
        Run(std::string("xdotool ") + (ctrl ? "keydown" : "keyup")
            + " Control_L mousemove 110 110 click 1");
        EXPECT_TRUE(Await([&] { return ctrlAtClick.has_value(); }));
        EXPECT_EQ(ctrlAtClick, ctrl);
    }
}

} // namespace
