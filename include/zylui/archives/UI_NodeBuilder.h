#pragma once

#include "zylui/archives/UI_NodeArchive.h"

namespace zylui::utility {
class ResourceManager;
}

namespace zylui::ui {

// Live controls from a description in XML, found by the identifiers that stand there:
//
//     NamedNodeMap names;
//     boost::intrusive_ptr<UI_Node> const panel
//         = UI_NodeBuilder(xml).Build(content->UI_GetDrawSupplier(), names, NodeClassFactory());
//     content->ChildPushBack(panel);
//     CheckedDynamicCast<UI_TextButton>(names["ApplyButton"])->NotifyWhenChanged(apply);
class ZYLUI_API UI_NodeBuilder : private boost::noncopyable,
                                 public zylcore::utility::RefCountedObject {
public:
    explicit UI_NodeBuilder(UTF8String const& xml); // an error when it is no archive

    // A new tree each time, or null when the archive has no root that can be made
    boost::intrusive_ptr<UI_Node> Build(drawbot::SupplierInterface const* supplier,
        NamedNodeMap& names, NodeClassFactory factory) const;

    // From an archive in the resources. The names are those of the new tree alone.
    static boost::intrusive_ptr<UI_Node> LoadViewFromXML(utility::ResourceManager const& resources,
        drawbot::SupplierInterface const* supplier, UTF16String const& resourceName,
        NamedNodeMap& names, NodeClassFactory factory);

private:
    PropList mList;
};

// Nodes stand the same way up on every platform but one.
inline void FlipNodePositionsOnMac(
    boost::intrusive_ptr<UI_Node> const&, boost::intrusive_ptr<UI_Node> const&)
{
}

} // namespace zylui::ui
