# Settings that every target of the project shares, and short forms for the kinds of target that we have.

add_library(project_options INTERFACE)
target_include_directories(project_options INTERFACE ${PROJECT_SOURCE_DIR}/src ${PROJECT_SOURCE_DIR})
target_compile_definitions(project_options INTERFACE QT_NO_CAST_TO_ASCII QT_NO_FOREACH)
target_compile_options(project_options INTERFACE
    -Wall -Wextra $<$<BOOL:${CLASSROOM_STRICT}>:-Werror> $<$<CXX_COMPILER_ID:GNU>:-Wshadow=local> -Wnon-virtual-dtor -Wno-missing-field-initializers)
find_program(LLD ld.lld)
if(LLD)
    target_link_options(project_options INTERFACE -fuse-ld=lld)   # links in a fraction of the time
endif()
if(CLASSROOM_SANITIZE)
    # Without the second option undefined behaviour is only written down, and no test fails.
    target_compile_options(project_options INTERFACE
        -fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
    target_link_options(project_options INTERFACE -fsanitize=address,undefined)
endif()
if(CLASSROOM_FUZZ)
    target_compile_options(project_options INTERFACE -fsanitize=fuzzer-no-link)
endif()

# Qt's and the standard library's common headers, read once for all targets: a build takes a third of the time.
file(GENERATE OUTPUT ${CMAKE_BINARY_DIR}/common.cpp CONTENT "")
add_library(common_headers OBJECT ${CMAKE_BINARY_DIR}/common.cpp)
set_target_properties(common_headers PROPERTIES AUTOMOC OFF)
target_link_libraries(common_headers PRIVATE project_options Qt6::Core)
target_precompile_headers(common_headers PRIVATE
    <QAbstractListModel> <QDateTime> <QHash> <QList> <QObject> <QPointer> <QString> <QStringList> <QUrl>
    <algorithm> <chrono> <functional> <map> <memory> <optional> <variant> <vector>)
function(use_common_headers name)
    target_precompile_headers(${name} REUSE_FROM common_headers)
endfunction()

# classroom_library(name SOURCES a.cpp b.h … LINK other libraries)
# A folder of src/ as a static library. Includes are written from src/: "base/scheduler.h".
function(classroom_library name)
    cmake_parse_arguments(ARG "" "" "SOURCES;LINK" ${ARGN})
    qt_add_library(${name} STATIC ${ARG_SOURCES})
    target_link_libraries(${name} PUBLIC project_options ${ARG_LINK})
    use_common_headers(${name})
endfunction()

# classroom_qml(name URI Classroom.Something QML a.qml … [SINGLETONS Theme.qml] [RESOURCES x.svg …] [IMPORTS …])
# Puts the views of a folder into the QML module of its library. Whoever shows them links ${name}plugin too.
function(classroom_qml name)
    cmake_parse_arguments(ARG "" "URI" "QML;SINGLETONS;RESOURCES;IMPORTS" ${ARGN})
    foreach(file IN LISTS ARG_SINGLETONS)
        set_source_files_properties(${file} PROPERTIES QT_QML_SINGLETON_TYPE TRUE)
    endforeach()
    # Compiled views start faster and build slower: only what people run has them.
    set(cachegen "")
    if(CMAKE_BUILD_TYPE STREQUAL Debug OR CLASSROOM_FUZZ)
        set(cachegen NO_CACHEGEN)
    endif()
    qt_add_qml_module(${name} URI ${ARG_URI} VERSION 1.0 ${cachegen} RESOURCE_PREFIX /
        QML_FILES ${ARG_QML} ${ARG_SINGLETONS} RESOURCES ${ARG_RESOURCES} IMPORTS ${ARG_IMPORTS})
    # The compiled views are Qt's writing and don't keep to our warnings.
    get_target_property(sources ${name} SOURCES)
    list(FILTER sources INCLUDE REGEX "/qmlcache/")
    if(sources)
        set_source_files_properties(${sources} PROPERTIES COMPILE_OPTIONS -w)
    endif()
    # moc's registration file includes the headers by their bare names.
    target_include_directories(${name} PRIVATE ${CMAKE_CURRENT_SOURCE_DIR})
    set_property(GLOBAL APPEND PROPERTY CLASSROOM_QML_PLUGINS ${name}plugin)
endfunction()

# classroom_test(name SOURCES a_test.cpp … LINK libraries [LABELS …] [TIMEOUT s])
# One executable of GoogleTest cases, one entry in ctest. Runs without a display.
function(classroom_test name)
    cmake_parse_arguments(ARG "" "TIMEOUT" "SOURCES;LINK;LABELS" ${ARGN})
    add_executable(${name} ${ARG_SOURCES})
    target_link_libraries(${name} PRIVATE project_options testsupport ${ARG_LINK})
    use_common_headers(${name})
    add_test(NAME ${name} COMMAND ${name})
    if(NOT ARG_TIMEOUT)
        set(ARG_TIMEOUT 300) # some tell whole lessons, on machines that have more to do
    endif()
    set_tests_properties(${name} PROPERTIES TIMEOUT ${ARG_TIMEOUT} LABELS "${ARG_LABELS}"
        ENVIRONMENT "QT_QPA_PLATFORM=offscreen;QT_QUICK_BACKEND=software;ASAN_OPTIONS=detect_leaks=0")
endfunction()

# classroom_view_test(name LINK libraries with views)
# Runs the tst_*.qml files of this folder. They import the modules of the named libraries.
function(classroom_view_test name)
    cmake_parse_arguments(ARG "" "" "LINK" ${ARGN})
    add_executable(${name} ${PROJECT_SOURCE_DIR}/tests/support/viewtests.cpp)
    list(TRANSFORM ARG_LINK APPEND plugin OUTPUT_VARIABLE plugins)
    target_link_libraries(${name} PRIVATE project_options Qt6::QuickTest skins skinsplugin ${ARG_LINK} ${plugins})
    add_test(NAME ${name} COMMAND ${name} -input ${CMAKE_CURRENT_SOURCE_DIR})
    set_tests_properties(${name} PROPERTIES TIMEOUT 120
        ENVIRONMENT "QT_QPA_PLATFORM=offscreen;QT_QUICK_BACKEND=software;ASAN_OPTIONS=detect_leaks=0")
endfunction()

# classroom_benchmark(name SOURCES … LINK …): a program around Google Benchmark; `ctest` does not run it.
function(classroom_benchmark name)
    cmake_parse_arguments(ARG "" "" "SOURCES;LINK" ${ARGN})
    add_executable(${name} ${ARG_SOURCES})
    target_link_libraries(${name} PRIVATE project_options benchmark::benchmark ${ARG_LINK})
endfunction()

# classroom_fuzz(name SOURCES … LINK … CORPUS dir)
# With the preset `fuzz` a libFuzzer program; otherwise the same function run over its saved corpus by ctest.
function(classroom_fuzz name)
    cmake_parse_arguments(ARG "" "CORPUS" "SOURCES;LINK" ${ARGN})
    if(CLASSROOM_FUZZ)
        add_executable(${name} ${ARG_SOURCES})
        target_link_options(${name} PRIVATE -fsanitize=fuzzer)
        set(found ${CMAKE_BINARY_DIR}/found/${name})
        file(MAKE_DIRECTORY ${found})
        add_test(NAME ${name} COMMAND ${name} -max_total_time=${CLASSROOM_FUZZ_SECONDS} -artifact_prefix=${found}-
            ${found} ${CMAKE_CURRENT_SOURCE_DIR}/${ARG_CORPUS})
        math(EXPR timeout "${CLASSROOM_FUZZ_SECONDS} + 120")
    else()
        add_executable(${name} ${ARG_SOURCES} ${PROJECT_SOURCE_DIR}/fuzz/replay.cpp)
        add_test(NAME ${name} COMMAND ${name} ${CMAKE_CURRENT_SOURCE_DIR}/${ARG_CORPUS})
        set(timeout 60)
    endif()
    # The font libraries never give back what they hold.
    set_tests_properties(${name} PROPERTIES TIMEOUT ${timeout}
        ENVIRONMENT "QT_QPA_PLATFORM=offscreen;ASAN_OPTIONS=detect_leaks=0")
    target_link_libraries(${name} PRIVATE project_options ${ARG_LINK})
    add_dependencies(fuzzers ${name})
endfunction()

# Adds subfolders, in the order of the layers.
function(add_layers)
    foreach(layer IN LISTS ARGN)
        add_subdirectory(${layer})
    endforeach()
endfunction()
