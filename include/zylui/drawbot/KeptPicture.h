#pragma once

#include "zylui/drawbot/CacheInterface.h"

#include <boost/function.hpp>
#include <boost/intrusive_ptr.hpp>

namespace zylui::drawbot {

class Drawbot;

// What a control paints once and then shows time and again, often only a part of it. It is kept in
// the pixels of the screen, so it is sharp at any scale.
class ZYLUI_API KeptPicture {
public:
    using Painter = boost::function<void(Drawbot*)>;

    // Shows the part of the picture. The painter, which paints all of the bounds, is called when
    // there is none yet or it would look different by now.
    void Draw(Drawbot* drawbot, RectT<float> const& bounds, RectT<float> const& part,
        Painter const& painter);

    void Forget() { mCache = nullptr; } // the colours have changed, say

private:
    boost::intrusive_ptr<CacheInterface> mCache;
};

} // namespace zylui::drawbot
