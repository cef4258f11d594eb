#include "ViewWindow.h"
#include "zylui/entry/UI_TextCrawl.h"

#include <benchmark/benchmark.h>

namespace {

using namespace zylui;

// A frame costs by the lines in view, however long the text is.
void PaintCrawl(benchmark::State& state)
{
    benchmarks::Window window;
    auto const crawl = window.Fill(new controls::UI_TextCrawl);
    UTF16String text;
    for (int i = 0; i < state.range(0); ++i)
        text += L"Camera assistant " + std::to_wstring(i) + L"\r";
    crawl->SetCrawlText(text.c_str());
    crawl->SetCrawlRate(0); // each frame shows the same lines
    window.desk.Run();
    for ([[maybe_unused]] auto _ : state) {
        crawl->UI_InvalidateAll();
        window.desk.Run();
    }
}
BENCHMARK(PaintCrawl)->Arg(100)->Arg(10'000)->Unit(benchmark::kMicrosecond);

} // namespace
