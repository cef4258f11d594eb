#include "StackedRowsView.h"

#include "zylui/drawbot/Drawbot.h"

#include <algorithm>

namespace zylui::controls {

void StackedRowsView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (ChildSize() == 0)
        return;
    RectT<float> const visible(drawbot->GetSurface()->GetClipBounds());
    auto const last = ChildEnd() - 1;
    auto const first = std::partition_point(ChildBegin(), last,
        [&](auto const& row) { return row->UI_GetLocalRectF(true).Bottom() <= visible.Top(); });
    auto const end = std::partition_point(first, last,
        [&](auto const& row) { return row->UI_GetLocalRectF(true).Top() < visible.Bottom(); });
    for (auto row = first; row != end; ++row)
        UI_DispatchDrawToChild(row->get(), drawbot);
    UI_DispatchDrawToChild(last->get(), drawbot);
}

} // namespace zylui::controls
