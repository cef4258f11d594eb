#pragma once

#include "zylui/archives/UI_NodeTag.h"

#include <boost/function.hpp>

#include <list>
#include <map>
#include <memory>

namespace zylui::ui {

// The nodes of a tree by their identifiers. The tree owns them.
using NamedNodeMap = std::map<UTF8String const, UI_Node*>;

// Makes nodes of classes that the archive names and the library doesn't know
using NodeClassFactory = boost::function<boost::intrusive_ptr<UI_Node>(UTF16String const&)>;

// Makes trees of nodes from archives, and archives from trees. UI_NodeBuilder is the short way to
// the former.
//
// docs/archives.md shows how to write one and lists the properties of each class. At run time the
// adapters tell them: GetAdapterForName(name)->GetPropertyNames(nullptr, names), and so on up the
// chain of GetBaseAdapter().
//
// What the archive leaves out, or names in vain, is skipped. Nodes can be written as long as their
// tags live, which the archive keeps until the next tree is built.
class ZYLUI_API UI_NodeArchive : private boost::noncopyable,
                                 public zylcore::utility::RefCountedObject {
public:
    using TagList = std::list<boost::intrusive_ptr<UI_NodeTag>>;

    UI_NodeArchive();

    // Trees are laid out with the supplier, if there is one.
    UI_NodeArchive(drawbot::SupplierInterface const* supplier, bool noAutoLayout);
    ~UI_NodeArchive() override;

    // The children that were not made from an archive are left out, and the names are not looked
    // at.
    void BuildFromRootNode(
        boost::intrusive_ptr<UI_NodeTag> tag, std::map<UI_Node const*, UTF8String> const* ids);
    UTF8String GetAsXML() const; // of that tree; one that was read is taken first: *NodeBegin()

    // Adds the nodes that have an identifier to the names. After an error those stay as they were.
    void BuildFromPropList(PropList const& list, NamedNodeMap& names, NodeClassFactory factory);
    void BuildFromXML(UTF8String const& xml, NamedNodeMap& names, NodeClassFactory factory);

    // One for each entry of the last archive, the root's first. An entry that made no node is null.
    TagList::iterator NodeBegin() { return mTags.begin(); }
    TagList::iterator NodeEnd() { return mTags.end(); }

    static UTF8String GetIDPropertyName() { return "UI_Node_ID"; }

private:
    class Reader_;

    PropList mList;
    TagList mTags;
    boost::intrusive_ptr<drawbot::SurfaceInterface> mSurface;
    std::unique_ptr<drawbot::Drawbot> mDrawbot;
    bool mNoAutoLayout = false;
};

} // namespace zylui::ui
