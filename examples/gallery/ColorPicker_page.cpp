/*
 * Shows two colour pickers, one full and one compact, that both write to a single swatch, and a
 * modal dialog that starts from the colour in that swatch. Colours flow one way: a change in a
 * picker or an accepted dialog goes to the swatch, while nothing here carries it back to the
 * pickers. The swatch therefore shows the latest choice, and the two pickers can stand at
 * different colours. It has to be placed first, because the pickers' and the button's callbacks
 * refer to it.
 */
#include "Gallery.h"
#include "zylui/controls/UI_Swatch.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/panels/ColorPickerDialog.h"

#include <boost/make_shared.hpp>

namespace gallery {

using namespace zylui;
using controls::UI_Swatch;
using sharedui::ColorPickerDialog;
using sharedui::UI_ColorPickerControlsContainer;

namespace {

// Both pickers and the swatch start from this value, so they agree until the first change.
constexpr drawbot::ColorRGBA kColor(0.9f, 0.45f, 0.2f, 1);

// A panel whose colour the swatch follows
void AddPicker(ui::UI_SubView& page, RectT<float> const& frame, bool isCompact, UI_Swatch& swatch)
{
    auto& picker = Place<UI_ColorPickerControlsContainer>(page, frame, kColor,
        sharedui::kColorPickerHue, /*pixelScale=*/255, /*hdrSupported=*/false, isCompact);
    // The capture by reference reaches the picker and the swatch themselves, not locals of this
    // function, so it stays usable after the return for as long as both controls exist.
    picker.InstallColorChangedFunction(Callback([&] {
        swatch.SetValue(new drawbot::UnManagedRGBA(picker.GetConstModel().GetColorRGB()));
    }));
}

} // namespace

void FillColorPage(ui::UI_SubView& page)
{
    auto& swatch = Place<UI_Swatch>(page, {420, 45, 156, 110});
    swatch.SetValue(new drawbot::UnManagedRGBA(kColor));
    swatch.UI_SetToolTip(L"Colour");

    PlaceCaption(page, 16, L"Pick in the square and the slider, or type");
    AddPicker(page, {19, 40, 388, 272}, /*isCompact=*/false, swatch);
    PlaceCaption(page, 312, L"A compact picker");
    AddPicker(page, {22, 336, 274, 183}, /*isCompact=*/true, swatch);

    auto& button = Place<controls::UI_TextButton>(page, {420, 167, 156, 22});
    button.SetText(L"Pick in a Dialog...");
    // One callback serves the swatch and the button, so either opens the dialog. It captures
    // references to the controls, which must still exist when it is called.
    auto const pick = Callback([&page, &swatch] {
        // This extra reference keeps the swatch alive while the modal dialog runs, as it is needed
        // again afterwards.
        boost::intrusive_ptr<UI_Swatch> const shown(&swatch);
        boost::intrusive_ptr<ColorPickerDialog> const dialog(new ColorPickerDialog(
            ui::UI_NodeManager::GetConst()->GetOSDrawSupplier(), &page, false));
        // Read at the time of the click, so the dialog opens with the last picked colour and not
        // with kColor. Any response other than OK leaves the swatch as it is.
        dialog->SetColor(shown->GetValue()->Convert(drawbot::ColorDestinationProfile()));
        dialog->RunModal();
        if (dialog->GetResponse() == ui::UI_DialogViewContainer::kResponseOK)
            shown->SetValue(new drawbot::UnManagedRGBA(dialog->GetColorRGB()));
    });
    swatch.NotifyWhenChanged(pick);
    button.NotifyWhenChanged(pick);
}

} // namespace gallery
