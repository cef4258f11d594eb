#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

#include <vector>

namespace zylui::utility {

// Pictures, cursors and archived node trees by name and type, such as "SP_Add_Sm_N" and "png".
class ZYLUI_API ResourceManager {
public:
    // Where the picture of a cursor is found
    enum LoadByPolicy : int {
        kLoadFromResource = 1,
        kLoadFromFile = 2,
    };

    virtual ~ResourceManager() = default;

    // An error when there is none; ask HasBinary first where that may be.
    virtual void GetBinary(
        UTF16String const& name, UTF16String const& type, std::vector<char>* bytes) const = 0;
    virtual bool HasBinary(UTF16String const& name, UTF16String const& type) const = 0;

    // Cursors by number. The hot spot is that of the unscaled picture.
    virtual void MakeCursorFromPNG(int cursorID, UTF16String const& pngName, short hotSpotX,
        short hotSpotY, LoadByPolicy policy) const = 0;
    virtual void DisplayCursor(int cursorID) const = 0; // 0 is the arrow
    virtual void GetResourceDataNames(
        int cursorID, UTF16String& pngName, UTF16String& dataName) const;
};

} // namespace zylui::utility
