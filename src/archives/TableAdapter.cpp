#include "zylui/archives/TableAdapter.h"

#include "zylcore/text/Convert.h"

namespace zylui::ui {

TableAdapter::TableAdapter(UTF16String const& name, UI_NodeAdapterBase const* baseAdapter,
    bool canCreate, bool canHaveChildren, PointT<float> const& defaultSize,
    PropertyRows const& table, NodeMaker_ makeNode)
    : UI_NodeAdapterBase(name, baseAdapter, canCreate, canHaveChildren)
    , mDefaultSize(defaultSize)
    , mTable(table)
    , mMakeNode(std::move(makeNode))
{
}

TableAdapter::TableAdapter(TableAdapter const& other, UI_NodeAdapterBase const* baseAdapter,
    bool canCreate, bool canHaveChildren)
    : TableAdapter(other.GetName(), baseAdapter, canCreate, canHaveChildren, other.mDefaultSize,
        other.mTable, other.mMakeNode)
{
}

TableAdapter::~TableAdapter() = default;

void TableAdapter::GetPropertyNames(NodePtr, std::vector<UTF16String>& names) const
{
    for (auto const& row : mTable.GetRows()) {
        for (auto const* key : row.keys)
            names.push_back(zylcore::utility::AsciiToUTF16(key));
    }
}

void TableAdapter::GetProperties(NodePtr node, PropList& section, bool omitEnumItems) const
{
    if (!mTable.IsOfClass(node.get()))
        return;
    for (auto const& row : mTable.GetRows())
        row.write(*node, section, omitEnumItems);
}

void TableAdapter::SetProperties(NodePtr node, PropList const& section) const
{
    if (!mTable.IsOfClass(node.get()))
        return;
    for (bool const last : {false, true}) {
        for (auto const& row : mTable.GetRows()) {
            if (row.isReadLast == last)
                row.read(*node, section);
        }
    }
}

void TableAdapter::Localize(NodePtr node) const
{
    if (!mTable.IsOfClass(node.get()))
        return;
    for (auto const& row : mTable.GetRows()) {
        if (row.localize)
            row.localize(*node);
    }
}

// Children

UI_NodeAdapterBase const* TableAdapter::GetContainerBase_() const
{
    return GetBaseAdapter() ? GetBaseAdapter()->GetContainerAdapter() : nullptr;
}

void TableAdapter::ChildPushBack(NodePtr parent, NodePtr child) const
{
    auto const* const base = CanHaveChildren() ? GetContainerBase_() : nullptr;
    base ? base->ChildPushBack(parent, child) : UI_NodeAdapterBase::ChildPushBack(parent, child);
}

void TableAdapter::ChildRemove(NodePtr parent, NodePtr child) const
{
    auto const* const base = CanHaveChildren() ? GetContainerBase_() : nullptr;
    base ? base->ChildRemove(parent, child) : UI_NodeAdapterBase::ChildRemove(parent, child);
}

auto TableAdapter::ChildBegin(NodePtr parent) const -> ChildIterator
{
    auto const* const base = GetContainerBase_();
    return base ? base->ChildBegin(parent) : UI_NodeAdapterBase::ChildBegin(parent);
}

auto TableAdapter::ChildEnd(NodePtr parent) const -> ChildIterator
{
    auto const* const base = GetContainerBase_();
    return base ? base->ChildEnd(parent) : UI_NodeAdapterBase::ChildEnd(parent);
}

void TableAdapter::Finalize(NodePtr node) const
{
    if (GetBaseAdapter())
        GetBaseAdapter()->Finalize(node);
}

void TableAdapter::ChildPlacementChanged(NodePtr parent, NodePtr child) const
{
    if (GetBaseAdapter())
        GetBaseAdapter()->ChildPlacementChanged(parent, child);
}

} // namespace zylui::ui
