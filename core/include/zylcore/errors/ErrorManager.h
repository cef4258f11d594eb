#pragma once

#include "zylcore/errors/Error.h"

#include <boost/function.hpp>

namespace zylcore::config {

// Guards the places where errors must end, and reports them as lines of debug output.
class ZYLCORE_API ErrorManager {
public:
    static ErrorManager& Get(bool = false);

    // Runs the function and lets no exception out: errors that ask for it and all foreign
    // exceptions are reported. False after an exception.
    template <class Function> bool Run(Function const& function) noexcept
    {
        try {
            function();
            return true;
        } catch (...) {
            ReportException();
            return false;
        }
    }

    // Between the two, reports of this thread wait, since showing them could paint again.
    void EnterPaint();
    void LeavePaint() noexcept;

    // Asks the host to free memory and answers whether it did.
    bool FreeMemory(unsigned long long bytes);
    void SetMemorySource(boost::function<bool(unsigned long long)> source);

private:
    static void ReportException() noexcept; // that is being handled

    boost::function<bool(unsigned long long)> mMemorySource;
};

// Holds back the reports of this thread while it lives, then delivers or drops them.
class ZYLCORE_API DeferredErrorReporter {
public:
    explicit DeferredErrorReporter(ErrorManager& manager);
    ~DeferredErrorReporter();
    DeferredErrorReporter(DeferredErrorReporter const&) = delete;
    DeferredErrorReporter& operator=(DeferredErrorReporter const&) = delete;

    void SetReportErrorWhenFinished(bool report) { mReport = report; }

private:
    std::size_t mFirst;
    bool mReport = true;
};

} // namespace zylcore::config
