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

// Else keys do nothing before the first click.
TEST_F(HostTest, PeopleBeginAtTheFirstControlUnlessTheProgramChoosesAnother)
{
    using zylui::controls::UI_TextEdit;

    for (bool const chooses : {true, false}) {
        SCOPED_TRACE(chooses);
        boost::intrusive_ptr<host::Window> const window(new host::Window(L"", {300, 200}));
        auto& page = host::Place<zylui::ui::UI_SubView>(window->GetContent(), {});
        auto& name = host::Place<UI_TextEdit>(page, {10, 10, 100, 20});
        auto& notes = host::Place<UI_TextEdit>(page, {10, 40, 100, 20});
        if (chooses)
            notes.UI_GainKeyboardFocus(zylui::ui::kFocusRestored);
        window->UI_Show(true);
        window->UI_Activate();

        desk.Type(L"Reel");
        desk.Press(VK_RETURN); // leaves the field
        desk.Type(L"1");

        EXPECT_EQ(name.GetValue(), chooses ? L"" : L"Reel");
        EXPECT_EQ(notes.GetValue(), chooses ? L"Reel" : L"");
    }
}

} // namespace
