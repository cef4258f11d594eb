#pragma once

#include "zylui/progress/ProgressCategory.h"

namespace zylui::utility {

// All jobs in the background, by category. Any thread adds and removes, and the listeners hear of
// it later on the main thread, in the order in which it happened.
class ZYLUI_API ProgressCategoryContainer {
public:
    using CategoryP_ = boost::intrusive_ptr<ProgressCategory>;
    using ItemP_ = boost::intrusive_ptr<ProgressItem>;
    using CategoryList = zylcore::utility::SmallBlockAllocator::list<CategoryP_>;
    using CategoryFunction = boost::shared_ptr<boost::function<void(CategoryP_ const)>>;
    using ItemFunction = boost::shared_ptr<boost::function<void(CategoryP_ const, ItemP_ const)>>;

    static ProgressCategoryContainer& GetInstance(); // lives until the process ends

    CategoryP_ GetOrCreateProgressCategory(UTF16String const& title);
    CategoryP_ GetOrCreateProgressCategory(UTF8String const& title)
    {
        return GetOrCreateProgressCategory(zylcore::utility::UTF8to16(title));
    }
    void RemoveProgressCategory(CategoryP_ const& category); // says nothing of the items in it
    CategoryList GetProgressCategories() const;

    void RemoveProgressItem(ItemP_ const& item); // wherever it is
    void RemoveDoneJobs(); // of all categories, which stay
    bool HasDoneJobs() const;

    // More listeners, on the main thread. Empty a function to hear no more.
    void SetContainerChangedNotificationFxn(
        CategoryFunction const& added, CategoryFunction const& removed);
    void SetCategoryChangedNotificationFxn(ItemFunction const& added, ItemFunction const& removed);

    // What a category posts to the main thread
    static void NotifyProgressItemAdded(CategoryP_ const& category, ItemP_ const& item);
    static void NotifyProgressItemRemoved(CategoryP_ const& category, ItemP_ const& item);

private:
    using Lock_ = std::lock_guard<zylcore::threads::RecursiveMutex>;
    using CategoryFunctions_ = zylcore::utility::SharedFunctions<CategoryFunction>;
    using ItemFunctions_ = zylcore::utility::SharedFunctions<ItemFunction>;

    ProgressCategoryContainer() = default;
    ~ProgressCategoryContainer() = default;

    // Locks are taken from the outside in: container, category, item.
    zylcore::threads::RecursiveMutex mutable mMutex; // for the categories
    CategoryList mCategories;
    CategoryFunctions_ mCategoryAddedFunctions;
    CategoryFunctions_ mCategoryRemovedFunctions;
    ItemFunctions_ mItemAddedFunctions;
    ItemFunctions_ mItemRemovedFunctions;
};

} // namespace zylui::utility
