/*
 * Checks that the popup of a slider button closes when another program takes the keys, or when
 * people click on a panel or the bare desktop. Each test opens it with a real click and looks
 * twice, half a second apart, before it provokes the end.
 */
#include "Dock.h"
#include "RealControlTest.h"
#include "zylui/popups/UI_PopupSlider.h"
#include "zylui/sliders/UI_Slider.h"

namespace zylui::controls {

class PopupTest : public RealControlTest {
protected:
    // A slider whose root is no OS_Window counts as closed.
    bool IsOpen() const
    {
        auto const* const popup =
            dynamic_cast<ui::OS_Window*>(button->GetSlider()->UI_GetRootNode());
        return popup && popup->UI_IsShown();
    }

    std::string const other = "zylui.on.the.platform.layer";
    // With the window at 100, 100 this covers 200 to 280 by 150 to 170 of the screen, so the
    // clicks at 220, 160 hit it.
    boost::intrusive_ptr<UI_PopupSlider> const button =
        Show(new UI_PopupSlider(150, 24), {100, 50, 80, 20});
};

// As one that has just started
TEST_F(PopupTest, APopupClosesWhenAnotherProgramTakesTheKeysByItself)
{
    Program const program({GetHost("plain")});
    Activate(other);
    Activate("controls");
    Run("sleep 0.5; xdotool mousemove 220 160 click 1");
    EXPECT_TRUE(Await([&] { return IsOpen(); }));
    Run("sleep 0.5");
    EXPECT_TRUE(IsOpen());
    Activate(other);
    EXPECT_TRUE(Await([&] { return !IsOpen(); }));
    EXPECT_EQ(GetActiveWindow(), nullptr);
}

TEST_F(PopupTest, APopupClosesWhenPeoplePressWhatTakesNoKeys)
{
    Dock const panel({0, 1000, 1280, 1024}, {0, 0, 0, 24, 0, 0, 0, 0, 0, 0, 0, 1279});
    for (std::string const place : {"600 1010", "1100 700"}) { // there, and on the bare desktop
        SCOPED_TRACE(place);
        Run("sleep 0.5; xdotool mousemove 220 160 click 1");
        EXPECT_TRUE(Await([&] { return IsOpen(); }));
        Run("sleep 0.5");
        EXPECT_TRUE(IsOpen());
        Run("xdotool mousemove " + place + " click 1");
        EXPECT_TRUE(Await([&] { return !IsOpen(); }));
    }
}

} // namespace zylui::controls
