# The part of the game that only runs on phones, on a desktop's Java machine. Machines without a JDK do without.
find_program(JAVA_COMPILER javac)
file(REAL_PATH "${JAVA_COMPILER}" java_home)
cmake_path(GET java_home PARENT_PATH java_home)
cmake_path(GET java_home PARENT_PATH java_home)
if(SANITIZE)
    # A Java machine and the sanitizers want the same signals.
    return()
elseif(NOT JAVA_COMPILER OR NOT EXISTS ${java_home}/include/jni.h)
    add_test(NAME phone COMMAND ${CMAKE_COMMAND} -E echo "Skipped: needs a JDK, as in openjdk-17-jdk-headless")
    set_tests_properties(phone PROPERTIES SKIP_REGULAR_EXPRESSION Skipped)
    return()
endif()

set(classes ${PROJECT_BINARY_DIR}/phone-classes)
file(GLOB_RECURSE java_files CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/platform/android/java/*.java
     ${CMAKE_CURRENT_LIST_DIR}/java/*.java)
add_custom_command(OUTPUT ${classes}.stamp
                   COMMAND ${CMAKE_COMMAND} -E rm -rf ${classes}
                   COMMAND ${JAVA_COMPILER} -Xlint:all -d ${classes} ${java_files}
                   COMMAND ${CMAKE_COMMAND} -E touch ${classes}.stamp
                   DEPENDS ${java_files} VERBATIM COMMENT "Compiling the phone's side")
add_custom_target(phone-classes DEPENDS ${classes}.stamp)

game_program(phone-tests ${CMAKE_CURRENT_LIST_DIR}/PhoneTest.cpp
             ${PROJECT_SOURCE_DIR}/src/platform/android/java/JavaWorld.cpp)
add_dependencies(phone-tests phone-classes assets season)
target_include_directories(phone-tests PRIVATE ${java_home}/include ${java_home}/include/linux)
target_compile_definitions(phone-tests PRIVATE PHONE_CLASSES="${classes}")
target_link_libraries(phone-tests PRIVATE app GTest::gtest_main ${java_home}/lib/server/libjvm.so)
set_target_properties(phone-tests PROPERTIES BUILD_RPATH ${java_home}/lib/server)
add_test(NAME phone COMMAND phone-tests WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
# Java uses signals that the crash reports watch, too; this library lets both live.
set_tests_properties(phone PROPERTIES ENVIRONMENT LD_PRELOAD=${java_home}/lib/libjsig.so)
