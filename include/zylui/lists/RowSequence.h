#pragma once

#include "zylui/Export.h"

#include <boost/intrusive_ptr.hpp>
#include <boost/iterator/iterator_facade.hpp>
#include <cstddef>
#include <functional>
#include <iterator>
#include <list>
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
    RowSum sum; // of the row and all below it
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

    RowSequence(RowSequence const&) = delete;
    RowSequence& operator=(RowSequence const&) = delete;

    std::size_t size() const { return GetPlace(GetSum()); }
    bool empty() const { return size() == 0; }
    const_iterator begin() const { return ++end(); }
    const_iterator end() const { return {*this, nullptr}; }
    const_reverse_iterator rbegin() const { return const_reverse_iterator(end()); }
    const_reverse_iterator rend() const { return const_reverse_iterator(begin()); }
    const_iterator GetIterator(std::size_t place) const { return {*this, GetPosition(place).node}; }
    TreeRowP const& operator[](std::size_t place) const { return GetPosition(place).node->row; }
    TreeRowP const& front() const { return *begin(); }
    TreeRowP const& back() const { return *--end(); }
    operator TreeRowList() const; // for who keeps them
    operator TreeRows() const;

    bool Contains(UI_MultiColumnTreeRow const* row) const { return GetBefore(row).has_value(); }
    std::size_t Find(UI_MultiColumnTreeRow const* row) const // kNone for a row that lies elsewhere
    {
        auto const before = GetBefore(row);
        return before ? GetPlace(*before) : kNone;
    }

protected:
    enum class Kind : bool { kSiblings, kOpened };
    struct Position {
        RowNode const* node;
        RowSum before; // what comes before the row
    };

    RowSequence(SiblingRows const& top, Kind kind)
        : mTop(top)
        , mKind(kind)
    {
    }

    RowSum GetSum() const;
    std::optional<RowSum> GetBefore(UI_MultiColumnTreeRow const* row) const;
    Position GetPosition(std::size_t place) const;
    // The last row before the first one that the test finds to be behind, as all after that are
    Position FindLast(std::function<bool(RowSum const& before)> const& isBehind) const;

    RowNode const* GetNeighbour(RowNode const* node, bool behind) const; // null lies at both ends

private:
    std::size_t GetPlace(RowSum const& before) const
    {
        return mKind == Kind::kOpened ? before.opened : before.siblings;
    }

    // Of what lies in that row, and the row around it: null where these don't belong to the rows
    RowNode const* GetInside(RowNode const& node) const;
    RowNode const* GetAround(RowNode const& node) const;

    SiblingRows const& mTop;
    Kind const mKind;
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
    ~SiblingRows() { clear(); }

    UI_MultiColumnTreeRow* GetParent() const { return mParent; }

    bool Insert(TreeRowP const& row, TreeRowP const& after); // or first; false if it cannot
    void Reorder(TreeRows const& rows); // all of them
    void clear();

    // These find the siblings by themselves.
    static bool Erase(UI_MultiColumnTreeRow& row);
    static void Recount(UI_MultiColumnTreeRow& row); // which has opened, or has another height

private:
    friend class RowSequence;

    static RowNode* GetUpper(RowNode const& node);
    static RowNode*& GetLink(RowNode const& node);
    static void Raise(RowNode& node);
    static void Count(RowNode& node);
    static void Settle(RowNode* node);
    static RowNode* Hang(TreeRows const& rows, std::size_t first, std::size_t end, RowNode* above);

    UI_MultiColumnTreeRow* const mParent;
    RowNode* mRoot = nullptr;
};

} // namespace zylui::controls
