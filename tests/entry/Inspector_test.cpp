/*
 * Tests what becomes of half-typed text in one window when people act in another. The Inspector
 * fixture keeps names and clip as the stored record: its text field writes names[clip] when it
 * tells of a change, and ShowClip moves clip on and fills the field anew. So typed text has to be
 * told before clip moves, or it lands on the wrong record. Check runs that sequence for several
 * ways to choose the second clip. The tests on FieldTest itself put dialogs, refusals, a closing
 * window and a native menu's Save in the place of that choice.
 */
#include "platform/desktop/headless.h"
#include "support/DocumentWindow.h"
#include "support/FieldTest.h"
#include "zylui/controls/OS_Menu.h"
#include "zylui/controls/OS_Menu_WIN.h"
#include "zylui/dialogs/UI_MessageBox.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/KeyboardFocus.h"
#include "zylui/ui/NativeMenus.h"
#include "zylui/ui/OS_Event.h"

namespace zylui::controls {

// Shows the name of the clip that is chosen in the main window, in a window of its own. People type
// a name there and choose another clip.
class Inspector : public FieldTest {
protected:
    // chosen is used as an index into names without a check, so it has to be 0 or more and below
    // names.size().
    void ShowClip(long long chosen)
    {
        // clip moves before the field is filled, so whatever the field tells from SetValue on goes
        // to the new clip. With names {a, b} and "new" typed for clip 0, a report that came this
        // late would give {a, new} instead of {new, b}.
        clip = static_cast<std::size_t>(chosen);
        field->SetValue(names[clip]);
    }

    boost::intrusive_ptr<UI_ListBox> ShowListOfClips()
    {
        auto const list = Show(new UI_ListBox(false, false, false, false), {0, 0, 100, 100});
        list->Init();
        list->SetWantsKeyboardFocus(true);
        list->AppendItem(L"1");
        list->AppendItem(L"2");
        // The list is captured by plain reference, because an owning pointer in a callback that
        // the list itself holds would keep the list alive for good. The first selected row is read
        // unasked, so at least one row has to be selected when this runs.
        list->SetItemSelectedCallback(Callback([this, &rows = *list] {
            ShowClip(static_cast<long long>(*rows.GetSelectedItems().begin()));
        }));
        return list;
    }

    // What is stored after people have typed "new" for the first clip, chosen the second and come
    // back
    void Check(
        std::function<void()> const& chooseSecond, std::function<void()> const& chooseFirst = [] {})
    {
        // In the second round both clips are called "a". The field then goes from "a" over the
        // typed "new" to "a" again, so a field that compared the next name only with the last one
        // it was given would go on showing "new".
        for (UTF16String const second : {L"b", L"a"}) {
            names = {L"a", second};
            // Comes before ShowClip(0), so whatever it does to clip and the field, the round
            // starts from clip 0 and its name.
            chooseFirst();
            ShowClip(0);
            ClickText(*field);
            desk.Press('A', {VK_CONTROL});
            desk.Type(L"new");
            // No Return or Tab has ended the typing yet. The choice itself has to make the field
            // tell "new" while clip is still 0.
            chooseSecond();
            EXPECT_EQ(clip, 1u);
            EXPECT_EQ(field->GetValue(), second);
            // Return in a field where nothing new was typed must leave names as they are; no
            // remainder of "new" may be stored under clip 1.
            ClickText(*field);
            desk.Press(VK_RETURN);
            EXPECT_EQ(names, (std::vector<UTF16String>{L"new", second}));
            // Leaves the loop rather than the function, so the steps below still run after a
            // failure.
            if (HasFailure())
                break;
        }
        desk.Press(VK_ESCAPE);
        // Members are destroyed from the last one up, so names and clip go before the field whose
        // callback writes to them. The content is taken out while both still exist.
        inspector.ChildRemove(inside);
    }

    ui::TestWindow inspector{{500, 0, 300, 200}};
    boost::intrusive_ptr<TestContent> inside = ShowContent(inspector, {300, 200});
    boost::intrusive_ptr<UI_TextEdit> field;
    std::vector<UTF16String> names;
    std::size_t clip = 0;

    Inspector()
    {
        field = Add<UI_TextEdit>(*inside, {10, 10, 100, 22});
        // The text goes to whichever clip is chosen at the time of the call, not to the one that
        // was shown when the typing began.
        field->NotifyWhenChanged(Callback([this] { names[clip] = field->GetValue(); }));
    }
};

TEST_F(Inspector, AListChoosesTheClip)
{
    auto const list = ShowListOfClips();
    // Nothing selects the first row again between the rounds, so the second round clicks a row
    // that is still selected. The list has to call back for that press too, or clip would stay 0.
    Check([&] { Click(*list, {50, 20}); });
}

TEST_F(Inspector, AWheelOverAPopupChoosesTheClip)
{
    auto const popup = Show(new UI_Popup, {0, 0, 100, 22});
    popup->SetItems({L"1", L"2"});
    popup->NotifyWhenChanged(Callback([&] { ShowClip(popup->GetValue()); }));
    Check([&] {
        // The round before left the popup on its second item. One notch down from item 0 gives 1.
        popup->SetValue(0);
        // The pointer moves but nothing is pressed, so the wheel has to bring out the typed name
        // without the help of a click.
        MoveTo(*popup, {10, 10});
        desk.Wheel(-1);
    });
}

// People come back to the main window by its title or Alt+Tab, and are in the list or tree again.
TEST_F(Inspector, AnArrowKeyInTheMainWindowChoosesTheClip)
{
    auto const list = ShowListOfClips();
    Check(
        [&] {
            // The activation gives the keys back to the list, and Down then goes from row 0 to row
            // 1.
            window.UI_Activate();
            desk.Press(VK_DOWN);
        },
        [&] {
            // Puts the focus and the selection on the first row, from which the arrow key starts.
            Click(*list, {50, 5});
        });
}

TEST_F(Inspector, AnArrowKeyInATreeChoosesTheClip)
{
    auto const tree = Show(new UI_MultiColumnTree(1), {0, 0, 100, 100});
    tree->Init({});
    tree->SetAutoResizableColumns({0});
    tree->SetWantsKeyboardFocus(true);
    tree->CreateAndAppendRow(nullptr, false, true);
    tree->CreateAndAppendRow(nullptr, false, true);
    // The bool serves as the index: 1 if the second row is selected, 0 if the first one or none
    // is.
    tree->SetRowsSelectionChangedCallback(
        Callback([&] { ShowClip(tree->IsRowSelected(tree->GetRow(1))); }));
    Check(
        [&] {
            window.UI_Activate();
            desk.Press(VK_DOWN);
        },
        [&] {
            Click(*tree, {50, 10});
        });
}

// Its owner stores the name and shows all again, with the clip that had been chosen.
TEST_F(Inspector, APressInATreeChoosesTheClipThatPeopleSee)
{
    constexpr ULong32 kClips = 30;
    auto const tree = Show(new UI_MultiColumnTree(1), {0, 0, 100, 100});
    tree->Init({});
    tree->SetAutoResizableColumns({0});
    tree->SetWantsKeyboardFocus(true);
    // Builds the whole tree anew and scrolls to the chosen row, so it undoes any scrolling by the
    // wheel. The calls are silent because the selection callback asks for all kClips rows, and
    // they aren't all there in the middle of this.
    auto const fill = [&] {
        tree->RemoveAllRows(/*silent=*/true);
        for (ULong32 i = 0; i < kClips; ++i)
            tree->CreateAndAppendRow(nullptr, /*noLayout=*/true, true);
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
        tree->SelectRow(tree->GetRow(static_cast<ULong32>(clip)), true, true, /*silent=*/true);
        tree->ScrollRowIntoView(tree->GetRow(static_cast<ULong32>(clip)), /*alignTop=*/false, 0);
    };
    // With no row selected clip keeps its value, and with several the last one wins.
    tree->SetRowsSelectionChangedCallback(Callback([&] {
        for (ULong32 i = 0; i < kClips; ++i) {
            if (tree->IsRowSelected(tree->GetRow(i)))
                clip = i;
        }
    }));
    // The listener from the constructor writes names[clip], so there has to be an entry for each
    // row that can be chosen.
    names.resize(kClips);
    field->NotifyWhenChanged(Callback(fill));
    fill();
    MoveTo(*tree, {50, 50});
    desk.Wheel(-3);
    ULong32 const first = tree->GetFirstVisibleOpenedRowIndex();
    ClickText(*field);
    desk.Type(L"new");
    // The press ends the typing, and fill then replaces the rows and scrolls back to clip 0. The
    // row has to be the one that was under the pointer before that, which is a little below first,
    // and not the one that lies there afterwards.
    Click(*tree, {50, 50});
    EXPECT_GT(clip, first);
    EXPECT_LT(clip, first + 5);
    EXPECT_LE(tree->GetFirstVisibleOpenedRowIndex(), clip);
    inspector.ChildRemove(inside);
}

TEST_F(Inspector, ADocumentGetsNothingThatWasTypedForAnother)
{
    ui::DocumentWindow first({0, 400, 200, 200}, [this] { ShowClip(0); });
    ui::DocumentWindow second({300, 400, 200, 200}, [this] { ShowClip(1); });
    auto const inSecond = ShowContent(second, {200, 200});
    first.UI_Show(true);
    // The click into the second document has to store "new" under clip 0 before that document's
    // callback calls ShowClip(1).
    Check([&] { Click(*inSecond, {100, 100}); }, [&] { first.UI_Activate(); });
}

// From a task bar, say, which does not bring people to it first
TEST_F(Inspector, ADocumentThatPeopleCloseGetsWhatTheyTypedForIt)
{
    class Document : public ui::TestWindow {
    public:
        // Has to be set before the window closes, since calling an empty std::function throws.
        std::function<void()> showNext;

        void UI_PostClose() override { showNext(); }
    };
    auto& sheets = static_cast<platform::HeadlessDesktop&>(platform::Desktop::Get()).sheets;
    for (UTF16String const second : {L"a", L"b"}) {
        names = {L"a", second};
        ShowClip(0);
        Document document;
        document.showNext = [this] { ShowClip(1); };
        document.UI_Show(true);
        platform::Desktop::Event event;
        event.type = platform::Desktop::Event::Type::CloseWished;
        // Takes the last entry of sheets for the document that was just shown, so no other window
        // may be opened between UI_Show and this line.
        event.surface = sheets.rbegin()->first;
        ClickText(*field);
        desk.Press('A', {VK_CONTROL});
        desk.Type(L"new");
        // The event waits in the queue until Run, so the document is asked to close while the
        // field still has the keys and was not left by a click or an activation.
        desk.Push(event);
        desk.Run();
        EXPECT_EQ(names, (std::vector<UTF16String>{L"new", second}));
        EXPECT_EQ(field->GetValue(), second);
    }
    inspector.ChildRemove(inside);
}

// Whose clip has the same name as the first one had
TEST_F(Inspector, APopupShowsTheNameInTheDocumentInFront)
{
    names = {L"a", L"a"};
    auto const popup = Add<UI_Popup>(*inside, {10, 50, 100, 22}, kPopupType_AllowCustom);
    popup->SetWantsKeyboardFocus(true);
    popup->NotifyWhenChanged(Callback([&] { names[clip] = popup->GetValueString(); }));
    // Declared before the two windows that call it, so it is destroyed after them.
    auto const show = [&](std::size_t chosen) {
        clip = chosen;
        popup->SetValueString(names[clip], /*lookUp=*/true);
    };
    ui::DocumentWindow first({0, 400, 200, 200}, [&] { show(0); });
    ui::DocumentWindow second({300, 400, 200, 200}, [&] { show(1); });
    first.UI_Show(true);
    second.UI_Show(true);
    first.UI_Activate();
    Click(*popup, {50, 10});
    desk.Press('A', {VK_CONTROL});
    desk.Type(L"new");
    // The popup has to store "new" under clip 0 first and then take "a" from clip 1, though "a" is
    // also what it held before the typing.
    second.UI_Activate();
    EXPECT_EQ(names, (std::vector<UTF16String>{L"new", L"a"}));
    EXPECT_EQ(popup->GetValueString(), L"a");
    inspector.ChildRemove(inside);
}

// Its list is sorted as it hears the new name.
TEST_F(Inspector, AClickIntoAnotherDocumentChoosesTheRowThatPeopleSee)
{
    ui::DocumentWindow document({0, 400, 200, 200}, [] {});
    auto const inDocument = ShowContent(document, {200, 200});
    auto const list = Add<UI_ListBox>(*inDocument, {0, 0, 100, 150}, false, false, false, false);
    list->Init();
    names = {L"b", L"c", L"d"};
    auto const fill = [&] {
        while (list->CountItems() > 0)
            list->RemoveItem(0);
        for (auto const& name : names)
            list->AppendItem(name);
    };
    fill();
    field->NotifyWhenChanged(Callback([&] {
        names = {L"a", L"b", L"c", L"d"};
        fill();
    }));
    ClickText(*field);
    desk.Type(L"a");
    // At the press "b" is row 0. The press ends the typing, the callback puts "a" in front, and
    // "b" is now row 1, so the selection has to be {1} and not {0}.
    Click(*list, {50, 5});
    EXPECT_EQ(list->GetSelectedItems(), std::set<unsigned long long>{1}) << "or another name";
    inspector.ChildRemove(inside);
}

// They look at a number that several clips don't share, and go on to one.
TEST_F(Inspector, ALookIsNoResultOfTheNextClip)
{
    auto const gain = Add<UI_NumberEdit>(*inside, {10, 50, 100, 22});
    gain->SetValueUnknown();
    gain->NotifyWhenChanged(OnMessage("changed"));
    ClickText(*gain);
    window.UI_Activate();
    // Nothing was typed, so neither the activation, nor the value that arrives now, nor the
    // removal may count as a change.
    gain->SetValue(10);
    inspector.ChildRemove(inside);
    EXPECT_EQ(PopHeard(), std::vector<std::string>());
}

// Such as "The disk is full." by a timer
TEST_F(FieldTest, AMessageMakesNoResultOfHalfAWord)
{
    auto const field = Show(new UI_TextEdit, {10, 10, 100, 22});
    Listen(*field);
    for (bool const isOverIt : {false, true}) {
        ClickText(*field);
        desk.Press('A', {VK_CONTROL});
        desk.Type(L"ha");
        PopHeard();
        // ShowNote comes back when the note is closed, so what happens during it has to be queued
        // beforehand: first a click on the note, then the Return that closes it.
        desk.Later([&] {
            Click(*manager.GetModalWindow(), {5, 5});
            EXPECT_TRUE(PopHeard().empty());
        });
        desk.Later([&] { desk.Press(VK_RETURN); });
        dialogs::messagebox::ShowNote(
            manager.GetOSDrawSupplier(), L"", L"Full", isOverIt ? content.get() : nullptr);
        // The caret has to be behind "ha" again with nothing selected. If the whole text were
        // selected, this would leave "lf".
        desk.Type(L"lf");
        EXPECT_EQ(field->GetValue(), L"half");
    }
}

TEST_F(FieldTest, AnAnswerToTheFirstOfTwoMessagesMakesNoResultOfHalfAWord)
{
    auto const field = Show(new UI_TextEdit, {10, 10, 100, 22});
    auto const show = [&](float left) {
        boost::intrusive_ptr<ui::UI_Dialog> const message(
            new ui::UI_Dialog(manager.GetOSDrawSupplier(), L"", {left, 500}, {100, 100},
                /*resizable=*/false, ui::DialogParent(nullptr), /*center=*/false));
        message->BeginModal();
        return message;
    };
    // BeginModal returns at once, so both messages are open together while people type in the
    // field.
    auto const first = show(0), second = show(300);
    ClickText(*field);
    desk.Type(L"ha");
    Listen(*field);
    Click(*first, {5, 5});
    // The first message ends while the second is still open, which is not the reverse of the order
    // they were opened in.
    first->EndModal();
    second->EndModal();
    EXPECT_TRUE(PopHeard().empty());
}

// People are in a dialog over the field when they press something in an inspector.
TEST_F(FieldTest, WhoComesBackToARefusedTextAndLeavesItTakesItBack)
{
    auto const field = Show(new UI_TextEdit, {10, 10, 100, 22});
    field->SetValue(L"80");
    int refused = 0;
    field->NotifyWhenChanged(Callback([&] {
        ++refused;
        ui::UI_RestoreFocus(*field);
    }));
    ui::TestWindow inspector({600, 0, 300, 200});
    auto const inInspector = ShowContent(inspector, {300, 200});
    boost::intrusive_ptr<ui::UI_Dialog> const dialog(
        new ui::UI_Dialog(manager.GetOSDrawSupplier(), L"", {0, 500}, {100, 100},
            /*resizable=*/false, content.get(), /*center=*/false));

    ClickText(*field);
    desk.Press('A', {VK_CONTROL});
    desk.Type(L"x");
    dialog->BeginModal();
    // The refusal asks for the focus while the dialog still lies over the field, so people can't
    // be sent back at once and "x" stays there as a refused text.
    Click(*inInspector);
    EXPECT_EQ(refused, 1);
    dialog->EndModal();
    ClickText(*field);
    EXPECT_EQ(field->GetValue(), L"x");
    // Nothing was typed since the refusal, so leaving brings back "80" and the owner isn't asked a
    // second time.
    Click(*content, {350, 280});
    EXPECT_EQ(field->GetValue(), L"80");
    EXPECT_EQ(refused, 1);
}

TEST_F(FieldTest, WhoClosesAWindowHearsOnceThatATextIsRefused)
{
    for (bool const byKey : {false, true}) {
        ui::TestWindow server({500, 0, 300, 200});
        // A copy of the handle, for asking IsWindow after the window has gone.
        HWND const native = server.GetPlatformWindow();
        auto const inServer = ShowContent(server, {300, 200});
        auto const port = Add<UI_TextEdit>(*inServer, {10, 10, 100, 22});
        int refused = 0;
        port->NotifyWhenChanged(Callback([&] {
            // The limit ends the test if closing and refusing keep calling each other; the count
            // would then be 10 instead of 1.
            if (++refused < 10)
                ui::UI_RestoreFocus(*port);
        }));
        ClickText(*port);
        desk.Type(L"x");
        // Added after "x" was typed, so that key isn't caught. From here on a key closes the
        // window from inside its own key handling, which is what F4 does below.
        ui::UI_Node::UI_GetKeyboardFocusLeafNode()->UI_AddCustomKeyboardEventFunction(
            Callback([=](ui::UI_Node*, ui::KeyboardEvent const&, bool& stop) {
                SendMessageW(native, WM_CLOSE, 0, 0);
                return stop = true;
            }));
        if (byKey)
            desk.Press(VK_F4);
        else
            SendMessageW(native, WM_CLOSE, 0, 0);
        desk.Run();
        EXPECT_EQ(refused, 1) << byKey;
        EXPECT_FALSE(IsWindow(native)) << byKey;
    }
}

class WindowWithMenu : public ui::OS_Window {
public:
    std::function<void()> save;

    WindowWithMenu()
    {
        UI_CreateWindow(L"Clips", nullptr, {0, 400, 400, 300}, WS_CAPTION, 0);
        menu->AppendItem(L"Save", 8, nullptr);
        bar->AppendItem(L"File", menu);
        SetMenu(GetPlatformWindow(), utility::GetPlatformMenu(*bar));
    }
    void ChooseSave(platform::TestDesk& desk) const
    {
        // Client coordinates begin below the menu bar, so a negative y reaches the bar.
        POINT file = {12, -8}; // on the bar
        ClientToScreen(GetPlatformWindow(), &file);
        // The open menu keeps the click from returning, so the keys that choose Save are queued
        // before it.
        desk.Later([&] { desk.Press(VK_DOWN); });
        desk.Later([&] { desk.Press(VK_RETURN); });
        desk.Click(file);
    }

private:
    boost::intrusive_ptr<utility::OS_Menu> const bar{utility::CreateOSMenu()},
        menu{utility::CreateOSMenu()};

    void UI_HandleOSEvent(ui::OS_Event* event) override
    {
        // For a menu item the low word of wParam is its number, 8 as given to AppendItem. save has
        // to be set before anybody chooses it.
        if (event->GetMsg() == WM_COMMAND && LOWORD(event->GetWParam()) == 8)
            save();
        OS_Window::UI_HandleOSEvent(event);
    }
};

TEST_F(FieldTest, SaveKnowsWhatIsTypedInAnyWindow)
{
    WindowWithMenu main;
    auto const inMain = ShowContent(main, {300, 200});
    for (ui::UI_Container* const panel : {static_cast<ui::UI_Container*>(inMain.get()),
             static_cast<ui::UI_Container*>(content.get())}) {
        SCOPED_TRACE(panel == content.get() ? "in an inspector" : "in the main window");
        auto const field = Add<UI_TextEdit>(*panel, {10, 10, 100, 22});
        UTF16String name = L"old", saved;
        field->SetValue(name);
        field->NotifyWhenChanged(Callback([&] { name = field->GetValue(); }));
        main.save = [&] {
            // Held until name has been read. Taking the focus away makes the field tell its text,
            // which updates name before it is copied to saved.
            utility::KeyFocusLock const goesOn;
            if (ui::UI_Node* const focused = ui::UI_Node::UI_GetKeyboardFocusLeafNode())
                focused->UI_LoseKeyboardFocus();
            saved = name;
        };
        ClickText(*field);
        desk.Press('A', {VK_CONTROL});
        desk.Type(L"new");
        main.ChooseSave(desk);
        EXPECT_EQ(saved, L"new");
        // The field's callback refers to name, which ends with this round, so the field goes
        // first. main.save refers to it as well, but is replaced before the next ChooseSave.
        panel->ChildRemove(field);
    }
}

} // namespace zylui::controls
