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
        Try([&] { mToolBar->SerializeInFromString(mSettings.toolBar, /*replace=*/true); });
}

void MainWindow::Run(ULong32 id)
{
    Command const& command = GetCommands().at(id - 1);
    EndEditing();
    if (!command.canRun || (this->*command.canRun)())
        Try([&] { (this->*command.run)(); });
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
        if (command.run == &MainWindow::ToggleDark)
            mMenu->SetItemIDChecked(id, mSettings.isDark);
        if (command.getName) {
            mMenu->SetItemIDText(id, command.text + (L" " + (mList.*command.getName)()));
            mMenu->SetItemIDShortcutKey(id, command.key, command.modifiers);
        }
    }
}

// Keys alone, such as Delete, are for the list. They may mean something else to another control.
bool MainWindow::UI_DoKeyboardEvent(UI_Node* target, ui::KeyboardEvent const& event)
{
    ULong32 id = 0;
    for (Command const& command : GetCommands()) {
        ++id;
        bool const isMeant =
            !command.modifiers.IsEmpty() || mTree->UI_HasKeyboardFocus(/*leafOnly=*/false);
        if (command.text && isMeant && event.IsActionKeyDown()
            && event.CompareShortcut(command.key, command.modifiers)) {
            Run(id);
            return true;
        }
    }
    return Window::UI_DoKeyboardEvent(target, event);
}

} // namespace shotlist
