#pragma once

#include "zylui/Export.h"

#include <map>

namespace zylui::utility {

// How often the user pressed with each kind of pointing device.
class ZYLUI_API InteractionRegistry {
public:
    enum Interaction : int {
        kInteractionMouse = 0,
        kInteractionOther = 1,
        kInteractionTouch = 2,
        kInteractionPen = 3,
        kInteractionUnknown = -1,
    };

    void RegisterInteraction(Interaction kind);
    unsigned long long GetInteractionCount(Interaction kind) const;

    // A switch, not a count: the first ResumeLogging() ends every pause.
    void PauseLogging() { mPaused = true; }
    void ResumeLogging() { mPaused = false; }

private:
    std::map<Interaction, unsigned long long> mCounts;
    bool mPaused = false;
};

// Pauses the node manager's registry, for example while recorded input is replayed.
class ZYLUI_API ScPauseResumeInteractionRegistry {
public:
    ScPauseResumeInteractionRegistry();
    ~ScPauseResumeInteractionRegistry();
    ScPauseResumeInteractionRegistry(ScPauseResumeInteractionRegistry const&) = delete;
    ScPauseResumeInteractionRegistry& operator=(ScPauseResumeInteractionRegistry const&) = delete;
};

} // namespace zylui::utility
