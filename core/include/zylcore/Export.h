#pragma once

#if defined(_WIN32) && defined(ZYLCORE_BUILD)
#define ZYLCORE_API __declspec(dllexport)
#elif defined(_WIN32)
#define ZYLCORE_API __declspec(dllimport)
#else
#define ZYLCORE_API __attribute__((visibility("default")))
#endif
