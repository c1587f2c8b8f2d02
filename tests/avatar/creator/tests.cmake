add_dependencies(avatar-creator-tests assets season)
