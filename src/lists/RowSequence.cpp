#include "zylui/lists/RowSequence.h"

#include "zylui/lists/UI_MultiColumnTreeRow.h"

namespace zylui::controls {

namespace {

constexpr RowSum kRow{1, 1, 0}; // without what is open in it

RowSum operator+(RowSum const& a, RowSum const& b)
{
    return {a.siblings + b.siblings, a.opened + b.opened, a.customChildren + b.customChildren};
}

bool operator==(RowSum const& a, RowSum const& b)
{
    return a.siblings == b.siblings && a.opened == b.opened && a.customChildren == b.customChildren;
}

RowSum GetSumOf(RowNode const* node)
{
    return node ? node->sum : RowSum();
}

float GetHeight(RowSum const& rows, float step)
{
    return static_cast<float>(rows.opened) * step + rows.customChildren;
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

RowSequence::RowSequence(RowSequence const& other)
    : mTop(other.mTop)
    , mKind(other.mKind)
{
    std::vector<RowNode> copied;
    copied.reserve(other.size());
    for (TreeRowP const& row : other)
        copied.push_back({row});
    mCopied = std::make_unique<std::vector<RowNode> const>(std::move(copied));
}

RowSequence::operator TreeRowList() const
{
    return {begin(), end()};
}

// Of hundreds of thousands each lies elsewhere in memory, so none is looked at twice.
RowSequence::operator TreeRows() const
{
    TreeRows rows;
    rows.reserve(size());
    for (TreeRowP const& row : *this)
        rows.push_back(row);
    return rows;
}

// From row to row

RowNode const* RowSequence::GetInside(RowNode const& node) const
{
    bool const belongs =
        mKind == Kind::kAll || (mKind == Kind::kOpened && node.row->ShowsChildRows_());
    return belongs ? node.row->mChildRows.mRoot : nullptr;
}

RowNode const* RowSequence::GetAround(RowNode const& node) const
{
    UI_MultiColumnTreeRow const* const parent = node.siblings->GetParent();
    bool const belongs =
        node.siblings != &mTop && parent && parent->mNode.siblings && GetInside(parent->mNode);
    return belongs ? &parent->mNode : nullptr;
}

RowNode const* RowSequence::GetNeighbour(RowNode const* node, bool behind) const
{
    if (mCopied) {
        std::size_t const end = mCopied->size();
        std::size_t const place = node ? static_cast<std::size_t>(node - mCopied->data()) : end;
        std::size_t const next = behind ? (node ? place + 1 : 0) : place - 1;
        return next < end ? &(*mCopied)[next] : nullptr;
    }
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
            before = before + GetSumOf(upper->below[false])
                + (node == upper->below[true] ? upper->own : kRow);
        node = upper;
    }
    return node->siblings == &mTop ? std::optional(before) : std::nullopt;
}

std::size_t RowSequence::Find(UI_MultiColumnTreeRow const* row) const
{
    if (mCopied) {
        auto const found = std::find_if(mCopied->begin(), mCopied->end(),
            [row](RowNode const& node) { return node.row == row; });
        return found == mCopied->end() ? kNone : std::size_t(found - mCopied->begin());
    }
    auto const before = GetBefore(row);
    return before ? GetPlace(*before) : kNone;
}

template <class IsBehind> RowNode const* RowSequence::FindLast(IsBehind const& isBehind) const
{
    RowSum before;
    for (RowNode const* node = mTop.mRoot;;) {
        auto const& [first, last] = node->below;
        RowSum const start = before + GetSumOf(first);
        RowSum const end = start + node->own;
        RowNode const* inside = nullptr;
        if (first && isBehind(start)) {
            node = first;
        } else if (last && !isBehind(end)) {
            node = last;
            before = end;
        } else if ((inside = GetInside(*node)) && !isBehind(start + kRow)) {
            node = inside;
            before = start + kRow;
        } else {
            return node;
        }
    }
}

RowSequence::Found RowSequence::sLast;

RowNode const* RowSequence::GetNode(std::size_t place) const
{
    place = std::min(place, size() - 1); // the last one past the end
    if (mCopied)
        return &(*mCopied)[place];
    bool const isNear = sLast.top == &mTop && sLast.kind == mKind && place <= sLast.place + 1
        && sLast.place <= place + 1;
    RowNode const* node = sLast.node;
    if (!isNear)
        node = FindLast([&](RowSum const& before) { return GetPlace(before) > place; });
    else if (place != sLast.place)
        node = GetNeighbour(node, /*behind=*/place > sLast.place);
    sLast = {&mTop, mKind, place, node};
    return node;
}

// Opened rows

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
    return GetRow(place);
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

float OpenedRows::GetTop(std::size_t place, float step) const
{
    return place < size() ? *GetTop(*(*this)[place], step) : GetHeight(GetSum(), step);
}

std::optional<float> OpenedRows::GetTop(UI_MultiColumnTreeRow const& row, float step) const
{
    auto const before = GetBefore(&row);
    return before ? std::optional(GetHeight(*before, step)) : std::nullopt;
}

std::size_t OpenedRows::FindAt(float y, float step) const
{
    if (empty())
        return kNone;
    auto const isBehind = [=](RowSum const& before) { return GetHeight(before, step) > y; };
    return Find(FindLast(isBehind)->row.get());
}

// Changes. Where one side of a row has more than three times as many as the other, it is lifted.

// What leads to it from above
RowNode*& SiblingRows::GetLink(RowNode const& node)
{
    RowNode* const upper = node.above;
    return upper ? upper->below[&node == upper->below[true]] : node.siblings->mRoot;
}

void SiblingRows::Count(RowNode& node)
{
    node.sum = GetSumOf(node.below[false]) + node.own + GetSumOf(node.below[true]);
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

void SiblingRows::Rebalance(RowNode* node)
{
    auto const weigh = [](RowNode const* below) { return below ? below->sum.siblings + 1 : 1; };
    for (; node; node = node->above) {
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

void SiblingRows::Recount(UI_MultiColumnTreeRow* row)
{
    sLast = {};
    for (; row && row->mNode.siblings; row = row->GetParent_()) {
        RowSum const inside = GetSumOf(row->ShowsChildRows_() ? row->mChildRows.mRoot : nullptr);
        RowSum own{1, 1 + inside.opened, inside.customChildren};
        if (row->IsOpen() && row->HasCustomChild())
            own.customChildren = row->GetCustomChildHeight() + kTreeLine;
        if (own == row->mNode.own)
            return; // what has changed is hidden in it
        row->mNode.own = own;
        Rebalance(&row->mNode);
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
    row->mNode = {row, this, upper, {}, {}, {}};
    (room ? upper->below[false] : room) = &row->mNode;
    Recount(row.get());
    return true;
}

bool SiblingRows::Erase(UI_MultiColumnTreeRow& row)
{
    RowNode& node = row.mNode;
    if (!node.siblings)
        return false;
    while (node.below[false] || node.below[true]) { // Raise() lets the row sink by one
        auto const [first, last] = node.below;
        Raise(*(GetSumOf(first).siblings > GetSumOf(last).siblings ? first : last));
    }
    GetLink(node) = nullptr;
    RowNode const gone = std::exchange(node, {}); // the last holder lets go when all is in order
    Rebalance(gone.above);
    Recount(gone.siblings->mParent);
    return true;
}

void SiblingRows::Reorder(TreeRows const& rows)
{
    sLast = {};
    mRoot = MakeTree(rows, 0, rows.size(), nullptr);
}

RowNode* SiblingRows::MakeTree(
    TreeRows const& rows, std::size_t first, std::size_t end, RowNode* above)
{
    if (first == end)
        return nullptr;
    std::size_t const middle = first + (end - first) / 2;
    RowNode& node = rows[middle]->mNode;
    node.above = above;
    node.below[false] = MakeTree(rows, first, middle, &node);
    node.below[true] = MakeTree(rows, middle + 1, end, &node);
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
    Recount(mParent);
}

} // namespace zylui::controls
