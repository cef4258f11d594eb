/*
 * Checks that what adapters write of their nodes can be built again without loss. The usual path
 * is that an entry or an adapter's tag yields a node, Write archives it by way of XML, and Build
 * makes a new node from the result, which is then compared. Two tests walk the whole registry of
 * adapters, so a newly registered adapter is covered without a change here. The tests work on the
 * fixture's archive, names, content and desk; Write fills the archive anew on each call, so take
 * what you need from it before the next.
 */
#include "support/ArchiveTest.h"
#include "zylcore/proplist/Utils.h"
#include "zylui/archives/ContainerAdapters.h"
#include "zylui/archives/NumberAdapters.h"
#include "zylui/archives/PopupAdapters.h"
#include "zylui/archives/TextAdapters.h"
#include "zylui/controls/UI_StaticText.h"

#include <sstream>

namespace zylui::ui {
namespace {

using Value = PropList::Value;

void SetValue(PropList& list, UTF8String const& key, Value const& value)
{
    // The visit hands over the held type itself, so the overload of SetValue for that type is
    // chosen and the kind of the value is kept.
    std::visit([&](auto const& held) { list.SetValue(key, held); }, value);
}

// Another value of the same kind that a control takes
void Change(Value& value)
{
    // The first kind that matches is changed and the rest are passed over. A kind without a branch
    // stays as it is, and the test that compares values would then prove nothing for it.
    if (auto* const on = std::get_if<bool>(&value))
        *on = !*on;
    else if (auto* const places = std::get_if<Long32>(&value))
        *places += 2;
    else if (auto* const count = std::get_if<ULong32>(&value))
        *count += 2;
    else if (auto* const number = std::get_if<float>(&value))
        *number = *number == 0.5f ? 0.25f : 0.5f;
    else if (auto* const precise = std::get_if<double>(&value))
        *precise = *precise == 0.5 ? 0.25 : 0.5;
    else if (auto* const id = std::get_if<UTF8String>(&value))
        *id = "SP_Add_Sm_N";
    else if (auto* const text = std::get_if<UTF16String>(&value))
        *text = text->find(L',') == UTF16String::npos ? L"Zürich"
                                                      : L"50" + text->substr(text->find(L','));
    else if (auto* const texts = std::get_if<std::vector<UTF16String>>(&value))
        *texts = {L"Red", L"Green"};
    else if (auto* const list = std::get_if<std::vector<PropList>>(&value)) {
        // A nested list is changed through whichever of these keys it has; its other parts stay.
        // Only the first PropList of the vector is touched, and it must exist.
        for (auto const* const key : {"selected", "constraints", "red", "width"}) {
            auto const found = list->front().GetValues().find(key);
            if (found == list->front().GetValues().end())
                continue;
            Value part = found->second;
            // A whole number in here goes to 1, or to 0 if it was 1, instead of up by 2. So a
            // choice between two items still names one of them.
            if (auto* const selected = std::get_if<Long32>(&part))
                *selected = *selected == 1 ? 0 : 1;
            else
                Change(part);
            // The part was changed as a copy, so it has to be put back under its key.
            SetValue(list->front(), key, part);
        }
    }
}

class CatalogueTest : public ArchiveTest {
protected:
    // What the node of an adapter is archived as, from a window
    PropList Write(UI_NodeTag const& tag)
    {
        // The node hangs in the window only while it is written. It is taken out again below, so
        // the next one does not share the window with it.
        content->ChildPushBack(tag.GetNode());
        archive.BuildFromRootNode(&const_cast<UI_NodeTag&>(tag), nullptr);
        PropList list;
        // The detour through XML is part of the test: what the text form cannot hold is missing
        // from the list too.
        zylcore::proplist::utils::ReadPropList(archive.GetAsXML(), list);
        content->ChildRemove(tag.GetNode());
        return *list.GetSubList("root");
    }

    PropList ReadAndWrite(PropList const& entry)
    {
        // Build is called for what it leaves in the archive. The first node there is the root, and
        // its tag is what gets written.
        Build(entry);
        return Write(**archive.NodeBegin());
    }

    static UTF16String ControlName(char const* name)
    {
        // Adapters are registered under the full class name, so "UI_Knob" becomes
        // "zylui::controls::UI_Knob".
        return L"zylui::controls::" + zylcore::utility::AsciiToUTF16(name);
    }

    template <class Control> boost::intrusive_ptr<Control> BuildAs(PropList const& entry)
    {
        // Gives null if the node is of another class than the test expects.
        return boost::dynamic_pointer_cast<Control>(Build(entry));
    }
};

// Each property of each class comes back as it was written.
TEST_F(CatalogueTest, EveryPropertySurvives)
{
    // Keys for which the value from Change is no use, with one to take in its place. The type must
    // be that of the property, since the comparison below includes the kind.
    std::map<UTF8String, Value> const others = {
        {"defaultLevel", 1.f}, {"hottextManualPlacementX", 20.f}, {"hottextManualPlacementY", 3.f}};

    // Losses are collected and compared once at the end, so one run names every property that
    // fails and not just the first.
    std::ostringstream lost;
    for (auto at = UI_NodeAdapterBase::AdapterBegin(); at != UI_NodeAdapterBase::AdapterEnd();
         ++at) {
        auto const tag = at->second->CreateObject();
        // Some adapters only serve as a base for others and make no node, so there is nothing to
        // write.
        if (!tag->GetNode())
            continue;
        PropList written = Write(*tag);
        // First the plain round trip: what was just written must come back equal as a whole,
        // before single values are changed.
        if (ReadAndWrite(written) != written)
            lost << zylcore::utility::UTF16to8(at->first) << " changes\n";
        for (auto const& [key, value] : Section(written, 0).GetValues()) {
            if (key == "sectionName" || key == "children" || key == "formatNormal")
                continue;
            Value other = value;
            Change(other);
            if (others.count(key))
                other = others.at(key);
            // Each key starts from a fresh copy, so only one value differs from what was written
            // and a loss can be put down to that key.
            PropList changed = written;
            // rfind with position 0 tests for a prefix. Both placement keys are tried with manual
            // placement switched on.
            if (key.rfind("hottextManualPlacement", 0) == 0)
                Section(changed, 0).SetValue("allowHottextManualPlacement", true);
            for (int i = 0; i < 2; ++i) { // scroll bars have theirs in both
                if (Section(changed, i).GetValues().count(key))
                    SetValue(Section(changed, i), key, other);
            }
            PropList result = ReadAndWrite(changed);
            // Section 0 alone is compared, even where the value was set in both sections. at()
            // throws if the key has not come back at all.
            if (Section(result, 0).GetValues().at(key) != other)
                lost << zylcore::utility::UTF16to8(at->first) << " " << key
                     << " (if it takes no such value, give another in others)\n";
        }
    }
    EXPECT_EQ(lost.str(), "");
}

// Whatever an archive puts where it does not belong, the program goes on.
TEST_F(CatalogueTest, EverySectionAndEveryChildFitsIntoEveryNode)
{
    // All entries are written first, since the second loop needs the complete set to put each one
    // into each other one.
    std::vector<PropList> entries;
    for (auto at = UI_NodeAdapterBase::AdapterBegin(); at != UI_NodeAdapterBase::AdapterEnd();
         ++at) {
        auto const tag = at->second->CreateObject();
        if (!tag->GetNode())
            continue;
        // The nodes get a size and are shown before they are written, so that they take up room
        // when they are built as children below.
        tag->GetNode()->UI_SetLocalRectF({5, 5, 120, 60});
        tag->GetNode()->UI_Show(true);
        entries.push_back(Write(*tag));
    }

    // Taken by value: the entry is overloaded with sections and children here, while the originals
    // in entries must stay plain for the later rounds.
    for (PropList entry : entries) {
        PropList& sections = *entry.GetSubList("sections");
        ULong32 count = 0;
        sections.GetValue("count", count);
        PropList view; // which takes any child
        view.SetValue("sectionName", UTF16String(L"zylui::ui::UI_SubView"));
        // Sections count from 0, so the old count is the first free index. With 3 sections the
        // view becomes section-3.
        sections.NewSubList("section-" + std::to_string(count)) = view;
        for (PropList other : entries) {
            // The children go into the view section just added, whatever the class of the entry
            // itself.
            AddChild(entry, other, static_cast<int>(count));
            // The list holds "count" beside the sections, so its size less one is the next free
            // index. With section-0 to section-3 and "count" the size is 5, and the next one is
            // section-4.
            sections.NewSubList("section-" + std::to_string(sections.GetValues().size() - 1)) =
                Section(other, 0);
        }
        // The number is brought up to date only now, after the last section has been added. Until
        // then it still tells the old count.
        sections.SetValue("count", static_cast<ULong32>(sections.GetValues().size() - 1));

        NodePtr const node = Build(entry);
        node->UI_SetLocalRectF({0, 0, 200, 100});
        node->UI_Show(true);
        content->ChildPushBack(node);
        for (PointT<float> const& place : {PointT<float>(8, 8), {100, 30}, {195, 95}}) {
            // The presses are queued before the click, because a menu that opens may not return
            // until it is closed.
            for (int i = 0; i < 3; ++i)
                desk.Later([&] { desk.Press(VK_ESCAPE); }); // closes the menus that open
            Click(*node, place);
            desk.Type(L"7");
            // The node is cut down to end at the place just clicked: 8 by 8, then 100 by 30, then
            // 195 by 95. So the children are also laid out again in very little room.
            node->UI_SetLocalRectF({0, 0, place.x, place.y});
            // Works off what the click and the typing left in the queue, including presses of
            // Escape that no menu has used up.
            desk.Run();
        }
        content->ChildRemove(node);
    }
}

// What people see and what they set, where the properties alone would not bring it back
TEST_F(CatalogueTest, ControlsComeBackAsTheyWere)
{
    using namespace controls;

    struct {
        // Shown by SCOPED_TRACE, so a failure tells which case it belongs to.
        char const* name;
        // Without the namespace, which ControlName adds.
        char const* adapter;
        // Applied to the first node, before it is written.
        std::function<void(UI_Node&)> change;
        // Asked of the second node, the one built from what was written. The answer is text so
        // that all cases fit into one table.
        std::function<std::string(UI_Node&)> ask;
        std::string answer;
    } const cases[] = {
        {"a toggle that was on", "UI_TextButton",
            [](auto& node) {
                dynamic_cast<UI_Button&>(node).SetSpringLoaded(false);
                dynamic_cast<UI_Button&>(node).SetValue(kButtonOn);
            },
            [](auto& node) { return std::to_string(dynamic_cast<UI_Button&>(node).GetValue()); },
            "1"},
        {"the range of a logarithmic slider", "UI_SliderHotTextNumber",
            [](auto& node) {
                auto& slider = dynamic_cast<UI_SliderHotTextNumber&>(node);
                slider.SetLogarithmicScaler(true);
                slider.SetExtent({20, 20000});
                slider.SetValue(440);
            },
            [](auto& node) {
                auto const number = dynamic_cast<UI_SliderHotTextNumber&>(node).GetHotTextNumber();
                std::ostringstream text;
                // A stream leaves out needless decimals, so the expected text has 20 and not
                // 20.000000 as std::to_string would give.
                text << number->GetMinValue() << " " << number->GetValue() << " "
                     << number->GetMaxValue();
                return text.str();
            },
            "20 440 20000"},
        {"the keys for a slider and its number", "UI_SliderHotTextNumber", [](auto&) {},
            [](auto& node) {
                auto const& slider = dynamic_cast<UI_SliderHotTextNumber&>(node);
                // Each bool becomes "0" or "1", so "11" means that both the slider and its number
                // want the keyboard.
                return std::to_string(slider.GetSlider()->UI_WantsKeyboardFocus())
                    + std::to_string(slider.GetHotTextNumber()->UI_WantsKeyboardFocus());
            },
            "11"},
        {"the ends of a scale", "UI_SliderHotTextNumber",
            [](auto& node) {
                auto& slider = dynamic_cast<UI_SliderHotTextNumber&>(node);
                // One decimal place makes the labels read 0.5 and 1.5, which is what the answer
                // compares.
                slider.SetDecimalPlaces(1);
                slider.SetExtent({0.5, 1.5});
            },
            [](auto& node) {
                auto const& slider = dynamic_cast<UI_SliderHotTextNumber&>(node);
                return zylcore::utility::UTF16to8(slider.GetMinExtentLabel()->GetValue() + L" "
                    + slider.GetMaxExtentLabel()->GetValue());
            },
            "0.5 1.5"},
        {"an emptied field", "UI_NumberEdit",
            [](auto& node) {
                dynamic_cast<UI_NumberEdit&>(node).SetAllowEmptyNumberField(true);
                // NAN stands for an empty field here, which is allowed by the line above.
                dynamic_cast<UI_NumberEdit&>(node).SetValue(NAN);
            },
            [](auto& node) {
                // The qualified call reads the text of the field; the number edit's own GetValue
                // would give the number.
                return zylcore::utility::UTF16to8(
                    dynamic_cast<UI_NumberEdit&>(node).UI_TextEdit::GetValue());
            },
            ""},
        {"a password, which goes nowhere", "UI_PasswordTextEdit",
            [](auto& node) { dynamic_cast<UI_TextEdit&>(node).SetValue(L"secret"); },
            [](auto& node) {
                // The empty answer is the point: the password was set on the first node and must
                // not reach the second.
                return zylcore::utility::UTF16to8(dynamic_cast<UI_TextEdit&>(node).GetValue());
            },
            ""},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const tag =
            UI_NodeAdapterBase::GetAdapterForName(ControlName(c.adapter))->CreateObject();
        c.change(*tag->GetNode());
        // The whole path in one line: the changed node is written, a new one is built from that,
        // and the question goes to the new one.
        EXPECT_EQ(c.ask(*Build(Write(*tag))), c.answer);
    }
}

// Else people would lose their notes: what is in a password field is not written.
TEST_F(CatalogueTest, ControlsThatAProgramMadeFindTheAdapterOfTheirVariant)
{
    using namespace controls;

    // The class alone does not decide: four of these are plain UI_TextEdit objects, and only their
    // flags lead to four different adapters.
    std::pair<UI_Node*, char const*> const cases[] = {
        {new UI_TextEdit, "UI_TextEdit_S"},
        {new UI_TextEdit(Flags<ULong32>(kEditTextFlag_Multiline)), "UI_TextEdit_M"},
        {new UI_TextEdit(Flags<ULong32>(kEditTextFlag_Multiline | kEditTextFlag_VerticalScrollBar)),
            "UI_TextEdit_MS"},
        {new UI_TextEdit(Flags<ULong32>(kEditTextFlag_Password)), "UI_PasswordTextEdit"},
        {new UI_ScrollBar(Flags<ULong32>(kScrollBarVertical)), "UI_ScrollBar_V"},
    };
    for (auto const& [node, name] : cases)
        EXPECT_EQ(UI_NodeAdapterBase::GetAdapterForNodeType(node)->GetName(), ControlName(name));
}

TEST_F(CatalogueTest, PanesOfASplitterComeBackAsTheyWere)
{
    using namespace controls;

    auto const splitter = GetUI_SplitterViewAdapter()->CreateObject();
    auto const left = GetUI_SubViewAdapter()->CreateObject();
    auto const right = GetUI_SubViewAdapter()->CreateObject();
    // Without IDs the panes could not be looked up in names after the tree has been built again.
    left->GetNode()->UI_SetNodeID("left");
    right->GetNode()->UI_SetNodeID("right");
    auto& view = dynamic_cast<UI_SplitterView&>(*splitter->GetNode());
    view.UI_SetLocalRectF({0, 0, 200, 100});
    view.SetSplitDirection(UI_SplitterView::kSplitVertical);
    view.SetBottomRightView(right->GetNode());
    view.SetTopLeftView(left->GetNode());
    view.SetSplitPercentage(0.25f);
    // Only the right pane is hidden, so the checks below can tell whether each pane gets back its
    // own state and not that of the other.
    right->GetNode()->UI_Show(false);

    auto const back = BuildAs<UI_SplitterView>(Write(*splitter));

    EXPECT_EQ(back->GetTopLeftView(), names["left"]);
    EXPECT_EQ(back->GetBottomRightView(), names["right"]);
    // The pane is 44 wide and not 50, a quarter of the full 200.
    EXPECT_EQ(names["left"]->UI_GetLocalRectF(true), RectT<float>(0, 0, 44, 100));
    EXPECT_TRUE(names["left"]->UI_IsShown());
    EXPECT_FALSE(names["right"]->UI_IsShown());
}

TEST_F(CatalogueTest, AListShowsTheItemsInTheLanguageOfTheUser)
{
    auto entry = Entry(ControlName("UI_PopupListBox"), "colour");
    // The items belong to section 1 of this class, while UI_Popup has them in section 0, as the
    // next test shows.
    Section(entry, 1).SetValue(
        "popupItems", std::vector<UTF16String>{L"$$$/studio/Red=Red", L"$$$/studio/Blue=Blue"});

    auto const popup = BuildAs<controls::UI_PopupListBox>(entry);

    // Items count from 0, so this is the second one. Its label shows the part after the equals
    // sign and not the key.
    EXPECT_EQ(popup->GetPopupList()->GetItem(1)->GetItemLabel()->GetValue(), L"Blue");
}

TEST_F(CatalogueTest, ItemsThatReadAlikeKeepTheirOwnKeys)
{
    auto entry = Entry(ControlName("UI_Popup"), "sorting");
    // Both read "Order" on the screen. Were the shown text written, or looked up to find a key,
    // the two could no longer be told apart.
    std::vector<UTF16String> const keys{
        L"$$$/studio/verb/Order=Order", L"$$$/studio/noun/Order=Order"};
    Section(entry, 0).SetValue("popupItems", keys);

    auto written = ReadAndWrite(entry);

    EXPECT_EQ(Section(written, 0).GetValues().at("popupItems"), Value(keys));
}

// As plug-ins do that are loaded and unloaded
TEST_F(CatalogueTest, AHostTakesTheNameOfAnAdapterForAWhile)
{
    UTF16String const name = ControlName("UI_Knob");
    // A second adapter for the same class, based on the library's own, that stays for the whole
    // test. It must not be found in place of the library's adapter at the end.
    NodeAdapterT<controls::UI_Knob> const variant(
        L"studio::Knob", GetUI_KnobAdapter(), true, false);
    for (int i = 0; i < 2; ++i) {
        // Takes over the name UI_Knob for as long as it lives. The second round shows that the
        // name can be taken again after it was given back.
        UI_KnobAdapter const taker(GetUI_AnglePickerAdapter(), true, false);
        EXPECT_EQ(taker.GetName(), name);
        EXPECT_EQ(UI_NodeAdapterBase::GetAdapterForName(name), &taker);
    }
    // With the last taker gone, the name has to lead to the library's adapter again and not to an
    // object that no longer exists.
    EXPECT_EQ(UI_NodeAdapterBase::GetAdapterForName(name), GetUI_KnobAdapter());
}

TEST_F(CatalogueTest, AnAdapterTranslatesItsControlAlone)
{
    boost::intrusive_ptr<controls::UI_TextEdit> const field(new controls::UI_TextEdit);
    field->SetValue(L"$$$/studio/Take=Take");
    // Localize is called on the adapter directly, without an archive or a window around the
    // control.
    UI_NodeAdapterBase::GetAdapterForName(ControlName("UI_TextEdit_S"))->Localize(field);
    EXPECT_EQ(field->GetValue(), L"Take");

    boost::intrusive_ptr<controls::UI_Popup> const list(new controls::UI_PopupListBox(100, 100));
    list->SetItems({{L"$$$/studio/Red=Red"}});
    UI_NodeAdapterBase::GetAdapterForName(ControlName("UI_PopupListBox"))->Localize(list);
    EXPECT_EQ(list->GetItems().front().text, L"Red");
}

TEST_F(CatalogueTest, NumbersShowTheirValueWhateverTheArchiveSays)
{
    auto entry = Entry(ControlName("UI_NumberEdit"), "gain");
    Section(entry, 0).SetValue("value", 1.5);
    Section(entry, 0).SetValue("maxValue", 10.0);
    // The type is spelled out, as a bare 1 would be an int and might not pick the overload for
    // Long32.
    Section(entry, 0).SetValue("decimalPlaces", Long32(1));
    Section(entry, 1).SetValue("text", UTF16String(L"1,5")); // written in another language

    auto const field = BuildAs<controls::UI_NumberEdit>(entry);

    // The text follows from the value 1.5 with one decimal place; the stored "1,5" must not win.
    EXPECT_EQ(field->UI_TextEdit::GetValue(), L"1.5");
}

TEST_F(CatalogueTest, AScrollViewReachesAllThatIsInIt)
{
    // Writes no left edge, so it suits only frames that start at 0, as both below do.
    auto const setFrame = [](PropList& entry, int section, RectT<float> const& frame) {
        auto& bounds = Section(entry, section).NewSubList("bounds");
        bounds.SetValue("top", frame.Top());
        bounds.SetValue("width", frame.Width());
        bounds.SetValue("height", frame.Height());
    };
    auto entry = Entry(ControlName("UI_ScrollView"), "notes");
    setFrame(entry, 2, {0, 0, 100, 80});
    auto child = Entry(L"zylui::ui::UI_ArrangementView", "row"); // which follows its parent's size
    setFrame(child, 2, {0, 500, 140, 20});
    AddChild(entry, child);

    auto const view = BuildAs<controls::UI_ScrollView>(entry);

    // The content ends where the child ends: 500 + 20 is 520 down, and 140 across, although the
    // view itself is only 100 by 80.
    EXPECT_EQ(view->GetContentRectF(), RectT<float>(0, 0, 140, 520));
    // The row keeps its own frame in spite of following its parent, whose size differs from the
    // one it was written with.
    EXPECT_EQ(names.at("row")->UI_GetLocalRectF(true), RectT<float>(0, 500, 140, 20));
}

TEST_F(CatalogueTest, AGridNeedsNothingToDrawWith)
{
    auto grid = Entry(L"zylui::ui::UI_GridView", "grid");
    AddChild(grid, Entry(L"zylui::controls::UI_Divider", "line"));
    // A separate archive is used instead of the fixture's Build, so that nothing the fixture may
    // set up is at hand.
    UI_NodeArchive plain;
    plain.BuildFromPropList(Archive(grid), names, NodeClassFactory());
    EXPECT_EQ(names.count("line"), 1u);
}

// A list in a view's section puts children into nodes that have none otherwise.
TEST_F(CatalogueTest, ArrangesViewsWhereverTheyStand)
{
    auto button = Entry(ControlName("UI_TextButton"), "button");
    // The child goes into section 4 of the button, as the view's section and not the button's own
    // holds the list of children.
    AddChild(button, Entry(L"zylui::ui::UI_ArrangementView", "row"), 4);
    Build(button);
    // Being built is not enough: the arrangement must be switched on as well, even below a node
    // that is no container.
    EXPECT_TRUE(dynamic_cast<UI_ArrangementView&>(*names.at("row")).ArrangementEnabled());
}

} // namespace
} // namespace zylui::ui
