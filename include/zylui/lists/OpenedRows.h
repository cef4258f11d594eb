#pragma once

#include "zylui/lists/UI_MultiColumnTreeRow.h"

#include <cstddef>
#include <memory>

namespace zylui::controls {

// Rows that follow each other in an OpenedRows
struct OpenedRowBlock {
    std::size_t first = 0; // place of the first row
    float heightBefore = 0; // of all custom children before the first row
    float height = 0; // of those in this block
    TreeRows rows;
};

// Between two opened rows, where dragged ones may go
struct RowGap {
    static constexpr ULong32 kAnyLevel = 0xFFFFFFFF;

    Long32 behind = -2; // which opened row; -1: before the first one; -2: no gap
    ULong32 level = kAnyLevel; // or further up in the tree: 0 is the top level
};

// The rows of a tree that are not hidden in closed ones, from top to bottom.
//
// They lie in blocks of limited size, and each row knows its own. So a row is put in, taken out and
// found again, by its place, by its height or by itself, as fast among a hundred thousand as among
// a hundred.
class ZYLUI_API OpenedRows {
public:
    class const_iterator;

    static constexpr std::size_t kNone = std::size_t(-1);

    OpenedRows() = default;
    ~OpenedRows() { clear(); }
    OpenedRows(OpenedRows const&) = delete;
    OpenedRows& operator=(OpenedRows const&) = delete;

    std::size_t size() const;
    bool empty() const { return mBlocks.empty(); }
    inline const_iterator begin() const;
    inline const_iterator end() const;
    const_iterator GetIterator(std::size_t place) const;
    inline TreeRowP const& operator[](std::size_t place) const;
    TreeRowP const& front() const { return mBlocks.front()->rows.front(); }
    TreeRowP const& back() const { return mBlocks.back()->rows.back(); }
    inline operator TreeRowList() const; // for who keeps them
    RowGap GetGapBeside(std::size_t place, bool above) const;

    // Those that users may select
    TreeRowP FindSelectable(std::size_t place, int step) const; // from there on; null for none
    TreeRowList GetSelectable(std::size_t from, std::size_t to) const; // in that order

    std::size_t Find(UI_MultiColumnTreeRow const* row) const; // kNone when it is not here
    void Insert(std::size_t place, TreeRows const& rows);
    void Erase(std::size_t place, std::size_t count);
    void clear();

    // Heights. A row takes its step, and what its open custom child needs.
    float GetTop(std::size_t place, float step) const; // that of size(): the end of the last row
    std::size_t FindAt(float y, float step) const; // the row there; past the ends the nearest one
    float GetCustomChildHeights() const; // all together
    void CustomChildChanged(UI_MultiColumnTreeRow const* row); // opened, closed, or new in size

private:
    using Blocks = std::vector<std::unique_ptr<OpenedRowBlock>>;

    static float GetHeight(UI_MultiColumnTreeRow const& row); // of its custom child
    static void Measure(OpenedRowBlock& block);

    Blocks::const_iterator GetBlock(std::size_t place) const;
    void Split(std::size_t block);
    void UpdateFrom(std::size_t block);

    Blocks mBlocks; // none is empty
};

class OpenedRows::const_iterator {
public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = TreeRowP;
    using difference_type = std::ptrdiff_t;
    using pointer = TreeRowP const*;
    using reference = TreeRowP const&;

    explicit const_iterator(Blocks::const_iterator block, std::size_t place = 0)
        : mBlock(block)
        , mPlace(place)
    {
    }

    reference operator*() const { return (*mBlock)->rows[mPlace]; }
    pointer operator->() const { return &**this; }
    const_iterator& operator++()
    {
        if (++mPlace == (*mBlock)->rows.size()) {
            ++mBlock;
            mPlace = 0;
        }
        return *this;
    }
    const_iterator operator++(int)
    {
        const_iterator const old = *this;
        ++*this;
        return old;
    }

    friend bool operator==(const_iterator const& a, const_iterator const& b)
    {
        return a.mBlock == b.mBlock && a.mPlace == b.mPlace;
    }
    friend bool operator!=(const_iterator const& a, const_iterator const& b) { return !(a == b); }

private:
    Blocks::const_iterator mBlock;
    std::size_t mPlace; // in the block
};

OpenedRows::const_iterator OpenedRows::begin() const
{
    return const_iterator(mBlocks.begin());
}

OpenedRows::const_iterator OpenedRows::end() const
{
    return const_iterator(mBlocks.end());
}

TreeRowP const& OpenedRows::operator[](std::size_t place) const
{
    return *GetIterator(place);
}

inline OpenedRows::operator TreeRowList() const
{
    return {begin(), end()};
}

} // namespace zylui::controls
