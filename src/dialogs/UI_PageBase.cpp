/*
 * Keeps the ID and the name given to a page.
 */
#include "zylui/dialogs/UI_PageBase.h"

namespace zylui::dialogs {

UI_PageBase::UI_PageBase(unsigned long pageID, UTF16String const& name)
    : mName(name)
    , mPageID(pageID)
{
}

} // namespace zylui::dialogs
