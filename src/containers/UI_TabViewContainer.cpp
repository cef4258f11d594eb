#include "zylui/containers/UI_TabViewContainer.h"

#include "ui/ForEachChild.h"
#include "zylui/containers/UI_PanelContainer.h"
#include "zylui/containers/UI_TabView.h"

namespace zylui::controls {

UI_TabViewContainer::UI_TabViewContainer()
{
    UI_SetNodeID("UI_TabViewContainer");
    UI_SetClipToSelfEnabled(true);
}

UI_TabView* UI_TabViewContainer::GetTabView(std::size_t index) const
{
    return index < ChildSize() ? ChildGetAs<UI_TabView>(index, /*plain=*/true) : nullptr;
}

void UI_TabViewContainer::FitPages_()
{
    RectT<float> const rect({0, 0}, UI_GetLocalRectF(false).GetSize());
    ForEachChild(*this, [&](UI_Node& page) { page.UI_SetLocalRectF(rect); });
}

void UI_TabViewContainer::ShowPage_(boost::intrusive_ptr<UI_Node> const& page)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    boost::intrusive_ptr<UI_Node> const before = std::exchange(mChosenPage, page);
    // Hidden, it would keep the keys for what nobody sees; the area takes the focus. A field tells
    // its owner of that, who may choose another page or put this one elsewhere.
    if (before && before != page && before->UI_HasKeyboardFocus(/*leafOnly=*/false))
        before->UI_LoseKeyboardFocus();
    // A page may open its file when it is shown, so each hears only of what is new.
    auto const show = [](UI_Node& each, bool isChosen) {
        auto const* const view = dynamic_cast<UI_SubView const*>(&each);
        if (!view || view->UI_IsViewVisible() != isChosen)
            each.UI_Show(isChosen);
    };
    ForEachChild(*this, [&](UI_Node& each) {
        if (&each != mChosenPage.get())
            show(each, false);
    });
    if (boost::intrusive_ptr<UI_Node> const chosen = mChosenPage)
        show(*chosen, true);
}

void UI_TabViewContainer::ChildAdded(boost::intrusive_ptr<UI_Node> child)
{
    UI_SubView::ChildAdded(child);
    TellPanel_();
}

void UI_TabViewContainer::ChildRemoved(boost::intrusive_ptr<UI_Node> child)
{
    if (child == mChosenPage)
        mChosenPage = nullptr;
    UI_SubView::ChildRemoved(child);
    TellPanel_();
}

void UI_TabViewContainer::ChildOrderChanged()
{
    UI_SubView::ChildOrderChanged();
    TellPanel_();
}

void UI_TabViewContainer::TellPanel_()
{
    auto* const panel = dynamic_cast<UI_PanelContainer*>(UI_GetParentNode());
    if (panel && UI_GetIndex() == 1)
        panel->ListPages_();
}

} // namespace zylui::controls
