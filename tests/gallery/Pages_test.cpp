/*
 * Has the gallery program paint each of its pages into a file and compares that with a stored
 * picture, once in the light and once in the dark look. The program itself names the pages, and
 * several copies of it paint at the same time while the test compares the results in order. Small
 * differences are let pass, larger ones are marked in a picture that is written beside the new
 * one.
 */
#include "support/PictureFile.h"
#include "support/Program.h"
#include "support/TemporaryFolder.h"
#include "zylui/platform/testing/testdesk.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <deque>
#include <memory>

namespace {

constexpr int kWidth = 760;
constexpr int kHeight = 560;
// Without the window's frame and the list of pages, which grows with each new one
constexpr RECT kPage = {146, 30, kWidth - 8, kHeight - 8};

// The test counts the pixels with kDifferent, so nothing else may be drawn in that colour.
constexpr std::uint32_t kSame = 0xFFFFFFFF;
constexpr std::uint32_t kDifferent = 0xFFFF0000;

// Marks the squares of the page in which more differs than the edges of letters, which each release
// draws a little otherwise.
platform::Screenshot MarkDifferences(Canvas const& one, Canvas const& other)
{
    constexpr int kCell = 4; // a square has four of them, and shares them with others
    // Two pixels that differ by the full 255 make 510 and mark the square; a single one never can.
    constexpr int kMostDifference = 450; // of all its pixels together, each up to 255
    constexpr int kRows = kHeight / kCell, kColumns = kWidth / kCell;

    int cells[kRows][kColumns] = {};
    for (int y = kPage.top; y < kPage.bottom; ++y) {
        for (int x = kPage.left; x < kPage.right; ++x) {
            auto const a = one.At(x, y), b = other.At(x, y);
            int most = 0;
            // Takes the channel that differs most, from the lower three bytes. For 0x102030 and
            // 0x10A030 that is 0xA0 - 0x20 = 128. The highest byte is not compared.
            for (int shift = 0; a != b && shift < 24; shift += 8)
                most = std::max(most, std::abs(int(a >> shift & 0xFF) - int(b >> shift & 0xFF)));
            cells[y / kCell][x / kCell] += most;
        }
    }
    platform::Screenshot marked{kWidth, kHeight, std::vector(kWidth * kHeight, kSame)};
    for (int row = 1; row < kRows; ++row) {
        for (int column = 1; column < kColumns; ++column) {
            int const difference = cells[row - 1][column - 1] + cells[row - 1][column]
                + cells[row][column - 1] + cells[row][column];
            for (int y = -kCell; difference > kMostDifference && y < kCell; ++y)
                std::fill_n(&marked.pixels[(row * kCell + y) * kWidth + (column - 1) * kCell],
                    2 * kCell, kDifferent);
        }
    }
    return marked;
}

std::vector<std::string> GetPages()
{
    std::unique_ptr<FILE, int (*)(FILE*)> const list(
        popen((Quote(GetHost("gallery")) + " --pages").c_str(), "r"), pclose);
    std::vector<std::string> pages;
    // Room for a name of 98 characters, the line's end and the closing zero. A longer one would be
    // read as two pages and lose a character.
    char line[100];
    while (std::fgets(line, sizeof line, list.get()))
        pages.emplace_back(line, std::strlen(line) - 1); // without the line's end
    return pages;
}

class GalleryTest : public testing::TestWithParam<char const*> { };

// The stored pictures were looked at. After a change that is meant, look at the new ones and store
// them with tests/gallery/renew.
TEST_P(GalleryTest, PagesLookAsTheyDid)
{
    // Relative to the working folder, hence the hint below.
    fs::path const stored = "gallery/pages";
    ASSERT_TRUE(fs::exists(stored)) << "Run it by ctest, or in the folder tests.";
    fs::path const painted = GetHost("pages");
    fs::create_directory(painted);
    // Absolute, so that it doesn't depend on the folder in which the painter reads it.
    std::string const fonts = fs::absolute("gallery/fonts/fonts.conf");

    std::string const end = std::string("-") + GetParam() + ".png";
    auto const pages = GetPages();
    constexpr std::size_t kAtATime = 4;
    // painters[i] paints pages[i]. A deque leaves its elements where they are when one is added at
    // the end, so running programs are not moved.
    std::deque<Program> painters;
    for (std::size_t i = 0; i < pages.size(); ++i) {
        // Keeps up to four ahead: the first round starts pages 0 to 3, the next one page 4, and
        // near the end the number of pages is the limit.
        while (painters.size() < std::min(i + kAtATime, pages.size())) {
            std::string const& next = pages[painters.size()];
            painters.emplace_back(std::vector<std::string>{"env", "FONTCONFIG_FILE=" + fonts,
                GetHost("gallery"), "--picture", painted / (next + end), next, "1", GetParam()});
        }
        std::string const name = pages[i] + end;
        fs::path const file = painted / name;
        // Without a picture there is nothing to compare, so this ends the test, while a page that
        // is not stored yet lets it go on.
        ASSERT_TRUE(painters[i].Succeeds()) << name;
        EXPECT_TRUE(fs::exists(stored / name)) << "Store the new page with tests/gallery/renew.";
        Canvas before(kWidth, kHeight), now(kWidth, kHeight);
        DrawFile(before, stored / name);
        DrawFile(now, file);
        auto const marked = MarkDifferences(before, now);
        fs::path const difference = painted / ("difference-" + name);
        // Written even if nothing is marked, so one from an earlier run is replaced.
        marked.SavePng(difference);
        EXPECT_EQ(std::count(marked.pixels.begin(), marked.pixels.end(), kDifferent), 0)
            << file << " differs from tests/" << (stored / name).string() << ", see " << difference
            << ". If it is right, store it with tests/gallery/renew.";
    }
    // Finds stored pictures whose page is gone. Only names with this look's ending, such as
    // "-light.png", are counted, as both looks share the folder.
    EXPECT_EQ(
        pages.size(), std::count_if(fs::directory_iterator(stored), {}, [&](fs::path const& file) {
            std::string const name = file.filename();
            return name.size() > end.size() && name.substr(name.size() - end.size()) == end;
        }));
}
INSTANTIATE_TEST_SUITE_P(, GalleryTest, testing::Values("light", "dark"));

TEST(GalleryStartTest, NeedsNoFolderForTemporaryFiles)
{
    TemporaryFolder const folder;
    // The picture goes to a folder that exists, so that just the temporary files lack theirs.
    Program gallery({"env", "TMPDIR=/missing", GetHost("gallery"), "--picture",
        folder.path / "page.png", "Buttons"});
    EXPECT_TRUE(gallery.Succeeds());
}

} // namespace
