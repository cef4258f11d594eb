#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::ui {

// Meanwhile a view may change its size without laying out its children.
class ScKeepChildrenInPlace : private boost::noncopyable {
public:
    explicit ScKeepChildrenInPlace(UI_SubView* view)
        : mView(view)
        , mKeepAlive(zylcore::utility::HoldIfCounted(view))
        , mLayoutsChildren(view->UI_GetLayoutsChildren())
    {
        view->UI_SetLayoutsChildren(false);
    }
    ~ScKeepChildrenInPlace() { mView->UI_SetLayoutsChildren(mLayoutsChildren); }

private:
    UI_SubView* mView;
    boost::intrusive_ptr<UI_SubView> mKeepAlive;
    bool mLayoutsChildren;
};

} // namespace zylui::ui
