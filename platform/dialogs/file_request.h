#pragma once

#include "platform/dialogs/folder.h"
#include "zylui/platform/base/types.h"

#include <functional>

namespace platform {

// What the name field shows for the files that people chose, or offers to them. What they did last
// counts: they mean these files until they type another name.
struct FileAnswer {
    std::wstring name;
    std::vector<std::string> files; // whole paths
};

// Lets people choose files or a folder, to open them or to save there. This knows where they are,
// what lies there and what they mean. The window shows it and says what people do.
class FileRequest {
public:
    enum class Purpose { Open, Save, Folder };

    class View {
    public:
        virtual HWND GetHandle() const = 0;
        virtual void ShowFolder() = 0; // first of all the rows, which are others
        virtual void ShowName() = 0;
        virtual void ShowNotice() = 0;

    protected:
        ~View() = default;
    };

    explicit FileRequest(Purpose givenPurpose)
        : purpose(givenPurpose)
    {
    }
    FileRequest(FileRequest const&) = delete;
    FileRequest& operator=(FileRequest const&) = delete;

    // Those who ask

    Purpose purpose;
    std::wstring title;
    bool takesSeveral = false;

    // An answer that a test laid down takes the same road, without a window.
    bool Ask(HWND owner);

    void SetTypes(std::vector<FileType> types) { mTypes = std::move(types); }
    void SetType(std::size_t type); // stays as it is when there is no such type
    void SetFolder(std::wstring const& path);
    void SetName(std::wstring const& name);
    std::wstring GetChosenPath() const; // while people choose; or empty
    std::vector<std::wstring> GetResults() const; // whole paths
    HWND GetWindow() const { return mView ? mView->GetHandle() : nullptr; }
    void SetNotice(std::wstring const& text);
    void Complain(std::wstring const& text);

    // Called while people choose
    std::function<void()> opened; // not shown yet
    std::function<void()> selectionChanged;
    std::function<void()> typeChanged;
    std::function<bool()> mayAccept; // the results; false keeps the window open
    std::function<bool(UINT, WPARAM, LPARAM, LRESULT*)> handleMessage; // to the window

    // The window

    void Open(View& view); // goes where people were, or are wanted
    void Close() { mView = nullptr; }
    HWND GetOwner() const { return mOwner; }

    std::string const& GetFolder() const { return mFolder; }
    bool IsFolderEmpty() const { return mEntries.empty(); } // of files of every type
    std::size_t CountRows() const { return mShown.size(); }
    FolderEntry const& GetRow(std::size_t row) const { return mEntries[mShown[row]]; }
    std::vector<FileType> const& GetTypes() const { return mTypes; }
    std::size_t GetType() const { return mType; }
    std::wstring const& GetName() const { return mName; }
    std::wstring const& GetNotice() const { return mNotice; }
    bool OpensFolder() const; // is what accepting means now

    bool Enter(std::string const& path);
    void EnterParent();
    std::wstring MakeFolder(std::wstring const& name); // and enters it, else the reason
    void Select(std::vector<std::size_t> rows);
    void GoToName(bool isThere); // or leave it
    void HandleTypedName(std::wstring const& name);
    void ChooseType(std::size_t type);
    bool OpenRow(std::size_t row); // these answer whether people are done
    bool Accept();

private:
    bool AcceptAnswer(struct DialogAnswer const& answer);
    bool ShowFolder(std::string const& path);
    void ListRows();
    void ForgetChosenFiles();
    bool HasFiles() const; // that people mean
    void SetAnswer(FileAnswer answer);
    bool AcceptNamed();
    std::vector<std::string> ReadName() const;
    std::string Resolve(std::wstring const& name) const;
    std::string FindNamed(std::wstring const& name) const; // with the ending that it has
    bool IsPossible(std::string const& path);

    HWND mOwner = nullptr;
    View* mView = nullptr; // while people choose
    std::string mFolder;
    std::vector<FolderEntry> mEntries;
    std::vector<std::size_t> mShown; // of these, as the type wants it
    std::vector<std::size_t> mSelected; // of the rows
    std::vector<FileType> mTypes;
    std::size_t mType = 0;
    FileAnswer mAnswer;
    std::wstring mName; // as it stands in the field
    bool mIsAtName = false;
    std::wstring mNotice;
    std::vector<std::string> mResults;
};

} // namespace platform
