#pragma once

#include "zylcore/proplist/PropList.h"
#include "zylui/ui/UI_Node.h"

#include <map>

namespace zylui::ui {

class UI_NodeTag;

using zylcore::proplist::PropList;

// Makes the nodes of one class from archives, and writes and reads what that class adds to its
// bases. An archived node has a section for each adapter, from its own up the chain of base
// adapters, so none of them looks after the properties of another.
//
// Adapters are found by the name in the archive: that of the class, or of a variant of it. Those of
// hosts are static objects like the library's own; NodeAdapterT has what most of them share. A
// later adapter takes the name of an earlier one for as long as it lives.
//
// Nothing but a node of the adapter's class is read or written; other nodes are left alone.
class ZYLUI_API UI_NodeAdapterBase {
public:
    using NodePtr = boost::intrusive_ptr<UI_Node>;
    using ChildIterator = UI_Container::ChildList::iterator;
    using NameMap = std::map<UTF16String, UI_NodeAdapterBase const*>;

    // Only those that can create take part in GetAdapterForNodeType. Archives may name any.
    UI_NodeAdapterBase(UTF16String const& name, UI_NodeAdapterBase const* baseAdapter,
        bool canCreate, bool canHaveChildren);
    virtual ~UI_NodeAdapterBase();

    virtual void GetPropertyNames(NodePtr /*node*/, std::vector<UTF16String>& /*names*/) const { }

protected:
    virtual void GetProperties(NodePtr /*node*/, PropList& /*section*/) const { }

public:
    // Without the items, choices are stored by their number alone.
    virtual void GetProperties(NodePtr node, PropList& section, bool omitEnumItems) const;
    virtual void SetProperties(NodePtr /*node*/, PropList const& /*section*/) const { }
    virtual bool DoesWorkWithNode(NodePtr) const { return false; }

    // Puts the user's language in place of the keys that texts were archived as.
    virtual void Localize(NodePtr /*node*/) const { }

    // For the root of a new tree: true when the adapter has laid it out.
    virtual bool AutoLayout(drawbot::Drawbot*, NodePtr /*node*/, NodePtr /*parent*/) const
    {
        return false;
    }

    virtual bool CanHaveChildren() const { return mCanHaveChildren; }
    virtual void ChildPushBack(NodePtr parent, NodePtr child) const;
    virtual void ChildRemove(NodePtr parent, NodePtr child) const;
    virtual ChildIterator ChildBegin(NodePtr parent) const;
    virtual ChildIterator ChildEnd(NodePtr parent) const;

    virtual PointT<float> GetDefaultSize() const { return {80, 19}; } // of a new node
    virtual void Finalize(NodePtr /*node*/) const { } // once its tree stands
    virtual void ChildPlacementChanged(NodePtr /*parent*/, NodePtr /*child*/) const { }

protected:
    virtual NodePtr CreateNode() const { return nullptr; } // for a class that is only a base
    // Of several variants, only one makes a node, while more of them may work with it.
    virtual bool MakesSuch_(NodePtr node) const { return DoesWorkWithNode(node); }

    static std::vector<UI_NodeAdapterBase const*> const&
    GetAdaptersByAge_(); // the library's own first

public:
    UTF16String const& GetName() const { return mName; }
    UI_NodeAdapterBase const* GetBaseAdapter() const { return mBaseAdapter; }
    bool CanCreateObject() const { return mCanCreate; }
    boost::intrusive_ptr<UI_NodeTag> CreateObject() const;
    UI_NodeAdapterBase const* GetContainerAdapter() const; // the first in the chain with children

    static UI_NodeAdapterBase const* GetAdapterForName(UTF16String const& name); // may be null
    static NameMap::const_iterator AdapterBegin() { return GetAdapterMap().begin(); }
    static NameMap::const_iterator AdapterEnd() { return GetAdapterMap().end(); }

    // The first adapter by name that makes nodes of exactly this class, or null. Among those of
    // several variants, such as fields of one line and of many, one that works with the node
    static UI_NodeAdapterBase const* GetAdapterForNodeType(NodePtr const& node);

    // Which adapter a node was made with, as long as a UI_NodeTag for it lives
    static void RegisterNode(
        UI_Node const* node, UI_NodeAdapterBase const* adapter, UTF16String const& className);
    static void UnregisterNode(UI_Node const* node);
    static UI_NodeAdapterBase const* GetAdapterForNode(UI_Node const* node);
    static UTF16String GetClassNameForNode(UI_Node const* node);

    // The user's text for a key. False for an empty one, which stays.
    static bool LocalizeText(UTF16String& text);

    // The same for a property of a node, which is archived as its key again while the text stands.
    // Among several texts, some may read alike; they keep their order.
    static bool LocalizeText(UI_Node const& node, UTF8String const& property, UTF16String& text);
    static UTF16String GetTextToArchive(UI_Node const& node, UTF8String const& property,
        UTF16String const& text, std::size_t sameBefore = 0);

    // The format of number controls, a switch for each flag
    static std::vector<char const*> GetNumberFormatKeys();
    static void AddNumberFormatPropertyNames(std::vector<UTF16String>& names);
    static void NumberFormatFlagsToPropList(Flags<unsigned short> flags, PropList& section);
    static void NumberFormatFlagsFromPropList(
        Flags<unsigned short>& flags, PropList const& section);

private:
    friend class UI_NodeTag;

    static NameMap const& GetAdapterMap();
    static UI_NodeTag const** FindTagOfNode_(UI_Node const* node); // null when it isn't registered
    std::type_info const& GetNodeType_() const; // void for none

    UTF16String mName;
    UI_NodeAdapterBase const* mBaseAdapter;
    bool mCanCreate;
    bool mCanHaveChildren;
    mutable bool mKnowsItsNodes = false; // those of hosts may not say; found out with the type
    mutable std::type_info const* mNodeType = nullptr; // once somebody has asked for it
};

} // namespace zylui::ui
