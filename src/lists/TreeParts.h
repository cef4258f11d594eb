#pragma once

#include "CallHook.h"
#include "RowDrop.h"
#include "RowSelection.h"
#include "TreeColumns.h"

#include <map>
#include <unordered_map>

namespace zylui::controls {

// Whether the rows are in the order of the sorting function, but for one that came since then
struct RowOrder {
    bool isSorted = false;
    UI_MultiColumnTreeRow const* newRow = nullptr; // which may have gone

    void Add(UI_MultiColumnTreeRow const& row)
    {
        isSorted = isSorted && (!newRow || newRow == &row);
        newRow = &row;
    }
    void Remove(UI_MultiColumnTreeRow const& row)
    {
        if (newRow == &row)
            newRow = nullptr;
    }
};

struct UI_MultiColumnTree::Parts {
    explicit Parts(ULong32 columnCount)
        : columns(columnCount)
    {
    }

    TreeColumns columns;
    RowOrder order;
    RowSelection selection;
    RowDrop drop;

    int tellingOfCell = 0;
    int resizingColumns = 0;

    // While the rows are sorted, the text of each is asked for once.
    using SortTexts = std::unordered_map<UI_MultiColumnTreeRow const*, UTF16String>;
    std::map<ULong32, SortTexts> sortTexts; // by column
    int sorting = 0;
};

} // namespace zylui::controls
