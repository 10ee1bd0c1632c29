/*
 * Runs a script in a Lua state of its own, which is closed when run() returns. run() enters
 * runProgram() through a protected call; that opens the libraries, registers print and the offered
 * commands, sets the step hook, then loads and calls the code. An error that the script doesn't
 * catch jumps back to run() and becomes the result's error, while the output printed until then is
 * kept. Allocator, hook and callbacks share one Run.
 */
#include "core/script.h"

#include <cstdlib>
#include <lua.hpp>
#include <memory>

namespace {
constexpr int kStepsBetweenChecks = 1000;

// What one run shares with the library's callbacks. An error there leaves by a long jump, which runs no destructors:
// whatever owns memory lives here and not in the callbacks.
struct Run {
    Script::Limits limits;
    int steps = 0;
    std::size_t bytes = 0;
    std::string output;
    std::string answer;
};

// The state's extra space holds a pointer to the Run; run() puts it there before a callback can
// ask for it.
Run& runOf(lua_State* lua) { return **static_cast<Run**>(lua_getextraspace(lua)); }

void* allocate(void* user, void* old, std::size_t oldSize, std::size_t size) {
    Run& run = *static_cast<Run*>(user);
    // For a new block Lua passes the kind of object in oldSize, not a size, so it counts as 0.
    const std::size_t before = old ? oldSize : 0;
    // Only growth is refused: with 900 of 1000 bytes used, a block of 100 may grow to 200 but not
    // to 201.
    if (size > before && run.bytes + size - before > run.limits.bytes) return nullptr;
    if (size == 0) {
        std::free(old);
        run.bytes -= before;
        return nullptr;
    }
    void* fresh = std::realloc(old, size);
    if (fresh) run.bytes += size - before;
    return fresh;
}

// Once the steps are used up, every further one fails, so that a script can't catch the error and go on.
void countSteps(lua_State* lua, lua_Debug*) {
    Run& run = runOf(lua);
    // With the default limit of 10,000,000 steps, the 10,000th call stops the script.
    run.steps += kStepsBetweenChecks;
    if (run.steps < run.limits.steps) return;
    lua_sethook(lua, countSteps, LUA_MASKCOUNT, 1);
    luaL_error(lua, "the script takes too long");
}

int print(lua_State* lua) {
    for (int i = 1, count = lua_gettop(lua); i <= count; ++i) {
        std::size_t size = 0;
        const char* text = luaL_tolstring(lua, i, &size);
        Run& run = runOf(lua);
        if (run.output.size() + size > run.limits.bytes) return luaL_error(lua, "the script prints too much");
        if (i > 1) run.output += '\t';
        run.output.append(text, size);
        lua_pop(lua, 1);
    }
    runOf(lua).output += '\n';
    return 0;
}

bool callCommand(lua_State* lua, std::string& answer) {
    const auto& command = *static_cast<const Script::Command*>(lua_touserdata(lua, lua_upvalueindex(1)));
    // Exceptions end here, and the vector is gone before command() raises the error: neither may
    // meet Lua's long jump.
    try {
        std::vector<std::string> arguments;
        for (int i = 1; i <= lua_gettop(lua); ++i) arguments.emplace_back(lua_tostring(lua, i));
        answer = command(arguments);
        return true;
    } catch (const std::exception& error) {
        answer = error.what();
        return false;
    }
}

int command(lua_State* lua) {
    // Converting can raise an error, so it is done before callCommand() makes its vector.
    for (int i = 1, count = lua_gettop(lua); i <= count; ++i) {
        luaL_tolstring(lua, i, nullptr);
        lua_replace(lua, i);
    }
    std::string& answer = runOf(lua).answer;
    const bool done = callCommand(lua, answer);
    lua_pushlstring(lua, answer.data(), answer.size());
    return done ? 1 : lua_error(lua);
}

void remove(lua_State* lua, std::initializer_list<const char*> names) {
    for (const char* name : names) {
        lua_pushnil(lua);
        lua_setfield(lua, -2, name);
    }
}

void openSafeParts(lua_State* lua) {
    luaL_requiref(lua, "_G", luaopen_base, 1);
    // Without metatables no finalizer can run where steps aren't counted.
    remove(lua, {"dofile", "loadfile", "load", "setmetatable", "collectgarbage"});
    luaL_requiref(lua, "table", luaopen_table, 1);
    luaL_requiref(lua, "math", luaopen_math, 1);
    luaL_requiref(lua, "utf8", luaopen_utf8, 1);
    luaL_requiref(lua, "string", luaopen_string, 1);
    remove(lua, {"dump"});
    lua_settop(lua, 0);
}

struct Program {
    std::string_view code;
    const std::map<std::string, Script::Command>& commands;
};

int runProgram(lua_State* lua) {
    const auto& program = *static_cast<const Program*>(lua_touserdata(lua, 1));
    openSafeParts(lua);
    lua_register(lua, "print", print);
    for (const auto& [name, function] : program.commands) {
        // Elements of a map keep their address, so the closure can hold a bare pointer.
        lua_pushlightuserdata(lua, const_cast<Script::Command*>(&function));
        lua_pushcclosure(lua, command, 1);
        lua_setglobal(lua, name.c_str());
    }
    lua_sethook(lua, countSteps, LUA_MASKCOUNT, kStepsBetweenChecks);
    // "t" takes source text only and refuses precompiled code.
    if (luaL_loadbufferx(lua, program.code.data(), program.code.size(), "=script", "t") != LUA_OK)
        return lua_error(lua);
    lua_call(lua, 0, 0);
    return 0;
}
}  // namespace

Script::Result Script::run(std::string_view code, Limits limits) const {
    // Declared before the state, since lua_close() still frees through allocate() and needs the
    // Run.
    Run run{.limits = limits};
    const std::unique_ptr<lua_State, decltype(&lua_close)> lua(lua_newstate(allocate, &run), lua_close);
    if (!lua) return {.error = "not enough memory"};
    *static_cast<Run**>(lua_getextraspace(lua.get())) = &run;
    Program program{code, commands_};
    // Neither push allocates, so no error can arise outside the protected call.
    lua_pushcfunction(lua.get(), runProgram);
    lua_pushlightuserdata(lua.get(), &program);
    Result result;
    if (lua_pcall(lua.get(), 1, 0, 0) != LUA_OK) {
        // Null when the script raised something that is neither text nor number, such as a table.
        const char* error = lua_tostring(lua.get(), -1);
        result.error = error ? error : "the script failed";
    }
    result.output = std::move(run.output);
    return result;
}
