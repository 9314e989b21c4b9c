# folder() turns a folder of Source into a library, with its tests, measurements and fuzz targets beside it.

include(GoogleTest)
find_package(GTest QUIET)
if(NOT GTest_FOUND)
    # A player's machine builds no tests.
    add_library(GTest::gtest INTERFACE IMPORTED)
endif()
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
target_compile_options(Precompiled.Tests PRIVATE -fPIC)  # since many are linked as modules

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

# Compilers spend more time on headers than on the files that include them, so they get a folder's sources six at a
# time. That's why no two files of a folder may hide the same name: see Tools/CheckNames.sh. These stay alone, since
# they have X11's macros, or use the same names for parts of different things.
set(ALONE "/(X11|Gles3Context|DriversWindowTest|Window/WindowTest|Program/ClientTest|Account/ActEdit|Paint/Photo)[.]cpp|Content/(Beasts|People/Outfits|Places|Things|Vistas|Wares)/")
# The sanitized build takes each file by itself, but for tests, which finds missing includes of all but COMMON_HEADERS.
function(batch_sources result target sources)
    list(FILTER sources INCLUDE REGEX "[.]cpp$")
    set(units ${sources})
    if(NOT TESSARINE_SANITIZE OR target MATCHES "[.]Tests$")
        list(FILTER units INCLUDE REGEX "${ALONE}")
        list(FILTER sources EXCLUDE REGEX "${ALONE}")
        while(sources)
            list(SUBLIST sources 0 6 files)
            list(REMOVE_ITEM sources ${files})
            list(LENGTH files size)
            if(size GREATER 1)
                list(GET files 0 first)
                get_filename_component(first ${first} NAME_WE)
                set(includes "")
                foreach(file ${files})
                    # From here, it's the same in each checkout, so ccache knows a batch again.
                    file(RELATIVE_PATH file ${CMAKE_SOURCE_DIR} ${file})
                    string(APPEND includes "#include \"${file}\"\n")
                endforeach()
                set(files ${CMAKE_BINARY_DIR}/Batches/${target}.${first}.cpp)
                file(CONFIGURE OUTPUT ${files} CONTENT "${includes}")
                # The warning takes each file of a batch for a header.
                set_source_files_properties(${files} PROPERTIES COMPILE_OPTIONS -Wno-subobject-linkage)
            endif()
            list(APPEND units ${files})
        endwhile()
    endif()
    set(${result} ${units} PARENT_SCOPE)
endfunction()

# The tests beside a folder, which need the given libraries. link_tests() makes a program of them.
function(folder_tests path)
    file(GLOB tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Tests/${path}/*.cpp)
    if(tests)
        set_property(GLOBAL APPEND PROPERTY TESTED_FOLDERS ${path})
        set_property(GLOBAL PROPERTY TESTS_${path} ${tests})
        set_property(GLOBAL PROPERTY TEST_LINKS_${path} ${ARGN})
    endif()
endfunction()

# Behind the last folder: a program FOLDER.Tests for each folder's tests. Those that rest on one of the given folders
# would each hold most of the game, and a changed file would link them all again. They are modules, which a program
# that has it all opens: see Tests/Main.cpp.
function(link_tests)
    get_property(tested GLOBAL PROPERTY TESTED_FOLDERS)
    list(REVERSE tested)  # those of the whole client take longest, so they start first
    foreach(path ${tested})
        get_property(tests GLOBAL PROPERTY TESTS_${path})
        get_property(links GLOBAL PROPERTY TEST_LINKS_${path})
        string(REPLACE / . target ${path}.Tests)
        batch_sources(units ${target} "${tests}")

        set(reach "")
        set(others "")
        foreach(link ${links})
            string(REPLACE . / used ${link})
            get_property(below GLOBAL PROPERTY REACH_${used})
            list(APPEND reach ${below})
            if(NOT below)
                list(APPEND others ${link})
            endif()
        endforeach()
        set(host "")
        foreach(base ${ARGN})
            if(NOT host AND base IN_LIST reach)
                string(REPLACE / . host ${base}.TestHost)
            endif()
        endforeach()

        if(host)
            add_library(${target} MODULE ${units})
            target_link_libraries(${target} ${others})
            add_dependencies(${target} ${host})
            set_target_properties(${target} PROPERTIES PREFIX "" CROSSCOMPILING_EMULATOR ${CMAKE_BINARY_DIR}/${host})
            file(GENERATE OUTPUT ${target} CONTENT "#!/bin/sh\nexec \"\${0%/*}/${host}\" \"$0.so\" \"$@\"\n"
                FILE_PERMISSIONS OWNER_READ OWNER_WRITE OWNER_EXECUTE)
            list(APPEND hosts ${host})
            list(APPEND reach_${host} ${reach})
        else()
            add_executable(${target} ${units})
            target_link_libraries(${target} ${links} TestMain)
        endif()
        target_compile_options(${target} PRIVATE -fPIC $<TARGET_PROPERTY:GTest::gtest,INTERFACE_COMPILE_OPTIONS>)
        target_precompile_headers(${target} REUSE_FROM Precompiled.Tests)
        gtest_discover_tests(${target} TEST_PREFIX ${path}/ DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 120
            NO_PRETTY_VALUES WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} PROPERTIES TIMEOUT 600)
    endforeach()

    list(REMOVE_DUPLICATES hosts)
    foreach(host ${hosts})
        list(REMOVE_DUPLICATES reach_${host})
        string(REPLACE / . libraries "${reach_${host}}")
        add_executable(${host})
        foreach(library ${libraries})
            if(TARGET ${library})
                get_target_property(type ${library} TYPE)
                if(type STREQUAL STATIC_LIBRARY)
                    target_sources(${host} PRIVATE $<TARGET_OBJECTS:${library}>)
                endif()
                target_link_libraries(${host} ${library})
            endif()
        endforeach()
        target_link_libraries(${host} TestMain)
        set_target_properties(${host} PROPERTIES LINK_LIBRARY_OVERRIDE_GTest::gtest WHOLE_ARCHIVE)
    endforeach()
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
    batch_sources(units ${target} "${sources}")
    foreach(subfolder ${arg_SUBFOLDERS})
        file(GLOB more CONFIGURE_DEPENDS ${root}/${subfolder}/*.cpp ${root}/${subfolder}/*.h)
        list(APPEND sources ${more})
        batch_sources(more ${target} "${more}")
        list(APPEND units ${more})
    endforeach()
    if(units)
        add_library(${target} STATIC ${units})
        target_precompile_headers(${target} REUSE_FROM Precompiled)
        target_link_libraries(${target} PUBLIC ${uses} PRIVATE ${arg_LINKS})
    else()
        add_library(${target} INTERFACE)
        target_link_libraries(${target} INTERFACE ${uses})
    endif()
    check_includes(${target} ${path} "${sources};${headers}" ${arg_SUBFOLDERS})

    folder_tests(${path} ${target} ${arg_TEST_LINKS})

    file(GLOB benches CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Benchmarks/${path}/*.cpp)
    foreach(bench ${benches})
        get_filename_component(name ${bench} NAME_WE)
        string(REGEX REPLACE "Bench$" "" name ${name})
        add_executable(${target}.${name}.Bench EXCLUDE_FROM_ALL ${bench})
        target_link_libraries(${target}.${name}.Bench ${target} ${arg_BENCH_LINKS})
        # Some fifty hold much the same code, so what each saves counts in gigabytes.
        target_link_options(${target}.${name}.Bench PRIVATE -Wl,--compress-debug-sections=zlib)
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

# panel(Vq/Ui/Game/Quest USES ...) is the folder of a window in the game. It may use what all windows share, and
# others that USES names. Its tests play in a client of their own, and Vq/Main has it.
function(panel path)
    cmake_parse_arguments(arg "" "" "USES" ${ARGN})
    folder(${path} USES Vq/Ui/Game/Controls ${arg_USES}
        TEST_LINKS Tests.Vq.Ui.Game.Fixture BENCH_LINKS Tests.Vq.Ui.Game.Fixture)
    set(PANELS ${PANELS} ${path} PARENT_SCOPE)
endfunction()

# program(NAME FOLDER USES ...) is an executable from a folder of Source, or of the project's root. Its tests
# start it, and link only what TEST_LINKS names.
function(program name path)
    cmake_parse_arguments(arg "" "" "USES;TEST_LINKS" ${ARGN})
    string(REPLACE / . uses "${arg_USES}")
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/Source/${path}/*.cpp ${CMAKE_SOURCE_DIR}/${path}/*.cpp)
    if(sources)
        batch_sources(units ${name} "${sources}")
        add_executable(${name} ${units} ${KNOWN_LEAKS})
        target_link_libraries(${name} ${uses})
        target_link_options(${name} PRIVATE -Wl,-z,now)  # then what calls go through can be read-only
        target_precompile_headers(${name} REUSE_FROM Precompiled)
        folder_tests(${path} ${arg_TEST_LINKS})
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
