/*
 * People type a name for the clip that is shown, and then something else in the window chooses
 * another clip or takes the form away. The field has to report the typed name before that happens,
 * because its callback stores the name under the current clip, and a late report would overwrite
 * the wrong one. The large test pairs each way of choosing with each kind of field, through the
 * shared names, clip and show. The others check that the editing itself goes on where people have
 * not left the field, and where the keys go when a form is disabled and comes back.
 */
#include "support/DropArea.h"
#include "support/FieldTest.h"
#include "support/PanelWithKey.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/UI_MessageBox.h"
#include "zylui/entry/UI_HotTextEdit.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/numbers/UI_UnitNumberEdit.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/ui/NodeAccessibility.h"

#include <stdexcept>

namespace zylui::controls {

// A panel shows the name of the clip that is chosen elsewhere in the window.
class TypedBeforeTest : public FieldTest {
protected:
    using Names = std::vector<UTF16String>;
    using Choose = std::function<void()>;

    // The index changes before the field gets its new name, so whatever the field reports from
    // here on is stored under the new clip. chosen has to be a valid index into names.
    void ShowClip(int chosen)
    {
        clip = static_cast<std::size_t>(chosen);
        show(names[clip]);
    }
    static boost::intrusive_ptr<accessibility::NodeAccessibility> Read(ui::UI_Node& node)
    {
        // The new object already carries one reference, which the pointer takes over. Adding
        // another would keep the object alive for good.
        return {new accessibility::NodeAccessibility(node.Acc_GetAccessibilityHandler()),
            /*add_ref=*/false};
    }
    static VARIANT Self()
    {
        VARIANT id = {};
        id.vt = VT_I4;
        // In the platform's accessibility interface this id means the object itself and not one of
        // its children.
        id.lVal = CHILDID_SELF;
        return id;
    }

    Choose AddPopup(std::function<void(UI_Popup&)> const& choose)
    {
        auto const popup = Show(new UI_Popup, {0, 0, 100, 20});
        popup->SetItems({L"1", L"2"});
        popup->SetValue(0);
        popup->NotifyWhenChanged(
            Callback([this, &popup = *popup] { ShowClip(static_cast<int>(popup.GetValue())); }));
        // The result is called after this method has returned, so it holds its own copies of
        // choose and of the pointer to the popup. The callback above holds a plain reference
        // instead, so that the popup does not keep itself alive.
        return [=] { choose(*popup); };
    }
    Choose AddTree(std::function<void(UI_MultiColumnTree&)> const& choose)
    {
        auto const tree = Show(new UI_MultiColumnTree(1), {0, 0, 100, 100});
        tree->Init(Flags<ULong32>());
        TreeRowList const rows = {tree->CreateAndAppendRow(nullptr, /*noLayout=*/true, true),
            tree->CreateAndAppendRow(nullptr, /*noLayout=*/true, true)};
        tree->SetRowsSelectionChangedCallback(Callback([=, &tree = *tree](TreeRowList const&) {
            TreeRowList chosen;
            tree.GetSelectedRows(chosen);
            // The comparison serves as the index: 0 for the first row and 1 for the second.
            ShowClip(chosen.front() == rows.back());
        }));
        return [=] { choose(*tree); };
    }
    Choose AddTabs(std::function<void(UI_TabWell&)> const& choose)
    {
        auto const tabs =
            Show(new UI_TabWell(Callback([this](TabItemAction action, int index, auto*) {
                // The wheel has an action of its own, and without it here the case of the wheel
                // over tabs would not change the clip.
                if (action == kTabItemAction_Select || action == kTabItemAction_WheelSelect)
                    ShowClip(index);
            }),
                     /*showFlyout=*/false),
                {0, 0, 300, 21});
        for (wchar_t const* const name : {L"1", L"2"})
            tabs->AddTab(tabs->GetTabsContainer()->ChildSize(), name, /*canClose=*/false,
                /*showGripper=*/false, /*tabless=*/false);
        tabs->SetFrontmost(0);
        return [=] { choose(*tabs); };
    }
    Choose AddList(std::function<void(UI_ListBox&)> const& choose)
    {
        auto const list = Show(new UI_ListBox(false, false, false, false), {0, 0, 100, 100});
        list->Init();
        list->SetWantsKeyboardFocus(false);
        list->AppendItem(L"1");
        list->AppendItem(L"2");
        // The first item is selected before there is a callback. In the first round show is still
        // empty at this point, and calling it would throw.
        list->SelectItem(0, true, true);
        list->SetItemSelectedCallback(Callback([this, &list = *list] {
            ShowClip(static_cast<int>(*list.GetSelectedItems().begin()));
        }));
        return [=] { choose(*list); };
    }

    Names names;
    std::size_t clip = 0;
    // Each kind of field puts its own setter here, so that ShowClip() need not know which one is
    // in use.
    std::function<void(UTF16String const&)> show;
};

TEST_F(TypedBeforeTest, IsAResultBeforePeopleChooseSomethingElsewhere)
{
    DropArea const dropArea{window};
    // add makes the control and returns the action that chooses the second clip with it. isPress
    // is true where the mouse is pressed outside the field, which ends the editing; in the other
    // cases people can type on.
    struct {
        char const* name;
        std::function<Choose()> add;
        bool isPress = false; // with which people leave
    } const ways[] = {
        {"a press in a list without keys",
            [&] { return AddList([&](UI_ListBox& list) {
                      Click(list, {50, 20});
                  }); },
            /*isPress=*/true},
        {"a button that leaves the keys to others",
            [&] {
                auto const button = Show(new UI_TextButton, {0, 0, 100, 20});
                button->SetChangeFocusOnClick(false);
                button->NotifyWhenChanged(Callback([&] { ShowClip(1); }));
                return [&, button] { Click(*button); };
            },
            /*isPress=*/true},
        {"a press in a tree without keys",
            [&] { return AddTree([&](UI_MultiColumnTree& tree) {
                      Click(tree, {50, 28});
                  }); },
            /*isPress=*/true},
        {"a tab", [&] { return AddTabs([&](UI_TabWell& well) { Click(*well.GetTabItem(1)); }); },
            /*isPress=*/true},
        {"the wheel over tabs",
            [&] {
                return AddTabs([&](UI_TabWell& well) {
                    MoveTo(well, {20, 10});
                    desk.Wheel(1);
                });
            }},
        {"the wheel over a popup",
            [&] {
                return AddPopup([&](UI_Popup& popup) {
                    MoveTo(popup, {50, 10});
                    // The direction depends on the control: the popup goes to its second item with
                    // -1, while the tabs and the number go from 0 to 1 with +1.
                    desk.Wheel(-1);
                });
            }},
        {"the wheel over a number",
            [&] {
                auto const number = Show(new UI_NumberEdit, {0, 0, 100, 20});
                number->SetValue(0);
                number->NotifyWhenChanged(Callback(
                    [&, &number = *number] { ShowClip(static_cast<int>(number.GetValue())); }));
                return [&, number] {
                    MoveTo(*number, {50, 10});
                    desk.Wheel(1);
                };
            }},
        {"a reader in a list",
            [&] {
                return AddList([](UI_ListBox& list) {
                    // A screen reader chooses without a mouse or key event, so the field cannot
                    // learn of it from the input.
                    Read(*list.GetItem(1))
                        ->accSelect(accessibility::kAccSelectTakeSelection, Self());
                });
            }},
        {"a reader that presses a button",
            [&] {
                auto const button = Show(new UI_TextButton, {0, 0, 100, 20});
                button->NotifyWhenChanged(Callback([&] { ShowClip(1); }));
                return [=] { Read(*button)->accDoDefaultAction(Self()); };
            }},
        {"a film that another program drops",
            [&] {
                auto const bin = Show(new UI_TextButton, {0, 0, 100, 20});
                bin->SetWantsDragDropEvents(true);
                bin->SetDragSupportFxn(Callback(
                    [this](UI_Button::DropAction action, UI_Button::DropSupportData* support) {
                        *support->effect = datatransfer::kDropEffectCopy;
                        // The callback is asked during the drag as well, and the clip may change
                        // at the drop alone.
                        if (action == UI_Button::kDropDrop)
                            ShowClip(1);
                        return true;
                    }));
                return [=] {
                    using Type = platform::Desktop::Event::Type;
                    MoveTo(*bin, {50, 10});
                    // The drag comes first, so that the button under the pointer is a target by
                    // the time of the drop.
                    for (Type const step : {Type::TextDragged, Type::DragDropped}) {
                        platform::Desktop::Event event;
                        event.type = step;
                        desk.Push(event);
                    }
                };
            }},
    };
    // Each entry adds a field, points show at it and stores what it reports under the current
    // clip. They return the common base, so the loop below can treat them alike.
    std::function<boost::intrusive_ptr<ui::UI_Node>()> const fields[] = {
        [&]() -> boost::intrusive_ptr<ui::UI_Node> {
            auto const field = Show(new UI_TextEdit, {0, 200, 100, 20});
            show = [&field = *field](UTF16String const& name) { field.SetValue(name); };
            field->NotifyWhenChanged(
                Callback([&, &field = *field] { names[clip] = field.GetValue(); }));
            return field;
        },
        [&]() -> boost::intrusive_ptr<ui::UI_Node> {
            auto const field = Show(new UI_HotTextEdit, {0, 200, 100, 20});
            show = [&field = *field](
                       UTF16String const& name) { field.SetText(name.c_str(), true); };
            field->NotifyWhenChanged(
                Callback([&, &field = *field] { names[clip] = field.GetText(); }));
            return field;
        },
        [&]() -> boost::intrusive_ptr<ui::UI_Node> {
            auto const field = Show(new UI_Popup(kPopupType_AllowCustom), {0, 200, 100, 20});
            field->SetWantsKeyboardFocus(true);
            // Zoe is in neither item, so the popup has to take it as a text of its own.
            field->SetItems({L"Anne", L"Bert"});
            show = [&field = *field](UTF16String const& name) { field.SetValueString(name, true); };
            field->NotifyWhenChanged(
                Callback([&, &field = *field] { names[clip] = field.GetValueString(); }));
            return field;
        },
    };
    for (auto const& way : ways) {
        for (auto const& addField : fields) {
            SCOPED_TRACE(
                way.name + std::string(" and field ") + std::to_string(&addField - fields));
            names = {L"Anne", L"Bert"};
            clip = 0;
            // The chooser is added before the field. Until addField() has run, show is empty or
            // refers to the field of the last round, so adding a chooser must not change the clip.
            Choose const choose = way.add();
            auto const field = addField();
            show(names[0]);
            Click(*field, {6, 10});
            desk.Press('A', {VK_CONTROL});
            desk.Type(L"Zoe");
            choose();
            EXPECT_EQ(clip, 1u);
            // Zoe belongs to the first clip. A report after the change would give Anne and Zoe,
            // and none at all would give Anne and Bert.
            EXPECT_EQ(names, (Names{L"Zoe", L"Bert"}));
            if (!way.isPress) {
                // There is no new click, so the sign has to go behind the name just shown, and
                // Return stores it for the second clip.
                desk.Type(L"!");
                desk.Press(VK_RETURN);
                EXPECT_EQ(names, (Names{L"Zoe", L"Bert!"}));
            }
            // show still refers to the field removed here and must not be called before the next
            // one is added.
            while (content->ChildSize() > 0)
                content->ChildRemove(content->ChildGet(0));
        }
    }
}

TEST_F(TypedBeforeTest, IsForWhatWasThereWhenAShortcutHidesOrDisablesTheForm)
{
    std::function<void(ui::UI_Node&, bool)> const ways[] = {
        [](auto& form, bool isThere) { form.UI_Show(isThere); },
        [](auto& form, bool isThere) { form.UI_SetDisabled(!isThere); },
    };
    auto const form = Show(new ui::PanelWithKey, {0, 0, 200, 100});
    auto const field = Add<UI_TextEdit>(*form, {0, 0, 100, 20});
    field->NotifyWhenChanged(Callback([&] { names[clip] = field->GetValue(); }));
    for (auto const& use : ways) {
        form->act = [&] {
            // The form goes before clip changes, so the report has to come from within this call.
            // If it came later, Zoe would replace Bert.
            use(*form, false);
            clip = 1; // for which it comes back
        };
        names = {L"Anne", L"Bert"};
        clip = 0;
        field->SetValue(names[clip]);
        ClickText(*field);
        desk.Press('A', {VK_CONTROL});
        desk.Type(L"Zoe");
        desk.Press(VK_NEXT);
        EXPECT_EQ(names, (Names{L"Zoe", L"Bert"}));
        EXPECT_FALSE(field->IsEditing());
        use(*form, true);
    }
}

TEST_F(TypedBeforeTest, StaysAStepWhilePeopleLookElsewhere)
{
    auto const form = Show(new ui::PanelWithKey, {0, 200, 200, 100});
    auto const field = Add<UI_TextEdit>(*form, {0, 0, 100, 20});
    form->act = [&] { // a key for help, say
        // The Return is arranged beforehand, since the note holds up this function until it is
        // answered.
        desk.Later([&] { desk.Press(VK_RETURN); });
        dialogs::messagebox::ShowNote(manager.GetOSDrawSupplier(), L"", L"Name", content.get());
    };
    auto const bar = Show(new UI_ScrollBar(Flags<ULong32>(kScrollBarHorizontal)), {0, 0, 200, 13});
    bar->SetExtent({0, 100});
    bar->SetValue({10, 30});
    Listen(*field);
    ClickText(*field);
    desk.Type(L"a");
    desk.Press(VK_NEXT);
    MoveTo(*bar, {100, 5});
    desk.Wheel(-1);
    // This makes sure that the wheel has reached the bar, as otherwise the check of the messages
    // would prove little.
    EXPECT_NE(bar->GetValue().first, 10);
    // Neither finish nor changed is heard, so the dialog and the scrolling have left the typed
    // letter in one open step.
    EXPECT_EQ(PopHeard(), (std::vector<std::string>{"begin", "continue a"}));
}

// Such as the renaming of a row, which is over then
TEST_F(TypedBeforeTest, TheEditingEndsOnlyWhenPeopleLeaveIt)
{
    auto const number = Show(new UI_NumberEdit, {0, 0, 100, 20});
    number->SetValue(5);
    for (bool const hides : {false, true}) {
        auto const field = Show(new UI_TextEdit, {0, 200, 100, 20});
        int ends = 0;
        // The callback throws after it has counted. The test goes on all the same, and a second
        // call for the same editing would show in ends.
        field->NotifyWhenEditEnds(Callback([&](TextEditSessionEnd, UI_TextEdit*) {
            ++ends;
            throw std::runtime_error("not today");
        }));
        // The wheel over the number makes the field report its text. In the second round the owner
        // hides the field in answer to that, and this ends the editing where the report alone does
        // not.
        field->NotifyWhenChanged(Callback([&] { field->UI_Show(!hides); }));
        ClickText(*field);
        desk.Type(L"Int");
        MoveTo(*number, {50, 10});
        desk.Wheel(1);
        EXPECT_EQ(ends, hides ? 1 : 0);
        // The number is shared by both rounds: one turn takes it from 5 to 6 and the next to 7, so
        // the wheel works even when the field is hidden on the way.
        EXPECT_EQ(number->GetValue(), hides ? 7 : 6);
        desk.Type(L"ro");
        EXPECT_EQ(field->GetValue(), hides ? L"Int" : L"Intro");
        desk.Press(VK_RETURN);
        // Return ends the editing in the first round. In the second it was over already and may
        // not end again.
        EXPECT_EQ(ends, 1);
        content->ChildRemove(field);
    }
}

// Such as to save what is in the form, which is out of use meanwhile
TEST_F(TypedBeforeTest, KeysComeBackWhenTheFormIsReadyAgainUnlessPeopleHaveGoneOn)
{
    auto const form = Show(new ui::UI_SubView, {0, 0, 200, 100});
    auto const next = Add<UI_TextButton>(*form, {0, 0, 100, 20});
    auto const other = Show(new UI_TextEdit, {0, 200, 100, 20});
    next->SetWantsKeyboardFocus(true);
    next->NotifyWhenChanged(Callback([&] { form->UI_SetDisabled(true); }));
    for (bool const goesOn : {false, true}) {
        next->UI_GainKeyboardFocus(ui::kFocusAdvance);
        desk.Press(VK_SPACE);
        EXPECT_TRUE(other->UI_HasKeyboardFocus(/*leafOnly=*/false));
        // The wait is the same in both rounds, so time alone does not count as going on. A letter
        // typed in the other field does, and then the keys must stay there when the form is
        // enabled.
        desk.Advance(1600);
        if (goesOn)
            desk.Type(L"a");
        form->UI_SetDisabled(false);
        EXPECT_EQ(next->UI_HasKeyboardFocus(/*leafOnly=*/false), !goesOn);
    }
}

} // namespace zylui::controls
