/*
 * Tests paths, files, folders and links against a real file system, in a temporary folder that
 * each test gets anew. Failures are expected as config::Error. Several tests set up links or
 * permissions with std::filesystem first and then check that the library changes only what it was
 * asked to, leaving link targets and existing content alone.
 */
#include "support/OrdinaryUser.h"
#include "support/TemporaryFolder.h"
#include "zylcore/errors/Error.h"
#include "zylcore/files/PlatformByteStream.h"
#include "zylui/platform/platform.h"

#include <gtest/gtest.h>

#include <fstream>

namespace zylcore::filesupport {
namespace {

class FilesTest : public testing::Test {
protected:
    // Sizes the string by Length first, so that one ReadBlock takes the whole file. Errors pass
    // through to the caller, which some tests rely on.
    UTF8String Read(UTF16String const& path)
    {
        IPlatformByteStream stream(File(path), 1);
        UTF8String content(stream.Length(), ' ');
        stream.ReadBlock(content.data(), content.size());
        return content;
    }

    TemporaryFolder folder;
};

TEST_F(FilesTest, PathsJoinWithOneSeparator)
{
    // All four combinations of a separator at the end of the start and at the front of the name
    // give the same path.
    for (auto const* const start : {L"/a/b", L"/a/b/"})
        for (auto const* const name : {L"c", L"/c"})
            EXPECT_EQ(BuildPathSpec(start, name), L"/a/b/c");
    // The root already ends with a separator, and an empty start must not turn a relative name
    // into an absolute one.
    EXPECT_EQ(BuildPathSpec(L"/", L"c"), L"/c");
    EXPECT_EQ(BuildPathSpec(L"", L"c"), L"c");
}

TEST_F(FilesTest, AFileIsReplacedAsAWholeOrNotAtAll)
{
    File const file(folder / L"\u00e4.txt");
    EXPECT_FALSE(file.Exists());
    ReplaceFile(file.FullPath(), "old");
    std::filesystem::permissions(folder.path / "\u00e4.txt", std::filesystem::perms::owner_read);
    EXPECT_TRUE(file.IsReadOnly());
    // Renaming another file over this one would need write access to the folder only, and that is
    // there. So the refusal must come from the state of the file itself.
    EXPECT_THROW(ReplaceFile(file.FullPath(), "new"), config::Error);
    EXPECT_EQ(Read(file.FullPath()), "old");

    auto const perms = std::filesystem::perms::owner_read | std::filesystem::perms::owner_write;
    std::filesystem::permissions(folder.path / "\u00e4.txt", perms);
    std::filesystem::create_symlink("\u00e4.txt", folder.path / "link");
    // Writes through the link: the target gets the new content and keeps its permissions.
    ReplaceFile(folder / L"link", "new\r\n");
    EXPECT_EQ(Read(file.FullPath()), "new\r\n");
    EXPECT_EQ(std::filesystem::status(folder.path / "\u00e4.txt").permissions(), perms);

    EXPECT_THROW(ReplaceFile(folder / L"missing/file", ""), config::Error);
    EXPECT_THROW(ReplaceFile(folder.GetPath(), ""), config::Error);
    // Counted after the failed calls, so a leftover temporary file would show up beside the text
    // file and its link.
    std::filesystem::directory_iterator const left(folder.path);
    EXPECT_EQ(std::distance(begin(left), end(left)), 2); // no half-written file
}

// On Linux names are bytes, and some are no UTF-8.
TEST_F(FilesTest, EveryNameFindsItsFile)
{
    // The second name is a valid U+FFFD, the others are broken UTF-8. Turning broken bytes into
    // U+FFFD would lose the way back to the file.
    for (std::string const name : {"b\xFF\xC3 a", "\xEF\xBF\xBD", "\xED\xA0\x80", "\xF0\x9F"}) {
        std::ofstream(folder.path / name) << "shot";
        File const file(folder / platform::FromFileName(name));
        EXPECT_EQ(Read(file.FullPath()), "shot");
    }
}

TEST_F(FilesTest, WhatBelongsToOthersIsReadOnly)
{
    ReplaceFile(folder / L"notes", "");
    EXPECT_FALSE(File(folder / L"notes").IsReadOnly());
    // Root may write files whatever their permissions say, so the next check needs the rights of
    // an ordinary user.
    ScOrdinaryUser const user;
    EXPECT_TRUE(File(L"/etc/passwd").IsReadOnly()); // though its owner may write it
}

TEST_F(FilesTest, OnlyWhatIsThereCanBeRead)
{
    EXPECT_THROW(Read(folder / L"missing"), config::Error);
    EXPECT_THROW(Read(folder.GetPath()), config::Error);

    ReplaceFile(folder / L"short", "abc");
    IPlatformByteStream stream{File(folder / L"short")};
    char block[4];
    // Takes two of the three bytes. The next read asks for two where one is left and must throw
    // instead of returning a part.
    stream.ReadBlock(block, 2);
    EXPECT_THROW(stream.ReadBlock(block, 2), config::Error);
}

TEST_F(FilesTest, DeletingAFolderFollowsNoLinkOut)
{
    Dir const inside(folder / L"a/b/c");
    inside.Create();
    // Creating a folder that exists already is no error.
    inside.Create();
    ReplaceFile(folder / L"kept", "");
    // The link leads back to the top folder, so a deletion that followed it would take "kept"
    // along.
    std::filesystem::create_symlink(folder.path, folder.path / "a/b/out");
    Dir(folder / L"a").Delete();
    EXPECT_FALSE(inside.Exists());
    EXPECT_TRUE(FileExists(folder / L"kept"));

    // A file in the way of a folder is an error, and so is a folder given to RemoveFile. Removing
    // a file that is already gone is not.
    EXPECT_THROW(Dir(folder / L"kept").Create(), config::Error);
    EXPECT_THROW(RemoveFile(folder.GetPath()), config::Error);
    RemoveFile(folder / L"kept");
    RemoveFile(folder / L"kept");
    EXPECT_FALSE(FileExists(folder / L"kept"));
}

TEST_F(FilesTest, DeletingALinkLeavesWhatItLeadsTo)
{
    ReplaceFile(folder / L"kept", "");
    // With a separator or a dot at the end, the system takes such a path for the folder behind the
    // link. Each ending must still delete the link alone, which is why every pass creates it
    // again.
    for (auto const* const end : {L"", L"/", L"//", L"/.", L"/.//./"}) {
        std::filesystem::create_directory_symlink(folder.path, folder.path / "link");
        Dir(folder / L"link" + end).Delete();
        EXPECT_FALSE(Dir(folder / L"link").Exists()) << end;
        EXPECT_TRUE(FileExists(folder / L"kept")) << end;
    }
}

TEST_F(FilesTest, OnlyLinksToFilesAreResolved)
{
    ReplaceFile(folder / L"file", "");
    std::filesystem::create_symlink("file", folder.path / "link");
    std::filesystem::create_symlink("missing", folder.path / "broken");
    std::filesystem::create_symlink(".", folder.path / "folder");
    // Only "link" leads to a file and changes. A broken link, a link to a folder and a missing
    // name keep their paths.
    for (auto const* const name : {L"file", L"link", L"broken", L"folder", L"missing"}) {
        File file(folder / name);
        ResolveIfAliasFileOnly(file);
        EXPECT_EQ(file.FullPath(), folder / (name == UTF16String(L"link") ? L"file" : name));
    }
    EXPECT_EQ(File(folder / L"file").Parent().FullPath(), folder.GetPath());
    // Neither an empty path nor a folder counts as an existing file.
    EXPECT_FALSE(File().Exists());
    EXPECT_FALSE(File(folder.GetPath()).Exists());
}

} // namespace
} // namespace zylcore::filesupport
