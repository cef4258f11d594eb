#pragma once

#include "zylui/archives/UI_NodeBuilder.h"
#include "zylui/dialogs/UI_Dialog.h"

namespace zylui::ui {

// A dialog whose content comes from an archive, which also says how large it is. Subclasses find
// their controls by identifier. Its title is the identifier of its place, which Position() finds
// again.
class ZYLUI_API UI_ArchivedDialog : public UI_Dialog {
public:
    // From an archive in the resources. Without resources the dialog stays empty.
    UI_ArchivedDialog(drawbot::SupplierInterface const* supplier,
        utility::ResourceManager const* resources, UTF8String const& resourceName,
        UTF16String const& title, DialogParent parent, bool center, bool resizable,
        PointT<float> position, NodeClassFactory factory, bool frameless,
        Flags<ULong32> const& flags);

    // From the text of one
    UI_ArchivedDialog(drawbot::SupplierInterface const* supplier, UTF8String const& xml,
        UTF16String const& title, DialogParent parent, bool center, bool resizable,
        PointT<float> position, NodeClassFactory factory, bool frameless,
        Flags<ULong32> const& flags);

    // Null when none has it. A node that left the dialog meanwhile is still found.
    boost::intrusive_ptr<UI_Node> GetNodeForID(UTF8String const& id) const;

    // The same as a control of the given class; an error when it is another one or missing
    template <class Control> boost::intrusive_ptr<Control> GetControl(UTF8String const& id) const
    {
        return zylcore::utility::CheckedDynamicCast<Control>(GetNodeForID(id).get());
    }

protected:
    boost::intrusive_ptr<UI_Node> GetRoot() const { return mRoot; } // null when empty

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    void Build(UTF8String const& xml, UTF16String const& title, bool center,
        NodeClassFactory const& factory);
    void FitContent_();

    std::map<UTF8String, boost::intrusive_ptr<UI_Node>> mNodes;
    boost::intrusive_ptr<UI_Node> mRoot;
};

} // namespace zylui::ui
