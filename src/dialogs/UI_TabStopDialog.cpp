#include "zylui/dialogs/UI_TabStopDialog.h"

#include "zylui/controls/DrawButtonFace.h"
#include "zylui/controls/DrawButtonParameters.h"
#include "zylui/controls/UI_OwnerDrawButton.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/specials/UI_TabStop.h"
#include "zylui/utility/StringUtils.h"

#include <boost/make_shared.hpp>

namespace zylui::dialogs {

using controls::TabStopInfo;

namespace {

class DrawJustifyButtonFace : public controls::DrawButtonFace {
public:
    explicit DrawJustifyButtonFace(std::size_t justification)
        : mJustification(static_cast<TabStopInfo::JustificationType>(justification))
    {
    }

    void Draw(Flags<ULong32>, RectT<float> const& rect, PointT<float> const&,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        controls::ColorChangeMap const*) const override
    {
        bool const isDark = theme->GetIconType() == ui::kIconsForDarkTheme;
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
    AddJustifyButton("LeftAlign", "$$$/zylui/dialogs/LeftTab=Left Tab");
    AddJustifyButton("CenterAlign", "$$$/zylui/dialogs/CenterTab=Center Tab");
    AddJustifyButton("RightAlign", "$$$/zylui/dialogs/RightTab=Right Tab");
    mJustifyButtons.front()->SetValue(controls::kButtonOn);

    LimitSize();
}

UI_TabStopDialog::~UI_TabStopDialog() = default;

// It grows in width alone.
void UI_TabStopDialog::LimitSize()
{
    PointT<float> least{215, 149};
    PointT<float> most{16000, 149};
    ScaleMatrixT<float> const scale = GetViewContainer()->UI_GetScaleMatrix();
    scale.Transform(least);
    scale.Transform(most);
    SetMinimumSize(least);
    SetMaximumSize(most);
}

void UI_TabStopDialog::UI_NodeChanged(NodeChange change)
{
    if (change == kNodeChangeTransform)
        LimitSize(); // first, or the new size would be cut
    UI_ArchivedDialog::UI_NodeChanged(change);
}

void UI_TabStopDialog::AddJustifyButton(char const* id, char const* toolTip)
{
    constexpr Long32 kToolTipWidth = 400;
    auto const button = GetControl<controls::UI_OwnerDrawButton>(id);
    button->UI_SetToolTip(utility::LocalizeString(toolTip), kToolTipWidth);
    mJustifyButtons.push_back(button);
    button->NotifyWhenChanged(mHeard.Add(
        [this](controls::UI_ControlChangedMessage* message) { JustifyButtonChanged(message); }));
    button->SetOwnerDrawFunction(mHeard.Add([this](JustifyButton shown, drawbot::Drawbot* drawbot) {
        DrawJustifyButton(shown, drawbot);
    }));
}

std::size_t UI_TabStopDialog::GetJustification(controls::UI_OwnerDrawButton const* button) const
{
    auto const found = std::find(mJustifyButtons.begin(), mJustifyButtons.end(), button);
    return found == mJustifyButtons.end()
        ? 0
        : static_cast<std::size_t>(found - mJustifyButtons.begin());
}

// One button is always on.
void UI_TabStopDialog::JustifyButtonChanged(controls::UI_ControlChangedMessage* message)
{
    auto const* const pressed = message->GetControlAs<controls::UI_OwnerDrawButton>();
    if (pressed->GetValue() == controls::kButtonOn)
        mJustification = GetJustification(pressed);
    for (std::size_t i = 0; i < mJustifyButtons.size(); ++i)
        mJustifyButtons[i]->SetValue(
            i == mJustification ? controls::kButtonOn : controls::kButtonOff);
    mRuler->SetJustificationTool(static_cast<TabStopInfo::JustificationType>(mJustification));
}

void UI_TabStopDialog::DrawJustifyButton(JustifyButton button, drawbot::Drawbot* drawbot) const
{
    DrawJustifyButtonFace const face(GetJustification(button.get()));
    controls::DrawButtonParameters parameters(button.get());
    parameters.SetDrawButtonFace(&face);
    controls::UI_Button::Draw(parameters, drawbot);
}

} // namespace zylui::dialogs
