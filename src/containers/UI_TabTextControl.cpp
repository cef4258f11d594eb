#include "zylui/containers/UI_TabTextControl.h"

#include "ui/TreeVersion.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/controls/UI_TextButtonAppearance.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

UI_TabTextControl::UI_TabTextControl(bool multitab)
    : mMultitab(multitab)
{
    UI_SetNodeID("UI_TabTextControl");
    SetNotificationOnMouseDown(true);
}

void UI_TabTextControl::SetMultitab(bool multitab)
{
    mMultitab = multitab;
    ++ui::treeVersion; // for assistive programs
}

UI_TabItem* UI_TabTextControl::FindTabItem_() const
{
    return ui::FindParentNodeOfType<UI_TabItem>(
        const_cast<UI_TabTextControl*>(this), /*allowNull=*/true);
}

bool UI_TabTextControl::IsOnFrontTab_() const
{
    UI_TabItem const* const tab = FindTabItem_();
    return tab && tab->IsFrontmost();
}

bool UI_TabTextControl::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (event.GetMouseWheelDelta() != 0)
        return false; // the well chooses another tab
    if (!event.IsAction(ui::PointerEvent::kActionDown) || !event.IsButton(ui::kLeftButton))
        return UI_Popup::UI_DoMouseEvent(target, event);
    if (IsDisabled() || !IsActivePopup_())
        return false; // the press is for the tab
    DoMultitabPopup_();
    return true;
}

void UI_TabTextControl::DoMultitabPopup_()
{
    if (!mPopupToggler.DoPopup())
        return;
    auto const keepAlive = HoldIfCounted(this);
    PopupToggler::ScPopup const popup(mPopupToggler);
    FindTabItem_()->DoMultipanedPopup();
    UI_InvalidateAll();
}

void UI_TabTextControl::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (IsActivePopup_()) {
        UI_Popup::UI_Draw(drawbot);
        return;
    }
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(drawbot::kAntiAliasNormal);
    DrawButtonLabelAppearance(drawbot, UI_GetCurrentTheme(), GetControlState(true),
        UI_GetLocalRectF(false), {mMultitab ? 8.f : 1.f, -1}, GetValueString().c_str(),
        GetFontSize(), /*indent=*/0, drawbot::kTextLeft,
        IsOnFrontTab_() ? 1 : GetThemeColor(ui::kColorBackTabLabelOpacity).GetAlpha(),
        &GetColorChangeMap(),
        /*allowMnemonics=*/false, /*displayMnemonics=*/false, /*mnemonicLocation=*/0);
}

} // namespace zylui::controls
