/*
 * Checks how often a failing action is run again, and how much memory is asked for between the
 * runs.
 */
#include "zylui/drawbot/RetryOnLowMemory.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>
#include <vector>

namespace zylui::drawbot {
namespace {

TEST(RetryOnLowMemory, GoesOnWhileMemoryCanBeFreed)
{
    zylcore::config::ErrorManager manager;
    std::vector<unsigned long long> asked;
    int runs = 0;
    // The action throws its own run number, so the text returned tells how many times it ran;
    // "none" means that nothing was thrown.
    auto const failure = [&](int attempts) -> std::string {
        try {
            runs = 0;
            asked.clear();
            RetryOnLowMemory(
                manager, 1000, [&] { throw std::runtime_error(std::to_string(++runs)); }, attempts);
            return "none";
        } catch (std::runtime_error const& error) {
            return error.what();
        }
    };

    // With no memory source the first failure is final.
    EXPECT_EQ(failure(3), "1");
    manager.SetMemorySource([&](unsigned long long bytes) {
        asked.push_back(bytes);
        return true;
    });
    EXPECT_EQ(failure(3), "3");
    // The second request is a tenth larger, and none follows the last failure.
    EXPECT_EQ(asked, (std::vector<unsigned long long>{1000, 1100}));
    EXPECT_EQ(failure(1), "1");
    EXPECT_EQ(failure(0), "none");
}

} // namespace
} // namespace zylui::drawbot
