/*
 * Opens the dialog of a file picker by clicking its button and checks the value, the messages and
 * the layout that follow. Pick queues the steps and then clicks; the title that it returns is read
 * while the dialog is open.
 */
#include "zylui/dialogs/UI_FilePicker.h"

#include "FileDialogTest.h"
#include "support/WindowTitle.h"

namespace zylui::controls {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

class UI_FilePickerTest : public dialogs::FileDialogTest {
protected:
    UI_FilePickerTest()
    {
        picker->NotifyWhenChanged(OnMessage("changed"));
        picker->NotifyWhenChangedInteractively(
            Callback([this](UI_InteractiveControlChangedMessage* message) {
                if (message->GetChangeMessage()
                    == UI_InteractiveControlChangedMessage::kFinishChange)
                    heard.push_back("finished");
            }));
    }

    // The window's title, while people use it
    std::wstring Pick(Steps steps)
    {
        std::wstring title;
        // Goes in front of the other steps, because one of those may close the dialog.
        steps.insert(steps.begin(), [&] { title = GetTitle(GetActiveWindow()); });
        InFileDialog(steps);
        ControlTest::Click(*picker);
        return title;
    }

    // Set before the constructor's body runs, which already registers callbacks on it.
    boost::intrusive_ptr<UI_FilePicker> const picker =
        Show(new UI_FilePicker(L"Browse...", 20), {10, 10, 300, 22});
};

TEST_F(UI_FilePickerTest, ShowsWhatPeopleChoose)
{
    // No picker type is set yet, and the title shows that folders are the default.
    picker->SetValue(folder.GetPath());
    EXPECT_EQ(Pick({Click(kFirstRow), Click(kOk)}), L"Choose Folder");
    EXPECT_EQ(picker->GetValue(), folder / L"Scenes");

    picker->SetPickerType(kFilePickerOpenFile);
    picker->SetValue(folder / L"photo.jpg");
    EXPECT_EQ(Pick({Click(kSecondRow), Click(kOk)}), L"Choose File");
    EXPECT_EQ(picker->GetValue(), folder / L"IMG.JPG");

    picker->SetPickerType(kFilePickerSaveFile);
    picker->SetPickTitle(L"Render to");
    EXPECT_EQ(Pick({Type(L"film.mov"), Press(VK_RETURN)}), L"Render to");
    EXPECT_EQ(picker->GetValue(), folder / L"film.mov");
}

TEST_F(UI_FilePickerTest, TellsOfEveryDialog)
{
    Pick({});
    // Nothing was chosen, yet both messages come and the value stays empty.
    EXPECT_THAT(heard, ElementsAre("changed", "finished"));
    EXPECT_THAT(picker->GetValue(), IsEmpty());
}

TEST_F(UI_FilePickerTest, MayGoWhileItsDialogIsOpen)
{
    // The fixture still holds the picker, so it only leaves its parent here. The window must be
    // enabled again although the picker is no longer in it.
    Pick({[this] { content->ChildRemove(picker); }});
    EXPECT_TRUE(IsWindowEnabled(window.GetPlatformWindow()));
}

// Also when no layout measures it
TEST_F(UI_FilePickerTest, GivesThePathWhatTheButtonLeaves)
{
    auto const getFrame = [this](std::size_t child) {
        return picker->ChildGet(child)->UI_GetLocalRectF(true);
    };
    EXPECT_GT(getFrame(0).Width(), 40);
    EXPECT_EQ(getFrame(1).Left(), getFrame(0).Right() + 5);
    EXPECT_EQ(getFrame(1).Right(), 300);
    EXPECT_EQ(getFrame(1).Height(), 22);
    // At 20 wide the button takes everything, and the path gets 0 instead of a negative width.
    picker->UI_SetLocalRectF({0, 0, 20, 22});
    EXPECT_EQ(getFrame(0).Width(), 20);
    EXPECT_EQ(getFrame(1).Width(), 0);
}

} // namespace
} // namespace zylui::controls
