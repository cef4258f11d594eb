#pragma once

#include "ShotList.h"

#include <filesystem>

namespace shotlist {

// What goes wrong is an exception whose text people can read.
Scenes ReadFile(std::wstring const& path);
void WriteFile(std::wstring const& path, Scenes const& scenes); // or the file stays as it was

std::filesystem::file_time_type GetTime(std::wstring const& path); // of its last change
std::wstring GetFullPath(std::filesystem::path const& path); // from the folder of the start
std::wstring GetFileName(std::wstring const& path); // without its folder

} // namespace shotlist
