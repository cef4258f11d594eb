#include "MainWindow.h"

#include "Export.h"
#include "zylcore/files/Paths.h"
#include "zylcore/text/Convert.h"
#include "zylui/containers/UI_SplitterView.h"
#include "zylui/dialogs/OS_FileOpenDialog.h"
#include "zylui/dialogs/OS_FileSaveAsDialog.h"
#include "zylui/dialogs/SimpleBoxes.h"

namespace shotlist {

using dialogs::OS_FileDialog;
using host::Follow;
using host::Place;

namespace {

using FileTypes = std::vector<dialogs::FileDialogFilterInfo>;
FileTypes const kLists = {{L"Shot lists", L"shots", L"shots"}};
FileTypes const kPages = {{L"Web pages", L"html", L"html"}};
Flags<ULong32> const kConfirmOverwrite(OS_FileDialog::kNavConfirmOverwrite);

Item MakeScene(std::wstring const& name)
{
    Item scene;
    scene.isScene = true;
    scene.name = name;
    return scene;
}

} // namespace

MainWindow::MainWindow(Settings& settings)
    : Window(kTitle, {960, 640}, /*leastSize=*/{760, 480})
    , mSettings(settings)
    , mTree(new ShotTree(mList))
    , mProperties(new Properties(mList))
{
    auto& page = Place<ui::UI_SubView>(GetContent(), {0, 0, 960, 640});
    mToolBar = &Place<UI_ToolBar>(page, {0, 8, 960, 28}, L"Main");
    Follow(*mToolBar, host::kGrowRight);
    auto& splitter = Place<UI_SplitterView>(
        page, {9, 44, 942, 587}, UI_SplitterView::kSplitVertical, /*percentage=*/0.64f);
    Follow(splitter, host::kGrowRight | host::kGrowDown);
    splitter.SetTopLeftView(mTree);
    splitter.SetBottomRightView(mProperties);

    BuildMenu();
    BuildToolBar();
    mTree->chosen = [this] { Update(); };
    mTree->dropped = [this](std::vector<Item> const& shots, int after) {
        host::EndEditing();
        mList.Add(shots, after);
    };
    mList.changed = [this](int itemID) {
        mTree->Update(itemID);
        Update();
    };
    New();
    RememberPlace(L"MainWindow");
}

bool MainWindow::MayClose()
{
    bool mayClose = false;
    Try([&] { mayClose = MayLoseList(); });
    return mayClose;
}

void MainWindow::UI_HandleOSEvent(ui::OS_Event* event)
{
    if (event->GetMsg() == WM_COMMAND && event->GetLParam() == 0) // from the menu
        Run(LOWORD(event->GetWParam()));
    Window::UI_HandleOSEvent(event);
}

void MainWindow::Try(std::function<void()> const& action)
{
    try {
        action();
    } catch (std::exception const& error) {
        dialogs::SimpleErrorMessageBox(
            UI_GetDrawSupplier(), kTitle, zylcore::utility::UTF8to16(error.what()), this);
    }
}

// Files

void MainWindow::New()
{
    if (!MayLoseList())
        return;
    mPath.clear();
    mList.Open({MakeScene(L"Scene 1")});
    mTree->UI_GainKeyboardFocus(ui::kFocusRestored);
}

void MainWindow::Open(std::wstring const& path)
{
    Try([&] {
        auto const time = GetTime(path);
        Scenes scenes = ReadFile(path);
        mPath = path;
        mTime = time;
        mList.Open(std::move(scenes));
        mTree->UI_GainKeyboardFocus(ui::kFocusRestored);
    });
}

std::wstring MainWindow::AskForPath(OS_FileDialog&& dialog) const
{
    dialog.SetDefaultDirectory(zylcore::filesupport::File(mPath).Parent().FullPath());
    dialog.RunModal();
    return dialog.GetFile().FullPath();
}

void MainWindow::ChooseAndOpen()
{
    if (!MayLoseList())
        return;
    std::wstring const path =
        AskForPath(dialogs::OS_FileOpenDialog(this, kLists, 0, Flags<ULong32>()));
    if (!path.empty())
        Open(path);
}

void MainWindow::Save()
{
    if (mPath.empty())
        SaveAs();
    else if (GetTime(mPath) == mTime || !zylcore::filesupport::FileExists(mPath)
        || dialogs::SimpleConfirmationBox(UI_GetDrawSupplier(), kTitle,
            L"\"" + GetListName() + L"\" has been changed by another program. Replace it?", this,
            L"Replace"))
        SaveTo(mPath);
}

void MainWindow::SaveAs()
{
    SaveTo(AskForPath(
        dialogs::OS_FileSaveAsDialog(this, kLists, 0, GetListName(), kConfirmOverwrite)));
}

void MainWindow::SaveTo(std::wstring const& path)
{
    if (path.empty())
        return;
    WriteFile(path, mList.GetScenes());
    mPath = path;
    mTime = GetTime(path);
    mList.SetSaved();
    Update();
}

bool MainWindow::MayLoseList()
{
    using Box = dialogs::UI_MessageBox;

    if (mList.IsSaved())
        return true;
    UI_Minimize(false);
    auto const answer = dialogs::messagebox::Messagebox(UI_GetDrawSupplier(), kTitle,
        L"Save the changes to \"" + GetListName() + L"\" first?",
        Box::kSave | Box::kDontSave | Box::kCancel, Box::kSave, Box::kCautionIcon, this);
    if (answer == Box::kSave)
        Save();
    return answer == Box::kDontSave || mList.IsSaved();
}

void MainWindow::Export()
{
    std::wstring const path =
        AskForPath(dialogs::OS_FileSaveAsDialog(this, kPages, 0, L"Shots", kConfirmOverwrite));
    if (!path.empty())
        shotlist::Export(*this, mList.GetScenes(), mSettings, path);
}

void MainWindow::Close()
{
    SendMessageW(GetPlatformWindow(), WM_CLOSE, 0, 0);
}

// Editing. The tree chooses what is new.

void MainWindow::NewScene()
{
    std::wstring const number = std::to_wstring(mList.GetScenes().size() + 1);
    mList.Add({MakeScene(L"Scene " + number)}, mTree->GetChosen());
    mTree->Rename();
}

void MainWindow::NewShot()
{
    Item shot;
    shot.name = L"Shot";
    Item const* const chosen = mList.Find(mTree->GetChosen());
    mList.Add({shot}, chosen ? GetLastID(*chosen) : 0);
    mTree->Rename();
}

void MainWindow::ChangeSettings()
{
    if (!EditSettings(*this, mSettings))
        return;
    ShowLook(mSettings);
    SaveSettings(mSettings);
}

} // namespace shotlist
