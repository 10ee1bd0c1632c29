# Compiler settings, cache and linker.
find_program(CCACHE ccache)
if(CCACHE)
    # Precompiled headers name their files in full, so what is made with them can't be shared between folders.
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_DEPEND=1 CCACHE_INODECACHE=1
        CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

add_compile_options(-Wall -Wextra -Wpedantic -Wno-missing-field-initializers)
if(CMAKE_COMPILER_IS_GNUCXX)    # it warns falsely inside its own string and vector code when it optimises
    add_compile_options(-Wno-restrict -Wno-array-bounds -Wno-stringop-overflow -Wno-stringop-overread
        -Wno-maybe-uninitialized -Wno-dangling-pointer)
else()    # Clang warns about what GCC's library still uses itself; it alone knows -Wcomma, which lets void calls pass
    add_compile_options(-Wno-deprecated-declarations -Wcomma)
endif()
set(CMAKE_CXX_FLAGS_RELWITHDEBINFO "-O2 -g1")
if(SANITIZE)
    add_compile_options(-fsanitize=address,undefined -fno-omit-frame-pointer -fno-sanitize-recover=undefined)
    add_link_options(-fsanitize=address,undefined)
endif()
