/*
 * Runs the shot list's main window on a simulated desktop with mouse, keys and dialogs, and judges
 * the result by the window title, the fields and the files that were written. The fixture shows a
 * new window for each test, with settings and lists in a temporary folder. Calls that open a
 * dialog do not return before it is closed, so the tests queue their answers with Later or Answer,
 * and fill dialogAnswers for file dialogs, before they press the key. Many tests act in the middle
 * of typing, as that is where text could get lost.
 */
#include "examples/shotlist/Files.h"
#include "examples/shotlist/MainWindow.h"
#include "support/DropArea.h"
#include "support/FindView.h"
#include "support/NodeTest.h"
#include "support/OrdinaryUser.h"
#include "support/TemporaryFolder.h"
#include "support/WindowTitle.h"
#include "zylcore/files/Paths.h"
#include "zylui/dialogs/UI_Dialog.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/OS_ReceiveData.h"
#include "zylui/ui/PrefManager.h"
#include "zylui/utility/WinConversions.h"

#include <fcntl.h>
#include <fstream>
#include <sys/stat.h>
#include <unistd.h>

namespace shotlist {
namespace {

constexpr int kF2 = 0x71;

// The program as people use it, with mouse and keys
class TourTest : public ui::NodeTest {
protected:
    TourTest()
    {
        manager.EnableMnemonics();
        settings.path = folder / L"settings.xml";
        window->UI_Show(true);
        window->UI_Activate();
        desk.Run();
    }

    // The view has to exist, since the result is dereferenced at once.
    template <class Control> Control& Find(char const* id)
    {
        return *FindView<Control>(
            *window, [&](Control const& control) { return control.UI_GetNodeID() == id; });
    }

    static POINT OnScreen(ui::UI_Node const& node, PointT<float> const& point = {20, 10})
    {
        return utility::ZYLtoWIN(PointToWholePixels(node.UI_LocalToGlobalF(point)));
    }

    void Click(ui::UI_Node const& node, PointT<float> const& point = {20, 10})
    {
        desk.Click(OnScreen(node, point));
    }

    // Moves the pointer without a click, so the focus and any text being typed stay where they
    // are.
    void TurnWheelOver(char const* id)
    {
        desk.MoveTo(OnScreen(Find<UI_TextEdit>(id)));
        desk.Wheel(1);
    }

    // Selects what is there first, so the text replaces it. A tab or return at the end finishes
    // the entry; without one the field is still being edited afterwards.
    void TypeInto(char const* id, std::wstring const& text)
    {
        Click(Find<UI_TextEdit>(id));
        desk.Press('A', {VK_CONTROL});
        desk.Type(text);
    }

    // What people answer to a question by its letter, such as D for "Don't Save"
    void Answer(int key)
    {
        // Has to be called before the step that asks the question. Several answers are given in
        // the order they were queued.
        desk.Later([this, key] {
            EXPECT_TRUE(manager.HasModalWindow());
            desk.Press(key);
        });
    }

    bool Close()
    {
        SendMessageW(window->GetPlatformWindow(), WM_CLOSE, 0, 0);
        // The message loop is entered only if the window is gone. When people cancel, the window
        // stays and the loop would have no reason to end.
        return !window->GetPlatformWindow() && host::RunMessageLoop() == 0;
    }

    std::wstring GetWindowTitle() const { return GetTitle(window->GetPlatformWindow()); }

    TemporaryFolder folder;
    std::wstring const path = folder / L"Harbour.shots";
    Settings settings;
    // The last member, so it is made after the settings it receives and released before them and
    // before the folder. A test may still change the settings later, as the one about the tool bar
    // does with their path.
    boost::intrusive_ptr<MainWindow> const window{new MainWindow(settings)};
};

} // namespace

TEST_F(TourTest, AListIsMadeExportedSavedAndOpenedAgain)
{
    desk.Press('T', {VK_CONTROL});
    desk.Type(L"Boats\r");
    TypeInto("Notes", L"From the crane");
    // One minute and 12.5 seconds, checked as 72.5 below.
    TypeInto("Seconds", L"1:12.5\t");
    desk.Press('T', {VK_CONTROL});
    desk.Type(L"Birds\r");
    // In the tree, a height of 30 hits the row of the first scene and 75 the row of its second
    // shot.
    Click(Find<ShotTree>("UI_MultiColumnTree"), {100, 75});
    desk.Press(kF2);
    // No return here: the name is still open when the list is saved, and has to be in the file
    // nonetheless.
    desk.Type(L"Gulls");

    // While the name is being typed
    desk.settings.dialogAnswers = {{true, {path}, 1}};
    desk.Press('S', {VK_CONTROL});
    EXPECT_EQ(GetWindowTitle(), L"Harbour.shots - Shot list");
    Scenes const saved = ReadFile(path);
    ASSERT_EQ(saved.at(0).shots.size(), 2u);
    EXPECT_EQ(saved[0].shots[0].name, L"Boats");
    EXPECT_EQ(saved[0].shots[0].notes, L"From the crane");
    EXPECT_EQ(saved[0].shots[0].seconds, 72.5);
    EXPECT_EQ(saved[0].shots[1].name, L"Gulls");

    desk.Type(L" at dawn"); // and goes on typing
    desk.Press('S', {VK_CONTROL});
    EXPECT_EQ(ReadFile(path)[0].shots[1].name, L"Gulls at dawn");
    desk.Press('A', {VK_CONTROL});
    desk.Type(L"Gulls\r");
    desk.Press('S', {VK_CONTROL});
    // With the name typed back, the file must equal the first one in full, so saving in the middle
    // of an entry left nothing else behind.
    EXPECT_EQ(ReadFile(path), saved);

    desk.Press(VK_DELETE);
    desk.Press('Z', {VK_CONTROL});
    // Undoing the deletion leads back to the saved state, so the title has no star. The next
    // deletion brings it.
    EXPECT_EQ(GetWindowTitle(), L"Harbour.shots - Shot list");
    desk.Press(VK_DELETE);
    EXPECT_EQ(GetWindowTitle(), L"Harbour.shots* - Shot list");

    std::wstring const page = folder / L"Day.html";
    desk.settings.dialogAnswers = {{true, {page}, 1}};
    desk.Press('E', {VK_CONTROL});
    EXPECT_TRUE(zylcore::filesupport::FileExists(page));

    // The control key is still down when the question opens, because Press has not returned yet.
    // Without the release, the D would arrive as a shortcut with control.
    desk.Later([this] { desk.Release(VK_CONTROL); });
    Answer('D');
    desk.settings.dialogAnswers = {{true, {path}, 1}};
    desk.Press('O', {VK_CONTROL});
    EXPECT_EQ(GetWindowTitle(), L"Harbour.shots - Shot list");
    WriteFile(folder / L"Copy.shots", saved);
    desk.Press('S', {VK_CONTROL});
    // The deletion was not saved, so the opened file has both shots again.
    EXPECT_EQ(ReadFile(path), saved);
    EXPECT_TRUE(Close());
}

TEST_F(TourTest, NothingThatPeopleTypeGetsLost)
{
    desk.settings.dialogAnswers = {{true, {path}, 1}};
    TypeInto("Name", L"Pier");
    desk.Press('S', {VK_CONTROL});
    EXPECT_EQ(ReadFile(path)[0].name, L"Pier");
    desk.Type(L" 2"); // and goes on typing
    desk.Press('S', {VK_CONTROL});
    EXPECT_EQ(ReadFile(path)[0].name, L"Pier 2");

    // A dialog in the middle of a name
    desk.Press('T', {VK_CONTROL});
    desk.Type(L"Bo");
    desk.Later([this] { desk.Release(VK_CONTROL); });
    Answer(VK_ESCAPE);
    // Opens a dialog while "Bo" is being typed. After it closes, the rest of the name must go into
    // the same field, which gives "Boats" in the end.
    desk.Press(VK_OEM_COMMA, {VK_CONTROL});
    desk.Type(L"ats\r");
    EXPECT_EQ(Find<UI_TextEdit>("Name").GetValue(), L"Boats");

    // The click on another row ends it, before that one shows.
    TypeInto("Notes", L"From the crane");
    Click(Find<ShotTree>("UI_MultiColumnTree"), {100, 30});
    EXPECT_EQ(Find<UI_TextEdit>("Name").GetValue(), L"Pier 2");
    desk.Press('S', {VK_CONTROL});
    // The notes were typed for the shot, and the click then chose the scene. They must land in the
    // shot, not in the item that shows now.
    EXPECT_EQ(ReadFile(path)[0].notes, L"");
    EXPECT_EQ(ReadFile(path)[0].shots.at(0).notes, L"From the crane");

    // A new shot in a closed scene
    auto& tree = Find<ShotTree>("UI_MultiColumnTree");
    // The row of the new shot would be hidden, yet its name has to be ready for typing.
    tree.CloseAllTopLevelRows();
    Click(tree, {100, 30});
    desk.Press('T', {VK_CONTROL});
    desk.Type(L"Gulls\r");
    EXPECT_EQ(Find<UI_TextEdit>("Name").GetValue(), L"Gulls");

    TypeInto("Notes", L"Fog");
    Answer(VK_ESCAPE);
    // Escape calls off the closing, and the window stays with its unsaved notes. The second
    // attempt answers with S and saves them.
    EXPECT_FALSE(Close());
    Answer('S');
    EXPECT_TRUE(Close());
    EXPECT_EQ(ReadFile(path)[0].shots.at(1).notes, L"Fog");
}

TEST_F(TourTest, NotesStayWhateverElsePeopleDoMeanwhile)
{
    desk.settings.dialogAnswers = {{true, {path}, 1}};
    desk.Press('T', {VK_CONTROL});
    desk.Type(L"Boats\r");
    TypeInto("Notes", L"Fog");
    // Changes the length from 0 to 1 while the notes have the focus. The change must not make the
    // window put the old notes back over what is being typed.
    TurnWheelOver("Seconds");
    EXPECT_EQ(Find<UI_TextEdit>("Notes").GetValue(), L"Fog");
    desk.Type(L" and rain");
    // In the notes, Escape keeps the text. In the name, further down, it takes back what was typed
    // since the last change.
    desk.Press(VK_ESCAPE);
    desk.Press('S', {VK_CONTROL});
    Item const shot = ReadFile(path)[0].shots.at(0);
    EXPECT_EQ(shot.notes, L"Fog and rain");
    EXPECT_EQ(shot.seconds, 1);

    // A name goes back to the one that the program has heard last.
    TypeInto("Name", L"Gulls");
    TurnWheelOver("Seconds");
    // The wheel made the program take over "Gulls", so Escape drops just " and boats".
    desk.Type(L" and boats");
    desk.Press(VK_ESCAPE);
    desk.Press('S', {VK_CONTROL});
    EXPECT_EQ(ReadFile(path)[0].shots.at(0).name, L"Gulls");
}

TEST_F(TourTest, FilesThatCannotBeReadOrWrittenChangeNothing)
{
    TypeInto("Name", L"Pier\t");
    // Nobody can create a file there, so saving fails and the return key closes the message.
    desk.settings.dialogAnswers = {{true, {L"/proc/list.shots"}, 1}};
    Answer(VK_RETURN);
    desk.Press('S', {VK_CONTROL});
    EXPECT_EQ(GetWindowTitle(), L"Untitled* - Shot list");

    zylcore::filesupport::ReplaceFile(path, "no list");
    desk.settings.dialogAnswers = {{true, {path}, 1}};
    // Three steps in this order: let go of control, give up the unsaved list with D, and close the
    // message that the file is no list. The old list must still be there afterwards.
    desk.Later([this] { desk.Release(VK_CONTROL); });
    Answer('D');
    Answer(VK_RETURN);
    desk.Press('O', {VK_CONTROL});
    EXPECT_EQ(GetWindowTitle(), L"Untitled* - Shot list");
    EXPECT_EQ(Find<UI_TextEdit>("Name").GetValue(), L"Pier");
}

TEST_F(TourTest, WhatAnotherProgramWroteIsReplacedOnlyWhenPeopleSaySo)
{
    desk.settings.dialogAnswers = {{true, {path}, 1}};
    TypeInto("Name", L"Pier\t");
    desk.Press('S', {VK_CONTROL});
    TypeInto("Name", L"Crane\t");
    WriteFile(path, {});
    // Sets the time to the start of the clock. Two writes in quick succession could otherwise
    // carry the same time, and the change would go unnoticed.
    std::filesystem::last_write_time(folder.path / "Harbour.shots", {});

    desk.Later([this] { desk.Release(VK_CONTROL); });
    // Escape leaves the other program's empty list in the file, and the title keeps its star.
    // Return, in the next attempt, replaces it.
    Answer(VK_ESCAPE);
    desk.Press('S', {VK_CONTROL});
    EXPECT_EQ(ReadFile(path), Scenes());
    EXPECT_EQ(GetWindowTitle(), L"Harbour.shots* - Shot list");

    desk.Later([this] { desk.Release(VK_CONTROL); });
    Answer(VK_RETURN);
    desk.Press('S', {VK_CONTROL});
    EXPECT_EQ(ReadFile(path).at(0).name, L"Crane");
    // After the replacement the file counts as the program's own again, so this save must go
    // through with no answer queued.
    TypeInto("Name", L"Pier\t");
    desk.Press('S', {VK_CONTROL});
    EXPECT_EQ(ReadFile(path).at(0).name, L"Pier") << "without a question";
}

TEST_F(TourTest, AListWhoseFolderIsGoneIsNotLost)
{
    auto const film = folder.path / "film";
    std::filesystem::create_directory(film);
    std::wstring const inFilm = folder / L"film/Harbour.shots";
    desk.settings.dialogAnswers = {{true, {inFilm}, 1}};
    desk.Press('S', {VK_CONTROL});
    std::filesystem::remove_all(film);
    TypeInto("Name", L"Pier\t");
    desk.Later([this] { desk.Release(VK_CONTROL); });
    Answer(VK_RETURN);
    desk.Press('S', {VK_CONTROL});
    EXPECT_EQ(GetWindowTitle(), L"Harbour.shots* - Shot list");

    std::filesystem::create_directory(film);
    // The path is kept after the failure, so saving works as soon as the folder is back.
    desk.Press('S', {VK_CONTROL});
    EXPECT_EQ(ReadFile(inFilm).at(0).name, L"Pier");
}

TEST_F(TourTest, FilesAndLinesFromOtherProgramsBecomeShots)
{
    using Type = platform::Desktop::Event::Type;
    // The pointer has to be over the tree before the drag begins. The same data is sent twice,
    // first as dragged and then as dropped.
    auto const drop = [this](Type type, std::wstring const& data) {
        desk.MoveTo(OnScreen(Find<ShotTree>("UI_MultiColumnTree"), {100, 50}));
        platform::Desktop::Event event;
        event.type = type;
        event.text = data;
        desk.Push(event);
        event.type = Type::DragDropped;
        desk.Push(event);
    };
    // Saves and reads the file, so the shots are checked as they were stored.
    auto const getShots = [this] {
        desk.settings.dialogAnswers = {{true, {path}, 1}};
        desk.Press('S', {VK_CONTROL});
        return ReadFile(path).at(0).shots;
    };

    TypeInto("Notes", L"At noon"); // and not yet left
    // The paths are separated by null characters, which would end an ordinary literal, so the
    // length is given: 15 and 16 characters, each with its null, make 33.
    drop(Type::FilesDragged, std::wstring(L"/film/Boats.WAV\0/film/Pier.1.mov\0", 33));
    auto const shots = getShots();
    ASSERT_EQ(shots.size(), 2u);
    EXPECT_EQ(shots[0].name, L"Boats");
    EXPECT_EQ(shots[0].sound, L"/film/Boats.WAV");
    // Just the last ending is cut off. The sound is recognised by its ending in capitals too, and
    // the film gets none.
    EXPECT_EQ(shots[1].name, L"Pier.1");
    EXPECT_EQ(shots[1].sound, L"");
    EXPECT_EQ(ReadFile(path)[0].notes, L"At noon");

    // Takes the focus from the notes to the tree, so that undo applies to the list. One step must
    // remove both shots.
    Click(Find<ShotTree>("UI_MultiColumnTree"), {100, 30});
    desk.Press('Z', {VK_CONTROL});
    EXPECT_EQ(getShots().size(), 0u) << "all at once";
    // Tabs separate the fields of a line. The empty line makes no shot, so Crane is the second
    // one.
    drop(Type::TextDragged, L"Gulls\t00:12.0\tPlanned\n\nCrane");
    EXPECT_EQ(getShots().at(0).name, L"Gulls");
    EXPECT_EQ(getShots().at(1).name, L"Crane");
}

TEST_F(TourTest, OtherProgramsTakeARowAsAText)
{
    struct OtherProgram : ui::UI_SubView {
        bool UI_WantsDragDropEvents() const override { return true; }
        bool UI_HandleDragEnter(
            PointT<float>, datatransfer::OS_ReceiveData&, Long32& effect) override
        {
            // The target has to name an effect as well as accept the drag for the drop to count as
            // a copy.
            effect = datatransfer::kDropEffectCopy;
            return true;
        }
        bool UI_HandleDrop(
            PointT<float>, datatransfer::OS_ReceiveData& data, Long32& effect) override
        {
            effect = datatransfer::kDropEffectCopy;
            return data.GetAsText(text);
        }
        std::wstring text;
    };
    ui::TestWindow other({1500, 800, 100, 100});
    other.UI_Show(true);
    DropArea const area(other);
    auto const target = Add<OtherProgram>(other, {0, 0, 100, 100});
    desk.Press('T', {VK_CONTROL});
    desk.Press(VK_DELETE); // a shot without a name
    desk.Press(VK_RETURN);

    // Drags the scene's row to the middle of the other window, which begins at 1500, 800 and
    // measures 100 by 100.
    desk.Drag(OnScreen(Find<ShotTree>("UI_MultiColumnTree"), {60, 30}), {1550, 850});

    // The scene brings its shot along on a line of its own. The fields are name, length and state.
    // The scene has no state and the shot no name, so one line ends with a tab and the other
    // begins with one.
    EXPECT_EQ(target->text, L"Scene 1\t00:00.0\t\r\n\t00:00.0\tPlanned");
}

TEST_F(TourTest, TheWindowOpensWherePeopleLeftIt)
{
    // The place is kept in the preferences, which here live in the test's folder until Finalize.
    ui::PrefManager::Initialize(folder.GetPath(), /*reset=*/false);
    RectT<Long32> const place(300, 200, 1000, 700);
    window->UI_SetGlobalStructureRect(place);
    // Closed while maximized, the window must remember both: that it filled the screen, and the
    // place it goes back to when restored.
    ShowWindow(window->GetPlatformWindow(), SW_SHOWMAXIMIZED);
    EXPECT_TRUE(Close());
    boost::intrusive_ptr<MainWindow> const next(new MainWindow(settings));
    EXPECT_EQ(next->UI_GetGlobalStructureRect(), place);
    next->UI_Show(true);
    EXPECT_TRUE(IsZoomed(next->GetPlatformWindow()));
    ShowWindow(next->GetPlatformWindow(), SW_RESTORE);
    EXPECT_EQ(next->UI_GetGlobalStructureRect(), place);
    ui::PrefManager::Finalize();
}

TEST_F(TourTest, SettingsGetTheirFolderOnceThereAreAny)
{
    settings.path = folder / L"new/settings.xml";
    EXPECT_EQ(LoadSettings(settings.path).size, kSizeOfOthers);
    // Loading gives defaults when there is no file and must not create anything. The folder comes
    // with the first save.
    EXPECT_FALSE(std::filesystem::exists(folder.path / "new"));
    settings.size = 2;
    SaveSettings(settings);
    EXPECT_EQ(LoadSettings(settings.path).size, 2);
}

TEST_F(TourTest, OnlySettingsThatAreDamagedAreReplaced)
{
    auto const file = folder.path / "settings.xml";
    settings.isDark = 1;
    SaveSettings(settings);
    std::filesystem::permissions(file, std::filesystem::perms::none);
    {
        // Root may read a file whatever its permissions are, so the loading is done as an ordinary
        // user to make it fail.
        ScOrdinaryUser const user;
        settings = LoadSettings(settings.path);
    }
    std::filesystem::permissions(file, std::filesystem::perms::owner_all);
    // These settings come from a failed reading, so saving them must leave the file alone.
    // Otherwise isDark would be lost.
    SaveSettings(settings);
    EXPECT_EQ(LoadSettings(folder / L"settings.xml").isDark, 1);

    std::ofstream(file) << "damaged";
    // Here the file can be read but makes no sense, so the next save may replace it.
    settings = LoadSettings(folder / L"settings.xml");
    settings.size = 2;
    SaveSettings(settings);
    EXPECT_EQ(LoadSettings(settings.path).size, 2);
}

TEST_F(TourTest, AToolBarThatIsDamagedIsTheUsualOne)
{
    settings.toolBar = "{}";
    bool isTold = false;
    // Queued before the window is made, so a message shown while it is built would be noticed.
    // Return would close it and let the test go on.
    desk.Later([&] {
        isTold = manager.HasModalWindow();
        desk.Press(VK_RETURN);
    });
    boost::intrusive_ptr<MainWindow> const next(new MainWindow(settings));
    desk.Run();
    EXPECT_FALSE(isTold);
    EXPECT_TRUE(FindView<UI_ToolBar>(*next)->GetToolBarItem(/*toolID=*/2));
}

TEST_F(TourTest, PeopleHearThatTheirToolBarCannotBeKept)
{
    settings.path = L"/proc/shotlist/settings.xml";
    auto* const bar = FindView<UI_ToolBar>(*window);
    bar->ShowButtonEditor();
    desk.Run();
    bool isTold = false;
    // The message appears inside the call that closes the editor, so the answer must be waiting by
    // then.
    desk.Later([&] {
        isTold = manager.HasModalWindow();
        desk.Press(VK_RETURN);
    });
    bar->ShowButtonEditor(); // closes it
    EXPECT_TRUE(isTold);

    bar->ShowButtonEditor();
    desk.Run();
    // The editor is open and its result still cannot be stored, but this must not keep the window
    // from closing.
    EXPECT_TRUE(Close());
}

TEST_F(TourTest, TheWholeWindowShowsAtALargerScale)
{
    window->UI_SetGlobalStructureRect({900, 300, 960, 640});
    manager.SetScaleMatrix({{0, 0}, {2, 2}});
    // Plain doubling would give 1920 by 1280 and, from 900, a right edge at 2820. Instead the
    // window moves left and up and ends at 1920 and 1040.
    EXPECT_EQ(window->UI_GetGlobalStructureRect(), RectT<Long32>(400, 80, 1520, 960));
}

TEST_F(TourTest, RowsLookDisabledWhileAQuestionIsOpen)
{
    desk.Press('T', {VK_CONTROL});
    desk.Type(L"Boats\r");
    // Compares the lightest and darkest green in 40 by 16 pixels over the first shot's name. The
    // start is taken relative to the window, as the screenshot begins at the window's corner.
    auto const getContrastOfName = [this] {
        auto const picture = desk.GetScreenshot(window->GetPlatformWindow());
        auto const start =
            PointToWholePixels(Find<ShotTree>("UI_MultiColumnTree").UI_LocalToGlobalF({60, 44}))
            - window->UI_GetGlobalStructureRect().GetOrigin();
        int least = 255, most = 0;
        for (int y = start.y; y < start.y + 16; ++y) {
            for (int x = start.x; x < start.x + 40; ++x) {
                int const green = picture.At(x, y) >> 8 & 0xFF;
                least = std::min(least, green);
                most = std::max(most, green);
            }
        }
        return most - least;
    };
    int const contrast = getContrastOfName();
    desk.Later([&] {
        // A fifth less contrast at least, but more than 0, so the name is paler and still visible.
        EXPECT_LT(getContrastOfName(), contrast * 0.8);
        EXPECT_GT(getContrastOfName(), 0);
        desk.Press('D');
    });
    EXPECT_TRUE(Close());
}

TEST_F(TourTest, TheProgramMayEndWhileANameIsTyped)
{
    // The test ends here on purpose, with the name open. The fixture then releases the window, and
    // that has to work in this state too.
    desk.Press('T', {VK_CONTROL});
    desk.Type(L"Boats");
}

TEST_F(TourTest, AnExportCanBeCancelled)
{
    // It waits for the sound, as long as nobody writes one.
    std::string const sound = (folder.path / "sound.wav").u8string();
    // Opening a pipe for reading waits until somebody opens it for writing, which holds the export
    // up for as long as the test needs.
    ASSERT_EQ(mkfifo(sound.c_str(), 0600), 0);
    Item shot;
    shot.sound = zylcore::utility::UTF8to16(sound);
    Item scene;
    scene.isScene = true;
    scene.shots = {shot};
    WriteFile(path, {scene});
    window->Open(path);

    std::wstring const page = folder / L"Day.html";
    desk.settings.dialogAnswers = {{true, {page}, 1}};
    // Lets go of control and cancels. The callback runs once the dialog is closing and frees the
    // reader.
    desk.Later([&] {
        desk.Release(VK_CONTROL);
        desk.Press(VK_ESCAPE);
        dynamic_cast<ui::UI_Dialog&>(*manager.GetModalWindow())
            .SetPostCloseCallback(zylui::Callback([&] {
                int writer = -1;
                while (writer < 0) // until the sound is being read
                    writer = open(sound.c_str(), O_WRONLY | O_NONBLOCK);
                close(writer);
                return false; // it closes
            }));
    });
    desk.Press('E', {VK_CONTROL});
    EXPECT_FALSE(zylcore::filesupport::FileExists(page));
    EXPECT_TRUE(Close());
}

} // namespace shotlist
