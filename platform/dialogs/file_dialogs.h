#pragma once

#include "zylui/platform/dialogs/shell.h"

namespace platform {

// Of the class CLSID_FileOpenDialog or CLSID_FileSaveDialog
HRESULT MakeFileDialog(REFCLSID type, REFIID iid, void** object);

} // namespace platform
