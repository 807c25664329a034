# Fast builds: the mold linker, ccache, and one precompiled header of the standard library.

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# Compiled once, shared by all rooms; headers of our own stay out of it, so that changing one rebuilds only its readers.
function(use_precompiled_header target)
  if(target STREQUAL "base")
    target_precompile_headers(base PRIVATE ${CMAKE_SOURCE_DIR}/cmake/standard.hpp)
  else()
    target_precompile_headers(${target} REUSE_FROM base)
  endif()
endfunction()

find_program(CCACHE ccache)
if(CCACHE)
  # Checkouts side by side share their objects: paths count relative to the checkout, and the precompiled header
  # counts by what it is made from, since the compiler never writes the same one twice.
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env
    CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
    CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
  add_compile_options(-fpch-preprocess -ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)
  file(SHA256 ${CMAKE_SOURCE_DIR}/cmake/standard.hpp sum)
  string(SHA256 sum "${sum} ${CMAKE_CXX_COMPILER_VERSION} ${CMAKE_CXX_FLAGS_DEBUG} ${CMAKE_CXX_FLAGS_RELEASE} ${CMAKE_BUILD_TYPE}")
  file(WRITE ${CMAKE_BINARY_DIR}/CMakeFiles/base.dir/cmake_pch.hxx.gch.sum "${sum}")
endif()
