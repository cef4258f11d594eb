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

if(NOT CMAKE_BUILD_TYPE AND NOT CMAKE_CONFIGURATION_TYPES)
    set(CMAKE_BUILD_TYPE Release)
endif()

add_library(zylui_options INTERFACE)
target_compile_options(zylui_options INTERFACE
    -Wall -Wextra -Wshadow -Wnon-virtual-dtor -Woverloaded-virtual -Wsuggest-override
    -Wfloat-conversion $<$<CXX_COMPILER_ID:Clang>:-Wno-potentially-evaluated-expression>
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

# Sources that are compiled together are neighbours, so that a new one disturbs its room alone.
function(compile_by_rooms target)
    set_target_properties(${target} PROPERTIES UNITY_BUILD_MODE GROUP)
    file(GLOB rooms LIST_DIRECTORIES true CONFIGURE_DEPENDS *)
    foreach(room IN LISTS rooms)
        file(GLOB sources CONFIGURE_DEPENDS ${room}/*.cpp)
        set(count 0)
        foreach(source IN LISTS sources)
            math(EXPR part "${count} / 8")
            math(EXPR count "${count} + 1")
            get_filename_component(name ${room} NAME)
            set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${name}${part})
        endforeach()
    endforeach()
endfunction()
