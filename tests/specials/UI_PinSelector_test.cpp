#include "zylui/specials/UI_PinSelector.h"

#include "support/ControlTest.h"
#include "zylcore/text/Convert.h"

#include <stdexcept>

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

class PinSelectorTest : public ControlTest {
protected:
    // The parent writes down which presses reach it.
    class Panel : public ui::HeardView {
    public:
        using HeardView::HeardView;

    private:
        bool UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event) override
        {
            if (event.IsAction(ui::PointerEvent::kActionDown))
                Write("pressed");
            return false;
        }
    };

    boost::intrusive_ptr<UI_PinSelector> AddSelector(PinSelectorType type)
    {
        boost::intrusive_ptr<UI_PinSelector> const selector(new UI_PinSelector(type));
        selector->UI_SetLocalRectF({10, 10, 19, 19});
        selector->UI_Show(true);
        panel->ChildPushBack(selector);
        selector->SetSelectionChangedCallback(
            [this](PinSelectorValueType value) { heard.push_back(std::to_string(value)); });
        return selector;
    }

    boost::intrusive_ptr<Panel> panel = Show(new Panel("panel", heard), {0, 0, 100, 100});
};

TEST_F(PinSelectorTest, PressesTakeTheNearestPin)
{
    struct {
        PointT<float> place;
        char const *ofNine, *ofFour;
    } const cases[] = {
        {{0, 0}, "0", "0"},
        {{12, 3}, "1", "1"},
        {{6, 2}, "0", "0"}, // in the middle between two of nine
        {{9, 10}, "4", "2"},
        {{18, 18}, "8", "3"},
    };
    auto const four = AddSelector(kFourPins);
    auto const nine = AddSelector(kNinePins);
    for (float const scale : {1.f, 1.5f, 2.f}) {
        SetScale(*panel, scale);
        for (auto const& each : cases) {
            nine->UI_Show(true);
            Click(*nine, each.place);
            EXPECT_THAT(PopHeard(), ElementsAre(each.ofNine, "pressed"));
            nine->UI_Show(false);
            Click(*four, each.place);
            EXPECT_THAT(PopHeard(), ElementsAre(each.ofFour, "pressed"));
        }
    }
}

TEST_F(PinSelectorTest, ArrowKeysGoFromPinToPin)
{
    struct {
        int key;
        char const *ofNine, *ofFour; // as it is read aloud
    } const steps[] = {
        {VK_LEFT, "Top left", "Top left"}, // the first one
        {VK_UP, "Top left", "Top left"},
        {VK_RIGHT, "Top", "Top right"},
        {VK_DOWN, "Center", "Bottom right"},
        {VK_RIGHT, "Right", "Bottom right"},
        {VK_DOWN, "Bottom right", "Bottom right"},
        {VK_LEFT, "Bottom", "Bottom left"},
    };
    for (PinSelectorType const type : {kNinePins, kFourPins}) {
        auto const selector = AddSelector(type);
        selector->SetWantsKeyboardFocus(true);
        auto const before = GetPicture();
        desk.Press(VK_TAB);
        EXPECT_NE(GetPicture(), before);
        for (auto const& step : steps) {
            PinSelectorValueType const old = selector->GetSelection();
            desk.Press(step.key);
            UTF16String value;
            selector->Acc_GetValue(value);
            EXPECT_EQ(
                zylcore::utility::UTF16to8(value), type == kNinePins ? step.ofNine : step.ofFour);
            EXPECT_EQ(PopHeard().size(), old == selector->GetSelection() ? 0u : 1u);
        }
        panel->ChildRemove(selector);
    }
}

TEST_F(PinSelectorTest, ShowsWhatIsChosen)
{
    auto const selector = AddSelector(kNinePins);
    EXPECT_EQ(selector->GetSelection(), kNoneOfNinePins);
    auto const empty = GetPicture();
    selector->SetSelection(selector->ConvertToValueType(4));
    auto const chosen = GetPicture();
    EXPECT_NE(chosen, empty);

    EXPECT_THROW(selector->SetSelection(selector->ConvertToValueType(10)), std::out_of_range);
    EXPECT_EQ(selector->GetSelection(), 4);
    EXPECT_EQ(GetPicture(), chosen);

    selector->SetValueUnknown();
    EXPECT_EQ(selector->GetSelection(), kNoneOfNinePins);
    EXPECT_EQ(GetPicture(), empty);
    EXPECT_THAT(PopHeard(), IsEmpty());

    selector->SetDisabled(true);
    Click(*selector);
    EXPECT_THAT(PopHeard(), ElementsAre("pressed"));
    EXPECT_EQ(selector->GetSelection(), kNoneOfNinePins);
}

TEST_F(PinSelectorTest, OwnersMayRemoveItFromAPressOrNotListen)
{
    auto selector = AddSelector(kNinePins);
    selector->SetSelectionChangedCallback({});
    Click(*selector, {2, 2});
    EXPECT_EQ(selector->GetSelection(), 0);

    selector->SetSelectionChangedCallback([&](PinSelectorValueType) {
        selector->SetSelectionChangedCallback({});
        panel->ChildRemove(selector);
        selector = nullptr;
    });
    Click(*selector);
    EXPECT_EQ(selector, nullptr);
}

// By which a host goes to the next picture, say
TEST_F(PinSelectorTest, LeavesShortcutsWithArrowsToOthersAndTellsTheSameFunction)
{
    auto const selector = AddSelector(kNinePins);
    std::vector<int> counts;
    selector->SetSelectionChangedCallback(
        [&counts, count = 0](PinSelectorValueType) mutable { counts.push_back(++count); });
    Click(*selector, {2, 2});
    Click(*selector, {9, 2});
    EXPECT_THAT(counts, ElementsAre(1, 2));
    selector->SetWantsKeyboardFocus(true);
    selector->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Press(VK_RIGHT, {VK_CONTROL});
    EXPECT_THAT(counts, ElementsAre(1, 2));
}

} // namespace zylui::controls
