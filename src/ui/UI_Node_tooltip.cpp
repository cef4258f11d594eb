#include "AnsweringPeople.h"
#include "CaptureKeeper.h"
#include "GetNativeWindow.h"
#include "PathChange.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/UI_NodeTimerManager.h"
#include "zylui/ui/UI_ToolTipManager.h"

#include <utility>

namespace zylui::ui {

using zylcore::utility::HoldIfCounted; // whoever is asked for a tip may remove the nodes

void UI_Node::UI_SetToolTip(UTF16String const& text, Long32 width)
{
    if (text == mToolTip)
        return;
    mToolTip = text;
    mToolTipWidth = width;

    UI_ToolTipManager* const tips = UI_ToolTipManager::Get();
    bool const isShown = tips && tips->OwnerOfDisplayedTip(this);
    if (!tips || (!isShown && UI_GetToolTipForDisplay(UI_GetMouseOverLeafNode()) != this))
        return;
    // Else the same one says something new, such as a level.
    bool const isOfAnotherPart = IsAnsweringMove();
    if (!isOfAnotherPart && !isShown && UI_AwaitsToolTip())
        return; // it comes in time
    if (isOfAnotherPart && tips->IsSilenced_(this))
        tips->Silence_(nullptr);
    if (!UI_DisplayToolTip(false))
        tips->DisposeTip();
}

bool UI_Node::UI_AwaitsToolTip() const
{
    UI_NodeTimerManager const* const timers = UI_GetTimerManager(true);
    return timers
        && timers->FindTimer(UI_NodeManager::GetConst()->GetTooltipTimerID(), mTimers) != nullptr;
}

UI_Node* UI_Node::UI_GetToolTipForDisplay(UI_Node* node) const
{
    if (!node || CaptureKeeper::Get().FindActive<InputCapture>(CaptureKeeper::kMouse))
        return nullptr;
    HeldPath const keepAlive(node);
    if (!node->UI_GetToolTip().empty())
        return node;
    UI_Node* parent = node->UI_GetParentNode();
    while (parent && (parent->UI_GetToolTip().empty() || !parent->UI_DisplaysToolTipForChild(node)))
        parent = parent->UI_GetParentNode();
    return parent;
}

bool UI_Node::UI_DisplayToolTip(bool immediately)
{
    UI_ToolTipManager* const tips = UI_ToolTipManager::Get();
    UI_Node* const leaf = UI_GetMouseOverLeafNode();
    if (!leaf || !tips)
        return false;
    auto const keepAlive = HoldIfCounted(this);
    HeldPath const keepLeafAlive(leaf); // and the owner of the tip

    UI_Node* const owner = UI_GetToolTipForDisplay(leaf);
    UI_Node* const source = owner && UI_GetToolTip().empty() ? owner : this;
    UTF16String const text = source->UI_GetToolTip();
    bool const isSilenced = !immediately && tips->IsSilenced_(owner);
    if (!owner || text.empty() || !tips->GetTipsEnabled() || isSilenced) {
        tips->DisposeTip();
        return false;
    }

    Long32 const timer = UI_NodeManager::GetConst()->GetTooltipTimerID();
    if (!immediately && owner == this && !tips->OwnerOfDisplayedTip(this)) {
        tips->DisposeTip();
        owner->UI_InstallTimer(tips->GetDisplayDelay(), timer);
    } else {
        tips->DisplayTip(text, this, source->UI_GetToolTipWidth());
        owner->UI_InstallTimer(UI_ToolTipManager::GetDisplayTime(text), timer);
    }
    return true;
}

void UI_Node::PostDisposeToolTipCleanup() const
{
    if (UI_NodeManager const* const manager = UI_NodeManager::GetConst())
        const_cast<UI_Node*>(this)->UI_RemoveTimer(manager->GetTooltipTimerID());
}

void UI_Node::UI_UpdateToolTipsAfterMouseOverChange()
{
    UI_ToolTipManager* const tips = UI_ToolTipManager::Get();
    UI_Node* const leaf = UI_GetMouseOverLeafNode();
    auto const keepAlive = HoldIfCounted(leaf);
    if (tips && !(leaf && tips->IsSilenced_(leaf->UI_GetToolTipForDisplay(leaf))))
        tips->Silence_(nullptr);
    if (tips && !(leaf && tips->GetTipsEnabled() && leaf->UI_DisplayToolTip(false)))
        tips->DisposeTip();
}

void UI_Node::UI_SilenceToolTip()
{
    UI_ToolTipManager* const tips = UI_ToolTipManager::Get();
    UI_Node* const leaf = UI_GetMouseOverLeafNode();
    if (!tips)
        return;
    tips->DisposeTip();
    tips->Silence_(leaf ? leaf->UI_GetToolTipForDisplay(leaf) : nullptr);
}

// The delay before this node's tip, or the time that it is shown, is over.
void UI_Node::UI_DoToolTipTimer()
{
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    UI_RemoveTimer(manager->GetTooltipTimerID());
    UI_Node* const leaf = UI_GetMouseOverLeafNode();
    if (UI_GetToolTipForDisplay(leaf) != this)
        return;

    // A tip that serves a child shows as the child's.
    UI_ToolTipManager* const tips = UI_ToolTipManager::Get();
    if (tips && (tips->OwnerOfDisplayedTip(this) || tips->OwnerOfDisplayedTip(leaf)))
        tips->DisposeTip();
    else if (tips && !tips->IsSilenced_(this) && manager->IsApplicationFrontmost()
        && IsWindowEnabled(GetRootWindow(*this)))
        UI_DisplayToolTip(true); // not behind a modal dialog
}

} // namespace zylui::ui
