#pragma once

#include "zylui/platform/platform.h"
#include "zylui/resources/ResourceManager.h"

#include <map>

namespace zylui::utility {

// The resources built into one module.
class ZYLUI_API OS_ResourceManager : public ResourceManager {
public:
    explicit OS_ResourceManager(HINSTANCE module)
        : mModule(module)
    {
    }

    // ResourceManager
    void GetBinary(
        UTF16String const& name, UTF16String const& type, std::vector<char>* bytes) const override;
    bool HasBinary(UTF16String const& name, UTF16String const& type) const override;
    void MakeCursorFromPNG(int cursorID, UTF16String const& pngName, short hotSpotX, short hotSpotY,
        LoadByPolicy policy) const override;
    void DisplayCursor(int cursorID) const override;

    static void ShowPlatformCursor(bool show); // counts
    static bool IsCursorVisible();

private:
    struct BigCursorInfo {
        UTF16String name; // of the picture's resource or file
        short hotX = 0;
        short hotY = 0;
        LoadByPolicy policy = kLoadFromFile;
        std::map<float, HCURSOR> cursors; // by the scales at which it has been shown
    };

    bool LoadAndDisplay_(BigCursorInfo& info) const;
    bool LoadAndDisplayCursor(int cursorID) const;

    HINSTANCE mModule;
    mutable std::map<int, BigCursorInfo> mCursors;
};

} // namespace zylui::utility
