#include "zylui/containers/UI_TabViewContainer.h"

#include "ui/ForEachChild.h"
#include "zylui/containers/UI_TabView.h"

namespace zylui::controls {

UI_TabViewContainer::UI_TabViewContainer()
{
    UI_SetNodeID("UI_TabViewContainer");
    UI_SetClipToSelfEnabled(true);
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

void UI_TabViewContainer::ShowPage(boost::intrusive_ptr<UI_Node> const& page)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    mChosenPage = page.get();
    // A field tells its owner when it loses the focus, who may then choose another page.
    auto const isChosen = [&] { return mChosenPage == page.get(); };
    ForEachChild(*this, [&](UI_Node& other) {
        // Hidden, a page would keep the keys for what nobody sees; the area takes the focus.
        if (&other != page && isChosen() && other.UI_HasKeyboardFocus(/*leafOnly=*/false))
            other.UI_LoseKeyboardFocus();
        if (&other != page && isChosen())
            other.UI_Show(false);
    });
    if (page && isChosen())
        page->UI_Show(true);
}

bool UI_TabViewContainer::UI_WantsKeyboardFocus() const
{
    return true;
}

} // namespace zylui::controls
