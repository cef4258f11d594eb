/*
 * Times whole runs of first_button_qt, from spawn to exit, by the clock.
 */
#include "StartProgram.h"

namespace {

void PaintFirstButtonByQt(benchmark::State& state)
{
    StartProgram(state, "first_button_qt");
}
BENCHMARK(PaintFirstButtonByQt)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
