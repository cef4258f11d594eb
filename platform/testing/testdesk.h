#pragma once

// The name from before hosts had folders of their own called "platform"
#include "zylui/platform/testing/testdesk.h"
