#include "RealDeskTest.h"

namespace {

// With an input method that makes Korean syllables of letters
class InputMethodTest : public RealDeskTest {
protected:
    InputMethodTest()
    {
        Run("until xprop -root XIM_SERVERS | grep -q ibus && " + kUser
            + "ibus engine hangul 2>/dev/null; do sleep 0.1; done");
        auto* const main = Make(L"main", WS_POPUP, {100, 100, 500, 400});
        for (int i = 0; i < 2; ++i)
            fields[i] = CreateWindowExW(0, L"EDIT", L"", WS_CHILD | WS_VISIBLE, 10, 10 + 40 * i,
                200, 30, main, nullptr, nullptr, nullptr);
        Run("xdotool search --sync --onlyvisible --name ^main$ windowactivate --sync");
        SetFocus(fields[0]);
        Run("sleep 0.5");
    }

    static std::wstring GetText(HWND field)
    {
        wchar_t text[100];
        SendMessageW(field, WM_GETTEXT, std::size(text), reinterpret_cast<LPARAM>(text));
        return text;
    }

    HWND fields[2];

private:
    inline static TemporaryFolder const sFolder;
    inline static std::string const kUser = "HOME=" + sFolder.path.string()
        + " XDG_RUNTIME_DIR=" + sFolder.path.string() + " GSETTINGS_BACKEND=keyfile ";
    Program mDaemon{Shell("export DBUS_SESSION_BUS_ADDRESS=disabled: NO_AT_BRIDGE=1 " + kUser
        + "; gsettings set org.freedesktop.ibus.engine.hangul initial-input-mode hangul;"
          " exec ibus-daemon --xim --panel=disable &>/dev/null")};
};

TEST_F(InputMethodTest, KoreanIsWrittenInSyllables)
{
    Run("xdotool key r k s; sleep 0.3");
    EXPECT_EQ(GetText(fields[0]), L"") << "it may become another syllable yet";
    Run("xdotool key space");
    EXPECT_TRUE(Await([&] { return GetText(fields[0]) == L"\uAC04 "; }));
    Run("xdotool key BackSpace");
    EXPECT_TRUE(Await([&] { return GetText(fields[0]) == L"\uAC04"; }));

    // What is begun stays where it was written.
    Run("xdotool key r k; sleep 0.3");
    SetFocus(fields[1]);
    Run("sleep 0.3");
    EXPECT_EQ(GetText(fields[0]), L"\uAC04\uAC00");
    EXPECT_EQ(GetText(fields[1]), L"");
}

} // namespace
