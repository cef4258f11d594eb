/*
 * Puts the colour picker panel into a modal dialog of fixed size with OK and Cancel buttons. The
 * constructor builds the content and sets the first focus; RunModal notes the starting colour and
 * leaves the rest to the base class. A caller who wants a certain colour to start with has to give
 * it to the panel before RunModal.
 */
#include "zylui/panels/ColorPickerDialog.h"

#include "ui/AddShown.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/utility/StringUtils.h"

namespace zylui::sharedui {

namespace {

constexpr PointT<float> kDialogSize{500, 285};

boost::intrusive_ptr<controls::UI_TextButton> AddDialogButton(
    ui::UI_Container& container, char const* label, float y)
{
    // The right edge falls at 490, which leaves 10 of the dialog's width of 500.
    auto const button = ui::AddShown(container, new controls::UI_TextButton, {395, y, 95, 20});
    button->SetText(utility::LocalizeString(label));
    button->SetWantsKeyboardFocus(true);
    return button;
}

} // namespace

ColorPickerDialog::ColorPickerDialog(
    drawbot::SupplierInterface const* supplier, ui::UI_Node* parent, bool hdrSupported)
    : UI_Dialog(supplier,
        utility::LocalizeString("$$$/zylui/controls/ColorPickerDlog/Title=Color Picker"), {0, 0},
        kDialogSize, /*resizable=*/false, parent, /*center=*/true, /*frameless=*/false,
        /*themedBackground=*/true, /*doubleBuffered=*/true, /*style=*/0, Flags<ULong32>(1))
    , mPanel(new UI_ColorPickerControlsContainer(
          {0.25f, 1}, kColorPickerRed, /*pixelScale=*/255, hdrSupported, /*customControl=*/false))
{
    UI_SetNodeID("ColorPickerDialog");
    SetContentSize(kDialogSize);
    Position();

    ui::UI_Container& content = *GetViewContainer();
    ui::AddShown(content, mPanel.get(), {{8, 8}, kDialogSize});
    SetOkButton(AddDialogButton(content, "$$$/zylui/controls/ColorPickerDlog/OK=OK", 12));
    SetCancelButton(
        AddDialogButton(content, "$$$/zylui/controls/ColorPickerDlog/Cancel=Cancel", 40));
    // Counted from zero in the order of the colour channels, 3 is red, the mode given to the panel
    // above. Change both together.
    SetInitialFocus(mPanel->GetContentView()->UI_ChildGetFromID("radio_group")->ChildGet(3));
}

void ColorPickerDialog::RunModal()
{
    // Taken at each run, so a dialog that is run again compares with the colour it then opens
    // with, not with that of the first run.
    mPanel->SetInitColor(mPanel->GetConstModel().GetColorRGB());
    UI_Dialog::RunModal();
}

} // namespace zylui::sharedui
