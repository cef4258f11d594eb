/*
 * Checks the Windows system calls that the platform layer offers: memory blocks, registry,
 * version, files and sounds, known folders and the clock. Apart from the memory test, the tests
 * share a fixture with a TestDesk, which stands for the machine: they change its settings or ask
 * it what was played, and look at the results through the plain calls. Each test gets its own
 * desk, so a changed version or registry doesn't reach the next one. The folder test depends on
 * environment variables and therefore runs its cases in child processes.
 */
#include "zylui/platform/platform.h"
#include "zylui/platform/testing/testdesk.h"

#include <gmock/gmock.h>

#include <pwd.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

using ::testing::Each;
using ::testing::ElementsAre;

namespace {

TEST(MemoryTest, BlocksOfBothKindsKeepTheirExactSizeUntilTheyAreFreed)
{
    for (UINT const kind : {GMEM_FIXED, GMEM_MOVEABLE}) {
        // 13 is no multiple of a usual allocation unit, so a size that was rounded up would be
        // noticed.
        auto* const memory = GlobalAlloc(kind | GMEM_ZEROINIT, 13);
        auto const* const bytes = static_cast<BYTE const*>(GlobalLock(memory));
        // A fixed block's handle is its address, while a moveable one has a handle that only
        // GlobalLock turns into an address.
        EXPECT_EQ(bytes == memory, kind == GMEM_FIXED);
        EXPECT_EQ(GlobalSize(memory), 13u);
        EXPECT_THAT(std::vector<BYTE>(bytes, bytes + 13), Each(0));
        GlobalUnlock(memory);

        // GlobalFree returns null on success and the handle itself on failure, so the last check
        // below expects the second attempt to fail.
        EXPECT_EQ(GlobalFree(memory), nullptr);
        EXPECT_EQ(GlobalLock(memory), nullptr);
        EXPECT_EQ(GlobalFree(memory), memory) << "freed already";
    }
}

class SystemTest : public ::testing::Test {
protected:
    platform::TestDesk desk;
};

TEST_F(SystemTest, RegistryHoldsWhatTheDeskSays)
{
    // The last part of the path is the value's name and the rest is its key. The bytes are two
    // UTF-16 characters without a closing zero.
    desk.settings.registry[L"Software\\Maker\\Settings\\Wide"] = {'o', 0, 'n', 0};
    HKEY key = nullptr;
    // A key has to match in whole parts; being the beginning of a longer name is not enough.
    EXPECT_EQ(RegOpenKeyExW(HKEY_CURRENT_USER, L"Software\\Mak", 0, KEY_READ, &key),
        ERROR_FILE_NOT_FOUND);
    ASSERT_EQ(RegOpenKeyExW(HKEY_CURRENT_USER, L"Software\\Maker\\Settings", 0, KEY_READ, &key),
        ERROR_SUCCESS);

    // The sevens reveal any byte written, both by a read that fails and past the end of one that
    // succeeds.
    std::vector<BYTE> bytes(6, 7);
    auto const read = [&](wchar_t const* name, DWORD& size) {
        return RegQueryValueExW(key, name, nullptr, nullptr, bytes.data(), &size);
    };
    DWORD size = 3;
    EXPECT_EQ(read(L"Wide", size), ERROR_MORE_DATA);
    EXPECT_EQ(size, 4u);
    EXPECT_THAT(bytes, Each(7)) << "nothing is written in part";
    // The failed call left the needed 4 in size, which now serves as the length of the buffer.
    EXPECT_EQ(read(L"Wide", size), ERROR_SUCCESS);
    EXPECT_THAT(bytes, ElementsAre('o', 0, 'n', 0, 7, 7));
    EXPECT_EQ(read(L"Narrow", size), ERROR_FILE_NOT_FOUND);

    EXPECT_EQ(RegCloseKey(key), ERROR_SUCCESS);
    // The variable still holds the old handle, which has to be recognised as closed.
    EXPECT_EQ(read(L"Wide", size), ERROR_INVALID_HANDLE);
}

TEST_F(SystemTest, OlderSystemsFailTheTestForANewerOne)
{
    auto const isAtLeast = [](DWORD major, DWORD minor) {
        OSVERSIONINFOEXW wanted = {};
        wanted.dwOSVersionInfoSize = sizeof wanted;
        wanted.dwMajorVersion = major;
        wanted.dwMinorVersion = minor;
        auto const mask =
            VerSetConditionMask(VerSetConditionMask(0, VER_MAJORVERSION, VER_GREATER_EQUAL),
                VER_MINORVERSION, VER_GREATER_EQUAL);
        return VerifyVersionInfoW(&wanted, VER_MAJORVERSION | VER_MINORVERSION, mask) != FALSE;
    };
    EXPECT_TRUE(isAtLeast(10, 0));

    desk.settings.majorVersion = 6;
    desk.settings.minorVersion = 1;
    // The minor version counts only if the major ones are equal: 6.1 passes for 5.2 although 1 is
    // less than 2.
    EXPECT_TRUE(isAtLeast(5, 2));
    EXPECT_TRUE(isAtLeast(6, 1));
    EXPECT_FALSE(isAtLeast(6, 2));

    OSVERSIONINFOW version = {};
    // The caller has to fill in the structure's size first; here it is still zero.
    EXPECT_FALSE(GetVersionExW(&version)) << "of unknown size";
    version.dwOSVersionInfoSize = sizeof version;
    EXPECT_TRUE(GetVersionExW(&version));
    EXPECT_EQ(version.dwMajorVersion, 6u);
}

TEST_F(SystemTest, OnlySoundsThatExistArePlayed)
{
    auto const folder = std::filesystem::path(::testing::TempDir());
    auto const sound = folder / "platform_tests.wav";
    // The temporary stream closes at the end of the statement, so the file is complete before it
    // is looked up. Its content is no real sound, so playing depends on the file's existence.
    std::ofstream(sound) << "sound";
    EXPECT_EQ(GetFileAttributesW(folder.wstring().c_str()), FILE_ATTRIBUTE_DIRECTORY);
    EXPECT_EQ(GetFileAttributesW(sound.wstring().c_str()), FILE_ATTRIBUTE_NORMAL);

    constexpr DWORD kFlags = SND_FILENAME | SND_ASYNC | SND_NODEFAULT | SND_NOSTOP;
    EXPECT_TRUE(PlaySoundW(sound.wstring().c_str(), nullptr, kFlags));
    std::filesystem::remove(sound);
    EXPECT_FALSE(PlaySoundW(sound.wstring().c_str(), nullptr, kFlags));
    EXPECT_TRUE(PlaySoundW(nullptr, nullptr, 0)); // ends it
    // The refused call leaves no entry, and the one that ends the sound is recorded as an empty
    // name.
    EXPECT_THAT(desk.GetSounds(), ElementsAre(sound.wstring(), L""));
}

TEST_F(SystemTest, SettingsLieWhereTheUserHasThem)
{
    auto const known = getpwuid(getuid())->pw_dir + std::string("/.config");
    struct {
        char const* name;
        char const* settings;
        char const* home;
        std::string expected;
    } const cases[] = {
        {"where the user says", "/settings", "/home", "/settings"},
        {"at home", nullptr, "/home", "/home/.config"},
        {"at home, of which only the system knows", nullptr, nullptr, known},
        {"likewise", nullptr, "", known},
        {"never in the folder where the program was started", "settings", "/home", "/home/.config"},
    };
    // Runs in the child process of EXPECT_EXIT, so the variables it changes don't leak into this
    // one. The path goes to stderr because that is the output the death test matches.
    auto const print = [](auto const& c) {
        for (auto const& [name, value] :
            {std::pair("XDG_CONFIG_HOME", c.settings), {"HOME", c.home}})
            value ? setenv(name, value, /*overwrite=*/true) : unsetenv(name);
        wchar_t* path = nullptr;
        SHGetKnownFolderPath(FOLDERID_RoamingAppData, 0, nullptr, &path);
        // The brackets mark both ends, as the pattern may match anywhere in the output: without
        // them, /settings would also be found within a longer path.
        std::fprintf(stderr, "<%ls>", path);
        std::_Exit(0);
    };
    // In this style the child starts the program afresh and runs this test up to its own case, so
    // it inherits no folder that was looked up before.
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // in a program that hasn't asked yet
    for (auto const& c : cases)
        EXPECT_EXIT(print(c), testing::ExitedWithCode(0), "<" + c.expected + ">") << c.name;
}

TEST_F(SystemTest, SleepingMovesTheDesksClock)
{
    auto const before = GetTickCount();
    Sleep(60'000);
    // The difference of unsigned numbers stays right even if the tick count wraps around in
    // between.
    EXPECT_GE(GetTickCount() - before, 60'000u);
}

} // namespace
