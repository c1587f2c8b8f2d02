add_test(NAME ink-cases COMMAND ink-cases ${PROJECT_SOURCE_DIR}/tests/ink/cases)
add_test(NAME many-updates COMMAND many-updates)
if(CMAKE_BUILD_TYPE STREQUAL Release)
    # The season's saves go on at their line when the language changes.
    set(story ${PROJECT_SOURCE_DIR}/build/content/cdn/content/story)
    foreach(language de ja)
        add_test(NAME story-in-${language} COMMAND story-update ${story} ${story} 500 "" ${language})
    endforeach()
endif()
