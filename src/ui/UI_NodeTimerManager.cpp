#include "zylui/ui/UI_NodeTimerManager.h"

#include <algorithm>

namespace zylui::ui {

UI_NodeTimerManager::UI_NodeTimerManager(UI_Node* managerNode, Factory_ factory)
    : mManagerNode(managerNode)
    , mFactory(factory)
{
}

UI_NodeTimerManager::~UI_NodeTimerManager() = default;

UI_NodeTimerData* UI_NodeTimerManager::CreateTimer(UI_Node* node, Long32 timerID, float seconds)
{
    boost::intrusive_ptr<UI_NodeTimerData> const timer =
        mFactory(mManagerNode, node, timerID, seconds);
    mTimers.emplace(timer.get(), timer);
    return timer.get();
}

UI_NodeTimerData const* UI_NodeTimerManager::GetTimerData(UI_NodeTimerData const* timer) const
{
    return mTimers.count(timer) > 0 ? timer : nullptr;
}

UI_NodeTimerData* UI_NodeTimerManager::FindTimer(Long32 timerID, NodeTimers const& nodeTimers) const
{
    auto const found = std::find_if(nodeTimers.begin(), nodeTimers.end(),
        [&](auto* timer) { return GetTimerData(timer) && timer->GetTimerID() == timerID; });
    return found == nodeTimers.end() ? nullptr : *found;
}

bool UI_NodeTimerManager::RemoveTimer(UI_Node const*, Long32 timerID, NodeTimers* nodeTimers)
{
    UI_NodeTimerData* const timer = FindTimer(timerID, *nodeTimers);
    if (!timer)
        return false;
    nodeTimers->remove(timer);
    mTimers.erase(timer);
    return true;
}

void UI_NodeTimerManager::RemoveAllTimers(UI_Node const*, NodeTimers* nodeTimers)
{
    for (; !nodeTimers->empty(); nodeTimers->pop_front())
        mTimers.erase(nodeTimers->front());
}

} // namespace zylui::ui
