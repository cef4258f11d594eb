#pragma once

#include "zylcore/text/ImmutableString.h"
#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/themes/ThemeSupplier.h"

namespace zylui::ui {

// Names the theme of a subtree. An owner that was given a name is active: it supplies its children
// with that theme instead of its parent's.
class ZYLUI_API ThemeOwner {
public:
    ThemeOwner();
    virtual ~ThemeOwner() { mSharedSupplier->clear(); } // every node has one, so without a list
    ThemeOwner(ThemeOwner const&) = delete;
    ThemeOwner& operator=(ThemeOwner const&) = delete;

    virtual void SetThemeName(zylcore::utility::ImmutableString const& name, bool updateChildren);

    // The theme of that name, or the default theme when none is registered under it.
    virtual boost::intrusive_ptr<Theme> GetTheme() const;

    bool IsActiveThemeOwner() const { return mActiveThemeOwner; }
    void SetActiveThemeOwner(bool active) { mActiveThemeOwner = active; }

    // One and the same function at every call; it becomes empty when the owner dies.
    ThemeSupplier GetSharedThemeSupplier() const { return mSharedSupplier; }

private:
    zylcore::utility::ImmutableString mThemeName;
    bool mActiveThemeOwner = false;
    ThemeSupplier const mSharedSupplier;
};

} // namespace zylui::ui
