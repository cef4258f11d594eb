#pragma once

#include "zylui/drawbot/DataDeleter.h"
#include "zylui/drawbot/OSImageInterface.h"

namespace zylui::drawbot {

// An image that shows the caller's memory as it is when drawn.
class ZYLUI_API OSImageBufferInterface : public OSImageInterface {
public:
    OSImageBufferInterface(int width, int height, int rowBytes, int pixelLayout, void* data,
        boost::intrusive_ptr<DataDeleter> keeper);
    ~OSImageBufferInterface() override { ReleaseBitmap_(); }

private:
    boost::intrusive_ptr<DataDeleter> mKeeper;
};

} // namespace zylui::drawbot
