#pragma once

#include "zylcore/files/Dir.h"
#include "zylcore/files/File.h"
#include "zylui/platform/platform.h"
#include "zylui/ui/OS_ReceiveDataBase.h"
#include "zylui/ui/OwnedInterface.h"

namespace zylui::datatransfer {

class ZYLUI_API OS_ReceiveData : public OS_ReceiveDataBase {
public:
    OS_ReceiveData(); // from the clipboard, as it is when first read
    OS_ReceiveData(IDataObject* dataObject, bool owns); // from a drop
    ~OS_ReceiveData() override;

    bool IsDraggedHere_() const; // by a view of this program, and not yet over

    // OS_ReceiveDataBase
    bool DataAvailable(UTF16String const& type) override;
    void GetAvailablePlatformDataTypes(std::vector<UTF16String>& types) override;
    bool GetAsBytes(UTF16String const& type, std::vector<unsigned char>& bytes) override;
    bool GetAsString(UTF16String const& type, UTF16String& text) override;
    bool GetAsFiles(std::list<zylcore::filesupport::File>& files,
        std::list<zylcore::filesupport::Dir>& folders) override;
    bool GetAsText(UTF16String& text) override { return GetTextOfFormat_(CF_UNICODETEXT, text); }

private:
    IDataObject* GetDataObject_(); // null when there is none
    bool GetTextOfFormat_(unsigned int format, UTF16String& text);

    IDataObject* mDataObject = nullptr;
    OwnedInterface<IDataObject> mOwnedObject; // the same one, unless it belongs to the caller
    bool mFromClipboard = false;
};

} // namespace zylui::datatransfer
