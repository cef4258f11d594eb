// Every kind of button can be worked without a mouse.

#include "support/ControlTest.h"
#include "zylui/controls/UI_DisclosureTriangleButton.h"
#include "zylui/controls/UI_HotTextButton.h"
#include "zylui/controls/UI_ImageCheckbox.h"
#include "zylui/controls/UI_ImageRadioButton.h"
#include "zylui/controls/UI_LinkButton.h"
#include "zylui/controls/UI_LockButton.h"
#include "zylui/controls/UI_PictureTextButton.h"
#include "zylui/controls/UI_TextButton.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// Shows a plain text button above the button under test, with the focus on the upper one, so that
// a single Tab has to reach the lower.
template <class Button> class KeyboardTest : public ControlTest {
protected:
    KeyboardTest()
    {
        manager.EnableMnemonics();
        for (auto const& each : {before, button}) {
            each->SetWantsKeyboardFocus(true);
            // The messages differ so that a press landing on the upper button is heard as "wrong"
            // and fails the exact list comparisons.
            each->NotifyWhenChanged(OnMessage(each == button ? "pressed" : "wrong"));
        }
        UTF16String label;
        // The ampersand marks O, the letter that the mnemonic tests press together with Alt.
        button->UI_ProcessStringAndSetMnemonic(L"&Open", label);
        before->UI_GainKeyboardFocus(ui::kFocusRestored);
    }

    boost::intrusive_ptr<UI_Button> before = Show(new UI_TextButton, {0, 0, 80, 20});
    boost::intrusive_ptr<UI_Button> button = Show(new Button, {0, 30, 80, 20});
};

using Buttons = testing::Types<UI_TextButton, UI_Checkbox, UI_RadioButton, UI_ImageCheckbox,
    UI_ImageRadioButton, UI_HotTextButton, UI_PictureButton, UI_PictureTextButton, UI_LockButton,
    UI_LinkButton, UI_DisclosureTriangleButton>;
TYPED_TEST_SUITE(KeyboardTest, Buttons);

constexpr int kTurn = 1000; // triangles turn before they tell

} // namespace

TYPED_TEST(KeyboardTest, TabReachesItAndSpacePressesIt)
{
    this->desk.Press(VK_TAB);
    EXPECT_TRUE(this->button->UI_HasKeyboardFocus(true));
    this->desk.Hold(VK_SPACE);
    // Shift goes down before Space comes up, and the press must still count, exactly once.
    this->desk.Hold(VK_SHIFT); // fast hands are at the next key already
    this->desk.Release(VK_SPACE);
    this->desk.Release(VK_SHIFT);
    this->desk.Advance(kTurn);
    EXPECT_THAT(this->PopHeard(), ElementsAre("pressed"));
}

TYPED_TEST(KeyboardTest, ItsFocusCanBeSeen)
{
    // The cast gives null for buttons that do not derive from UI_HotTextButton, and these skip the
    // step.
    if (auto* const link = dynamic_cast<UI_HotTextButton*>(this->button.get()))
        link->SetText(L"Open");
    auto const getPicture = [this] {
        auto const shot = this->desk.GetScreenshot(this->window.GetPlatformWindow());
        // Leaves out the top 30 rows of pixels. The upper button lies in rows 0 to 19 and loses
        // the focus on Tab, so its own change would make the pictures differ whatever the tested
        // button draws.
        return std::vector(shot.pixels.begin() + 30 * shot.width, shot.pixels.end());
    };
    auto const unfocused = getPicture();
    this->desk.Press(VK_TAB);
    EXPECT_TRUE(getPicture() != unfocused);
}

TYPED_TEST(KeyboardTest, ItsMnemonicPressesIt)
{
    this->desk.Press('O', {VK_MENU});
    this->desk.Advance(kTurn);
    EXPECT_THAT(this->PopHeard(), ElementsAre("pressed"));
}

TYPED_TEST(KeyboardTest, NoKeyPressesItWhileItIsDisabled)
{
    this->button->SetDisabled(true);
    this->desk.Press('O', {VK_MENU});
    this->desk.Press(VK_TAB);
    EXPECT_FALSE(this->button->UI_HasKeyboardFocus(true));
    // An empty list covers both buttons: the disabled one is not pressed, and Alt+O does not fall
    // through to the other.
    EXPECT_THAT(this->PopHeard(), IsEmpty());
}

} // namespace zylui::controls
