#pragma once

#include "zylui/layout/AbstractArrangeableGroup.h"

namespace zylui::arrange {

enum class GroupArrangementType : int {
    Row = 0,
    Column = 1,
    Flipping = 2, // a row or a column
    HorizontalWrapping = 3, // as many rows as it takes
    VerticalWrapping = 4, // as many columns as it takes
    AutoLayout = 5, // any of the two
};

namespace impl {

// A group whose children stand in lines. A concrete class says what the children are.
class ZYLUI_API LineGroup : public AbstractArrangeableGroup {
public:
    LineGroup(IArrangeable* parent, GroupArrangementType type);

    static bool IsKnownType(GroupArrangementType type);

    void BuildArrangements(ArrangementSet& set, Combination const& combination,
        Separators_ const& separators) override;

protected:
    void BuildBestArrangements_(
        ArrangementSet& set, ChildSets_ const& sets, Separators_ const& separators) override;

private:
    GroupArrangementType const mType;
};

template <GroupArrangementType kType> class GroupOfTypeT : public LineGroup {
public:
    explicit GroupOfTypeT(IArrangeable* parent)
        : IArrangeable(parent)
        , LineGroup(parent, kType)
    {
    }
};

} // namespace impl

using Row = impl::GroupOfTypeT<GroupArrangementType::Row>;
using Column = impl::GroupOfTypeT<GroupArrangementType::Column>;
using Flipping = impl::GroupOfTypeT<GroupArrangementType::Flipping>;
using HorizontalWrapping = impl::GroupOfTypeT<GroupArrangementType::HorizontalWrapping>;
using VerticalWrapping = impl::GroupOfTypeT<GroupArrangementType::VerticalWrapping>;
using AutoLayout = impl::GroupOfTypeT<GroupArrangementType::AutoLayout>;

} // namespace zylui::arrange
