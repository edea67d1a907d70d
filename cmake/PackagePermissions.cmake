# Run by cpack before it packs the installed files. CMake creates the folders above them with the current umask. If that is 077, players
# can't read usr/share/games, and the game doesn't start.
file(CHMOD_RECURSE ${CPACK_TEMPORARY_DIRECTORY} DIRECTORY_PERMISSIONS
    OWNER_READ OWNER_WRITE OWNER_EXECUTE GROUP_READ GROUP_EXECUTE WORLD_READ WORLD_EXECUTE)
