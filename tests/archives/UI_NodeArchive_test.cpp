#include "support/ArchiveTest.h"
#include "zylcore/localization/Localizer.h"
#include "zylcore/proplist/Utils.h"
#include "zylui/archives/NumberAdapters.h"

#include <limits>
#include <new>

namespace zylui::ui {
namespace {

constexpr wchar_t kView[] = L"zylui::ui::UI_SubView";
constexpr wchar_t kControl[] = L"zylui::controls::UI_ControlView";

// A view of a host with room for one child
class NarrowView : public UI_SubView {
public:
    void ChildPushBack(boost::intrusive_ptr<UI_Node> node) override
    {
        if (ChildSize() == 0)
            UI_SubView::ChildPushBack(node);
    }
};

// A control of a host, which comes into archives with these lines
class Dial : public controls::UI_ControlView {
public:
    int GetSteps() const { return mSteps; }
    void SetSteps(int steps) { mSteps = steps; }

private:
    int mSteps = 0;
};
NodeAdapterT<Dial> const gDialAdapter(L"studio::Dial", GetUI_ControlViewAdapter(),
    /*canCreate=*/true, /*canHaveChildren=*/false, {40, 40},
    PropertyTable<Dial>().Value("steps", &Dial::GetSteps, &Dial::SetSteps, 12));

class NodeArchiveTest : public ArchiveTest { };

TEST_F(NodeArchiveTest, HostsAddControlsOfTheirOwn)
{
    auto dial = Entry(L"studio::Dial", "volume");
    EXPECT_EQ(dynamic_cast<Dial&>(*Build(dial)).GetSteps(), 12);
    Section(dial, 0).SetValue("steps", 5);

    auto const node = Build(dial);

    EXPECT_EQ(dynamic_cast<Dial&>(*node).GetSteps(), 5);
    EXPECT_NE(WriteBack().find(">5<"), UTF8String::npos);
    EXPECT_EQ(UI_NodeAdapterBase::GetAdapterForNodeType(node), &gDialAdapter);
}

TEST_F(NodeArchiveTest, BuildsATreeWhoseNodesAreFoundByName)
{
    auto panel = Entry(kView, "panel");
    auto row = Entry(kView, "row");
    AddChild(row, Entry(kControl, "ok"));
    AddChild(panel, row);
    AddChild(panel, Entry(kControl, "cancel"));

    auto const root = Build(panel);

    EXPECT_EQ(AsText(*root), "panel(row(ok), cancel)");
    EXPECT_EQ(names.size(), 4u);
    EXPECT_EQ(names["ok"]->UI_GetParentNode(), names["row"]);
    EXPECT_EQ(UI_NodeAdapterBase::GetAdapterForNode(root.get()), GetUI_SubViewAdapter());
}

TEST_F(NodeArchiveTest, WhatIsReadIsWrittenAgain)
{
    auto panel = Entry(kView, "panel");
    AddChild(panel, Entry(kControl, "ok"));
    auto& node = Section(panel, 1);
    node.NewSubList("bounds").SetValue("width", 12.5f);
    node.SetValue("tooltip", UTF16String(L"Zürich"));
    Section(panel, 0).NewSubList("Constraints").SetValue("constraints", ULong32(63));
    Build(panel);
    auto const first = WriteBack();

    archive.BuildFromXML(first, names, NodeClassFactory());

    EXPECT_EQ(WriteBack(), first);
    EXPECT_EQ(names["panel"]->UI_GetToolTip(), L"Zürich");
    EXPECT_EQ(names["panel"]->UI_GetLocalRectF(true).Width(), 12.5f);
    EXPECT_NE(first.find(">63<"), UTF8String::npos);
}

TEST_F(NodeArchiveTest, TextsAreWrittenAsTheirKeysWhileTheyStand)
{
    auto panel = Entry(kView, "panel");
    Section(panel, 1).SetValue("tooltip", UTF16String(L"$$$/studio/Tip=Open the shot"));
    auto const root = Build(panel);
    EXPECT_EQ(root->UI_GetToolTip(), L"Open the shot");
    EXPECT_NE(WriteBack().find("$$$/studio/Tip"), UTF8String::npos);

    root->UI_SetToolTip(L"Nothing to open", 0);

    EXPECT_NE(WriteBack().find("Nothing to open"), UTF8String::npos);
}

TEST_F(NodeArchiveTest, OnlyNodesInTheTreeHaveNames)
{
    auto panel = Entry(kView, "panel");
    panel.SetValue("className", UTF16String(L"studio::NarrowView"));
    AddChild(panel, Entry(kControl, "first"));
    auto second = Entry(kView, "second");
    AddChild(second, Entry(kControl, "in it"));
    AddChild(panel, second);

    Build(panel, [](UTF16String const&) { return new NarrowView; });

    EXPECT_EQ(names.count("first"), 1u);
    EXPECT_EQ(names.count("second"), 0u);
    EXPECT_EQ(names.count("in it"), 0u);
}

TEST_F(NodeArchiveTest, AnErrorLeavesTheNamesAlone)
{
    auto panel = Entry(kView, "panel");
    AddChild(panel, Entry(kControl, "ok"));
    Section(panel, 0).NewSubList("Constraints").SetValue("constraints", ULong32(256));
    names["ok"] = content.get();

    EXPECT_ANY_THROW(Build(panel));

    EXPECT_EQ(names, (NamedNodeMap{{"ok", content.get()}}));
}

TEST_F(NodeArchiveTest, EntriesCountByTheirNumbersWhateverTheCountSays)
{
    auto panel = Entry(kView, "panel");
    for (int i = 0; i < 11; ++i)
        AddChild(panel, Entry(kControl, std::to_string(i)));
    auto& children = *Section(panel, 0).GetSubList("children");
    children.SetValue("count", std::numeric_limits<ULong32>::max());
    children.NewSubList("child-3").SetValue("adapter", UTF16String(L"studio::Unknown"));
    children.NewSubList("child-x") = Entry(kControl, "x");

    EXPECT_EQ(AsText(*Build(panel)), "panel(0, 1, 2, 4, 5, 6, 7, 8, 9, 10)");
}

TEST_F(NodeArchiveTest, ClassesOfHostsFallBackOnTheirAdapter)
{
    auto panel = Entry(kView, "panel");
    panel.SetValue("className", UTF16String(L"studio::Unknown"));
    EXPECT_TRUE(Build(panel, [](UTF16String const&) { return nullptr; }));
    EXPECT_NE(WriteBack().find("studio::Unknown"), UTF8String::npos);

    panel.SetValue("adapter", UTF16String(L"zylui::ui::UI_Node")); // makes no node
    EXPECT_FALSE(Build(panel));
    EXPECT_ANY_THROW(WriteBack()); // or an empty archive would take the place of a good one
}

TEST_F(NodeArchiveTest, ReadsOlderForms)
{
    auto panel = Entry(kView, "panel");
    Section(panel, 0).SetValue("BindRightEdgeToParentRight", true);
    Section(panel, 0).SetValue("BindBottomEdgeToParentBottom", true);
    Section(panel, 1).SetValue("left", 3.f);
    Section(panel, 1).SetValue("width", 40.f);

    auto const root = Build(panel);

    EXPECT_EQ(static_cast<UI_SubView&>(*root).UI_GetLayoutBinding(), Flags<unsigned char>(12));
    EXPECT_EQ(root->UI_GetLocalRectF(true), RectT<float>(3, 0, 40, 0));
}

TEST_F(NodeArchiveTest, FramesAreThoseOfAWindow)
{
    auto panel = Entry(kView, "panel");
    auto& bounds = Section(panel, 1).NewSubList("bounds");
    bounds.SetValue("left", std::numeric_limits<float>::quiet_NaN());
    bounds.SetValue("top", -std::numeric_limits<float>::infinity());
    bounds.SetValue("width", 1e30f);
    bounds.SetValue("height", 20.f);

    EXPECT_EQ(Build(panel)->UI_GetLocalRectF(true), RectT<float>(0, 0, 0, 20));
}

// A plug-in comes and goes while the library stays.
TEST_F(NodeArchiveTest, AdaptersLeaveTheRegistryWhenTheyDie)
{
    class Adapter : public UI_NodeAdapterBase {
    public:
        Adapter()
            : UI_NodeAdapterBase(L"studio::Fader", GetUI_SubViewAdapter(), false, false)
        {
        }
    };
    auto const find = [] { return UI_NodeAdapterBase::GetAdapterForName(L"studio::Fader"); };
    auto older = std::make_unique<Adapter>();
    auto newer = std::make_unique<Adapter>();
    older.reset();
    EXPECT_EQ(find(), newer.get());
    newer.reset();
    EXPECT_EQ(find(), nullptr);
}

// It need not say which nodes it works with.
TEST_F(NodeArchiveTest, AnAdapterOfAHostStaysThatOfTheNodesItMakes)
{
    struct Adapter : UI_NodeAdapterBase {
        Adapter()
            : UI_NodeAdapterBase(L"studio::Headline", GetUI_ControlViewAdapter(), true, false)
        {
        }
        NodePtr CreateNode() const override { return new controls::UI_StaticText; }
    } const adapter;
    EXPECT_EQ(UI_NodeAdapterBase::GetAdapterForNodeType(new controls::UI_StaticText), &adapter);
}

// The next version of a plug-in may have its adapter where the old one's was.
TEST_F(NodeArchiveTest, AnAdapterThatTakesThePlaceOfAnotherMakesNodesOfItsOwn)
{
    class OldView : public UI_SubView { };
    class NewView : public UI_SubView { };
    alignas(std::max_align_t) char place[sizeof(NodeAdapterT<OldView>)];
    auto const make = [&](auto* node) {
        using Adapter = NodeAdapterT<std::decay_t<decltype(*node)>>;
        static_assert(sizeof(Adapter) == sizeof(place));
        auto* const adapter =
            new (place) Adapter(L"studio::View", GetUI_SubViewAdapter(), true, false);
        EXPECT_EQ(UI_NodeAdapterBase::GetAdapterForNodeType(node), adapter);
        adapter->~Adapter();
    };
    make(new OldView);
    make(new NewView);
}

TEST_F(NodeArchiveTest, AnotherAdapterOfAClassArchivesItAlike)
{
    auto const& first = *GetUI_KnobAdapter();
    UI_KnobAdapter const second(
        first.GetBaseAdapter(), /*canCreate=*/true, /*canHaveChildren=*/false);
    EXPECT_EQ(UI_NodeAdapterBase::GetAdapterForName(L"zylui::controls::UI_Knob"), &second);
    EXPECT_EQ(second.GetDefaultSize(), first.GetDefaultSize());

    auto const tag = second.CreateObject();
    auto& knob = dynamic_cast<controls::UI_Knob&>(*tag->GetNode());
    knob.SetIncrement(7);
    PropList section;
    second.GetProperties(tag->GetNode(), section, /*omitEnumItems=*/true);
    double increment = 0;
    EXPECT_TRUE(section.GetValue("increment", increment));
    EXPECT_EQ(increment, 7);
}

TEST_F(NodeArchiveTest, ANodeIsKnownAsLongAsItsLatestTagLives)
{
    NodePtr const view = new UI_SubView;
    auto const known = [&] { return UI_NodeAdapterBase::GetAdapterForNode(view.get()); };
    boost::intrusive_ptr<UI_NodeTag> older = new UI_NodeTag(view, GetUI_SubViewAdapter(), L"");
    boost::intrusive_ptr<UI_NodeTag> newer =
        new UI_NodeTag(view, GetUI_TransformSubViewAdapter(), L"");
    older.reset();
    EXPECT_EQ(known(), GetUI_TransformSubViewAdapter());
    UI_NodeAdapterBase::RegisterNode(view.get(), GetUI_SubViewAdapter(), L"studio::Mixer");
    newer.reset();
    EXPECT_EQ(known(), nullptr);
}

TEST_F(NodeArchiveTest, BuildersMakeAnyNumberOfTrees)
{
    UTF8String xml;
    zylcore::proplist::utils::WritePropList(xml, Archive(Entry(kView, "panel")));
    UI_NodeBuilder const builder(xml);

    auto const first = builder.Build(manager.GetOSDrawSupplier(), names, NodeClassFactory());
    auto const second = builder.Build(nullptr, names, NodeClassFactory());

    EXPECT_NE(first, second);
    EXPECT_EQ(names["panel"], second.get());
    EXPECT_EQ(UI_NodeAdapterBase::GetAdapterForNode(first.get()), nullptr);
}

} // namespace
} // namespace zylui::ui
