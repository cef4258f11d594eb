#pragma once

#include "zylcore/errors/Contract.h"
#include "zylui/archives/TableAdapter.h"

#include <algorithm>
#include <type_traits>

namespace zylui::ui {

// The adapter of one class: its name in archives, the adapter of its base, the size of a new node,
// the properties that it adds, and what makes a node when that takes more than "new Node". A host's
// own control comes into archives with a few lines:
//
//     static NodeAdapterT<Dial> const gDialAdapter(L"studio::Dial", GetUI_ControlViewAdapter(),
//         /*canCreate=*/true, /*canHaveChildren=*/false, {40, 40},
//         PropertyTable<Dial>().Value("steps", &Dial::GetSteps, &Dial::SetSteps, 12));
//
// A subclass of a scroll view or the like, which says that it can have children, holds them where
// its base does.
template <class Node> class NodeAdapterT : public TableAdapter {
public:
    NodeAdapterT(UTF16String const& name, UI_NodeAdapterBase const* baseAdapter, bool canCreate,
        bool canHaveChildren, PointT<float> const& defaultSize = {80, 19},
        PropertyTable<Node> const& properties = PropertyTable<Node>(),
        NodeMaker_ makeNode = MakeDefaultNode_)
        : TableAdapter(name, baseAdapter, canCreate, canHaveChildren, defaultSize, properties,
            std::move(makeNode))
    {
    }

    // Takes the name of the first adapter that the class got, and what that one knows of it.
    NodeAdapterT(UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
        : TableAdapter(GetFirstOne_(), baseAdapter, canCreate, canHaveChildren)
    {
    }

private:
    static NodePtr MakeDefaultNode_()
    {
        if constexpr (std::is_default_constructible_v<Node>)
            return new Node;
        else
            return nullptr;
    }

    static NodeAdapterT const& GetFirstOne_()
    {
        auto const& adapters = GetAdaptersByAge_();
        auto const found = std::find_if(adapters.begin(), adapters.end(),
            [](auto const* each) { return dynamic_cast<NodeAdapterT const*>(each); });
        ZYL_REQUIRE(found != adapters.end());
        return static_cast<NodeAdapterT const&>(**found);
    }
};

// The same for a container that also takes the children of other classes' nodes, and lets calls
// without a child pass
template <class Node> class ContainerAdapterT : public NodeAdapterT<Node> {
public:
    using typename UI_NodeAdapterBase::NodePtr;
    using NodeAdapterT<Node>::NodeAdapterT;

    void ChildPushBack(NodePtr parent, NodePtr child) const override
    {
        if (parent && child)
            parent->ChildPushBack(child);
    }
    void ChildRemove(NodePtr parent, NodePtr child) const override
    {
        if (parent && child)
            parent->ChildRemove(child);
    }
};

} // namespace zylui::ui
