#pragma once

#include "dialogs/FileList.h"
#include "dialogs/SystemWindow.h"
#include "platform/dialogs/file_request.h"
#include "zylui/drawbot/ImageP.h"

#include <deque>
#include <map>

namespace zylui::controls {
class UI_InteractiveControlChangedMessage;
class UI_PathBar;
class UI_Popup;
class UI_StaticText;
class UI_TextButton;
class UI_TextEdit;
} // namespace zylui::controls

namespace zylui::dialogs {

// The one window in which people choose files and folders. It shows what the request says.
class FileWindow final : public SystemWindow, private platform::FileRequest::View {
public:
    explicit FileWindow(platform::FileRequest& request);
    ~FileWindow() override;

    bool Choose(); // false: people gave up

    // UI_Node
    void UI_HandleOSEvent(ui::OS_Event* event) override;
    bool UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // UI_Dialog
    void DefaultCloseOk() override;

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_NodeChanged(NodeChange change) override;

private:
    // FileRequest::View
    HWND GetHandle() const override { return GetPlatformWindow(); }
    void ShowFolder() override;
    void ShowName() override;
    void ShowNotice() override;

    bool HasTypes() const;
    void FollowScale();
    void LayOut();
    boost::intrusive_ptr<controls::UI_TextButton> AddButton(
        char const* text, void (FileWindow::*press)());
    void ShowPath();
    void MarkPlace(); // of the folder that is shown
    void NameOkButton();
    void NameChanged(controls::UI_InteractiveControlChangedMessage* message);
    void MakeFolder();
    void EndWhen(std::function<bool()> const& isDone);
    drawbot::ImageInterface const* GetIcon(platform::ItemKind kind) const;

    platform::FileRequest& mRequest;
    std::vector<platform::Place> mPlaceRows;
    std::deque<std::string> mPathParts; // of the path bar
    mutable std::map<platform::ItemKind, drawbot::BufferImageP> mIcons; // at the present scale

    Connections mHeard;

    // In the order of Tab
    boost::intrusive_ptr<controls::UI_PathBar> mPath;
    boost::intrusive_ptr<controls::UI_TextButton> mNewFolder;
    boost::intrusive_ptr<FileList> mPlaces;
    boost::intrusive_ptr<FileList> mFiles;
    boost::intrusive_ptr<controls::UI_StaticText> mEmpty; // says why there are no files
    boost::intrusive_ptr<controls::UI_StaticText> mNameLabel;
    boost::intrusive_ptr<controls::UI_TextEdit> mName;
    boost::intrusive_ptr<controls::UI_Popup> mType;
    boost::intrusive_ptr<controls::UI_StaticText> mNotice;
    boost::intrusive_ptr<controls::UI_TextButton> mOk;
    boost::intrusive_ptr<controls::UI_TextButton> mCancel;
};

bool ChooseFile(platform::FileRequest& request);

} // namespace zylui::dialogs
