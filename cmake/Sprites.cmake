# Draws the sprites into build/Atlas, which both presets share. Tools/Art does the work on all cores and keeps its
# results in the user's cache folder, so there is one rule and not one for each sprite.

if(TARGET Art)
    # Pictures are made of millions of pixels: never slow, whatever the rest of the build is for.
    target_compile_options(Art PRIVATE -O2 -fno-sanitize=all)
    set_source_files_properties(Utility/PixelBlocks.cpp PROPERTIES COMPILE_OPTIONS "-O2;-fno-sanitize=all")

    file(GLOB_RECURSE art CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/Sprites/*.svg)
    set(stamp ${CMAKE_BINARY_DIR}/Sprites.stamp)
    string(SHA1 names "${art}")  # part of the command, so that ninja also runs it when a file was removed or renamed
    add_custom_command(OUTPUT ${stamp}
        COMMAND Art ${CMAKE_SOURCE_DIR}/assets/Sprites ${CMAKE_SOURCE_DIR}/build/Atlas
        COMMAND ${CMAKE_COMMAND} -E echo ${names} > ${stamp}
        DEPENDS Art ${art} ${CMAKE_SOURCE_DIR}/assets/Sprites/borders.json
        COMMENT "Drawing the sprites" USES_TERMINAL VERBATIM)
    add_custom_target(Sprites ALL DEPENDS ${stamp})
    # Their tests look at the sprites.
    foreach(floor Model View App)
        if(TARGET ${floor}Tests)
            add_dependencies(${floor}Tests Sprites)
        endif()
    endforeach()
endif()
