#include "zylui/layout/LineGroup.h"

#include "LineBreaker.h"
#include "zylui/layout/GroupArrangement.h"

#include <algorithm>

namespace zylui::arrange::impl {
namespace {

// The directions in which the lines of each type may run, in the order of their candidates
struct TypeRules {
    bool rows;
    bool columns;
    bool wrap;
};
constexpr TypeRules kRules[] = {
    {true, false, false},
    {false, true, false},
    {true, true, false},
    {true, false, true},
    {false, true, true},
    {true, true, true},
};

std::vector<LineRules> GetRules(GroupArrangementType type, AbstractArrangeableGroup const& group)
{
    TypeRules const& rules = kRules[static_cast<std::size_t>(type)];
    PointT<float> const spacing(group.HorizontalSpacing(), group.VerticalSpacing());
    std::vector<LineRules> directions;
    if (rules.rows)
        directions.push_back({true, rules.wrap, spacing});
    if (rules.columns)
        directions.push_back({false, rules.wrap, spacing});
    return directions;
}

ArrangementSet::Candidate_ MakeLine(AbstractArrangeableGroup& group, bool row,
    AbstractArrangeableGroup::Combination const& children,
    AbstractArrangeableGroup::Separators_ const& separators, bool outermost)
{
    if (row)
        return new RowArrangement(group, children, separators, outermost);
    return new ColumnArrangement(group, children, separators, outermost);
}

// The lines take their separators from the end, the gaps between the lines the first ones.
ArrangementSet::Candidate_ MakeLines(AbstractArrangeableGroup& group, bool rows,
    AbstractArrangeableGroup::Combination const& children,
    AbstractArrangeableGroup::Separators_ separators, std::vector<std::size_t> const& counts)
{
    AbstractArrangeableGroup::Combination lines;
    auto child = children.begin();
    for (std::size_t const count : counts) {
        auto const end = child + static_cast<std::ptrdiff_t>(count);
        if (count == 1) {
            lines.push_back(*child);
        } else {
            auto const taken = std::min(count - 1, separators.size());
            AbstractArrangeableGroup::Separators_ const own(
                separators.rbegin(), separators.rbegin() + static_cast<std::ptrdiff_t>(taken));
            separators.resize(separators.size() - taken);
            lines.push_back(MakeLine(group, rows, {child, end}, own, /*outermost=*/false));
        }
        child = end;
    }
    return MakeLine(group, !rows, lines, separators, /*outermost=*/true);
}

} // namespace

LineGroup::LineGroup(IArrangeable* parent, GroupArrangementType type)
    : IArrangeable(parent)
    , AbstractArrangeableGroup(parent)
    , mType(IsKnownType(type) ? type : GroupArrangementType::AutoLayout)
{
}

bool LineGroup::IsKnownType(GroupArrangementType type)
{
    return type >= GroupArrangementType::Row && type <= GroupArrangementType::AutoLayout;
}

void LineGroup::BuildArrangements(
    ArrangementSet& set, Combination const& combination, Separators_ const& separators)
{
    std::vector<ArrangementSet> singles(combination.size());
    ChildSets_ sets;
    for (std::size_t i = 0; i < combination.size(); ++i) {
        singles[i].AddArrangement(combination[i]);
        sets.push_back(&singles[i]);
    }
    LineGroup::BuildBestArrangements_(set, sets, separators);
}

void LineGroup::BuildBestArrangements_(
    ArrangementSet& set, ChildSets_ const& sets, Separators_ const& separators)
{
    struct Way {
        LineRules rules;
        Breaking breaking;
    };
    std::vector<Way> ways;
    for (LineRules const& rules : GetRules(mType, *this)) {
        for (Breaking& breaking : FindBestBreakings(sets, rules))
            ways.push_back({rules, std::move(breaking)});
    }
    std::stable_sort(ways.begin(), ways.end(),
        [](Way const& a, Way const& b) { return a.breaking.choices < b.breaking.choices; });
    for (auto const& [rules, breaking] : ways) {
        Combination const children = Combine_(sets, breaking.choices);
        set.AddArrangement(rules.wrap
                ? MakeLines(*this, rules.rows, children, separators, breaking.lines)
                : MakeLine(*this, rules.rows, children, separators, /*outermost=*/true));
    }
}

} // namespace zylui::arrange::impl
