/*
 * The same random session is played twice on a control, once left in peace and once with the owner
 * refreshing it between the steps, and both must end alike. Check runs the pairs and writes the
 * story of a failure. Live builds the control through its factory in kControls, queues the deeds
 * with desk.Later and lets the message loop carry them out. Act draws from one random generator
 * and Disturb from another. mIsHeld follows the mouse button across the steps and must be false
 * again when a life ends.
 */
#include "examples/shared/Host.h"
#include "support/DropArea.h"
#include "support/RandomSeed.h"
#include "support/RefreshTest.h"
#include "zylcore/threads/Threads.h"
#include "zylui/numbers/UI_AnglePicker.h"
#include "zylui/numbers/UI_HotTextNumber.h"

#include <random>

namespace zylui::controls {

// Somebody presses, drags, types and turns the wheel without any aim, while the owner shows all
// again, as by a timer. People get what they would get from an owner who rests.
class RestlessOwnerTest;

// The factory is a plain function pointer, so the lambdas in kControls cannot capture anything and
// get the fixture as an argument. It is called anew for each life.
struct RestlessControl {
    char const* name;
    Refreshed (*make)(RestlessOwnerTest& test);
    bool hasRows = false; // to click with Control and Shift, and to drag

    // Lets the test library print the parameter by its name instead of its bytes.
    friend std::ostream& operator<<(std::ostream& stream, RestlessControl const& control)
    {
        return stream << control.name;
    }
};

class RestlessOwnerTest : public RefreshTest, public testing::WithParamInterface<RestlessControl> {
public:
    using Self = RestlessOwnerTest;

    // Public because the instantiation at the end reads it from outside the class.
    static std::vector<RestlessControl> const kControls;

protected:
    struct Habits {
        bool disturbs; // disables and hides, too
    };

    void Check(Habits const& habits)
    {
        constexpr int kRounds = 10;
        // Each seed gets a block of ten rounds of its own: 3 gives 30 to 39.
        unsigned const first = GetRandomSeed() * kRounds;
        for (unsigned round = first; round < first + kRounds; ++round) {
            Life const rested = Live(round, habits, /*isRestless=*/false);
            Life const restless = Live(round, habits, /*isRestless=*/true);
            // Only the last state counts. On the way the two lives may differ, which is told in
            // the story but is no failure by itself.
            if (rested.back().seen == restless.back().seen)
                continue;
            std::string story;
            // One index serves both lives, because each has a step for each of its 12 deeds and
            // one for the end.
            for (std::size_t i = 0; i < rested.size(); ++i) {
                story += "\n" + restless[i].deed + ":  " + restless[i].seen;
                if (rested[i].seen != restless[i].seen)
                    story += "  instead of  " + rested[i].seen;
            }
            ADD_FAILURE() << "Round " << round << story;
        }
    }

private:
    struct Step {
        std::string deed, seen;
    };
    using Life = std::vector<Step>;

    static int Pick(std::mt19937& random, std::size_t count)
    {
        return static_cast<int>(random() % count);
    }

    void PressButton()
    {
        // A button that is already down cannot go down again, so then this merely lets go. Either
        // way it is up afterwards.
        if (!std::exchange(mIsHeld, false))
            desk.Hold(VK_LBUTTON);
        desk.Release(VK_LBUTTON);
    }

    // What people do with rows
    std::string ActOnRow(std::mt19937& hands, ui::UI_Node const& control)
    {
        auto const size = control.UI_GetLocalRectF(false).GetSize();
        int const x = Pick(hands, std::size_t(size.x));
        int const y = Pick(hands, std::size_t(size.y));
        // 0 is a double click, 1 and 2 are clicks with Control and Shift, 3 is a drag, 4 selects
        // all and 5 is Page Up.
        int const way = Pick(hands, 6);
        if (way == 4) {
            desk.Press('A', {VK_CONTROL});
            return "select all";
        }
        if (way == 5) {
            bool const withShift = x % 2;
            withShift ? desk.Press(VK_PRIOR, {VK_SHIFT}) : desk.Press(VK_PRIOR);
            return withShift ? "Shift+Page Up" : "Page Up";
        }
        std::string const place = " at " + std::to_string(x) + ", " + std::to_string(y);
        MoveTo(*content, {static_cast<float>(x), static_cast<float>(y)});
        // The first half of the double click. The second is the PressButton below, which all three
        // kinds of click share.
        if (way == 0)
            PressButton();
        if (way == 3) {
            // The button stays down after the drag, and later calls of Act move, wait or let go.
            if (!std::exchange(mIsHeld, true))
                desk.Hold(VK_LBUTTON);
            int const toX = Pick(hands, 2) ? x : Pick(hands, std::size_t(size.x)); // or columns
            int const toY = Pick(hands, std::size_t(size.y));
            MoveTo(*content, {static_cast<float>(toX), static_cast<float>(toY)});
            return "drag" + place + " to " + std::to_string(toX) + ", " + std::to_string(toY);
        }
        int const key = way == 1 ? VK_CONTROL : VK_SHIFT;
        if (way != 0)
            desk.Hold(key);
        PressButton();
        if (way != 0)
            desk.Release(key);
        // Ways 3 to 5 have returned by now, so the index is in range.
        constexpr char const* kNames[] = {"double click", "Control+click", "Shift+click"};
        return kNames[way] + place;
    }

    std::string Act(std::mt19937& hands, ui::UI_Node const& control)
    {
        constexpr struct {
            char const* name;
            int key;
        } kKeys[] = {{"Tab", VK_TAB}, {"Down", VK_DOWN}, {"Up", VK_UP}, {"Left", VK_LEFT},
            {"Right", VK_RIGHT}, {"Home", VK_HOME}, {"End", VK_END}, {"Page Down", VK_NEXT},
            {"Enter", VK_RETURN}, {"Escape", VK_ESCAPE}, {"Space", VK_SPACE}, {"Back", VK_BACK},
            {"Delete", VK_DELETE}};

        bool const holdsRow = GetParam().hasRows && mIsHeld; // moves it, waits or lets go
        if (GetParam().hasRows && !holdsRow && Pick(hands, 4) == 0)
            return ActOnRow(hands, control);
        // Deeds 8 to 11 type or press keys, so the limit of 8 leaves them out while a row is held.
        int const deed = holdsRow ? Pick(hands, 8) : Pick(hands, 12);
        auto const size = control.UI_GetLocalRectF(false).GetSize();
        // Points may lie up to 4 beyond the control. One in twelve goes 200 further down, where
        // Live puts the next field, so a click can land there instead.
        int const x = Pick(hands, std::size_t(size.x) + 5);
        int const y = Pick(hands, std::size_t(size.y) + 5) + (Pick(hands, 12) ? 0 : 200);
        // One number serves as the direction of the wheel, the time, the letter or the key,
        // whichever the deed needs.
        int const choice = Pick(hands, 1000);
        std::string const place = std::to_string(x) + ", " + std::to_string(y);
        PointT<float> const point(static_cast<float>(x), static_cast<float>(y));
        if (deed < 2) {
            MoveTo(*content, point);
            return "move to " + place;
        }
        if (deed < 4) {
            MoveTo(*content, point);
            PressButton();
            return "click at " + place;
        }
        if (deed < 6) {
            mIsHeld = !mIsHeld;
            mIsHeld ? desk.Hold(VK_LBUTTON) : desk.Release(VK_LBUTTON);
            return mIsHeld ? "hold" : "let go";
        }
        // While a row is held, this deed becomes a wait instead.
        if (deed == 6 && !holdsRow) {
            desk.Wheel(choice % 2 ? 1 : -1);
            return "wheel";
        }
        if (deed == 6 || deed == 7) {
            // Mixes short and long pauses: 701 is odd and waits 20, while 700 waits 700.
            int const time = choice % 2 ? 20 : choice;
            desk.Advance(time);
            return "wait " + std::to_string(time);
        }
        if (deed == 8 || deed == 9) {
            wchar_t const letter = L"4250+ABM"[choice % 8];
            if (GetParam().hasRows) // it leads on from the first of several that people picked,
                desk.Press(VK_HOME); // which the owner selects again in another order
            desk.Type({letter});
            return std::string("type ") + static_cast<char>(letter);
        }
        // There are 13 keys, so 14 picks the second, Down, and adds Shift because it is divisible
        // by 7.
        auto const& [name, key] = kKeys[std::size_t(choice) % std::size(kKeys)];
        bool const withShift = choice % 7 == 0;
        withShift ? desk.Press(key, {VK_SHIFT}) : desk.Press(key);
        return std::string(withShift ? "Shift+" : "") + name;
    }

    // The owner comes by himself, and not in answer to people.
    std::string Disturb(std::mt19937& moods, Refreshed const& shown, Habits const& habits)
    {
        // With the button down in a text field, people may be in the middle of selecting, so the
        // owner keeps still.
        bool const maySelectText = mIsHeld && ui::UI_Node::UI_TextEditControlHasFocus();
        if (maySelectText || Pick(moods, 2))
            return {};
        enum { kOnlyFills, kDisables, kHides };
        // Without the habit nothing is drawn here and the owner just fills. With it, a control
        // that is disabled or hidden is filled in half of the cases.
        int const way = habits.disturbs ? Pick(moods, 3) : kOnlyFills;
        bool const fills = way == kOnlyFills || Pick(moods, 2);
        // Runs later, when this method may have returned, so the lambda copies what it uses. That
        // includes the object behind the reference shown.
        zylcore::threads::AsyncCallFromMainThread([=] {
            auto& view = static_cast<ui::UI_SubView&>(*shown.control);
            if (way == kDisables)
                view.UI_SetDisabled(true);
            if (way == kHides)
                view.UI_Show(false);
            // Comes after disabling or hiding and before the way back, so the refresh meets the
            // control in that state, and people find it usable again afterwards.
            if (fills)
                shown.refresh();
            if (way == kDisables)
                view.UI_SetDisabled(false);
            if (way == kHides)
                view.UI_Show(true);
        });
        constexpr char const* kNames[] = {"", "disabled", "hidden"};
        // A mere refresh gives " [ filled]", and hiding without one gives " [hidden]".
        return std::string(" [") + kNames[way] + (fills ? " filled]" : "]");
    }

    Life Live(unsigned round, Habits const& habits, bool isRestless)
    {
        constexpr int kSteps = 12;

        // All lives of a test share the fixture, so the pointer is taken far off and time passes
        // before a new life begins.
        desk.MoveTo({1900, 1000});
        desk.Advance(1000);
        // Disturb runs in just one of the two lives. If it drew from the same generator as Act,
        // its draws would shift the deeds that follow, and the lives could not be compared.
        std::mt19937 hands(round), moods(round);
        DropArea const dropArea{window};
        Refreshed const shown = GetParam().make(*this);
        auto const next = Show(new UI_TextEdit, {0, 200, 120, 20});
        Life life;
        for (int i = 0; i < kSteps; ++i) {
            // Nothing happens yet. The deeds wait for RunMessageLoop below, which runs while the
            // locals they refer to still exist.
            desk.Later([&] {
                // A drag may run later steps before Act returns. They add to the vector, which may
                // move its elements, so the step is kept as an index and not as a reference.
                std::size_t const step = life.size();
                life.emplace_back();
                std::string const deed = Act(hands, *shown.control); // others follow in a drag
                // Disturb may have added its note to this step during a drag, so the deed goes in
                // front of it.
                life[step].deed.insert(0, deed);
            });
            desk.Later([&] {
                // Read before the owner acts, so that the step tells what people did and not what
                // the coming refresh does.
                life.back().seen = shown.tell();
                if (isRestless)
                    life.back().deed += Disturb(moods, shown, habits);
            });
        }
        desk.Later([&] {
            if (std::exchange(mIsHeld, false))
                desk.Release(VK_LBUTTON);
        });
        desk.Later([this] { desk.Press(VK_TAB); }); // ends what they type
        // Queued last, because it ends the message loop and whatever came after it might not run.
        desk.Later([] { PostQuitMessage(0); });
        host::RunMessageLoop();
        life.push_back({"in the end", shown.tell()});

        // Both are made anew in each life, so the old ones must go before the next begins.
        content->ChildRemove(shown.control);
        content->ChildRemove(next);
        return life;
    }

    bool mIsHeld = false;
};

TEST_P(RestlessOwnerTest, TakesNothingFromPeople)
{
    Check({/*disturbs=*/false});
}

TEST_P(RestlessOwnerTest, TakesNothingFromPeopleThoughHeDisturbsThem)
{
    Check({/*disturbs=*/true});
}

// The names become part of the test names, so they must differ and consist of letters, digits or
// underscores. A last true marks a control with rows, for which Act also turns to ActOnRow.
std::vector<RestlessControl> const RestlessOwnerTest::kControls = {
    {"Text", [](Self& test) { return test.MakeField(new UI_TextEdit, UTF16String(L"35")); }},
    {"NewText", [](Self& test) { return test.MakeField(new UI_TextEdit, UTF16String()); }},
    {"Number", [](Self& test) { return test.MakeField(new UI_UnitNumberEdit, 35.0); }},
    {"PopupOfTexts",
        [](Self& test) {
            return test.MakePopup(new UI_Popup(kPopupType_AllowCustom, /*isNumeric=*/false));
        }},
    {"PopupOfNumbers",
        [](Self& test) {
            return test.MakePopup(new UI_Popup(kPopupType_AllowCustom, /*isNumeric=*/true));
        }},
    {"SearchablePopup",
        [](Self& test) {
            return test.MakePopup(
                new UI_Popup(kPopupType_ExclusiveAndSearchable, /*isNumeric=*/false));
        }},
    {"PopupList", [](Self& test) { return test.MakePopup(new UI_PopupListBox(120, 100)); }},
    {"DrawnMenu",
        [](Self& test) {
            auto* const popup = new UI_Popup;
            popup->SetShouldUseCustomDrawnMenu(true);
            return test.MakePopup(popup);
        }},
    {"SearchBox", [](Self& test) { return test.MakeSearchBox(); }},
    {"Slider", [](Self& test) { return test.MakeNumber(NewSlider()); }},
    {"Dial", [](Self& test) { return test.MakeNumber(new UI_AnglePicker, 80); }},
    {"HotText", [](Self& test) { return test.MakeNumber(new UI_HotTextNumber); }},
    {"Tree", [](Self& test) { return test.MakeTree(); }, true},
    {"TreeWithColumnsToSort", [](Self& test) { return test.MakeTree(RefreshedTree::kToSort); },
        true},
    {"TreeWithoutTexts", [](Self& test) { return test.MakeTree(RefreshedTree::kNoTexts); }, true},
    {"Grid", [](Self& test) { return test.MakeGrid(); }, true},
    {"List", [](Self& test) { return test.MakeList(/*showsBoxes=*/false); }, true},
    {"ListWithBoxes", [](Self& test) { return test.MakeList(/*showsBoxes=*/true); }, true},
    {"LongList", [](Self& test) { return test.MakeList(/*showsBoxes=*/false, 300); }, true},
};

// The name of the control ends that of the test, as in
// Controls/RestlessOwnerTest.TakesNothingFromPeople/Dial.
INSTANTIATE_TEST_SUITE_P(Controls, RestlessOwnerTest,
    testing::ValuesIn(RestlessOwnerTest::kControls),
    [](auto const& control) { return std::string(control.param.name); });

} // namespace zylui::controls
