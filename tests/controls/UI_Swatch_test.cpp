/*
 * Checks a colour swatch by what it looks like on screen and by when it reports a press. The looks
 * are read from a screenshot as four letters, one for each pixel going diagonally inwards from the
 * corner. The input tests send clicks, drags and keys to one or two swatches and compare the
 * messages heard.
 */
#include "zylui/controls/UI_Swatch.h"

#include "support/ControlTest.h"

namespace zylui::controls {

class UI_SwatchTest : public ControlTest {
protected:
    static UI_Swatch::SwatchColor MakeColor(drawbot::ColorRGBA const& color)
    {
        return new drawbot::UnManagedRGBA(color);
    }

    // The pixels from the swatch's corner inwards, as letters
    std::string GetPixelsFromCorner()
    {
        auto const shot = desk.GetScreenshot(window.GetPlatformWindow());
        std::string text;
        for (int i = 10; i < 14; ++i) {
            // The same i for x and y walks the diagonal, starting at 10, the swatch's own corner
            // in the window.
            unsigned const pixel = shot.At(i, i);
            // The first match wins, so a colour equal to an earlier one would get the earlier
            // letter.
            text += pixel == ui::ToPixel(kRed)                                ? 'r'
                : pixel == 0xFFFFFFFF                                         ? 'w'
                : pixel == ui::ToPixel(ui::GetColor(ui::kColorFocusRing))     ? 'B'
                : pixel == ui::ToPixel(ui::GetColor(ui::kColorStrongOutline)) ? 'b'
                : pixel == ui::ToPixel(ui::GetColor(ui::kColorWindow))        ? '.'
                                                                              : '?';
        }
        return text;
    }

    static inline drawbot::ColorRGBA const kRed{1, 0, 0, 1};
    boost::intrusive_ptr<UI_Swatch> swatch = Show(new UI_Swatch, {10, 10, 20, 20});
};

TEST_F(UI_SwatchTest, FramesItsColor)
{
    // With a border, the corner pixel keeps the window's colour, then comes the border, then a
    // white line if there is an inset, then the value. So ".Bwr" is background, highlighted
    // border, inset, red. Without a border the inset has no effect, and without a value the window
    // shows inside.
    struct {
        char const* pixels;
        bool hasValue, border, inset;
        UI_Swatch::BorderState state;
    } const cases[] = {
        {"rrrr", true, false, true, UI_Swatch::kBorderNormal},
        {".brr", true, true, false, UI_Swatch::kBorderNormal},
        {".Bwr", true, true, true, UI_Swatch::kBorderHighlighted},
        {".bw.", false, true, true, UI_Swatch::kBorderNormal},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.pixels);
        swatch->SetValue(c.hasValue ? MakeColor(kRed) : nullptr);
        swatch->SetDisplayBorder(c.border);
        swatch->SetDisplayInset(c.inset);
        swatch->SetBorderState(c.state);
        EXPECT_EQ(GetPixelsFromCorner(), c.pixels);
    }
}

TEST_F(UI_SwatchTest, TellsOfClicksThatBeginAndEndOnIt)
{
    auto const other = Show(new UI_Swatch, {40, 10, 20, 20});
    swatch->NotifyWhenChanged(OnMessage("first"));
    other->NotifyWhenChanged(OnMessage("second"));

    Click(*swatch);
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"first"});
    // Each drag begins on one swatch and ends on the other, and neither may report a press.
    desk.Drag(OnScreen(*swatch, {5, 5}), OnScreen(*other, {5, 5}));
    desk.Drag(OnScreen(*other, {5, 5}), OnScreen(*swatch, {5, 5}));
    EXPECT_EQ(PopHeard(), std::vector<std::string>{});

    MoveTo(*swatch, {5, 5});
    desk.Hold(VK_LBUTTON);
    // Hiding the swatch must make it forget the press. Otherwise the later drag, which begins
    // elsewhere and is released on it, would count as a click.
    swatch->UI_Show(false);
    desk.Release(VK_LBUTTON);
    swatch->UI_Show(true);
    desk.Drag({200, 200}, OnScreen(*swatch, {5, 5}));
    EXPECT_EQ(PopHeard(), std::vector<std::string>{}) << "hidden while it was pressed";

    swatch->SetDisabled(true);
    Click(*swatch);
    EXPECT_EQ(PopHeard(), std::vector<std::string>{});
}

TEST_F(UI_SwatchTest, SpacePressesTheOneWithTheFocus)
{
    swatch->SetValue(MakeColor(kRed));
    swatch->SetWantsKeyboardFocus(true);
    swatch->NotifyWhenChanged(OnMessage("pressed"));
    desk.Press(VK_TAB);
    // The focus gives the same frame as the highlighted border state, with no call to
    // SetBorderState.
    EXPECT_EQ(GetPixelsFromCorner(), ".Bwr");
    desk.Press(VK_SPACE);
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"pressed"});

    auto const other = Show(new UI_Swatch, {40, 10, 20, 20});
    other->SetWantsKeyboardFocus(true);
    other->NotifyWhenChanged(OnMessage("other"));
    // The click reports once and also moves the focus, so Space now goes to this swatch and the
    // first one stays silent.
    Click(*other);
    desk.Press(VK_SPACE);
    // The extra parentheses keep the preprocessor from splitting the macro's argument at the comma
    // inside the braces.
    EXPECT_EQ(PopHeard(), (std::vector<std::string>{"other", "other"}));
}

} // namespace zylui::controls
