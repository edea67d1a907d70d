# Read by cpack. Finds the packages that the game needs on Debian. CPACK_DEBIAN_PACKAGE_SHLIBDEPS would do the same, but it starts two
# processes for each of 3,000 installed files, which takes minutes.
if(CPACK_GENERATOR STREQUAL "DEB")
    file(WRITE ${CPACK_PROGRAMS}/debian/control "")  # dpkg-shlibdeps doesn't start without this file
    find_program(SHLIBDEPS dpkg-shlibdeps REQUIRED)
    execute_process(COMMAND ${SHLIBDEPS} --warnings=0 -O quilted-lantern quilted-lantern-server WORKING_DIRECTORY ${CPACK_PROGRAMS}
        OUTPUT_VARIABLE depends COMMAND_ERROR_IS_FATAL ANY)
    string(REGEX REPLACE "shlibs:Depends=([^\n]*).*" "\\1" depends "${depends}")
    set(CPACK_DEBIAN_PACKAGE_DEPENDS "${depends}, libgl1-mesa-dri")  # libegl1 loads the last one at run time
endif()
