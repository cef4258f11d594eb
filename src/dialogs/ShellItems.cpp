#include "dialogs/ShellItems.h"

#include "dialogs/FilterExtensions.h"
#include "zylcore/system/System.h"

namespace zylui::dialogs {

using boost::intrusive_ptr;

CreateItemFromParsingName GetCreateItemFromParsingNameFunction()
{
    static CreateItemFromParsingName function = nullptr;
    HMODULE const shell = function ? nullptr : GetModuleHandleW(L"shell32.dll");
    if (shell)
        function = reinterpret_cast<CreateItemFromParsingName>(
            zylcore::utility::GetFunctionPointerFromModule(shell, "SHCreateItemFromParsingName"));
    return function;
}

intrusive_ptr<IShellItem> CreateShellItemFromPath(UTF16String const& path)
{
    void* item = nullptr;
    if (auto const create = GetCreateItemFromParsingNameFunction())
        create(path.c_str(), nullptr, IID_IShellItem, &item);
    return {static_cast<IShellItem*>(item), /*add_ref=*/false};
}

UTF16String TakeShellText(LPWSTR text)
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
        path = TakeShellText(text);
    GUID folder;
    text = nullptr;
    if (item->GetDisplayName(SIGDN_PARENTRELATIVEPARSING, &text) == S_OK
        && CLSIDFromString(TakeShellText(text).c_str(), &folder) == S_OK) {
        text = nullptr;
        if (SHGetKnownFolderPath(folder, KF_FLAG_DEFAULT_PATH, nullptr, &text) == S_OK)
            path = TakeShellText(text);
    }
    return path;
}

void GetShellItemArrayPaths(
    intrusive_ptr<IShellItemArray> const& items, std::vector<UTF16String>& paths)
{
    DWORD count = 0;
    if (items->GetCount(&count) != S_OK)
        return;
    for (DWORD i = 0; i < count; ++i) {
        IShellItem* item = nullptr;
        if (items->GetItemAt(i, &item) != S_OK)
            continue;
        paths.push_back(GetShellItemPath({item, /*add_ref=*/false}));
        if (paths.back().empty())
            return paths.clear();
    }
}

void BuildFilterSpecs(std::vector<COMDLG_FILTERSPEC>& specs, std::vector<UTF16String>& patterns,
    std::vector<FileDialogFilterInfo> const& filters)
{
    specs.clear();
    patterns.clear();
    patterns.reserve(filters.size()); // or the short ones would move
    for (FileDialogFilterInfo const& filter : filters) {
        patterns.push_back(GetPattern(filter));
        specs.push_back({filter.description.c_str(), patterns.back().c_str()});
    }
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
    BuildFilterSpecs(specs, patterns, filters);
    if (!specs.empty()) {
        dialog.SetFileTypes(static_cast<UINT>(specs.size()), specs.data());
        dialog.SetFileTypeIndex(static_cast<UINT>(filter) + 1);
    }
    return patterns;
}

} // namespace zylui::dialogs
