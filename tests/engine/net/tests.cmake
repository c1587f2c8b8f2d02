# A web server for every test that needs one: link with web-server, include "server/WebServer.h".
add_library(web-server STATIC tests/server/WebServer.cpp)
target_include_directories(web-server PUBLIC tests)
target_link_libraries(web-server PUBLIC Threads::Threads)
target_link_libraries(engine-net-tests PRIVATE web-server)
if(TARGET downloads)
    target_link_libraries(downloads PRIVATE web-server)
endif()
