/*
 * Tests that people who look elsewhere for a moment can go on typing as if nothing had happened,
 * and that owners hear of a result neither too often nor too seldom. The table kinds makes a fresh
 * control of each sort, described by a Field, and the tests run through all of them. ShowIn puts
 * one on the screen, a test types, disturbs the focus and types on, and the control is removed
 * before the next round. Try does this for ChangesNothing and returns picture and messages, so
 * that a disturbed run can be compared with a plain one.
 */
#include "support/FieldTest.h"
#include "zylcore/threads/Threads.h"
#include "zylui/dialogs/UI_MessageBox.h"
#include "zylui/entry/UI_HotTextEdit.h"
#include "zylui/entry/UI_SearchBox.h"
#include "zylui/entry/UI_URLEdit.h"
#include "zylui/lists/CellView.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/numbers/UI_AnglePicker.h"
#include "zylui/numbers/UI_ComboSliderT.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_HotTextUnitNumber.h"
#include "zylui/panels/UI_ColorPickerControlsContainer.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/KeyboardFocus.h"

#include <boost/make_shared.hpp>

#include <cstring>

namespace zylui::controls {

namespace {

// What people type into
struct Field {
    // The one owning pointer. text and control point to this node or to something inside it, so
    // they are good only while it lives.
    boost::intrusive_ptr<ui::UI_Node> shown; // the whole
    ui::UI_Node* text = nullptr; // to click
    UI_InteractiveControlView* control = nullptr; // that tells
    float left = 20; // of the text
};

// For controls that are all three at once: the node to show, the text to click and the control
// that tells.
template <class Control> Field Make(Control* control)
{
    control->SetWantsKeyboardFocus(true);
    return {control, control, control};
}

template <class Control> Field MakeNumber(Control* control)
{
    // The value 90 lies inside the range, and so do the numbers 4, 45 and 425's first two digits
    // that tests type; 425 itself is above the maximum of 360.
    control->SetMinMaxValue(0, 360, 90);
    return Make(control);
}

template <class Control> Field MakeHotNumber(Control* control)
{
    Field field = Make(control);
    field.left = 5; // only the text itself can be clicked
    return field;
}

template <class Control> Field MakeWithEditBox(Control* control)
{
    control->SetWantsKeyboardFocus(true);
    Field const field = Make(control);
    ui::UI_Node* text = nullptr;
    // Looks at direct children only and keeps the last text field among them. The edit box has to
    // be there already, so callers call ShowEditBox first; without one, text stays null and can't
    // be clicked.
    for (std::size_t i = 0; i < control->ChildSize(); ++i) {
        if (dynamic_cast<UI_TextEdit*>(control->ChildGet(i).get()))
            text = control->ChildGet(i).get();
    }
    return {field.shown, text, control};
}

Field MakeCombo()
{
    auto const combo = new UI_ComboSliderT<0>(kSliderPointsUp);
    combo->ShowEditBox();
    combo->SetExtent({0, 360});
    // Has its own size, so ShowIn doesn't put its smaller default in place.
    combo->UI_SetLocalRectF({0, 0, 200, 24});
    return MakeWithEditBox(combo);
}

Field MakeDial()
{
    auto const dial = new UI_AnglePicker;
    dial->ShowEditBox(/*withDegreeLabel=*/true);
    dial->UI_SetLocalRectF({0, 0, 200, 40});
    return MakeWithEditBox(dial);
}

Field MakePopup(PopupType type)
{
    auto const popup = new UI_Popup(type);
    popup->SetItems({L"10", L"45", L"90"});
    // Index 2 is "90", the same start as that of the number fields.
    popup->SetValue(2);
    return Make(popup);
}

Field MakeSearchBox()
{
    auto const box = new UI_SearchBox(/*isDropDown=*/true, /*hasHistory=*/true);
    box->SetSearchHistory(boost::make_shared<std::list<UTF16String>>(1, L"90"));
    box->SetWantsKeyboardFocus(true);
    // Clicked 60 from the left instead of the usual 20.
    return {box, box, box, 60};
}

Field MakeAddress()
{
    auto const address = new UI_URLEdit;
    // The inner text field is what tells, not the address control around it, so it stands for both
    // text and control.
    auto* const text = dynamic_cast<UI_TextEdit*>(address->ChildGet(0).get());
    return {address, text, text};
}

Field MakeColorDigits()
{
    using Panel = sharedui::UI_ColorPickerControlsContainer;
    auto const panel = new Panel({0, 0, 1, 1}, sharedui::kColorPickerHue, 255, false, true);
    panel->UI_SetLocalRectF({0, 0, 400, 300});
    // The field is found by its ID inside the panel's content. The cast below gives null if the
    // node with that ID is no text field.
    auto* const digits = panel->GetContentView()->UI_ChildGetFromID("Hex").get();
    return {panel, digits, dynamic_cast<UI_TextEdit*>(digits)};
}

Field MakeInItem()
{
    auto const list = new UI_ListBox(false, false, false, false);
    list->UI_SetLocalRectF({0, 0, 200, 100});
    list->Init();
    list->AppendItem(L"A");
    auto const edit = new UI_TextEdit;
    edit->UI_SetLocalRectF({30, 0, 80, 14});
    edit->UI_Show(true);
    // The edit field is a child of the row, so the list around it has a focus and selection of its
    // own to get in the way.
    list->GetItem(0)->ChildPushBack(edit);
    return {list, edit, edit};
}

Field MakeInCell()
{
    auto const tree = new UI_MultiColumnTree(1);
    tree->Init(Flags<ULong32>());
    tree->UI_SetLocalRectF({0, 0, 200, 100});
    boost::intrusive_ptr<UI_TextEdit> const edit(new UI_TextEdit);
    edit->UI_SetLocalRectF({0, 0, 80, 18});
    edit->UI_Show(true);
    // A cell is there to be filled once its row is shown, so the field is put in from this
    // callback, which has to be set before the row is made. It may be called again: a field that
    // already has a parent stays where it is. The callback's copy of edit also keeps the field
    // alive for the raw pointers in Field.
    tree->SetRowVisibilityChangedCallback(Callback([edit](TreeRowP row) {
        if (auto const cell = edit->UI_GetParentNode() ? nullptr : row->GetCellView(0))
            cell->ChildPushBack(edit);
    }));
    tree->CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/true);
    return {tree, edit.get(), edit.get()};
}

struct Kind {
    // Not just for messages: tests look for "searches" and "address" in it to pick out kinds that
    // behave differently, so a new name must not contain these words by chance.
    char const* name;
    // A function and not a control, because each round needs one that nobody has typed into.
    std::function<Field()> make;
};

// The first entry has to stay the plain text field, since tests use kinds[0] as the other field
// that people go to.
Kind const kinds[] = {
    {"text", [] { return Make(new UI_TextEdit); }},
    {"password", [] { return Make(new UI_TextEdit(Flags<ULong32>(kEditTextFlag_Password))); }},
    {"address", MakeAddress},
    {"hot text", [] { return Make(new UI_HotTextEdit); }},
    {"number", [] { return MakeNumber(new UI_NumberEdit); }},
    {"number with a unit", [] { return MakeNumber(new UI_UnitNumberEdit); }},
    {"hot number", [] { return MakeHotNumber(new UI_HotTextNumber); }},
    {"hot number with a unit", [] { return MakeHotNumber(new UI_HotTextUnitNumber); }},
    {"hot number that Tab passes over",
        [] {
            Field field = MakeHotNumber(new UI_HotTextNumber);
            // Has to follow MakeHotNumber, which turns the same setting on.
            field.control->SetWantsKeyboardFocus(false);
            return field;
        }},
    {"popup", [] { return MakePopup(kPopupType_AllowCustom); }},
    {"popup that searches", [] { return MakePopup(kPopupType_ExclusiveAndSearchable); }},
    {"slider with a field", MakeCombo},
    {"dial", MakeDial},
    {"search box", MakeSearchBox},
    {"digits of a colour", MakeColorDigits},
    {"field in a list", MakeInItem},
    {"field in a tree", MakeInCell},
};

} // namespace

class LookElsewhereTest : public FieldTest {
protected:
    struct Result {
        std::vector<std::string> heard;
        std::vector<std::uint32_t> picture;
    };
    struct Step {
        char const* name;
        std::function<void()> take;
    };

    // Gives a default size to controls that have none and lets the desktop finish its pending
    // work, so that the field can be clicked when this returns.
    Field ShowIn(ui::UI_Node& parent, Kind const& kind)
    {
        Field const field = kind.make();
        if (field.shown->UI_GetLocalRectF(true).IsEmpty())
            field.shown->UI_SetLocalRectF({0, 0, 120, 22});
        if (auto* const panel = dynamic_cast<ui::UI_SubView*>(field.shown.get()))
            panel->UI_Show(true);
        parent.ChildPushBack(field.shown);
        desk.Run();
        return field;
    }

    // What people see after the next key, and what the owner has heard in the end
    Result Try(Kind const& kind, Step const& edit, Step const& look, int next)
    {
        Field const field = ShowIn(*content, kind);
        Connections ears;
        field.control->NotifyWhenChanged(ears.Add([this] { heard.push_back("changed"); }));
        field.control->NotifyWhenChangedInteractively(
            ears.Add([this](UI_InteractiveControlChangedMessage* message) {
                heard.push_back(std::to_string(message->GetChangeMessage()));
            }));

        Click(*field.text, {field.left, 10});
        EXPECT_TRUE(ui::UI_Node::UI_TextEditControlHasFocus());
        edit.take();
        look.take();
        // VK_SPACE stands for typing a character here: it types "5", not a space.
        if (next == VK_SPACE)
            desk.Type(L"5");
        else
            desk.Press(next);
        // Has everything drawn anew, so the picture shows the present state and not what is left
        // of earlier drawing.
        content->UI_InvalidateAll();
        Result result{{}, GetPicture()};
        // Ends whatever is still open, so that a result that came late, twice or not at all shows
        // up in heard. The picture was taken before this.
        desk.Press(VK_RETURN);
        desk.Click(kElsewhere);
        result.heard = PopHeard();
        content->ChildRemove(field.shown);
        return result;
    }

    // Without a lock the focus really goes; compare EndTypingAndGoOn.
    static void EndTyping()
    {
        if (ui::UI_Node* const focused = ui::UI_Node::UI_GetKeyboardFocusLeafNode())
            focused->UI_LoseKeyboardFocus();
    }

    // As a Save command does
    static void EndTypingAndGoOn()
    {
        // Has to be made before the focus is taken away and lives until the function ends.
        utility::KeyFocusLock const goesOn;
        EndTyping();
    }

    void ShowNote(UTF16String const& text)
    {
        // Queued before the note opens, as ShowNote returns only after it has been closed. Time
        // passes first, so the note is open for all of Advance(5000), and then Return closes it.
        desk.Later([&] { desk.Advance(5000); });
        desk.Later([&] { desk.Press(VK_RETURN); });
        dialogs::messagebox::ShowNote(manager.GetOSDrawSupplier(), L"", text, content.get());
    }

    // Empty if no text has the keys
    static UTF16String GetFocusedText()
    {
        // The node with the focus may lie inside the text field, so the field is looked for among
        // its parents. It has to exist once UI_TextEditControlHasFocus says yes.
        return ui::UI_Node::UI_TextEditControlHasFocus() ? ui::FindParentNodeOfType<UI_TextEdit>(
                   ui::UI_Node::UI_GetKeyboardFocusLeafNode(), /*allowNull=*/false)
                                                               ->GetValue()
                                                         : UTF16String();
    }

    static constexpr POINT kElsewhere{396, 296};
};

TEST_F(LookElsewhereTest, ChangesNothing)
{
    Step const edits[] = {
        {"fresh", [] {}},
        {"half a word", [&] { desk.Type(L"4"); }},
        {"half a sum", [&] { desk.Type(L"12+"); }},
        {"a selection",
            [&] {
                // Leaves "3" selected. In a plain text field the next "5" then gives "125"; if the
                // look lost the selection and kept the caret, it would give "1253".
                desk.Type(L"123");
                desk.Press(VK_LEFT, {VK_SHIFT});
            }},
        {"ended by Return",
            [&] {
                desk.Type(L"4");
                desk.Press(VK_RETURN);
            }},
        {"ended by Escape",
            [&] {
                desk.Type(L"4");
                desk.Press(VK_ESCAPE);
            }},
        {"ended by a click",
            [&] {
                desk.Type(L"4");
                desk.Click(kElsewhere);
            }},
    };
    auto const lookAtProgram = [&] {
        desk.SwitchAway();
        desk.SwitchBack();
    };
    Step const looks[] = {
        {"another program", lookAtProgram},
        {"another program, twice",
            [&] {
                lookAtProgram();
                lookAtProgram();
            }},
        {"another window",
            [&] {
                // The window closes again at the end of this step, so it is gone before the next
                // key.
                ui::TestWindow other({500, 0, 100, 100});
                other.UI_Show(true);
                other.UI_Activate();
            }},
        {"a message that a timer shows",
            [&] {
                desk.Later([&] { desk.Press(VK_RETURN); });
                dialogs::messagebox::ShowNote(
                    manager.GetOSDrawSupplier(), L"", L"Done.", content.get());
            }},
    };
    for (Kind const& kind : kinds) {
        for (Step const& edit : edits) {
            for (int const next : {VK_SPACE, VK_BACK, VK_TAB}) {
                // What is expected isn't written down anywhere: it is what the same edit and key
                // give without a look.
                Result const plain = Try(kind, edit, {"", [] {}}, next);
                for (Step const& look : looks) {
                    // Where they may choose another record, a result comes first, and so does the
                    // end of a change.
                    bool const endsChange = look.name == std::string("another window");
                    // edits is the address of its first element, so this keeps "another window"
                    // for the fresh field, where no change is under way that it could end. That
                    // makes four looks for the fresh field and three for each other edit.
                    if (endsChange && &edit != edits)
                        continue;
                    SCOPED_TRACE(testing::Message() << kind.name << ", " << edit.name << ", "
                                                    << look.name << ", then key " << next);
                    Result const result = Try(kind, edit, look, next);
                    // After another window the messages may differ from the plain run, but the
                    // picture may not.
                    if (!endsChange) {
                        EXPECT_EQ(result.heard, plain.heard);
                    }
                    EXPECT_TRUE(result.picture == plain.picture);
                }
            }
        }
    }
}

TEST_F(LookElsewhereTest, OwnersWhoRefuseAValueSendPeopleBack)
{
    for (Kind const& kind : kinds) {
        for (int const end : {VK_RETURN, VK_TAB}) {
            SCOPED_TRACE(testing::Message() << kind.name << ", key " << end);
            Field const field = ShowIn(*content, kind);
            // Gives Tab a place to go, so that the focus really leaves the field.
            Field const next = ShowIn(*content, kinds[0]);
            int refused = 0;
            Connections ears;
            field.control->NotifyWhenChanged(ears.Add([&] {
                ++refused;
                field.text->UI_GainKeyboardFocus(ui::kFocusAdvance);
            }));
            // Kinds that don't take the focus this way are passed over without a failure.
            if (field.text->UI_GainKeyboardFocus(ui::kFocusAdvance)) {
                desk.Type(L"4");
                desk.Press(end);
                // Leaving the program and coming back must not count as another attempt to leave
                // the field, so refused stays 1.
                desk.SwitchAway();
                desk.SwitchBack();
                EXPECT_EQ(refused, 1);
                EXPECT_TRUE(ui::UI_Node::UI_TextEditControlHasFocus());
                EXPECT_TRUE(field.shown->UI_HasKeyboardFocus(false));
            }
            // Comes before the removal, so that this can't call the listener, which would ask for
            // the focus in a field that is on its way out.
            ears.Clear();
            content->ChildRemove(field.shown);
            content->ChildRemove(next.shown);
        }
    }
}

// The focus goes elsewhere for a moment, and people type on at the caret.
TEST_F(LookElsewhereTest, WhoIsGivenTheKeysBackGoesOnTyping)
{
    // kByLock means that nobody refuses: the lock that leave holds is what keeps the place. With
    // the others the listener sends people back, at once, after a message, before another listener
    // saves, or from a later call.
    enum Return { kByLock, kAtOnce, kAfterMessage, kBeforeSave, kLater }; // by who refuses the text
    // The inner function copies key, as the parameter is gone by the time it is called.
    auto const press = [&](int key) { return [=] { desk.Press(key); }; };
    struct {
        char const* name;
        Return isSentBack;
        std::function<void()> leave;
    } const cases[] = {
        {"the Save command", kByLock, EndTypingAndGoOn},
        {"the Save command, with a message that stays for long", kByLock,
            [&] {
                // The lock is held while the message is open, so the place has to be kept for that
                // long too.
                utility::KeyFocusLock const goesOn;
                EndTyping();
                ShowNote(L"The disk is full.");
            }},
        {"the Save command of a slow disk", kByLock,
            [&] {
                utility::KeyFocusLock const goesOn;
                EndTyping();
                desk.Advance(3000);
            }},
        {"a command that ends the typing", kAtOnce,
            [&] {
                EndTyping();
                desk.Run();
            }},
        {"Enter", kAtOnce, press(VK_RETURN)},
        {"Enter, with a message", kAfterMessage, press(VK_RETURN)},
        {"Enter, and another listener saves", kBeforeSave, press(VK_RETURN)},
        {"Enter, refused later", kLater, press(VK_RETURN)},
        {"Tab", kAtOnce, press(VK_TAB)},
        {"Tab, with a message", kAfterMessage, press(VK_TAB)},
        {"Tab, refused later", kLater, press(VK_TAB)},
        {"a click, refused later", kLater, [&] { desk.Click(kElsewhere); }},
    };
    for (Kind const& kind : kinds) {
        // A popup that searches completes what is typed, so a "2" in the middle doesn't have to
        // give "425"; for it the test asks for no more than "45".
        bool const completes = std::strstr(kind.name, "searches");
        for (auto const& c : cases) {
            SCOPED_TRACE(testing::Message() << kind.name << ", " << c.name);
            Field const field = ShowIn(*content, kind);
            auto const next = Show(new UI_TextEdit, {280, 0, 100, 20});
            bool refuses = c.isSentBack != kByLock;
            Connections ears;
            field.control->NotifyWhenChanged(ears.Add([&] {
                // Refuses once. Sending people back or saving can end the typing again and call
                // this anew, and that call has to return at once.
                if (!std::exchange(refuses, false))
                    return;
                if (c.isSentBack == kAfterMessage)
                    ShowNote(L"No.");
                // Copies the pointer to the control, because a later call runs when this listener
                // has long returned.
                auto const sendBack = [control = field.control] { ui::UI_RestoreFocus(*control); };
                if (c.isSentBack == kLater)
                    zylcore::threads::AsyncCallFromMainThread(sendBack);
                else
                    sendBack();
                // refuses is already false here, so the listener lets this second end of the
                // typing pass.
                if (c.isSentBack == kBeforeSave)
                    EndTypingAndGoOn();
            }));
            Click(*field.text, {field.left, 10});
            desk.Press('A', {VK_CONTROL});
            desk.Type(L"45");
            // Puts the caret between 4 and 5, so that the "2" shows what was kept: "425" if the
            // caret is where it was, "452" if it went to the end, "2" if the whole text was
            // selected.
            desk.Press(VK_LEFT);
            c.leave();
            desk.Type(L"2");
            // Searches instead of comparing, because a control may show more than the digits, such
            // as a unit.
            EXPECT_NE(GetFocusedText().find(completes ? L"45" : L"425"), UTF16String::npos);
            ears.Clear();
            content->ChildRemove(field.shown);
            content->ChildRemove(next);
        }
    }
}

// As hosts do with a form while they fill it anew
TEST_F(LookElsewhereTest, WhoseFieldIsOutOfUseForAMomentGoesOnTyping)
{
    struct {
        char const* name;
        std::function<void(ui::UI_Node& node, UI_TextEdit& next)> disturb;
    } const ways[] = {
        {"disabled",
            [](auto& node, auto&) {
                node.UI_SetDisabled(true);
                node.UI_SetDisabled(false);
            }},
        {"disabled when nobody else takes keys",
            [](auto& node, auto& next) {
                // Takes away the other field, so the focus has no neighbour to go to while this
                // one is disabled. The field isn't shown again, as each round makes a new one.
                next.UI_Show(false);
                node.UI_SetDisabled(true);
                node.UI_SetDisabled(false);
            }},
        {"disabled one after the other",
            [](auto& node, auto& next) {
                // The field goes first both times: when it is disabled the neighbour can still
                // take the keys, and when the neighbour is disabled in turn neither can. Then the
                // field is the first to come back.
                for (bool const isDisabled : {true, false}) {
                    node.UI_SetDisabled(isDisabled);
                    next.UI_SetDisabled(isDisabled);
                }
            }},
        {"hidden",
            [](auto& node, auto&) {
                node.UI_Show(false);
                node.UI_Show(true);
            }},
        {"hidden with the window around it",
            [this](auto&, auto&) {
                content->UI_Show(false);
                content->UI_Show(true);
            }},
        {"taken out",
            [](auto& node, auto&) {
                // Holds the node while it has no parent; without this, the removal could destroy
                // it before it is put back.
                boost::intrusive_ptr<ui::UI_Node> const taken(&node);
                ui::UI_Container* const parent = node.UI_GetParentContainer();
                parent->ChildRemove(taken);
                parent->ChildPushBack(taken);
            }},
        {"taken out, with a message in the middle",
            [this](auto& node, auto&) {
                boost::intrusive_ptr<ui::UI_Node> const taken(&node);
                ui::UI_Container* const parent = node.UI_GetParentContainer();
                parent->ChildRemove(taken);
                // The note takes the focus while the field is out of the tree, so when it closes
                // there is nothing to give the keys back to until the next line.
                ShowNote(L"Missing.");
                parent->ChildPushBack(taken);
            }},
        {"disabled, with a message in the middle",
            [this](auto& node, auto&) {
                node.UI_SetDisabled(true);
                ShowNote(L"Missing.");
                node.UI_SetDisabled(false);
            }},
        {"hidden, with a message in the middle",
            [this](auto& node, auto&) {
                node.UI_Show(false);
                ShowNote(L"Missing.");
                node.UI_Show(true);
            }},
    };
    for (Kind const& kind : kinds) {
        bool const completes = std::strstr(kind.name, "searches");
        for (auto const& way : ways) {
            // Disturbs either the control itself or the panel around it, where the field loses its
            // use only by way of its parent.
            for (bool const isPanel : {false, true}) {
                SCOPED_TRACE(testing::Message()
                    << kind.name << (isPanel ? " in its panel" : "") << ' ' << way.name);
                auto const panel = Show(new ui::UI_SubView, {0, 0, 270, 300});
                Field const field = ShowIn(*panel, kind);
                auto const next = Show(new UI_TextEdit, {280, 0, 100, 20});
                Click(*field.text, {field.left, 10});
                desk.Press('A', {VK_CONTROL});
                desk.Type(L"45");
                desk.Press(VK_LEFT);
                way.disturb(isPanel ? *panel : *field.shown, *next);
                desk.Type(L"2");
                EXPECT_NE(GetFocusedText().find(completes ? L"45" : L"425"), UTF16String::npos);
                // Keys that went to the neighbour in the meantime must not have been typed there.
                EXPECT_EQ(next->GetValue(), L"");
                content->ChildRemove(panel);
                content->ChildRemove(next);
            }
        }
    }
}

TEST_F(LookElsewhereTest, WhoIsSentBackToWhereTheyAreLosesNothing)
{
    for (Kind const& kind : kinds) {
        SCOPED_TRACE(kind.name);
        Field const field = ShowIn(*content, kind);
        Click(*field.text, {field.left, 10});
        desk.Press('A', {VK_CONTROL});
        desk.Type(L"45");
        desk.Press(VK_LEFT);
        UTF16String const typed = GetFocusedText();
        // The field already has the focus, so this must neither select the text nor move the caret
        // nor go back to an earlier value.
        ui::UI_RestoreFocus(*field.control);
        EXPECT_EQ(GetFocusedText(), typed);
        desk.Type(L"2");
        EXPECT_NE(GetFocusedText().find(std::strstr(kind.name, "searches") ? L"45" : L"425"),
            UTF16String::npos);
        content->ChildRemove(field.shown);
    }
}

// Such as a host that puts the focus back where it was before each command
TEST_F(LookElsewhereTest, WhoLeftAFieldIsNotSentBackByAFocusThatStaysAroundIt)
{
    for (Kind const& kind : kinds) {
        SCOPED_TRACE(kind.name);
        Field const field = ShowIn(*content, kind);
        Click(*field.text, {field.left, 10});
        desk.Type(L"4");
        desk.Press(VK_RETURN);
        ui::UI_Node* const focused = ui::UI_Node::UI_GetKeyboardFocusLeafNode();
        // If the focus is on the control itself, or the kind is the address, sending it back there
        // is a wish to go on typing, so the check is left out. Otherwise the focus is on something
        // around the field, such as the list, and has to stay there.
        bool const standsForText = focused == field.control || std::strstr(kind.name, "address");
        if (!standsForText) {
            ui::UI_RestoreFocus(*focused);
            EXPECT_EQ(ui::UI_Node::UI_GetKeyboardFocusLeafNode(), focused);
        }
        content->ChildRemove(field.shown);
    }
}

TEST_F(LookElsewhereTest, AnOwnerWhoSavesEachResultKeepsNobodyInTheField)
{
    for (Kind const& kind : kinds) {
        for (int const end : {VK_RETURN, VK_ESCAPE}) {
            SCOPED_TRACE(testing::Message() << kind.name << ", key " << end);
            Field const field = ShowIn(*content, kind);
            Connections ears;
            field.control->NotifyWhenChangedInteractively(
                ears.Add([](UI_InteractiveControlChangedMessage* message) {
                    // Takes kFinishChange and every message numbered above it as the end of a
                    // change, so it relies on the order of these values.
                    if (message->GetChangeMessage() >= message->kFinishChange)
                        EndTypingAndGoOn();
                }));
            Click(*field.text, {field.left, 10});
            desk.Type(L"4");
            desk.Press(end);
            EXPECT_EQ(GetFocusedText(), L"");
            ears.Clear();
            content->ChildRemove(field.shown);
        }
    }
}

// It hears what they typed before they press its Save, say.
TEST_F(LookElsewhereTest, AProgramAroundAPlugInHasItsKeysAfterWhatPeopleTyped)
{
    // The native window reaches from 500 to 900 across and down to 300, but the plug-in covers
    // just its upper 200. The strip below belongs to the program.
    HWND const around = CreateWindowExW(0, L"EDIT", L"", WS_POPUP | WS_VISIBLE, 500, 0, 400, 300,
        nullptr, nullptr, nullptr, nullptr);
    ui::OS_Window plugIn;
    plugIn.UI_CreateWindow(L"", around, {0, 0, 400, 200}, WS_CHILD | WS_VISIBLE, 0);
    auto const inPlugIn = ShowContent(plugIn, {400, 200});
    auto const name = Add<UI_TextEdit>(*inPlugIn, {10, 10, 100, 20});
    name->NotifyWhenChanged(OnMessage("told"));
    ClickText(*name);
    desk.Type(L"Sea");
    // In the program's strip, below the plug-in. The field has to tell its text for this click,
    // though it goes to a window that isn't of this library.
    desk.Click({700, 250});
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"told"});
    ClickText(*name);
    desk.Type(L"!");
    // Coming back from the program has to leave the text and let people add to it; "!" alone would
    // mean that "Sea" was lost or replaced.
    EXPECT_EQ(name->GetValue(), L"Sea!");
    desk.Click({800, 150}); // beside the field
    ClickText(*name);
    desk.Type(L"?");
    EXPECT_EQ(name->GetValue(), L"Sea!?");
    plugIn.DeleteChildren();
    // Windows destroys child windows together with their parent, so the plug-in's native window
    // goes here too. Its content was removed before that.
    DestroyWindow(around);
}

TEST_F(LookElsewhereTest, AClickIntoAnotherPanelOfTheProgramEndsTheEdit)
{
    ui::TestWindow panel({500, 0, 400, 300});
    auto const inPanel = ShowContent(panel, {400, 300});
    // Stays for all rounds, so the click always goes to a field in the other window.
    Field const other = ShowIn(*inPanel, kinds[0]);
    for (Kind const& kind : kinds) {
        SCOPED_TRACE(kind.name);
        Field const field = ShowIn(*content, kind);
        int ends = 0;
        Connections ears;
        field.control->NotifyWhenChangedInteractively(
            ears.Add([&](UI_InteractiveControlChangedMessage* message) {
                // Adds 1 for the message that finishes a change and 0 for others. The click has to
                // give exactly one: none would leave the edit open, and two would make two results
                // of it.
                ends += message->GetChangeMessage() == message->kFinishChange;
            }));
        Click(*field.text, {field.left, 10});
        desk.Type(L"4");
        Click(*other.text);
        EXPECT_EQ(ends, 1);
        content->ChildRemove(field.shown);
    }
}

} // namespace zylui::controls
