#include "examples/shared/Host.h"
#include "support/NodeTest.h"

#include <stdexcept>

namespace {

class UnsavedWindow : public host::Window {
public:
    UnsavedWindow()
        : Window(L"", {300, 200})
    {
    }

protected:
    void UI_DuringClose() override { throw std::runtime_error("The disk is full"); }
};

using HostTest = zylui::ui::NodeTest;

// Else it would run on where nobody sees it.
TEST_F(HostTest, TheProgramEndsThoughItsLastWindowCannotSave)
{
    boost::intrusive_ptr<host::Window> const first(new host::Window(L"", {300, 200}));
    boost::intrusive_ptr<host::Window> const last(new UnsavedWindow);
    first->UI_Show(true);
    last->UI_Show(true);
    auto const hasEnded = [this] {
        desk.Run();
        MSG message = {};
        return PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE) && message.message == WM_QUIT;
    };
    DestroyWindow(first->GetPlatformWindow());
    EXPECT_FALSE(hasEnded());
    DestroyWindow(last->GetPlatformWindow());
    EXPECT_TRUE(hasEnded());
}

} // namespace
