// The clipboard. Text is shared with other programs, everything else stays in this one.

#include "platform/base/text.h"
#include "platform/desktop/desktop.h"
#include "platform/ole/objects_internal.h"
#include "platform/user/window_internal.h"

#include <algorithm>
#include <cwctype>
#include <string>

namespace platform {
namespace {

constexpr DWORD kKeptMedia = TYMED_HGLOBAL | TYMED_ENHMF;

struct Clipboard {
    Ref<IDataObject> data;
    std::wstring text; // the desktop's, as long as the data stands for it
    bool textWaits = false; // until it is asked for or handed over
};
// Never destroyed: at the end of the program nobody may ask its data objects for anything.
auto& clipboard = *new Clipboard;

int initialised = 0;

// All that an object offers, in its own order.
std::vector<FORMATETC> ListFormats(IDataObject& data)
{
    IEnumFORMATETC* made = nullptr;
    if (FAILED(data.EnumFormatEtc(DATADIR_GET, &made)) || !made)
        return {};
    auto const enumerator = Adopt(made);
    std::vector<FORMATETC> formats;
    for (FORMATETC format; enumerator->Next(1, &format, nullptr) == S_OK;)
        formats.push_back(format);
    return formats;
}

// Lines end in CR LF here and in LF on the desktop.
std::wstring ToDesktopText(std::wstring text)
{
    text.erase(std::remove(text.begin(), text.end(), L'\r'), text.end());
    return text;
}

std::wstring FromDesktopText(std::wstring const& text)
{
    std::wstring result;
    for (auto const unit : text) {
        if (unit == L'\n' && (result.empty() || result.back() != L'\r'))
            result += L'\r';
        result += unit;
    }
    return result;
}

void ShareText(std::wstring const& text)
{
    clipboard.text = ToDesktopText(text);
    clipboard.textWaits = false;
    Desktop::Get().SetClipboardText(clipboard.text);
}

std::wstring GetText(IDataObject& data)
{
    auto format = MakeFormat(CF_UNICODETEXT, TYMED_HGLOBAL);
    STGMEDIUM medium;
    if (data.GetData(&format, &medium) != S_OK)
        return {};
    auto const text = ReadTextBlock(medium.hGlobal);
    ReleaseStgMedium(&medium);
    return text;
}

// When another program has put text there, nothing else is left.
Ref<IDataObject> const& GetContents()
{
    auto const text = Desktop::Get().GetClipboardText();
    if (text != clipboard.text) {
        auto const store = Adopt(new DataStore);
        store->Add(MakeFormat(CF_UNICODETEXT, TYMED_HGLOBAL),
            {TYMED_HGLOBAL, {MakeTextBlock(FromDesktopText(text))}, nullptr});
        clipboard = {store, text};
    }
    return clipboard.data;
}

std::vector<std::wstring>& GetFormatNames()
{
    static std::vector<std::wstring> names;
    return names;
}

} // namespace

std::wstring GetClipboardText()
{
    auto const& contents = GetContents();
    return contents ? GetText(*contents) : L"";
}

void HandOverClipboardText()
{
    auto const data = GetContents();
    if (clipboard.textWaits)
        ShareText(GetText(*data));
}

void SetClipboardText(std::wstring const& text)
{
    auto const store = Adopt(new DataStore);
    store->Add(
        MakeFormat(CF_UNICODETEXT, TYMED_HGLOBAL), {TYMED_HGLOBAL, {MakeTextBlock(text)}, nullptr});
    clipboard.data = store;
    ShareText(text);
}

} // namespace platform

using namespace platform;

HRESULT OleInitialize(LPVOID)
{
    return initialised++ ? S_FALSE : S_OK;
}

void OleUninitialize()
{
    if (initialised && !--initialised)
        clipboard = {};
}

UINT RegisterClipboardFormatW(LPCWSTR name)
{
    constexpr UINT kFirst = 0xC000;
    auto const isSame = [=](std::wstring const& known) { return !wcscasecmp(known.c_str(), name); };
    auto& names = GetFormatNames();
    if (!*name)
        return 0;
    auto const found = std::find_if(names.begin(), names.end(), isSame);
    auto const number = kFirst + static_cast<UINT>(found - names.begin());
    if (found == names.end())
        names.emplace_back(name);
    return number;
}

BOOL IsClipboardFormatAvailable(UINT format)
{
    auto const data = GetContents();
    auto wanted = MakeFormat(format == CF_TEXT ? CF_UNICODETEXT : format, ~0u);
    return data && data->QueryGetData(&wanted) == S_OK;
}

HRESULT OleSetClipboard(IDataObject* data)
{
    if (!initialised)
        return CO_E_NOTINITIALIZED;
    clipboard.data = data;
    ShareText({});
    clipboard.textWaits = data != nullptr;
    return S_OK;
}

HRESULT OleFlushClipboard()
{
    if (!initialised)
        return CO_E_NOTINITIALIZED;
    auto const data = GetContents();
    if (!data)
        return S_OK;
    auto const store = Adopt(new DataStore);
    for (auto format : ListFormats(*data)) {
        format.tymed &= kKeptMedia;
        STGMEDIUM medium;
        if (format.tymed && data->GetData(&format, &medium) == S_OK)
            store->Add(format, medium);
    }
    clipboard.data = store;
    ShareText(GetText(*store));
    return S_OK;
}

HRESULT OleGetClipboard(IDataObject** data)
{
    *data = nullptr;
    if (!initialised)
        return CO_E_NOTINITIALIZED;
    auto contents = GetContents();
    *data = contents.detach();
    return *data ? S_OK : E_FAIL;
}
