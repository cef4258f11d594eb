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
        MeasureOneSized();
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
        double depth = INFINITY; // of all its lines, with the spacing before each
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
        if (!mEnds.empty())
            return BreakOneSized(limit, tie);
        for (std::size_t first = mBoxes.size(); first-- > 0;) {
            mBest[first] = {};
            if (!mRules.wrap && first > 0)
                continue;
            double depth = 0;
            double length = -mSpacing;
            for (std::size_t end = first + 1; end <= mBoxes.size(); ++end) {
                if (!Lengthen(first, end, limit, depth, length))
                    break;
                TryLine(first, end, depth, length, tie);
            }
        }
        return !mBoxes.empty() && mBest[0].depth < INFINITY;
    }

    void TryLine(std::size_t first, std::size_t end, double depth, double length, Tie tie)
    {
        Rest const& rest = mBest[end];
        Rest const candidate{depth + mLineSpacing + rest.depth, std::max(length, rest.length),
            rest.lines + 1, end - first, depth};
        bool const isAsLarge = tie == Tie::kManyLines && candidate.depth == mBest[first].depth;
        if (isAsLarge && mHasChoices ? HasLaterChoices(first, candidate, mBest[first])
                                     : IsBetter(candidate, mBest[first], tie))
            mBest[first] = candidate;
    }

    // Of two ways to break the items from one on, in lines that are short enough
    bool HasLaterChoices(std::size_t first, Rest const& way, Rest const& other) const
    {
        struct Line {
            Rest const* rest;
            std::size_t end;
        };
        auto const choose = [&](Line& line, std::size_t item) {
            if (item == line.end)
                line = {&mBest[item], item + mBest[item].firstLine};
            return Choose(mBoxes[item], line.rest->firstDepth).index;
        };
        Line line{&way, first + way.firstLine};
        Line otherLine{&other, first + other.firstLine};
        for (std::size_t item = first; item < mBoxes.size(); ++item) {
            std::size_t const index = choose(line, item);
            std::size_t const otherIndex = choose(otherLine, item);
            if (index != otherIndex)
                return index > otherIndex;
        }
        return way.lines > other.lines;
    }

    // Items of one size each, such as a thousand buttons. A line that takes one more leaves a rest
    // that is no deeper and, where it is as deep, has no longer lines and no fewer. So only a few
    // ends are worth a try: the line gets deeper at few items, and there is one best end before
    // each of them.

    void MeasureOneSized()
    {
        bool isOneSized = mRules.wrap && !mHasChoices;
        std::vector<double> ends{0};
        for (std::size_t i = 0; i < mBoxes.size() && isOneSized; ++i) {
            Box const& box = mBoxes[i].front();
            ends.push_back(ends.back() + box.length + mSpacing);
            isOneSized =
                ends.back() >= ends[i] && ends.back() < INFINITY && box.depth + mLineSpacing > 0;
        }
        if (!isOneSized)
            return;
        mEnds = std::move(ends);
        mDeeper.resize(mBoxes.size());
        for (std::size_t i = mBoxes.size(); i-- > 0;) {
            std::size_t& next = mDeeper[i] = i + 1;
            while (next < mBoxes.size() && mBoxes[next].front().depth <= mBoxes[i].front().depth)
                next = mDeeper[next];
        }
    }

    double GetLength(std::size_t first, std::size_t end) const
    {
        return mEnds[end] - mEnds[first] - mSpacing;
    }

    bool BreakOneSized(double limit, Tie tie)
    {
        std::size_t longest = mBoxes.size();
        for (std::size_t first = mBoxes.size(); first-- > 0;) {
            while (longest > first && GetLength(first, longest) > limit)
                --longest;
            if (longest == first)
                return false;
            mBest[first] = {};
            for (std::size_t deepest = first; deepest < longest;) {
                double const depth = mBoxes[deepest].front().depth;
                std::size_t const last = std::min(mDeeper[deepest], longest);
                std::size_t const end = FindBestEnd(first, deepest + 1, last, tie);
                if (end - 1 > deepest)
                    TryLine(first, end - 1, depth, GetLength(first, end - 1), tie);
                TryLine(first, end, depth, GetLength(first, end), tie);
                deepest = last;
            }
        }
        return !mBoxes.empty();
    }

    // Of equally deep lines. The one before may be as good where the longest line counts.
    std::size_t FindBestEnd(std::size_t first, std::size_t least, std::size_t last, Tie tie) const
    {
        Rest const& smallest = mBest[last];
        while (least < last) {
            std::size_t const end = (least + last) / 2;
            Rest const& rest = mBest[end];
            bool const isTooShort = rest.depth != smallest.depth
                || (tie == Tie::kShortLines ? rest.length > GetLength(first, end)
                                            : rest.lines < smallest.lines);
            (isTooShort ? least : last) = end + isTooShort;
        }
        return least;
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
    std::vector<double> mEnds; // of the items in one long line, if each has one size
    std::vector<std::size_t> mDeeper; // the next item that is, or how many there are
};

} // namespace

std::vector<Breaking> FindBestBreakings(
    std::vector<ArrangementSet const*> const& items, LineRules const& rules)
{
    return LineBreaker(items, rules).FindAll();
}

} // namespace zylui::arrange::impl
