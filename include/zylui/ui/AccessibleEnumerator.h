#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/utility/ComReferences.h"

#include <vector>

namespace zylui::accessibility {

// Hands a list of accessible objects to assistive programs.
class ZYLUI_API AccessibleEnumerator final
    : public utility::CountedInterface<IEnumVARIANT, IID_IEnumVARIANT> {
public:
    using Elements = std::vector<boost::intrusive_ptr<IDispatch>>;

    explicit AccessibleEnumerator(Elements elements, ULong32 position = 0);

    // IUnknown
    ULONG STDMETHODCALLTYPE Release() override { return ReleaseOrDelete_(); }

    // IEnumVARIANT
    HRESULT STDMETHODCALLTYPE Next(ULONG count, VARIANT* variants, ULONG* fetched) override;
    HRESULT STDMETHODCALLTYPE Skip(ULONG count) override;
    HRESULT STDMETHODCALLTYPE Reset() override;
    HRESULT STDMETHODCALLTYPE Clone(IEnumVARIANT** copy) override;

private:
    ULong32 CountLeft() const { return static_cast<ULong32>(mElements.size()) - mPosition; }

    Elements mElements;
    ULong32 mPosition;
};

} // namespace zylui::accessibility
