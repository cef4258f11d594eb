#pragma once

#include <cstddef>
#include <unordered_map>
#include <utility>

namespace platform {

// Things that were asked for lately, each with the weight that its owner counts. Whenever the
// latest ones pass the limit, those go that were not asked for since the last time.
template <class Key, class Thing, std::size_t kLimit> class Recent {
public:
    // A new one if it is not there
    Thing& operator[](Key const& key)
    {
        auto found = mLatest.find(key);
        if (found == mLatest.end()) {
            if (mWeight > kLimit) {
                mOlder = std::exchange(mLatest, {});
                mWeight = 0;
            }
            auto older = mOlder.extract(key);
            found =
                older ? mLatest.insert(std::move(older)).position : mLatest.try_emplace(key).first;
            mWeight += found->second.weight;
        }
        return found->second;
    }

    void AddWeight(Thing& thing, std::size_t weight)
    {
        thing.weight += weight;
        mWeight += weight;
    }

private:
    using Things = std::unordered_map<Key, Thing>;

    Things mLatest, mOlder;
    std::size_t mWeight = 0; // of the latest
};

} // namespace platform
