# Installs what players need, and makes packages of it:
#     cmake --install build/play --prefix FOLDER
#     cmake --workflow --preset package
include(GNUInstallDirs)
set(CMAKE_INSTALL_DEFAULT_DIRECTORY_PERMISSIONS  # of copied folders, whatever the umask is
    OWNER_READ OWNER_WRITE OWNER_EXECUTE GROUP_READ GROUP_EXECUTE WORLD_READ WORLD_EXECUTE)

# Not share/quilted-lantern: with the prefix ~/.local that is the folder of the player's saved game.
set(data ${CMAKE_INSTALL_DATADIR}/games/quilted-lantern)
set_property(SOURCE Utility/Resources.cpp APPEND PROPERTY COMPILE_DEFINITIONS INSTALLED_ASSETS="${data}")

# Programs are installed under another name than in the build folder, and without debug information. install(TARGETS) can't rename.
set(folder ${CMAKE_BINARY_DIR}/package)
file(MAKE_DIRECTORY ${folder})
function(install_program TARGET NAME)
    add_custom_command(OUTPUT ${folder}/${NAME}
        COMMAND ${CMAKE_STRIP} -o ${folder}/${NAME} $<TARGET_FILE:${TARGET}> DEPENDS ${TARGET} VERBATIM)
    install(PROGRAMS ${folder}/${NAME} DESTINATION ${CMAKE_INSTALL_BINDIR})
endfunction()
install_program(QuiltedLantern quilted-lantern)
install_program(GameServer quilted-lantern-server)

# The icon uses filters of recipes.svg, which rsvg-convert only finds in the same folder.
set(icon ${CMAKE_SOURCE_DIR}/assets/Sprites/home/app_icon.svg ${CMAKE_SOURCE_DIR}/assets/Sprites/recipes.svg)
add_custom_command(OUTPUT ${folder}/quilted-lantern.png
    COMMAND ${CMAKE_COMMAND} -E copy ${icon} ${folder}
    COMMAND rsvg-convert --width 256 --height 256 --output ${folder}/quilted-lantern.png ${folder}/app_icon.svg
    DEPENDS ${icon} VERBATIM)

# Everything that has to be built before it can be installed.
add_custom_target(Game DEPENDS ${folder}/quilted-lantern ${folder}/quilted-lantern-server ${folder}/quilted-lantern.png)
add_dependencies(Game Sprites)

# Sprites are installed as drawn. TempSettings is for tools, and the texts are for developers.
install(DIRECTORY assets/ DESTINATION ${data}
    PATTERN Sprites EXCLUDE PATTERN TempSettings EXCLUDE PATTERN "*.md" EXCLUDE PATTERN "*.txt" EXCLUDE)
install(DIRECTORY build/Atlas DESTINATION ${data})
install(FILES ${folder}/quilted-lantern.png DESTINATION ${CMAKE_INSTALL_DATADIR}/icons/hicolor/256x256/apps)
install(FILES packaging/quilted-lantern.desktop DESTINATION ${CMAKE_INSTALL_DATADIR}/applications)

file(READ packaging/copyright copyright)
file(GLOB licences CONFIGURE_DEPENDS assets/Fonts/LICENCE-*.txt)
foreach(licence IN LISTS licences)
    file(READ ${licence} text)
    string(APPEND copyright "\n${text}")
endforeach()
file(WRITE ${folder}/copyright "${copyright}")
execute_process(COMMAND gzip -9nc ${CMAKE_SOURCE_DIR}/packaging/changelog OUTPUT_FILE ${folder}/changelog.gz COMMAND_ERROR_IS_FATAL ANY)
install(FILES ${folder}/copyright ${folder}/changelog.gz DESTINATION ${CMAKE_INSTALL_DATADIR}/doc/quilted-lantern)

# Plays the installed game in a temporary folder: within the checkout it would also find files that were not installed. With
# --language it fails if its words are missing.
if(NOT CMAKE_BUILD_TYPE STREQUAL "Debug")
    add_test(NAME InstalledGame COMMAND sh -c "
        folder=$(mktemp -d) && trap 'rm -rf \"$folder\"' EXIT && \"$0\" --install \"$1\" --prefix \"$folder\" >\"$folder/log.txt\" &&
        cd \"$folder\" && bin/quilted-lantern --script \"$2\" --data player --language en"
        ${CMAKE_COMMAND} ${CMAKE_BINARY_DIR} ${CMAKE_SOURCE_DIR}/tests/MainRoad.txt)
    set_tests_properties(InstalledGame PROPERTIES TIMEOUT 300)
endif()

# The version is the game's own and the time of the commit, so that apt takes a later build for an upgrade.
file(STRINGS Services/Analytics/GameVersion.h version REGEX "Text = ")
string(REGEX REPLACE ".*\"(.*)\".*" "\\1" version "${version}")
execute_process(COMMAND ${CMAKE_COMMAND} -E env TZ=UTC git log -1 --format=+%cd --date=format-local:%Y%m%d.%H%M
    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} OUTPUT_VARIABLE commit OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)

set(CPACK_PACKAGE_NAME quilted-lantern)
set(CPACK_PACKAGE_VERSION ${version}${commit})
set(CPACK_PACKAGE_CONTACT "Quilted Lantern <nobody@quilted-lantern.example>")  # Debian asks for an address; there is none yet
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "solitaire game with rooms to furnish")
set(CPACK_GENERATOR DEB TGZ)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_DEBIAN_PACKAGE_SECTION games)
set(CPACK_PROJECT_CONFIG_FILE ${CMAKE_SOURCE_DIR}/cmake/DebianDepends.cmake)
set(CPACK_PRE_BUILD_SCRIPTS ${CMAKE_SOURCE_DIR}/cmake/PackagePermissions.cmake)
set(CPACK_PROGRAMS ${folder})
set(CPACK_DEBIAN_PACKAGE_RECOMMENDS "ca-certificates, xdg-utils")  # other game servers, and links in the game
set(CPACK_DEBIAN_PACKAGE_DESCRIPTION
"Clear the table one card up or down at a time, and the stars you win
furnish the rooms that a cat has unravelled. There are 300 levels and
ten rooms, in seven languages.")
include(CPack)
