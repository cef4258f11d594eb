// The file window in one call, with the hooks of those who call so

#include "platform/dialogs/commdlg.h"

#include "platform/dialogs/chooser.h"
#include "platform/dialogs/shell.h"

#include <algorithm>
#include <cwchar>

namespace platform {
namespace {

std::vector<FileType> ReadTypes(LPCWSTR list)
{
    std::vector<FileType> types;
    while (list && *list) {
        std::wstring const name = list;
        std::wstring const patterns = list + name.size() + 1;
        types.emplace_back(name, patterns);
        list += name.size() + patterns.size() + 2;
    }
    return types;
}

// One path, or the folder around several and their names below it with a NUL behind each. False:
// there is no room.
bool WriteResult(std::vector<std::wstring> const& paths, OPENFILENAMEW& dialog)
{
    auto text = paths.front();
    auto const name = text.rfind(L'/') + 1;
    dialog.nFileOffset = static_cast<WORD>(name);
    auto const dot = text.rfind(L'.');
    auto const extension = dot == std::wstring::npos || dot < name ? text.size() : dot + 1;
    dialog.nFileExtension = static_cast<WORD>(extension);
    if (paths.size() > 1) {
        dialog.nFileExtension = 0;
        auto common = name; // people may have typed files of different folders
        for (auto const& path : paths) {
            while (path.compare(0, common, text, 0, common) != 0)
                common = text.rfind(L'/', common - 2) + 1;
        }
        text.resize(std::max<std::size_t>(common - 1, 1));
        dialog.nFileOffset = static_cast<WORD>(text.size() + 1);
        for (auto const& path : paths)
            text += L'\0' + path.substr(common);
        text += L'\0';
    }
    if (text.size() >= dialog.nMaxFile)
        return false;
    text.copy(dialog.lpstrFile, text.size());
    dialog.lpstrFile[text.size()] = 0;
    return true;
}

BOOL Ask(OPENFILENAMEW* dialog, FileChooser::Purpose purpose)
{
    if (dialog->lStructSize != sizeof *dialog)
        return FALSE;
    FileChooser chooser(purpose);
    if (dialog->lpstrTitle)
        chooser.title = dialog->lpstrTitle;
    chooser.SetTakesSeveral(dialog->Flags & OFN_ALLOWMULTISELECT);
    chooser.SetTypes(ReadTypes(dialog->lpstrFilter));
    chooser.SetType(dialog->nFilterIndex - 1);
    if (dialog->lpstrInitialDir)
        chooser.SetFolder(dialog->lpstrInitialDir);
    std::wstring const proposed = dialog->lpstrFile;
    auto const name = proposed[0] == L'/' ? proposed.rfind(L'/') + 1 : 0; // behind a whole path
    if (name)
        chooser.SetFolder(proposed.substr(0, name));
    chooser.SetName(proposed.substr(name));
    HWND hook = nullptr;
    if (dialog->Flags & OFN_ENABLEHOOK) {
        chooser.opened = [&] {
            hook = CreateWindowExW(0, kDialogClass, nullptr, WS_CHILD, 0, 0, 0, 0,
                chooser.GetWindow(), nullptr, nullptr, nullptr);
            dialog->lpfnHook(hook, WM_INITDIALOG, 0, reinterpret_cast<LPARAM>(dialog));
        };
        chooser.typeChanged = [&] {
            dialog->nFilterIndex = static_cast<DWORD>(chooser.GetType()) + 1;
            OFNOTIFYW notice = {{chooser.GetWindow(), 0, CDN_TYPECHANGE}, dialog, nullptr};
            dialog->lpfnHook(hook, WM_NOTIFY, 0, reinterpret_cast<LPARAM>(&notice));
        };
    }
    chooser.mayAccept = [&] {
        auto const paths = chooser.GetResults();
        bool const fits = paths.empty() || WriteResult(paths, *dialog);
        if (!fits)
            chooser.Complain(paths.size() > 1
                    ? GetText("$$$/platform/dialogs/TooMany=These are too many files.")
                    : GetText("$$$/platform/dialogs/TooLong=The path of this file is too long."));
        return fits;
    };
    if (!chooser.Choose(dialog->hwndOwner))
        return FALSE;
    dialog->nFilterIndex = static_cast<DWORD>(chooser.GetType()) + 1;
    return !chooser.GetResults().empty();
}

// Nobody looks inside.
ITEMIDLIST* MakeItemList(std::wstring const& path)
{
    return reinterpret_cast<ITEMIDLIST*>(wcsdup(path.c_str()));
}

} // namespace
} // namespace platform

using namespace platform;

BOOL GetOpenFileNameW(OPENFILENAMEW* dialog)
{
    return Ask(dialog, FileChooser::Purpose::Open);
}

BOOL GetSaveFileNameW(OPENFILENAMEW* dialog)
{
    return Ask(dialog, FileChooser::Purpose::Save);
}

ITEMIDLIST* SHBrowseForFolderW(BROWSEINFOW* dialog)
{
    FileChooser chooser(FileChooser::Purpose::Folder);
    auto const tell = [&](UINT message, LPARAM parameter) {
        if (dialog->lpfn)
            dialog->lpfn(chooser.GetWindow(), message, parameter, dialog->lParam);
    };
    chooser.opened = [&] { tell(BFFM_INITIALIZED, 0); };
    chooser.selectionChanged = [&] {
        auto* const item = MakeItemList(chooser.GetSelectedPath());
        tell(BFFM_SELCHANGED, reinterpret_cast<LPARAM>(item));
        CoTaskMemFree(item);
    };
    if (!chooser.Choose(dialog->hwndOwner) || chooser.GetResults().empty())
        return nullptr;
    return MakeItemList(chooser.GetResults().front());
}

BOOL SHGetPathFromIDListW(ITEMIDLIST const* item, LPWSTR path)
{
    auto const* const text = reinterpret_cast<LPCWSTR>(item);
    if (!text || std::wcslen(text) >= MAX_PATH)
        return FALSE;
    std::wcscpy(path, text);
    return TRUE;
}
