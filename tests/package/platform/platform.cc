/*
 * Supplies a fixed text with letters beyond ASCII.
 */
#include "platform/platform.h"

char const* GetTextOfHost()
{
    return "Grüße";
}
