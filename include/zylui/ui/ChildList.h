#pragma once

#include <boost/intrusive_ptr.hpp>
#include <boost/iterator/iterator_facade.hpp>

#include <cstddef>
#include <iterator>
#include <vector>

namespace zylui::ui {

class UI_Node;

// Nodes in their order, with room for more where the last one came or went, and at the end. So an
// owner who changes one place after the other moves only the nodes between them, not all that
// follow.
class ChildList {
public:
    using value_type = boost::intrusive_ptr<UI_Node>;

    template <class List, class Node>
    class IteratorT : public boost::iterator_facade<IteratorT<List, Node>, Node,
                          boost::random_access_traversal_tag> {
    public:
        IteratorT() = default;
        IteratorT(List& list, std::size_t index)
            : mList(&list)
            , mIndex(static_cast<std::ptrdiff_t>(index))
        {
        }
        operator IteratorT<List const, Node const>() const
        {
            return {*mList, static_cast<std::size_t>(mIndex)};
        }
        Node& operator[](std::ptrdiff_t count) const { return *(*this + count); }

    private:
        friend class boost::iterator_core_access;
        template <class, class> friend class IteratorT;

        Node& dereference() const { return (*mList)[static_cast<std::size_t>(mIndex)]; }
        void increment() { ++mIndex; }
        void decrement() { --mIndex; }
        void advance(std::ptrdiff_t count) { mIndex += count; }
        template <class L, class N> std::ptrdiff_t distance_to(IteratorT<L, N> const& other) const
        {
            return other.mIndex - mIndex;
        }
        template <class L, class N> bool equal(IteratorT<L, N> const& other) const
        {
            return mIndex == other.mIndex;
        }

        List* mList = nullptr;
        std::ptrdiff_t mIndex = 0;
    };
    using iterator = IteratorT<ChildList, value_type>;
    using const_iterator = IteratorT<ChildList const, value_type const>;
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

    std::size_t size() const { return mNodes.size() - mRoom; }
    bool empty() const { return size() == 0; }
    value_type& operator[](std::size_t index) { return mNodes[GetSlot(index)]; }
    value_type const& operator[](std::size_t index) const { return mNodes[GetSlot(index)]; }

    void Insert(std::size_t index, value_type node);
    value_type Take(std::size_t index);

private:
    std::size_t GetSlot(std::size_t index) const
    {
        return index < mRoomStart ? index : index + mRoom;
    }
    void MoveRoom(std::size_t index);
    void LeaveRoomToVector();

    std::vector<value_type> mNodes; // null where there is room
    std::size_t mRoomStart = 0;
    std::size_t mRoom = 0; // between nodes; the vector has its own at the end
};

} // namespace zylui::ui
