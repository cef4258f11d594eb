/*
 * Tests text fields whose inner edit comes from the host, and then subclasses of the fields
 * themselves. HostEdit keeps text and selection in plain members, and HostEditView is the node
 * around it that passes on keys, focus changes and commits. OwnEditTest installs a creation
 * function before a test makes its fields, so that they get such a view. Most tests then press
 * keys and compare the messages heard, in order, or the text that results. Those built directly on
 * FieldTest do without that creation function.
 */
#include "support/FieldTest.h"
#include "support/PanelWithKey.h"
#include "zylui/entry/UI_HotTextEdit.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::controls {

namespace {

using ::testing::Contains;
using ::testing::ElementsAre;

// The edit of a host, who draws texts himself. He says what each command does, and not which keys
// there are.
class HostEdit : public OS_EditText {
public:
    // The view passes itself in while it is still being built, so the node may only be stored here
    // and not called.
    HostEdit(Flags<ULong32> flags, ui::UI_Node& node)
        : OS_EditText(flags)
        , mNode(node)
    {
    }

    UTF16String GetText() const override { return mText; }
    void SetText(UTF16String const& text) override { mText = text; }
    void AppendText(UTF16String const& text) override { mText += text; }
    void SetFont(wchar_t const*, float, UTF16String const*) override { }
    bool CanUndo() const override { return false; }
    void Undo() override { }
    bool CanRedo() const override { return false; }
    void Redo() override { }
    bool CanPaste() const override { return true; }
    // A fixed text keeps the test independent of the system clipboard.
    void Paste() override { ReplaceSelection(L"pasted"); }
    bool CanCopy() const override { return false; }
    void Copy() override { }
    bool CanCut() const override { return true; }
    // A null text inserts nothing, so the selection is simply removed; Delete works the same way.
    void Cut() override { ReplaceSelection(nullptr); }
    bool CanDelete() const override { return !mText.empty(); }
    void Delete() override { ReplaceSelection(nullptr); }
    // The end is one past the last unit, so "ab\r\ncd" gives {0, 6}.
    void SelectAll() override { mSelection = {0, mText.size()}; }
    void SetSelection(std::pair<std::size_t, std::size_t> selection) override
    {
        mSelection = selection;
    }
    std::pair<std::size_t, std::size_t> GetSelection() override { return mSelection; }
    void ScrollToEnd() override { }
    void ScrollToBegin() override { }
    void SetMargins(long, long, long, long) override { }
    void SetMaximumCharacters(ULong32) const override { }
    ui::UI_Node* GetNode() override { return &mNode; }
    ui::UI_Node const* GetNode() const override { return &mNode; }

    using OS_EditText::CommitChangeTransaction;
    using OS_EditText::DoKeyboardEvent;
    using OS_EditText::SendTextEditAction;

private:
    ui::UI_Node& mNode;
    UTF16String mText;
    // Begin and end as offsets into mText, both 0 at first. A line ending counts as two units,
    // which is why erasing it whole needs care.
    std::pair<std::size_t, std::size_t> mSelection;
};

class HostEditView : public ui::UI_SubView {
public:
    explicit HostEditView(Flags<ULong32> flags)
        : edit(flags, *this)
    {
    }

    bool UI_WantsKeyboardFocus() const override { return true; }
    // The edit sees each event first and takes those that are commands, such as Ctrl+V. Only a
    // character it leaves is typed here, so a command never also types its letter.
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override
    {
        if (edit.DoKeyboardEvent(this, target, event))
            return true;
        if (event.IsActionKeyChar()) {
            edit.ReplaceSelection(UTF16String(1, event.GetCharacter(0)).c_str());
            // Comes after the replacement, so that listeners who ask for the text get the new one.
            edit.SendChangeNotification();
        }
        // Key-down events that the edit left are reported as unused; only characters are claimed.
        return event.IsActionKeyChar();
    }
    void CommitChangeTransaction(CommitChangeReason reason) override
    {
        edit.CommitChangeTransaction(reason);
    }

    // Part of the view, so a pointer to it, as the creation function hands out, is good only as
    // long as the view lives.
    HostEdit edit;

protected:
    void UI_FocusChanged(ui::FocusChangeReason) override
    {
        // Asks for the state after the change instead of trusting the reason. Begin opens the
        // editing that listeners hear as "begin"; FocusLost tells that people have left.
        edit.SendTextEditAction(
            UI_HasKeyboardFocus(false) ? kTextEditAction_Begin : kTextEditAction_FocusLost);
    }
};

class OwnEditTest : public FieldTest {
protected:
    OwnEditTest()
    {
        // Has to be in place before a field creates its edit. The view is held by node and by its
        // parent, while edit is a bare pointer into it.
        manager.InstallEditTextCreationFunction(
            Callback([](Flags<ULong32> flags, EditTextAlignment, ui::UI_Node* parent,
                         boost::intrusive_ptr<ui::UI_Node>& node, OS_EditText*& edit) {
                auto* const view = new HostEditView(flags);
                node = view;
                edit = &view->edit;
                parent->ChildPushBack(node);
            }));
    }
    boost::intrusive_ptr<UI_TextEdit> ShowField(ULong32 flags = 0)
    {
        auto const field = Show(new UI_TextEdit(Flags<ULong32>(flags)), {20, 20, 200, 60});
        Listen(*field);
        // Adds the closing entry, such as "by enter" or "by leaving", to what Listen records.
        ListenToEnd(*field);
        return field;
    }
};

} // namespace

TEST_F(OwnEditTest, WhatPeoplePasteIsAResult)
{
    auto const field = ShowField();
    field->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Press('V', {VK_CONTROL});
    desk.Press(VK_RETURN);
    // The paste counts as one step of typing, and Return then turns it into the result.
    EXPECT_THAT(PopHeard(),
        ElementsAre("begin", "continue pasted", "finish pasted", "changed pasted", "by enter"));
}

TEST_F(OwnEditTest, GetsLettersThatAreShortcutsAroundIt)
{
    auto const panel = Show(new ui::PanelWithKey([this] { heard.push_back("shortcut"); },
                                ui::KeyboardCode::CreateFromKeyboardChar(L'I', false)),
        {0, 0, 400, 300});
    auto const field = ShowField();
    panel->ChildPushBack(field);
    field->UI_GainKeyboardFocus(ui::kFocusMouse);
    EXPECT_TRUE(ui::UI_Node::UI_TextEditControlHasFocus()) << "by which a panel knows";
    desk.Type(L"iris");
    EXPECT_EQ(field->GetValue(), L"iris");
}

// Such as one that tells of it first, or that has the keys in a window of another toolkit
TEST_F(OwnEditTest, AProgramKnowsThatPeopleTypeThereWhenTheHostSaysSo)
{
    bool isTyping = false;
    Connections ears;
    manager.InstallTextEditFocusChangedFunction(
        ears.Add([&](bool focused) { isTyping = focused; }));
    // This view is never shown or focused, so the two actions sent by hand are all that can change
    // isTyping.
    HostEditView view{Flags<ULong32>()};
    view.edit.SendTextEditAction(kTextEditAction_Begin);
    EXPECT_TRUE(isTyping);
    view.edit.SendTextEditAction(kTextEditAction_FocusLost);
    EXPECT_FALSE(isTyping);
}

TEST_F(OwnEditTest, WhatTheOwnerCorrectsIsNoStep)
{
    auto const field = ShowField();
    field->NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            // Setting the value inside the handler must not send another continue message, or each
            // correction would call for the next and add one more percent sign.
            if (message->GetChangeMessage() == message->kContinueChange)
                field->SetValue(field->GetValue() + L"%");
        }));
    field->UI_GainKeyboardFocus(ui::kFocusMouse);
    field->ReplaceSelection(L"5");
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "continue 5"));
    EXPECT_EQ(field->GetValue(), L"5%");
}

TEST_F(OwnEditTest, EndsWhenItHidesWhilePeopleAreInAnotherWindow)
{
    auto const field = ShowField();
    field->UI_GainKeyboardFocus(ui::kFocusMouse);
    ui::TestWindow other({500, 0, 100, 100});
    other.UI_Show(true);
    // Takes activation away from the field's window before the field hides, so the end cannot rely
    // on an ordinary move of the focus.
    other.UI_Activate();
    field->UI_Show(false);
    // Lets pending work run, so that a late end message is heard too.
    desk.Run();
    EXPECT_EQ(PopHeard().back(), "by leaving");
}

TEST_F(OwnEditTest, ErasesALineEndingAsAWhole)
{
    // Offsets in the text are a 0, b 1, \r 2, \n 3, c 4, d 5. Backspace at 4 and Delete at 2 both
    // remove units 2 and 3 and leave "abcd". Backspace at 0 and Delete at 6 have nothing to erase,
    // and the range from 1 to 5 leaves "ad".
    struct {
        std::pair<std::size_t, std::size_t> selection;
        int key;
        wchar_t const* text; // made of "ab\r\ncd"
    } const cases[] = {
        {{0, 0}, VK_BACK, L"ab\r\ncd"},
        {{1, 1}, VK_BACK, L"b\r\ncd"},
        {{4, 4}, VK_BACK, L"abcd"},
        {{2, 2}, VK_DELETE, L"abcd"},
        {{6, 6}, VK_DELETE, L"ab\r\ncd"},
        {{1, 5}, VK_DELETE, L"ad"},
    };
    for (auto const& c : cases) {
        auto const field = ShowField(kEditTextFlag_Multiline);
        field->SetValue(L"ab\r\ncd");
        field->UI_GainKeyboardFocus(ui::kFocusMouse);
        // Set after the value, because the offsets refer to that text.
        field->SetSelection(c.selection);
        desk.Press(c.key);
        EXPECT_EQ(field->GetValue(), c.text);
        content->ChildRemove(field);
    }
}

// With any edit
TEST_F(FieldTest, HotTextMayShowMoreThanPeopleTypeInPlace)
{
    class Price : public UI_HotTextEdit {
    protected:
        void UpdateEditFromValue() override
        {
            // Cuts at the first space, so "3 Euro" is edited as "3". Without a space, find gives
            // npos and substr keeps the whole text.
            GetInlineEditControl(false)->SetValue(GetText().substr(0, GetText().find(L' ')));
        }
        void UpdateStringFromValue() override
        {
            UTF16String const number = GetInlineEditControl(false)->GetValue();
            // Puts back the unit that the edit left out; without it the shown text would shrink to
            // the bare number.
            SetText((number + L" Euro").c_str(), /*makeValueKnown=*/true);
        }
    };
    auto const price = Show(new Price, {20, 20, 100, 20});
    price->SetText(L"3 Euro", /*makeValueKnown=*/true);
    Click(*price, {5, 10});
    EXPECT_EQ(price->ChildGetAs<UI_TextEdit>(0, false)->GetValue(), L"3");
    desk.Type(L"12");
    // The typed 12 has replaced the 3, and the shown text follows before Return is pressed. Escape
    // then brings back the text from before the edit.
    EXPECT_EQ(price->GetText(), L"12 Euro");
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(price->GetText(), L"3 Euro");
}

TEST_F(FieldTest, AKeyThatASubclassUsesTypesNothingAndWhatItSetsIsAResult)
{
    class Count : public UI_TextEdit { // takes digits; + and the wheel lead to the next number
    public:
        bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override
        {
            if (!event.IsAction(ui::PointerEvent::kActionWheel))
                return UI_TextEdit::UI_DoMouseEvent(target, event);
            Step();
            return true;
        }
        bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override
        {
            ui::KeyboardCode const key = event.GetCode();
            bool const isDigit = key.GetCharacter() >= L'0' && key.GetCharacter() <= L'9';
            bool const types = key.IsPrintable() || event.CompareCode(ui::kKeyCodeSpace);
            // The base class gets the digits, keys that type nothing, such as Return and Escape,
            // and all that is not a key-down. What remains is claimed at key-down, so that its
            // character does not get into the text.
            if (!event.IsActionKeyDown() || !types || isDigit)
                return UI_TextEdit::UI_DoKeyboardEvent(target, event);
            if (key.GetCharacter() == L'+')
                Step();
            return true;
        }

    private:
        // Needs text that begins with a number, since stoi throws otherwise.
        void Step() { SetValue(std::to_wstring(std::stoi(GetValue()) + 1)); }
    };
    auto const field = Show(new Count, {20, 20, 200, 30});
    Listen(*field);
    // The order matters, as the part after the loop builds on the 1 that Escape restores.
    for (int const key : {VK_RETURN, VK_ESCAPE}) {
        field->SetValue(L"1");
        ClickText(*field);
        // Only the 2 gets through, which makes 12, and the plus key then steps to 13.
        desk.Type(L"a2 x");
        desk.Press(VK_ADD);
        EXPECT_EQ(field->GetValue(), L"13");
        // Drops the messages from typing, so that the lists below hold just what Return or Escape
        // causes.
        PopHeard();
        desk.Press(key);
        if (key == VK_RETURN)
            EXPECT_THAT(PopHeard(), ElementsAre("finish 13", "changed 13"));
        else
            EXPECT_THAT(PopHeard(), ElementsAre("continue 1", "cancel 1"));
    }
    ClickText(*field);
    PopHeard();
    // Steps from 1 to 2 without a typed character, and Return must still report the 2 as a result.
    desk.Wheel(1);
    desk.Press(VK_RETURN);
    EXPECT_THAT(PopHeard(), ElementsAre("finish 2", "changed 2"));
}

// Such as a line to chat with
TEST_F(FieldTest, ASubclassThatKeepsTheKeysAfterEnterTellsWhatIsTypedNext)
{
    class ChatLine : public UI_TextEdit {
    public:
        // Doing nothing here keeps the focus in the field when Return would give it up.
        void UI_LoseKeyboardFocus() override { }
    };
    auto const field = Show(new ChatLine, {20, 20, 200, 30});
    Listen(*field);
    ClickText(*field);
    // There is no second click: the next a lands behind the first, and "changed aa" shows that
    // editing began anew after Return.
    for (char const* const told : {"changed a", "changed aa"}) {
        desk.Type(L"a");
        desk.Press(VK_RETURN);
        EXPECT_THAT(PopHeard(), Contains(told));
    }
}

} // namespace zylui::controls
