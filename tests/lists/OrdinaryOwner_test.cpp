/*
 * Plays random users against a small program that lists clips and edits the chosen one in an
 * inspector. ClipProgram is that program, with a list box or a tree behind ClipList, and Expected
 * is a model of what a user would expect of it. Each deed changes the model and sends the matching
 * input to the controls; then both are written out as text and compared. Typed text is held apart
 * in the model until the user leaves the field, so the order of storing it and of the next change
 * matters throughout.
 */
#include "examples/shared/Host.h"
#include "support/ControlTest.h"
#include "support/PanelWithKey.h"
#include "support/RandomSeed.h"
#include "zylcore/text/Convert.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/ui/KeyboardEvent.h"

#include <functional>
#include <map>
#include <optional>
#include <random>
#include <sstream>

namespace zylui::controls {

namespace {

struct Clip {
    // Stays with the clip when its name or place changes, so FindClip can tell it from the others.
    std::size_t number; // which it keeps
    UTF16String name;
    int gain = 0; // in dB
    int level = 50;
    int kind = 0;
    bool isMuted = false;
};
using Clips = std::vector<Clip>;

constexpr wchar_t const* kKinds[] = {L"Film", L"Sound", L"Text"};

Clips MakeClips(int folder)
{
    // Folders 0, 1 and 2 have 5, 17 and 29 clips, and folder 3 has 5 again. So some lists fit
    // their view better than others, and Open changes the length as well as the names.
    Clips clips(5 + std::size_t(folder) % 3 * 12);
    for (std::size_t i = 0; i < clips.size(); ++i)
        clips[i] = {i, UTF16String(1, wchar_t(L'a' + i)) + std::to_wstring(folder)};
    return clips;
}

std::size_t FindClip(Clips const& clips, std::size_t number)
{
    // The number must be among the clips, as nothing else ends the search.
    std::size_t place = 0;
    while (clips[place].number != number)
        ++place;
    return place;
}

// Answers where the clip is then.
std::size_t Rename(Clips& clips, std::size_t clip, UTF16String const& name, bool isLastFirst)
{
    // A name that stays the same moves nothing, so leaving the field unchanged keeps the order.
    if (!isLastFirst || clips[clip].name == name) {
        clips[clip].name = name;
        return clip;
    }
    clips[clip].name = name;
    // Brings the clip to the front and moves those before it back by one: with clip 2, a b c d
    // becomes c a b d.
    std::rotate(clips.begin(), clips.begin() + std::ptrdiff_t(clip),
        clips.begin() + std::ptrdiff_t(clip) + 1);
    return 0;
}

// In which people choose a clip
class ClipList {
public:
    virtual ~ClipList() = default;

    virtual ui::UI_Node& GetView() = 0;
    virtual void Fill(Clips const& clips) = 0;
    virtual void Choose(std::size_t clip) = 0;
    virtual void Show(std::size_t) { } // lists show what is chosen there
    virtual std::size_t GetChosen() const = 0;
    virtual float GetTop() const = 0;
    virtual RectT<float> GetFrame(std::size_t clip) const = 0; // within what is scrolled

    std::function<void(std::size_t clip)> onChosen;
    std::function<void(std::size_t clip, bool isMuted)> onMuted; // by its check box
};

// The clips in a list box, where an item's index is the clip's place and its check box shows
// whether the clip is muted.
class ItemList : public ClipList {
public:
    explicit ItemList(ui::UI_Container& parent)
        : mList(host::Place<UI_ListBox>(parent, {0, 0, 100, 100}, /*horizontal=*/false,
            /*showCheckbox=*/true, /*trackHighlight=*/false, /*wrap=*/false))
    {
        mList.Init();
        mList.SetWantsKeyboardFocus(true);
        // An empty selection is not passed on, since there is no clip to show for it.
        mList.SetItemSelectedCallback(Callback([this] {
            if (!mList.GetSelectedItems().empty())
                onChosen(GetChosen());
        }));
    }

    ui::UI_Node& GetView() override { return mList; }
    void Fill(Clips const& clips) override
    {
        mList.ClearItems();
        for (std::size_t i = 0; i < clips.size(); ++i) {
            mList.AppendItem(clips[i].name);
            mList.SetCheckboxState(i, clips[i].isMuted ? kCheckboxOn : kCheckboxOff);
            // Keeps the place the item has now. That holds because a change of order is followed
            // by another Fill, which makes the items and their callbacks anew.
            mList.GetItem(i)->SetRequestCheckboxNotify(
                Callback([=] { onMuted(i, mList.GetCheckboxState(i) == kCheckboxOn); }));
        }
    }
    void Choose(std::size_t clip) override { mList.SelectItem(clip, /*replace=*/true, true); }
    std::size_t GetChosen() const override
    {
        // Answers -1 unless exactly one item is selected; callers have to expect that.
        auto const& selected = mList.GetSelectedItems();
        return selected.size() == 1 ? std::size_t(*selected.begin()) : std::size_t(-1);
    }
    float GetTop() const override { return mList.GetScrollView()->GetViewedContentRectF().Top(); }
    RectT<float> GetFrame(std::size_t clip) const override
    {
        return mList.GetItem(clip)->UI_GetLocalRectF(/*inParent=*/true);
    }

private:
    UI_ListBox& mList;
};

// The clips as rows of a tree without any nesting. A row doesn't know its clip: its place gives
// the index, and mNames gives the name.
class RowList : public ClipList {
public:
    explicit RowList(ui::UI_Container& parent)
        : mTree(host::Place<UI_MultiColumnTree>(parent, {0, 0, 100, 100}))
    {
        mTree.Init({});
        mTree.SetAutoResizableColumns({0});
        mTree.SetWantsKeyboardFocus(true);
        mTree.SetCellSortDataFunction(
            Callback([this](TreeRowP const& row, ULong32) { return mNames[row.get()]; }));
        mTree.SetRowsSelectionChangedCallback(Callback([this] {
            if (GetChosen() != std::size_t(-1))
                onChosen(GetChosen());
        }));
    }

    ui::UI_Node& GetView() override { return mTree; }
    void Fill(Clips const& clips) override
    {
        // The names go with the rows, as their keys are bare pointers, and a new row might get the
        // address of an old one.
        mTree.RemoveAllRows(/*silent=*/true);
        mNames.clear();
        for (Clip const& clip : clips) {
            // Rows are added without a layout, and one layout after the loop serves them all.
            auto const row = mTree.CreateAndAppendRow(nullptr, /*noLayout=*/true, /*isOpen=*/true);
            mNames[row.get()] = clip.name;
        }
        mTree.LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    }
    void Choose(std::size_t clip) override
    {
        // Asks for a silent selection, since the program chooses here itself and brings its
        // inspector up to date in its own Show.
        mTree.SelectRow(mTree.GetRow(ULong32(clip)), /*exclusive=*/true, /*silent=*/true,
            /*clearCellSelection=*/true);
    }
    void Show(std::size_t clip) override
    {
        mTree.ScrollRowIntoView(mTree.GetRow(ULong32(clip)), /*alignTop=*/false, 0);
    }
    std::size_t GetChosen() const override
    {
        TreeRowList rows;
        mTree.GetSelectedRows(rows);
        // The loop runs only with exactly one selected row and looks for its index; otherwise the
        // answer is -1.
        for (ULong32 i = 0; rows.size() == 1 && i < mTree.CountRows(false); ++i) {
            if (mTree.GetRow(i) == rows.front())
                return i;
        }
        return std::size_t(-1);
    }
    float GetTop() const override { return mTree.GetScrollView()->GetViewedContentRectF().Top(); }
    RectT<float> GetFrame(std::size_t clip) const override
    {
        return mTree.GetRow(ULong32(clip))->GetCellRect(0);
    }

private:
    UI_MultiColumnTree& mTree;
    std::map<UI_MultiColumnTreeRow const*, UTF16String> mNames;
};

// A program as hosts write them: it lists clips, and an inspector shows the one that is chosen.
class ClipProgram {
public:
    // Connects the list, the buttons and the inspector, and opens the first folder last, because
    // Show writes into all the inspector's controls and they must exist by then.
    ClipProgram(ui::UI_Container& main, ui::UI_Container& other, bool hasTree, bool isLastFirst)
    {
        if (hasTree)
            list = std::make_unique<RowList>(main);
        else
            list = std::make_unique<ItemList>(main);
        // Calls Show and not Choose: the list has selected the clip already, and selecting or
        // scrolling again from here is not needed.
        list->onChosen = [this](std::size_t clip) { Show(clip); };
        // The box may belong to a clip that isn't chosen. The chosen one is shown again in case it
        // was that one, so that the inspector's box agrees.
        list->onMuted = [this](std::size_t clip, bool isMuted) {
            clips[clip].isMuted = isMuted;
            Show(chosen);
        };

        // Goes back to the first clip after the last. The Next button and the inspector panel
        // share it, and the test reaches the panel's with Page Down.
        auto const showNext = [this] { Choose((chosen + 1) % clips.size()); };
        AddButton(main, L"Next", showNext);
        AddButton(main, L"Reset", [this] {
            // Keeps number and name; the other members get their defaults again: gain 0, level 50,
            // kind 0 and not muted.
            clips[chosen] = {clips[chosen].number, clips[chosen].name};
            Refresh();
            Show(chosen);
        });
        AddButton(main, L"Delete", [this] {
            // The last clip stays, so chosen has a clip to point to.
            if (clips.size() == 1)
                return;
            clips.erase(clips.begin() + std::ptrdiff_t(chosen));
            // The next clip moves into the place of the deleted one. Behind the last there is
            // none: deleting place 4 of 5 chooses place 3.
            FillList(std::min(chosen, clips.size() - 1));
        });
        AddButton(main, L"Open", [this] { Open(++folder); });

        auto& inspector = host::Place<ui::PanelWithKey>(other, {110, 0, 120, 200}, showNext);
        name = &host::Place<UI_TextEdit>(inspector, {10, 0, 100, 22});
        gain = &host::Place<UI_NumberEdit>(inspector, {10, 30, 100, 22});
        gain->SetInlineUnit(L"dB", /*unitFirst=*/false);
        level = &host::Place<UI_Slider>(inspector, {10, 60, 100, 20}, kSliderPointsUp);
        level->SetWantsKeyboardFocus(true);
        level->SetExtent({0, 100});
        level->SetLineSize(1);
        kind = &host::Place<UI_Popup>(inspector, {10, 90, 100, 22});
        kind->SetItems({std::begin(kKinds), std::end(kKinds)});
        muted = &host::Place<UI_Checkbox>(inspector, {10, 120, 100, 20});
        muted->SetText(L"Muted");

        // Rename may move the clip to the front, so the list is filled again and the place that
        // Rename answers is chosen.
        name->NotifyWhenChanged(
            Callback([=] { FillList(Rename(clips, chosen, name->GetValue(), isLastFirst)); }));
        // Gain, level and kind don't show in the list, so storing them is enough; the name and the
        // muted state need a new fill.
        gain->NotifyWhenChanged(Callback([this] { clips[chosen].gain = gain->GetIntValue(); }));
        level->NotifyWhenChanged(
            Callback([this] { clips[chosen].level = int(std::lround(level->GetValue())); }));
        kind->NotifyWhenChanged(Callback([this] { clips[chosen].kind = int(kind->GetValue()); }));
        muted->NotifyWhenChanged(Callback([this] {
            clips[chosen].isMuted = muted->IsChecked();
            Refresh();
        }));
        Open(folder);
    }

    void Refresh() // by a timer
    {
        // Leaves out list->Show and the inspector: the list must not scroll under the user, and
        // text being typed must not be replaced.
        list->Fill(clips);
        list->Choose(chosen);
    }

    Clips clips;
    std::size_t chosen = 0;
    int folder = 0;
    std::string pressed;

    std::unique_ptr<ClipList> list;
    // In the order of their making: Next, Reset, Delete, Open. The test finds them by these
    // indexes.
    std::vector<UI_TextButton*> buttons;
    UI_TextEdit* name;
    UI_NumberEdit* gain;
    UI_Slider* level;
    UI_Popup* kind;
    UI_Checkbox* muted;

private:
    void AddButton(
        ui::UI_Container& main, wchar_t const* text, std::function<void()> const& onPressed)
    {
        float const top = 110 + 30 * float(buttons.size());
        auto& button = host::Place<UI_TextButton>(main, {0, top, 100, 22});
        button.SetText(text);
        button.NotifyWhenChanged(Callback([=] {
            // The first letter of the label, noted before the action runs. Expected::Press adds
            // the same letter from kNames, so a press that comes twice or not at all shows in the
            // comparison.
            pressed += char(text[0]);
            onPressed();
        }));
        buttons.push_back(&button);
    }

    void Open(int number)
    {
        clips = MakeClips(number);
        FillList(0);
    }
    void FillList(std::size_t clip)
    {
        list->Fill(clips);
        Choose(clip);
    }
    void Choose(std::size_t clip)
    {
        list->Choose(clip);
        list->Show(clip);
        Show(clip);
    }
    void Show(std::size_t clip)
    {
        // Set before the controls, whose handlers write into clips[chosen].
        chosen = clip;
        name->SetValue(clips[clip].name);
        gain->SetValue(clips[clip].gain);
        level->SetValue(clips[clip].level);
        kind->SetValue(clips[clip].kind);
        muted->SetChecked(clips[clip].isMuted);
    }
};

// The order carries meaning: it is the order of the Tab key, the index into kNames and into the
// nodes in Get, and from kName on the places lie in the inspector. kPlaces is the count and also
// stands for no focus.
enum Place { kList, kNext, kReset, kDelete, kOpen, kName, kGain, kLevel, kKind, kMuted, kPlaces };
constexpr char const* kNames[] = {
    "list", "Next", "Reset", "Delete", "Open", "name", "gain", "level", "kind", "muted"};

// What people expect of it
struct Expected {
    Clips clips = MakeClips(0);
    std::size_t chosen = 0;
    int folder = 0;
    std::string pressed;
    bool isLastFirst = false; // the clip that got another name
    bool isChosenInView = true; // until they scroll elsewhere

    Place keys = kPlaces;
    std::optional<UTF16String> typed; // there, and no result yet
    // Decides what the next letter does: behind the text it is added, with all selected it
    // replaces the text. Anywhere else the result is open, so Type moves the caret first.
    enum { kSomewhere, kBehindText, kAllSelected } caret = kSomewhere;

    Clip& Get() { return clips[chosen]; }
    bool IsText() const { return keys == kName || keys == kGain; }

    // Stores the typed text as the program does when it gets the result. It leaves typed as it is,
    // for the callers to drop or keep; storing the same text again changes nothing.
    void TellTyped()
    {
        if (!typed)
            return;
        if (keys != kName)
            Get().gain = ToNumber(*typed);
        else
            chosen = Rename(clips, chosen, *typed, isLastFirst);
    }
    void Change(int Clip::*value, int changed) // while they type elsewhere
    {
        // Comes first because a stored name may move the chosen clip to the front, and Get() has
        // to find it there.
        TellTyped();
        Get().*value = changed;
    }
    bool HasNumber() const { return !typed || !typed->empty(); }
    void StepGain(int step) // a result when they leave it
    {
        // Counts from what is typed, or else from the stored gain: "12" and a step of -1 give
        // "11". The result stays typed text until the field is left.
        typed = std::to_wstring((typed ? ToNumber(*typed) : Get().gain) + step);
        caret = kAllSelected;
    }
    static int ToNumber(UTF16String const& text) { return text.empty() ? 0 : std::stoi(text); }
    void GoTo(Place place)
    {
        // Leaving a field stores its text, while a click into the same field keeps it open.
        // Whoever wants the text discarded has to reset typed before the call.
        if (place != keys) {
            TellTyped();
            typed.reset();
        }
        keys = place;
        caret = kSomewhere;
    }
    void Choose(std::size_t clip)
    {
        chosen = clip;
        isChosenInView = true;
    }
    void Press(Place button)
    {
        // Noted even if the button then changes nothing, as Delete does with one clip left.
        pressed += kNames[button][0];
        if (button == kNext)
            Choose((chosen + 1) % clips.size());
        if (button == kReset)
            Get() = {Get().number, Get().name};
        if (button == kDelete && clips.size() > 1) {
            clips.erase(clips.begin() + std::ptrdiff_t(chosen));
            Choose(std::min(chosen, clips.size() - 1));
        }
        if (button == kOpen) {
            clips = MakeClips(++folder);
            Choose(0);
        }
    }
};

struct OrdinaryProgram {
    bool hasTree, hasTwoWindows, isLastFirst;
};

} // namespace

// Ordinary people with an ordinary program. What was typed or set last is what shows, and is stored
// for that clip alone; what was chosen last is chosen; a press tells its button once, or nobody;
// and keys go where the caret is.
class OrdinaryOwnerTest : public ControlTest, public testing::WithParamInterface<OrdinaryProgram> {
protected:
    // With two windows the inspector gets one of its own, so focus has to move between windows and
    // Tab stays inside each.
    OrdinaryOwnerTest()
    {
        if (!GetParam().hasTwoWindows)
            return;
        mOther.emplace(RectT<Long32>{500, 0, 300, 200});
        mOtherContent = ShowContent(*mOther, {300, 200});
    }

    void Live(unsigned round)
    {
        constexpr int kDeeds = 30;

        // The round is the seed, so the number in a failure message is enough to play the same
        // deeds again.
        mHands.seed(round);
        people = {};
        people.isLastFirst = GetParam().isLastFirst;
        auto& inspector = mOther ? *mOtherContent : *content;
        desk.Advance(1000);
        program.emplace(*content, inspector, GetParam().hasTree, GetParam().isLastFirst);
        std::string story;
        for (int i = 0; i < kDeeds; ++i) {
            story += "\n" + Act();
            desk.Run();
            // Both sides write the same format, so one comparison covers focus, fields, presses,
            // order and choice.
            std::string const expected = Tell(), seen = TellSeen();
            if (expected != seen) {
                ADD_FAILURE() << "Round " << round << story << "\n   shows " << seen
                              << "\n  and not " << expected;
                // Later deeds would build on a state that is already wrong.
                break;
            }
        }
        desk.Press(VK_ESCAPE);
        // The controls go before the program, because their callbacks hold a pointer to it.
        content->DeleteChildren();
        inspector.DeleteChildren();
        program.reset();
    }

private:
    int Pick(std::size_t count) { return int(mHands() % count); }

    ui::UI_Node& Get(Place place)
    {
        // Must follow the order of Place. kPlaces has no node, so callers may not ask for it.
        ui::UI_Node* const nodes[] = {&program->list->GetView(), program->buttons[0],
            program->buttons[1], program->buttons[2], program->buttons[3], program->name,
            program->gain, program->level, program->kind, program->muted};
        return *nodes[place];
    }

    static void Write(std::ostream& text, Clip const& clip)
    {
        text << zylcore::utility::UTF16to8(clip.name) << ' ' << clip.gain << ' ' << clip.level
             << ' ' << clip.kind << (clip.isMuted ? " muted" : "");
    }
    static void Write(std::ostream& text, Clips const& clips, std::size_t chosen)
    {
        for (std::size_t i = 0; i < clips.size(); ++i) {
            text << (i == chosen ? " > " : ", ");
            Write(text, clips[i]);
        }
    }
    std::string Tell()
    {
        std::ostringstream text;
        Clip shown = people.Get();
        UTF16String gain = std::to_wstring(shown.gain);
        // Typed text shows in its field though the clip hasn't got it. A typed gain goes only into
        // the text in brackets, and shown.gain stays the stored number.
        if (people.typed)
            (people.keys == kName ? shown.name : gain) = *people.typed;
        if (gain.empty()) // people may still type there
            gain = L"0";
        text << "keys " << (people.keys == kPlaces ? "nowhere" : kNames[people.keys]) << ": ";
        Write(text, shown);
        text << " (" << zylcore::utility::UTF16to8(gain) << ") pressed " << people.pressed;
        text << (people.isChosenInView ? " in view" : "");
        Write(text, people.clips, people.chosen);
        return text.str();
    }
    std::string TellSeen()
    {
        std::ostringstream text;
        int keys = 0;
        // The first place that has the focus itself or in one of its children; if none has, keys
        // ends at kPlaces.
        while (keys < kPlaces && !Get(Place(keys)).UI_HasKeyboardFocus(/*leafOnly=*/false))
            ++keys;
        text << "keys " << (keys == kPlaces ? "nowhere" : kNames[keys]) << ": ";
        // While a gain is being typed, the model's stored number stands in for the field's value.
        // The typed text is compared by itself, and the stored gain in the list of clips.
        bool const isTypingGain = people.typed && people.keys == kGain;
        Write(text,
            {0, program->name->GetValue(),
                isTypingGain ? people.Get().gain : program->gain->GetIntValue(),
                int(std::lround(program->level->GetValue())), int(program->kind->GetValue()),
                program->muted->IsChecked()});
        UTF16String gain = program->gain->GetLabelText();
        // Cuts off the unit: "12 dB" gives "12". Without a space find answers npos, and the whole
        // text stays. An empty field counts as 0, as in Tell.
        gain = gain.empty() ? L"0" : gain.substr(0, gain.find(L' '));
        text << " (" << zylcore::utility::UTF16to8(gain) << ") pressed " << program->pressed;
        // Once the user has scrolled away, both sides leave this out, as the chosen clip may be in
        // view or not.
        text << (people.isChosenInView && IsInView(program->list->GetChosen()) ? " in view" : "");
        // Marks the clip that the list shows as selected, not the program's own idea of it.
        Write(text, program->clips, program->list->GetChosen());
        return text.str();
    }

    bool IsInView(std::size_t clip) const
    {
        // Also catches the -1 that GetChosen answers without a single choice.
        if (clip >= program->clips.size())
            return false;
        auto const frame = program->list->GetFrame(clip);
        float const top = program->list->GetTop();
        // The list is 100 high; 2 more are allowed at either end.
        return frame.Top() >= top - 2 && frame.Bottom() <= top + 102;
    }

    std::string Act()
    {
        // Typing, keys and clicks stand here twice, so each comes in two of nine picks and the
        // others in one.
        std::function<std::string()> const deeds[] = {
            [&] { return Type(); },
            [&] { return Type(); },
            [&] { return PressKey(); },
            [&] { return PressKey(); },
            [&] { return ClickSomewhere(); },
            [&] { return ClickSomewhere(); },
            [&] { return PressTab(); },
            [&] { return TurnWheel(); },
            [&] { return LetRefresh(); },
        };
        std::string deed;
        // A deed that answers an empty string has changed neither the model nor the program, so
        // another may be picked. Clicks and refreshes can always be done, so the loop comes to an
        // end.
        while (deed.empty()) // else there was nothing to do it to
            deed = deeds[Pick(std::size(deeds))]();
        return deed;
    }

    std::string Type()
    {
        if (!people.IsText())
            return {};
        std::string deed;
        // After more than four characters the caret counts as unknown. For a gain that leads to
        // select all, which keeps the number short enough for std::stoi.
        if (people.typed && people.typed->size() > 4)
            people.caret = people.kSomewhere;
        if (people.caret == people.kSomewhere && people.keys == kName && Pick(2)) {
            desk.Press(VK_END);
            people.caret = people.kBehindText;
            deed = "End, ";
        } else if (people.caret == people.kSomewhere) {
            desk.Press('A', {VK_CONTROL});
            people.caret = people.kAllSelected;
            deed = "select all, ";
        }
        // The stored name is never taken for a gain: with no gain typed yet, all is selected by
        // now, and the text is cleared below.
        UTF16String text = people.typed.value_or(people.Get().name);
        if (people.caret == people.kAllSelected)
            text.clear();
        people.caret = people.kBehindText;
        // A name keeps at least one character. A gain may become empty, and the lower limit of 1
        // keeps the length from going below zero when its text was selected as a whole.
        if (Pick(6) == 0 && (people.keys == kGain || text.size() > 1)) { // items have names
            desk.Press(VK_BACK);
            people.typed = text.substr(0, std::max<std::size_t>(text.size(), 1) - 1);
            return deed + "Back";
        }
        wchar_t const letter = people.keys == kName ? L"xyz"[Pick(3)] : L"123"[Pick(3)];
        desk.Type({letter});
        people.typed = text + letter;
        return deed + "type " + char(letter);
    }

    std::string PressTab()
    {
        if (people.keys == kPlaces)
            return {};
        // With two windows Tab goes round within one of them: the list and buttons, or the
        // inspector.
        int const first = mOther && people.keys >= kName ? kName : 0;
        int const end = mOther && people.keys < kName ? kName : kPlaces;
        int const step = Pick(3) ? 1 : -1;
        int const count = end - first;
        step > 0 ? desk.Press(VK_TAB) : desk.Press(VK_TAB, {VK_SHIFT});
        // Adding count keeps the sum from being negative: Shift+Tab from the name in its own
        // window gives (0 - 1 + 5) % 5 = 4, which is Muted.
        people.GoTo(Place(first + (people.keys - first + step + count) % count));
        // Set after GoTo, which makes the caret unknown; arriving by Tab selects the text.
        people.caret = people.kAllSelected;
        return step > 0 ? "Tab" : "Shift+Tab";
    }

    std::string PressKey()
    {
        bool const isDown = Pick(2);
        Clip& clip = people.Get();
        switch (people.keys) {
        case kList:
            // At either end of the list the key would change nothing, so another deed is picked.
            if (isDown ? people.chosen + 1 == people.clips.size() : people.chosen == 0)
                return {};
            people.Choose(isDown ? people.chosen + 1 : people.chosen - 1);
            break;
        case kName:
        case kGain:
            if (Pick(5) == 0) {
                // Dropped and not stored: the next clip's values replace the text before the field
                // has given a result. The focus stays in the field.
                people.typed.reset(); // the program shows something else there
                people.caret = people.kSomewhere;
                people.Choose((people.chosen + 1) % people.clips.size());
                desk.Press(VK_NEXT);
                return "Page Down";
            }
            // An arrow needs a number to step from, so an empty field is left out.
            if (people.keys == kGain && people.HasNumber() && Pick(3) == 0) {
                people.StepGain(isDown ? -1 : 1);
                break;
            }
            desk.Press(isDown ? VK_RETURN : VK_ESCAPE);
            // Escape gives the text up before GoTo could store it; after Enter, GoTo does store
            // it. Both take the focus away.
            if (!isDown)
                people.typed.reset();
            people.GoTo(kPlaces);
            return isDown ? "Enter" : "Escape";
        case kLevel:
            clip.level = std::clamp(clip.level + (isDown ? 1 : -1), 0, 100);
            desk.Press(isDown ? VK_RIGHT : VK_LEFT);
            return isDown ? "Right" : "Left";
        case kKind:
            clip.kind = std::clamp(clip.kind + (isDown ? 1 : -1), 0, int(std::size(kKinds)) - 1);
            break;
        case kMuted:
            clip.isMuted = !clip.isMuted;
            desk.Press(VK_SPACE);
            return "Space";
        case kPlaces:
            return {};
        default:
            // Just the four buttons are left here.
            people.Press(people.keys);
            desk.Press(VK_SPACE);
            return "Space";
        }
        // Reached from the list, from stepping the gain and from the kind, where Down means the
        // next one, but a lower gain.
        desk.Press(isDown ? VK_DOWN : VK_UP);
        return isDown ? "Down" : "Up";
    }

    std::string ClickSomewhere()
    {
        // Prefers the text fields, since Type needs one: each gets 1/15 from the even pick and 1/6
        // from the rest, 7/30 in all.
        auto const place = Pick(3) ? Place(Pick(kPlaces)) : Pick(2) ? kName : kGain;
        ui::UI_Node const& node = Get(place);
        // Before GoTo, because ClickClip must note the clip under the mouse while the order is
        // still the old one.
        if (place == kList)
            return ClickClip();
        // Stores typed text first, so that the changes below reach the clip that is chosen
        // afterwards.
        people.GoTo(place);
        if (place == kLevel) {
            bool const toEnd = Pick(2);
            people.Get().level = toEnd ? 100 : 0;
            // Let go far beyond the slider, which is 100 wide, so the value stops at its limit
            // wherever the thumb was.
            desk.Drag(OnScreen(node, program->level->GetThumbRect().GetCenter()),
                OnScreen(node, {toEnd ? 300.f : -200.f, 10}));
            return toEnd ? "drag to 100" : "drag to 0";
        }
        if (place == kKind) {
            int const kind = Pick(std::size(kKinds));
            people.Get().kind = kind;
            // The keys are queued before the click that opens the popup. Home makes the start
            // known: for kind 2 come Home, Down, Down and Return.
            desk.Later([this] { desk.Press(VK_HOME); });
            for (int i = 0; i < kind; ++i)
                desk.Later([this] { desk.Press(VK_DOWN); });
            desk.Later([this] { desk.Press(VK_RETURN); });
            Click(node);
            return "choose " + std::to_string(kind);
        }
        if (place == kMuted)
            people.Get().isMuted = !people.Get().isMuted;
        if (place > kList && place < kName) {
            // The button gets the focus but must not act, so the model notes no press.
            if (Pick(5) == 0) {
                desk.Drag(OnScreen(node, {5, 5}), OnScreen(node, {300, 5}));
                return std::string("press ") + kNames[place] + " and let go elsewhere";
            }
            people.Press(place);
        }
        Click(node);
        return std::string("click ") + kNames[place];
    }

    std::string TurnWheel()
    {
        constexpr Place kTurned[] = {kList, kGain, kLevel, kKind};
        Place const place = kTurned[Pick(std::size(kTurned))];
        int const way = Pick(2) ? 1 : -1;
        Clip& clip = people.Get();
        // Turning up lowers level and kind but raises the gain, hence the minus here and the plus
        // below.
        int const level = std::clamp(clip.level - way, 0, 100);
        int const kind = std::clamp(clip.kind - way, 0, int(std::size(kKinds)) - 1);
        if ((place == kLevel && level == clip.level) || (place == kKind && kind == clip.kind))
            return {};
        // From here on the view is not checked, until a clip is chosen again. The choice and the
        // focus stay.
        if (place == kList)
            people.isChosenInView = false;
        else if (place == kGain && people.keys == kGain && !people.HasNumber())
            return {};
        else if (place == kGain && people.keys == kGain)
            people.StepGain(way);
        else if (place == kGain)
            people.Change(&Clip::gain, clip.gain + way);
        else if (place == kLevel)
            people.Change(&Clip::level, level);
        else
            people.Change(&Clip::kind, kind);
        MoveTo(Get(place), {50, 10});
        desk.Wheel(way);
        return std::string("wheel ") + (way > 0 ? "up over " : "down over ") + kNames[place];
    }

    // A timer comes, and people see no difference.
    std::string LetRefresh()
    {
        float const top = program->list->GetTop();
        // Comes as a call of its own, between the user's inputs. The model stays untouched, so the
        // comparison after the deed also proves that focus, typed text and choice survive.
        zylcore::threads::AsyncCallFromMainThread([this] { program->Refresh(); });
        desk.Run();
        EXPECT_EQ(program->list->GetTop(), top);
        return "refresh";
    }

    // Others may lie there once the program has heard what they typed.
    std::string ClickClip()
    {
        desk.Advance(1000); // or it might be a double click
        float const top = program->list->GetTop();
        std::size_t clip = 0;
        float y = 0;
        // Picks until the middle of a clip lies inside the visible 100, away from the edges. The
        // starting value 0 makes the loop run at least once.
        while (y <= 5 || y >= 95) {
            clip = std::size_t(Pick(people.clips.size()));
            y = program->list->GetFrame(clip).GetCenter().y - top;
        }
        // GoTo may store a name that moves its clip to the front: if place 3 moves there, the clip
        // at place 1 is at 2 afterwards. The number finds it again.
        std::size_t const number = people.clips[clip].number;
        people.GoTo(kList);
        people.Choose(FindClip(people.clips, number));
        std::string deed = " clip " + std::to_string(clip);
        bool const isBox = !GetParam().hasTree && Pick(3) == 0;
        MoveTo(program->list->GetView(), {isBox ? 12.f : 50.f, y});
        desk.Hold(VK_LBUTTON);
        // The list may be filled anew while the button is down, and the click must still count for
        // the same clip.
        if (Pick(3) == 0)
            deed += ", " + LetRefresh();
        bool const givesUp = isBox && Pick(4) == 0;
        // Escape before letting go keeps the box as it was, though the clip is chosen all the
        // same.
        if (givesUp)
            desk.Press(VK_ESCAPE);
        desk.Release(VK_LBUTTON);
        if (isBox && !givesUp)
            people.Get().isMuted = !people.Get().isMuted;
        return (givesUp ? "hold the box of" : isBox ? "check" : "click") + deed;
    }

    std::mt19937 mHands;
    std::optional<ui::TestWindow> mOther;
    boost::intrusive_ptr<TestContent> mOtherContent;
    // Made anew in each round; optional, so that Live can end it after its controls.
    std::optional<ClipProgram> program;
    Expected people;
};

TEST_P(OrdinaryOwnerTest, GetsWhatPeopleDoAndShowsWhatHeSets)
{
    constexpr unsigned kRounds = 50;
    // Each seed gets a block of its own: seed 0 plays rounds 0 to 49, seed 1 rounds 50 to 99.
    unsigned const first = GetRandomSeed() * kRounds;
    for (unsigned round = first; round < first + kRounds; ++round)
        Live(round);
}

INSTANTIATE_TEST_SUITE_P(Programs, OrdinaryOwnerTest,
    testing::Values(OrdinaryProgram{false, false, false}, OrdinaryProgram{false, true, false},
        OrdinaryProgram{true, false, false}, OrdinaryProgram{true, true, false},
        OrdinaryProgram{false, false, true}, OrdinaryProgram{true, false, true}),
    [](auto const& program) {
        // The third program, for example, becomes "TreeInOneWindow".
        return std::string(program.param.hasTree ? "Tree" : "List")
            + (program.param.hasTwoWindows ? "InTwoWindows" : "InOneWindow")
            + (program.param.isLastFirst ? "WithTheLastFirst" : "");
    });

} // namespace zylui::controls
