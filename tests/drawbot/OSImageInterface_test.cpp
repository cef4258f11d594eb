/*
 * Checks how pictures are decoded from memory and from files, and how the memory stream reads and
 * seeks. Bytes that are no picture, whether empty, cut short or far too large, must end in the
 * same code, 28. The stream test stands by itself and needs no supplier.
 */
#include "support/Picture.h"
#include "support/RaisedCode.h"
#include "support/TemporaryFolder.h"
#include "zylcore/files/File.h"
#include "zylui/drawbot/IMemoryStream.h"

#include <cstring>
#include <fstream>

namespace zylui::drawbot {
namespace {

// A picture of 2 x 1 pixels, red and transparent.
constexpr unsigned char kPNG[] = {0x89, 0x50, 0x4E, 0x47, 0x0D, 0x0A, 0x1A, 0x0A, 0x00, 0x00, 0x00,
    0x0D, 0x49, 0x48, 0x44, 0x52, 0x00, 0x00, 0x00, 0x02, 0x00, 0x00, 0x00, 0x01, 0x08, 0x06, 0x00,
    0x00, 0x00, 0xF4, 0x22, 0x7F, 0x8A, 0x00, 0x00, 0x00, 0x0F, 0x49, 0x44, 0x41, 0x54, 0x78, 0xDA,
    0x63, 0xF8, 0xCF, 0xC0, 0x00, 0x44, 0x0C, 0x0C, 0x00, 0x0C, 0xFC, 0x01, 0xFF, 0xE5, 0x86, 0xA8,
    0xD2, 0x00, 0x00, 0x00, 0x00, 0x49, 0x45, 0x4E, 0x44, 0xAE, 0x42, 0x60, 0x82};

using OSImageInterfaceTest = PictureTest;

TEST_F(OSImageInterfaceTest, DecodesPicturesAndRefusesOtherBytes)
{
    Picture picture(supplier.get(), 3, 1);
    FileImageP image(supplier.get(), kImageFilePNG, kPNG, sizeof kPNG);
    picture->DrawImage(image, {0, 0}, 1);
    EXPECT_EQ(picture.AsText(), "r..\n");
    image->SetScaleRatio(2);
    // The size is told in units, so two pixels at a ratio of 2 are one.
    EXPECT_EQ(image->GetWidth(), 1);

    auto const decode = [&](void const* data, std::size_t size) {
        return RaisedCode([&] {
            FileImageP(
                supplier.get(), kImageFilePNG, static_cast<unsigned char const*>(data), size);
        });
    };
    EXPECT_EQ(decode(nullptr, 5), 28);
    EXPECT_EQ(decode(kPNG, 0), 28);
    EXPECT_EQ(decode("no picture", 10), 28);
    EXPECT_EQ(decode(kPNG, sizeof kPNG / 2), 28);

    // The width says 2 to the 30th.
    auto liar = std::vector<unsigned char>(kPNG, kPNG + sizeof kPNG);
    // The big-endian width of a PNG starts at byte 16, behind the signature (8), a length (4) and
    // a chunk name (4), so this changes its top byte.
    liar[16] = 0x40;
    EXPECT_EQ(decode(liar.data(), liar.size()), 28);
}

TEST_F(OSImageInterfaceTest, FilesThatAreNoPicturesAreNotReadToTheirEnd)
{
    TemporaryFolder const folder;
    auto const load = [&] {
        boost::intrusive_ptr<ImageInterface> const image(
            supplier->NewImageFromFile(zylcore::filesupport::File(folder / L"a")));
    };
    // The temporary stream closes the file at the end of the statement, so it is complete before
    // it is loaded.
    std::ofstream(folder.path / "a", std::ios::binary)
        .write(reinterpret_cast<char const*>(kPNG), sizeof kPNG);
    EXPECT_EQ(RaisedCode(load), 0);

    std::ofstream(folder.path / "a") << "a film";
    // The first size is one more than a signed 32-bit number holds, and the second is a terabyte,
    // which could not be read into memory before being refused.
    for (auto const size : {std::uintmax_t{1} << 31, std::uintmax_t{1} << 40}) {
        std::filesystem::resize_file(folder.path / "a", size);
        EXPECT_EQ(RaisedCode(load), 28) << size;
    }
}

TEST(IMemoryStream, ReadsToItsEndFromWhereverItStands)
{
    IMemoryStream stream(reinterpret_cast<unsigned char const*>("0123456789"), 10);
    // The rows build on each other, as the stream keeps its position. The first read ends at 3,
    // one onward is 4, and two bytes from there are "45".
    struct {
        char const* name;
        LONGLONG offset;
        DWORD origin;
        ULONG count;
        HRESULT result;
        char const* read;
    } const cases[] = {
        {"from the start", 0, STREAM_SEEK_SET, 3, S_OK, "012"},
        {"onward", 1, STREAM_SEEK_CUR, 2, S_OK, "45"},
        {"past the end", -4, STREAM_SEEK_END, 8, S_OK, "6789"},
        {"at the end", 0, STREAM_SEEK_CUR, 8, S_FALSE, ""},
        {"nothing", 0, STREAM_SEEK_SET, 0, S_FALSE, ""},
        {"before the start", -1, STREAM_SEEK_SET, 8, S_FALSE, ""},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        LARGE_INTEGER offset;
        offset.QuadPart = c.offset;
        // Seeking before the start succeeds as well; it is the read after it that finds nothing.
        EXPECT_EQ(stream.Seek(offset, c.origin, nullptr), S_OK);
        char buffer[16];
        // The 99 shows that Read sets the count even when it returns S_FALSE.
        ULONG read = 99;
        EXPECT_EQ(stream.Read(buffer, c.count, &read), c.result);
        EXPECT_EQ(std::string(buffer, read), c.read);
    }
    EXPECT_EQ(stream.Read(nullptr, 1, nullptr), E_POINTER);

    void* object = nullptr;
    EXPECT_EQ(stream.QueryInterface(IID_ISequentialStream, &object), S_OK);
    EXPECT_EQ(object, &stream);
    EXPECT_EQ(stream.QueryInterface(GUID_NULL, &object), E_NOINTERFACE);
}

} // namespace
} // namespace zylui::drawbot
