/*
 * Checks that counted objects are deleted exactly once, even if they refer to themselves while
 * they are built or destroyed. Window does so in its constructor and destructor and counts
 * deletions in the caller's variable.
 */
#include "zylcore/objects/RefCountedObject.h"

#include <gtest/gtest.h>

namespace zylcore::utility {
namespace {

// Holds itself for a moment at both ends of its life, as an object does that dispatches messages
// then.
class Window : public RefCountedObject {
public:
    explicit Window(int& deleted)
        : mDeleted(deleted)
    {
        // Nobody holds the object yet, so HoldIfCounted gives nothing.
        EXPECT_FALSE(HoldIfCounted(this));
    }
    ~Window() override
    {
        // This brings the count up and back to zero during destruction, which must not delete the
        // object again.
        boost::intrusive_ptr<Window>(this).reset();
        EXPECT_FALSE(HoldIfCounted(this));
        ++mDeleted;
    }

private:
    int& mDeleted;
};

TEST(RefCountedObjectTest, IsDeletedOnceWithItsLastReference)
{
    int deleted = 0;
    boost::intrusive_ptr<Window> first(new Window(deleted));
    // Copies the object, not the pointer; the copy starts its own count and does not take over
    // that of the first.
    boost::intrusive_ptr<Window> copy(new Window(*first));
    EXPECT_EQ(copy->GetReferenceCount(), 1u);

    auto held = HoldIfCounted(first.get());
    first.reset();
    EXPECT_EQ(deleted, 0);
    held.reset();
    EXPECT_EQ(deleted, 1);
    copy.reset();
    EXPECT_EQ(deleted, 2);
    EXPECT_FALSE(HoldIfCounted<Window>(nullptr));
}

TEST(RefCountedObjectTest, MayLiveOnTheStack)
{
    int deleted = 0;
    {
        Window window(deleted);
        // Without this, releasing the pointer below would delete an object on the stack.
        window.SetNeverDelete();
        boost::intrusive_ptr<Window>(&window).reset();
        EXPECT_EQ(deleted, 0);
    }
    EXPECT_EQ(deleted, 1);
}

} // namespace
} // namespace zylcore::utility
