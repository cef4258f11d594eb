# A host writes find_package(zylui) and links zylui::zylui.

include(CMakePackageConfigHelpers)

install(TARGETS platform zylcore zylui EXPORT zyluiTargets)
install(EXPORT zyluiTargets NAMESPACE zylui:: DESTINATION ${CMAKE_INSTALL_LIBDIR}/cmake/zylui)
install(DIRECTORY platform DESTINATION ${CMAKE_INSTALL_INCLUDEDIR}
    FILES_MATCHING PATTERN "*.h" PATTERN "*_internal.h" EXCLUDE PATTERN "testing" EXCLUDE)
install(DIRECTORY core/include/zylcore include/zylui DESTINATION ${CMAKE_INSTALL_INCLUDEDIR})

configure_package_config_file(cmake/zyluiConfig.cmake.in zyluiConfig.cmake
    INSTALL_DESTINATION ${CMAKE_INSTALL_LIBDIR}/cmake/zylui)
write_basic_package_version_file(zyluiConfigVersion.cmake COMPATIBILITY SameMinorVersion)
install(FILES
    ${CMAKE_CURRENT_BINARY_DIR}/zyluiConfig.cmake
    ${CMAKE_CURRENT_BINARY_DIR}/zyluiConfigVersion.cmake
    DESTINATION ${CMAKE_INSTALL_LIBDIR}/cmake/zylui)
