/*
 * Checks that a radio group keeps one choice among its buttons, whether it is made by a click, an
 * arrow key or a call, and that Tab treats the buttons as a single stop. The fixture places a
 * group of three buttons between two other focusable controls and listens to the group. At each
 * message it records the state of the three buttons as a short string, so a test sees both how
 * often the group spoke and what the buttons showed at that moment. Other tests change the
 * children, hide or disable some, or put in subclasses, and then repeat the same input.
 */
#include "zylui/controls/UI_RadioGroup.h"

#include "support/ControlTest.h"
#include "support/TraceRecorder.h"
#include "zylui/ui/KeyboardEvent.h"

#include <stdexcept>

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// A plain control that takes the focus, used to see where Tab goes.
class Stop : public UI_ControlView {
public:
    Stop() { SetWantsKeyboardFocus(true); }
};

class UI_RadioGroupTest : public ControlTest {
protected:
    UI_RadioGroupTest()
    {
        // Registered once all members exist, so adding the three buttons is not recorded.
        group->NotifyWhenChanged(Callback([this](UI_ButtonChangedMessage* message) {
            EXPECT_EQ(message->GetControl(), group.get());
            heard.push_back(GetValues());
        }));
    }

    boost::intrusive_ptr<UI_RadioButton> AddButton(float y)
    {
        auto const button = Add<UI_RadioButton>(*group, {0, y, 100, 16});
        button->SetText(L"Choice");
        button->SetWantsKeyboardFocus(true);
        return button;
    }

    // Such as "-x-" for the middle one of three
    std::string GetValues() const
    {
        std::string values;
        // The order is that of the members and not of the group's children, so it stays the same
        // after a ChildMove. Off and unknown both give '-'.
        for (auto const& button : {first, second, third})
            values += button->GetValue() == kRadioOn ? 'x' : '-';
        return values;
    }

    // The order of these members matters. AddButton runs in the initializers of the buttons and
    // needs the group, and Tab is expected to go through before, group and after in this order.
    boost::intrusive_ptr<Stop> before = Show(new Stop, {0, 0, 100, 20});
    boost::intrusive_ptr<UI_RadioGroup> group = Show(new UI_RadioGroup(false), {0, 20, 200, 100});
    boost::intrusive_ptr<Stop> after = Show(new Stop, {0, 130, 100, 20});
    boost::intrusive_ptr<UI_RadioButton> first = AddButton(0);
    boost::intrusive_ptr<UI_RadioButton> second = AddButton(20);
    boost::intrusive_ptr<UI_RadioButton> third = AddButton(40);
};

} // namespace

TEST_F(UI_RadioGroupTest, APressTurnsTheOthersOff)
{
    Click(*second);
    Click(*third);
    Click(*third);
    // The others are already off when the group speaks, and a press on the chosen button is
    // reported again.
    EXPECT_THAT(PopHeard(), ElementsAre("-x-", "--x", "--x"));
    EXPECT_EQ(group->GetSelectedRadioButton(), third);
}

TEST_F(UI_RadioGroupTest, OwnersOfAButtonHearOfOneChoice)
{
    boost::intrusive_ptr<UI_RadioButton> const last(new UI_RadioButton(L"Choice", kRadioOff));
    // Registered before the button joins the group, so this listener runs ahead of the group's
    // own. It must read 3 even so: the index has to be right before the group has sent its
    // message.
    last->NotifyWhenChanged(Callback([&] { heard.push_back(std::to_string(group->GetIndex())); }));
    last->UI_SetLocalRectF({0, 60, 100, 16});
    last->SetWantsKeyboardFocus(true);
    last->UI_Show(true);
    group->ChildPushBack(last); // which hears of it after its owner
    Click(*third);
    Click(*last);
    Click(*third);
    desk.Press(VK_DOWN);
    // The last button is not among the three in the string, so choosing it shows as "3" from its
    // owner and then "---" from the group. Clicks and the Down key give the same sequence.
    EXPECT_THAT(PopHeard(), ElementsAre("--x", "3", "---", "--x", "3", "---"));

    last->NotifyWhenChanged(Callback([&] { group->SetIndex(0); }));
    // Leaving and joining again puts the group behind the new listener too. That listener sets the
    // index back to 0 in the middle of the message, and the group must not choose the clicked
    // button again afterwards.
    group->ChildRemove(last);
    group->ChildPushBack(last);
    Click(*last);
    EXPECT_EQ(GetValues(), "x--") << "taken back";
}

TEST_F(UI_RadioGroupTest, TheIndexCountsAllChildren)
{
    Add<UI_ControlView>(*group, {0, 60, 10, 10});
    // With nothing chosen the index equals the number of children, here three buttons and one
    // plain control.
    EXPECT_EQ(group->GetIndex(), 4);
    // Brings the plain control to the front, so the first button now has index 1.
    group->ChildMove(3, 0);
    group->SetIndex(1);
    EXPECT_EQ(GetValues(), "x--");
    EXPECT_EQ(group->GetIndex(), 1);
    EXPECT_TRUE(group->IsValueKnown());
    group->SetValueUnknown();
    EXPECT_EQ(GetValues(), "---");
    // Choices made by calls are not announced, unlike those of the user.
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(UI_RadioGroupTest, AButtonThatLeftIsNoLongerBound)
{
    group->SetIndex(0);
    group->ChildRemove(second);
    content->ChildPushBack(second);
    // A place outside the group and the other controls, where the click can reach it.
    second->UI_SetLocalRectF({0, 160, 100, 16});
    Click(*second);
    // The removed button turns on without turning the first one off.
    EXPECT_EQ(GetValues(), "xx-");
    EXPECT_THAT(PopHeard(), IsEmpty());

    content->ChildRemove(group);
    // Gives up the fixture's reference as well. The button outlives its group here, and a click on
    // it must not call back into that group.
    group = nullptr;
    Click(*second);
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(UI_RadioGroupTest, ArrowKeysMoveTheChoice)
{
    // Down and Right go forward, Up and Left go back. At either end the choice stays where it is
    // instead of wrapping round, but the group still reports it.
    struct {
        int key;
        char const* values;
    } const steps[] = {
        {VK_DOWN, "-x-"},
        {VK_RIGHT, "--x"},
        {VK_DOWN, "--x"},
        {VK_UP, "-x-"},
        {VK_LEFT, "x--"},
        {VK_LEFT, "x--"},
    };
    // Gives the first button the focus that the keys start from; the message of the click is then
    // dropped.
    Click(*first);
    PopHeard();
    for (auto const& s : steps) {
        desk.Press(s.key);
        EXPECT_THAT(PopHeard(), ElementsAre(s.values));
        EXPECT_TRUE(group->GetSelectedRadioButton()->UI_HasKeyboardFocus(true));
    }

    // The walk has ended at the first button, so Down has to skip the disabled one and reach the
    // third.
    second->SetDisabled(true);
    desk.Press(VK_DOWN);
    EXPECT_EQ(GetValues(), "--x");

    second->SetDisabled(false);
    // Clears the choice but leaves the focus on the third button, so Up leads to the second.
    group->SetValueUnknown(); // several records are chosen now
    desk.Press(VK_UP);
    EXPECT_EQ(GetValues(), "-x-") << "from where people are";
}

TEST_F(UI_RadioGroupTest, TabStopsOnceAndAtTheChosenButton)
{
    group->SetIndex(1);
    before->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press(VK_TAB);
    EXPECT_TRUE(second->UI_HasKeyboardFocus(true));
    desk.Press(VK_TAB);
    EXPECT_TRUE(after->UI_HasKeyboardFocus(true));
    desk.Press(VK_TAB, {VK_SHIFT});
    EXPECT_TRUE(second->UI_HasKeyboardFocus(true));
    desk.Press(VK_TAB, {VK_SHIFT});
    EXPECT_TRUE(before->UI_HasKeyboardFocus(true));
}

TEST_F(UI_RadioGroupTest, TabReachesAllOtherControlsInTheGroup)
{
    auto const beside = Add<Stop>(*group, {100, 20, 50, 20}); // "( ) Other: [field]"
    // Puts the field between the second and third button. The third is not a Tab stop of its own,
    // so it is missing from the list of stops below.
    group->ChildMove(3, 2);
    auto const panel = Add<ui::UI_SubView>(*group, {0, 60, 200, 20});
    auto const width = Add<Stop>(*panel, {0, 0, 50, 20});
    auto const height = Add<Stop>(*panel, {60, 0, 50, 20});
    for (auto const& [index, chosen] : {std::pair(0, first), {1, second}}) {
        SCOPED_TRACE(index);
        group->SetIndex(index);
        before->UI_GainKeyboardFocus(ui::kFocusRestored);
        boost::intrusive_ptr<ui::UI_Node> const stops[] = {
            before, chosen, beside, width, height, after};
        for (std::size_t i = 1; i < std::size(stops); ++i) {
            desk.Press(VK_TAB);
            EXPECT_TRUE(stops[i]->UI_HasKeyboardFocus(true)) << i;
        }
        // The focus is at the last stop when this begins. The decrement in the condition makes the
        // first i one less than that, and the loop ends after i = 0.
        for (std::size_t i = std::size(stops) - 1; i-- > 0;) {
            desk.Press(VK_TAB, {VK_SHIFT});
            EXPECT_TRUE(stops[i]->UI_HasKeyboardFocus(true)) << i << " on the way back";
        }
    }
}

TEST_F(UI_RadioGroupTest, TabStopsAtTheFirstButtonWhenTheChosenOneIsHidden)
{
    group->SetIndex(1);
    second->UI_Show(false);
    before->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press(VK_TAB);
    // A hidden control cannot take the focus, and the group must not be skipped for it.
    EXPECT_TRUE(first->UI_HasKeyboardFocus(true));
}

TEST_F(UI_RadioGroupTest, ArrowKeysChooseNothingThatIsHidden)
{
    group->SetIndex(0);
    first->UI_Show(false);
    // The focus is now on a button that is not chosen. With the one above hidden, Up finds nowhere
    // to go and chooses the focused button itself.
    second->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press(VK_UP);
    EXPECT_EQ(GetValues(), "-x-");
    EXPECT_TRUE(second->UI_HasKeyboardFocus(true));
}

TEST_F(UI_RadioGroupTest, TheFocusOfTheGroupIsThatOfItsChoice)
{
    manager.EnableMnemonics();
    UTF16String label;
    group->UI_ProcessStringAndSetMnemonic(L"&Format:", label);
    group->SetIndex(1);
    // The focus starts outside the group, so only the mnemonic can bring it in.
    before->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press('F', {VK_MENU});
    EXPECT_TRUE(second->UI_HasKeyboardFocus(true));

    // The mnemonic made it want the focus, and still Tab does not stop at the group itself.
    desk.Press(VK_TAB, {VK_SHIFT});
    EXPECT_TRUE(before->UI_HasKeyboardFocus(true));
    desk.Press(VK_TAB);
    EXPECT_TRUE(second->UI_HasKeyboardFocus(true));
}

TEST_F(UI_RadioGroupTest, ArrowKeysFollowTheOrderOfTheButtons)
{
    // The children now stand as first, third, second, so Down from the first reaches the third.
    group->ChildMove(2, 1);
    Click(*first);
    desk.Press(VK_DOWN);
    EXPECT_EQ(GetValues(), "--x");
}

TEST_F(UI_RadioGroupTest, TheFocusStaysWithTheChoiceWhenTheOwnerFails)
{
    TraceRecorder const trace;
    // Comes before the throwing listener is added, so only the key press meets the exception.
    // Press must return normally, with the focus already on the new choice.
    Click(*first);
    group->NotifyWhenChanged(Callback([] { throw std::runtime_error("no"); }));
    desk.Press(VK_DOWN);
    EXPECT_TRUE(second->UI_HasKeyboardFocus(true));
}

TEST_F(UI_RadioGroupTest, AButtonThatASubclassDoesNotTurnOnLeavesTheChoice)
{
    // Overriding this with nothing keeps the button from turning on, and the group hears neither
    // the click nor the arrow key that leads to it.
    struct Refusing : UI_RadioButton {
        void SendButtonChangedMessage(Flags<unsigned char>) override { }
    };
    auto const refusing = Add<Refusing>(*group, {0, 60, 100, 16});
    refusing->SetText(L"Choice");
    refusing->SetWantsKeyboardFocus(true);
    Click(*third);
    PopHeard();
    Click(*refusing);
    // Puts the focus back on the chosen button, so that Down leads to the refusing one.
    third->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press(VK_DOWN);
    EXPECT_EQ(group->GetSelectedRadioButton(), third);
    EXPECT_THAT(PopHeard(), IsEmpty());
}

// "( ) All", "( ) From: [field]" in a row of its own, "( ) None"
TEST_F(UI_RadioGroupTest, ArrowKeysMeetAnAssociatedButtonWhereItWasAdded)
{
    auto const all = Show(new UI_RadioGroup(false), {0, 200, 200, 60});
    std::vector<boost::intrusive_ptr<UI_RadioButton>> buttons;
    auto const add = [&](ui::UI_Container& parent, float y) {
        buttons.push_back(Add<UI_RadioButton>(parent, {0, y, 100, 16}));
    };
    add(*all, 0);
    add(*Add<ui::UI_SubView>(*all, {0, 20, 200, 20}), 0);
    // The button sits in a subview and is no direct child, so the group has to be told of it. The
    // call comes before the third button is added, which gives it the middle place for the arrow
    // keys.
    all->AssociateRadioButton(buttons[1]);
    add(*all, 40);
    // Only this button is made to want the focus here, yet the keys must carry the choice through
    // all three.
    buttons[0]->SetWantsKeyboardFocus(true);
    Click(*buttons[0]);
    for (auto const& [key, chosen] :
        {std::pair(VK_DOWN, 1), {VK_DOWN, 2}, {VK_UP, 1}, {VK_UP, 0}, {VK_UP, 0}}) {
        desk.Press(key);
        EXPECT_EQ(all->GetSelectedRadioButton(), buttons[std::size_t(chosen)]);
    }
}

// Such as when some of the chosen clips have it
TEST_F(UI_RadioGroupTest, AButtonThatIsOffStaysUnknownWhenAnotherIsChosen)
{
    Click(*first);
    third->SetValueUnknown();
    desk.Press(VK_DOWN);
    EXPECT_EQ(GetValues(), "-x-");
    // The string cannot tell off from unknown, so the state is asked for directly. Choosing
    // another button must turn off only what was on.
    EXPECT_TRUE(third->IsValueUnknown());
    group->SetValueUnknown();
    EXPECT_EQ(GetValues(), "---");
    EXPECT_TRUE(third->IsValueUnknown());
}

TEST_F(UI_RadioGroupTest, ASubclassSeesEachKeyOfTheWindowFirst)
{
    struct Tools : UI_RadioGroup {
        using UI_RadioGroup::UI_RadioGroup;
        // The focus is on a control outside this group when F1 is pressed, and still the key
        // arrives here.
        bool UI_DoPreKeyboardEvent(ui::UI_Node*, ui::KeyboardEvent const& event) override
        {
            bool const isOurs = event.IsActionKeyDown() && event.CompareCode(ui::kKeyCodeF1);
            if (isOurs)
                SetIndex(0);
            return isOurs;
        }
    };
    auto const tools = Show(new Tools(false), {0, 200, 100, 20});
    Add<UI_RadioButton>(*tools, {0, 0, 100, 16});
    before->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press(VK_F1);
    EXPECT_EQ(tools->GetIndex(), 0);
}

} // namespace zylui::controls
