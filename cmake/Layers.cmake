# The layers of the game. A file can include only files of its own layer and of those below: each layer has an include folder that
# contains only links to its own folders.

# add_layer(NAME FOLDERS folder... [ABOVE layer...] [LIBRARIES library...] [EXCEPT file...])
# Adds a layer with all .cpp files in these folders, except those after EXCEPT. ABOVE lists the layers that it uses.
function(add_layer NAME)
    cmake_parse_arguments(LAYER "" "" "FOLDERS;ABOVE;LIBRARIES;EXCEPT" ${ARGN})

    set(view ${CMAKE_BINARY_DIR}/include/${NAME})
    file(MAKE_DIRECTORY ${view})
    set(patterns)
    foreach(folder IN LISTS LAYER_FOLDERS)
        # If the folder is only added later, the link works from then on.
        file(CREATE_LINK ${CMAKE_SOURCE_DIR}/${folder} ${view}/${folder} SYMBOLIC)
        list(APPEND patterns ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
    endforeach()

    # Use object libraries. From a static library, the linker would drop classes that only templates or registrations refer to.
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${patterns})
    foreach(file IN LISTS LAYER_EXCEPT)
        list(REMOVE_ITEM sources ${CMAKE_SOURCE_DIR}/${file})
    endforeach()
    if(sources)
        add_library(${NAME} OBJECT ${sources})
        set(scope PUBLIC)
    else()
        add_library(${NAME} INTERFACE)
        set(scope INTERFACE)
    endif()
    target_include_directories(${NAME} ${scope} ${view})
    target_link_libraries(${NAME} ${scope} ${LAYER_ABOVE} ${LAYER_LIBRARIES})
    set_property(GLOBAL PROPERTY LAYERS_BELOW_${NAME} ${LAYER_ABOVE})
endfunction()

# Links a program to these layers and to all layers below them.
function(link_layers PROGRAM)
    set(todo ${ARGN})
    set(all)
    while(todo)
        list(POP_FRONT todo layer)
        if(NOT layer IN_LIST all)
            list(APPEND all ${layer})
            get_property(below GLOBAL PROPERTY LAYERS_BELOW_${layer})
            list(APPEND todo ${below})
        endif()
    endwhile()
    target_link_libraries(${PROGRAM} PRIVATE ${all})
endfunction()

# add_tests(LAYER [WITH other layer...] [PROCESSES number])
# Adds a test program with all files in tests/LAYER and TestKit/LAYER, and with those directly in tests/ and TestKit/. ctest runs it
# as one test, or with PROCESSES as several tests, which share its cases and run at the same time in folders of their own.
function(add_tests LAYER)
    cmake_parse_arguments(TESTS "" "PROCESSES" "WITH" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${LAYER}/*.cpp)
    if(NOT sources)
        return()
    endif()
    file(GLOB shared CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/*.cpp ${CMAKE_SOURCE_DIR}/TestKit/*.cpp
         ${CMAKE_SOURCE_DIR}/TestKit/${LAYER}/*.cpp)
    add_executable(${LAYER}Tests ${sources} ${shared})
    target_include_directories(${LAYER}Tests PRIVATE ${CMAKE_SOURCE_DIR}/tests ${CMAKE_SOURCE_DIR}/TestKit)
    link_layers(${LAYER}Tests ${LAYER} ${TESTS_WITH})
    target_link_libraries(${LAYER}Tests PRIVATE GTest::gtest_main)

    set(processes 1 ${TESTS_PROCESSES})
    list(GET processes -1 processes)
    foreach(process RANGE 1 ${processes})
        set(name ${LAYER})
        if(processes GREATER 1)
            string(APPEND name ${process})
        endif()
        math(EXPR index "${process} - 1")
        add_test(NAME ${name} COMMAND ${LAYER}Tests --gtest_brief=1 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
        set_tests_properties(${name} PROPERTIES ENVIRONMENT "GTEST_TOTAL_SHARDS=${processes};GTEST_SHARD_INDEX=${index}")
    endforeach()
endfunction()
