#include "zylui/dialogs/UI_ArchivedPageBase.h"

namespace zylui::dialogs {

UI_ArchivedPageBase::UI_ArchivedPageBase(drawbot::SupplierInterface const* supplier,
    utility::ResourceManager const* resources, UTF16String const& resourceName,
    unsigned long pageID, UTF16String const& name, ui::NodeClassFactory factory)
    : UI_PageBase(pageID, name)
{
    if (resources)
        mRoot = ui::UI_NodeBuilder::LoadViewFromXML(
            *resources, supplier, resourceName, mNodes, std::move(factory));
}

UI_ArchivedPageBase::~UI_ArchivedPageBase() = default;

} // namespace zylui::dialogs
