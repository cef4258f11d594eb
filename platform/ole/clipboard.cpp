// The clipboard. Text is shared with other programs, everything else stays in this one.

#include "platform/ole/objects_internal.h"
#include "zylui/platform/desktop/desktop.h"

#include <algorithm>
#include <cwctype>
#include <string>

namespace platform {
namespace {

constexpr DWORD kKeptMedia = TYMED_HGLOBAL | TYMED_ENHMF;

// What this program copied last. Never destroyed: at the end of the program nobody may ask a data
// object for anything.
struct Copied {
    Ref<IDataObject> data;
    bool isLent = false; // by a caller, who gives it out on demand
};
auto& copied = *new Copied;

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

// A text that another program has copied and still keeps
class OthersText : public DataStore {
public:
    OthersText() { Add(MakeFormat(CF_UNICODETEXT, TYMED_HGLOBAL), {TYMED_HGLOBAL, {}, nullptr}); }

    HRESULT GetData(FORMATETC* format, STGMEDIUM* medium) override
    {
        if (QueryGetData(format) != S_OK)
            return DV_E_FORMATETC;
        auto const text = Desktop::Get().GetClipboard().GetText();
        if (!text)
            return E_FAIL;
        *medium = {TYMED_HGLOBAL, {MakeTextBlock(FromDesktopText(*text))}, nullptr};
        return S_OK;
    }
};

void Copy(Copied const& next)
{
    auto const previous = std::exchange(copied, next); // whose end may call this again
    auto format = MakeFormat(CF_UNICODETEXT, TYMED_HGLOBAL);
    bool const hasText = next.data && next.data->QueryGetData(&format) == S_OK;
    auto const getText = [] {
        auto const data = copied.data;
        return data ? ToDesktopText(GetText(*data)) : std::wstring();
    };
    Desktop::Get().GetClipboard().Offer(hasText ? getText : Clipboard::TextSource());
}

// Null when there is nothing, or nothing that can be read here.
Ref<IDataObject> GetContents()
{
    auto& clipboard = Desktop::Get().GetClipboard();
    if (clipboard.IsOurs())
        return copied.data;
    copied = {};
    return clipboard.HasText() ? Adopt<IDataObject>(new OthersText) : nullptr;
}

std::vector<std::wstring>& GetFormatNames()
{
    static std::vector<std::wstring> names;
    return names;
}

} // namespace

std::wstring ToDesktopText(std::wstring const& text)
{
    std::wstring result;
    result.reserve(text.size());
    for (auto const unit : text) {
        if (unit == L'\n' && !result.empty() && result.back() == L'\r')
            result.pop_back();
        result += unit;
    }
    return result;
}

std::wstring FromDesktopText(std::wstring const& text)
{
    std::wstring result;
    result.reserve(text.size());
    for (auto const unit : text) {
        if (unit == L'\n' && (result.empty() || result.back() != L'\r'))
            result += L'\r';
        result += unit;
    }
    return result;
}

std::wstring GetClipboardText()
{
    auto const contents = GetContents();
    return contents ? GetText(*contents) : L"";
}

void SetClipboardText(std::wstring const& text)
{
    auto const store = Adopt(new DataStore);
    store->Add(
        MakeFormat(CF_UNICODETEXT, TYMED_HGLOBAL), {TYMED_HGLOBAL, {MakeTextBlock(text)}, nullptr});
    Copy({store});
}

} // namespace platform

using namespace platform;

HRESULT OleInitialize(LPVOID)
{
    return initialised++ ? S_FALSE : S_OK;
}

void OleUninitialize()
{
    if (initialised && !--initialised && copied.isLent)
        Copy({});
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
    Copy({data, /*isLent=*/data != nullptr});
    return S_OK;
}

HRESULT OleFlushClipboard()
{
    if (!initialised)
        return CO_E_NOTINITIALIZED;
    auto const data = copied.data;
    if (!copied.isLent || !Desktop::Get().GetClipboard().IsOurs())
        return S_OK;
    auto const store = Adopt(new DataStore);
    for (auto format : ListFormats(*data)) {
        format.tymed &= kKeptMedia;
        STGMEDIUM medium;
        if (format.tymed && data->GetData(&format, &medium) == S_OK)
            store->Add(format, medium);
    }
    if (copied.data == data)
        copied = {store};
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
