#include "zylui/lists/OpenedRows.h"

namespace zylui::controls {

namespace {

float GetHeight(RowSum const& rows, float step)
{
    return static_cast<float>(rows.opened) * step + rows.customChildren;
}

} // namespace

// Above a row lies the end of whatever is open before it, so its level decides.
RowGap OpenedRows::GetGapBeside(std::size_t place, bool above) const
{
    auto const row = static_cast<Long32>(place);
    return above ? RowGap{row - 1, (*this)[place]->GetLevel()} : RowGap{row};
}

TreeRowP OpenedRows::FindSelectable(std::size_t place, int step) const
{
    while (place < size() && !(*this)[place]->IsUserSelectable())
        place += static_cast<std::size_t>(step);
    return place < size() ? (*this)[place] : nullptr;
}

TreeRowList OpenedRows::GetSelectable(std::size_t from, std::size_t to) const
{
    TreeRowList rows;
    for (std::size_t place = from;; place < to ? ++place : --place) {
        if ((*this)[place]->IsUserSelectable())
            rows.push_back((*this)[place]);
        if (place == to)
            return rows;
    }
}

// Heights

float OpenedRows::GetTop(std::size_t place, float step) const
{
    return GetHeight(place < size() ? GetPosition(place).before : GetSum(), step);
}

std::optional<float> OpenedRows::GetTop(UI_MultiColumnTreeRow const& row, float step) const
{
    auto const before = GetBefore(&row);
    return before ? std::optional(GetHeight(*before, step)) : std::nullopt;
}

std::size_t OpenedRows::FindAt(float y, float step) const
{
    if (empty())
        return kNone;
    auto const isBehind = [=](RowSum const& before) { return GetHeight(before, step) > y; };
    return FindLast(isBehind).before.opened;
}

} // namespace zylui::controls
