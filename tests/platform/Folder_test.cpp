/*
 * Checks the order and content of what ReadFolder lists, and which file names a FileType includes.
 * The listing tests fill a temporary folder with empty files and compare the names that come back,
 * one of them under several values of LC_ALL. The last test works on names alone and needs no
 * files.
 */
#include "platform/dialogs/folder.h"

#include "support/TemporaryFolder.h"

#include <cstdlib>
#include <fstream>

namespace platform {
namespace {

using ::testing::ElementsAre;

TEST(FolderTest, ListsFoldersFirstAndCountsAsPeopleDo)
{
    TemporaryFolder const folder;
    // .hidden is expected to be left out. The name "\xFF" is not valid UTF-8, but still has to be
    // listed, after all others.
    for (auto const* const name :
        {"take 10", "Take 2", "take 02", "take 1a", "take 1", "\xFF", "a", "B", ".hidden"})
        std::ofstream(folder.path / name);
    std::filesystem::create_directory(folder.path / "Zoo");
    // A link counts as what it leads to, so this one stands among the folders, while the next
    // leads nowhere and is listed as a file.
    std::filesystem::create_symlink("Zoo", folder.path / "link");
    std::filesystem::create_symlink("nowhere", folder.path / "lost");
    std::vector<std::string> names;
    auto const entries = ReadFolder(folder.path.string());
    ASSERT_TRUE(entries);
    for (auto const& entry : *entries)
        names.push_back(entry.name + (entry.isFolder ? "/" : ""));
    // Case is ignored and digits compare as numbers: 2 comes before 10, and 02 lies next to 2.
    EXPECT_THAT(names,
        ElementsAre("link/", "Zoo/", "a", "B", "lost", "take 1", "take 1a", "take 02", "Take 2",
            "take 10", "\xFF"));
    EXPECT_FALSE(ReadFolder((folder.path / "nowhere").string()));
}

TEST(FolderTest, SortsNamesAsReadersOfEachLanguageLookForThem)
{
    struct {
        char const* language;
        std::vector<std::string> sorted;
    } const cases[] = {
        {"C.UTF-8",
            {u8"e 9", u8"\u00c9 10", u8"Emil", u8"\u00c9mile", u8"\u0141\u00f3d\u017a", "Lublin",
                "Malbork", "Zoe", u8"\u0430\u0440\u0431\u0443\u0437",
                u8"\u042f\u0431\u043b\u043e\u043a\u043e"}},
        {"pl_PL.UTF-8", {"lody", "luk", u8"\u0142\u00f3d\u017a", "mak"}},
        {"sv_SE.UTF-8", {"orm", "zebra", u8"\u00e5l", u8"\u00f6rn"}},
        {"cs_CZ.UTF-8", {"cesta", "hora", "chata", "jezero"}},
    };
    // Copied into a string, because setenv may invalidate the pointer that getenv returned.
    std::string const before = std::getenv("LC_ALL") ? std::getenv("LC_ALL") : "";
    for (auto const& [language, sorted] : cases) {
        TemporaryFolder const folder;
        for (auto const& name : sorted)
            std::ofstream(folder.path / name);
        setenv("LC_ALL", language, 1);
        std::vector<std::string> names;
        auto const entries = ReadFolder(folder.path.string());
        for (auto const& entry : *entries)
            names.push_back(entry.name);
        EXPECT_EQ(names, sorted) << language;
    }
    setenv("LC_ALL", before.c_str(), 1);
}

TEST(FolderTest, ATypeIncludesFilesByTheirEnding)
{
    // Case does not matter, the dot is part of the ending, and *.* takes names without a dot too.
    // Empty patterns between semicolons match nothing.
    struct {
        wchar_t const* patterns;
        char const* file;
        bool isIncluded;
    } const cases[] = {
        {L"*.jpg", "IMG.JPG", true},
        {L"*.jpg", "jpg", false},
        {L"*.png;*.jpg", "a.b.jpg", true},
        {L"*.png;*.jpg", "a.jpeg", false},
        {L"*.*", "README", true},
        {L"*.png;*.*", "README", true},
        {L"*.png;;*.jpg;", "README", false},
        {L"*.png;**", "README", true},
    };
    for (auto const& [patterns, file, isIncluded] : cases)
        EXPECT_EQ(FileType(L"", patterns).Includes(file), isIncluded) << file;
}

} // namespace
} // namespace platform
