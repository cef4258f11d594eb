#include "ChildPlaces.h"

#include "AsSubView.h"
#include "StackedRows.h"

#include <algorithm>
#include <limits>
#include <numeric>

namespace zylui::ui {
namespace {

constexpr float kFar = std::numeric_limits<float>::infinity();
constexpr float kUnknown = std::numeric_limits<float>::quiet_NaN();

} // namespace

ChildPlaces::Indices ChildPlaces::Find(UI_Container const& parent, RectT<float> const& rect)
{
    Children const& children = parent.mChildren;
    Indices found;
    if (parent.mChildrenAreStacked && !children.empty()) {
        auto const [first, end] = FindRows(parent, rect);
        found.resize(end - first + 1, boost::container::default_init);
        std::iota(found.begin(), found.end(), first);
        found.back() = children.size() - 1;
    } else if (HasFew(parent)) {
        found.resize(children.size(), boost::container::default_init);
        std::iota(found.begin(), found.end(), 0);
    } else {
        if (!parent.mPlaces)
            parent.mPlaces = std::make_unique<ChildPlaces>();
        ChildPlaces& places = *parent.mPlaces;
        places.Prepare(children.size());
        places.Search(children, places.mLevels.size() - 1, 0, places.mLevels.back().size(),
            {rect.Left(), rect.Top(), rect.Right(), rect.Bottom()}, found);
    }
    return found;
}

RectT<float> ChildPlaces::GetPaintedRect(UI_Node const& child)
{
    auto const* const view = AsSubView<UI_SubView const>(&child);
    return RectT<float>(view ? view->GetPaintedRect_()
                             : RectToWholePixels(child.UI_GetLocalRectF(false),
                                 zylcore::geom::PixelRounding::kOutward));
}

void ChildPlaces::Forget(UI_Node const& child)
{
    UI_Container const* const parent = child.UI_GetParentContainer();
    if (!parent || !parent->mPlaces)
        return;
    auto index = static_cast<std::size_t>(child.UI_GetIndex());
    for (auto& level : parent->mPlaces->mLevels) {
        if (index >= level.size() || !level[index].IsKnown())
            return;
        level[index].left = kUnknown;
        index /= kGroup;
    }
}

void ChildPlaces::ForgetFrom(std::size_t index)
{
    for (auto& level : mLevels) {
        if (index < level.size())
            level.resize(index);
        index /= kGroup;
    }
}

void ChildPlaces::Prepare(std::size_t count)
{
    for (std::size_t level = 0;; ++level) {
        if (level == mLevels.size())
            mLevels.emplace_back();
        mLevels[level].resize(count, Edges{kUnknown, 0, 0, 0});
        if (count <= kGroup)
            return mLevels.resize(level + 1);
        count = (count + kGroup - 1) / kGroup;
    }
}

auto ChildPlaces::Get(Children const& children, std::size_t level, std::size_t index)
    -> Edges const&
{
    Edges& place = mLevels[level][index];
    if (place.IsKnown())
        return place;
    if (level == 0)
        return place = Ask(*children[index]);
    Edges all{kFar, kFar, -kFar, -kFar};
    auto const end = std::min((index + 1) * kGroup, mLevels[level - 1].size());
    for (auto i = index * kGroup; i < end; ++i) {
        Edges const& each = Get(children, level - 1, i);
        all = {std::min(all.left, each.left), std::min(all.top, each.top),
            std::max(all.right, each.right), std::max(all.bottom, each.bottom)};
    }
    return place = all;
}

void ChildPlaces::Search(Children const& children, std::size_t level, std::size_t first,
    std::size_t end, Edges const& area, Indices& found)
{
    for (auto i = first; i < end; ++i) {
        Edges const& place = Get(children, level, i);
        if (!place.Meets(area))
            continue;
        if (level == 0)
            found.push_back(i);
        else if (place.LiesIn(area))
            AddAll(level, i, found);
        else
            Search(children, level - 1, i * kGroup,
                std::min((i + 1) * kGroup, mLevels[level - 1].size()), area, found);
    }
}

void ChildPlaces::AddAll(std::size_t level, std::size_t index, Indices& found) const
{
    auto end = index + 1;
    for (; level > 0; --level) {
        index *= kGroup;
        end *= kGroup;
    }
    end = std::min(end, mLevels.front().size());
    auto const before = found.size();
    found.resize(before + end - index, boost::container::default_init);
    std::iota(found.begin() + static_cast<std::ptrdiff_t>(before), found.end(), index);
}

// Native windows do not tell when they move.
auto ChildPlaces::Ask(UI_Node const& child) -> Edges
{
    if (!child.UI_IsSubView())
        return {-kFar, -kFar, kFar, kFar};
    RectT<float> rect = GetPaintedRect(child);
    child.UI_GetSelfToParentMatrix().Transform(rect);
    return {rect.Left(), rect.Top(), rect.Right(), rect.Bottom()};
}

} // namespace zylui::ui
