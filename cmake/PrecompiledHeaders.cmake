# Most of the time that a file takes to compile goes into Qt's headers. They are compiled once for the program and once
# for the tests.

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

# Hands the headers to every target of a folder and of those below it. A target must see Qt's modules as they were seen
# when the headers were compiled.
function(zv_precompile_headers folder)
    get_directory_property(targets DIRECTORY ${folder} BUILDSYSTEM_TARGETS)
    list(REMOVE_ITEM targets programheaders testheaders)
    foreach(target ${targets})
        get_target_property(type ${target} TYPE)
        if(type MATCHES "UTILITY|INTERFACE")
            continue()
        endif()
        get_target_property(libraries ${target} LINK_LIBRARIES)
        if(Qt6::Test IN_LIST libraries)
            target_link_libraries(${target} PRIVATE Qt6::Widgets Qt6::Network)
            target_precompile_headers(${target} REUSE_FROM testheaders)
        else()
            target_link_libraries(${target} PRIVATE Qt6::Widgets)
            target_precompile_headers(${target} REUSE_FROM programheaders)
        endif()
    endforeach()

    get_directory_property(folders DIRECTORY ${folder} SUBDIRECTORIES)
    foreach(below ${folders})
        zv_precompile_headers(${below})
    endforeach()
endfunction()
