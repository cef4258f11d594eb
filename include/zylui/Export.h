#pragma once

#if defined(_WIN32) && defined(ZYLUI_BUILD)
#define ZYLUI_API __declspec(dllexport)
#elif defined(_WIN32)
#define ZYLUI_API __declspec(dllimport)
#else
#define ZYLUI_API __attribute__((visibility("default")))
#endif
