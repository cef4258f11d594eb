# What every target of the project shares: language, warnings, sanitizers and fast builds.

set(CMAKE_CXX_STANDARD 17)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/lib)
set(CMAKE_INSTALL_RPATH $ORIGIN) # the libraries find each other
set(CMAKE_BUILD_WITH_INSTALL_RPATH ON)

# Our libraries call their own functions directly and list the places of their tables in short form.
# Else a program looks up 50,000 names when it starts.
string(APPEND CMAKE_SHARED_LINKER_FLAGS " -Wl,-Bsymbolic-functions,-z,pack-relative-relocs")

# They stay when a plug-in goes that brought them: window classes and the display call into them.
string(APPEND CMAKE_SHARED_LINKER_FLAGS " -Wl,-z,nodelete")

# Hosts of one minor version cannot use the libraries of another.
set(ZYLUI_SERIES ${PROJECT_VERSION_MAJOR}.${PROJECT_VERSION_MINOR})

if(NOT CMAKE_BUILD_TYPE AND NOT CMAKE_CONFIGURATION_TYPES)
    set(CMAKE_BUILD_TYPE Release)
endif()

add_library(zylui_options INTERFACE)
target_include_directories(zylui_options INTERFACE ${PROJECT_SOURCE_DIR})
# Clang also sees shadows where a lambda has to name a structured binding once more. GCC 16 warns of bounds in
# boost and the standard library that no call ever leaves; the sanitizers know of real ones.
target_compile_options(zylui_options INTERFACE
    -Wall -Wextra -Wshadow -Wnon-virtual-dtor -Woverloaded-virtual -Wsuggest-override -Wfloat-conversion
    "$<$<CXX_COMPILER_ID:Clang>:-Wno-potentially-evaluated-expression;-Wno-shadow>"
    $<$<CXX_COMPILER_ID:GNU>:-Wno-array-bounds>
    $<$<BOOL:${ZYLUI_STRICT}>:-Werror>)
if(ZYLUI_SANITIZE)
    # Tests look for faults in the libraries, not in themselves: they compile in half the time without
    # the checks for undefined behaviour.
    set(checks address$<$<NOT:$<BOOL:$<TARGET_PROPERTY:ZYLUI_TESTS>>>:$<COMMA>undefined>)
    target_compile_options(zylui_options INTERFACE
        -fsanitize=${checks} -fno-sanitize-recover=undefined
        -Wno-maybe-uninitialized) # the checks hide from GCC what it needs to know for this one
    target_link_options(zylui_options INTERFACE -fsanitize=address,undefined)
endif()

# The names of targets and functions begin with "zylui", since those of hosts stand beside them when
# they build us as a part of theirs.
function(zylui_publish target)
    set_target_properties(${target} PROPERTIES VERSION ${PROJECT_VERSION} SOVERSION ${ZYLUI_SERIES})
    if(NOT PROJECT_IS_TOP_LEVEL)
        set_target_properties(${target} PROPERTIES SYSTEM ON) # as when it is installed
    endif()
endfunction()

# zylui_add_part(name source...): what a library loads when it is first wanted (platform/base/parts.h)
function(zylui_add_part name)
    add_library(zylui_${name} MODULE ${ARGN})
    set_target_properties(zylui_${name} PROPERTIES OUTPUT_NAME ${name} UNITY_BUILD OFF
        LIBRARY_OUTPUT_DIRECTORY $<TARGET_FILE_DIR:zylui_platform>/zylui-${ZYLUI_SERIES}
        INSTALL_RPATH $ORIGIN/..)
    install(TARGETS zylui_${name} DESTINATION ${CMAKE_INSTALL_LIBDIR}/zylui-${ZYLUI_SERIES})
endfunction()

# Sources that are compiled together are neighbours, so that a new one disturbs its room alone.
function(zylui_compile_by_rooms target)
    set_target_properties(${target} PROPERTIES UNITY_BUILD_MODE GROUP)
    zylui_glob(folders *)
    foreach(folder IN LISTS folders)
        get_filename_component(room ${folder} NAME)
        zylui_glob(sources ${room}/*.cpp)
        set(count 0)
        foreach(source IN LISTS sources)
            math(EXPR part "${count} / 8")
            math(EXPR count "${count} + 1")
            set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${room}${part})
        endforeach()
    endforeach()
endfunction()
