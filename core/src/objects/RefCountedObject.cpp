#include "zylcore/objects/RefCountedObject.h"

namespace zylcore::utility {

void RefCountedObject::DeleteUnused_() const
{
    if (mBeingDeleted || mNeverDelete)
        return;
    mBeingDeleted = true; // the destructor may take and drop references
    delete this;
}

} // namespace zylcore::utility
