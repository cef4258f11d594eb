#include "platform/gdi/dc_internal.h"
#include "platform/gdiplus/picture_files.h"

#include <gdk-pixbuf/gdk-pixbuf.h>

namespace platform {
namespace {

void RefuseHuge(GdkPixbufLoader* loader, int width, int height, bool* isRefused)
{
    *isRefused = std::int64_t{width} * height > Gdiplus::kMostPixels;
    if (*isRefused)
        gdk_pixbuf_loader_set_size(loader, 0, 0);
}

// Some decoders have multiplied the colours by alpha already.
cairo_surface_t* Copy(GdkPixbuf const* source, bool isPremultiplied)
{
    auto const width = gdk_pixbuf_get_width(source);
    auto const height = gdk_pixbuf_get_height(source);
    auto const channels = gdk_pixbuf_get_n_channels(source);
    auto* const target = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    if (cairo_surface_status(target) != CAIRO_STATUS_SUCCESS)
        return target;
    for (int y = 0; y < height; ++y) {
        auto const* from =
            gdk_pixbuf_read_pixels(source) + std::ptrdiff_t{y} * gdk_pixbuf_get_rowstride(source);
        auto* const colors = GetRow(target, y);
        for (int x = 0; x < width; ++x, from += channels) {
            DWORD const alpha = channels == 4 ? from[3] : 255;
            DWORD const most = isPremultiplied ? alpha : 255; // whatever the file says
            auto const color = alpha << 24 | std::min<DWORD>(from[0], most) << 16
                | std::min<DWORD>(from[1], most) << 8 | std::min<DWORD>(from[2], most);
            colors[x] = isPremultiplied ? color : Gdiplus::Premultiply(color);
        }
    }
    cairo_surface_mark_dirty(target);
    return target;
}

} // namespace
} // namespace platform

using namespace platform;
using namespace std::string_view_literals;

cairo_surface_t* Gdiplus::DecodeWithPixbuf(std::string_view file, char const* format)
{
    std::unique_ptr<GdkPixbufLoader, Releaser<g_object_unref>> const loader(
        gdk_pixbuf_loader_new_with_type(format, nullptr));
    if (!loader)
        return nullptr;
    bool isHuge = false;
    g_signal_connect(loader.get(), "size-prepared", G_CALLBACK(RefuseHuge), &isHuge);
    auto const* const bytes = reinterpret_cast<guchar const*>(file.data());
    bool const isRead = gdk_pixbuf_loader_write(loader.get(), bytes, file.size(), nullptr);
    bool const isComplete = gdk_pixbuf_loader_close(loader.get(), nullptr);
    auto const* const picture =
        isRead && isComplete && !isHuge ? gdk_pixbuf_loader_get_pixbuf(loader.get()) : nullptr;
    return picture ? Copy(picture, format == "tiff"sv) : nullptr;
}
