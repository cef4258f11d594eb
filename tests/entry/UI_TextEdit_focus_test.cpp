/*
 * Checks where the keyboard focus goes when people leave a text field, and what its owner hears on
 * the way. The tests act as people do, with clicks, keys and switches to other windows or
 * programs, while listeners hide, remove or close things in the midst of it. What is heard goes
 * into one list, so the order across several windows can be compared. Steps that must happen while
 * a message is open are queued before it opens.
 */
#include "support/FieldTest.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/UI_MessageBox.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/KeyboardFocus.h"

namespace zylui::controls {

namespace {

// People who leave a field and come back
class TextEditFocusTest : public FieldTest {
protected:
    boost::intrusive_ptr<UI_TextEdit> AddField(float y)
    {
        return Show(new UI_TextEdit, {20, y, 200, 22});
    }
    // Both steps are queued first, because they have to run while the note is open: the answer,
    // then the Return that closes it.
    void ShowMessage(std::function<void()> answer)
    {
        desk.Later(std::move(answer));
        desk.Later([this] { desk.Press(VK_RETURN); });
        dialogs::messagebox::ShowNote(manager.GetOSDrawSupplier(), L"", L"Saved.", content.get());
    }
};

// Gives the focus to a field as soon as the page that both lie in is there.
class FirstOnPage : public ui::UI_SubView {
public:
    // Keeps a plain reference, so the field has to outlive this view.
    explicit FirstOnPage(UI_TextEdit& field)
        : mField(field)
    {
    }

private:
    void UI_NodeChanged(NodeChange change) override
    {
        UI_SubView::UI_NodeChanged(change);
        // A view without a parent is its own root, so the check leaves out the moment in which
        // this view is taken out.
        if (change == kNodeChangeParent && UI_GetRootNode() != this)
            mField.UI_GainKeyboardFocus(ui::kFocusRestored);
    }

    UI_TextEdit& mField;
};

// A window that hears WM_CLOSE but stays open, as when people choose to go on. It writes into the
// list of the test, so its words stand in order with those of the fields.
class Document : public ui::TestWindow {
public:
    explicit Document(std::vector<std::string>& heard, HWND owner = nullptr)
        : mHeard(heard)
    {
        // For a top-level window this sets the owner. Windows destroys an owned window together
        // with its owner.
        SetWindowLongPtrW(GetPlatformWindow(), GWLP_HWNDPARENT, reinterpret_cast<LONG_PTR>(owner));
        view->UI_SetLocalRectF({0, 0, 400, 300});
        view->UI_Show(true);
        ChildPushBack(view);
        UI_Show(true);
        UI_Activate();
    }
    void UI_HandleOSEvent(ui::OS_Event* event) override
    {
        // The message is not passed on, so the window is still there for the next case.
        if (event->GetMsg() == WM_CLOSE)
            mHeard.push_back("save?"); // and people go back
        else
            TestWindow::UI_HandleOSEvent(event);
    }
    void UI_DuringClose() override { mHeard.push_back("closes"); }

    boost::intrusive_ptr<TestContent> const view{new TestContent};

private:
    std::vector<std::string>& mHeard;
};

} // namespace

// Hosts may make a panel anew with each change.
TEST_F(TextEditFocusTest, AFieldThatGoesWithThePressOnItGetsNoKeys)
{
    auto const first = AddField(20);
    auto const second = AddField(60);
    Listen(*second);
    // The click on the second field ends the editing in the first, whose change then removes the
    // field under the mouse. The local pointer keeps that field alive, so it can still be asked
    // about its focus.
    first->NotifyWhenChanged(Callback([&] { content->ChildRemove(second); }));
    ClickText(*first);
    desk.Type(L"a");
    ClickText(*second);
    desk.Type(L"b");
    EXPECT_EQ(PopHeard(), std::vector<std::string>());
    EXPECT_FALSE(second->UI_HasKeyboardFocus(false));
}

// Such as "Apply", which shows only while all that was typed can be used
TEST_F(TextEditFocusTest, AButtonThatItsOwnerHidesAsTypingEndsIsNotPressed)
{
    manager.EnableMnemonics();
    auto const field = AddField(20);
    auto const page = Show(new ui::UI_SubView, {20, 60, 200, 100});
    auto const button = Add<UI_TextButton>(*page, {0, 0, 80, 22});
    button->SetWantsKeyboardFocus(true);
    UTF16String label;
    button->UI_ProcessStringAndSetMnemonic(L"&Apply", label);
    button->NotifyWhenChanged(OnMessage("applied"));
    ui::UI_SubView* hidden = nullptr;
    // The listener holds a reference to the variable, so one listener serves each round. It is set
    // before the first typing.
    field->NotifyWhenChanged(Callback([&] { hidden->UI_Show(false); }));
    std::function<void()> const presses[] = {
        [&] { Click(*button); },
        [&] { desk.Press('A', {VK_MENU}); },
    };
    for (auto const& press : presses) {
        // Hiding the page around the button must have the same effect as hiding the button itself.
        for (ui::UI_SubView* const each :
            {static_cast<ui::UI_SubView*>(button.get()), page.get()}) {
            hidden = each;
            ClickText(*field);
            desk.Type(L"a");
            press();
            EXPECT_THAT(PopHeard(), testing::IsEmpty());
            EXPECT_FALSE(button->UI_HasKeyboardFocus(false));
            // The next round needs the button in view again.
            hidden->UI_Show(true);
        }
    }
}

TEST_F(TextEditFocusTest, TheMouseLeavesAFieldAndAllAroundItAtOnce)
{
    auto const field = AddField(20);
    MoveTo(*field, GetTextOf(*field));
    EXPECT_TRUE(field->UI_IsMouseOver(false));
    // One jump far out of the window, with no step in between that could tell the field that the
    // mouse leaves.
    desk.MoveTo({1900, 1000});
    EXPECT_FALSE(field->UI_IsMouseOver(false));
}

// The owner calls people away in the moment in which they come.
TEST_F(TextEditFocusTest, AFieldThatIsHiddenAsItsEditBeginsLeavesTheMouseToOthers)
{
    auto const field = AddField(20);
    // The first message of an edit is its begin, so the click that brings people here already
    // hides the field. The button gets its press afterwards only if the field has let go of the
    // mouse.
    field->NotifyWhenChangedInteractively(Callback([&] { field->UI_Show(false); }));
    auto const button = Show(new UI_TextButton, {20, 100, 80, 22});
    button->NotifyWhenChanged(OnMessage("pressed"));
    ClickText(*field);
    Click(*button);
    EXPECT_THAT(PopHeard(), testing::ElementsAre("pressed"));
}

TEST_F(TextEditFocusTest, AnEditThatHadNotBegunBeginsWithTheNextLook)
{
    ui::TestWindow other({500, 0, 100, 100});
    other.UI_Show(true);
    auto const first = AddField(20);
    auto const second = AddField(60);
    Listen(*second);
    first->SetLoseFocusOnPreMouse(false); // hears its end when the other one has the focus
    first->NotifyWhenChanged(Callback([&] { other.UI_Activate(); }));
    ClickText(*first);
    desk.Type(L"a");
    // The first field now hears its end and activates the other window. The second has the focus
    // by then, but its edit cannot begin in a window that is not active; that comes with the next
    // activation, so "begin" still precedes the first letter.
    second->UI_GainKeyboardFocus(ui::kFocusRestored);
    window.UI_Activate();
    desk.Type(L"b");
    desk.Press(VK_RETURN);
    EXPECT_EQ(
        PopHeard(), (std::vector<std::string>{"begin", "continue b", "finish b", "changed b"}));
}

TEST_F(TextEditFocusTest, AFieldMayGetItWhileItsPageComesIn)
{
    boost::intrusive_ptr<ui::UI_SubView> const page(new ui::UI_SubView);
    page->UI_SetLocalRectF({0, 0, 400, 300});
    page->UI_Show(true);
    boost::intrusive_ptr<UI_TextEdit> const field(new UI_TextEdit);
    field->UI_SetLocalRectF({20, 20, 200, 22});
    field->UI_Show(true);
    // Both children are in the page before the page goes into the content, so the focus is asked
    // for while the page is still coming in.
    page->ChildPushBack(new FirstOnPage(*field));
    page->ChildPushBack(field);

    content->ChildPushBack(page);
    desk.Type(L"ab");
    EXPECT_EQ(field->GetValue(), L"ab");
}

TEST_F(TextEditFocusTest, TabGoesOnFromWhereEnterEndedTheEditing)
{
    // Stands before the second field, so a Tab that started from the top would not lead to the
    // third.
    AddField(20);
    auto const second = AddField(50);
    auto const third = AddField(80);
    struct {
        char const* name;
        std::function<void()> lookElsewhere;
    } const cases[] = {
        {"nothing", [] {}},
        {"another program",
            [&] {
                desk.SwitchAway();
                desk.SwitchBack();
            }},
        {"another window",
            [&] {
                // Lives just in this step: it is gone again before Tab is pressed, after the first
                // window has become active.
                ui::TestWindow other({500, 0, 100, 100});
                other.UI_Show(true);
                other.UI_Activate();
                window.UI_Activate();
            }},
        {"a message", [&] { ShowMessage([] {}); }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        ClickText(*second);
        desk.Press(VK_RETURN);
        c.lookElsewhere();
        desk.Press(VK_TAB);
        EXPECT_TRUE(third->UI_HasKeyboardFocus(false));
    }
}

TEST_F(TextEditFocusTest, PeopleWhoComeBackGoOnThoughTheirPanelWasHiddenMeanwhile)
{
    auto const field = AddField(20);
    // Another field that the focus could wrongly move to while the first is hidden.
    AddField(60);
    ClickText(*field);
    desk.Type(L"a");
    desk.SwitchAway();
    field->UI_Show(false);
    field->UI_Show(true);
    desk.SwitchBack();
    // "ab" needs both the focus and the caret back, behind the letter typed before.
    desk.Type(L"b");
    EXPECT_EQ(field->GetValue(), L"ab");
}

// Such as after a long export, whose result wants a name
TEST_F(TextEditFocusTest, PeopleTypeWhereTheOwnerHasLedThemWhileTheyWereInAnotherProgram)
{
    auto const first = AddField(20);
    auto const next = AddField(60);
    ClickText(*first);
    desk.SwitchAway();
    // This wish comes while the program is in the background, and it must win over the field that
    // had the focus when people left.
    next->UI_GainKeyboardFocus(ui::kFocusAdvance);
    desk.SwitchBack();
    desk.Type(L"a");
    EXPECT_EQ(next->GetValue(), L"a");
}

TEST_F(TextEditFocusTest, AMessageMayComeWhilePeopleSwitchToAnotherProgram)
{
    auto const field = AddField(20);
    int messages = 0;
    Connections heardHere;
    manager.InstallApplicationActivationChangedFunction(heardHere.Add([&] {
        // Coming back is a change of activation too, so without the count the message would open
        // another one.
        if (++messages == 1)
            ShowMessage([&] { desk.SwitchBack(); });
    }));
    ClickText(*field);
    desk.Type(L"x");
    desk.SwitchAway();
    EXPECT_GT(messages, 0);
    EXPECT_TRUE(manager.IsApplicationFrontmost());
    desk.Type(L"y");
    EXPECT_EQ(field->GetValue(), L"xy");

    ShowMessage([] {}); // which gives the focus back, as later ones do
    desk.Type(L"z");
    EXPECT_EQ(field->GetValue(), L"xyz");
    content->ChildRemove(field);
}

// What people typed belongs to what the program saves then.
TEST_F(TextEditFocusTest, OwnersHearWhatWasTypedBeforeTheWindowCloses)
{
    Document document(heard);
    // Declared after its owner and so destroyed before it.
    Document palette(heard, document.GetPlatformWindow());
    struct {
        char const* name;
        Document& typedIn;
        Document& active;
    } const cases[] = {
        {"in the window itself", document, document},
        {"in a palette that closes with it", palette, palette},
        {"before a look at another window", document, palette},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const field = AddField(20);
        // Moves the field out of the content of the fixture into the window of this case.
        c.typedIn.view->ChildPushBack(field);
        field->NotifyWhenChanged(Callback(
            [&] { heard.push_back("changed " + zylcore::utility::UTF16to8(field->GetValue())); }));
        c.typedIn.UI_Activate();
        field->UI_GainKeyboardFocus(ui::kFocusMouse);
        desk.Type(L"Scene");
        c.active.UI_Activate();
        // SendMessageW returns when the message is handled, so all is heard by the next line. The
        // message goes to the document even when people typed in the palette, and the change must
        // still come before the question.
        SendMessageW(document.GetPlatformWindow(), WM_CLOSE, 0, 0);
        EXPECT_THAT(PopHeard(), testing::ElementsAre("changed Scene", "save?"));

        // It stays, and people go on.
        c.typedIn.UI_Activate();
        desk.Type(L" 12");
        // Taking the field out ends its editing, which tells the rest of the text, and leaves the
        // view empty for the next case.
        c.typedIn.view->ChildRemove(field);
        EXPECT_THAT(PopHeard(), testing::ElementsAre("changed Scene 12"));
    }
}

TEST_F(TextEditFocusTest, OwnersMayCloseTheWindowWhenTheyHearWhatWasTyped)
{
    Document document(heard);
    auto const field = AddField(20);
    document.view->ChildPushBack(field);
    // Destroys the window in the midst of its own WM_CLOSE. "save?" must not follow, as there is
    // no window left to ask for.
    field->NotifyWhenChanged(Callback([&] { DestroyWindow(document.GetPlatformWindow()); }));
    ClickText(*field);
    desk.Type(L"Scene");
    SendMessageW(document.GetPlatformWindow(), WM_CLOSE, 0, 0);
    EXPECT_THAT(PopHeard(), testing::ElementsAre("closes")) << "and nobody asks what to save";
}

// Such as one whose shortcuts are letters
TEST_F(TextEditFocusTest, AProgramKnowsWhetherPeopleTypeAlsoWhenTheOwnerLeadsThemOn)
{
    bool isTyping = false;
    Connections ears;
    manager.InstallTextEditFocusChangedFunction(
        ears.Add([&](bool focused) { isTyping = focused; }));
    auto const field = AddField(20), next = AddField(60);
    ui::UI_Node* typedNext = nullptr;
    field->NotifyWhenChanged(Callback([&] {
        if (typedNext)
            ui::UI_RestoreFocus(*typedNext);
    }));
    // In the first round the owner leads people nowhere, so Enter ends the typing. In the others
    // it sends them back to the same field or on to the next, and they still type. The cast gives
    // the list one type, which nullptr alone would not.
    for (ui::UI_Node* const node : {static_cast<UI_TextEdit*>(nullptr), field.get(), next.get()}) {
        typedNext = node;
        ClickText(*field);
        EXPECT_TRUE(isTyping);
        desk.Type(L"a");
        desk.Press(VK_RETURN);
        EXPECT_EQ(isTyping, node != nullptr);
    }
}

} // namespace zylui::controls
