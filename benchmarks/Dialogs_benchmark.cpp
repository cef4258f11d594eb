/*
 * Times two calls on an open modal progress dialog: a tiny step of progress, and ModalDuring with
 * nothing to do. Job opens the dialog and makes each call once up front, which keeps first-time
 * work out of the loops, and its destructor ends the modal state.
 */
#include "ViewWindow.h"
#include "zylui/dialogs/UI_ProgressDialog.h"

#include <benchmark/benchmark.h>

namespace {

using namespace zylui;

// A job calls both of these at every step.
class Job : public benchmarks::Window {
public:
    Job()
    {
        mDialog->BeginModal();
        Step();
        mDialog->ModalDuring();
    }
    ~Job() { mDialog->EndModal(); }

    void Step() { mDialog->SetProgress(++mDone, 4'000'000'000, UTF16String()); } // no pixel further
    void Listen() { mDialog->ModalDuring(); }

private:
    // Half of the total, so each step adds one part in 4,000,000,000. Both numbers fit an unsigned
    // long of 32 bits.
    unsigned long mDone = 2'000'000'000;
    boost::intrusive_ptr<dialogs::UI_ProgressDialog> mDialog{new dialogs::UI_ProgressDialog(
        ui::UI_NodeManager::Get()->GetOSDrawSupplier(), L"Export", L"", HWND(), false, true)};
};

void ListenWhileNothingHappens(benchmark::State& state)
{
    Job job;
    for (auto _ : state)
        job.Listen();
}
BENCHMARK(ListenWhileNothingHappens);

void ReportSmallSteps(benchmark::State& state)
{
    Job job;
    for (auto _ : state)
        job.Step();
}
BENCHMARK(ReportSmallSteps);

} // namespace
