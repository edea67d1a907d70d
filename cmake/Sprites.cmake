# Draws the sprites into build/Atlas, which both presets share. There is one rule for all sprites, because Tools/Art uses all cores
# and caches drawn sprites in the user's cache folder.

if(TARGET Art)
    # Optimise this in the debug build, too, and without sanitizers: it processes millions of pixels.
    target_compile_options(Art PRIVATE -O2 -fno-sanitize=all)
    set_source_files_properties(Utility/PixelBlocks.cpp PROPERTIES COMPILE_OPTIONS "-O2;-fno-sanitize=all")

    file(GLOB_RECURSE art CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/Sprites/*.svg)
    set(stamp ${CMAKE_BINARY_DIR}/Sprites.stamp)
    string(SHA1 names "${art}")  # part of the command, so that it also runs when a sprite was removed or renamed
    add_custom_command(OUTPUT ${stamp}
        COMMAND Art ${CMAKE_SOURCE_DIR}/assets/Sprites ${CMAKE_SOURCE_DIR}/build/Atlas
        COMMAND ${CMAKE_COMMAND} -E echo ${names} > ${stamp}
        DEPENDS Art ${art} ${CMAKE_SOURCE_DIR}/assets/Sprites/borders.json
        COMMENT "Drawing the sprites" USES_TERMINAL VERBATIM)
    add_custom_target(Sprites ALL DEPENDS ${stamp})
    # These tests need the sprites.
    foreach(layer Model View App)
        if(TARGET ${layer}Tests)
            add_dependencies(${layer}Tests Sprites)
        endif()
    endforeach()
endif()
