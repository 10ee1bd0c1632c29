#include "core/script.h"

#include <gtest/gtest.h>

#include <stdexcept>

TEST(Script, PrintsAndCallsWhatIsOffered) {
    Script script;
    script.offer("gems", [](const auto& arguments) { return arguments.at(0) + " gems"; });
    script.offer("fail", [](const auto&) -> std::string { throw std::runtime_error("no such building"); });
    const auto result = script.run("print('a', 1 + 1, nil) print(gems(5)) fail()");
    EXPECT_EQ(result.output, "a\t2\tnil\n5 gems\n");
    EXPECT_NE(result.error.find("no such building"), std::string::npos);
}

TEST(Script, ReachesNothingOutside) {
    const auto result = Script().run(
        "for _, name in ipairs{'io', 'os', 'package', 'require', 'dofile', 'loadfile', 'load', 'debug', 'coroutine'} "
        "do "
        "if _G[name] then print(name) end end");
    EXPECT_EQ(result.output, "");
    EXPECT_EQ(result.error, "");
    EXPECT_NE(Script().run("\x1bLua").error, "") << "precompiled code can break the interpreter";
}

TEST(Script, EndsAfterItsShare) {
    for (const auto* greedy : {"while true do end", "while true do pcall(function() while true do end end) end",
                               "local s = 'x' while true do s = s .. s end", "string.rep('x', 1 << 40)",
                               "local t = {} while true do t[#t + 1] = {} end", "while true do print('xxxxxxxx') end",
                               "local function f() return f() + 1 end f()"})
        EXPECT_NE(Script().run(greedy, {.steps = 1'000'000, .bytes = 4 << 20}).error, "") << greedy;
}
