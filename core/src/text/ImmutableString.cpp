#include "zylcore/text/ImmutableString.h"

#include <mutex>
#include <unordered_set>

namespace zylcore::utility {

ImmutableString ImmutableString::CreateStatic(char const* text)
{
    // Never destroyed: constants of other libraries may outlive this one's statics.
    static auto& texts = *new std::unordered_set<UTF8String>;
    static std::mutex mutex;

    ImmutableString result;
    if (*text) {
        std::lock_guard const lock(mutex);
        result.mText = &*texts.emplace(text).first;
    }
    return result;
}

bool operator<(ImmutableString a, ImmutableString b)
{
    if (a == b || b.IsEmpty())
        return false;
    return a.IsEmpty() || *a.mText < *b.mText;
}

} // namespace zylcore::utility
