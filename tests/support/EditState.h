#pragma once

#include "zylui/platform/platform.h"

#include <string>

// The text of an edit control, with "[" and "]" around the selection, or "|" for the caret alone
inline std::wstring GetEditState(HWND edit)
{
    auto const length = static_cast<std::size_t>(SendMessageW(edit, WM_GETTEXTLENGTH, 0, 0));
    std::wstring text(length, L'\0');
    SendMessageW(edit, WM_GETTEXT, length + 1, reinterpret_cast<LPARAM>(text.data()));
    DWORD start, end;
    SendMessageW(
        edit, EM_GETSEL, reinterpret_cast<WPARAM>(&start), reinterpret_cast<LPARAM>(&end));
    text.insert(end, start == end ? L"|" : L"]");
    if (start != end)
        text.insert(start, L"[");
    return text;
}
