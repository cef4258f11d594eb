#pragma once

#include "support/Program.h"

#include <optional>

// An X server of its own for the programs that a test starts, and for the test itself.
class XServer {
public:
    explicit XServer(std::vector<std::string> const& options = {})
        : XServer({"Xvfb", "-screen", "0", "1280x1024x24"}, options)
    {
    }
    XServer(std::vector<std::string> command, std::vector<std::string> const& options)
    {
        int ends[2];
        EXPECT_EQ(pipe(ends), 0);
        // A server that resets turns away whoever comes while its last client leaves.
        command.insert(
            command.end(), {"-displayfd", std::to_string(ends[1]), "-nolisten", "tcp", "-noreset"});
        command.insert(command.end(), options.begin(), options.end());
        mServer.emplace(command);
        close(ends[1]);
        std::string display = ":";
        for (char digit; read(ends[0], &digit, 1) == 1 && digit != '\n';)
            display += digit;
        close(ends[0]);
        setenv("DISPLAY", display.c_str(), 1);
    }

private:
    std::optional<Program> mServer;
};
