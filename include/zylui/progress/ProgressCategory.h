#pragma once

#include "zylcore/objects/SmallBlockAllocator.h"
#include "zylui/progress/ProgressItem.h"

namespace zylui::utility {

// The jobs of one kind, in the order of their creation. Get one from the ProgressCategoryContainer.
// All of it is for any thread.
class ZYLUI_API ProgressCategory : public zylcore::utility::RefCountedObject {
public:
    using ItemList =
        zylcore::utility::SmallBlockAllocator::list<boost::intrusive_ptr<ProgressItem>>;

    explicit ProgressCategory(UTF8String const& title)
        : ProgressCategory(zylcore::utility::UTF8to16(title))
    {
    }
    explicit ProgressCategory(UTF16String const& title)
        : mTitle(title)
    {
    }

    UTF16String GetTitle() const { return mTitle; }

    boost::intrusive_ptr<ProgressItem> CreateProgressItem(UTF16String const& title);
    boost::intrusive_ptr<ProgressItem> CreateProgressItem(UTF8String const& title)
    {
        return CreateProgressItem(zylcore::utility::UTF8to16(title));
    }
    bool HasProgressItem(boost::intrusive_ptr<ProgressItem> const& item) const;
    void RemoveProgressItem(boost::intrusive_ptr<ProgressItem> const& item);
    ItemList GetProgressItems() const;
    bool HasProgressItems() const;

    void RemoveDoneJobs();
    bool HasDoneJobs() const;

private:
    using Lock_ = std::lock_guard<zylcore::threads::RecursiveMutex>;

    void PostRemoved_(boost::intrusive_ptr<ProgressItem> const& item);

    zylcore::threads::RecursiveMutex mutable mMutex; // for the items
    UTF16String const mTitle;
    ItemList mItems;
};

} // namespace zylui::utility
