#pragma once

#include "zylui/dialogs/OS_FileDialog.h"
#include "zylui/utility/ComReferences.h"

namespace zylui::dialogs {

// Null when the system knows no such class.
template <class Interface>
boost::intrusive_ptr<Interface> CreateFileDialog(REFCLSID type, REFIID iid)
{
    void* object = nullptr;
    CoCreateInstance(type, nullptr, CLSCTX_ALL, iid, &object);
    return {static_cast<Interface*>(object), /*add_ref=*/false};
}

boost::intrusive_ptr<IShellItem> CreateShellItemFromPath(UTF16String const& path); // or null

// Empty for what is no file or folder. A folder that the system knows by an identifier counts as
// where it lies.
UTF16String GetShellItemPath(boost::intrusive_ptr<IShellItem> const& item);

// All of them, or none when one has no path
std::vector<UTF16String> GetShellItemArrayPaths(boost::intrusive_ptr<IShellItemArray> const& items);

// What the system wants to be freed
UTF16String AdoptShellText(LPWSTR text);

// What opening and saving set alike: title, folder, name and types. The answer has to live until
// the dialog was shown, which may read it till then.
std::vector<UTF16String> SetUpFileDialog(IFileDialog& dialog, UTF16String const& title,
    UTF16String const& folder, UTF16String const& name,
    std::vector<FileDialogFilterInfo> const& filters, size_t filter);

} // namespace zylui::dialogs
