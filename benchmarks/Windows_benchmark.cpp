#include "platform/desktop/desktop.h"
#include "platform/platform.h"

#include <benchmark/benchmark.h>
#include <cairo.h>

#include <cstring>
#include <vector>

namespace {

constexpr int kWidth = 1920;
constexpr int kHeight = 1080;
constexpr RECT kControl = {200, 100, 320, 124};

LRESULT Paint(HWND window)
{
    PAINTSTRUCT paint;
    auto* const dc = BeginPaint(window, &paint);
    {
        Gdiplus::Graphics graphics(dc);
        Gdiplus::SolidBrush const brush(Gdiplus::Color(255, 51, 102, 153));
        graphics.FillRectangle(
            &brush, {0, 0, float(paint.rcPaint.right), float(paint.rcPaint.bottom)});
    }
    EndPaint(window, &paint);
    return 0;
}

LRESULT Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    return message == WM_PAINT ? Paint(window) : DefWindowProcW(window, message, wParam, lParam);
}

void RunMessages()
{
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
        DispatchMessageW(&message);
}

// A window of the size of a screen with one control in it.
class Desk {
public:
    Desk()
    {
        platform::UseHeadlessDesktop();
        Gdiplus::GdiplusStartupInput const input;
        Gdiplus::GdiplusStartup(&mDrawing, &input, nullptr);
        WNDCLASSW type = {};
        type.lpfnWndProc = Procedure;
        type.lpszClassName = L"Benchmark";
        RegisterClassW(&type);
        window = Make(WS_POPUP | WS_CLIPCHILDREN, {0, 0, kWidth, kHeight}, nullptr);
        control = Make(WS_CHILD, kControl, window);
        RunMessages();
    }
    ~Desk()
    {
        DestroyWindow(window);
        Gdiplus::GdiplusShutdown(mDrawing);
    }

    HWND window, control;

private:
    static HWND Make(DWORD style, RECT const& bounds, HWND parent)
    {
        return CreateWindowExW(0, L"Benchmark", L"", style | WS_VISIBLE, bounds.left, bounds.top,
            bounds.right - bounds.left, bounds.bottom - bounds.top, parent, nullptr, nullptr,
            nullptr);
    }

    ULONG_PTR mDrawing = 0;
};

void PaintAndPresentOneControl(benchmark::State& state)
{
    Desk const desk;
    for ([[maybe_unused]] auto _ : state) {
        InvalidateRect(desk.control, nullptr, FALSE);
        UpdateWindow(desk.control);
    }
}
BENCHMARK(PaintAndPresentOneControl);

void FillAndCopyOneControlByCairo(benchmark::State& state)
{
    constexpr int kControlWidth = kControl.right - kControl.left;
    auto* const surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, kWidth, kHeight);
    auto const stride = std::size_t(cairo_image_surface_get_stride(surface));
    std::vector<unsigned char> screen(stride * kHeight);
    for ([[maybe_unused]] auto _ : state) {
        auto* const cairo = cairo_create(surface);
        cairo_rectangle(
            cairo, kControl.left, kControl.top, kControlWidth, kControl.bottom - kControl.top);
        cairo_clip(cairo);
        cairo_set_source_rgb(cairo, 0.2, 0.4, 0.6);
        cairo_paint(cairo);
        cairo_destroy(cairo);
        cairo_surface_flush(surface);
        for (int y = kControl.top; y < kControl.bottom; ++y) {
            auto const place = std::size_t(y) * stride + kControl.left * 4;
            std::memcpy(
                &screen[place], cairo_image_surface_get_data(surface) + place, kControlWidth * 4);
        }
        benchmark::ClobberMemory();
    }
    cairo_surface_destroy(surface);
}
BENCHMARK(FillAndCopyOneControlByCairo);

void PostAndDispatchMessage(benchmark::State& state)
{
    Desk const desk;
    for ([[maybe_unused]] auto _ : state) {
        PostMessageW(desk.control, WM_APP, 1, 2);
        MSG message;
        PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);
        DispatchMessageW(&message);
    }
}
BENCHMARK(PostAndDispatchMessage);

} // namespace
