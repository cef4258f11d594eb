#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <cstddef>
#include <vector>

namespace zylcore::utility {

// A resource built into a module, under its stored name: in capitals, with "_AT_" for "@".
struct ModuleBinary {
    wchar_t const* name;
    wchar_t const* type;
    unsigned char const* bytes;
    std::size_t size;
};

// The table calls this itself while its module loads, and lives as long as the module.
ZYLCORE_API void RegisterModuleBinaries(void* module, ModuleBinary const* table, std::size_t count);

// Names and types are as callers write them: "SP_Add_Sm_N@2x", "png".
ZYLCORE_API bool ModuleHasBinary(void* module, UTF16String const& name, UTF16String const& type);
// False, with the bytes untouched, when the module holds no such resource.
ZYLCORE_API bool GetBinaryFromModule(
    void* module, UTF16String const& name, UTF16String const& type, std::vector<char>& bytes);

} // namespace zylcore::utility
