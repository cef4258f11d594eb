#include "platform/gdi/dc_internal.h"
#include "platform/gdi/gdi.h"

using namespace platform;

BOOL DeleteObject(HGDIOBJ object)
{
    return Find<GdiObject>(object) && RemoveHandle(object);
}
