#include "LineBreaker.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

namespace zylui::arrange::impl {
namespace {

// A candidate's least size, along the line and across it
struct Box {
    double length;
    double depth;
    std::size_t index;
};

class LineBreaker {
public:
    LineBreaker(std::vector<ArrangementSet const*> const& items, LineRules const& rules)
        : mRules(rules)
        , mSpacing(rules.rows ? rules.spacing.x : rules.spacing.y)
        , mLineSpacing(rules.rows ? rules.spacing.y : rules.spacing.x)
        , mBoxes(items.size())
        , mBest(items.size() + 1)
    {
        for (std::size_t item = 0; item < items.size(); ++item) {
            for (std::size_t i = 0; i < items[item]->Size(); ++i) {
                auto const candidate = items[item]->At(i);
                double const width = candidate->MinWidth();
                double const height = candidate->MinHeight();
                mBoxes[item].push_back(rules.rows ? Box{width, height, i} : Box{height, width, i});
            }
            // The flattest first, which is also the longest
            std::sort(mBoxes[item].begin(), mBoxes[item].end(),
                [](Box const& a, Box const& b) { return a.depth < b.depth; });
            mHasChoices = mHasChoices || mBoxes[item].size() > 1;
        }
    }

    std::vector<Breaking> FindAll()
    {
        std::vector<Breaking> found;
        for (double limit = INFINITY; Break(limit, Tie::kShortLines);) {
            double const length = mBest[0].length;
            found.push_back(GetBreaking());
            if (Break(length, Tie::kManyLines))
                found.back() = GetBreaking();
            if (!(length < limit))
                break; // no numbers to go by
            limit = std::nextafter(length, -INFINITY);
        }
        std::sort(found.begin(), found.end(), [](Breaking const& a, Breaking const& b) {
            return std::make_tuple(std::cref(a.choices), a.lines.size(), std::cref(b.lines))
                < std::make_tuple(std::cref(b.choices), b.lines.size(), std::cref(a.lines));
        });
        return found;
    }

private:
    enum class Tie {
        kShortLines,
        kManyLines,
    };

    // The best way to break the items from one on
    struct Rest {
        double depth = INFINITY; // of all its lines with their spacing
        double length = 0; // of its longest line
        std::size_t lines = 0;
        std::size_t firstLine = 0; // how many items
        double firstDepth = 0;
    };

    // The longest box that is no deeper, since that is the shortest one that fits.
    static Box const& Choose(std::vector<Box> const& boxes, double depth)
    {
        auto const deeper = std::find_if(
            boxes.begin() + 1, boxes.end(), [&](Box const& box) { return box.depth > depth; });
        return *(deeper - 1);
    }

    // Finds the lowest breaking whose lines are no longer than the limit, and whether there is one.
    bool Break(double limit, Tie tie)
    {
        mBest.back() = {0, 0, 0, 0, 0};
        for (std::size_t first = mBoxes.size(); first-- > 0;) {
            mBest[first] = {};
            if (!mRules.wrap && first > 0)
                continue;
            double depth = 0;
            double length = -mSpacing;
            for (std::size_t end = first + 1; end <= mBoxes.size(); ++end) {
                if (!Lengthen(first, end, limit, depth, length))
                    break;
                Rest const& rest = mBest[end];
                Rest const candidate{depth + rest.depth + (end < mBoxes.size() ? mLineSpacing : 0),
                    std::max(length, rest.length), rest.lines + 1, end - first, depth};
                if (IsBetter(candidate, mBest[first], tie))
                    mBest[first] = candidate;
            }
        }
        return !mBoxes.empty() && mBest[0].depth < INFINITY;
    }

    // Takes one more item onto a line, which becomes only as deep as it must.
    bool Lengthen(
        std::size_t first, std::size_t end, double limit, double& depth, double& length) const
    {
        std::vector<Box> const& added = mBoxes[end - 1];
        if (!mHasChoices) {
            depth = std::max(depth, added.front().depth);
            length += mSpacing + added.front().length;
            return length <= limit;
        }
        double const before = std::exchange(depth, std::max(depth, added.front().depth));
        length += mSpacing + Choose(added, depth).length;
        if (depth != before && end - first > 1)
            length = Measure(first, end, depth);
        while (length > limit) {
            double deeper = INFINITY;
            for (std::size_t i = first; i < end; ++i) {
                for (Box const& box : mBoxes[i]) {
                    if (box.depth > depth)
                        deeper = std::min(deeper, box.depth);
                }
            }
            if (deeper == INFINITY)
                return false;
            depth = deeper;
            length = Measure(first, end, depth);
        }
        return true;
    }

    double Measure(std::size_t first, std::size_t end, double depth) const
    {
        double length = -mSpacing;
        for (std::size_t i = first; i < end; ++i)
            length += mSpacing + Choose(mBoxes[i], depth).length;
        return length;
    }

    static bool IsBetter(Rest const& a, Rest const& b, Tie tie)
    {
        if (a.depth != b.depth)
            return a.depth < b.depth;
        return tie == Tie::kShortLines ? a.length < b.length : a.lines > b.lines;
    }

    Breaking GetBreaking() const
    {
        Breaking breaking;
        for (std::size_t item = 0; item < mBoxes.size();) {
            Rest const& rest = mBest[item];
            breaking.lines.push_back(rest.firstLine);
            for (std::size_t const end = item + rest.firstLine; item < end; ++item)
                breaking.choices.push_back(Choose(mBoxes[item], rest.firstDepth).index);
        }
        return breaking;
    }

    LineRules const mRules;
    double const mSpacing;
    double const mLineSpacing;
    std::vector<std::vector<Box>> mBoxes; // by item
    bool mHasChoices = false;
    std::vector<Rest> mBest; // by first item
};

} // namespace

std::vector<Breaking> FindBestBreakings(
    std::vector<ArrangementSet const*> const& items, LineRules const& rules)
{
    return LineBreaker(items, rules).FindAll();
}

} // namespace zylui::arrange::impl
