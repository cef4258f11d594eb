#include "MainWindow.h"

#include "Files.h"
#include "zylcore/files/Paths.h"
#include "zylcore/text/Convert.h"
#include "zylui/containers/UI_SplitterView.h"
#include "zylui/dialogs/OS_FileOpenDialog.h"
#include "zylui/dialogs/OS_FileSaveAsDialog.h"
#include "zylui/dialogs/SimpleBoxes.h"
#include "zylui/ui/NativeMenus.h"

namespace shotlist {

using dialogs::OS_FileDialog;
using host::Callback;
using host::Follow;
using host::Place;

namespace {

constexpr wchar_t kTitle[] = L"Shot list";

using FileTypes = std::vector<dialogs::FileDialogFilterInfo>;
FileTypes const kLists = {{L"Shot lists", L"shots", L"shots"}};
FileTypes const kPages = {{L"Web pages", L"html", L"html"}};

std::wstring GetFolder(std::wstring const& path)
{
    return zylcore::filesupport::File(path).Parent().FullPath();
}

// Where to write a file, empty when people gave up
std::wstring AskForPath(ui::UI_Node& parent, FileTypes const& types, std::wstring const& name,
    std::wstring const& folder)
{
    dialogs::OS_FileSaveAsDialog dialog(
        &parent, types, 0, name, Flags<ULong32>(OS_FileDialog::kNavConfirmOverwrite));
    dialog.SetDefaultDirectory(folder);
    dialog.RunModal();
    return dialog.GetFile().FullPath();
}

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
    page.UI_SetLayoutsChildren(true);
    constexpr float kInset = 51; // that a tool bar has on both sides, for its buttons on the right
    mToolBar = &Place<UI_ToolBar>(page, {12 - kInset, 8, 936 + kInset, 28}, L"Main");
    Follow(*mToolBar, host::kGrowRight);
    auto& splitter = Place<UI_SplitterView>(
        page, {12, 44, 936, 564}, UI_SplitterView::kSplitVertical, /*percentage=*/0.64f);
    Follow(splitter, host::kGrowRight | host::kGrowDown);
    splitter.SetTopLeftView(mTree);
    splitter.SetBottomRightView(mProperties);
    mStatus = &Place<StatusLine>(page, {0, 612, 960, 28});
    Follow(*mStatus, host::kGrowRight | host::kMoveDown);

    BuildMenu();
    BuildToolBar();
    mTree->chosen = [this] {
        mProperties->Show(mTree->GetChosen());
        UpdateCommands();
    };
    mTree->SetRowContextMenuCallback(
        Callback([this](TreeRowP, PointT<float> const& point, UI_Node& tree, ULong32) {
            if (ULong32 const id = ui::UI_DoContextMenu(*mMenus.at(L"&Shot"), tree, point))
                Run(id);
            return true;
        }));
    mList.changed = [this](int itemID) { ListChanged(itemID); };
    New();
}

void MainWindow::ListChanged(int itemID)
{
    mTree->Update(itemID);
    mProperties->Show(mTree->GetChosen());
    UpdateCommands();
    UI_SetTitle(GetListName() + (mList.IsSaved() ? L" - " : L"* - ") + kTitle);

    std::size_t shots = 0;
    double seconds = 0;
    for (Item const& scene : mList.GetScenes()) {
        shots += scene.shots.size();
        seconds += GetSeconds(scene);
    }
    mStatus->SetText(L"Scenes: " + std::to_wstring(mList.GetScenes().size()) + L"    Shots: "
        + std::to_wstring(shots) + L"    Length: " + ToText(seconds));
}

void MainWindow::UI_HandleOSEvent(ui::OS_Event* event)
{
    if (event->GetMsg() == WM_CLOSE && !MayClose())
        return;
    if (event->GetMsg() == WM_COMMAND && event->GetLParam() == 0) // from the menu
        Run(LOWORD(event->GetWParam()));
    Window::UI_HandleOSEvent(event);
}

// What people type is a change only when they are done. Then they go on from there.
void MainWindow::EndEditing()
{
    UI_Node* const focused = UI_GetKeyboardFocusLeafNode();
    boost::intrusive_ptr<UI_TextEdit> const field(
        focused ? ui::FindParentNodeOfType<UI_TextEdit>(focused, /*allowNull=*/true) : nullptr);
    if (!field)
        return;
    auto const selection = field->GetSelection();
    field->UI_LoseKeyboardFocus();
    if (!field->UI_IsChildOf(*this))
        return; // it was there for the editing alone
    field->UI_GainKeyboardFocus(ui::kFocusRestored);
    field->SetSelection(selection);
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
        Scenes scenes = ReadFile(path);
        mPath = path;
        mFileTime = GetFileTime(path);
        mList.Open(std::move(scenes));
        mTree->UI_GainKeyboardFocus(ui::kFocusRestored);
    });
}

void MainWindow::ChooseAndOpen()
{
    if (!MayLoseList())
        return;
    dialogs::OS_FileOpenDialog dialog(this, kLists, 0, Flags<ULong32>());
    dialog.SetDefaultDirectory(GetFolder(mPath));
    dialog.RunModal();
    if (dialog.GetResponse() == OS_FileDialog::kResponseOK)
        Open(dialog.GetFile().FullPath());
}

void MainWindow::Save()
{
    if (mPath.empty())
        SaveAs();
    else if (GetFileTime(mPath) == mFileTime || !zylcore::filesupport::FileExists(mPath)
        || dialogs::SimpleConfirmationBox(UI_GetDrawSupplier(), kTitle,
            L"Another program has changed \"" + GetFileName(mPath) + L"\". Replace it?", this,
            L"Replace"))
        SaveTo(mPath);
}

void MainWindow::SaveAs()
{
    std::wstring const path = AskForPath(*this, kLists, GetListName(), GetFolder(mPath));
    if (!path.empty())
        SaveTo(path);
}

void MainWindow::SaveTo(std::wstring const& path)
{
    WriteFile(path, mList.GetScenes());
    mPath = path;
    mFileTime = GetFileTime(path);
    mList.SetSaved();
    ListChanged(/*itemID=*/0);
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
    std::wstring const path = AskForPath(*this, kPages, L"Schedule", GetFolder(mPath));
    if (path.empty() || !MayEndExport())
        return;
    mExport.emplace(mList.GetScenes(), mSettings, path);
    mStatus->Follow(mExport->GetItem());
}

bool MainWindow::MayEndExport()
{
    if (!mExport || mExport->GetItem()->IsComplete())
        return true;
    if (!dialogs::SimpleConfirmationBox(UI_GetDrawSupplier(), kTitle,
            L"A schedule is still being exported. Stop that?", this, L"Stop", L"Go On"))
        return false;
    mExport->GetItem()->DoCancelProgress();
    return true;
}

void MainWindow::Close()
{
    SendMessageW(GetPlatformWindow(), WM_CLOSE, 0, 0);
}

bool MainWindow::MayClose()
{
    bool may = false;
    EndEditing();
    Try([&] { may = MayLoseList() && MayEndExport(); });
    return may;
}

// Editing. The tree chooses what is new.

void MainWindow::NewScene()
{
    std::wstring const name = L"Scene " + std::to_wstring(mList.GetScenes().size() + 1);
    mList.Add(L"New Scene", MakeScene(name), mTree->GetChosen());
    mTree->Rename();
}

void MainWindow::NewShot()
{
    Item shot;
    shot.name = L"Shot";
    Item const* const chosen = mList.Find(mTree->GetChosen());
    mList.Add(L"New Shot", shot, chosen ? GetLastID(*chosen) : 0);
    mTree->Rename();
}

void MainWindow::Duplicate()
{
    int const id = mTree->GetChosen();
    mList.Add(L"Duplicate", *mList.Find(id), id);
}

// Looks

void MainWindow::ChangeSettings()
{
    if (EditSettings(*this, mSettings))
        SettingsChanged();
}

void MainWindow::ToggleDark()
{
    mSettings.isDark = !mSettings.isDark;
    SettingsChanged();
}

void MainWindow::SettingsChanged()
{
    ShowLook(mSettings);
    UpdateCommands();
    SaveSettings(mSettings);
}

} // namespace shotlist
