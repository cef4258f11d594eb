// The clipboard. Texts and pictures are shared with other programs, all other data stay in this
// one.

#include "platform/base/text.h"
#include "platform/gdiplus/picture_files.h"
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

// Unlike CF_DIB it has alpha.
UINT GetPngFormat()
{
    static auto const number = RegisterClipboardFormatW(L"PNG");
    return number;
}

// In which other programs can have the data
std::vector<Clipboard::Form> ListForms(IDataObject& data)
{
    std::vector<Clipboard::Form> forms;
    if (HasData(data, CF_UNICODETEXT))
        forms.push_back(Clipboard::kText);
    bool const hasBitmap = HasData(data, CF_DIB);
    if (hasBitmap || HasData(data, GetPngFormat()))
        forms.push_back(Clipboard::kPng);
    if (hasBitmap)
        forms.push_back(Clipboard::kBitmap);
    return forms;
}

std::string Give(IDataObject& data, Clipboard::Form form)
{
    if (form == Clipboard::kText)
        return ToUtf8(ToDesktopText(ReadData(data, CF_UNICODETEXT, ReadTextBlock)));
    if (form == Clipboard::kPng && HasData(data, GetPngFormat()))
        return ReadData(data, GetPngFormat(), ReadBlock);
    auto const file = ReadData(data, CF_DIB, ReadPictureBlock);
    if (form == Clipboard::kBitmap)
        return file;
    auto const picture = Gdiplus::DecodePicture(file);
    return picture ? Gdiplus::EncodePng(picture.get()) : "";
}

// Null when there is no answer, or none of use.
HGLOBAL AskOthers(UINT format)
{
    auto& clipboard = Desktop::Get().GetClipboard();
    if (format == CF_UNICODETEXT) {
        auto const text = clipboard.GetText();
        return text ? MakeTextBlock(FromDesktopText(*text)) : nullptr;
    }
    auto const file =
        clipboard.Get(clipboard.Has(Clipboard::kPng) ? Clipboard::kPng : Clipboard::kBitmap);
    if (!file)
        return nullptr;
    return format == CF_DIB ? MakePictureBlock(*file) : MakeBlock(file->data(), file->size());
}

// What another program has copied and still keeps
class OthersData : public DataStore {
public:
    OthersData()
    {
        auto& clipboard = Desktop::Get().GetClipboard();
        bool const hasPng = clipboard.Has(Clipboard::kPng);
        std::pair<UINT, bool> const formats[] = {{CF_UNICODETEXT, clipboard.Has(Clipboard::kText)},
            {GetPngFormat(), hasPng}, {CF_DIB, hasPng || clipboard.Has(Clipboard::kBitmap)}};
        for (auto const& [format, isThere] : formats) {
            if (isThere)
                Add(MakeFormat(format, TYMED_HGLOBAL), {TYMED_HGLOBAL, {}, nullptr});
        }
    }

    HRESULT GetData(FORMATETC* format, STGMEDIUM* medium) override
    {
        if (QueryGetData(format) != S_OK)
            return DV_E_FORMATETC;
        auto* const block = AskOthers(format->cfFormat);
        *medium = {TYMED_HGLOBAL, {block}, nullptr};
        return block ? S_OK : E_FAIL;
    }
};

void Copy(Copied const& next)
{
    auto const previous = std::exchange(copied, next); // whose end may call this again
    auto const give = [](Clipboard::Form form) {
        auto const data = copied.data;
        return data ? Give(*data, form) : "";
    };
    Desktop::Get().GetClipboard().Offer(
        next.data ? ListForms(*next.data) : std::vector<Clipboard::Form>(), give);
}

// Null when there is nothing, or nothing that can be read here.
Ref<IDataObject> GetContents()
{
    auto& clipboard = Desktop::Get().GetClipboard();
    if (clipboard.IsOurs())
        return copied.data;
    copied = {};
    auto const data = Adopt<IDataObject>(new OthersData);
    return ListFormats(*data).empty() ? nullptr : data;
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
    return contents ? ReadData(*contents, CF_UNICODETEXT, ReadTextBlock) : L"";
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
