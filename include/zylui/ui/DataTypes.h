#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

#include <memory>

// Data on its way between programs, or between parts of this one, by the clipboard or a drag. Each
// kind of data has a name; the host initialises OLE on the interface thread first.
namespace zylui::datatransfer {

class OS_ReceiveDataBase;
class OS_SendDataBase;

// What a drop does with the data. A drag allows any number of them.
enum DropEffect : Long32 {
    kDropEffectNone = 0,
    kDropEffectCopy = 1,
    kDropEffectMove = 4,
    kDropEffectLink = 8,
};

// Registering any name also makes "ZYLUI/FileDrop" and "ZYLUI/UnicodeText" known.
ZYLUI_API bool RegisterCustomDataType(UTF16String const& name);
ZYLUI_API bool RegisterCustomOSDataType(UTF16String const& name, unsigned int format);
ZYLUI_API unsigned int LookupDataType(UTF16String const& name); // 0 for an unknown one
ZYLUI_API bool LookupDataTypeName(unsigned int format, UTF16String& name);

ZYLUI_API std::unique_ptr<OS_ReceiveDataBase> NewClipboardReceiveData();
ZYLUI_API std::unique_ptr<OS_SendDataBase> NewClipboardSendData();

} // namespace zylui::datatransfer
