/*
 * Base that gets its drawing supplier from NewOSSupplier as soon as it is constructed.
 */
#include "zylui/ui/OS_SendDataBase.h"

#include "zylui/drawbot/OSSupplier.h"

namespace zylui::datatransfer {

OS_SendDataBase::OS_SendDataBase()
    : mSupplier(drawbot::NewOSSupplier())
{
}

OS_SendDataBase::~OS_SendDataBase() = default;

} // namespace zylui::datatransfer
