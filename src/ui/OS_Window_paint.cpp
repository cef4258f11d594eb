#include "GetNativeWindow.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/GdiOwners.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/UI_OSSubViewAdapter.h"
#include "zylui/utility/WinConversions.h"

#include <chrono>
#include <cmath>
#include <thread>

namespace zylui::ui {

using drawbot::ColorRGBA;
using drawbot::Drawbot;
using drawbot::SupplierInterface;
using drawbot::SurfaceInterface;
using drawbot::SurfaceP;
using utility::ZYLtoWIN;
using zylcore::utility::ScAtEnd;

namespace {

using Region = drawbot::ScOwnedGdiObject<HRGN>;

// Shows in green what is about to be painted, while someone looks for needless painting.
void FlashForDebugging(HWND window, SurfaceInterface& surface)
{
    ULong32 const delay = drawbot::GetRedrawDebugFlashDelay();
    if (delay == 0)
        return;
    RectT<float> const area(surface.GetOutputSurface()->GetClipBounds());
    SurfaceInterface* const output = surface.GetNonConstOutputSurface();
    output->PaintRect({0, 1, 0, 1}, area);
    output->Flush();
    ReleaseDC(window, GetDC(window));
    UpdateWindow(window); // brings it to the screen
    std::this_thread::sleep_for(std::chrono::milliseconds(delay));
}

// By a supplier of any kind, which may be the host's own
SurfaceP MakeSurface(SupplierInterface const* supplier, HDC dc, HRGN updateRegion)
{
    SurfaceP surface;
    surface.SetImpl(supplier->NewWindowSurface(dc, updateRegion, true));
    return surface;
}

float GetBrightness(ColorRGBA const& color)
{
    return (color.GetRed() + color.GetGreen() + color.GetBlue()) / 3;
}

// Themes may change at any time, and everything is painted anew then. A window of the host's own
// follows the default theme, whatever the panels in it have.
void MatchFrameToTheme(HWND window)
{
    constexpr float kReadable = 0.25f;

    window = GetOutermostWindow(window);
    auto const* const framed = OS_Window::UI_GetWindow(window);
    auto const getColor = [=](UI_Color id) {
        return framed ? framed->GetThemeColor(id) : GetColor(id);
    };
    ColorRGBA const ground = getColor(kColorWindow);
    float const text = GetBrightness(getColor(kColorText));
    BOOL const isDark = text > 0.5f;
    DwmSetWindowAttribute(window, DWMWA_USE_IMMERSIVE_DARK_MODE, &isDark, sizeof isDark);
    // Hosts that paint grounds of their own may leave the theme's as it was.
    bool const isShown = std::abs(text - GetBrightness(ground)) > kReadable;
    COLORREF const caption = isShown ? ZYLtoWIN(ground) : DWMWA_COLOR_DEFAULT;
    DwmSetWindowAttribute(window, DWMWA_CAPTION_COLOR, &caption, sizeof caption);
}

} // namespace

bool OS_Window::UI_Paint(OS_Event*) const
{
    SupplierInterface const* const supplier = UI_GetDrawSupplier();
    if (!supplier || !UI_SupportsDrawbot() || UI_GetLocalRect(false).IsEmpty())
        return false;
    HWND const window = GetPlatformWindow(false);
    MatchFrameToTheme(window);
    auto& errors = zylcore::config::ErrorManager::Get();
    errors.EnterPaint();
    ScAtEnd const painted([&] { errors.LeavePaint(); });
    std::vector<RectT<Long32>> segments;
    UI_GetDrawSegments(segments);

    // BeginPaint empties the update region.
    Region const update(CreateRectRgn(0, 0, 1, 1));
    GetUpdateRgn(window, update.Get(), FALSE);
    PAINTSTRUCT cycle = {};
    HDC const dc = BeginPaint(window, &cycle);
    ScAtEnd const shown([&] { EndPaint(window, &cycle); });

    auto const paint = [&](HRGN region) {
        SurfaceP const surface = MakeSurface(supplier, dc, region);
        FlashForDebugging(window, *surface.GetImpl());
        Drawbot drawbot(supplier, surface.GetImpl());
        UI_Draw(&drawbot);
    };
    if (segments.empty())
        paint(update.Get());
    for (RectT<Long32> const& segment : segments) {
        if (segment.IsEmpty())
            continue;
        RECT const rect = ZYLtoWIN(segment);
        Region const part(CreateRectRgnIndirect(&rect));
        int const result = CombineRgn(part.Get(), update.Get(), part.Get(), RGN_AND);
        if (result != NULLREGION && result != ERROR)
            paint(part.Get());
    }
    return true;
}

bool OS_Window::UI_PrintClient(HDC dc) const
{
    SupplierInterface const* const supplier = UI_GetDrawSupplier();
    if (!supplier || !UI_SupportsDrawbot() || UI_GetLocalRect(false).IsEmpty())
        return false;
    SurfaceP const surface = MakeSurface(supplier, dc, nullptr);
    Drawbot drawbot(supplier, surface.GetImpl());
    UI_Draw(&drawbot);
    return true;
}

void OS_Window::UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags)
{
    if (HWND const window = GetPlatformWindow(true)) {
        RECT const area = rect ? ZYLtoWIN(*rect) : RECT();
        InvalidateRect(window, rect ? &area : nullptr, FALSE);
    }
    UI_Node::UI_Invalidate(rect, flags);
}

void OS_Window::UI_UpdateNow(Flags<ULong32> flags)
{
    HWND const window = GetPlatformWindow(true);
    if (flags.IsSet(kUpdateWindowNow) && window)
        UpdateWindow(window);
}

void OS_Window::UI_GetEntireOSControlClipRect(ClipRects& rects) const
{
    if (UI_GetParentOSNode() && UI_AreAllParentsVisible())
        rects.emplace_back(nullptr, RectT<float>(UI_GetGlobalVisibleRect(this)));
}

} // namespace zylui::ui
