#include "zylui/entry/UI_URLEdit.h"

#include "platform/desktop/headless.h"
#include "support/FieldTest.h"

namespace zylui::controls {

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

class URLEditTest : public FieldTest {
protected:
    std::vector<std::wstring> PopOpened()
    {
        auto& desktop = static_cast<platform::HeadlessDesktop&>(platform::Desktop::Get());
        return std::exchange(desktop.scene.openedAddresses, {});
    }
    void ClickButton() { Click(*edit->ChildGet(1)); }

    boost::intrusive_ptr<UI_URLEdit> edit = Show(new UI_URLEdit, {20, 20, 200, 19});
};

} // namespace

TEST_F(URLEditTest, OpensTheAddress)
{
    edit->NotifyWhenChanged(OnMessage("changed"));
    ClickButton();
    ClickText(*edit->ChildGet(0));
    desk.Type(L"a.example");
    ClickButton();
    EXPECT_THAT(PopHeard(), ElementsAre("changed"));
    EXPECT_THAT(PopOpened(), ElementsAre(L"http://a.example"));

    edit->UI_GainKeyboardFocus(ui::kFocusAdvance);
    desk.Press(VK_RETURN, {VK_CONTROL});
    EXPECT_THAT(PopOpened(), ElementsAre(L"http://a.example"));
    EXPECT_EQ(edit->GetValue(), L"a.example");
    desk.Press(VK_RETURN);
    EXPECT_THAT(PopOpened(), IsEmpty());
    EXPECT_FALSE(edit->ChildGet(0)->UI_HasKeyboardFocus(false));

    edit->SetValue(L" https://b.example "); // as it is pasted
    ClickButton();
    EXPECT_THAT(PopOpened(), ElementsAre(L"https://b.example"));
}

TEST_F(URLEditTest, EscapeAndTabEndTheTyping)
{
    edit->SetValue(L"a.example");
    edit->NotifyWhenChanged(OnMessage("changed"));
    auto const next = Show(new UI_TextEdit, {20, 60, 200, 19});
    next->SetWantsKeyboardFocus(true);

    ClickText(*edit->ChildGet(0));
    desk.Type(L"b");
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(edit->GetValue(), L"a.example");
    EXPECT_THAT(PopHeard(), IsEmpty());

    edit->UI_GainKeyboardFocus(ui::kFocusAdvance);
    desk.Type(L"b.example");
    desk.Press(VK_TAB);
    EXPECT_EQ(edit->GetValue(), L"b.example");
    EXPECT_THAT(PopHeard(), ElementsAre("changed"));
    EXPECT_THAT(PopOpened(), IsEmpty());
}

TEST_F(URLEditTest, TheButtonWaitsForAnAddress)
{
    auto const& button = *edit->ChildGet(1);
    auto const& field = dynamic_cast<UI_TextEdit&>(*edit->ChildGet(0));
    EXPECT_TRUE(button.UI_IsDisabled());
    ClickText(field);
    desk.SetClipboardText(L"a.example");
    HWND native = nullptr;
    field.Acc_GetPlatformWindow(native);
    SendMessageW(native, WM_PASTE, 0, 0); // as from a menu
    EXPECT_TRUE(button.UI_IsEnabled());
    desk.Press('A', {VK_CONTROL});
    desk.Press(VK_DELETE);
    EXPECT_TRUE(button.UI_IsDisabled());

    edit->SetValueUnknown();
    edit->SetValue(L"b.example");
    ClickButton();
    EXPECT_THAT(PopOpened(), ElementsAre(L"http://b.example"));
    edit->SetValueUnknown();
    ClickButton();
    EXPECT_THAT(PopOpened(), IsEmpty());
}

TEST_F(URLEditTest, TheFieldGrowsWithIt)
{
    edit->UI_SetLocalRectF({20, 20, 300, 19});
    EXPECT_EQ(edit->ChildGet(0)->UI_GetLocalRectF(true), RectT<float>(0, 0, 278, 19));
    EXPECT_EQ(edit->ChildGet(1)->UI_GetLocalRectF(true), RectT<float>(281, 0, 19, 19));
}

} // namespace zylui::controls
