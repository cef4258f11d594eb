/*
 * Shows the open and save dialogs of Windows and reads their answer. The constructor fills one
 * OPENFILENAMEW whose pointers lead into the object's own strings and buffer, so these must stay
 * in place while it is used. The dialog writes the result and the chosen type back into the same
 * structure, where GetPaths and GetFilter find them. Hook gets from the window to the object
 * through lCustData.
 */
#include "dialogs/CommonFileDialog.h"

#include "zylcore/files/Paths.h"

namespace zylui::dialogs {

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
    // A parent that is no larger in width or in height gives way to the primary screen. With a
    // parent from 100 to 900 and a width of 400, the left edge becomes 100 + (800 - 400) / 2 =
    // 300.
    if (around.right - around.left <= width || around.bottom - around.top <= height)
        around = {0, 0, GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN)};
    MoveWindow(window, around.left + (around.right - around.left - width) / 2,
        around.top + (around.bottom - around.top - height) / 2, width, height, FALSE);
}

CommonFileDialog::CommonFileDialog(UTF16String const& name, UTF16String const& folder,
    UTF16String const& title, FileDialogFilters const& filters, size_t filter, HWND owner,
    DWORD options, bool isCentered)
    : mFile(32767) // for several names
    , mFilters(filters)
    , mFolder(folder)
    , mTitle(title)
    , mIsCentered(isCentered)
{
    UTF16String const proposed = NameWithFilterExtension(name, filters, filter);
    // A name that leaves no room for its closing NUL is dropped, and the dialog starts without
    // one.
    if (proposed.size() < mFile.size())
        std::copy(proposed.begin(), proposed.end(), mFile.begin());
    // Each description and each pattern ends with a NUL; the one that c_str() adds is the second
    // NUL that ends the list.
    for (FileDialogFilterInfo const& each : filters)
        mPatterns += each.description + L'\0' + GetPattern(each) + L'\0';

    mDialog.lStructSize = sizeof mDialog;
    mDialog.hwndOwner = owner;
    mDialog.lpstrFile = mFile.data();
    mDialog.nMaxFile = static_cast<DWORD>(mFile.size());
    mDialog.lpstrInitialDir = folder.empty() ? nullptr : mFolder.c_str();
    mDialog.lpstrTitle = title.empty() ? nullptr : mTitle.c_str();
    mDialog.Flags = OFN_HIDEREADONLY | OFN_NOCHANGEDIR | OFN_ENABLESIZING | options;
    // Windows calls the hook only if the options contain OFN_ENABLEHOOK.
    mDialog.lpfnHook = Hook;
    mDialog.lCustData = reinterpret_cast<LPARAM>(this);
    mDialog.lpstrFilter = filters.empty() ? nullptr : mPatterns.c_str();
    // Windows counts filters from 1, GetFilter from 0.
    mDialog.nFilterIndex = static_cast<DWORD>(filter) + 1;
    SetDefaultExtension(filter);
}

bool CommonFileDialog::ShowToSave()
{
    mSaves = true;
    return GetSaveFileNameW(&mDialog) != FALSE;
}

std::vector<UTF16String> CommonFileDialog::GetPaths() const
{
    UTF16String const first = mFile.data();
    // Before a single name stands a separator; before the first of several stands the NUL that
    // ends the folder.
    if (mFile[mDialog.nFileOffset - 1])
        return {first};
    // The folder ends there, and names of files in it follow.
    std::vector<UTF16String> paths;
    wchar_t const* name = mFile.data() + first.size() + 1;
    for (; *name; name += std::char_traits<wchar_t>::length(name) + 1)
        paths.push_back(zylcore::filesupport::BuildPathSpec(first, name));
    return paths;
}

void CommonFileDialog::SetDefaultExtension(size_t filter)
{
    if (filter >= mFilters.size())
        return;
    mExtension = mFilters[filter].defaultExtension;
    mDialog.lpstrDefExt =
        mExtension.empty() ? nullptr : mExtension.c_str(); // "" means that of the type
}

// What people typed follows the new type.
void CommonFileDialog::FollowType(HWND dialog)
{
    SetDefaultExtension(GetFilter());
    LRESULT const length = SendMessageW(dialog, CDM_GETSPEC, 0, 0); // with its NUL
    // Besides an empty name, this catches the negative answer of a failure, which would become a
    // huge size below.
    if (length <= 1 || GetFilter() >= mFilters.size())
        return;
    std::vector<wchar_t> name(static_cast<size_t>(length));
    SendMessageW(dialog, CDM_GETSPEC, name.size(), reinterpret_cast<LPARAM>(name.data()));
    UTF16String const changed = ChangeFilterExtension(name.data(), mFilters, GetFilter());
    SendMessageW(dialog, CDM_SETCONTROLTEXT, edt1, reinterpret_cast<LPARAM>(changed.c_str()));
}

UINT_PTR CALLBACK CommonFileDialog::Hook(HWND hook, UINT message, WPARAM, LPARAM lParam)
{
    if (message == WM_INITDIALOG) {
        auto const* const dialog = reinterpret_cast<OPENFILENAMEW const*>(lParam);
        // The hook gets a child of the dialog, so the window to move is its parent.
        if (reinterpret_cast<CommonFileDialog const*>(dialog->lCustData)->mIsCentered)
            CenterDialogWindow(GetParent(hook));
    } else if (message == WM_NOTIFY) {
        auto const* const notice = reinterpret_cast<OFNOTIFYW const*>(lParam);
        auto* const dialog = reinterpret_cast<CommonFileDialog*>(notice->lpOFN->lCustData);
        if (dialog->mSaves && notice->hdr.code == CDN_TYPECHANGE) {
            dialog->FollowType(GetParent(hook));
            return 1;
        }
    }
    return 0;
}

} // namespace zylui::dialogs
