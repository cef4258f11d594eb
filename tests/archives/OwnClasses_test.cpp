// Archives of hosts with classes and adapters of their own
#include "support/ArchiveTest.h"
#include "zylui/archives/ButtonAdapters.h"
#include "zylui/archives/ContainerAdapters.h"
#include "zylui/archives/NumberAdapters.h"

namespace zylui::ui {
namespace {

// A variant of the library's button, which is there before anybody looks for an adapter
NodeAdapterT<controls::UI_TextButton> const gBigButtonAdapter(L"studio::BigButton",
    GetUI_ButtonAdapter(), /*canCreate=*/true, /*canHaveChildren=*/false, {120, 40});

// Has its content in the tree only while it is open.
class Drawer : public UI_SubView {
public:
    // The content never becomes a child of the drawer, so a walk over the tree does not meet it.
    // This is the only way to it.
    UI_SubView* GetContentView() { return mContent.get(); }

private:
    boost::intrusive_ptr<UI_SubView> const mContent = new UI_SubView;
};

// Its owner says 0.25 for 25 %.
class PercentField : public controls::UI_NumberEdit {
public:
    // The field holds and shows 25 while its owner reads and sets 0.25. Only these two are
    // overridden, so the limits stay in the field's own unit.
    double GetValue() const override { return UI_NumberEdit::GetValue() / 100; }
    void SetValue(double value) override { UI_NumberEdit::SetValue(value * 100); }
};

class OwnClassesTest : public ArchiveTest {
protected:
    // Adds a class name to a plain entry. The tests that use it also give Build a function that
    // makes the node.
    static PropList OwnEntry(UTF16String const& adapter, UTF8String const& id)
    {
        auto entry = Entry(adapter, id);
        entry.SetValue("className", UTF16String(L"studio::Own"));
        return entry;
    }
};

TEST_F(OwnClassesTest, WhatAContainerKeepsAsideIsNamedAndFinishedToo)
{
    // The adapter must be there before Build looks for its name, and the name is the one the entry
    // below asks for.
    ContentViewAdapterT<Drawer> const adapter(
        L"studio::Drawer", GetUI_SubViewAdapter(), /*canCreate=*/true, /*canHaveChildren=*/true);
    auto drawer = Entry(L"studio::Drawer", "drawer");
    AddChild(drawer, Entry(L"zylui::ui::UI_ArrangementView", "row"));

    NodePtr const root = Build(drawer);

    // Has to be an ASSERT: without the row the next line would dereference a null pointer.
    ASSERT_EQ(names.count("row"), 1u);
    EXPECT_TRUE(dynamic_cast<UI_ArrangementView&>(*names["row"]).ArrangementEnabled());
}

TEST_F(OwnClassesTest, PagesThatAHostKeepsForLaterAreNamedAndFinishedToo)
{
    struct Pages : UI_SubView {
        // The page is only put on a list and never into the tree, so whoever names and finishes
        // nodes cannot rely on walking the children.
        void ChildPushBack(boost::intrusive_ptr<UI_Node> page) override { pages.push_back(page); }
        std::vector<boost::intrusive_ptr<UI_Node>> pages;
    };
    auto panel = OwnEntry(L"zylui::ui::UI_SubView", "panel");
    auto page = Entry(L"zylui::ui::UI_SubView", "page");
    AddChild(page, Entry(L"zylui::ui::UI_ArrangementView", "row"));
    AddChild(panel, page);

    // Only the panel has a class name of its own; the page and the row come from their adapters.
    Build(panel, [](auto&) { return new Pages; });

    ASSERT_EQ(names.count("row"), 1u);
    EXPECT_TRUE(dynamic_cast<UI_ArrangementView&>(*names["row"]).ArrangementEnabled());
}

TEST_F(OwnClassesTest, WhatLeavesWhileTheTreeIsFinishedHasNoName)
{
    struct Adapter : NodeAdapterT<UI_SubView> {
        using NodeAdapterT::NodeAdapterT;
        // Drops the children at the very moment the tree is being finished. Names that were
        // gathered earlier would then point to nodes that are gone.
        void Finalize(NodePtr node) const override { node->DeleteChildren(); }
    } const adapter(L"studio::Empty", GetUI_SubViewAdapter(), false, /*canHaveChildren=*/true);
    auto panel = Entry(L"studio::Empty", "panel");
    AddChild(panel, Entry(L"zylui::ui::UI_SubView", "placeholder"));
    Build(panel);
    EXPECT_EQ(names.count("panel"), 1u);
    // The panel itself stays and keeps its name; only the child that was deleted must be missing.
    EXPECT_EQ(names.count("placeholder"), 0u);
}

// A panel that scrolls, with nothing of its own but its name
TEST_F(OwnClassesTest, ASubclassHasItsChildrenWhereItsBaseHasThem)
{
    struct Strip : controls::UI_ScrollView { };
    NodeAdapterT<Strip> const adapter(
        L"studio::Strip", GetUI_ScrollViewAdapter(), /*canCreate=*/true, /*canHaveChildren=*/true);
    auto const strip = adapter.CreateObject();
    auto const box = GetUI_CheckboxAdapter()->CreateObject();
    box->GetNode()->UI_SetNodeID("box");
    // The box ends at 5 + 500 = 505, the height of the content that is checked at the end.
    box->GetNode()->UI_SetLocalRectF({5, 5, 100, 500});
    // The box goes into the content view and not into the strip itself, which is where the base
    // class has its children.
    dynamic_cast<Strip&>(*strip->GetNode()).GetContentView()->ChildPushBack(box->GetNode());

    UI_NodeArchive written;
    // Written with an archive of its own, so the fixture's archive holds only what has been read
    // back.
    written.BuildFromRootNode(strip, nullptr);
    archive.BuildFromXML(written.GetAsXML(), names, NodeClassFactory());

    ASSERT_EQ(names.count("box"), 1u);
    auto& read = dynamic_cast<Strip&>(*(*archive.NodeBegin())->GetNode());
    // Reading must put the box below the content view again, not directly below the strip.
    EXPECT_EQ(names["box"]->UI_GetParentNode(), read.GetContentView());
    EXPECT_EQ(read.GetContentRectF().Height(), 505);
}

TEST_F(OwnClassesTest, WhoMakesANodeFindsThoseBeforeIt)
{
    auto panel = Entry(L"zylui::ui::UI_SubView", "panel");
    // The order matters: the slider stands before the meter, so it is already in names when the
    // meter is made.
    AddChild(panel, Entry(L"zylui::controls::UI_Slider", "gain"));
    AddChild(panel, OwnEntry(L"zylui::controls::UI_ControlView", "meter"));
    UI_Node* gain = nullptr;

    Build(panel, [&](auto&) { // a meter that follows the slider
        // Asks with count first, as operator[] would add an empty entry for a missing name.
        gain = names.count("gain") ? names["gain"] : nullptr;
        return new controls::UI_ControlView;
    });

    EXPECT_TRUE(gain);
    EXPECT_EQ(gain, names["gain"]);
}

TEST_F(OwnClassesTest, AFieldThatSpeaksAnotherUnitToItsOwnerComesBackWithItsValue)
{
    auto entry = OwnEntry(L"zylui::controls::UI_NumberEdit", "opacity");
    // The value is in the owner's unit, the limit and the text are in the field's: 0.25 times 100
    // is 25, which lies below 100.
    Section(entry, 0).SetValue("value", 0.25);
    Section(entry, 0).SetValue("maxValue", 100.0);
    Section(entry, 1).SetValue("text", UTF16String(L"25"));

    NodePtr const field = Build(entry, [](auto&) { return new PercentField; });

    EXPECT_EQ(dynamic_cast<PercentField&>(*field).GetValue(), 0.25);
    // Called through the text class, this gives the shown text. A value scaled once too often or
    // not at all would show here.
    EXPECT_EQ(dynamic_cast<controls::UI_TextEdit&>(*field).GetValue(), L"25");
}

TEST_F(OwnClassesTest, AVariantOfAClassLeavesItsAdapterAlone)
{
    // gBigButtonAdapter at the top is for the same class and was made before any test ran. It must
    // not have taken the name or the property names from this one.
    UI_TextButtonAdapter const own(GetUI_ButtonAdapter(), true, false);
    std::vector<UTF16String> keys;
    own.GetPropertyNames(nullptr, keys);
    EXPECT_EQ(own.GetName(), L"zylui::controls::UI_TextButton");
    EXPECT_EQ(keys.size(), 3u); // of which the variant has none
}

TEST_F(OwnClassesTest, NumbersThatOnlyLaterVersionsKnowAreWrittenBack)
{
    boost::intrusive_ptr<UI_ArrangementView> const view(new UI_ArrangementView);
    PropList read, written;
    // All three get 9, and the view has to carry the number through unchanged instead of falling
    // back to a value it knows.
    for (auto const* key : {"ArrangementType", "HorizontalAlignment", "VerticalAlignment"})
        read.NewSubList(key).SetValue("selected", Long32(9));

    GetUI_ArrangementViewAdapter()->SetProperties(view, read);
    GetUI_ArrangementViewAdapter()->GetProperties(view, written, /*omitEnumItems=*/true);

    for (auto const* key : {"ArrangementType", "HorizontalAlignment", "VerticalAlignment"})
        EXPECT_EQ(ReadEnumProperty(key, written), 9) << key;
}

} // namespace
} // namespace zylui::ui
