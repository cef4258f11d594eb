/*
 * Exercises the store that keeps dialog positions and sizes in an XML file between runs. A run
 * begins with Initialize and ends with Finalize, which writes the file; starting again while a run
 * is on ends that run first. Other programs are played by moving files in and out of place between
 * these calls. Further tests change the screens between runs, damage the file, or make it
 * unreadable, and then look at what the next run still knows. Rectangles are given as left, top,
 * width and height.
 */
#include "support/OrdinaryUser.h"
#include "support/SystemCalls.h"
#include "support/TemporaryFolder.h"
#include "zylcore/files/ScFolderLock.h"
#include "zylui/platform/testing/testdesk.h"
#include "zylui/ui/PrefManager.h"

#include <gtest/gtest.h>

#include <fstream>
#include <memory>
#include <optional>
#include <sstream>

namespace zylui::ui {

namespace {

using Rect = RectT<Long32>;
using Screen = platform::Desktop::Screen;

// Takes a width but fills a RECT, which holds edges: MakeScreen(1920, 1280, 720) spans x 1920 to
// 3200. The top is at 0 throughout.
Screen MakeScreen(int left, int width, int height)
{
    RECT const bounds = {left, 0, left + width, height};
    return {bounds, bounds, left == 0, L""};
}

class PrefManagerTest : public ::testing::Test {
protected:
    PrefManagerTest() { Start(); }
    // Ends the run while the desk and the folder still exist, as members are destroyed after this
    // body.
    ~PrefManagerTest() override { PrefManager::Finalize(); }

    void Start(bool reset = false) { PrefManager::Initialize(folder.GetPath(), reset); }
    void Store(Rect const& rect)
    {
        // The name has a letter outside ASCII, so it must also survive the way through the file's
        // encoding.
        PrefManager::GetPrefManager()->SetWindowPositionAndSize(L"Export \u00fc", rect);
    }
    std::optional<Rect> GetStored() const
    {
        Rect rect;
        bool const known =
            PrefManager::GetPrefManager()->GetWindowPositionAndSize(L"Export \u00fc", rect);
        return known ? std::optional(rect) : std::nullopt;
    }

    platform::TestDesk desk;
    TemporaryFolder const folder;
    // Has to match the path the manager derives from the folder, since tests move, damage and lock
    // this file behind its back.
    std::filesystem::path const file = folder.path / "ZYLDialogPrefs" / "ZYLDialogPrefs.xml";
};

} // namespace

TEST_F(PrefManagerTest, RemembersDialogsFromRunToRun)
{
    EXPECT_EQ(GetStored(), std::nullopt);
    Store({10, -20, 300, 200});

    // Without an instance, the next Start can know the place from the file alone.
    PrefManager::Finalize();
    EXPECT_EQ(PrefManager::GetPrefManager(), nullptr);
    Start();
    EXPECT_EQ(GetStored(), Rect(10, -20, 300, 200));

    Store({1, 2, 3, 4});
    Start(); // ends the run before
    EXPECT_EQ(GetStored(), Rect(1, 2, 3, 4));

    Start(/*reset=*/true);
    EXPECT_EQ(GetStored(), std::nullopt);
}

TEST_F(PrefManagerTest, TwoProgramsAtATimeForgetNothingOfEachOther)
{
    auto const place = [](wchar_t const* id, Rect const& rect) {
        PrefManager::GetPrefManager()->SetWindowPositionAndSize(id, rect);
    };
    place(L"both", {1, 1, 10, 10});
    // Ends the first run, so "both" is in the file, and loads it again. From here on it is a known
    // entry rather than a new one.
    Start(); // both programs know it

    place(L"both", {2, 2, 20, 20});
    place(L"other", {3, 3, 30, 30});
    PrefManager::Finalize();
    auto const ofTheOther = folder.path / "other.xml";
    // Sets aside what the other program would write: "both" at 2 and "other" at 3.
    std::filesystem::copy(file, ofTheOther);

    // Plays the second program from the same starting point: "both" at 1 is loaded, not changed in
    // this run, and "own" is new.
    Start(/*reset=*/true);
    place(L"both", {1, 1, 10, 10});
    Start();
    place(L"own", {4, 4, 40, 40});
    // The file changes while this run is on. The following Start ends the run, which must merge
    // its own changes into the file instead of writing back all it knows: "both" has to stay at
    // the other program's 2, not return to 1.
    std::filesystem::rename(ofTheOther, file); // the other program ends
    Start();

    Rect rect;
    for (auto const& [id, left] : {std::pair(L"both", 2), {L"other", 3}, {L"own", 4}}) {
        EXPECT_TRUE(PrefManager::GetPrefManager()->GetWindowPositionAndSize(id, rect));
        EXPECT_EQ(rect.Left(), left);
    }
}

// At the end of a session
TEST_F(PrefManagerTest, ProgramsThatEndTogetherForgetNothingOfEachOther)
{
    auto const ofTheOther = folder.path / "other.xml";
    Store({1, 2, 3, 4});
    PrefManager::Finalize();
    // Hides the result of the first program, so that the run below starts without knowing of it.
    std::filesystem::rename(file, ofTheOther);

    Start();
    PrefManager::GetPrefManager()->SetWindowPositionAndSize(L"own", {5, 6, 7, 8});
    // Stands for the other program, which holds the lock while it writes.
    auto other = std::make_unique<zylcore::filesupport::ScFolderLock>(
        zylcore::filesupport::File(folder / L"ZYLDialogPrefs/ZYLDialogPrefs.xml"));
    SystemCalls::Guard([] { PrefManager::Finalize(); },
        [&](int call) {
            // The other program's file appears just as Finalize asks for the lock. Finalize must
            // therefore read the file after it has the lock; what it read earlier would lack the
            // place stored above. Releasing the lock here keeps the wait from lasting forever, and
            // the test of the pointer makes this happen once.
            if (call == SYS_flock && other) { // now it would wait until the other program is done
                std::filesystem::rename(ofTheOther, file);
                other = nullptr;
            }
            return 0;
        });

    Start();
    Rect rect;
    EXPECT_TRUE(PrefManager::GetPrefManager()->GetWindowPositionAndSize(L"own", rect));
    EXPECT_EQ(GetStored(), Rect(1, 2, 3, 4));
}

TEST_F(PrefManagerTest, KeepsPlaceAndSizeApart)
{
    PrefManager& prefs = *PrefManager::GetPrefManager();
    Rect rect(1, 2, 3, 4);
    // An unknown dialog leaves the caller's rectangle as it was, so callers can fill in defaults
    // first.
    EXPECT_FALSE(prefs.GetWindowPosition(L"dialog", rect));
    EXPECT_EQ(rect, Rect(1, 2, 3, 4));

    prefs.SetWindowPosition(L"dialog", {10, 20, 30, 40});
    prefs.SetWindowSize(L"dialog", {50, 60, 70, 80});

    // Reading the position fills in left and top and leaves 3 by 4 alone; reading the size then
    // does the reverse. The 30, 40 and 50, 60 passed to the setters are dropped.
    EXPECT_TRUE(prefs.GetWindowPosition(L"dialog", rect));
    EXPECT_EQ(rect, Rect(10, 20, 3, 4));
    EXPECT_TRUE(prefs.GetWindowSize(L"dialog", rect));
    EXPECT_EQ(rect, Rect(10, 20, 70, 80));
}

TEST_F(PrefManagerTest, FollowsTheScreens)
{
    // Places scale with the screen they lie on, relative to its left edge. From 1920 to 2560 the
    // factor is 4/3, so 300 becomes 400. On the second screen, 2360 is 440 from the edge at 1920;
    // doubled, that is 880, which gives 2800. A window whose right edge meets the screen's, as
    // 1620 + 300 = 1920, has its position scaled but keeps its size.
    struct {
        char const* name;
        // Screens are matched by where they stand, not by their order in the list. If a window's
        // screen is gone, its place stays unchanged.
        std::vector<Screen> before, after;
        // In the case with the smaller first screen, 1900 lies on the first screen, but 380 of the
        // 400 units of width lie on the second. The window follows that one: 20 left of 1920
        // becomes 20 left of 1280, or 1260.
        Rect stored, expected;
    } const cases[] = {
        {"larger screen", {MakeScreen(0, 1920, 1080)}, {MakeScreen(0, 2560, 1440)},
            {300, 150, 600, 450}, {400, 200, 800, 600}},
        {"right edge on the screen's edge keeps the size", {MakeScreen(0, 1920, 1080)},
            {MakeScreen(0, 2560, 1440)}, {1620, 0, 300, 150}, {2160, 0, 300, 150}},
        {"right edge on that of a smaller screen", {MakeScreen(0, 2560, 1440)},
            {MakeScreen(0, 1280, 720)}, {2160, 0, 400, 300}, {1080, 0, 400, 300}},
        {"a larger second screen", {MakeScreen(0, 1920, 1080), MakeScreen(1920, 1280, 720)},
            {MakeScreen(0, 1920, 1080), MakeScreen(1920, 2560, 1440)}, {2360, 200, 400, 300},
            {2800, 400, 800, 600}},
        {"a smaller one", {MakeScreen(0, 1920, 1080), MakeScreen(1920, 2560, 1440)},
            {MakeScreen(0, 1920, 1080), MakeScreen(1920, 1280, 720)}, {3000, 200, 400, 300},
            {2460, 100, 200, 150}},
        {"beside a first screen that got smaller",
            {MakeScreen(0, 1920, 1080), MakeScreen(1920, 1280, 720)},
            {MakeScreen(0, 1280, 720), MakeScreen(1280, 1280, 720)}, {1900, 10, 400, 300},
            {1260, 10, 400, 300}},
        {"the same ones in another order", {MakeScreen(0, 1920, 1080), MakeScreen(1920, 1280, 720)},
            {MakeScreen(1920, 1280, 720), MakeScreen(0, 1920, 1080)}, {2360, 200, 400, 300},
            {2360, 200, 400, 300}},
        {"screen taken away", {MakeScreen(0, 1920, 1080), MakeScreen(1920, 1920, 1080)},
            {MakeScreen(0, 1920, 1080)}, {2000, 10, 300, 200}, {2000, 10, 300, 200}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // The old screens must be set before the place is stored and the run ends, the new ones
        // before the next run loads it, because the adjustment compares the two.
        desk.SetScreens(c.before);
        Store(c.stored);
        PrefManager::Finalize();
        desk.SetScreens(c.after);
        Start();
        EXPECT_EQ(GetStored(), c.expected);
    }
}

TEST_F(PrefManagerTest, ForgetsPlacesThatAdjustingSendsOutOfThisWorld)
{
    // Going from a width of 1 to 1920 multiplies by 1920, which takes -14,000,000 to about -26.9
    // billion, far outside 32 bits. The place must be dropped rather than wrap around.
    desk.SetScreens({MakeScreen(0, 1, 1080)});
    Store({-14'000'000, 20, 14'000'300, 200});
    PrefManager::Finalize();
    desk.SetScreens({MakeScreen(0, 1920, 1080)});
    Start();
    EXPECT_EQ(GetStored(), std::nullopt);
}

TEST_F(PrefManagerTest, DamagedFileCountsAsNone)
{
    Store({10, 20, 300, 200});
    PrefManager::Finalize();
    std::ostringstream whole;
    whole << std::ifstream(file).rdbuf();

    // Each case changes the first match in an intact file. Dialogs are stored as escaped XML
    // inside the outer XML, hence the patterns with &lt;. In the case of a place out of this
    // world, the width alone still fits into 32 bits, but left 10 plus 2147483647 does not.
    struct {
        char const* name;
        std::string from, to;
    } const cases[] = {
        {"nothing at all", whole.str(), ""},
        {"broken end", "</prop.map>", ""},
        {"no screens", "MonitorInfo", "OtherInfo"},
        {"more screens than listed", "<int type='unsigned' size='32'>1<",
            "<int type='unsigned' size='32'>4000000000<"},
        {"broken dialog", "&lt;/prop.map", ""},
        {"dialog without a place", "Position", "Place"},
        {"place with three numbers", "&lt;int type='signed' size='32'&gt;200&lt;/int&gt;", ""},
        {"screen with three numbers", "<int type='signed' size='32'>1920</int>", ""},
        {"place out of this world", "&gt;300&lt;", "&gt;2147483647&lt;"},
        {"screen out of this world", ">1920<", ">2147483647<"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        std::string text = whole.str();
        auto const place = text.find(c.from);
        // Makes sure that the damage really takes place; otherwise a change of the format would
        // leave a case without meaning.
        ASSERT_NE(place, std::string::npos);
        // The temporary stream closes at the end of this statement, so Start finds the complete
        // text.
        std::ofstream(file) << text.replace(place, c.from.size(), c.to);

        Start();

        EXPECT_EQ(GetStored(), std::nullopt);
        PrefManager::Finalize();
    }
    // The counterpart: the same text without damage brings the place back, so the losses above
    // come from the damage.
    std::ofstream(file) << whole.str();
    Start();
    EXPECT_EQ(GetStored(), Rect(10, 20, 300, 200));
}

// As when the folder of the user lies on a network that does not answer for a moment
TEST_F(PrefManagerTest, LeavesAFileThatItCannotReadAsItIs)
{
    using std::filesystem::perms;

    Store({10, 20, 300, 200});
    PrefManager::Finalize();
    std::filesystem::permissions(file.parent_path(), perms::all);
    // Writable but not readable, in a folder open to all: overwriting or replacing the file would
    // succeed, so it is up to the manager to hold back.
    std::filesystem::permissions(file, perms(0222));
    {
        // Root may read a file whatever its mode, so the run must begin and end inside this block.
        ScOrdinaryUser const user;
        Start();
        EXPECT_EQ(GetStored(), std::nullopt);
        // This place may be lost. Writing it would cost the user what the unreadable file holds.
        Store({1, 2, 3, 4});
        PrefManager::Finalize();
    }
    std::filesystem::permissions(file, perms(0666));
    Start();
    EXPECT_EQ(GetStored(), Rect(10, 20, 300, 200));
}

TEST_F(PrefManagerTest, WorksWithoutItsFolder)
{
    // A plain file stands where the folder should be, so nothing can be created below it and the
    // places live in memory alone.
    std::ofstream(folder.path / "file");
    PrefManager::Initialize(folder / L"file", false);
    Store({1, 2, 3, 4});
    EXPECT_EQ(GetStored(), Rect(1, 2, 3, 4));
}

} // namespace zylui::ui
