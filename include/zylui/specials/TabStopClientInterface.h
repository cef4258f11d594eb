#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"

namespace zylui::controls {

struct TabStopInfo {
    enum JustificationType : int {
        kJustifyLeft = 0,
        kJustifyCenter = 1,
        kJustifyRight = 2,
    };

    JustificationType justification;
    float position; // in units of the ruler; one below 0 does not show
};

// Lends the host's tab stops to the controls that change them. Their order is the host's.
class ZYLUI_API TabStopClientInterface : public zylcore::utility::RefCountedObject {
public:
    virtual TabStopInfo GetTabStop(int index) const = 0;
    virtual void SetTabStop(int index, TabStopInfo stop) = 0; // the index behind the last one adds
    virtual void RemoveTabStop(int index) = 0;
    virtual int GetTabStopCount() const = 0;
    virtual float GetZoom() { return 1; } // pixels for each unit of the ruler
};

} // namespace zylui::controls
