#pragma once

#include "platform/gdi/regions.h"

namespace platform {

// What of a window has to be painted. Many small things may change before that, such as the levels
// of meters, so they are brought together once.
class UpdateRegion {
public:
    bool IsEmpty() const { return !mMayGrow && mAdded.empty() && mRegion.IsEmpty(); }
    Region const& Get();

    void Add(RECT const& area);
    void LetGrow() { mMayGrow = true; } // by what its window finds when it is painted
    void Subtract(Region const& painted);
    void Clear() { *this = {}; }

private:
    Region mRegion;
    std::vector<RECT> mAdded; // since then
    bool mMayGrow = false;
};

} // namespace platform
