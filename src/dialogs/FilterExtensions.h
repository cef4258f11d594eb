#pragma once

#include "zylui/dialogs/OS_FileDialog.h"

namespace zylui::dialogs {

using FileDialogFilters = std::vector<FileDialogFilterInfo>;

// What stands behind a dot is only an extension when a filter lists it: "backup.tar.gz" may have
// one of two parts, and "Film 2.1" has none.
struct SplitFileName {
    UTF16String stem, extension;
};
SplitFileName SplitByFilters(UTF16String const& name, FileDialogFilters const& filters);

// The name as the filter wants it proposed. What looks like the extension of another kind of file,
// such as that of the document to export, makes room.
UTF16String NameWithFilterExtension(
    UTF16String const& name, FileDialogFilters const& filters, size_t index);

// The name after people have chosen this filter
UTF16String ChangeFilterExtension(
    UTF16String const& name, FileDialogFilters const& filters, size_t index);

// For a name that people typed: another extension is a part of it, and the one of the filter
// follows.
UTF16String AddFilterExtension(
    UTF16String const& path, FileDialogFilters const& filters, size_t index);

UTF16String GetDefaultExtension(FileDialogFilters const& filters, size_t index);

// "*.jpg;*.jpeg"
UTF16String GetPattern(FileDialogFilterInfo const& filter);

} // namespace zylui::dialogs
