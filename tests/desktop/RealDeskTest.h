#pragma once

#include "platform/desktop/desktop.h"
#include "platform/platform.h"
#include "support/XServer.h"

// Gives a test the program's own windows on a real X server, with a window manager and with other
// programs beside it.
class RealDeskTest : public testing::Test {
protected:
    RealDeskTest()
    {
        static XServer const server;
        static Program const manager(Shell("exec openbox --sm-disable &>/dev/null"));
        static bool const isReady = WaitFor(
            [] { return Program(Shell("xdotool get_num_desktops &>/dev/null")).Succeeds(); });
        EXPECT_TRUE(isReady);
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
};
