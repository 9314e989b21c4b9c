# Read by ctest in the build folder: each scene of the gallery is a test, which compares its picture with the
# stored one.
execute_process(COMMAND pwd OUTPUT_VARIABLE build OUTPUT_STRIP_TRAILING_WHITESPACE)
execute_process(COMMAND ${build}/Gallery --list OUTPUT_VARIABLE scenes ERROR_QUIET)
string(REGEX MATCHALL "[^\n]+" scenes "${scenes}")
foreach(scene ${scenes})
    add_test(Gallery/${scene} ${build}/Gallery --compare ${scene})
    set_tests_properties(Gallery/${scene} PROPERTIES
        TIMEOUT 300 WORKING_DIRECTORY ${CMAKE_CURRENT_LIST_DIR}/..)
endforeach()
