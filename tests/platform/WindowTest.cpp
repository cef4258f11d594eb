/*
 * Makes windows of one shared class and writes down what they hear. Make() leaves the name in
 * mMaking, and WM_NCCREATE, which arrives inside CreateWindowExW(), ties it to the new handle.
 * From then on Procedure() adds each message that Describe() has words for to mHeard, then calls
 * the answer set with On() or DefWindowProcW(). Windows has no place for an object in that call,
 * so sCurrent leads to the running test, and only one can live at a time.
 */
#include "WindowTest.h"

#include <sstream>

namespace {

constexpr wchar_t kClass[] = L"WindowTest";

// The halves are read as signed 16-bit numbers, so 0xFFFF is -1 and points left of or above a
// window come out right.
std::string AsPair(LPARAM value, char const* between)
{
    return std::to_string(GET_X_LPARAM(value)) + between + std::to_string(GET_Y_LPARAM(value));
}

} // namespace

WindowTest* WindowTest::sCurrent = nullptr;

WindowTest::WindowTest()
{
    // Must come before Make(), whose messages reach Procedure() before it returns.
    sCurrent = this;
    WNDCLASSW type = {};
    // Without this style a second click would arrive as another WM_LBUTTONDOWN.
    type.style = CS_DBLCLKS;
    type.lpfnWndProc = Procedure;
    type.lpszClassName = kClass;
    RegisterClassW(&type); // once; later it fails

    // The first window of a program brings it to the front.
    DestroyWindow(Make("first", WS_POPUP | WS_VISIBLE, {0, 0, 10, 10}));
    PopHeard();
}

WindowTest::~WindowTest()
{
    // Procedure() doesn't check for null, so the windows must be gone by now; TearDown() sees to
    // that.
    sCurrent = nullptr;
}

void WindowTest::TearDown()
{
    // Walks a copy, as answers run during DestroyWindow() and may make windows. Names are never
    // removed, so some handles are dead already and the call merely fails for them.
    for (auto const& [window, name] : std::map(mNames))
        DestroyWindow(window);
}

HWND WindowTest::Make(
    std::string const& name, DWORD style, RECT const& bounds, HWND parent, DWORD exStyle)
{
    mMaking = name;
    return CreateWindowExW(exStyle, kClass, L"", style, bounds.left, bounds.top,
        bounds.right - bounds.left, bounds.bottom - bounds.top, parent, nullptr, nullptr, nullptr);
}

void WindowTest::On(std::string const& name, UINT message, Answer answer)
{
    // Replaces an earlier answer for the same name and message. An answer must not replace itself
    // while it runs, because it is called where it is stored.
    mAnswers[{name, message}] = std::move(answer);
}

LRESULT WindowTest::Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto& test = *sCurrent;
    if (message == WM_NCCREATE)
        test.mNames[window] = test.mMaking;
    auto const name = test.GetName(window);
    // Noted before the answer runs, so what the answer sets off is listed after its cause.
    if (auto const text = test.Describe(message, wParam, lParam); !text.empty())
        test.mHeard.push_back(name + " " + text);
    auto const answer = test.mAnswers.find({name, message});
    return answer == test.mAnswers.end() ? DefWindowProcW(window, message, wParam, lParam)
                                         : answer->second(window, wParam, lParam);
}

std::string WindowTest::GetName(HWND window) const
{
    auto const found = mNames.find(window);
    return found == mNames.end() ? "none" : found->second;
}

// Empty for messages that only ask or change nothing.
std::string WindowTest::Describe(UINT message, WPARAM wParam, LPARAM lParam) const
{
    switch (message) {
    case WM_NCCREATE:
        return "created";
    case WM_SIZE:
        return "size " + AsPair(lParam, "x");
    case WM_ENTERSIZEMOVE:
        return "drag begins";
    case WM_SIZING:
        return "sizing by " + std::to_string(wParam);
    case WM_EXITSIZEMOVE:
        return "drag ends";
    case WM_ACTIVATEAPP:
        return wParam ? "program in front" : "program behind";
    case WM_ACTIVATE: {
        char const* const texts[] = {"inactive for ", "active after ", "clicked active after "};
        // The low word is 0, 1 or 2; the high word tells whether the window is minimised and would
        // lead past the array.
        return texts[LOWORD(wParam)] + GetName(reinterpret_cast<HWND>(lParam));
    }
    case WM_SETFOCUS:
        return "focus from " + GetName(reinterpret_cast<HWND>(wParam));
    case WM_KILLFOCUS:
        return "focus to " + GetName(reinterpret_cast<HWND>(wParam));
    case WM_ERASEBKGND:
        return "erase";
    case WM_PAINT:
        return "paint";
    case WM_CLOSE:
        return "close";
    case WM_DESTROY:
        return "destroy";
    case WM_NCDESTROY:
        return "gone";
    case WM_CAPTURECHANGED:
        return "capture to " + GetName(reinterpret_cast<HWND>(lParam));
    case WM_SETCURSOR:
        return "cursor";
    case WM_MOUSEMOVE:
        return "move " + AsPair(lParam, ",");
    case WM_LBUTTONDOWN:
        return "press " + AsPair(lParam, ",");
    case WM_LBUTTONDBLCLK:
        return "second press " + AsPair(lParam, ",");
    case WM_LBUTTONUP:
        return "release " + AsPair(lParam, ",");
    case WM_MOUSELEAVE:
        return "pointer left";
    case WM_MOUSEWHEEL:
        return "wheel " + std::to_string(GET_WHEEL_DELTA_WPARAM(wParam));
    case WM_KEYDOWN:
        return "key " + std::to_string(wParam);
    case WM_SYSKEYDOWN:
        return "system key " + std::to_string(wParam);
    case WM_CHAR:
        return "character " + std::to_string(wParam);
    case WM_SYSCHAR:
        return "system character " + std::to_string(wParam);
    case WM_TIMER:
        return "timer " + std::to_string(wParam);
    default:
        return message >= WM_APP ? "message " + std::to_string(message - WM_APP) : "";
    }
}
