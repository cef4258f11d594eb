// The smallest host: one window on the platform layer alone. With the name of a PNG file it paints
// the window into that file instead of showing it.

#include "zylui/platform/platform.h"
#include "zylui/platform/testing/testdesk.h"

#include <cstdio>

namespace {

using namespace Gdiplus;

POINT sun = {470, 130}; // follows the pointer

void DrawSun(Graphics& graphics, PointF centre, float radius)
{
    auto const circle = [&](float size) {
        return RectF{centre.X - size, centre.Y - size, 2 * size, 2 * size};
    };
    GraphicsPath halo;
    halo.AddEllipse(circle(6 * radius));
    PathGradientBrush light(&halo);
    light.SetCenterColor(0xC0FFE9B8);
    Color const edge = 0x00FFE9B8;
    INT count = 1;
    light.SetSurroundColors(&edge, &count);
    graphics.FillPath(&light, &halo);

    GraphicsPath disc;
    disc.AddEllipse(circle(radius));
    SolidBrush const white(0xFFFFF8E6);
    graphics.FillPath(&white, &disc);
}

void DrawHill(Graphics& graphics, SIZE size, float left, float middle, float right, ARGB colour)
{
    auto const width = static_cast<float>(size.cx);
    auto const height = static_cast<float>(size.cy);
    PointF const from = {0, left * height};
    PointF const to = {width, right * height};
    GraphicsPath hill;
    hill.AddBezier(from, {width * 0.3f, middle * height}, {width * 0.6f, middle * height}, to);
    hill.AddLine(to, {width, height});
    hill.AddLine({width, height}, {0, height});
    SolidBrush const ground(colour);
    graphics.FillPath(&ground, &hill);
}

void DrawCentred(Graphics& graphics, wchar_t const* text, float size, RectF const& place)
{
    Font const font(L"DejaVu Sans", size, FontStyleRegular, UnitPixel);
    StringFormat format(StringFormat::GenericTypographic());
    format.SetAlignment(StringAlignmentCenter);
    SolidBrush const white(0xFFFFFFFF);
    graphics.DrawString(text, -1, &font, place, &format, &white);
}

void Paint(HDC dc, SIZE size)
{
    auto const width = static_cast<float>(size.cx);
    auto const height = static_cast<float>(size.cy);
    Graphics graphics(dc);
    graphics.SetSmoothingMode(SmoothingModeAntiAlias);

    LinearGradientBrush const sky({0, 0}, {0, height}, 0xFF2F3E7A, 0xFFF6A77B);
    graphics.FillRectangle(&sky, RectF{-1, -1, width + 2, height + 2}); // smooth edges lie outside
    DrawSun(graphics, {static_cast<float>(sun.x), static_cast<float>(sun.y)}, 26);
    DrawHill(graphics, size, 0.62f, 0.50f, 0.72f, 0xFF8E5F7E);
    DrawHill(graphics, size, 0.80f, 0.58f, 0.76f, 0xFF5E4670);
    DrawHill(graphics, size, 0.78f, 0.98f, 0.84f, 0xFF33305A);
    DrawCentred(graphics, L"zylui", 34, {0, height - 92, width, 44});
    DrawCentred(graphics, L"Move me, size me, close me.", 13, {0, height - 44, width, 20});
}

LRESULT CALLBACK WindowProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_MOUSEMOVE:
        sun = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
        InvalidateRect(window, nullptr, FALSE);
        return 0;
    case WM_SIZE:
        InvalidateRect(window, nullptr, FALSE); // the picture fills the window
        return 0;
    case WM_PAINT: {
        RECT client;
        GetClientRect(window, &client);
        PAINTSTRUCT paint;
        Paint(BeginPaint(window, &paint), {client.right, client.bottom});
        EndPaint(window, &paint);
        return 0;
    }
    case WM_DESTROY:
        PostQuitMessage(0);
        return 0;
    default:
        return DefWindowProcW(window, message, wParam, lParam);
    }
}

HWND OpenWindow()
{
    WNDCLASSW type = {};
    type.lpfnWndProc = WindowProcedure;
    type.lpszClassName = L"Plain";
    RegisterClassW(&type);
    constexpr DWORD kStyle = WS_OVERLAPPEDWINDOW | WS_VISIBLE;
    return CreateWindowExW(0, type.lpszClassName, L"zylui on the platform layer", kStyle, 200, 120,
        640, 420, nullptr, nullptr, nullptr, nullptr);
}

int SavePicture(char const* path)
{
    platform::TestDesk desk;
    bool const saved = desk.GetScreenshot(OpenWindow()).SavePng(path);
    if (!saved)
        std::fprintf(stderr, "%s cannot be written.\n", path);
    return saved ? 0 : 1;
}

int Run()
{
    if (!platform::HasDisplay()) {
        std::fputs("There is no display.\n", stderr);
        return 1;
    }
    OpenWindow();
    MSG message;
    while (GetMessageW(&message, nullptr, 0, 0)) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
    return static_cast<int>(message.wParam);
}

} // namespace

int main(int count, char** arguments)
{
    ULONG_PTR drawing;
    GdiplusStartupInput const input;
    GdiplusStartup(&drawing, &input, nullptr);
    int const result = count > 1 ? SavePicture(arguments[1]) : Run();
    GdiplusShutdown(drawing);
    return result;
}
