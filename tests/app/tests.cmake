# Scripts that play the game as a person would: tests/app/scripts/NAME.txt
function(play name)
    add_test(NAME play-${name} COMMAND play ${PROJECT_SOURCE_DIR}/tests/app/scripts/${name}.txt
             --pictures ${PROJECT_BINARY_DIR}/pictures ${ARGN} WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
endfunction()

play(gallery --scene tests/app/gallery.json)

target_sources(play PRIVATE ${PROJECT_SOURCE_DIR}/tests/app/parts/KitPage.cpp)
play(kit --scene tests/app/kit.json)

target_sources(play PRIVATE ${PROJECT_SOURCE_DIR}/tests/app/parts/DialogDesk.cpp)
target_sources(play PRIVATE ${PROJECT_SOURCE_DIR}/tests/app/parts/FolderCloud.cpp
                            ${PROJECT_SOURCE_DIR}/tests/app/parts/ContentNetwork.cpp)
target_link_libraries(play PRIVATE web-server)
target_sources(bad-answers PRIVATE ${PROJECT_SOURCE_DIR}/tests/app/parts/ContentNetwork.cpp)
target_link_libraries(bad-answers PRIVATE web-server)
play(dialogs --scene tests/app/dialogs.json)
add_test(NAME play-dialogs-sideways COMMAND play ${PROJECT_SOURCE_DIR}/tests/app/scripts/dialogs.txt
         --pictures ${PROJECT_BINARY_DIR}/pictures/sideways --scene tests/app/dialogs.json --size 1280x720
         WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})

target_sources(play PRIVATE ${PROJECT_SOURCE_DIR}/tests/app/parts/StoryScreensDesk.cpp)
play(story-screens --scene tests/app/story-screens.json)

target_sources(play PRIVATE ${PROJECT_SOURCE_DIR}/tests/app/parts/CreatorDesk.cpp)
play(creator-panels --scene tests/app/creator.json)

play(rooms)
play(menu)
play(rewards)
add_test(NAME play-menu-pad COMMAND play ${PROJECT_SOURCE_DIR}/tests/app/scripts/menu-pad.txt
         --pictures ${PROJECT_BINARY_DIR}/pictures/sideways --size 1280x720 --orientation Landscape
         WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
play(back)
play(way-back)
play(mirror)
play(lost-graphics)
foreach(language en de ja)
    add_test(NAME play-mirror-pad-${language} COMMAND play ${PROJECT_SOURCE_DIR}/tests/app/scripts/mirror-pad.txt
             --pictures ${PROJECT_BINARY_DIR}/pictures/${language} --language ${language}
             --size 1280x720 --orientation Landscape WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
endforeach()
play(updates)
play(dead-zone)
play(languages --language de)
play(new-language)
play(writer --development)
play(development-phone --development)
play(gradient --scene tests/app/gradient.json)

# The story plays by itself: {"TapDelayOn": true, "TapDelay": {"Min": 0, "Max": 0}}
set(by_itself --platform WebGLPlayer --page
    "https://game/?automationConfig=eyJUYXBEZWxheU9uIjogdHJ1ZSwgIlRhcERlbGF5IjogeyJNaW4iOiAwLCAiTWF4IjogMH19")
play(evening ${by_itself})
add_test(NAME play-evening-sideways COMMAND play ${PROJECT_SOURCE_DIR}/tests/app/scripts/evening.txt
         --pictures ${PROJECT_BINARY_DIR}/pictures/sideways --orientation Landscape ${by_itself}
         WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})

# Stories of their own, in the whole game
function(play_story name suffix)
    add_test(NAME play-${name}${suffix} COMMAND ${PROJECT_SOURCE_DIR}/tests/app/play-story.sh $<TARGET_FILE:play> ${name}
             --pictures ${PROJECT_BINARY_DIR}/pictures/${name}${suffix} ${ARGN} WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
endfunction()
play_story(chapter-screens "")
play_story(functions "")
play_story(troubles "")
play_story(chapter-screens -sideways --size 1280x720 --orientation Landscape)
play_story(long-name "")
play_story(shop-mirror "")
play_story(tour "")
play_story(tour -de --language de --size 1280x720 --orientation Landscape)
play_story(tour -ja --language ja)
play_story(tour-pad "")
play_story(tour-pad -sideways --size 1280x720 --orientation Landscape)

add_test(NAME play-two-devices COMMAND ${PROJECT_SOURCE_DIR}/tests/app/two-devices.sh $<TARGET_FILE:play>
         ${PROJECT_BINARY_DIR}/pictures WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})

add_test(NAME play-seasons COMMAND ${PROJECT_SOURCE_DIR}/tests/app/seasons.sh $<TARGET_FILE:play>
         ${PROJECT_BINARY_DIR}/pictures WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})

add_test(NAME play-next-chapter COMMAND ${PROJECT_SOURCE_DIR}/tests/app/next-chapter.sh $<TARGET_FILE:play>
         ${PROJECT_BINARY_DIR}/pictures WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})

add_test(NAME play-odd-season COMMAND ${PROJECT_SOURCE_DIR}/tests/app/odd-season.sh $<TARGET_FILE:play>
         ${PROJECT_BINARY_DIR}/pictures WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})

add_test(NAME play-evening-clothes COMMAND ${PROJECT_SOURCE_DIR}/tests/app/evening-clothes.sh $<TARGET_FILE:play>
         ${PROJECT_BINARY_DIR}/pictures WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})

function(play_yourself body)
    add_test(NAME play-yourself-${body} COMMAND ${PROJECT_SOURCE_DIR}/tests/app/yourself.sh $<TARGET_FILE:play>
             ${PROJECT_BINARY_DIR}/pictures ${body} WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
endfunction()
play_yourself(others)

add_test(NAME play-broken-save COMMAND ${PROJECT_SOURCE_DIR}/tests/app/broken-save.sh $<TARGET_FILE:play>
         ${PROJECT_BINARY_DIR}/pictures WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})

add_test(NAME window COMMAND ${PROJECT_SOURCE_DIR}/tests/app/window.sh $<TARGET_FILE:game>
         WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
# What leaks there are the desktop's own libraries, which are gone by the time of the report.
set_tests_properties(window PROPERTIES ENVIRONMENT ASAN_OPTIONS=detect_leaks=0)

add_test(NAME season-tree COMMAND season-tree en_US ja_JP WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})

# Without the game, which links more than this needs.
add_executable(bare-window ${PROJECT_SOURCE_DIR}/tests/app/parts/bare-window.cpp)
target_link_libraries(bare-window PRIVATE PkgConfig::graphics)

# The sanitizers take memory of their own, and minutes for a hundred players.
if(CMAKE_BUILD_TYPE STREQUAL Release)
    add_test(NAME play-story COMMAND play-story 100 WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
    add_test(NAME evening-memory COMMAND evening-memory WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
    add_test(NAME bad-answers COMMAND bad-answers WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
    foreach(body a b c)
        play_yourself(${body})
    endforeach()
    add_test(NAME play-show-goes-on COMMAND ${PROJECT_SOURCE_DIR}/tests/app/show-goes-on.sh $<TARGET_FILE:play>
             ${PROJECT_BINARY_DIR}/pictures WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
endif()

add_test(NAME switches COMMAND switches WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})

include(${CMAKE_CURRENT_LIST_DIR}/phone/tests.cmake)
