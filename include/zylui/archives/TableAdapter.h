#pragma once

#include "zylui/archives/PropertyTable.h"

namespace zylui::ui {

// An adapter that goes by a table. NodeAdapterT also makes the nodes.
class ZYLUI_API TableAdapter : public UI_NodeAdapterBase {
public:
    // UI_NodeAdapterBase
    void GetPropertyNames(NodePtr node, std::vector<UTF16String>& names) const override;
    using UI_NodeAdapterBase::GetProperties;
    void GetProperties(NodePtr node, PropList& section, bool omitEnumItems) const override;
    void SetProperties(NodePtr node, PropList const& section) const override;
    bool DoesWorkWithNode(NodePtr node) const override { return mTable.IsOfClass(node.get()); }
    void Localize(NodePtr node) const override;
    PointT<float> GetDefaultSize() const override { return mDefaultSize; }

    // A node holds its children, and is finished, as those of its base are.
    void ChildPushBack(NodePtr parent, NodePtr child) const override;
    void ChildRemove(NodePtr parent, NodePtr child) const override;
    ChildIterator ChildBegin(NodePtr parent) const override;
    ChildIterator ChildEnd(NodePtr parent) const override;
    void Finalize(NodePtr node) const override;
    void ChildPlacementChanged(NodePtr parent, NodePtr child) const override;

protected:
    using NodeMaker_ = std::function<NodePtr()>;

    TableAdapter(UTF16String const& name, UI_NodeAdapterBase const* baseAdapter, bool canCreate,
        bool canHaveChildren, PointT<float> const& defaultSize, PropertyRows const& table,
        NodeMaker_ makeNode);
    TableAdapter(TableAdapter const& other, UI_NodeAdapterBase const* baseAdapter, bool canCreate,
        bool canHaveChildren);
    ~TableAdapter() override;

    // UI_NodeAdapterBase
    NodePtr CreateNode() const override { return mMakeNode(); }

private:
    UI_NodeAdapterBase const* GetContainerBase_() const; // null for none

    PointT<float> mDefaultSize;
    PropertyRows mTable;
    NodeMaker_ mMakeNode;
};

} // namespace zylui::ui
