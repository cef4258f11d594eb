#include "zylui/progress/ProgressCategory.h"

#include "zylui/progress/ProgressCategoryContainer.h"

#include <algorithm>

namespace zylui::utility {

// News is posted under the lock: a removal must not overtake its addition.

boost::intrusive_ptr<ProgressItem> ProgressCategory::CreateProgressItem(UTF16String const& title)
{
    boost::intrusive_ptr<ProgressItem> item(new ProgressItem(title));
    Lock_ const lock(mMutex);
    mItems.push_back(item);
    zylcore::threads::AsyncCallFromMainThread(
        [self = boost::intrusive_ptr<ProgressCategory>(this), item] {
            ProgressCategoryContainer::NotifyProgressItemAdded(self, item);
        });
    return item;
}

void ProgressCategory::PostRemoved_(boost::intrusive_ptr<ProgressItem> const& item)
{
    zylcore::threads::AsyncCallFromMainThread(
        [self = boost::intrusive_ptr<ProgressCategory>(this), item] {
            ProgressCategoryContainer::NotifyProgressItemRemoved(self, item);
        });
}

bool ProgressCategory::HasProgressItem(boost::intrusive_ptr<ProgressItem> const& item) const
{
    Lock_ const lock(mMutex);
    return std::find(mItems.begin(), mItems.end(), item) != mItems.end();
}

void ProgressCategory::RemoveProgressItem(boost::intrusive_ptr<ProgressItem> const& item)
{
    Lock_ const lock(mMutex);
    auto const found = std::find(mItems.begin(), mItems.end(), item);
    if (found == mItems.end())
        return;
    PostRemoved_(item);
    mItems.erase(found);
}

ProgressCategory::ItemList ProgressCategory::GetProgressItems() const
{
    Lock_ const lock(mMutex);
    return mItems;
}

bool ProgressCategory::HasProgressItems() const
{
    Lock_ const lock(mMutex);
    return !mItems.empty();
}

void ProgressCategory::RemoveDoneJobs()
{
    Lock_ const lock(mMutex);
    mItems.remove_if([this](boost::intrusive_ptr<ProgressItem> const& item) {
        if (!item->IsComplete())
            return false;
        PostRemoved_(item);
        return true;
    });
}

bool ProgressCategory::HasDoneJobs() const
{
    Lock_ const lock(mMutex);
    return std::any_of(
        mItems.begin(), mItems.end(), [](auto const& item) { return item->IsComplete(); });
}

} // namespace zylui::utility
