#include "RealControlTest.h"
#include "zylui/popups/UI_PopupSlider.h"
#include "zylui/sliders/UI_Slider.h"

namespace zylui::controls {

class PopupTest : public RealControlTest {
protected:
    bool IsOpen() const
    {
        auto const* const popup =
            dynamic_cast<ui::OS_Window*>(button->GetSlider()->UI_GetRootNode());
        return popup && popup->UI_IsShown();
    }

    std::string const other = "zylui.on.the.platform.layer";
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

// People can have the keys go by the pointer.
class HoverTest : public PopupTest {
protected:
    HoverTest()
    {
        TemporaryFolder const folder;
        std::string const settings = Quote(folder.path / "rc.xml");
        Run("sed 's/<followMouse>no/<followMouse>yes/; s/<focusDelay>200/<focusDelay>0/'"
            " /etc/xdg/openbox/rc.xml >"
            + settings);
        sManager.reset();
        StartOpenbox(sManager, "--config-file " + settings);
    }
    ~HoverTest() override { sManager.reset(); }
};

TEST_F(HoverTest, APopupStaysOpenUntilPeopleDoSomethingElsewhere)
{
    Program const program({GetHost("plain")});
    Run("xdotool search --sync --onlyvisible --name '" + other + "' windowmove 230 180");
    Make(L"palette", WS_POPUP, {700, 100, 900, 170});
    auto const slipTo = [&](std::string const& place, std::string const& title) {
        Run("xdotool mousemove " + place);
        AwaitFocus(title);
        Run("sleep 0.5");
        EXPECT_TRUE(IsOpen()) << title;
    };
    std::string const click = "click 1 sleep 3",
                      typing = "type --delay 100 " + std::string(30, 'a');
    for (auto const& act : {click, typing}) {
        SCOPED_TRACE(act);
        Run("xdotool mousemove 5 5 sleep 0.1 mousemove 220 160");
        AwaitFocus("controls");
        Run("xdotool click 1");
        EXPECT_TRUE(Await([&] { return IsOpen(); }));
        slipTo("800 150", "palette");
        slipTo("600 400", other);
        Run("xdotool mousemove 260 188 click 1"); // where it lies over the other program
        slipTo("600 400", other);
        Program people(Shell("xdotool " + act));
        EXPECT_TRUE(Await([&] { return !IsOpen(); }));
        EXPECT_FALSE(people.HasEnded()) << "It waited for a pause.";
        EXPECT_TRUE(people.Succeeds());
        EXPECT_EQ(GetActiveWindow(), nullptr);
    }
}

} // namespace zylui::controls
