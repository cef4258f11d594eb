#pragma once

#include "zylui/controls/BasicMenuItem.h"

#include <boost/function.hpp>
#include <boost/shared_ptr.hpp>

#include <utility>

namespace zylui::controls {

class UI_PictureSupplyMessage;

// Asks its owner for the image each time it is drawn. Without a function it shows none.
class ZYLUI_API CustomIconMenuItem : public BasicMenuItem {
public:
    using ImageFunction =
        boost::shared_ptr<boost::function<void(UI_PictureSupplyMessage* message, Long32 id)>>;

    CustomIconMenuItem(
        Long32 id, UTF16String const& name, ImageFunction function, UTF16String const& toolTip)
        : BasicMenuItem(id, name, toolTip)
        , mImageFunction(std::move(function))
    {
    }

    ImageFunction GetCustomIconItemImageFunction() const { return mImageFunction; }

private:
    ImageFunction mImageFunction;
};

} // namespace zylui::controls
