#pragma once

#include "zylui/controls/BasicMenuItem.h"
#include "zylui/controls/ControlTypes.h"

namespace zylui::controls {

// Shows an image of the library by name, which may be empty. One image serves all states until
// others are set.
class ZYLUI_API IconMenuItem : public BasicMenuItem {
public:
    IconMenuItem(Long32 id, UTF16String const& name, UTF16String const& imageName,
        UTF16String const& toolTip)
        : BasicMenuItem(id, name, toolTip)
        , mNormal(imageName)
        , mRollover(imageName)
        , mDarkNormal(imageName)
        , mDarkRollover(imageName)
    {
    }

    void SetImageNormal(UTF16String const& name) { mNormal = name; }
    void SetImageRollover(UTF16String const& name) { mRollover = name; }
    void SetImageDarkNormal(UTF16String const& name) { mDarkNormal = name; }
    void SetImageDarkRoolover(UTF16String const& name) { mDarkRollover = name; }

    // The state is one of ControlState.
    UTF16String const GetImageName(Flags<ULong32> state, bool dark) const
    {
        if (state.IsSet(kControlStateRollover) && state.IsClear(kControlStateDisabled))
            return dark ? mDarkRollover : mRollover;
        return dark ? mDarkNormal : mNormal;
    }

private:
    UTF16String mNormal;
    UTF16String mRollover;
    UTF16String mDarkNormal;
    UTF16String mDarkRollover;
};

} // namespace zylui::controls
