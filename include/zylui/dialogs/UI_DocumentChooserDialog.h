#pragma once

#include "zylui/dialogs/ZYLAboutDlog.h"
#include "zylui/drawbot/ImageInterface.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/ui/WeakNode.h"

namespace zylui::dialogs {

// An open document, as the chooser shows it
class ZYLUI_API UI_DocumentChooserItem : public zylcore::utility::RefCountedObject {
public:
    using Image_ = boost::intrusive_ptr<drawbot::ImageInterface>;

    UI_DocumentChooserItem(UTF16String const& name, long long documentID, Image_ icon,
        Image_ selectedIcon, PointT<float> iconOffset)
        : mName(name)
        , mDocumentID(documentID)
        , mIcon(std::move(icon))
        , mSelectedIcon(std::move(selectedIcon))
        , mIconOffset(iconOffset)
    {
    }

    UTF16String GetName() const { return mName; }
    long long GetDocID() const { return mDocumentID; } // for the host
    Image_ GetIcon() const { return mIcon; } // or null
    Image_ GetIconSelected() const { return mSelectedIcon; }
    PointT<float> GetIconOffset() const { return mIconOffset; } // in the row

private:
    UTF16String mName;
    long long mDocumentID;
    Image_ mIcon;
    Image_ mSelectedIcon;
    PointT<float> mIconOffset;
};

// The list of a dialog that takes all keys
class ZYLUI_API UI_DocumentTree : public controls::UI_MultiColumnTree {
public:
    UI_DocumentTree(ui::UI_Node* dialog, ULong32 numColumns, float rowHeight)
        : UI_MultiColumnTree(numColumns, rowHeight)
        , mDialog(dialog)
    {
    }

    // UI_Node
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // AccessibleObject
    bool Acc_GetDescription(UTF16String& description) const override;

private:
    ui::WeakNode<ui::UI_Node> mDialog;
};

// Goes through the open documents while Control is held: Tab moves on, Shift and Tab back, and
// letting go of Control picks one. So does a click. Escape and other windows leave it without one.
//
//     if (event.CompareShortcut(ui::kKeyCodeTab, Flags<unsigned char>(ui::kModKeyControl))) {
//         boost::intrusive_ptr<dialogs::UI_DocumentChooserDialog> const chooser(
//             new dialogs::UI_DocumentChooserDialog(resources, L"Chooser", {0, 0},
//                 {10, 10, 200, 100}, documents, supplier, view, ui::NodeClassFactory()));
//         chooser->RunModal();
//         if (chooser->GetResponse() == ui::UI_DialogViewContainer::kResponseOK)
//             Open(chooser->GetSelectedItem());
//     }
//
// It opens with the first document chosen. So the list begins with the one that people were in
// before, and ends with the one that they are in.
class ZYLUI_API UI_DocumentChooserDialog : public sharedui::ZYLAboutDlog {
public:
    using Item = boost::intrusive_ptr<UI_DocumentChooserItem>;

    // The list lies in the rect, which the point moves in the picture.
    UI_DocumentChooserDialog(utility::ResourceManager const* resources,
        UTF16String const& backgroundImage, PointT<float> point, RectT<float> treeRect,
        std::vector<Item>& items, drawbot::SupplierInterface const* supplier, ui::UI_Node* parent,
        ui::NodeClassFactory factory);

    Item GetSelectedItem() const; // null without documents

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // OS_Dialog
    void OnReturnKey() override;

    // ZYLAboutDlog
    void ActivationChanged(WindowActivation activation) override;

private:
    void ListItems_(std::vector<Item> const& items, RectT<float> const& frame);
    Item GetItem_(controls::TreeRowP const& row) const;
    void MoveOn_(bool forward);
    void DrawTreeBackground(drawbot::Drawbot* drawbot, RectT<float> rect) const;
    void DrawCellOfRow(
        drawbot::Drawbot* drawbot, controls::TreeRowP const& row, RectT<float> const& cell) const;

    boost::intrusive_ptr<UI_DocumentTree> mTree; // null without documents
    std::map<controls::TreeRowP, Item> mItems;
    Connections mHeard;
};

} // namespace zylui::dialogs
