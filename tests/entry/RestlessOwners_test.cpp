#include "support/FieldTest.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/UI_Dialog.h"
#include "zylui/entry/UI_HotTextEdit.h"
#include "zylui/numbers/UI_ComboSliderT.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_HotTextUnitNumber.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/KeyboardFocus.h"

#include <cmath>
#include <functional>
#include <random>

namespace zylui::controls {

namespace {

// What an owner does with the numbers that people type. Even ones suit everybody.
enum Manner { kStores, kRounds, kWritesBack, kRefuses, kManners };
constexpr char const* kManners_[] = {"stores", "rounds", "writes back", "refuses"};

int Round(int number) { return number + number % 2; }

// One field and its owner, who keeps the number by what he hears of it
struct Owner {
    boost::intrusive_ptr<UI_InteractiveControlView> control;
    ui::UI_Node* text = nullptr; // to click
    PointT<float> place;
    std::function<void(int)> set;
    std::function<int()> get;

    Manner manner = kStores;
    bool isLate = false; // he answers by a call
    bool answersSteps = false; // else results

    int stored = 10;
    int refused = -1;
    std::optional<int> typed{}; // as it showed last, and no result yet
    int results = 0; // since people did the last thing
    bool isOpen = false; // a change
    std::string heard{}, trouble{};

    void Answer(std::function<void()> const& answer) const
    {
        if (isLate)
            zylcore::threads::AsyncCallFromMainThread(answer);
        else
            answer();
    }
    void Correct()
    {
        int const number = get();
        if (manner == kRounds && number != Round(number))
            Answer([this] {
                set(Round(get()));
                if (!isOpen) // people are through, and he knows what he sets
                    stored = get();
            });
        else if (manner == kWritesBack)
            Answer([=] {
                if (get() == number)
                    set(number);
            });
    }
    void HearStep(UI_InteractiveControlChangedMessage const& message)
    {
        auto const change = message.GetChangeMessage();
        bool const begins = change == message.kBeginChange;
        if (begins == isOpen)
            trouble += begins ? "begins twice. " : "is no part of a change. ";
        isOpen = begins || change == message.kContinueChange;
        if (change == message.kContinueChange && answersSteps)
            Correct();
    }
    void HearResult()
    {
        ++results;
        int const result = get();
        heard += " told " + std::to_string(result);
        if (manner == kRefuses && result % 2) {
            refused = result;
            return Answer([this] { ui::UI_RestoreFocus(*control); });
        }
        if (result == stored && refused < 0)
            trouble += "is told again. ";
        stored = result;
        refused = -1;
        if (!answersSteps)
            Correct();
    }
};

} // namespace

// Owners who round, refuse or write back what people type, at once or by a call, in three windows.
// Whatever people do there, what shows is what the owner has stored, unless they type there just
// now. He hears of each result once, and each change ends.
//
// To go on for longer: --gtest_shuffle --gtest_random_seed=1 --gtest_repeat=100
class RestlessOwnersTest : public FieldTest {
protected:
    static constexpr std::size_t kInWindow = 3;

    int Pick(std::size_t below) { return static_cast<int>(random() % below); }

    template <class Control> Owner AddNumber(Control* control, PointT<float> place = {60, 10})
    {
        control->SetWantsKeyboardFocus(true);
        return {control, control, place, [=](int number) { control->SetValue(number); },
            [=] { return static_cast<int>(std::lround(control->GetValue())); }};
    }
    template <class Control, class Set, class Get>
    Owner AddText(Control* control, PointT<float> place, Set set, Get get)
    {
        control->SetWantsKeyboardFocus(true);
        return {control, control, place, [=](int number) { set(std::to_wstring(number)); },
            [=] {
                UTF16String const text = get();
                return text.empty() ? 0 : std::stoi(text);
            }};
    }
    Owner Make(int kind)
    {
        if (kind == 0) {
            auto const field = new UI_TextEdit;
            return AddText(
                field, {60, 10}, [=](auto const& text) { field->SetValue(text); },
                [=] { return field->GetValue(); });
        }
        if (kind == 1) {
            auto const hot = new UI_HotTextEdit;
            return AddText(
                hot, {5, 10}, [=](auto const& text) { hot->SetText(text.c_str(), true); },
                [=] { return hot->GetText(); });
        }
        if (kind < 4) {
            auto const popup = new UI_Popup(kPopupType_AllowCustom, /*isNumeric=*/kind == 3);
            popup->SetItems({L"100", L"200"});
            return AddText(
                popup, {60, 10}, [=](auto const& text) { popup->SetValueString(text, true); },
                [=] { return popup->GetValueString(); });
        }
        if (kind == 4)
            return AddNumber(new UI_NumberEdit);
        if (kind == 5)
            return AddNumber(new UI_UnitNumberEdit);
        if (kind == 6)
            return AddNumber(new UI_HotTextNumber, {5, 10});
        if (kind == 7)
            return AddNumber(new UI_HotTextUnitNumber, {5, 10});
        auto const combo = new UI_ComboSliderT<0>(kSliderPointsUp);
        combo->UI_SetLocalRectF({0, 0, 200, 24});
        combo->ShowEditBox();
        combo->SetExtent({0, 100000});
        Owner owner = AddNumber(combo);
        for (std::size_t i = 0; i < combo->ChildSize(); ++i) {
            if (dynamic_cast<UI_TextEdit*>(combo->ChildGet(i).get()))
                owner.text = combo->ChildGet(i).get();
        }
        owner.place = {5, 8};
        return owner;
    }
    static constexpr std::size_t kKinds = 9;

    void AddOwner(ui::UI_Container& parent, std::string& story)
    {
        int const kind = Pick(kKinds);
        owners.push_back(std::make_unique<Owner>(Make(kind)));
        Owner& owner = *owners.back();
        float const top = 10 + 30 * static_cast<float>((owners.size() - 1) % kInWindow);
        float const width = kind == 8 ? 200 : 120;
        owner.control->UI_SetLocalRectF({10, top, width, 24});
        owner.control->UI_Show(true);
        parent.ChildPushBack(owner.control);
        owner.set(owner.stored);
        owner.manner = static_cast<Manner>(Pick(kManners));
        owner.isLate = Pick(2);
        owner.answersSteps = Pick(2);
        owner.control->NotifyWhenChangedInteractively(
            Callback([&](UI_InteractiveControlChangedMessage* message) { owner.HearStep(*message); }));
        owner.control->NotifyWhenChanged(Callback([&] { owner.HearResult(); }));
        story += "\n  " + std::to_string(owners.size() - 1) + " is of kind " + std::to_string(kind)
            + ", whose owner " + kManners_[owner.manner] + (owner.isLate ? " late" : "")
            + (owner.answersSteps ? " each step" : " each result");
    }

    Owner* FindTyping()
    {
        for (auto const& owner : owners) {
            if (owner->control->UI_HasKeyboardFocus(/*leafOnly=*/false)
                && ui::UI_Node::UI_TextEditControlHasFocus())
                return owner.get();
        }
        return nullptr;
    }

    // Answers what people did.
    std::string Act()
    {
        int const deed = Pick(12);
        Owner* const typing = FindTyping();
        if (typing && deed < 4) {
            bool const isNew = Pick(3) == 0 || typing->get() > 999;
            if (isNew)
                desk.Press('A', {VK_CONTROL});
            wchar_t const digit = L"123456789"[Pick(9)];
            desk.Type({digit});
            desk.Run();
            typing->typed = typing->get();
            return std::string(isNew ? "type anew " : "type ") + char(digit);
        }
        bool const isPopup = typing && dynamic_cast<UI_Popup*>(typing->control.get());
        if (typing && deed == 4 && !isPopup) { // where people choose instead
            desk.Press(VK_UP);
            desk.Run();
            typing->typed = typing->get();
            return "Up";
        }
        if (deed == 5 && Pick(2)) {
            int const which = Pick(owners.size());
            Owner const& owner = *owners[std::size_t(which)];
            if (owner.manner == kRounds || owner.manner == kRefuses || owner.typed)
                return "do nothing"; // a step tells its result first
            MoveTo(*owner.text, owner.place);
            desk.Wheel(Pick(2) ? 1 : -1);
            return "wheel over " + std::to_string(which);
        }
        if (typing && deed < 8) {
            std::pair<char const*, int> const keys[] = {
                {"Enter", VK_RETURN}, {"Escape", VK_ESCAPE}, {"Tab", VK_TAB}};
            auto const& [name, key] = keys[Pick(3)];
            desk.Press(key);
            desk.Run();
            if (key == VK_ESCAPE && typing->results > 0)
                typing->trouble += "Escape tells a result. ";
            if (key == VK_ESCAPE)
                typing->typed.reset();
            return name;
        }
        if (deed == 8 && Pick(3) == 0)
            return ClosePalette();
        if (deed == 8) {
            desk.Advance(1000);
            int const which = Pick(3);
            ui::OS_Window* const windows[] = {&window, &*inspector, palette.get()};
            windows[which]->UI_Activate();
            return "go to window " + std::to_string(which);
        }
        desk.Advance(1000); // or clicks would count as double
        if (deed == 9) {
            int const which = Pick(2);
            desk.Click(which ? POINT{490, 380} : POINT{390, 290});
            return "click elsewhere";
        }
        int const which = Pick(owners.size());
        Owner const& owner = *owners[std::size_t(which)];
        Click(*owner.text, owner.place);
        return "click " + std::to_string(which);
    }

    // Its owner hides it, and shows what he has stored when it opens again.
    std::string ClosePalette()
    {
        isClosing = true; // else Escape leaves it open
        PostMessageW(palette->GetPlatformWindow(), WM_CLOSE, 0, 0);
        desk.Run();
        isClosing = false;
        EXPECT_FALSE(palette->UI_IsShown());
        for (std::size_t i = 2 * kInWindow; i < owners.size(); ++i) {
            owners[i]->set(owners[i]->stored);
            if (owners[i]->refused >= 0)
                owners[i]->typed.reset();
        }
        palette->UI_Show(true);
        return "close the palette and open it again";
    }

    void Check(std::string& story)
    {
        for (std::size_t i = 0; i < owners.size(); ++i) {
            if (!owners[i]->heard.empty())
                story += " (" + std::to_string(i) + std::exchange(owners[i]->heard, {}) + ")";
        }
        Owner* const typing = FindTyping();
        for (std::size_t i = 0; i < owners.size(); ++i) {
            Owner& owner = *owners[i];
            if (owner.results > 1 && owner.refused < 0)
                owner.trouble += "tells " + std::to_string(owner.results) + " results. ";
            owner.results = 0;
            if (&owner != typing && owner.typed) {
                int const typed = *std::exchange(owner.typed, std::nullopt);
                if (typed != owner.stored && Round(typed) != owner.stored)
                    owner.trouble += "has lost " + std::to_string(typed) + ". ";
            }
            if (&owner != typing && owner.isOpen)
                owner.trouble += "has no end. ";
            if (&owner != typing && owner.get() != owner.stored)
                owner.trouble += "shows " + std::to_string(owner.get()) + " and not "
                    + std::to_string(owner.stored) + ". ";
            EXPECT_EQ(owner.trouble, "") << "of " << i << story;
            owner.trouble.clear();
        }
    }

    void Live(unsigned round)
    {
        constexpr int kDeeds = 25;

        random.seed(round);
        std::string story = "\nRound " + std::to_string(round);
        inspector.emplace(RectT<Long32>{500, 0, 300, 200});
        auto const inInspector = ShowContent(*inspector, {300, 200});
        palette = new ui::UI_Dialog(manager.GetOSDrawSupplier(), L"", {500, 300}, {300, 200},
            /*resizable=*/false, content.get(), /*center=*/false);
        palette->SetTextEditReturnClosesDialog(false);
        palette->SetPostCloseCallback(
            Callback([this](ui::UI_DialogViewContainer::Response response) {
                if (response != ui::UI_DialogViewContainer::kResponseCancel || !isClosing)
                    return true;
                palette->UI_Show(false);
                return true;
            }));
        palette->UI_Show(true);
        for (ui::UI_Container* const parent : {static_cast<ui::UI_Container*>(content.get()),
                 static_cast<ui::UI_Container*>(inInspector.get()),
                 static_cast<ui::UI_Container*>(palette->GetViewContainer().get())}) {
            for (std::size_t i = 0; i < kInWindow; ++i)
                AddOwner(*parent, story);
        }
        desk.Run();
        for (int i = 0; i < kDeeds && !HasFailure(); ++i) {
            story += "\n" + Act();
            desk.Run();
            Check(story);
        }
        story += "\nclose all";
        PostMessageW(palette->GetPlatformWindow(), WM_CLOSE, 0, 0);
        PostMessageW(inspector->GetPlatformWindow(), WM_CLOSE, 0, 0);
        desk.Run();
        content->DeleteChildren();
        inInspector->DeleteChildren();
        palette->GetViewContainer()->DeleteChildren();
        desk.Run();
        for (auto const& owner : owners)
            EXPECT_FALSE(owner->isOpen) << &owner - owners.data() << story;
        palette.reset();
        inspector.reset();
        owners.clear();
        desk.Run();
    }

    std::mt19937 random;
    std::optional<ui::TestWindow> inspector;
    boost::intrusive_ptr<ui::UI_Dialog> palette;
    bool isClosing = false;
    std::vector<std::unique_ptr<Owner>> owners;
};

TEST_F(RestlessOwnersTest, StoreWhatPeopleSee)
{
    constexpr unsigned kRounds = 50;
    int const seed = GTEST_FLAG_GET(shuffle) ? testing::UnitTest::GetInstance()->random_seed() : 0;
    for (unsigned i = 0; i < kRounds && !HasFailure(); ++i)
        Live(unsigned(seed) * kRounds + i);
}

} // namespace zylui::controls
