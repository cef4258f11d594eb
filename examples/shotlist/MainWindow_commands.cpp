/*
 * One table of commands feeds the menus, the tool bar and the keyboard. BuildMenu and BuildToolBar
 * walk it once each to make their entries, and a menu entry, a tool and a shortcut are all known
 * by the same number. Clicks on tools and matching keys end in Run, which looks the number up,
 * asks whether the command may run now and calls it through Try. Update goes the other way: after
 * a change it sets the title, the properties and which entries are enabled.
 */
#include "MainWindow.h"
#include "zylcore/text/Text.h"
#include "zylui/controls/OS_Menu_WIN.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/ui/KeyboardEvent.h"

namespace shotlist {

using zylui::Callback;

namespace {

constexpr Flags<unsigned char> kControl(ui::kModKeyControl);
constexpr Flags<unsigned char> kControlShift(ui::kModKeyControl | ui::kModKeyShift);
constexpr Flags<unsigned char> kNone;

constexpr ui::KeyboardCode Key(wchar_t letter)
{
    return ui::KeyboardCode::CreateFromKeyboardChar(letter, /*keypad=*/false);
}

} // namespace

// What stands in the menus, and in the tool bar when it has a picture. Without a number it is the
// title of the next menu, or a line when it has no text either.
struct MainWindow::Command {
    // Each command needs a number of its own: Run does not stop at the first match, so two
    // commands with one number would both run.
    ULong32 id = 0; // stays, since tool bars are kept with it
    wchar_t const* text = nullptr;
    ui::KeyboardCode key{};
    Flags<unsigned char> modifiers{};
    // Null for titles and lines, so these must not reach the call in Run.
    void (MainWindow::*run)() = nullptr;
    wchar_t const* picture = nullptr;
    bool (MainWindow::*canRun)() const = nullptr; // null: always
};

std::vector<MainWindow::Command> const& MainWindow::GetCommands()
{
    using W = MainWindow;
    // The order counts. A title has to come first, because BuildMenu has no menu to fill until it
    // meets one, and the order of the pictures sets the places in the tool bar.
    static std::vector<Command> const commands = {
        {0, L"&File"},
        {1, L"&New", Key('N'), kControl, &W::New},
        {2, L"&Open...", Key('O'), kControl, &W::ChooseAndOpen, L"Open"},
        {},
        {3, L"&Save", Key('S'), kControl, &W::Save, L"Save"},
        {4, L"Save &As...", Key('S'), kControlShift, &W::SaveAs},
        {5, L"&Export...", Key('E'), kControl, &W::Export, L"Export"},
        {},
        {6, L"&Quit", Key('Q'), kControl, &W::Close},

        {0, L"&Edit"},
        {7, L"&Undo", Key('Z'), kControl, &W::Undo, L"Undo", &W::CanUndo},
        {8, L"&Redo", Key('Z'), kControlShift, &W::Redo, L"Redo", &W::CanRedo},
        {},
        {9, L"&Preferences...", Key(','), kControl, &W::ChangeSettings},

        {0, L"&Shot"},
        {10, L"New S&cene", Key('N'), kControlShift, &W::NewScene, L"Scene"},
        {11, L"&New Shot", Key('T'), kControl, &W::NewShot, L"Shot", &W::HasScene},
        {},
        {12, L"&Rename", ui::kKeyCodeF2, kNone, &W::Rename, nullptr, &W::HasChosen},
        {13, L"&Delete", ui::kKeyCodeDel, kNone, &W::Delete, nullptr, &W::HasChosen},
    };
    return commands;
}

void MainWindow::BuildMenu()
{
    utility::ScAllowAccelerators::Allow(mMenuBar, true);
    boost::intrusive_ptr<utility::OS_Menu> menu;
    for (Command const& command : GetCommands()) {
        if (command.id != 0) {
            menu->AppendItem(command.text, command.id, nullptr);
            menu->SetItemIDShortcutKey(command.id, command.key, command.modifiers);
        } else if (command.text) {
            menu = utility::CreateOSMenu();
            utility::ScAllowAccelerators::Allow(menu, true);
            // The menu joins the bar while it is still empty; the entries that follow in the table
            // go into it through the same pointer, up to the next title.
            mMenuBar->AppendItem(command.text, menu);
        } else {
            menu->AppendSeparator(0);
        }
    }
    SetMenu(GetPlatformWindow(), utility::GetPlatformMenu(*mMenuBar));
}

void MainWindow::BuildToolBar()
{
    mToolBar->SetDrawPictureButtonsPlain(true);
    ToolBarItemsInfo tools;
    for (Command const& command : GetCommands()) {
        if (!command.picture)
            continue;
        // Seven commands have a picture, so the places run from -3 for Open to 3 for New Shot,
        // with Undo at 0. Another picture would move the middle, and the 3 would have to follow.
        // The cast comes before the subtraction because the size is unsigned.
        auto const place = static_cast<Long32>(tools.size()) - 3; // 0 is in the middle of the bar
        std::wstring const picture = command.picture;
        std::wstring tip = command.text;
        zylcore::utility::StripDisplayString(tip);
        tools.push_back(ToolBarItemInfo::CreatePictureButton(command.id, 0, place, 0,
            ULong32(tools.size()), /*activeControl=*/true, picture, picture + L"_D", tip,
            /*springLoaded=*/true, /*enabled=*/true, /*controlSize=*/{}));
    }
    mToolBar->SetResourceManagerImageCache(
        &host::GetFiles(), ui::UI_NodeManager::Get()->GetDrawbotImageResourceCache());
    mToolBar->SetButtonClickNotifier(Callback([this](ULong32 tool) { Run(tool); }));
    // The new arrangement goes into the settings first, so it lasts for this run even when the
    // file cannot be written and Try reports that.
    mToolBar->SetButtonEditorClosedNotifier(Callback([this] {
        mToolBar->SerializeOutToString(mSettings.toolBar);
        Try([this] { SaveSettings(mSettings); });
    }));
    mToolBar->AddDefaultToolBarItems(tools);
    mToolBar->AddToolBarItems(tools, /*replace=*/true);
    try {
        if (!mSettings.toolBar.empty())
            mToolBar->SerializeInFromString(mSettings.toolBar, /*replace=*/true);
    } catch (std::exception const&) {
        // It is damaged, and counts as none.
    }
}

void MainWindow::Run(ULong32 id)
{
    for (Command const& command : GetCommands()) {
        // Titles and lines all have the number 0 and nothing to run.
        if (command.id != id || id == 0)
            continue;
        // Typing ends before canRun is asked, so whatever that still changes in the list counts
        // for both the question and the command.
        host::EndEditing();
        // Asked again here, because a shortcut comes straight from UI_DoKeyboardEvent, which does
        // not look at whether the command is enabled.
        if (!command.canRun || (this->*command.canRun)())
            Try([&] { (this->*command.run)(); });
    }
}

void MainWindow::Update()
{
    // A new list with changes reads "Untitled* - Shot list".
    UI_SetTitle(GetListName() + (mList.IsSaved() ? L" - " : L"* - ") + kTitle);
    mProperties->Show(mTree->GetChosen());
    for (Command const& command : GetCommands()) {
        if (!command.canRun)
            continue;
        bool const canRun = (this->*command.canRun)();
        mMenuBar->SetItemIDEnabled(command.id, canRun);
        mToolBar->EnableTool(command.id, canRun);
    }
}

// Keys alone, such as Delete, are for the list. They may mean something else to another control,
// and to the name that people type in a row.
bool MainWindow::UI_DoKeyboardEvent(UI_Node* target, ui::KeyboardEvent const& event)
{
    for (Command const& command : GetCommands()) {
        // Ctrl+S counts wherever the focus is, but F2 and Delete count just while the tree has it
        // and no text is being edited.
        bool const isMeant = !command.modifiers.IsEmpty()
            || (mTree->UI_HasKeyboardFocus(/*leafOnly=*/false) && !UI_TextEditControlHasFocus());
        if (command.id != 0 && isMeant && event.IsActionKeyDown()
            && event.CompareShortcut(command.key, command.modifiers)) {
            Run(command.id);
            // The key is used up even when Run finds that the command may not run now, so Delete
            // with nothing chosen does not travel on to the window.
            return true;
        }
    }
    return Window::UI_DoKeyboardEvent(target, event);
}

} // namespace shotlist
