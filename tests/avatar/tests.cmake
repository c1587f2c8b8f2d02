add_dependencies(avatar-tests assets season)
if(TARGET people)
    add_dependencies(people assets season)
endif()
# Everybody in every mood, and strangers that chance puts together: for a look at them.
foreach(tool emotions strangers)
    add_test(NAME ${tool} COMMAND ${tool} ${PROJECT_BINARY_DIR}/${tool}.png WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
endforeach()
