/*
 * Times a bare message loop with a window of 1920 by 1080: a posted message, a move of the pointer
 * and a repaint. Each benchmark opens its own window, empties the queue before its loop and
 * destroys the window at the end.
 */
#include "platform/desktop/desktop.h"
#include "platform/platform.h"

#include <benchmark/benchmark.h>

namespace {

LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    // Paint messages go to DefWindowProcW too, which validates the window; otherwise they would
    // come back and DispatchAll would not end.
    return message == WM_APP ? 0 : DefWindowProcW(window, message, wParam, lParam);
}

HWND OpenWindow()
{
    platform::UseHeadlessDesktop();
    WNDCLASSW type = {};
    type.lpfnWndProc = Answer;
    type.lpszClassName = L"benchmark";
    RegisterClassW(&type);
    return CreateWindowExW(0, L"benchmark", L"", WS_POPUP | WS_VISIBLE, 0, 0, 1920, 1080, nullptr,
        nullptr, nullptr, nullptr);
}

void DispatchAll()
{
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
        DispatchMessageW(&message);
}

void PostAndDispatch(benchmark::State& state)
{
    auto* const window = OpenWindow();
    DispatchAll();
    MSG message;
    for (auto _ : state) {
        PostMessageW(window, WM_APP, 0, 0);
        // Waits if the queue is empty, so the post has to come first.
        GetMessageW(&message, nullptr, 0, 0);
        DispatchMessageW(&message);
    }
    DestroyWindow(window);
}
BENCHMARK(PostAndDispatch);

void MovePointer(benchmark::State& state)
{
    auto* const window = OpenWindow();
    DispatchAll();
    for (auto _ : state) {
        SetCursorPos(100, 100);
        DispatchAll();
    }
    DestroyWindow(window);
}
BENCHMARK(MovePointer);

// One changed square of that size in a window of 1920 x 1080, up to its presenting.
void PaintChange(benchmark::State& state)
{
    auto* const window = OpenWindow();
    DispatchAll();
    auto const size = static_cast<int>(state.range(0));
    // Size 900 gives the edges 100 and 1000, still inside the height of 1080.
    RECT const changed = {100, 100, 100 + size, 100 + size};
    for (auto _ : state) {
        InvalidateRect(window, &changed, FALSE);
        DispatchAll();
    }
    DestroyWindow(window);
}
BENCHMARK(PaintChange)->Arg(20)->Arg(900);

} // namespace
