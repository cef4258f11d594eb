#include "platform/base/handles.h"

#include <mutex>
#include <utility>
#include <vector>

namespace platform {
namespace {

// A handle holds its entry's place in the low half and its generation in the high half. Generations
// start at 1, so no handle is null, and all stay far from the small numbers and negative values that
// callers pass in place of handles (HWND_TOPMOST, CF_ numbers, command identifiers).
constexpr unsigned kPlaceBits = 24;
constexpr std::uintptr_t kPlaceMask = (std::uintptr_t{1} << kPlaceBits) - 1;
constexpr std::uintptr_t kFirstGeneration = 256;

struct Entry {
    std::shared_ptr<HandleObject> object;
    std::uintptr_t generation = kFirstGeneration;
};

struct Table {
    std::mutex mutex;
    std::vector<Entry> entries;
    std::vector<std::size_t> unused;

    Entry* Find(HANDLE handle)
    {
        auto const value = reinterpret_cast<std::uintptr_t>(handle);
        auto const place = value & kPlaceMask;
        if (place >= entries.size() || entries[place].generation != value >> kPlaceBits)
            return nullptr;
        return entries[place].object ? &entries[place] : nullptr;
    }
};

// Never destroyed: handles are still looked up while other statics go.
Table& GetTable()
{
    static auto& table = *new Table;
    return table;
}

} // namespace

HANDLE AddHandle(std::shared_ptr<HandleObject> object)
{
    auto& table = GetTable();
    std::lock_guard const lock(table.mutex);
    if (table.unused.empty()) {
        table.unused.push_back(table.entries.size());
        table.entries.emplace_back();
    }
    auto const place = table.unused.back();
    table.unused.pop_back();
    auto& entry = table.entries[place];
    entry.object = std::move(object);
    return reinterpret_cast<HANDLE>((entry.generation << kPlaceBits) | place);
}

std::shared_ptr<HandleObject> FindHandle(HANDLE handle)
{
    auto& table = GetTable();
    std::lock_guard const lock(table.mutex);
    auto const* const entry = table.Find(handle);
    return entry ? entry->object : nullptr;
}

std::shared_ptr<HandleObject> RemoveHandle(HANDLE handle)
{
    auto& table = GetTable();
    std::lock_guard const lock(table.mutex);
    auto* const entry = table.Find(handle);
    if (!entry)
        return nullptr;
    ++entry->generation;
    table.unused.push_back(reinterpret_cast<std::uintptr_t>(handle) & kPlaceMask);
    return std::exchange(entry->object, nullptr);
}

} // namespace platform
