#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/drawbot/ImageInterface.h"
#include "zylui/platform/platform.h"

#include <boost/intrusive_ptr.hpp>

#include <utility>

namespace zylui::utility {

class ResourceManager;

ZYLUI_API void GetCursorResourceNames(int cursorID, UTF16String& pngName, UTF16String& dataName);

// In pixels of the unscaled picture; the upper left corner when there is no such resource.
ZYLUI_API std::pair<short, short> LoadCursorHotSpot(
    UTF16String const& dataName, ResourceManager const& resources);

// A cursor of the caller's, from the version of the picture that suits the screen. The hot spot is
// that of the unscaled picture, -1 its centre. Null without an image or when the system refuses.
ZYLUI_API HCURSOR GetCursorFromImage(
    boost::intrusive_ptr<drawbot::ImageInterface> image, short hotSpotX, short hotSpotY);
ZYLUI_API void DisposeCursor(HCURSOR cursor);

ZYLUI_API void DisplayCursor(HCURSOR cursor); // null changes nothing
// Hides the cursor while there is no image.
ZYLUI_API void DisplayCursorFromImage(
    boost::intrusive_ptr<drawbot::ImageInterface> image, short hotSpotX, short hotSpotY);

} // namespace zylui::utility
