#pragma once

#include "zylui/drawbot/DrawbotTypes.h"
#include "zylui/drawbot/IMemoryStream.h"
#include "zylui/drawbot/OSImageInterface.h"

#include <cstddef>

namespace zylui::drawbot {

// An image decoded from the bytes of a whole file, whatever its format.
class ZYLUI_API OSImageFileInterface : public OSImageInterface {
public:
    OSImageFileInterface(ImageFileType type, unsigned char const* data, std::size_t size);
    ~OSImageFileInterface() override { ReleaseBitmap_(); }

private:
    IMemoryStream mStream; // the bitmap may go on reading from it
};

} // namespace zylui::drawbot
