// The file window in one call, with the hooks of those who call so

#include "zylui/platform/dialogs/commdlg.h"

#include "platform/dialogs/file_request.h"
#include "platform/dialogs/system_dialogs.h"
#include "platform/user/window_internal.h"
#include "zylui/platform/base/file_names.h"
#include "zylui/platform/base/translation.h"
#include "zylui/platform/desktop/settings.h"
#include "zylui/platform/dialogs/shell.h"

#include <algorithm>
#include <cwchar>

namespace platform {
namespace {

// The list is made of pairs, name and patterns, each closed by a NUL, and ends with an empty name.
// For "Text\0*.txt\0\0" the step is 4 + 5 + 2 = 11, which lands on the last NUL. No list gives no
// types.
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
    // Without a dot in the name itself the offset points to the closing NUL; a dot in the name of
    // a folder does not count.
    auto const extension = dot == std::wstring::npos || dot < name ? text.size() : dot + 1;
    dialog.nFileExtension = static_cast<WORD>(extension);
    if (paths.size() > 1) {
        dialog.nFileExtension = 0;
        auto common = name; // people may have typed files of different folders
        for (auto const& path : paths) {
            // Shortens the folder until the path begins with it. With "/a/b/x" and "/a/c/y" it
            // goes from "/a/b/" to "/a/"; at the latest "/" fits, as these are whole paths.
            // Starting at common - 2 skips the separator at the end.
            while (path.compare(0, common, text, 0, common) != 0)
                common = text.rfind(L'/', common - 2) + 1;
        }
        // Drops the separator behind the folder, except for the root. The example becomes "/a",
        // then "b/x" and "c/y", with the first name at offset 3.
        text.resize(std::max<std::size_t>(common - 1, 1));
        dialog.nFileOffset = static_cast<WORD>(text.size() + 1);
        for (auto const& path : paths)
            text += L'\0' + path.substr(common);
        text += L'\0';
    }
    // One more place is needed for the closing NUL, which after several names is the second in a
    // row and ends the list. When there is no room, the buffer keeps its old text.
    if (text.size() >= dialog.nMaxFile)
        return false;
    text.copy(dialog.lpstrFile, text.size());
    dialog.lpstrFile[text.size()] = 0;
    return true;
}

// What the hook sends
bool HandleHookMessage(
    FileRequest& request, UINT message, WPARAM wParam, LPARAM lParam, LRESULT* answer)
{
    // The answer is the length with its NUL, whether or not the text was copied, so a caller can
    // ask for the size first.
    if (message == CDM_GETSPEC) {
        auto const length = request.GetName().size() + 1;
        if (wParam >= length)
            std::wcscpy(reinterpret_cast<LPWSTR>(lParam), request.GetName().c_str());
        *answer = static_cast<LRESULT>(length);
    } else if (message == CDM_SETCONTROLTEXT && wParam == edt1) {
        request.SetName(reinterpret_cast<LPCWSTR>(lParam));
    } else {
        return false;
    }
    return true;
}

BOOL Ask(OPENFILENAMEW* dialog, FileRequest::Purpose purpose)
{
    if (dialog->lStructSize != sizeof *dialog)
        return FALSE;
    FileRequest request(purpose);
    if (dialog->lpstrTitle)
        request.title = dialog->lpstrTitle;
    request.takesSeveral = dialog->Flags & OFN_ALLOWMULTISELECT;
    request.SetTypes(ReadTypes(dialog->lpstrFilter));
    // The index counts from 1. A 0 wraps to a huge number, which SetType ignores. The types have
    // to be there before, as SetType checks against them.
    request.SetType(dialog->nFilterIndex - 1);
    if (dialog->lpstrInitialDir)
        request.SetFolder(dialog->lpstrInitialDir);
    std::wstring const proposed = dialog->lpstrFile;
    // A whole path is split and its folder wins over lpstrInitialDir: "/home/a.txt" gives the
    // folder "/home/" and the name "a.txt".
    auto const name = proposed[0] == L'/' ? proposed.rfind(L'/') + 1 : 0; // behind a whole path
    if (name)
        request.SetFolder(proposed.substr(0, name));
    request.SetName(proposed.substr(name));
    HWND hook = nullptr;
    if (dialog->Flags & OFN_ENABLEHOOK) {
        request.opened = [&] {
            // The hook gets a child of the window, as with the dialogs of Windows, where it finds
            // the file window as the parent of its own.
            hook = CreateWindowExW(0, kDialogClass, nullptr, WS_CHILD, 0, 0, 0, 0,
                request.GetWindow(), nullptr, nullptr, nullptr);
            dialog->lpfnHook(hook, WM_INITDIALOG, 0, reinterpret_cast<LPARAM>(dialog));
        };
        request.handleMessage = [&](UINT message, WPARAM wParam, LPARAM lParam, LRESULT* answer) {
            return HandleHookMessage(request, message, wParam, lParam, answer);
        };
        request.typeChanged = [&] {
            // The index is written before the notice, so the hook finds the new one in the
            // structure.
            dialog->nFilterIndex = static_cast<DWORD>(request.GetType()) + 1;
            OFNOTIFYW notice = {{request.GetWindow(), 0, CDN_TYPECHANGE}, dialog, nullptr};
            dialog->lpfnHook(hook, WM_NOTIFY, 0, reinterpret_cast<LPARAM>(&notice));
        };
    }
    // The paths are written while the window is still open, because people can then choose again
    // if there is no room. Without paths there is nothing to write.
    request.mayAccept = [&] {
        auto const paths = request.GetResults();
        bool const fits = paths.empty() || WriteResult(paths, *dialog);
        if (!fits)
            request.Complain(paths.size() > 1
                    ? GetText("$$$/platform/dialogs/TooMany=These are too many files.")
                    : GetText("$$$/platform/dialogs/TooLong=The path of this file is too long."));
        return fits;
    };
    if (!request.Ask(dialog->hwndOwner))
        return FALSE;
    dialog->nFilterIndex = static_cast<DWORD>(request.GetType()) + 1;
    // An answer laid down without a path is accepted, but here it counts as no file.
    return !request.GetResults().empty();
}

// Nobody looks inside.
ITEMIDLIST* MakeItemList(std::wstring const& path)
{
    // The item is a plain copy of the path, which SHGetPathFromIDListW reads back. Whoever
    // receives it has to free it.
    return reinterpret_cast<ITEMIDLIST*>(wcsdup(path.c_str()));
}

} // namespace
} // namespace platform

using namespace platform;

BOOL GetOpenFileNameW(OPENFILENAMEW* dialog)
{
    return Ask(dialog, FileRequest::Purpose::Open);
}

BOOL GetSaveFileNameW(OPENFILENAMEW* dialog)
{
    return Ask(dialog, FileRequest::Purpose::Save);
}

ITEMIDLIST* SHBrowseForFolderW(BROWSEINFOW* dialog)
{
    FileRequest request(FileRequest::Purpose::Folder);
    auto const tell = [&](UINT message, LPARAM parameter) {
        if (dialog->lpfn)
            dialog->lpfn(request.GetWindow(), message, parameter, dialog->lParam);
    };
    request.opened = [&] { tell(BFFM_INITIALIZED, 0); };
    request.handleMessage = [&](UINT message, WPARAM, LPARAM text, LRESULT*) {
        if (message == BFFM_SETSELECTIONW)
            request.Enter(ToFileName(reinterpret_cast<LPCWSTR>(text)));
        else if (message == BFFM_SETSTATUSTEXTW)
            request.SetNotice(reinterpret_cast<LPCWSTR>(text));
        else
            return false;
        return true;
    };
    request.selectionChanged = [&] {
        // The item lives just as long as the call, so the callback has to copy what it wants to
        // keep.
        auto* const item = MakeItemList(request.GetChosenPath());
        tell(BFFM_SELCHANGED, reinterpret_cast<LPARAM>(item));
        CoTaskMemFree(item);
    };
    if (!request.Ask(dialog->hwndOwner) || request.GetResults().empty())
        return nullptr;
    return MakeItemList(request.GetResults().front());
}

BOOL SHGetPathFromIDListW(ITEMIDLIST const* item, LPWSTR path)
{
    auto const* const text = reinterpret_cast<LPCWSTR>(item);
    // MAX_PATH counts the NUL, so a path may have at most MAX_PATH - 1 characters.
    if (!text || std::wcslen(text) >= MAX_PATH)
        return FALSE;
    std::wcscpy(path, text);
    return TRUE;
}

BOOL ChooseColorW(CHOOSECOLORW* dialog)
{
    if (dialog->lStructSize != sizeof *dialog)
        return FALSE;
    auto& answers = GetSystemSettings().dialogAnswers;
    if (!answers.empty()) {
        auto const answer = answers.front();
        answers.pop_front();
        if (answer.accepted)
            dialog->rgbResult = answer.colour;
        return answer.accepted;
    }
    ColourRequest request = {dialog->hwndOwner,
        dialog->Flags & CC_RGBINIT ? dialog->rgbResult & 0xFFFFFF : 0, dialog->lpCustColors, {}};
    if (dialog->Flags & CC_ENABLEHOOK)
        request.opened = [&](HWND window) {
            dialog->lpfnHook(window, WM_INITDIALOG, 0, reinterpret_cast<LPARAM>(dialog));
        };
    // Without a registered window the call ends as if people had cancelled, and rgbResult stays.
    auto const choose = GetSystemDialogs().chooseColour;
    if (!choose || !choose(request))
        return FALSE;
    dialog->rgbResult = request.colour;
    return TRUE;
}
