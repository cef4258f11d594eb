/*
 * Drives a popup that offers a list of units and checks what its callbacks hear. The fixture hands
 * the popup its items and the place of its menu, and writes down "fill" when the items are asked
 * for and "chosen n" for the answer. A test gives the steps for the open menu first and clicks
 * afterwards, because the click is what opens it.
 */
#include "zylui/numbers/UI_UnitNumberPopup.h"

#include "support/ControlTest.h"

namespace zylui::controls {

namespace {

using ::testing::ElementsAre;

class UnitNumberPopupTest : public ControlTest {
protected:
    UnitNumberPopupTest()
    {
        popup->SetPrePopupCallback([this] {
            heard.push_back("fill");
            popup->GetListItems() = items;
        });
        popup->SetGetPopupMenuParamCallback([this](ui::UI_Node*& anchor, RectT<float>& rect) {
            anchor = content.get();
            rect = {100, 50, 60, 20};
        });
        popup->SetPopupCallback(
            [this](unsigned long item) { heard.push_back("chosen " + std::to_string(item)); });
    }

    void OpenAnd(std::vector<std::function<void()>> const& steps)
    {
        desk.Advance(200); // or the popup takes the click for one that closed it
        for (auto const& step : steps)
            desk.Later(step);
        Click(*popup);
    }

    // Copied into the popup at each opening, so a test may change them between two openings.
    std::vector<UTF16String> items{L"Millimetres", L"", L"Inches"};
    boost::intrusive_ptr<UI_UnitNumberPopup> popup =
        Show(new UI_UnitNumberPopup(100, 20), {20, 20, 20, 20});
};

} // namespace

TEST_F(UnitNumberPopupTest, TellsWhatWasChosen)
{
    // Items count from 1 and the empty one is passed over: the first Down marks 1, the second
    // marks 3. A menu left by Escape answers 0.
    auto const down = [&] { desk.Press(VK_DOWN); };
    OpenAnd({down, down, [&] { desk.Press(VK_RETURN); }});
    EXPECT_THAT(PopHeard(), ElementsAre("fill", "chosen 3"));
    OpenAnd({[&] { desk.Press(VK_ESCAPE); }});
    EXPECT_THAT(PopHeard(), ElementsAre("fill", "chosen 0"));

    // The anchor rectangle ends at 50 + 20 = 70, so a click at 80 meets the first item of a menu
    // that hangs below it.
    OpenAnd({[&] { desk.Click(OnScreen(*content, {110, 80})); }});
    EXPECT_THAT(PopHeard(), ElementsAre("fill", "chosen 1"))
        << "the menu lies where it was asked to";

    // Without items there is no answer, not even 0.
    items.clear();
    OpenAnd({});
    EXPECT_THAT(PopHeard(), ElementsAre("fill"));
}

TEST_F(UnitNumberPopupTest, LeavesTheWheelToOthers)
{
    int turns = 0;
    struct Field : ui::UI_SubView {
        explicit Field(int& count)
            : turns(count)
        {
        }
        bool UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event) override
        {
            turns += event.IsAction(ui::PointerEvent::kActionWheel);
            return true;
        }
        int& turns;
    };
    auto const field = Show(new Field(turns), {20, 60, 100, 20});
    content->ChildRemove(popup);
    field->ChildPushBack(popup);
    popup->UI_SetLocalRectF({80, 0, 20, 20});
    MoveTo(*popup, {5, 5});
    desk.Wheel(1);
    EXPECT_EQ(turns, 1);
}

TEST_F(UnitNumberPopupTest, MayBeRemovedWhileItsMenuIsOpen)
{
    // The fixture still holds the popup, so it outlives its removal, but Escape must no longer
    // bring "chosen 0".
    OpenAnd({[&] { content->ChildRemove(popup); }, [&] { desk.Press(VK_ESCAPE); }});
    EXPECT_THAT(PopHeard(), ElementsAre("fill"));
}

} // namespace zylui::controls
