#pragma once

// From the start of a program beside the benchmarks to its first painted button.

#include <benchmark/benchmark.h>

#include <filesystem>
#include <spawn.h>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

inline void StartProgram(benchmark::State& state, char const* name)
{
    std::string path = std::filesystem::read_symlink("/proc/self/exe").replace_filename(name);
    char* const arguments[] = {path.data(), nullptr};
    for ([[maybe_unused]] auto _ : state) {
        pid_t program = 0;
        int status = -1;
        if (posix_spawn(&program, path.c_str(), nullptr, nullptr, arguments, environ) == 0)
            waitpid(program, &status, 0);
        if (status != 0)
            return state.SkipWithError("The program did not get to its end.");
    }
}
