#pragma once

#include <string>

namespace platform {

// The texts that the layer shows by itself. A key ends in its English text, such as
// "$$$/platform/dialogs/Cancel=Cancel", which stands where nobody translates.
using Translator = std::wstring (*)(std::string const& key);
void SetTranslator(Translator translator);

std::wstring GetText(
    char const* key, std::wstring const& name = {}); // that takes the place of "@0"

} // namespace platform
