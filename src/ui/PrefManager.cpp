#include "zylui/ui/PrefManager.h"

#include "zylcore/errors/ErrorManager.h"
#include "zylcore/files/File.h"
#include "zylcore/files/Paths.h"
#include "zylcore/files/ScFolderLock.h"
#include "zylcore/proplist/Utils.h"
#include "zylcore/text/Convert.h"
#include "zylui/ui/OS_MonitorInfo.h"

#include <boost/make_shared.hpp>

#include <algorithm>
#include <iterator>
#include <utility>

namespace zylui::ui {

using utility::OS_MonitorInfo;
using zylcore::config::ErrorManager;
using zylcore::filesupport::BuildPathSpec;
using zylcore::proplist::PropList;
using namespace zylcore::proplist::utils;

namespace {

PrefManager* gPrefManager = nullptr;

constexpr Long32 kLimit = 1 << 24;

// Whether no sum of its numbers can overflow
bool IsPlausible(RectT<Long32> const& rect)
{
    Long32 const numbers[] = {rect.Left(), rect.Top(), rect.Width(), rect.Height()};
    return std::all_of(std::begin(numbers), std::end(numbers),
        [](Long32 number) { return -kLimit < number && number < kLimit; });
}

} // namespace

void PrefManager::Initialize(UTF16String const& folder, bool reset)
{
    Finalize();
    gPrefManager = new PrefManager(folder, reset);
}

void PrefManager::Finalize()
{
    delete std::exchange(gPrefManager, nullptr);
}

PrefManager* PrefManager::GetPrefManager(bool)
{
    return gPrefManager;
}

PrefManager::PrefManager(UTF16String const& folder, bool reset)
{
    bool const loaded = ErrorManager::Get().Run([&] {
        mFilePath = BuildPathSpec(GetDialogPrefsDirectory(folder, reset), L"ZYLDialogPrefs.xml");
        LoadDialogPrefFile();
    });
    if (!loaded) { // a damaged file counts as none
        mDialogs.clear();
        mStoredMonitors.clear();
    }
}

PrefManager::~PrefManager()
{
    ErrorManager::Get().Run([this] { SaveDialogPrefFile(); });
}

UTF16String PrefManager::GetDialogPrefsDirectory(UTF16String const& folder, bool reset)
{
    zylcore::filesupport::Dir const directory(BuildPathSpec(folder, L"ZYLDialogPrefs"));
    ErrorManager::Get().Run([&] { // it may be there again when the program ends
        if (reset && directory.Exists())
            directory.Delete();
        if (!directory.Exists())
            directory.Create();
    });
    return directory.FullPath();
}

void PrefManager::LoadDialogPrefFile()
{
    PropList file;
    LoadPropList(mFilePath, file);
    PropList const* const monitorInfo = file.GetSubList("MonitorInfo");
    PropList const* const dialogs = file.GetSubList("DialogInfo");
    if (!monitorInfo || !dialogs)
        return;
    auto const monitors = utility::MonitorInfo::ReadMonitors(*monitorInfo);
    if (monitors.empty() || !std::all_of(monitors.begin(), monitors.end(), IsPlausible))
        return;
    mStoredMonitors = monitors;

    for (UTF8String const& id : dialogs->GetKeys()) {
        UTF8String xml;
        dialogs->GetValue(id, xml);
        auto const dialog = boost::make_shared<PropList>();
        ReadPropList(xml, *dialog);
        RectT<Long32> position;
        if (ReadRect32("Position", *dialog, position) && IsPlausible(position)) {
            AdjustForMonitorInfoChange(position);
            if (!IsPlausible(position))
                continue; // the screens of the file were none
            WriteRect32("Position", *dialog, position);
            mDialogs[zylcore::utility::UTF8to16(id)] = dialog;
        }
    }
}

void PrefManager::SaveDialogPrefFile()
{
    zylcore::filesupport::ScFolderLock const lock{zylcore::filesupport::File(mFilePath)};
    // Another program may have written the file meanwhile, and knows better what did not change
    // here. A damaged file counts as none.
    try {
        LoadDialogPrefFile();
    } catch (zylcore::config::Error const& error) {
        if (error.GetCode() == zylcore::filesupport::kCannotRead)
            throw;
    }
    for (auto const& [id, dialog] : mChangedDialogs)
        mDialogs[id] = dialog;

    PropList file;
    PropList& dialogs = file.NewSubList("DialogInfo");
    for (auto const& [id, dialog] : mDialogs) {
        UTF8String xml;
        WritePropList(xml, *dialog);
        dialogs.SetValue(zylcore::utility::UTF16to8(id), xml);
    }
    OS_MonitorInfo(false).SaveToPropList(file.NewSubList("MonitorInfo"));
    SavePropList(mFilePath, file);
}

bool PrefManager::GetWindowPositionAndSize(UTF16String const& id, RectT<Long32>& rect) const
{
    auto const dialog = mDialogs.find(id);
    return dialog != mDialogs.end() && ReadRect32("Position", *dialog->second, rect);
}

bool PrefManager::GetWindowPosition(UTF16String const& id, RectT<Long32>& rect) const
{
    RectT<Long32> stored;
    if (!GetWindowPositionAndSize(id, stored))
        return false;
    rect = {stored.GetOrigin(), rect.GetSize()};
    return true;
}

bool PrefManager::GetWindowSize(UTF16String const& id, RectT<Long32>& rect) const
{
    RectT<Long32> stored;
    if (!GetWindowPositionAndSize(id, stored))
        return false;
    rect = {rect.GetOrigin(), stored.GetSize()};
    return true;
}

void PrefManager::SetWindowPositionAndSize(UTF16String const& id, RectT<Long32> const& rect)
{
    boost::shared_ptr<PropList>& dialog = mDialogs[id];
    if (!dialog) {
        dialog = boost::make_shared<PropList>();
        dialog->SetValue("DialogID", id);
    }
    WriteRect32("Position", *dialog, rect);
    mChangedDialogs[id] = dialog;
}

void PrefManager::SetWindowPosition(UTF16String const& id, RectT<Long32> const& rect)
{
    RectT<Long32> stored;
    GetWindowPositionAndSize(id, stored);
    SetWindowPositionAndSize(id, {rect.GetOrigin(), stored.GetSize()});
}

void PrefManager::SetWindowSize(UTF16String const& id, RectT<Long32> const& rect)
{
    RectT<Long32> stored;
    GetWindowPositionAndSize(id, stored);
    SetWindowPositionAndSize(id, {stored.GetOrigin(), rect.GetSize()});
}

void PrefManager::AdjustForMonitorInfoChange(RectT<Long32>& rect) const
{
    // When screens came or went, the place stays as it was stored.
    OS_MonitorInfo const present(false);
    if (present.GetMonitorCount() != mStoredMonitors.size())
        return;

    // The screen that held most of the rect
    auto const getShare = [&](RectT<Long32> const& monitor) {
        auto const common = monitor.Intersection(rect);
        return static_cast<long long>(common.Width()) * common.Height();
    };
    auto const stored = std::max_element(mStoredMonitors.begin(), mStoredMonitors.end(),
        [&](auto const& a, auto const& b) { return getShare(a) < getShare(b); });
    if (stored == mStoredMonitors.end() || getShare(*stored) <= 0)
        return;
    if (present.GetMonitorRectFromRect(*stored) == *stored)
        return; // it is still there, though the desktop may tell of another one first
    RectT<Long32> monitor;
    present.GetMonitorRect(static_cast<ULong32>(stored - mStoredMonitors.begin()), monitor);

    auto const scaled = [&](PointT<Long32> const& distance) {
        auto const scale = [](long long length, Long32 size, Long32 storedSize) {
            return static_cast<Long32>(
                std::clamp<long long>(length * size / storedSize, -kLimit, kLimit));
        };
        return PointT<Long32>(scale(distance.x, monitor.Width(), stored->Width()),
            scale(distance.y, monitor.Height(), stored->Height()));
    };
    bool const isInside = stored->ContainsHalfOpen(rect.GetOrigin())
        && stored->ContainsHalfOpen(rect.GetBottomRight());
    rect = {monitor.GetOrigin() + scaled(rect.GetOrigin() - stored->GetOrigin()),
        isInside ? scaled(rect.GetSize()) : rect.GetSize()};
}

} // namespace zylui::ui
