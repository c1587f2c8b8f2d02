target_link_libraries(text-sheet PRIVATE PkgConfig::pictures)
