/*
 * Draws the icons of files, folders and drives onto a 48 by 48 picture and compares the pixels, so
 * two icons are the same when they look the same. The tests check that the kinds differ at several
 * sizes, that a path gets the icon of its kind, and that an icon without alpha is shown through
 * its mask.
 */
#include "zylui/resources/FileIcons.h"

#include "support/Picture.h"
#include "support/TemporaryFolder.h"
#include "zylui/platform/testing/testdesk.h"

#include <set>

namespace zylui::utility {
namespace {

using drawbot::BufferImageP;

class FileIconsTest : public ::testing::Test {
protected:
    std::vector<unsigned> Draw(BufferImageP const& icon)
    {
        drawbot::Picture picture(supplier.get(), 48, 48);
        picture->DrawImage(icon, {0, 0}, 1);
        picture->Flush();
        return picture.pixels;
    }

    // Declared before the supplier, so GDI+ starts before the supplier is made and shuts down
    // after it is released.
    StartupShutdownGdiPlus const gdiplus;
    boost::intrusive_ptr<drawbot::SupplierInterface> supplier{drawbot::NewOSSupplier()};
};

TEST_F(FileIconsTest, EveryKindHasItsOwnInAnySize)
{
    for (int const size : {16, 20, 32, 48}) {
        std::set<std::vector<unsigned>> looks = {
            Draw(GetGenericFileIcon(supplier.get(), size, size)),
            Draw(GetGenericFolderIcon(supplier.get(), size, size))};
        for (int type = kFixedDrive; type <= kMemoryDrive; ++type)
            looks.insert(Draw(
                GetGenericDriveIcon(supplier.get(), static_cast<DriveIconType>(type), size, size)));
        // File, folder and six drives make eight. A set drops duplicates, so two kinds that look
        // alike would give seven.
        EXPECT_EQ(looks.size(), 8u) << size;
        // All zeros is the picture with nothing drawn on it.
        EXPECT_FALSE(looks.count(std::vector<unsigned>(48 * 48)));
    }
    EXPECT_FALSE(GetGenericFolderIcon(supplier.get(), 0, 16).GetImpl());
    EXPECT_FALSE(GetGenericFolderIcon(nullptr, 16, 16).GetImpl());
}

TEST_F(FileIconsTest, PathsHaveTheIconOfTheirKind)
{
    using zylcore::filesupport::Dir;
    using zylcore::filesupport::File;
    auto const file = Draw(GetGenericFileIcon(supplier.get(), 16, 16));
    auto const folder = Draw(GetGenericFolderIcon(supplier.get(), 16, 16));
    EXPECT_EQ(Draw(GetFilesystemIcon(supplier.get(), File(L"missing.txt"), 16, 16)), file);
    EXPECT_EQ(Draw(GetFilesystemIcon(supplier.get(), Dir(L"missing"), 16, 16)), folder);
    // "/" exists and is a folder, which outweighs its being passed as a File. For the missing
    // paths above, the class decides.
    EXPECT_EQ(Draw(GetFilesystemIcon(supplier.get(), File(L"/"), 16, 16)), folder);

    TemporaryFolder const accented;
    EXPECT_EQ(Draw(GetFilesystemIcon(supplier.get(), File(accented.GetPath()), 16, 16)), folder);
}

// Three red pixels and one that the mask leaves out, none with alpha
TEST_F(FileIconsTest, OldIconsShowWhereTheirMaskAllows)
{
    platform::TestDesk desk;
    for (int const size : {2, 4}) {
        BITMAPINFO info = {};
        // The negative height puts the top row first, so the three pixels filled below are the top
        // row and the bottom left.
        info.bmiHeader = {sizeof info.bmiHeader, 2, -2, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
        void* bits = nullptr;
        // Rows take two bytes each. 0x40 sets the second bit of the second row, which masks the
        // bottom right pixel.
        BYTE const mask[] = {0x00, 0, 0x40, 0};
        ICONINFO icon = {TRUE, 0, 0, CreateBitmap(2, 2, 1, 1, mask),
            CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0)};
        std::fill_n(static_cast<DWORD*>(bits), 3, 0x00FF0000);
        desk.settings.fileIcon = CreateIconIndirect(&icon);
        DeleteObject(icon.hbmMask);
        DeleteObject(icon.hbmColor);

        auto const pixels =
            Draw(GetFilesystemIcon(supplier.get(), zylcore::filesupport::File(L"/"), size, size));
        EXPECT_EQ(pixels[0], 0xFFFF0000) << size;
        EXPECT_EQ(pixels[48 * (size - 1)], 0xFFFF0000) << size;
        EXPECT_EQ(pixels[48 * (size - 1) + size - 1], 0u) << size;
    }
}

} // namespace
} // namespace zylui::utility
