#pragma once

#include <string>

namespace zylui::ui {
class UI_Node;
}

namespace shotlist {

// What people have chosen for all lists
struct Settings {
    std::wstring path; // of their file
    bool isDark = false;
    float scale = 1;
    int dayBegins = 8; // on a day of shooting
    int minutesForShot = 30;
    std::string toolBar; // how people have arranged it
};

Settings LoadSettings(std::wstring const& path);
void ShowLook(Settings const& settings); // everywhere
void SaveSettings(Settings const& settings);

bool EditSettings(zylui::ui::UI_Node& parent, Settings& settings); // false when people gave up

} // namespace shotlist
