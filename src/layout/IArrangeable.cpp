#include "zylui/layout/IArrangeable.h"

#include "zylcore/objects/ScAtEnd.h"
#include "zylui/layout/ArrangementSet.h"

namespace zylui::arrange {

// What happens to a tree while it is being placed
struct IArrangeable::Pass_ {
    IArrangeable* root; // null when it has died
    bool outdated = true; // what has been placed so far no longer holds
    std::vector<boost::shared_ptr<IArrangeable>> replaced = {}; // items that may still be at it
};

IArrangeable::~IArrangeable()
{
    if (mLife)
        mLife->item = nullptr;
    if (mPass)
        mPass->root = nullptr;
}

void IArrangeable::SetParent(IArrangeable* parent)
{
    mParent = parent ? parent->GetLife_() : nullptr;
    mEnabled = mEnabled || parent; // its own switch counts again when it is taken out
}

boost::intrusive_ptr<IArrangeable::Life_> const& IArrangeable::GetLife_()
{
    if (!mLife)
        mLife = new Life_(this);
    return mLife;
}

IArrangeable const& IArrangeable::GetRoot_() const
{
    IArrangeable const* root = this;
    while (IArrangeable const* const parent = root->Parent())
        root = parent;
    return *root;
}

void IArrangeable::EnableArrangement(bool enable)
{
    IArrangeable& root = GetRoot_();
    if (root.mEnabled == enable)
        return;
    root.mEnabled = enable;
    if (enable)
        root.Rearrange();
}

// An outdated item has outdated ancestors: its parent needs its set, and so on up to the root.
void IArrangeable::MarkOutdated_()
{
    for (IArrangeable* item = this; item && item->mBuilt; item = item->Parent())
        item->mBuilt = false;
    if (Pass_* const pass = GetRoot_().mPass)
        pass->outdated = true;
}

void IArrangeable::MarkAllOutdated_()
{
    VisitChildren([](IArrangeable& child) {
        child.MarkAllOutdated_();
        return true;
    });
    MarkOutdated_();
}

void IArrangeable::InheritFrom_(boost::shared_ptr<IArrangeable> const& replaced)
{
    mBuilt = replaced->mBuilt; // so that its parent hears of the change
    mArrangedRect = replaced->mArrangedRect;
    VisitChildren([this](IArrangeable& child) {
        child.SetParent(this);
        return true;
    });
    Pass_* const pass = replaced->GetRoot_().mPass;
    if (!pass)
        return;
    pass->replaced.push_back(replaced);
    if (pass->root == replaced.get()) {
        pass->root = this;
        mPass = std::exchange(replaced->mPass, nullptr);
    }
}

void IArrangeable::Invalidate()
{
    MarkOutdated_();
    if (ArrangementEnabled())
        Rearrange();
}

void IArrangeable::InvalidateAll()
{
    if (!ArrangementEnabled())
        return;
    MarkAllOutdated_();
    Rearrange();
}

ArrangementSet& IArrangeable::Arrangements()
{
    if (!mBuilt) {
        mBuilt = true; // unless something about it changes meanwhile
        try {
            RebuildSelf();
        } catch (...) {
            mBuilt = false;
            throw;
        }
        mLeavesOut = !VisitChildren([](IArrangeable& child) {
            return !child.mLeavesOut && !child.ArrangementsSelf().Empty();
        });
    }
    return ArrangementsSelf();
}

PointT<float> IArrangeable::Arrange(RectT<float> const& rect)
{
    IArrangeable& root = GetRoot_();
    if (&root != this)
        return root.Arrange(rect);
    if (rect.IsEmpty() || !mEnabled)
        return {};

    mArrangedRect = rect;
    if (mPass) { // asked for by what is being placed
        mPass->outdated = true;
        return {};
    }

    Pass_ pass{this};
    mPass = &pass;
    zylcore::utility::ScAtEnd const leave([&] {
        if (pass.root)
            pass.root->mPass = nullptr;
    });

    constexpr int kMostPasses = 5; // items that correct themselves each time come to an end
    PointT<float> size;
    for (int i = 0; i < kMostPasses && pass.outdated && pass.root; ++i) {
        IArrangeable& placed = *pass.root;
        placed.NoticeChanges_();
        pass.outdated = false;
        ArrangementSet const& ways = placed.Arrangements();
        if (pass.root == &placed)
            size = ways.Arrange(placed.mArrangedRect);
        std::vector<boost::intrusive_ptr<Life_>> leftOut;
        if (pass.root && !pass.outdated)
            pass.root->FindLeftOut_(leftOut);
        for (auto const& life : leftOut) {
            if (life->item)
                life->item->LeaveOut_();
        }
    }
    return size;
}

void IArrangeable::FindLeftOut_(std::vector<boost::intrusive_ptr<Life_>>& items)
{
    if (!mLeavesOut)
        return;
    VisitChildren([&items](IArrangeable& child) {
        if (child.ArrangementsSelf().Empty())
            items.push_back(child.GetLife_());
        else
            child.FindLeftOut_(items);
        return true;
    });
}

void IArrangeable::Rearrange()
{
    IArrangeable& root = GetRoot_();
    root.Arrange(root.Room_());
}

void IArrangeable::NoticeChanges_()
{
    VisitChildren([](IArrangeable& child) {
        child.NoticeChanges_();
        return true;
    });
}

PointT<float> IArrangeable::BestSize()
{
    return Arrangements().BestSize();
}

} // namespace zylui::arrange
