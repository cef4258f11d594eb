/*
 * Drives the document chooser with simulated keys and clicks and checks which item it ends with.
 * Choose builds a dialog with one item for each name, queues the steps, runs the dialog modally
 * and turns its response and selected item into one string. The steps have to be queued before
 * RunModal, since they are what ends the dialog.
 */
#include "support/DialogTest.h"
#include "zylui/dialogs/UI_DocumentChooserDialog.h"

namespace zylui::dialogs {
namespace {

class DocumentChooserTest : public ui::OpenDialogTest {
protected:
    // What was chosen after these steps, "none" when people left it
    UTF16String Choose(
        std::initializer_list<wchar_t const*> names, std::vector<std::function<void()>> steps)
    {
        std::vector<UI_DocumentChooserDialog::Item> items;
        for (wchar_t const* const name : names)
            items.emplace_back(new UI_DocumentChooserItem(name, 0, nullptr, nullptr, {0, 0}));
        boost::intrusive_ptr<UI_DocumentChooserDialog> const chooser(
            new UI_DocumentChooserDialog(manager.GetResourceManager(), L"SP_Info_Xl_N", {0, 0},
                {10, 10, 200, 100}, items, supplier, content.get(), ui::NodeClassFactory()));
        for (auto& step : steps)
            InDialog(std::move(step));
        CloseInTheEnd();
        chooser->RunModal();
        desk.Run();
        auto const item = chooser->GetSelectedItem();
        // OK without an item gives "nothing", which keeps an empty list apart from a dialog that
        // people left.
        return chooser->GetResponse() != ui::UI_DialogViewContainer::kResponseOK ? L"none"
            : item                                                               ? item->GetName()
                                                                                 : L"nothing";
    }

    // On the screen, of the row with that number
    void ClickRow(int row)
    {
        RectT<Long32> const picture = GetOpen<ui::OS_Dialog>().UI_GetGlobalStructureRect();
        // Rows count as 21 high, from 10 below the top. Row 2 is hit at 10 + 42 + 10 = 62; three
        // rows end at 73, so row 3, at 83, lies below them.
        desk.Click({picture.Left() + 40, picture.Top() + 10 + 21 * row + 10});
    }
};

TEST_F(DocumentChooserTest, ControlAndTabGoThroughTheDocuments)
{
    auto const press = [this](std::initializer_list<int> keys) {
        // The keys are copied into a vector because the array behind an initializer_list is gone
        // when the step runs.
        return [this, held = std::vector<int>(keys)] {
            for (int const key : held)
                desk.Hold(key);
            // Control stays down, so repeated steps move on within one dialog until letGo.
            for (int const key : held)
                if (key != VK_CONTROL)
                    desk.Release(key);
        };
    };
    auto const letGo = [this] { desk.Release(VK_CONTROL); };
    auto const next = press({VK_CONTROL, VK_TAB});
    auto const previous = press({VK_CONTROL, VK_SHIFT, VK_TAB});
    struct {
        char const* name;
        std::vector<std::function<void()>> steps;
        UTF16String chosen;
    } const cases[] = {
        {"next", {next, letGo}, L"Two"},
        {"round", {next, next, next, letGo}, L"One"},
        {"back", {previous, letGo}, L"Three"},
        {"Return does nothing", {[this] { desk.Press(VK_RETURN); }, next, letGo}, L"Two"},
        {"Escape", {next, [this] { desk.Press(VK_ESCAPE); }}, L"none"},
        {"another program", {next, [this] { desk.SwitchAway(); }}, L"none"},
        {"a click", {[this] { ClickRow(2); }}, L"Three"},
        {"a click on the highlighted one", {[this] { ClickRow(0); }}, L"One"},
        {"a click below them", {[this] { ClickRow(3); }, next, letGo}, L"Two"},
        {"no more than that", {press({VK_CONTROL}), [this] { ClickRow(3); }, letGo}, L"One"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(Choose({L"One", L"Two", L"Three"}, c.steps), c.chosen);
        desk.SwitchBack();
        // The cases that end by Escape or by another program leave Control held, which would reach
        // into the next case.
        desk.Release(VK_CONTROL);
    }
    EXPECT_EQ(Choose({}, {next, letGo}), L"nothing");
}

} // namespace
} // namespace zylui::dialogs
