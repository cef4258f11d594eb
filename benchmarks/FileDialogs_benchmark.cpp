/*
 * Times how long a file dialog takes to open on a folder, scroll and select, and how long reading
 * and sorting the same kind of folder takes without a dialog. FullFolder makes a temporary folder
 * outside the timed loops and deletes it at the end. ShowFolder queues the pointer and key events
 * first and then calls the dialog, which blocks until the queued Escape closes it. The dialog
 * benchmarks differ in the step they hand over and how often it runs.
 */
#include "ViewWindow.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>
#include <random>
#include <string>
#include <vector>

namespace {

// A folder with so many empty files
class FullFolder {
public:
    explicit FullFolder(int files)
    {
        std::filesystem::create_directory(path);
        // Steps through the numbers out of order: with 20000 files they begin 0, 7919, 15838,
        // 3757. The names stay distinct as long as files is no multiple of the prime 7919. With no
        // files the loop never reaches the modulo.
        for (int i = 0; i < files; ++i)
            std::ofstream(path / ("Scene " + std::to_string(i * 7919 % files) + ".mov"));
    }
    ~FullFolder() { std::filesystem::remove_all(path); }

    std::filesystem::path const path =
        std::filesystem::temp_directory_path() / std::to_string(std::random_device()());
};

void Files_ReadAndSortNames(benchmark::State& state)
{
    FullFolder const folder(static_cast<int>(state.range(0)));
    for (auto _ : state) {
        std::vector<std::string> names;
        for (auto const& entry : std::filesystem::directory_iterator(folder.path))
            names.push_back(entry.path().filename().string());
        std::sort(names.begin(), names.end());
        benchmark::DoNotOptimize(names.data());
    }
}
BENCHMARK(Files_ReadAndSortNames)->Arg(20000)->Unit(benchmark::kMillisecond);

// The window opens on the folder, people do something some times with the pointer over the files,
// and give up.
void ShowFolder(benchmark::State& state, int times = 0,
    std::function<void(platform::TestDesk&)> const& step = nullptr)
{
    FullFolder const folder(static_cast<int>(state.range(0)));
    benchmarks::Window window; // the program that asks
    platform::TestDesk& desk = window.desk;
    std::wstring const path = folder.path.wstring();
    for (auto _ : state) {
        wchar_t file[300] = L"";
        OPENFILENAMEW dialog = {};
        dialog.lStructSize = sizeof dialog;
        dialog.lpstrFile = file;
        dialog.nMaxFile = 300;
        dialog.lpstrInitialDir = path.c_str();
        dialog.Flags = OFN_ALLOWMULTISELECT;
        desk.Later([&] { desk.MoveTo({960, 500}); });
        // step may stay null while times is 0, since nothing calls it then. The queued lambdas
        // refer to locals, so they have to run before the dialog returns.
        for (int i = 0; i < times; ++i)
            desk.Later([&] { step(desk); });
        desk.Later([&] { desk.Press(VK_ESCAPE); });
        GetOpenFileNameW(&dialog);
    }
}

void Files_OpenFolder(benchmark::State& state)
{
    ShowFolder(state);
}
BENCHMARK(Files_OpenFolder)->Arg(0)->Arg(20000)->Unit(benchmark::kMillisecond);

void Files_ScrollHundredTimes(benchmark::State& state)
{
    ShowFolder(state, 100, [](platform::TestDesk& desk) { desk.Wheel(-1); });
}
BENCHMARK(Files_ScrollHundredTimes)->Arg(200)->Arg(20000)->Unit(benchmark::kMillisecond);

void Files_SelectAllTenTimes(benchmark::State& state)
{
    ShowFolder(state, 10, [](platform::TestDesk& desk) {
        desk.Click({960, 500});
        desk.Press('A', {VK_CONTROL});
    });
}
BENCHMARK(Files_SelectAllTenTimes)->Arg(200)->Arg(20000)->Unit(benchmark::kMillisecond);

} // namespace
