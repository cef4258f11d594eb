/*
 * Times the desktop layer itself: a button painted through window messages and GDI+, the same
 * button by cairo and pango, a posted message and a move of the pointer. Desk makes a window with
 * a button in it, both served by Procedure, and empties the message queue before a benchmark
 * starts its loop. The cairo version copies the button to a second buffer where the other presents
 * it.
 */
#include "Shapes.h"

#include "zylui/platform/desktop/desktop.h"

#include <benchmark/benchmark.h>

#include <cstring>
#include <vector>

namespace {

constexpr int kWidth = 1920;
constexpr int kHeight = 1080;
constexpr RECT kButton = {200, 100, 320, 124};
constexpr float kButtonWidth = kButton.right - kButton.left;
constexpr float kButtonHeight = kButton.bottom - kButton.top;
constexpr wchar_t kLabel[] = L"Add Layer";

void PaintButton(HWND window)
{
    PAINTSTRUCT paint;
    auto* const dc = BeginPaint(window, &paint);
    {
        // Made at the first paint and kept, so later passes don't pay for it.
        static auto const font = MakeFont();
        // Lives in a block of its own, because it must be gone before EndPaint gives up its device
        // context.
        Gdiplus::Graphics graphics(dc);
        SetModes(graphics);
        Gdiplus::SolidBrush const back(Gdiplus::Color(255, 51, 102, 153));
        Gdiplus::SolidBrush const ink(Gdiplus::Color(255, 255, 255, 255));
        Gdiplus::GraphicsPath path;
        AddRoundedRectangle(path, {0, 0, kButtonWidth, kButtonHeight});
        graphics.FillPath(&back, &path);
        graphics.DrawString(
            kLabel, -1, &font, {8, 4, 0, 0}, Gdiplus::StringFormat::GenericTypographic(), &ink);
    }
    EndPaint(window, &paint);
}

LRESULT Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message != WM_PAINT)
        return DefWindowProcW(window, message, wParam, lParam);
    PaintButton(window);
    return 0;
}

void RunMessages()
{
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
        DispatchMessageW(&message);
}

// A window as large as the screen with a button in it.
class Desk {
public:
    Desk()
    {
        platform::UseHeadlessDesktop();
        WNDCLASSW type = {};
        type.lpfnWndProc = Procedure;
        type.lpszClassName = L"Benchmark";
        // A second Desk finds the class already registered; this call then fails and the windows
        // use the first registration.
        RegisterClassW(&type);
        mWindow = Make(WS_POPUP | WS_CLIPCHILDREN, {0, 0, kWidth, kHeight}, nullptr);
        button = Make(WS_CHILD, kButton, mWindow);
        RunMessages();
    }
    // Takes the button with it, as destroying a window destroys its children.
    ~Desk() { DestroyWindow(mWindow); }
    Desk(Desk const&) = delete;
    Desk& operator=(Desk const&) = delete;

    HWND button;

private:
    static HWND Make(DWORD style, RECT const& bounds, HWND parent)
    {
        return CreateWindowExW(0, L"Benchmark", L"", style | WS_VISIBLE, bounds.left, bounds.top,
            bounds.right - bounds.left, bounds.bottom - bounds.top, parent, nullptr, nullptr,
            nullptr);
    }

    // Ready before the constructor's body, which already paints, and released after the windows
    // are destroyed.
    StartedDrawing mStarted;
    HWND mWindow;
};

void PaintAndPresentButton(benchmark::State& state)
{
    Desk const desk;
    for ([[maybe_unused]] auto _ : state) {
        InvalidateRect(desk.button, nullptr, FALSE);
        // Sends the paint message straight to Procedure, so no message loop is needed.
        UpdateWindow(desk.button);
    }
}
BENCHMARK(PaintAndPresentButton);

void PaintAndCopyButtonByCairo(benchmark::State& state)
{
    auto* const surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, kWidth, kHeight);
    auto* const pixels = cairo_image_surface_get_data(surface);
    auto const stride = std::size_t(cairo_image_surface_get_stride(surface));
    std::vector<unsigned char> screen(stride * kHeight);
    auto const label = MakeLayout(Cairo(cairo_create(surface)).get(), "Add Layer");
    for ([[maybe_unused]] auto _ : state) {
        // New in each pass, so the shift and the clip don't add up.
        Cairo const cairo(cairo_create(surface));
        cairo_translate(cairo.get(), kButton.left, kButton.top);
        cairo_rectangle(cairo.get(), 0, 0, kButtonWidth, kButtonHeight);
        cairo_clip(cairo.get());
        cairo_set_source_rgb(cairo.get(), 0.2, 0.4, 0.6);
        AddRoundedRectangle(cairo.get(), {0, 0, kButtonWidth, kButtonHeight});
        cairo_fill(cairo.get());
        cairo_set_source_rgb(cairo.get(), 1, 1, 1);
        cairo_move_to(cairo.get(), 8, 4);
        pango_cairo_show_layout(cairo.get(), label.get());
        // cairo may still hold back drawing; the pixels can be read once this is done.
        cairo_surface_flush(surface);
        for (std::size_t y = kButton.top; y < kButton.bottom; ++y) {
            // Four bytes a pixel: the button starts 800 bytes into its row and 480 are copied.
            auto const place = y * stride + kButton.left * 4;
            std::memcpy(&screen[place], pixels + place, std::size_t(kButtonWidth) * 4);
        }
        // Keeps the compiler from dropping the copies, which nothing reads.
        benchmark::ClobberMemory();
    }
    cairo_surface_destroy(surface);
}
BENCHMARK(PaintAndCopyButtonByCairo);

void PostAndDispatchMessage(benchmark::State& state)
{
    Desk const desk;
    for ([[maybe_unused]] auto _ : state) {
        PostMessageW(desk.button, WM_APP, 1, 2);
        MSG message;
        // Counts on the queue that Desk emptied: the first message found is the posted one.
        PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);
        DispatchMessageW(&message);
    }
}
BENCHMARK(PostAndDispatchMessage);

void MovePointer(benchmark::State& state)
{
    Desk const desk;
    for ([[maybe_unused]] auto _ : state) {
        SetCursorPos(kButton.left + 1, kButton.top + 1);
        RunMessages();
    }
}
BENCHMARK(MovePointer);

} // namespace
