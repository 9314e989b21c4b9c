# folder() turns a folder of Source into a library, with its tests and measurements beside it.

include(GoogleTest)
find_package(GTest REQUIRED)
add_custom_target(Benchmarks)

# CheckIncludes stops a build that includes upward: see Tools/CheckIncludes.sh.
function(check_includes target path sources)
    get_property(allowed GLOBAL PROPERTY REACH_${path})
    set(stamp ${CMAKE_BINARY_DIR}/Includes/${target}.stamp)
    add_custom_command(OUTPUT ${stamp} DEPENDS ${sources} ${CMAKE_SOURCE_DIR}/Tools/CheckIncludes.sh
        COMMAND ${CMAKE_SOURCE_DIR}/Tools/CheckIncludes.sh ${stamp} ${path} ${allowed}
        WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}/Source VERBATIM COMMENT "Checking the includes of ${path}")
    add_custom_target(${target}.Includes DEPENDS ${stamp})
    add_dependencies(${target} ${target}.Includes)
endfunction()

function(folder path)
    cmake_parse_arguments(arg "" "" "USES;LINKS;TEST_LINKS;BENCH_LINKS" ${ARGN})
    string(REPLACE / . target ${path})

    set(reach ${path})
    foreach(used ${arg_USES})
        get_property(below GLOBAL PROPERTY REACH_${used})
        list(APPEND reach ${below})
    endforeach()
    list(REMOVE_DUPLICATES reach)
    set_property(GLOBAL PROPERTY REACH_${path} ${reach})

    set(root ${CMAKE_SOURCE_DIR}/Source/${path})
    if(path STREQUAL Sandbox)
        set(root ${CMAKE_SOURCE_DIR}/Sandbox)
    endif()
    string(REPLACE / . uses "${arg_USES}")
    file(GLOB sources CONFIGURE_DEPENDS ${root}/*.cpp)
    file(GLOB headers CONFIGURE_DEPENDS ${root}/*.h)
    if(sources)
        add_library(${target} STATIC ${sources})
        target_include_directories(${target} PUBLIC ${CMAKE_SOURCE_DIR}/Source ${CMAKE_SOURCE_DIR})
        target_link_libraries(${target} PUBLIC ${uses} PRIVATE ${arg_LINKS})
        check_includes(${target} ${path} "${sources};${headers}")
    else()
        add_library(${target} INTERFACE)
        target_include_directories(${target} INTERFACE ${CMAKE_SOURCE_DIR}/Source ${CMAKE_SOURCE_DIR})
        target_link_libraries(${target} INTERFACE ${uses})
    endif()

    file(GLOB tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Tests/${path}/*.cpp)
    if(tests)
        add_executable(${target}.Tests ${tests})
        target_link_libraries(${target}.Tests ${target} ${arg_TEST_LINKS} GTest::gtest_main)
        gtest_discover_tests(${target}.Tests TEST_PREFIX ${path}/ DISCOVERY_MODE PRE_TEST
            WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} PROPERTIES TIMEOUT 300)
    endif()

    file(GLOB benches CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Benchmarks/${path}/*.cpp)
    if(benches)
        add_executable(${target}.Bench EXCLUDE_FROM_ALL ${benches})
        target_link_libraries(${target}.Bench ${target} ${arg_BENCH_LINKS})
        add_dependencies(Benchmarks ${target}.Bench)
    endif()
endfunction()

# program(NAME FOLDER USES ...) is an executable from a folder of Source, or of the project's root.
function(program name path)
    cmake_parse_arguments(arg "" "" "USES" ${ARGN})
    string(REPLACE / . uses "${arg_USES}")
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Source/${path}/*.cpp ${CMAKE_SOURCE_DIR}/${path}/*.cpp)
    if(sources)
        add_executable(${name} ${sources})
        target_link_libraries(${name} ${uses})
    endif()
endfunction()
