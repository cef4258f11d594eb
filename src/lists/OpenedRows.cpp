#include "zylui/lists/OpenedRows.h"

#include <cmath>
#include <iterator>

namespace zylui::controls {

namespace {

constexpr std::size_t kBlockSize = 256; // after a split; twice as much before

} // namespace

std::size_t OpenedRows::size() const
{
    return empty() ? 0 : mBlocks.back()->first + mBlocks.back()->rows.size();
}

OpenedRows::Blocks::const_iterator OpenedRows::GetBlock(std::size_t place) const
{
    auto const after = std::upper_bound(mBlocks.begin(), mBlocks.end(), place,
        [](std::size_t wanted, auto const& block) { return wanted < block->first; });
    return std::prev(after);
}

OpenedRows::const_iterator OpenedRows::GetIterator(std::size_t place) const
{
    auto const block = GetBlock(place);
    return const_iterator(block, place - (*block)->first);
}

std::size_t OpenedRows::Find(UI_MultiColumnTreeRow const* row) const
{
    if (!row || !row->mOpenedBlock)
        return kNone;
    OpenedRowBlock const& block = *row->mOpenedBlock;
    auto const found = std::find(block.rows.begin(), block.rows.end(), row);
    return block.first + static_cast<std::size_t>(found - block.rows.begin());
}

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

// Changes

void OpenedRows::Insert(std::size_t place, TreeRows const& rows)
{
    if (rows.empty())
        return;
    if (empty())
        mBlocks.push_back(std::make_unique<OpenedRowBlock>());
    auto const index = static_cast<std::size_t>(GetBlock(place) - mBlocks.begin());
    OpenedRowBlock& block = *mBlocks[index];
    for (auto const& row : rows) {
        row->mOpenedBlock = &block;
        block.height += GetHeight(*row);
    }
    block.rows.insert(block.rows.begin() + static_cast<std::ptrdiff_t>(place - block.first),
        rows.begin(), rows.end());
    if (block.rows.size() > 2 * kBlockSize)
        Split(index);
    UpdateFrom(index);
}

void OpenedRows::Split(std::size_t index)
{
    OpenedRowBlock& block = *mBlocks[index];
    Blocks others;
    for (std::size_t first = kBlockSize; first < block.rows.size(); first += kBlockSize) {
        auto const begin = block.rows.begin() + static_cast<std::ptrdiff_t>(first);
        auto const count = std::min(kBlockSize, block.rows.size() - first);
        others.push_back(std::make_unique<OpenedRowBlock>());
        OpenedRowBlock& other = *others.back();
        other.rows.assign(std::make_move_iterator(begin),
            std::make_move_iterator(begin + static_cast<std::ptrdiff_t>(count)));
        for (auto const& row : other.rows)
            row->mOpenedBlock = &other;
        Measure(other);
    }
    block.rows.resize(kBlockSize);
    Measure(block);
    mBlocks.insert(mBlocks.begin() + static_cast<std::ptrdiff_t>(index) + 1,
        std::make_move_iterator(others.begin()), std::make_move_iterator(others.end()));
}

void OpenedRows::Erase(std::size_t place, std::size_t count)
{
    if (count == 0)
        return;
    auto const first = static_cast<std::size_t>(GetBlock(place) - mBlocks.begin());
    TreeRows erased; // the last holders of rows let go when all is in order again
    std::size_t offset = place - mBlocks[first]->first;
    for (std::size_t index = first; erased.size() < count; ++index, offset = 0) {
        OpenedRowBlock& block = *mBlocks[index];
        auto const begin = block.rows.begin() + static_cast<std::ptrdiff_t>(offset);
        auto const end = begin
            + static_cast<std::ptrdiff_t>(
                std::min(count - erased.size(), block.rows.size() - offset));
        std::for_each(begin, end, [](auto const& row) { row->mOpenedBlock = nullptr; });
        erased.insert(erased.end(), std::make_move_iterator(begin), std::make_move_iterator(end));
        block.rows.erase(begin, end);
        if (block.height != 0)
            Measure(block);
    }
    mBlocks.erase(std::remove_if(mBlocks.begin(), mBlocks.end(),
                      [](auto const& block) { return block->rows.empty(); }),
        mBlocks.end());
    UpdateFrom(first);
}

void OpenedRows::clear()
{
    Blocks const blocks = std::exchange(mBlocks, {});
    for (auto const& block : blocks) {
        for (auto const& row : block->rows)
            row->mOpenedBlock = nullptr;
    }
}

// What the blocks behind this one know of those before them
void OpenedRows::UpdateFrom(std::size_t index)
{
    for (; index < mBlocks.size(); ++index) {
        if (index == 0) {
            mBlocks[0]->first = 0;
            mBlocks[0]->heightBefore = 0;
            continue;
        }
        OpenedRowBlock const& before = *mBlocks[index - 1];
        mBlocks[index]->first = before.first + before.rows.size();
        mBlocks[index]->heightBefore = before.heightBefore + before.height;
    }
}

// Heights

float OpenedRows::GetHeight(UI_MultiColumnTreeRow const& row)
{
    return row.IsOpen() && row.HasCustomChild() ? row.GetCustomChildHeight() + kTreeLine : 0;
}

void OpenedRows::Measure(OpenedRowBlock& block)
{
    block.height = 0;
    for (auto const& row : block.rows)
        block.height += GetHeight(*row);
}

void OpenedRows::CustomChildChanged(UI_MultiColumnTreeRow const* row)
{
    if (!row->mOpenedBlock)
        return;
    OpenedRowBlock& block = *row->mOpenedBlock;
    Measure(block);
    UpdateFrom(static_cast<std::size_t>(GetBlock(block.first) - mBlocks.begin()));
}

float OpenedRows::GetCustomChildHeights() const
{
    return empty() ? 0 : mBlocks.back()->heightBefore + mBlocks.back()->height;
}

float OpenedRows::GetTop(std::size_t place, float step) const
{
    if (empty())
        return 0;
    OpenedRowBlock const& block = **GetBlock(place);
    float top = static_cast<float>(place) * step + block.heightBefore;
    if (block.height != 0) {
        for (std::size_t i = 0; i < place - block.first; ++i)
            top += GetHeight(*block.rows[i]);
    }
    return top;
}

std::size_t OpenedRows::FindAt(float y, float step) const
{
    if (empty())
        return kNone;
    auto const getTop = [step](OpenedRowBlock const& block) {
        return static_cast<float>(block.first) * step + block.heightBefore;
    };
    auto const after = std::upper_bound(mBlocks.begin() + 1, mBlocks.end(), y,
        [&](float wanted, auto const& block) { return wanted < getTop(*block); });
    OpenedRowBlock const& block = **std::prev(after);
    float rest = std::max(0.f, y - getTop(block));
    std::size_t const last = block.rows.size() - 1;
    if (block.height == 0)
        return block.first
            + static_cast<std::size_t>(std::min(static_cast<float>(last), rest / step));

    std::size_t place = 0;
    for (; place < last; ++place) {
        rest -= step + GetHeight(*block.rows[place]);
        if (rest < 0)
            break;
    }
    return block.first + place;
}

} // namespace zylui::controls
