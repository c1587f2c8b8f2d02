target_link_libraries(platform-tests PRIVATE web-server)
