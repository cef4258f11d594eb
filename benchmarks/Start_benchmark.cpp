/*
 * Times whole runs of first_button, from spawn to exit.
 */
#include "StartProgram.h"

namespace {

void PaintFirstButton(benchmark::State& state)
{
    StartProgram(state, "first_button");
}
BENCHMARK(PaintFirstButton)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
