# Scripts that play the game as a person would: tests/app/scripts/NAME.txt
function(play name)
    add_test(NAME play-${name} COMMAND play ${PROJECT_SOURCE_DIR}/tests/app/scripts/${name}.txt
             --pictures ${PROJECT_BINARY_DIR}/pictures ${ARGN} WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
endfunction()

play(gallery --scene tests/app/gallery.json)
add_test(NAME window COMMAND ${PROJECT_SOURCE_DIR}/tests/app/window.sh $<TARGET_FILE:game>
         WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
