#pragma once

#include "platform/base/types.h"

BOOL IsDebuggerPresent();
void DebugBreak();
void OutputDebugStringW(LPCWSTR text); // to the error stream
