#pragma once

#include "zylui/platform/platform.h"
#include "zylui/ui/OS_SendDataBase.h"
#include "zylui/utility/ComReferences.h"

#include <map>

namespace zylui::datatransfer {

// What a drag or the clipboard offers, each format as data or as a promise of it. Lives until the
// last one who may ask for it lets go.
class ZYLUI_API OS_DataObject : public utility::CountedInterface<IDataObject, IID_IDataObject> {
public:
    OS_DataObject() = default;
    OS_DataObject(OS_DataObject const&) = delete;
    OS_DataObject& operator=(OS_DataObject const&) = delete;

    // Replaces what was put for the same format. False, and nothing changes, when the medium cannot
    // hold the bytes.
    bool Put(unsigned int format, DWORD medium, void const* bytes, std::size_t size);
    void PutPromise(unsigned int format, UTF16String const& type,
        OS_SendDataBase::PromiseFunction const& function);

    // IDataObject. Data goes before a promise of the same format.
    ULONG STDMETHODCALLTYPE Release() override { return ReleaseOrDelete_(); }
    HRESULT STDMETHODCALLTYPE GetData(FORMATETC* format, STGMEDIUM* medium) override;
    HRESULT STDMETHODCALLTYPE GetDataHere(FORMATETC* format, STGMEDIUM* medium) override;
    HRESULT STDMETHODCALLTYPE QueryGetData(FORMATETC* format) override;
    HRESULT STDMETHODCALLTYPE GetCanonicalFormatEtc(FORMATETC* in, FORMATETC* out) override;
    HRESULT STDMETHODCALLTYPE SetData(FORMATETC* format, STGMEDIUM* medium, BOOL release) override;
    HRESULT STDMETHODCALLTYPE EnumFormatEtc(DWORD direction, IEnumFORMATETC** formats) override;
    HRESULT STDMETHODCALLTYPE DAdvise(
        FORMATETC* format, DWORD flags, IAdviseSink* sink, DWORD* connection) override;
    HRESULT STDMETHODCALLTYPE DUnadvise(DWORD) override { return OLE_E_ADVISENOTSUPPORTED; }
    HRESULT STDMETHODCALLTYPE EnumDAdvise(IEnumSTATDATA** connections) override;

protected:
    ~OS_DataObject() override;

private:
    struct Entry_ {
        FORMATETC format;
        STGMEDIUM medium;
    };
    struct Promise_ {
        UTF16String type;
        FORMATETC format;
        OS_SendDataBase::PromiseFunction function;
    };

    Entry_* Find_(FORMATETC const& format);
    void Store_(FORMATETC const& format, STGMEDIUM const& medium);
    static STGMEDIUM Fulfil_(Promise_ const& promise);

    std::vector<Entry_> mEntries;
    std::map<unsigned int, Promise_> mPromises; // by format
};

} // namespace zylui::datatransfer
