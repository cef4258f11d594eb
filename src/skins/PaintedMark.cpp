#include "skins/PaintedMark.h"

#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/OSSurfaceInterface.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/ui/UI_NodeManager.h"

#include <cmath>
#include <cstring>
#include <typeinfo>

namespace zylui::controls {

using namespace drawbot;

namespace {

template <class T> void Append(UTF8String& key, T const& value)
{
    key.append(reinterpret_cast<char const*>(&value), sizeof value);
}

UTF8String MakeKey(MarkLook const& look, PointT<float> const& size, float scale)
{
    UTF8String key = look.name;
    Append(key, look.state);
    Append(key, size);
    Append(key, scale);
    std::size_t place = key.size();
    key.resize(place + (look.lastColor - look.firstColor + 1) * sizeof(ColorRGBA));
    for (ui::UI_Color id = look.firstColor; id <= look.lastColor; ++id) {
        std::memcpy(&key[place], &look.theme.GetColor(id), sizeof(ColorRGBA));
        place += sizeof(ColorRGBA);
    }
    return key;
}

// The scale that brings the pixels of a picture onto those of the surface, or 0.
float GetPictureScale(SurfaceInterface const& surface, PointT<float> const& origin)
{
    auto const isWhole = [](float number) { return number == std::floor(number); };
    MatrixT<float> m(true);
    surface.GetTransform(&m);
    float const scale = m[0][0];
    bool const fits = scale > 0 && m[1][1] == scale && m[0][1] == 0 && m[1][0] == 0
        && isWhole(origin.x * scale + m[2][0]) && isWhole(origin.y * scale + m[2][1]);
    return fits ? scale : 0;
}

} // namespace

void DrawPaintedMark(Drawbot* drawbot, RectT<float> const& rect, MarkLook const& look,
    boost::function<void(Drawbot*)> const& paint)
{
    if (rect.IsEmpty())
        return;
    SurfaceInterface* const surface = drawbot->GetSurface();
    SupplierInterface const* const supplier = drawbot->GetSupplier();
    ui::UI_NodeManager const* const manager = ui::UI_NodeManager::GetConst();
    auto const* const images = manager ? manager->GetDrawbotImageResourceCache() : nullptr;
    // A surface of the host's may draw shapes its own way. Without gradients the brightness of the
    // theme counts too.
    bool const isKept = images && typeid(*surface) == typeid(OSSurfaceInterface)
        && supplier == manager->GetOSDrawSupplier() && supplier->GetShadersEnabled();
    constexpr float kLargestKept = 256;
    float const scale = isKept && std::max(rect.Width(), rect.Height()) <= kLargestKept
        ? GetPictureScale(*surface, rect.GetOrigin())
        : 0;
    ScSaveSurfaceState const saved(surface);
    if (scale == 0) {
        surface->Transform(MatrixT<float>(true).Translate(rect.GetOrigin()));
        paint(drawbot);
        return;
    }

    PointT<float> const size(std::ceil(rect.Width() * scale), std::ceil(rect.Height() * scale));
    UTF8String const key = MakeKey(look, rect.GetSize(), scale);
    auto image = images->FindPainted(key);
    if (!image) {
        SurfaceP picture(supplier, Long32(size.x), Long32(size.y), true);
        picture->SetAntiAliasPolicy(kAntiAliasNormal);
        picture->Transform(MatrixT<float>(true).Scale(scale, scale, 0, 0));
        Drawbot pictureDrawbot(supplier, picture.GetMutableImpl());
        paint(&pictureDrawbot);
        image = picture->GetSurfaceImage();
        images->KeepPainted(key, image);
    }
    surface->SetInterpolationPolicy(kInterpolationNearest);
    surface->Transform(
        MatrixT<float>(true).Scale(1 / scale, 1 / scale, 0, 0).Translate(rect.GetOrigin()));
    surface->DrawImageImpl(*image, {0, 0}, 1);
}

} // namespace zylui::controls
