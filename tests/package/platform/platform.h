// A host may have a folder and a target of this name, too, and macros such as those of <glib.h>.
#pragma once

#define TRUE (!FALSE)
#define FALSE (0)

char const* GetTextOfHost();
