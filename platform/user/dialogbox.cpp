// Dialog boxes made from a template in memory. Their makers may put a procedure of their own in
// place of this one as soon as WM_INITDIALOG.

#include "platform/base/text.h"
#include "platform/user/window_internal.h"

#include <cstring>

namespace platform {
namespace {

// What an extended template holds before its title when it has no menu, class and items.
#pragma pack(push, 2)
struct TemplateHead {
    WORD version, signature;
    DWORD helpIdentifier;
    DWORD exStyle, style;
    WORD itemCount;
    SHORT x, y, width, height;
    WORD menu, windowClass;
};
#pragma pack(pop)
static_assert(sizeof(TemplateHead) == 30);

} // namespace

LRESULT DialogProcedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto const window = FindWindow(handle);
    auto const procedure = window ? std::static_pointer_cast<DLGPROC>(window->control) : nullptr;
    if (procedure && (*procedure)(handle, message, wParam, lParam))
        return TRUE;
    return DefWindowProcW(handle, message, wParam, lParam);
}

} // namespace platform

using namespace platform;

HWND CreateDialogIndirectParamW(
    HINSTANCE instance, DLGTEMPLATE const* box, HWND parent, DLGPROC procedure, LPARAM parameter)
{
    TemplateHead head;
    std::memcpy(&head, box, sizeof head);
    if (head.version != 1 || head.signature != 0xFFFF || head.itemCount || head.menu
        || head.windowClass)
        return nullptr;

    auto const* const title =
        reinterpret_cast<char16_t const*>(reinterpret_cast<BYTE const*>(box) + sizeof head);
    auto* const dialog = CreateWindowExW(head.exStyle, kDialogClass, FromUtf16(title).c_str(),
        head.style & ~WS_VISIBLE, head.x, head.y, head.width, head.height, parent, nullptr,
        instance, nullptr);
    if (!dialog)
        return nullptr;
    FindWindow(dialog)->control = std::make_shared<DLGPROC>(procedure);
    SendMessageW(dialog, WM_INITDIALOG, 0, parameter);
    if (head.style & WS_VISIBLE)
        ShowWindow(dialog, SW_SHOWNORMAL);
    return IsWindow(dialog) ? dialog : nullptr;
}
