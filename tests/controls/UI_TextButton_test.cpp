/*
 * Tests a text button in two ways: as a live control that gets simulated keys through `desk`, and
 * as drawing code whose output is read back as text. In the keyboard tests, holding or releasing
 * keys alternates with checks of the label, the tooltip or the messages that PopHeard hands out.
 * The drawing tests draw into `drawbot`, either from a parameter object or from a focused button
 * in a window, and search the result of PopDrawing. Popping also empties the record, so every
 * check sees just what happened since the one before.
 */
#include "zylui/controls/UI_TextButton.h"

#include "support/ControlTest.h"
#include "support/PainterTest.h"
#include "zylui/controls/DrawTextButtonParameters.h"
#include "zylui/controls/UI_HotTextButton.h"
#include "zylui/controls/UI_RadioButton.h"
#include "zylui/ui/OS_Dialog.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

namespace {

class UI_TextButtonTest : public ControlTest {
protected:
    // The initializer of `button` below runs before this body, so the pointer is already set here.
    UI_TextButtonTest() { button->SetWantsKeyboardFocus(true); }

    boost::intrusive_ptr<UI_TextButton> button = Show(new UI_TextButton, {10, 10, 80, 20});
};

class UI_TextButtonDrawTest : public PainterTest { };

} // namespace

TEST_F(UI_TextButtonTest, EnterPressesItOnceHoweverLongItIsHeld)
{
    button->NotifyWhenChanged(OnMessage("changed"));
    // The keys that follow are meant for this button, so it takes the focus first.
    button->UI_GainKeyboardFocus(ui::kFocusRestored);

    desk.Hold(VK_RETURN);
    desk.Hold(VK_RETURN); // repeats
    EXPECT_TRUE(button->GetDownState());
    desk.Release(VK_RETURN);
    // Two key-downs and one release make exactly one message; ElementsAre would fail on a second
    // one.
    EXPECT_THAT(PopHeard(), ElementsAre("changed"));

    // Without legacy activation plain Enter leaves the button alone, while Ctrl+Enter still
    // presses it.
    button->SetSupportLegacyWindowsKeyboardActivation(false);
    desk.Press(VK_RETURN);
    EXPECT_THAT(PopHeard(), IsEmpty());
    desk.Press(VK_RETURN, {VK_CONTROL});
    EXPECT_THAT(PopHeard(), ElementsAre("changed"));
}

// Views place their controls in their constructor, where they have no supplier yet.
TEST_F(UI_TextButtonTest, SizesAreKnownBeforeThereIsAWindow)
{
    // Gathers all sizes for one supplier in a single vector, so that one comparison covers them.
    // The baseline is a single number and travels as the second half of a pair whose first half is
    // 0.
    auto const measure = [](drawbot::SupplierInterface const* supplier) {
        return std::vector{UI_TextButton::UI_GetRecommendedSize(supplier, L"Export", 11),
            UI_RadioButton::UI_GetRecommendedSize(supplier, L"Export", 11),
            UI_HotTextButton::UI_GetRecommendedSize(supplier, nullptr, L"Export", 11),
            {0, UI_TextButton().GetTextBaseline(supplier)}};
    };
    // This button was never shown, yet the supplier it gives must measure like that of the
    // manager. The temporary lives until the end of the whole expression, so its supplier can
    // still be used inside `measure`.
    EXPECT_EQ(measure(UI_TextButton().UI_GetDrawSupplier()), measure(manager.GetOSDrawSupplier()));
}

TEST_F(UI_TextButtonTest, TheLabelFollowsTheModifierKeys)
{
    // Alt's name goes in before the name for no keys; the next test inserts them the other way
    // round, so the lookup must not depend on the order.
    button->InsertModifiedName(Flags<unsigned char>(ui::kModKeyAlt), L"Open all");
    button->InsertModifiedName(Flags<unsigned char>(), L"Open");
    // Alt with Shift has no name of its own and takes the one for Alt, whose keys are all held.
    // Shift alone matches nothing but the empty set of keys, so it shows "Open".
    struct {
        std::initializer_list<int> keys;
        wchar_t const* label;
    } const cases[] = {
        {{VK_MENU}, L"Open all"},
        {{VK_MENU, VK_SHIFT}, L"Open all"},
        {{VK_SHIFT}, L"Open"},
    };
    for (auto const& c : cases) {
        for (int const key : c.keys)
            desk.Hold(key);
        EXPECT_EQ(button->GetText(), c.label);
        for (int const key : c.keys)
            desk.Release(key);
        EXPECT_EQ(button->GetText(), L"Open");
    }
}

TEST_F(UI_TextButtonTest, TheLabelForAHeldKeyGoesWithTheProgram)
{
    button->InsertModifiedName(Flags<unsigned char>(), L"Open");
    button->InsertModifiedName(Flags<unsigned char>(ui::kModKeyAlt), L"Open all");
    // The key-up that would normally restore the label may go to another program, so the label has
    // to change back on switching away.
    desk.Hold(VK_MENU); // and Tab
    EXPECT_EQ(button->GetText(), L"Open all");
    desk.SwitchAway();
    EXPECT_EQ(button->GetText(), L"Open");
    desk.SwitchBack();
    // Ends the Hold above, so that the simulated keyboard has no key down when the test is over.
    desk.Release(VK_MENU);
}

TEST_F(UI_TextButtonTest, ANewTextOutlastsTheModifierKeys)
{
    button->InsertModifiedName(Flags<unsigned char>(), L"Save");
    button->InsertModifiedName(Flags<unsigned char>(ui::kModKeyShift), L"Save all");
    // SetText replaces the name for no keys, so "Store" comes back instead of "Save", but it
    // leaves the name for Shift as it was.
    button->SetText(L"Store");
    desk.Hold(VK_SHIFT);
    EXPECT_EQ(button->GetText(), L"Save all");
    desk.Release(VK_SHIFT);
    EXPECT_EQ(button->GetText(), L"Store");
}

TEST_F(UI_TextButtonTest, ItsOwnTextAndTipComeBackAfterTheModifierKeys)
{
    // No name is inserted for the empty set of keys here, so the button itself must remember the
    // text and tip that it had before Shift went down.
    button->SetText(L"Save");
    button->UI_SetToolTip(L"Saves it");
    button->InsertModifiedName(Flags<unsigned char>(ui::kModKeyShift), L"Save all");
    button->InsertModifiedToolTip(Flags<unsigned char>(ui::kModKeyShift), L"Saves them");
    desk.Hold(VK_SHIFT);
    EXPECT_EQ(button->GetText(), L"Save all");
    EXPECT_EQ(button->UI_GetToolTip(), L"Saves them");
    desk.Release(VK_SHIFT);
    EXPECT_EQ(button->GetText(), L"Save");
    EXPECT_EQ(button->UI_GetToolTip(), L"Saves it");
    // The tip changes between two uses of Shift. Restoring what was remembered the first time
    // would wrongly bring back "Saves it".
    button->UI_SetToolTip(L"Nothing to save");
    desk.Press(VK_SHIFT);
    EXPECT_EQ(button->UI_GetToolTip(), L"Nothing to save");
}

TEST_F(UI_TextButtonTest, ATextThatItsOwnerClearedStaysEmpty)
{
    button->InsertModifiedName(Flags<unsigned char>(ui::kModKeyShift), L"Save all");
    // The clearing stands between two insertions on purpose: the second must not take an empty
    // text for one that was never set and put another in its place.
    button->SetText(L"");
    button->InsertModifiedName(Flags<unsigned char>(ui::kModKeyControl), L"Save as");
    desk.Press(VK_SHIFT);
    EXPECT_EQ(button->GetText(), L"");
}

TEST_F(UI_TextButtonTest, ItTellsLayoutsTheRoomThatItsLabelNeeds)
{
    button->SetText(L"Preferences");
    orrivan::extents_t extents;
    button->measure(extents);
    // Takes the margin of 20 off the recommended width. The layout width drops the fraction of the
    // text before adding the margin again: a text of 65.6 would give 65 + 20 = 85.
    float const textWidth = UI_TextButton::UI_GetRecommendedSize(
                                button->UI_GetDrawSupplier(), L"Preferences", button->GetFontSize())
                                .x
        - 20;
    // A text of almost no width would let the comparison with 1.8 times that width pass through
    // the margin alone.
    EXPECT_GT(textWidth, 30);
    EXPECT_EQ(extents.width(), static_cast<Long32>(textWidth) + 20);
    EXPECT_EQ(extents.height(), 20);

    button->SetCustomFontSize(22);
    button->measure(extents);
    // Glyph widths need not grow exactly with the font size, so the width gets a lower bound and
    // only the height is exact.
    EXPECT_GT(extents.width(), static_cast<Long32>(1.8f * textWidth));
    EXPECT_EQ(extents.height(), 31);
}

TEST_F(UI_TextButtonDrawTest, InADialogTheFocusedButtonKeepsItsRing)
{
    for (bool const inDialog : {false, true}) {
        ui::TestWindow window;
        ui::OS_Dialog dialog(L"Shots", {0, 0}, {200, 100}, /*resizable=*/false,
            static_cast<HWND>(nullptr), /*center=*/true, /*frameless=*/false,
            /*themedBackground=*/true, /*doubleBuffered=*/true, 0, Flags<ULong32>(), {});
        // The test window is a container itself, while a dialog keeps its controls in a separate
        // view container.
        ui::UI_Container& parent =
            inDialog ? *dialog.GetViewContainer().get() : static_cast<ui::UI_Container&>(window);
        auto const button = Add<UI_TextButton>(parent, {0, 0, 80, 20});
        button->SetWantsKeyboardFocus(true);
        // Suppressed in both passes, so the parent alone decides whether the ring is drawn.
        button->SetSuppressFocusDrawing(true);
        button->UI_GainKeyboardFocus(ui::kFocusRestored);
        button->UI_Draw(&drawbot);
        // A stroke of width 2 stands for the ring. The search result is compared with `inDialog`,
        // which demands the ring in the dialog and forbids it in the plain window.
        EXPECT_EQ(PopDrawing().find("w2") != std::string::npos, inDialog);
    }
}

TEST_F(UI_TextButtonDrawTest, TheLabelStandsWhereItIsAlignedWithItsShadow)
{
    DrawTextButtonParameters params;
    params.SetTheme(theme);
    params.SetRectF({0, 0, 100, 20});
    // Without the container the recorded drawing holds nothing but the two texts.
    params.SetDrawContainer(false);
    params.SetString(L"OK");
    params.SetTextIndent(4);
    params.SetOffset({1, 0});
    // The shadow is drawn first, one unit below the label. The offset of 1 moves every position:
    // the centre is 50 + 1 = 51, the left edge 0 + 4 + 1 = 5 and the right edge 100 - 4 + 1 = 97.
    // The last case sets two states at once, and there disabled wins over rollover.
    struct {
        ULong32 state;
        drawbot::TextAlignment alignment;
        char const* drawing;
    } const cases[] = {
        {0, drawbot::kTextCenter, "text 55 \"OK\" 51,15 center | text 49 \"OK\" 51,14 center"},
        {kControlStateDown, drawbot::kTextLeft,
            "text 55 \"OK\" 5,15 left | text 50 \"OK\" 5,14 left"},
        {kControlStateDisabled | kControlStateRollover, drawbot::kTextRight,
            "text 56 \"OK\" 97,15 right | text 53 \"OK\" 97,14 right"},
    };
    for (auto const& c : cases) {
        params.SetControlState(Flags<ULong32>(c.state));
        params.SetTextAlignment(c.alignment);
        UI_TextButton::Draw(params, &drawbot);
        EXPECT_EQ(PopDrawing(), c.drawing);
    }
}

TEST_F(UI_TextButtonDrawTest, AMnemonicOutsideTheLabelIsNotUnderlined)
{
    DrawTextButtonParameters params;
    params.SetTheme(theme);
    params.SetRectF({0, 0, 100, 20});
    params.SetDrawContainer(false);
    params.SetString(L"OK");
    params.SetAllowMnemonics(true);
    params.SetDisplayMnemonics(true);
    // Locations count from 0, so 1 is the "K" and 2 is already past the end of "OK".
    params.SetMnemonicLocation(1);
    UI_TextButton::Draw(params, &drawbot);
    EXPECT_THAT(PopDrawing(), HasSubstr("stroke 49 w1"));
    params.SetMnemonicLocation(2);
    UI_TextButton::Draw(params, &drawbot);
    // With no underline the record begins with the shadow's text; the label is still drawn.
    EXPECT_THAT(PopDrawing(), ::testing::StartsWith("text 55"));
}

} // namespace zylui::controls
