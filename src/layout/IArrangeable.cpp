#include "zylui/layout/IArrangeable.h"

#include "zylcore/objects/ScAtEnd.h"
#include "zylui/layout/ArrangementSet.h"

namespace zylui::arrange {

// What happens to a tree while it is being placed
struct IArrangeable::Pass {
    bool outdated = true; // what has been placed so far no longer holds
    bool rootDied = false;
};

IArrangeable::~IArrangeable()
{
    if (mLife)
        mLife->item = nullptr;
    if (mPass)
        mPass->rootDied = true;
}

void IArrangeable::SetParent(IArrangeable* parent)
{
    mParent = parent ? parent->GetLife() : nullptr;
    mEnabled = mEnabled || parent; // its own switch counts again when it is taken out
}

boost::intrusive_ptr<IArrangeable::Life> const& IArrangeable::GetLife()
{
    if (!mLife)
        mLife = new Life(this);
    return mLife;
}

IArrangeable const& IArrangeable::GetRoot() const
{
    IArrangeable const* root = this;
    while (IArrangeable const* const parent = root->Parent())
        root = parent;
    return *root;
}

void IArrangeable::EnableArrangement(bool enable)
{
    IArrangeable& root = GetRoot();
    if (root.mEnabled == enable)
        return;
    root.mEnabled = enable;
    if (enable)
        root.Rearrange();
}

// An outdated item has outdated ancestors: its parent needs its set, and so on up to the root.
void IArrangeable::MarkOutdated()
{
    for (IArrangeable* item = this; item && item->mBuilt; item = item->Parent())
        item->mBuilt = false;
    if (Pass* const pass = GetRoot().mPass)
        pass->outdated = true;
}

void IArrangeable::MarkAllOutdated()
{
    VisitChildren([](IArrangeable& child) {
        child.MarkAllOutdated();
        return true;
    });
    MarkOutdated();
}

void IArrangeable::InheritFrom(IArrangeable& replaced)
{
    mBuilt = replaced.mBuilt; // so that its parent hears of the change
    mArrangedRect = replaced.mArrangedRect;
    VisitChildren([this](IArrangeable& child) {
        child.SetParent(this);
        return true;
    });
}

void IArrangeable::Invalidate()
{
    MarkOutdated();
    if (ArrangementEnabled())
        Rearrange();
}

void IArrangeable::InvalidateAll()
{
    if (!ArrangementEnabled())
        return;
    MarkAllOutdated();
    Rearrange();
}

ArrangementSet& IArrangeable::Arrangements()
{
    if (!mBuilt) {
        RebuildSelf();
        mBuilt = true;
        mLeavesOut = !VisitChildren([](IArrangeable& child) {
            return !child.mLeavesOut && !child.ArrangementsSelf().Empty();
        });
    }
    return ArrangementsSelf();
}

PointT<float> IArrangeable::Arrange(RectT<float> const& rect)
{
    IArrangeable& root = GetRoot();
    if (&root != this)
        return root.Arrange(rect);
    if (rect.IsEmpty() || !mEnabled)
        return {};

    mArrangedRect = rect;
    if (mPass) { // asked for by what is being placed
        mPass->outdated = true;
        return {};
    }

    Pass pass;
    mPass = &pass;
    zylcore::utility::ScAtEnd const leave([&] {
        if (!pass.rootDied)
            mPass = nullptr;
    });

    constexpr int kMostPasses = 5; // items that correct themselves each time come to an end
    PointT<float> size;
    for (int i = 0; i < kMostPasses && pass.outdated && !pass.rootDied; ++i) {
        NoticeChanges();
        pass.outdated = false;
        size = Arrangements().Arrange(mArrangedRect);
        std::vector<boost::intrusive_ptr<Life>> leftOut;
        if (!pass.rootDied)
            FindLeftOut(leftOut);
        for (auto const& life : leftOut) {
            if (life->item)
                life->item->LeaveOut();
        }
    }
    return size;
}

void IArrangeable::FindLeftOut(std::vector<boost::intrusive_ptr<Life>>& items)
{
    if (!mLeavesOut)
        return;
    VisitChildren([&items](IArrangeable& child) {
        if (child.ArrangementsSelf().Empty())
            items.push_back(child.GetLife());
        else
            child.FindLeftOut(items);
        return true;
    });
}

void IArrangeable::Rearrange()
{
    IArrangeable& root = GetRoot();
    root.Arrange(root.Room());
}

void IArrangeable::NoticeChanges()
{
    VisitChildren([](IArrangeable& child) {
        child.NoticeChanges();
        return true;
    });
}

PointT<float> IArrangeable::BestSize()
{
    return Arrangements().BestSize();
}

} // namespace zylui::arrange
