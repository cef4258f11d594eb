#include "zylui/containers/UI_TabsContainer.h"

#include "ui/NameFromNodeID.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/ScSaveSurfaceState.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/KeyboardEvent.h"

#include <algorithm>

namespace zylui::controls {

UI_TabWell& UI_TabsContainer::GetTabWell() const
{
    return *Mutable(zylcore::utility::CheckedDynamicCast<UI_TabWell>(UI_GetParentNode()));
}

// The front tab comes last, over the line on which the others stand.
void UI_TabsContainer::UI_Draw(drawbot::Drawbot* drawbot) const
{
    UI_TabWell const& well = GetTabWell();
    ui::UI_Node const* const front = well.FrontmostIsValid()
        ? ChildGet(static_cast<std::size_t>(well.GetFrontmost())).get()
        : nullptr;
    std::for_each(ChildBegin(), ChildEnd(), [&](auto const& tab) {
        if (tab != front)
            UI_DispatchDrawToChild(tab.get(), drawbot);
    });
    {
        drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
        UI_ClipToSelf(drawbot);
        UI_TabWell::DrawBaseline_(UI_GetLocalRectF(false),
            well.IsFrontmostFocused() && !well.IsChildOfDialog(), drawbot, UI_GetCurrentTheme());
    }
    if (front)
        UI_DispatchDrawToChild(front, drawbot);
}

bool UI_TabsContainer::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (!dynamic_cast<UI_TabItem*>(target) || !event.IsActionKeyDown())
        return false;
    bool const back = event.CompareCode(ui::kKeyCodeLeftArrow);
    if (!back && !event.CompareCode(ui::kKeyCodeRightArrow))
        return false;
    UI_TabWell& well = GetTabWell();
    int const step = back ? -1 : 1;
    long long next = well.FindTabToChoose_(well.GetFrontmost() + step, step);
    if (next < 0) // around
        next = well.FindTabToChoose_(back ? static_cast<long long>(ChildSize()) - 1 : 0, step);
    if (next >= 0)
        well.ChooseTab_(next);
    return true;
}

void UI_TabsContainer::LeadKeysToFrontmost_()
{
    if (UI_HasKeyboardFocus(/*leafOnly=*/false))
        GiveKeysToFrontmost_();
}

// The keys of a tab that has gone may be with the panel around by now.
void UI_TabsContainer::ReturnKeysFromPanel_()
{
    auto const* const leaf = UI_GetKeyboardFocusLeafNode();
    if (leaf && (leaf == this || UI_IsChildOf(*leaf)))
        GiveKeysToFrontmost_();
}

void UI_TabsContainer::GiveKeysToFrontmost_()
{
    if (!GetTabWell().FrontmostIsValid())
        return;
    auto const tab = ChildGet(static_cast<std::size_t>(GetTabWell().GetFrontmost()));
    if (tab->UI_WantsKeyboardFocus())
        tab->UI_GainKeyboardFocus(ui::kFocusRestored);
}

bool UI_TabsContainer::IsTabStop_(UI_TabItem const& tab) const
{
    UI_TabItem const* stop = nullptr;
    for (std::size_t i = 0; i < ChildSize(); ++i) {
        auto const* const candidate = ChildGetAs<UI_TabItem>(i, /*plain=*/true);
        if (!candidate || !candidate->UI_WantsKeyboardFocus() || !candidate->UI_IsShown())
            continue;
        if (candidate->UI_HasKeyboardFocus(/*leafOnly=*/false))
            return candidate == &tab;
        if (!stop || candidate->IsFrontmost())
            stop = candidate;
    }
    return stop == &tab;
}

// Accessibility

bool UI_TabsContainer::Acc_GetName(UTF16String& name) const
{
    name = ui::GetNameFromNodeID(*this);
    return true;
}

bool UI_TabsContainer::Acc_GetRole(accessibility::Role& role) const
{
    role = accessibility::kRolePageTabList;
    return true;
}

} // namespace zylui::controls
