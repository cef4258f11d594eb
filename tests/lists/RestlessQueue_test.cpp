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

namespace zylui::controls {

namespace {

struct Job {
    int number; // which it keeps
    std::string name;
    bool waits = false;

    bool operator==(Job const& other) const { return number == other.number; }
};

struct QueueView {
    bool isTree, changesTexts, fillsLater, selects;
};

} // namespace

// A render queue. Each row says how far its job is, and has a box that lets it wait, a field with
// its name and a cross that takes it out. Jobs come, go on and end while people work there, and the
// owner fills all rows anew each time. What people do concerns the job at which they were, or none.
class RestlessQueueTest : public ControlTest, public testing::WithParamInterface<QueueView> {
protected:
    enum Part { kBox, kName, kCross, kText, kNowhere };

    RestlessQueueTest()
    {
        list.Init();
        list.SetRowHeight(kRow);
        tree.Init({});
        tree.SetAllowChildren(false);
        tree.SetWantsKeyboardFocus(true);
        tree.SetColumnWidth(0, 100);
        tree.SetColumnWidth(1, 200);
        tree.SetAccessibleCellDataFunction(
            Callback([this](TreeRowP const& row, ULong32) { return mTexts[row.get()]; }));
        tree.SetRowVisibilityChangedCallback(Callback([this](TreeRowP const& row) {
            if (auto const cell = row->GetCellView(1); cell && cell->ChildSize() == 0)
                AddParts(*cell, 0, mNumbers.at(row.get()));
        }));
        (GetParam().isTree ? static_cast<ui::UI_Node&>(list) : tree).UI_Show(false);
    }

    void Live(unsigned round)
    {
        constexpr int kDeeds = 25;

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

    int Pick(std::size_t count) { return int(mHands() % count); }
    void Tell(std::string const& deed) { mStory += deed + ", "; }

    static Job* Find(std::vector<Job>& all, int number)
    {
        auto const found = std::find(all.begin(), all.end(), Job{number, ""});
        return found == all.end() ? nullptr : &*found;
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
        if (Job* const job = Find(jobs, number)) // else it has ended
            change(*job);
        ShowAll();
    }

    void ShowAll()
    {
        if (GetParam().fillsLater)
            zylcore::threads::AsyncCallFromMainThread([this] { Fill(); });
        else
            Fill();
    }

    void Fill()
    {
        auto const getText = [this](Job const& job) {
            std::string const progress = GetParam().changesTexts ? std::to_string(mProgress) : "";
            return zylcore::utility::UTF8to16(
                std::to_string(job.number) + job.name + " " + progress);
        };
        if (GetParam().isTree) {
            tree.RemoveAllRows(/*silent=*/true);
            mTexts.clear();
            for (Job const& job : jobs) {
                auto const row = tree.CreateAndAppendRow(nullptr, /*noLayout=*/true, true);
                mTexts[row.get()] = getText(job);
                mNumbers[row.get()] = job.number;
            }
            tree.LayoutAfterInsertRow(nullptr, /*noSort=*/true);
            if (GetParam().selects && !jobs.empty())
                tree.SelectRow(tree.GetRow(0), true, /*silent=*/true, true);
        } else {
            list.ClearItems();
            for (Job const& job : jobs) {
                list.AppendItem(getText(job));
                AddParts(*list.GetItem(list.CountItems() - 1), kLeft, job.number);
            }
            if (GetParam().selects && !jobs.empty())
                list.SelectItem(0, /*replace=*/true, /*select=*/true);
        }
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
                    expected.erase(
                        std::remove(expected.begin(), expected.end(), jobs[place]), expected.end());
                    jobs.erase(jobs.begin() + std::ptrdiff_t(place));
                }
                break;
            case 1:
                if (jobs.size() < 8) {
                    std::size_t const place = std::size_t(Pick(jobs.size() + 1));
                    Add(place);
                    Tell(std::to_string(mLastNumber) + " comes");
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
        ui::UI_Node& view = GetParam().isTree ? static_cast<ui::UI_Node&>(tree) : list;
        float const x = part == kText ? kLeft / 2 : kLeft + (float(part) + 0.5f) * kPart;
        MoveTo(view, {x, (float(place) + 0.5f) * kRow});
        desk.Hold(VK_LBUTTON);
        if (part != kName)
            Wait();
        desk.Release(VK_LBUTTON);
        Tell("let go");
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
        desk.Press('A', {VK_CONTROL});
        desk.Type(zylcore::utility::UTF8to16(name));
        desk.Press(VK_TAB); // to the cross
        if (Job* const job = Find(expected, number))
            job->name = name;
        mKeys = Find(expected, number) ? std::pair(number, kCross) : std::pair(0, kNowhere);
    }

    void DoWithKeys(std::pair<int, Part> const& at)
    {
        auto const [number, part] = at;
        Job* const job = Find(expected, number);
        mKeys = job && part < kCross ? at : std::pair(0, kNowhere);
        if (job && part == kBox)
            job->waits = !job->waits;
        if (job && part == kCross)
            expected.erase(expected.begin() + (job - expected.data()));
    }

    void Check(unsigned round)
    {
        desk.Run();
        if (AsText(jobs) != AsText(expected))
            ADD_FAILURE() << "Round " << round << ": " << mStory << "\n  has " << AsText(jobs)
                          << "\n  and not " << AsText(expected);
    }

    UI_ListBox& list =
        host::Place<UI_ListBox>(*content, {0, 0, 300, 200}, false, false, false, false);
    UI_MultiColumnTree& tree = host::Place<UI_MultiColumnTree>(*content, {0, 0, 300, 200}, 2, kRow);
    std::vector<Job> jobs, expected;
    std::map<UI_MultiColumnTreeRow const*, UTF16String> mTexts;
    std::map<UI_MultiColumnTreeRow const*, int> mNumbers;
    int mLastNumber = 0;
    int mProgress = 0;
    std::mt19937 mHands;
    std::string mStory;
    std::pair<int, Part> mKeys{0, kNowhere}; // at which job, and where there
};

TEST_P(RestlessQueueTest, WhatPeopleDoConcernsTheJobAtWhichTheyWere)
{
    constexpr unsigned kRounds = 20;
    unsigned const first = GetRandomSeed() * kRounds;
    for (unsigned round = first; round < first + kRounds && !HasFailure(); ++round)
        Live(round);
}

INSTANTIATE_TEST_SUITE_P(Views, RestlessQueueTest,
    testing::Values(QueueView{false, false, false, false}, QueueView{false, true, true, false},
        QueueView{false, false, true, true}, QueueView{true, false, false, false},
        QueueView{true, true, true, false}, QueueView{true, true, false, true}),
    [](auto const& view) {
        return std::string(view.param.isTree ? "Tree" : "List")
            + (view.param.changesTexts ? "OfProgress" : "") + (view.param.fillsLater ? "Later" : "")
            + (view.param.selects ? "Selecting" : "");
    });

} // namespace zylui::controls
