/*
 * Drives the colour dialog with queued key presses and clicks, and checks the colour, the response
 * and what appears on the screen. The helpers Press, Replace and ClickAt only build steps; Pick
 * queues them, opens the dialog modally and returns the colour it ends with. One test calls
 * ChooseColorW directly instead, because it has to look into the caller's array of kept colours.
 */
#include "zylui/panels/OS_ColorPicker.h"

#include "support/DialogTest.h"
#include "support/PaintAgain.h"
#include "support/WindowTitle.h"

namespace zylui::sharedui {
namespace {

using drawbot::ColorRGBA;

class OS_ColorPickerTest : public ui::OpenDialogTest {
protected:
    // The places of its controls
    static constexpr POINT kRed{352, 176}, kGreen{352, 199}, kBlue{352, 222}, kKept{24, 294},
        kKeep{305, 295};

    // The steps are queued before RunModal, which returns only after the dialog has closed. The
    // last step therefore has to close it, by Return or Escape.
    COLORREF Pick(OS_ColorPicker& picker, std::vector<std::function<void()>> const& steps)
    {
        for (auto const& step : steps)
            InDialog(step);
        picker.RunModal();
        // A modal dialog disables its owner while it is open, so both the activation and the
        // enabled state have to be back afterwards.
        EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
        EXPECT_TRUE(IsWindowEnabled(window.GetPlatformWindow()));
        return utility::ZYLtoWIN(picker.GetColorRGB());
    }
    std::function<void()> Press(int key, int times = 1)
    {
        return [=] {
            for (int i = 0; i < times; ++i)
                desk.Press(key);
        };
    }
    std::function<void()> Replace(std::wstring const& number)
    {
        // Captures the number by copy, since the step runs after the caller's string is gone.
        // Ctrl+A selects the old digits, so that typing replaces them.
        return [=] {
            desk.Press('A', {VK_CONTROL});
            desk.Type(number);
        };
    }
    std::function<void()> ClickAt(POINT point)
    {
        return [=] {
            // The point is in client coordinates of the dialog. It can be converted only when the
            // step runs, as there is no window before.
            POINT screen = point;
            ClientToScreen(GetActiveWindow(), &screen);
            desk.Click(screen);
        };
    }
};

TEST_F(OS_ColorPickerTest, AnswersWithWhatPeopleChoose)
{
    OS_ColorPicker picker(
        OS_ColorPicker::kCentered, ColorRGBA(0.5f, 0.25f, 0, 0.3f), {1, 1, 1, 1}, content.get());
    // A COLORREF has red in its lowest byte: 0.5 becomes 128 or 0x80, 0.25 becomes 64 or 0x40, and
    // blue stays 0.
    EXPECT_EQ(Pick(picker, {Press(VK_RETURN)}), COLORREF(0x004080));
    EXPECT_EQ(picker.GetResponse(), OS_ColorPicker::kResponseOK);
    EXPECT_EQ(picker.GetColorRGB().GetAlpha(), 1);

    // Escape drops the white that was clicked and gives back the first colour with its alpha of
    // 0.3, where OK answers with an alpha of 1.
    EXPECT_EQ(Pick(picker, {ClickAt({12, 12}), Press(VK_ESCAPE)}), COLORREF(0x004080));
    EXPECT_EQ(picker.GetResponse(), OS_ColorPicker::kResponseCancel);
    EXPECT_EQ(picker.GetColorRGB().GetAlpha(), 0.3f);

    EXPECT_EQ(Pick(picker, {ClickAt({12, 12}), Press(VK_RETURN)}), COLORREF(0xFFFFFF));
    // 300 is cut to 255. The green of 0x40 shows that each run starts from the constructor's
    // colour and not from the white of the run before.
    EXPECT_EQ(Pick(picker, {ClickAt(kRed), Replace(L"300"), Press(VK_RETURN)}), COLORREF(0x0040FF));
    EXPECT_EQ(
        Pick(picker,
            {ClickAt(kGreen), Replace(L"10"), ClickAt(kBlue), Replace(L"20"), Press(VK_RETURN)}),
        COLORREF(0x140A80));
    EXPECT_EQ(Pick(picker, {ClickAt({12, 12}), ClickAt(kKept), Press(VK_RETURN)}),
        COLORREF(0x004080)); // kept since the first time
}

// Those of earlier times stay, until there is no place left.
TEST_F(OS_ColorPickerTest, KeepsColorsInFreePlaces)
{
    COLORREF kept[16] = {};
    // Leaves by Escape, so the call returns FALSE, but the kept colour must be in the array all
    // the same.
    auto const keep = [&](COLORREF color) {
        CHOOSECOLORW request = {};
        request.lStructSize = sizeof request;
        request.hwndOwner = window.GetPlatformWindow();
        request.rgbResult = color;
        request.lpCustColors = kept;
        request.Flags = CC_RGBINIT;
        InDialog(ClickAt(kKeep));
        InDialog(Press(VK_ESCAPE));
        EXPECT_FALSE(ChooseColorW(&request));
    };
    // Red comes twice but takes one place, so kept[2] is still 0.
    for (COLORREF const color : {0x0000FF, 0x00FF00, 0x0000FF})
        keep(color);
    EXPECT_EQ(kept[0], 0x0000FFu);
    EXPECT_EQ(kept[1], 0x00FF00u);
    EXPECT_EQ(kept[2], 0u);
    // 0 marks a free place, and now there is none. The next colour pushes out kept[0], moves the
    // others down by one and goes into kept[15].
    std::fill(kept + 2, kept + 16, 0x123456);
    keep(0xFF0000);
    keep(0); // a free place has this one
    EXPECT_EQ(kept[0], 0x00FF00u);
    EXPECT_EQ(kept[15], 0xFF0000u);
}

TEST_F(OS_ColorPickerTest, TellsThoseWhoDoNotSeeItWhereTheFocusIs)
{
    SpokenNames const spoken{EVENT_OBJECT_FOCUS};
    OS_ColorPicker picker(OS_ColorPicker::kCentered, {1, 0, 0, 1}, {1, 1, 1, 1}, content.get());
    Pick(picker,
        {Press(VK_TAB, 10), Press(VK_SPACE), [&] { EXPECT_EQ(spoken.all.back(), L"Keep Color"); },
            Press(VK_ESCAPE)});
}

TEST_F(OS_ColorPickerTest, TheRingGoesWithTheFocus)
{
    platform::Screenshot shown;
    OS_ColorPicker picker(
        OS_ColorPicker::kCentered, ColorRGBA(0.5f, 0.25f, 0, 1), {1, 1, 1, 1}, content.get());
    Pick(picker,
        {Press(VK_TAB),
            [&] {
                shown = desk.GetScreenshot(GetActiveWindow());
                // Draws everything anew. If moving the focus had left parts of the old ring
                // behind, the next picture would differ from the first.
                InvalidateWithChildren(GetActiveWindow());
            },
            [&] { EXPECT_TRUE(LookAlike(desk.GetScreenshot(GetActiveWindow()), shown)); },
            Press(VK_ESCAPE)});
}

TEST_F(OS_ColorPickerTest, OpensWhereItIsWanted)
{
    OS_ColorPicker picker({100, 200}, {1, 1, 1, 1}, {1, 1, 1, 1}, nullptr);
    Pick(picker,
        {[] {
             RECT place = {};
             GetWindowRect(GetActiveWindow(), &place);
             EXPECT_EQ(place.left, 100);
             EXPECT_EQ(place.top, 200);
         },
            Press(VK_ESCAPE)});
}

} // namespace
} // namespace zylui::sharedui
