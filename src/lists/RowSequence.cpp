#include "zylui/lists/RowSequence.h"

#include "zylui/lists/UI_MultiColumnTreeRow.h"

#include <numeric>

namespace zylui::controls {

namespace {

constexpr std::size_t kBlockSize = 256; // after a split; twice as much before

} // namespace

RowBlock::RowBlock(RowSequence const& owner)
    : sequence(owner)
{
}

RowBlock::~RowBlock() = default;

RowSequence::operator TreeRowList() const
{
    return {begin(), end()};
}

RowSequence::operator TreeRows() const
{
    TreeRows rows;
    rows.reserve(size());
    rows.assign(begin(), end());
    return rows;
}

RowBlock*& RowSequence::GetBlockOf(UI_MultiColumnTreeRow& row) const
{
    return mKind == Kind::kOpened ? row.mOpenedBlock : row.mSiblingBlock;
}

// What lies before a block is counted when someone asks, and no further. So rows that come and go
// one by one don't count all that lie behind them each time.

void RowSequence::CountNext() const
{
    Entry& entry = mBlocks[mCounted];
    entry.block->index = mCounted;
    entry.first = 0;
    entry.heightBefore = 0;
    if (mCounted > 0) {
        Entry const& before = mBlocks[mCounted - 1];
        entry.first = before.first + before.count;
        entry.heightBefore = before.heightBefore + before.height;
    }
    ++mCounted;
}

RowSequence::Entry const& RowSequence::GetEntry(RowBlock const& block) const
{
    while (block.index >= mCounted || mBlocks[block.index].block.get() != &block)
        CountNext();
    return mBlocks[block.index];
}

RowSequence::Entry const& RowSequence::GetEntry(std::size_t place) const
{
    return FindEntry([place](Entry const& entry) { return place < entry.first; });
}

RowSequence::const_iterator RowSequence::GetIterator(std::size_t place) const
{
    Entry const& entry = GetEntry(place);
    return const_iterator(
        mBlocks.begin() + static_cast<std::ptrdiff_t>(entry.block->index), place - entry.first);
}

bool RowSequence::Contains(UI_MultiColumnTreeRow const* row) const
{
    RowBlock const* const block =
        row ? GetBlockOf(const_cast<UI_MultiColumnTreeRow&>(*row)) : nullptr;
    return block && &block->sequence == this;
}

std::size_t RowSequence::Find(UI_MultiColumnTreeRow const* row) const
{
    if (!Contains(row))
        return kNone;
    RowBlock const& block = *GetBlockOf(const_cast<UI_MultiColumnTreeRow&>(*row));
    auto found = std::prev(block.rows.end()); // mostly, where rows are appended
    if (*found != row)
        found = std::find(block.rows.begin(), found, row);
    return GetEntry(block).first + static_cast<std::size_t>(found - block.rows.begin());
}

// Changes

void RowSequence::Insert(std::size_t place, TreeRows const& rows)
{
    if (rows.empty())
        return;
    if (empty())
        mBlocks.push_back({std::make_unique<RowBlock>(*this)});
    std::size_t const index = GetEntry(place).block->index;
    Entry& entry = mBlocks[index];
    for (auto const& row : rows)
        GetBlockOf(*row) = entry.block.get();
    TreeRows& blockRows = entry.block->rows;
    blockRows.insert(blockRows.begin() + static_cast<std::ptrdiff_t>(place - entry.first),
        rows.begin(), rows.end());
    entry.count += rows.size();
    entry.height += Measure(rows);
    mSize += rows.size();
    mCounted = index + 1;
    if (entry.count > 2 * kBlockSize)
        Split(index);
}

void RowSequence::Split(std::size_t index)
{
    TreeRows const rows = std::exchange(mBlocks[index].block->rows, {});
    Blocks blocks;
    for (std::size_t first = 0; first < rows.size(); first += kBlockSize) {
        auto const begin = rows.begin() + static_cast<std::ptrdiff_t>(first);
        std::size_t const count = std::min(kBlockSize, rows.size() - first);
        blocks.push_back({std::make_unique<RowBlock>(*this), count});
        RowBlock& block = *blocks.back().block;
        block.rows.assign(begin, begin + static_cast<std::ptrdiff_t>(count));
        blocks.back().height = Measure(block.rows);
        for (auto const& row : block.rows)
            GetBlockOf(*row) = &block;
    }
    auto const place = mBlocks.begin() + static_cast<std::ptrdiff_t>(index);
    *place = std::move(blocks.front());
    mBlocks.insert(place + 1, std::make_move_iterator(blocks.begin() + 1),
        std::make_move_iterator(blocks.end()));
    mCounted = index;
}

void RowSequence::Erase(std::size_t place, std::size_t count)
{
    if (count == 0)
        return;
    Entry const& start = GetEntry(place);
    std::size_t const first = start.block->index;
    std::size_t offset = place - start.first;
    std::size_t index = first;
    TreeRows erased; // the last holders of rows let go when all is in order again
    for (; erased.size() < count; ++index, offset = 0) {
        Entry& entry = mBlocks[index];
        TreeRows& rows = entry.block->rows;
        std::size_t const part = std::min(count - erased.size(), entry.count - offset);
        auto const begin = rows.begin() + static_cast<std::ptrdiff_t>(offset);
        auto const end = begin + static_cast<std::ptrdiff_t>(part);
        std::for_each(begin, end, [this](auto const& row) { GetBlockOf(*row) = nullptr; });
        erased.insert(erased.end(), std::make_move_iterator(begin), std::make_move_iterator(end));
        rows.erase(begin, end);
        entry.count -= part;
        if (entry.height != 0)
            entry.height = Measure(rows);
    }
    auto const behind = mBlocks.begin() + static_cast<std::ptrdiff_t>(index);
    mBlocks.erase(std::remove_if(mBlocks.begin() + static_cast<std::ptrdiff_t>(first), behind,
                      [](Entry const& entry) { return entry.count == 0; }),
        behind);
    mSize -= count;
    mCounted = first;
}

void RowSequence::clear()
{
    Blocks const blocks = std::exchange(mBlocks, {});
    mSize = 0;
    mCounted = 0;
    for (auto const& entry : blocks) {
        for (auto const& row : entry.block->rows)
            GetBlockOf(*row) = nullptr;
    }
}

// Heights

float RowSequence::GetHeight(UI_MultiColumnTreeRow const& row) const
{
    return mKind == Kind::kOpened && row.IsOpen() && row.HasCustomChild()
        ? row.GetCustomChildHeight() + kTreeLine
        : 0;
}

float RowSequence::Measure(TreeRows const& rows) const
{
    return std::accumulate(rows.begin(), rows.end(), 0.f,
        [this](float height, auto const& row) { return height + GetHeight(*row); });
}

void RowSequence::HeightChanged(RowBlock const& block)
{
    std::size_t const index = GetEntry(block).block->index;
    mBlocks[index].height = Measure(block.rows);
    mCounted = index + 1;
}

} // namespace zylui::controls
