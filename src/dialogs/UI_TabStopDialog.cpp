/*
 * Lets people edit tab stops on a ruler and choose with a row of buttons which justification its
 * tool has. The constructor connects the ruler with its client and enters the buttons in
 * mJustifyButtons. Pressing a button calls Choose_, which sets the states of the whole row and the
 * ruler's tool, so that both change together.
 */
#include "zylui/dialogs/UI_TabStopDialog.h"
#include "zylui/themes/DefaultTheme.h"

#include "specials/TabStopName.h"
#include "zylui/controls/DrawButtonFace.h"
#include "zylui/controls/DrawButtonParameters.h"
#include "zylui/controls/UI_OwnerDrawButton.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/specials/UI_TabStop.h"

#include <boost/make_shared.hpp>

namespace zylui::dialogs {

using controls::TabStopInfo;

namespace {

class DrawJustifyButtonFace : public controls::DrawButtonFace {
public:
    explicit DrawJustifyButtonFace(TabStopInfo::JustificationType justification)
        : mJustification(justification)
    {
    }

    void Draw(Flags<ULong32>, RectT<float> const& rect, PointT<float> const&,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        controls::ColorChangeMap const*) const override
    {
        bool const isDark = ui::ThemeOrDefault(theme).GetIconType() == ui::kIconsForDarkTheme;
        // The marker comes from UI_TabStop's own drawing function. It stands 5 to the right of the
        // rectangle's left edge and 3 below its top, and is white on a dark theme.
        controls::UI_TabStop::DrawTabStopMarker(drawbot, {mJustification, rect.Left() + 5},
            /*zoom=*/1, rect.Top() + 3, /*white=*/isDark);
    }

private:
    TabStopInfo::JustificationType mJustification;
};

} // namespace

UI_TabStopDialog::UI_TabStopDialog(boost::intrusive_ptr<controls::TabStopClientInterface> client,
    drawbot::SupplierInterface const* supplier, UTF16String const& title,
    PointT<float> const& position, int, ui::UI_Node* parent)
    : UI_ArchivedDialog(supplier, ui::UI_NodeManager::GetConst()->GetResourceManager(),
        "UI_TabStopDialog", title, parent, /*center=*/true, /*resizable=*/true, position,
        ui::NodeClassFactory(), /*frameless=*/false, Flags<ULong32>(1))
{
    SetButtons(GetControl<controls::UI_TextButton>("OKButton"),
        GetControl<controls::UI_TextButton>("CancelButton"));
    mRuler = GetControl<controls::UI_TabStop>("TabStop");
    mRuler->SetClientInterface(client);
    mRuler->GetJustificationPopupWindow()->SetOwner(this);
    AddJustifyButton_("LeftAlign", TabStopInfo::kJustifyLeft);
    AddJustifyButton_("CenterAlign", TabStopInfo::kJustifyCenter);
    AddJustifyButton_("RightAlign", TabStopInfo::kJustifyRight);
    // Must follow the three buttons, since it sets only those already in the map. It also gives
    // the ruler its first tool.
    Choose_(TabStopInfo::kJustifyLeft);
    SetMinimumSize({215, 149});
    SetMaximumSize({16000, 149}); // it grows in width alone
}

UI_TabStopDialog::~UI_TabStopDialog() = default;

void UI_TabStopDialog::AddJustifyButton_(
    char const* id, TabStopInfo::JustificationType justification)
{
    auto const button = GetControl<controls::UI_OwnerDrawButton>(id);
    button->UI_SetToolTip(controls::GetTabStopName(justification));
    // Both callbacks run after this method has returned, so they capture the justification by
    // value.
    button->NotifyWhenChanged(mHeard.Add([=] { Choose_(justification); }));
    button->SetOwnerDrawFunction(mHeard.Add([=](JustifyButton_ shown, drawbot::Drawbot* drawbot) {
        // The parameters hold only a pointer to the face, so it has to live until Draw has
        // returned.
        DrawJustifyButtonFace const face(justification);
        controls::DrawButtonParameters parameters(shown.get());
        parameters.SetDrawButtonFace(&face);
        controls::UI_Button::Draw(parameters, drawbot);
    }));
    mJustifyButtons[justification] = button;
}

// One button is always on, also when people press that again.
void UI_TabStopDialog::Choose_(TabStopInfo::JustificationType justification)
{
    // Each state follows from the choice instead of being toggled: choosing right sets left and
    // center off and right on. Pressing the chosen button again therefore leaves it on.
    for (auto const& [each, button] : mJustifyButtons)
        button->SetValue(each == justification ? controls::kButtonOn : controls::kButtonOff);
    mRuler->SetJustificationTool(justification);
}

} // namespace zylui::dialogs
