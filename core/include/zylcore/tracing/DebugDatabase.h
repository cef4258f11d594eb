#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <list>
#include <map>
#include <mutex>

namespace zylcore::debug {

// Texts by key that switch debugging aids; hosts set them at start-up. Any thread may ask.
class ZYLCORE_API DebugDatabase {
public:
    static DebugDatabase& Instance();

    void GetDebugKeys(std::list<UTF8String>& keys) const;
    UTF8String GetEntry(UTF8String const& key) const; // empty when absent
    void SetEntry(UTF8String const& key, UTF8String const& value);

private:
    mutable std::mutex mMutex;
    std::map<UTF8String, UTF8String> mEntries;
};

} // namespace zylcore::debug
