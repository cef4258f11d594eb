#pragma once

#include "RowDrop.h"
#include "RowSelection.h"
#include "TreeColumns.h"
#include "TreeHooks.h"

#include <map>
#include <memory>
#include <unordered_map>

namespace zylui::controls {

struct UI_MultiColumnTree::Parts {
    explicit Parts(ULong32 columnCount)
        : columns(columnCount)
    {
    }

    std::unique_ptr<TreeHooks> hooks = std::make_unique<TreeHooks>();
    TreeColumns columns;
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
