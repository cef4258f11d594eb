#pragma once

#include "zylui/dialogs/OS_FileDialog.h"

namespace zylui::dialogs {

// "report.old.txt" becomes "report.old.csv". Without an extension the name loses the one that it
// has.
UTF16String ReplaceExtension(UTF16String const& name, UTF16String const& extension);

// The name as the filter wants it proposed
UTF16String NameWithFilterExtension(
    UTF16String const& name, std::vector<FileDialogFilterInfo> const& filters, size_t index);

// For a name that people typed: another extension is a part of it, and the one of the filter
// follows.
UTF16String AddFilterExtension(UTF16String const& path, UTF16String const& extension);

UTF16String GetDefaultExtension(std::vector<FileDialogFilterInfo> const& filters, size_t index);

// "*.jpg;*.jpeg"
UTF16String GetPattern(FileDialogFilterInfo const& filter);

} // namespace zylui::dialogs
