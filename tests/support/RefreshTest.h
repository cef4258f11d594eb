/*
 * Sets up controls whose owner refills them, so that tests can compare what people see before and
 * after. Each Make method places a control and returns a Refreshed, whose refresh does the owner's
 * work and whose tell gives the state as text. In fields, popups, numbers, trees and lists, a
 * change runs a callback that first stores what the owner now knows and then calls onHeard. A
 * refresh can bring back only what was stored that way or read from the control before it was
 * emptied.
 */
#pragma once

#include "support/FieldTest.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/entry/UI_SearchBox.h"
#include "zylui/lists/UI_GridControl.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/numbers/UI_ComboSliderT.h"
#include "zylui/popups/UI_PopupListBox.h"

#include <boost/make_shared.hpp>

#include <map>
#include <numeric>
#include <set>
#include <sstream>

namespace zylui::controls {

// A control with an owner who shows all again: he empties it, fills it with the same things and
// sets the value that he heard last.
struct Refreshed {
    // Keeps the control alive. The two functions hold plain references to it, so they may be
    // called only while it lives.
    boost::intrusive_ptr<ui::UI_Node> control;
    std::function<void()> refresh;
    std::function<std::string()> tell; // what people see there
};

inline std::string TellScrolled(UI_ScrollView const& view)
{
    // The upper left corner of the visible part: content scrolled down by 30 gives at 0, 30.
    PointT<float> const start = view.GetViewedContentRectF().GetOrigin();
    std::ostringstream told;
    told << " at " << start.x << ", " << start.y;
    return told.str();
}

// Letters, which people may drag into another order
class RefreshedGrid : public UI_GridControl {
public:
    RefreshedGrid()
        : UI_GridControl(30, 30, /*dragReorder=*/true)
    {
        // mOrder already has its letters here, since members are initialized before the body runs.
        Fill();
    }

    void Fill()
    {
        // The grid gets pointers into this array and GetOrder() reads through them later, so the
        // letters must outlive the call. C, for example, goes to letters[2].
        static char letters[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
        RemoveAllItems();
        for (char const letter : mOrder)
            AddItem(&letters[letter - 'A']);
    }
    std::string Tell() const
    {
        return GetOrder() + TellScrolled(*ChildGetAs<UI_ScrollView>(0, /*plain=*/false));
    }

private:
    std::string GetOrder() const
    {
        std::string order;
        // Positions in the grid start at 1, and the last one is the number of items.
        for (int position = 1; position <= GetNumItems(); ++position)
            order += *static_cast<char const*>(GetCellData(position));
        return order;
    }
    void DrawCell(drawbot::Drawbot*, RectT<float>, int) const override { }
    // Stores the order after a drag, or the next Fill() would undo it.
    void GridOrderChanged() override { mOrder = GetOrder(); }

    std::string mOrder = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
};

// Groups of rows, whose owner knows which are open and which are selected. People may drag them.
class RefreshedTree : public UI_MultiColumnTree {
public:
    // Says what the names are given to the tree for: as accessible text, as data to sort by, or
    // not at all. Only kToSort adds a header and turns off the dragging of rows.
    enum Texts { kForReaders, kToSort, kNoTexts };

    explicit RefreshedTree(Texts texts = kForReaders)
        : UI_MultiColumnTree(2)
    {
        Init(Flags<ULong32>());
        SetWantsKeyboardFocus(true);
        SetSupportMultipleSelections(true);
        SetSupportDragOverRow(true);
        SetSelectedRowsBeingDraggedCallback(Callback([](auto const&) { return false; }));
        SetDropSupportCallback(Callback([](auto, auto*) { return false; }));
        // Uses find() and not at(), because Fill() clears mNames: a question about an old row must
        // get an empty name, not an exception.
        auto const getName = Callback([this](TreeRowP const& row, ULong32) {
            auto const found = mNames.find(row.get()); // the row may have gone
            return found == mNames.end() ? UTF16String() : found->second;
        });
        if (texts == kForReaders)
            SetAccessibleCellDataFunction(getName);
        if (texts == kToSort) {
            boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow> const header(
                new UI_MultiColumnTreeHeaderRow(this));
            header->SetColumnWidth(1, 60);
            header->SetColumnWidth(2, 40);
            SetCellSortDataFunction(getName);
            SetAllowRowDragging(false); // out of their order
        }
        // MakeTree() sets another callback later, which therefore has to call KeepSelected()
        // itself.
        SetRowsSelectionChangedCallback(Callback([this] { KeepSelected(); }));
        SetRowDoubleClickedCallback(Callback([this](TreeRowP const& row, auto const&...) {
            mDoubleClicked = row ? mNames.at(row.get()) : L"none";
        }));
    }

    // Reads the rows before removing them, so their order and the open groups survive, even after
    // a drag; the selection comes from mSelected. The first call finds no rows and makes the
    // groups A to D with four rows each, such as A1 to A4.
    void Fill()
    {
        std::vector<Known> rows;
        for (ULong32 i = 0; i < CountRows(/*withChildren=*/false); ++i)
            rows.push_back(Know(*GetRow(i)));
        if (rows.empty()) {
            for (auto const* const group : {L"A", L"B", L"C", L"D"}) {
                rows.push_back({group});
                for (auto const* const take : {L"1", L"2", L"3", L"4"})
                    rows.back().rows.push_back({group + UTF16String(take)});
            }
        }
        // Silent, because KeepSelected() on an empty tree would wipe mSelected, which Append()
        // needs next. The names may go only now, as Know() has looked them up above.
        RemoveAllRows(/*silent=*/true);
        mNames.clear();
        TreeRowList selected;
        Append(nullptr, rows, selected);
        // One layout for all the rows, since Append() adds them without any.
        LayoutAfterInsertRow(nullptr, /*noSort=*/false);
        SelectRows(selected, /*exclusive=*/true, /*silent=*/true, /*clearCellSelection=*/true);
    }
    void KeepSelected() { mSelected = GetNames(); }
    std::string Tell() const
    {
        // With only group A open and A1 selected, this begins A A1 A2 A3 A4 B C D | A1 | and goes
        // on with the row last double-clicked and the scroll position.
        UTF16String rows;
        for (TreeRowP const& row : GetOpenedRows())
            rows += mNames.at(row.get()) + L' ';
        return zylcore::utility::UTF16to8(rows + L"| " + GetNames() + L"| " + mDoubleClicked)
            + TellScrolled(*GetScrollView())
            + (GetHeaderRow() ? " columns " + std::to_string(GetColumnWidth(0)) : "");
    }

private:
    // A copy of a row and all below it. It holds no pointer to the row and so outlasts
    // RemoveAllRows().
    struct Known {
        UTF16String name;
        bool isOpen = true;
        std::vector<Known> rows = {};
    };

    Known Know(UI_MultiColumnTreeRow const& row) const
    {
        Known known{mNames.at(&row), row.IsOpen()};
        for (TreeRowP const& child : row.GetChildRows())
            known.rows.push_back(Know(*child));
        return known;
    }
    void Append(TreeRowP const& parent, std::vector<Known> const& rows, TreeRowList& selected)
    {
        for (Known const& known : rows) {
            // The parent has to exist first, as the recursion attaches the children to it.
            TreeRowP const row = CreateAndAppendRow(parent, /*noLayout=*/true, known.isOpen);
            mNames[row.get()] = known.name;
            // mSelected has a space after each name, as in "A1 B ". With one in front of both
            // sides, only whole names match: B is found there, but A is not, although A1 is.
            if ((L' ' + mSelected).find(L' ' + known.name + L' ') != UTF16String::npos)
                selected.push_back(row);
            Append(row, known.rows, selected);
        }
    }
    UTF16String GetNames() const // of the selected rows
    {
        TreeRowList rows;
        GetSelectedRows(rows);
        std::set<UTF16String> sorted; // the owner may select them in another order
        for (TreeRowP const& row : rows)
            sorted.insert(mNames.at(row.get()) + L' ');
        return std::accumulate(sorted.begin(), sorted.end(), UTF16String());
    }

    // The keys are plain pointers and keep no row alive; Fill() renews them together with the
    // rows.
    std::map<UI_MultiColumnTreeRow const*, UTF16String> mNames;
    UTF16String mSelected;
    UTF16String mDoubleClicked;
};

// Controls with such an owner, at the upper left of the window
class RefreshTest : public FieldTest {
protected:
    // Looked up at the time of a change, so a test may set it after making the control.
    std::function<void()> onHeard = [] {}; // what he does when people have changed something

    template <class Control>
    boost::intrusive_ptr<Control> Place(Control* control, float height = 22)
    {
        return Show(control, {0, 0, 120, height});
    }

    boost::intrusive_ptr<UI_ListBox> PlaceList(bool showsBoxes)
    {
        auto const list = Place(new UI_ListBox(/*horizontal=*/false, showsBoxes,
                                    /*trackHighlight=*/true, /*wrap=*/false),
            96);
        list->Init();
        return list;
    }

    // What its owner has heard is told, too.
    template <class Field, class Value> Refreshed MakeField(Field* made, Value const& value)
    {
        auto const field = Place(made);
        field->SetValue(value);
        // Shared pointers, because the callback and the two functions each have their own copy of
        // the captures. The field itself is captured by reference: a counted pointer in the
        // field's own callback would keep it alive forever.
        auto const known = boost::make_shared<Value>(value);
        auto const told = boost::make_shared<UTF16String>(field->GetLabelText());
        field->NotifyWhenChanged(Callback([=, &field = *field] {
            *known = field.GetValue();
            *told = field.GetLabelText();
            onHeard();
        }));
        return {field, [=, &field = *field] { field.SetValue(*known); },
            [=, &field = *field] {
                // The label and then what the owner heard; the halves differ when the label
                // changed without a message.
                return zylcore::utility::UTF16to8(field.GetLabelText() + L" / " + *told);
            }};
    }

    template <class Popup> Refreshed MakePopup(Popup* made)
    {
        auto const popup = Place(made);
        popup->SetWantsKeyboardFocus(true);
        auto const known = boost::make_shared<UTF16String>(L"35");
        auto const refresh = [=, &popup = *popup] {
            popup.DeleteAllItems();
            for (auto const* const text : {L"18", L"35", L"42", L"50"})
                popup.AddItem(text);
            // Looks for the index anew, as the items are new. If that leaves the value below 0,
            // because the known text is none of the four, the text itself is set.
            popup.SetValue(popup.FindStringExact(*known));
            if (popup.GetValue() < 0)
                popup.SetValueString(*known, /*lookUp=*/true);
        };
        // Fills the popup before the callback is set, so onHeard isn't called for it.
        refresh();
        popup->NotifyWhenChanged(Callback([=, &popup = *popup] {
            *known = popup.GetValueString();
            onHeard();
        }));
        return {popup, refresh, [&popup = *popup] {
                    return zylcore::utility::UTF16to8(
                        popup.GetEditString() + L" / " + popup.GetValueString());
                }};
    }

    Refreshed MakeSearchBox()
    {
        auto const box = Place(new UI_SearchBox(/*isDropDown=*/true, /*hasHistory=*/true), 20);
        box->SetSearchHistory(
            boost::make_shared<std::list<UTF16String>>(std::list<UTF16String>{L"4 mm", L"42 mm"}));
        // Hands over a new list with the same entries. The text in the box isn't set again, so it
        // has to survive by itself; onHeard has no part here.
        auto const refresh = [&box = *box] {
            box.SetSearchHistory(
                boost::make_shared<std::list<UTF16String>>(*box.GetSearchHistory()));
        };
        return {box, refresh, [&box = *box] { return zylcore::utility::UTF16to8(box.GetValue()); }};
    }

    template <class Control> Refreshed MakeNumber(Control* made, float height = 22)
    {
        auto const control = Place(made, height);
        control->SetWantsKeyboardFocus(true);
        control->SetValue(35);
        auto const known = boost::make_shared<double>(35);
        control->NotifyWhenChanged(Callback([=, &control = *control] {
            *known = control.GetValue();
            onHeard();
        }));
        return {control, [=, &control = *control] { control.SetValue(*known); },
            [&control = *control] { return std::to_string(control.GetValue()); }};
    }
    // The caller has to pass the pointer on, for example to MakeNumber(), where a counted pointer
    // takes it.
    static UI_ComboSliderT<0>* NewSlider()
    {
        auto* const slider = new UI_ComboSliderT<0>(kSliderPointsUp);
        slider->SetExtent({0, 1000});
        slider->ShowEditBox();
        return slider;
    }

    Refreshed MakeTree(RefreshedTree::Texts texts = RefreshedTree::kForReaders)
    {
        auto const tree = Place(new RefreshedTree(texts), 96);
        tree->Fill();
        // Stores first, so that a refresh from within onHeard finds the new selection.
        tree->SetRowsSelectionChangedCallback(Callback([=, &tree = *tree] {
            tree.KeepSelected();
            onHeard();
        }));
        return {tree, [&tree = *tree] { tree.Fill(); }, [&tree = *tree] { return tree.Tell(); }};
    }

    Refreshed MakeList(bool showsBoxes, std::size_t count = 26)
    {
        auto const list = PlaceList(showsBoxes);
        list->SetSupportMultipleSelections(true);
        auto const known = boost::make_shared<std::set<unsigned long long>>();
        // Ways to replace the items, taken in turn. The filling below uses up kAtOnce, so a test's
        // first refresh goes one by one, its second in place and its third at once again.
        enum { kAtOnce, kOneByOne, kInPlace, kWays };
        auto const times = boost::make_shared<int>(0);
        auto const refresh = [=, &list = *list] {
            int const way = (*times)++ % kWays;
            // A copy, because the callback replaces *known, which the loop at the end would
            // otherwise be going through.
            auto const selected = *known; // he hears of each
            // The states must be read before the items go. The list may hold no more than count
            // items, or the index would leave the vector.
            std::vector<CheckboxValue> boxes(count, kCheckboxOff);
            for (std::size_t i = 0; i < list.CountItems(); ++i)
                boxes[i] = list.GetCheckboxState(i);
            if (way == kAtOnce)
                list.ClearItems();
            while (way == kOneByOne && list.CountItems() > 0)
                list.RemoveItem(0);
            for (std::size_t i = 0; i < boxes.size(); ++i) {
                // In place, each step swaps one item at its index and the later ones keep theirs:
                // a list of 26 goes to 25 and back.
                list.RemoveItem(i); // if it is there
                list.InsertItem(i, UTF16String{static_cast<wchar_t>(L'A' + i)});
                list.SetCheckboxState(i, boxes[i]);
            }
            for (auto const index : selected)
                list.SelectItem(index, /*replace=*/false, /*select=*/true);
        };
        refresh();
        // Tests begin at the top, wherever the filling has scrolled to.
        list->GetScrollView()->ScrollIntoView({0, 0, 1, 1}, /*updateNow=*/false);
        list->SetItemSelectedCallback(Callback([=, &list = *list] {
            *known = list.GetSelectedItems();
            onHeard();
        }));
        return {list, refresh, [=, &list = *list] {
                    // Item i holds the letter A + i, so indexes can be told as letters: items 1
                    // and 3 selected and box 2 checked give BD checked C, followed by the scroll
                    // position.
                    UTF16String texts;
                    for (auto const index : list.GetSelectedItems())
                        texts += static_cast<wchar_t>(L'A' + index);
                    texts += L" checked ";
                    for (std::size_t i = 0; showsBoxes && i < list.CountItems(); ++i) {
                        if (list.GetCheckboxState(i) == kCheckboxOn)
                            texts += static_cast<wchar_t>(L'A' + i);
                    }
                    return zylcore::utility::UTF16to8(texts) + TellScrolled(*list.GetScrollView());
                }};
    }

    Refreshed MakeGrid()
    {
        // The constructor has filled the grid already and GridOrderChanged() keeps the order, so
        // no callback is set and onHeard isn't called.
        auto const grid = Place(new RefreshedGrid, 96);
        return {grid, [&grid = *grid] { grid.Fill(); }, [&grid = *grid] { return grid.Tell(); }};
    }
};

} // namespace zylui::controls
