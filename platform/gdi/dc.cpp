#include "platform/gdi/dc_internal.h"

#include <utility>

namespace platform {

Region DeviceContext::GetClip() const
{
    if (!state.clip)
        return visible;
    auto clip = *state.clip;
    clip.Move(origin);
    clip.Intersect(visible);
    return clip;
}

POINT DeviceContext::GetOrigin() const
{
    return origin + state.viewport;
}

} // namespace platform

using namespace platform;

HDC CreateCompatibleDC(HDC)
{
    auto const dc = std::make_shared<DeviceContext>();
    auto const handle = MakeHandle<HDC>(dc);
    dc->bitmap = GetStockObjects().bitmap;
    return handle;
}

BOOL DeleteDC(HDC handle)
{
    auto const dc = Find<DeviceContext>(handle);
    if (!dc || !dc->bitmap)
        return FALSE;
    SelectObject(handle, GetStockObjects().bitmap);
    return RemoveHandle(handle) != nullptr;
}

int SaveDC(HDC handle)
{
    auto const dc = Find<DeviceContext>(handle);
    if (!dc)
        return 0;
    dc->saved.push_back(dc->state);
    return static_cast<int>(dc->saved.size());
}

BOOL RestoreDC(HDC handle, int level)
{
    auto const dc = Find<DeviceContext>(handle);
    if (!dc)
        return FALSE;
    auto const count = static_cast<int>(dc->saved.size());
    auto const index = level < 0 ? count + level : level - 1;
    if (index < 0 || index >= count)
        return FALSE;
    dc->state = std::move(dc->saved[static_cast<std::size_t>(index)]);
    dc->saved.resize(static_cast<std::size_t>(index));
    return TRUE;
}

BOOL SetViewportOrgEx(HDC handle, int x, int y, POINT* before)
{
    auto const dc = Find<DeviceContext>(handle);
    if (!dc)
        return FALSE;
    auto const previous = std::exchange(dc->state.viewport, {x, y});
    if (before)
        *before = previous;
    return TRUE;
}

int SelectClipRgn(HDC handle, HRGN region)
{
    auto const dc = Find<DeviceContext>(handle);
    auto const object = Find<RegionObject>(region);
    if (!dc || (region && !object))
        return ERROR;
    dc->state.clip = object ? std::optional(object->region) : std::nullopt;
    return dc->GetClip().GetComplexity();
}

int GetClipBox(HDC handle, RECT* box)
{
    auto const dc = Find<DeviceContext>(handle);
    if (!dc)
        return ERROR;
    auto const clip = dc->GetClip();
    *box = clip.GetBox() - dc->GetOrigin();
    return clip.GetComplexity();
}

COLORREF SetTextColor(HDC handle, COLORREF color)
{
    auto const dc = Find<DeviceContext>(handle);
    return dc ? std::exchange(dc->state.textColor, color) : CLR_INVALID;
}

COLORREF SetBkColor(HDC handle, COLORREF color)
{
    auto const dc = Find<DeviceContext>(handle);
    return dc ? std::exchange(dc->state.backColor, color) : CLR_INVALID;
}
