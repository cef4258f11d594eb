#pragma once

#include "ShotList.h"

namespace shotlist {

// Lists are kept as JSON. What goes wrong is an exception whose text people can read; a file that
// cannot be written stays as it was.
Scenes ReadFile(std::wstring const& path);
void WriteFile(std::wstring const& path, Scenes const& scenes);

std::wstring GetFileName(std::wstring const& path); // without its folder and type

} // namespace shotlist
