# A host writes find_package(zylui), links zylui::zylui and may embed files.

include(CMakePackageConfigHelpers)

install(TARGETS zylui_platform zylui_core zylui EXPORT zyluiTargets)
install(EXPORT zyluiTargets NAMESPACE zylui:: DESTINATION ${CMAKE_INSTALL_LIBDIR}/cmake/zylui)
install(DIRECTORY core/include/zylcore include/zylui DESTINATION ${CMAKE_INSTALL_INCLUDEDIR})
install(FILES platform/platform.h DESTINATION ${CMAKE_INSTALL_INCLUDEDIR}/zylui/before/platform)
install(FILES README.md DESTINATION ${CMAKE_INSTALL_DOCDIR}) # with all that it names
install(DIRECTORY docs examples DESTINATION ${CMAKE_INSTALL_DOCDIR})
install(FILES tests/gallery/pages/Trees-light.png tests/gallery/pages/Meters-dark.png
    DESTINATION ${CMAKE_INSTALL_DOCDIR}/tests/gallery/pages)

configure_package_config_file(cmake/zyluiConfig.cmake.in zyluiConfig.cmake
    INSTALL_DESTINATION ${CMAKE_INSTALL_LIBDIR}/cmake/zylui)
write_basic_package_version_file(zyluiConfigVersion.cmake COMPATIBILITY SameMinorVersion)
install(FILES
    cmake/Embed.cmake
    cmake/EmbedFiles.cmake
    ${CMAKE_CURRENT_BINARY_DIR}/zyluiConfig.cmake
    ${CMAKE_CURRENT_BINARY_DIR}/zyluiConfigVersion.cmake
    DESTINATION ${CMAKE_INSTALL_LIBDIR}/cmake/zylui)
