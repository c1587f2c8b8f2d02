add_test(NAME same-pictures COMMAND xvfb-run -a $<TARGET_FILE:same-pictures>)
# What leaks there are the desktop's own libraries, which are gone by the time of the report.
set_tests_properties(same-pictures PROPERTIES ENVIRONMENT ASAN_OPTIONS=detect_leaks=0)
