// A shot list for film makers: a whole program to copy from.
//
//     shotlist         begins a new list
//     shotlist FILE    opens one

#include "MainWindow.h"
#include "zylcore/text/Convert.h"

#include <cstdlib>
#include <filesystem>

namespace {

// In the folder that the system has for them
std::wstring GetSettingsPath()
{
    namespace fs = std::filesystem;

    std::error_code error; // Without the folder, the program runs all the same.
    fs::path folder = fs::temp_directory_path(error);
    char const* const settings = std::getenv("XDG_CONFIG_HOME");
    if (settings && *settings)
        folder = settings;
    else if (char const* const home = std::getenv("HOME"))
        folder = fs::path(home) / ".config";
    fs::create_directories(folder, error);
    return zylcore::utility::UTF8to16((folder / "shotlist.xml").u8string());
}

} // namespace

int main(int count, char** arguments)
{
    host::Program const program;
    shotlist::Settings settings = shotlist::LoadSettings(GetSettingsPath());
    ShowLook(settings);
    boost::intrusive_ptr<shotlist::MainWindow> const window(new shotlist::MainWindow(settings));
    window->UI_Show(true);
    window->UI_Activate();
    if (count > 1)
        window->Open(
            zylcore::utility::UTF8to16(std::filesystem::absolute(arguments[1]).u8string()));
    return host::RunMessageLoop();
}
