# Fast builds: the mold linker, the compiler cache, precompiled headers and unity files.

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/compile ${CCACHE})  # checkouts share their objects
endif()

set(CMAKE_PCH_PROLOGUE "")  # our headers are no system headers: their warnings count

# precompiled_header(NAME [USES ...]): compiles cmake/precompiled/NAME.hpp once, for all targets that name it.
function(precompiled_header name)
  cmake_parse_arguments(ARG "" "" "USES" ${ARGN})
  set(target precompiled_${name})
  file(CONFIGURE OUTPUT empty.cpp CONTENT "")
  add_library(${target} OBJECT EXCLUDE_FROM_ALL ${CMAKE_BINARY_DIR}/empty.cpp)
  target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR})
  target_link_libraries(${target} PRIVATE ${ARG_USES})
  target_precompile_headers(${target} PRIVATE <cmake/precompiled/${name}.hpp>)
endfunction()

function(use_precompiled_header target name)
  target_precompile_headers(${target} REUSE_FROM precompiled_${name})
endfunction()

# Replaces the list of sources in `variable` by unity files, each of which includes at most `limit` sources of one
# folder. So a new file changes nothing for other folders, and the files read the same in every checkout.
function(unite variable limit)
  set(folders ${${variable}})
  list(TRANSFORM folders REPLACE "/[^/]*$" "")
  list(REMOVE_DUPLICATES folders)
  set(units "")
  foreach(folder ${folders})
    file(RELATIVE_PATH place ${CMAKE_SOURCE_DIR} ${folder})
    file(GLOB sources RELATIVE ${CMAKE_SOURCE_DIR} ${source_dir_pattern}/${place}/*.cpp)
    list(TRANSFORM sources REPLACE "(.+)" "#include \"\\1\"\n")
    list(LENGTH sources count)
    math(EXPR parts "(${count} + ${limit} - 1) / ${limit}")
    foreach(part RANGE 1 ${parts})
      math(EXPR first "(${part} - 1) * ${count} / ${parts}")
      math(EXPR length "${part} * ${count} / ${parts} - ${first}")
      list(SUBLIST sources ${first} ${length} lines)
      string(JOIN "" text ${lines})
      file(CONFIGURE OUTPUT unity/${place}/${part}.cpp CONTENT "${text}")
      list(APPEND units ${CMAKE_BINARY_DIR}/unity/${place}/${part}.cpp)
    endforeach()
  endforeach()
  set(${variable} ${units} PARENT_SCOPE)
endfunction()
