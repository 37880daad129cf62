# What every target of this project has in common.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_CXX_VISIBILITY_PRESET hidden)
set(CMAKE_VISIBILITY_INLINES_HIDDEN ON)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_AUTOMOC ON)
set(CMAKE_AUTOUIC ON)

# The program finds its libraries, databases and text files beside itself.
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)
set(CMAKE_BUILD_RPATH_USE_ORIGIN ON)

find_program(CCACHE ccache)
if(CCACHE AND NOT CMAKE_CXX_COMPILER_LAUNCHER)
    # Without these two words ccache passes by every file that uses a precompiled header.
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

find_package(Qt6 6.4 REQUIRED COMPONENTS Core Gui Widgets Network PrintSupport SerialPort Test)

# Records are made with the fields that matter ({.sCard = code}); the others have start values.
add_compile_options(-Wall -Wextra -Wpedantic -Wshadow -Wnon-virtual-dtor -Woverloaded-virtual
                    -Wno-missing-field-initializers)
add_compile_definitions(QT_NO_CAST_FROM_ASCII QT_NO_CAST_TO_ASCII QT_NO_KEYWORDS QT_NO_FOREACH
                        QT_DISABLE_DEPRECATED_BEFORE=0x060400)
include_directories(${PROJECT_SOURCE_DIR})

option(ZARVELLO_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)
if(ZARVELLO_SANITIZE)
    add_compile_options(-fsanitize=address,undefined -fno-omit-frame-pointer -fno-sanitize-recover=undefined)
    add_link_options(-fsanitize=address,undefined)
endif()

set(ZV_LEAK_CHECK LSAN_OPTIONS=suppressions=${PROJECT_SOURCE_DIR}/tests/leaks.supp:print_suppressions=0)

# zv_test(NAME SOURCES... LIBRARIES... [RUNS...]): one test program that runs without a screen. Each of the RUNS is an
# argument, and a test of its own.
function(zv_test name)
    cmake_parse_arguments(test "" "" "SOURCES;LIBRARIES;RUNS" ${ARGN})
    add_executable(${name} ${test_SOURCES})
    target_link_libraries(${name} PRIVATE ${test_LIBRARIES} testanswers Qt6::Test)
    set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/tests)
    if(NOT test_RUNS)
        add_test(NAME ${name} COMMAND ${name})
        set(tests ${name})
    endif()
    foreach(run IN LISTS test_RUNS)
        add_test(NAME ${name}_${run} COMMAND ${name} ${run})
        list(APPEND tests ${name}_${run})
    endforeach()
    set_tests_properties(${tests} PROPERTIES
        ENVIRONMENT "QT_QPA_PLATFORM=offscreen;QTEST_DISABLE_STACK_DUMP=1;${ZV_LEAK_CHECK}"
        TIMEOUT 300)
endfunction()

include(GenerateExportHeader)

# zv_shared_library(NAME SOURCES...): what others use of it carries the mark FOLDER_EXPORT from "FOLDER/export.h";
# everything else stays hidden.
function(zv_shared_library name)
    cmake_path(GET CMAKE_CURRENT_SOURCE_DIR FILENAME folder)
    string(TOUPPER ${folder}_EXPORT mark)
    add_library(${name} SHARED ${ARGN})
    generate_export_header(${name} EXPORT_MACRO_NAME ${mark}
        EXPORT_FILE_NAME ${PROJECT_BINARY_DIR}/generated/${folder}/export.h)
    target_include_directories(${name} PUBLIC ${PROJECT_BINARY_DIR}/generated)
endfunction()

# zv_component_library(NAME SOURCES...): a shared library of classes that others create by identifier.
function(zv_component_library name)
    zv_shared_library(${name} ${ARGN})
    target_link_libraries(${name} PUBLIC platform)
endfunction()
