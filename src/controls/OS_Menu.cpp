#include "zylui/controls/OS_Menu.h"

#include "zylcore/errors/Error.h"
#include "zylui/controls/OS_Menu_WIN.h"

namespace zylui::utility {

using zylcore::utility::CheckedDynamicCast;

Long32 OS_Menu::AppendItem(UTF16String const& text, ULong32 id, SubMenu subMenu)
{
    Long32 const index = Size();
    InsertItem(index, text.c_str(), std::move(subMenu));
    SetItemID(index, id);
    return index;
}

Long32 OS_Menu::AppendItem(wchar_t const* text, SubMenu subMenu)
{
    Long32 const index = Size();
    InsertItem(index, text, std::move(subMenu));
    return index;
}

Long32 OS_Menu::AppendSeparator(ULong32 id)
{
    Long32 const index = Size();
    InsertSeparator(index, id);
    return index;
}

void OS_Menu::ThrowGenericMenuError()
{
    zylcore::config::ThrowError(zylcore::config::ErrorLevel::kError,
        "$$$/zylui/utility/Error/MenuUtils/InvalidMenuOperation=Invalid menu operation.", 105, 22,
        true);
}

boost::intrusive_ptr<OS_Menu> CreateOSMenu()
{
    return new OS_Menu_WIN;
}

boost::intrusive_ptr<OS_Menu> CreateOSMenuFromPlatformMenu(HMENU menu)
{
    return new OS_Menu_WIN(menu);
}

HMENU GetPlatformMenu(OS_Menu const& menu)
{
    return CheckedDynamicCast<OS_Menu_WIN>(&menu)->GetHMenu();
}

} // namespace zylui::utility
