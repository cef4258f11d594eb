#pragma once

#include "zylui/ui/DataTypes.h"

#include <list>
#include <vector>

namespace zylcore::filesupport {
class Dir;
class File;
} // namespace zylcore::filesupport

namespace zylui::datatransfer {

// Reads what was dropped or lies on the clipboard. False when there is nothing of the kind.
class ZYLUI_API OS_ReceiveDataBase {
public:
    virtual ~OS_ReceiveDataBase() = default;

    virtual bool DataAvailable(UTF16String const& type) = 0;
    virtual void GetAvailablePlatformDataTypes(std::vector<UTF16String>& types) = 0;
    virtual bool GetAsBytes(UTF16String const& type, std::vector<unsigned char>& bytes) = 0;
    virtual bool GetAsString(UTF16String const& type, UTF16String& text) = 0;
    virtual bool GetAsFiles(std::list<zylcore::filesupport::File>& files,
        std::list<zylcore::filesupport::Dir>& folders) = 0;
    virtual bool GetAsText(UTF16String& text) = 0;
};

} // namespace zylui::datatransfer
