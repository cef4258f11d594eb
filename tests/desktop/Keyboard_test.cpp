#include "RealDeskTest.h"

#include <X11/XKBlib.h>
#include <X11/extensions/XTest.h>

namespace {

// Presses keys by their number, as a keyboard does. Other tools set the layout back for each key.
class Hand {
public:
    ~Hand() { XCloseDisplay(mDisplay); }

    void Press(unsigned key, bool down)
    {
        XTestFakeKeyEvent(mDisplay, key, down, CurrentTime);
        XSync(mDisplay, False);
    }
    void Type(unsigned key)
    {
        Press(key, true);
        Press(key, false);
    }
    void SwitchLayout(unsigned number)
    {
        XkbLockGroup(mDisplay, XkbUseCoreKbd, number);
        XSync(mDisplay, False);
    }

private:
    Display* mDisplay = XOpenDisplay(nullptr);
};

constexpr unsigned kCtrl = 37, kRightOfT = 29, kNumLock = 77, kKeypadPoint = 91, kSpace = 65;
constexpr unsigned kAltGr = 108, kCapsLock = 66;
constexpr unsigned kDeadAccent = 21, kLetterE = 26, kLetterQ = 24, kLetterUe = 34; // in German
constexpr unsigned kMinus = 61, kSharpS = 20;

class RealKeyboardTest : public RealDeskTest {
protected:
    ~RealKeyboardTest() override
    {
        hand.SwitchLayout(0);
        Run("setxkbmap us");
    }

    LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == WM_KEYDOWN && wParam != VK_CONTROL)
            pressed = static_cast<UINT>(wParam);
        if (message == WM_CHAR)
            typed += static_cast<wchar_t>(wParam);
        if (message == WM_LBUTTONDOWN)
            ctrlAtClick = GetKeyState(VK_CONTROL) < 0;
        return RealDeskTest::Answer(window, message, wParam, lParam);
    }

    void MakeActive()
    {
        auto* const main = Make(L"main", WS_POPUP, {100, 100, 500, 400});
        Run("xdotool search --sync --onlyvisible --name ^main$ windowactivate --sync");
        ASSERT_TRUE(Await([&] { return GetActiveWindow() == main; }));
    }

    Hand hand;
    UINT pressed = 0;
    std::wstring typed;
    std::optional<bool> ctrlAtClick;
};

// With Ctrl the key beside T undoes in German and repeats in English.
TEST_F(RealKeyboardTest, ShortcutsFollowTheLayoutThatTheUserSwitchesTo)
{
    Run("setxkbmap us,de");
    MakeActive();
    for (bool const german : {false, true}) {
        SCOPED_TRACE(german);
        hand.SwitchLayout(german);
        pressed = 0;
        hand.Press(kCtrl, true);
        hand.Type(kRightOfT);
        hand.Press(kCtrl, false);
        EXPECT_TRUE(Await([&] { return pressed != 0; }));
        EXPECT_EQ(pressed, german ? 'Z' : 'Y');
    }
    typed.clear();
    hand.Type(kSpace); // the same key in both
    EXPECT_TRUE(Await([&] { return !typed.empty(); }));
    EXPECT_EQ(typed, L" ");
}

// Ctrl and minus makes a picture smaller; the key that has its place in English does not.
TEST_F(RealKeyboardTest, NoTwoKeysAreTheSame)
{
    Run("setxkbmap de");
    MakeActive();
    std::vector<UINT> codes;
    for (unsigned const key : {kMinus, kSharpS}) {
        pressed = 0;
        hand.Type(key);
        EXPECT_TRUE(Await([&] { return pressed != 0; }));
        codes.push_back(pressed);
    }
    EXPECT_EQ(codes[0], 0xBDu);
    EXPECT_NE(codes[1], 0xBDu);
    EXPECT_EQ(typed, L"-\u00DF");
}

TEST_F(RealKeyboardTest, KeysTypeWhatIsPrintedOnThem)
{
    Run("setxkbmap de");
    MakeActive();
    hand.Type(kNumLock);
    hand.Type(kKeypadPoint);
    hand.Type(kDeadAccent);
    hand.Type(kLetterE);
    hand.Press(kAltGr, true);
    hand.Type(kLetterQ);
    hand.Press(kAltGr, false);
    hand.Type(kLetterUe);
    Run("sleep 0.2");
    hand.Type(kNumLock);
    hand.Type(kCapsLock);
    hand.Type(kLetterUe);
    Run("sleep 0.2");
    hand.Type(kCapsLock);
    EXPECT_EQ(typed, L",\u00E9@\u00FC\u00DC");
}

// In a list it adds to what is selected, while a plain one would lose that.
TEST_F(RealKeyboardTest, TheClickThatActivatesKnowsTheKeysHeld)
{
    MakeActive();
    Program const other({GetHost("plain")});
    Run("xdotool search --sync --onlyvisible --name 'platform layer' windowactivate --sync");
    ASSERT_TRUE(Await([] { return !GetActiveWindow(); }));
    for (bool const ctrl : {true, false}) {
        SCOPED_TRACE(ctrl);
        ctrlAtClick.reset();
        hand.Press(kCtrl, ctrl);
        Run("xdotool mousemove 110 110 click 1");
        EXPECT_TRUE(Await([&] { return ctrlAtClick.has_value(); }));
        EXPECT_EQ(ctrlAtClick, ctrl);
    }
}

} // namespace
