if(NOT EMSCRIPTEN)
    find_package(GTest REQUIRED)
    find_package(benchmark REQUIRED)
endif()
find_package(Threads REQUIRED)

# game_module(PATH LIBRARIES...) makes a library of everything under src/PATH, and with it
#   tests/PATH/*.cpp           the program PATH-tests, which is one test
#   tests/PATH/tools/X.cpp     the program X, which is no test by itself
#   tests/PATH/bench/X.cpp     the benchmark X; the release build's tests run it briefly
#   tests/PATH/fuzz/X.cpp      the fuzz target X; the tests replay its corpus, tests/PATH/fuzz/X/
# and reads tests/PATH/tests.cmake for what else there is to run. In target names, "/" becomes "-". A folder of its own
# module inside PATH is left out with WITHOUT FOLDER.
function(game_module path)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "WITHOUT" "")
    set(ARGN ${arg_UNPARSED_ARGUMENTS})
    string(REPLACE "/" "-" name ${path})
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
        endif()
        target_link_libraries(${program} PRIVATE ${name})
    endforeach()
    if(FUZZ)
        return()
    endif()

    file(GLOB files CONFIGURE_DEPENDS ${tests}/*.cpp)
    if(files)
        game_program(${name}-tests ${files})
        target_link_libraries(${name}-tests PRIVATE ${name} GTest::gmock GTest::gtest_main)
        add_test(NAME ${name} COMMAND ${name}-tests WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
    endif()

    file(GLOB files CONFIGURE_DEPENDS ${tests}/tools/*.cpp)
    foreach(file ${files})
        cmake_path(GET file STEM program)
        game_program(${program} ${file})
        target_link_libraries(${program} PRIVATE ${name})
    endforeach()

    if(CMAKE_BUILD_TYPE STREQUAL Release)
        file(GLOB files CONFIGURE_DEPENDS ${tests}/bench/*.cpp)
        foreach(file ${files})
            cmake_path(GET file STEM program)
            game_program(${program} ${file})
            target_link_libraries(${program} PRIVATE ${name} benchmark::benchmark)
            add_test(NAME ${program} COMMAND ${program} --benchmark_min_time=0.01 WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
            set_tests_properties(${program} PROPERTIES RUN_SERIAL ON)
        endforeach()
    endif()
    include(${tests}/tests.cmake OPTIONAL)
endfunction()

# Half the time of a compile goes into the same few headers, so all of the engine and the game read them precompiled.
function(share_headers target)
    if(target STREQUAL engine-core)
        if(EMSCRIPTEN)
            # The page is built seldom and as a whole: then the game's own headers are worth it, too.
            target_precompile_headers(engine-core PRIVATE src/engine/scene/Template.h src/engine/ui/Canvas.h
                                      src/framework/services/ServiceModule.h src/framework/models/Store.h
                                      src/content/data/DataManager.h)
        endif()
        target_precompile_headers(engine-core PRIVATE <algorithm> <functional> <map> <string> <vector>
                                  src/engine/core/Json.h src/engine/core/Loop.h)
    elseif(TARGET engine-core)
        target_precompile_headers(${target} REUSE_FROM engine-core)
    endif()
endfunction()

function(game_program name)
    add_executable(${name} ${ARGN})
    share_headers(${name})
    set_property(GLOBAL APPEND PROPERTY GAME_PROGRAMS ${name})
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
