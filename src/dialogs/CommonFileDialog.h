#pragma once

#include "dialogs/FilterExtensions.h"
#include "zylui/platform/platform.h"

#include <boost/noncopyable.hpp>

namespace zylui::dialogs {

// The file dialog of systems that have no other. It can be shown again, on what people chose last.
class CommonFileDialog : private boost::noncopyable {
public:
    CommonFileDialog(UTF16String const& name, UTF16String const& folder, UTF16String const& title,
        FileDialogFilters const& filters, size_t filter, HWND owner, DWORD options,
        bool isCentered = false);

    // False when people gave up
    bool ShowToOpen() { return GetOpenFileNameW(&mDialog) != FALSE; }
    bool ShowToSave();

    std::vector<UTF16String> GetPaths() const; // with names as people typed them
    size_t GetFilter() const { return mDialog.nFilterIndex - 1; }

private:
    static UINT_PTR CALLBACK Hook(HWND hook, UINT message, WPARAM wParam, LPARAM lParam);
    void SetDefaultExtension(size_t filter);
    void FollowType(HWND dialog);

    OPENFILENAMEW mDialog = {};
    std::vector<wchar_t> mFile; // the proposed name, the result
    FileDialogFilters const mFilters;
    UTF16String mPatterns;
    UTF16String const mFolder, mTitle;
    UTF16String mExtension;
    bool const mIsCentered;
    bool mSaves = false;
};

void CenterDialogWindow(HWND window); // over its parent, or on the screen when that is smaller

} // namespace zylui::dialogs
