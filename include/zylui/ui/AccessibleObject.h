#pragma once

#include "zylui/Types.h"
#include "zylui/platform/platform.h"
#include "zylui/ui/AccessibilityHandler.h"

#include <vector>

namespace zylui::accessibility {

class PlatformAccessibilityProxy;

enum Role : int {
    kRoleNone = 0,
    kRoleScrollBar = 1,
    kRoleClient = 2,
    kRolePane = 3,
    kRoleDialog = 4,
    kRoleGrouping = 5,
    kRoleColumnHeader = 6,
    kRoleLink = 7,
    kRoleList = 8,
    kRoleListItem = 9,
    kRoleOutline = 10,
    kRoleOutlineItem = 11,
    kRolePageTab = 12,
    kRolePropertyPage = 13,
    kRoleIndicator = 14,
    kRoleGraphic = 15,
    kRoleStaticText = 16,
    kRoleText = 17,
    kRolePushButton = 18,
    kRoleCheckButton = 19,
    kRoleRadioButton = 20,
    kRoleComboBox = 21,
    kRoleProgressBar = 22,
    kRoleDial = 23,
    kRoleSlider = 24,
    kRoleSpinButton = 25,
    kRolePageTabList = 26,
    kRoleMenu = 27, // that pops up
    kRoleMenuItem = 28,
    kRoleSeparator = 29,
};

enum AccState : ULong32 {
    kAccStateUnavailable = 1,
    kAccStateSelected = 2,
    kAccStateFocused = 4,
    kAccStatePressed = 8,
    kAccStateChecked = 16,
    kAccStateReadOnly = 32,
    kAccStateExpanded = 64,
    kAccStateCollapsed = 128,
    kAccStateInvisible = 256,
    kAccStateOffscreen = 512,
    kAccStateFocusable = 1024,
    kAccStateSelectable = 2048,
    kAccStateMultiSelectable = 4096,
    kAccStateProtected = 8192,
    kAccStateHasPopup = 16384,
    kAccStateMixed = 32768, // in place of checked
};

enum AccSelect : ULong32 {
    kAccSelectTakeFocus = 1,
    kAccSelectTakeSelection = 2,
    kAccSelectExtendSelection = 4,
    kAccSelectAddSelection = 8,
    kAccSelectRemoveSelection = 16,
};

// Something that assistive programs can see: every node, and parts of controls that are no nodes.
// Each question is answered with false when the object has nothing to say to it. Rectangles and
// points are those of the screen.
class ZYLUI_API AccessibleObject {
public:
    AccessibleObject() = default;
    virtual ~AccessibleObject();
    AccessibleObject(AccessibleObject const&) = delete;
    AccessibleObject& operator=(AccessibleObject const&) = delete;

    virtual bool Acc_IsAccessible() const { return false; }
    // A label, which may name its neighbours
    virtual bool Acc_ProvidesNameForOthers() const { return false; }
    // No label is looked for, even without a name.
    virtual bool Acc_ProvidesNameForSelf() const { return false; }

    virtual bool Acc_GetParent(AccessibleObject**) { return false; }
    virtual bool Acc_GetChildCount(ULong32&) const { return false; }
    virtual bool Acc_GetChildByID(long long id, AccessibleObject** child); // anywhere below
    virtual bool Acc_GetChildFromIndex(ULong32 index, AccessibleObject** child);
    virtual bool Acc_GetIndexOfChild(AccessibleObject* child, ULong32& index);

    virtual bool Acc_GetGlobalLocation(RectT<Long32>&) const { return false; }
    virtual bool Acc_HitTest(PointT<Long32> const&, AccessibleObject**) { return false; }

    // Override it where FindNameForAccessibleObject() would find a wrong one.
    virtual bool Acc_GetName(UTF16String&) const { return false; }
    virtual bool Acc_GetValue(UTF16String&) const { return false; }
    virtual bool Acc_GetDescription(UTF16String&) const { return false; }
    virtual bool Acc_GetKeyboardShortcut(UTF16String&) const { return false; }
    virtual bool Acc_GetRole(Role&) const { return false; }
    virtual bool Acc_GetState(Flags<ULong32>&) const { return false; } // AccState
    virtual bool Acc_IsFocused(bool&) const { return false; }
    virtual bool Acc_IsSelected(bool&) const { return false; }
    virtual bool Acc_GetSelectedChildren(std::vector<AccessibleObject*>& selected);

    virtual bool Acc_Select(Flags<ULong32>) { return false; } // AccSelect
    virtual bool Acc_GetDefaultActionDescription(UTF16String&) const { return false; }
    virtual bool Acc_DoDefaultAction() { return false; }
    virtual bool Acc_PutValue(UTF16String const&) { return false; }

    // For objects that are a window
    virtual bool Acc_GetPlatformWindow(HWND&) const { return false; }

    // Makes what the system talks to; an object that leaves it empty stays hidden.
    virtual void CreateAccessibilityProxy(PlatformAccessibilityProxy&) { }

    long long Acc_GetUniqueID() const; // above 0 and in 32 bits, as the system's events need it
    AccessibilityHandler& Acc_GetAccessibilityHandler() const { return mHandler; }

private:
    mutable AccessibilityHandler mHandler{this};
    mutable Long32 mUniqueID = 0; // given when first asked for
};

// The name under which the system shows an object: its own, else that of a label beside or above
// it, else its tool tip, else the node identifier that its host gave it, else that of the label at
// the beginning of its row, else that of the popup window that it is in, else its description.
ZYLUI_API bool FindNameForAccessibleObject(AccessibleObject* object, UTF16String& name);

// That of a label beside or above it. False for an object that has no place among others.
bool FindNameInLabels(AccessibleObject& object, UTF16String& name);

} // namespace zylui::accessibility
