/*
 * Keeps a sequence in one std::vector with a run of unused slots, the gap, where values last came
 * or went. Indexes count values only, so an index at or past the gap skips its length to reach the
 * slot. Away from the end, Insert and Take first move the gap to the index; then one fills its
 * first slot and the other widens it by the slot taken. While the gap has slots, at least one
 * value follows it, so push_back and pop_back can work on the last slot.
 */
#pragma once

#include <boost/iterator/iterator_facade.hpp>

#include <algorithm>
#include <cstddef>
#include <iterator>
#include <utility>
#include <vector>

namespace zylui::utility {

// A vector with room for more where the last one came or went, and at the end. So an owner who
// changes one place after the other moves only what lies between them, not all that follows.
template <class T> class GapVector {
public:
    using value_type = T;

    // Holds an index instead of an address, so it outlives reallocation and moves of the gap, but
    // after an Insert or Take before it, it stands for a neighbouring value.
    template <class Vector, class Value>
    class IteratorT : public boost::iterator_facade<IteratorT<Vector, Value>, Value,
                          boost::random_access_traversal_tag> {
    public:
        IteratorT() = default;
        IteratorT(Vector& vector, std::size_t index)
            : mVector(&vector)
            , mIndex(static_cast<std::ptrdiff_t>(index))
        {
        }
        operator IteratorT<Vector const, Value const>() const
        {
            return {*mVector, static_cast<std::size_t>(mIndex)};
        }
        // Hides the facade's own operator, which may return a proxy instead of a reference.
        Value& operator[](std::ptrdiff_t count) const { return *(*this + count); }

    private:
        friend class boost::iterator_core_access;
        template <class, class> friend class IteratorT;

        Value& dereference() const { return (*mVector)[static_cast<std::size_t>(mIndex)]; }
        void increment() { ++mIndex; }
        void decrement() { --mIndex; }
        void advance(std::ptrdiff_t count) { mIndex += count; }
        template <class V, class W> std::ptrdiff_t distance_to(IteratorT<V, W> const& other) const
        {
            return other.mIndex - mIndex;
        }
        template <class V, class W> bool equal(IteratorT<V, W> const& other) const
        {
            return mIndex == other.mIndex;
        }

        Vector* mVector = nullptr;
        std::ptrdiff_t mIndex = 0;
    };
    using iterator = IteratorT<GapVector, T>;
    using const_iterator = IteratorT<GapVector const, T const>;
    using reverse_iterator = std::reverse_iterator<iterator>;
    using const_reverse_iterator = std::reverse_iterator<const_iterator>;

    iterator begin() { return {*this, 0}; }
    const_iterator begin() const { return {*this, 0}; }
    iterator end() { return {*this, size()}; }
    const_iterator end() const { return {*this, size()}; }
    reverse_iterator rbegin() { return reverse_iterator(end()); }
    const_reverse_iterator rbegin() const { return const_reverse_iterator(end()); }
    reverse_iterator rend() { return reverse_iterator(begin()); }
    const_reverse_iterator rend() const { return const_reverse_iterator(begin()); }

    std::size_t size() const { return mValues.size() - mGap; }
    bool empty() const { return size() == 0; }
    T& operator[](std::size_t index) { return mValues[GetSlot(index)]; }
    T const& operator[](std::size_t index) const { return mValues[GetSlot(index)]; }
    T const& at(std::size_t index) const
    {
        // The check comes before GetSlot because adding the gap to a huge index could wrap round
        // to a valid slot; size() of the storage makes at() throw.
        return mValues.at(index < size() ? GetSlot(index) : mValues.size());
    }

    // The index may be at most size(). Taking the value by value keeps it intact when it is copied
    // from an element that moves here.
    void Insert(std::size_t index, T value)
    {
        if (index == size()) {
            bool const isFull = mValues.size() == mValues.capacity();
            // With 8 slots, all of the capacity, and a gap of 5, the 3 values close up and the
            // freed slots are used again, without reallocation.
            if (isFull && mGap > size()) // as in a log whose first lines go
                CloseGap();
            mValues.push_back(std::move(value));
            return;
        }
        // Inserting at 1 into 4 values makes 8 slots with the gap at 4 to 7; moving it puts the
        // last three values into slots 5 to 7, and slot 1 takes the new one.
        if (mGap == 0) {
            std::size_t const count = size();
            mValues.resize(2 * count);
            mGapStart = mGap = count;
        }
        MoveGap(index);
        mValues[mGapStart++] = std::move(value);
        --mGap;
    }

    T Take(std::size_t index)
    {
        T value = std::move((*this)[index]);
        if (index + 1 == size()) {
            mValues.pop_back();
        } else {
            MoveGap(index);
            ++mGap;
        }
        // Removing the last value can leave the gap at the end, where the next pop_back would drop
        // an unused slot instead of a value.
        if (mGapStart == size())
            CloseGap();
        return value;
    }

    void clear() { *this = {}; }

private:
    std::size_t GetSlot(std::size_t index) const
    {
        return index < mGapStart ? index : index + mGap;
    }

    void MoveGap(std::size_t index)
    {
        auto const at = [this](std::size_t slot) {
            return mValues.begin() + static_cast<std::ptrdiff_t>(slot);
        };
        // Source and target may overlap, so the direction matters: from A B C _ _ D to index 1, C
        // moves before B, giving A _ _ B C D.
        if (mGap > 0 && index < mGapStart)
            std::move_backward(at(index), at(mGapStart), at(mGapStart + mGap));
        else if (mGap > 0)
            std::move(at(mGapStart + mGap), at(index + mGap), at(mGapStart));
        mGapStart = index;
    }

    void CloseGap()
    {
        MoveGap(size());
        mValues.resize(size());
        mGap = 0;
    }

    std::vector<T> mValues; // those in the gap are empty
    std::size_t mGapStart = 0;
    std::size_t mGap = 0;
};

} // namespace zylui::utility
