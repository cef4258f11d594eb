#include "zylui/progress/ProgressCategoryContainer.h"

#include <algorithm>

namespace zylui::utility {

using zylcore::threads::AsyncCallFromMainThread;
using zylcore::threads::CurrentThreadIsMainThread;

ProgressCategoryContainer& ProgressCategoryContainer::GetInstance()
{
    static auto& container =
        *new ProgressCategoryContainer; // threads report while the process ends
    return container;
}

// Categories

ProgressCategoryContainer::CategoryP_ ProgressCategoryContainer::GetOrCreateProgressCategory(
    UTF16String const& title)
{
    Lock_ const lock(mMutex);
    auto const found = std::find_if(mCategories.begin(), mCategories.end(),
        [&](CategoryP_ const& category) { return category->GetTitle() == title; });
    if (found != mCategories.end())
        return *found;
    CategoryP_ category(new ProgressCategory(title));
    mCategories.push_back(category);
    AsyncCallFromMainThread([this, category] { mCategoryAddedFunctions.Tell(category); });
    return category;
}

void ProgressCategoryContainer::RemoveProgressCategory(CategoryP_ const& category)
{
    Lock_ const lock(mMutex);
    auto const found = std::find(mCategories.begin(), mCategories.end(), category);
    if (found == mCategories.end())
        return;
    AsyncCallFromMainThread([this, category] { mCategoryRemovedFunctions.Tell(category); });
    mCategories.erase(found);
}

ProgressCategoryContainer::CategoryList ProgressCategoryContainer::GetProgressCategories() const
{
    Lock_ const lock(mMutex);
    return mCategories;
}

// Items

void ProgressCategoryContainer::RemoveProgressItem(ItemP_ const& item)
{
    Lock_ const lock(mMutex);
    for (auto const& category : mCategories)
        category->RemoveProgressItem(item);
}

void ProgressCategoryContainer::RemoveDoneJobs()
{
    Lock_ const lock(mMutex);
    for (auto const& category : mCategories)
        category->RemoveDoneJobs();
}

bool ProgressCategoryContainer::HasDoneJobs() const
{
    Lock_ const lock(mMutex);
    return std::any_of(mCategories.begin(), mCategories.end(),
        [](CategoryP_ const& category) { return category->HasDoneJobs(); });
}

// Listeners

void ProgressCategoryContainer::SetContainerChangedNotificationFxn(
    CategoryFunction const& added, CategoryFunction const& removed)
{
    mCategoryAddedFunctions.Add(added);
    mCategoryRemovedFunctions.Add(removed);
}

void ProgressCategoryContainer::SetCategoryChangedNotificationFxn(
    ItemFunction const& added, ItemFunction const& removed)
{
    mItemAddedFunctions.Add(added);
    mItemRemovedFunctions.Add(removed);
}

void ProgressCategoryContainer::NotifyProgressItemAdded(
    CategoryP_ const& category, ItemP_ const& item)
{
    if (CurrentThreadIsMainThread())
        GetInstance().mItemAddedFunctions.Tell(category, item);
}

void ProgressCategoryContainer::NotifyProgressItemRemoved(
    CategoryP_ const& category, ItemP_ const& item)
{
    if (CurrentThreadIsMainThread())
        GetInstance().mItemRemovedFunctions.Tell(category, item);
}

} // namespace zylui::utility
