/*
 * Puts a FileRequest through short sequences of choosing, typing and opening, and compares the
 * name it shows and the paths it accepts. The fixture is itself the View that the request is
 * opened on, with empty reactions and a null handle. Choose sets up a request, lets the case act,
 * and folds name and results into one string. All cases run in one test and so share one folder:
 * what one of them makes there is still present for the next.
 */
#include "platform/dialogs/file_request.h"

#include "WindowTest.h"
#include "support/TemporaryFolder.h"

#include <fstream>

namespace platform {
namespace {

using Purpose = FileRequest::Purpose;

// People choose among "Scenes", "a.png", "b.png" and "c.txt", without a window.
class FileRequestTest : public WindowTest, private FileRequest::View {
protected:
    FileRequestTest()
    {
        // Folders are listed before files, so the cases count Scenes as row 0, a.png as 1 and
        // b.png as 2. Another entry here could shift those numbers.
        std::filesystem::create_directory(folder.path / "Scenes");
        // The unnamed stream creates an empty file and closes it at the end of the statement.
        for (auto const* const name : {"a.png", "b.png", "c.txt"})
            std::ofstream(folder.path / name);
    }

    // The name that shows in the end, and what is chosen by it
    std::wstring Choose(Purpose purpose, std::function<void(FileRequest&)> const& act)
    {
        FileRequest request(purpose);
        request.takesSeveral = true;
        request.SetFolder(folder.GetPath());
        if (purpose == Purpose::Save)
            request.SetName(L"offer");
        request.Open(*this);
        act(request);
        // Read before Accept, which can go into a folder and change the name instead of finishing.
        std::wstring answer = request.GetName() + L" =";
        if (request.Accept()) {
            // Cuts off the folder and one separator, so that <folder>/Scenes/a.png becomes
            // Scenes/a.png. A result that was the folder itself would make substr throw.
            for (auto const& path : request.GetResults())
                answer += L' ' + path.substr(folder.GetPath().size() + 1);
        }
        request.Close();
        return answer;
    }

    TemporaryFolder folder;

private:
    HWND GetHandle() const override { return nullptr; }
    void ShowFolder() override { }
    void ShowName() override { }
    void ShowNotice() override { }
};

TEST_F(FileRequestTest, WhatPeopleDidLastIsTheAnswer)
{
    struct {
        char const* name;
        Purpose purpose;
        std::function<void(FileRequest&)> act;
        wchar_t const* answer;
    } const cases[] = {
        {"chosen", Purpose::Open, [](auto& request) { request.Select({1}); }, L"a.png = a.png"},
        {"chosen, then typed", Purpose::Open,
            [](auto& request) {
                request.Select({1});
                request.HandleTypedName(L"c.txt");
            },
            L"c.txt = c.txt"},
        {"typed, then chosen", Purpose::Open,
            [](auto& request) {
                request.HandleTypedName(L"c.txt");
                request.Select({1, 2});
            },
            L"\"a.png\" \"b.png\" = a.png b.png"},
        {"no longer chosen", Purpose::Open,
            [](auto& request) {
                request.Select({1});
                request.Select({});
            },
            L" ="},
        {"the name of a file, for another folder", Purpose::Save,
            [](auto& request) {
                request.Select({1});
                request.OpenRow(0);
            },
            L"a.png = Scenes/a.png"},
        {"a folder, typed", Purpose::Save,
            [](auto& request) {
                request.HandleTypedName(L"Scenes");
                // Accepting the name of a folder goes into it and brings the offered name back;
                // only the second Accept, in Choose, yields a path.
                EXPECT_FALSE(request.Accept());
            },
            L"offer = Scenes/offer"},
        {"the folder that people are in", Purpose::Folder,
            [](auto& request) { request.OpenRow(0); }, L"Scenes = Scenes"},
        {"one in it", Purpose::Folder, [](auto& request) { request.Select({0}); },
            L"Scenes = Scenes"},
        {"typed as a folder", Purpose::Folder,
            [](auto& request) { request.HandleTypedName(L"Scenes/"); }, L"Scenes/ = Scenes"},
        {"one of the same name, changed and changed back", Purpose::Folder,
            [](auto& request) {
                request.OpenRow(0);
                request.MakeFolder(L"Scenes");
                request.EnterParent();
                request.Select({0});
                request.HandleTypedName(L"Scene");
                // The folder around it is called Scenes as well, yet the retyped name has to mean
                // the inner one that was chosen.
                request.HandleTypedName(L"Scenes");
            },
            L"Scenes = Scenes/Scenes"},
        {"the name of a file from another folder", Purpose::Save,
            [](auto& request) {
                request.Select({1});
                request.HandleTypedName(L"new");
                request.OpenRow(0);
                // a.png was chosen one folder higher, but typed here it belongs to Scenes.
                request.HandleTypedName(L"a.png");
            },
            L"a.png = Scenes/a.png"},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        EXPECT_EQ(Choose(each.purpose, each.act), each.answer);
    }
}

} // namespace
} // namespace platform
