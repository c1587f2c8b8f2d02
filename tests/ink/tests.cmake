add_test(NAME ink-cases COMMAND ink-cases ${PROJECT_SOURCE_DIR}/tests/ink/cases)
