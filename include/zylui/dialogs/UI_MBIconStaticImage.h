#pragma once

#include "zylui/controls/UI_StaticImage.h"
#include "zylui/dialogs/UI_MessageBox.h"

namespace zylui::dialogs {

// The icon of a message box, as it suits the theme, or what the owner supplies in its place
class ZYLUI_API UI_MBIconStaticImage : public controls::UI_StaticImage {
public:
    UI_MBIconStaticImage(UI_MessageBox::Icon icon, drawbot::SupplierInterface const* supplier,
        bool isSmall, ui::ConstMessageCallback supplyFunction);

private:
    void SupplyPicture_(ui::MessageT<ui::UI_Node const>* message) const;

    UI_MessageBox::Icon mIcon;
    drawbot::SupplierInterface const* mSupplier;
    bool mIsSmall;
};

namespace messagebox {

// Null for no icon without a function that supplies one
ZYLUI_API boost::intrusive_ptr<controls::UI_StaticImage> CreateMessageboxIcon(
    UI_MessageBox::Icon icon, drawbot::SupplierInterface const* supplier, bool isSmall,
    ui::ConstMessageCallback supplyFunction);
ZYLUI_API boost::intrusive_ptr<controls::UI_StaticImage> CreateMessageboxIcon_NoBrand(
    UI_MessageBox::Icon icon, drawbot::SupplierInterface const* supplier, bool isSmall,
    ui::ConstMessageCallback supplyFunction);

} // namespace messagebox

} // namespace zylui::dialogs
