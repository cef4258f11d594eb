#pragma once

#include "platform/dialogs/folder.h"
#include "platform/dialogs/panel.h"

#include <map>

namespace platform {

using IconPtr = std::unique_ptr<std::remove_pointer_t<HICON>, Releaser<DestroyIcon>>;

// Where a folder lies: each part of its path goes there.
class PathCrumbs : public PanelControl {
public:
    PathCrumbs(Panel& panel, std::function<void(std::string)> chosen);

    void SetPath(std::string const& path);

    void Draw(HDC dc, cairo_t* cairo) const override;
    bool TakesFocus() const override { return false; }
    void Hover(POINT point) override;
    void Release(POINT point) override;
    PanelSpeech Speak() const override;

protected:
    void Placed() override { Arrange(); }

private:
    struct Crumb {
        std::wstring text;
        std::string path;
        int left, right;
    };

    void Arrange();
    Crumb const* FindAt(POINT point) const;

    std::function<void(std::string)> mChosen;
    std::vector<Crumb> mCrumbs;
    std::size_t mFirst = 0; // the ones before have no room
    std::string const* mHot = nullptr;
};

// The one window in which people choose files and folders, to open or to save them.
class FileChooser : public Panel {
public:
    enum class Purpose { Open, Save, Folder };

    explicit FileChooser(Purpose purpose);

    // An answer that a test laid down takes the same road, without a window.
    bool Choose(HWND owner);

    void SetPurpose(Purpose purpose) { mPurpose = purpose; }
    void SetTakesSeveral(bool takesSeveral) { mFiles.takesSeveral = takesSeveral; }
    void SetTypes(std::vector<FileType> types);
    void SetType(std::size_t type); // stays as it is when there is no such type
    std::size_t GetType() const { return mType.Get(); }
    void SetFolder(std::wstring const& path);
    void SetName(std::wstring const& name);
    std::wstring const& GetName() const { return mName.GetText(); }
    std::wstring GetSelectedPath() const; // while people choose; or empty
    std::vector<std::wstring> GetResults() const; // whole paths
    void Complain(std::wstring const& text);

    // Called while people choose
    std::function<void()> opened;
    std::function<void()> selectionChanged;
    std::function<void()> typeChanged;
    std::function<bool()> mayAccept; // the results; false keeps the window open

    void Accept() override;

private:
    LRESULT TakeOther(UINT message, WPARAM wParam, LPARAM lParam) override;

    // Over the list, while people name a new folder
    class NewFolderField : public PanelField {
    public:
        explicit NewFolderField(FileChooser& chooser);
        void FocusChanged(bool hasFocus) override;
        bool TakeKey(WPARAM key) override;

    private:
        FileChooser& mChooser;
    };

    struct Place {
        std::wstring name;
        std::string path;
        int icon;
    };

    void LayOut(SIZE size) override;
    void Opened() override;

    static std::vector<Place> FindPlaces();
    bool Enter(std::string const& path);
    void EnterParent();
    void MarkPlace(); // of the folder that is shown
    void ShowEntries();
    void NameFolder();
    void PlaceFolderName(); // over the first row
    void MakeFolder();
    void TakeSelection();
    void TakeEdit();
    void OpenRow();
    FolderEntry const* GetSelectedFolder() const; // that would open
    void NameOkButton();
    bool TakeAnswer(struct DialogAnswer const& answer);
    std::vector<std::string> ReadName() const;
    std::string Resolve(std::wstring const& name) const;
    std::string FindNamed(std::wstring const& name) const; // with the extension that it has
    bool IsPossible(std::string const& path);
    bool TakeName();
    IconPtr const& GetIcon(int identifier) const;

    Purpose mPurpose;
    std::string mFolder;
    std::vector<FolderEntry> mEntries;
    std::vector<std::size_t> mShown; // of these, as the type wants it
    std::vector<std::string> mMeant; // paths that the name stands for, unless people edit it
    std::vector<std::string> mResults;
    std::wstring mProposal; // comes back when people typed a folder to save in
    std::vector<FileType> mTypes;
    std::vector<Place> mPlaceRows;
    mutable std::map<int, IconPtr> mIcons; // made once

    // In the order of Tab
    PathCrumbs mCrumbs;
    PanelButton mNewFolder;
    PanelList mPlaces;
    NewFolderField mFolderName;
    PanelList mFiles;
    PanelText mNameLabel;
    PanelField mName;
    PanelChoice mType;
    PanelText mStatus;
    PanelButton mOk, mCancel;
};

} // namespace platform
