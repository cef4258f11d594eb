#include "zylui/resources/OS_ResourceManager.h"

#include "zylcore/errors/Error.h"
#include "zylcore/system/Module.h"

namespace zylui::utility {

void ResourceManager::GetResourceDataNames(
    int cursorID, UTF16String& pngName, UTF16String& dataName) const
{
    pngName = L"CursorID-" + std::to_wstring(cursorID);
    dataName = L"CursorDataID-" + std::to_wstring(cursorID);
}

void OS_ResourceManager::GetBinary(
    UTF16String const& name, UTF16String const& type, std::vector<char>* bytes) const
{
    if (!bytes || !zylcore::utility::GetBinaryFromModule(mModule, name, type, *bytes))
        zylcore::config::ThrowError(zylcore::config::ErrorLevel::kError,
            "$$$/zylui/utility/Error/ResourceUtils/UnableToAccessResourceDetailed="
            "Unable to access resource '^1' (type ^2)",
            105, 20, true, {}, name, type);
}

bool OS_ResourceManager::HasBinary(UTF16String const& name, UTF16String const& type) const
{
    return zylcore::utility::ModuleHasBinary(mModule, name, type);
}

void OS_ResourceManager::MakeCursorFromPNG(int cursorID, UTF16String const& pngName, short hotSpotX,
    short hotSpotY, LoadByPolicy policy) const
{
    mCursors[cursorID] = {false, pngName, hotSpotX, hotSpotY, nullptr, policy};
}

void OS_ResourceManager::DisplayCursor(int cursorID) const
{
    LPCWSTR name = nullptr;
    switch (cursorID) {
    case 0:
    case 5:
    case 6:
        name = IDC_ARROW;
        break;
    case 2:
        name = IDC_WAIT;
        break;
    case 3:
        name = IDC_CROSS;
        break;
    case 4:
        name = IDC_NO;
        break;
    default:
        return;
    }
    SetCursor(LoadCursorW(nullptr, name));
}

void OS_ResourceManager::ShowPlatformCursor(bool show)
{
    ShowCursor(show);
}

bool OS_ResourceManager::IsCursorVisible()
{
    CURSORINFO info = {};
    info.cbSize = sizeof info;
    return GetCursorInfo(&info) && (info.flags & CURSOR_SHOWING) != 0;
}

} // namespace zylui::utility
