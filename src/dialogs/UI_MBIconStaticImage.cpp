#include "zylui/dialogs/UI_MBIconStaticImage.h"

#include "controls/SuppliedPicture.h"
#include "zylui/controls/ControlMessages.h"

namespace zylui::dialogs {

UI_MBIconStaticImage::UI_MBIconStaticImage(UI_MessageBox::Icon icon,
    drawbot::SupplierInterface const* supplier, bool isSmall,
    ui::ConstMessageCallback supplyFunction)
    : mIcon(icon)
    , mSupplier(supplier)
    , mIsSmall(isSmall)
{
    SetImageSupplyFunction(supplyFunction
            ? supplyFunction
            : ui::MakeSharedMessageHandler(
                [this](ui::MessageT<ui::UI_Node const>* message) { SupplyPicture_(message); }));
}

void UI_MBIconStaticImage::SupplyPicture_(ui::MessageT<ui::UI_Node const>* message) const
{
    constexpr struct {
        UI_MessageBox::Icon icon;
        char const* small;
        char const* large;
    } kNames[] = {
        {UI_MessageBox::kStopIcon, "SP_Error_Sm_N", "SP_Error_Xl_N"},
        {UI_MessageBox::kCautionIcon, "SP_Alert_Sm_N", "SP_Alert_Xl_N"},
        {UI_MessageBox::kBrandIcon, "SP_Skyvault_Sm_N", "SP_Skyvault_N"},
        {UI_MessageBox::kNoteIcon, "SP_Info_Sm_N", "SP_Info_Xl_N"},
    };
    for (auto const& name : kNames) {
        if (name.icon == mIcon)
            zylcore::utility::CheckedDynamicCast<controls::UI_PictureSupplyMessage>(message)
                ->SetImage(controls::GetIcon(*this, mSupplier, mIsSmall ? name.small : name.large));
    }
}

namespace messagebox {

boost::intrusive_ptr<controls::UI_StaticImage> CreateMessageboxIcon(UI_MessageBox::Icon icon,
    drawbot::SupplierInterface const* supplier, bool isSmall,
    ui::ConstMessageCallback supplyFunction)
{
    if (icon == UI_MessageBox::kNoIcon && !supplyFunction)
        return nullptr;
    return new UI_MBIconStaticImage(icon, supplier, isSmall, std::move(supplyFunction));
}

boost::intrusive_ptr<controls::UI_StaticImage> CreateMessageboxIcon_NoBrand(
    UI_MessageBox::Icon icon, drawbot::SupplierInterface const* supplier, bool isSmall,
    ui::ConstMessageCallback supplyFunction)
{
    return CreateMessageboxIcon(icon, supplier, isSmall, std::move(supplyFunction));
}

} // namespace messagebox

} // namespace zylui::dialogs
