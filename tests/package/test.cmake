# Installs the library of BUILD into a folder there and builds the host beside this file with it.
set(folder ${BUILD}/package)
file(REMOVE_RECURSE ${folder})
foreach(step IN ITEMS
        "${CMAKE_COMMAND};--install;${BUILD};--prefix;${folder}/installed"
        "${CMAKE_COMMAND};-S;${CMAKE_CURRENT_LIST_DIR};-B;${folder}/host;-G;Ninja;-D;CMAKE_CXX_COMPILER=${CXX};-D;CMAKE_PREFIX_PATH=${folder}/installed"
        "${CMAKE_COMMAND};--build;${folder}/host"
        "${folder}/host/host")
    execute_process(COMMAND ${step} COMMAND_ERROR_IS_FATAL ANY)
endforeach()
