#include "zylui/lists/RowSequence.h"

#include "zylui/lists/UI_MultiColumnTreeRow.h"

namespace zylui::controls {

namespace {

RowSum operator+(RowSum const& a, RowSum const& b)
{
    return {a.siblings + b.siblings, a.opened + b.opened, a.customChildren + b.customChildren};
}

RowSum GetSumOf(RowNode const* node)
{
    return node ? node->sum : RowSum();
}

// The outermost of those that hang together
RowNode const* GetEnd(RowNode const* node, bool behind)
{
    while (node && node->below[behind])
        node = node->below[behind];
    return node;
}

RowNode const* GetSibling(RowNode const* node, bool behind)
{
    if (node->below[behind])
        return GetEnd(node->below[behind], !behind);
    while (node->above && node == node->above->below[behind])
        node = node->above;
    return node->above;
}

} // namespace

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

// From row to row

RowNode const* RowSequence::GetInside(RowNode const& node) const
{
    bool const belongs = mKind == Kind::kOpened && node.row->ShowsChildRows();
    return belongs ? node.row->mChildRows.mRoot : nullptr;
}

RowNode const* RowSequence::GetAround(RowNode const& node) const
{
    UI_MultiColumnTreeRow const* const parent = node.siblings->GetParent();
    bool const belongs =
        mKind == Kind::kOpened && parent && parent->mNode.siblings && parent->ShowsChildRows();
    return belongs ? &parent->mNode : nullptr;
}

RowNode const* RowSequence::GetNeighbour(RowNode const* node, bool behind) const
{
    if (!behind) {
        RowNode const* before = node ? GetSibling(node, false) : GetEnd(mTop.mRoot, true);
        if (!before)
            return node ? GetAround(*node) : nullptr;
        while (RowNode const* const inside = GetInside(*before))
            before = GetEnd(inside, true);
        return before;
    }
    if (RowNode const* const inside = node ? GetInside(*node) : mTop.mRoot)
        return GetEnd(inside, false);
    RowNode const* next = nullptr;
    for (; node && !next; node = GetAround(*node))
        next = GetSibling(node, true);
    return next;
}

// By what comes before a row

RowSum RowSequence::GetSum() const
{
    return GetSumOf(mTop.mRoot);
}

std::optional<RowSum> RowSequence::GetBefore(UI_MultiColumnTreeRow const* row) const
{
    if (!row || !row->mNode.siblings)
        return std::nullopt;
    RowNode const* node = &row->mNode;
    RowSum before = GetSumOf(node->below[false]);
    while (RowNode const* const upper = node->above ? node->above : GetAround(*node)) {
        if (node != upper->below[false])
            before = before + GetSumOf(upper->below[false]) + upper->row->GetSum();
        if (node == upper->below[true])
            before = before + GetSumOf(GetInside(*upper));
        node = upper;
    }
    return node->siblings == &mTop ? std::optional(before) : std::nullopt;
}

RowSequence::Position RowSequence::GetPosition(std::size_t place) const
{
    return FindLast([this, place](RowSum const& before) { return GetPlace(before) > place; });
}

RowSequence::Position RowSequence::FindLast(
    std::function<bool(RowSum const& before)> const& isBehind) const
{
    RowSum before;
    for (RowNode const* node = mTop.mRoot;;) {
        auto const& [first, last] = node->below;
        RowNode const* const inside = GetInside(*node);
        RowSum const start = before + GetSumOf(first);
        RowSum const next = start + node->row->GetSum();
        RowSum const end = next + GetSumOf(inside);
        if (first && isBehind(start)) {
            node = first;
        } else if (last && !isBehind(end)) {
            node = last;
            before = end;
        } else if (inside && !isBehind(next)) {
            node = inside;
            before = next;
        } else {
            return {node, start};
        }
    }
}

// Changes. Where one side of a row has more than three times as many as the other, it is lifted.

RowNode* SiblingRows::GetUpper(RowNode const& node)
{
    if (node.above || !node.siblings->mParent)
        return node.above;
    return &node.siblings->mParent->mNode;
}

void SiblingRows::Count(RowNode& node)
{
    UI_MultiColumnTreeRow const& row = *node.row;
    RowSum inside = GetSumOf(row.ShowsChildRows() ? row.mChildRows.mRoot : nullptr);
    inside.siblings = 0;
    node.sum = GetSumOf(node.below[false]) + row.GetSum() + inside + GetSumOf(node.below[true]);
}

// What leads to it from above
RowNode*& SiblingRows::GetLink(RowNode const& node)
{
    RowNode* const upper = node.above;
    return upper ? upper->below[&node == upper->below[true]] : node.siblings->mRoot;
}

// In place of the one on which it hangs
void SiblingRows::Raise(RowNode& node)
{
    RowNode& upper = *node.above;
    bool const behind = &node == upper.below[true];
    RowNode*& between = node.below[!behind];
    GetLink(upper) = &node;
    node.above = upper.above;
    upper.below[behind] = between;
    if (between)
        between->above = &upper;
    upper.above = &node;
    between = &upper;
    Count(upper);
    Count(node);
}

// From there up to the top of the tree
void SiblingRows::Settle(RowNode* node)
{
    auto const weigh = [](RowNode const* below) { return below ? below->sum.siblings + 1 : 1; };
    for (; node && node->siblings; node = GetUpper(*node)) {
        Count(*node);
        unsigned const before = weigh(node->below[false]);
        unsigned const behind = weigh(node->below[true]);
        if (before <= 3 * behind && behind <= 3 * before)
            continue;
        bool const side = behind > before;
        node = node->below[side];
        if (weigh(node->below[!side]) >= 2 * weigh(node->below[side])) {
            node = node->below[!side];
            Raise(*node);
        }
        Raise(*node);
    }
}

bool SiblingRows::Insert(TreeRowP const& row, TreeRowP const& after)
{
    if (!row || row->mNode.siblings || (after && after->mNode.siblings != this))
        return false;
    RowNode* upper = after ? &after->mNode : nullptr;
    RowNode*& room = upper ? upper->below[true] : mRoot;
    if (room) // there is some before the next row
        upper = &GetEnd(room, /*behind=*/false)->row->mNode;
    row->mNode = {row, this, upper, {}, {}};
    (room ? upper->below[false] : room) = &row->mNode;
    Settle(&row->mNode);
    return true;
}

bool SiblingRows::Erase(UI_MultiColumnTreeRow& row)
{
    RowNode& node = row.mNode;
    if (!node.siblings)
        return false;
    for (auto& [first, last] = node.below; first || last;)
        Raise(*(GetSumOf(first).siblings > GetSumOf(last).siblings ? first : last));
    RowNode* const upper = GetUpper(node);
    GetLink(node) = nullptr;
    RowNode const gone = std::exchange(node, {}); // the last holder lets go when all is in order
    Settle(upper);
    return true;
}

void SiblingRows::Recount(UI_MultiColumnTreeRow& row)
{
    Settle(&row.mNode);
}

void SiblingRows::Reorder(TreeRows const& rows)
{
    mRoot = Hang(rows, 0, rows.size(), nullptr);
    if (mParent)
        Settle(&mParent->mNode);
}

RowNode* SiblingRows::Hang(TreeRows const& rows, std::size_t first, std::size_t end, RowNode* above)
{
    if (first == end)
        return nullptr;
    std::size_t const middle = first + (end - first) / 2;
    RowNode& node = rows[middle]->mNode;
    node.above = above;
    node.below[false] = Hang(rows, first, middle, &node);
    node.below[true] = Hang(rows, middle + 1, end, &node);
    Count(node);
    return &node;
}

void SiblingRows::clear()
{
    TreeRows const rows = *this; // the last holders let go when all is in order
    if (rows.empty())
        return;
    mRoot = nullptr;
    for (auto const& row : rows)
        row->mNode = {};
    if (mParent)
        Settle(&mParent->mNode);
}

} // namespace zylui::controls
