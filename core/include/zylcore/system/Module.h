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

// Makes the table of a module known for as long as it lives, which is as long as the module does:
// the next one may be loaded at the same address.
class ZYLCORE_API ModuleBinaries {
public:
    ModuleBinaries(void* module, ModuleBinary const* table, std::size_t count);
    ~ModuleBinaries();
    ModuleBinaries(ModuleBinaries const&) = delete;
    ModuleBinaries& operator=(ModuleBinaries const&) = delete;

private:
    ModuleBinary const* const mTable;
};

// Names and types are as callers write them: "SP_Add_Sm_N@2x", "png".
ZYLCORE_API bool ModuleHasBinary(void* module, UTF16String const& name, UTF16String const& type);
// False, with the bytes untouched, when the module holds no such resource.
ZYLCORE_API bool GetBinaryFromModule(
    void* module, UTF16String const& name, UTF16String const& type, std::vector<char>& bytes);

} // namespace zylcore::utility
