#pragma once

#include "zylcore/objects/CheckedDynamicCast.h"
#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/themes/ThemeOwner.h"

#include <boost/intrusive_ptr.hpp>
#include <boost/noncopyable.hpp>

#include <cstddef>
#include <memory>
#include <utility>
#include <vector>

namespace zylui::ui {

class ChildPlaces;
class UI_Node;

// The ordered children of a node, or of a host's object that is none. Later children lie on top.
// Every child knows this container as its parent and its position as its index. Any of the calls
// below may run code that changes the list, so iterators last only until the next one.
//
// A child that goes takes along the keys and what people hold there. When it is put back, they go
// on, but not in another one that says the same: nobody knows here what that stands for. So hosts
// keep their controls and set their values.
class ZYLUI_API UI_Container : private boost::noncopyable, public ThemeOwner {
public:
    using ChildList = std::vector<boost::intrusive_ptr<UI_Node>>;

    enum FocusDirection : int {
        kFocusForward = 1,
        kFocusBackward = -1,
    };

    UI_Container();
    virtual ~UI_Container();

    // ThemeOwner
    void SetThemeName(zylcore::utility::ImmutableString const& name, bool updateChildren) override;

    ChildList::iterator ChildBegin() { return mChildren.begin(); }
    ChildList::const_iterator ChildBegin() const { return mChildren.begin(); }
    ChildList::iterator ChildEnd() { return mChildren.end(); }
    ChildList::const_iterator ChildEnd() const { return mChildren.end(); }
    ChildList::reverse_iterator ChildRBegin() { return mChildren.rbegin(); }
    ChildList::const_reverse_iterator ChildRBegin() const { return mChildren.rbegin(); }
    ChildList::reverse_iterator ChildREnd() { return mChildren.rend(); }
    ChildList::const_reverse_iterator ChildREnd() const { return mChildren.rend(); }
    std::size_t ChildSize() const { return mChildren.size(); }

    ChildList::iterator ChildFind(boost::intrusive_ptr<UI_Node> const& node);
    ChildList::const_iterator ChildFind(boost::intrusive_ptr<UI_Node> const& node) const;
    boost::intrusive_ptr<UI_Node> ChildGet(std::size_t index) const;

    // The child as a T. One of another class is null when plain, else an error.
    template <class T> T* ChildGetAs(std::size_t index, bool plain) const
    {
        boost::intrusive_ptr<UI_Node> const child = ChildGet(index);
        return plain ? dynamic_cast<T*>(child.get())
                     : zylcore::utility::CheckedDynamicCast<T>(child.get());
    }

    // The topmost shown child under the point, which moves into the coordinates of the answer.
    std::pair<bool, ChildList::reverse_iterator> GetChildHit(
        bool recursive, bool skipNativeChildren, PointT<float>* point);

    // A node leaves its old parent for a new one, and only changes its place among its siblings. It
    // cannot go into itself or what it contains.
    ChildList::iterator ChildInsert(std::size_t index, boost::intrusive_ptr<UI_Node> node);
    ChildList::iterator ChildInsert(ChildList::iterator before, boost::intrusive_ptr<UI_Node> node);

    void ChildRemove(boost::intrusive_ptr<UI_Node> node); // nothing when it is no child
    boost::intrusive_ptr<UI_Node> ChildRemove(ChildList::iterator position);
    virtual bool ChildRequestRemove(
        boost::intrusive_ptr<UI_Node> node); // false when it is no child
    void DeleteChildren();

    virtual void ChildPushBack(boost::intrusive_ptr<UI_Node> node);

    void ChildSwapOrder(std::size_t first, std::size_t second);
    void ChildMove(std::size_t from, std::size_t to); // the others keep their order
    void UpdateIndicesToEnd(ChildList::iterator first); // after a change in the list itself

    // False keeps Tab inside each child: it never moves on to the next one.
    virtual bool AllowFocusToAdvanceFromChildren() const { return true; }

    // One step in tab order from the child at the index, or from before the first or behind the
    // last for -1. Answers whether it went around the end, and the index reached.
    std::pair<bool, int> UI_GetNextFocusIndex(FocusDirection direction, int index);

    // The node that this container is a part of, or null.
    UI_Node* GetAsANode();
    UI_Node const* GetAsANode() const;
    virtual bool IsANode() const { return false; }

protected:
    // The child list has changed. Overrides call the base first.
    virtual void ChildAdded(boost::intrusive_ptr<UI_Node> child);
    virtual void ChildRemoved(boost::intrusive_ptr<UI_Node> child);
    virtual void ChildOrderChanged();

    // For long lists, where not every child need be asked for a hit: all lie below one another in
    // their order, but for the last one, which may lie over the others.
    void SetChildrenAreStacked_() { mChildrenAreStacked = true; }

private:
    friend class UI_Node; // a weight changes the tab order
    friend class ChildPlaces;

    bool CanAdopt_(UI_Node const* node) const;
    bool AddChild_(std::size_t index, boost::intrusive_ptr<UI_Node> const& node);
    bool RemoveChild_(boost::intrusive_ptr<UI_Node> const& node);
    void LetGo_(boost::intrusive_ptr<UI_Node> const& child);
    static void TellParentLeft_(UI_Node const& child);
    void ForgetOrderFrom_(std::size_t index);
    void UpdateIndex_(UI_Node const& child) const;

    ChildList mChildren;
    // The same children as Tab visits them; empty until needed
    std::vector<boost::intrusive_ptr<UI_Node>> mTabOrder;
    bool mChildrenAreStacked = false;
    mutable std::unique_ptr<ChildPlaces> mPlaces; // once many have been searched
};

} // namespace zylui::ui
