#include "zylui/layout/AbstractArrangeableGroup.h"

namespace zylui::arrange::impl {

AbstractArrangeableGroup::AbstractArrangeableGroup(IArrangeable* parent)
    : IArrangeable(parent)
{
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
    VisitChildren([&](IArrangeable& child) {
        child.SetParent(this);
        children.push_back(&child);
        return true;
    });
    SetChildren(children);

    ChildSets sets;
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

    BuildBestArrangements(mArrangements, sets, mSeparators);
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

AbstractArrangeableGroup::Combination AbstractArrangeableGroup::Combine(
    ChildSets const& sets, Choices const& choices)
{
    Combination combination;
    for (std::size_t i = 0; i < sets.size(); ++i)
        combination.push_back(sets[i]->At(choices[i]));
    return combination;
}

void AbstractArrangeableGroup::BuildBestArrangements(
    ArrangementSet& set, ChildSets const& sets, Separators const& separators)
{
    std::vector<Choices> all{{}};
    for (ArrangementSet const* const itsSet : sets) {
        std::vector<Choices> longer;
        for (Choices const& choices : all) {
            for (std::size_t i = 0; i < itsSet->Size(); ++i) {
                longer.push_back(choices);
                longer.back().push_back(i);
            }
        }
        all = std::move(longer);
    }
    for (Choices const& choices : all)
        BuildArrangements(set, Combine(sets, choices), separators);
}

} // namespace zylui::arrange::impl
