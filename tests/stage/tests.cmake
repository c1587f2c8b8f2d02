add_dependencies(stage-tests assets season)
if(TARGET full-stage)
    add_dependencies(full-stage assets season)
endif()
# A minute on stage, upright and lying, and the same with a restart in its middle: for a look at it.
foreach(size 720x1280 1280x720)
    add_test(NAME stage-strip-${size} COMMAND stage-strip ${PROJECT_BINARY_DIR}/stage-${size}.png ${size} 4
             WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
endforeach()
