#pragma once

#include "support/ControlTest.h"
#include "zylui/lists/CellView.h"
#include "zylui/lists/UI_MultiColumnTree.h"

#include <map>
#include <sstream>

namespace zylui::controls {

// A tree in a window, whose rows have names. It is 200 wide and has room for ten rows.
class TreeTest : public ControlTest {
protected:
    explicit TreeTest(ULong32 columns = 3)
        : tree(Show(new UI_MultiColumnTree(columns), {10, 10, 200, 191}))
    {
        tree->Init(Flags<ULong32>());
    }

    TreeRowP Append(std::string const& name, TreeRowP const& parent = nullptr, bool isOpen = true)
    {
        TreeRowP const row = tree->CreateAndAppendRow(parent, /*noLayout=*/true, isOpen);
        names[row.get()] = name;
        return row;
    }

    // The names one after the other, with a dot for each level
    template <class Rows> std::string AsText(Rows const& rows) const
    {
        std::string text;
        for (TreeRowP const& row : rows) {
            if (!text.empty())
                text += ' ';
            text += std::string(row->GetLevel(), '.') + names.at(row.get());
        }
        return text;
    }
    std::string GetOpened() const { return AsText(tree->GetOpenedRows()); }
    std::string GetVisible() const { return AsText(tree->GetVisibleRows()); }
    std::string GetSelected() const
    {
        TreeRowList rows;
        tree->GetSelectedRows(rows);
        return AsText(rows);
    }

    // Writes what was selected before and what is now.
    void ListenToSelection()
    {
        tree->SetRowsSelectionChangedCallback(Callback([this](TreeRowList const& before) {
            heard.push_back(AsText(before) + " > " + GetSelected());
        }));
    }

    // Paints whatever waits for it.
    void Paint() { desk.Run(); }

    std::map<UI_MultiColumnTreeRow const*, std::string> names;
    boost::intrusive_ptr<UI_MultiColumnTree> tree;
};

} // namespace zylui::controls
