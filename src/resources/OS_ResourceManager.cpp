#include "zylui/resources/OS_ResourceManager.h"

#include "drawbot/Surroundings.h"
#include "zylcore/errors/Error.h"
#include "zylcore/files/File.h"
#include "zylcore/system/Module.h"
#include "zylcore/text/Convert.h"
#include "zylui/drawbot/OSSupplier.h"
#include "zylui/resources/Cursors.h"
#include "zylui/resources/DrawbotImageResourceCache.h"

#include <algorithm>
#include <iterator>

namespace zylui::utility {

using Image = boost::intrusive_ptr<drawbot::ImageInterface>;

namespace {

// Null for those that the system lacks
LPCWSTR GetStockCursorName(int cursorID)
{
    static LPCWSTR const names[] = {
        IDC_ARROW, nullptr, IDC_WAIT, IDC_CROSS, IDC_NO, IDC_ARROW, IDC_ARROW};
    bool const isKnown = cursorID >= 0 && cursorID < static_cast<int>(std::size(names));
    return isKnown ? names[cursorID] : nullptr;
}

Image LoadFromResource(ResourceManager const& resources, UTF16String const& name)
{
    drawbot::SupplierInterface const* const supplier = drawbot::Surroundings::Get().GetSupplier();
    if (!supplier)
        return nullptr;
    // The manager's cache may hold another module's picture of that name, and the cursor made of it
    // is kept anyway.
    DrawbotImageResourceCache const cache;
    return cache.GetImage(
        &resources, supplier, zylcore::utility::UTF16to8(name), drawbot::kImageFilePNG);
}

Image LoadFromFile(UTF16String const& path)
{
    boost::intrusive_ptr<drawbot::SupplierInterface> const supplier(drawbot::NewOSSupplier());
    try {
        return supplier->NewImageFromFile(zylcore::filesupport::File(path));
    } catch (zylcore::config::Error const&) {
        return nullptr; // missing, or no picture
    }
}

} // namespace

void ResourceManager::GetResourceDataNames(
    int cursorID, UTF16String& pngName, UTF16String& dataName) const
{
    GetCursorResourceNames(cursorID, pngName, dataName);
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
    mCursors[cursorID] = {pngName, hotSpotX, hotSpotY, policy, {}};
}

void OS_ResourceManager::DisplayCursor(int cursorID) const
{
    if (LPCWSTR const name = GetStockCursorName(cursorID)) {
        SetCursor(LoadCursorW(nullptr, name));
        return;
    }
    auto const known = mCursors.find(cursorID);
    if (known != mCursors.end() && LoadAndDisplay_(known->second))
        return;
    auto const number = static_cast<ULONG_PTR>(cursorID);
    if (auto* const cursor = LoadCursorW(mModule, reinterpret_cast<LPCWSTR>(number))) {
        SetCursor(cursor);
        return;
    }
    if (LoadAndDisplayCursor(cursorID))
        return;

    auto const* const library =
        dynamic_cast<OS_ResourceManager const*>(drawbot::Surroundings::Get().GetResources());
    if (library && library != this)
        library->DisplayCursor(cursorID);
}

bool OS_ResourceManager::LoadAndDisplay_(BigCursorInfo& info) const
{
    PointT<float> const scale = drawbot::Surroundings::Get().GetScale();
    HCURSOR& cursor = info.cursors[std::max(scale.x, scale.y)];
    if (!cursor) {
        auto const image = info.policy == kLoadFromResource ? LoadFromResource(*this, info.name)
                                                            : LoadFromFile(info.name);
        cursor = GetCursorFromImage(image, info.hotX, info.hotY);
    }
    utility::DisplayCursor(cursor);
    return cursor != nullptr;
}

bool OS_ResourceManager::LoadAndDisplayCursor(int cursorID) const
{
    BigCursorInfo info;
    UTF16String dataName;
    GetResourceDataNames(cursorID, info.name, dataName);
    std::tie(info.hotX, info.hotY) = LoadCursorHotSpot(dataName, *this);
    info.policy = kLoadFromResource;
    if (!LoadAndDisplay_(info))
        return false;
    mCursors[cursorID] = info;
    return true;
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
