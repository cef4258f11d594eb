#include "ToolBoxTest.h"
#include "zylui/ui/OS_ReceiveData.h"
#include "zylui/ui/OS_SendData.h"

namespace zylui::controls {
namespace {

using Client = UI_ToolBoxT<short>::UI_ToolDragDropClientInterface;
using Record = UI_ToolBoxT<short>::ToolItemDragRecord;

// Takes tools of other boxes in, as hosts do.
class MovingClient : public Client {
public:
    explicit MovingClient(UI_ToolBoxT<short>& box)
        : mBox(box)
    {
    }

    bool ToolDragBegin(ui::MouseEvent const& event, Record& record) override
    {
        return begin && begin(event, record);
    }
    bool ToolDragEnter(Record const&) override { return true; }
    bool ToolDragOver(Record const&) override { return false; }
    void ToolDragLeave(Record const&) override { }
    bool ToolDrop(Record const& record) override
    {
        record.source->DeleteToolItem(record.tool);
        mBox.AddToolItemInGroup(record.tool, record.position);
        return true;
    }

    std::function<bool(ui::MouseEvent const&, Record&)> begin;

private:
    UI_ToolBoxT<short>& mBox;
};

class ToolBoxDragTest : public ToolBoxTest {
protected:
    boost::intrusive_ptr<Box> ShowDragBox(
        PointT<float> const& place, std::initializer_list<char const*> groups, ULong32 columns = 1)
    {
        auto const box = ShowBox(place, groups, columns);
        box->SetAllowToolDrag(true);
        box->SetAllowToolDrop(true);
        box->ShowDragFeedback(true);
        box->SetDragDropHandler(new MovingClient(*box));
        return box;
    }

    // The point is a part of the other tool's cell.
    void Drag(ui::UI_Node const& tool, ui::UI_Node const& to, PointT<float> const& part)
    {
        desk.Advance(1000);
        PointT<float> const size = to.UI_GetLocalRectF(false).GetSize();
        desk.Drag(OnScreen(tool, {12, 12}), OnScreen(to, {size.x * part.x, size.y * part.y}));
    }
};

} // namespace

TEST_F(ToolBoxTest, IsAsLargeAsItsGroups)
{
    auto const box = ShowBox({10, 20}, {"A B C D E", "F G H I J"}, 2);
    struct {
        ULong32 columns;
        RectT<float> box, fifth, sixth;
    } const cases[] = {
        {2, {10, 20, 48, 142}, {0, 46, 24, 23}, {0, 71, 24, 23}},
        {3, {10, 20, 72, 96}, {24, 23, 24, 23}, {0, 48, 24, 23}},
        {0, {10, 20, 24, 234}, {0, 92, 24, 23}, {0, 117, 24, 23}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.columns);
        box->SetColumns(c.columns);
        EXPECT_EQ(box->UI_GetLocalRectF(true), c.box);
        EXPECT_EQ(GetItem(*box, 'E').UI_GetLocalRectF(true), c.fifth);
        EXPECT_EQ(GetItem(*box, 'F').UI_GetLocalRectF(true), c.sixth);
    }

    Tool hidden = MakeTool('B');
    hidden.mVisible = false;
    GetItem(*box, 'B').SetToolInfo('B', hidden);
    box->SetColumns(2);
    EXPECT_EQ(GetShown(*box), "A C D E | F G H I J");
    GetItem(*box, 'B').SetToolInfo('B', MakeTool('B'));
    box->SetColumns(2);
    EXPECT_EQ(GetShown(*box), "A B C D E | F G H I J");
}

TEST_F(ToolBoxTest, LeavesNothingWhereItWas)
{
    auto const empty = GetPicture();
    auto const box = ShowBox({10, 20}, {"A B C"});
    box->UI_SetLocalRectF({10, 20, 24, 30}); // by a layout that has no more room
    GetPicture();
    box->UI_Show(false);
    EXPECT_EQ(GetPicture(), empty);
}

TEST_F(ToolBoxTest, HasOneToolInUse)
{
    auto const box = ShowBox({0, 0}, {"AB C", "D"});
    EXPECT_TRUE(box->IsValueUnknown());
    box->SetSelectedTool('B');
    box->SetSelectedTool('B');
    EXPECT_EQ(GetShown(*box), "B* C | D");
    box->SetSelectedTool('A');
    box->SetSelectedTool('D');
    EXPECT_EQ(GetShown(*box), "A C | D*");
    EXPECT_EQ(PopHeard(), (std::vector<std::string>{"use B", "use A", "use D"}));
    for (bool const clears : {false, true}) {
        box->SetSelectedTool('D');
        PopHeard();
        clears ? box->SetValueUnknown() : box->SetSelectedTool('X');
        EXPECT_EQ(GetShown(*box), "A C | D");
        EXPECT_TRUE(box->IsValueUnknown());
        EXPECT_EQ(PopHeard(), std::vector<std::string>());
    }
}

TEST_F(ToolBoxTest, OwnersAnswerAndFail)
{
    auto const box = ShowBox({0, 0}, {"A B C D"});
    box->NotifyWhenChanged(Callback([&box] {
        if (box->GetSelectedTool() == 'B')
            box->SetSelectedTool('A');
        else if (box->GetSelectedTool() == 'C')
            throw std::runtime_error("no C");
    }));
    box->NotifyWhenUnknownStateChanged(Callback([&box](auto*) {
        if (box->IsValueUnknown() && box->EnumerateTools().count('D') == 0)
            box->SetSelectedTool('B'); // which is not to be
    }));
    for (auto const& [tool, shown] :
        {std::pair('B', "A* B C D"), std::pair('C', "A B C* D"), std::pair('D', "A B C D*")}) {
        Click(GetItem(*box, tool));
        EXPECT_EQ(GetShown(*box), shown);
    }
    box->DeleteToolItem(MakeTool('D'));
    EXPECT_EQ(GetShown(*box), "A* B C");
}

TEST_F(ToolBoxTest, AToolThatWasTakenOutIsToldWhenItIsSelectedAgainButNotToWhoAnswersSo)
{
    auto const box = ShowBox({0, 0}, {"A B"});
    auto const refresh = [&box = *box] {
        short const used = box.GetSelectedTool();
        for (char const tool : {'A', 'B'})
            box.DeleteToolItem(MakeTool(tool));
        box.AddToolGroup(MakeGroup("A B"));
        box.SetSelectedTool(used);
    };
    box->NotifyWhenChanged(Callback([&] {
        if (heard.size() < 10) // else it would never end
            refresh();
    }));
    Click(GetItem(*box, 'B'));
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"use B"});
    EXPECT_EQ(GetShown(*box), "A B*");

    box->DeleteToolItem(MakeTool('B'));
    EXPECT_TRUE(box->IsValueUnknown());
    box->AddToolGroup(MakeGroup("B"));
    box->SetSelectedTool('B');
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"use B"});
}

TEST_F(ToolBoxTest, HostsGiveAnItemMoreTools)
{
    auto const box = ShowBox({0, 0}, {"A B"});
    Item& item = GetItem(*box, 'B');
    item.AddTool(MakeTool('C'));
    item.DeleteTool(MakeTool('B'));
    Click(item);
    EXPECT_EQ(GetShown(*box), "A C*");
    box->SetSelectedTool('B');
    EXPECT_EQ(GetShown(*box), "A C") << "It is no longer there.";
    EXPECT_EQ(box->GetToolTip('B'), L"");
    item.AddTool(MakeTool('D'));
    box->SetSelectedTool('D');
    EXPECT_EQ(GetShown(*box), "A D*");
    Click(GetItem(*box, 'A'));
    EXPECT_EQ(GetShown(*box), "A* D");

    EXPECT_EQ(&GetItem(*box, 'D'), &item);
    EXPECT_EQ(box->EnumerateTools().count('B'), 0u);
    EXPECT_EQ(box->GetToolInfoSetFromGroupId(item.GetGroupId()).size(), 2u);
}

// They put another tool in the place of one, or choose which one an item shows.
TEST_F(ToolBoxTest, OneToolIsInUseWhateverHostsDoToItems)
{
    auto const box = ShowBox({0, 0}, {"A B CD"});
    GetItem(*box, 'A').SetValue('A');
    GetItem(*box, 'C').SetValue('C');
    EXPECT_EQ(GetShown(*box), "A B C") << "None was chosen yet.";
    Click(GetItem(*box, 'A'));
    GetItem(*box, 'A').SetToolInfo('A', MakeTool('X'));
    EXPECT_TRUE(box->IsValueUnknown());
    Click(GetItem(*box, 'B'));
    EXPECT_EQ(GetShown(*box), "X B* C");
    GetItem(*box, 'D').SetValue('D'); // as people left it last time
    EXPECT_EQ(GetShown(*box), "X B* D");
    Click(GetItem(*box, 'X'));
    EXPECT_EQ(GetShown(*box), "X* B D");
}

// The host of a torn-off item gets this number and asks for the tools.
TEST_F(ToolBoxTest, ItemsWithSeveralToolsHaveNumbersOfTheirOwn)
{
    auto const box = ShowBox({0, 0}, {"A BC"});
    GetItem(*box, 'A').AddTool(MakeTool('X'));
    for (char const tool : {'A', 'B'})
        EXPECT_EQ(box->GetToolInfoSetFromGroupId(box->GetToolGroup(tool)).at(0).mToolID, tool);
}

TEST_F(ToolBoxTest, ToolsAreTakenOutWithTheirItem)
{
    auto const box = ShowBox({0, 0}, {"A", "BC D", "E"});
    box->SetSelectedTool('D');
    box->DeleteToolItem(MakeTool('A'));
    EXPECT_EQ(GetShown(*box), "B D* | E");
    EXPECT_EQ(box->GetSelectedTool(), 'D');
    EXPECT_TRUE(box->IsValueKnown());
    box->SetSelectedTool('C');
    box->DeleteToolItem(MakeTool('B'));
    EXPECT_EQ(GetShown(*box), "D | E");
    EXPECT_TRUE(box->IsValueUnknown());
    box->SetSelectedTool('C');
    EXPECT_EQ(box->GetToolGroup('C'), -1);
    box->DeleteToolItem(MakeTool('D'));
    box->DeleteToolItem(MakeTool('E'));
    EXPECT_EQ(box->NumberToolGroups(), 0);
    EXPECT_EQ(box->ChildSize(), 0u);

    box->AddToolItemInGroup(MakeTool('F'), {}); // as one that is dropped there
    EXPECT_EQ(GetShown(*box), "F");
}

TEST_F(ToolBoxTest, HostsTakeOutItemsAndLinesAsTheyDoAnyChild)
{
    auto const box = ShowBox({0, 0}, {"A B", "C", "D"});
    box->ChildRemove(&GetItem(*box, 'A'));
    box->ChildRemove(&GetItem(*box, 'C'));
    box->ChildRemove(box->ChildGet(box->ChildSize() - 1));
    box->AddToolGroup(MakeGroup("E"));
    EXPECT_EQ(GetShown(*box), "B | D | E");
    EXPECT_EQ(GetItem(*box, 'D').UI_GetLocalRectF(true).Top(), 25);

    box->DeleteChildren(); // to fill it for another document
    box->AddToolGroup(MakeGroup("A B"));
    EXPECT_EQ(GetItem(*box, 'A').UI_GetLocalRectF(true).Top(), 0);
    EXPECT_EQ(box->NumberToolGroups(), 1);

    box->DeleteChildren();
    box->AddToolItemInGroup(MakeTool('C'), {0, 0});
    EXPECT_EQ(box->ChildSize(), 2u) << "It has a line below it.";
}

TEST_F(ToolBoxTest, HostsWalkThroughItemsWithSeveralTools)
{
    auto const box = ShowBox({0, 0}, {"A BC D EF"});
    std::string tools;
    for (int i = 0; i < box->NumberGroups(); ++i) {
        for (Tool const& tool : box->GetToolInfoSetFromGroupId(i))
            tools += static_cast<char>(tool.mToolID);
    }
    EXPECT_EQ(tools, "BCEF");
    EXPECT_EQ(box->GetToolGroup('F'), 1);
    box->UpdateToolTip('F', L"New");
    EXPECT_EQ(box->GetToolInfoSetFromGroupId(1)[1].mToolTip, L"New");
    EXPECT_EQ(box->GetToolTip('F'), L"New");
    EXPECT_EQ(box->GetToolItemInfoSet().size(), 4u);
    EXPECT_TRUE(box->GetToolInfoSetFromGroupId(2).empty());
    box->UpdateToolTip('A', L"Other");
    EXPECT_EQ(box->NumberGroups(), 2);
}

// Such as one that shows a colour, beside the groups, and a background behind them
TEST_F(ToolBoxTest, ADerivedBoxHasPartsOfItsOwn)
{
    struct OwnBox : Box {
        void Put(boost::intrusive_ptr<Item> const& item, Tool const& tool)
        {
            SetupUIToolboxItem(*item);
            item->AddTool(tool);
            item->UI_SetLocalRectF({0, 60, 24, 23});
            ChildPushBack(item);
            EnumerateTools()[tool.mToolID] = item;
        }
    };
    auto const box = Show(new OwnBox, {20, 20, 0, 0});
    auto const background = Add(*box, {0, 0, 100, 100});
    auto const& tools = box->EnumerateTools();
    box->AddToolGroup(MakeGroup("A B"));
    EXPECT_EQ(tools.size(), 2u);
    boost::intrusive_ptr<Item> const own(new Item);
    box->Put(own, MakeTool('X'));
    EXPECT_EQ(tools.size(), 3u);
    EXPECT_EQ(background->UI_GetIndex(), 0);
    box->UI_SetLocalRectF({20, 20, 24, 90});
    box->NotifyWhenChanged(
        Callback([&] { heard.push_back(std::string(1, char(box->GetSelectedTool()))); }));
    Click(*own);
    Click(GetItem(*box, 'A'));
    box->SetSelectedTool('X');
    EXPECT_EQ(PopHeard(), (std::vector<std::string>{"X", "A", "X"}));
}

// Large tools above small ones
TEST_F(ToolBoxTest, AGroupKeepsItsCellsWhenOneWithOthersIsAdded)
{
    auto const box = Show(new Box, {20, 20, 0, 0});
    box->SetToolBoxItemHeight(40);
    box->AddToolGroup(MakeGroup("A"));
    box->SetToolBoxItemHeight(23);
    box->AddToolGroup(MakeGroup("B"));
    EXPECT_EQ(GetItem(*box, 'A').UI_GetLocalRectF(true).Height(), 40);
    EXPECT_EQ(GetItem(*box, 'B').UI_GetLocalRectF(true).Top(), 42);
    box->SetColumns(1);
    EXPECT_EQ(GetItem(*box, 'B').UI_GetLocalRectF(true).Top(), 25);
}

// Such as a list of all tools that there are
TEST_F(ToolBoxDragTest, AToolMayComeFromAViewOfTheHost)
{
    auto const source = ShowBox({120, 20}, {"X"});
    auto const box = ShowDragBox({20, 20}, {"A B"});
    POINT const goal = OnScreen(GetItem(*box, 'B'), {12, 5});
    desk.MoveTo({200, 200});
    desk.Hold(VK_LBUTTON);
    desk.Later([&] { desk.MoveTo({goal.x - 1, goal.y}); });
    desk.Later([&] { desk.MoveTo(goal); });
    desk.Later([&] { desk.Release(VK_LBUTTON); });

    Record record;
    record.tool = MakeTool('X');
    record.source = source;
    datatransfer::OS_SendData data{ui::OS_Event()};
    data.PutAsBytes(
        L"ZYL/TOOLITEM", reinterpret_cast<unsigned char const*>(&record), sizeof record);
    data.DoDragAndDrop(datatransfer::kDropEffectCopy, nullptr);
    EXPECT_EQ(GetShown(*box), "A X B");
}

TEST_F(ToolBoxDragTest, ToolsMoveWithinTheirBox)
{
    struct {
        char const* name;
        ULong32 columns;
        char tool, to;
        PointT<float> part;
        bool alt;
        char const* shown;
    } const cases[] = {
        {"before one further down", 1, 'A', 'C', {0.5f, 0.2f}, false, "B A C | D E"},
        {"behind one further down", 1, 'A', 'C', {0.5f, 0.8f}, false, "B C A | D E"},
        {"before one further up", 1, 'C', 'A', {0.5f, 0.2f}, false, "C A B | D E"},
        {"behind one further up", 1, 'C', 'A', {0.5f, 0.8f}, false, "A C B | D E"},
        {"into another group", 1, 'B', 'E', {0.5f, 0.8f}, false, "A C D | E B"},
        {"to the right", 3, 'A', 'C', {0.8f, 0.2f}, false, "B C A | D E"},
        {"to the left", 3, 'C', 'A', {0.2f, 0.8f}, false, "C A B | D E"},
        {"in exchange", 1, 'A', 'E', {0.5f, 0.2f}, true, "E B C | D A"},
        {"onto itself", 1, 'A', 'A', {0.5f, 0.9f}, false, "A B C | D E"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const box = ShowDragBox({20, 20}, {"A B C", "D E"}, c.columns);
        if (c.alt)
            desk.Hold(VK_MENU);
        Drag(GetItem(*box, c.tool), GetItem(*box, c.to), c.part);
        if (c.alt)
            desk.Release(VK_MENU);
        std::string shown = GetShown(*box);
        shown.erase(std::remove(shown.begin(), shown.end(), '*'), shown.end());
        EXPECT_EQ(shown, c.shown);
        EXPECT_EQ(GetRead(*box), c.shown);
        EXPECT_FALSE(box->IsToolDragActive());

        box->DeleteToolItem(MakeTool(c.tool));
        EXPECT_EQ(box->EnumerateTools().size(), 4u);
        content->ChildRemove(box);
    }
}

TEST_F(ToolBoxDragTest, ToolsGoToOtherBoxes)
{
    auto const first = ShowDragBox({20, 20}, {"A B"});
    auto const second = ShowDragBox({120, 20}, {"C D"});
    Drag(GetItem(*first, 'A'), GetItem(*second, 'D'), {0.5f, 0.2f});
    EXPECT_EQ(GetShown(*first), "B");
    EXPECT_EQ(GetShown(*second), "C A D");
    Drag(GetItem(*first, 'B'), *second, {0.5f, 0.99f}); // onto the line below
    EXPECT_EQ(GetShown(*first), "");
    EXPECT_EQ(GetShown(*second), "C A D B");
    Drag(GetItem(*second, 'C'), *first, {0.5f, 0.5f}); // which keeps its place
    EXPECT_EQ(GetShown(*first), "C");

    second->SetAllowToolDrop(false);
    Drag(GetItem(*first, 'C'), GetItem(*second, 'D'), {0.5f, 0.2f});
    EXPECT_EQ(GetShown(*first), "C*");
    second->SetAllowToolDrop(true);
    second->SetDragDropHandler(nullptr);
    Drag(GetItem(*first, 'C'), GetItem(*second, 'D'), {0.5f, 0.2f});
    EXPECT_EQ(GetShown(*first), "C*");
}

TEST_F(ToolBoxDragTest, HostsCanRunTheDragThemselves)
{
    auto const first = ShowDragBox({20, 20}, {"A B"});
    auto const second = ShowDragBox({120, 20}, {"C D"});
    boost::intrusive_ptr<MovingClient> const client(new MovingClient(*first));
    first->SetDragDropHandler(client);
    client->begin = [&](ui::MouseEvent const& event, Record& record) {
        EXPECT_TRUE(first->IsToolDragActive());
        record.tool = MakeTool('B'); // whatever was pressed
        record.source = first;
        datatransfer::OS_SendData data(event.GetOSEvent());
        data.PutAsBytes(
            L"ZYL/TOOLITEM", reinterpret_cast<unsigned char const*>(&record), sizeof record);
        data.DoDragAndDrop(datatransfer::kDropEffectCopy, nullptr);
        return true;
    };
    Drag(GetItem(*first, 'A'), GetItem(*second, 'D'), {0.5f, 0.2f});
    EXPECT_EQ(GetShown(*first), "A*");
    EXPECT_EQ(GetShown(*second), "C B D");
    EXPECT_FALSE(first->IsToolDragActive());
}

// Any program can send data of that name, also while a tool is dragged.
TEST_F(ToolBoxDragTest, DataOfOthersChangeNothing)
{
    auto const box = ShowDragBox({20, 20}, {"A B"});
    auto const drop = [&](std::vector<unsigned char> const& bytes) {
        auto const data = datatransfer::NewClipboardSendData();
        data->PutAsBytes(L"ZYL/TOOLITEM", bytes.data(), static_cast<ULong32>(bytes.size()));
        data->PutOnClipboard();
        datatransfer::OS_ReceiveData received;
        Long32 effect = datatransfer::kDropEffectNone;
        EXPECT_FALSE(box->UI_HandleDragEnter({5, 30}, received, effect));
        EXPECT_FALSE(box->UI_HandleDragOver({5, 30}, received, effect));
        EXPECT_FALSE(box->UI_HandleDrop({5, 30}, received, effect));
        box->UI_HandleDragLeave(received);
    };
    std::vector<unsigned char> old;
    boost::intrusive_ptr<MovingClient> const client(new MovingClient(*box));
    box->SetDragDropHandler(client);
    client->begin = [&](ui::MouseEvent const&, Record& record) {
        drop(std::vector<unsigned char>(sizeof record, 0x41));
        drop({1, 2, 3});
        record.source = box;
        auto const* const first = reinterpret_cast<unsigned char const*>(&record);
        old.assign(first, first + sizeof record);
        return true;
    };
    Drag(GetItem(*box, 'A'), GetItem(*box, 'B'), {0.5f, 0.8f});
    drop(old);
    EXPECT_EQ(GetShown(*box), "A* B");
}

TEST_F(ToolBoxDragTest, AToolMayGoWhileItIsDragged)
{
    struct {
        char const* name;
        std::function<void(Box&)> remove;
    } const cases[] = {
        {"the tool", [](Box& box) { box.DeleteToolItem(MakeTool('A')); }},
        {"all tools",
            [](Box& box) {
                for (char const tool : {'A', 'B', 'C'})
                    box.DeleteToolItem(MakeTool(tool));
            }},
        {"the box", [this](Box& box) { content->ChildRemove(&box); }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        boost::intrusive_ptr<Box> box = ShowDragBox({20, 20}, {"A B C"});
        POINT const from = OnScreen(GetItem(*box, 'A'), {12, 12});
        POINT const to = OnScreen(GetItem(*box, 'C'), {12, 12});
        desk.Advance(1000);
        desk.Later([&] { desk.MoveTo({to.x, to.y - 3}); });
        desk.Later([&] {
            EXPECT_TRUE(box->IsToolDragActive());
            c.remove(*box);
            box.reset();
        });
        desk.Later([&] { desk.MoveTo(to); });
        desk.Later([&] { desk.Release(VK_LBUTTON); });
        desk.MoveTo(from);
        desk.Hold(VK_LBUTTON);
        desk.MoveTo({from.x, from.y + 10}); // returns with the end of the drag
        EXPECT_FALSE(box);
        content->DeleteChildren();
    }
}

} // namespace zylui::controls
