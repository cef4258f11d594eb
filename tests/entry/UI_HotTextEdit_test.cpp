/*
 * Checks a text that is edited in place: a click, keyboard focus or BeginInPlaceEdit lays an
 * editor over it, and Return, Escape or a click elsewhere closes it. The fixture shows one such
 * text with the value "Take 1" and listens to it, so the tests can compare the order of begin,
 * continue, finish, cancel and changed messages along with the text each one saw. A closed editor
 * remains a child for a while, so several tests move the clock on before they look again.
 */
#include "zylui/entry/UI_HotTextEdit.h"

#include "support/FieldTest.h"
#include "support/PaintAgain.h"
#include "zylui/ui/KeyboardFocus.h"

namespace zylui::controls {

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using Heard = std::vector<std::string>;

// Lets the common listener read its value.
class HeardHotText : public UI_HotTextEdit {
public:
    UTF16String GetValue() const { return GetText(); }
};

class HotTextEditTest : public FieldTest {
protected:
    // The members below are ready before this body runs, so hotText can be used here.
    HotTextEditTest()
    {
        hotText->SetText(L"Take 1", /*makeValueKnown=*/true);
        Listen(*hotText);
    }

    boost::intrusive_ptr<HeardHotText> hotText = Show(new HeardHotText, {20, 20, 200, 20});
};

} // namespace

TEST_F(HotTextEditTest, AClickOpensAField)
{
    struct {
        char const* name;
        // With live updates the text follows each key. Without them it keeps its value until the
        // edit finishes, so after typing "a" the listener still reads "continue Take 1".
        bool live;
        std::function<void()> work;
        Heard heard;
        wchar_t const* text;
    } const cases[] = {
        {"Enter", true,
            [&] {
                desk.Type(L"ab");
                desk.Press(VK_RETURN);
            },
            {"begin Take 1", "continue a", "continue ab", "finish ab", "changed ab"}, L"ab"},
        {"Escape", true,
            [&] {
                desk.Type(L"a");
                desk.Press(VK_ESCAPE);
            },
            {"begin Take 1", "continue a", "continue Take 1", "cancel Take 1"}, L"Take 1"},
        {"a click elsewhere", true,
            [&] {
                desk.Type(L"a");
                Click(*content, {350, 280});
            },
            {"begin Take 1", "continue a", "finish a", "changed a"}, L"a"},
        {"the value follows at the end", false,
            [&] {
                desk.Type(L"a");
                desk.Press(VK_RETURN);
            },
            {"begin Take 1", "continue Take 1", "finish a", "changed a"}, L"a"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // The earlier case leaves its own text behind, and each list of messages starts from "Take
        // 1".
        hotText->SetText(L"Take 1", true);
        hotText->SetWantsInPlaceLiveUpdate(c.live);
        Click(*hotText, {10, 10});
        EXPECT_TRUE(hotText->IsEditingInPlace());
        c.work();
        EXPECT_EQ(PopHeard(), c.heard);
        EXPECT_EQ(hotText->GetText(), c.text);
        EXPECT_FALSE(hotText->IsEditingInPlace());
        EXPECT_EQ(hotText->ChildSize(), 1u);
        desk.Advance(1000);
        EXPECT_EQ(hotText->ChildSize(), 0u);
    }
}

TEST_F(HotTextEditTest, ShowsNoNameThatItsOwnerHasRefusedAndPeopleGiveUp)
{
    // Sends focus back on each change, as an owner does who refuses the name, so Return leaves the
    // editor open and Escape has to undo a text already told as changed.
    hotText->NotifyWhenChanged(Callback([&] { ui::UI_RestoreFocus(*hotText); }));
    for (bool const live : {true, false}) {
        hotText->SetWantsInPlaceLiveUpdate(live);
        Click(*hotText, {10, 10});
        desk.Type(L"a");
        desk.Press(VK_RETURN);
        EXPECT_TRUE(hotText->IsEditingInPlace());
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(hotText->GetText(), L"Take 1");
    }
}

TEST_F(HotTextEditTest, KeysOpenItToo)
{
    auto const next = Show(new UI_HotTextEdit, {20, 60, 200, 20});
    next->SetText(L"next", true);
    // Focus starts outside both texts, so that the first Tab arrives at hotText.
    content->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Press(VK_TAB);
    EXPECT_TRUE(hotText->IsEditingInPlace());
    desk.Type(L"a");
    desk.Press(VK_RETURN);
    EXPECT_TRUE(hotText->UI_HasKeyboardFocus(true));
    desk.Press(VK_SPACE); // plays, say
    desk.Press(VK_DELETE);
    // Focus is still on the text after Return, but its editor has closed, so Space and Delete
    // change nothing.
    EXPECT_EQ(hotText->GetText(), L"a");
    desk.Press(VK_TAB);
    EXPECT_TRUE(next->IsEditingInPlace());
    desk.Press(VK_TAB, {VK_SHIFT});
    EXPECT_TRUE(hotText->IsEditingInPlace());
    EXPECT_FALSE(next->IsEditingInPlace());
}

TEST_F(HotTextEditTest, AFirstTextIsAsGoodAsTyped)
{
    hotText->BeginInPlaceEdit(true, ui::kFocusMouse, L"a");
    EXPECT_THAT(PopHeard(), ElementsAre("begin Take 1", "continue a"));
    desk.Type(L"b");
    EXPECT_THAT(PopHeard(), ElementsAre("continue ab"));
    desk.Press(VK_RETURN);
    EXPECT_EQ(hotText->GetText(), L"ab");

    hotText->BeginInPlaceEdit(true, ui::kFocusMouse, L"c"); // the last editor is still there
    EXPECT_EQ(hotText->ChildSize(), 1u);
    // Long enough for the first editor's delayed removal, which must not take the new one along.
    desk.Advance(1500);
    EXPECT_TRUE(hotText->IsEditingInPlace());
    desk.Press(VK_RETURN);
    EXPECT_EQ(hotText->GetText(), L"c");
}

TEST_F(HotTextEditTest, ANewEditorEndsTheChangeOfTheLast)
{
    Click(*hotText, {10, 10});
    desk.Type(L"a");
    heard.clear();
    hotText->BeginInPlaceEdit(true, ui::kFocusMouse, kNoInitialText);
    // The open edit is finished first, so the new one begins from "a" and not from "Take 1".
    EXPECT_THAT(PopHeard(), ElementsAre("finish a", "changed a", "begin a"));
}

TEST_F(HotTextEditTest, AnUnknownValueBecomesKnownWhenPeopleGiveOne)
{
    hotText->SetUnknownStateText(L"-");
    hotText->SetValueUnknown();
    EXPECT_EQ(hotText->GetText(), L"-");
    Click(*hotText, {5, 10});
    // Leaving without typing counts as cancelling, and the placeholder is not taken for a value.
    Click(*content, {350, 280});
    EXPECT_TRUE(hotText->IsValueUnknown());
    EXPECT_THAT(PopHeard(), ElementsAre("begin -", "cancel -"));

    Click(*hotText, {5, 10});
    desk.Type(L"a");
    desk.Press(VK_ESCAPE);
    EXPECT_TRUE(hotText->IsValueUnknown());
    EXPECT_EQ(hotText->GetText(), L"-");
    Click(*hotText, {5, 10});
    desk.Type(L"a");
    desk.Press(VK_RETURN);
    EXPECT_TRUE(hotText->IsValueKnown());
    EXPECT_EQ(hotText->GetText(), L"a");

    hotText->SetValueUnknown();
    Click(*hotText, {5, 10});
    // A value from the owner during the edit replaces what Escape returns to, so the text does not
    // become unknown again.
    hotText->SetText(L"set", /*makeValueKnown=*/true);
    desk.Press(VK_ESCAPE);
    EXPECT_TRUE(hotText->IsValueKnown());
    EXPECT_EQ(hotText->GetText(), L"set");
}

TEST_F(HotTextEditTest, IsUnknownWhenItsOwnerAnswersSo)
{
    // The owner's answer comes while the new text is being told, and must win over the known state
    // that finishing an edit brings.
    hotText->NotifyWhenChanged(Callback([&] { hotText->SetValueUnknown(); }));
    Click(*hotText, {5, 10});
    desk.Type(L"a");
    desk.Press(VK_RETURN);
    EXPECT_TRUE(hotText->IsValueUnknown());
}

TEST_F(HotTextEditTest, TheEditorFollowsTheOwner)
{
    Click(*hotText, {5, 10});
    hotText->SetText(L"set", /*makeValueKnown=*/true);
    desk.Press(VK_END);
    desk.Type(L"a");
    EXPECT_EQ(hotText->GetText(), L"seta");
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(hotText->GetText(), L"set");

    hotText->NotifyWhenChangedInteractively(Callback([&] {
        // Typing "ab" turns into "AB" in the middle of the edit. The caret has to stay at the end
        // for the "c" to give "ABc".
        if (hotText->GetText() == L"ab")
            hotText->SetText(L"AB", /*makeValueKnown=*/true);
    }));
    Click(*hotText, {5, 10});
    desk.Type(L"abc");
    desk.Press(VK_RETURN);
    EXPECT_EQ(hotText->GetText(), L"ABc");
}

TEST_F(HotTextEditTest, TheEditorIsAsLargeAsTheTextAndLeavesNothing)
{
    Click(*hotText, {5, 10});
    for (RectT<float> const& frame : {RectT<float>(20, 20, 250, 40), {20, 20, 80, 18}}) {
        hotText->UI_SetLocalRectF(frame);
        EXPECT_EQ(hotText->ChildGet(0)->UI_GetLocalRectF(true), hotText->UI_GetLocalRectF(false));
    }
    desk.Press(VK_ESCAPE);
    EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()));
}

TEST_F(HotTextEditTest, NoEditorStaysWhenTheLastFieldSendsPeopleElsewhere)
{
    auto const wrong = Show(new UI_TextEdit, {20, 60, 200, 22});
    auto const last = Show(new UI_TextEdit, {20, 100, 200, 22});
    // Tab ends the edit in last, and its listener moves focus to wrong at that moment. The hot
    // text that Tab was heading for must neither open nor tell anything.
    last->NotifyWhenChanged(Callback([&] { wrong->UI_GainKeyboardFocus(ui::kFocusRestored); }));
    ClickText(*last);
    desk.Type(L"a");
    desk.Press(VK_TAB); // to the hot text
    EXPECT_TRUE(wrong->UI_HasKeyboardFocus(false));
    EXPECT_FALSE(hotText->IsEditingInPlace());
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(HotTextEditTest, OnlyEnabledTextIsEdited)
{
    hotText->NotifyHover(OnMessage("hover"));
    MoveTo(*hotText, {10, 10});
    EXPECT_THAT(PopHeard(), ElementsAre("hover"));
    desk.Click(OnScreen(*hotText, {10, 10}), 1, VK_RBUTTON);
    EXPECT_FALSE(hotText->IsEditingInPlace());
    hotText->SetDisabled(true);
    heard.clear();
    Click(*hotText, {10, 10});
    hotText->UI_GainKeyboardFocus(ui::kFocusAdvance);
    EXPECT_THAT(PopHeard(), IsEmpty());
    EXPECT_FALSE(hotText->IsEditingInPlace());
}

TEST_F(HotTextEditTest, ListenersMayRemoveIt)
{
    // The numbers are the change messages in the order used below: 0 comes from the click, 1 from
    // typing, 2 from Return and 3 from Escape.
    for (int const message : {0, 1, 2, 3}) {
        auto removed = Show(new UI_HotTextEdit, {20, 100, 200, 20});
        removed->SetText(L"old", true);
        removed->NotifyWhenChangedInteractively(
            Callback([&](UI_InteractiveControlChangedMessage* heardMessage) {
                if (heardMessage->GetChangeMessage() != message)
                    return;
                content->ChildRemove(removed);
                // Drops the test's own reference as well, while the text is still in the middle of
                // telling its listener.
                removed.reset();
            }));
        Click(*removed, {10, 10});
        if (message > 0)
            desk.Type(L"a");
        if (message > 1)
            desk.Press(message == 2 ? VK_RETURN : VK_ESCAPE);
        EXPECT_FALSE(removed) << message;
        desk.Advance(1500);
    }
}

TEST_F(HotTextEditTest, AReaderSetsWhatPeopleCouldType)
{
    // Five characters cut "Opening" to "Openi", and a line break ends the value, so "One\nTwo"
    // becomes "One".
    hotText->SetMaximumCharacters(5);
    struct {
        wchar_t const* spoken;
        char const* told;
    } const cases[] = {
        {L"Opening", "changed Openi"}, {L"One\nTwo", "changed One"}, {L"", "changed"}};
    for (auto const& [spoken, told] : cases) {
        EXPECT_TRUE(hotText->Acc_PutValue(spoken));
        EXPECT_EQ(PopHeard().back(), told);
    }
}

} // namespace zylui::controls
