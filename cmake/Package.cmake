# `cpack` in the build folder makes a package for Debian, which brings along all that the program opens.

set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_NAME classroom)
set(CLASSROOM_MAINTAINER "Classroom <root@localhost>" CACHE STRING "Who answers for the package: name <address>")
set(CPACK_PACKAGE_CONTACT ${CLASSROOM_MAINTAINER})
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "Joins live online classes, and plays past ones")
set(CPACK_STRIP_FILES ON)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_PROJECT_CONFIG_FILE ${CMAKE_BINARY_DIR}/revision.cmake) # what the newest build has written
set(CPACK_PRE_BUILD_SCRIPTS ${PROJECT_SOURCE_DIR}/cmake/Folders.cmake)
set(CPACK_DEBIAN_PACKAGE_SECTION education)
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON) # the libraries that it is linked with
set(needs ${PROJECT_SOURCE_DIR}/scripts/packages-to-run)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${needs})
execute_process(COMMAND ${needs} OUTPUT_VARIABLE needs OUTPUT_STRIP_TRAILING_WHITESPACE COMMAND_ERROR_IS_FATAL ANY)
string(REPLACE "\n" ", " CPACK_DEBIAN_PACKAGE_DEPENDS "${needs}")
set(CMAKE_SKIP_INSTALL_ALL_DEPENDENCY ON) # the program alone is installed, not the tests
include(CPack)
