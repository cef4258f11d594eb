#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <atomic>
#include <boost/intrusive_ptr.hpp>

namespace zylcore::utility {

// Held by boost::intrusive_ptr from any thread and deleted with the last one. The count begins at
// 0, so a pointer made and dropped in a constructor would delete the object: see HoldIfCounted.
class ZYLCORE_API RefCountedObject {
public:
    RefCountedObject() = default;
    RefCountedObject(RefCountedObject const&) { }
    RefCountedObject& operator=(RefCountedObject const&) { return *this; }
    virtual ~RefCountedObject() = default;

    ULong32 GetReferenceCount() const { return mCount; }
    bool IsBeingDeleted() const { return mBeingDeleted; }

    // For an object that lives on the stack or inside another one.
    void SetNeverDelete() { mNeverDelete = true; }

    friend void intrusive_ptr_add_ref(RefCountedObject const* object) { ++object->mCount; }
    friend void intrusive_ptr_release(RefCountedObject const* object)
    {
        if (--object->mCount == 0)
            object->DeleteUnused_();
    }

private:
    void DeleteUnused_() const;

    mutable std::atomic<ULong32> mCount{0};
    mutable bool mBeingDeleted = false;
    bool mNeverDelete = false;
};

// Keeps an object alive for a scope that may be entered while the object is constructed or
// destroyed. Then, and for null, the answer is empty.
template <class T> boost::intrusive_ptr<T> HoldIfCounted(T* object)
{
    return object && object->GetReferenceCount() > 0 ? object : nullptr;
}

} // namespace zylcore::utility
