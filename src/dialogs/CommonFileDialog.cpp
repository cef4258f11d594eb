#include "dialogs/CommonFileDialog.h"

#include "dialogs/FilterExtensions.h"
#include "zylcore/files/Paths.h"
#include "zylui/utility/WinConversions.h"

namespace zylui::dialogs {
namespace {

void SetDefaultExtensionFromFilter(std::vector<FileDialogFilterInfo> const& filters, size_t index,
    UTF16String& extension, OPENFILENAMEW& ofn)
{
    if (index >= filters.size())
        return;
    extension = filters[index].defaultExtension;
    ofn.lpstrDefExt = extension.empty() ? nullptr : extension.c_str(); // "" means that of the type
}

// What people typed follows the new type.
void HandleFileTypeChange(HWND dialog, OPENFILENAMEW* ofn)
{
    auto const* const data = reinterpret_cast<CommonFileDialogHookData*>(ofn->lCustData);
    size_t const index = ofn->nFilterIndex - 1;
    if (!data || index >= data->filters.size())
        return;
    if (data->defaultExtension)
        SetDefaultExtensionFromFilter(data->filters, index, *data->defaultExtension, *ofn);

    LRESULT const length = SendMessageW(dialog, CDM_GETSPEC, 0, 0); // with its NUL
    if (length <= 1)
        return;
    std::vector<wchar_t> name(static_cast<size_t>(length));
    SendMessageW(dialog, CDM_GETSPEC, name.size(), reinterpret_cast<LPARAM>(name.data()));
    UTF16String const changed = ChangeFilterExtension(name.data(), data->filters, index);
    SendMessageW(dialog, CDM_SETCONTROLTEXT, edt1, reinterpret_cast<LPARAM>(changed.c_str()));
}

} // namespace

void CenterDialogWindow(HWND window)
{
    HWND const parent = GetParent(window);
    if (!parent)
        return;
    RECT place = {};
    RECT around = {};
    GetWindowRect(window, &place);
    GetWindowRect(parent, &around);
    int const width = place.right - place.left;
    int const height = place.bottom - place.top;
    if (around.right - around.left <= width || around.bottom - around.top <= height)
        around = {0, 0, GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN)};
    MoveWindow(window, around.left + (around.right - around.left - width) / 2,
        around.top + (around.bottom - around.top - height) / 2, width, height, FALSE);
}

void SetUpCommonFileDialog(UTF16String const& defaultFileName, UTF16String const& initialDirectory,
    UTF16String const& title, std::vector<FileDialogFilterInfo> const& filters,
    size_t selectedFilterIndex, HWND owner, DWORD flags, CommonFileDialogBlock& block)
{
    UTF16String const name = NameWithFilterExtension(defaultFileName, filters, selectedFilterIndex);
    if (name.size() < block.file.size())
        std::copy(name.begin(), name.end(), block.file.begin());
    block.initialDirectory = initialDirectory;
    block.title = title;
    for (FileDialogFilterInfo const& filter : filters)
        block.filter += filter.description + L'\0' + GetPattern(filter) + L'\0';

    OPENFILENAMEW& ofn = block.ofn;
    ofn.lStructSize = sizeof ofn;
    ofn.hwndOwner = owner;
    ofn.lpstrFile = block.file.data();
    ofn.nMaxFile = static_cast<DWORD>(block.file.size());
    ofn.lpstrInitialDir = initialDirectory.empty() ? nullptr : block.initialDirectory.c_str();
    ofn.lpstrTitle = title.empty() ? nullptr : block.title.c_str();
    ofn.Flags = flags;
    ofn.lpstrFilter = filters.empty() ? nullptr : block.filter.c_str();
    ofn.nFilterIndex = static_cast<DWORD>(selectedFilterIndex) + 1;
    SetDefaultExtensionFromFilter(filters, selectedFilterIndex, block.defaultExtension, ofn);
}

UINT_PTR CALLBACK OpenDialogHookProc(HWND hook, UINT message, WPARAM, LPARAM lParam)
{
    if (message == WM_INITDIALOG) {
        auto const* const data = reinterpret_cast<CommonFileDialogHookData*>(
            reinterpret_cast<OPENFILENAMEW*>(lParam)->lCustData);
        if (data && data->flags.IsSet(OS_FileDialog::kNavCenterDialog))
            CenterDialogWindow(GetParent(hook));
    }
    return 0;
}

UINT_PTR CALLBACK SaveDialogHookProc(HWND hook, UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_NOTIFY) {
        auto const* const notice = reinterpret_cast<OFNOTIFYW*>(lParam);
        if (notice->hdr.code == CDN_TYPECHANGE) {
            HandleFileTypeChange(GetParent(hook), notice->lpOFN);
            return 1;
        }
    }
    return OpenDialogHookProc(hook, message, wParam, lParam);
}

void ReadOpenDialogResults(CommonFileDialogBlock const& block, std::vector<UTF16String>& paths,
    size_t& selectedFilterIndex)
{
    UTF16String const first = block.file.data();
    selectedFilterIndex = block.ofn.nFilterIndex - 1;
    if (block.ofn.nFileExtension != 0) {
        paths.push_back(first);
        return;
    }
    // It is a folder, and names of files in it follow.
    wchar_t const* name = block.file.data() + first.size() + 1;
    for (; *name; name += std::char_traits<wchar_t>::length(name) + 1)
        paths.push_back(zylcore::filesupport::BuildPathSpec(first, name));
}

void ReadSaveDialogResult(CommonFileDialogBlock const& block,
    std::vector<FileDialogFilterInfo> const& filters, UTF16String& path,
    size_t& selectedFilterIndex)
{
    selectedFilterIndex = block.ofn.nFilterIndex - 1;
    path = AddFilterExtension(block.file.data(), filters, selectedFilterIndex);
}

} // namespace zylui::dialogs
