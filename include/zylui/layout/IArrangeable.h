#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

#include <boost/function.hpp>
#include <boost/intrusive_ptr.hpp>
#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <utility>
#include <vector>

namespace zylui::arrange {

class ArrangementSet;

// An item of a tree that is arranged in a rect: a single thing, or a group of items. Its set of
// candidate arrangements is built when it is asked for and stays until the item is invalidated.
// The root picks the candidate for the rect and places the whole tree.
//
// Parents are not kept alive; a child whose parent has died is a root again. What an item does
// while it is placed may change, rearrange or destroy any part of the tree: the root then places it
// anew, a few times at most.
class ZYLUI_API IArrangeable : private boost::noncopyable {
public:
    explicit IArrangeable(IArrangeable* parent) { SetParent(parent); }
    virtual ~IArrangeable();

    // Calls the visitor for each direct child until it answers false, and answers whether none did.
    virtual bool VisitChildren(boost::function<bool(IArrangeable const&)>) const { return true; }
    virtual bool VisitChildren(boost::function<bool(IArrangeable&)>) { return true; }

    IArrangeable* Parent() { return mParent ? mParent->item : nullptr; }
    IArrangeable const* Parent() const { return mParent ? mParent->item : nullptr; }
    void SetParent(IArrangeable* parent);

    // One switch for the whole tree, which is on for those who join one. Switching it on arranges
    // the tree.
    void EnableArrangement(bool enable);
    bool ArrangementEnabled() const { return GetRoot_().mEnabled; }

    void Invalidate(); // something about this item has changed
    void InvalidateAll(); // or about anything below it

    ArrangementSet& Arrangements();
    PointT<float> Arrange(RectT<float> const& rect); // the whole tree; answers the size it uses
    void Rearrange(); // in the root's room
    PointT<float> BestSize();

protected:
    // Knows of an item whether it still exists.
    struct Life_ : zylcore::utility::RefCountedObject {
        explicit Life_(IArrangeable* living)
            : item(living)
        {
        }
        IArrangeable* item; // null when it has died
    };
    boost::intrusive_ptr<Life_> const& GetLife_();

    void MarkOutdated_(); // without arranging anything yet
    virtual RectT<float> Room_() const { return mArrangedRect; } // of the root; it may know better

    // For an item that replaces another one: has its rect and its children, which it visits too.
    void InheritFrom_(boost::shared_ptr<IArrangeable> const& replaced);

private:
    struct Pass_;

    virtual void RebuildSelf() { }
    virtual ArrangementSet& ArrangementsSelf() = 0;
    // Before the tree is placed: items mark themselves outdated if what they stand for has changed.
    virtual void NoticeChanges_();
    // After it was placed, for an item that had nothing to show
    virtual void LeaveOut_() { }
    void MarkAllOutdated_();
    void FindLeftOut_(std::vector<boost::intrusive_ptr<Life_>>& items);

    IArrangeable& GetRoot_() { return const_cast<IArrangeable&>(std::as_const(*this).GetRoot_()); }
    IArrangeable const& GetRoot_() const;

    bool mBuilt = false;
    bool mLeavesOut = false; // something in it, which has nothing to show
    bool mEnabled = true; // this and the following count at the root only
    RectT<float> mArrangedRect;
    Pass_* mPass = nullptr; // while the tree is placed
    boost::intrusive_ptr<Life_> mParent;
    boost::intrusive_ptr<Life_> mLife; // made for the first who asks
};

inline IArrangeable* Parent(IArrangeable& item)
{
    return item.Parent();
}
inline IArrangeable const* Parent(IArrangeable const& item)
{
    return item.Parent();
}

inline bool VisitChildren(IArrangeable& item, boost::function<bool(IArrangeable&)> visitor)
{
    return item.VisitChildren(visitor);
}
inline bool VisitChildren(
    IArrangeable const& item, boost::function<bool(IArrangeable const&)> visitor)
{
    return item.VisitChildren(visitor);
}

} // namespace zylui::arrange
