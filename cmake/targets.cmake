# layer(NAME FOLDERS a b WITHOUT b/c USES lower LINKS x PRIVATE_LINKS y): a static library of src/a and src/b.
#
# Its include path is a folder of links to just these folders, so that an include from a lower
# target to a higher one finds no file.
function(layer name)
    cmake_parse_arguments(arg "TOP" "ROOT" "FOLDERS;WITHOUT;USES;LINKS;PRIVATE_LINKS;OPTIONS" ${ARGN})
    set(view ${CMAKE_BINARY_DIR}/include/${name})
    file(MAKE_DIRECTORY ${view})
    set(patterns)
    if(arg_ROOT)
        file(CREATE_LINK ${CMAKE_SOURCE_DIR}/${arg_ROOT} ${view}/${arg_ROOT} SYMBOLIC)
        list(APPEND patterns ${CMAKE_SOURCE_DIR}/${arg_ROOT}/*.cpp)
    endif()
    foreach(folder ${arg_FOLDERS})
        file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${folder} ${view}/${folder} SYMBOLIC)
        list(APPEND patterns ${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp)
    endforeach()

    if(arg_TOP)    # the highest target sees all of src/, and the files directly in src/ are its own
        set(view ${CMAKE_SOURCE_DIR}/src)
        file(GLOB tops CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/*.cpp)
    endif()

    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${patterns})
    list(APPEND sources ${tops})
    list(FILTER sources EXCLUDE REGEX "_main\\.cpp$")
    foreach(folder ${arg_WITHOUT})
        list(FILTER sources EXCLUDE REGEX "/src/${folder}/")
    endforeach()
    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${view})
    target_compile_options(${name} PRIVATE ${arg_OPTIONS})
    target_link_libraries(${name} PUBLIC ${arg_USES} ${arg_LINKS} PRIVATE ${arg_PRIVATE_LINKS})
endfunction()
