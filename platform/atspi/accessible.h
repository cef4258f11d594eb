#pragma once

#include "platform/ole/objects_internal.h"
#include "zylui/platform/accessibility/oleacc.h"

namespace platform {

VARIANT MakeID(LONG number); // of a part without an object of its own; CHILDID_SELF: the object

Ref<IAccessible> AsAccessible(Ref<IUnknown> const& object); // or null
Ref<IAccessible> AskWindow(HWND window, LONG id); // such as OBJID_CLIENT
Ref<IAccessible> AskChild(IAccessible& object, int index); // null: it has no object of its own

// What readers know in place of an object, or that itself
Ref<IAccessible> SkipFrame(Ref<IAccessible> const& object);
Ref<IAccessible> SkipField(Ref<IAccessible> const& object);

} // namespace platform
