# Writes SOURCE: the files of LIST as byte arrays, and the table by which their module finds them.
file(STRINGS ${LIST} files ENCODING UTF-8)
list(SORT files)

set(arrays)
set(rows)
set(number 0)
foreach(file IN LISTS files)
    file(SIZE ${file} size)
    file(READ ${file} bytes HEX)
    string(REGEX REPLACE "(..)" "0x\\1," bytes "${bytes}")
    get_filename_component(name ${file} NAME_WLE)
    get_filename_component(type ${file} LAST_EXT)
    string(REPLACE "." "" type "${type}")
    string(REPLACE "@" "_AT_" name ${name}) # whoever looks for it does the same
    string(TOUPPER ${name} name)
    string(TOUPPER "${type}" type)
    string(APPEND arrays "unsigned char const file${number}[] = {${bytes}};\n")
    string(APPEND rows "    {L\"${name}\", L\"${type}\", file${number}, ${size}},\n")
    math(EXPR number "${number} + 1")
endforeach()

file(WRITE ${SOURCE} "// Written by the build.
#include \"zylcore/system/Module.h\"
#include \"zylui/platform/platform.h\"

namespace {

${arrays}
zylcore::utility::ModuleBinary const table[] = {
${rows}};

HMODULE GetModule()
{
    HMODULE module = nullptr;
    GetModuleHandleExW(
        GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS | GET_MODULE_HANDLE_EX_FLAG_UNCHANGED_REFCOUNT,
        reinterpret_cast<LPCWSTR>(&table), &module);
    return module;
}

zylcore::utility::ModuleBinaries const registered(GetModule(), table, ${number});

} // namespace
")
