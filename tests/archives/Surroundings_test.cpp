#include "support/ArchiveTest.h"
#include "zylui/archives/ContainerAdapters.h"
#include "zylui/archives/PopupAdapters.h"
#include "zylui/archives/TextAdapters.h"

namespace zylui::ui {
namespace {

// A program saves its panels at any time: while groups are off, sections are closed and buttons are
// held. What comes back is what was set on the controls.
class SurroundingsTest : public ArchiveTest {
protected:
    template <class Node> Node& Make(UI_NodeAdapterBase const* adapter, RectT<float> const& frame)
    {
        tags.push_back(adapter->CreateObject());
        auto& node = dynamic_cast<Node&>(*tags.back()->GetNode());
        node.UI_SetNodeID(std::to_string(tags.size()));
        node.UI_SetLocalRectF(frame);
        node.UI_Show(true);
        return node;
    }
    // The node that was made first, with all that is in it
    template <class Node> Node& WriteAndRead()
    {
        UI_NodeArchive written;
        written.BuildFromRootNode(tags.front(), nullptr);
        archive.BuildFromXML(written.GetAsXML(), names, NodeClassFactory());
        auto const& root = (*archive.NodeBegin())->GetNode();
        content->ChildPushBack(root);
        return dynamic_cast<Node&>(*root);
    }

    std::vector<boost::intrusive_ptr<UI_NodeTag>> tags;
};

TEST_F(SurroundingsTest, ControlsOfADisabledGroupAreEnabledWithIt)
{
    auto& group = Make<controls::UI_OutlineBox>(GetUI_OutlineBoxAdapter(), {0, 0, 200, 100});
    group.ChildPushBack(&Make<UI_Node>(GetUI_TextEditSingleAdapter(), {10, 10, 80, 20}));
    group.UI_SetDisabled(true);

    WriteAndRead<UI_Node>().UI_SetDisabled(false);

    EXPECT_FALSE(names["2"]->UI_IsDisabled());
}

TEST_F(SurroundingsTest, AClosedSectionKeepsItsContent)
{
    constexpr RectT<float> kOpen(0, 0, 200, 100), kClosed(0, 0, 200, 19);
    auto& section = Make<controls::UI_SectionView>(GetUI_SectionViewAdapter(), kOpen);
    auto& notes = Make<UI_SubView>(GetUI_TextEditMultiAdapter(), {5, 5, 150, 60});
    section.UI_SetLayoutsChildren(true);
    notes.UI_SetLayoutBinding(Flags<unsigned char>(UI_SubView::kBindBottomEdge));
    section.GetContentView()->ChildPushBack(&notes);
    section.SetOpened(false);
    section.UI_SetLocalRectF(kClosed);

    auto& read = WriteAndRead<controls::UI_SectionView>();
    read.SetOpened(true);
    read.UI_SetLocalRectF(kOpen);

    EXPECT_TRUE(names["2"]->UI_IsShown());
    EXPECT_EQ(names["2"]->UI_GetLocalRectF(true), RectT<float>(5, 5, 150, 60));
}

TEST_F(SurroundingsTest, ABarStaysWhereItWasHoweverSmallItsSplitterIs)
{
    for (float const height : {0.f, 5.f, 20.f, 200.f}) {
        SCOPED_TRACE(height);
        tags.clear();
        auto& splitter =
            Make<controls::UI_SplitterView>(GetUI_SplitterViewAdapter(), {0, 0, 100, height});
        splitter.SetSplitDirection(controls::UI_SplitterView::kSplitHorizontal);
        splitter.SetTopLeftView(&Make<UI_Node>(GetUI_SubViewAdapter(), {}));
        splitter.SetBottomRightView(&Make<UI_Node>(GetUI_SubViewAdapter(), {}));
        splitter.SetSplitPercentage(0.2f);

        EXPECT_EQ(WriteAndRead<controls::UI_SplitterView>().GetSplitPercentage(), 0.2f);
    }
}

TEST_F(SurroundingsTest, AFieldThatFillsItsRowStillFitsIntoANarrowerOne)
{
    auto& row = Make<UI_ArrangementView>(GetUI_ArrangementViewAdapter(), {0, 0, 300, 50});
    auto& field = Make<UI_SubView>(GetUI_TextEditSingleAdapter(), {0, 0, 80, 20});
    field.UI_SetLayoutBinding(Flags<unsigned char>(UI_SubView::kBindRightEdge));
    row.ChildPushBack(&field);
    content->ChildPushBack(&row);
    row.EnableArrangement(true);
    ASSERT_EQ(field.UI_GetLocalRectF(true).Width(), 300);

    WriteAndRead<UI_Node>().UI_SetLocalRectF({0, 0, 120, 50});

    EXPECT_EQ(names["2"]->UI_GetLocalRectF(true).Width(), 120);
}

TEST_F(SurroundingsTest, AListThatWasOpenLooksClosed)
{
    auto& popup = Make<controls::UI_PopupListBox>(GetUI_PopupListBoxAdapter(), {0, 0, 80, 20});
    popup.SetItems({{L"Rushes"}, {L"Takes"}});
    content->ChildPushBack(&popup);
    Click(popup);
    ASSERT_TRUE(popup.PopupWindowIsUp());
    EXPECT_FALSE(WriteAndRead<controls::UI_Popup>().GetDownState());
}

} // namespace
} // namespace zylui::ui
