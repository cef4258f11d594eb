#include "MainWindow.h"
#include "zylcore/text/Convert.h"
#include "zylcore/text/Text.h"
#include "zylui/controls/OS_Menu_WIN.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/ui/KeyboardEvent.h"

namespace shotlist {

using host::Callback;

namespace {

constexpr Flags<unsigned char> kControl(ui::kModKeyControl);
constexpr Flags<unsigned char> kControlShift(ui::kModKeyControl | ui::kModKeyShift);
constexpr Flags<unsigned char> kNone;

constexpr ui::KeyboardCode Key(wchar_t letter)
{
    return ui::KeyboardCode::CreateFromKeyboardChar(letter, /*keypad=*/false);
}

} // namespace

// What stands in the menus, and in the tool bar when it has a picture
struct MainWindow::Command {
    ULong32 id; // stays, since tool bars are kept with it; 0: a line between commands
    wchar_t const* menu;
    wchar_t const* text = nullptr;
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
        {1, L"&File", L"&New", Key('N'), kControl, &W::New},
        {2, L"&File", L"&Open...", Key('O'), kControl, &W::ChooseAndOpen, nullptr, L"Open"},
        {0, L"&File"},
        {3, L"&File", L"&Save", Key('S'), kControl, &W::Save, nullptr, L"Save"},
        {4, L"&File", L"Save &As...", Key('S'), kControlShift, &W::SaveAs},
        {0, L"&File"},
        {5, L"&File", L"&Export Schedule...", Key('E'), kControl, &W::Export, nullptr, L"Export"},
        {0, L"&File"},
        {6, L"&File", L"&Quit", Key('Q'), kControl, &W::Close},
        {7, L"&Edit", L"&Undo", Key('Z'), kControl, &W::Undo, &W::CanUndo, L"Undo",
            &ShotList::GetUndoName},
        {8, L"&Edit", L"&Redo", Key('Z'), kControlShift, &W::Redo, &W::CanRedo, L"Redo",
            &ShotList::GetRedoName},
        {0, L"&Edit"},
        {9, L"&Edit", L"&Preferences...", Key(','), kControl, &W::ChangeSettings},
        {10, L"&Shot", L"New S&cene", Key('N'), kControlShift, &W::NewScene, nullptr, L"Scene"},
        {11, L"&Shot", L"&New Shot", Key('T'), kControl, &W::NewShot, &W::HasScene, L"Shot"},
        {12, L"&Shot", L"&Duplicate", Key('D'), kControl, &W::Duplicate, &W::HasChosen,
            L"Duplicate"},
        {0, L"&Shot"},
        {13, L"&Shot", L"&Rename", ui::kKeyCodeF2, kNone, &W::Rename, &W::HasChosen},
        {14, L"&Shot", L"De&lete", ui::kKeyCodeDel, kNone, &W::Delete, &W::HasChosen, L"Delete"},
        {15, L"&View", L"&Dark Colours", Key('L'), kControl, &W::ToggleDark},
    };
    return commands;
}

void MainWindow::BuildMenu()
{
    utility::ScAllowAccelerators::Allow(mMenuBar, true);
    for (Command const& command : GetCommands()) {
        auto& menu = mMenus[command.menu];
        if (!menu) {
            menu = utility::CreateOSMenu();
            utility::ScAllowAccelerators::Allow(menu, true);
            mMenuBar->AppendItem(command.menu, menu);
        }
        if (command.id == 0) {
            menu->AppendSeparator(0);
            continue;
        }
        menu->AppendItem(command.text, command.id, nullptr);
        menu->SetItemIDShortcutKey(command.id, command.key, command.modifiers);
    }
    SetMenu(GetPlatformWindow(), utility::GetPlatformMenu(*mMenuBar));
}

void MainWindow::BuildToolBar()
{
    ToolBarItemsInfo tools;
    for (Command const& command : GetCommands()) {
        if (!command.picture)
            continue;
        auto const place = static_cast<Long32>(tools.size());
        std::wstring const picture = command.picture;
        std::wstring tip = command.text;
        zylcore::utility::StripDisplayString(tip);
        tools.push_back(
            ToolBarItemInfo::CreatePictureButton(command.id, 0, place, 0, ULong32(place),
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
    mToolBar->SetButtonEditorClosedNotifier(Callback([this] {
        mToolBar->SerializeOutToString(mSettings.toolBar);
        SaveSettings(mSettings);
    }));
    mToolBar->SetLeftJustify(true);
    mToolBar->AddDefaultToolBarItems(tools);
    mToolBar->AddToolBarItems(tools, /*replace=*/true);
    if (!mSettings.toolBar.empty())
        Try([&] { mToolBar->SerializeInFromString(mSettings.toolBar, /*replace=*/true); });
}

void MainWindow::Run(ULong32 id)
{
    for (Command const& command : GetCommands()) {
        if (command.id != id || id == 0)
            continue;
        EndEditing();
        if (!command.canRun || (this->*command.canRun)())
            Try([&] { (this->*command.run)(); });
    }
}

void MainWindow::UpdateCommands()
{
    for (Command const& command : GetCommands()) {
        if (command.canRun) {
            bool const canRun = (this->*command.canRun)();
            mMenuBar->SetItemIDEnabled(command.id, canRun);
            if (command.picture)
                mToolBar->EnableTool(command.id, canRun);
        }
        if (command.run == &MainWindow::ToggleDark)
            mMenuBar->SetItemIDChecked(command.id, mSettings.isDark);
        if (command.getName) {
            mMenuBar->SetItemIDText(command.id, command.text + (L" " + (mList.*command.getName)()));
            mMenuBar->SetItemIDShortcutKey(command.id, command.key, command.modifiers);
        }
    }
}

// Keys alone, such as Delete, are for the list. They may mean something else to another control.
bool MainWindow::UI_DoKeyboardEvent(UI_Node* target, ui::KeyboardEvent const& event)
{
    for (Command const& command : GetCommands()) {
        bool const isMeant =
            !command.modifiers.IsEmpty() || mTree->UI_HasKeyboardFocus(/*leafOnly=*/false);
        if (command.id != 0 && isMeant && event.IsActionKeyDown()
            && event.CompareShortcut(command.key, command.modifiers)) {
            Run(command.id);
            return true;
        }
    }
    return Window::UI_DoKeyboardEvent(target, event);
}

} // namespace shotlist
