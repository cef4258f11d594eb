#pragma once

#include "zylui/archives/UI_NodeBuilder.h"
#include "zylui/dialogs/UI_Dialog.h"

namespace zylui::sharedui {

class ResourcePictures;

// A picture from the resources that floats on the first screen in its own shape, with controls over
// it if wanted. Return, Escape and a press beside the controls close it.
//
//     boost::intrusive_ptr<sharedui::ZYLAboutDlog> const about(new sharedui::ZYLAboutDlog(
//         resources, L"Splash", {0, 0}, L"AboutControls", supplier, parent, ui::NodeClassFactory(),
//         /*offsetFromArchive=*/true));
//     about->RunModal();
class ZYLUI_API ZYLAboutDlog : public ui::UI_Dialog {
public:
    // The controls come from an archive, from SetCustomChildNode() when it has no name. They stand
    // at the offset, or else where the archive says.
    ZYLAboutDlog(utility::ResourceManager const* resources, UTF16String const& pictureName,
        PointT<float> contentOffset, UTF16String const& archiveName,
        drawbot::SupplierInterface const* supplier, ui::DialogParent parent,
        ui::NodeClassFactory factory, bool offsetFromArchive);
    ~ZYLAboutDlog() override;

    boost::intrusive_ptr<ui::UI_Node> GetNodeForID(UTF8String const& id) const; // or null

    // UI_Node
    void UI_Show(bool show) override;
    void UI_UpdateNow(Flags<ULong32> flags) override;
    bool UI_IsChild(boost::intrusive_ptr<ui::UI_Node> node) const override; // in the controls
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override;

    virtual void SetCustomChildNode(boost::intrusive_ptr<ui::UI_Node> node); // the first one stays
    virtual void ActivationChanged(WindowActivation activation); // of the picture with its controls

protected:
    // UI_Node
    void UI_ActivationChanged(WindowActivation activation) override;
    void UI_NodeChanged(NodeChange change) override;

private:
    class InnerDialog;

    void LoadContent_(utility::ResourceManager const& resources, UTF16String const& archiveName,
        ui::NodeClassFactory const& factory, bool offsetFromArchive);
    void ShowPicture_();
    void SetContent_(boost::intrusive_ptr<ui::UI_Node> const& content);
    void PlaceContent_();
    void ForwardActivation_(WindowActivation activation);

    boost::shared_ptr<ResourcePictures const> mPictures;
    UTF16String mPictureName;
    PointT<float> mContentOffset; // in the picture
    std::map<UTF8String, boost::intrusive_ptr<ui::UI_Node>> mNodes;
    boost::intrusive_ptr<InnerDialog>
        mInnerDialog; // a window of its own, since this one can't paint
};

} // namespace zylui::sharedui
