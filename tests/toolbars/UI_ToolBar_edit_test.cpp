#include "support/ToolBarTest.h"

namespace zylui::controls {

using ::testing::ElementsAre;

namespace {

// The palette offers D to F, and a space.
class ToolBarEditTest : public ToolBarTest {
protected:
    void FillAndOpen(std::string const& text)
    {
        ToolBarItemsInfo tools = MakeAll(text);
        for (char const name : {'D', 'E', 'F'}) {
            if (text.find(name) == std::string::npos)
                tools.push_back(Make(name, 0, 0, /*isActive=*/false));
        }
        tools.push_back(ToolBarItemInfo::CreatePaletteSpacer(0, 7));
        bar->AddToolBarItems(tools, /*replace=*/true);
        OpenEditor();
        ASSERT_TRUE(FindEditor());
    }
    POINT GetMiddle(ui::UI_Node const& node)
    {
        return OnScreen(node, node.UI_GetLocalRectF(false).GetCenter());
    }
};

} // namespace

TEST_F(ToolBarEditTest, ToolsGoWhereTheyAreDropped)
{
    constexpr POINT kOutside{200, 400};
    auto const onTool = [this](char name) { return [=] { return GetMiddle(GetView(name)); }; };
    auto const inWell = [this](float x, float y) {
        return [=] { return OnScreen(GetWell(*bar), {x, y}); };
    };
    auto const outside = [=] { return kOutside; };
    struct {
        char const* name;
        char const* before;
        char tool;
        bool isFromPalette;
        std::function<POINT()> to;
        char const* after;
    } const cases[] = {
        {"to the right", "ABC", 'A', false, onTool('C'), "BAC"},
        {"to the left", "ABC", 'C', false, onTool('A'), "CAB"},
        {"onto itself", "ABC", 'B', false, onTool('B'), "ABC"},
        {"behind all", "ABC", 'A', false, inWell(295, 10), "BCA"},
        {"before all", "ABC", 'C', false, inWell(3, 10), "CAB"},
        {"into another row", "ABC|F", 'B', false, onTool('F'), "AC|BF"},
        {"into an empty row", "ABC", 'B', false, inWell(100, 40), "AC|B"},
        {"off the bar", "ABC", 'B', false, outside, "AC"},
        {"a space off the bar", "A_C", '_', false, outside, "AC"},
        {"beside the tools on the bar", "ABC", 'B', false,
            [this] {
                return OnScreen(*bar, {5, 5});
            },
            "ABC"},
        {"from the palette", "AB", 'E', true, onTool('B'), "AEB"},
        {"a space from the palette", "ABC", '_', true, onTool('B'), "A_BC"},
        {"moved by its icon in the palette", "ABC", 'C', true, onTool('A'), "CAB"},
        {"back onto the palette", "ABC", 'B', true, [this] { return GetMiddle(GetInPalette('C')); },
            "ABC"},
        {"from the bar onto the palette", "ABC", 'B', false,
            [this] { return GetMiddle(GetInPalette('C')); }, "AC"},
    };
    bar->SetMaxRows(2);
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        FillAndOpen(c.before);
        desk.Advance(1000);
        desk.Drag(GetMiddle(c.isFromPalette ? GetInPalette(c.tool) : GetView(c.tool)), c.to());
        desk.Run();
        EXPECT_EQ(GetShown(), c.after);
        CloseEditor(L"OK");
        EXPECT_EQ(GetShown(), c.after);
        EXPECT_FALSE(FindEditor());
    }
}

} // namespace zylui::controls
