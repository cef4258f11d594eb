/*
 * Drives a text field with a clear button by simulated clicks and keys. Create shows a new field,
 * keeps it in the fixture and attaches the listener, whose messages gather until PopHeard takes
 * them. The tests then check when the button is there, what a press tells listeners and does to
 * focus, Escape and undo, and that the field may be removed during a press.
 */
#include "zylui/entry/UI_ClearButtonTextEdit.h"

#include "support/FieldTest.h"

namespace zylui::controls {

namespace {

using ::testing::ElementsAre;

class ClearButtonTextEditTest : public FieldTest {
protected:
    UI_ClearButtonTextEdit& Create(ULong32 flags = 0, float width = 100)
    {
        field = Show(new UI_ClearButtonTextEdit(Flags<ULong32>(flags)), {20, 20, width, 19});
        Listen(*field);
        return *field;
    }
    // The button is the first child of the field's second child, so a change in the order of
    // children breaks these tests.
    ui::UI_Node& GetButton() { return *field->ChildGet(1)->ChildGet(0); }
    bool HasButton() { return GetButton().UI_IsShown() && GetButton().UI_AreAllParentsVisible(); }

    boost::intrusive_ptr<UI_ClearButtonTextEdit> field;
};

} // namespace

TEST_F(ClearButtonTextEditTest, TheButtonIsThereWhileThereIsATextToClear)
{
    Create();
    EXPECT_FALSE(HasButton());
    ClickText(*field);
    desk.Type(L"a");
    EXPECT_TRUE(HasButton());
    desk.Press(VK_BACK);
    EXPECT_FALSE(HasButton());
    field->SetValue(L"text");
    EXPECT_TRUE(HasButton());
    field->SetValueUnknown();
    EXPECT_FALSE(HasButton());
    field->SetValue(L"text");
    field->SetValueKnown();
    EXPECT_TRUE(HasButton());

    Create(kEditTextFlag_ReadOnly).SetValue(L"text");
    EXPECT_FALSE(HasButton());
    // Width decides as well as text: at 45 instead of the usual 100 the field shows no button.
    Create(0, 45).SetValue(L"text");
    EXPECT_FALSE(HasButton());
}

TEST_F(ClearButtonTextEditTest, PeopleMayPressWhereTheButtonWillBe)
{
    Create();
    Click(*field, {90, 10});
    desk.Type(L"a");
    EXPECT_EQ(field->GetValue(), L"a");
}

TEST_F(ClearButtonTextEditTest, APressEmptiesTheFieldOnce)
{
    Create().SetValue(L"text");
    Click(GetButton());
    EXPECT_THAT(PopHeard(), ElementsAre("changed"));
    EXPECT_FALSE(field->UI_HasKeyboardFocus(false));
    EXPECT_FALSE(HasButton());
}

TEST_F(ClearButtonTextEditTest, EditingGoesOnFromTheEmptyText)
{
    Create().SetValue(L"old");
    ClickText(*field);
    desk.Type(L"a");
    heard.clear();
    Click(GetButton());
    EXPECT_THAT(PopHeard(), ElementsAre("changed"));
    EXPECT_TRUE(field->UI_HasKeyboardFocus(false));

    desk.Type(L"b");
    desk.Press(VK_ESCAPE);
    // Escape goes back to the empty text that the button left, not to "old", so the last two
    // messages carry no text.
    EXPECT_THAT(PopHeard(), ElementsAre("continue b", "continue", "cancel"));
    ClickText(*field);
    desk.Type(L"c");
    Click(GetButton());
    heard.clear();
    Click(*content, {350, 280});
    // The press has already told of the empty text, so leaving gives a finish without another
    // change.
    EXPECT_THAT(PopHeard(), ElementsAre("finish"));
}

TEST_F(ClearButtonTextEditTest, UndoBringsBackWhatTheButtonTook)
{
    Create();
    ClickText(*field);
    desk.Type(L"interview");
    Click(GetButton());
    EXPECT_EQ(field->GetValue(), L"");
    desk.Press('Z', {VK_CONTROL});
    EXPECT_EQ(field->GetValue(), L"interview");
}

TEST_F(ClearButtonTextEditTest, TheListenerMayRemoveTheField)
{
    Create().SetValue(L"text");
    field->NotifyWhenChanged(Callback([this] {
        content->ChildRemove(field);
        field.reset();
    }));
    Click(GetButton());
    EXPECT_FALSE(field);
}

// Such as one that its owner closes by the button
TEST_F(ClearButtonTextEditTest, ASubclassMayRemoveTheFieldBeforeThat)
{
    struct Filter : UI_ClearButtonTextEdit {
        explicit Filter(bool& isAlive)
            : mIsAlive(isAlive)
        {
            mIsAlive = true;
        }
        ~Filter() override { mIsAlive = false; }
        void ButtonChanged(UI_ButtonChangedMessage* message) override
        {
            // Refers straight to the test's flag, so it can still be read if the removal destroys
            // this object and its members.
            bool const& isAlive = mIsAlive;
            UI_GetParentContainer()->ChildRemove(this);
            ASSERT_TRUE(isAlive);
            UI_ClearButtonTextEdit::ButtonChanged(message);
        }
        bool& mIsAlive;
    };
    bool isAlive = false;
    field = Show(new Filter(isAlive), {20, 20, 100, 19});
    field->SetValue(L"text");
    ui::UI_Node& button = GetButton();
    // Leaves the container as the holder whose removal counts; the button was fetched first
    // because GetButton goes through field.
    field.reset();
    Click(button);
    EXPECT_FALSE(isAlive);
}

} // namespace zylui::controls
