# Most of the time that a file takes to compile goes into Qt's headers. They are compiled once for the program and once
# for the tests, and the files of a folder are compiled as one, so that they share the templates they use. So a name
# that is private to a file must still be the only one of its kind in its folder.

option(ZARVELLO_JOIN_FILES "Compile the files of a folder as one" ON)

set(common_headers
    <algorithm> <array> <cmath> <functional> <memory> <numeric> <optional> <ranges> <span> <string> <vector>
    <QDateTime> <QDir> <QFile> <QHash> <QList> <QMap> <QPointer> <QRegularExpression> <QSet> <QTimer> <QVariant>
    <QApplication> <QCheckBox> <QComboBox> <QGridLayout> <QGroupBox> <QHeaderView> <QKeyEvent> <QLabel> <QLineEdit>
    <QListWidget> <QMainWindow> <QMenuBar> <QPushButton> <QRadioButton> <QStatusBar> <QTableWidget> <QVBoxLayout>)

# Qt Test would define the folders of each test, for a macro that we don't use, and no two could share their headers.
get_target_property(definitions Qt6::Test INTERFACE_COMPILE_DEFINITIONS)
list(FILTER definitions EXCLUDE REGEX QT_TESTCASE_)
set_target_properties(Qt6::Test PROPERTIES INTERFACE_COMPILE_DEFINITIONS "${definitions}")

file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/generated/empty.cpp CONTENT "")

function(header_set name library)
    add_library(${name} OBJECT EXCLUDE_FROM_ALL ${PROJECT_BINARY_DIR}/generated/empty.cpp)
    set_target_properties(${name} PROPERTIES AUTOMOC OFF AUTOUIC OFF)
    target_link_libraries(${name} PRIVATE Qt6::Widgets ${library})
    target_precompile_headers(${name} PRIVATE ${common_headers} ${ARGN})
endfunction()

header_set(programheaders "")
header_set(testheaders "Qt6::Test;Qt6::Network" <QSignalSpy> <QTemporaryDir> <QTest>)

# A test's own code runs once: optimising it would take longer than running it.
set(test_options -O0)
target_compile_options(testheaders PRIVATE ${test_options})

function(join_files_by_folder target)
    get_target_property(sources ${target} SOURCES)
    get_target_property(base ${target} SOURCE_DIR)
    list(FILTER sources INCLUDE REGEX "\\.cpp$")
    foreach(source ${sources})
        cmake_path(ABSOLUTE_PATH source BASE_DIRECTORY ${base})
        cmake_path(GET source PARENT_PATH folder)
        cmake_path(GET folder FILENAME group)
        set_source_files_properties(${source} TARGET_DIRECTORY ${target} PROPERTIES UNITY_GROUP ${group})
    endforeach()
    set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
endfunction()

# The file that collects a target's moc output is mostly empty, and loading the headers for it would take seconds.
function(compile_mocs_alone target)
    get_target_property(folder ${target} BINARY_DIR)
    set_source_files_properties(${folder}/${target}_autogen/mocs_compilation.cpp TARGET_DIRECTORY ${target}
        PROPERTIES SKIP_PRECOMPILE_HEADERS ON)
endfunction()

# A target must see Qt's modules as they were seen when the headers were compiled.
function(build_quickly target)
    compile_mocs_alone(${target})
    get_target_property(libraries ${target} LINK_LIBRARIES)
    if(Qt6::Test IN_LIST libraries)
        target_link_libraries(${target} PRIVATE Qt6::Widgets Qt6::Network)
        target_compile_options(${target} PRIVATE ${test_options})
        target_precompile_headers(${target} REUSE_FROM testheaders)
        return()
    endif()
    target_link_libraries(${target} PRIVATE Qt6::Widgets)
    target_precompile_headers(${target} REUSE_FROM programheaders)
    if(ZARVELLO_JOIN_FILES)
        join_files_by_folder(${target})
    endif()
endfunction()

# Does all this for the targets of a folder and of those below it.
function(zv_build_quickly folder)
    get_directory_property(targets DIRECTORY ${folder} BUILDSYSTEM_TARGETS)
    list(REMOVE_ITEM targets programheaders testheaders)
    foreach(target ${targets})
        get_target_property(type ${target} TYPE)
        if(NOT type MATCHES "UTILITY|INTERFACE")
            build_quickly(${target})
        endif()
    endforeach()

    get_directory_property(folders DIRECTORY ${folder} SUBDIRECTORIES)
    foreach(below ${folders})
        zv_build_quickly(${below})
    endforeach()
endfunction()
