#pragma once

#include "platform/gdiplus/gdiplus_internal.h"

#include <string_view>
#include <unordered_map>

namespace Gdiplus {

constexpr double kFixedUnits = 256; // in a pixel, as cairo places points

// How far a shape or a line covers each pixel of the target
struct ShapeMask {
    // Neighbours in a row that are covered, all of them as a whole or all in part
    struct Run {
        int row, start, end; // from the corner
        int shares; // where those of its pixels begin, or kWhole
    };
    static constexpr int kWhole = -1;

    struct Coverage {
        std::vector<Run> runs; // from the top, and from the left
        std::vector<BYTE> shares;
    };

    Coverage const& coverage;
    RECT pixels; // around it
};

// What was drawn more than once, by all that its coverage depends on
class KnownMasks {
public:
    using Description = std::vector<int>;

    static KnownMasks& Get(); // of this thread

    Description wanted; // keeps its room

    // Has a mask drawn for what comes for the first time only if it is needed, else there is none.
    // It lasts until the next one is wanted.
    template <class Draw> ShapeMask::Coverage const* Find(bool isNeeded, Draw const& draw)
    {
        if (auto const found = mKnown.find(wanted); found != mKnown.end())
            return &found->second;
        auto const isNew = NoteNewcomer(); // such as waveforms while people zoom
        if (isNew && !isNeeded)
            return nullptr;
        mNewest = FindRuns(draw().get());
        return isNew ? &mNewest : &Keep();
    }

private:
    struct Hash {
        std::size_t operator()(Description const& description) const
        {
            return std::hash<std::string_view>()({reinterpret_cast<char const*>(description.data()),
                description.size() * sizeof(int)});
        }
    };

    static ShapeMask::Coverage FindRuns(pixman_image_t* mask);
    bool NoteNewcomer();
    ShapeMask::Coverage const& Keep();

    std::unordered_map<Description, ShapeMask::Coverage, Hash> mKnown;
    std::size_t mBytes = 0;
    std::size_t mNewcomers[256] = {}; // hashes of what came once, not long ago
    ShapeMask::Coverage mNewest;
};

// Interfaces fill the same few shapes all the time: the corners of buttons, thumbs, marks. Their
// edges are worked out once. None for a large shape, or for one that comes for the first time.
std::optional<ShapeMask> FindShapeMask(
    GpPath const& path, cairo_matrix_t const& matrix, DrawingState const& state);

} // namespace Gdiplus
