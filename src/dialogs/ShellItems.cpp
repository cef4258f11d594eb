#include "dialogs/ShellItems.h"

#include "dialogs/FilterExtensions.h"
#include "zylcore/system/System.h"

namespace zylui::dialogs {

using boost::intrusive_ptr;

intrusive_ptr<IShellItem> CreateShellItemFromPath(UTF16String const& path)
{
    static auto const create = reinterpret_cast<decltype(SHCreateItemFromParsingName)*>(
        zylcore::utility::GetFunctionPointerFromModule(
            GetModuleHandleW(L"shell32.dll"), "SHCreateItemFromParsingName"));
    void* item = nullptr;
    if (create) // old systems have none
        create(path.c_str(), nullptr, IID_IShellItem, &item);
    return {static_cast<IShellItem*>(item), /*add_ref=*/false};
}

UTF16String AdoptShellText(LPWSTR text)
{
    UTF16String const result = text ? text : L"";
    CoTaskMemFree(text);
    return result;
}

UTF16String GetShellItemPath(intrusive_ptr<IShellItem> const& item)
{
    LPWSTR text = nullptr;
    if (!item)
        return {};
    UTF16String path;
    if (item->GetDisplayName(SIGDN_FILESYSPATH, &text) == S_OK)
        path = AdoptShellText(text);
    GUID folder;
    text = nullptr;
    if (item->GetDisplayName(SIGDN_PARENTRELATIVEPARSING, &text) == S_OK
        && CLSIDFromString(AdoptShellText(text).c_str(), &folder) == S_OK) {
        text = nullptr;
        if (SHGetKnownFolderPath(folder, KF_FLAG_DEFAULT_PATH, nullptr, &text) == S_OK)
            path = AdoptShellText(text);
    }
    return path;
}

std::vector<UTF16String> GetShellItemArrayPaths(intrusive_ptr<IShellItemArray> const& items)
{
    std::vector<UTF16String> paths;
    DWORD count = 0;
    items->GetCount(&count);
    for (DWORD i = 0; i < count; ++i) {
        IShellItem* item = nullptr;
        if (items->GetItemAt(i, &item) != S_OK)
            continue;
        paths.push_back(GetShellItemPath({item, /*add_ref=*/false}));
        if (paths.back().empty())
            return {};
    }
    return paths;
}

std::vector<UTF16String> SetUpFileDialog(IFileDialog& dialog, UTF16String const& title,
    UTF16String const& folder, UTF16String const& name,
    std::vector<FileDialogFilterInfo> const& filters, size_t filter)
{
    dialog.SetTitle(title.c_str());
    dialog.SetFolder(CreateShellItemFromPath(folder).get());
    dialog.SetFileName(NameWithFilterExtension(name, filters, filter).c_str());
    std::vector<COMDLG_FILTERSPEC> specs;
    std::vector<UTF16String> patterns;
    patterns.reserve(filters.size()); // or the short ones would move
    for (FileDialogFilterInfo const& each : filters) {
        patterns.push_back(GetPattern(each));
        specs.push_back({each.description.c_str(), patterns.back().c_str()});
    }
    if (!specs.empty()) {
        dialog.SetFileTypes(static_cast<UINT>(specs.size()), specs.data());
        dialog.SetFileTypeIndex(static_cast<UINT>(filter) + 1);
    }
    return patterns;
}

} // namespace zylui::dialogs
