# Flags that every target shares.
add_library(qor_flags INTERFACE)
target_include_directories(qor_flags INTERFACE ${CMAKE_SOURCE_DIR})
target_compile_options(qor_flags INTERFACE
  -Wall -Wextra -Werror -Wno-missing-field-initializers -Wno-overloaded-virtual
  -Wno-potentially-evaluated-expression                                 # typeid(*pointer) is meant to look
  -fwrapv -ffp-contract=off)                                            # the server repeats every sum and product
if(QOR_SANITIZE)
  target_compile_options(qor_flags INTERFACE -fsanitize=address,undefined -fno-sanitize-recover=undefined)
  target_compile_definitions(qor_flags INTERFACE _GLIBCXX_ASSERTIONS)   # a wrong index, an empty optional
  target_link_options(qor_flags INTERFACE -fsanitize=address,undefined)
endif()

# qor_library(NAME LIBRARY...): all sources and headers below the current folder as one library, but for subfolders that have their own.
function(qor_library name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS *.h)
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  get_property(others DIRECTORY PROPERTY SUBDIRECTORIES)
  foreach(other ${others})
    file(GLOB_RECURSE theirs ${other}/*.cpp ${other}/*.h)
    list(REMOVE_ITEM sources ${theirs})
    list(REMOVE_ITEM headers ${theirs})
  endforeach()
  add_library(${name} STATIC ${sources})
  target_link_libraries(${name} PUBLIC qor_flags ${ARGN})
  if(name STREQUAL qor_client)
    qor_precompile(${name} qor_game_headers)
  else()
    qor_precompile(${name} qor_language_headers)
  endif()
  qor_unite(${sources})
  list(TRANSFORM sources REPLACE "\\.cpp$" ".h")                         # a source includes its own header first: a build without precompiled
  list(REMOVE_ITEM headers ${sources})                                  # headers tries it alone, see README.md; the others are tried always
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

# Headers that many sources include are read once: three times faster for a client's source, four times for a test.
function(qor_precompile name headers)
  target_precompile_headers(${name} REUSE_FROM ${headers})
  add_dependencies(${name} qor_header_sums)
endfunction()

function(qor_header_set name)
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/${name}.cpp CONTENT "// only headers\n")              # left alone when it is there
  add_library(${name} OBJECT ${CMAKE_BINARY_DIR}/${name}.cpp)
  target_link_libraries(${name} PRIVATE qor_flags)
  target_include_directories(${name} PRIVATE ${CMAKE_BINARY_DIR}/generated)
  target_precompile_headers(${name} PRIVATE ${ARGN})
  add_dependencies(${name} qor_records)
  set_property(GLOBAL APPEND PROPERTY qor_header_sets ${name})
endfunction()

set(language <algorithm> <array> <chrono> <coroutine> <cstdint> <deque> <exception> <functional> <list> <map> <memory> <optional> <span>
    <stdexcept> <string> <string_view> <tuple> <type_traits> <typeindex> <typeinfo> <unordered_map> <utility> <variant> <vector>)
set(game engine/config/config.h engine/game/game.h engine/game/metagame.h engine/player/player.h platform/content/content.h
    platform/scene/view.h platform/ui/button.h platform/ui/text.h platform/ui/ui.h)               # no events: they change often
list(TRANSFORM game REPLACE "(.+)" "<\\1>")                               # in brackets: else their full path would be written
qor_header_set(qor_language_headers ${language})
qor_header_set(qor_game_headers ${language} ${game})
find_package(GTest REQUIRED)
qor_header_set(qor_test_headers ${language} <gmock/gmock.h>)              # for what knows nothing of the game
qor_header_set(qor_game_test_headers ${language} ${game} <gmock/gmock.h> <tests/support/test_game.h>)
target_link_libraries(qor_test_headers PRIVATE GTest::gmock)
target_link_libraries(qor_game_test_headers PRIVATE GTest::gmock)

# The compiler's cache knows a set by the sum of its headers, as its bytes differ from checkout to checkout.
get_property(sets GLOBAL PROPERTY qor_header_sets)
add_custom_target(qor_header_sums
  COMMAND ${CMAKE_SOURCE_DIR}/tools/sum-headers ${CMAKE_BINARY_DIR} "${CMAKE_CXX_COMPILER_VERSION} ${CMAKE_BUILD_TYPE} ${QOR_SANITIZE}" ${sets} VERBATIM)
add_dependencies(qor_header_sums qor_records)
