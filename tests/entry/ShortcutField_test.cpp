/*
 * A field records the next key with its modifiers as a shortcut, and the tests check which keys it
 * takes and when it leaves them to others. A click makes it take one key after another until
 * people press elsewhere. When it is reached by Tab, Space has to ask for a key first, and one
 * shortcut ends the asking. The tests read either the stored key or the text shown, which can also
 * be a prompt.
 */
#include "zylui/entry/ShortcutField.h"

#include "support/ControlTest.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/ui/KeyboardEvent.h"

namespace zylui::controls {

namespace {

using ::testing::IsEmpty;

class ShortcutFieldTest : public ControlTest {
protected:
    UTF16String GetShortcut() const
    {
        ui::KeyboardCode key;
        Flags<unsigned char> modifiers;
        // key and modifiers are read only after GetKeyboardCode() has answered true, as they have
        // no value of their own before.
        return field->GetKeyboardCode(key, modifiers)
            ? ui::KeyboardEvent::GetShortcutString(key, modifiers)
            : L"none";
    }

    boost::intrusive_ptr<ShortcutField> field = Show(new ShortcutField, {20, 20, 80, 19});
};

} // namespace

TEST_F(ShortcutFieldTest, TakesTheNextKey)
{
    field->NotifyWhenChanged(OnMessage("changed"));
    Click(*field);
    // The rows share one field and one click, so each begins with the shortcut of the row before.
    // Modifiers alone and Ctrl+Space leave it at none without a message, and messages counts what
    // was heard since the last row.
    struct {
        int key;
        std::initializer_list<int> held;
        wchar_t const* shortcut;
        std::size_t messages;
    } const cases[] = {
        {VK_SHIFT, {}, L"none", 0},
        {VK_SPACE, {VK_CONTROL}, L"none", 0},
        {VK_F4, {VK_CONTROL, VK_SHIFT}, L"Ctrl+Shift+F4", 1},
        {'A', {VK_MENU}, L"Alt+A", 1},
        {VK_TAB, {}, L"Tab", 1},
        {VK_ESCAPE, {}, L"Esc", 1},
        {VK_SNAPSHOT, {}, L"Print Screen", 2},
    };
    for (auto const& c : cases) {
        desk.Press(c.key, c.held);
        EXPECT_EQ(GetShortcut(), c.shortcut);
        EXPECT_EQ(PopHeard().size(), c.messages);
        // Tab and Escape are taken as shortcuts too, so neither may move the keys away.
        EXPECT_TRUE(field->UI_HasKeyboardFocus(true));
    }
    desk.Press(VK_CAPITAL);
    desk.Press(VK_F4);
    ui::KeyboardCode key;
    Flags<unsigned char> modifiers;
    field->GetKeyboardCode(key, modifiers);
    EXPECT_TRUE(modifiers.IsEmpty()); // whatever Caps Lock says
}

TEST_F(ShortcutFieldTest, ShowsEachKeyThatItTakes)
{
    Click(*field);
    struct {
        int key;
        wchar_t const* shown;
    } const cases[] = {
        {VK_NUMPAD7, L"Ctrl+Numpad 7"}, // without Num Lock
        {VK_NUMPAD5, L"Ctrl+Numpad 7"}, // which has no name then
    };
    // The order matters: the second key is refused, so what is shown must still be the shortcut of
    // the first.
    for (auto const& c : cases) {
        desk.Press(c.key, {VK_CONTROL});
        UTF16String shown;
        field->Acc_GetValue(shown);
        EXPECT_EQ(shown, c.shown);
    }
}

TEST_F(ShortcutFieldTest, TakesTheLettersOfButtonsToo)
{
    // Without this the button would not answer to its letter in any case, and its silence would
    // prove nothing.
    manager.EnableMnemonics();
    auto const save = Show(new UI_TextButton, {200, 20, 80, 20});
    UTF16String label;
    save->UI_ProcessStringAndSetMnemonic(L"&Save", label);
    save->NotifyWhenChanged(OnMessage("saved"));
    Click(*field);
    desk.Press('S');
    EXPECT_EQ(GetShortcut(), L"S");
    desk.Press('S', {VK_MENU});
    EXPECT_EQ(GetShortcut(), L"Alt+S");
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(ShortcutFieldTest, APressElsewhereFreesTheKeys)
{
    Click(*field);
    desk.Press('K', {VK_CONTROL});
    Click(*field);
    EXPECT_TRUE(field->UI_HasKeyboardFocus(true));
    Click(*content, {350, 280});
    desk.Press('S', {VK_CONTROL}); // meant for the program
    EXPECT_EQ(GetShortcut(), L"Ctrl+K");
}

TEST_F(ShortcutFieldTest, IsUsedByKeysAlone)
{
    manager.EnableMnemonics();
    auto const save = Show(new UI_TextButton, {200, 20, 80, 20});
    save->SetWantsKeyboardFocus(true);
    UTF16String label;
    save->UI_ProcessStringAndSetMnemonic(L"&Save", label);
    content->UI_GainKeyboardFocus(ui::kFocusMouse);
    // staysHere tells whether the field has the keys after the press. Tab arrives, and F4 is
    // ignored until Space asks for a key; a second Space withdraws the question. Ctrl alone keeps
    // it open, and Alt+S answers it. The first Tab after a Space is recorded, while the next one
    // leaves. At the end Alt+S goes to the button, because nothing was asked.
    struct {
        int key;
        std::initializer_list<int> held;
        wchar_t const* shown;
        bool staysHere;
    } const cases[] = {
        {VK_TAB, {}, L"", true},
        {VK_F4, {}, L"", true}, // not asked for
        {VK_SPACE, {}, L"Press keys", true},
        {VK_SPACE, {}, L"", true},
        {VK_SPACE, {}, L"Press keys", true},
        {VK_CONTROL, {}, L"Press keys", true},
        {'S', {VK_MENU}, L"Alt+S", true},
        {VK_SPACE, {}, L"Press keys", true},
        {VK_TAB, {}, L"Tab", true},
        {VK_TAB, {}, L"Tab", false},
        {VK_TAB, {VK_SHIFT}, L"Tab", true},
        {'S', {VK_MENU}, L"Tab", false},
    };
    for (auto const& c : cases) {
        desk.Press(c.key, c.held);
        UTF16String shown;
        field->Acc_GetValue(shown);
        EXPECT_EQ(shown, c.shown);
        EXPECT_EQ(field->UI_HasKeyboardFocus(true), c.staysHere);
    }
}

TEST_F(ShortcutFieldTest, LeavesAHeldKeyToNobodyElse)
{
    content->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Press(VK_TAB);
    desk.Press(VK_SPACE);
    desk.Hold(VK_TAB);
    // The second Hold() repeats the key without a release. The first Tab has ended the asking, so
    // a repeat treated as a new press would move the keys on.
    desk.Hold(VK_TAB);
    EXPECT_TRUE(field->UI_HasKeyboardFocus(true));
    desk.Release(VK_TAB);
    EXPECT_EQ(GetShortcut(), L"Tab");
}

TEST_F(ShortcutFieldTest, TakesNothingWhileDisabled)
{
    field->SetDisabled(true);
    Click(*field);
    desk.Press(VK_F4);
    EXPECT_EQ(GetShortcut(), L"none");
}

} // namespace zylui::controls
