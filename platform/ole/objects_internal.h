#pragma once

// What the layer's own objects share.

#include "zylui/platform/ole/references.h"

#include <atomic>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace platform {

template <class Interface> using Ref = boost::intrusive_ptr<Interface>;

// Takes over the reference that an object is born with.
template <class Interface> Ref<Interface> Adopt(Interface* object)
{
    return Ref<Interface>(object, /*add_ref=*/false);
}

// An object of one interface that lives as long as someone holds it.
template <class Interface, IID const& iid> class Counted : public Interface {
public:
    HRESULT QueryInterface(REFIID wanted, void** object) override
    {
        *object = wanted == iid || wanted == IID_IUnknown ? static_cast<Interface*>(this) : nullptr;
        if (!*object)
            return E_NOINTERFACE;
        AddRef();
        return S_OK;
    }
    ULONG AddRef() override { return ++mCount; }
    ULONG Release() override
    {
        auto const left = --mCount;
        if (!left)
            delete this;
        return left;
    }

protected:
    virtual ~Counted() = default;

private:
    std::atomic<ULONG> mCount{1};
};

// Data that belongs to nobody any more but itself. Each receiver gets a copy of its own.
class DataStore : public Counted<IDataObject, IID_IDataObject> {
public:
    ~DataStore() override;

    void Add(FORMATETC const& format, STGMEDIUM const& medium); // takes the medium over

    HRESULT GetData(FORMATETC* format, STGMEDIUM* medium) override;
    HRESULT GetDataHere(FORMATETC*, STGMEDIUM*) override { return DV_E_FORMATETC; }
    HRESULT QueryGetData(FORMATETC* format) override;
    HRESULT GetCanonicalFormatEtc(FORMATETC*, FORMATETC*) override { return E_NOTIMPL; }
    HRESULT SetData(FORMATETC*, STGMEDIUM*, BOOL) override { return E_NOTIMPL; }
    HRESULT EnumFormatEtc(DWORD direction, IEnumFORMATETC** formats) override;
    HRESULT DAdvise(FORMATETC*, DWORD, IAdviseSink*, DWORD*) override
    {
        return OLE_E_ADVISENOTSUPPORTED;
    }
    HRESULT DUnadvise(DWORD) override { return OLE_E_ADVISENOTSUPPORTED; }
    HRESULT EnumDAdvise(IEnumSTATDATA**) override { return OLE_E_ADVISENOTSUPPORTED; }

private:
    STGMEDIUM const* Find(FORMATETC const& format) const;

    std::vector<FORMATETC> mFormats;
    std::vector<STGMEDIUM> mMedia;
};

FORMATETC MakeFormat(UINT format, DWORD tymed);
HGLOBAL MakeBlock(void const* bytes, std::size_t size);
std::string ReadBlock(HGLOBAL block);
HGLOBAL MakeTextBlock(std::wstring const& text); // 16-bit units up to a final 0
std::wstring ReadTextBlock(HGLOBAL block);
// Files as they are dropped, from and to paths with a 0 behind each.
HGLOBAL MakeFileBlock(std::wstring const& paths);
std::wstring ReadFileBlock(HGLOBAL block);
// A copied picture, from a file of any kind and to a BMP file. Null for what is none.
HGLOBAL MakePictureBlock(std::string_view file);
std::string ReadPictureBlock(HGLOBAL block);

bool HasData(IDataObject& data, UINT format);
// What data have in one format. Empty when they have nothing.
template <class Read> auto ReadData(IDataObject& data, UINT format, Read const& read)
{
    auto wanted = MakeFormat(format, TYMED_HGLOBAL);
    STGMEDIUM medium = {};
    if (data.GetData(&wanted, &medium) != S_OK)
        return decltype(read(nullptr))();
    auto result = read(medium.hGlobal);
    ReleaseStgMedium(&medium);
    return result;
}

// Lines end in CR LF here and in LF on the desktop.
std::wstring ToDesktopText(std::wstring const& text);
std::wstring FromDesktopText(std::wstring const& text);

// The text on the clipboard, empty when there is none.
std::wstring GetClipboardText();
void SetClipboardText(std::wstring const& text);

// Of the class CLSID_DragDropHelper.
HRESULT MakeDragDropHelper(REFIID iid, void** object);

} // namespace platform
