#pragma once

#include "platform/base/types.h"

// Opens a web address in the user's browser. Answers above 32 when that started.
HINSTANCE ShellExecuteW(
    HWND owner, LPCWSTR operation, LPCWSTR file, LPCWSTR parameters, LPCWSTR directory, INT show);
