#pragma once

#include "../shared/Host.h"
#include "Files.h"
#include "Properties.h"
#include "Schedule.h"
#include "ShotTree.h"
#include "StatusLine.h"
#include "zylui/controls/OS_Menu.h"
#include "zylui/toolbars/UI_ToolBar.h"

#include <optional>

namespace shotlist {

using namespace zylui;
using namespace zylui::controls;

// The window with one list, and all that people do with it
class MainWindow : public host::Window {
public:
    explicit MainWindow(Settings& settings); // which follow what people choose

    void Open(std::wstring const& path);

private:
    struct Command;
    static std::vector<Command> const& GetCommands();

    // Files
    void New();
    void ChooseAndOpen();
    void Save();
    void SaveAs();
    void SaveTo(std::wstring const& path);
    std::wstring GetListName() const { return mPath.empty() ? L"Untitled" : GetFileName(mPath); }
    bool MayLoseList(); // after people have said whether to save it first
    void Export();
    bool MayEndExport(); // if there is one
    void Close();
    bool MayClose();

    // Editing
    void Undo() { mList.Undo(); }
    void Redo() { mList.Redo(); }
    bool CanUndo() const { return mList.CanUndo(); }
    bool CanRedo() const { return mList.CanRedo(); }
    void NewScene();
    void NewShot();
    void Duplicate();
    void Rename() { mTree->Rename(); }
    void Delete() { mList.Remove(mTree->GetChosen()); }
    bool HasScene() const { return !mList.GetScenes().empty(); }
    bool HasChosen() const { return mTree->GetChosen() != 0; }

    // Looks
    void ChangeSettings();
    void SettingsChanged();
    void ToggleDark();

    // Commands
    void BuildMenu();
    void BuildToolBar();
    void Run(ULong32 commandID);
    void EndEditing();
    void Try(std::function<void()> const& action); // and say what went wrong
    void ListChanged(int itemID);
    void UpdateCommands();

    // UI_Node
    void UI_HandleOSEvent(ui::OS_Event* event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    Settings& mSettings;
    ShotList mList;
    std::wstring mPath; // empty until the list is saved
    long long mFileTime = 0; // when it was saved last
    std::optional<ScheduleExport> mExport; // the last one
    boost::intrusive_ptr<utility::OS_Menu> const mMenuBar = utility::CreateOSMenu();
    std::map<std::wstring, boost::intrusive_ptr<utility::OS_Menu>> mMenus; // by title
    utility::OS_ResourceManager const mPictures{GetModuleHandleW(nullptr)};
    controls::UI_ToolBar* mToolBar;
    ShotTree* mTree;
    Properties* mProperties;
    StatusLine* mStatus;
};

} // namespace shotlist
