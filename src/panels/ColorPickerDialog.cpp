#include "zylui/panels/ColorPickerDialog.h"

#include "zylcore/localization/Localizer.h"
#include "zylui/controls/UI_TextButton.h"

namespace zylui::sharedui {

namespace {

constexpr PointT<float> kDialogSize{500, 285};

boost::intrusive_ptr<controls::UI_TextButton> AddDialogButton(
    ui::UI_Container& container, char const* label, float y)
{
    boost::intrusive_ptr<controls::UI_TextButton> const button(new controls::UI_TextButton);
    button->SetText(zylcore::config::Localizer::Get().Localize(label));
    button->UI_SetLocalRectF({395, y, 95, 20});
    button->UI_Show(true);
    button->SetWantsKeyboardFocus(true);
    container.ChildPushBack(button);
    return button;
}

} // namespace

ColorPickerDialog::ColorPickerDialog(
    drawbot::SupplierInterface const* supplier, ui::UI_Node* parent, bool hdrSupported)
    : UI_Dialog(supplier,
        zylcore::config::Localizer::Get().Localize(
            "$$$/zylui/controls/ColorPickerDlog/Title=Color Picker"),
        {0, 0}, kDialogSize, /*resizable=*/false, parent, /*center=*/true, /*frameless=*/false,
        /*themedBackground=*/true, /*doubleBuffered=*/true, /*style=*/0, Flags<ULong32>(1))
    , mPanel(new UI_ColorPickerControlsContainer(
          {0.25f, 1}, kColorPickerRed, /*pixelScale=*/255, hdrSupported, /*customControl=*/false))
{
    UI_SetNodeID("ColorPickerDialog");
    SetContentSize(kDialogSize);
    Position();

    ui::UI_Container& content = *GetViewContainer();
    mPanel->UI_SetLocalRectF({{8, 8}, kDialogSize});
    mPanel->UI_Show(true);
    content.ChildPushBack(mPanel);
    SetOkButton(AddDialogButton(content, "$$$/zylui/controls/ColorPickerDlog/OK=OK", 12));
    SetCancelButton(
        AddDialogButton(content, "$$$/zylui/controls/ColorPickerDlog/Cancel=Cancel", 40));
    SetInitialFocus(mPanel->GetContentView()->UI_ChildGetFromID("radio_group")->ChildGet(3));
}

void ColorPickerDialog::InstallColorChangedFunction(
    UI_ColorPickerControlsContainer::ColorChangedFunction function)
{
    mPanel->InstallColorChangedFunction(function);
}

drawbot::ColorRGBA ColorPickerDialog::GetColorRGB() const
{
    return mPanel->GetConstModel().GetColorRGB();
}

void ColorPickerDialog::SetColor(drawbot::ColorRGBA const& color)
{
    mPanel->SetColor(color);
}

void ColorPickerDialog::RunModal()
{
    mPanel->SetInitColor(GetColorRGB());
    UI_Dialog::RunModal();
}

} // namespace zylui::sharedui
