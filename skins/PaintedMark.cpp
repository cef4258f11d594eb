#include "skins/PaintedMark.h"

#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/ui/UI_NodeManager.h"

#include <cmath>

namespace zylui::controls {

using namespace drawbot;

namespace {

template <class T> void Append(UTF8String& key, T const& value)
{
    key.append(reinterpret_cast<char const*>(&value), sizeof value);
}

UTF8String MakeKey(MarkLook const& look, PointT<float> const& size)
{
    UTF8String key = look.name;
    key.reserve(64 + (look.lastColor - look.firstColor + 1) * sizeof(ColorRGBA));
    Append(key, look.state);
    Append(key, size);
    for (unsigned long long id = look.firstColor; id <= look.lastColor; ++id)
        Append(key, look.theme.GetColor(id));
    return key;
}

// Whether the pixels of a picture fall on those of the surface.
bool ShowsPixelByPixel(SurfaceInterface const& surface, PointT<float> const& origin)
{
    auto const isWhole = [](float number) { return number == std::floor(number); };
    MatrixT<float> m(true);
    surface.GetTransform(&m);
    return m[0][0] == 1 && m[1][1] == 1 && m[0][1] == 0 && m[1][0] == 0
        && isWhole(origin.x + m[2][0]) && isWhole(origin.y + m[2][1]);
}

} // namespace

void DrawPaintedMark(Drawbot* drawbot, RectT<float> const& rect, MarkLook const& look,
    boost::function<void(Drawbot*)> const& paint)
{
    SurfaceInterface* const surface = drawbot->GetSurface();
    SupplierInterface const* const supplier = drawbot->GetSupplier();
    ui::UI_NodeManager const* const manager = ui::UI_NodeManager::GetConst();
    auto const* const images = manager ? manager->GetDrawbotImageResourceCache() : nullptr;
    if (!images || supplier != manager->GetOSDrawSupplier()
        || !ShowsPixelByPixel(*surface, rect.GetOrigin())) {
        ScSaveSurfaceState const saved(surface);
        surface->Transform(MatrixT<float>(true).Translate(rect.GetOrigin()));
        paint(drawbot);
        return;
    }

    UTF8String const key = MakeKey(look, rect.GetSize());
    auto image = images->FindImage(supplier, key, kImageFilePNG);
    if (!image) {
        auto const roundUp = [](float length) { return static_cast<Long32>(std::ceil(length)); };
        SurfaceP picture(supplier, roundUp(rect.Width()), roundUp(rect.Height()), true);
        picture->SetAntiAliasPolicy(kAntiAliasNormal);
        Drawbot pictureDrawbot(supplier, picture.GetMutableImpl());
        paint(&pictureDrawbot);
        image = picture->GetSurfaceImage();
        images->CacheImage(supplier, key, kImageFilePNG, image);
    }
    surface->DrawImage(*image, rect.GetOrigin(), 1);
}

} // namespace zylui::controls
