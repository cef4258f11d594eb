#pragma once

#include "zylui/progress/ProgressCategory.h"

namespace zylui::utility {

// All jobs in the background, by category. Any thread adds and removes, and the listeners hear of
// it later on the main thread, in the order in which it happened.
class ZYLUI_API ProgressCategoryContainer {
public:
    using CategoryP = boost::intrusive_ptr<ProgressCategory>;
    using ItemP = boost::intrusive_ptr<ProgressItem>;
    using CategoryList = zylcore::utility::SmallBlockAllocator::list<CategoryP>;
    using CategoryFunction = boost::shared_ptr<boost::function<void(CategoryP const)>>;
    using ItemFunction = boost::shared_ptr<boost::function<void(CategoryP const, ItemP const)>>;

    static ProgressCategoryContainer& GetInstance(); // lives until the process ends

    CategoryP GetOrCreateProgressCategory(UTF16String const& title);
    CategoryP GetOrCreateProgressCategory(UTF8String const& title)
    {
        return GetOrCreateProgressCategory(zylcore::utility::UTF8to16(title));
    }
    void RemoveProgressCategory(CategoryP const& category); // says nothing of the items in it
    CategoryList GetProgressCategories() const;

    void RemoveProgressItem(ItemP const& item); // wherever it is
    void RemoveDoneJobs(); // of all categories, which stay
    bool HasDoneJobs() const;

    // More listeners, on the main thread. Empty a function to hear no more.
    void SetContainerChangedNotificationFxn(
        CategoryFunction const& added, CategoryFunction const& removed);
    void SetCategoryChangedNotificationFxn(ItemFunction const& added, ItemFunction const& removed);

    // What a category posts to the main thread
    static void NotifyProgressItemAdded(CategoryP const& category, ItemP const& item);
    static void NotifyProgressItemRemoved(CategoryP const& category, ItemP const& item);

private:
    using Lock = std::lock_guard<zylcore::threads::RecursiveMutex>;
    using CategoryFunctions = zylcore::utility::SharedFunctions<CategoryFunction>;
    using ItemFunctions = zylcore::utility::SharedFunctions<ItemFunction>;

    ProgressCategoryContainer() = default;
    ~ProgressCategoryContainer() = default;

    // Locks are taken from the outside in: container, category, item.
    zylcore::threads::RecursiveMutex mutable mMutex; // for the categories
    CategoryList mCategories;
    CategoryFunctions mCategoryAddedFunctions;
    CategoryFunctions mCategoryRemovedFunctions;
    ItemFunctions mItemAddedFunctions;
    ItemFunctions mItemRemovedFunctions;
};

} // namespace zylui::utility
