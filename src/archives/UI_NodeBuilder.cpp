#include "zylui/archives/UI_NodeBuilder.h"

#include "zylcore/proplist/Utils.h"
#include "zylui/resources/ResourceManager.h"

namespace zylui::ui {

UI_NodeBuilder::UI_NodeBuilder(UTF8String const& xml)
{
    zylcore::proplist::utils::ReadPropList(xml, mList);
}

boost::intrusive_ptr<UI_Node> UI_NodeBuilder::Build(
    drawbot::SupplierInterface const* supplier, NamedNodeMap& names, NodeClassFactory factory) const
{
    UI_NodeArchive archive(supplier, /*noAutoLayout=*/false);
    archive.BuildFromPropList(mList, names, std::move(factory));
    auto const root = archive.NodeBegin();
    return root == archive.NodeEnd() || !*root ? nullptr : (*root)->GetNode();
}

boost::intrusive_ptr<UI_Node> UI_NodeBuilder::LoadViewFromXML(
    utility::ResourceManager const& resources, drawbot::SupplierInterface const* supplier,
    UTF16String const& resourceName, NamedNodeMap& names, NodeClassFactory factory)
{
    std::vector<char> xml;
    resources.GetBinary(resourceName, L"xml", &xml);
    NamedNodeMap built;
    auto const root =
        UI_NodeBuilder({xml.begin(), xml.end()}).Build(supplier, built, std::move(factory));
    names.swap(built);
    return root;
}

} // namespace zylui::ui
