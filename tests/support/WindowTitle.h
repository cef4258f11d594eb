#pragma once

#include "zylui/utility/ComReferences.h"

#include <boost/intrusive_ptr.hpp>

#include <string>

// As a screen reader hears it
inline std::wstring GetTitle(HWND window)
{
    void* object = nullptr;
    AccessibleObjectFromWindow(window, OBJID_WINDOW, IID_IAccessible, &object);
    boost::intrusive_ptr<IAccessible> const accessible(
        static_cast<IAccessible*>(object), /*add_ref=*/false);
    VARIANT self = {};
    self.vt = VT_I4;
    BSTR name = nullptr;
    accessible->get_accName(self, &name);
    std::wstring const title = name ? name : L"";
    SysFreeString(name);
    return title;
}
