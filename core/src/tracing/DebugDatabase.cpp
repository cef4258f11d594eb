/*
 * Keeps debug settings as text under their keys for the whole process, with one mutex around each
 * access to the entries.
 */
#include "zylcore/tracing/DebugDatabase.h"

namespace zylcore::debug {

DebugDatabase& DebugDatabase::Instance()
{
    static auto& database = *new DebugDatabase; // used until the process ends
    return database;
}

void DebugDatabase::GetDebugKeys(std::list<UTF8String>& keys) const
{
    std::lock_guard const lock(mMutex);
    // The caller's list is replaced, not added to.
    keys.clear();
    for (auto const& entry : mEntries)
        keys.push_back(entry.first);
}

UTF8String DebugDatabase::GetEntry(UTF8String const& key) const
{
    std::lock_guard const lock(mMutex);
    auto const found = mEntries.find(key);
    // Returns a copy, which a later SetEntry can't change. An unknown key looks the same as an
    // empty value.
    return found == mEntries.end() ? UTF8String() : found->second;
}

void DebugDatabase::SetEntry(UTF8String const& key, UTF8String const& value)
{
    std::lock_guard const lock(mMutex);
    mEntries[key] = value;
}

} // namespace zylcore::debug
