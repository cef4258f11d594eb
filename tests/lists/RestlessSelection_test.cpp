/*
 * Drives a tree and a list box with random clicks, keys and calls, and after each one compares
 * their selection with a small model. ChosenRows is the model for the tree and ChosenItems for the
 * list box, as the two follow different rules. In both fixtures Act draws one deed, does it to the
 * control and to the model, and notes it in done, from which GetLast makes the message for a
 * failure. The models must take part in each deed, because every comparison builds on the state
 * that the earlier ones left.
 */
#include "support/RandomSeed.h"
#include "support/TreeTest.h"
#include "zylui/lists/UI_ListBox.h"

#include <random>
#include <set>

// People and their program select at random. What is selected then, and from where keys go on, is
// what a plain list of the chosen places says.
namespace zylui::controls {

namespace {

constexpr int kNone = -1;
constexpr int kCount = 10;
// Two headings lie together and one is the last row, so a step has to pass over both 3 and 4, and
// End leads to 8 and not to 9.
constexpr int kHeadings[] = {3, 4, 9}; // which people cannot select

bool IsHeading(int place)
{
    return std::find(std::begin(kHeadings), std::end(kHeadings), place) != std::end(kHeadings);
}

// The next one in that direction that people can select, from there on
int Find(int place, int step)
{
    // The place itself counts, so callers who want the next one add the step first. Find(3, 1) is
    // 5, Find(5, 1) is 5 as well, and Find(9, 1) is kNone, as is any start outside the rows.
    while (place >= 0 && place < kCount && IsHeading(place))
        place += step;
    return place >= 0 && place < kCount ? place : kNone;
}

class Chooser {
public:
    int Pick(int count) { return static_cast<int>(mRandom() % static_cast<unsigned>(count)); }
    bool Toss() { return Pick(2) == 0; }
    int PickSelectable()
    {
        int place = kNone;
        do
            place = Pick(kCount);
        while (IsHeading(place));
        return place;
    }

private:
    std::mt19937 mRandom{GetRandomSeed()};
};

// Rows

using Places = std::vector<int>;

// In the order in which they were selected. Keys go on from the last one.
struct ChosenRows {
    // The test compares this with the tree's own list in order, so it matters where a row is put
    // in.
    Places rows;
    int anchor = kNone;
    bool arePicked = false; // one by one, so they make no range

    bool Has(int row) const { return std::find(rows.begin(), rows.end(), row) != rows.end(); }
    void Remove(int row) { rows.erase(std::remove(rows.begin(), rows.end(), row), rows.end()); }
    void Choose(int row)
    {
        if (row != kNone) {
            rows = {row};
            anchor = row;
        }
    }
    void SelectAll()
    {
        // From top to bottom, so keys then go on from row 8. The anchor stays where it was.
        rows.clear();
        for (int row = 0; row < kCount; ++row) {
            if (!IsHeading(row))
                rows.push_back(row);
        }
    }
    void DeselectAll()
    {
        rows.clear();
        anchor = kNone;
    }

    void Click(int row)
    {
        arePicked = false;
        Choose(row);
    }
    void PickOne(int row)
    {
        arePicked = true;
        // Also set if the click deselects the row. When nothing is left, Begin starts beside it.
        anchor = row;
        if (Has(row))
            Remove(row);
        else
            rows.push_back(row);
    }
    void ExtendTo(int row)
    {
        if (rows.empty())
            return Click(row);
        arePicked = false;
        KeepAnchor();
        // The range starts from the last row, not from the anchor, and the new rows follow in the
        // direction of the click: {2} extended to 6 becomes {2, 5, 6}.
        if (!Has(row))
            return AddRange(rows.back(), row);
        // A click on a selected row shortens the selection to it. In {2, 5, 6} a click on 5 keeps
        // what is not below 5, which gives {2, 5}. Whether it runs down or up is told by its first
        // and last row, and std::max and std::min see to it that the first one stays.
        int const first = rows.front();
        bool const isDownwards = first <= rows.back();
        Places left;
        for (int const other : rows) {
            if (isDownwards ? other <= std::max(row, first) : other >= std::min(row, first))
                left.push_back(other);
        }
        // Nothing was cut off, so the order stays too, and keys go on from the same row as before.
        if (left.size() == rows.size())
            return;
        rows = left;
        MakeLast(row);
    }

    void Move(int step, bool extends)
    {
        if (extends)
            KeepAnchor();
        if (rows.empty()) {
            Choose(Begin(step));
        } else {
            // Rows picked one by one make no range that could grow, so only the last one stays and
            // the extension starts there. This also happens if there is no next row.
            if (extends && arePicked && rows.size() > 1)
                Choose(rows.back());
            int const last = rows.back();
            int const next = Find(last + step, step);
            if (next == kNone) {
            } else if (!extends) {
                Choose(next);
            } else if (!Has(next)) {
                rows.push_back(next);
            } else {
                // The way leads back over a selected row, so the one just left is dropped: from
                // {2, 5, 6} upwards, 6 goes and 5 is the last.
                Remove(last);
                MakeLast(next);
            }
        }
        arePicked = false;
    }
    void MoveToEnd(int step, bool extends)
    {
        int const end = step < 0 ? 0 : kCount - 1;
        if (extends && !rows.empty()) {
            KeepAnchor();
            // A second model serves only to build the range from the anchor. With the anchor at 2,
            // End gives {2, 5, 6, 7, 8}, whatever else was selected.
            ChosenRows range;
            range.rows = {anchor};
            range.AddRange(anchor, end);
            Replace(range.rows);
        } else {
            Choose(Find(end, -step));
        }
        arePicked = false;
    }

    // Who selects the same rows again leaves people where they are.
    void Replace(Places const& others)
    {
        // Compared as sets, so {5, 2} leaves {2, 5} alone, with 5 still the last.
        if (std::set<int>(rows.begin(), rows.end()) != std::set<int>(others.begin(), others.end()))
            rows = others;
    }

private:
    void MakeLast(int row)
    {
        Remove(row);
        rows.push_back(row);
    }
    void AddRange(int from, int to)
    {
        int const step = from < to ? 1 : -1;
        // Steps before it adds, so from is left out and to is included, unless it is a heading or
        // already selected.
        for (int row = from; row != to;) {
            row += step;
            if (!IsHeading(row) && !Has(row))
                rows.push_back(row);
        }
    }
    void KeepAnchor()
    {
        // A row that has been deselected cannot hold a range, so the last selected one takes over.
        // With no rows the old anchor stays, as Begin needs it.
        if (!rows.empty() && !Has(anchor))
            anchor = rows.back();
    }
    // Beside the row that people let go of, and else the first one
    int Begin(int step) const
    {
        // Upwards the anchor itself counts, downwards only what follows it. After 5 was let go, Up
        // selects 5 again and Down selects 6. After 8 there is nothing below, so both select 8.
        // Without an anchor, kNone + 1 is 0, and both select row 0.
        int const above = anchor == kNone ? kNone : Find(anchor, -1);
        int const below = Find(anchor + 1, 1);
        return below != kNone && (step > 0 || above == kNone) ? below : above;
    }
};

class RestlessSelectionTest : public TreeTest {
protected:
    RestlessSelectionTest()
    {
        tree->SetWantsKeyboardFocus(true);
        tree->SetSupportMultipleSelections(true);
        tree->SetNumberOfColumns(2); // all rows are in view
        TreeRowP parent; // some lie in others
        for (int row = 0; row < kCount; ++row) {
            // Every third row starts anew at the top level, and the others lie in the one before:
            // a holds b, which holds c, and d is at the top again.
            rows.push_back(
                Append(std::string(1, char('a' + row)), row % 3 == 0 ? nullptr : parent));
            rows.back()->SetUserSelectable(!IsHeading(row));
            parent = rows.back();
        }
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
        tree->SetCellSortDataFunction(Callback([this](TreeRowP const& row, ULong32) {
            return UTF16String(1, static_cast<wchar_t>(names.at(row.get())[0]));
        }));
        tree->SetRowsSelectionChangedCallback(Callback([this](TreeRowList const& before) {
            // Keeps only the first notice of a deed, which has to tell the selection from before
            // all of it.
            if (!told)
                told = GetPlaces(before);
        }));
        tree->UI_GainKeyboardFocus(ui::kFocusRestored);
    }

    Places GetPlaces(TreeRowList const& list) const
    {
        Places places;
        for (TreeRowP const& row : list)
            places.push_back(int(std::find(rows.begin(), rows.end(), row) - rows.begin()));
        return places;
    }
    Places GetSelection() const
    {
        TreeRowList list;
        tree->GetSelectedRows(list);
        return GetPlaces(list);
    }

    void Click(int row, int heldKey)
    {
        desk.Advance(1000); // or it would be a double click
        if (heldKey)
            desk.Hold(heldKey);
        ControlTest::Click(*tree->GetContentView(), rows[size_t(row)]->GetCellRect(1).GetCenter());
        if (heldKey)
            desk.Release(heldKey);
    }
    void Press(int key, bool withShift)
    {
        if (withShift)
            desk.Press(key, {VK_SHIFT});
        else
            desk.Press(key);
    }

    void Act() // answers what people or the program did
    {
        int const row = any.PickSelectable();
        bool const flag = any.Toss();
        int const step = any.Toss() ? 1 : -1;
        TreeRowP const target = rows[size_t(row)];
        std::pair<char const*, std::function<void()>> const acts[] = {
            {"click",
                [&] {
                    Click(row, 0);
                    chosen.Click(row);
                }},
            {"click with Control",
                [&] {
                    Click(row, VK_CONTROL);
                    chosen.PickOne(row);
                }},
            {"click with Shift",
                [&] {
                    Click(row, VK_SHIFT);
                    chosen.ExtendTo(row);
                }},
            {"arrow key",
                [&] {
                    Press(step > 0 ? VK_DOWN : VK_UP, flag);
                    chosen.Move(step, flag);
                }},
            {"arrow key with Shift",
                [&] {
                    Press(step > 0 ? VK_DOWN : VK_UP, true);
                    chosen.Move(step, true);
                }},
            {"Home or End",
                [&] {
                    Press(step > 0 ? VK_END : VK_HOME, flag);
                    chosen.MoveToEnd(step, flag);
                }},
            {"letter",
                [&] {
                    desk.Press('A' + row);
                    chosen.Choose(row);
                }},
            {"Control and A",
                [&] {
                    desk.Press('A', {VK_CONTROL});
                    chosen.SelectAll();
                }},
            {"SelectRow",
                [&] {
                    isSilent = any.Toss();
                    tree->SelectRow(target, /*exclusive=*/flag, isSilent, true);
                    // Calls by the program change the rows but neither the anchor nor arePicked,
                    // so this does not go through Choose or PickOne.
                    if (flag)
                        chosen.Replace({row});
                    else if (!chosen.Has(row))
                        chosen.rows.push_back(row);
                }},
            {"SelectRows",
                [&] {
                    isSilent = any.Toss();
                    Places places(kCount);
                    std::iota(places.begin(), places.end(), 0);
                    std::shuffle(
                        places.begin(), places.end(), std::mt19937(unsigned(any.Pick(999))));
                    // Takes one to four places in random order. Once the headings are out there
                    // may be none left, as with 3 and 9, and then nothing is selected. The shuffle
                    // is seeded from any, so it repeats with the seed.
                    places.resize(size_t(1 + any.Pick(4)));
                    places.erase(
                        std::remove_if(places.begin(), places.end(), IsHeading), places.end());
                    if (places.empty())
                        return;
                    TreeRowList list;
                    for (int const place : places)
                        list.push_back(rows[size_t(place)]);
                    tree->SelectRows(list, /*exclusive=*/true, isSilent, true);
                    chosen.Replace(places);
                }},
            {"DeselectRow",
                [&] {
                    isSilent = any.Toss();
                    tree->DeselectRow(target, /*all=*/false, isSilent);
                    chosen.Remove(row);
                }},
            {"DeselectAllRows",
                [&] {
                    isSilent = any.Toss();
                    tree->DeselectAllRows(isSilent);
                    chosen.DeselectAll();
                }},
        };
        auto const& [name, act] = acts[any.Pick(std::size(acts))];
        done.push_back(std::string(name) + " " + names[target.get()] + (flag ? " +" : " -")
            + (step > 0 ? " down" : " up"));
        act();
    }

    TreeRows rows;
    Chooser any;
    ChosenRows chosen;
    // Empty means that no notice came, which differs from a notice that nothing had been selected.
    std::optional<Places> told;
    bool isSilent = false;
    std::vector<std::string> done;
};

// Items

struct ChosenItems {
    std::set<unsigned long long> items;
    int anchor = kNone;
    bool maySeveral = false;
    bool mayNone = false;

    bool Has(int item) const { return items.count(static_cast<unsigned long long>(item)) > 0; }
    void Add(int item)
    {
        items.insert(static_cast<unsigned long long>(item));
        anchor = item;
    }
    void Choose(int item)
    {
        if (item == kNone)
            return;
        items.clear();
        Add(item);
    }
    void Deselect(int item)
    {
        items.erase(static_cast<unsigned long long>(item));
        if (anchor == item)
            anchor = kNone;
        // If the list must not be empty, the first item steps in: with only 5 selected,
        // deselecting 5 gives {0}. The anchor was cleared above, and Add sets it to 0.
        if (items.empty() && !mayNone)
            Add(Find(0, 1));
    }
    void PickOne(int item)
    {
        if (Has(item))
            Deselect(item);
        else if (maySeveral)
            Add(item);
        else
            Choose(item);
    }
    void ExtendTo(int item)
    {
        if (!maySeveral || anchor == kNone)
            return Choose(item);
        // Unlike in the tree, a range only adds and the anchor stays. From 2 to 6 it adds 2, 5 and
        // 6, and a later click on 5 with Shift leaves 6 selected.
        for (int i = std::min(item, anchor); i <= std::max(item, anchor); ++i) {
            if (!IsHeading(i))
                items.insert(static_cast<unsigned long long>(i));
        }
    }
    void Move(int step)
    {
        int const end = step > 0 ? kCount - 1 : 0;
        // Without an anchor the keys come in from the far end: Down selects 0, and Up selects 8,
        // as 9 is a heading. At 0, Up chooses 0 again and drops the others. At 8, Down finds
        // nothing, and all stays as it is.
        if (anchor == kNone)
            Choose(Find(kCount - 1 - end, step));
        else
            Choose(Find(anchor == end ? anchor : anchor + step, step));
    }
};

class RestlessItemsTest : public ControlTest {
protected:
    RestlessItemsTest()
    {
        list->Init();
        for (int item = 0; item < kCount; ++item) {
            list->AppendItem(UTF16String(1, static_cast<wchar_t>(L'a' + item)));
            list->GetItem(unsigned(item))->SetSelectable(!IsHeading(item));
        }
        list->UI_GainKeyboardFocus(ui::kFocusRestored);
        desk.Run();
    }

    void Click(int item, int heldKey)
    {
        if (heldKey)
            desk.Hold(heldKey);
        ControlTest::Click(*list->GetItem(unsigned(item)), {30, 5});
        if (heldKey)
            desk.Release(heldKey);
    }

    void Act()
    {
        int const item = any.PickSelectable();
        int const step = any.Toss() ? 1 : -1;
        auto const place = static_cast<unsigned long long>(item);
        std::pair<char const*, std::function<void()>> const acts[] = {
            {"click",
                [&] {
                    Click(item, 0);
                    chosen.Choose(item);
                }},
            {"click with Control",
                [&] {
                    Click(item, VK_CONTROL);
                    chosen.PickOne(item);
                }},
            {"click with Shift",
                [&] {
                    Click(item, VK_SHIFT);
                    chosen.ExtendTo(item);
                }},
            {"arrow key",
                [&] {
                    desk.Press(step > 0 ? VK_DOWN : VK_UP);
                    chosen.Move(step);
                }},
            {"Home or End",
                [&] {
                    desk.Press(step > 0 ? VK_END : VK_HOME);
                    chosen.Choose(Find(step > 0 ? kCount - 1 : 0, -step));
                }},
            {"letter",
                [&] {
                    desk.Press('A' + item); // which leads on from there
                    // No other item begins with this letter, so if the keys are already there,
                    // nothing changes, not even when several are selected.
                    if (item != chosen.anchor)
                        chosen.Choose(item);
                }},
            {"SelectItem in place of the others",
                [&] {
                    list->SelectItem(place, /*replace=*/true, /*select=*/true);
                    chosen.Choose(item);
                }},
            {"SelectItem",
                [&] {
                    list->SelectItem(place, /*replace=*/false, /*select=*/true);
                    chosen.maySeveral ? chosen.Add(item) : chosen.Choose(item);
                }},
            {"DeselectItem",
                [&] {
                    // The flag is drawn at random because the model expects the same result either
                    // way.
                    list->DeselectItem(place, /*replace=*/any.Toss());
                    chosen.Deselect(item);
                }},
            {"DeselectAllItems",
                [&] {
                    list->DeselectAllItems();
                    // If the list must have a selection, the call is expected to change nothing.
                    if (chosen.mayNone)
                        chosen = {{}, kNone, chosen.maySeveral, chosen.mayNone};
                }},
            {"options",
                [&] {
                    // Allows an empty selection first, so that DeselectAllItems can clear the
                    // list, and draws the real option afterwards. The list may then be empty
                    // although mayNone is false, until the next deed selects something.
                    chosen = {{}, kNone, any.Toss(), /*mayNone=*/true};
                    list->SetSupportNoneSelected(true);
                    list->DeselectAllItems();
                    chosen.mayNone = any.Toss();
                    list->SetSupportNoneSelected(chosen.mayNone);
                    list->SetSupportMultipleSelections(chosen.maySeveral);
                }},
        };
        auto const& [name, act] = acts[any.Pick(std::size(acts))];
        done.push_back(std::string(name) + " " + char('a' + item) + (step > 0 ? " down" : " up"));
        act();
        desk.Press(VK_F9); // people have seen it, and the program selects another one
    }

    boost::intrusive_ptr<UI_ListBox> const list =
        Show(new UI_ListBox(false, false, false, false), {10, 10, 150, 250});
    Chooser any;
    ChosenItems chosen;
    std::vector<std::string> done;
};

// What led there
std::string GetLast(std::vector<std::string> const& done)
{
    std::string text;
    // Starts at most eight from the end. std::min keeps the unsigned difference from wrapping when
    // fewer are there.
    for (std::size_t i = done.size() - std::min<std::size_t>(done.size(), 8); i < done.size(); ++i)
        text += done[i] + "\n";
    return text;
}

} // namespace

TEST_F(RestlessSelectionTest, RowsAreSelectedAsInAPlainList)
{
    for (int round = 0; round < 1000; ++round) {
        Places const before = GetSelection();
        told.reset();
        isSilent = false;
        Act();
        ASSERT_EQ(GetSelection(), chosen.rows) << GetLast(done);
        // Owners hear of each change, and what was selected before
        bool const hasChanged = before != chosen.rows;
        // A silent call must bring no notice, and any other change must bring one. A notice
        // without a change is let through.
        ASSERT_TRUE(isSilent ? !told : told || !hasChanged) << GetLast(done);
        // Passes if there was no notice. Otherwise the owner must have been given the rows from
        // before the deed, in their order.
        ASSERT_EQ(told.value_or(before), before) << GetLast(done);
    }
}

TEST_F(RestlessItemsTest, ItemsAreSelectedAsInAPlainList)
{
    for (int round = 0; round < 1000; ++round) {
        Act();
        ASSERT_EQ(list->GetSelectedItems(), chosen.items) << GetLast(done);
        for (int item = 0; item < kCount; ++item)
            ASSERT_EQ(list->GetItem(unsigned(item))->IsSelected(), chosen.Has(item));
    }
}

} // namespace zylui::controls
