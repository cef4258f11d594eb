// The shared panels of hosts who derive from them
#include "support/DialogTest.h"
#include "support/PictureFile.h"
#include "support/TemporaryFolder.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/panels/ColorPickerDialog.h"
#include "zylui/panels/ConsoleView.h"
#include "zylui/panels/ZYLWelcomeDlog.h"
#include "zylui/resources/OS_ResourceManager.h"
#include "zylui/themes/KeyframeThemeEditor.h"
#include "zylui/ui/KeyboardEvent.h"

namespace zylui::sharedui {
namespace {

// Has a heading of its own above, and runs a command while it is made.
class HeadedConsole : public ConsoleView {
public:
    explicit HeadedConsole(drawbot::SupplierInterface const* supplier)
        : ConsoleView(supplier)
    {
        // Runs before the console is shown anywhere, so its answer has to be kept until the output
        // can be read.
        ProcessCommand(L"con.echo off");
    }
    using ConsoleView::GetNodeForID;

protected:
    void UI_SizeChanged(RectT<float> const& bounds) override
    {
        // Hands the base class an area that starts 30 lower, so that all it lays out by these
        // bounds stays below the heading.
        ConsoleView::UI_SizeChanged(InsetRectByEdges(bounds, {0, 30, 0, 0}));
    }
};

class OwnPanelsTest : public ui::OpenDialogTest {
protected:
    OwnPanelsTest() { window.SetNeverDelete(); }
};

TEST_F(OwnPanelsTest, AConsoleLeavesTheRoomThatASubclassKeepsForItself)
{
    auto const console = Show(new HeadedConsole(supplier), {0, 0, 400, 300});
    EXPECT_EQ(console->GetOutput(), L"Echo is now off!\r\n");
    auto const output = console->GetNodeForID("ConsoleOut");
    RectT<float> frame = output->UI_GetLocalRectF(true);
    // Moves the output by hand, away from where the layout has put it. Changing the view must not
    // undo this.
    frame.SetTop(60); // its owner's, too
    output->UI_SetLocalRectF(frame);
    // Goes to the output alone and back, since a layout that is done anew at each change could
    // lose either the 30 of the heading or the 60 set above.
    for (auto const state : {ConsoleView::kViewStateConsole, ConsoleView::kViewStateOutputOnly,
             ConsoleView::kViewStateConsole}) {
        console->ShowView(state);
        EXPECT_EQ(console->ChildGet(0)->UI_GetLocalRectF(true).Top(), 30);
    }
    EXPECT_EQ(output->UI_GetLocalRectF(true).Top(), 60);
}

// By a host that has the keys himself, such as one that shows the console over his own view
TEST_F(OwnPanelsTest, TheCommandLineTakesKeysThatAHostHandsOn)
{
    auto const console = Show(new HeadedConsole(supplier), {0, 0, 400, 300});
    // The constructor's command has left its answer in the output, which would otherwise stand
    // before the one expected below.
    console->ClearOutput();
    auto& line = dynamic_cast<controls::UI_TextEdit&>(*console->GetNodeForID("ConsoleIn"));
    line.SetValue(L"con.echo");
    // Gives the event straight to the line, without the window or the focus taking part. Return
    // has to run the command and empty the line.
    line.UI_DoKeyboardEvent(&line,
        ui::KeyboardEvent(ui::KeyboardEvent::kActionKeyDown, L'\r', VK_RETURN,
            Flags<unsigned char>(), /*repeat=*/false, {}));
    // The answer is "off" because of the command in the constructor, and the command itself is not
    // repeated in the output.
    EXPECT_EQ(console->GetOutput(), L"Echo is currently off!\r\n");
    EXPECT_EQ(line.GetValue(), L"");
}

// Speaks half the values of its panel to its host.
class HalvingPicker : public ColorPickerDialog {
public:
    using ColorPickerDialog::ColorPickerDialog;
    // Undoes the doubling of SetColor, so a host gets back what it has set. Both replace the alpha
    // by 1.
    drawbot::ColorRGBA GetColorRGB() const override
    {
        auto const color = ColorPickerDialog::GetColorRGB();
        return {color.GetRed() / 2, color.GetGreen() / 2, color.GetBlue() / 2, 1};
    }
    void SetColor(drawbot::ColorRGBA const& color) override
    {
        ColorPickerDialog::SetColor(
            {color.GetRed() * 2, color.GetGreen() * 2, color.GetBlue() * 2, 1});
    }
};

TEST_F(OwnPanelsTest, AColourPickerMaySpeakOtherValuesToItsHost)
{
    boost::intrusive_ptr<HalvingPicker> const picker(
        new HalvingPicker(supplier, content.get(), /*hdrSupported=*/false));
    // The panel itself holds 1, 0.5 and 0, and the host reads 0.5, 0.25 and 0 again. If closing
    // with Return halved or doubled once too often, red would come out as 0.25 or 1.
    picker->SetColor({0.5f, 0.25f, 0, 1});
    InDialog([this] { desk.Press(VK_RETURN); });
    CloseInTheEnd();
    picker->RunModal();
    EXPECT_EQ(picker->GetColorRGB(), drawbot::ColorRGBA(0.5f, 0.25f, 0, 1));
}

// A look of the host: its texts are red, and green where it is bright.
class HostTheme : public ui::Theme {
public:
    HostTheme()
        : Theme(385, 3)
    {
        // While the base class is being constructed, virtual calls don't reach the override below.
        // Setting the same brightness again from here does, and gives the texts their colour from
        // the start.
        SetBrightness(GetBrightness());
    }

protected:
    void DoSetBrightness(float brightness) override
    {
        // The base class goes first, so that the text colour set afterwards is the one that stays.
        // A brightness of exactly 0.5 still counts as dark and gives red.
        Theme::DoSetBrightness(brightness);
        SetColor(ui::kColorText,
            brightness > 0.5f ? drawbot::ColorRGBA(0, 0.8f, 0, 1) : drawbot::ColorRGBA(1, 0, 0, 1));
    }
};

// The same white picture under each name
class WhitePictures : public utility::OS_ResourceManager {
public:
    WhitePictures()
        : OS_ResourceManager(nullptr)
    {
        TemporaryFolder const folder;
        std::string const path = folder.path / "picture.png";
        platform::Screenshot{600, 200, std::vector<std::uint32_t>(600 * 200, 0xFFFFFFFF)}.SavePng(
            path);
        // The folder lives only as long as this constructor, so the bytes of the file are kept in
        // memory.
        std::string const bytes = ReadFile(path);
        mPicture.assign(bytes.begin(), bytes.end());
    }
    void GetBinary(UTF16String const&, UTF16String const&, std::vector<char>* bytes) const override
    {
        *bytes = mPicture;
    }
    bool HasBinary(UTF16String const&, UTF16String const&) const override { return true; }

private:
    std::vector<char> mPicture;
};

TEST_F(OwnPanelsTest, AWelcomeScreenHasTheHostsColoursAtItsBrightness)
{
    ui::Theme::Initialize(new HostTheme);
    ui::Theme::Get().SetColor(ui::kColorFrame, {0, 0, 1, 1}); // which the host has set by itself
    // The theme is shared by the whole program, so later tests need the usual one back. The guard
    // is declared before the screen and thus runs after the screen is destroyed, even if the test
    // ends early.
    zylcore::utility::ScAtEnd const putBack(
        [] { ui::Theme::Initialize(new ui::KeyframeThemeEditor); });
    WhitePictures const pictures;
    ZYLWelcomeDlog welcome(&pictures, &window, L"Welcome", L"Top", L"Bottom", L"Exit",
        L"Recent projects", kWelcomeTiles, L"", L"", /*brightness=*/0.9f);
    InDialog([this] {
        auto& dialog = GetOpen<ui::OS_Dialog>();
        auto const pixels = desk.GetScreenshot(dialog.GetPlatformWindow()).pixels;
        // Looks for the green text of a bright HostTheme: 0.8 is 204, which is more than 100 above
        // a red of 0. White has as much red as green and doesn't count, nor does the red text of
        // the dark look.
        EXPECT_TRUE(std::any_of(pixels.begin(), pixels.end(), [](std::uint32_t pixel) {
            int const red = pixel >> 16 & 0xFF, green = pixel >> 8 & 0xFF;
            return green > red + 100;
        }));
        dialog.OnCloseButton();
    });
    CloseInTheEnd();
    welcome.ExecDlog();
    // Red shows that the host's own theme has stayed dark, as a brightness of 0.9 would have made
    // it green. The blue frame shows that a colour set by hand isn't lost either.
    EXPECT_EQ(ui::Theme::Get().GetColor(ui::kColorText), drawbot::ColorRGBA(1, 0, 0, 1));
    EXPECT_EQ(ui::Theme::Get().GetColor(ui::kColorFrame), drawbot::ColorRGBA(0, 0, 1, 1));
}

} // namespace
} // namespace zylui::sharedui
