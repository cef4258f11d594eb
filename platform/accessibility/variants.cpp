#include "zylui/platform/accessibility/oleacc.h"

#include <cstdlib>
#include <cwchar>

BSTR SysAllocString(LPCWSTR text)
{
    if (!text)
        return nullptr;
    auto const size = (std::wcslen(text) + 1) * sizeof(WCHAR);
    auto* const copy = static_cast<BSTR>(std::malloc(size));
    return copy ? std::wcscpy(copy, text) : nullptr;
}

void SysFreeString(BSTR text)
{
    std::free(text);
}

void VariantInit(VARIANT* variant)
{
    *variant = {};
}

HRESULT VariantClear(VARIANT* variant)
{
    bool const isObject = variant->vt == VT_DISPATCH || variant->vt == VT_UNKNOWN;
    IUnknown* const object = isObject ? variant->punkVal : nullptr;
    VariantInit(variant);
    if (object)
        object->Release();
    return S_OK;
}

HRESULT VariantChangeType(VARIANT* target, VARIANT const* source, USHORT, VARTYPE type)
{
    if (type != VT_I8)
        return DISP_E_TYPEMISMATCH;

    LONGLONG value = 0;
    if (source->vt == VT_I4)
        value = source->lVal;
    else if (source->vt == VT_I8)
        value = source->llVal;
    else if (source->vt != VT_EMPTY)
        return DISP_E_TYPEMISMATCH;

    VariantClear(target);
    target->vt = VT_I8;
    target->llVal = value;
    return S_OK;
}
