/*
 * Holds shared functions until Clear clears them; when its storage is full, Keep first drops those
 * that nobody else holds.
 */
#include "zylcore/objects/Connections.h"

#include <algorithm>

namespace zylcore::utility {

void Connections::Clear()
{
    // The list is emptied first, so a call that comes back here finds nothing to clear twice.
    for (Given const& given : std::exchange(mGiven, {}))
        given.clear(given.function.get());
}

void Connections::Keep(Given given)
{
    if (mGiven.size() == mGiven.capacity()) {
        auto const isForgotten = [](Given const& old) { return old.function.unique(); };
        mGiven.erase(std::remove_if(mGiven.begin(), mGiven.end(), isForgotten), mGiven.end());
    }
    mGiven.push_back(std::move(given));
}

} // namespace zylcore::utility
