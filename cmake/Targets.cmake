# What every target of the project shares: language, warnings, sanitizers and fast builds.

set(CMAKE_CXX_STANDARD 17)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/lib)
set(CMAKE_INSTALL_RPATH $ORIGIN) # the installed libraries find each other

if(NOT CMAKE_BUILD_TYPE AND NOT CMAKE_CONFIGURATION_TYPES)
    set(CMAKE_BUILD_TYPE Release)
endif()

# ccache answers for unchanged sources; without it, precompiled headers save most of the time.
# The two do not go together: a rebuilt header file would miss every stored result.
find_program(ZYLUI_CCACHE ccache)
if(ZYLUI_CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER ${ZYLUI_CCACHE})
endif()

add_library(zylui_options INTERFACE)
target_compile_options(zylui_options INTERFACE
    -Wall -Wextra -Wshadow -Wnon-virtual-dtor -Woverloaded-virtual -Wsuggest-override
    -Wfloat-conversion $<$<BOOL:${ZYLUI_STRICT}>:-Werror>)
if(ZYLUI_SANITIZE)
    # Tests look for faults in the libraries, not in themselves: they compile in half the time without
    # the checks for undefined behaviour.
    set(checks address$<$<NOT:$<BOOL:$<TARGET_PROPERTY:ZYLUI_TESTS>>>:$<COMMA>undefined>)
    target_compile_options(zylui_options INTERFACE
        -fsanitize=${checks} -fno-sanitize-recover=undefined)
    target_link_options(zylui_options INTERFACE -fsanitize=address,undefined)
endif()

# zylui_precompile(target ...): target_precompile_headers, where it helps.
function(zylui_precompile target)
    if(NOT ZYLUI_CCACHE)
        target_precompile_headers(${target} ${ARGN})
    endif()
endfunction()
