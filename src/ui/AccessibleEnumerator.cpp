#include "zylui/ui/AccessibleEnumerator.h"

#include <algorithm>
#include <new>
#include <utility>

namespace zylui::accessibility {

AccessibleEnumerator::AccessibleEnumerator(Elements elements, ULong32 position)
    : mElements(std::move(elements))
    , mPosition(position)
{
}

HRESULT AccessibleEnumerator::Next(ULONG count, VARIANT* variants, ULONG* fetched)
{
    ULong32 const given = std::min<ULong32>(count, CountLeft());
    for (ULong32 i = 0; i < given; ++i) {
        VariantInit(&variants[i]);
        variants[i].vt = VT_DISPATCH;
        variants[i].pdispVal = boost::intrusive_ptr<IDispatch>(mElements[mPosition++]).detach();
    }
    if (fetched)
        *fetched = given;
    return given == count ? S_OK : S_FALSE;
}

HRESULT AccessibleEnumerator::Skip(ULONG count)
{
    ULong32 const skipped = std::min<ULong32>(count, CountLeft());
    mPosition += skipped;
    return skipped == count ? S_OK : S_FALSE;
}

HRESULT AccessibleEnumerator::Reset()
{
    mPosition = 0;
    return S_OK;
}

HRESULT AccessibleEnumerator::Clone(IEnumVARIANT** copy)
try {
    *copy = new AccessibleEnumerator(mElements, mPosition);
    return S_OK;
} catch (std::bad_alloc const&) {
    return E_OUTOFMEMORY;
}

} // namespace zylui::accessibility
