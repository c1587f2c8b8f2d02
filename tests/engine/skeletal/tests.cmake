# The season's people, dressed and on their way from one mood to another.
add_test(NAME figures COMMAND figures ${PROJECT_BINARY_DIR}/../content/cdn/content ${PROJECT_BINARY_DIR}/figures.png
         player robin mira oksana zola tomas jun rafael WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
add_dependencies(figures assets season)
