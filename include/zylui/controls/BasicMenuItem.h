#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::controls {

// What an entry of a flyout menu shows. Items made from it copy its texts and keep it for the rest.
class ZYLUI_API BasicMenuItem : public zylcore::utility::RefCountedObject {
public:
    BasicMenuItem(Long32 id, UTF16String const& name, UTF16String const& toolTip)
        : mID(id)
        , mName(name)
        , mToolTip(toolTip)
    {
    }

    Long32 const& GetID() const { return mID; } // the owner's, whatever the entry's position
    UTF16String const& GetName() const { return mName; }
    void SetName(UTF16String const& name) { mName = name; }
    UTF16String const& GetShortcutString() const { return mShortcut; }
    void SetShortcutString(UTF16String const& shortcut) { mShortcut = shortcut; }
    UTF16String const& GetToolTipString() const { return mToolTip; }
    void SetToolTipString(UTF16String const& toolTip) { mToolTip = toolTip; }

private:
    Long32 mID;
    UTF16String mName;
    UTF16String mToolTip;
    UTF16String mShortcut;
};

} // namespace zylui::controls
