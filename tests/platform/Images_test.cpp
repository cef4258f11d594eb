/*
 * Checks how pictures are decoded, drawn, scaled and written to through Bitmap and Graphics.
 * Sample files are spelled out as bytes or built by small helpers, wrapped in a memory stream and
 * handed to a Bitmap, whose status tells whether the decoder accepted them. What was read is drawn
 * on a white Canvas and compared as ARGB numbers, row after row, or as text with one character for
 * each pixel. Other tests let a Graphics draw into a Bitmap, and where they compare the raw bytes
 * behind it, they flush first. The fixture is made anew for each test, so no drawing carries over.
 */
#include "support/Canvas.h"
#include "support/Jpeg.h"
#include "zylui/drawbot/IMemoryStream.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <array>
#include <cstring>

namespace Gdiplus {
namespace {

using namespace std::string_literals;
using testing::ElementsAre;
using zylui::drawbot::IMemoryStream;

// An opaque red pixel and a blue one of alpha 128.
constexpr BYTE kPng[] = {0x89, 0x50, 0x4E, 0x47, 0x0D, 0x0A, 0x1A, 0x0A, 0x00, 0x00, 0x00, 0x0D,
    0x49, 0x48, 0x44, 0x52, 0x00, 0x00, 0x00, 0x02, 0x00, 0x00, 0x00, 0x01, 0x08, 0x06, 0x00, 0x00,
    0x00, 0xF4, 0x22, 0x7F, 0x8A, 0x00, 0x00, 0x00, 0x0E, 0x49, 0x44, 0x41, 0x54, 0x78, 0xDA, 0x63,
    0xF8, 0xCF, 0xC0, 0x00, 0x42, 0x0D, 0x00, 0x0F, 0x7A, 0x03, 0x7E, 0x6A, 0x81, 0x31, 0xE1, 0x00,
    0x00, 0x00, 0x00, 0x49, 0x45, 0x4E, 0x44, 0xAE, 0x42, 0x60, 0x82};

class ImagesTest : public testing::Test {
protected:
    static Status Decode(std::string const& file)
    {
        IMemoryStream stream(reinterpret_cast<BYTE const*>(file.data()), file.size());
        return Bitmap(&stream).GetLastStatus();
    }

    // Black, and without the size of its pixels, which may be left out
    static std::string MakeBmp(int width, int height, int bits)
    {
        // One bit per pixel needs a palette of two colours with 4 bytes each, hence 8. The palette
        // is taken from the zeros after the header, so both colours are black.
        int const colours = bits == 1 ? 8 : 0;
        // Thirteen numbers of 4 bytes and the letters BM make up the 54 bytes of both BMP headers.
        // The seventh number packs two 16-bit fields: the count of planes, 1, in the lower half,
        // which comes first in little-endian memory, and the bits per pixel above it.
        int const header[] = {
            0, 0, 54 + colours, 40, width, height, bits << 16 | 1, 0, 0, 0, 0, 0, 0};
        // BMP rows are padded to a multiple of 4 bytes: 2 pixels of 24 bits are 48 bits, (48 + 31)
        // / 32 gives 2, so a row takes 8 bytes instead of 6.
        auto const size = std::size_t(colours) + std::size_t((width * bits + 31) / 32) * 4 * height;
        return "BM" + std::string(reinterpret_cast<char const*>(header), sizeof header)
            + std::string(size, '\0');
    }

    // One pixel of 1 or 2: with colours that are multiplied by alpha, or straight ones
    static std::string MakeTiff(char alphaKind, ARGB pixel)
    {
        // The length is passed because the literal contains zero bytes. The header says that the
        // directory starts at byte 8, and the last two bytes announce 11 entries, a number that
        // has to match the list below.
        std::string file("II*\0\x08\0\0\0\x0B\0", 10);
        auto const add = [&](unsigned value, int size) {
            file.append(reinterpret_cast<char const*>(&value), std::size_t(size));
        };
        // The directory ends at 10 + 11 * 12 + 4 = 146, where four 16-bit depths follow, and the
        // pixel comes 8 bytes later at 154. Another entry in the list would move both by 12.
        constexpr unsigned kBits = 146, kPixel = 154; // lie there
        // TIFF wants its tags in ascending order. A value that fits into 4 bytes stands in the
        // entry itself; the four depths of tag 258 take 8 bytes, so that entry holds their offset
        // instead.
        for (auto const [tag, count, value] :
            std::initializer_list<std::array<unsigned, 3>>{{256, 1, 1}, {257, 1, 1},
                {258, 4, kBits}, {259, 1, 1}, {262, 1, 2}, {273, 1, kPixel}, {277, 1, 4},
                {278, 1, 1}, {279, 1, 4}, {284, 1, 1}, {338, 1, unsigned(alphaKind)}}) {
            add(tag, 2);
            add(3, 2); // a number of 16 bits
            add(count, 4);
            add(value, 4);
        }
        add(0, 4);
        for (int channel = 0; channel < 4; ++channel)
            add(8, 2);
        // An ARGB number lies in memory as blue, green, red, alpha, while the file wants red
        // first, so red and blue trade places: 0x80FF0000 becomes 0x800000FF, stored as FF 00 00
        // 80.
        add((pixel & 0xFF00FF00) | (pixel & 0xFF) << 16 | (pixel >> 16 & 0xFF), 4);
        return file;
    }

    Canvas canvas{4, 2}; // starts drawing
    SolidBrush const black{0xFF000000};
};

TEST_F(ImagesTest, DecodesPicturesAndRefusesTheRest)
{
    IMemoryStream stream(kPng, sizeof kPng);
    Bitmap picture(&stream);
    ASSERT_EQ(picture.GetLastStatus(), Ok);
    EXPECT_EQ(picture.GetWidth(), 2u);
    EXPECT_EQ(picture.GetHeight(), 1u);
    canvas->DrawImage(&picture, 1, 1);
    // Index 5 is x 1 in row 1 of a canvas 4 wide. The blue pixel of alpha 128 lets 127 of the
    // white through, so red and green become 0x7F and blue stays full.
    EXPECT_THAT(
        canvas.GetPixels(), ElementsAre(-1u, -1u, -1u, -1u, -1u, 0xFFFF0000, 0xFF7F7FFF, -1u));

    EXPECT_EQ(Decode("no picture"), UnknownImageFormat);
    EXPECT_EQ(Decode("<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'/>"s),
        UnknownImageFormat); // may ask for work without end
    // All rows of this file are present, 1028 bytes for each of 8200, so it is refused for its
    // dimensions and not for being cut short.
    EXPECT_NE(Decode(MakeBmp(8200, 8200, 1)), Ok); // a few bytes may ask for gigabytes
}

TEST_F(ImagesTest, ShowsTheLargestPictureOfAnIcon)
{
    // A small one of few colours, and a PNG as large as an icon can be
    auto const file = "\0\0\1\0\2\0\1\1\0\0\1\0\x20\0\x30\0\0\0\x26\0\0\0"
                      "\0\0\0\0\1\0\x20\0\x47\0\0\0\x56\0\0\0"
                      "\x28\0\0\0\1\0\0\0\2\0\0\0\1\0\x20\0"s
        + std::string(24 + 8, '\0') + std::string(reinterpret_cast<char const*>(kPng), sizeof kPng);
    // The directory above spells out the length of the PNG, so a change to kPng has to be made
    // there as well.
    static_assert(sizeof kPng == 0x47);
    IMemoryStream stream(reinterpret_cast<BYTE const*>(file.data()), file.size());
    Bitmap picture(&stream);
    canvas->DrawImage(&picture, 1, 1);
    // The small picture consists of zeros and can't yield red, so red proves that the PNG was
    // chosen although it comes second.
    EXPECT_EQ(canvas.GetPixels()[5], 0xFFFF0000);
}

TEST_F(ImagesTest, ColoursAreMultipliedByAlphaOnce)
{
    // Both files describe the same half-transparent red, in tag 338 as multiplied (1) or straight
    // (2). Over white, red gives 128 + 127 = 255 and the others 127. Multiplying the first file
    // again would leave red at 64 + 127 = 191.
    for (auto const& file : {MakeTiff(1, 0x80800000), MakeTiff(2, 0x80FF0000)}) {
        IMemoryStream stream(reinterpret_cast<BYTE const*>(file.data()), file.size());
        Bitmap picture(&stream);
        Canvas target(1, 1);
        target->DrawImage(&picture, 0, 0);
        EXPECT_THAT(target.GetPixels(), ElementsAre(0xFFFF7F7F));
    }
}

TEST_F(ImagesTest, PhotosHaveTheirColours)
{
    struct {
        char const* name;
        std::vector<int> stored;
        // The second case is luma and two colour differences around 128: red is 64 + 1.402 * 64 =
        // 154 (0x9A), and blue falls below zero and is clamped to 0. In the third, each of the
        // first three numbers is multiplied by the last and divided by 255: 64 * 192 / 255 gives
        // 48 (0x30), and 1 * 192 / 255 stays below 1 and ends as 0.
        ARGB shown;
    } const cases[] = {{"grey", {192}, 0xFFC0C0C0}, {"for screens", {64, 64, 192}, 0xFF9A2800},
        {"for print", {255, 64, 1, 192}, 0xFFC03000}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const file = MakeJpeg(c.stored);
        IMemoryStream stream(reinterpret_cast<BYTE const*>(file.data()), file.size());
        Bitmap photo(&stream);
        Canvas target(1, 1);
        target->DrawImage(&photo, 0, 0);
        EXPECT_THAT(target.GetPixels(), ElementsAre(c.shown));
    }
}

TEST_F(ImagesTest, RefusesFilesThatBreakOff)
{
    auto const png = std::string(reinterpret_cast<char const*>(kPng), sizeof kPng);
    struct {
        char const* name;
        std::string file;
        // For the GIF this is the closing semicolon, which comes after the last of the pixel data.
        std::size_t spare = 0; // bytes at its end without which all of the picture is there
    } const cases[] = {
        {"PNG", png},
        // Its first rows already cover all of it.
        {"interlaced PNG",
            "\x89PNG\r\n\x1A\n\0\0\0\x0DIHDR\0\0\0\x08\0\0\0\x08\x08\0\0\0\x01\x96\x63\xD1\xC1"
            "\0\0\0\x5AIDAT\x78\x01\x01\x4F\0\xB0\xFF"s
                + std::string(79, '\0')
                + "\0\x4F\0\x01\x97\x0E\x6C\x85\0\0\0\0IEND\xAE\x42\x60\x82"s},
        {"JPEG", MakeJpeg()},
        {"GIF whose frame covers one row of two",
            "GIF89a\x02\0\x02\0\x80\0\0\0\0\0\xFF\0\0"
            "\x2C\0\0\0\0\x02\0\x01\0\0\x02\x02\x4C\x0A\0;"s,
            1},
        {"BMP", MakeBmp(2, 2, 24)},
        {"ICO",
            "\0\0\1\0\1\0\x01\x01\0\0\1\0\x20\0\x30\0\0\0\x16\0\0\0"
            "\x28\0\0\0\1\0\0\0\2\0\0\0\1\0\x20\0"s
                + std::string(24 + 8, '\0')},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(Decode(c.file), Ok);
        EXPECT_EQ(Decode(c.file + "more"), Ok);
        // The step grows with the size, so short files are tried byte by byte and longer ones in
        // strides. The strides may jump over the last length, which is why the cut by a single
        // needed byte is checked separately below.
        for (std::size_t size = 0; size < c.file.size() - c.spare; size += 1 + size / 8)
            EXPECT_NE(Decode(c.file.substr(0, size)), Ok) << size;
        EXPECT_NE(Decode(c.file.substr(0, c.file.size() - c.spare - 1)), Ok);
    }
}

TEST_F(ImagesTest, ReadsAndWritesTheCallersMemory)
{
    struct {
        char const* name;
        PixelFormat format;
        int pixelSize;
        std::vector<BYTE> bytes; // two pixels
        ARGB first, second; // on white
        // In the alpha case the untouched first pixel has to keep 1, 2, 3 under an alpha of 0.
        // Converting the whole picture to multiplied colours and back would turn them into zeros.
        std::vector<BYTE> blackened; // the second
    } const cases[] = {
        {"24 bits", PixelFormat24bppRGB, 3, {10, 20, 30, 40, 50, 60}, 0xFF1E140A, 0xFF3C3228,
            {10, 20, 30, 0, 0, 0}},
        {"fourth byte unused", PixelFormat32bppRGB, 4, {10, 20, 30, 0, 40, 50, 60, 7}, 0xFF1E140A,
            0xFF3C3228, {10, 20, 30, 0, 0, 0, 0, 255}},
        {"alpha", PixelFormat32bppARGB, 4, {1, 2, 3, 0, 0, 0, 255, 128}, 0xFFFFFFFF, 0xFFFF7F7F,
            {1, 2, 3, 0, 0, 0, 0, 255}},
        {"multiplied by alpha", PixelFormat32bppPARGB, 4, {0, 0, 0, 0, 0, 0, 128, 128}, 0xFFFFFFFF,
            0xFFFF7F7F, {0, 0, 0, 0, 0, 0, 0, 255}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        std::vector<BYTE> bytes(2 * c.pixelSize);
        Bitmap picture(2, 1, 2 * c.pixelSize, c.format, bytes.data());
        ASSERT_EQ(picture.GetLastStatus(), Ok);
        // The picture was made over zeros and is filled only now, so it has to read this memory
        // when drawn and not when constructed. Both vectors have the same size, so the assignment
        // reuses the storage that the picture points to; swapping or moving would not.
        bytes = c.bytes;

        Canvas target(2, 1);
        target->DrawImage(&picture, 0, 0);
        EXPECT_THAT(target.GetPixels(), ElementsAre(c.first, c.second));

        Graphics onPicture(&picture);
        onPicture.FillRectangle(&black, {1, 0, 1, 1});
        // Drawing may still be pending until this call, so the bytes can't be compared earlier.
        onPicture.Flush();
        EXPECT_EQ(bytes, c.blackened);
    }

    BYTE byte = 0;
    // Two pixels of 4 bytes need 8 bytes a row, one more than given. Only a single byte stands
    // behind the pointer, so the refusal has to come before any pixel is touched.
    EXPECT_NE(Bitmap(2, 1, 7, PixelFormat32bppARGB, &byte).GetLastStatus(), Ok); // rows too short
    EXPECT_NE(Bitmap(0, 1, PixelFormat32bppARGB).GetLastStatus(), Ok);
    // This asks for 2^42 bytes, which would wrap to 0 in 32-bit arithmetic and look harmless.
    EXPECT_NE(Bitmap(1 << 20, 1 << 20, PixelFormat32bppARGB).GetLastStatus(), Ok);
}

TEST_F(ImagesTest, BecomesABitmapMultipliedByAlpha)
{
    IMemoryStream stream(kPng, sizeof kPng);
    Bitmap picture(&stream);
    HBITMAP handle = nullptr;
    ASSERT_EQ(picture.GetHBITMAP(Color(0, 0, 0, 0), &handle), Ok);
    ARGB pixels[2] = {};
    BITMAPINFO info{};
    // The negative height asks for rows from top to bottom, and 32 bits make each pixel one ARGB
    // number.
    info.bmiHeader = {sizeof(BITMAPINFOHEADER), 2, -1, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    GetDIBits(nullptr, handle, 0, 1, pixels, &info, DIB_RGB_COLORS);
    // Blue comes out as 255 * 128 / 255 = 0x80, already multiplied by its alpha.
    EXPECT_THAT(pixels, ElementsAre(0xFFFF0000, 0x80000080));
    // The handle belongs to the caller, independently of the Bitmap it came from.
    DeleteObject(handle);
}

// A picture that is still being drawn on shows what is on it.
TEST_F(ImagesTest, ShowsDrawingsBeforeTheyAreFlushed)
{
    std::vector<ARGB> memory(2, 0xFFFFFFFF);
    Bitmap picture(2, 1, 8, PixelFormat32bppARGB, reinterpret_cast<BYTE*>(memory.data()));
    Graphics onPicture(&picture);
    onPicture.FillRectangle(&black, {0, 0, 1, 1});
    // The Graphics is still alive and was not flushed, so drawing the picture has to bring in its
    // pending work.
    canvas->DrawImage(&picture, 0, 0);
    EXPECT_EQ(canvas.GetText(), "\n#...\n....");
}

TEST_F(ImagesTest, MovesWithinItself)
{
    for (REAL const width : {4.f, 8.f}) { // as it is, and stretched
        Bitmap picture(4, 2, PixelFormat32bppPARGB);
        Graphics onPicture(&picture);
        onPicture.FillRectangle(&black, {0, 0, 1, 1});
        onPicture.SetCompositingMode(CompositingModeSourceCopy);
        // Source and target are the same pixels. The black one at 0, 0 lands at 1, 1; at width 8
        // each source pixel is two wide, so it covers x 1 and 2, and the rest is cut off at the
        // edge.
        onPicture.DrawImage(&picture, {1, 1, width, 2}, 0, 0, 4, 2, UnitPixel, nullptr);
        Canvas target(4, 2);
        target->DrawImage(&picture, 0, 0);
        EXPECT_EQ(target.GetText(), width == 4 ? "\n#...\n.#.." : "\n#...\n.##.");
    }
}

TEST_F(ImagesTest, PlacesScalesAndFades)
{
    // The left pixel becomes black and the right one stays transparent. The inner block ends the
    // Graphics before the picture is used.
    Bitmap picture(2, 1);
    {
        Graphics onPicture(&picture);
        onPicture.FillRectangle(&black, {0, 0, 1, 1});
    }
    ImageAttributes faded;
    // The fourth row scales alpha by 0.5 and the others leave the colours alone, so black on white
    // reads as 5.
    ColorMatrix matrix{{{1}, {0, 1}, {0, 0, 1}, {0, 0, 0, 0.5f}, {0, 0, 0, 0, 1}}};
    ASSERT_EQ(faded.SetColorMatrix(&matrix), Ok);

    struct {
        char const* name;
        RectF target;
        ImageAttributes const* attributes;
        CompositingMode mode;
        char const* picture;
    } const cases[] = {
        {"in place", {1, 1, 2, 1}, nullptr, CompositingModeSourceOver, "\n....\n.#.."},
        {"between pixels", {0.6f, 0.4f, 2, 1}, nullptr, CompositingModeSourceOver, "\n.#..\n...."},
        {"larger", {0, 0, 4, 2}, nullptr, CompositingModeSourceOver, "\n##..\n##.."},
        {"faded", {1, 1, 2, 1}, &faded, CompositingModeSourceOver, "\n....\n.5.."},
        {"faded and larger", {0, 0, 4, 2}, &faded, CompositingModeSourceOver, "\n55..\n55.."},
        {"with its transparency", {1, 0, 2, 1}, nullptr, CompositingModeSourceCopy, "\n.##.\n...."},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Canvas target(4, 2);
        target->SetInterpolationMode(InterpolationModeNearestNeighbor);
        target->SetCompositingMode(c.mode);
        EXPECT_EQ(target->DrawImage(&picture, c.target, 0, 0, 2, 1, UnitPixel, c.attributes), Ok);
        EXPECT_EQ(target.GetText(), c.picture);
    }
}

// A window paints no more than what has changed, and nobody shall see where that began.
TEST_F(ImagesTest, PartsOfAScaledPictureMatchTheWhole)
{
    constexpr int kSize = 20, kWide = 32;

    Bitmap picture(kSize, kSize);
    {
        Graphics onPicture(&picture);
        // Squares leave 0, 1, 2 or 4 when divided by 7, so five of seven pixels are black. As 20
        // is no multiple of 7, the pattern shifts from row to row and misplaced samples show up.
        for (int i = 0; i < kSize * kSize; ++i)
            if (i * i % 7 < 3)
                onPicture.FillRectangle(&black, {REAL(i % kSize), REAL(i / kSize), 1, 1});
    }
    for (auto const mode : {InterpolationModeNearestNeighbor, InterpolationModeLowQuality,
             InterpolationModeHighQuality}) {
        SCOPED_TRACE(mode);
        Canvas whole(kWide, kWide), parts(kWide, kWide);
        auto const draw = [&](Canvas& target) {
            target->SetInterpolationMode(mode);
            // Going from 20 to 25 pixels is a factor of 1.25, so source edges fall inside target
            // pixels, where a sampling position that depended on the clip would show.
            EXPECT_EQ(
                target->DrawImage(&picture, {3, 3, 25, 25}, 0, 0, kSize, kSize, UnitPixel), Ok);
        };
        draw(whole);
        for (int x = 0; x < kWide; x += 5) {
            // Each clip replaces the one before. The strips touch without overlapping, since a
            // half-covered pixel painted twice would come out darker; the last one reaches past
            // the edge, from 30 to 35.
            parts->SetClip(Rect{x, 0, 5, kWide});
            draw(parts);
        }
        EXPECT_EQ(parts.GetPixels(), whole.GetPixels());
    }
}

} // namespace
} // namespace Gdiplus
