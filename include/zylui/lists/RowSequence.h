#pragma once

#include "zylui/Export.h"

#include <algorithm>
#include <boost/intrusive_ptr.hpp>
#include <cstddef>
#include <iterator>
#include <list>
#include <memory>
#include <vector>

namespace zylui::controls {

class RowSequence;
class UI_MultiColumnTreeRow;

using TreeRowP = boost::intrusive_ptr<UI_MultiColumnTreeRow>;
using TreeRows = std::vector<TreeRowP>;
using TreeRowList = std::list<TreeRowP>; // what owners hand over and get

// Rows that follow each other in a RowSequence
struct ZYLUI_API RowBlock {
    explicit RowBlock(RowSequence const& owner);
    ~RowBlock();

    RowSequence const& sequence;
    TreeRows rows;
    std::size_t index = 0; // as far as the sequence has counted
};

// Rows in their order: those that lie in the same row, or all that are opened.
//
// They lie in blocks of limited size, and each row knows its own. So a row is put in, taken out and
// found again, by its place or by itself, as fast among a hundred thousand as among a hundred.
class ZYLUI_API RowSequence {
public:
    class const_iterator;
    using const_reverse_iterator = std::reverse_iterator<const_iterator>;
    using value_type = TreeRowP;

    static constexpr std::size_t kNone = std::size_t(-1);

    RowSequence() = default;
    ~RowSequence() { clear(); }
    RowSequence(RowSequence const&) = delete;
    RowSequence& operator=(RowSequence const&) = delete;

    std::size_t size() const { return mSize; }
    bool empty() const { return mSize == 0; }
    inline const_iterator begin() const;
    inline const_iterator end() const;
    inline const_reverse_iterator rbegin() const;
    inline const_reverse_iterator rend() const;
    const_iterator GetIterator(std::size_t place) const;
    inline TreeRowP const& operator[](std::size_t place) const;
    TreeRowP const& front() const { return mBlocks.front().block->rows.front(); }
    TreeRowP const& back() const { return mBlocks.back().block->rows.back(); }
    operator TreeRowList() const; // for who keeps them
    operator TreeRows() const;

    bool Contains(UI_MultiColumnTreeRow const* row) const;
    std::size_t Find(UI_MultiColumnTreeRow const* row) const; // kNone for a row that lies elsewhere
    void Insert(std::size_t place, TreeRows const& rows);
    void Erase(std::size_t place, std::size_t count);
    void clear();

protected:
    struct Entry {
        std::unique_ptr<RowBlock> block; // never empty
        std::size_t count = 0; // of its rows
        float height = 0; // of all custom children in it

        // As far as the sequence has counted
        std::size_t first = 0; // place of the first row
        float heightBefore = 0;
    };
    using Blocks = std::vector<Entry>;

    enum class Kind : bool { kSiblings, kOpened }; // a row lies in one of each

    explicit RowSequence(Kind kind)
        : mKind(kind)
    {
    }

    float GetHeight(UI_MultiColumnTreeRow const& row) const; // of its custom child
    float Measure(TreeRows const& rows) const;
    void HeightChanged(RowBlock const& block);
    Entry const& GetEntry(RowBlock const& block) const;
    Entry const& GetEntry(std::size_t place) const; // the last one for the end

    // The last entry before the first one that passes the test, as all behind that do
    template <class IsBehind> Entry const& FindEntry(IsBehind const& isBehind) const
    {
        while (mCounted < mBlocks.size() && (mCounted == 0 || !isBehind(mBlocks[mCounted - 1])))
            CountNext();
        auto const counted = mBlocks.begin() + static_cast<std::ptrdiff_t>(mCounted);
        return *std::prev(std::partition_point(mBlocks.begin() + 1, counted,
            [&isBehind](Entry const& entry) { return !isBehind(entry); }));
    }

    mutable Blocks mBlocks;

private:
    RowBlock*& GetBlockOf(UI_MultiColumnTreeRow& row) const; // in whatever sequence it lies
    void CountNext() const;
    void Split(std::size_t block);

    std::size_t mSize = 0;
    mutable std::size_t mCounted = 0; // so many blocks know what lies before them
    Kind mKind = Kind::kSiblings;
};

class RowSequence::const_iterator {
public:
    using iterator_category = std::bidirectional_iterator_tag;
    using value_type = TreeRowP;
    using difference_type = std::ptrdiff_t;
    using pointer = TreeRowP const*;
    using reference = TreeRowP const&;

    explicit const_iterator(Blocks::const_iterator block, std::size_t place = 0)
        : mBlock(block)
        , mPlace(place)
    {
    }

    reference operator*() const { return mBlock->block->rows[mPlace]; }
    pointer operator->() const { return &**this; }
    const_iterator& operator++()
    {
        if (++mPlace == mBlock->count) {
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
    const_iterator& operator--()
    {
        if (mPlace == 0)
            mPlace = (--mBlock)->count;
        --mPlace;
        return *this;
    }
    const_iterator operator--(int)
    {
        const_iterator const old = *this;
        --*this;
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

RowSequence::const_iterator RowSequence::begin() const
{
    return const_iterator(mBlocks.begin());
}

RowSequence::const_iterator RowSequence::end() const
{
    return const_iterator(mBlocks.end());
}

RowSequence::const_reverse_iterator RowSequence::rbegin() const
{
    return const_reverse_iterator(end());
}

RowSequence::const_reverse_iterator RowSequence::rend() const
{
    return const_reverse_iterator(begin());
}

TreeRowP const& RowSequence::operator[](std::size_t place) const
{
    return *GetIterator(place);
}

} // namespace zylui::controls
