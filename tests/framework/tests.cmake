target_link_libraries(framework-tests PRIVATE web-server)
