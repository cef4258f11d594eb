#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::ui {

class UI_Node;

// One running timer of a node. Windows derive from it to run the system's timer beside it.
class ZYLUI_API UI_NodeTimerData : public zylcore::utility::RefCountedObject {
public:
    UI_NodeTimerData(UI_Node* node, Long32 timerID, float seconds)
        : mNode(node)
        , mTimerID(timerID)
        , mSeconds(seconds)
    {
    }

    UI_Node* GetNode() const { return mNode; }
    Long32 GetTimerID() const { return mTimerID; }
    float GetInterval() const { return mSeconds; }

private:
    UI_Node* mNode;
    Long32 mTimerID;
    float mSeconds;
};

} // namespace zylui::ui
