/*
 * Checks the messages of a control whose value changes over time: one beginning, steps, then one
 * finish or cancel. Changes come from a scope object, from direct calls, from a single step or
 * from a child's forwarded messages. Listeners run in the order they were added and may throw,
 * remove the control or start another change, and the others must still hear a complete sequence.
 */
#include "zylui/controls/UI_InteractiveControlView.h"

#include "support/ControlTest.h"
#include "support/TraceRecorder.h"

#include <stdexcept>
#include <utility>

namespace zylui::controls {

using ::testing::ElementsAre;
using Message = UI_InteractiveControlChangedMessage;

namespace {

// Makes the protected members public for the tests.
class Slider : public UI_InteractiveControlView {
public:
    using UI_InteractiveControlView::BeginInteractiveChange;
    using UI_InteractiveControlView::ChangeInOneStep_;
    using UI_InteractiveControlView::FinishInteractiveChange;
    using UI_InteractiveControlView::ForwardInteractiveControlMessageFromChild;
    using UI_InteractiveControlView::IsChangePending;
};

// Its two listeners are added first, so the messages are noted in heard before a test's own
// listeners react to them.
class UI_InteractiveControlViewTest : public ControlTest {
protected:
    UI_InteractiveControlViewTest()
    {
        slider->NotifyWhenChanged(OnMessage("changed"));
        slider->NotifyWhenChangedInteractively(Callback([this](Message* message) {
            // The message's value is the index, so the names must keep the order of the
            // enumeration.
            char const* const names[] = {"begin", "continue", "finish", "cancel"};
            heard.push_back(names[message->GetChangeMessage()]);
            // Adds an extra entry if a message arrives outside a change. The exact lists in the
            // tests thus also prove that the change is still pending while its end is told.
            if (!static_cast<Slider*>(message->GetControl())->IsChangePending())
                heard.push_back("nothing pending");
        }));
    }

    boost::intrusive_ptr<Slider> slider = Show(new Slider, {10, 10, 80, 20});
};

} // namespace

TEST_F(UI_InteractiveControlViewTest, AScopeSendsOneEnd)
{
    {
        Slider::ScBeginAndEndInteractiveChange change(slider.get());
        // The second Finish sends nothing, nor does the destructor after it.
        change.Finish();
        change.Finish();
    }
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "finish"));
    {
        // Leaving the scope without Finish cancels the change.
        Slider::ScBeginAndEndInteractiveChange const change(slider.get());
    }
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "cancel"));
    EXPECT_FALSE(slider->IsChangePending());

    // No counted pointer holds this control, and the scope is a temporary that ends with the
    // statement. The change must end and leave the control usable for the check that follows.
    Slider unheld;
    Slider::ScBeginAndEndInteractiveChange(&unheld).Finish();
    EXPECT_FALSE(unheld.IsChangePending());
}

// Such as one who keeps the steps of people to undo them
TEST_F(UI_InteractiveControlViewTest, WhoeverFailsAllHearOfTheBeginningAndTheEnd)
{
    TraceRecorder const trace;
    slider->NotifyWhenChangedInteractively(Callback([] { throw std::runtime_error("no more"); }));
    slider->NotifyWhenChangedInteractively(OnMessage("also told"));
    {
        Slider::ScBeginAndEndInteractiveChange const change(slider.get());
    }
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "also told", "cancel", "also told"));
    EXPECT_FALSE(slider->IsChangePending());
}

// Else they would hear of steps without a beginning, or wait for the end for ever.
TEST_F(UI_InteractiveControlViewTest, AListenerThatFailsKeepsBeginAndEndFromNobody)
{
    TraceRecorder const trace;
    slider->NotifyWhenChangedInteractively(
        Callback([](Message*) { throw std::runtime_error("no"); }));
    // Added after the listener that throws, so it hears something only if the exception does not
    // stop the round.
    std::vector<Message::ChangeMessage> heardByNext;
    slider->NotifyWhenChangedInteractively(
        Callback([&](Message* message) { heardByNext.push_back(message->GetChangeMessage()); }));
    slider->BeginInteractiveChange();
    slider->FinishInteractiveChange();
    {
        Slider::ScBeginAndEndInteractiveChange const cancelled(slider.get());
    }
    EXPECT_THAT(heardByNext,
        ElementsAre(Message::kBeginChange, Message::kFinishChange, Message::kBeginChange,
            Message::kCancelChange));
}

TEST_F(UI_InteractiveControlViewTest, TheNextChangeMayBeginWhileTheLastOneEnds)
{
    // Only the first finish starts another change; otherwise the second one would too, and the
    // change would never stop being pending.
    bool isFirst = true;
    slider->NotifyWhenChangedInteractively(Callback([&](Message* message) {
        if (message->GetChangeMessage() == Message::kFinishChange && std::exchange(isFirst, false))
            slider->BeginInteractiveChange();
    }));
    slider->BeginInteractiveChange();
    slider->FinishInteractiveChange();
    // The change begun inside the finish message must survive the rest of the first finish, so the
    // control may not clear its pending state after the listeners have run.
    EXPECT_TRUE(slider->IsChangePending());
    slider->FinishInteractiveChange();
    EXPECT_FALSE(slider->IsChangePending());
}

TEST_F(UI_InteractiveControlViewTest, AListenerMayTakeTheControlAway)
{
    slider->NotifyWhenChangedInteractively(Callback([&] { content->DeleteChildren(); }));
    slider->NotifyWhenChangedInteractively(OnMessage("also told"));
    // Gives up the fixture's pointer, so that the window's content is the owner. The listener
    // drops that too at \"begin\", and from then on the scope has to keep the control alive until
    // \"finish\" is told. Do not use shown after the block.
    Slider& shown = *std::exchange(slider, nullptr);
    {
        Slider::ScBeginAndEndInteractiveChange change(&shown);
        change.Finish();
    }
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "also told", "finish", "also told"));
}

TEST_F(UI_InteractiveControlViewTest, AStepTellsItsResultBeforeItsEndWhateverItsOwnerDoes)
{
    std::function<void()> answer;
    slider->NotifyWhenChanged(Callback([&] { answer(); }));
    slider->NotifyWhenChangedInteractively(Callback([&](Message*) { answer(); }));
    std::vector<std::string> const all{"begin", "changed", "continue", "finish"};
    // Each answer is tried at each of the four messages: do nothing, throw, or remove the control.
    std::function<void()> const answers[] = {
        [] {},
        [] { throw std::runtime_error("not now"); },
        [&] { content->ChildRemove(std::exchange(slider, nullptr)); },
    };
    for (std::size_t message = 0; message < all.size(); ++message) {
        for (auto const& each : answers) {
            SCOPED_TRACE(testing::Message() << all[message] << ", answer " << &each - answers);
            answer = [&] {
                // Answers once, right after the chosen message was noted: for message 1 that is
                // when heard holds \"begin\" and \"changed\". The test for slider matters once the
                // control has been removed.
                if (heard.size() == message + 1 && slider)
                    each();
            };
            // Keeps the control alive through its removal, so it can be checked and put back.
            boost::intrusive_ptr<Slider> const control = slider;
            control->ChangeInOneStep_([] { return true; });
            EXPECT_EQ(PopHeard(), all);
            EXPECT_FALSE(control->IsChangePending());
            // An empty slider means that the answer removed the control, so it goes back into the
            // content for the next round.
            if (!std::exchange(slider, control))
                content->ChildPushBack(control);
        }
    }
    answer = [] {};
    // A step that reports no change is cancelled, and nobody hears \"changed\".
    slider->ChangeInOneStep_([] { return false; });
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "cancel"));
}

TEST_F(UI_InteractiveControlViewTest, AChildsChangeBecomesItsOwn)
{
    platform::SetWinEventListener([&](DWORD event, HWND, LONG, LONG) {
        if (event == EVENT_OBJECT_CREATE + accessibility::kAccEventValueChange)
            heard.push_back("assistive programs");
    });
    Slider child;
    child.SetNeverDelete();
    for (auto const step : {Message::kBeginChange, Message::kContinueChange, Message::kFinishChange,
             Message::kBeginChange, Message::kCancelChange}) {
        // The child itself never begins a change. If listeners were given the child as the
        // control, the fixture would note \"nothing pending\"; so they see the slider, and
        // afterwards the message names the child again.
        Message message(step, Flags<unsigned char>(ui::kModKeyShift), child);
        slider->ForwardInteractiveControlMessageFromChild(&message);
        EXPECT_EQ(message.GetControl(), &child);
    }
    // The listener refers to this test's fixture and must not outlast it.
    platform::SetWinEventListener(nullptr);
    EXPECT_THAT(PopHeard(),
        ElementsAre(
            "begin", "continue", "finish", "changed", "assistive programs", "begin", "cancel"));
}

// An owner that disables the control when it hears of the end, say, also ends the editing of its
// field.
TEST_F(UI_InteractiveControlViewTest, AChangeBeginsAndEndsOnce)
{
    Slider child;
    child.SetNeverDelete();
    auto const forward = [&](auto step) {
        Message message(step, Flags<unsigned char>(), child);
        slider->ForwardInteractiveControlMessageFromChild(&message);
    };
    // Sends a cancel while the finish is still being told. That one, the second begin and the
    // cancel after the end must all go unheard.
    slider->NotifyWhenChangedInteractively(Callback([&](Message* message) {
        if (message->GetChangeMessage() == Message::kFinishChange)
            forward(Message::kCancelChange);
    }));
    for (auto const step : {Message::kBeginChange, Message::kBeginChange, Message::kFinishChange,
             Message::kCancelChange})
        forward(step);
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "finish", "changed"));
}

} // namespace zylui::controls
