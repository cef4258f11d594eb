// Windows from their class to their end, and the tree they stand in.

#include "platform/user/window_internal.h"
#include "zylui/platform/kernel/kernel.h"

#include <unistd.h>

#include <algorithm>
#include <deque>
#include <string_view>

namespace platform {
namespace {

// Classes live for ever and stay where they are, since windows point to them.
std::deque<WindowClass>& GetClasses()
{
    static auto& classes = *new std::deque<WindowClass>{
        {kDialogClass, 0, DialogProcedure, nullptr, CreateSolidBrush(0xF0F0F0)},
        {L"EDIT", CS_DBLCLKS, EditProcedure, LoadCursorW(nullptr, IDC_IBEAM), nullptr},
        {kMenuClass, 0, MenuProcedure, nullptr, nullptr},
        {L"tooltips_class32", 0, ToolTipProcedure, nullptr, nullptr},
    };
    return classes;
}

WindowClass* FindClass(std::wstring_view name)
{
    for (auto& type : GetClasses()) {
        if (type.name == name)
            return &type;
    }
    return nullptr;
}

std::shared_ptr<Window> MakeRoot(DWORD style)
{
    auto window = std::make_shared<Window>();
    window->handle = MakeHandle<HWND>(window);
    window->procedure = DefWindowProcW;
    window->style = style;
    return window;
}

// The parent of windows that only receive messages. They appear in no list.
Window& GetMessageRoot()
{
    static auto const root = MakeRoot(0);
    return *root;
}

// The window that a handle given as a parent stands for, null for a dead one.
std::shared_ptr<Window> FindParent(HWND handle)
{
    if (!handle)
        return GetRoot().shared_from_this();
    return handle == HWND_MESSAGE ? GetMessageRoot().shared_from_this() : FindWindow(handle);
}

void Unlink(Window& window)
{
    auto& siblings = window.parent->children;
    siblings.erase(std::find(siblings.begin(), siblings.end(), &window));
}

Window* lastFound = nullptr; // by the interface thread, which mostly goes on about the same one

std::pair<std::wstring, HANDLE>* FindProperty(Window& window, std::wstring_view name)
{
    for (auto& property : window.properties) {
        if (property.first == name)
            return &property;
    }
    return nullptr;
}

// Topmost first.
std::vector<Window*> GetOwned(Window const& owner)
{
    std::vector<Window*> owned;
    for (auto* const window : GetRoot().children) {
        if (window->owner == &owner)
            owned.push_back(window);
    }
    return owned;
}

// Whatever a topmost window owns is topmost as well.
bool IsTopmost(Window const* window)
{
    while (window && !window->IsEx(WS_EX_TOPMOST))
        window = window->owner;
    return window;
}

void KeepOwnedAbove(Window& owner)
{
    auto& all = GetRoot().children;
    for (auto* const window : GetOwned(owner)) {
        auto const low = std::find(all.begin(), all.end(), &owner);
        auto const place = std::find(low, all.end(), window);
        if (place != all.end())
            std::rotate(low, place, place + 1);
        KeepOwnedAbove(*window);
    }
}

// Parents first.
void SendDestroy(Window& window)
{
    window.dying = true;
    Send(window, WM_DESTROY, 0, 0);
    for (auto const& child : Hold(window.children)) {
        if (!child->dying)
            SendDestroy(*child);
    }
}

// Children first.
void Destroy(Window& window)
{
    while (!window.children.empty())
        Destroy(*window.children.front()->shared_from_this());

    Send(window, WM_NCDESTROY, 0, 0);
    for (auto* const orphan : GetOwned(window))
        orphan->owner = nullptr;
    Unlink(window);
    DestroySurface(window);
    // Whoever still holds the record may ask it for them.
    window.parent = &GetMessageRoot();
    window.owner = nullptr;
    auto* const handle = std::exchange(window.handle, nullptr);
    RemoveHandle(handle);
    if (lastFound == &window)
        lastFound = nullptr;
    ForgetMessages(handle);
    ForgetTimers(handle);
    if (GetRoot().children.empty() && GetMessageRoot().children.empty())
        LeaveInterfaceThread();
}

} // namespace

Window& GetRoot()
{
    static auto const root = MakeRoot(WS_VISIBLE | WS_CLIPCHILDREN);
    return *root;
}

bool IsTopLevel(Window const& window)
{
    return window.parent == &GetRoot();
}

Window& GetTopLevel(Window& window)
{
    auto* top = &window;
    while (top->parent && !IsTopLevel(*top))
        top = top->parent;
    return *top;
}

std::shared_ptr<Window> FindWindow(HWND handle)
{
    if (!handle || GetCurrentThreadId() != GetInterfaceThread())
        return Find<Window>(handle);
    if (lastFound && lastFound->handle == handle)
        return lastFound->shared_from_this();
    auto window = Find<Window>(handle);
    lastFound = window.get();
    return window;
}

bool IsInside(Window const& window, Window const& ancestor)
{
    auto const* inner = &window;
    while (inner && inner != &ancestor)
        inner = inner->parent;
    return inner;
}

bool IsShown(Window const& window)
{
    auto const* shown = &window;
    while (shown && shown->Is(WS_VISIBLE) && shown != &GetRoot())
        shown = shown->parent;
    return shown == &GetRoot();
}

std::vector<std::shared_ptr<Window>> Hold(std::vector<Window*> const& windows)
{
    std::vector<std::shared_ptr<Window>> held;
    held.reserve(windows.size());
    for (auto* const window : windows)
        held.push_back(window->shared_from_this());
    return held;
}

void Restack(Window& window, HWND insertAfter)
{
    if (insertAfter == HWND_TOPMOST)
        window.exStyle |= WS_EX_TOPMOST;
    else if (insertAfter == HWND_NOTOPMOST)
        window.exStyle &= ~WS_EX_TOPMOST;

    Unlink(window);
    auto& siblings = window.parent->children;
    auto const find = [&](Window const* sibling) {
        return std::find(siblings.begin(), siblings.end(), sibling);
    };
    auto const above = find(FindWindow(insertAfter).get());
    auto place = above == siblings.end() ? siblings.begin() : above + 1;
    if (IsTopLevel(window)) {
        auto const others = std::find_if_not(siblings.begin(), siblings.end(), IsTopmost);
        place = IsTopmost(&window) ? std::min(place, others) : std::max(place, others);
        place = std::min(place, find(window.owner));
    }
    siblings.insert(place, &window);

    if (IsTopLevel(window))
        KeepOwnedAbove(window);
    else if (IsShown(window))
        Invalidate(*window.parent, window.bounds, true);
}

} // namespace platform

using namespace platform;

ATOM RegisterClassW(WNDCLASSW const* windowClass)
{
    if (FindClass(windowClass->lpszClassName))
        return 0;
    auto& classes = GetClasses();
    classes.push_back({windowClass->lpszClassName, windowClass->style, windowClass->lpfnWndProc,
        windowClass->hCursor, windowClass->hbrBackground});
    return static_cast<ATOM>(0xC000 + classes.size());
}

HWND CreateWindowExW(DWORD exStyle, LPCWSTR className, LPCWSTR title, DWORD style, int x, int y,
    int width, int height, HWND parentHandle, HMENU menu, HINSTANCE instance, LPVOID parameter)
{
    bool const isChild = style & WS_CHILD;
    auto* const type = FindClass(className);
    auto const given = FindParent(parentHandle);
    if (!type || !given || (isChild && !parentHandle) || !MayMakeWindows())
        return nullptr;

    auto const window = std::make_shared<Window>();
    window->handle = MakeHandle<HWND>(window);
    window->type = type;
    window->procedure = type->procedure;
    window->style = style & ~WS_VISIBLE;
    window->exStyle = exStyle;
    window->menu = menu;
    window->text = title ? title : L"";
    if (isChild || parentHandle == HWND_MESSAGE) {
        // Siblings stand in the order in which they were made, the first one on top.
        window->parent = given.get();
        given->children.push_back(window.get());
    } else {
        window->parent = &GetRoot();
        window->owner = given.get() == &GetRoot() ? nullptr : &GetTopLevel(*given);
        GetRoot().children.push_back(window.get());
        Restack(*window, nullptr);
    }
    LayOut(*window, GetFirstBounds(style, x, y, width, height));

    CREATESTRUCTW creation = {parameter, instance, menu, parentHandle, height, width, y, x,
        static_cast<LONG>(style), title, className, exStyle};
    if (!Send(*window, WM_NCCREATE, 0, reinterpret_cast<LPARAM>(&creation))) {
        if (window->handle)
            Destroy(*window);
        return nullptr;
    }
    if (isChild && window->handle)
        SendSize(*window);
    if (style & WS_VISIBLE)
        ShowWindow(window->handle, SW_SHOWNORMAL);
    return window->handle;
}

BOOL DestroyWindow(HWND handle)
{
    auto const window = FindWindow(handle);
    if (!window || window->dying || window.get() == &GetRoot())
        return FALSE;

    ShowWindow(handle, SW_HIDE);
    for (auto const& owned : Hold(GetOwned(*window)))
        DestroyWindow(owned->handle);
    if (window->handle) {
        SendDestroy(*window);
        Destroy(*window);
    }
    if (!window->Is(WS_CHILD))
        DestroyMenu(window->menu);
    return TRUE;
}

LRESULT CallWindowProcW(WNDPROC procedure, HWND handle, UINT message, WPARAM wParam, LPARAM lParam)
{
    return procedure(handle, message, wParam, lParam);
}

BOOL IsWindow(HWND handle)
{
    return FindWindow(handle) != nullptr;
}

BOOL IsWindowUnicode(HWND handle)
{
    return IsWindow(handle);
}

UINT RealGetWindowClassW(HWND handle, LPWSTR name, UINT capacity)
{
    auto const window = FindWindow(handle);
    if (!window || !window->type || !capacity)
        return 0;
    auto const length = window->type->name.copy(name, capacity - 1);
    name[length] = 0;
    return static_cast<UINT>(length);
}

DWORD GetWindowThreadProcessId(HWND handle, DWORD* process)
{
    if (!IsWindow(handle))
        return 0;
    if (process)
        *process = static_cast<DWORD>(getpid());
    return GetInterfaceThread();
}

DWORD GetClassLongW(HWND handle, int index)
{
    auto const window = FindWindow(handle);
    return window && window->type && index == GCL_STYLE ? window->type->style : 0;
}

DWORD SetClassLongW(HWND handle, int index, LONG value)
{
    auto const window = FindWindow(handle);
    if (!window || !window->type || index != GCL_STYLE)
        return 0;
    return std::exchange(window->type->style, static_cast<UINT>(value));
}

LONG GetWindowLongW(HWND handle, int index)
{
    auto const window = FindWindow(handle);
    if (!window)
        return 0;
    if (index == GWL_STYLE)
        return static_cast<LONG>(window->style);
    return index == GWL_EXSTYLE ? static_cast<LONG>(window->exStyle) : 0;
}

LONG SetWindowLongW(HWND handle, int index, LONG value)
{
    auto const window = FindWindow(handle);
    if (!window)
        return 0;
    auto const bits = static_cast<DWORD>(value);
    if (index == GWL_STYLE) {
        if ((window->style ^ bits) & WS_CAPTION) {
            window->placed = {}; // what fills the screen without one covers the panels there
            if (!window->Is(WS_MAXIMIZE))
                window->restored = window->bounds; // from before that
        }
        return static_cast<LONG>(std::exchange(window->style, bits));
    }
    if (index != GWL_EXSTYLE)
        return 0;
    auto const before = std::exchange(window->exStyle, bits);
    if (before != bits) {
        UpdateOpacity(*window);
        UpdateClickThrough(*window);
    }
    return static_cast<LONG>(before);
}

LONG_PTR GetWindowLongPtrW(HWND handle, int index)
{
    auto const window = FindWindow(handle);
    if (window && index == GWLP_WNDPROC)
        return reinterpret_cast<LONG_PTR>(window->procedure);
    return GetWindowLongW(handle, index);
}

LONG_PTR SetWindowLongPtrW(HWND handle, int index, LONG_PTR value)
{
    auto const window = FindWindow(handle);
    if (window && index == GWLP_WNDPROC)
        return reinterpret_cast<LONG_PTR>(
            std::exchange(window->procedure, reinterpret_cast<WNDPROC>(value)));
    if (window && index == GWLP_HWNDPARENT && IsTopLevel(*window)) {
        auto const owner = FindWindow(reinterpret_cast<HWND>(value));
        auto* const before = std::exchange(window->owner, owner ? &GetTopLevel(*owner) : nullptr);
        if (owner)
            KeepOwnedAbove(*window->owner);
        TellOwner(*window);
        return reinterpret_cast<LONG_PTR>(GetHandle(before));
    }
    return SetWindowLongW(handle, index, static_cast<LONG>(value));
}

LONG_PTR SetWindowLongPtrA(HWND handle, int index, LONG_PTR value)
{
    return SetWindowLongPtrW(handle, index, value);
}

BOOL SetPropW(HWND handle, LPCWSTR name, HANDLE value)
{
    auto const window = FindWindow(handle);
    if (!window)
        return FALSE;
    if (auto* const property = FindProperty(*window, name))
        property->second = value;
    else
        window->properties.emplace_back(name, value);
    return TRUE;
}

HANDLE GetPropW(HWND handle, LPCWSTR name)
{
    auto const window = FindWindow(handle);
    auto const* const property = window ? FindProperty(*window, name) : nullptr;
    return property ? property->second : nullptr;
}

HANDLE RemovePropW(HWND handle, LPCWSTR name)
{
    auto const window = FindWindow(handle);
    auto* const property = window ? FindProperty(*window, name) : nullptr;
    if (!property)
        return nullptr;
    auto* const value = property->second;
    std::swap(*property, window->properties.back());
    window->properties.pop_back();
    return value;
}

BOOL SetWindowTextW(HWND handle, LPCWSTR text)
{
    return SendMessageW(handle, WM_SETTEXT, 0, reinterpret_cast<LPARAM>(text)) != 0;
}

HMENU GetMenu(HWND handle)
{
    auto const window = FindWindow(handle);
    return window ? window->menu : nullptr;
}

BOOL SetMenu(HWND handle, HMENU menu)
{
    auto const window = FindWindow(handle);
    if (!window || window->Is(WS_CHILD))
        return FALSE;
    window->menu = menu;
    SetBounds(*window, window->bounds); // the bar takes its room
    InvalidateFrame(*window);
    return TRUE;
}

HWND GetParent(HWND handle)
{
    auto const window = FindWindow(handle);
    if (!window)
        return nullptr;
    if (window->Is(WS_POPUP))
        return GetHandle(window->owner);
    return window->Is(WS_CHILD) ? GetHandle(window->parent) : nullptr;
}

HWND GetAncestor(HWND handle, UINT kind)
{
    auto const window = FindWindow(handle);
    return window && kind == GA_PARENT ? GetHandle(window->parent) : nullptr;
}

HWND SetParent(HWND handle, HWND parentHandle)
{
    auto const window = FindWindow(handle);
    auto const parent = FindParent(parentHandle);
    if (!window || !parent || IsInside(*parent, *window))
        return nullptr;

    auto* const before = GetHandle(window->parent);
    bool const wasVisible = ShowWindow(handle, SW_HIDE);
    if (!window->handle || !parent->handle)
        return nullptr;
    Unlink(*window);
    DestroySurface(*window);
    window->parent = parent.get();
    parent->children.push_back(window.get());
    Restack(*window, nullptr);
    LayOut(*window, window->bounds);
    if (wasVisible)
        ShowWindow(handle, SW_SHOWNA);
    return before;
}

HWND GetWindow(HWND handle, UINT relation)
{
    auto const window = FindWindow(handle);
    if (!window)
        return nullptr;
    if (relation == GW_CHILD)
        return window->children.empty() ? nullptr : window->children.front()->handle;
    if (relation != GW_HWNDNEXT || !window->parent)
        return nullptr;
    auto const& siblings = window->parent->children;
    auto const next = std::find(siblings.begin(), siblings.end(), window.get()) + 1;
    return next == siblings.end() ? nullptr : (*next)->handle;
}

HWND GetTopWindow(HWND handle)
{
    return GetWindow(handle ? handle : GetDesktopWindow(), GW_CHILD);
}

HWND GetDesktopWindow()
{
    return GetRoot().handle;
}

BOOL EnumThreadWindows(DWORD thread, WNDENUMPROC callback, LPARAM parameter)
{
    if (thread != GetInterfaceThread())
        return FALSE;
    for (auto const& window : Hold(GetRoot().children)) {
        if (window->handle && !callback(window->handle, parameter))
            return FALSE;
    }
    return TRUE;
}
