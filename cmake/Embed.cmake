# zylui_embed(target file...): the module of the target holds the files by name and type, as by a
# resource script on Windows, and an OS_ResourceManager of the module finds them. Call it once for a
# target, with all files.
function(zylui_embed target)
    set(script ${CMAKE_CURRENT_FUNCTION_LIST_DIR}/EmbedFiles.cmake)
    set(source ${CMAKE_CURRENT_BINARY_DIR}/${target}-embedded.cpp)
    set(list ${CMAKE_CURRENT_BINARY_DIR}/${target}-files.txt)
    set(files)
    foreach(file IN LISTS ARGN)
        cmake_path(ABSOLUTE_PATH file)
        list(APPEND files ${file})
    endforeach()
    string(REPLACE ";" "\n" names "${files}")
    file(GENERATE OUTPUT ${list} CONTENT "${names}")
    add_custom_command(OUTPUT ${source}
        COMMAND ${CMAKE_COMMAND} -D LIST=${list} -D SOURCE=${source} -P ${script}
        DEPENDS ${files} ${list} ${script}
        COMMENT "Embedding the resources of ${target}" VERBATIM)
    target_sources(${target} PRIVATE ${source})
endfunction()

# zylui_glob(variable pattern...): what is in this folder and fits, as file(GLOB) finds it. That would
# take brackets in the names of the folders above for parts of the pattern.
function(zylui_glob variable)
    string(REGEX REPLACE "([[*?])" "[\\1]" folder ${CMAKE_CURRENT_SOURCE_DIR})
    list(TRANSFORM ARGN PREPEND ${folder}/)
    file(GLOB found CONFIGURE_DEPENDS ${ARGN})
    set(${variable} ${found} PARENT_SCOPE)
endfunction()
