#pragma once

#include "zylui/utility/ComReferences.h"

#include <boost/intrusive_ptr.hpp>

#include <initializer_list>
#include <set>
#include <string>
#include <vector>

// What a screen reader says of an object in the window, or of a child in that
inline std::wstring GetSpokenName(HWND window, LONG object, LONG child)
{
    void* found = nullptr;
    AccessibleObjectFromWindow(window, static_cast<DWORD>(object), IID_IAccessible, &found);
    boost::intrusive_ptr<IAccessible> const accessible(
        static_cast<IAccessible*>(found), /*add_ref=*/false);
    VARIANT id = {};
    id.vt = VT_I4;
    id.lVal = child;
    BSTR text = nullptr;
    accessible->get_accName(id, &text);
    std::wstring const name = text ? text : L"";
    SysFreeString(text);
    return name;
}

// What it says of the objects that these events tell of, as long as this lives
class SpokenNames {
public:
    SpokenNames(std::initializer_list<DWORD> events)
    {
        platform::SetWinEventListener(
            [this, wanted = std::set(events)](DWORD event, HWND from, LONG object, LONG child) {
                if (wanted.count(event) != 0)
                    all.push_back(GetSpokenName(from, object, child));
            });
    }
    SpokenNames(SpokenNames const&) = delete;
    SpokenNames& operator=(SpokenNames const&) = delete;
    ~SpokenNames() { platform::SetWinEventListener(nullptr); }

    std::vector<std::wstring> all;
};

inline std::wstring GetTitle(HWND window)
{
    return GetSpokenName(window, OBJID_WINDOW, CHILDID_SELF);
}
