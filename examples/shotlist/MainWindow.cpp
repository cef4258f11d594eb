#include "MainWindow.h"

#include "Files.h"
#include "zylcore/text/Convert.h"
#include "zylcore/text/Text.h"
#include "zylui/containers/UI_SplitterView.h"
#include "zylui/controls/OS_Menu_WIN.h"
#include "zylui/dialogs/OS_FileOpenDialog.h"
#include "zylui/dialogs/OS_FileSaveAsDialog.h"
#include "zylui/dialogs/SimpleBoxes.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/NativeMenus.h"

namespace shotlist {

using dialogs::OS_FileDialog;
using host::Callback;
using host::Follow;
using host::Place;

namespace {

constexpr wchar_t kTitle[] = L"Shot list";

std::vector<dialogs::FileDialogFilterInfo> const kLists = {{L"Shot lists", L"shots", L"shots"}};
std::vector<dialogs::FileDialogFilterInfo> const kPages = {{L"Web pages", L"html", L"html"}};

constexpr Flags<unsigned char> kControl(ui::kModKeyControl);
constexpr Flags<unsigned char> kControlShift(ui::kModKeyControl | ui::kModKeyShift);
constexpr Flags<unsigned char> kNone;

constexpr ui::KeyboardCode Key(wchar_t letter)
{
    return ui::KeyboardCode::CreateFromKeyboardChar(letter, /*keypad=*/false);
}

} // namespace

// What stands in the menus, and in the tool bar when it has a picture. The number of a command is
// its place here, counted from 1.
struct MainWindow::Command {
    wchar_t const* menu;
    wchar_t const* text; // null: a line between commands
    ui::KeyboardCode key{};
    Flags<unsigned char> modifiers{};
    void (MainWindow::*run)() = nullptr;
    bool (MainWindow::*canRun)() const = nullptr; // null: always
    wchar_t const* picture = nullptr;
    std::wstring (ShotList::*getName)() const = nullptr; // of what it does
};

std::vector<MainWindow::Command> const& MainWindow::GetCommands()
{
    using W = MainWindow;
    static std::vector<Command> const commands = {
        {L"&File", L"&New", Key('N'), kControl, &W::New},
        {L"&File", L"&Open...", Key('O'), kControl, &W::ChooseAndOpen, nullptr, L"Open"},
        {L"&File", nullptr},
        {L"&File", L"&Save", Key('S'), kControl, &W::Save, nullptr, L"Save"},
        {L"&File", L"Save &As...", Key('S'), kControlShift, &W::SaveAs},
        {L"&File", nullptr},
        {L"&File", L"&Export Schedule...", Key('E'), kControl, &W::Export, nullptr, L"Export"},
        {L"&File", nullptr},
        {L"&File", L"&Quit", Key('Q'), kControl, &W::Close},
        {L"&Edit", L"&Undo", Key('Z'), kControl, &W::Undo, &W::CanUndo, L"Undo",
            &ShotList::GetUndoName},
        {L"&Edit", L"&Redo", Key('Z'), kControlShift, &W::Redo, &W::CanRedo, L"Redo",
            &ShotList::GetRedoName},
        {L"&Edit", nullptr},
        {L"&Edit", L"&Preferences...", Key(','), kControl, &W::ChangeSettings},
        {L"&Shot", L"New S&cene", Key('N'), kControlShift, &W::NewScene, nullptr, L"Scene"},
        {L"&Shot", L"&New Shot", Key('T'), kControl, &W::NewShot, &W::HasScene, L"Shot"},
        {L"&Shot", L"&Duplicate", Key('D'), kControl, &W::Duplicate, &W::HasChosen, L"Duplicate"},
        {L"&Shot", nullptr},
        {L"&Shot", L"&Rename", ui::kKeyCodeF2, kNone, &W::Rename, &W::HasChosen},
        {L"&Shot", L"De&lete", ui::kKeyCodeDel, kNone, &W::Delete, &W::HasChosen, L"Delete"},
        {L"&View", L"&Dark Colours", Key('L'), kControl, &W::ToggleDark},
    };
    return commands;
}

MainWindow::MainWindow(Settings& settings)
    : Window(kTitle, {160, 90, 960, 640})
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
            if (ULong32 const id = ui::UI_DoContextMenu(*mMenu->GetItemSubMenu(2), tree, point))
                Run(id);
            return true;
        }));
    mList.changed = [this] { ListChanged(); };
    ShowLook();
    New();
}

// Commands

void MainWindow::BuildMenu()
{
    boost::intrusive_ptr<utility::OS_Menu> menu;
    utility::ScAllowAccelerators::Allow(mMenu, true);
    ULong32 id = 0;
    for (Command const& command : GetCommands()) {
        if (id == 0 || command.menu != GetCommands()[id - 1].menu) {
            menu = utility::CreateOSMenu();
            utility::ScAllowAccelerators::Allow(menu, true);
            mMenu->AppendItem(command.menu, menu);
        }
        ++id;
        if (!command.text) {
            menu->AppendSeparator(id);
            continue;
        }
        menu->AppendItem(command.text, id, nullptr);
        menu->SetItemIDShortcutKey(id, command.key, command.modifiers);
    }
    SetMenu(GetPlatformWindow(), utility::GetPlatformMenu(*mMenu));
}

void MainWindow::BuildToolBar()
{
    ToolBarItemsInfo tools;
    ULong32 id = 0;
    for (Command const& command : GetCommands()) {
        ++id;
        if (!command.picture)
            continue;
        auto const place = static_cast<Long32>(tools.size());
        std::wstring const picture = command.picture;
        std::wstring tip = command.text;
        zylcore::utility::StripDisplayString(tip);
        tools.push_back(ToolBarItemInfo::CreatePictureButton(id, 0, place, 0, ULong32(place),
            /*activeControl=*/true, picture, picture, tip, /*springLoaded=*/true,
            /*enabled=*/true, /*controlSize=*/{}));
    }
    mToolBar->SetGetImageFunction(
        Callback([this](UI_PictureSupplyMessage* message, std::wstring name) {
            if (ui::GetIconType() == ui::kIconsForDarkTheme)
                name += L"_D";
            message->SetImage(ui::UI_NodeManager::Get()
                                  ->GetDrawbotImageResourceCache()
                                  ->GetImage(&mPictures, message->GetDrawSupplier(),
                                      zylcore::utility::UTF16to8(name), drawbot::kImageFilePNG)
                                  .get());
        }));
    mToolBar->SetButtonClickNotifier(Callback([this](ULong32 tool) { Run(tool); }));
    mToolBar->SetButtonEditorClosedNotifier(
        Callback([this] { mToolBar->SerializeOutToString(mSettings.toolBar); }));
    mToolBar->SetLeftJustify(true);
    mToolBar->AddDefaultToolBarItems(tools);
    mToolBar->AddToolBarItems(tools, /*replace=*/true);
    if (!mSettings.toolBar.empty())
        mToolBar->SerializeInFromString(mSettings.toolBar, /*replace=*/true);
}

void MainWindow::Run(ULong32 id)
{
    Command const& command = GetCommands().at(id - 1);
    EndEditing();
    if (!command.canRun || (this->*command.canRun)())
        Try([&] { (this->*command.run)(); });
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

void MainWindow::UpdateCommands()
{
    ULong32 id = 0;
    for (Command const& command : GetCommands()) {
        ++id;
        if (command.canRun) {
            bool const canRun = (this->*command.canRun)();
            mMenu->SetItemIDEnabled(id, canRun);
            if (command.picture)
                mToolBar->EnableTool(id, canRun);
        }
        if (command.getName) {
            mMenu->SetItemIDText(id, command.text + (L" " + (mList.*command.getName)()));
            mMenu->SetItemIDShortcutKey(id, command.key, command.modifiers);
        }
    }
}

void MainWindow::ListChanged()
{
    mTree->Update();
    mProperties->Show(mTree->GetChosen());
    UpdateCommands();
    std::wstring const name = mPath.empty() ? L"Untitled" : GetFileName(mPath);
    UI_SetTitle(name + (mList.IsSaved() ? L" - " : L"* - ") + kTitle);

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
    if (event->GetMsg() == WM_COMMAND && event->GetLParam() == 0)
        Run(LOWORD(event->GetWParam()));
    bool goesOn = event->GetMsg() != WM_CLOSE;
    if (!goesOn) {
        EndEditing();
        Try([&] { goesOn = MayClose(); });
    }
    if (goesOn)
        Window::UI_HandleOSEvent(event);
}

bool MainWindow::UI_DoKeyboardEvent(UI_Node* target, ui::KeyboardEvent const& event)
{
    ULong32 id = 0;
    for (Command const& command : GetCommands()) {
        ++id;
        if (command.text && event.IsActionKeyDown()
            && event.CompareShortcut(command.key, command.modifiers)) {
            Run(id);
            return true;
        }
    }
    return Window::UI_DoKeyboardEvent(target, event);
}

// Files

void MainWindow::New()
{
    if (!MayLoseList())
        return;
    mPath.clear();
    Item scene;
    scene.isScene = true;
    scene.name = L"Scene 1";
    mList.Open({scene});
    mTree->UI_GainKeyboardFocus(ui::kFocusRestored);
}

void MainWindow::Open(std::wstring const& path)
{
    Try([&] {
        Scenes scenes = ReadFile(path);
        mPath = path;
        mList.Open(std::move(scenes));
        mTree->UI_GainKeyboardFocus(ui::kFocusRestored);
    });
}

void MainWindow::ChooseAndOpen()
{
    if (!MayLoseList())
        return;
    dialogs::OS_FileOpenDialog dialog(this, kLists, 0, Flags<ULong32>());
    dialog.RunModal();
    if (dialog.GetResponse() == OS_FileDialog::kResponseOK)
        Open(dialog.GetFile().FullPath());
}

void MainWindow::Save()
{
    if (mPath.empty())
        SaveAs();
    else
        SaveTo(mPath);
}

void MainWindow::SaveAs()
{
    dialogs::OS_FileSaveAsDialog dialog(this, kLists, 0,
        mPath.empty() ? L"Untitled" : GetFileName(mPath),
        Flags<ULong32>(OS_FileDialog::kNavConfirmOverwrite));
    dialog.RunModal();
    if (dialog.GetResponse() == OS_FileDialog::kResponseOK)
        SaveTo(dialog.GetFile().FullPath());
}

void MainWindow::SaveTo(std::wstring const& path)
{
    WriteFile(path, mList.GetScenes());
    mPath = path;
    mList.SetSaved();
    ListChanged();
}

bool MainWindow::MayLoseList()
{
    using Box = dialogs::UI_MessageBox;

    if (mList.IsSaved())
        return true;
    auto const answer =
        dialogs::messagebox::Messagebox(UI_GetDrawSupplier(), kTitle, L"Save the changes first?",
            Box::kSave | Box::kDontSave | Box::kCancel, Box::kSave, Box::kCautionIcon, this);
    if (answer == Box::kSave)
        Save();
    return answer == Box::kDontSave || mList.IsSaved();
}

void MainWindow::Export()
{
    dialogs::OS_FileSaveAsDialog dialog(
        this, kPages, 0, L"Schedule", Flags<ULong32>(OS_FileDialog::kNavConfirmOverwrite));
    dialog.RunModal();
    if (dialog.GetResponse() != OS_FileDialog::kResponseOK)
        return;
    mExport.emplace(mList.GetScenes(), mSettings, dialog.GetFile().FullPath());
    mStatus->Follow(mExport->GetItem());
}

void MainWindow::Close()
{
    SendMessageW(GetPlatformWindow(), WM_CLOSE, 0, 0);
}

bool MainWindow::MayClose()
{
    if (!MayLoseList())
        return false;
    if (!mExport || mExport->GetItem()->IsComplete())
        return true;
    if (!dialogs::SimpleConfirmationBox(UI_GetDrawSupplier(), kTitle,
            L"The schedule is still being exported. Close all the same?", this, L"Close"))
        return false;
    mExport->GetItem()->DoCancelProgress();
    return true;
}

// Editing

void MainWindow::NewScene()
{
    Item scene;
    scene.isScene = true;
    scene.name = L"Scene " + std::to_wstring(mList.GetScenes().size() + 1);
    mTree->Choose(mList.Add(L"New Scene", scene, mTree->GetChosen()));
    mTree->Rename();
}

void MainWindow::NewShot()
{
    Item shot;
    shot.name = L"Shot";
    Item const* const chosen = mList.Find(mTree->GetChosen());
    mTree->Choose(mList.Add(L"New Shot", shot, chosen ? GetLastID(*chosen) : 0));
    mTree->Rename();
}

void MainWindow::Duplicate()
{
    Item const* const item = mList.Find(mTree->GetChosen());
    mTree->Choose(mList.Add(L"Duplicate", *item, item->id));
}

// Looks

void MainWindow::ChangeSettings()
{
    if (EditSettings(*this, mSettings))
        ShowLook();
}

void MainWindow::ToggleDark()
{
    mSettings.isDark = !mSettings.isDark;
    ShowLook();
}

void MainWindow::ShowLook()
{
    host::SetDarkLook(mSettings.isDark);
    ui::UI_NodeManager::Get()->SetScaleMatrix({{0, 0}, {mSettings.scale, mSettings.scale}});
    UI_InvalidateAll();
}

} // namespace shotlist
