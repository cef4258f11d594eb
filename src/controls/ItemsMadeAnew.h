#pragma once

#include "zylui/ui/UI_Node.h"

namespace zylui::controls {

// An owner may take the items out of a control and make them anew. Who had the keys at one of them,
// or holds a button there, goes on at the new one that says the same; but not where another one
// says or said so, too.
//
// The control tells of each item that has gone, and of each that has come.
void HandleGoneItem(ui::UI_Node& control, ui::UI_Node& item);
void HandleNewItem(ui::UI_Node const& control);

void GoOnAtNewItems(); // when the owner is done, and before the next event

// A view that tells of all that is in it
template <class View> class ItemsView : public View {
public:
    using View::View;

protected:
    void ChildAdded(boost::intrusive_ptr<ui::UI_Node> child) override
    {
        View::ChildAdded(child);
        HandleNewItem(*this);
    }
    void ChildRemoved(boost::intrusive_ptr<ui::UI_Node> child) override
    {
        View::ChildRemoved(child);
        HandleGoneItem(*this, *child);
    }
};

} // namespace zylui::controls
