/*
 * Drives a bar of buttons by mouse, keys and calls, and checks which button is down and that the
 * notifier hears what people choose but not what the program sets. Further tests look at layout,
 * names for screen readers and whether a change repaints all the pixels it touches. The fixture
 * keeps counted pointers to the bar and its buttons, so they can be asked even after the bar has
 * left the window.
 */
#include "support/ControlTest.h"
#include "support/PaintAgain.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/toolbars/UI_ButtonBar.h"

namespace zylui::controls {
namespace {

// Three buttons with the values 0, 1 and 2, filled before the bar has a window
class ButtonBarTest : public ControlTest {
protected:
    ButtonBarTest()
    {
        // The size before the insertion is the value, so a value is also the index in buttons. The
        // bar is filled before it is shown, as its width and height are asked for then.
        for (wchar_t const* text : {L"Left", L"Middle", L"Right"})
            buttons.push_back(bar->AddTextButton(text, double(buttons.size())));
        bar->SetWantsKeyboardFocus(true);
        Show(bar.get(), {20, 20, bar->GetButtonbarWidth(), bar->GetButtonbarHeight()});
        bar->NotifyWhenChanged(Callback(
            [this] { heard.push_back(std::to_string(static_cast<int>(bar->GetValue()))); }));
    }

    // The buttons that are down
    std::string GetDown() const
    {
        std::string down;
        // Would tell of several as well: "02" means that the first and the last are down together.
        for (std::size_t i = 0; i < buttons.size(); ++i)
            down += buttons[i]->GetValue() == kButtonOn ? std::to_string(i) : "";
        return down;
    }

    boost::intrusive_ptr<UI_ButtonBar> bar{new UI_ButtonBar};
    std::vector<boost::intrusive_ptr<UI_Button>> buttons;
};

using Heard = std::vector<std::string>;

} // namespace

TEST_F(ButtonBarTest, ButtonsStandBesideEachOther)
{
    float right = 1;
    for (auto const& button : buttons) {
        RectT<float> const frame = button->UI_GetLocalRectF(true);
        EXPECT_EQ(frame.Left(), right + 1);
        EXPECT_GT(frame.Width(), 20);
        // Widths are rounded up, with a gap of 1 between buttons: one that starts at 2 and is 40.3
        // wide ends at 43, and the next starts at 44.
        right = frame.Left() + std::ceil(frame.Width());
    }
    EXPECT_NEAR(bar->GetButtonbarWidth(), right + 2, 1);

    bar->UI_SetLocalRectF({20, 20, bar->GetButtonbarWidth(), 50});
    auto const picture = bar->AddImageButton(Supply(GetIcon()), 2.5);
    EXPECT_EQ(picture->UI_GetLocalRectF(true), RectT<float>(right + 1, 0, 24, 50));
    EXPECT_EQ(buttons[0]->UI_GetLocalRectF(true).Height(), 50);
    // The identifier has the value 2.5 cut down to 2.
    EXPECT_EQ(picture->UI_GetNodeID(), "UI_ButtonBar_ImageButton_2");
    EXPECT_EQ(UI_ButtonBar().GetButtonbarWidth(), 0);
}

TEST_F(ButtonBarTest, ScreenReadersReadNoIdentifiers)
{
    bar->UI_SetNodeID("Alignment"); // by the host
    auto const picture = bar->AddImageButton(Supply(GetIcon()), 3);
    for (wchar_t const* const tip : {L"", L"Justified"}) {
        picture->UI_SetToolTip(tip, 400);
        UTF16String name;
        picture->Acc_GetName(name);
        EXPECT_EQ(name, tip);
    }
}

TEST_F(ButtonBarTest, OneButtonIsChosen)
{
    bar->SetValue(1);
    // No button has the value 7, so the choice stays at 1.
    bar->SetValue(7);
    EXPECT_EQ(GetDown(), "1");
    Click(*buttons[1]);
    EXPECT_EQ(GetDown(), "1");
    EXPECT_EQ(PopHeard(), Heard());
    Click(*buttons[2]);
    EXPECT_EQ(GetDown(), "2");
    bar->SetValueUnknown();
    EXPECT_EQ(GetDown(), "");
    Click(*buttons[2]);
    EXPECT_EQ(GetDown(), "2");
    EXPECT_EQ(PopHeard(), (Heard{"2", "2"}));
}

TEST_F(ButtonBarTest, ASubclassDecidesWhatPeopleChoose)
{
    struct Bar : UI_ButtonBar {
        void SetValue(double value) override
        {
            // A click goes through this override, so a refused value leaves the old button down
            // and sends no message.
            if (value != 2) // which is not to be had now
                UI_ButtonBar::SetValue(value);
        }
    };
    auto const choice = Show(new Bar, {20, 60, 200, 30});
    std::vector<boost::intrusive_ptr<UI_Button>> own;
    for (int const value : {0, 1, 2})
        own.push_back(choice->AddTextButton(L"Side", value));
    choice->NotifyWhenChanged(OnMessage("changed"));
    for (int const pressed : {1, 2}) {
        Click(*own[std::size_t(pressed)]);
        EXPECT_EQ(choice->GetValue(), 1);
        EXPECT_EQ(own[1]->GetValue(), kButtonOn);
        EXPECT_EQ(own[2]->GetValue(), kButtonOff);
        EXPECT_EQ(PopHeard().size(), pressed == 1 ? 1u : 0u);
    }
}

TEST_F(ButtonBarTest, APictureIsAskedForWhereItWillShow)
{
    drawbot::SupplierInterface const* supplier = nullptr;
    bar->AddImageButton(Callback([&](UI_PictureSupplyMessage* message) {
        supplier = message->GetDrawSupplier(); // with which hosts make it
    }),
        9);
    // This would still be null if the picture were asked for after AddImageButton had returned.
    EXPECT_EQ(supplier, bar->UI_GetDrawSupplier());
}

TEST_F(ButtonBarTest, ArrowKeysPassOverDisabledButtons)
{
    bar->UI_SetButtonEnabled(1, false);
    EXPECT_TRUE(bar->UI_GainKeyboardFocus(ui::kFocusAdvance));
    struct {
        int key;
        char const* down;
        Heard heard;
    } const steps[] = {
        {VK_LEFT, "0", {"0"}}, // nothing was chosen
        {VK_LEFT, "0", {}},
        {VK_RIGHT, "2", {"2"}},
        {VK_RIGHT, "2", {}},
        {VK_LEFT, "0", {"0"}},
    };
    for (auto const& step : steps) {
        SCOPED_TRACE(&step - steps);
        desk.Press(step.key);
        EXPECT_EQ(GetDown(), step.down);
        EXPECT_EQ(PopHeard(), step.heard);
    }
    bar->UI_SetEnabled(false);
    desk.Press(VK_RIGHT);
    Click(*buttons[1]);
    EXPECT_EQ(GetDown(), "0");
    EXPECT_FALSE(bar->UI_GainKeyboardFocus(ui::kFocusAdvance));
}

TEST_F(ButtonBarTest, ADisabledButtonChangesUpToItsNeighbours)
{
    for (float const scale : {1.f, 1.25f, 1.5f, 1.75f}) {
        SetScale(*bar, scale);
        for (double const value : {0., 1., 2.}) {
            // Taken for its painting alone, so that nothing is left to repaint and the next
            // picture shows just what the change invalidates. That one is then compared with a
            // picture painted anew as a whole.
            GetPicture();
            // The state flips at each scale, disabled at 1, enabled at 1.25 and so on, so both
            // directions are seen.
            bar->UI_SetButtonEnabled(value, !buttons[std::size_t(value)]->IsEnabled());
            auto const shown = GetPicture();
            content->UI_InvalidateAll();
            EXPECT_EQ(GetPicture(), shown) << value << " at " << scale;
        }
    }
}

TEST_F(ButtonBarTest, ShowsTheMouseInTheWholeButton)
{
    SetScale(*bar, 1.5f); // with pixels of the button that lie outside its frame
    MoveTo(*buttons[1], {5, 5});
    MoveTo(*buttons[0], {5, 5});
    EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()));
}

TEST_F(ButtonBarTest, OwnersAnswer)
{
    // Setting 0 from within ends there, as 0 meets neither branch even if it is heard again. For 2
    // the bar leaves the window while its own click is still being handled, and the fixture's
    // pointer keeps it alive.
    bar->NotifyWhenChanged(Callback([this] {
        if (bar->GetValue() == 1)
            bar->SetValue(0); // they keep what they had
        else if (bar->GetValue() == 2)
            content->ChildRemove(bar);
    }));
    Click(*buttons[1]);
    EXPECT_EQ(GetDown(), "0");
    bar->SetWantsKeyboardFocus(true);
    Click(*buttons[2]);
    EXPECT_EQ(bar->UI_GetParentNode(), nullptr);
}

} // namespace zylui::controls
