#include "zylui/ui/InteractionRegistry.h"

#include "zylui/ui/UI_NodeManager.h"

namespace zylui::utility {

void InteractionRegistry::RegisterInteraction(Interaction kind)
{
    if (!mPaused)
        ++mCounts[kind];
}

unsigned long long InteractionRegistry::GetInteractionCount(Interaction kind) const
{
    auto const found = mCounts.find(kind);
    return found == mCounts.end() ? 0 : found->second;
}

ScPauseResumeInteractionRegistry::ScPauseResumeInteractionRegistry()
{
    if (ui::UI_NodeManager* const manager = ui::UI_NodeManager::Get())
        manager->GetInteractionRegistry().PauseLogging();
}

ScPauseResumeInteractionRegistry::~ScPauseResumeInteractionRegistry()
{
    if (ui::UI_NodeManager* const manager = ui::UI_NodeManager::Get())
        manager->GetInteractionRegistry().ResumeLogging();
}

} // namespace zylui::utility
