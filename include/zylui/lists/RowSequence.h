#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

#include <boost/intrusive_ptr.hpp>
#include <boost/iterator/iterator_facade.hpp>
#include <cstddef>
#include <iterator>
#include <list>
#include <memory>
#include <optional>
#include <vector>

namespace zylui::controls {

class SiblingRows;
class UI_MultiColumnTreeRow;

using TreeRowP = boost::intrusive_ptr<UI_MultiColumnTreeRow>;
using TreeRows = std::vector<TreeRowP>;
using TreeRowList = std::list<TreeRowP>; // what owners hand over and get

// What rows come to, with all that is open in them. What comes before a row tells where it lies.
struct RowSum {
    unsigned siblings = 0; // without the rows in them
    unsigned opened = 0;
    float customChildren = 0; // their heights
};

// A row among its siblings, which hang on each other in a balanced tree
struct RowNode {
    TreeRowP row; // itself, which is held so
    SiblingRows* siblings = nullptr;
    RowNode* above = nullptr;
    RowNode* below[2] = {}; // with those before the row, and those behind it
    RowSum own = {}; // with what is open in the row
    RowSum sum = {}; // of the row and all below it
};

// Rows from top to bottom: those that lie beside each other, or all that are opened
class ZYLUI_API RowSequence {
public:
    class const_iterator : public boost::iterator_facade<const_iterator, TreeRowP const,
                               boost::bidirectional_traversal_tag> {
    public:
        const_iterator() = default;
        const_iterator(RowSequence const& rows, RowNode const* node)
            : mRows(&rows)
            , mNode(node)
        {
        }

    private:
        friend class boost::iterator_core_access;

        TreeRowP const& dereference() const { return mNode->row; }
        void increment() { mNode = mRows->GetNeighbour(mNode, /*behind=*/true); }
        void decrement() { mNode = mRows->GetNeighbour(mNode, /*behind=*/false); }
        bool equal(const_iterator const& other) const { return mNode == other.mNode; }

        RowSequence const* mRows = nullptr;
        RowNode const* mNode = nullptr; // null at the end
    };
    using const_reverse_iterator = std::reverse_iterator<const_iterator>;
    using value_type = TreeRowP;

    static constexpr std::size_t kNone = std::size_t(-1);

    // A copy keeps the rows that are here now, for who changes them on the way.
    RowSequence(RowSequence const& other);
    RowSequence& operator=(RowSequence const&) = delete;

    std::size_t size() const { return mCopied ? mCopied->size() : GetPlace(GetSum()); }
    bool empty() const { return size() == 0; }
    const_iterator begin() const { return ++end(); }
    const_iterator end() const { return {*this, nullptr}; }
    const_reverse_iterator rbegin() const { return const_reverse_iterator(end()); }
    const_reverse_iterator rend() const { return const_reverse_iterator(begin()); }
    const_iterator GetIterator(std::size_t place) const { return {*this, GetNode(place)}; }
    TreeRowP const& operator[](std::size_t place) const { return GetNode(place)->row; }
    UI_MultiColumnTreeRow* GetRow(std::size_t place) const // null past the end
    {
        return place < size() ? (*this)[place].get() : nullptr;
    }
    TreeRowP const& front() const { return *begin(); }
    TreeRowP const& back() const { return *--end(); }
    operator TreeRowList() const; // for who keeps them
    operator TreeRows() const;

    bool Contains(UI_MultiColumnTreeRow const* row) const
    {
        return mCopied ? Find(row) != kNone : GetBefore(row).has_value();
    }
    std::size_t Find(UI_MultiColumnTreeRow const* row) const; // kNone for one that lies elsewhere
    Long32 GetNumber(UI_MultiColumnTreeRow const* row) const // the same, or -1
    {
        return static_cast<Long32>(Find(row));
    }

    // With all rows in them, opened or not, each before those in it. These are not counted.
    RowSequence GetBranches() const { return {mTop, Kind::kAll}; }

protected:
    enum class Kind { kSiblings, kOpened, kAll };

    RowSequence(SiblingRows const& top, Kind kind)
        : mTop(top)
        , mKind(kind)
    {
    }

    RowSum GetSum() const;
    std::optional<RowSum> GetBefore(UI_MultiColumnTreeRow const* row) const;
    // The last row before the first one that the test finds to be behind, as all after that are
    template <class IsBehind> RowNode const* FindLast(IsBehind const& isBehind) const;

    // Where someone last looked for a place, until any rows of the program change. Most go on to
    // the row beside it.
    struct Found {
        SiblingRows const* top;
        Kind kind;
        std::size_t place;
        RowNode const* node;
    };
    static Found sLast;

private:
    RowNode const* GetNode(std::size_t place) const;
    std::size_t GetPlace(RowSum const& before) const
    {
        return mKind == Kind::kOpened ? before.opened : before.siblings;
    }

    RowNode const* GetNeighbour(RowNode const* node, bool behind) const; // null lies at both ends
    // Of what lies in that row, and the row around it: null where these don't belong to the rows
    RowNode const* GetInside(RowNode const& node) const;
    RowNode const* GetAround(RowNode const& node) const;

    SiblingRows const& mTop;
    Kind const mKind;
    std::unique_ptr<std::vector<RowNode> const> mCopied; // null where this follows the rows
};

// The rows in one row, or at the top level of a tree. Among a hundred thousand, too, a row comes,
// goes, opens and is found, by its place, its height or by itself, with a look at few others.
class ZYLUI_API SiblingRows : public RowSequence {
public:
    explicit SiblingRows(UI_MultiColumnTreeRow* parent = nullptr)
        : RowSequence(*this, Kind::kSiblings)
        , mParent(parent)
    {
    }
    SiblingRows(SiblingRows const&) = delete;
    ~SiblingRows() { clear(); }

    UI_MultiColumnTreeRow* GetParent() const { return mParent; }

    bool Insert(TreeRowP const& row, TreeRowP const& after); // or first; false if it cannot
    void Reorder(TreeRows const& rows); // all of them
    void clear();

    // These find the siblings by themselves.
    static bool Erase(UI_MultiColumnTreeRow& row);
    static void Recount(UI_MultiColumnTreeRow* row); // in or of which something has changed

private:
    friend class RowSequence;

    static RowNode*& GetLink(RowNode const& node);
    static void Count(RowNode& node);
    static void Raise(RowNode& node);
    static void Rebalance(RowNode* node);
    static RowNode* MakeTree(
        TreeRows const& rows, std::size_t first, std::size_t end, RowNode* above);

    UI_MultiColumnTreeRow* const mParent;
    RowNode* mRoot = nullptr;
};

// Between two opened rows, where dragged ones may go
struct RowGap {
    static constexpr ULong32 kAnyLevel = 0xFFFFFFFF;

    Long32 behind = -2; // which opened row; -1: before the first one; -2: no gap
    ULong32 level = kAnyLevel; // or further up in the tree: 0 is the top level
};

// The rows of a tree that are not hidden in closed ones, from top to bottom. They are also found by
// their height: a row takes its step, and what its open custom child needs.
class ZYLUI_API OpenedRows : public RowSequence {
public:
    explicit OpenedRows(SiblingRows const& topLevel)
        : RowSequence(topLevel, Kind::kOpened)
    {
    }

    RowGap GetGapBeside(std::size_t place, bool above) const;

    // Those that users may select
    TreeRowP FindSelectable(std::size_t place, int step) const; // from there on; null for none
    TreeRowList GetSelectable(std::size_t from, std::size_t to) const; // in that order

    float GetTop(std::size_t place, float step) const; // that of size(): the end of the last row
    std::optional<float> GetTop(
        UI_MultiColumnTreeRow const& row, float step) const; // if it is here
    std::size_t FindAt(float y, float step) const; // the row there; past the ends the nearest one
    float GetCustomChildHeights() const { return GetSum().customChildren; } // all together
};

} // namespace zylui::controls
