#include "zylui/drawbot/RetryOnLowMemory.h"

#include <algorithm>

namespace zylui::drawbot {

void RetryOnLowMemory(zylcore::config::ErrorManager& manager, std::size_t bytes,
    boost::function<void()> const& action, int attempts)
{
    constexpr std::size_t kMostExtra = 2 * 1024 * 1024;

    std::size_t extra = 0;
    for (int attempt = 1; attempt < attempts; ++attempt) {
        zylcore::config::DeferredErrorReporter reporter(manager);
        try {
            action();
            return;
        } catch (...) {
            reporter.SetReportErrorWhenFinished(false);
            if (!manager.FreeMemory(bytes + extra))
                throw;
        }
        extra = std::min(extra + (bytes + 5) / 10, kMostExtra);
    }
    if (attempts > 0)
        action();
}

} // namespace zylui::drawbot
