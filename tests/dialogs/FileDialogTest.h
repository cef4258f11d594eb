#pragma once

#include "support/DialogTest.h"
#include "support/TemporaryFolder.h"
#include "zylui/dialogs/OS_FileOpenDialog.h"

#include <fstream>
#include <initializer_list>

namespace zylui::dialogs {

// Uses the system's file window as people do. It stands over the test's window and shows a folder
// with a few files.
class FileDialogTest : public ui::OpenDialogTest {
protected:
    using Steps = std::vector<std::function<void()>>;

    FileDialogTest()
    {
        OleInitialize(nullptr);
        std::filesystem::create_directory(folder.path / "Scenes");
        for (auto const* const name : {"Scenes/harbour.png", "IMG.JPG", "notes.txt", "photo.jpg"})
            std::ofstream(folder.path / name) << "old";
    }
    ~FileDialogTest() override { OleUninitialize(); }

    // What people do there one after another. Whatever is open in the end is closed, and steps that
    // came too late for one dialog are not for the next.
    void InFileDialog(Steps steps)
    {
        for (int i = 0; i < 3; ++i)
            steps.push_back(Press(VK_ESCAPE));
        ++mDialogs;
        for (auto const& step : steps)
            InDialog([this, step, number = mDialogs] {
                if (number == mDialogs && IsFileDialogOpen())
                    step();
            });
    }

    bool IsFileDialogOpen() const { return GetActiveWindow() != window.GetPlatformWindow(); }

    // The places of its controls
    static constexpr PointT<Long32> kFirstRow{400, 55}, kSecondRow{400, 75}, kThirdRow{400, 95},
        kLastRow{400, 115}, kName{300, 394}, kOk{525, 426}, kCancel{623, 426}, kNewFolder{625, 24};

    std::function<void()> Click(PointT<Long32> place, int times = 1, int heldKey = 0)
    {
        return [=] {
            POINT point = {place.x, place.y};
            ClientToScreen(GetActiveWindow(), &point);
            if (heldKey)
                desk.Hold(heldKey);
            desk.Click(point, times);
            if (heldKey)
                desk.Release(heldKey);
        };
    }
    std::function<void()> Press(int key, std::initializer_list<int> held = {})
    {
        return [this, key, keys = std::vector<int>(held)] {
            for (int const each : keys)
                desk.Hold(each);
            desk.Press(key);
            for (int const each : keys)
                desk.Release(each);
        };
    }
    std::function<void()> Type(std::wstring const& text)
    {
        return [this, text] { desk.Type(text); };
    }

    // Names in the folder, or "" when people gave up
    std::wstring GetName(UTF16String const& path) const
    {
        auto const start = folder.GetPath().size() + 1;
        return path.size() > start ? path.substr(start) : L"";
    }

    TemporaryFolder folder;

private:
    int mDialogs = 0;
};

} // namespace zylui::dialogs
