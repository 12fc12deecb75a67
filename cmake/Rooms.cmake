# A room is a folder with a CMakeLists.txt. It builds one library or program from the sources in it and below it.
#
#   phone_library(NAME …)       libNAME.so
#   phone_headers(NAME …)       a library of headers only
#   phone_program(NAME …)       a program, which its tests may start
#   feature_library(NAME …)     a library of phoneui. It finds the headers of its siblings; its calls to them are
#                               resolved when phoneui is linked
#
#   USES ROOM…                  rooms that it is linked with. It finds only their headers and those of what they use
#   PACKAGES TARGET…            CMake targets of external libraries
#   TESTED_WITH TARGET…         what only the tests link
#   STARTS PROGRAM…             programs of other rooms that the tests start
#   THREADS                     the tests also run under the thread sanitizer
#   SERVERS                     the tests need the list [servers] of the file "packages"
#   LONG                        the tests take long, so they begin before all others
#
# The sources in "tests" become one test program, each source in "fuzz" a fuzz target; "fuzz/NAME" may hold its seeds.
#
# Headers at the top of a room are for others. Those in its subfolders are private, and included with their folder:
# "Sessions/SingleSession.h".

find_package(Threads REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(PkgConfig REQUIRED)
pkg_check_modules(pugixml REQUIRED IMPORTED_TARGET pugixml)
find_package(Qt6 REQUIRED COMPONENTS Widgets Test)
if(PHONE_SANITIZER)
    find_package(GTest REQUIRED)
endif()

macro(room_arguments)
    cmake_parse_arguments(ROOM "THREADS;SERVERS;LONG" "" "USES;PACKAGES;STARTS;TESTED_WITH" ${ARGN})
    if(ROOM_UNPARSED_ARGUMENTS)
        message(FATAL_ERROR "${name}: unknown argument ${ROOM_UNPARSED_ARGUMENTS}")
    endif()
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp *.h)
    file(GLOB_RECURSE inner CONFIGURE_DEPENDS CMakeLists.txt)          # rooms inside this one
    list(REMOVE_ITEM inner ${CMAKE_CURRENT_SOURCE_DIR}/CMakeLists.txt)
    list(TRANSFORM inner REPLACE "/CMakeLists.txt$" "/")
    foreach(folder ${CMAKE_CURRENT_SOURCE_DIR}/tests/ ${CMAKE_CURRENT_SOURCE_DIR}/fuzz/ ${inner})
        list(FILTER sources EXCLUDE REGEX "^${folder}")
    endforeach()
    foreach(source ${sources})
        file(STRINGS ${source} includes REGEX "^#include \"[^.\"]+/")
        foreach(include ${includes})
            string(REGEX REPLACE "^#include \"([^\"]+)\".*" "\\1" header ${include})
            if(NOT EXISTS ${CMAKE_CURRENT_SOURCE_DIR}/${header})
                message(FATAL_ERROR "${source} includes ${header}, which this room does not have. A header of another room must be at its top")
            endif()
        endforeach()
    endforeach()
endmacro()

function(phone_library name)
    room_arguments(${ARGN})
    add_library(${name} SHARED ${sources})
    room_target(${name})
    room_tests(${name} ${name})
endfunction()

function(phone_headers name)
    cmake_parse_arguments(ROOM "THREADS" "" "USES;TESTED_WITH" ${ARGN})
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${CMAKE_CURRENT_SOURCE_DIR})
    target_link_libraries(${name} INTERFACE ${ROOM_USES})
    room_tests(${name} ${name})
endfunction()

# The tests of a program are linked with all of it but main.cpp.
function(phone_program name)
    room_arguments(${ARGN})
    list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
    list(APPEND ROOM_STARTS ${name})
    if(sources)
        add_library(${name}-parts OBJECT ${sources})
        room_target(${name}-parts)
        add_executable(${name} main.cpp)
        target_link_libraries(${name} PRIVATE ${name}-parts)
        room_tests(${name} ${name}-parts)
    else()
        add_executable(${name} main.cpp)
        room_target(${name})
        room_tests(${name} "${ROOM_USES}")
    endif()
endfunction()

function(feature_library name)
    room_arguments(${ARGN})
    list(APPEND ROOM_USES device store VNSTL)                           # what the siblings' headers need
    add_library(${name} SHARED ${sources})
    room_target(${name})
    set_property(GLOBAL APPEND PROPERTY FEATURES ${name})
    file(GLOB siblings ${CMAKE_SOURCE_DIR}/src/app/Gui/Logic/* ${CMAKE_SOURCE_DIR}/src/app/Gui/*UI
         ${CMAKE_SOURCE_DIR}/src/app/Gui/Main ${CMAKE_SOURCE_DIR}/src/platform/dialogs)
    target_include_directories(${name} PUBLIC ${siblings})
    set(ROOM_OPEN_CALLS -Wl,--allow-shlib-undefined)
    room_tests(${name} ${name})
endfunction()

function(room_target target)
    target_include_directories(${target} PUBLIC ${CMAKE_CURRENT_SOURCE_DIR})
    target_link_libraries(${target} PUBLIC ${ROOM_USES} ${ROOM_PACKAGES} Threads::Threads)
    if(PHONE_SANITIZER STREQUAL address AND EXISTS ${CMAKE_CURRENT_SOURCE_DIR}/fuzz)
        target_compile_options(${target} PRIVATE -fsanitize=fuzzer-no-link)
    endif()
endfunction()

# One test program for each room. ctest starts it in a private root of its own. "./phone test" takes the name of the
# library or that of its folder.
function(room_tests room linked)
    cmake_path(GET CMAKE_CURRENT_SOURCE_DIR FILENAME folder)
    add_custom_target(tests-of-${room})
    if(NOT TARGET tests-of-${folder})
        add_custom_target(tests-of-${folder} DEPENDS tests-of-${room})
    endif()
    if(NOT PHONE_SANITIZER OR (PHONE_SANITIZER STREQUAL thread AND NOT ROOM_THREADS))
        return()
    endif()
    file(GLOB tests CONFIGURE_DEPENDS tests/*.cpp)
    if(tests)
        add_executable(${room}-test EXCLUDE_FROM_ALL ${tests})
        set_property(GLOBAL APPEND PROPERTY TESTS_OF_${room} ${room}-test)
        set_target_properties(${room}-test PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${PHONE_BIN}/test)
        target_include_directories(${room}-test PRIVATE ${CMAKE_SOURCE_DIR}/tests)
        target_compile_options(${room}-test PRIVATE -Wmissing-prototypes)   # finds doubles that replace no function
        target_link_libraries(${room}-test PRIVATE ${linked} ${ROOM_TESTED_WITH} GTest::gmock_main)
        target_link_options(${room}-test PRIVATE ${ROOM_OPEN_CALLS})
        add_dependencies(tests-of-${room} ${room}-test ${ROOM_STARTS})
        room_runs(${room} test/${room}-test)
    endif()

    file(GLOB fuzzers CONFIGURE_DEPENDS fuzz/*.cpp)
    if(PHONE_SANITIZER STREQUAL address)
        foreach(source ${fuzzers})
            cmake_path(GET source STEM fuzzer)
            add_executable(${fuzzer} EXCLUDE_FROM_ALL ${source})
            set_property(GLOBAL APPEND PROPERTY TESTS_OF_${room} ${fuzzer})
            set_target_properties(${fuzzer} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${PHONE_BIN}/test)
            target_link_libraries(${fuzzer} PRIVATE ${linked} ${ROOM_TESTED_WITH})
            target_link_options(${fuzzer} PRIVATE -fsanitize=fuzzer)
            add_dependencies(tests-of-${room} ${fuzzer})
            set(seeds)
            if(IS_DIRECTORY ${CMAKE_CURRENT_SOURCE_DIR}/fuzz/${fuzzer})
                file(RELATIVE_PATH seeds ${CMAKE_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR}/fuzz/${fuzzer})
                set(seeds /tmp /source/${seeds})                        # new inputs are written to the first
            endif()
            room_runs(${room}.${fuzzer} test/${fuzzer} -max_total_time=5 -timeout=5 -rss_limit_mb=2048 ${seeds})
        endforeach()
    endif()
    add_dependencies(all-tests tests-of-${room})
endfunction()

function(room_runs test program)
    if(PHONE_SANITIZER STREQUAL thread)
        string(APPEND test .threads)
    endif()
    add_test(NAME ${test} COMMAND ${CMAKE_SOURCE_DIR}/src/platform/phonefiles/private-root --fresh
             ${CMAKE_BINARY_DIR} /phone/bin/${program} ${ARGN})
    set(labels ${room} ${folder})
    if(ROOM_SERVERS)
        list(APPEND labels servers)
    endif()
    if(ROOM_LONG)
        set_tests_properties(${test} PROPERTIES COST 100)
    endif()
    # Without the last option the leak checker may crash at exit, on memory that it takes for thread-local storage.
    set_tests_properties(${test} PROPERTIES LABELS "${labels}" TIMEOUT 300 ENVIRONMENT
        "PHONE_SERVERS=${PHONE_SERVERS};TSAN_OPTIONS=halt_on_error=1:atexit_sleep_ms=100;UBSAN_OPTIONS=print_stacktrace=1;ASAN_OPTIONS=detect_stack_use_after_return=1:intercept_tls_get_addr=0")
endfunction()

function(phone_bench name)
    cmake_parse_arguments(ROOM "" "" "USES;PACKAGES" ${ARGN})
    find_package(benchmark REQUIRED)
    add_executable(${name}-bench ${name}.cpp)
    set_target_properties(${name}-bench PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${PHONE_BIN}/bench OUTPUT_NAME ${name})
    target_include_directories(${name}-bench PRIVATE ${CMAKE_SOURCE_DIR}/tests)
    target_link_libraries(${name}-bench PRIVATE ${ROOM_USES} ${ROOM_PACKAGES} benchmark::benchmark benchmark::benchmark_main)
    add_dependencies(all-benches ${name}-bench)
endfunction()
