#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/automation/ParentToChildIdContainer.h"

namespace zylui::automateui {

// Something that people did, to be played again
class ZYLUI_API Action : public zylcore::utility::RefCountedObject {
public:
    using PropList = zylcore::proplist::PropList;

    // The node that it happened on. Without one, places are those on the screen.
    ParentToChildIdContainer const& GetNodeIdentifier() const { return mNodeIdentifier; }
    void SetNodeIdentifier(ParentToChildIdContainer const& id) { mNodeIdentifier = id; }

    double GetTimestamp() const { return mTimestamp; } // seconds from the start
    void SetTimestamp(double timestamp) { mTimestamp = timestamp; }

    // False when it could not be done. The input takes its way through the system, so what comes of
    // it shows later.
    virtual bool Play() = 0;

    // An event of a script. What makes no sense is left out, and then nothing is played.
    virtual bool Serialize(PropList& event) const = 0;
    virtual bool Deserialize(PropList const& event) = 0;

    // Of the kind that the event names; false for none
    static bool DeserializeUnknownAction(
        PropList const& event, boost::intrusive_ptr<Action>& action);

protected:
    Action() = default;
    Action(Action const&) = default;

    // What all kinds have in common, and the list of this kind; null when the event has none.
    PropList& WriteEvent_(PropList& event, UTF8String const& kind) const;
    PropList const* ReadEvent_(PropList const& event, UTF8String const& kind);

private:
    double mTimestamp = 0;
    ParentToChildIdContainer mNodeIdentifier;
};

} // namespace zylui::automateui
