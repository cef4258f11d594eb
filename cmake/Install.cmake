# A host writes find_package(zylui), links zylui::zylui and may embed files.

include(CMakePackageConfigHelpers)

install(TARGETS platform zylcore zylui EXPORT zyluiTargets)
install(TARGETS ${PLATFORM_PARTS} zylcore_unicode DESTINATION ${CMAKE_INSTALL_LIBDIR})
install(EXPORT zyluiTargets NAMESPACE zylui:: DESTINATION ${CMAKE_INSTALL_LIBDIR}/cmake/zylui)

# What platform.h and the test desk include; the other headers of the layer are its own business.
foreach(header IN ITEMS
        platform.h
        accessibility/oleacc.h
        base/file_names.h
        base/guid.h
        base/translation.h
        base/types.h
        desktop/desktop.h
        desktop/settings.h
        dialogs/commdlg.h
        dialogs/icons.h
        dialogs/shell.h
        gdi/gdi.h
        gdiplus/classes.h
        gdiplus/gdiplus.h
        kernel/kernel.h
        ole/ole.h
        opengl/wgl.h
        testing/testdesk.h
        user/constants.h
        user/user.h)
    get_filename_component(folder platform/${header} DIRECTORY)
    install(FILES platform/${header} DESTINATION ${CMAKE_INSTALL_INCLUDEDIR}/${folder})
endforeach()
install(DIRECTORY core/include/zylcore include/zylui DESTINATION ${CMAKE_INSTALL_INCLUDEDIR})
install(FILES docs/archives.md DESTINATION ${CMAKE_INSTALL_DOCDIR})

configure_package_config_file(cmake/zyluiConfig.cmake.in zyluiConfig.cmake
    INSTALL_DESTINATION ${CMAKE_INSTALL_LIBDIR}/cmake/zylui)
write_basic_package_version_file(zyluiConfigVersion.cmake COMPATIBILITY SameMinorVersion)
install(FILES
    cmake/Embed.cmake
    cmake/EmbedFiles.cmake
    ${CMAKE_CURRENT_BINARY_DIR}/zyluiConfig.cmake
    ${CMAKE_CURRENT_BINARY_DIR}/zyluiConfigVersion.cmake
    DESTINATION ${CMAKE_INSTALL_LIBDIR}/cmake/zylui)
