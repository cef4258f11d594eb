#pragma once

#include "zylui/ui/UI_NodeTimerData.h"

#include <boost/intrusive_ptr.hpp>

#include <list>
#include <map>

namespace zylui::ui {

// The running timers of all nodes in one window. Nodes and the system keep plain pointers to the
// records, so every pointer is looked up here before it is used.
class ZYLUI_API UI_NodeTimerManager {
public:
    using Factory_ = UI_NodeTimerData* (*)(UI_Node* managerNode, UI_Node* node, Long32 timerID,
        float seconds);
    using NodeTimers = std::list<UI_NodeTimerData*>; // of one node, oldest first

    UI_NodeTimerManager(UI_Node* managerNode, Factory_ factory);
    virtual ~UI_NodeTimerManager();
    UI_NodeTimerManager(UI_NodeTimerManager const&) = default; // shares the records
    UI_NodeTimerManager& operator=(UI_NodeTimerManager const&) = default;

    UI_Node* GetManagerNode() const { return mManagerNode; }

    UI_NodeTimerData* CreateTimer(UI_Node* node, Long32 timerID, float seconds);
    UI_NodeTimerData const* GetTimerData(UI_NodeTimerData const* timer) const; // null when removed
    UI_NodeTimerData* FindTimer(Long32 timerID, NodeTimers const& nodeTimers) const; // or null
    bool RemoveTimer(UI_Node const* node, Long32 timerID, NodeTimers* nodeTimers);
    void RemoveAllTimers(UI_Node const* node, NodeTimers* nodeTimers);

private:
    std::map<UI_NodeTimerData const*, boost::intrusive_ptr<UI_NodeTimerData>> mTimers;
    UI_Node* mManagerNode;
    Factory_ mFactory;
};

} // namespace zylui::ui
