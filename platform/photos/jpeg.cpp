#include "platform/gdi/dc_internal.h"
#include "platform/gdiplus/picture_files.h"

#include <csetjmp>
#include <cstdio>

#include <jpeglib.h> // needs the one before

namespace platform {
namespace {

using Gdiplus::SurfacePtr;

struct Faults : jpeg_error_mgr {
    std::jmp_buf end;
};

// Libjpeg would end the program.
[[noreturn]] void EndDecoding(j_common_ptr decoder)
{
    std::longjmp(static_cast<Faults*>(decoder->err)->end, 1);
}

// Photos for print have four inks, each stored as the light that it leaves.
void MixInks(DWORD* colors, unsigned count)
{
    for (auto* color = colors; color < colors + count; ++color) {
        auto const* const inks = reinterpret_cast<BYTE const*>(color);
        auto const mix = [&](int ink) -> DWORD { return inks[ink] * inks[3] / 255; };
        *color = 0xFF000000 | mix(0) << 16 | mix(1) << 8 | mix(2);
    }
}

// A fault leads out of it, past all destructors.
void Read(jpeg_decompress_struct& decoder, std::string_view file, SurfacePtr& picture)
{
    constexpr auto kColors =
        __BYTE_ORDER__ == __ORDER_LITTLE_ENDIAN__ ? JCS_EXT_BGRA : JCS_EXT_ARGB;

    jpeg_create_decompress(&decoder);
    jpeg_mem_src(&decoder, reinterpret_cast<BYTE const*>(file.data()), file.size());
    jpeg_read_header(&decoder, TRUE);
    if (std::int64_t{decoder.image_width} * decoder.image_height > Gdiplus::kMostPixels)
        return;
    bool const hasInks = decoder.num_components == 4;
    decoder.out_color_space = hasInks ? JCS_CMYK : kColors;
    jpeg_start_decompress(&decoder);
    picture.reset(cairo_image_surface_create(CAIRO_FORMAT_ARGB32,
        static_cast<int>(decoder.output_width), static_cast<int>(decoder.output_height)));
    if (cairo_surface_status(picture.get()) != CAIRO_STATUS_SUCCESS)
        return;
    while (decoder.output_scanline < decoder.output_height) {
        auto* const colors = GetRow(picture.get(), static_cast<int>(decoder.output_scanline));
        auto* row = reinterpret_cast<JSAMPROW>(colors);
        jpeg_read_scanlines(&decoder, &row, 1);
        if (hasInks)
            MixInks(colors, decoder.output_width);
    }
    cairo_surface_mark_dirty(picture.get());
}

bool TryToRead(jpeg_decompress_struct& decoder, std::string_view file, SurfacePtr& picture)
{
    if (setjmp(static_cast<Faults*>(decoder.err)->end) != 0)
        return false;
    Read(decoder, file, picture);
    return true;
}

} // namespace
} // namespace platform

using namespace platform;

cairo_surface_t* Gdiplus::DecodePhoto(std::string_view file)
{
    Faults faults;
    jpeg_decompress_struct decoder = {};
    decoder.err = jpeg_std_error(&faults);
    faults.error_exit = EndDecoding;
    faults.output_message = [](j_common_ptr) {};
    SurfacePtr picture;
    bool const isRead = TryToRead(decoder, file, picture);
    jpeg_destroy_decompress(&decoder);
    return isRead ? picture.release() : nullptr;
}
