// A real window on a real X server, served by the mouse as a user would.

#include <gtest/gtest.h>

#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <functional>
#include <string>
#include <thread>
#include <vector>

namespace {

namespace fs = std::filesystem;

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
        if (mId > 0 && !mEnded) {
            kill(mId, SIGTERM);
            waitpid(mId, nullptr, 0);
        }
    }
    Program(Program const&) = delete;
    Program& operator=(Program const&) = delete;

    bool HasEnded()
    {
        mEnded = mEnded || (mId > 0 && waitpid(mId, &mStatus, WNOHANG) == mId);
        return mEnded;
    }
    bool Succeeded() const { return mEnded && WIFEXITED(mStatus) && !WEXITSTATUS(mStatus); }

private:
    pid_t mId = 0;
    int mStatus = 0;
    bool mEnded = false;
};

bool WaitFor(std::function<bool()> const& condition)
{
    auto const end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end)
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return true;
}

class ScreenTest : public testing::Test {
protected:
    ScreenTest()
    {
        fs::create_directory(folder);
        int ends[2];
        EXPECT_EQ(pipe(ends), 0);
        server = std::make_unique<Program>(
            std::vector<std::string>{"Xvfb", "-displayfd", std::to_string(ends[1]), "-fbdir",
                folder, "-screen", "0", "1280x1024x24", "-nolisten", "tcp"});
        close(ends[1]);
        std::string display = ":";
        for (char digit; read(ends[0], &digit, 1) == 1 && digit != '\n';)
            display += digit;
        close(ends[0]);
        setenv("DISPLAY", display.c_str(), 1);
    }
    ~ScreenTest() override
    {
        server.reset();
        fs::remove_all(folder);
    }

    static std::string GetHost() { return fs::canonical("/proc/self/exe").parent_path() / "plain"; }

    // The server keeps its screen in a file: a header, a table of colours, then the pixels.
    std::uint32_t GetPixel(int x, int y) const
    {
        std::ifstream file(folder / "Xvfb_screen0", std::ios::binary);
        auto const readNumber = [&](int place) {
            unsigned char bytes[4] = {};
            file.seekg(place * 4).read(reinterpret_cast<char*>(bytes), 4);
            return bytes[0] << 24 | bytes[1] << 16 | bytes[2] << 8 | bytes[3];
        };
        constexpr int kColourSize = 12;
        auto const start = readNumber(0) + readNumber(19) * kColourSize;
        std::uint32_t pixel = 0;
        file.seekg(start + y * readNumber(12) + x * 4).read(reinterpret_cast<char*>(&pixel), 4);
        return pixel & 0xFFFFFF;
    }

    static void UseMouse(std::vector<std::string> actions)
    {
        actions.insert(actions.begin(), "xdotool");
        Program tool(actions);
        EXPECT_TRUE(WaitFor([&] { return tool.HasEnded(); }));
        EXPECT_TRUE(tool.Succeeded());
    }

    static void Drag(int fromX, int fromY, int toX, int toY)
    {
        auto const text = [](int number) { return std::to_string(number); };
        UseMouse({"mousemove", text(fromX), text(fromY), "mousedown", "1", "mousemove",
            text((fromX + toX) / 2), text((fromY + toY) / 2), "mousemove", text(toX), text(toY),
            "mouseup", "1"});
    }

    fs::path const folder =
        fs::temp_directory_path() / ("zylui-screen-" + std::to_string(getpid()));
    std::unique_ptr<Program> server;
};

constexpr std::uint32_t kNothing = 0x000000;
constexpr std::uint32_t kEdge = 0x8E99A6;
constexpr std::uint32_t kSun = 0xFFF8E6;

TEST_F(ScreenTest, AWindowOpensMovesGrowsAndCloses)
{
    Program host({GetHost()});
    ASSERT_TRUE(WaitFor([&] { return GetPixel(200, 300) == kEdge; }));
    UseMouse({"mousemove", "500", "300"}); // the sun follows
    EXPECT_TRUE(WaitFor([&] { return GetPixel(490, 290) == kSun; }));

    Drag(400, 135, 500, 185);
    EXPECT_TRUE(
        WaitFor([&] { return GetPixel(300, 300) == kEdge && GetPixel(200, 300) == kNothing; }));

    Drag(938, 588, 1038, 648);
    EXPECT_TRUE(WaitFor([&] { return GetPixel(1039, 400) == kEdge; }));
    EXPECT_TRUE(WaitFor([&] { return GetPixel(400, 649) == kEdge; }));

    EXPECT_FALSE(host.HasEnded());
    UseMouse({"mousemove", "1010", "185", "click", "1"});
    ASSERT_TRUE(WaitFor([&] { return host.HasEnded(); }));
    EXPECT_TRUE(host.Succeeded());
}

TEST_F(ScreenTest, TheSameProgramRunsWithoutAScreen)
{
    unsetenv("DISPLAY");
    auto const picture = folder / "plain.png";
    Program host({GetHost(), picture});
    ASSERT_TRUE(WaitFor([&] { return host.HasEnded(); }));
    EXPECT_TRUE(host.Succeeded());
    EXPECT_GT(fs::file_size(picture), 10000u);
}

} // namespace
