// A real window on a real X server, served by the mouse as a user would.

#include "support/PictureFile.h"
#include "support/XServer.h"

#include <sys/socket.h>
#include <sys/un.h>

#include <cstdint>
#include <optional>

namespace {

// What the server shows. It keeps its screen in a file: a header, a table of colours, then the
// pixels.
class Screen {
public:
    // Reads the file once, so an object shows a single moment. To see changes, make a new one.
    explicit Screen(fs::path const& file)
        : mBytes(ReadFile(file))
    {
    }

    std::uint32_t At(int x, int y) const
    {
        constexpr int kColourSize = 12;
        // The pixels begin after the header and the colours. From there it is y rows of the length
        // given in the header and four bytes for each x: the pixel at 2,3 lies three rows and 8
        // bytes in.
        auto const place =
            ReadNumber(0) + ReadNumber(19) * kColourSize + y * ReadNumber(12) + x * 4;
        std::uint32_t pixel = 0;
        mBytes.copy(reinterpret_cast<char*>(&pixel), 4, static_cast<std::size_t>(place));
        // The top byte is no part of the colour.
        return pixel & 0xFFFFFF;
    }

private:
    // Places count numbers of four bytes, so number 12 starts at byte 48. The highest byte comes
    // first whatever the machine prefers. A file that is too short makes at() throw.
    int ReadNumber(std::size_t place) const
    {
        auto const byte = [&](std::size_t i) {
            // Without this, bytes above 127 would turn negative and spoil the bits above them.
            return static_cast<unsigned char>(mBytes.at(place * 4 + i));
        };
        return byte(0) << 24 | byte(1) << 16 | byte(2) << 8 | byte(3);
    }

    std::string mBytes;
};

class ScreenTest : public testing::Test {
protected:
    ScreenTest()
    {
        // The folder must exist before the server starts, as the server keeps its screen in it.
        fs::create_directory(folder);
        server.emplace(std::vector<std::string>{"-fbdir", folder});
    }
    ~ScreenTest() override
    {
        // The server goes first, while the folder with its file is still there. After a test that
        // has ended it already, this does nothing.
        server.reset();
        fs::remove_all(folder);
    }

    // Reads the file anew on each call, which lets WaitFor see the screen change.
    Screen GetScreen() const { return Screen(folder / "Xvfb_screen0"); }
    std::uint32_t GetPixel(int x, int y) const { return GetScreen().At(x, y); }

    static void UseHands(std::vector<std::string> actions)
    {
        // One call of the tool carries out the whole list in order.
        actions.insert(actions.begin(), "xdotool");
        Program tool(actions);
        EXPECT_TRUE(tool.Succeeds());
    }

    // Stops halfway, so that the program sees a move between the press and the end: from 400,135
    // to 500,185 it goes by way of 450,160.
    static void Drag(int fromX, int fromY, int toX, int toY)
    {
        auto const text = [](int number) { return std::to_string(number); };
        UseHands({"mousemove", text(fromX), text(fromY), "mousedown", "1", "mousemove",
            text((fromX + toX) / 2), text((fromY + toY) / 2), "mousemove", text(toX), text(toY),
            "mouseup", "1"});
    }

    // The process number keeps test programs that run at the same time apart.
    fs::path const folder =
        fs::temp_directory_path() / ("zylui-screen-" + std::to_string(getpid()));
    // Optional, so that it can start after the folder is made and end before the test does.
    std::optional<XServer> server;
};

constexpr std::uint32_t kNothing = 0x000000;
constexpr std::uint32_t kEdge = 0xA8ABAF;
constexpr std::uint32_t kSun = 0xFFF8E6;

TEST_F(ScreenTest, AWindowManagerThatStartsLaterAddsNoTitle)
{
    Program const host({GetHost("plain")});
    // The window must be up before it can be searched for by name.
    ASSERT_TRUE(WaitFor([&] { return GetPixel(200, 300) == kEdge; }));
    // The hints say that the choice of decorations counts and that none are wanted. The exit code
    // is that of grep, so the program succeeds only if they match.
    Program reader({"bash", "-c",
        "xprop -id $(xdotool search --name 'platform layer') _MOTIF_WM_HINTS | grep -q '= 0x2, "
        "0x0, "
        "0x0'"});
    EXPECT_TRUE(reader.Succeeds());
}

TEST_F(ScreenTest, AWindowOpensMovesGrowsAndCloses)
{
    Program host({GetHost("plain")});
    ASSERT_TRUE(WaitFor([&] { return GetPixel(200, 300) == kEdge; }));
    UseHands({"mousemove", "500", "300"}); // the sun follows
    EXPECT_TRUE(WaitFor([&] { return GetPixel(490, 290) == kSun; }));

    // Moves the window by 100,50: its left edge goes from 200 to 300 and leaves the bare screen
    // behind.
    Drag(400, 135, 500, 185);
    EXPECT_TRUE(
        WaitFor([&] { return GetPixel(300, 300) == kEdge && GetPixel(200, 300) == kNothing; }));

    // Takes the corner one pixel inside the edge and pulls it by 100,60, which puts the right edge
    // at 1039 and the lower one at 649.
    Drag(938, 588, 1038, 648);
    EXPECT_TRUE(WaitFor([&] { return GetPixel(1039, 400) == kEdge; }));
    EXPECT_TRUE(WaitFor([&] { return GetPixel(400, 649) == kEdge; }));

    // Makes sure that it is the click that ends the program.
    EXPECT_FALSE(host.HasEnded());
    UseHands({"mousemove", "1010", "185", "click", "1"});
    ASSERT_TRUE(host.Succeeds());
}

TEST_F(ScreenTest, NoProgramRunsUnseen)
{
    for (char const* const name : {"plain", "gallery"}) {
        SCOPED_TRACE(name);
        // Takes the display away from this one program and leaves the environment of the test as
        // it is.
        Program host({"env", "-u", "DISPLAY", GetHost(name)});
        EXPECT_TRUE(WaitFor([&] { return host.HasEnded(); }));
        EXPECT_FALSE(host.Succeeds());
    }
}

// That ends the server under all that is open.
TEST_F(ScreenTest, AProgramKeepsItsSettingsWhenPeopleLogOut)
{
    // The settings go to the folder of the test, not to those of the person who runs it.
    Program program({"env", "XDG_CONFIG_HOME=" + folder.string(), GetHost("shotlist")});
    // Waits for the window, so that the program is really open when the server ends.
    UseHands({"search", "--sync", "--onlyvisible", "--name", "hot list"});
    server.reset();
    EXPECT_TRUE(program.Succeeds());
    EXPECT_TRUE(fs::exists(folder / "shotlist/ZYLDialogPrefs/ZYLDialogPrefs.xml"));
}

TEST_F(ScreenTest, AWindowOpensThoughTheMessageBusOfTheSessionNeverAnswers)
{
    std::string const path = folder / "bus";
    sockaddr_un address = {};
    address.sun_family = AF_UNIX;
    // Leaves out the last byte, which is zero already and ends the path.
    path.copy(address.sun_path, sizeof address.sun_path - 1);
    int const bus = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    ASSERT_EQ(bind(bus, reinterpret_cast<sockaddr const*>(&address), sizeof address), 0);
    // Nothing here calls accept: a program can connect, as the system lets it queue, but gets no
    // answer.
    ASSERT_EQ(listen(bus, 10), 0);
    Program const host({"env", "DBUS_SESSION_BUS_ADDRESS=unix:path=" + path, GetHost("plain")});
    EXPECT_TRUE(WaitFor([&] { return GetPixel(200, 300) == kEdge; }));
    close(bus);
}

// Some remote desktops are old, and number their keys in a way of their own.
TEST_F(ScreenTest, KeysAreWhatTheServerSaysAlsoWithoutXkb)
{
    Program host({"python3", "platform/without_xkb.py", GetHost("plain")});
    ASSERT_TRUE(WaitFor([&] { return GetPixel(200, 300) == kEdge; }));
    // The keys below go to the window that has the focus.
    UseHands({"search", "--name", "platform layer", "windowfocus", "--sync"});
    // Alt with key 38 closes the window only if the program asks the server what the key means.
    Program keyboard({"xmodmap", "-e", "keycode 38 = F4", // elsewhere an A
        "-e", "keycode 39 = dead_acute"});
    EXPECT_TRUE(keyboard.Succeeds());
    // Xlib would keep what follows an accent.
    UseHands({"key", "39", "keydown", "alt", "key", "38", "keyup", "alt"});
    EXPECT_TRUE(host.Succeeds()) << "Alt+F4 closes it";
}

// The pages of the gallery, chosen by hand, look as they do without a screen.
TEST_F(ScreenTest, ControlsFollowTheMouseAndTheKeys)
{
    constexpr int kWidth = 760;
    constexpr int kHeight = 560;
    constexpr RECT kPage = {150, 40, 740, 540}; // in the window, which stands at 160, 90

    // Lets the gallery paint the page into a file and waits until the screen shows the same pixels
    // inside kPage. A difference only means trying again, as the window may still be drawing.
    auto const showsPage = [&](char const* page) {
        auto const file = folder / "page.png";
        Program painter({GetHost("gallery"), "--picture", file, page});
        EXPECT_TRUE(painter.Succeeds());
        Canvas canvas(kWidth, kHeight);
        DrawFile(canvas, file);
        return WaitFor([&] {
            // One snapshot for each try, so that its pixels belong together and the file is not
            // read for every one of them.
            Screen const screen = GetScreen();
            for (int y = kPage.top; y < kPage.bottom; ++y)
                for (int x = kPage.left; x < kPage.right; ++x)
                    if (screen.At(160 + x, 90 + y) != (canvas.At(x, y) & 0xFFFFFF))
                        return false;
            return true;
        });
    };
    Program gallery({GetHost("gallery")});
    ASSERT_TRUE(showsPage("Buttons"));
    // In the window this is 60,87, left of the compared part that begins at 150.
    UseHands({"mousemove", "220", "177", "click", "1"});
    EXPECT_TRUE(showsPage("Choices"));
    UseHands({"key", "Down"});
    EXPECT_TRUE(showsPage("Texts"));

    int const before = gallery.GetProcessorTime();
    // Half a second without input may cost one unit of processor time at most.
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    EXPECT_LE(gallery.GetProcessorTime(), before + 1); // it rests
}

TEST_F(ScreenTest, AProgramIsAsLargeAsOthersAtTwiceTheResolution)
{
    // Twice the usual 96, and set before the gallery starts.
    Program desktop({"sh", "-c", "echo Xft.dpi: 192 | xrdb -nocpp -merge"});
    ASSERT_TRUE(desktop.Succeeds());
    Program const gallery({GetHost("gallery")});
    Program measure({"sh", "-c",
        "xdotool search --sync --onlyvisible --name gallery getwindowgeometry | grep -q "
        "1280x1024"});
    EXPECT_TRUE(measure.Succeeds());
}

TEST_F(ScreenTest, TheSameProgramRunsWithoutAScreen)
{
    // The server still runs, but a program started from here is no longer told of it.
    unsetenv("DISPLAY");
    auto const picture = folder / "plain.png";
    Program host({GetHost("plain"), picture});
    ASSERT_TRUE(host.Succeeds());
    EXPECT_GT(fs::file_size(picture), 10000u);
}

TEST_F(ScreenTest, WithoutAnyFontAProgramEnds)
{
    auto const settings = folder / "fonts.conf";
    // Settings that name no folder with fonts, so none are found.
    std::ofstream(settings) << "<fontconfig/>";
    setenv("FONTCONFIG_FILE", settings.c_str(), /*overwrite=*/true);
    // Asks for exit code 1 exactly; a crash gives another code and fails the test.
    Program host(
        {"sh", "-c", "\"$0\" \"$1\"; test $? = 1", GetHost("plain"), folder / "plain.png"});
    unsetenv("FONTCONFIG_FILE");
    EXPECT_TRUE(host.Succeeds());
}

} // namespace
