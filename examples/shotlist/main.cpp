// A shot list for film makers: a whole program to copy from.
//
//     shotlist         begins a new list
//     shotlist FILE    opens one

#include "MainWindow.h"
#include "zylcore/text/Convert.h"

#include <cstdlib>
#include <filesystem>

int main(int count, char** arguments)
{
    using zylcore::utility::UTF8to16;

    host::Program const program;
    char const* const home = std::getenv("HOME");
    shotlist::Settings settings =
        shotlist::LoadSettings(UTF8to16(home ? home : ".") + L"/.config/shotlist.xml");
    ShowLook(settings);
    boost::intrusive_ptr<shotlist::MainWindow> const window(new shotlist::MainWindow(settings));
    window->UI_Show(true);
    window->UI_Activate();
    if (count > 1)
        window->Open(UTF8to16(std::filesystem::absolute(arguments[1]).u8string()));
    return host::RunMessageLoop();
}
