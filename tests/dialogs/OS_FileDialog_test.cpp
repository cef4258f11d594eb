/*
 * Works the system's windows for opening, saving and choosing a folder by mouse and keys, then
 * checks the path, the response and who is active afterwards. Open, Save and ChooseFolder queue
 * their steps with InFileDialog before they call RunModal, because the steps run inside that call.
 * They answer names relative to the test's folder, or an empty one when people gave up. Tests of
 * FileDialogs run for the major versions 10 and 5, those of NewFileDialogs for 10; the last ones
 * go through FileUtils and GetOpenFileNameW.
 */
#include "FileDialogTest.h"
#include "platform/desktop/headless.h"
#include "support/FindView.h"
#include "support/OrdinaryUser.h"
#include "support/WindowTitle.h"
#include "zylcore/localization/Localizer.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/OS_FileSaveAsDialog.h"
#include "zylui/dialogs/OS_FolderChooserDialog.h"
#include "zylui/dialogs/UI_MessageBox.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/utility/FileUtils.h"

#include <optional>
#include <stdexcept>

namespace zylui::dialogs {
namespace {

using Dialog = OS_NavigationDialog;
using Filters = std::vector<FileDialogFilterInfo>;
using ::testing::ElementsAre;

// The places of the one who runs the tests, made before anybody asks for them
struct UserFolders {
    UserFolders()
    {
        for (auto const* const name : {".config", "Desktop", "Films", "Locked"})
            std::filesystem::create_directory(home.path / name);
        std::ofstream(home.path / "Films" / "a.mov") << "film";
        // Documents lead to Locked and downloads to Films, so the places in the file window
        // include one that a test can shut and one that holds a single file.
        std::ofstream(home.path / ".config" / "user-dirs.dirs")
            << "XDG_DESKTOP_DIR=\"$HOME/Desktop\"\nXDG_DOCUMENTS_DIR=\"$HOME/Locked\"\n"
               "XDG_DOWNLOAD_DIR=\"$HOME/Films\"\n";
        setenv("HOME", home.path.c_str(), /*overwrite=*/1);
        setenv("XDG_CONFIG_HOME", (home.path / ".config").c_str(), /*overwrite=*/1);
    }
    // Lives as long as the program, since HOME keeps pointing to it.
    TemporaryFolder home;
} const userFolders;

// On a system with the newer windows and on one without
class FileDialogs : public FileDialogTest, public ::testing::WithParamInterface<DWORD> {
protected:
    // Set before a test makes its dialog, so that the dialog finds the system it is to run on.
    FileDialogs() { desk.settings.majorVersion = GetParam(); }

    // Opens on the test's folder and joins the chosen names by a comma and a blank, in the order
    // in which the dialog gives them.
    std::wstring Open(Steps const& steps, ULong32 flags = 0,
        Filters const& types = {{L"All Files (*.*)", L"*", L""}})
    {
        OS_FileOpenDialog dialog(content.get(), types, 0, Flags<ULong32>(flags));
        dialog.SetDefaultDirectory(folder.GetPath());
        InFileDialog(steps);
        dialog.RunModal();
        std::wstring names;
        for (auto const& file : dialog.GetFiles())
            names += (names.empty() ? L"" : L", ") + GetName(file.FullPath());
        // OK has to come with at least one file, and giving up with none.
        EXPECT_EQ(dialog.GetResponse() == Dialog::kResponseOK, !names.empty());
        return names;
    }

    // Proposes a name and offers the types in filters, which a test may change before it calls
    // this. Without a validator the host is not asked about names.
    std::wstring Save(UTF16String const& name, Steps const& steps, ULong32 flags = 0,
        OS_FileDialog::Validator_ const& validator = {})
    {
        OS_FileSaveAsDialog dialog(content.get(), filters, 0, name, Flags<ULong32>(flags));
        dialog.SetDefaultDirectory(folder.GetPath());
        dialog.SetFilenameValidator(validator);
        InFileDialog(steps);
        dialog.RunModal();
        EXPECT_EQ(dialog.GetResponse() == Dialog::kResponseOK, dialog.GetFiles().size() == 1);
        return GetName(dialog.GetFile().FullPath());
    }

    // The steps must not choose the test's folder itself: its relative name is empty, which counts
    // as giving up here.
    std::wstring ChooseFolder(Steps const& steps)
    {
        OS_FolderChooserDialog dialog(content.get(), Flags<ULong32>(Dialog::kNavCenterDialog));
        dialog.SetDefaultDirectory(folder.GetPath());
        InFileDialog(steps);
        dialog.RunModal();
        std::wstring const name = GetName(dialog.GetDirectory().FullPath());
        EXPECT_EQ(dialog.GetResponse() == Dialog::kResponseOK, !name.empty());
        return name;
    }

    // A name gets .png as long as the first type is chosen; the second one has no extension of its
    // own to give.
    Filters filters = {{L"Pictures", L"png", L"png"}, {L"All Files (*.*)", L"*", L""}}; // to save

    // To what is asked over the file window
    std::function<void()> Answer(UI_MessageBox::Button button)
    {
        return [=] {
            // Looked up when the step runs, since the box does not exist when the steps are
            // listed. If something else is open, the assertion leaves this step alone and the
            // later ones still run.
            auto* const box = dynamic_cast<UI_MessageBox*>(manager.GetModalWindow());
            ASSERT_TRUE(box);
            // The full name is needed because FileDialogTest has a Click of its own, which answers
            // a step instead of clicking at once.
            FileDialogTest::ControlTest::Click(*box->GetSpecificButton(button));
        };
    }
};

INSTANTIATE_TEST_SUITE_P(Systems, FileDialogs, ::testing::Values(10, 5),
    [](auto const& system) { return system.param == 10 ? "New" : "Old"; });

TEST_P(FileDialogs, OpenWhatPeopleChooseByMouseOrByKeys)
{
    // The rows show the folder Scenes first, then IMG.JPG, notes.txt and photo.jpg. People begin
    // in the name field, and Shift+Tab takes them from there to the list. Inside Scenes the first
    // row is harbour.png.
    struct {
        char const* name;
        Steps steps;
        std::wstring chosen;
    } const cases[] = {
        {"click and button", {Click(kSecondRow), Click(kOk)}, L"IMG.JPG"},
        {"double click", {Click(kThirdRow, 2)}, L"notes.txt"},
        {"typed", {Type(L"photo.jpg"), Press(VK_RETURN)}, L"photo.jpg"},
        {"through a folder", {Click(kFirstRow, 2), Click(kFirstRow, 2)}, L"Scenes/harbour.png"},
        {"folder by button", {Click(kFirstRow), Click(kOk), Click(kFirstRow), Click(kOk)},
            L"Scenes/harbour.png"},
        {"typed folder",
            {Type(L"Scenes"), Press(VK_RETURN), Type(L"harbour.png"), Press(VK_RETURN)},
            L"Scenes/harbour.png"},
        {"keys",
            {Press(VK_TAB, {VK_SHIFT}), Press(VK_DOWN), Press(VK_RETURN), Press(VK_DOWN),
                Press(VK_RETURN)},
            L"Scenes/harbour.png"},
        {"first letter", {Press(VK_TAB, {VK_SHIFT}), Type(L"ph"), Press(VK_RETURN)}, L"photo.jpg"},
        {"there and back",
            {Press(VK_TAB, {VK_SHIFT}), Press(VK_DOWN), Press(VK_RETURN), Press(VK_BACK),
                Type(L"i"), Press(VK_RETURN)},
            L"IMG.JPG"},
        {"not there", {Type(L"missing"), Press(VK_RETURN)}, L""},
        {"Escape", {Click(kSecondRow), Press(VK_ESCAPE)}, L""},
        {"Cancel", {Click(kSecondRow), Click(kCancel)}, L""},
        {"close box", {Press(VK_F4, {VK_MENU})}, L""},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        EXPECT_EQ(Open(each.steps), each.chosen);
        // However the dialog ended, its owner must be usable and active again before the next case
        // opens one.
        EXPECT_TRUE(IsWindowEnabled(window.GetPlatformWindow()));
        EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
    }
}

// Some systems and keyboards write letters and accents apart.
TEST_P(FileDialogs, FindNamesWithAccentsWhereverTheyComeFrom)
{
    // One name is stored with the accent as a character of its own, the other with letter and
    // accent in one.
    std::ofstream(folder.path / u8"e\u0301te\u0301.png") << "shot";
    std::ofstream(folder.path / u8"\u00E9cole.png") << "shot";
    auto const find = [&](wchar_t const* typed) {
        return Open({Press(VK_TAB, {VK_SHIFT}), Type(typed), Press(VK_RETURN)});
    };
    // The second letter tells the two files apart. Each search types an accent in one form, and
    // two of the three find a name that is stored in the other form.
    EXPECT_EQ(find(L"\u00E9t"), L"e\u0301te\u0301.png");
    EXPECT_EQ(find(L"\u00E9c"), L"\u00E9cole.png");
    EXPECT_EQ(find(L"e\u0301c"), L"\u00E9cole.png");
}

TEST_P(FileDialogs, BeginWhereTheLastFileIs)
{
    Open({Type(L"Scenes/harbour.png"), Press(VK_RETURN)});
    // Gets no default directory. Its first row is harbour.png only if it begins in Scenes, where
    // the call above chose a file.
    OS_FileOpenDialog dialog(content.get(), {{L"All Files (*.*)", L"*", L""}}, 0, Flags<ULong32>());
    InFileDialog({Click(kFirstRow), Click(kOk)});
    dialog.RunModal();
    EXPECT_EQ(GetName(dialog.GetFile().FullPath()), L"Scenes/harbour.png");
}

TEST_P(FileDialogs, OpenWhatPeopleTypeWithoutItsExtension)
{
    // Either extension of the type may complete a name. IMG finds IMG.JPG, so case does not
    // matter, and the answer keeps the spelling on the disk.
    Filters const pictures = {{L"Pictures", L"png;jpg", L""}};
    EXPECT_EQ(Open({Type(L"photo"), Press(VK_RETURN)}, 0, pictures), L"photo.jpg");
    EXPECT_EQ(Open({Type(L"IMG"), Press(VK_RETURN)}, 0, pictures), L"IMG.JPG");
}

// By keys alone, past the name and the type
TEST_P(FileDialogs, OpenASelectedFolderByTheButton)
{
    // Shift+Tab goes to the list and Down selects Scenes. Three Tabs then pass the name and the
    // type and reach the button, which Space presses. In Scenes the double click opens the first
    // row.
    EXPECT_EQ(Open({Press(VK_TAB, {VK_SHIFT}), Press(VK_DOWN), Press(VK_TAB), Press(VK_TAB),
                  Press(VK_TAB), Press(VK_SPACE), Click(kFirstRow, 2)}),
        L"Scenes/harbour.png");
}

// The first click opens the folder that is selected, the second one is not meant for "Save".
TEST_P(FileDialogs, SaveNothingByADoubleClickOnOpen)
{
    // The empty answer shows that the dialog was still open after both clicks and was left by
    // Escape. Had the second click counted, it would have saved the report inside Scenes.
    EXPECT_EQ(Save(L"report", {Click(kFirstRow), Click(kOk, 2)}), L"");
}

TEST_P(FileDialogs, CountNoFilesThatAreNoLongerSelected)
{
    for (int i = 0; i < 100; ++i) // more than the name field names
        std::ofstream(folder.path / ("take " + std::to_string(i) + ".png")) << "shot";
    // Looks in the active window for a static text that contains "selected".
    auto const hasNotice = [] {
        return FindView<controls::UI_StaticText>(*ui::OS_Window::UI_GetWindow(GetActiveWindow()),
            [](auto& text) { return text.GetValue().find(L"selected") != UTF16String::npos; });
    };
    // Control+A selects all rows and brings the notice. Two Tabs lead to the types, and Down
    // chooses Pictures; the list changes with the type, and the notice about the old selection has
    // to go.
    Open({Click(kSecondRow), Press('A', {VK_CONTROL}), [&] { EXPECT_TRUE(hasNotice()); },
             Press(VK_TAB), Press(VK_TAB), Press(VK_DOWN), [&] { EXPECT_FALSE(hasNotice()); }},
        Dialog::kNavAllowMultipleSelection, {{L"All", L"*", L""}, {L"Pictures", L"png", L"png"}});
}

TEST_P(FileDialogs, OpenSeveralFiles)
{
    constexpr ULong32 kSeveral = Dialog::kNavAllowMultipleSelection;
    // Shift extends the selection from the second row to the last. Without the flag for several
    // files the same steps leave the last row alone.
    Steps const range = {Click(kSecondRow), Click(kLastRow, 1, VK_SHIFT), Click(kOk)};
    EXPECT_EQ(Open(range, kSeveral), L"IMG.JPG, notes.txt, photo.jpg");
    EXPECT_EQ(Open(range), L"photo.jpg");
    // Control adds the last row without the one between.
    EXPECT_EQ(Open({Click(kSecondRow), Click(kLastRow, 1, VK_CONTROL), Click(kOk)}, kSeveral),
        L"IMG.JPG, photo.jpg");
    EXPECT_EQ(Open({Click(kSecondRow), Click(kSecondRow, 2, VK_CONTROL)}, kSeveral), L"IMG.JPG");
    EXPECT_EQ(Open({Click(kFirstRow, 2), Press('A', {VK_CONTROL}), Press(VK_RETURN)}, kSeveral),
        L"Scenes/harbour.png");
    // Quotes separate the names, and one of them may lead into a folder.
    EXPECT_EQ(Open({Type(L"\"notes.txt\" \"Scenes/harbour.png\""), Press(VK_RETURN)}, kSeveral),
        L"notes.txt, Scenes/harbour.png");

    for (int i = 0; i < 100; ++i) // more than a line can name
        std::ofstream(folder.path / "Scenes" / ("take " + std::to_string(i))) << "shot";
    // With harbour.png there are 101 files, so 100 commas stand between their names.
    auto const all =
        Open({Click(kFirstRow, 2), Press('A', {VK_CONTROL}), Press(VK_RETURN)}, kSeveral);
    EXPECT_EQ(std::count(all.begin(), all.end(), L','), 100);

    // End selects photo.jpg. With Control held, Home and Down move the mark to IMG.JPG without
    // touching the selection, and Space adds that row. The files come back in the order of the
    // list, not in the order of choosing.
    EXPECT_EQ(
        Open({Press(VK_TAB, {VK_SHIFT}), Press(VK_END), Press(VK_HOME, {VK_CONTROL}),
                 Press(VK_DOWN, {VK_CONTROL}), Press(VK_SPACE, {VK_CONTROL}), Press(VK_RETURN)},
            kSeveral),
        L"IMG.JPG, photo.jpg");
    // No name begins with "tt", so the second t goes on to the next name with a t: from "take 0"
    // to "take 1".
    EXPECT_EQ(Open({Click(kFirstRow, 2), Type(L"tt"), Press(VK_RETURN)}), L"Scenes/take 1");

    std::ofstream(folder.path / "Scenes" / "a") << "shot"; // what Control+A types
    // The first nine characters are "Scenes/a,". The comma proves that more files follow, so
    // Control+A selected them all instead of going to the file named a.
    EXPECT_EQ(
        Open({Click(kFirstRow, 2), Press('A', {VK_CONTROL}), Click(kOk)}, kSeveral).substr(0, 9),
        L"Scenes/a,");
}

TEST_P(FileDialogs, OpenNothingThatPeopleTookOutOfTheSelection)
{
    constexpr ULong32 kSeveral = Dialog::kNavAllowMultipleSelection;
    // The second click takes the row out again, so the button has nothing to open and the dialog
    // stays until Escape.
    EXPECT_EQ(
        Open({Click(kSecondRow), Click(kSecondRow, 1, VK_CONTROL), Click(kOk)}, kSeveral), L"");
    std::filesystem::create_directory(folder.path / "Scenes" / "A");
    for (int i = 0; i < 100; ++i) // which the field does not name
        std::ofstream(folder.path / "Scenes" / ("take " + std::to_string(i))) << "shot";
    // Control+A selects the whole folder, then Home leaves just the folder A selected. The Return
    // in the name field must not bring back the hundred files that were selected before.
    EXPECT_EQ(Open({Click(kFirstRow, 2), Press('A', {VK_CONTROL}), Press(VK_HOME), Click(kName),
                       Press(VK_RETURN)},
                  kSeveral),
        L"");
}

// The second press falls on what came up under the pointer.
TEST_P(FileDialogs, AnswerNothingByADoubleClickOnTheButtonThatOpensThem)
{
    auto const button = Show(new controls::UI_TextButton, {15, 45, 100, 22});
    std::wstring chosen;
    button->NotifyWhenChanged(Callback([&] {
        // Clicks the same point again, now from inside the dialog that the first click opened. If
        // that chose or closed something, the name typed after it would not get through.
        auto const pressAgain = [this] {
            desk.Advance(100);
            desk.Click({40, 55});
        };
        chosen = Open({pressAgain, Type(L"photo.jpg"), Press(VK_RETURN)});
    }));
    desk.Click({40, 55});
    EXPECT_EQ(chosen, L"photo.jpg");
}

TEST_P(FileDialogs, HearNoKeyThatIsHeldSinceBefore)
{
    for (int const key : {VK_RETURN, VK_ESCAPE, int('E')}) {
        // Holding a key that is already down makes it repeat, this time with the dialog open.
        // Return would accept, Escape would cancel and E would spoil the name that is typed later.
        auto const repeat = [this, key] {
            EXPECT_TRUE(IsFileDialogOpen());
            desk.Hold(key);
        };
        // Goes down before the dialog exists, so the press belongs to the window below.
        desk.Hold(key);
        EXPECT_EQ(Open({repeat, repeat, [this, key] { desk.Release(key); }, Type(L"photo.jpg"),
                      Press(VK_RETURN)}),
            L"photo.jpg");
    }
}

TEST_P(FileDialogs, GoOnWherePeopleLeftThem)
{
    // Two separate steps, so that the dialog can handle the loss of the activation before it gets
    // it back.
    Steps const leave = {[this] { desk.SwitchAway(); }, [this] { desk.SwitchBack(); }};
    // The rest of the name continues "pho" only if the caret is where it was; if the return
    // selected the text, "to.jpg" would replace it.
    EXPECT_EQ(
        Open({Type(L"pho"), leave[0], leave[1], Type(L"to.jpg"), Press(VK_RETURN)}), L"photo.jpg");
    // Down leads from IMG.JPG to notes.txt, so the list kept both the focus and the selected row.
    EXPECT_EQ(Open({Click(kSecondRow), leave[0], leave[1], Press(VK_DOWN), Press(VK_RETURN)}),
        L"notes.txt");
}

// Wherever people let go
TEST_P(FileDialogs, OpenThePartOfThePathThatIsPressed)
{
    // Presses "Computer" and lets go over the part beside it. The pressed part is the one that has
    // to open.
    auto const drag = [this] {
        POINT from = {60, 24}, to = {134, 24}; // "Computer", and the next
        ClientToScreen(GetActiveWindow(), &from);
        ClientToScreen(GetActiveWindow(), &to);
        desk.Drag(from, to);
    };
    // Without its leading slash this path is relative, so it leads to the file only if the drag
    // really opened the root.
    auto const fromRoot = folder.GetPath().substr(1) + L"/photo.jpg";
    EXPECT_EQ(Open({drag, Click(kName), Type(fromRoot), Press(VK_RETURN)}), L"photo.jpg");
}

TEST_P(FileDialogs, SaveUnderTheExtensionOfTheType)
{
    // Type and extension are compared without regard to case, so report.PNG stays. jpeg is not an
    // extension of this type and counts as part of the name, and a folder that does not exist
    // gives no file.
    struct {
        wchar_t const* typed;
        wchar_t const* chosen;
    } const cases[] = {
        {L"report", L"report.png"},
        {L"report.PNG", L"report.PNG"},
        {L"report.jpeg", L"report.jpeg.png"},
        {L"Scenes/take 1", L"Scenes/take 1.png"},
        {L"missing/report", L""},
    };
    for (auto const& [typed, chosen] : cases)
        EXPECT_EQ(Save(L"", {Type(typed), Press(VK_RETURN)}), chosen);
}

TEST_P(FileDialogs, ProposeTheExtensionOfTheType)
{
    // This folder has a dot in its name, and "v1.2/report" shows that an extension is looked for
    // behind the last slash.
    std::filesystem::create_directory(folder.path / "v1.2");
    // The last extension gives way to png, and so does a bare dot at the end. What follows the dot
    // in "Film 2.1", "Film.v2" and "Mr. Smith" is no extension, nor is a name that begins with its
    // only dot; there .png is added and nothing is lost.
    struct {
        wchar_t const* name;
        wchar_t const* proposed;
    } const cases[] = {
        {L"report.old.txt", L"report.old.png"},
        {L"report", L"report.png"},
        {L"report.", L"report.png"},
        {L"take.mp4", L"take.png"}, // the document to export
        {L"take.blend", L"take.png"},
        {L"take.md", L"take.png"},
        {L"v1.2/report", L"v1.2/report.png"},
        {L".profile", L".profile.png"},
        {L"Film 2.1", L"Film 2.1.png"}, // where no extension is
        {L"Film.v2", L"Film.v2.png"},
        {L"Mr. Smith", L"Mr. Smith.png"},
    };
    for (auto const& [name, proposed] : cases)
        EXPECT_EQ(Save(name, {Press(VK_RETURN)}), proposed);
}

TEST_P(FileDialogs, KeepEachExtensionOfTheType)
{
    std::ofstream(folder.path / "a.jpeg") << "old";
    // jpg is what this type adds, but jpeg belongs to it as well and is left as it is. tar.gz
    // counts as one extension, or backup.tar.gz would get a second one. With the JPEG type, a.jpeg
    // is in the second row, below Scenes.
    struct {
        Filters filters;
        wchar_t const* name;
        Steps steps;
        wchar_t const* chosen;
    } const cases[] = {
        {{{L"JPEG", L"jpg;jpeg", L"jpg"}}, L"", {Type(L"shot.jpeg")}, L"shot.jpeg"},
        {{{L"JPEG", L"jpg;jpeg", L"jpg"}}, L"", {Click(kSecondRow)}, L"a.jpeg"},
        {{{L"Archives", L"tar.gz", L"tar.gz"}}, L"", {Type(L"backup.tar.gz")}, L"backup.tar.gz"},
        {{{L"Archives", L"tar.gz", L"tar.gz"}}, L"backup.tar.gz", {}, L"backup.tar.gz"},
    };
    for (auto const& each : cases) {
        filters = each.filters;
        Steps steps = each.steps;
        steps.push_back(Click(kOk));
        EXPECT_EQ(Save(each.name, steps), each.chosen);
    }
}

// Where any extension will do, the newer windows keep the one that is there.
TEST_P(FileDialogs, FollowTheTypeThatPeopleChoose)
{
    bool const isNew = GetParam() == 10;
    // Tab leads from the name to the type, and Down chooses the second one.
    Steps const steps = {Press(VK_TAB), Press(VK_DOWN), Click(kOk)};
    EXPECT_EQ(Save(L"report", steps), isNew ? L"report.png" : L"report");
    // Now the second type has an extension of its own, and both systems exchange png for it.
    filters[1] = {L"JPEG", L"jpg", L"jpg"};
    EXPECT_EQ(Save(L"report", steps), L"report.jpg");
}

// The release of the Return key that accepted the name is no answer to the question.
TEST_P(FileDialogs, ReplaceNoFileUnasked)
{
    constexpr ULong32 kAsks = Dialog::kNavConfirmOverwrite;
    std::ofstream(folder.path / "shot.png") << "old";
    // The release of Return comes with the question already open, yet the click on Yes still has
    // to find it there.
    EXPECT_EQ(Save(L"shot", {Press(VK_RETURN), Answer(UI_MessageBox::kYes)}, kAsks), L"shot.png");
    EXPECT_EQ(Save(L"shot",
                  {Press(VK_RETURN), Answer(UI_MessageBox::kNo),
                      [this] { EXPECT_FALSE(window.UI_IsDisabled()) << "It looks so."; }},
                  kAsks),
        L"");
    // After No the old name is selected again, whether it was accepted by key or by button: "new"
    // replaces it instead of being added to it.
    for (auto const& save : {Press(VK_RETURN), Click(kOk)}) {
        Steps const steps = {save, Answer(UI_MessageBox::kNo), Type(L"new"), Press(VK_RETURN)};
        EXPECT_EQ(Save(L"shot", steps, kAsks), L"new.png");
    }
    // Without the flag the file that is there is accepted with no question.
    EXPECT_EQ(Save(L"shot", {Press(VK_RETURN)}), L"shot.png");

    // With .png these 251 letters make 255, the longest name that common Linux file systems take.
    // One letter more is refused with a message, and the dialog stays open.
    std::wstring const longest(251, L'a');
    EXPECT_EQ(Save(L"", {Type(longest), Press(VK_RETURN)}, kAsks), longest + L".png");
    EXPECT_EQ(
        Save(L"", {Type(longest + L"a"), Press(VK_RETURN), Answer(UI_MessageBox::kOK)}, kAsks),
        L"");

    // A folder has this name, so no file can be saved under it, flag or no flag.
    std::filesystem::create_directory(folder.path / "scene.png");
    EXPECT_EQ(Save(L"", {Type(L"scene"), Press(VK_RETURN), Answer(UI_MessageBox::kOK)}), L"");
    // A file that is there but cannot be written is refused as well, though nobody asked for a
    // question before replacing.
    std::filesystem::permissions(folder.path / "shot.png", std::filesystem::perms::owner_read);
    EXPECT_EQ(Save(L"shot", {Press(VK_RETURN), Answer(UI_MessageBox::kOK)}), L"");
}

TEST_P(FileDialogs, LeaveTheTypeAloneWhenPeopleGiveUp)
{
    // Both names exist, so the question comes up whether or not the type adds an extension.
    for (auto const* const name : {"shot", "shot.png"})
        std::ofstream(folder.path / name) << "old";
    OS_FileSaveAsDialog dialog(
        content.get(), filters, 0, L"shot", Flags<ULong32>(Dialog::kNavConfirmOverwrite));
    dialog.SetDefaultDirectory(folder.GetPath());
    InFileDialog({Press(VK_TAB), Press(VK_DOWN), Press(VK_RETURN), Answer(UI_MessageBox::kNo)});
    dialog.RunModal();
    EXPECT_EQ(dialog.GetResponse(), Dialog::kResponseCancel);
    // The type that people had chosen before they gave up must not reach the caller, which still
    // sees the first one.
    EXPECT_EQ(dialog.GetSelectedFilterIndex(), 0u);
}

TEST_P(FileDialogs, LetKeysPassAPlaceThatDoesNotOpen)
{
    using std::filesystem::perms;
    // Documents point to this folder, so one of the places cannot be read by an ordinary user.
    std::filesystem::permissions(userFolders.home.path / "Locked", perms::none);
    OS_FileOpenDialog dialog(content.get(), {}, 0, Flags<ULong32>());
    dialog.SetDefaultDirectory(userFolders.home / L"Desktop");
    // The second Shift+Tab goes on from the list to the places. The first Down meets Locked and
    // the next one must still reach Films; Tab then leads to the list, where Down and Return open
    // a.mov.
    InFileDialog({Press(VK_TAB, {VK_SHIFT}), Press(VK_TAB, {VK_SHIFT}), // from the name to them
        Press(VK_DOWN), Press(VK_DOWN), Press(VK_TAB), Press(VK_DOWN), Press(VK_RETURN)});
    {
        // Permissions do not hold back root, so the dialog runs as an ordinary user. This ends
        // before the permissions are changed back.
        ScOrdinaryUser const user;
        dialog.RunModal();
    }
    EXPECT_EQ(dialog.GetFile().FullPath(), userFolders.home / L"Films/a.mov");
    // Otherwise later tests would find the place shut, as all tests share this home.
    std::filesystem::permissions(userFolders.home.path / "Locked", perms::owner_all);
}

// The one that people are in stays marked, so that they can try the other again.
TEST_P(FileDialogs, OpenAPlaceThatDidNotOpenBefore)
{
    auto const films = userFolders.home.path / "Films", away = userFolders.home.path / "Away";
    // Makes a step out of a renaming. The paths are copied into it, because it runs later.
    auto const rename = [](auto const& from, auto const& to) {
        return [=] { std::filesystem::rename(from, to); };
    };
    auto const click = Click({80, 115});
    OS_FileOpenDialog dialog(content.get(), {}, 0, Flags<ULong32>());
    dialog.SetDefaultDirectory(userFolders.home / L"Desktop");
    // Films is away at the first click and back at the second. The time between them keeps the two
    // clicks on one point from being taken together.
    InFileDialog({rename(films, away), click, rename(away, films), [this] { desk.Advance(1000); },
        click, Click(kFirstRow, 2)});
    dialog.RunModal();
    EXPECT_EQ(dialog.GetFile().FullPath(), userFolders.home / L"Films/a.mov");
}

TEST_P(FileDialogs, RefuseFoldersThatTakeNothing)
{
    using std::filesystem::perms;
    // Taking these bits from Scenes leaves it readable but open to no new file.
    constexpr auto kWrite = perms::owner_write | perms::group_write | perms::others_write;
    std::filesystem::permissions(folder.path, perms::all);
    std::filesystem::permissions(folder.path / "Scenes", perms::all & ~kWrite);
    // Optional, so that the test can go back to its own rights halfway and give them up again.
    std::optional<ScOrdinaryUser> user(std::in_place);
    EXPECT_EQ(Save(L"", {Type(L"Scenes/new"), Press(VK_RETURN)}), L"");
    // The refused name stays in the dialog; Control+A selects it and another one is typed over it.
    EXPECT_EQ(Save(L"",
                  {Type(L"Scenes/new"), Press(VK_RETURN), Press('A', {VK_CONTROL}), Type(L"new"),
                      Press(VK_RETURN)}),
        L"new.png");
    // What is there can be replaced, also by its name without the extension.
    user.reset();
    // The test puts a file into Scenes with its own rights and shuts the folder again. Replacing
    // the contents of a file needs the right to write that file, not its folder, so "Scenes/shot"
    // is accepted although "Scenes/new" was not.
    std::filesystem::permissions(folder.path / "Scenes", perms::all);
    std::ofstream(folder.path / "Scenes" / "shot.png") << "old";
    std::filesystem::permissions(folder.path / "Scenes" / "shot.png", perms::all);
    std::filesystem::permissions(folder.path / "Scenes", perms::all & ~kWrite);
    user.emplace();
    EXPECT_EQ(Save(L"", {Type(L"Scenes/shot"), Press(VK_RETURN)}), L"Scenes/shot.png");
    // Back to the test's own rights first, since only the owner of a folder or root may change its
    // permissions.
    user.reset();
    std::filesystem::permissions(folder.path / "Scenes", perms::owner_all);
}

TEST_P(FileDialogs, GoOnWithTheNameInANewFolder)
{
    // Return creates the folder and enters it, with the keys back in the name field. Control+A and
    // "b" then replace the proposed "a".
    EXPECT_EQ(Save(L"a",
                  {Click(kNewFolder), Type(L"Day"), Press(VK_RETURN), Press('A', {VK_CONTROL}),
                      Type(L"b"), Press(VK_RETURN)}),
        L"Day/b.png");
}

// Such as one that plays and stops by Space
TEST_P(FileDialogs, KeepTheirKeysFromFiltersOfTheHost)
{
    struct Filter : ui::UI_SubView {
        // Swallows each key that it is shown.
        bool UI_DoPreKeyboardEvent(UI_Node*, ui::KeyboardEvent const&) override { return true; }
    };
    auto const filter = Show(new Filter, {0, 0, 10, 10});
    // Registers the filter for the length of this test and takes it off again at the end.
    ui::UI_NodeManager::AddAndRemoveKeyboardEventFilterNode const adding(&manager, filter.get());
    // The blank and the letters arrive whole, so the filter did not see them while the file window
    // had the keys.
    EXPECT_EQ(Save(L"", {Type(L"a b"), Press(VK_RETURN)}), L"a b.png");
}

TEST_P(FileDialogs, ChooseAFolder)
{
    // With nothing selected, Return means the folder that people are in, as in the second case. A
    // new folder is selected once it has its name, so the button takes it at once. photo.jpg is a
    // file and therefore no answer.
    struct {
        char const* name;
        Steps steps;
        std::wstring chosen;
    } const cases[] = {
        {"click", {Click(kFirstRow), Click(kOk)}, L"Scenes"},
        {"inside", {Click(kFirstRow, 2), Press(VK_RETURN)}, L"Scenes"},
        {"typed", {Type(L"Scenes"), Press(VK_RETURN)}, L"Scenes"},
        {"new by mouse", {Click(kNewFolder), Type(L"Day 1"), Press(VK_RETURN), Click(kOk)},
            L"Day 1"},
        {"new, then at once the button",
            {Click(kNewFolder), Type(L"Day 3"), Answer(UI_MessageBox::kOK), Click(kOk)}, L"Day 3"},
        {"new by keys",
            {Press(VK_TAB), Press(VK_TAB), Press(VK_TAB), Press(VK_SPACE), Type(L"Day 2"),
                Press(VK_RETURN), Press(VK_TAB), Press(VK_RETURN)},
            L"Day 2"},
        {"no such folder", {Type(L"photo.jpg"), Press(VK_RETURN)}, L""},
        {"Escape", {Press(VK_ESCAPE)}, L""},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        EXPECT_EQ(ChooseFolder(each.steps), each.chosen);
    }
}

// It shows the name of the one that people are in.
TEST_P(FileDialogs, MeanTheSameFolderByANameThatIsChangedBack)
{
    // Scenes holds another folder named Scenes, so the same word could also lead one level deeper.
    std::filesystem::create_directories(folder.path / "Scenes" / "Scenes");
    // The x and Backspace change the field and restore its text. It must still mean the folder
    // that is shown, not Scenes/Scenes.
    EXPECT_EQ(ChooseFolder({Click(kFirstRow, 2), Click(kName), Press(VK_END), Type(L"x"),
                  Press(VK_BACK), Press(VK_RETURN)}),
        L"Scenes");
}

// The parent may lie deep in its window, which nobody can use or close meanwhile.
TEST_P(FileDialogs, HoldTheWindowAroundTheirParent)
{
    auto const panel = Show(new ui::UI_SubView, {0, 0, 200, 200});
    // Lies two levels below the window, so the dialog has to find the window around it by itself.
    auto const view = Add<ui::UI_SubView>(*panel, {0, 0, 100, 100});
    ui::TestWindow other;
    other.UI_Show(true);
    other.UI_Activate();
    OS_FileOpenDialog dialog(view.get(), {}, 0, Flags<ULong32>());
    InFileDialog({[&] {
        EXPECT_FALSE(IsWindowEnabled(window.GetPlatformWindow()));
        EXPECT_TRUE(IsWindowEnabled(other.GetPlatformWindow()));
        // Takes the parent out of its window while the dialog is open. The window was disabled for
        // it and must be enabled again all the same.
        panel->ChildRemove(view);
    }});
    dialog.RunModal();
    EXPECT_TRUE(IsWindowEnabled(window.GetPlatformWindow()));
    // The other window was active before the dialog opened, so it gets the activation back, not
    // the dialog's owner.
    EXPECT_EQ(GetActiveWindow(), other.GetPlatformWindow());
}

// A dialog that the host began goes over the same window, before the file window or while that is
// open, and either may end first.
TEST_P(FileDialogs, HoldTheirOwnerTogetherWithOtherDialogs)
{
    HWND const owner = window.GetPlatformWindow();
    for (bool const beginsBefore : {true, false}) {
        for (bool const endsBefore : {true, false}) {
            SCOPED_TRACE(::testing::Message() << beginsBefore << endsBefore);
            ui::UI_Dialog dialog(supplier, L"Export", {0, 0}, {200, 100}, false, &window, true);
            HWND fileWindow = nullptr;
            if (beginsBefore)
                dialog.BeginModal();
            InDialog([&] {
                // Kept before the other dialog can begin and take the activation, since the
                // message below has to reach the file window.
                fileWindow = GetActiveWindow();
                if (!beginsBefore)
                    dialog.BeginModal();
                if (endsBefore)
                    dialog.EndModal();
                // The file window is open in all four rounds at this point, so the owner stays
                // disabled even if the other dialog has already ended.
                EXPECT_FALSE(IsWindowEnabled(owner));
                // Goes straight to the file window, which need not be the active one here.
                PostMessageW(fileWindow, WM_CLOSE, 0, 0);
            });
            OS_FileOpenDialog(content.get(), {}, 0, Flags<ULong32>()).RunModal();
            // If the other dialog has ended, the owner is free as soon as the file window closes.
            // Otherwise that dialog goes on holding it and gets the activation.
            EXPECT_EQ(IsWindowEnabled(owner) != 0, endsBefore);
            EXPECT_EQ(GetActiveWindow(), endsBefore ? owner : dialog.GetPlatformWindow());
            // For two of the four rounds this is a second call, which must change nothing.
            dialog.EndModal();
            EXPECT_TRUE(IsWindowEnabled(owner));
            EXPECT_EQ(GetActiveWindow(), owner);
        }
    }
}

TEST_P(FileDialogs, WakeNoOtherWindowAsTheyEnd)
{
    struct OtherWindow : ui::TestWindow {
        void UI_HandleOSEvent(ui::OS_Event* event) override
        {
            // Counts activations alone: WM_ACTIVATE also comes when a window loses the activation,
            // then with WA_INACTIVE.
            activations += event->GetMsg() == WM_ACTIVATE && event->GetWParam() != WA_INACTIVE;
            TestWindow::UI_HandleOSEvent(event);
        }
        int activations = 0;
    } other;
    other.UI_Show(true);
    auto const field = Show(new controls::UI_TextEdit, {0, 0, 100, 20});
    FileDialogTest::ControlTest::Click(*field);
    Open({Press(VK_ESCAPE)});
    EXPECT_EQ(other.activations, 0);
    // Goes into the field only if closing the dialog gave back the focus inside the window too,
    // not just the activation.
    desk.Type(L"goes on");
    EXPECT_EQ(field->GetValue(), L"goes on");
}

TEST_P(FileDialogs, GoOnWhenTheirFolderVanishes)
{
    std::filesystem::create_directories(folder.path / "Scenes" / "1" / "a");
    // Three double clicks lead through Scenes and 1 into a. Then all three vanish, and Backspace
    // has to climb to the nearest folder that is left, where IMG.JPG has moved up to the first
    // row.
    EXPECT_EQ(Open({Click(kFirstRow, 2), Click(kFirstRow, 2), Click(kFirstRow, 2),
                  [&] { std::filesystem::remove_all(folder.path / "Scenes"); }, Press(VK_BACK),
                  Click(kFirstRow, 2)}),
        L"IMG.JPG");
}

// Nothing else happens then that would wake them.
TEST_P(FileDialogs, EndWithTheirCloseBoxOrTheirOwner)
{
    // Goes up before and after each dialog. The second step keeps the number of its own: during
    // the first dialog both are 1 and the check fails, but once that has ended the count is 2 or
    // more and a leftover step passes.
    int runs = 0;
    auto const runUntil = [&](ui::UI_Node* parent, std::function<void()> const& end) {
        InDialog(end);
        InDialog([&, run = ++runs] { EXPECT_NE(run, runs) << "It is still open."; });
        OS_FileOpenDialog dialog(parent, {}, 0, Flags<ULong32>());
        dialog.RunModal();
        EXPECT_EQ(dialog.GetResponse(), Dialog::kResponseCancel);
        EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
        ++runs;
    };
    runUntil(content.get(), [&] {
        RECT place = {};
        // The close box is found from the corner of the window, since its place depends on where
        // the dialog stands.
        GetWindowRect(GetActiveWindow(), &place);
        desk.Click({place.right - 30, place.top + 15});
    });
    ui::TestWindow owner;
    owner.UI_Show(true);
    // Here the dialog's owner goes while the dialog is open, and RunModal has to return by itself
    // with Cancel.
    runUntil(&owner, [&] { DestroyWindow(owner.GetPlatformWindow()); });
    ui::UI_Dialog dialog(supplier, L"Export", {0, 0}, {200, 100}, false, &window, true);
    dialog.BeginModal();
    runUntil(&dialog, [&] {
        // The owner is a modal dialog this time. It ends first and its window goes after that, yet
        // the file window must still close.
        dialog.EndModal();
        DestroyWindow(dialog.GetPlatformWindow());
    });
}

// Such as one that a thread brought, over another window
TEST_P(FileDialogs, GiveTheirOwnerBackAtOnceThoughAMessageCameLater)
{
    ui::TestWindow other;
    other.UI_Show(true);
    ui::OS_Window* chooser = nullptr;
    InDialog([&] {
        EXPECT_TRUE(manager.HasModalWindow());
        EXPECT_EQ(manager.GetModalWindow(), nullptr) << "It is one of the system.";
        // Remembered before the message opens, since that becomes the active window afterwards.
        chooser = ui::OS_Window::UI_GetWindow(GetActiveWindow());
        messagebox::ShowNote(supplier, L"", L"Rendered.", &other);
    });
    InDialog([&] {
        // Ends the older of the two windows first, while the message over the other window is
        // still open.
        chooser->UI_Activate();
        desk.Press(VK_ESCAPE);
    });
    InDialog([&] {
        // The owner must be free at this moment already. Waiting for the message, which belongs to
        // another window, would hold up people for nothing.
        EXPECT_TRUE(IsWindowEnabled(window.GetPlatformWindow()));
        EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
        GetOpen<UI_MessageBox>().PostClose();
    });
    OS_FileOpenDialog(content.get(), {}, 0, Flags<ULong32>()).RunModal();
    EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
    EXPECT_FALSE(manager.HasModalWindow());
}

TEST_P(FileDialogs, EndWithTheirOwnerAlsoWhilePeopleAreAsked)
{
    std::ofstream(folder.path / "shot.png") << "old";
    ui::TestWindow owner;
    owner.UI_Show(true);
    OS_FileSaveAsDialog dialog(
        &owner, filters, 0, L"shot", Flags<ULong32>(Dialog::kNavConfirmOverwrite));
    dialog.SetDefaultDirectory(folder.GetPath());
    // shot.png exists, so Return brings the question, and the owner's window is destroyed while
    // that waits for an answer. Both the question and the file window have to end.
    InFileDialog({Press(VK_RETURN), [&] { DestroyWindow(owner.GetPlatformWindow()); }});
    dialog.RunModal();
    EXPECT_EQ(dialog.GetResponse(), Dialog::kResponseCancel);
}

TEST_P(FileDialogs, GiveTheKeysBackToTheOneBelow)
{
    OS_FileOpenDialog below(content.get(), {}, 0, Flags<ULong32>());
    below.SetDefaultDirectory(folder.GetPath());
    // Runs inside the lower dialog. Escape is queued before the upper one runs, because that call
    // returns only when it has closed; the name and Return are queued after it and so reach the
    // lower one.
    InDialog([&] {
        InDialog(Press(VK_ESCAPE));
        OS_FileOpenDialog(content.get(), {}, 0, Flags<ULong32>()).RunModal();
        InDialog(Type(L"photo.jpg"));
        InDialog(Press(VK_RETURN));
    });
    below.RunModal();
    EXPECT_EQ(GetName(below.GetFile().FullPath()), L"photo.jpg");
}

// Each of two windows of the program may have one open.
TEST_P(FileDialogs, AreGoneAtOnceWhenPeopleCloseTheOneBelow)
{
    ui::TestWindow other;
    other.UI_Show(true);
    OS_FileOpenDialog below(content.get(), {}, 0, Flags<ULong32>());
    below.SetDefaultDirectory(folder.GetPath());
    InDialog([&] {
        HWND const first = GetActiveWindow();
        HWND second = nullptr;
        InDialog([&, first] {
            second = GetActiveWindow();
            // Click aims at the active window, so the lower dialog is activated before its Cancel
            // is pressed.
            SetActiveWindow(first);
            Click(kCancel)();
        });
        InDialog([&, first] {
            // The lower dialog has to vanish at once, although its RunModal cannot return before
            // the upper one does, which was started from inside it.
            EXPECT_FALSE(IsWindowVisible(first));
            PostMessageW(second, WM_CLOSE, 0, 0);
        });
        OS_FileOpenDialog(&other, {}, 0, Flags<ULong32>()).RunModal();
        PostMessageW(nullptr, WM_NULL, 0, 0); // as if a message had opened it
    });
    below.RunModal();
    EXPECT_EQ(below.GetResponse(), Dialog::kResponseCancel);
}

// Names are bytes, and paths as long as people make them.
TEST_P(FileDialogs, FindEveryFileAgain)
{
    std::filesystem::path deep = folder.path;
    // Five names of 100 letters make a path far beyond the 260 characters of MAX_PATH.
    for (int i = 0; i < 5; ++i)
        deep /= std::string(100, char('a' + i));
    std::filesystem::create_directories(deep);
    OS_FileOpenDialog dialog(content.get(), {}, 0, Flags<ULong32>());
    // Takes the part of the path below the test's folder and puts it behind the folder as the
    // dialogs know it.
    dialog.SetDefaultDirectory(folder.GetPath()
        + zylcore::utility::UTF8to16(deep.string().substr(folder.path.string().size())));
    // The first name contains a byte that never occurs in UTF-8, and others contain a line break
    // or quotes. Exists is true only if the path that comes back still leads to the same bytes on
    // the disk.
    for (std::string const name : {"b\xFF\xC3.jpg", "\xEF\xBF\xBD", "a\nb", "\"a\" b"}) {
        std::ofstream(deep / name) << "shot";
        InFileDialog({Click(kFirstRow), Click(kOk)});
        dialog.RunModal();
        EXPECT_TRUE(dialog.GetFile().Exists()) << name;
        // Leaves the folder empty, so that the next file is in the first row again.
        std::filesystem::remove(deep / name);
    }
}

TEST_P(FileDialogs, OpenAFolderBelowTheOneWhereTheProgramRuns)
{
    auto const before = std::filesystem::current_path();
    std::filesystem::current_path(folder.path);
    OS_FileOpenDialog dialog(content.get(), {}, 0, Flags<ULong32>());
    // A relative folder, which counts from the working directory set above.
    dialog.SetDefaultDirectory(L"Scenes");
    InFileDialog({Click(kFirstRow, 2)});
    dialog.RunModal();
    EXPECT_EQ(GetName(dialog.GetFile().FullPath()), L"Scenes/harbour.png");
    // The working directory belongs to the whole process, and the test's folder is about to go.
    std::filesystem::current_path(before);
}

// A suite with a name of its own takes part in this instantiation alone, so its tests do not run
// for version 5.
class NewFileDialogs : public FileDialogs { };
INSTANTIATE_TEST_SUITE_P(Systems, NewFileDialogs, ::testing::Values(10));

TEST_P(NewFileDialogs, AskTheHostAboutNames)
{
    std::vector<std::wstring> asked;
    // Refuses one name by its answer and one by an exception. Either way the dialog must stay open
    // for another try, and the exception must not leave the owner disabled.
    auto const validator = [&](UTF16String const& name) {
        asked.push_back(name);
        if (name == L"throws")
            throw std::runtime_error("no such name");
        return name != L"bad";
    };
    EXPECT_EQ(Save(L"",
                  {Type(L"bad"), Press(VK_RETURN), Press('A', {VK_CONTROL}), Type(L"throws"),
                      Press(VK_RETURN), Press('A', {VK_CONTROL}), Type(L"good"), Press(VK_RETURN)},
                  0, validator),
        L"good.png");
    // The host is asked about the name as it was typed, before .png is added.
    EXPECT_THAT(asked, ElementsAre(L"bad", L"throws", L"good"));
    EXPECT_TRUE(IsWindowEnabled(window.GetPlatformWindow()));
}

TEST_P(NewFileDialogs, ProposeTheNameOfAFileThatPeopleClickOn)
{
    std::ofstream(folder.path / "a.png") << "old";
    // Tab and Down show all types first; the rows are then Scenes, a.png and IMG.JPG.
    auto const chooseAll = [&](Steps steps) {
        Steps all = {Press(VK_TAB), Press(VK_DOWN), Click(kThirdRow)}; // of every type: IMG.JPG
        all.insert(all.end(), steps.begin(), steps.end());
        return all;
    };
    // The clicked file replaces the proposed name and keeps its own extension.
    EXPECT_EQ(Save(L"report", chooseAll({Click(kOk)})), L"IMG.JPG");
    EXPECT_EQ(Save(L"report", {Click(kFirstRow), Click(kOk), Press(VK_RETURN)}),
        L"Scenes/report.png"); // a folder leaves the name alone
}

TEST_P(NewFileDialogs, GrowWithTheInterface)
{
    auto const setScale = [this](float scale) {
        return [=] { manager.SetScaleMatrix({{0, 0}, {scale, scale}}); };
    };
    // Doubles a copy of the place: 400, 75 becomes 800, 150.
    auto const clickAtTwice = [this](PointT<Long32> place) { return Click(place += place); };
    EXPECT_EQ(Open({setScale(2), clickAtTwice(kSecondRow), clickAtTwice(kOk)}), L"IMG.JPG");
    setScale(1)();
    // The dialog grows and shrinks again while it is open, after which the usual places have to be
    // right.
    EXPECT_EQ(Open({setScale(2), setScale(1), Click(kSecondRow), Click(kOk)}), L"IMG.JPG");
    // Moves the window to the right and down, where a dialog of twice the size would no longer fit
    // on the screen unless it is moved.
    SetWindowPos(window.GetPlatformWindow(), nullptr, 400, 200, 1200, 700, SWP_NOZORDER);
    Open({setScale(2), [] {
              RECT place = {};
              GetWindowRect(GetActiveWindow(), &place);
              EXPECT_LE(place.right, 1920);
              EXPECT_LE(place.bottom, 1040); // above the task bar
          }});
    setScale(1)();
}

// What a screen reader says while people work by keys, in their language
TEST_P(NewFileDialogs, SpeakToThoseWhoDoNotSeeThem)
{
    // Collects names from here on, both of what gets the focus and of alerts.
    SpokenNames const spoken{EVENT_OBJECT_FOCUS, EVENT_SYSTEM_ALERT};
    // Translates a single text, so the list below shows Abbrechen among names that keep their
    // English wording.
    zylcore::config::Localizer::Get().SetTexts({{"$$$/platform/dialogs/Cancel", L"Abbrechen"}});
    // People go from the name to the list, down two rows and back to the name. The unknown x
    // brings an alert instead of a new focus, and three Tabs then pass the type and both buttons.
    Open({[&] { EXPECT_EQ(GetSpokenName(GetFocus(), OBJID_CLIENT, 0), L"File name"); },
        Press(VK_TAB, {VK_SHIFT}), Press(VK_DOWN), Press(VK_DOWN), Press(VK_TAB), Type(L"x"),
        Press(VK_RETURN), Press(VK_TAB), Press(VK_TAB), Press(VK_TAB),
        [&] {
            EXPECT_THAT(spoken.all,
                ElementsAre(L"File name", L"Files", L"Scenes", L"IMG.JPG", L"File name",
                    L"There is no file \u201Cx\u201D here.", L"File type", L"Open", L"Abbrechen"));
        }});
    // The localizer is shared, so later tests would find the translation still in place.
    zylcore::config::Localizer::Get().SetTexts({});
}

// What a test lays down takes the same road as what people choose.
TEST_P(NewFileDialogs, TakeAnswersThatWereLaidDown)
{
    auto& answers = desk.settings.dialogAnswers;
    // An answer says whether people accepted, what they chose and which type, counted from 1. With
    // type 1, Pictures, photo.jpg becomes photo.png; with type 2, all files, it keeps its
    // extension.
    answers = {{true, {folder / L"photo.jpg"}, 1}};
    EXPECT_EQ(Save(L"", {}), L"photo.png");
    answers = {{true, {folder / L"photo.jpg"}, 1}};
    // The flag keeps the whole name, so the extension is added behind jpg instead of replacing it.
    EXPECT_EQ(Save(L"", {}, Dialog::kNavKeepNameOnSelection), L"photo.jpg.png");
    answers = {{true, {folder / L"photo.jpg"}, 2}};
    EXPECT_EQ(Save(L"", {}), L"photo.jpg");
    answers = {{true, {folder / L"photo.jpg", folder / L"notes.txt"}, 1}};
    EXPECT_EQ(Open({}, Dialog::kNavAllowMultipleSelection), L"photo.jpg, notes.txt");
    answers = {{false, {}, 1}};
    EXPECT_EQ(Open({}), L"");
    // Two of them, since each dialog uses up one. Accepting without a path counts as giving up,
    // even where a name was proposed.
    answers = {{true, {}, 1}, {true, {}, 1}}; // something without a path
    EXPECT_EQ(Open({}), L"");
    EXPECT_EQ(Save(L"a", {}), L"");
}

class FileUtilsTest : public FileDialogTest { };

TEST_F(FileUtilsTest, AskForOneFile)
{
    // Queues the steps for a question that may follow; the file itself comes from the answers laid
    // down below.
    auto const ask = [this](bool open, Steps const& steps) {
        InFileDialog(steps);
        return GetName(utility::FileUtils::DoSimpleFileDialog("JPG", open, content.get()));
    };
    auto& answers = desk.settings.dialogAnswers;
    answers = {{true, {folder / L"photo.jpg"}, 1}};
    EXPECT_EQ(ask(/*open=*/true, {}), L"photo.jpg");
    answers = {{true, {folder / L"new"}, 1}};
    EXPECT_EQ(ask(/*open=*/false, {}), L"new"); // as it was typed
    // The first answer picks a file that exists. Alt+N declines to replace it and the dialog comes
    // back, where the second answer gives up. That none is left proves that both were used.
    answers = {{true, {folder / L"photo.jpg"}, 1}, {false, {}, 1}};
    EXPECT_EQ(ask(/*open=*/false, {Press('N', {VK_MENU})}), L""); // it is not to be replaced
    EXPECT_TRUE(answers.empty());
    answers = {{true, {folder / L"photo.jpg"}, 1}};
    // Alt+Y agrees, so a single answer is enough.
    EXPECT_EQ(ask(/*open=*/false, {Press('Y', {VK_MENU})}), L"photo.jpg");
}

// As hosts do who call the system themselves
TEST_F(FileUtilsTest, FitWhatIsChosenIntoTheCallersRoom)
{
    std::vector<wchar_t> file(1000);
    OPENFILENAMEW request = {};
    request.lStructSize = sizeof request;
    request.hwndOwner = window.GetPlatformWindow();
    request.lpstrFile = file.data();
    request.nMaxFile = static_cast<DWORD>(file.size());
    request.Flags = OFN_ALLOWMULTISELECT;
    desk.settings.dialogAnswers = {
        {true, {folder / L"Scenes/harbour.png", folder / L"notes.txt"}, 1}};
    EXPECT_TRUE(GetOpenFileNameW(&request));
    // One file lies in Scenes and the other above it, so the shared folder comes first and
    // nFileOffset leads to the first name below it. The comparison stops at the null between the
    // names.
    EXPECT_STREQ(file.data() + request.nFileOffset, L"Scenes/harbour.png");

    SpokenNames const spoken{EVENT_SYSTEM_ALERT};
    std::wstring const start = folder.GetPath();
    request.lpstrInitialDir = start.c_str();
    // No path in the test's folder fits into five characters. The dialog says so and stays open,
    // and the Escape after it makes the call fail.
    request.nMaxFile = 5;
    // An empty text in the buffer proposes no name.
    file[0] = 0;
    InFileDialog({Type(L"notes.txt"), Press(VK_RETURN), Press(VK_ESCAPE)});
    EXPECT_FALSE(GetOpenFileNameW(&request));
    EXPECT_THAT(spoken.all, ElementsAre(L"The path of this file is too long."));
}

TEST_F(FileUtilsTest, ShowAFileInTheFileBrowser)
{
    // A reference, so that addresses opened later on show up in it.
    auto const& opened =
        static_cast<platform::HeadlessDesktop&>(platform::Desktop::Get()).scene.openedAddresses;
    // Blanks and quotes are escaped in the address, while the slashes stay.
    EXPECT_TRUE(utility::FileUtils::RevealAndSelectFile(L"/shots/take 1 \"b\".mov"));
    EXPECT_THAT(opened, ElementsAre(L"file:///shots/take%201%20%22b%22.mov"));
    // A relative path is turned down, as it names no place for a file address.
    EXPECT_FALSE(utility::FileUtils::RevealAndSelectFile(L"take 1"));
}

} // namespace
} // namespace zylui::dialogs
