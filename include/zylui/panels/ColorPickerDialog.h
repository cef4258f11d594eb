#pragma once

#include "zylui/dialogs/UI_Dialog.h"
#include "zylui/panels/ColorInterface.h"
#include "zylui/panels/UI_ColorPickerControlsContainer.h"

namespace zylui::sharedui {

// Lets people pick a colour:
//
//     boost::intrusive_ptr<ColorPickerDialog> const dialog(
//         new ColorPickerDialog(supplier, parent, /*hdrSupported=*/false));
//     dialog->SetColor(color);
//     dialog->RunModal();
//     if (dialog->GetResponse() == ui::UI_DialogViewContainer::kResponseOK)
//         color = dialog->GetColorRGB();
//
// A cancelled one still answers what was picked last.
class ZYLUI_API ColorPickerDialog : public ColorInterface, public ui::UI_Dialog {
public:
    ColorPickerDialog(
        drawbot::SupplierInterface const* supplier, ui::UI_Node* parent, bool hdrSupported);

    // Hears of each colour while the dialog is open
    void InstallColorChangedFunction(UI_ColorPickerControlsContainer::ColorChangedFunction function)
    {
        mPanel->InstallColorChangedFunction(function);
    }

    // ColorInterface
    drawbot::ColorRGBA GetColorRGB() const override
    {
        return mPanel->GetConstModel().GetColorRGB();
    }
    void SetColor(drawbot::ColorRGBA const& color) override { mPanel->SetColor(color); }

    // UI_Node
    bool UI_WantsKeyboardFocus() const override { return true; }

    // OS_Dialog. The colour from before is the one that a click on the chip brings back.
    void RunModal() override;

private:
    boost::intrusive_ptr<UI_ColorPickerControlsContainer> mPanel;
};

} // namespace zylui::sharedui
