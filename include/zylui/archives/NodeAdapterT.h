#pragma once

#include "zylui/archives/PropertyTable.h"

#include <type_traits>

namespace zylui::ui {

// The adapter of a class that has its properties in a table. A host's own control comes into
// archives with a few lines:
//
//     class DialAdapter : public NodeAdapterT<Dial> {
//     public:
//         DialAdapter()
//             : NodeAdapterT(L"studio::Dial", GetUI_ControlViewAdapter(), true, false, {40, 40})
//         {
//         }
//
//     protected:
//         PropertyTable<Dial> const& GetTable() const override;
//     };
//     static DialAdapter const gDialAdapter;
template <class Node> class NodeAdapterT : public UI_NodeAdapterBase {
public:
    NodeAdapterT(wchar_t const* name, UI_NodeAdapterBase const* baseAdapter, bool canCreate,
        bool canHaveChildren, PointT<float> const& defaultSize = {80, 19})
        : UI_NodeAdapterBase(name, baseAdapter, canCreate, canHaveChildren)
        , mDefaultSize(defaultSize)
    {
    }

    // UI_NodeAdapterBase
    void GetPropertyNames(NodePtr, std::vector<UTF16String>& names) const override
    {
        GetTable().GetNames(names);
    }
    using UI_NodeAdapterBase::GetProperties;
    void GetProperties(NodePtr node, PropList& section, bool omitEnumItems) const override
    {
        if (auto* const own = dynamic_cast<Node*>(node.get()))
            GetTable().Write(*own, section, omitEnumItems);
    }
    void SetProperties(NodePtr node, PropList const& section) const override
    {
        if (auto* const own = dynamic_cast<Node*>(node.get()))
            GetTable().Read(*own, section);
    }
    bool DoesWorkWithNode(NodePtr node) const override
    {
        return dynamic_cast<Node*>(node.get()) != nullptr;
    }
    void Localize(NodePtr node) const override
    {
        if (auto* const own = dynamic_cast<Node*>(node.get()))
            GetTable().Localize(*own);
    }
    PointT<float> GetDefaultSize() const override { return mDefaultSize; }

protected:
    NodePtr CreateNode() const override
    {
        if constexpr (std::is_default_constructible_v<Node>)
            return new Node;
        else
            return nullptr;
    }

    virtual PropertyTable<Node> const& GetTable() const
    {
        static PropertyTable<Node> const none;
        return none;
    }

private:
    PointT<float> mDefaultSize;
};

} // namespace zylui::ui
