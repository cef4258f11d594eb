#include "zylui/dialogs/UI_ArchivedDialog.h"

#include "zylcore/text/Convert.h"
#include "zylui/resources/ResourceManager.h"

namespace zylui::ui {
namespace {

constexpr PointT<float> kSizeWithoutContent{100, 100};

} // namespace

UI_ArchivedDialog::UI_ArchivedDialog(drawbot::SupplierInterface const* supplier,
    utility::ResourceManager const* resources, UTF8String const& resourceName,
    UTF16String const& title, DialogParent parent, bool center, bool resizable,
    PointT<float> position, NodeClassFactory factory, bool frameless, Flags<ULong32> const& flags)
    : UI_Dialog(supplier, title, position, kSizeWithoutContent, resizable, parent, center,
        frameless, /*themedBackground=*/true, /*doubleBuffered=*/true, 0, flags)
{
    if (!resources)
        return;
    std::vector<char> xml;
    resources->GetBinary(zylcore::utility::UTF8to16(resourceName), L"xml", &xml);
    Build({xml.begin(), xml.end()}, title, center, factory);
}

UI_ArchivedDialog::UI_ArchivedDialog(drawbot::SupplierInterface const* supplier,
    UTF8String const& xml, UTF16String const& title, DialogParent parent, bool center,
    bool resizable, PointT<float> position, NodeClassFactory factory, bool frameless,
    Flags<ULong32> const& flags)
    : UI_Dialog(supplier, title, position, kSizeWithoutContent, resizable, parent, center,
        frameless, /*themedBackground=*/true, /*doubleBuffered=*/true, 0, flags)
{
    Build(xml, title, center, factory);
}

void UI_ArchivedDialog::Build(
    UTF8String const& xml, UTF16String const& title, bool center, NodeClassFactory const& factory)
{
    NamedNodeMap names;
    mRoot = UI_NodeBuilder(xml).Build(UI_GetDrawSupplier(), names, factory);
    mNodes = {names.begin(), names.end()};
    if (mRoot) {
        GetViewContainer()->ChildPushBack(mRoot);
        SetContentSize(mRoot->UI_GetLocalRectF(true).GetSize());
        FitContent_();
        mRoot->UI_Show(true);
    }
    if (center)
        Center();
    UI_SetNodeID(zylcore::utility::UTF16to8(title));
}

boost::intrusive_ptr<UI_Node> UI_ArchivedDialog::GetNodeForID(UTF8String const& id) const
{
    auto const found = mNodes.find(id);
    return found == mNodes.end() ? nullptr : found->second;
}

// The content has units of its own, the window has pixels.
void UI_ArchivedDialog::FitContent_()
{
    auto const container = GetViewContainer();
    RectT<float> bounds = container->UI_GetLocalRectF(false);
    container->UI_GetInverseScaleMatrix().Transform(bounds);
    mRoot->UI_SetLocalRectF(bounds);
}

void UI_ArchivedDialog::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_Dialog::UI_SizeChanged(bounds);
    if (mRoot)
        FitContent_();
}

} // namespace zylui::ui
