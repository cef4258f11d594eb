#pragma once

#include <string>
#include <vector>

namespace platform {

// In a part of its own: makes bytes of names that compare as readers of the user's language look
// for the names, with "take 2" before "take 10".
extern "C" void MakeSortKeys(std::vector<std::string>& names);

} // namespace platform
