#pragma once

#include "platform/base/text.h"
#include "support/TemporaryFolder.h"
#include "support/XServer.h"
#include "zylui/platform/desktop/desktop.h"
#include "zylui/platform/platform.h"

#include <map>
#include <optional>

// Gives a test the program's own windows on a real X server, with a window manager and with other
// programs beside it. `under` beside this file has other desktops than the usual one.
class RealDeskTest : public testing::Test {
protected:
    RealDeskTest()
    {
        if (!GetOtherManager()) {
            static XServer const server;
            if (!sManager)
                StartOpenbox(sManager);
        }
        static auto const path = fs::absolute("desktop/hands").string() + ':' + std::getenv("PATH");
        setenv("PATH", path.c_str(), /*overwrite=*/true);
        setenv("XMODIFIERS", "@im=ibus", /*overwrite=*/true); // where it runs
        setenv("SDL_VIDEODRIVER", "wayland", /*overwrite=*/true); // as people set it for games

        sCurrent = this;
        WNDCLASSW type = {};
        type.lpfnWndProc = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
            return sCurrent ? sCurrent->Answer(window, message, wParam, lParam)
                            : DefWindowProcW(window, message, wParam, lParam);
        };
        type.lpszClassName = L"RealDeskTest";
        RegisterClassW(&type); // once; later it fails
    }
    ~RealDeskTest() override { sCurrent = nullptr; }

    void TearDown() override
    {
        for (auto* const window : mWindows)
            DestroyWindow(window);
    }

    // Sway places windows itself. There people have put it where it is wanted.
    static void LetStandAt(POINT place, std::string const& title)
    {
        static std::map<std::string, std::string> known;
        static int rules = 0; // each has to be new, or Sway leaves the last one in force
        auto const position = std::to_string(place.x) + " " + std::to_string(place.y);
        if (std::getenv("SWAYSOCK") && std::exchange(known[title], position) != position)
            Run("swaymsg -q 'for_window [title=\"^" + title + "$|^rule " + std::to_string(++rules)
                + "$\"] move absolute position " + position + "'");
    }

    // Other programs find it by its title.
    HWND Make(wchar_t const* title, DWORD style, RECT const& bounds, HWND owner = nullptr)
    {
        LetStandAt({bounds.left, bounds.top}, platform::ToUtf8(title));
        mWindows.push_back(CreateWindowExW(0, L"RealDeskTest", title, style | WS_VISIBLE,
            bounds.left, bounds.top, bounds.right - bounds.left, bounds.bottom - bounds.top, owner,
            nullptr, nullptr, nullptr));
        return mWindows.back();
    }

    virtual LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
    {
        return DefWindowProcW(window, message, wParam, lParam);
    }

    static void StartOpenbox(std::optional<Program>& manager, std::string const& option = "")
    {
        // A window that it meets while it starts would stay hidden. With an input method it would
        // hang when that ends, and it reads all accents anew for each change of the keyboard.
        TemporaryFolder const folder;
        std::string const started = folder.path / "started";
        manager.emplace(Shell("exec env -u XMODIFIERS XCOMPOSEFILE=/dev/null openbox --sm-disable "
            + option + " --startup " + Quote("touch " + Quote(started)) + " &>/dev/null"));
        EXPECT_TRUE(WaitFor([&] { return fs::exists(started); }));
    }

    static void SignalManager(int signal)
    {
        if (auto const* const id = GetOtherManager())
            kill(std::stoi(id), signal);
        else
            sManager->Signal(signal);
    }

    // All would stand still with it where it has the whole server to itself.
    static void StopManager()
    {
        while (SignalManager(SIGSTOP), std::system("timeout 1 xprop -root >/dev/null") != 0)
            SignalManager(SIGCONT);
    }

    static std::vector<std::string> Shell(std::string const& command)
    {
        return {"bash", "-c", command};
    }

    // Lives on until the condition holds.
    static bool Await(std::function<bool()> const& condition)
    {
        return WaitFor([&] {
            MSG message;
            while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
                TranslateMessage(&message);
                DispatchMessageW(&message);
            }
            return condition();
        });
    }

    // Another program does something to the end.
    static void Run(std::string const& command)
    {
        Program program(Shell(command));
        EXPECT_TRUE(Await([&] { return program.HasEnded(); }) && program.Succeeds()) << command;
    }

    static void Activate(std::string const& title)
    {
        Run("xdotool search --onlyvisible --name '^" + title + "$' windowactivate --sync");
    }

    // Until the desktop has given it to the window, keys go elsewhere.
    static void AwaitFocus(std::string const& title)
    {
        Run("for i in {1..200}; do xdotool getwindowfocus getwindowname | grep -q ^" + title
            + "$ && exit; sleep 0.1; done; exit 1");
    }

    inline static std::optional<Program> sManager;

private:
    static char const* GetOtherManager() { return std::getenv("ZYLUI_DESKTOP_MANAGER"); }

    inline static RealDeskTest* sCurrent = nullptr;
    std::vector<HWND> mWindows;
};
