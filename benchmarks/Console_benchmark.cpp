/*
 * Measures posting a line to a console view from one or eight threads, beside a push into a vector
 * under a mutex, and showing a line after a number of others. Threads of one benchmark share their
 * target through static variables.
 */
#include "ViewWindow.h"
#include "zylui/panels/ConsoleView.h"

#include <benchmark/benchmark.h>

#include <memory>
#include <mutex>
#include <vector>

// What an open console costs those who write, beside a locked push into a queue
namespace {

using namespace zylui;

constexpr char kLine[] = "Decoded frame 1200 of 3000 in 12 ms\r\n";

void PushLocked(benchmark::State& state)
{
    static std::mutex mutex;
    static std::vector<UTF8String> lines;
    UTF8String const line = kLine;
    for ([[maybe_unused]] auto _ : state) {
        std::lock_guard const lock(mutex);
        lines.push_back(line);
        // Keeps memory bounded; clearing retains the capacity, so later pushes need not grow the
        // vector again.
        if (lines.size() == 1000)
            lines.clear();
    }
}
BENCHMARK(PushLocked)->Threads(1)->Threads(8);

struct Program : benchmarks::Window {
    boost::intrusive_ptr<sharedui::ConsoleView> const console =
        Fill(new sharedui::ConsoleView(ui::UI_NodeManager::Get()->GetOSDrawSupplier()));
};

void WriteLine(benchmark::State& state)
{
    static std::unique_ptr<Program> program;
    bool const isMainThread = state.thread_index() == 0;
    // The threads wait for each other at the start and end of the loop, so the others find the
    // program ready, and it is destroyed only after their last post.
    if (isMainThread)
        program = std::make_unique<Program>();
    UTF8String const line = kLine;
    int count = 0;
    for ([[maybe_unused]] auto _ : state) {
        program->console->PostBuffer(line);
        if (isMainThread && ++count % 1000 == 0)
            program->console->ClearOutput();
    }
    if (isMainThread)
        program.reset();
}
BENCHMARK(WriteLine)->Threads(1)->Threads(8);

// By the lines that are shown already
void ShowLine(benchmark::State& state)
{
    Program program;
    for (int i = 0; i < state.range(0); ++i)
        program.console->PostBuffer(kLine);
    // Shows the earlier lines before timing starts.
    program.desk.Run();
    // The limit is static, so it is put back after the loop for later benchmarks.
    Long32 const longest = std::exchange(sharedui::ConsoleView::kMaxLineCount, 1 << 30);
    for ([[maybe_unused]] auto _ : state) {
        program.console->PostBuffer(kLine);
        program.desk.Run();
    }
    sharedui::ConsoleView::kMaxLineCount = longest;
}
// The number of passes is fixed because each one adds a line: 10 lines grow to 510.
BENCHMARK(ShowLine)->Arg(10)->Arg(5000)->Iterations(500)->Unit(benchmark::kMicrosecond);

} // namespace
