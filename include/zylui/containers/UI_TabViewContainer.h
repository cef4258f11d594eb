#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::controls {

class UI_TabView;

// The area that holds the pages, in the order of their tabs. Each fills it.
class ZYLUI_API UI_TabViewContainer : public ui::UI_SubView {
public:
    UI_TabViewContainer();
    ~UI_TabViewContainer() override;

    UI_TabView* GetTabView(std::size_t index) const; // null without such a page
    void FitPages();

    // Hidden, a page would keep the keys for what nobody sees; the area takes the focus.
    static void ShowPage(boost::intrusive_ptr<ui::UI_Node> const& page, bool show);

    // UI_Node
    bool UI_WantsKeyboardFocus() const override;
};

} // namespace zylui::controls
