// Programs on screens of other kinds than that of the other tests here

#include "support/XServer.h"

#include <X11/Xutil.h>
#include <X11/extensions/XTest.h>

namespace {

// Each Open starts an X server with the given options and runs the plain host on one of its
// screens. Tests then move the pointer and read pixels of the root window to see what the program
// shows.
class ScreenOfAnotherKindTest : public testing::Test {
protected:
    ~ScreenOfAnotherKindTest() override
    {
        Close();
        mBefore ? setenv("DISPLAY", mBefore->c_str(), 1) : unsetenv("DISPLAY");
    }

    void Open(std::vector<std::string> const& options, int screen = 0)
    {
        Close();
        mServer.emplace(options);
        // Appends the screen to what DISPLAY holds once the server runs, so that ":7" with screen
        // 1 becomes ":7.1". XOpenDisplay then makes it the default screen, from which HasColor
        // reads.
        setenv("DISPLAY", (getenv("DISPLAY") + ("." + std::to_string(screen))).c_str(), 1);
        mDisplay = XOpenDisplay(nullptr);
        mProgram.emplace(std::vector{GetHost("plain")});
        EXPECT_TRUE(WaitFor([&] { return HasColor(200, 300, 0xA8ABAF); })) << "its edge";
    }

    void MovePointer(int screen, int x, int y)
    {
        for (int const left : {1, 0}) // no hand stops with the first step
            XWarpPointer(mDisplay, None, RootWindow(mDisplay, screen), 0, 0, 0, 0, x - left, y);
        // Nothing here waits for an answer, so the requests could stay in Xlib's buffer.
        XFlush(mDisplay);
    }
    void Press(bool down)
    {
        XTestFakeButtonEvent(mDisplay, Button1, down, CurrentTime);
        XFlush(mDisplay);
    }

    // As near as the screen comes to it
    bool HasColor(int x, int y, unsigned long color)
    {
        auto* const image =
            XGetImage(mDisplay, DefaultRootWindow(mDisplay), x, y, 1, 1, AllPlanes, ZPixmap);
        auto const pixel = XGetPixel(image, 0, 0);
        XDestroyImage(image);
        auto const& visual = *DefaultVisual(mDisplay, DefaultScreen(mDisplay));
        auto const fits = [&](unsigned long mask, int shift) {
            // The lowest bit of the mask, by which a division shifts the channel down. For a green
            // mask of 0x07E0 it is 0x20, and the most is 63; a wanted 0xAB then comes to 42.25, so
            // that 42 fits and 43 does not.
            auto const step = mask & (~mask + 1);
            double const most = static_cast<double>(mask / step);
            double const wanted = static_cast<double>(color >> shift & 0xFF) / 255;
            return std::abs(static_cast<double>((pixel & mask) / step) - wanted * most) <= 0.5;
        };
        return fits(visual.red_mask, 16) && fits(visual.green_mask, 8) && fits(visual.blue_mask, 0);
    }

    // That of the program follows the pointer.
    bool AwaitSun(int x, int y)
    {
        return WaitFor([&] { return HasColor(x, y, 0xFFF8E6); });
    }

private:
    void Close()
    {
        // The connection goes before the server, since Xlib ends the process when it loses its
        // server.
        if (mDisplay)
            XCloseDisplay(mDisplay);
        mDisplay = nullptr;
        mProgram.reset();
        mServer.reset();
    }

    // A copy, as setenv may change what getenv has returned.
    std::optional<std::string> const mBefore =
        getenv("DISPLAY") ? std::optional<std::string>(getenv("DISPLAY")) : std::nullopt;
    std::optional<XServer> mServer;
    std::optional<Program> mProgram;
    Display* mDisplay = nullptr;
};

TEST_F(ScreenOfAnotherKindTest, HasTheSameColors)
{
    struct {
        char const* name;
        std::vector<std::string> options;
        int screen;
    } const cases[] = {
        {"10 bits for each colour", {"-screen", "0", "1280x1024x30"}, 0},
        {"16 bits for all", {"-screen", "0", "1280x1024x16"}, 0},
        {"beside one of another depth", {"-screen", "1", "1280x1024x16"}, 1},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Open(c.options, c.screen);
        MovePointer(c.screen, 500, 300);
        EXPECT_TRUE(AwaitSun(490, 290));
        EXPECT_TRUE(HasColor(220, 525, 0x33305A)) << "the hill in front";
    }
}

TEST_F(ScreenOfAnotherKindTest, ADragStaysOnTheScreenOfItsWindow)
{
    Open({"-screen", "1", "1280x1024x24"}, 1);
    MovePointer(1, 400, 135);
    Press(true);
    MovePointer(1, 450, 135);
    MovePointer(0, 300, 250);
    Press(false);
    MovePointer(1, 600, 300);
    EXPECT_TRUE(AwaitSun(590, 290));
    // The drag by 50 pixels on screen 1 takes the edge from 200 to 250; the step to screen 0 must
    // not add to that.
    EXPECT_TRUE(HasColor(250, 300, 0xA8ABAF)) << "its edge";
}

} // namespace
