/*
 * Checks that a weak reference answers null from the moment its node's destructor runs, not just
 * once the memory is gone.
 */
#include "zylui/ui/WeakNode.h"

#include "support/NodeTest.h"
#include "zylui/ui/UI_SubView.h"

#include <gmock/gmock.h>

namespace zylui::ui {
namespace {

using WeakNodeTest = NodeTest;

// Asks for itself while it dies, as its children and listeners may.
class DyingView : public UI_SubView {
public:
    explicit DyingView(bool& wasFound)
        : mWasFound(wasFound)
    {
    }
    // Members outlive the destructor's body, so `self` can still be asked here.
    ~DyingView() override { mWasFound = self.Get() != nullptr; }

    WeakNode<DyingView> self = this;

private:
    bool& mWasFound;
};

TEST_F(WeakNodeTest, KnowsThatItsNodeIsGone)
{
    // Starts as true, so the test also fails if the destructor never runs.
    bool wasFound = true;
    boost::intrusive_ptr<DyingView> view(new DyingView(wasFound));
    WeakNode<DyingView> const copy = view->self;
    EXPECT_EQ(copy.Get(), view.get());

    view = nullptr;
    EXPECT_FALSE(wasFound);
    EXPECT_FALSE(copy);
    EXPECT_FALSE(WeakNode<DyingView>());
}

} // namespace
} // namespace zylui::ui
