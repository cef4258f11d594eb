/*
 * Runs an ibus daemon of its own and checks what becomes of keys pressed by xdotool or Hand: text
 * in edit fields, or plain keys in a window that is no field. The fixture starts the daemon, waits
 * until its server is there, and only then makes the window main with two fields; a test chooses
 * an engine before it types. Answer notes the keys and letters that reach the fixture's own
 * windows in pressed and written, while GetText reads the fields. Keys pass through other
 * processes, so outcomes are mostly awaited, and pauses stand where nothing is expected to change.
 */
#include "Hand.h"
#include "RealDeskTest.h"

#include <X11/Xlib.h>
#include <X11/keysym.h>

#include <optional>
#include <thread>

namespace {

bool IsInputMethodThere()
{
    // A selection's owner is a window's number, or None, which is 0 and so becomes false.
    auto* const display = XOpenDisplay(nullptr);
    bool const isThere = XGetSelectionOwner(display, XInternAtom(display, "@server=ibus", False));
    XCloseDisplay(display);
    return isThere;
}

// Text fields, and an input method that makes syllables or words of letters
class InputMethodTest : public RealDeskTest {
protected:
    InputMethodTest()
    {
        EXPECT_TRUE(Await(IsInputMethodThere));
        main = Make(L"main", WS_POPUP, {100, 100, 500, 400});
        for (int i = 0; i < 2; ++i)
            fields[i] = CreateWindowExW(0, L"EDIT", L"", WS_CHILD | WS_VISIBLE, 10, 10 + 40 * i,
                200, 30, main, nullptr, nullptr, nullptr);
        Activate("main");
        SetFocus(fields[0]);
    }

    // A test may have called End already: resetting an empty optional does nothing, and the wait
    // ends at once.
    ~InputMethodTest() override { End(); }

    // Its server ends a little later than the daemon.
    void End()
    {
        mDaemon.reset();
        EXPECT_TRUE(Await([] { return !IsInputMethodThere(); }));
    }

    static void Choose(std::string const& engine)
    {
        // A daemon that has just started may not take the engine yet, so it is set again until it
        // is reported back. The name must be one that ibus knows, as nothing else ends the loop.
        Run(kUser + "until ibus engine " + engine + "; [ \"$(ibus engine)\" = " + engine
            + " ]; do sleep 0.1; done 2>/dev/null; sleep 0.5");
    }

    // That of this screen
    static void SignalServer(std::string const& signal)
    {
        // Each process has its own file of variables, parted by zero bytes; grep looks for a whole
        // entry, so that DISPLAY=:1 doesn't match :10. From /proc/123/environ, cut takes the third
        // field, 123, as the first one is empty.
        Run("kill -" + signal
            + " $(grep -slzx DISPLAY=$DISPLAY $(pgrep -x ibus-x11 | sed 's|.*|/proc/&/environ|')"
              " | cut -d/ -f3)");
    }

    // Goes on with the words behind it as the user who has the input method.
    static std::vector<std::string> AsUser(std::string const& command)
    {
        return Shell(kUser + command);
    }

    LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == WM_KEYDOWN)
            pressed.push_back(static_cast<int>(wParam));
        if (message == WM_CHAR) {
            written += static_cast<wchar_t>(wParam);
            std::this_thread::sleep_for(work);
        }
        // An answer says that people write here, at a point in screen coordinates 10 right of and
        // 10 below main's corner. Without isWriting the question is left to the base class, and
        // letters count as keys.
        if (message == WM_IME_REQUEST && wParam == IMR_QUERYCHARPOSITION && isWriting) {
            reinterpret_cast<IMECHARPOSITION*>(lParam)->pt = {110, 110};
            return TRUE;
        }
        return RealDeskTest::Answer(window, message, wParam, lParam);
    }

    static std::wstring GetText(HWND field)
    {
        // Holds 99 characters and the zero at the end; a longer text comes back cut, so tests must
        // keep below that.
        wchar_t text[100];
        SendMessageW(field, WM_GETTEXT, std::size(text), reinterpret_cast<LPARAM>(text));
        return text;
    }

    HWND main;
    HWND fields[2];
    bool isWriting = false; // in a window that is no field
    std::wstring written; // there
    std::chrono::milliseconds work{}; // that each of its letters makes
    std::vector<int> pressed; // where nobody writes

private:
    // Made before kUser, which contains its path, and shared by the tests, so what ibus stores
    // there outlasts a single one.
    inline static TemporaryFolder const sFolder;
    // The method for Japanese needs the system's own Python.
    inline static std::string const kUser = "export HOME=" + Quote(sFolder.path)
        + " XDG_RUNTIME_DIR=" + Quote(sFolder.path)
        + " GSETTINGS_BACKEND=keyfile DBUS_SESSION_BUS_ADDRESS=disabled: NO_AT_BRIDGE=1"
          " PATH=/usr/bin:$PATH; ";
    // The settings must be there before the daemon starts. With exec it takes the shell's place,
    // so that what Program holds is the daemon itself. Without a panel of its own, the bus leaves
    // that role free for a test.
    std::optional<Program> mDaemon{Shell(kUser
        + "gsettings set org.freedesktop.ibus.engine.hangul initial-input-mode hangul;"
          " gsettings set org.freedesktop.ibus.engine.anthy.common input-mode 0;"
          " exec ibus-daemon --xim --panel=disable &>/dev/null")};
};

TEST_F(InputMethodTest, SyllablesAreWrittenInLetters)
{
    Choose("hangul"); // Korean
    // On the Korean keyboard these are ㄱ, ㅏ and ㄴ, which together make 간, U+AC04.
    Run("xdotool key r k s; sleep 0.3");
    EXPECT_EQ(GetText(fields[0]), L"") << "it may become another syllable yet";
    Run("xdotool key space");
    EXPECT_TRUE(Await([&] { return GetText(fields[0]) == L"\uAC04 "; }));
    Run("xdotool key BackSpace");
    EXPECT_TRUE(Await([&] { return GetText(fields[0]) == L"\uAC04"; }));

    // Nor do the blanks of quick hands come before their words.
    SendMessageW(fields[0], WM_SETTEXT, 0, 0);
    Run("xdotool key --delay 30 r k s space r k s space r k s space r k s space");
    EXPECT_TRUE(Await([&] { return GetText(fields[0]).size() == 8; }));
    EXPECT_EQ(GetText(fields[0]), L"\uAC04 \uAC04 \uAC04 \uAC04 ");
    SendMessageW(fields[0], WM_SETTEXT, 0, reinterpret_cast<LPARAM>(L"\uAC04"));
    SendMessageW(fields[0], EM_SETSEL, 1, 1);

    // What is begun stays where it was written.
    Run("xdotool key r k; sleep 1");
    SetFocus(fields[1]);
    Run("sleep 0.3");
    EXPECT_EQ(GetText(fields[0]), L"\uAC04\uAC00");
    EXPECT_EQ(GetText(fields[1]), L"");
    Make(L"other", WS_POPUP, {600, 100, 800, 300});
    SetFocus(fields[1]);
    Run("sleep 0.5"); // the desktop may have given the new window the keys for a moment
    Run("xdotool key r k sleep 1 mousemove 700 200 click 1 sleep 0.5");
    EXPECT_EQ(GetText(fields[1]), L"\uAC00") << "the window loses the focus, too";
    SendMessageW(fields[1], WM_SETTEXT, 0, 0);
    SetFocus(fields[1]);

    Choose("anthy"); // Japanese
    Run("xdotool key n i h o n g o; sleep 0.3");
    EXPECT_EQ(GetText(fields[1]), L"") << "it may be written in other characters yet";
    Run("xdotool key Return");
    EXPECT_TRUE(Await([&] { return !GetText(fields[1]).empty(); }));
    EXPECT_EQ(GetText(fields[1]), L"\u306B\u307B\u3093\u3054");
}

// However many there are, and also while the program is busy
TEST_F(InputMethodTest, EveryLetterArrives)
{
    Choose("xkb:us::eng");
    std::wstring letters;
    for (std::wstring const row : {L"abcdefghijklmnopqrstuvwxyz", L"zyxwvutsrqponmlkjihgfedcba"}) {
        letters += row;
        Program user(Shell("xdotool type --delay 20 " + platform::ToUtf8(row)));
        // WaitFor reads no messages, so the 26 letters pile up while xdotool types them.
        EXPECT_TRUE(WaitFor([&] { return user.HasEnded(); }));
        int pictures = 0; // with more letters than the one before
        EXPECT_TRUE(WaitFor([&] {
            auto const before = GetText(fields[0]).size();
            EXPECT_TRUE(Await([] { return true; }));
            auto const now = GetText(fields[0]).size();
            // Counts the rounds of messages after which the field has grown. One letter a round
            // would make 26; fewer than 10 means about three or more at a time on average.
            pictures += now > before;
            return now >= letters.size();
        }));
        EXPECT_EQ(GetText(fields[0]), letters);
        EXPECT_LT(pictures, 10) << "people see their letters come one by one";
    }
}

// Programs that type, and remote desktops, give it a key for that moment.
TEST_F(InputMethodTest, ALetterThatNoKeyHasIsWhatItWasWhenPressed)
{
    Choose("xkb:us::eng");
    Hand hand;
    // While the server is stopped, the presses wait for it and key 248 is given one letter after
    // another. By the time it goes on, the key stands for а, so whoever looks it up only then gets
    // ааа instead of мир.
    SignalServer("STOP");
    for (KeySym const letter : {XK_Cyrillic_em, XK_Cyrillic_i, XK_Cyrillic_er}) {
        hand.Give(248, letter);
        hand.Type(248);
        Run("sleep 0.2");
    }
    hand.Give(248, XK_Cyrillic_a);
    SignalServer("CONT");
    EXPECT_TRUE(Await([&] { return GetText(fields[0]) == L"\u043C\u0438\u0440"; }))
        << platform::ToUtf8(GetText(fields[0]));
}

// Also in a program that looks for messages only once for each of its pictures
TEST_F(InputMethodTest, AKeyThatIsHeldEndsWithItsRelease)
{
    Choose("xkb:us::eng");
    SendMessageW(
        fields[0], WM_SETTEXT, 0, reinterpret_cast<LPARAM>(std::wstring(95, L'a').c_str()));
    SendMessageW(fields[0], EM_SETSEL, 95, 95);
    Program user(Shell("xdotool keydown BackSpace sleep 3 keyup BackSpace"));
    auto const drawPictures = [&](auto const& isOver) {
        while (!isOver()) {
            Await([] { return true; });
            Sleep(33);
        }
    };
    drawPictures([&] { return user.HasEnded(); });
    auto const atRelease = GetText(fields[0]).size();
    drawPictures([end = GetTickCount() + 1500] { return GetTickCount() > end; });
    // At least 36 of the 95 must be gone by the release, so the repeats did arrive; after it, at
    // most 10 more may go.
    EXPECT_LT(atRelease, 60u);
    EXPECT_GE(GetText(fields[0]).size() + 10, atRelease); // some are on their way
}

TEST_F(InputMethodTest, WhatIsBegunStaysWhenItEnds)
{
    Choose("hangul");
    Run("xdotool key r k s; sleep 0.5");
    End();
    EXPECT_TRUE(Await([&] { return GetText(fields[0]) == L"\uAC04"; }));
}

// They choose menu items, find rows and run commands. Nor does a password leave the program.
TEST_F(InputMethodTest, LettersAreKeysWhereNobodyWrites)
{
    Choose("hangul");
    SetFocus(main);
    Run("xdotool key s Delete");
    EXPECT_TRUE(Await([&] { return pressed.size() == 2; }));
    EXPECT_EQ(pressed, (std::vector<int>{'S', VK_DELETE}));

    SetFocus(fields[0]);
    SendMessageW(fields[0], EM_SETPASSWORDCHAR, L'*', 0);
    Run("xdotool key r k");
    EXPECT_TRUE(Await([&] { return GetText(fields[0]) == L"rk"; }));

    SetFocus(fields[1]);
    HMENU const menu = CreatePopupMenu();
    std::wstring name = L"Render";
    MENUITEMINFOW item = {};
    item.cbSize = sizeof item;
    item.fMask = MIIM_STRING | MIIM_ID;
    item.wID = 7;
    item.dwTypeData = name.data();
    InsertMenuItemW(menu, 0, TRUE, &item);
    // Must start first, since TrackPopupMenuEx returns only when the menu closes. R chooses
    // Render, whose number 7 comes back; if it doesn't, Escape closes the menu and 0 comes back,
    // so the test fails rather than hangs.
    Program const user(Shell("sleep 0.5; xdotool key r; sleep 2; xdotool key Escape"));
    EXPECT_EQ(TrackPopupMenuEx(menu, TPM_RETURNCMD, 200, 200, main, nullptr), 7);
    DestroyMenu(menu);
}

TEST_F(InputMethodTest, WritesAlsoInTextsThatAProgramEditsItself)
{
    Choose("hangul");
    SetFocus(main);
    isWriting = true;
    Run("xdotool key r k space");
    EXPECT_TRUE(Await([&] { return written == L"\uAC00 "; }));
}

TEST_F(InputMethodTest, AKeyThatIsHeldEndsWithItsReleaseThoughEachTakesLong)
{
    Choose("xkb:us::eng");
    SetFocus(main);
    isWriting = true;
    work = std::chrono::milliseconds(100);
    Run("xdotool keydown x sleep 2 keyup x");
    EXPECT_GT(written.size(), 5u);
    // At 100 ms a letter two seconds have room for about 20; a program that worked off the waiting
    // repeats would write more.
    EXPECT_LT(written.size(), 24u); // of 34
}

// A program may be busy while people type on behind the Tab that leads them there.
TEST_F(InputMethodTest, LettersAreForWhereTabHasLed)
{
    Choose("hangul");
    struct {
        char const* name;
        HWND from, to;
        std::wstring text;
        std::vector<int> pressed;
    } const cases[] = {
        {"from a list to a field", main, fields[1], L"\uAC00 ", {VK_TAB}},
        {"from a field to a list", fields[1], main, L"", {'R', 'K', VK_SPACE}},
        {"from a field to another", fields[0], fields[1], L"\uAC00 ", {}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        for (auto* const field : fields)
            SendMessageW(field, WM_SETTEXT, 0, 0);
        SetFocus(c.from);
        Run("sleep 0.3");
        pressed.clear();
        Program user(Shell("xdotool key --delay 20 Tab r k space"));
        EXPECT_TRUE(WaitFor([&] { return user.HasEnded(); })); // reading nothing meanwhile
        EXPECT_TRUE(WaitFor([&] {
            MSG message;
            // The focus moves only once the Tab is dispatched, so pressed has it if main had the
            // focus, and the letters behind it are to go to the new place.
            while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
                TranslateMessage(&message);
                DispatchMessageW(&message);
                if (message.message == WM_KEYDOWN && message.wParam == VK_TAB)
                    SetFocus(c.to);
            }
            // In the second case the field is empty from the start, so its text alone would end
            // the wait too early.
            return GetText(fields[1]) == c.text && pressed == c.pressed;
        }));
        EXPECT_EQ(GetText(fields[1]), c.text);
        EXPECT_EQ(pressed, c.pressed);
    }
}

// There they stand under the word from its first letter on.
TEST_F(InputMethodTest, OffersItsWordsAtTheCaret)
{
    constexpr char kPanel[] = R"(
import gi
gi.require_version("IBus", "1.0")
from gi.repository import GLib, IBus
bus = IBus.Bus()
bus.request_name(IBus.SERVICE_PANEL, 0)
panel = IBus.PanelService.new(bus.get_connection())
panel.connect("set-cursor-location", lambda _, x, y, w, h: print(x, y, flush=True))
print(0, 0, flush=True)
GLib.MainLoop().run())";
    Choose("anthy");
    // Whoever shows the words comes after the program has told where people would write.
    TemporaryFolder const folder;
    // The temporary stream closes the file at the end of this statement, before Python reads it.
    std::ofstream(folder.path / "panel.py") << kPanel;
    std::string const places = folder.path / "places";
    Program const panel(
        AsUser("exec /usr/bin/python3 " + Quote(folder.path / "panel.py") + " >" + Quote(places)));
    POINT last = {-1, -1};
    auto const isUnderField = [&] {
        std::ifstream file(places);
        for (POINT place; file >> place.x >> place.y;)
            last = place;
        // main begins at 100 and the first field 10 below that with a height of 30, hence 110 to
        // 140.
        return last.y > 110 && last.y < 140;
    };
    // The panel prints its 0 0 once it listens, so no key is pressed before that.
    EXPECT_TRUE(WaitFor([&] { return fs::exists(places) && fs::file_size(places) > 0; }));

    Run("xdotool key n");
    EXPECT_TRUE(Await(isUnderField)) << last.y;
    auto const first = last.x;
    Run("xdotool key i h o n Return n");
    EXPECT_TRUE(Await([&] { return isUnderField() && last.x > first; })) << "the second word";
}

// Questions that it had before it ended stay without an answer.
TEST_F(InputMethodTest, MayEndWhileTheFocusMoves)
{
    Choose("hangul");
    Make(L"other", WS_POPUP, {600, 100, 800, 300});
    // yes repeats both names on a line, so 16 lines lead the focus to and fro 32 times.
    Program user(Shell("for window in $(yes other main | head -16); do"
                       " xdotool search --name ^$window$ windowactivate key r k; done"));
    // Five changes show that the user is in the midst of it, so the daemon ends while the focus
    // still moves.
    for (int i = 0; i < 5; ++i)
        EXPECT_TRUE(Await([now = GetForegroundWindow()] { return GetForegroundWindow() != now; }));
    End();
    EXPECT_TRUE(Await([&] { return user.HasEnded(); }));

    Run("xdotool search --name ^main$ windowactivate --sync");
    SetFocus(fields[1]);
    SendMessageW(fields[1], WM_SETTEXT, 0, 0);
    Run("xdotool key r k");
    EXPECT_TRUE(Await([&] { return GetText(fields[1]) == L"rk"; })) << "without an input method";
}

} // namespace
