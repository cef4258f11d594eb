#include "support/DialogTest.h"
#include "support/TemporaryFolder.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/PrefManager.h"

namespace zylui::ui {
namespace {

using controls::UI_TextButton;
using Container = UI_DialogViewContainer;

class UI_DialogTest : public OpenDialogTest {
protected:
    boost::intrusive_ptr<UI_Dialog> Make(UTF8String const& id = "UI_Dialog")
    {
        boost::intrusive_ptr<UI_Dialog> const dialog(new UI_Dialog(supplier, L"Scene", {200, 150},
            {200, 100}, /*resizable=*/false, content.get(), /*center=*/false));
        dialog->UI_SetNodeID(id);
        ok = Add<UI_TextButton>(*dialog->GetViewContainer(), {10, 70, 80, 20});
        cancel = Add<UI_TextButton>(*dialog->GetViewContainer(), {100, 70, 80, 20});
        dialog->SetButtons(ok, cancel);
        return dialog;
    }

    boost::intrusive_ptr<UI_TextButton> ok, cancel;
};

TEST_F(UI_DialogTest, ClosesWithTheAnswerThatPeopleGive)
{
    struct {
        char const* name;
        std::function<void()> answer;
        Container::Response response;
    } const cases[] = {
        {"OK", [this] { Click(*ok); }, Container::kResponseOK},
        {"Cancel", [this] { Click(*cancel); }, Container::kResponseCancel},
        {"Return", [this] { desk.Press(VK_RETURN); }, Container::kResponseOK},
        {"Escape", [this] { desk.Press(VK_ESCAPE); }, Container::kResponseCancel},
        {"the close box", [this] { desk.Press(VK_F4, {VK_MENU}); }, Container::kResponseCancel},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const dialog = Make();
        InDialog(c.answer);
        CloseInTheEnd();
        dialog->RunModal();
        EXPECT_EQ(dialog->GetResponse(), c.response);
        EXPECT_FALSE(dialog->UI_IsShown());
        desk.Run();
    }
}

TEST_F(UI_DialogTest, AnOwnerMayKeepItOpen)
{
    auto const dialog = Make();
    int asked = 0;
    dialog->SetPostCloseCallback(Callback([&](Container::Response) { return ++asked == 1; }));
    InDialog([this] { desk.Press(VK_RETURN); });
    InDialog([&] {
        EXPECT_TRUE(dialog->UI_IsShown());
        desk.Press(VK_ESCAPE);
    });
    CloseInTheEnd();
    dialog->RunModal();
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(dialog->GetResponse(), Container::kResponseCancel);
}

TEST_F(UI_DialogTest, OpensWherePeopleLeftIt)
{
    TemporaryFolder const folder;
    PrefManager::Initialize(folder.GetPath(), /*reset=*/false);
    auto dialog = Make("SceneDialog");
    dialog->Position();
    RectT<Long32> const centred = dialog->UI_GetGlobalStructureRect();
    RectT<Long32> moved = centred;
    moved.Offset(30, 40);
    dialog->UI_SetGlobalStructureRect(moved);
    dialog->DefaultCloseCancel();
    dialog->UI_SetGlobalStructureRect(centred);
    dialog->DefaultCloseOk(); // it is closed already

    dialog = Make("SceneDialog");
    dialog->Position();
    EXPECT_EQ(dialog->UI_GetGlobalStructureRect(), moved);
    dialog = Make();
    dialog->Position();
    EXPECT_EQ(dialog->UI_GetGlobalStructureRect(), centred);
    PrefManager::Finalize();
}

TEST_F(UI_DialogTest, TheFirstFocusGoesToWhoCanTakeIt)
{
    auto const dialog = Make();
    auto const field = Add<controls::UI_TextEdit>(*dialog->GetViewContainer(), {10, 10, 80, 20});
    auto const next = Add<controls::UI_TextEdit>(*dialog->GetViewContainer(), {10, 40, 80, 20});
    dialog->SetInitialFocus(field);
    field->SetDisabled(true);
    InDialog([&] {
        EXPECT_TRUE(next->UI_HasKeyboardFocus(/*leafOnly=*/false));
        desk.Press(VK_ESCAPE);
    });
    CloseInTheEnd();
    dialog->RunModal();
}

TEST_F(UI_DialogTest, OpensWithTheFocusOnItsFirstControl)
{
    for (bool const takesReturn : {false, true}) {
        auto const dialog = Make();
        boost::intrusive_ptr<controls::UI_ControlView> const first(takesReturn
                ? static_cast<controls::UI_ControlView*>(new UI_TextButton)
                : new controls::UI_TextEdit);
        first->UI_SetLocalRectF({10, 10, 80, 20});
        first->UI_Show(true);
        first->SetWantsKeyboardFocus(true);
        ok->SetWantsKeyboardFocus(true);
        dialog->GetViewContainer()->ChildInsert(0, first);
        InDialog([&] {
            EXPECT_EQ(first->UI_HasKeyboardFocus(/*leafOnly=*/false), !takesReturn);
            EXPECT_EQ(ok->UI_HasKeyboardFocus(/*leafOnly=*/false), takesReturn);
            desk.Press(VK_RETURN);
        });
        CloseInTheEnd();
        dialog->RunModal();
        EXPECT_EQ(dialog->GetResponse(), Container::kResponseOK);
    }
}

TEST_F(UI_DialogTest, ScreenReadersCallItByItsTitle)
{
    auto const dialog = Make();
    UTF16String name;
    EXPECT_TRUE(dialog->Acc_GetName(name));
    EXPECT_EQ(name, L"Scene");
    dialog->UI_SetTitle(L"Scene 2");
    EXPECT_TRUE(dialog->Acc_GetName(name));
    EXPECT_EQ(name, L"Scene 2");
}

TEST_F(UI_DialogTest, AButtonMayOutliveItsDialog)
{
    auto dialog = Make();
    dialog->GetViewContainer()->ChildRemove(ok);
    dialog.reset();
    ok->PerformAction(true, Flags<unsigned char>(), /*interactive=*/false);
}

} // namespace
} // namespace zylui::ui
