/*
 * Counts living objects to check that a scoped pointer deletes what it owns just once, also when
 * it is reset to the pointer it already holds or goes out of scope.
 */
#include "zylcore/objects/ScIncDec.h"
#include "zylcore/objects/ScopedPtr.h"

#include <gtest/gtest.h>

namespace zylcore::utility {
namespace {

TEST(ScopedPtrTest, DeletesWhatItOwnsOnce)
{
    int alive = 0;
    using Counted = ScIncDec<int>;
    {
        ScopedPtr<Counted> owner(new Counted(&alive));
        owner.Reset(owner.Get());
        EXPECT_EQ(alive, 1);
        owner.Reset(new Counted(&alive));
        EXPECT_EQ(alive, 1);
        owner.Reset(nullptr);
        EXPECT_EQ(alive, 0);
        owner.Reset(new Counted(&alive));
    }
    EXPECT_EQ(alive, 0);
}

} // namespace
} // namespace zylcore::utility
