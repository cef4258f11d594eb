#include "support/ArchiveTest.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"

namespace zylui::ui {
namespace {

class NodeBuilderTest : public ArchiveTest {
protected:
    NodePtr Load(wchar_t const* name)
    {
        return UI_NodeBuilder::LoadViewFromXML(*manager.GetResourceManager(),
            manager.GetOSDrawSupplier(), name, names, NodeClassFactory());
    }
    std::string GetNames() const
    {
        std::string text;
        for (auto const& [id, node] : names)
            text += id + " ";
        return text;
    }
};

TEST_F(NodeBuilderTest, LoadsTheLibrarysOwnViews)
{
    auto const progress = Load(L"UI_ProgressDialog");
    EXPECT_EQ(AsText(*progress),
        "UI_TransformSubView(ProgressBar, EstimatedTimeField, PercentageField, ExtraMessageField, "
        "CancelButton)");
    EXPECT_EQ(
        names.at("UI_TransformSubView")->UI_GetLocalRectF(true), RectT<float>(0, 0, 363, 139));
    EXPECT_EQ(
        static_cast<controls::UI_TextButton*>(names.at("CancelButton"))->GetText(), L"Cancel");
    EXPECT_EQ(
        static_cast<controls::UI_StaticText*>(names.at("PercentageField"))->GetValue(), L"100%");

    auto const paged = Load(L"UI_PAGEDDIALOG");
    EXPECT_EQ(
        GetNames(), "CancelButton OKButton PageChooserList PageSubView UI_SubView "); // no others
    EXPECT_EQ(names.at("UI_SubView"), paged.get());
    EXPECT_EQ(names.at("PageSubView")->UI_GetLocalRectF(true).GetOrigin(), PointT<float>(156, 5));

    EXPECT_EQ(Load(L"UI_TabStopDialog")->ChildSize(), 6u);
    EXPECT_EQ(static_cast<UI_SubView&>(*Load(L"ConsoleView")).UI_GetLayoutBinding(),
        Flags<unsigned char>(63));
}

TEST_F(NodeBuilderTest, AMissingArchiveLeavesTheNamesAlone)
{
    names["ok"] = content.get();
    EXPECT_ANY_THROW(Load(L"UI_NoDialog"));
    EXPECT_EQ(names.size(), 1u);
}

} // namespace
} // namespace zylui::ui
