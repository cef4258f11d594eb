/*
 * Checks that ReplaceFile leaves either the old or the new text, whatever interrupts it, and keeps
 * links, names and rights. PlacedList prepares a folder with the file "list" in one of several
 * situations, and ReplaceList saves there while a guard sees each system call first and may make
 * it fail. The guard also gets the text that a reader would find at that moment. Further tests let
 * several threads save together, hold the folder lock for long, and compare owner, group and
 * access list.
 */
#include "support/OrdinaryUser.h"
#include "support/SystemCalls.h"
#include "support/TemporaryFolder.h"
#include "zylcore/errors/Error.h"
#include "zylcore/files/PlatformByteStream.h"
#include "zylcore/files/ScFolderLock.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <csignal>
#include <fstream>
#include <future>
#include <grp.h>
#include <map>
#include <memory>
#include <set>
#include <sstream>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <sys/xattr.h>

namespace zylcore::filesupport {
namespace {

namespace fs = std::filesystem;

constexpr uid_t kNobody = 65534; // as ScOrdinaryUser
constexpr char kRights[] = "system.posix_acl_access";
// The new text is shorter than the old one, so remains of the old text behind it would be noticed.
std::string const kNone = "none", kOld(300, 'o'), kNew(200, 'n');

// What the folder and the other files there ask for, in which "list" is replaced
struct Place {
    // Each place sets up the folder after the old file has been written; "before" is what a reader
    // finds there then.
    char const* name;
    std::string before;
    std::function<void(fs::path const& folder)> prepare;
};
Place const kPlaces[] = {
    {"a new file", kNone, [](fs::path const& folder) { fs::remove(folder / "list"); }},
    {"an old file", kOld, [](fs::path const&) {}},
    {"a link", kOld,
        [](fs::path const& folder) {
            fs::rename(folder / "list", folder / "file");
            fs::create_symlink("file", folder / "list");
        }},
    {"a file with two names", kOld,
        [](fs::path const& folder) { fs::create_hard_link(folder / "list", folder / "other"); }},
    {"a folder that only others may write", kOld,
        [](fs::path const& folder) { fs::permissions(folder, fs::perms(0555)); }},
};

std::string ReadText(fs::path const& path)
{
    std::ifstream const file(path);
    std::ostringstream text;
    text << file.rdbuf();
    // Only the text up to the first line break counts, and all of it if there is none. A file that
    // cannot be opened gives "none", which differs from an empty file.
    return file ? text.str().substr(0, text.str().find('\n')) : kNone;
}

// An ordinary user's "list" in such a place
class PlacedList {
public:
    explicit PlacedList(Place const& place)
    {
        std::ofstream(path) << kOld;
        place.prepare(folder.path);
    }
    // One place takes the right to write away from the folder, which must be back before the
    // folder can be emptied.
    ~PlacedList() { fs::permissions(folder.path, fs::perms::owner_all); }

    void Replace(std::string const& text) const { ReplaceFile(folder / L"list", text); }
    bool HasAllNames() const
    {
        auto const other = folder.path / "other";
        // Both names must still lead to the same file. Giving a new file the name "list" would
        // leave the old text under "other".
        return !fs::exists(other) || fs::equivalent(path, other);
    }

    // The order of these members matters: the folder is created and removed as the ordinary user,
    // and path needs the folder.
    ScOrdinaryUser const user;
    TemporaryFolder const folder;
    fs::path const path = folder.path / "list";
};

struct Outcome {
    std::string text;
    bool isTold; // that it failed
    bool hasAllNames;
};

// The guard is called before each step, and answers the error that this one fails with.
Outcome ReplaceList(
    Place const& place, std::function<int(std::string const& text, int call)> const& guard)
{
    PlacedList const list(place);
    Outcome outcome = {};
    SystemCalls::Guard(
        [&] {
            // Caught in here so that a failed saving becomes part of the outcome and the state of
            // the file can still be examined.
            try {
                list.Replace(kNew);
            } catch (config::Error const&) {
                outcome.isTold = true;
            }
        },
        [&](int call) { return guard(ReadText(list.path), call); });
    outcome.text = ReadText(list.path);
    outcome.hasAllNames = list.HasAllNames();
    return outcome;
}

TEST(ReplaceFileTest, AProgramThatIsKilledLeavesTheOldOrTheNewFile)
{
    for (Place const& place : kPlaces) {
        SCOPED_TRACE(place.name);
        std::set<std::string> found;
        auto const outcome = ReplaceList(place, [&](std::string const& text, int) {
            found.insert(text);
            return 0;
        });
        EXPECT_EQ(outcome.text, kNew);
        // There may be no further call after the one that brings the new text, so the guard need
        // not have seen it.
        found.insert(kNew);
        // Anything else in the set, such as an empty or half-written text, would be a state that a
        // killed program could leave.
        EXPECT_EQ(found, (std::set{place.before, kNew}));
        EXPECT_FALSE(outcome.isTold);
    }
}

// What a name leads to is on the disk, in case that the power fails, and then the name is, too.
TEST(ReplaceFileTest, TheDiskHasTheTextBeforeItsName)
{
    for (Place const& place : {kPlaces[0], kPlaces[1], kPlaces[2]}) {
        SCOPED_TRACE(place.name);
        // isOnDisk tells whether the latest writing was followed by fsync, and isNameOnDisk
        // whether fsync was called once the name led to the new text.
        bool isOnDisk = false, isNameOnDisk = false;
        ReplaceList(place, [&](std::string const& text, int call) {
            // The guard runs before the call, so from here on the written text counts as not yet
            // on the disk.
            if (call == SYS_write)
                isOnDisk = false;
            // The name may show the new text only after that text has been synchronized.
            EXPECT_TRUE(isOnDisk || text == place.before);
            if (call == SYS_fsync)
                (text == kNew ? isNameOnDisk : isOnDisk) = true;
            return 0;
        });
        EXPECT_TRUE(isNameOnDisk);
    }
}

TEST(ReplaceFileTest, ADiskThatFailsLeavesTheOldOrTheNewFileAndTheHostHears)
{
    // The first fault hits a single step; the second also hits all steps after it, including those
    // that would tidy up.
    struct {
        char const* name;
        int error;
        bool lasts;
    } const faults[] = {{"full for a moment", ENOSPC, false}, {"lost", EIO, true}};
    for (Place const& place : kPlaces) {
        for (auto const& fault : faults) {
            bool isReached = true;
            // Lets the first step fail, then the second, and so on. When a run has fewer steps
            // than the number chosen, no fault has occurred, and the loop ends.
            for (int first = 1; isReached; ++first) {
                SCOPED_TRACE(std::string(place.name) + ", " + fault.name + " at step "
                    + std::to_string(first));
                int step = 0;
                auto const outcome = ReplaceList(place, [&](std::string const&, int) {
                    ++step;
                    return step == first || (step > first && fault.lasts) ? fault.error : 0;
                });
                isReached = step >= first;
                // The old text is acceptable only together with an error; otherwise the host would
                // believe that its data was saved.
                EXPECT_TRUE(
                    outcome.text == kNew || (outcome.isTold && outcome.text == place.before))
                    << outcome.text;
                // The other name may be lost only under a fault that lasts.
                EXPECT_TRUE(outcome.hasAllNames || fault.lasts);
            }
        }
    }
}

// As containers are, with one file that may be written
TEST(ReplaceFileTest, AFolderThatTakesNoNewFilesKeepsNobodyFromSaving)
{
    bool isReached = true;
    for (int refused = 1; isReached; ++refused) {
        SCOPED_TRACE(refused);
        int opened = 0;
        auto const outcome = ReplaceList(kPlaces[1], [&](std::string const&, int call) {
            // Counts just the calls that open something and refuses one of them per run. Whichever
            // it is, saving has to find another way and report no error.
            return call == SYS_openat && ++opened == refused ? EROFS : 0;
        });
        isReached = opened >= refused;
        EXPECT_EQ(outcome.text, kNew);
        EXPECT_FALSE(outcome.isTold);
    }
}

// Hosts have timers, profilers and programs that end.
TEST(ReplaceFileTest, SignalsKeepNobodyFromSaving)
{
    // Calls outside this set are never interrupted here.
    std::set<int> const interruptible = {
        SYS_openat, SYS_read, SYS_write, SYS_flock, SYS_fallocate, SYS_ftruncate, SYS_fsync};
    // Toggled at each call of a kind, so the first attempt fails with EINTR and a repeated one
    // gets through. Code that does not repeat the call would fail.
    std::map<int, bool> isInterrupted; // every other time
    for (Place const& place : kPlaces) {
        SCOPED_TRACE(place.name);
        auto const outcome = ReplaceList(place, [&](std::string const&, int call) {
            isInterrupted[call] = !isInterrupted[call];
            return isInterrupted[call] && interruptible.count(call) ? EINTR : 0;
        });
        EXPECT_EQ(outcome.text, kNew);
        EXPECT_FALSE(outcome.isTold);
    }
}

TEST(ReplaceFileTest, ThoseWhoSaveTogetherLeaveOneWholeFileWithAllItsNames)
{
    for (Place const& place : kPlaces) {
        SCOPED_TRACE(place.name);
        PlacedList const list(place);
        // Gives each place a file with a single letter before the reading starts; where there was
        // none, there would be nothing to read.
        list.Replace("d");
        std::vector<std::future<void>> savers;
        for (char const letter : {'a', 'b', 'c'})
            savers.push_back(std::async(std::launch::async, [&, letter] {
                // The backquote stands directly before a in ASCII, so the factors are 1, 2 and 3,
                // and texts grow up to 60000 letters. Different letters and lengths make a mixture
                // of two texts visible.
                for (std::size_t i = 1; i <= 20; ++i)
                    list.Replace(std::string(i * 1000 * (letter - '`'), letter));
            }));

        for (auto& saver : savers) {
            while (saver.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
                auto const text = ReadWholeFile(File(list.folder / L"list"));
                // A whole text consists of one letter repeated. An empty file fails as well, since
                // at(0) throws.
                ASSERT_EQ(text.find_first_not_of(text.at(0)), text.npos);
            }
            // get() passes on an exception from the thread, which would otherwise go unnoticed.
            EXPECT_NO_THROW(saver.get());
        }
        EXPECT_TRUE(list.HasAllNames());
    }
}

TEST(ReplaceFileTest, NobodyWaitsForThemselvesNorForAProgramThatHangs)
{
    TemporaryFolder const folder;
    auto const save = [&] { ReplaceFile(folder / L"list", kNew); };
    SystemCalls::Guard(
        [&] {
            // The same thread holds the lock and saves. Sleeping would mean that it waits for
            // itself.
            ScFolderLock const lock(File(folder / L"list"));
            save();
        },
        [](int call) {
            EXPECT_NE(call, SYS_clock_nanosleep);
            return 0;
        });

    // Stays locked until the end of the test, so the other thread can finish only if it gives up
    // waiting at some point.
    ScFolderLock const hangs(File(folder / L"list"));
    std::async(std::launch::async, save).get();
}

// A host may start a program of its own by fork() alone, just when another thread saves.
TEST(ReplaceFileTest, ProgramsThatWereForkedMeanwhileKeepNobodyWaiting)
{
    TemporaryFolder const folder;
    // Locked before the fork, so the child inherits the open descriptor. A lock by flock() belongs
    // to the open file that both share, and closing the parent's descriptor alone would not end
    // it.
    auto lock = std::make_unique<ScFolderLock>(File(folder / L"list"));
    pid_t const program = fork();
    if (program == 0) {
        pause();
        // Leaves without running the remaining tests or any exit handlers of the parent in the
        // child.
        _exit(0);
    }
    ASSERT_GT(program, 0); // or kill() would mean all programs
    lock = nullptr;
    SystemCalls::Guard([&] { ReplaceFile(folder / L"list", kNew); },
        [](int call) {
            EXPECT_NE(call, SYS_clock_nanosleep);
            return 0;
        });
    // The child sleeps in pause() until a signal arrives; waitpid() then removes its entry from
    // the process table.
    kill(program, SIGKILL);
    waitpid(program, nullptr, 0);
}

// What the system knows of a file: its owner, its group, and who may do what
std::string DescribeRights(fs::path const& path)
{
    // Owner, group, mode and access list go into one string, so a single comparison covers them
    // and a failure shows them all.
    struct stat status = {};
    stat(path.c_str(), &status);
    std::string list(1000, 0);
    auto const size = getxattr(path.c_str(), kRights, list.data(), list.size());
    std::ostringstream text;
    text << status.st_uid << ' ' << status.st_gid << ' ' << std::oct << status.st_mode << ' '
         << testing::PrintToString(list.substr(0, std::max<std::size_t>(size, 0)));
    return text.str();
}

// In a folder that a team shares. Only root can play that; others try it with files of their own.
TEST(ReplaceFileTest, WhoMayDoWhatStaysAsItWas)
{
    constexpr uid_t kColleague = 1234;
    constexpr gid_t kTeam = 5678, kOtherTeam = 5679;
    // Read and write for the owner, this user (65534), the group and the most for both; others
    // read.
    constexpr unsigned char kList[] = {2, 0, 0, 0, /**/ 1, 0, 6, 0, 255, 255, 255, 255, /**/ 2, 0,
        6, 0, 254, 255, 0, 0, /**/ 4, 0, 6, 0, 255, 255, 255, 255, /**/ 16, 0, 6, 0, 255, 255, 255,
        255,
        /**/ 32, 0, 4, 0, 255, 255, 255, 255};
    struct {
        char const* name;
        uid_t owner;
        gid_t group;
        bool hasList;
    } const cases[] = {
        {"their own file", kNobody, kTeam, false},
        {"their own file with a list", kNobody, kTeam, true},
        {"of a team that they left", kNobody, kOtherTeam, false},
        {"of a colleague", kColleague, kTeam, true},
    };
    // Changing owners and groups needs root. For others these steps count as done, and the cases
    // run with the user's own files.
    bool const isRoot = geteuid() == 0;
    // The user belongs to kTeam but not to kOtherTeam, so an ordinary user could not simply give a
    // new file that second group.
    EXPECT_EQ(isRoot ? setgroups(1, &kTeam) : 0, 0);
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        TemporaryFolder const folder;
        auto const file = folder.path / "list";
        std::ofstream(file) << kOld;
        // The ordinary user has to be able to create files here, although the folder belongs to
        // whoever runs the test.
        fs::permissions(folder.path, fs::perms::all);
        fs::permissions(file, fs::perms(0664));
        EXPECT_EQ(isRoot ? chown(file.c_str(), c.owner, c.group) : 0, 0);
        if (c.hasList)
            setxattr(file.c_str(), kRights, kList, sizeof(kList), 0); // if the disk has such lists
        // Taken after all preparations, so it describes what the disk really accepted.
        auto const before = DescribeRights(file);

        {
            // The change of user is limited to the saving; comparing and removing the folder
            // happen with the original rights again.
            ScOrdinaryUser const user;
            ReplaceFile(folder / L"list", kNew);
        }

        EXPECT_EQ(DescribeRights(file), before);
        EXPECT_EQ(ReadText(file), kNew);
    }
    EXPECT_EQ(isRoot ? setgroups(0, nullptr) : 0, 0);
}

} // namespace
} // namespace zylcore::filesupport
