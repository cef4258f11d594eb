#include "support/ProgressTest.h"
#include "zylcore/text/Convert.h"
#include "zylui/controls/UI_PictureButton.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/meters/UI_ProgressBar.h"
#include "zylui/progress/ProgressCategoryContainerViewController.h"

#include <random>
#include <thread>

namespace zylui::utility {
namespace {

using controls::TreeRowP;
using controls::UI_MultiColumnTree;
using zylcore::utility::UTF16to8;

// The panel of a host, as people read it
class ProgressPanelTest : public ProgressTest {
protected:
    using Panel = ProgressCategoryContainerViewController;

    ProgressPanelTest() { Open(); }

    void Open(UTF16String const& infoText = L"")
    {
        panel = boost::make_shared<Panel>(manager.GetOSDrawSupplier(), infoText);
        panel->AttachProgressCategoryContainerTree(content);
        desk.Run();
    }
    void Close()
    {
        panel.reset();
        content->ChildRemove(*content->ChildBegin());
    }

    // A line for each row: its title, what is painted as its state and the controls there
    static std::string AsText(UI_MultiColumnTree const& tree, std::string const& indent = "")
    {
        std::string text;
        for (TreeRowP const& row : tree.GetOpenedRows()) {
            text += indent + UTF16to8(tree.GetAccessibleCellData(row, 0)) + ':';
            UTF16String const painted = tree.GetAccessibleCellData(row, 1);
            if (!painted.empty())
                text += ' ' + UTF16to8(painted);
            if (auto const cell = row->GetCellView(1))
                text += GetControls(*cell);
            text += '\n';
            if (auto const child = row->GetCustomChild())
                text += AsText(*Find<UI_MultiColumnTree>(*child), indent + "  ");
        }
        return text;
    }
    std::string GetText()
    {
        desk.Run();
        return AsText(*Find<UI_MultiColumnTree>(*content));
    }

    template <class Control> static Control* Find(ui::UI_Container& parent)
    {
        return Find<Control>(parent, [](Control&) { return true; });
    }
    template <class Control, class Filter>
    static Control* Find(ui::UI_Container& parent, Filter const& filter)
    {
        for (std::size_t i = 0; i < parent.ChildSize(); ++i) {
            auto const child = parent.ChildGet(i);
            auto* const control = dynamic_cast<Control*>(child.get());
            if (control && filter(*control))
                return control;
            if (auto* const found = Find<Control>(*child, filter))
                return found;
        }
        return nullptr;
    }

    // The first button of that name
    void Press(UTF16String const& name)
    {
        desk.Run();
        auto* const button = Find<controls::UI_PictureButton>(*content,
            [&](auto const& shown) { return shown.UI_IsShown() && shown.UI_GetToolTip() == name; });
        ASSERT_TRUE(button);
        Click(*button);
    }

private:
    static std::string GetControls(ui::UI_SubView& cell)
    {
        std::string text;
        for (std::size_t i = 0; i < cell.ChildSize(); ++i) {
            auto const child = cell.ChildGet(i);
            if (!child->UI_IsShown())
                continue;
            if (auto const* const label = dynamic_cast<controls::UI_StaticText*>(child.get()))
                text += ' ' + UTF16to8(label->GetValue());
            else if (auto const* const bar = dynamic_cast<controls::UI_ProgressBar*>(child.get()))
                text += " [" + std::to_string(bar->GetAmount()) + ']';
            else
                text += " (" + UTF16to8(child->UI_GetToolTip()) + ')';
        }
        return text;
    }

protected:
    boost::shared_ptr<Panel> panel;
};

TEST_F(ProgressPanelTest, FollowsAJobFromItsStartToItsEnd)
{
    EXPECT_EQ(GetText(), "Rendering:\n  Scene 1: Waiting...\n");
    item->SetProgress(0, 200, L"Frame 0");
    desk.Advance(1000);
    item->SetProgress(50, 200, L"Frame 50");
    EXPECT_EQ(GetText(), "Rendering: 00:03 [25] 25%\n  Scene 1: [25]\n");
    desk.Advance(1000);
    item->SetProgress(200, 200, L"");
    EXPECT_EQ(GetText(), "Rendering:\n  Scene 1: Complete\n");
    container.RemoveDoneJobs();
    EXPECT_EQ(GetText(), "Rendering:\n");
    container.RemoveProgressCategory(category);
    EXPECT_EQ(GetText(), "");
}

} // namespace
} // namespace zylui::utility
