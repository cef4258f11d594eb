#pragma once

#include "platform/platform.h"
#include "zylui/dialogs/OS_FileDialog.h"

namespace zylui::dialogs {

// The file dialogs of systems that have no others

constexpr std::size_t kFileBufferSize = 32767; // for several names

struct CommonFileDialogBlock {
    OPENFILENAMEW ofn = {};
    std::vector<wchar_t> file =
        std::vector<wchar_t>(kFileBufferSize); // the proposed name, the result
    UTF16String filter;
    UTF16String initialDirectory;
    UTF16String title;
    UTF16String defaultExtension;
};

// What the hooks reach through the dialog
struct CommonFileDialogHookData {
    std::vector<FileDialogFilterInfo> filters;
    Flags<ULong32> flags;
    UTF16String* defaultExtension; // null to open files
};

void SetUpCommonFileDialog(UTF16String const& defaultFileName, UTF16String const& initialDirectory,
    UTF16String const& title, std::vector<FileDialogFilterInfo> const& filters,
    size_t selectedFilterIndex, HWND owner, DWORD flags, CommonFileDialogBlock& block);

UINT_PTR CALLBACK OpenDialogHookProc(HWND hook, UINT message, WPARAM wParam, LPARAM lParam);
UINT_PTR CALLBACK SaveDialogHookProc(HWND hook, UINT message, WPARAM wParam, LPARAM lParam);

void ReadOpenDialogResults(CommonFileDialogBlock const& block, std::vector<UTF16String>& paths,
    size_t& selectedFilterIndex);
void ReadSaveDialogResult(CommonFileDialogBlock const& block,
    std::vector<FileDialogFilterInfo> const& filters, UTF16String& path,
    size_t& selectedFilterIndex);

void CenterDialogWindow(HWND window); // over its parent, or on the screen when that is smaller

} // namespace zylui::dialogs
