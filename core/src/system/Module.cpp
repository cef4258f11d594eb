/*
 * Keeps a process-wide list of tables of embedded binaries, each tied to its module, and finds
 * entries in them by name and type. A ModuleBinaries object adds its table when constructed and
 * takes it off when destroyed. Both lookup functions go through Find, and one mutex guards the
 * list.
 */
#include "zylcore/system/Module.h"

#include <algorithm>
#include <mutex>

namespace zylcore::utility {
namespace {

struct Table {
    void* module;
    // Only pointers are kept, so the table itself has to outlive its registration.
    ModuleBinary const* begin;
    ModuleBinary const* end;
};

// Programs may load plug-ins on one thread and read on another.
struct Tables {
    std::mutex mutex;
    std::vector<Table> all;
};

Tables& GetTables()
{
    static auto& tables = *new Tables; // modules may read while the process ends
    return tables;
}

UTF16String GetStoredForm(UTF16String const& name)
{
    // For example, "icon@2x" becomes "ICON_AT_2X". Letters outside a to z stay as they are.
    UTF16String stored;
    for (auto const unit : name) {
        if (unit == L'@')
            stored += L"_AT_";
        else
            stored +=
                unit >= L'a' && unit <= L'z' ? static_cast<wchar_t>(unit - L'a' + L'A') : unit;
    }
    return stored;
}

ModuleBinary const* Find(void* module, UTF16String const& name, UTF16String const& type)
{
    // Only the wanted name and type are converted, so a table's entries match only if they are
    // already in stored form.
    auto const storedName = GetStoredForm(name);
    auto const storedType = GetStoredForm(type);
    auto& tables = GetTables();
    std::lock_guard const lock(tables.mutex);
    for (auto const& table : tables.all) {
        if (table.module != module)
            continue;
        auto const* const found =
            std::find_if(table.begin, table.end, [&](ModuleBinary const& binary) {
                return storedName == binary.name && storedType == binary.type;
            });
        if (found != table.end)
            return found;
    }
    return nullptr;
}

} // namespace

ModuleBinaries::ModuleBinaries(void* module, ModuleBinary const* table, std::size_t count)
    : mTable(table)
{
    auto& tables = GetTables();
    std::lock_guard const lock(tables.mutex);
    tables.all.push_back({module, table, table + count});
}

ModuleBinaries::~ModuleBinaries()
{
    auto& tables = GetTables();
    std::lock_guard const lock(tables.mutex);
    // The start address identifies the table that the constructor added.
    tables.all.erase(std::find_if(tables.all.begin(), tables.all.end(),
        [this](Table const& table) { return table.begin == mTable; }));
}

bool ModuleHasBinary(void* module, UTF16String const& name, UTF16String const& type)
{
    return Find(module, name, type) != nullptr;
}

bool GetBinaryFromModule(
    void* module, UTF16String const& name, UTF16String const& type, std::vector<char>& bytes)
{
    auto const* const binary = Find(module, name, type);
    if (!binary)
        return false;
    // Replaces what the vector held. When nothing is found, the vector is left untouched.
    bytes.assign(binary->bytes, binary->bytes + binary->size);
    return true;
}

} // namespace zylcore::utility
