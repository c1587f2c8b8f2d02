add_test(NAME kill-saves COMMAND kill-saves 100 WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
add_test(NAME two-journeys COMMAND two-journeys 60 WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
# In memory, where nothing waits for the disk.
set_tests_properties(two-journeys PROPERTIES ENVIRONMENT TMPDIR=/dev/shm)
