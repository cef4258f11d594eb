#include "zylui/layout/AbstractArrangeableGroup.h"

namespace zylui::arrange::impl {

AbstractArrangeableGroup::AbstractArrangeableGroup(IArrangeable* parent)
    : IArrangeable(parent)
{
}

boost::intrusive_ptr<AbstractArrangeableGroup::Build_> const& AbstractArrangeableGroup::GetBuild_()
{
    if (!mBuild) {
        mBuild = new Build_;
        mBuild->group = this;
    }
    return mBuild;
}

void AbstractArrangeableGroup::EndBuild_()
{
    if (mBuild)
        mBuild->group = nullptr;
    mBuild = nullptr;
}

void AbstractArrangeableGroup::RebuildSelf()
{
    EndBuild_();
    mArrangements.Clear();

    ChildSets_ sets = CollectChildren_();
    std::size_t const gaps = sets.empty() ? 0 : sets.size() - 1;
    if (mSeparators.size() != gaps) {
        RemakeSeparators_(gaps);
        sets = CollectChildren_(); // they may be nodes beside the children, which have moved
    }
    if (sets.empty())
        return;

    BuildBestArrangements_(mArrangements, sets, mSeparators);
    mArrangements.PrepareAll();
}

// Those that take part are answered.
AbstractArrangeableGroup::ChildSets_ AbstractArrangeableGroup::CollectChildren_()
{
    std::vector<IArrangeable*> children;
    VisitChildren([&](IArrangeable& child) {
        child.SetParent(this);
        children.push_back(&child);
        return true;
    });
    SetChildren(children);

    ChildSets_ sets;
    for (IArrangeable* const child : children) {
        ArrangementSet const& set = child->Arrangements();
        if (!set.Empty())
            sets.push_back(&set);
    }
    return sets;
}

void AbstractArrangeableGroup::BuildSeparators()
{
    // Until the group has been built, nobody knows who takes no part.
    bool const isNew = mSeparators.empty() && !mChildren.empty();
    RemakeSeparators_(isNew ? mChildren.size() - 1 : mSeparators.size());
    EndBuild_(); // its candidates would place the old ones
    MarkOutdated_();
}

void AbstractArrangeableGroup::ForgetSeparators_()
{
    mSeparators.clear();
    EndBuild_();
    MarkOutdated_();
}

void AbstractArrangeableGroup::RemakeSeparators_(std::size_t gaps)
{
    ClearSeparators();
    mSeparators.clear();
    for (std::size_t i = 0; i < gaps; ++i)
        mSeparators.push_back(BuildSeparator());
}

AbstractArrangeableGroup::Combination AbstractArrangeableGroup::Combine_(
    ChildSets_ const& sets, Choices_ const& choices)
{
    Combination combination;
    for (std::size_t i = 0; i < sets.size(); ++i)
        combination.push_back(sets[i]->At(choices[i]));
    return combination;
}

void AbstractArrangeableGroup::BuildBestArrangements_(
    ArrangementSet& set, ChildSets_ const& sets, Separators_ const& separators)
{
    std::vector<Choices_> all{{}};
    for (ArrangementSet const* const itsSet : sets) {
        std::vector<Choices_> longer;
        for (Choices_ const& choices : all) {
            for (std::size_t i = 0; i < itsSet->Size(); ++i) {
                longer.push_back(choices);
                longer.back().push_back(i);
            }
        }
        all = std::move(longer);
    }
    for (Choices_ const& choices : all)
        BuildArrangements(set, Combine_(sets, choices), separators);
}

} // namespace zylui::arrange::impl
