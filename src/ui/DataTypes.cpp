#include "zylui/ui/DataTypes.h"

#include "zylui/platform/platform.h"
#include "zylui/ui/OS_ReceiveData.h"
#include "zylui/ui/OS_SendData.h"

#include <algorithm>
#include <map>

namespace zylui::datatransfer {
namespace {

std::map<UTF16String, unsigned int>& GetDataTypes()
{
    static std::map<UTF16String, unsigned int> types;
    return types;
}

} // namespace

bool RegisterCustomDataType(UTF16String const& name)
{
    auto const format = RegisterClipboardFormatW(name.c_str());
    return format && RegisterCustomOSDataType(name, format);
}

bool RegisterCustomOSDataType(UTF16String const& name, unsigned int format)
{
    auto& types = GetDataTypes();
    if (types.empty())
        types = {{L"ZYLUI/FileDrop", CF_HDROP}, {L"ZYLUI/UnicodeText", CF_UNICODETEXT}};
    types[name] = format;
    return true;
}

unsigned int LookupDataType(UTF16String const& name)
{
    auto const& types = GetDataTypes();
    auto const found = types.find(name);
    return found == types.end() ? 0 : found->second;
}

bool LookupDataTypeName(unsigned int format, UTF16String& name)
{
    auto const& types = GetDataTypes();
    auto const found = std::find_if(
        types.begin(), types.end(), [=](auto const& type) { return type.second == format; });
    if (found == types.end())
        return false;
    name = found->first;
    return true;
}

std::unique_ptr<OS_ReceiveDataBase> NewClipboardReceiveData()
{
    return std::make_unique<OS_ReceiveData>();
}

std::unique_ptr<OS_SendDataBase> NewClipboardSendData()
{
    return std::make_unique<OS_SendData>();
}

} // namespace zylui::datatransfer
