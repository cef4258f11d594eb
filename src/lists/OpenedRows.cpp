#include "zylui/lists/OpenedRows.h"

namespace zylui::controls {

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

void OpenedRows::CustomChildChanged(UI_MultiColumnTreeRow const* row)
{
    if (row->mOpenedBlock)
        HeightChanged(*row->mOpenedBlock);
}

float OpenedRows::GetCustomChildHeights() const
{
    if (empty())
        return 0;
    Entry const& last = GetEntry(*mBlocks.back().block);
    return last.heightBefore + last.height;
}

float OpenedRows::GetTop(std::size_t place, float step) const
{
    if (empty())
        return 0;
    Entry const& entry = GetEntry(place);
    float top = static_cast<float>(place) * step + entry.heightBefore;
    if (entry.height != 0) {
        for (std::size_t i = 0; i < place - entry.first; ++i)
            top += GetHeight(*entry.block->rows[i]);
    }
    return top;
}

std::size_t OpenedRows::FindAt(float y, float step) const
{
    if (empty())
        return kNone;
    auto const getTop = [step](Entry const& entry) {
        return static_cast<float>(entry.first) * step + entry.heightBefore;
    };
    Entry const& entry = FindEntry([&](Entry const& other) { return y < getTop(other); });
    float rest = std::max(0.f, y - getTop(entry));
    std::size_t const last = entry.count - 1;
    if (entry.height == 0)
        return entry.first
            + static_cast<std::size_t>(std::min(static_cast<float>(last), rest / step));

    std::size_t place = 0;
    for (; place < last; ++place) {
        rest -= step + GetHeight(*entry.block->rows[place]);
        if (rest < 0)
            break;
    }
    return entry.first + place;
}

} // namespace zylui::controls
