#include "zylui/ui/UI_ToolTipManager.h"

#include "zylui/ui/UI_Node.h"
#include "zylui/ui/UI_NodeManager.h"

#include <boost/make_shared.hpp>

namespace zylui::ui {

float UI_ToolTipManager::sInitialDisplayDelay = 0.75f;
float UI_ToolTipManager::sReDisplayDelay = 0.375f;

UI_ToolTipManager* UI_ToolTipManager::Get()
{
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    return manager ? manager->GetToolTipManager() : nullptr;
}

float UI_ToolTipManager::GetDisplayTime(UTF16String const& text)
{
    return text.size() <= 50 ? 5.0f : text.size() <= 100 ? 10.0f : 20.0f;
}

float UI_ToolTipManager::GetDisplayDelay() const
{
    bool const recently =
        mLastChange.IsValid() && utility::CurrentTime() - mLastChange < sReDisplayDelay;
    return recently ? 0 : sInitialDisplayDelay;
}

void UI_ToolTipManager::DisplayTip(UTF16String const& text, UI_Node const* owner, Long32 width)
{
    // A new window each time would flicker.
    bool const stays = mShowsText && owner && OwnerOfDisplayedTip(owner) && GetTipsEnabled()
        && width == mDisplayedTip->GetWidth() && !owner->UI_GetToolTipAvoidsBounds();
    if (stays) {
        mDisplayedTip->UpdateTooltipText(text);
        return owner->PostDisposeToolTipCleanup(); // the time of the last text is over
    }
    DisposeTip(); // before the next one comes up
    if (!GetTipsEnabled())
        return;
    DisplayTip(CreateUI_ToolTip(text, owner, width));
    mShowsText = mDisplayedTip != nullptr;
}

void UI_ToolTipManager::DisplayTip(boost::intrusive_ptr<UI_ToolTip> tip)
{
    RegisterForActivationChanges();
    DisposeTip();
    if (!GetTipsEnabled())
        return;
    mDisplayedTip = tip;
    mLastChange = utility::CurrentTime();
}

void UI_ToolTipManager::DisposeTip()
{
    // The owner's clean-up finds no tip any more.
    boost::intrusive_ptr<UI_ToolTip> const tip = std::exchange(mDisplayedTip, nullptr);
    if (!tip)
        return;
    mShowsText = false;
    mLastChange = utility::CurrentTime();
    if (tip->GetOwner())
        tip->GetOwner()->PostDisposeToolTipCleanup();
}

void UI_ToolTipManager::DisposeTipIn_(UI_Node const& node)
{
    UI_Node const* const owner = mDisplayedTip ? mDisplayedTip->GetOwner() : nullptr;
    if (owner && (owner == &node || owner->UI_IsChildOf(node)))
        DisposeTip();
}

bool UI_ToolTipManager::OwnerOfDisplayedTip(UI_Node const* node) const
{
    return mDisplayedTip && mDisplayedTip->IsOwner(node);
}

void UI_ToolTipManager::ClearOwnerOfDisplayedTip()
{
    if (mDisplayedTip)
        mDisplayedTip->ClearOwner();
}

void UI_ToolTipManager::RegisterForActivationChanges()
{
    UI_NodeManager* const manager = UI_NodeManager::Get();
    if (mActivationRegistered || !manager)
        return;
    mActivationRegistered = true;
    manager->InstallApplicationActivationChangedFunction(
        Callback([this](bool active) { ApplicationActivationChanged(active); }));
}

void UI_ToolTipManager::SuspendDecrement()
{
    if (mSuspendCount > 0)
        --mSuspendCount;
}

UI_SuspendToolTips::UI_SuspendToolTips()
{
    if (UI_ToolTipManager* const tips = UI_ToolTipManager::Get()) {
        tips->DisposeTip();
        tips->SuspendIncrement();
    }
}

UI_SuspendToolTips::~UI_SuspendToolTips()
{
    if (UI_ToolTipManager* const tips = UI_ToolTipManager::Get())
        tips->SuspendDecrement();
}

} // namespace zylui::ui
