#include "zylui/layout/AbstractArrangeableGroup.h"

namespace zylui::arrange::impl {

AbstractArrangeableGroup::AbstractArrangeableGroup(IArrangeable* parent)
    : IArrangeable(parent)
{
}

AbstractArrangeableGroup::~AbstractArrangeableGroup()
{
    EndBuild();
}

boost::intrusive_ptr<AbstractArrangeableGroup::Build> const& AbstractArrangeableGroup::GetBuild()
{
    if (!mBuild) {
        mBuild = new Build;
        mBuild->group = this;
    }
    return mBuild;
}

void AbstractArrangeableGroup::EndBuild()
{
    if (mBuild)
        mBuild->group = nullptr;
    mBuild = nullptr;
}

void AbstractArrangeableGroup::RebuildSelf()
{
    EndBuild();
    mArrangements.Clear();

    std::vector<IArrangeable*> children;
    VisitChildren([&children](IArrangeable& child) {
        children.push_back(&child);
        return true;
    });
    for (IArrangeable* const child : children)
        child->SetParent(this);
    SetChildren(children);

    std::vector<ArrangementSet const*> sets; // of those that take part
    for (IArrangeable* const child : children) {
        ArrangementSet const& set = child->Arrangements();
        if (!set.Empty())
            sets.push_back(&set);
    }

    std::size_t const gaps = sets.empty() ? 0 : sets.size() - 1;
    if (mSeparators.size() != gaps)
        RemakeSeparators(gaps);
    if (sets.empty())
        return;

    Combination combination(sets.size());
    for (auto const& choices : ChooseCombinations(sets)) {
        for (std::size_t i = 0; i < sets.size(); ++i)
            combination[i] = sets[i]->At(choices[i]);
        BuildArrangements(mArrangements, combination, mSeparators);
    }
    mArrangements.PrepareAll();
}

void AbstractArrangeableGroup::BuildSeparators()
{
    RemakeSeparators(mSeparators.size());
    EndBuild(); // its candidates would place the old ones
    MarkOutdated();
}

void AbstractArrangeableGroup::ForgetSeparators()
{
    mSeparators.clear();
    EndBuild();
    MarkOutdated();
}

void AbstractArrangeableGroup::RemakeSeparators(std::size_t gaps)
{
    ClearSeparators();
    mSeparators.clear();
    for (std::size_t i = 0; i < gaps; ++i)
        mSeparators.push_back(BuildSeparator());
}

AbstractArrangeableGroup::ChoiceList AbstractArrangeableGroup::ChooseCombinations(
    std::vector<ArrangementSet const*> const& sets) const
{
    ChoiceList all{{}};
    for (ArrangementSet const* const set : sets) {
        ChoiceList longer;
        for (auto const& choices : all) {
            for (std::size_t i = 0; i < set->Size(); ++i) {
                longer.push_back(choices);
                longer.back().push_back(i);
            }
        }
        all = std::move(longer);
    }
    return all;
}

} // namespace zylui::arrange::impl
