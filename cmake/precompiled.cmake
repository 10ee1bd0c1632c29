# Compiling is mostly reading the same headers again, so these are compiled once for each target. What includes messages
# or design tables isn't among them: it would save nothing, and each change there would rebuild nearly everything.
set(common_headers <algorithm> <any> <array> <chrono> <cmath> <deque> <filesystem> <functional> <future> <list> <map>
    <memory> <numeric> <optional> <ranges> <set> <span> <string> <unordered_map> <variant> <vector> <fmt/format.h>
    <core/lifetime.h> <core/log.h> <core/signal.h>)
set(game_headers ${common_headers} <engine/draw/pictures.h> <engine/figure/figure.h> <engine/figure/figure_art.h>
    <engine/layout/bind.h> <engine/node/action.h> <engine/node/stage.h> <engine/widget/button.h>
    <engine/widget/image_view.h> <engine/widget/label.h> <engine/widget/list_view.h>)

function(precompile headers)
    foreach(target ${ARGN})
        if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)    # so that ccache knows them again
            target_compile_options(${target} PRIVATE "SHELL:-Xclang -fno-pch-timestamp")
        endif()
        target_precompile_headers(${target} PRIVATE ${headers})
    endforeach()
endfunction()

precompile("${common_headers}" core engine model battle server)
precompile("${game_headers}" game tours)
precompile("${common_headers};<gmock/gmock.h>" core_tests engine_tests model_tests battle_tests server_tests)
precompile("${game_headers};<gmock/gmock.h>" game_tests flow_tests)
