#include "zylui/platform/kernel/kernel.h"

#include <cwchar>
#include <dlfcn.h>
#include <link.h>
#include <sys/auxv.h>

HMODULE LoadLibraryW(LPCWSTR name)
{
    auto* const library =
        std::wcscmp(name, L"opengl32.dll") ? nullptr : dlopen("libGL.so.1", RTLD_LAZY);
    link_map const* map = nullptr;
    if (!library || dlinfo(library, RTLD_DI_LINKMAP, &map) != 0)
        return nullptr;
    return reinterpret_cast<HMODULE>(map->l_addr);
}

HMODULE GetModuleHandleW(LPCWSTR name)
{
    HMODULE module = nullptr;
    if (!name)
        GetModuleHandleExW(GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS,
            reinterpret_cast<LPCWSTR>(getauxval(AT_ENTRY)), &module);
    else if (!std::wcscmp(name, L"shell32.dll")) // This library stands for it.
        GetModuleHandleExW(GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS,
            reinterpret_cast<LPCWSTR>(&GetModuleHandleW), &module);
    return module;
}

BOOL GetModuleHandleExW(DWORD, LPCWSTR address, HMODULE* module)
{
    dl_find_object library; // dladdr() would go through all names of the library
    if (_dl_find_object(const_cast<wchar_t*>(address), &library) != 0)
        return FALSE;
    *module = static_cast<HMODULE>(library.dlfo_map_start);
    return TRUE;
}

FARPROC GetProcAddress(HMODULE module, LPCSTR name)
{
    Dl_info info;
    link_map* map;
    if (!dladdr1(module, &info, reinterpret_cast<void**>(&map), RTLD_DL_LINKMAP))
        return nullptr;
    auto* const library = dlopen(map->l_name, RTLD_LAZY | RTLD_NOLOAD);
    if (!library)
        return nullptr;
    auto* const function = dlsym(library, name);
    dlclose(library);
    // The search goes on in the libraries that the module needs; theirs do not count.
    bool const isOwn = function && dladdr(function, &info) && info.dli_fbase == module;
    return isOwn ? reinterpret_cast<FARPROC>(function) : nullptr;
}
