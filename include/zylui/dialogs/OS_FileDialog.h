#pragma once

#include "zylcore/files/File.h"
#include "zylui/dialogs/OS_NavigationDialog.h"

#include <boost/function.hpp>

#include <vector>

namespace zylui::dialogs {

// A type of files that people can choose
struct FileDialogFilterInfo {
    UTF16String description; // "All Files (*.*)"
    UTF16String extensions; // "jpg;jpeg"; "*" for every file
    UTF16String defaultExtension; // that a chosen name gets, or none
};

class ZYLUI_API OS_FileDialog : public OS_NavigationDialog {
public:
    using File = zylcore::filesupport::File;
    using Validator_ = boost::function<bool(UTF16String const&)>;

    virtual std::vector<File> GetFiles() const { return mFiles; }
    virtual File GetFile() const { return mFiles.empty() ? File() : mFiles.front(); }

    // Of the filters; afterwards the one that people chose.
    virtual size_t GetSelectedFilterIndex() const { return mSelectedFilterIndex; }
    virtual void SetSelectedFilterIndex(size_t index) { mSelectedFilterIndex = index; }
    virtual void SetFileFilters(std::vector<FileDialogFilterInfo> const& filters)
    {
        mFilters = filters;
    }
    std::vector<FileDialogFilterInfo> const& GetFilters() const { return mFilters; }

    virtual void SetDefaultFileName(UTF16String const& name) { mDefaultFileName = name; }

    // Hears the name as people typed it, before a file is saved under it. It tells them itself what
    // is wrong, and answers false to let them choose another one.
    virtual void SetFilenameValidator(Validator_ const& validator)
    {
        mFilenameValidator = validator;
    }
    virtual Validator_ GetFilenameValidator() { return mFilenameValidator; }

protected:
    OS_FileDialog() = default;
    OS_FileDialog(ui::UI_Node* parent, std::vector<FileDialogFilterInfo> const& filters,
        size_t selectedFilterIndex, Flags<ULong32> const& flags)
        : mFilters(filters)
        , mSelectedFilterIndex(selectedFilterIndex)
    {
        mParentNode = parent;
        mFlags = flags;
    }

    std::vector<File> mFiles; // chosen in the last run
    std::vector<FileDialogFilterInfo> mFilters;
    size_t mSelectedFilterIndex = 0;
    UTF16String mDefaultFileName;
    Validator_ mFilenameValidator;
};

} // namespace zylui::dialogs
