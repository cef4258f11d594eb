#pragma once

#include "platform/gdi/regions.h"

namespace platform {

// What of a window has to be painted. Many small things may change before that, such as the levels
// of meters, so they are brought together once.
class UpdateRegion {
public:
    bool IsEmpty() const { return mAdded.empty() && mRegion.IsEmpty(); }
    Region const& Get();

    void Add(RECT const& area);
    void Subtract(Region const& painted);
    void Clear() { *this = {}; }

private:
    Region mRegion;
    std::vector<RECT> mAdded; // since then
};

} // namespace platform
