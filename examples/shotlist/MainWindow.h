#pragma once

#include "../shared/Host.h"
#include "Files.h"
#include "Properties.h"
#include "Settings.h"
#include "ShotTree.h"
#include "zylui/controls/OS_Menu.h"
#include "zylui/dialogs/OS_FileDialog.h"
#include "zylui/toolbars/UI_ToolBar.h"

namespace shotlist {

using namespace zylui;
using namespace zylui::controls;

// The window with one list, and all that people do with it
class MainWindow : public host::Window {
public:
    explicit MainWindow(Settings& settings); // which follow what people choose
    ~MainWindow() override { DeleteChildren(); } // before the list that they show

    void Open(std::wstring const& path);

private:
    static constexpr wchar_t kTitle[] = L"Shot list";

    struct Command;
    static std::vector<Command> const& GetCommands();

    // Files
    void New();
    void ChooseAndOpen();
    void Save();
    void SaveAs();
    void SaveTo(std::wstring const& path); // if there is one
    std::wstring AskForPath(dialogs::OS_FileDialog&& dialog) const; // empty when people gave up
    bool MayLoseList(); // after people have said whether to save it first
    void Export();
    void Close();
    std::wstring GetListName() const { return mPath.empty() ? L"Untitled" : GetFileName(mPath); }

    // Editing
    void Undo() { mList.Undo(); }
    void Redo() { mList.Redo(); }
    bool CanUndo() const { return mList.CanUndo(); }
    bool CanRedo() const { return mList.CanRedo(); }
    void NewScene();
    void NewShot();
    void Rename() { mTree->Rename(); }
    void Delete() { mList.Remove(mTree->GetChosen()); }
    bool HasScene() const { return !mList.GetScenes().empty(); }
    bool HasChosen() const { return mTree->GetChosen() != 0; }
    void ChangeSettings();

    // Commands
    void BuildMenu();
    void BuildToolBar();
    void Run(ULong32 commandID);
    void Try(std::function<void()> const& action); // and say what went wrong
    void Update(); // after a change of the list, or of what is chosen there

    // Window
    bool MayClose() override;
    void UI_HandleOSEvent(ui::OS_Event* event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    Settings& mSettings;
    ShotList mList;
    std::wstring mPath; // empty until the list is saved
    std::filesystem::file_time_type mTime; // of that file, as it was read or written
    boost::intrusive_ptr<utility::OS_Menu> const mMenuBar = utility::CreateOSMenu();
    UI_ToolBar* mToolBar;
    ShotTree* mTree;
    Properties* mProperties;
};

} // namespace shotlist
