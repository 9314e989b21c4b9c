# folder() turns a folder of Source into a library, with its tests, measurements and fuzz targets beside it.

include(GoogleTest)
find_package(GTest QUIET)
if(NOT GTest_FOUND)
    # A player's machine builds no tests.
    add_library(GTest::gtest INTERFACE IMPORTED)
endif()
add_custom_target(Benchmarks)
set(GENERATED ${CMAKE_BINARY_DIR}/Generated)
include_directories(${CMAKE_SOURCE_DIR}/Source ${CMAKE_SOURCE_DIR} ${GENERATED})
if(TESSARINE_SANITIZE OR TESSARINE_THREADS)
    set(KNOWN_LEAKS ${CMAKE_SOURCE_DIR}/Tools/KnownLeaks.cpp)
endif()
add_library(TestMain OBJECT ${CMAKE_SOURCE_DIR}/Tests/Main.cpp ${KNOWN_LEAKS})
target_link_libraries(TestMain PUBLIC GTest::gtest)

# Most of a compiler's time would go into reading the same headers again: these are precompiled once, one set for
# the client and one for tests. Files still include what they use.
set(COMMON_HEADERS algorithm array atomic bit chrono cmath cstring deque functional limits map memory mutex numeric
    optional span string string_view unordered_map variant vector Base/Rtl/Array.h Base/Rtl/Coord.h
    Base/Rtl/Handle.h Base/Rtl/Log.h Base/Rtl/Result.h)
function(precompiled target)
    list(TRANSFORM ARGN REPLACE "(.+)" "<\\1>")
    add_library(${target} OBJECT ${CMAKE_SOURCE_DIR}/Tools/Precompiled.cpp)
    target_precompile_headers(${target} PRIVATE ${ARGN})
    # It names its headers by their full path, so one that ccache took from another checkout would hide changes.
    set_target_properties(${target} PROPERTIES CXX_COMPILER_LAUNCHER "")
    # No two precompiled files are alike, so ccache is told to look at this list and the headers themselves.
    file(CONFIGURE OUTPUT CMakeFiles/${target}.dir/cmake_pch.hxx.gch.sum CONTENT "${ARGN}")
endfunction()
precompiled(Precompiled ${COMMON_HEADERS})
precompiled(Precompiled.Tests ${COMMON_HEADERS} gtest/gtest.h)
target_link_libraries(Precompiled.Tests GTest::gtest)

# CheckIncludes stops a build that includes upward: see Tools/CheckIncludes.sh.
function(check_includes target path sources)
    get_property(allowed GLOBAL PROPERTY REACH_${path})
    list(JOIN ARGN , subfolders)
    set(stamp ${CMAKE_BINARY_DIR}/Includes/${target}.stamp)
    add_custom_command(OUTPUT ${stamp} DEPENDS ${sources} ${CMAKE_SOURCE_DIR}/Tools/CheckIncludes.sh
        COMMAND env SUBFOLDERS=${subfolders} ${CMAKE_SOURCE_DIR}/Tools/CheckIncludes.sh ${stamp} ${path} ${allowed}
        WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}/Source VERBATIM COMMENT "Checking the includes of ${path}")
    add_custom_target(${target}.Includes DEPENDS ${stamp})
    add_dependencies(${target} ${target}.Includes Assets)
endfunction()

# The tests beside a folder, as one program that links the given libraries.
function(folder_tests path)
    file(GLOB tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Tests/${path}/*.cpp)
    if(tests)
        string(REPLACE / . target ${path})
        add_executable(${target}.Tests ${tests})
        target_link_libraries(${target}.Tests ${ARGN} TestMain)
        target_precompile_headers(${target}.Tests REUSE_FROM Precompiled.Tests)
        gtest_discover_tests(${target}.Tests TEST_PREFIX ${path}/ DISCOVERY_MODE PRE_TEST NO_PRETTY_VALUES
            WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} PROPERTIES TIMEOUT 300)
    endif()
endfunction()

# SUBFOLDERS go into the same library: for the parts of one module that call each other.
function(folder path)
    cmake_parse_arguments(arg "" "" "SUBFOLDERS;USES;LINKS;TEST_LINKS;BENCH_LINKS" ${ARGN})
    string(REPLACE / . target ${path})

    list(TRANSFORM arg_SUBFOLDERS PREPEND ${path}/ OUTPUT_VARIABLE parts)
    set(reach ${path} ${parts})
    foreach(used ${arg_USES})
        get_property(below GLOBAL PROPERTY REACH_${used})
        list(APPEND reach ${below})
    endforeach()
    list(REMOVE_DUPLICATES reach)
    set_property(GLOBAL PROPERTY REACH_${path} ${reach})

    set(root ${CMAKE_SOURCE_DIR}/Source/${path})
    if(path MATCHES "^(Sandbox|Tests|Tools)")
        set(root ${CMAKE_SOURCE_DIR}/${path})
    endif()
    string(REPLACE / . uses "${arg_USES}")
    file(GLOB sources CONFIGURE_DEPENDS ${root}/*.cpp)
    file(GLOB headers CONFIGURE_DEPENDS ${root}/*.h ${root}/*Assets.txt)
    foreach(subfolder ${arg_SUBFOLDERS})
        file(GLOB more CONFIGURE_DEPENDS ${root}/${subfolder}/*.cpp ${root}/${subfolder}/*.h)
        list(APPEND sources ${more})
    endforeach()
    if(sources)
        add_library(${target} STATIC ${sources})
        target_precompile_headers(${target} REUSE_FROM Precompiled)
        target_link_libraries(${target} PUBLIC ${uses} PRIVATE ${arg_LINKS})
    else()
        add_library(${target} INTERFACE)
        target_link_libraries(${target} INTERFACE ${uses})
    endif()
    check_includes(${target} ${path} "${sources};${headers}" ${arg_SUBFOLDERS})

    folder_tests(${path} ${target} ${arg_TEST_LINKS})

    file(GLOB benches CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Benchmarks/${path}/*.cpp)
    if(benches)
        add_custom_target(${target}.Bench)
        add_dependencies(Benchmarks ${target}.Bench)
    endif()
    foreach(bench ${benches})
        get_filename_component(name ${bench} NAME_WE)
        string(REGEX REPLACE "Bench$" "" name ${name})
        add_executable(${target}.${name}.Bench EXCLUDE_FROM_ALL ${bench})
        target_link_libraries(${target}.${name}.Bench ${target} ${arg_BENCH_LINKS})
        add_dependencies(${target}.Bench ${target}.${name}.Bench)
    endforeach()

    if(TESSARINE_FUZZ)
        file(GLOB fuzzers CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Fuzz/${path}/*.cpp)
        foreach(fuzzer ${fuzzers})
            get_filename_component(name ${fuzzer} NAME_WE)
            add_executable(${target}.${name}.Fuzz EXCLUDE_FROM_ALL ${fuzzer} ${CMAKE_SOURCE_DIR}/Fuzz/Main.cpp)
            target_link_libraries(${target}.${name}.Fuzz ${target} ${arg_TEST_LINKS} ${FUZZER}
                -Wl,--allow-multiple-definition)
        endforeach()
    endif()
endfunction()

# circle(NAME FOLDERS ... USES ...) is for folders that call each other: each may include all of them, and what
# USES names. Folders above use them together, by NAME.
function(circle name)
    cmake_parse_arguments(arg "" "" "FOLDERS;USES;TEST_LINKS;BENCH_LINKS" ${ARGN})
    set(reach ${arg_FOLDERS})
    foreach(used ${arg_USES})
        get_property(below GLOBAL PROPERTY REACH_${used})
        list(APPEND reach ${below})
    endforeach()
    set_property(GLOBAL PROPERTY REACH_${name} ${reach})
    string(REPLACE / . target ${name})
    string(REPLACE / . members "${arg_FOLDERS};${arg_USES}")
    add_library(${target} INTERFACE)
    target_link_libraries(${target} INTERFACE ${members})
    foreach(path ${arg_FOLDERS})
        folder(${path} USES ${name} TEST_LINKS ${arg_TEST_LINKS} BENCH_LINKS ${arg_BENCH_LINKS})
    endforeach()
endfunction()

# program(NAME FOLDER USES ...) is an executable from a folder of Source, or of the project's root. Its tests
# start it as PROGRAM_PATH.
function(program name path)
    cmake_parse_arguments(arg "" "" "USES;TEST_LINKS" ${ARGN})
    string(REPLACE / . uses "${arg_USES}")
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Source/${path}/*.cpp ${CMAKE_SOURCE_DIR}/${path}/*.cpp)
    if(sources)
        add_executable(${name} ${sources} ${KNOWN_LEAKS})
        target_link_libraries(${name} ${uses})
        target_precompile_headers(${name} REUSE_FROM Precompiled)
        folder_tests(${path} ${uses} ${arg_TEST_LINKS})
    endif()
    string(REPLACE / . target ${path})
    if(TARGET ${target}.Tests)
        target_compile_definitions(${target}.Tests PRIVATE PROGRAM_PATH="$<TARGET_FILE:${name}>")
        add_dependencies(${target}.Tests ${name})
    endif()
endfunction()

# A protobuf message, for a benchmark to compare with. Nothing else needs protobuf.
function(proto_library name proto)
    set(out ${CMAKE_BINARY_DIR}/Proto)
    get_filename_component(folder ${CMAKE_SOURCE_DIR}/${proto} DIRECTORY)
    add_custom_command(OUTPUT ${out}/${name}.pb.cc ${out}/${name}.pb.h DEPENDS ${CMAKE_SOURCE_DIR}/${proto}
        COMMAND protoc -I${folder} --cpp_out=${out} ${name}.proto VERBATIM)
    add_library(${name} STATIC EXCLUDE_FROM_ALL ${out}/${name}.pb.cc)
    target_include_directories(${name} SYSTEM PUBLIC ${out})
    target_compile_definitions(${name} PUBLIC NDEBUG)
    target_link_libraries(${name} PUBLIC protobuf)
endfunction()
