// Objects by class, and the identifiers of classes.

#include "platform/dialogs/file_dialogs.h"
#include "platform/ole/objects_internal.h"

#include <cstdlib>
#include <cwchar>
#include <cwctype>

namespace platform {
namespace {

bool IsIdentifier(LPCWSTR text)
{
    constexpr wchar_t kPattern[] = L"{00000000-0000-0000-0000-000000000000}";
    for (auto const* expected = kPattern; *expected; ++expected, ++text) {
        if (*expected == L'0' ? !std::iswxdigit(static_cast<std::wint_t>(*text))
                              : *text != *expected)
            return false;
    }
    return !*text;
}

} // namespace
} // namespace platform

using namespace platform;

HRESULT CoCreateInstance(REFCLSID type, IUnknown*, DWORD, REFIID iid, void** object)
{
    *object = nullptr;
    if (type == CLSID_FileOpenDialog || type == CLSID_FileSaveDialog)
        return MakeFileDialog(type, iid, object);
    return type == CLSID_DragDropHelper ? MakeDragDropHelper(iid, object) : REGDB_E_CLASSNOTREG;
}

void CoTaskMemFree(LPVOID memory)
{
    std::free(memory);
}

HRESULT CLSIDFromString(LPCWSTR text, CLSID* id)
{
    *id = {};
    if (!IsIdentifier(text))
        return CO_E_CLASSSTRING;
    auto& d = id->Data4;
    std::swscanf(text, L"{%8x-%4hx-%4hx-%2hhx%2hhx-%2hhx%2hhx%2hhx%2hhx%2hhx%2hhx}", &id->Data1,
        &id->Data2, &id->Data3, &d[0], &d[1], &d[2], &d[3], &d[4], &d[5], &d[6], &d[7]);
    return S_OK;
}
