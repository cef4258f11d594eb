#include "zylui/containers/UI_TabViewContainer.h"

#include "ui/ForEachChild.h"
#include "zylui/containers/UI_TabView.h"

namespace zylui::controls {

UI_TabViewContainer::UI_TabViewContainer()
{
    UI_SetNodeID("UI_TabViewContainer");
}

UI_TabViewContainer::~UI_TabViewContainer() = default;

UI_TabView* UI_TabViewContainer::GetTabView(std::size_t index) const
{
    return index < ChildSize() ? ChildGetAs<UI_TabView>(index, /*plain=*/true) : nullptr;
}

void UI_TabViewContainer::FitPages()
{
    RectT<float> const rect({0, 0}, UI_GetLocalRectF(false).GetSize());
    ForEachChild(*this, [&](UI_Node& page) { page.UI_SetLocalRectF(rect); });
}

void UI_TabViewContainer::ShowPage(boost::intrusive_ptr<UI_Node> const& page, bool show)
{
    if (!show && page->UI_HasKeyboardFocus(/*leafOnly=*/false))
        page->UI_LoseKeyboardFocus();
    page->UI_Show(show);
}

bool UI_TabViewContainer::UI_WantsKeyboardFocus() const
{
    return true;
}

} // namespace zylui::controls
