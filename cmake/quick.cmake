# The build for the loop of editing and trying (preset "quick"). Compiling is mostly reading the same headers again, so
# those that seldom change are precompiled, and only what tours spend their time in is optimised.
# A missing include goes unnoticed here: ./test has the last word.
set(standard_headers <algorithm> <any> <array> <chrono> <cmath> <deque> <filesystem> <functional> <future> <list> <map>
    <memory> <numeric> <optional> <ranges> <set> <span> <string> <unordered_map> <variant> <vector> <fmt/format.h>)
set(model_headers ${standard_headers} <messages/all.h> <config/tables.h> <core/log.h> <core/signal.h> <player/village.h>)
set(game_headers ${model_headers} <net/requests.h> <engine/draw/pictures.h> <engine/figure/figure.h>
    <engine/figure/figure_art.h> <engine/layout/bind.h> <engine/node/action.h> <engine/node/stage.h>
    <engine/widget/button.h> <engine/widget/image_view.h> <engine/widget/label.h> <engine/widget/list_view.h>)

function(quickly optimisation headers)
    foreach(target ${ARGN})
        if(TARGET ${target})
            target_compile_options(${target} PRIVATE ${optimisation} "SHELL:-Xclang -fno-pch-timestamp")
            target_precompile_headers(${target} PRIVATE ${headers})
        endif()
    endforeach()
endfunction()

quickly(-O2 "${standard_headers}" core engine)
quickly(-O2 "${model_headers}" battle)
quickly(-O0 "${model_headers}" model server)
quickly(-O0 "${game_headers}" game tours)
quickly(-O0 "${standard_headers};<gmock/gmock.h>" core_tests engine_tests)
quickly(-O0 "${model_headers};<gmock/gmock.h>" model_tests battle_tests server_tests)
quickly(-O0 "${game_headers};<gmock/gmock.h>" game_tests flow_tests)
