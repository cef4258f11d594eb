#pragma once

#include "zylui/Export.h"
#include "zylui/platform/platform.h"

namespace zylui::ui {
class OS_Window;
class UI_Node;
} // namespace zylui::ui

namespace zylui::accessibility {

class AccessibilityHandler;
class AccessibilityProxy;
class AccessibleObject;

// What can be announced of an object: the system's object events, counted from the first.
enum AccEvent : int {
    kAccEventCreate = 0,
    kAccEventDestroy = 1,
    kAccEventShow = 2,
    kAccEventHide = 3,
    kAccEventReorder = 4,
    kAccEventFocus = 5,
    kAccEventSelection = 6,
    kAccEventSelectionWithin = 9,
    kAccEventStateChange = 10,
    kAccEventNameChange = 12,
    kAccEventValueChange = 14,
    kAccEventDefaultActionChange = 17,
    kAccEventContentScrolled = 21,
};

// The system's side of an accessible object: raises events in its name and knows the proxy that
// assistive programs hold of it.
class ZYLUI_API OSAccessibilityHandler {
public:
    explicit OSAccessibilityHandler(AccessibleObject* object)
        : mObject(object)
    {
    }
    ~OSAccessibilityHandler();
    OSAccessibilityHandler(OSAccessibilityHandler const&) = delete;
    OSAccessibilityHandler& operator=(OSAccessibilityHandler const&) = delete;

    AccessibleObject* GetAccObject() const { return mObject; }
    ui::UI_Node* GetUINode() const; // null when the object is no node
    AccessibilityHandler* GetParentAccessibilityHandler() const;
    void NotifyAccessibleEvent(AccEvent event);

    // The newest. Others that were made for the object answer as well.
    AccessibilityProxy* GetAccessibilityProxy() const { return mProxy; }
    void ChangeAccessibilityProxy(AccessibilityProxy& proxy);
    void AccessibilityProxyWasDeleted();

private:
    friend class AccessibilityProxy;

    void Drop_(AccessibilityProxy& proxy);

    // Under which window and number the system knows an object
    struct EventSource_ {
        HWND window = nullptr;
        LONG id = 0;
    };
    EventSource_ GetEventSource_() const;

    AccessibleObject* mObject;
    AccessibilityProxy* mProxy = nullptr;
    EventSource_ mProxySource; // a dying object has left its window
};

// Connects an accessible object with the system. Lives exactly as long as its object.
class ZYLUI_API AccessibilityHandler {
public:
    explicit AccessibilityHandler(AccessibleObject* object)
        : mOSHandler(object)
    {
    }
    virtual ~AccessibilityHandler() = default;
    AccessibilityHandler(AccessibilityHandler const&) = delete;
    AccessibilityHandler& operator=(AccessibilityHandler const&) = delete;

    AccessibleObject* GetAccObject() const { return mOSHandler.GetAccObject(); }
    ui::UI_Node* GetUINode() const { return mOSHandler.GetUINode(); }
    OSAccessibilityHandler* GetOSAccessibilityHandler() { return &mOSHandler; }

    // Tells assistive programs that the object changed.
    void NotifyAccessibleEvent(AccEvent event) { mOSHandler.NotifyAccessibleEvent(event); }

    AccessibilityHandler* GetParentAccessibilityHandler() const
    {
        return mOSHandler.GetParentAccessibilityHandler();
    }

    // Events reach the system through a window: the object itself, or the nearest one above it.
    bool UI_IsAccessibilityEventRecipient() const;
    ui::OS_Window* UI_GetParentAccessibilityEventRecipient() const;

private:
    OSAccessibilityHandler mOSHandler;
};

} // namespace zylui::accessibility
