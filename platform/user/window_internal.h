#pragma once

// The record behind an HWND and the operations that the sources of this room share. All of it
// belongs to the interface thread.

#include "platform/base/handles.h"
#include "platform/base/rects.h"
#include "platform/gdi/dc_internal.h"
#include "platform/user/update_region.h"
#include "zylui/platform/desktop/desktop.h"
#include "zylui/platform/user/user.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

struct IDropTarget;

namespace platform {

struct FrameLook;

struct WindowClass {
    std::wstring name;
    UINT style = 0;
    WNDPROC procedure = nullptr;
    HCURSOR cursor = nullptr;
    HBRUSH background = nullptr;
};

// A window lives in the handle table and in its parent's list until it is destroyed. Whoever sends
// it a message holds it by shared pointer, so it may be destroyed inside its own message.
struct Window : HandleObject, std::enable_shared_from_this<Window> {
    HWND handle = nullptr; // null once destroyed
    WindowClass* type = nullptr;
    WNDPROC procedure = nullptr;
    DWORD style = 0;
    DWORD exStyle = 0;
    HMENU menu = nullptr; // a child's identifier
    std::wstring text;
    std::vector<std::pair<std::wstring, HANDLE>> properties;
    std::shared_ptr<void> control; // what a built-in control keeps about itself
    std::shared_ptr<IDropTarget> dropTarget;

    Window* parent = nullptr; // the root for a top-level window
    Window* owner = nullptr;
    std::vector<Window*> children; // topmost first
    bool dying = false;

    RECT bounds = {}; // frame included, in the parent's client coordinates
    RECT client = {}; // seen from the upper left corner of the bounds
    RECT restored = {}; // the bounds to go back to from maximised
    std::optional<Region> shape; // of a child: all that there is of it within its bounds
    bool wasShown = false;
    unsigned lastActive = 0; // by which it comes before others; 0: never
    bool hiddenByOwner = false;

    UpdateRegion update; // to be painted, in client coordinates
    bool erase = false; // its background first

    // Of a top-level window that was shown: its place on the desktop and its pixels, frame
    // included, into which all its children draw.
    Desktop::Surface surface = 0;
    RECT placed = {}; // where the desktop has it
    bool limitsMayDiffer = false; // for its size, from those that the desktop was told
    BYTE opacity = 255;
    std::optional<DWORD> clearColour; // 0xRRGGBB; where it is, one looks through the window
    bool hasPicture = false; // with alpha, from outside, in place of all painting
    Pixels pixels;
    Region changed; // not yet presented
    bool frameChanged = false;
    bool darkFrame = false;
    std::optional<DWORD> frameColour; // 0xRRGGBB, where the theme has one

    bool Is(DWORD bits) const { return (style & bits) == bits; }
    bool IsEx(DWORD bits) const { return (exStyle & bits) == bits; }
};

// The window of a living handle, else null. Any thread may call.
std::shared_ptr<Window> FindWindow(HWND handle);
inline HWND GetHandle(Window const* window)
{
    return window ? window->handle : nullptr;
}

inline bool IsClickThrough(Window const& window)
{
    return window.IsEx(WS_EX_LAYERED | WS_EX_TRANSPARENT);
}

inline RECT GetClientArea(Window const& window)
{
    return MakeRect({0, 0}, GetSize(window.client));
}

// What a window covers, in its parent's client coordinates
inline Region GetCovered(Window const& window)
{
    Region covered = window.bounds;
    if (window.shape) {
        covered = *window.shape;
        covered.Move(GetOrigin(window.bounds));
        covered.Intersect(window.bounds);
    }
    return covered;
}

// windows.cpp: classes, life and tree

// The invisible parent of all top-level windows. Its client coordinates are the screen's.
Window& GetRoot();
bool IsTopLevel(Window const& window);
Window& GetTopLevel(Window& window); // the one that holds this window, or is it
bool IsInside(Window const& window, Window const& ancestor); // or the same
bool IsShown(Window const& window); // with all its parents
// Windows of a list that stay valid while messages change the list.
std::vector<std::shared_ptr<Window>> Hold(std::vector<Window*> const& windows);
void Restack(Window& window, HWND insertAfter); // as SetWindowPos takes it

// bounds.cpp: place, size and visibility

POINT GetClientOrigin(Window const& window); // on the screen
RECT GetWorkArea(RECT const& place); // of the screen there
RECT GetFirstBounds(DWORD style, int x, int y, int width, int height);
MINMAXINFO GetLimits(Window& window);
void LayOut(Window& window, RECT const& bounds); // tells nobody
void SetBounds(Window& window, RECT const& bounds); // with repainting and WM_SIZE where due
void SendSize(Window& window);
void AcceptPlacement(Window& window, Desktop::Placement const& placement); // by the desktop

// surfaces.cpp: the desktop's side of top-level windows

enum class ActivatedBy { Code, Click, Desktop };

void ShowSurface(Window& window, bool activate);
void HideSurface(Window& window);
void ShowSurfaceWithOwner(Window& window, bool show);
void TellOwner(Window& window); // another one
void TellModal(); // which windows close off their owners
void DestroySurface(Window& window);
void PlaceSurface(Window& window);
// To the desktop, between two messages: in the middle of one a window may allow itself a size that
// people can't give it.
void TellLimits();
void RestackSurface(Window& window);
void MinimiseSurface(Window& window, bool minimise);
void MaximiseSurface(Window& window, bool maximise);
void FocusSurface(Window& window, ActivatedBy by);
bool HasDesktopFocus(Window const& window); // just now, whatever was told until now
bool FillsScreens(Window const& window);
void UpdateOpacity(Window& window);
void UpdateClickThrough(Window& window);
void HandleDesktopEvent(Desktop::Event const& event); // what is no input for a window

// queue.cpp: messages and loops

struct MessageFilter {
    std::shared_ptr<Window> window; // with all inside it; null: any
    UINT first = 0, last = 0; // both 0: any
    bool Accepts(MSG const& message) const;
};

unsigned CountTurns(); // that the program had, each before it came for a message
DWORD GetInterfaceThread();
bool MayMakeWindows(); // this thread; the first that does is the interface's
void LeaveInterfaceThread(); // with the last window; any thread may make the next one
LRESULT Send(Window& window, UINT message, WPARAM wParam, LPARAM lParam);
void ForgetMessages(HWND window);
// From the desktop; in step with the program, where an input method has to know who gets each key.
void FetchInput(bool inStep = false);
void PushInput(Desktop::Event event); // behind all that waits, as if the user had made it
int CountFocusChanges(); // of which the desktop has told, and which have yet to be taken
void PutInputBack(); // the last, which finds its window anew
POINT GetPointerTaken(); // where it was then; what waits has yet to happen
// The inner loop of menus, drags and choosers. Every message is first offered to `handles`; what
// that leaves is dispatched as ever. `goesOn` is asked before each message. A WM_QUIT ends the loop
// too and is posted again; the answer is then false.
bool RunLoop(std::function<bool()> const& goesOn, std::function<bool(MSG const&)> const& handles);

// timers.cpp

void ForgetTimers(HWND window);
int GetTimerWait(MessageFilter const& filter); // milliseconds; negative: no timer runs
bool FindTick(MessageFilter const& filter, bool remove, MSG& message);

// activation.cpp

void Activate(Window& window, ActivatedBy by = ActivatedBy::Code);
bool MayBeActivated(Window const& window); // by being shown, placed or clicked
Window* FindActivatable(Window& window); // that or, when a dialog has disabled it, the dialog
bool LeadPeopleOn(); // when nobody did, after a window closed over a disabled one
bool ActivateShown(Window& window); // or the dialog that disabled it; false when neither may be
void StepBack(Window& window); // it hides: others take over activation, focus and capture
void HandleFrontGained(Window* chosen); // the program, by this window if that may be activated
void HandleFrontLost();
bool IsBehind(); // another program
bool IsPressLeft(); // people have gone to another program with the button held
void EndLeftPress(); // they press something else here, or drop what they hold
bool IsHighlighted(Window const& window); // its frame shows that the keys go there
bool MayHaveFocus(Window const& window); // neither disabled nor minimised, nor anything around it
HWND GetKeyTarget();

// pointer.cpp, keyboard.cpp: input finds its window, then it happens

HWND FindOwnWindow(POINT screen); // or null; other programs' windows don't count
// Which window an event goes to, and as what message. Only WM_NCHITTEST is sent to find out.
MSG AddressPointer(Desktop::Event const& event);
MSG AddressKey(Desktop::Event const& event);
bool IsOverFrame(MSG const& message); // it stays in the layer
DWORD GetButtons(); // of the pointer that are held, as messages have them
bool DeliverPointer(Desktop::Event const& event, MSG& message); // false: no window shall read it
// Windows come and go under a resting pointer. Then it moves on the spot, and the answer is true.
bool NoticeNewTarget();
void ForgetPress(); // the next one is no second of a double click
// RunLoop for as long as the window holds the capture.
bool FollowPointer(Window& window, std::function<bool(MSG const&)> const& handles);
bool IsInput(MSG const& message); // of the pointer or a key
constexpr LPARAM kWasDown = 1 << 30; // the key of a message, which repeats or comes up
UINT ToUpper(UINT character);
UINT GetKeyLetter(LPARAM key); // by which shortcuts go; that of the message taken last
std::wstring const& GetDraft(); // that an input method has under construction for the focus
void CommitDraft(); // as it stands, before the caret or the focus moves
std::optional<POINT> FindWritingPlace(); // as Desktop::SetWritingPlace
bool NoteInput(Desktop::Event& event); // as of now; false: it is nothing for this program
void NoteTakenInput(Desktop::Event const& event); // as of the message taken last

// paint.cpp

// What lies in the area, with all children there.
void Invalidate(Window& window, RECT const& clientArea, bool erase);
// It shall be painted, and before that marks itself what looks otherwise now.
void AskToPaint(Window& window);
// What an area shows, within it, with what is yet to be painted there. Marks what that leaves.
// Answers false where not all of it can be seen.
bool MovePicture(Window& window, RECT const& clientArea, POINT by);
void InvalidateFrame(Window& window); // it is drawn again before the next presenting
void PresentAgain(Window& window); // the desktop lost what it showed
bool FindPaint(MessageFilter const& filter, MSG& message);
void Present(); // everything that changed goes to the desktop

// The built-in classes

constexpr LPCWSTR kDialogClass = L"#32770";
constexpr LPCWSTR kMenuClass = L"#32768";
LRESULT DialogProcedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT EditProcedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam);
std::size_t GetCaretPlace(HWND edit); // in its text; messages tell only the ends of a selection
LRESULT MenuProcedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT ToolTipProcedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam);

// frame.cpp: what lies around the client area of a top-level window

struct FrameSizes {
    int left, top, right, bottom;
};
FrameSizes GetFrameSizes(Window const& window);
FrameLook GetFrameLook(Window const& window);
int HitTestFrame(Window const& window, POINT screen); // the default answer to WM_NCHITTEST
void DrawFrame(Window const& window, cairo_t* cairo); // in window coordinates
// A press of the left button over the frame: drags and boxes run their loop in here.
void PressFrame(Window& window, int hitCode, POINT screen, bool doubleClick);
void HoverFrame(Window* window, int hitCode); // the pointer is here; null: over no window

// open_menu.cpp, menu_windows.cpp: the menu bar below a title

int GetBarHeight(Window const& window); // 0 without one, as below no title
void DrawBar(Window const& window, cairo_t* cairo); // in window coordinates
// Both return when the user has chosen or given up.
void PressBar(Window& window, POINT screen);
// At the menu with the letter, at the window's own one for a space, closed yet for no letter. The
// high word has the letter of the key, which people mean who type in another script.
void OpenBarByKey(Window& window, UINT letters);
LRESULT AnswerForMenu(HWND window, LONG id); // to WM_GETOBJECT; 0: no such menu is open

// dragdrop.cpp in the room ole

void HandleForeignDrag(Desktop::Event const& event); // files or text from another program

// touch.cpp

// Callers recognise a finger's mouse messages by it (GetMessageExtraInfo).
constexpr ULONG_PTR kFromTouch = 0xFF515780;
void HandleTouch(Desktop::Event const& event);
void HandleTouchByDefault(HTOUCHINPUT touch);
void PostGesture(HWND window, GESTUREINFO info);

} // namespace platform
