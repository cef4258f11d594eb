#pragma once

#include "zylui/archives/UI_NodeBuilder.h"
#include "zylui/dialogs/UI_PageBase.h"

namespace zylui::dialogs {

// A page whose content comes from an archive in the resources. Subclasses find their controls by
// identifier.
class ZYLUI_API UI_ArchivedPageBase : public UI_PageBase {
public:
    UI_ArchivedPageBase(drawbot::SupplierInterface const* supplier,
        utility::ResourceManager const* resources, UTF16String const& resourceName,
        unsigned long pageID, UTF16String const& name, ui::NodeClassFactory factory)
        : UI_PageBase(pageID, name)
    {
        if (resources)
            mRoot = ui::UI_NodeBuilder::LoadViewFromXML(
                *resources, supplier, resourceName, mNodes, std::move(factory));
    }

    // UI_PageBase
    boost::intrusive_ptr<ui::UI_Node> GetRoot() override { return mRoot; }

protected:
    ui::NamedNodeMap const& GetNodes_() const { return mNodes; }

private:
    ui::NamedNodeMap mNodes; // in the root
    boost::intrusive_ptr<ui::UI_Node> mRoot;
};

} // namespace zylui::dialogs
