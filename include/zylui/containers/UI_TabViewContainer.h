#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::controls {

class UI_TabView;

// The area that holds the pages, in the order of their tabs. Each fills it, and one of them shows.
class ZYLUI_API UI_TabViewContainer : public ui::UI_SubView {
public:
    UI_TabViewContainer();

    UI_TabView* GetTabView(std::size_t index) const; // null without such a page

    // UI_Node
    bool UI_WantsKeyboardFocus() const override { return true; }

protected:
    // UI_Container
    void ChildAdded(boost::intrusive_ptr<ui::UI_Node> child) override;
    void ChildRemoved(boost::intrusive_ptr<ui::UI_Node> child) override;
    void ChildOrderChanged() override;

private:
    friend class UI_PanelContainer;
    friend class UI_TabContainer;

    void TellPanel_(); // that lists the pages
    void FitPages_();
    // In place of the page before; null shows none.
    void ShowPage_(boost::intrusive_ptr<ui::UI_Node> const& page);

    boost::intrusive_ptr<ui::UI_Node> mChosenPage;
};

} // namespace zylui::controls
