#include "CaptureKeeper.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/TouchCapture.h"
#include "zylui/ui/UI_Node.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/UI_NodeTimerManager.h"

namespace zylui::ui {

namespace {

// Keeps the timers of nodes that left their window, until they come into one again.
UI_NodeTimerManager& GetStoppedTimers()
{
    static auto& timers =
        *new UI_NodeTimerManager(nullptr, [](UI_Node*, UI_Node* node, Long32 id, float seconds) {
            return new UI_NodeTimerData(node, id, seconds);
        });
    return timers;
}

} // namespace

UI_NodeTimerManager* UI_Node::UI_GetTimerManager(bool existingOnly)
{
    UI_Node* const parent = UI_GetParentNode();
    return parent ? parent->UI_GetTimerManager(existingOnly) : nullptr;
}

UI_NodeTimerManager const* UI_Node::UI_GetTimerManager(bool existingOnly) const
{
    UI_Node const* const parent = UI_GetParentNode();
    return parent ? parent->UI_GetTimerManager(existingOnly) : nullptr;
}

void UI_Node::UI_InstallTimer(float seconds, Long32 id)
{
    if (UI_NodeTimerManager* const timers = UI_GetTimerManager(false)) {
        timers->RemoveTimer(this, id, &mTimers);
        mTimers.push_back(timers->CreateTimer(this, id, seconds));
    }
}

bool UI_Node::UI_RemoveTimer(Long32 id, bool)
{
    UI_NodeTimerManager* const timers = UI_GetTimerManager(true);
    return (timers ? *timers : GetStoppedTimers()).RemoveTimer(this, id, &mTimers);
}

void UI_Node::UI_RemoveAllTimers()
{
    UI_NodeTimerManager* const timers = UI_GetTimerManager(true);
    (timers ? *timers : GetStoppedTimers()).RemoveAllTimers(this, &mTimers);
}

void UI_Node::UI_StopTimers()
{
    if (UI_NodeTimerManager* const timers = UI_GetTimerManager(true))
        UI_MoveTimers(*timers, GetStoppedTimers());
}

void UI_Node::UI_ResumeTimers()
{
    if (UI_NodeTimerManager* const timers = UI_GetTimerManager(false))
        UI_MoveTimers(GetStoppedTimers(), *timers);
}

void UI_Node::UI_MoveTimers(UI_NodeTimerManager& from, UI_NodeTimerManager& to)
{
    for (UI_NodeTimerData*& timer : mTimers) {
        if (!from.GetTimerData(timer))
            continue;
        UI_NodeTimerManager::NodeTimers old{timer};
        timer = to.CreateTimer(this, timer->GetTimerID(), timer->GetInterval());
        from.RemoveAllTimers(this, &old);
    }
    for (auto child = ChildBegin(); child != ChildEnd(); ++child) {
        if ((*child)->UI_IsSubView()) // windows run their own
            (*child)->UI_MoveTimers(from, to);
    }
}

bool UI_Node::UI_DoTimerNotify(Long32 id)
{
    return CaptureKeeper::Get().Pause([&] {
        return mTimerFunctions.VisitUntil([&](auto const& function) { return function(id); });
    });
}

bool UI_Node::UI_DispatchPossibleTimer(UI_NodeTimerData* timer)
{
    UI_NodeTimerManager const* const timers = UI_GetTimerManager(false);
    if (!timers || !timers->GetTimerData(timer))
        return false;

    UI_Node* const node = timer->GetNode();
    auto const keepAlive = zylcore::utility::HoldIfCounted(node);
    boost::intrusive_ptr<UI_NodeTimerData> const keepTimer(timer);
    Long32 const id = timer->GetTimerID();
    if (node != this && !node->UI_IsChildOf(*this))
        return false;

    UI_NodeManager* const manager = UI_NodeManager::Get();
    auto const capture = manager ? manager->GetActiveInputCapture(node) : nullptr;
    bool handled = false;
    if (manager) {
        if (capture)
            CaptureKeeper::Get().Work([&] { handled = capture->DoTimerNotify(id); });
        if (handled)
            return true;
        for (auto const& touch : manager->GetActiveTouchCapture(node))
            handled |= touch->DoTimerNotify(id);
        if (handled)
            return true;

        if (id == manager->GetTooltipTimerID()) {
            node->UI_DoToolTipTimer();
            return true;
        }
    }

    // What people hold may follow their hand smoothly, by a timer of its own.
    auto const notify = [&] { handled = node->UI_DoTimerNotify(id); };
    capture ? CaptureKeeper::Get().Work(notify) : notify();
    if (!handled && timers->GetTimerData(timer)) // else it was started anew and is another one
        node->UI_RemoveTimer(id);
    return true;
}

} // namespace zylui::ui
