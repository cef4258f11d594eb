#pragma once

// The name from before hosts had folders of their own called "platform"
#include "zylui/platform/desktop/desktop.h"
