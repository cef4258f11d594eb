#pragma once

#include <string>

namespace zylui::ui {
class UI_Node;
}

namespace shotlist {

constexpr int kSizeOfOthers = 5;

// What people have chosen for all lists. Each number is a place in the popup of the preferences.
struct Settings {
    std::wstring path; // of their file, or empty: it could not be read and is left alone
    int isDark = 0;
    int size = kSizeOfOthers;
    int exportsOpenOnly = 0; // the shots that are still to be made
    std::string toolBar; // how people have arranged it
};

Settings LoadSettings(std::wstring const& path); // without a path when they cannot be read
void ShowLook(Settings const& settings); // everywhere
void SaveSettings(Settings const& settings);

bool EditSettings(zylui::ui::UI_Node& parent, Settings& settings); // false when people gave up

} // namespace shotlist
