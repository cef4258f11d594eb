#pragma once

#include "zylui/ui/UI_Node.h"

#include <cstddef>
#include <optional>
#include <utility>

// The children of a long list: see UI_Container::SetChildrenAreStacked_().
namespace zylui::ui {

using Rows = std::pair<std::size_t, std::size_t>; // the first one and the one behind the last
constexpr Rows kAllRows(0, std::size_t(-1));
constexpr int kRowOverhang = 1; // how far accents may reach out of a row

// Those that may show within the rect, in the list's coordinates, but for the last child
Rows FindRows(UI_Container const& list, RectT<float> const& rect);

// What the view around the list shows of it. None while the list is scaled to nothing.
std::optional<RectT<float>> FindAreaInSight(UI_Node const& list);

} // namespace zylui::ui
