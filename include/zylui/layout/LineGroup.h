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

// One for hosts to derive from, who may decide for each combination of candidates. There are many
// of these when several children can choose: such groups are better in a DynamicGroup.
template <GroupArrangementType kType> class GroupOfTypeT : public LineGroup {
protected:
    explicit GroupOfTypeT(IArrangeable* parent)
        : IArrangeable(parent)
        , LineGroup(parent, kType)
    {
    }
    void BuildBestArrangements_(
        ArrangementSet& set, ChildSets_ const& sets, Separators_ const& separators) override
    {
        AbstractArrangeableGroup::BuildBestArrangements_(set, sets, separators);
    }
};

} // namespace impl

class ZYLUI_API Row : public impl::GroupOfTypeT<GroupArrangementType::Row> {
public:
    explicit Row(IArrangeable* parent)
        : IArrangeable(parent)
        , GroupOfTypeT(parent)
    {
    }
};

class ZYLUI_API Column : public impl::GroupOfTypeT<GroupArrangementType::Column> {
public:
    explicit Column(IArrangeable* parent)
        : IArrangeable(parent)
        , GroupOfTypeT(parent)
    {
    }
};

class ZYLUI_API Flipping : public impl::GroupOfTypeT<GroupArrangementType::Flipping> {
public:
    explicit Flipping(IArrangeable* parent)
        : IArrangeable(parent)
        , GroupOfTypeT(parent)
    {
    }
};

class ZYLUI_API HorizontalWrapping
    : public impl::GroupOfTypeT<GroupArrangementType::HorizontalWrapping> {
public:
    explicit HorizontalWrapping(IArrangeable* parent)
        : IArrangeable(parent)
        , GroupOfTypeT(parent)
    {
    }
};

class ZYLUI_API VerticalWrapping
    : public impl::GroupOfTypeT<GroupArrangementType::VerticalWrapping> {
public:
    explicit VerticalWrapping(IArrangeable* parent)
        : IArrangeable(parent)
        , GroupOfTypeT(parent)
    {
    }
};

class ZYLUI_API AutoLayout : public impl::GroupOfTypeT<GroupArrangementType::AutoLayout> {
public:
    explicit AutoLayout(IArrangeable* parent)
        : IArrangeable(parent)
        , GroupOfTypeT(parent)
    {
    }
};

} // namespace zylui::arrange
