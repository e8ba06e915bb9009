# Flags that every target shares.
add_library(qor_flags INTERFACE)
target_include_directories(qor_flags INTERFACE ${CMAKE_SOURCE_DIR})
target_compile_options(qor_flags INTERFACE
  -Wall -Wextra -Werror -Wno-restrict -Wno-missing-field-initializers   # the two give false alarms in g++ 12
  "$<$<CONFIG:Release>:-Wno-use-after-free;-Wno-stringop-overflow>"     # so do these, when it optimises
  -fwrapv -ffp-contract=off)                                            # the server repeats every sum and product
if(CMAKE_UNITY_BUILD)
  target_compile_options(qor_flags INTERFACE -Wno-subobject-linkage)    # taken for a header, a source file may use its own types
endif()
if(QOR_SANITIZE)
  target_compile_options(qor_flags INTERFACE -fsanitize=address,undefined -fno-sanitize-recover=undefined)
  target_link_options(qor_flags INTERFACE -fsanitize=address,undefined)
endif()

# qor_library(NAME LIBRARY...): all sources and headers below the current folder as one library.
function(qor_library name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS *.h)
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  add_library(${name} STATIC ${sources})
  target_link_libraries(${name} PUBLIC qor_flags ${ARGN})
  qor_precompile(${name})
  qor_unite(${sources})
  target_sources(${name} PUBLIC FILE_SET HEADERS BASE_DIRS ${CMAKE_SOURCE_DIR} FILES ${headers})
endfunction()

# Where CMAKE_UNITY_BUILD is on, the files of one folder are compiled together, a dozen at a time: half the work.
function(qor_unite)
  foreach(source ${ARGN})
    cmake_path(GET source PARENT_PATH folder)
    cmake_path(RELATIVE_PATH folder BASE_DIRECTORY ${CMAKE_SOURCE_DIR})
    string(MAKE_C_IDENTIFIER ${folder} group)
    math(EXPR batch "${count_${group}}+0")
    math(EXPR count_${group} "${batch}+1")
    math(EXPR batch "${batch}/12")
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${group}_${batch})
  endforeach()
endfunction()

# Standard headers only: they never change, so nothing is rebuilt for them.
function(qor_precompile name)
  target_precompile_headers(${name} REUSE_FROM qor_precompiled)
endfunction()

file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/precompiled.cpp CONTENT "// only headers\n")        # left alone when it is there
add_library(qor_precompiled OBJECT ${CMAKE_BINARY_DIR}/precompiled.cpp)
target_link_libraries(qor_precompiled PRIVATE qor_flags)
target_precompile_headers(qor_precompiled PRIVATE
  <algorithm> <array> <chrono> <coroutine> <cstdint> <deque> <exception> <functional> <list> <map> <memory> <optional> <span>
  <stdexcept> <string> <string_view> <tuple> <type_traits> <typeindex> <typeinfo> <unordered_map> <utility> <variant> <vector>)
# The cache knows the precompiled headers by this text, as their bytes differ from checkout to checkout.
file(WRITE ${CMAKE_BINARY_DIR}/CMakeFiles/qor_precompiled.dir/cmake_pch.hxx.gch.sum
  "${CMAKE_CXX_COMPILER_VERSION} ${CMAKE_BUILD_TYPE} ${QOR_SANITIZE} 1\n")
