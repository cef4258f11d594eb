/*
 * Plays random sessions with a job queue in a list box or a tree, and checks that what people
 * press or type reaches the job they meant. Two vectors run side by side: jobs, which the
 * callbacks of the controls in the rows change, and expected, which the simulated deeds change
 * directly. Live seeds a round and then repeats Act, Wait and Check, while Fill brings jobs into
 * the view, called by timers and by those callbacks. The bits of the test parameter choose the
 * view and how it is filled.
 */
#include "examples/shared/Host.h"
#include "support/ControlTest.h"
#include "support/RandomSeed.h"
#include "zylcore/text/Convert.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/lists/CellView.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"

#include <algorithm>
#include <map>
#include <random>
#include <tuple>

namespace zylui::controls {

namespace {

struct Job {
    int number; // which it keeps
    std::string name;
    bool waits = false;

    // Compares the number alone, so Job{number, ""} finds a job whatever its name and state are.
    // Contents are compared with AsText.
    bool operator==(Job const& other) const { return number == other.number; }
};

enum Habit : unsigned {
    kTree = 1, // else a list
    kProgress = 2, // in the texts
    kLater = 4, // than people change something
    kSelecting = 8, // the first one
    kKept = 16, // rows, of which single ones come, go and move
    kSorted = 32, // by name
    kPanels = 64, // below the rows, with all that people press
    kAnswering = 128, // as people choose a row
};

std::string GetHabits(unsigned habits)
{
    constexpr char const* kNames[] = {
        "OfProgress", "Later", "Selecting", "Kept", "Sorted", "WithPanels", "Answering"};
    std::string name = habits & kTree ? "Tree" : "List";
    // The names follow the order of the bits from kProgress on. For kTree | kKept, which is 17,
    // only i = 3 meets a set bit, 2 << 3 = 16, and the result is "TreeKept".
    for (std::size_t i = 0; i < std::size(kNames); ++i)
        name += habits & kProgress << i ? kNames[i] : "";
    return name;
}

} // namespace

// A render queue. Each row says how far its job is, and has a box that lets it wait, a field with
// its name and a cross that takes it out. Jobs come, go on and end while people work there, and the
// owner fills all rows anew each time, or changes those that differ. What people do concerns the
// job at which they were, or none.
class RestlessQueueTest : public ControlTest, public testing::WithParamInterface<unsigned> {
protected:
    // The order counts: Press works out the column from it, Act draws from the parts before
    // kNowhere, and DoWithKeys lets the keys stay at those before kCross.
    enum Part { kBox, kName, kCross, kText, kNowhere };

    RestlessQueueTest()
    {
        window.UI_SetGlobalStructureRect({0, 0, 600, 500});
        content->UI_SetLocalRectF({0, 0, 600, 500});
        list.Init();
        list.SetRowHeight(kRow);
        tree.Init({});
        tree.SetAllowChildren(false);
        tree.SetWantsKeyboardFocus(true);
        tree.SetColumnWidth(0, 100);
        tree.SetColumnWidth(1, 200);
        tree.SetAccessibleCellDataFunction(
            Callback([this](TreeRowP const& row, ULong32) { return mTexts[row.get()]; }));
        // Tree rows get their controls only when they are reported here, and the check for
        // children keeps a second report from adding them twice. The row must be in mNumbers by
        // then, or at() throws.
        tree.SetRowVisibilityChangedCallback(Callback([this](TreeRowP const& row) {
            auto const parts = Has(kPanels) ? row->GetCustomChild() : row->GetCellView(1);
            if (parts && parts->ChildSize() == 0)
                AddParts(*parts, Has(kPanels) ? kLeft : 0, mNumbers.at(row.get()));
        }));
        if (Has(kAnswering)) {
            list.SetItemSelectedCallback(Callback([this] { ShowAll(); }));
            tree.SetRowsSelectionChangedCallback(Callback([this] { ShowAll(); }));
        }
        (Has(kTree) ? static_cast<ui::UI_Node&>(list) : tree).UI_Show(false);
    }

    void Live(unsigned round)
    {
        constexpr int kDeeds = 25;

        // The same round draws from the same random sequence. mLastNumber goes on, so no new job
        // shares a number with rows that kKept left from the round before, and the first Fill
        // takes those out.
        mHands.seed(round);
        jobs.clear();
        mStory.clear();
        mKeys = {0, kNowhere};
        for (int i = Pick(5); i >= 0; --i)
            Add(0);
        expected = jobs;
        Fill();
        for (int i = 0; i < kDeeds && !HasFailure(); ++i) {
            desk.Advance(1000); // or it might be a double click
            Act();
            Wait();
            Check(round);
        }
    }

private:
    static constexpr float kRow = 20, kLeft = 100, kPart = 60; // of a part in the row

    static bool Has(Habit habit) { return (GetParam() & habit) != 0; }
    int Pick(std::size_t count) { return int(mHands() % count); }
    void Tell(std::string const& deed) { mStory += deed + ", "; }

    static Job* Find(std::vector<Job>& all, int number)
    {
        auto const found = std::find(all.begin(), all.end(), Job{number, ""});
        return found == all.end() ? nullptr : &*found;
    }
    static bool IsBefore(Job const& one, Job const& other)
    {
        // The number decides between equal names, which are common as new jobs are all called
        // "job". Without it, std::sort could leave jobs and expected in different orders.
        return std::tie(one.name, one.number) < std::tie(other.name, other.number);
    }
    static std::string AsText(std::vector<Job> const& all)
    {
        std::string text;
        for (Job const& job : all)
            text += std::to_string(job.number) + job.name + (job.waits ? "(waits) " : " ");
        return text;
    }

    // The program

    void Add(std::size_t place)
    {
        int const number = ++mLastNumber;
        jobs.insert(jobs.begin() + std::ptrdiff_t(place), {number, "job"});
    }

    void AddParts(ui::UI_Container& row, float left, int number)
    {
        Job const& job = *Find(jobs, number);
        auto& box = host::Place<UI_Checkbox>(row, {left, 0, kPart, 18});
        box.SetWantsKeyboardFocus(true);
        box.SetChecked(job.waits);
        // Captures the number and not a place or pointer, since jobs move and end while their row
        // is shown.
        box.NotifyWhenChanged(Callback([this, number, &box] {
            Change(number, [&](Job& changed) { changed.waits = box.IsChecked(); });
        }));
        auto& name = host::Place<UI_TextEdit>(row, {left + kPart, 0, kPart, 18});
        name.SetValue(zylcore::utility::UTF8to16(job.name));
        name.NotifyWhenChanged(Callback([this, number, &name] {
            Change(number,
                [&](Job& changed) { changed.name = zylcore::utility::UTF16to8(name.GetValue()); });
        }));
        auto& cross = host::Place<UI_TextButton>(row, {left + 2 * kPart, 0, kPart, 18});
        cross.SetWantsKeyboardFocus(true);
        cross.NotifyWhenChanged(Callback([this, number] {
            jobs.erase(std::remove(jobs.begin(), jobs.end(), Job{number, ""}), jobs.end());
            ShowAll();
        }));
    }

    void Change(int number, std::function<void(Job&)> const& change)
    {
        // Comes before ShowAll, because the change reads the control, and filling at once may
        // destroy the row that holds it.
        if (Job* const job = Find(jobs, number)) // else it has ended
            change(*job);
        ShowAll();
    }

    void ShowAll()
    {
        if (Has(kLater))
            zylcore::threads::AsyncCallFromMainThread([this] { Fill(); });
        else
            Fill();
    }

    UTF16String GetText(Job const& job) const
    {
        std::string const progress = Has(kProgress) ? std::to_string(mProgress) : "";
        return zylcore::utility::UTF8to16(std::to_string(job.number) + job.name + " " + progress);
    }

    void Fill()
    {
        // Sorts jobs itself, so that place i in jobs is also row i in the view, which Press needs
        // to aim.
        if (Has(kSorted))
            std::sort(jobs.begin(), jobs.end(), IsBefore);
        Has(kTree) ? FillTree() : FillList();
    }

    void FillTree()
    {
        if (!Has(kKept)) {
            tree.RemoveAllRows(/*silent=*/true);
            mTexts.clear();
            mRows.clear();
        }
        for (auto const& [number, row] : std::map(mRows)) {
            if (!Find(jobs, number))
                tree.RemoveRow(row, /*topLevelOnly=*/true, /*noLayout=*/false), mRows.erase(number);
        }
        TreeRowP last;
        for (std::size_t i = 0; i < jobs.size(); ++i) {
            TreeRowP& row = mRows[jobs[i].number];
            bool const isNew = !row;
            if (isNew)
                row = new UI_MultiColumnTreeRow(/*isOpen=*/true, &tree);
            // Both maps go by the address of the row, which a later row may get again. So they are
            // written in each pass, and before InsertRow, which may bring the row into view.
            mTexts[row.get()] = GetText(jobs[i]);
            mNumbers[row.get()] = jobs[i].number;
            // The rows above are already right, so a kept row that is not here lies further down
            // and moves up. From 1, 2, 3 to 3, 1, 2 only row 3 is taken out and put in front, and
            // then 1 and 2 fit.
            if (tree.GetRow(ULong32(i)) != row) {
                if (!isNew)
                    tree.RemoveRow(row, /*topLevelOnly=*/true, /*noLayout=*/false);
                tree.InsertRow(row, nullptr, last, /*noLayout=*/true, /*noSort=*/true);
                if (isNew && Has(kPanels))
                    tree.SetRowHasCustomChild(row, true, kRow - 1);
                // The next GetRow has to find this row in place. If all rows are new, one layout
                // after the loop is enough.
                if (Has(kKept))
                    tree.LayoutAfterInsertRow(nullptr, /*noSort=*/true);
            }
            last = row;
        }
        tree.LayoutAfterInsertRow(nullptr, /*noSort=*/true);
        if (Has(kSelecting) && !jobs.empty())
            tree.SelectRow(tree.GetRow(0), true, /*silent=*/true, true);
    }

    void FillList()
    {
        if (!Has(kKept)) {
            list.ClearItems();
            mItems.clear();
        }
        auto const getPlace = [&](UI_ListBox::ItemP const& item) {
            std::size_t place = 0;
            while (list.GetItem(place) != item)
                ++place;
            return place;
        };
        for (auto const& [number, item] : std::map(mItems)) {
            if (!Find(jobs, number))
                list.RemoveItem(getPlace(item)), mItems.erase(number);
        }
        for (std::size_t i = 0; i < jobs.size(); ++i) {
            UI_ListBox::ItemP& item = mItems[jobs[i].number];
            if (!item) {
                item = list.CreateItem(GetText(jobs[i]));
                AddParts(*item, kLeft, jobs[i].number);
                list.InsertItem(i, item);
            } else if (list.GetItem(i) != item) {
                list.RemoveItem(getPlace(item));
                list.InsertItem(i, item);
            }
            item->GetItemLabel()->SetValue(GetText(jobs[i]));
        }
        if (Has(kSelecting) && !jobs.empty())
            list.SelectItem(0, /*replace=*/true, /*select=*/true);
    }

    // A timer, or several, while people do something
    void Wait()
    {
        for (int i = Pick(4); i > 0; --i) {
            switch (Pick(5)) {
            case 0:
                if (!jobs.empty()) {
                    std::size_t const place = std::size_t(Pick(jobs.size()));
                    Tell(std::to_string(jobs[place].number) + " ends");
                    // Goes by the number in jobs[place], so it must come before that job is erased
                    // from jobs.
                    expected.erase(
                        std::remove(expected.begin(), expected.end(), jobs[place]), expected.end());
                    jobs.erase(jobs.begin() + std::ptrdiff_t(place));
                }
                break;
            case 1:
                // With at most eight jobs, even rows with panels take only 8 * 2 * 20 = 320 of the
                // view's height of 400.
                if (jobs.size() < 8) {
                    std::size_t const place = std::size_t(Pick(jobs.size() + 1));
                    Add(place);
                    Tell(std::to_string(mLastNumber) + " comes");
                    // The place was drawn for jobs, so both vectors must have the same length
                    // here. With kSorted their order may differ until Check sorts expected.
                    expected.insert(expected.begin() + std::ptrdiff_t(place), jobs[place]);
                }
                break;
            case 2:
                ++mProgress;
                Tell("all go on");
                break;
            case 3:
                Tell("the other way round");
                std::reverse(jobs.begin(), jobs.end());
                std::reverse(expected.begin(), expected.end());
                break;
            default:
                Tell("refresh");
            }
            // Posted even if nothing has changed, and then run by the desk, so the view is also
            // refilled while Press holds the button down.
            zylcore::threads::AsyncCallFromMainThread([this] { Fill(); });
            desk.Run();
        }
    }

    // People

    void Act()
    {
        if (mKeys.second != kNowhere && Pick(2))
            PressKeys();
        else if (!jobs.empty())
            Press(std::size_t(Pick(jobs.size())), Part(Pick(kNowhere)));
    }

    void Press(std::size_t place, Part part)
    {
        constexpr char const* kNames[] = {"box", "name", "cross", "text"};
        int const number = jobs[place].number;
        Tell("press the " + std::string(kNames[part]) + " of " + std::to_string(number));
        ui::UI_Node& view = Has(kTree) ? static_cast<ui::UI_Node&>(tree) : list;
        // The middle of the part: 130 for the box, 190 for the name, 250 for the cross. The text
        // is pressed at 50, left of them.
        float const x = part == kText ? kLeft / 2 : kLeft + (float(part) + 0.5f) * kPart;
        float const row = Has(kPanels) ? 2 * float(place) + (part == kText ? 0 : 1) : float(place);
        MoveTo(view, {x, (row + 0.5f) * kRow});
        desk.Hold(VK_LBUTTON);
        if (part != kName)
            Wait();
        desk.Release(VK_LBUTTON);
        Tell("let go");
        // Goes by the number from before the wait. If that job has ended meanwhile, letting go
        // must change nothing.
        DoWithKeys({number, part});
    }

    void PressKeys()
    {
        auto const [number, part] = mKeys;
        if (part != kName) {
            Tell("Space");
            desk.Press(VK_SPACE);
            return DoWithKeys(mKeys);
        }
        std::string const name(1, char('a' + Pick(26)));
        Tell("type " + name);
        // Selects the old name, so that the letter replaces it.
        desk.Press('A', {VK_CONTROL});
        desk.Type(zylcore::utility::UTF8to16(name));
        desk.Press(VK_TAB); // to the cross
        if (Job* const job = Find(expected, number))
            job->name = name;
        mKeys = Find(expected, number) ? std::pair(number, kCross) : std::pair(0, kNowhere);
    }

    void DoWithKeys(std::pair<int, Part> const& at)
    {
        // Copied, because at may be mKeys itself, which is overwritten before these are last used.
        auto const [number, part] = at;
        Job* const job = Find(expected, number);
        // The keys stay at a box or a name. A cross takes its job away, and the text is no
        // control.
        mKeys = job && part < kCross ? at : std::pair(0, kNowhere);
        if (job && part == kBox)
            job->waits = !job->waits;
        if (job && part == kCross)
            expected.erase(expected.begin() + (job - expected.data()));
    }

    void Check(unsigned round)
    {
        // Lets posted fillings run first. Then jobs is compared and not the view, since a deed
        // that reached the wrong row has changed the wrong job through its callback.
        desk.Run();
        if (Has(kSorted))
            std::sort(expected.begin(), expected.end(), IsBefore);
        if (AsText(jobs) != AsText(expected))
            ADD_FAILURE() << "Round " << round << ": " << mStory << "\n  has " << AsText(jobs)
                          << "\n  and not " << AsText(expected);
    }

    UI_ListBox& list =
        host::Place<UI_ListBox>(*content, {0, 0, 300, 400}, false, false, false, false);
    UI_MultiColumnTree& tree = host::Place<UI_MultiColumnTree>(*content, {0, 0, 300, 400}, 2, kRow);
    std::vector<Job> jobs, expected;
    std::map<UI_MultiColumnTreeRow const*, UTF16String> mTexts;
    std::map<UI_MultiColumnTreeRow const*, int> mNumbers;
    std::map<int, TreeRowP> mRows; // by the numbers of their jobs
    std::map<int, UI_ListBox::ItemP> mItems;
    int mLastNumber = 0;
    int mProgress = 0;
    std::mt19937 mHands;
    std::string mStory;
    std::pair<int, Part> mKeys{0, kNowhere}; // at which job, and where there
};

TEST_P(RestlessQueueTest, WhatPeopleDoConcernsTheJobAtWhichTheyWere)
{
    constexpr unsigned kRounds = 20;
    // Each seed has twenty rounds of its own, seed 3 those from 60 to 79. So the round in a
    // message tells the seed: 47 / 20 is 2.
    unsigned const first = GetRandomSeed() * kRounds;
    for (unsigned round = first; round < first + kRounds && !HasFailure(); ++round)
        Live(round);
}

// kPanels comes only with kTree, as FillList makes no panels but Press would aim at them. The
// combinations differ, and so do their names, which googletest requires.
INSTANTIATE_TEST_SUITE_P(Views, RestlessQueueTest,
    testing::Values(0, kProgress | kLater, kLater | kSelecting, kKept, kKept | kSorted | kProgress,
        kTree, kTree | kProgress | kLater, kTree | kProgress | kSelecting, kTree | kKept,
        kTree | kKept | kSorted | kProgress, kTree | kPanels, kTree | kPanels | kKept | kLater,
        kAnswering, kAnswering | kKept | kSorted, kTree | kAnswering,
        kTree | kAnswering | kKept | kSorted | kPanels),
    [](auto const& view) { return GetHabits(view.param); });

} // namespace zylui::controls
