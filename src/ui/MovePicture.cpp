#include "MovePicture.h"

#include "ChildPlaces.h"
#include "zylui/ui/OS_Window.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace zylui::ui {
namespace {

bool IsPaintedOver(UI_Node const& node, RectT<float> const& areaInParent)
{
    UI_Node const& parent = *node.UI_GetParentNode();
    auto const own = static_cast<std::size_t>(node.UI_GetIndex());
    auto const places = ChildPlaces::Find(parent, areaInParent);
    return std::any_of(places.begin(), places.end(), [&](std::size_t const place) {
        if (place <= own)
            return false;
        UI_Node const& other = *parent.ChildBegin()[std::ptrdiff_t(place)];
        RectT<float> painted = ChildPlaces::GetPaintedRect(other);
        other.UI_GetSelfToParentMatrix().Transform(painted);
        return other.UI_IsShown() && !painted.Intersection(areaInParent).IsEmpty();
    });
}

// What shows of a view, in the pixels of its window. None where something may lie over it.
std::optional<RectT<float>> FindUncovered(UI_Node const& view, OS_Window const& window)
{
    RectT<float> area = view.UI_GetLocalRectF(false);
    for (UI_Node const* node = &view; node != &window; node = node->UI_GetParentNode()) {
        area.Intersect(node->UI_GetLocalRectF(false));
        node->UI_GetSelfToParentMatrix().Transform(area);
        if (!node->UI_IsShown() || node->UI_DrawsOverChildren() || IsPaintedOver(*node, area))
            return std::nullopt;
    }
    return window.UI_DrawsOverChildren() ? std::nullopt : std::optional(area);
}

// In pixels. None between places that don't lie on whole ones: letters may come to others there.
std::optional<int> FindDistance(double from, double to, double scale)
{
    constexpr double kNoise = 0.001;

    double const first = std::round(from * scale), last = std::round(to * scale);
    if (std::abs(first - from * scale) > kNoise || std::abs(last - to * scale) > kNoise)
        return std::nullopt;
    return static_cast<int>(last - first);
}

} // namespace

int paintsUnderWay = 0;

bool MovePicture(UI_SubView const& view, PointT<float> const& from, PointT<float> const& to)
{
    auto const* const window =
        dynamic_cast<OS_Window const*>(view.UI_GetParentEventRecipientNode());
    HWND const handle = window ? window->GetPlatformWindow() : nullptr;
    if (!handle || paintsUnderWay > 0)
        return false;
    PointT<float> const scale = UI_Node::UI_GetSelfToSpecificParentMatrix(view, window).GetScale();
    if (scale.x != scale.y || scale.x < 1 || view.UI_GetMatrix().GetScale() != PointT<float>(1, 1))
        return false; // frames and letters don't keep to whole pixels there
    auto const x = FindDistance(from.x, to.x, scale.x), y = FindDistance(from.y, to.y, scale.y);
    auto const area = x && y ? FindUncovered(view, *window) : std::nullopt;
    if (!area)
        return false;

    // As clips have it: the pixels whose centres lie inside
    auto const getPixel = [](float edge) {
        constexpr float kFinest = 1 / 512.f;
        return static_cast<LONG>(std::ceil(edge - 0.5f - kFinest));
    };
    RECT const shown = {getPixel(area->Left()), getPixel(area->Top()), getPixel(area->Right()),
        getPixel(area->Bottom())};
    ScrollWindowEx(handle, *x, *y, &shown, &shown, nullptr, nullptr, SW_INVALIDATE);
    return true;
}

} // namespace zylui::ui
