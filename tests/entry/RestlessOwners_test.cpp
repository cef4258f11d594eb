/*
 * Puts number and text fields through seeded random sessions of typing, clicks, wheel turns and
 * window changes, and holds what they show against a small model. In the first test nine fields
 * stand in three windows, and their Owners hear the messages, answer in their manner and write
 * complaints into a string that has to be empty after a deed. The second test sets such fields
 * over two documents, which keep the numbers their clips received beside those they ought to have.
 * The event loop runs between a deed and its check. The story of the session is printed with a
 * failure.
 */
#include "support/DocumentWindow.h"
#include "support/FieldTest.h"
#include "support/RandomSeed.h"
#include "zylcore/threads/Threads.h"
#include "zylui/dialogs/UI_Dialog.h"
#include "zylui/entry/UI_HotTextEdit.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/numbers/UI_ComboSliderT.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_HotTextUnitNumber.h"
#include "zylui/numbers/UI_SliderHotTextNumber.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/KeyboardFocus.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <optional>
#include <random>
#include <set>

namespace zylui::controls {

namespace {

// What an owner does with the numbers that people type. Even ones suit everybody.
enum Manner { kStores, kRounds, kWritesBack, kRefuses, kManners };
constexpr char const* kMannerNames[] = {"stores", "rounds", "writes back", "refuses"};

// Goes from an odd number to the even one farther from zero: 7 becomes 8, and -3 becomes -4, as -3
// % 2 is -1. An even number stays, so rounding twice does no more than rounding once.
int Round(int number)
{
    return number + number % 2;
}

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

    // Even, so that neither a rounding nor a refusing owner objects to what he starts with.
    int stored = 10;
    // Stays set from a refusal to the next result he accepts. In between, the stored number may be
    // told again and a deed may bring several results.
    bool hasRefused = false;
    std::optional<int> typed{}; // as it showed last, and no result yet
    int results = 0; // since people did the last thing
    bool isOpen = false; // a change
    std::string heard{}, trouble{};

    // A late answer runs after the message has been handled, and its closure points to this Owner.
    // He therefore has to keep his address, and to live until the event loop has run what is
    // waiting.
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
        if (manner == kRounds && number != Round(number)) {
            // Reads the field anew, since a late answer may find more than was there at first: 13
            // may have become 135 by then, which gives 136. While a change is open, stored waits
            // for the result.
            Answer([this] {
                set(Round(get()));
                if (!isOpen) // people are through, and he knows what he sets
                    stored = get();
            });
        } else if (manner == kWritesBack) {
            // Writes back only what still shows. If 12 was heard and people have made it 123
            // before a late answer comes, setting 12 would take their last digit away.
            Answer([=] {
                if (get() == number)
                    set(number);
            });
        }
    }
    void HearStep(UI_InteractiveControlChangedMessage const& message)
    {
        auto const change = message.GetChangeMessage();
        bool const begins = change == message.kBeginChange;
        bool const isStep = change == message.kContinueChange;
        // One comparison finds both disorders: a beginning while a change is open, and a step or
        // an end while none is. A message that is neither beginning nor step closes the change.
        if (begins == isOpen)
            trouble += begins ? "begins twice. " : "is no part of a change. ";
        isOpen = begins || isStep;
        if (isStep && answersSteps)
            Correct();
    }
    void HearResult()
    {
        ++results;
        int const result = get();
        heard += " told " + std::to_string(result);
        // An odd result leaves stored as it was and sends the focus back to the field. People may
        // then type another number, or give up and have the old one again.
        if (manner == kRefuses && result % 2) {
            hasRefused = true;
            typed.reset(); // who leaves it as it is takes it back
            return Answer([this] { ui::UI_RestoreFocus(*control); });
        }
        if (result == stored && !hasRefused)
            trouble += "is told again. ";
        // Has to come before Correct(). An owner who rounds at once makes 13 into 14 there and
        // stores the 14, which a later assignment would turn back into 13.
        stored = result;
        hasRefused = false;
        if (!answersSteps)
            Correct();
    }

    // Once people have done something, and are typing here or elsewhere
    void Check(bool isTyping)
    {
        // Counts what came since the last check. The count starts anew even while people are
        // typing, though the comparisons further down wait until they have left the field.
        if (results > 1 && !hasRefused)
            trouble += "tells " + std::to_string(results) + " results. ";
        results = 0;
        if (isTyping)
            return;
        // Takes the typed number out, so that it is judged once. Where none is waiting, stored
        // stands in for it and the next test passes.
        int const last = std::exchange(typed, std::nullopt).value_or(stored);
        // A typed number may be stored as it is or rounded. After 13, both 13 and 14 will do,
        // while 10 means that the typing was lost.
        if (last != stored && Round(last) != stored)
            trouble += "has lost " + std::to_string(last) + ". ";
        if (isOpen)
            trouble += "has no end. ";
        if (get() != stored)
            trouble += "shows " + std::to_string(get()) + " and not " + std::to_string(stored);
    }
};

} // namespace

// Owners who round, refuse or write back what people type, at once or by a call, in three windows.
// Whatever people do there, what shows is what the owner has stored, unless they type there just
// now. He hears of each result once, and each change ends.
class RestlessOwnersTest : public FieldTest {
protected:
    // Make() names kinds 0 to 8, and its default case takes 9. A new kind needs a case there and a
    // higher number here.
    static constexpr int kKinds = 10;
    static constexpr std::size_t kInWindow = 3;

    // Gives a number from 0 to below - 1. It must not be called with 0, which would divide by
    // zero.
    int Pick(std::size_t below) { return static_cast<int>(random() % below); }

    // Hides the type of the control behind two functions. They hold a bare pointer, which is good
    // as long as the Owner's own reference keeps the control. Rounding makes a whole number of
    // what the control returns, to be compared with stored.
    template <class Control> static Owner OfNumber(Control* control, PointT<float> place = {60, 10})
    {
        return {control, control, place, [=](int number) { control->SetValue(number); },
            [=] { return static_cast<int>(std::lround(control->GetValue())); }};
    }
    template <class Control, class Set, class Get>
    static Owner OfText(Control* control, PointT<float> place, Set set, Get get)
    {
        return {control, control, place, [=](int number) { set(std::to_wstring(number)); },
            [=] {
                // An empty field counts as 0, because std::stoi throws when it finds no digits.
                UTF16String const text = get();
                return text.empty() ? 0 : std::stoi(text);
            }};
    }
    static Owner Make(int kind)
    {
        constexpr PointT<float> kHotText(5, 10);

        switch (kind) {
        case 0: {
            auto const field = new UI_TextEdit;
            return OfText(
                field, {60, 10},
                [=](auto const& text) {
                    // The inspector test can put the same control into the unknown state by
                    // SetValueUnknown(), so the setter ends that state before it gives the text.
                    field->SetValueKnown();
                    field->SetValue(text);
                },
                [=] { return field->GetValue(); });
        }
        case 1: {
            auto const hot = new UI_HotTextEdit;
            return OfText(
                hot, kHotText, [=](auto const& text) { hot->SetText(text.c_str(), true); },
                [=] { return hot->GetText(); });
        }
        case 2:
        case 3: {
            auto const popup = new UI_Popup(kPopupType_AllowCustom, /*isNumeric=*/kind == 3);
            popup->SetItems({L"100", L"200"});
            return OfText(
                popup, {60, 10}, [=](auto const& text) { popup->SetValueString(text, true); },
                [=] { return popup->GetValueString(); });
        }
        case 4:
            return OfNumber(new UI_NumberEdit);
        case 5:
            return OfNumber(new UI_UnitNumberEdit);
        case 6:
            return OfNumber(new UI_HotTextNumber, kHotText);
        case 7:
            return OfNumber(new UI_HotTextUnitNumber, kHotText);
        case 8: {
            auto const slider = new UI_SliderHotTextNumber;
            slider->Init();
            slider->GetHotTextNumber()->SetIncrement(1);
            slider->SetExtent({0, 100000});
            Owner owner = OfNumber(slider, {4, 8});
            // Messages come from the slider, but people click its number, so the place counts from
            // the corner of the hot text.
            owner.text = slider->GetHotTextNumber().get();
            return owner;
        }
        default: {
            auto const combo = new UI_ComboSliderT<0>(kSliderPointsUp);
            combo->UI_SetLocalRectF({0, 0, 120, 24});
            combo->ShowEditBox();
            combo->SetExtent({0, 100000});
            Owner owner = OfNumber(combo, {5, 8});
            // The edit box is one of the combo's children and is found by its type. Until then
            // text is the combo itself, as OfNumber() has set it.
            for (std::size_t i = 0; i < combo->ChildSize(); ++i) {
                if (dynamic_cast<UI_TextEdit*>(combo->ChildGet(i).get()))
                    owner.text = combo->ChildGet(i).get();
            }
            return owner;
        }
        }
    }

    void AddOwner(ui::UI_Container& parent)
    {
        int const kind = Pick(kKinds);
        std::size_t const index = owners.size();
        // The callbacks below keep a reference to this Owner. The vector moves its pointers when
        // it grows, but the Owner behind a unique_ptr stays where he is.
        owners.push_back(std::make_unique<Owner>(Make(kind)));
        Owner& owner = *owners.back();
        // Three rows per window, at 10, 40 and 70. Index 4 is the second field of the second
        // window and stands at 40.
        float const top = 10 + 30 * static_cast<float>(index % kInWindow);
        owner.control->UI_SetLocalRectF({10, top, 120, 24});
        owner.control->SetWantsKeyboardFocus(true);
        owner.control->UI_Show(true);
        parent.ChildPushBack(owner.control);
        // Comes before the callbacks are set, so the first number is not heard as something that
        // people did.
        owner.set(owner.stored);
        owner.manner = static_cast<Manner>(Pick(kManners));
        owner.isLate = Pick(2);
        owner.answersSteps = Pick(2);
        owner.control->NotifyWhenChangedInteractively(Callback(
            [&](UI_InteractiveControlChangedMessage* message) { owner.HearStep(*message); }));
        owner.control->NotifyWhenChanged(Callback([&] { owner.HearResult(); }));
        story += "\n  " + std::to_string(index) + " is of kind " + std::to_string(kind)
            + ", whose owner " + kMannerNames[owner.manner] + (owner.isLate ? " late" : "")
            + (owner.answersSteps ? " each step" : " each result");
    }

    // Asks two things: whether the focus is somewhere within the control, and whether a text edit
    // has it. A slider that has the focus without an open text does not count as typing. Null
    // means that nobody types in these fields.
    Owner* FindTyping() const
    {
        for (auto const& owner : owners) {
            if (owner->control->UI_HasKeyboardFocus(/*leafOnly=*/false)
                && ui::UI_Node::UI_TextEditControlHasFocus())
                return owner.get();
        }
        return nullptr;
    }

    // What people do. Each answers with what that was.

    std::string Type(Owner& owner)
    {
        // Starts over above 999, so a typed digit makes four digits at most. That stays well
        // within the extent of 100000 that the sliders have.
        bool const isNew = Pick(3) == 0 || owner.get() > 999;
        if (isNew)
            desk.Press('A', {VK_CONTROL});
        wchar_t const digit = L"123456789"[Pick(9)];
        desk.Type({digit});
        desk.Run();
        // Read after the event loop has run, so it is what people see last and not merely what
        // they pressed. An owner who answers steps may have made 103 into 104 by now.
        owner.typed = owner.get();
        return std::string(isNew ? "type anew " : "type ") + char(digit);
    }
    std::string PressUp(Owner& owner)
    {
        if (dynamic_cast<UI_Popup*>(owner.control.get()))
            return "nothing"; // it would choose there
        int const before = owner.get();
        desk.Press(VK_UP);
        desk.Run();
        // Where Up changes no number, as may be in a plain text, what was typed before remains the
        // last word.
        if (owner.get() != before)
            owner.typed = owner.get();
        return "Up";
    }
    std::string End(Owner& owner)
    {
        std::pair<char const*, int> const keys[] = {
            {"Enter", VK_RETURN}, {"Escape", VK_ESCAPE}, {"Tab", VK_TAB}};
        auto const& [name, key] = keys[Pick(3)];
        desk.Press(key);
        desk.Run();
        if (key != VK_ESCAPE)
            return name;
        // Escape gives up what was typed, so the next check expects the stored number again. The
        // results counted here belong to this key, as the last check has set them to 0.
        owner.typed.reset();
        if (owner.results > 0)
            owner.trouble += "Escape tells a result. ";
        return name;
    }
    std::string TurnWheel()
    {
        int const which = Pick(owners.size());
        Owner const& owner = *owners[std::size_t(which)];
        if (owner.manner == kRounds || owner.manner == kRefuses || owner.typed)
            return "nothing"; // a step tells its result first
        MoveTo(*owner.text, owner.place);
        desk.Wheel(Pick(2) ? 1 : -1);
        return "wheel over " + std::to_string(which);
    }
    std::string GoToWindow()
    {
        int const which = Pick(3);
        ui::OS_Window* const windows[] = {&window, &*inspector, palette.get()};
        windows[which]->UI_Activate();
        return "go to window " + std::to_string(which);
    }
    std::string Click()
    {
        // The first two numbers are empty spots and the others are fields, shifted by two. With
        // nine owners 0 to 10 can come up, and 5 means field 3.
        int const which = Pick(owners.size() + 2);
        desk.Advance(1000); // or it would count as double
        if (which < 2) {
            desk.Click(which ? POINT{490, 380} : POINT{390, 290});
            return "click elsewhere";
        }
        Owner const& owner = *owners[std::size_t(which - 2)];
        FieldTest::Click(*owner.text, owner.place);
        return "click " + std::to_string(which - 2);
    }
    // Its owner hides it, and shows what he has stored when it opens again.
    std::string ClosePalette()
    {
        // Tells the callback of the palette to leave it hidden. The message is only posted, so the
        // flag has to stand until the event loop has handled it.
        isClosing = true;
        PostMessageW(palette->GetPlatformWindow(), WM_CLOSE, 0, 0);
        desk.Run();
        isClosing = false;
        EXPECT_FALSE(palette->UI_IsShown());
        // The first six owners live in the other two windows, and those of the palette begin at
        // index 6.
        for (std::size_t i = 2 * kInWindow; i < owners.size(); ++i)
            owners[i]->set(owners[i]->stored);
        palette->UI_Show(true);
        return "close the palette and open it again";
    }
    std::string Act()
    {
        // While people type, 8 deeds of 24 are digits, 2 are Up and 5 end the typing. With nobody
        // typing these 15 fall through to a click, so that 21 of 24 go looking for a field.
        int const deed = Pick(24);
        Owner* const typing = FindTyping();
        if (typing && deed < 8)
            return Type(*typing);
        if (typing && deed < 10)
            return PressUp(*typing);
        if (typing && deed < 15)
            return End(*typing);
        return deed == 15 ? TurnWheel()
            : deed == 16  ? ClosePalette()
            : deed == 17  ? GoToWindow()
                          : Click();
    }

    void Check()
    {
        // What the owners heard goes into the story before anything is compared, so that a failure
        // prints the results of its own deed too.
        for (std::size_t i = 0; i < owners.size(); ++i) {
            if (!owners[i]->heard.empty())
                story += " (" + std::to_string(i) + std::exchange(owners[i]->heard, {}) + ")";
        }
        Owner const* const typing = FindTyping();
        for (std::size_t i = 0; i < owners.size(); ++i) {
            owners[i]->Check(owners[i].get() == typing);
            EXPECT_EQ(owners[i]->trouble, "") << "of " << i << story;
        }
    }

    void Live(unsigned round)
    {
        constexpr int kDeeds = 25;

        // The round decides everything picked later, fields and manners included. Another Pick()
        // in between changes all that follows for the same seed.
        random.seed(round);
        story = "\nRound " + std::to_string(round);
        inspector.emplace(RectT<Long32>{500, 0, 300, 200});
        auto const inInspector = ShowContent(*inspector, {300, 200});
        palette = new ui::UI_Dialog(manager.GetOSDrawSupplier(), L"", {500, 300}, {300, 200},
            /*resizable=*/false, content.get(), /*center=*/false);
        palette->SetTextEditReturnClosesDialog(false);
        palette->SetPostCloseCallback(Callback([this](ui::UI_DialogViewContainer::Response) {
            // Shows the palette again unless the test itself is closing it, so that the session
            // can go on after an Escape that closes the dialog.
            palette->UI_Show(!isClosing); // Escape leaves it open
            return true;
        }));
        palette->UI_Show(true);
        // This order gives the owners their indexes. ClosePalette() relies on the palette being
        // the last.
        ui::UI_Container* const parents[] = {
            content.get(), inInspector.get(), palette->GetViewContainer().get()};
        for (ui::UI_Container* const parent : parents) {
            for (std::size_t i = 0; i < kInWindow; ++i)
                AddOwner(*parent);
        }
        desk.Run();
        for (int i = 0; i < kDeeds && !HasFailure(); ++i) {
            story += "\n" + Act();
            desk.Run();
            Check();
        }
        isClosing = true;
        PostMessageW(palette->GetPlatformWindow(), WM_CLOSE, 0, 0);
        PostMessageW(inspector->GetPlatformWindow(), WM_CLOSE, 0, 0);
        desk.Run();
        // The controls leave their windows while the owners still exist, since their callbacks
        // refer to them. The event loop then runs once more, for late answers that point to an
        // Owner, before the owners are cleared.
        for (ui::UI_Container* const parent : parents)
            parent->DeleteChildren();
        desk.Run();
        // A field that goes away in the middle of a change has to end it as well.
        for (auto const& owner : owners)
            EXPECT_FALSE(owner->isOpen) << "at the end" << story;
        isClosing = false;
        palette.reset();
        inspector.reset();
        owners.clear();
        desk.Run();
    }

    std::mt19937 random;
    std::string story;
    std::optional<ui::TestWindow> inspector;
    boost::intrusive_ptr<ui::UI_Dialog> palette;
    bool isClosing = false;
    std::vector<std::unique_ptr<Owner>> owners;
};

TEST_F(RestlessOwnersTest, StoreWhatPeopleSee)
{
    constexpr unsigned kRounds = 50;
    // Rounds of neighbouring seeds do not overlap: seed 2 gives 100 to 149, and seed 3 goes on at
    // 150.
    for (unsigned i = 0; i < kRounds && !HasFailure(); ++i)
        Live(GetRandomSeed() * kRounds + i);
}

// An inspector shows what the clips have in common that are chosen in the document in front, and
// takes no number above 99. Whatever people do, each clip has what they typed for it, and the
// fields show the chosen ones.
class RestlessInspectorTest : public RestlessOwnersTest {
protected:
    static constexpr std::size_t kFields = 3, kClips = 3;
    using Clips = std::array<std::array<int, kFields>, kClips>;
    using Chosen = std::set<unsigned long long>;

    class Document : public ui::DocumentWindow {
    public:
        Document(Long32 left, std::function<void()> come)
            : DocumentWindow({left, 400, 200, 150}, std::move(come))
        {
            list->Init();
            list->SetSupportMultipleSelections(true);
            for (std::size_t i = 0; i < kClips; ++i)
                list->AppendItem(std::to_wstring(i));
            list->SelectItem(0, true, true);
        }

        // The list is placed in content, so content has to be declared first. Both exist before
        // the body of the constructor fills the list.
        boost::intrusive_ptr<TestContent> const content = ShowContent(*this, {200, 150});
        boost::intrusive_ptr<UI_ListBox> const list =
            Add<UI_ListBox>(*content, {0, 0, 100, 150}, false, false, false, false);
        // The owner writes clips when he hears a result, and the model writes wanted when people
        // leave a field. They are compared after each deed.
        Clips clips{}, wanted{};
    };
    // Remembers where a number was meant to go at the time of typing. The click that ends the
    // typing may choose other clips or another document.
    struct Typed {
        std::size_t field;
        Document* document;
        Chosen clips;
        int number;
    };

    void ShowAll()
    {
        // Does nothing without a document in front, and goes by the owners there are, since a
        // document can come to the front before the fields are made.
        for (std::size_t i = 0; front && i < owners.size(); ++i) {
            if (auto const common = FindCommon(i))
                owners[i]->set(*common);
            else
                owners[i]->control->SetValueUnknown();
        }
    }
    // Needs a document in front. Clips with 10 and 10 leave one value in the set and give 10. With
    // 10 and 11, or with no clip chosen, there is nothing in common.
    std::optional<int> FindCommon(std::size_t field) const
    {
        std::set<int> values;
        for (auto const clip : front->list->GetSelectedItems())
            values.insert(front->clips[clip][field]);
        return values.size() == 1 ? std::optional(*values.begin()) : std::nullopt;
    }
    void HearResult(std::size_t field)
    {
        int const number = owners[field]->get();
        story += " (told " + std::to_string(number) + ")";
        if (number > 99)
            return ui::UI_RestoreFocus(*owners[field]->control);
        // Goes to the clips chosen at this moment. A field that told its result after the choice
        // had changed would write to the wrong clips, and the comparison with wanted would show
        // it.
        for (auto const clip : front->list->GetSelectedItems())
            front->clips[clip][field] = number;
    }

    // People

    void Leave()
    {
        // A number above 99 is refused, so it leaves wanted as it was: 250 typed over 10 still
        // expects 10.
        if (typed && typed->number <= 99) {
            for (auto const clip : typed->clips)
                typed->document->wanted[clip][typed->field] = typed->number;
        }
        typed.reset();
    }
    std::string TypeInto(std::size_t field)
    {
        // Half of the numbers lie from 10 to 99 and are taken, the others from 100 to 999 and are
        // refused.
        int const number = Pick(2) ? 10 + Pick(90) : 100 + Pick(900);
        desk.Press('A', {VK_CONTROL});
        desk.Type(std::to_wstring(number));
        typed = {field, front, front->list->GetSelectedItems(), number};
        return "type " + std::to_string(number) + " into " + std::to_string(field);
    }
    std::string DoSomething()
    {
        int const deed = Pick(10);
        // With nobody typing FindTyping() is null, which equals no owner, so the search ends at
        // end(). Deeds 0 to 3 then fall through to a click on a field.
        auto const typing = std::find_if(owners.begin(), owners.end(),
            [this](auto const& owner) { return owner.get() == FindTyping(); });
        if (deed < 4 && typing != owners.end())
            return TypeInto(static_cast<std::size_t>(typing - owners.begin()));
        if (deed == 4) {
            typed.reset();
            desk.Press(VK_ESCAPE);
            return "Escape";
        }
        desk.Advance(1000); // or a click would count as double
        if (deed < 7) {
            std::size_t const field = std::size_t(Pick(kFields));
            // Another click into the same field goes on with the typing, so its number is not yet
            // due to the clips.
            if (!typed || typed->field != field)
                Leave();
            FieldTest::Click(*owners[field]->text, owners[field]->place);
            return "click " + std::to_string(field);
        }
        // The deeds from here on leave the field, so the number is settled for the clips it was
        // typed for before the choice can change.
        Leave();
        if (deed == 7) {
            desk.Press(Pick(2) ? VK_TAB : VK_RETURN);
            return "Tab or Enter";
        }
        int const which = Pick(2), clip = Pick(kClips);
        bool const isOneMore = Pick(2);
        if (isOneMore)
            desk.Hold(VK_CONTROL);
        FieldTest::Click(*documents[which]->list->GetItem(std::size_t(clip)));
        if (isOneMore)
            desk.Release(VK_CONTROL);
        return (isOneMore ? "add clip " : "choose clip ") + std::to_string(clip) + " of "
            + std::to_string(which);
    }

    void CheckClips()
    {
        for (auto const& document : documents)
            EXPECT_EQ(document->clips, document->wanted) << story;
        for (std::size_t i = 0; i < kFields; ++i) {
            auto const common = FindCommon(i);
            // Leaves out a field whose clips differ, as it has no number to show, and the one in
            // which people are typing.
            if (common && owners[i].get() != FindTyping()) {
                EXPECT_EQ(owners[i]->get(), *common) << "in " << i << story;
            }
        }
    }

    void LiveWithClips(unsigned round)
    {
        constexpr int kDeeds = 40;

        random.seed(round);
        story = "\nRound " + std::to_string(round);
        for (std::size_t i = 0; i < 2; ++i) {
            documents[i].emplace(static_cast<Long32>(250 * i), [this, i] {
                front = &*documents[i];
                ShowAll();
            });
            // Set after the constructor has chosen the first clip, so that first choice does not
            // call ShowAll().
            documents[i]->list->SetItemSelectedCallback(Callback([this] { ShowAll(); }));
            for (auto& clip : documents[i]->clips)
                clip.fill(10 + Pick(2));
            documents[i]->wanted = documents[i]->clips;
        }
        for (std::size_t i = 0; i < kFields; ++i) {
            AddOwner(*content);
            owners[i]->manner = kStores;
            owners[i]->answersSteps = false; // which may end where there is no number
            owners[i]->control->NotifyWhenChanged(Callback([this, i] { HearResult(i); }));
        }
        // Results and checks go through front, so a document has to come to the front before the
        // first deed.
        documents[0]->UI_Activate();
        for (int i = 0; i < kDeeds && !HasFailure(); ++i) {
            story += "\n" + DoSomething();
            desk.Run();
            CheckClips();
        }
        typed.reset();
        // The fields go while front still points to a document, as a result told on the way out
        // needs one. Then front is cleared before the documents go, and ShowAll() does nothing
        // from there on.
        content->DeleteChildren();
        front = nullptr;
        owners.clear();
        for (auto& document : documents)
            document.reset();
        desk.Run();
    }

    std::array<std::optional<Document>, 2> documents;
    Document* front = nullptr;
    std::optional<Typed> typed;
};

TEST_F(RestlessInspectorTest, GivesEachClipWhatPeopleTypedForIt)
{
    constexpr unsigned kRounds = 50;
    for (unsigned i = 0; i < kRounds && !HasFailure(); ++i)
        LiveWithClips(GetRandomSeed() * kRounds + i);
}

} // namespace zylui::controls
