#pragma once

#include "zylui/ui/PointerEvent.h"
#include "zylui/ui/UI_Node.h"
#include "zylui/ui/UI_NodeTimerManager.h"
#include "zylui/ui/UI_Window.h"

#include <optional>

namespace zylui::ui {

// A node with a window of the system. It turns the system's messages into events for the nodes in
// it and paints them.
//
// A new one has no native window: the subclass or the host creates or attaches one. While it has
// none, everything that needs one does nothing and answers false or null.
//
// The window of a host, as in Host.h of the examples, gives its content the new size in
// UI_SizeChanged(), which already comes while UI_CreateWindow() runs, and ends the program with
// PostQuitMessage() in UI_DuringClose(). That is too late to ask whether people want to save
// first: a window that may stay open keeps WM_CLOSE from UI_HandleOSEvent(), as MayClose() does
// there.
//
// A film fills the screen, and afterwards its native window is where it was, maximised or not:
//
//     mBefore.length = sizeof mBefore; // a WINDOWPLACEMENT
//     GetWindowPlacement(native, &mBefore);
//     SetWindowLongPtrW(
//         native, GWL_STYLE, GetWindowLongPtrW(native, GWL_STYLE) & ~WS_OVERLAPPEDWINDOW);
//     utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/true);
//     window->UI_SetGlobalStructureRect(
//         monitors.GetMonitorRectFromRect(window->UI_GetGlobalStructureRect()));
//
//     SetWindowLongPtrW(
//         native, GWL_STYLE, GetWindowLongPtrW(native, GWL_STYLE) | WS_OVERLAPPEDWINDOW);
//     SetWindowPlacement(native, &mBefore);
class ZYLUI_API OS_Window : public UI_Node, public UI_Window {
public:
    // While one lives, the native window may become as large as the rectangle that it is given,
    // beyond the screen, too.
    class ZYLUI_API SetGlobalStructureRect {
    public:
        SetGlobalStructureRect(OS_Window* window, RectT<Long32> const& rect);
        ~SetGlobalStructureRect();
        SetGlobalStructureRect(SetGlobalStructureRect const&) = delete;
        SetGlobalStructureRect& operator=(SetGlobalStructureRect const&) = delete;

    private:
        OS_Window& mWindow;
        std::optional<RectT<Long32>> mBefore;
    };

    OS_Window();
    ~OS_Window() override;

    static void UI_Initialize(HINSTANCE instance); // once; windows made before don't come up

    static OS_Window* UI_GetWindow(HWND window); // null for windows of others
    static OS_Window* GetWindowFromMouse(PointT<Long32>& screenPoint);
    static bool UI_IsOSWindowType(HWND window);

    // Top-level windows, until the function answers false
    static void UI_EnumerateAllWindows(boost::function<bool(OS_Window*)> const& function);
    static void UI_FindAllWindowsMatchingID(UTF8String const& id, std::vector<OS_Window*>& windows);
    static OS_Window* UI_FindWindowFromID(UTF8String const& id);

    // To the window around the node or, without a node, to the one under the touch. May be called
    // on another thread, which then only posts the event.
    static void DispatchTouchEventToNode(
        MultiTouchEvent const& event, boost::intrusive_ptr<UI_Node> node);

    // UI_Container
    void ChildAdded(boost::intrusive_ptr<UI_Node> child) override;
    void ChildRemoved(boost::intrusive_ptr<UI_Node> child) override;

    // AccessibleObject
    bool Acc_IsAccessible() const override { return true; }
    bool Acc_HitTest(PointT<Long32> const& point, AccessibleObject** hit) override;
    bool Acc_GetPlatformWindow(HWND& window) const override;

    // UI_Node
    ScaleMatrixT<float> UI_GetSelfToParentMatrix() const override;
    RectT<Long32> UI_GetLocalRect(bool inParent) const override; // UI_Window's too
    RectT<float> UI_GetLocalRectF(bool inParent) const override;
    void UI_SetLocalRect(RectT<Long32> const& frame) override;
    void UI_SetLocalRectF(RectT<float> const& frame) override;
    void UI_Show(bool show) override; // never activates
    bool UI_IsShown() const override;
    bool UI_AreAllParentsVisible() const override;
    void UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags) override;
    void UI_UpdateNow(Flags<ULong32> flags) override;
    // Below 1 clicks pass through.
    void UI_SetOpacity(float opacity) override { SetExWindowAttributes(&opacity, nullptr); }
    void UI_SetParent(UI_Container* parent) override;
    bool UI_DoKeyboardEvent(UI_Node* target, KeyboardEvent const& event) override;
    void UI_SetCapture() override;
    void UI_ReleaseCapture() override;
    bool UI_ReceivesEventsFromOS() const override { return true; }
    float GetViewScaleFactor() const override { return 1; }
    void UI_HandleOSEvent(OS_Event* event) override;

    // UI_Window
    HWND GetPlatformWindow(bool = false) const override { return mWindow; }
    HMENU GetPlatformMenu() const override { return mWindow ? GetMenu(mWindow) : nullptr; }
    void UI_SetTitle(UTF16String const& title) override;
    bool UI_IsMinimized() const override { return mWindow && IsIconic(mWindow); }
    void UI_Minimize(bool minimize) override;
    void UI_DuringClose() override { }
    void UI_PostClose() override { }
    static RectT<Long32> UI_GetGlobalStructureRect(HWND window);
    RectT<Long32> UI_GetGlobalStructureRect() const override;
    void UI_SetGlobalStructureRect(RectT<Long32> const& rect) override;
    void UI_Move(PointT<Long32> const& position) override;
    void UI_Activate() override;

    virtual void UI_AttachOSWindow(HWND window); // binds the two, and destroys the one before
    virtual void UI_SetTransparentColorKey(drawbot::ColorRGBA& key);
    virtual void UI_SetOpacityAndTransparentColorKey(float opacity, drawbot::ColorRGBA& key);
    virtual void UI_CreateWindow(wchar_t const* title, HWND parent, RectT<Long32> const& rect,
        ULong32 style, ULong32 exStyle);
    virtual void UI_AttachWindow(HWND window); // takes over a window made by someone else
    virtual void UI_SynchronizeParent(); // the native window follows the node to its parent

    HWND UI_DetachOSWindow();
    void DetachPlatformWindowPreDelete() { UI_DetachOSWindow(); } // its owner destroys it

    OS_Window* UI_GetParentOSNode();
    OS_Window const* UI_GetParentOSNode() const;

protected:
    // UI_Node
    void UI_DisabledStateChanged() override;
    bool UI_DispatchEvent(OS_Event* event) override;
    void UI_SetKeyboardFocusWithOS() override;
    UI_NodeTimerManager* UI_GetTimerManager(bool) override { return &mTimerManager; }
    UI_NodeTimerManager const* UI_GetTimerManager(bool) const override { return &mTimerManager; }

    // Answer true when the message is finished.
    virtual bool UI_Paint(OS_Event* event) const;
    virtual bool UI_PaintBackground(OS_Event*) { return false; }
    virtual bool UI_DispatchMouseEventFromOS(OS_Event* event);
    virtual bool UI_DispatchGestureFromOS(OS_Event* event);
    virtual bool UI_DispatchKeyboardEventFromOS(OS_Event* event);

    void UI_DefaultHandleOSEvent(OS_Event* event);
    void UI_OSSetFocus(bool fromSelf);
    void UI_OSKillFocus(HWND newFocus);
    void UI_SynchronizeParentForPopupBornWindow();
    void UI_BecomeChildWindow(); // by its style
    void UI_MoveInto(HWND parent);

    Flags<LONG> UI_GetWindowStyleFlags() const;
    Flags<LONG> UI_GetWindowExStyleFlags() const;
    void UI_SetWindowStyleFlags(Flags<LONG> flags) const;
    void UI_SetWindowExStyleFlags(Flags<LONG> flags) const;

    // For native child windows: all that shows of them is theirs to paint.
    void UI_GetEntireOSControlClipRect(ClipRects& rects) const;

private:
    static LRESULT CALLBACK StaticOSWindowWndProc(
        HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    static void StaticOSWindowWndProcImpl(
        HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result);

    void HandleSize_(WPARAM kind, LPARAM lParam);
    void HandleActivate_(OS_Event* event);
    bool IsPressed_(WPARAM activation) const;
    bool HandleSetCursor_();
    bool HandleMouseActivate_(OS_Event* event);
    void HandleCommand_(WPARAM wParam, LPARAM lParam);
    void HandleSizing_(WPARAM edge, RECT& rect);
    bool UI_PrintClient(HDC dc) const;
    bool HandleMouseMove_(OS_Event const& event);
    bool HandleMouseWheel_(OS_Event const& event);
    void HandleMouseLeave_(OS_Event const& event);
    bool HandleTouch_(OS_Event const& event);
    bool HandleGesture_(OS_Event const& event);
    bool HandleFlick_(OS_Event const& event);

    void SetExWindowAttributes(float const* opacity, ULong32 const* colorKey);
    int UI_GetClickCount(
        int clickCount, PointerEvent::Action action, int buttons, PointT<Long32> const& point);

    HWND mWindow = nullptr;
    UI_NodeTimerManager mTimerManager;
    bool mShownBeforeDetach = false;
    std::optional<RectT<Long32>> mRequestedStructureRect; // while it is applied

    // Click counting
    utility::OS_Time mLastEventTime;
    PointerEvent::Action mLastAction = PointerEvent::kActionNone;
    int mLastButtons = 0;
    PointT<Long32> mLastPressPoint{0, 0};
    int mClickCount = 0;

    // Gestures
    PointT<Long32> mLastGesturePoint{0, 0};
    ULong32 mLastZoomDistance = 1;
    ULong32 mLastRotation = 0;
};

} // namespace zylui::ui
