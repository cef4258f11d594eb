/*
 * Records keys pressed by the Hand under one keyboard layout and plays the script under each,
 * expecting the same text in the field. Each case first types its text through TypeText, then
 * records, then plays under all four layouts, and once more as an old script that has only the
 * keys.
 */
#include "Hand.h"
#include "RealControlTest.h"
#include "zylcore/text/Convert.h"
#include "zylui/automation/ActionPlayer.h"
#include "zylui/automation/ActionRecorder.h"
#include "zylui/automation/ActionSerializer.h"
#include "zylui/automation/KeyboardAction.h"
#include "zylui/entry/UI_TextEdit.h"

namespace zylui::automateui {

using ScriptTest = RealControlTest;

// A colleague in another country plays what was recorded here. Older scripts hold the keys alone,
// which are right where they were recorded.
TEST_F(ScriptTest, TextIsTheSameOnEachKeyboard)
{
    constexpr unsigned kShift = 50, kAltGr = 108; // by X's numbers

    auto const field = Show(new controls::UI_TextEdit, {10, 10, 200, 24});
    field->UI_GainKeyboardFocus(ui::kFocusMouse);
    // Without the focus the keys would reach another window, so nothing else is tried.
    ASSERT_TRUE(Await([&] { return GetActiveWindow() == window.GetPlatformWindow(); }));

    Hand hand;
    TemporaryFolder const folder;
    UTF16String const script = folder / L"script.xml";
    auto const use = [&](std::string const& layout) {
        Run("setxkbmap " + layout);
        // us,ru holds two layouts, and its case expects Russian letters, so the second has to be
        // chosen.
        hand.SwitchLayout(layout == "us,ru");
        field->Acc_PutValue(L"");
    };
    auto const expectText = [&](UTF16String const& text) {
        EXPECT_TRUE(Await([&] { return field->GetValue() == text; }))
            << zylcore::utility::UTF16to8(field->GetValue());
    };
    auto const play = [&](bool isOld) {
        ActionSerializer::Actions actions;
        ActionSerializer().Deserialize(script, actions);
        for (auto const& action : actions) {
            action->SetTimestamp(0);
            auto* const key = dynamic_cast<KeyboardAction*>(action.get());
            if (isOld && key && key->GetActionType() != KeyboardAction::kTypeChar)
                key->SetKeyboardChar(0);
        }
        ActionPlayer::GetInstance().AppendActions(actions);
        ActionPlayer::GetInstance().StartPlaying();
        EXPECT_TRUE(Await([] { return !ActionPlayer::IsPlaying(); }));
    };

    struct {
        std::string layout;
        std::vector<std::vector<unsigned>> keys; // each group is held together
        UTF16String text;
    } const cases[] = {
        {"us", {{kShift, 43}, {26}, {10}, {11}, {kShift, 11}, {34}, {47}, {29}}, L"He12@[;y"},
        {"de", {{kShift, 48}, {kAltGr, 24}, {20}, {29}, {21}, {26}}, L"\u00C4@\u00DFz\u00E9"},
        {"fr", {{kShift, 10}, {11}, {34}, {26}, {24}, {47}, {kAltGr, 19}}, L"1\u00E9\u00EAam@"},
        {"us,ru", {{43}, {kShift, 39}, {10}, {61}}, L"\u0440\u042B1."},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE("recorded with " + c.layout);
        use(c.layout);
        KeyboardAction::TypeText(c.text);
        expectText(c.text);
        field->Acc_PutValue(L"");
        ActionRecorder::GetInstance().StartRecording(script);
        for (auto const& group : c.keys) {
            for (unsigned const key : group)
                hand.Press(key, true);
            // In reverse, so that Shift or AltGr is let go after the key it changes.
            for (auto key = group.rbegin(); key != group.rend(); ++key)
                hand.Press(*key, false);
        }
        // The keys come through the X server, so recording may end only once all have arrived.
        expectText(c.text);
        ActionRecorder::GetInstance().EndRecording(/*discard=*/false);

        for (auto const& other : cases) {
            SCOPED_TRACE("played with " + other.layout);
            use(other.layout);
            play(/*isOld=*/false);
            expectText(c.text);
        }
        SCOPED_TRACE("an old script");
        // The last round left us,ru in force, but bare keys are right only with the layout they
        // were recorded with.
        use(c.layout);
        play(/*isOld=*/true);
        expectText(c.text);
    }
    use("us");
    ActionPlayer::GetInstance().ShutDown();
}

} // namespace zylui::automateui
