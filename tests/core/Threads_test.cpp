#include "zylcore/threads/Threads.h"

#include <gtest/gtest.h>

#include <set>
#include <thread>

namespace zylcore::threads {
namespace {

TEST(ThreadsTest, IdentifiersAreNeverGivenTwice)
{
    std::set<ULong32> identifiers{GetCurrentThreadID(), GetCurrentThreadID()};
    for (int i = 0; i < 3; ++i)
        std::thread([&] { identifiers.insert(GetCurrentThreadID()); }).join();
    EXPECT_EQ(identifiers.size(), 4u);
}

} // namespace
} // namespace zylcore::threads
