#pragma once

#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/drawbot/OSSurfaceInterface.h"
#include "zylui/drawbot/SurfaceP.h"

namespace zylui::drawbot {

// Shows what is drawn at once, in the end. A surface of a host's own kind, which may hand each call
// on, has no layers and hears the calls themselves.
template <class Draw> void DrawThroughLayer(Drawbot* drawbot, Draw const& draw)
{
    if (!Downcast<OSSurfaceInterface>(drawbot->GetSurface())) {
        draw(drawbot);
        return;
    }
    SurfaceP layer(drawbot->GetSupplier(), drawbot->GetSurface(), true);
    Drawbot layerDrawbot(drawbot->GetSupplier(), layer.GetMutableImpl());
    draw(&layerDrawbot);
    layer->Flush();
}

} // namespace zylui::drawbot
