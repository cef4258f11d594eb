// A shot list for film makers: a whole program to copy from.
//
//     shotlist         begins a new list
//     shotlist FILE    opens one

#include "MainWindow.h"
#include "zylui/dialogs/SimpleBoxes.h"

int main(int count, char** arguments)
{
    host::Program const program;
    std::wstring const path = host::GetSettingsFolder() + L"/shotlist.xml";
    shotlist::Settings settings = shotlist::LoadSettings(path);
    ShowLook(settings);
    // Where people left the window and the dialogs, in a folder beside it
    zylui::ui::PrefManager::Initialize(path.substr(0, path.rfind(L'.')), /*reset=*/false);
    boost::intrusive_ptr<shotlist::MainWindow> const window(new shotlist::MainWindow(settings));
    window->UI_Show(true);
    window->UI_Activate();
    if (settings.path.empty())
        zylui::dialogs::SimpleErrorMessageBox(window->UI_GetDrawSupplier(), L"Shot list",
            L"Your preferences in \"" + path + L"\" cannot be read. Changes to them are not kept.",
            window.get());
    if (count > 1)
        window->Open(shotlist::GetFullPath(arguments[1]));
    return host::RunMessageLoop();
}
