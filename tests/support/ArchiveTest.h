/*
 * Tests describe node trees as property lists in memory, turn them into nodes and write them out
 * again. Entry makes the list for a node, AddChild nests such lists, and Build wraps the outermost
 * one, loads it into the shared archive and returns the first node. WriteBack works on what Build
 * left in that archive, so Build has to come before it.
 */
#pragma once

#include "support/ControlTest.h"
#include "zylui/archives/UI_NodeBuilder.h"
#include "zylui/archives/ViewAdapters.h"

namespace zylui::ui {

// Archives made by hand, and the trees that come out of them
class ArchiveTest : public controls::ControlTest {
protected:
    using NodePtr = UI_NodeAdapterBase::NodePtr;

    // An entry with all sections of its adapter. The key is found in none of them.
    static PropList Entry(UTF16String const& adapter, UTF8String const& id)
    {
        // The walk goes from the named adapter through its bases, so section-0 is the adapter's
        // own and the last one belongs to its remotest base. Each section carries the same id.
        PropList entry;
        entry.SetValue("adapter", adapter);
        PropList& sections = entry.NewSubList("sections");
        ULong32 count = 0;
        for (auto const* part = UI_NodeAdapterBase::GetAdapterForName(adapter); part;
             part = part->GetBaseAdapter()) {
            PropList& section = sections.NewSubList("section-" + std::to_string(count++));
            section.SetValue("sectionName", part->GetName());
            section.SetValue("visible", true);
            section.SetValue("enabled", true);
            section.SetValue("id", id);
        }
        sections.SetValue("count", count);
        return entry;
    }

    static PropList& Section(PropList& entry, int index)
    {
        // The index must be below the section count, because neither lookup is checked for null.
        return *entry.GetSubList("sections")->GetSubList("section-" + std::to_string(index));
    }

    static void AddChild(PropList& parent, PropList const& child, int section = 0)
    {
        PropList& own = Section(parent, section);
        PropList* children = own.GetSubList("children");
        if (!children)
            children = &own.NewSubList("children");
        // Stays 0 for a new list, so the first child becomes child-0; with a count of 2 the next
        // is child-2 and the count becomes 3.
        ULong32 count = 0;
        children->GetValue("count", count);
        children->NewSubList("child-" + std::to_string(count)) = child;
        children->SetValue("count", count + 1);
    }

    static PropList Archive(PropList const& root)
    {
        PropList list;
        list.SetValue("UINodeArchive", ULong32(1));
        list.NewSubList("root") = root;
        return list;
    }

    NodePtr Build(PropList const& root, NodeClassFactory const& factory = NodeClassFactory())
    {
        archive.BuildFromPropList(Archive(root), names, factory);
        return *archive.NodeBegin() ? (*archive.NodeBegin())->GetNode() : nullptr;
    }

    UTF8String WriteBack()
    {
        archive.BuildFromRootNode(*archive.NodeBegin(), nullptr);
        return archive.GetAsXML();
    }

    // "panel(ok, cancel(x))"
    static std::string AsText(UI_Node const& node)
    {
        std::string text = node.UI_GetNodeID();
        for (auto child = node.ChildBegin(); child != node.ChildEnd(); ++child)
            text += (child == node.ChildBegin() ? "(" : ", ") + AsText(**child);
        return node.ChildSize() ? text + ")" : text;
    }

    NamedNodeMap names;
    UI_NodeArchive archive{manager.GetOSDrawSupplier(), /*noAutoLayout=*/false};
};

} // namespace zylui::ui
