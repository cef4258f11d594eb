#pragma once

#include "zylui/drawbot/ScSaveSurfaceState.h"
#include "zylui/drawbot/SurfaceInterface.h"

#include <algorithm>
#include <cmath>

namespace zylui::drawbot {

// Far along a scrolled content, coordinates have no room for parts of a pixel. The surface moves to
// a rect that lies there, which begins at 0 then.
class ScDrawNear {
public:
    ScDrawNear(SurfaceInterface* surface, RectT<float>& rect)
        : mSaved(IsFar(rect) ? surface : nullptr)
    {
        if (!IsFar(rect))
            return;
        surface->Transform(MatrixT<float>(true).Translate(rect.GetOrigin()));
        rect = {{0, 0}, rect.GetSize()};
    }

private:
    static bool IsFar(RectT<float> const& rect)
    {
        constexpr float kExactToEighths = 1 << 20;
        return std::max(std::abs(rect.Left()), std::abs(rect.Top())) >= kExactToEighths;
    }

    ScSaveSurfaceState const mSaved;
};

} // namespace zylui::drawbot
