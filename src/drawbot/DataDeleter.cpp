#include "zylui/drawbot/DataDeleter.h"

namespace zylui::drawbot {

DataDeleter::DataDeleter(void* data, void (*release)(void*))
    : mData(data)
    , mRelease(release)
{
}

DataDeleter::~DataDeleter()
{
    if (mData && mRelease)
        mRelease(mData);
}

} // namespace zylui::drawbot
