#pragma once

#include "zylui/Export.h"

namespace zylui::drawbot {

class SurfaceInterface;

// Puts transform, clip and policies of the surface back when the scope ends.
class ZYLUI_API ScSaveSurfaceState {
public:
    explicit ScSaveSurfaceState(SurfaceInterface* surface);
    ~ScSaveSurfaceState();
    ScSaveSurfaceState(ScSaveSurfaceState const&) = delete;
    ScSaveSurfaceState& operator=(ScSaveSurfaceState const&) = delete;

private:
    SurfaceInterface* mSurface;
};

} // namespace zylui::drawbot
