/*
 * Runs other programs during a test and watches them. A Program starts its child when it is made;
 * HasEnded() polls for the end, Succeeds() repeats that poll through WaitFor(), and the destructor
 * stops a child that hasn't been seen to end. They share the child's id and what is known of its
 * end.
 */
#pragma once

#include <gtest/gtest.h>

#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <string>
#include <thread>
#include <vector>

namespace fs = std::filesystem;

inline bool WaitFor(std::function<bool()> const& condition)
{
    auto const end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end)
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return true;
}

// Another program, which ends with the test at the latest.
class Program {
public:
    explicit Program(std::vector<std::string> arguments)
    {
        std::vector<char*> pointers;
        for (auto& argument : arguments)
            pointers.push_back(argument.data());
        pointers.push_back(nullptr);
        EXPECT_EQ(posix_spawnp(&mId, pointers[0], nullptr, nullptr, pointers.data(), environ), 0)
            << arguments[0];
    }
    ~Program()
    {
        // Once waited for, the id may belong to another process, so it must get no signal.
        if (mId > 0 && !mEnded) {
            kill(mId, SIGTERM);
            waitpid(mId, nullptr, 0);
        }
    }
    Program(Program const&) = delete;
    Program& operator=(Program const&) = delete;

    bool HasEnded()
    {
        // A child can be waited for only once; mEnded keeps that answer for later calls, and
        // mStatus how it ended.
        mEnded = mEnded || (mId > 0 && waitpid(mId, &mStatus, WNOHANG) == mId);
        return mEnded;
    }
    bool Succeeds() // waits for its end
    {
        return WaitFor([this] { return HasEnded(); }) && WIFEXITED(mStatus)
            && WEXITSTATUS(mStatus) == 0;
    }

    void Signal(int signal) const { kill(mId, signal); }

    // In ticks of the system's clock
    int GetProcessorTime() const
    {
        std::ifstream file("/proc/" + std::to_string(mId) + "/stat");
        // Fields 13 and 14, counted from 0, are the time in user and in system mode. The split is
        // at whitespace, so the program's name must have none.
        std::vector<std::string> const fields(std::istream_iterator<std::string>(file), {});
        return std::stoi(fields.at(13)) + std::stoi(fields.at(14));
    }

private:
    pid_t mId = 0;
    int mStatus = 0;
    bool mEnded = false;
};

// One word of a shell's command, whatever is in it
inline std::string Quote(std::string const& text)
{
    // it's becomes 'it'\''s': the word is closed, a quote escaped and the word opened again.
    std::string word = "'";
    for (char const character : text)
        word += character == '\'' ? "'\\''" : std::string(1, character);
    return word + "'";
}

// A program that was built with the tests
inline std::string GetHost(char const* name)
{
    return fs::canonical("/proc/self/exe").parent_path() / name;
}
