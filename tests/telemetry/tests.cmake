target_link_libraries(telemetry-tests PRIVATE web-server)
add_dependencies(telemetry-tests season)

add_test(NAME evening-table
         COMMAND ${PROJECT_SOURCE_DIR}/scripts/evening-table ${PROJECT_SOURCE_DIR}/tests/telemetry/evening.jsonl)
set_tests_properties(evening-table PROPERTIES PASS_REGULAR_EXPRESSION
                     "chapter 1 +3.0 +1  played to its end\n +chapter 2 +1.0 +1  toast\n +chapter 4 +3.0 +1  played to its end")
