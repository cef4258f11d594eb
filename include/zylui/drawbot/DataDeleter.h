#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"

namespace zylui::drawbot {

// Keeps a caller's pixel memory alive for the images and surfaces over it: the last holder that
// lets go of the deleter releases the memory.
class ZYLUI_API DataDeleter : public zylcore::utility::RefCountedObject {
public:
    DataDeleter(void* data, void (*release)(void*))
        : mData(data)
        , mRelease(release)
    {
    }
    ~DataDeleter() override
    {
        if (mData && mRelease)
            mRelease(mData);
    }
    DataDeleter(DataDeleter const&) = delete;
    DataDeleter& operator=(DataDeleter const&) = delete;

private:
    void* mData;
    void (*mRelease)(void*);
};

} // namespace zylui::drawbot
