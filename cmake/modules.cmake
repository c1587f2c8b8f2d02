if(NOT EMSCRIPTEN)
    find_package(GTest REQUIRED)
    find_package(benchmark REQUIRED)
endif()
find_package(Threads REQUIRED)
add_custom_target(tools)

# An arrow points down only: no file includes what its module does not stand on. Whatever is compiled waits for the check.
set(modules ${PROJECT_BINARY_DIR}/modules.txt)
add_custom_command(OUTPUT floors.checked DEPFILE floors.checked.d DEPENDS ${modules} scripts/check-floors
                   COMMAND scripts/check-floors ${modules} ${PROJECT_BINARY_DIR}/floors.checked
                   WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} COMMENT "Checking that no include runs up" VERBATIM)
add_custom_target(floors DEPENDS floors.checked)
file(GENERATE OUTPUT ${modules} CONTENT "$<JOIN:$<TARGET_PROPERTY:floors,MODULES>,\n>\n")

# game_module(PATH LIBRARIES...) makes a library of everything under src/PATH, and with it
#   tests/PATH/*.cpp           the program PATH-tests, which is one test
#   tests/PATH/optimized/*.cpp the program PATH-optimized-tests, one more, in the release build alone
#   tests/PATH/tools/X.cpp     the program X, which is no test by itself
#   tests/PATH/bench/X.cpp     the benchmark X; the release build's tests run it briefly
#   tests/PATH/fuzz/X.cpp      the fuzz target X; the tests replay its corpus, tests/PATH/fuzz/X/
# and reads tests/PATH/tests.cmake for what else there is to run. In target names, "/" becomes "-". A folder of its own
# module inside PATH is left out with WITHOUT FOLDER.
function(game_module path)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "WITHOUT" "")
    set(ARGN ${arg_UNPARSED_ARGUMENTS})
    string(REPLACE "/" "-" name ${path})
    list(JOIN ARGN " " libraries)
    set_property(TARGET floors APPEND PROPERTY MODULES "${name} ${path} ${libraries}")
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS src/${path}/*.cpp)
    if(arg_WITHOUT)
        list(FILTER sources EXCLUDE REGEX "/src/${path}/${arg_WITHOUT}/")
    endif()
    if(NOT sources)
        # Headers alone, or nothing yet.
        add_library(${name} INTERFACE)
        target_link_libraries(${name} INTERFACE ${ARGN})
        return()
    endif()
    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src)
    target_link_libraries(${name} PUBLIC ${ARGN} Threads::Threads)
    share_headers(${name})
    add_dependencies(${name} floors)
    set_property(GLOBAL APPEND PROPERTY GAME_MODULES ${name})
    if(EMSCRIPTEN OR NOT DEVELOPMENT)
        return()
    endif()

    set(tests ${PROJECT_SOURCE_DIR}/tests/${path})
    file(GLOB fuzzers CONFIGURE_DEPENDS ${tests}/fuzz/*.cpp)
    foreach(file ${fuzzers})
        cmake_path(GET file STEM program)
        if(FUZZ)
            add_executable(${program} ${file})
            target_compile_options(${name} PRIVATE -fsanitize=fuzzer-no-link,address,undefined)
            target_compile_options(${program} PRIVATE -fsanitize=fuzzer,address,undefined)
            target_link_options(${program} PRIVATE -fsanitize=fuzzer,address,undefined)
        else()
            add_executable(${program} ${file} ${PROJECT_SOURCE_DIR}/tests/replay.cpp)
            add_test(NAME ${program} COMMAND ${program} ${tests}/fuzz/${program})
            set_tests_properties(${program} PROPERTIES LABELS unit)
        endif()
        target_link_libraries(${program} PRIVATE ${name})
    endforeach()
    if(FUZZ)
        return()
    endif()

    file(GLOB files CONFIGURE_DEPENDS ${tests}/*.cpp)
    if(files)
        unit_tests(${name} ${name} ${files})
        # ./test leaves these to the sanitizers.
        set_tests_properties(${name} PROPERTIES LABELS unit)
    endif()

    file(GLOB files CONFIGURE_DEPENDS ${tests}/tools/*.cpp)
    foreach(file ${files})
        cmake_path(GET file STEM program)
        game_program(${program} ${file})
        target_link_libraries(${program} PRIVATE ${name})
        add_dependencies(tools ${program})
        # From there up, tools play or show what assets/ and season/ hold now.
        if(TARGET content)
            add_dependencies(${program} assets season)
        endif()
    endforeach()

    if(CMAKE_BUILD_TYPE STREQUAL Release)
        file(GLOB files CONFIGURE_DEPENDS ${tests}/optimized/*.cpp)
        if(files)
            unit_tests(${name}-optimized ${name} ${files})
        endif()

        file(GLOB files CONFIGURE_DEPENDS ${tests}/bench/*.cpp)
        foreach(file ${files})
            cmake_path(GET file STEM program)
            game_program(${program} ${file})
            target_link_libraries(${program} PRIVATE ${name} benchmark::benchmark)
            add_test(NAME ${program} COMMAND ${program} --benchmark_min_time=0.01 WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
        endforeach()
    endif()
    include(${tests}/tests.cmake OPTIONAL)
endfunction()

# Half the time of a compile goes into the same few headers. precompile(NAME LIBRARIES HEADERS...) makes all modules and
# programs from here on read these precompiled, and their tests GoogleTest, too.
function(precompile name libraries)
    if(FUZZ)
        return()
    endif()
    set(PRECOMPILED ${name}-headers PARENT_SCOPE)
    file(CONFIGURE OUTPUT nothing.cpp CONTENT "")
    precompile_for(${name}-headers "${libraries}" ${ARGN})
    if(NOT EMSCRIPTEN)
        precompile_for(${name}-headers-tests "${libraries};GTest::gmock" ${ARGN} <gmock/gmock.h>)
    endif()
endfunction()

function(precompile_for target libraries)
    add_library(${target} OBJECT EXCLUDE_FROM_ALL ${PROJECT_BINARY_DIR}/nothing.cpp)
    target_include_directories(${target} PRIVATE src)
    target_link_libraries(${target} PRIVATE ${libraries})
    target_precompile_headers(${target} PRIVATE ${ARGN})
    optimize_less(${target})
endfunction()

# With the sanitizers, two thirds of a unit test's compile would go into optimizing it.
function(optimize_less target)
    if(target MATCHES "-tests$")
        target_compile_options(${target} PRIVATE $<$<CONFIG:Debug>:-O0>)
    endif()
endfunction()

function(share_headers target)
    optimize_less(${target})
    if(PRECOMPILED AND target MATCHES "-tests$")
        target_precompile_headers(${target} REUSE_FROM ${PRECOMPILED}-tests)
    elseif(PRECOMPILED)
        target_precompile_headers(${target} REUSE_FROM ${PRECOMPILED})
    endif()
endfunction()

function(game_program name)
    add_executable(${name} ${ARGN})
    share_headers(${name})
    set_property(GLOBAL APPEND PROPERTY GAME_PROGRAMS ${name})
endfunction()

function(unit_tests name module)
    game_program(${name}-tests ${ARGN})
    target_link_libraries(${name}-tests PRIVATE ${module} GTest::gmock GTest::gtest_main)
    add_test(NAME ${name} COMMAND ${name}-tests WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
endfunction()

# Components, loaders and the like register themselves by static objects, so the linker must keep all of a module.
function(link_whole_modules)
    get_property(modules GLOBAL PROPERTY GAME_MODULES)
    get_property(programs GLOBAL PROPERTY GAME_PROGRAMS)
    list(JOIN modules "," modules)
    foreach(program ${programs})
        set_property(TARGET ${program} PROPERTY LINK_LIBRARY_OVERRIDE "WHOLE_ARCHIVE,${modules}")
    endforeach()
endfunction()
