# Hosts build and run with the library of BUILD: installed and moved, as a program and as plug-ins, and
# with the sources as a part of their own project.

# CMake finds nothing that is installed in a folder with brackets in its name, as the build's may have.
execute_process(COMMAND mktemp -d OUTPUT_VARIABLE folder OUTPUT_STRIP_TRAILING_WHITESPACE)
function(run)
    execute_process(COMMAND ${ARGN} COMMAND_ERROR_IS_FATAL ANY)
endfunction()
function(configure build)
    run(${CMAKE_COMMAND} -S ${CMAKE_CURRENT_LIST_DIR} -B ${folder}/${build} -G Ninja
        -D CMAKE_CXX_COMPILER=${CXX} ${ARGN})
endfunction()

run(${CMAKE_COMMAND} --install ${BUILD} --prefix ${folder}/installed)
file(RENAME ${folder}/installed ${folder}/moved)
configure(host -D CMAKE_PREFIX_PATH=${folder}/moved)
run(${CMAKE_COMMAND} --build ${folder}/host)
run(${folder}/host/program)
set(plugins ${folder}/host/libplugin.so ${folder}/host/libanother_plugin.so)
run(${folder}/host/opener ${plugins} ${plugins})

# The program from which newcomers copy
run(${CMAKE_COMMAND} -S ${folder}/moved/share/doc/zylui/examples -B ${folder}/examples -G Ninja
    -D CMAKE_CXX_COMPILER=${CXX} -D CMAKE_PREFIX_PATH=${folder}/moved)
run(${CMAKE_COMMAND} --build ${folder}/examples --target shotlist)

# Found by a name that holds no longer when the program has gone to another folder.
file(RENAME ${folder}/moved ${folder}/again)
run(${CMAKE_COMMAND} -E chdir ${folder}/again
    ${CMAKE_COMMAND} -E env LD_LIBRARY_PATH=lib ${folder}/host/program)

# Building it would take as long as the library does.
configure(part -D ZYLUI_SOURCE=${CMAKE_CURRENT_LIST_DIR}/../..)
file(REMOVE_RECURSE ${folder})
