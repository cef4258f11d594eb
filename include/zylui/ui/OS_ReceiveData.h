#pragma once

#include "zylui/ui/OS_ReceiveDataBase.h"

struct IDataObject;

namespace zylui::datatransfer {

class ZYLUI_API OS_ReceiveData : public OS_ReceiveDataBase {
public:
    OS_ReceiveData(); // from the clipboard, as it is when first read
    OS_ReceiveData(IDataObject* dataObject, bool owns); // from a drop
    ~OS_ReceiveData() override;
    OS_ReceiveData(OS_ReceiveData const&) = delete;
    OS_ReceiveData& operator=(OS_ReceiveData const&) = delete;

    // OS_ReceiveDataBase
    bool DataAvailable(UTF16String const& type) override;
    void GetAvailablePlatformDataTypes(std::vector<UTF16String>& types) override;
    bool GetAsBytes(UTF16String const& type, std::vector<unsigned char>& bytes) override;
    bool GetAsString(UTF16String const& type, UTF16String& text) override;
    bool GetAsFiles(std::list<zylcore::filesupport::File>& files,
        std::list<zylcore::filesupport::Dir>& folders) override;
    bool GetAsText(UTF16String& text) override;

private:
    void EnsureClipboardData();
    void ReleaseDataObject();

    IDataObject* mDataObject = nullptr;
    bool mOwnsDataObject = false;
    bool mFromClipboard = false;
};

} // namespace zylui::datatransfer
