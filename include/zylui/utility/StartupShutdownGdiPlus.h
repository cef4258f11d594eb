#pragma once

#include "zylui/Export.h"

#include <cstdint>

namespace zylui::utility {

// Hosts keep one from before the first drawing until after the last.
class ZYLUI_API StartupShutdownGdiPlus {
public:
    StartupShutdownGdiPlus();
    ~StartupShutdownGdiPlus();
    StartupShutdownGdiPlus(StartupShutdownGdiPlus const&) = delete;
    StartupShutdownGdiPlus& operator=(StartupShutdownGdiPlus const&) = delete;

private:
    std::uintptr_t mToken;
};

} // namespace zylui::utility
