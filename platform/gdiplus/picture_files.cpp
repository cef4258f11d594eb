/*
 * Recognizes picture files by their first bytes, checks that they are whole and decodes them into
 * cairo surfaces; it also writes surfaces as PNG. A table ties each signature to a decoder and,
 * for some formats, to a check that walks through the file's structure. DecodePicture runs that
 * check first, and the icon decoder relies on it. PNG is read by cairo itself, other formats by
 * functions from separate libraries, and a null surface means failure.
 */
#include "platform/gdiplus/picture_files.h"

#include "platform/base/parts.h"

#include <cstdint>
#include <cstdlib>
#include <utility>

namespace Gdiplus {
namespace {

using namespace std::string_view_literals;

constexpr auto kPng = "\x89PNG\r\n\x1A\n"sv;

// What lies behind the end reads as 0.
std::uint64_t ReadByte(std::string_view file, std::uint64_t place)
{
    return place < file.size() ? static_cast<unsigned char>(file[place]) : 0;
}

std::uint64_t ReadLittleEndian(std::string_view file, std::uint64_t place, int size)
{
    std::uint64_t number = 0;
    // Starts with the highest byte, which lies last: the bytes 2C 01 give 0x012C, or 300.
    while (size > 0)
        number = number << 8 | ReadByte(file, place + --size);
    return number;
}

std::uint64_t ReadBigEndian(std::string_view file, std::uint64_t place, int size)
{
    std::uint64_t number = 0;
    for (int i = 0; i < size; ++i)
        number = number << 8 | ReadByte(file, place + i);
    return number;
}

bool IsPng(std::string_view file)
{
    return file.substr(0, kPng.size()) == kPng;
}

bool IsWholePng(std::string_view file)
{
    constexpr std::uint64_t kAroundData = 12; // length, name and checksum
    // Starts behind the signature. A chunk at 8 with 13 bytes of data leads to the next at 8 + 12
    // + 13 = 33. Lengths have 32 bits and are added in 64, so the place does not wrap.
    for (std::uint64_t chunk = 8; chunk + kAroundData <= file.size();
         chunk += kAroundData + ReadBigEndian(file, chunk, 4)) {
        if (file.substr(chunk + 4, 4) == "IEND")
            return true;
    }
    return false;
}

// Goes from one segment to the next and through the coded pixels, to the marker at the end.
bool IsWholeJpeg(std::string_view file)
{
    for (std::uint64_t i = 2; i + 1 < file.size(); ++i) {
        auto const marker = ReadByte(file, i) == 0xFF ? ReadByte(file, i + 1) : 0;
        if (marker == 0xD9)
            return true;
        // Restart markers, D0 to D7, stand alone without a length, and FF is mere filling. Within
        // coded pixels an FF byte is followed by 0, which is no marker, so the search goes on byte
        // by byte.
        bool const hasSegment = marker >= 0xC0 && marker != 0xFF && (marker & 0xF8) != 0xD0;
        if (hasSegment)
            i += 1 + ReadBigEndian(file, i + 2, 2);
    }
    return false;
}

bool IsWholeBmp(std::string_view file)
{
    auto const read = [&](std::uint64_t place, int size) {
        return ReadLittleEndian(file, place, size);
    };
    auto const pixels = read(10, 4);
    // A header of 12 bytes is the old kind, with width and height in 16 bits. Later ones have 32
    // bits for each and name a compression.
    bool const isOld = read(14, 4) == 12;
    // The values 0 and 3 both stand for plain rows, whose size follows from width and height.
    // Otherwise the header tells how many bytes the pixels take.
    bool const isCompressed = !isOld && read(30, 4) != 0 && read(30, 4) != 3;
    if (isCompressed)
        return pixels + read(34, 4) <= file.size();
    auto const width = isOld ? read(18, 2) : read(18, 4);
    // A negative height means rows from top to bottom. It is widened before its sign is dropped,
    // so that even the lowest value has a positive counterpart.
    auto const height = isOld ? read(20, 2) : std::llabs(static_cast<std::int32_t>(read(22, 4)));
    auto const bits = isOld ? read(24, 2) : read(28, 2);
    // Rows are filled up to 4 bytes: 5 pixels of 24 bits are 120 bits, (120 + 31) / 32 is 4, and
    // so a row takes 16 bytes.
    return pixels + (width * bits + 31) / 32 * 4 * height <= file.size();
}

constexpr std::uint64_t kHeader = 6, kEntry = 16; // of an icon

bool IsWholeIcon(std::string_view file)
{
    auto const count = ReadLittleEndian(file, 4, 2);
    for (std::uint64_t i = 0; i < count; ++i) {
        auto const entry = kHeader + i * kEntry;
        auto const size = ReadLittleEndian(file, entry + 8, 4);
        // Each entry must have a size and end within the file. ReadLargest builds on this, as
        // substr throws if it is to start behind the end.
        if (size == 0 || ReadLittleEndian(file, entry + 12, 4) + size > file.size())
            return false;
    }
    return count > 0;
}

// The largest picture of an icon: a PNG, or an icon with nothing else. Gdk-pixbuf shows no other
// one beside a PNG.
std::string ReadLargest(std::string_view icon)
{
    std::uint64_t largest = kHeader;
    auto const getSide = [&](std::uint64_t entry) {
        // A side has one byte, in which 0 stands for 256.
        auto const side = ReadByte(icon, entry);
        return side > 0 ? side : 256;
    };
    auto const getBits = [&](std::uint64_t entry) { return ReadLittleEndian(icon, entry + 6, 2); };
    for (std::uint64_t i = 1; i < ReadLittleEndian(icon, 4, 2); ++i) {
        auto const entry = kHeader + i * kEntry;
        // The width decides first and then the bits per pixel, so 32 pixels with 32 bits win over
        // 32 with 8. Among equals the earlier entry stays.
        if (std::pair(getSide(entry), getBits(entry))
            > std::pair(getSide(largest), getBits(largest)))
            largest = entry;
    }
    auto const picture = icon.substr(
        ReadLittleEndian(icon, largest + 12, 4), ReadLittleEndian(icon, largest + 8, 4));
    if (IsPng(picture))
        return std::string(picture);
    // The new header counts one picture. Its entry is copied but for the offset, which becomes 22:
    // 6 bytes of header and 16 of entry.
    std::string single("\0\0\1\0\1\0"sv);
    single.append(icon.substr(largest, 12)).append("\x16\0\0\0"sv).append(picture);
    return single;
}

SurfacePtr DecodePng(std::string_view file)
{
    constexpr std::uint64_t kSize = 16; // is told there
    // Refuses huge pictures before any room is made for them. The product of two 32-bit numbers
    // fits into 64 bits.
    if (ReadBigEndian(file, kSize, 4) * ReadBigEndian(file, kSize + 4, 4) > kMostPixels)
        return nullptr;
    // Hands cairo the next bytes and shortens the view, so the file itself serves as the reading
    // position. A file that ends too early is an error.
    auto const read = [](void* rest, unsigned char* bytes, unsigned count) {
        auto& left = *static_cast<std::string_view*>(rest);
        if (count > left.size())
            return CAIRO_STATUS_READ_ERROR;
        left.copy(reinterpret_cast<char*>(bytes), count);
        left.remove_prefix(count);
        return CAIRO_STATUS_SUCCESS;
    };
    SurfacePtr const decoded(cairo_image_surface_create_from_png_stream(read, &file));
    // Cairo reports failure by a surface in an error state, not by null, hence the question for
    // its status.
    if (cairo_surface_status(decoded.get()) != CAIRO_STATUS_SUCCESS)
        return nullptr;
    // It may have another form and carries the file.
    SurfacePtr picture(cairo_image_surface_create(CAIRO_FORMAT_ARGB32,
        cairo_image_surface_get_width(decoded.get()),
        cairo_image_surface_get_height(decoded.get())));
    ContextPtr const context(cairo_create(picture.get()));
    cairo_set_source_surface(context.get(), decoded.get(), 0, 0);
    cairo_paint(context.get());
    return picture;
}

SurfacePtr DecodeJpeg(std::string_view file)
{
    static platform::PartFunction<decltype(DecodePhoto)> decode{
        "libplatform_photos.so", "DecodePhoto"};
    // If the library or its function cannot be had, the result is null, as for a picture that
    // cannot be decoded.
    return SurfacePtr(decode ? decode(file) : nullptr);
}

SurfacePtr DecodeOther(std::string_view file, char const* format)
{
    static platform::PartFunction<decltype(DecodeWithPixbuf)> decode{
        "libplatform_pictures.so", "DecodeWithPixbuf"};
    return SurfacePtr(decode ? decode(file, format) : nullptr);
}

SurfacePtr DecodeIcon(std::string_view file)
{
    // Holds the bytes of the chosen picture until it is decoded, as the decoders just get a view
    // of them.
    auto const largest = ReadLargest(file);
    return IsPng(largest) ? DecodePng(largest) : DecodeOther(largest, "ico");
}

// The first signature that fits wins. Several contain zero bytes, so they need literals that know
// their length. A null in the last place means that files of this format are decoded without a
// check.
constexpr PictureFormat kFormats[] = {
    {kPng, DecodePng, IsWholePng},
    {"\xFF\xD8\xFF"sv, DecodeJpeg, IsWholeJpeg},
    {"GIF8"sv, [](auto file) { return DecodeOther(file, "gif"); }, nullptr},
    {"BM"sv, [](auto file) { return DecodeOther(file, "bmp"); }, IsWholeBmp},
    {"II*\0"sv, [](auto file) { return DecodeOther(file, "tiff"); }, nullptr},
    {"MM\0*"sv, [](auto file) { return DecodeOther(file, "tiff"); }, nullptr},
    {"\0\0\1\0"sv, DecodeIcon, IsWholeIcon},
};

} // namespace

PictureFormat const* FindPictureFormat(std::string_view file)
{
    for (auto const& format : kFormats) {
        // A file shorter than the signature gives a shorter piece and so does not match. The
        // pointer returned leads into the fixed table and needs no release.
        if (file.substr(0, format.signature.size()) == format.signature)
            return &format;
    }
    return nullptr;
}

SurfacePtr DecodePicture(std::string_view file)
{
    auto const* const format = FindPictureFormat(file);
    // The check must come before decoding, since ReadLargest takes the icon's offsets as already
    // examined.
    bool const isWhole = format && (!format->isWhole || format->isWhole(file));
    return isWhole ? format->decode(file) : nullptr;
}

std::string EncodePng(cairo_surface_t* picture)
{
    std::string file;
    // Cairo calls this repeatedly with pieces of the file. The count is passed along because the
    // bytes may contain zeros.
    auto const write = [](void* target, unsigned char const* bytes, unsigned count) {
        static_cast<std::string*>(target)->append(reinterpret_cast<char const*>(bytes), count);
        return CAIRO_STATUS_SUCCESS;
    };
    cairo_surface_write_to_png_stream(picture, write, &file);
    return file;
}

} // namespace Gdiplus
