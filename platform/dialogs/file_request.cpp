/*
 * Carries a question for files or a folder from those who ask to the view that shows it, and the
 * choice back. Ask first uses answers laid down in the settings, then the function given to
 * SetSystemDialogs. Open ties a view to the request and finds a folder to show. Selecting rows
 * sets a name together with its whole paths, while typing changes the name alone; HasFiles tells
 * whether the two still belong together. Accept enters a folder or checks the paths, leaves them
 * in mResults and lets mayAccept have the last word.
 */
#include "platform/dialogs/file_request.h"

#include "platform/base/text.h"
#include "platform/dialogs/system_dialogs.h"
#include "zylui/platform/base/file_names.h"
#include "zylui/platform/base/translation.h"
#include "zylui/platform/desktop/settings.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace platform {
namespace {

namespace fs = std::filesystem;

SystemDialogs systemDialogs;
// Outlives the single request: the next one without a usable folder of its own starts here.
std::string lastFolder; // in which people chose something

bool IsThere(std::string const& path)
{
    // With an error code nothing is thrown; a path that cannot be examined counts as not there.
    std::error_code error;
    return fs::exists(path, error);
}

// From the root, without "..", and without a separator behind it
std::string Normalise(fs::path const& path)
{
    std::error_code error;
    auto text = fs::absolute(path, error).lexically_normal().string();
    // Normalising "/a/b/.." leaves "/a/", which becomes "/a". The root keeps its separator, as
    // nothing else would be left.
    while (text.size() > 1 && text.back() == '/')
        text.pop_back();
    return text;
}

} // namespace

void SetSystemDialogs(SystemDialogs const& dialogs)
{
    systemDialogs = dialogs;
}

SystemDialogs const& GetSystemDialogs()
{
    return systemDialogs;
}

// Those who ask

bool FileRequest::Ask(HWND owner)
{
    if (title.empty())
        title = purpose == Purpose::Open ? GetText("$$$/platform/dialogs/OpenTitle=Open")
            : purpose == Purpose::Save   ? GetText("$$$/platform/dialogs/SaveTitle=Save As")
                                       : GetText("$$$/platform/dialogs/FolderTitle=Choose Folder");
    auto& answers = GetSystemSettings().dialogAnswers;
    // A refused answer ends the question. One that is accepted but does not work out, for instance
    // a missing file, gives way to the next; when none is left the window opens.
    while (!answers.empty()) {
        auto const answer = answers.front();
        answers.pop_front();
        if (!answer.accepted)
            return false;
        if (AcceptAnswer(answer))
            return true;
    }
    mOwner = owner;
    bool const isOwnerGone = owner && !IsWindow(owner); // while people were asked, say
    if (isOwnerGone || !systemDialogs.chooseFile || !systemDialogs.chooseFile(*this))
        return false;
    if (!mResults.empty())
        lastFolder =
            purpose == Purpose::Folder ? mResults[0] : fs::path(mResults[0]).parent_path().string();
    return true;
}

bool FileRequest::AcceptAnswer(DialogAnswer const& answer)
{
    // The filter counts from 1; 0 turns into a number beyond the types and changes nothing.
    SetType(answer.filter - 1);
    std::vector<std::string> files;
    for (auto const& path : answer.paths)
        files.push_back(ToFileName(path));
    if (files.empty()) { // something without a path
        mResults.clear();
        return !mayAccept || mayAccept();
    }
    mFolder = fs::path(files[0]).parent_path().string();
    // The name comes with its paths, so AcceptNamed takes these and does not look the name up
    // again.
    SetAnswer({GetShownName(files[0]), files});
    if (selectionChanged)
        selectionChanged();
    return AcceptNamed();
}

void FileRequest::SetType(std::size_t type)
{
    if (type < mTypes.size())
        mType = type;
}

void FileRequest::SetFolder(std::wstring const& path)
{
    mFolder = Normalise(ToFileName(path));
}

void FileRequest::SetName(std::wstring const& name)
{
    // Setting the same name again must not lose the files that belong to it.
    if (name != mName)
        SetAnswer({name, {}});
}

std::wstring FileRequest::GetChosenPath() const
{
    return HasFiles() ? FromFileName(mAnswer.files.front()) : L"";
}

std::vector<std::wstring> FileRequest::GetResults() const
{
    std::vector<std::wstring> results;
    std::transform(mResults.begin(), mResults.end(), std::back_inserter(results), FromFileName);
    return results;
}

void FileRequest::SetNotice(std::wstring const& text)
{
    if (std::exchange(mNotice, text) != text && mView)
        mView->ShowNotice();
}

void FileRequest::Complain(std::wstring const& text)
{
    mNotice.clear(); // the same one is news again
    SetNotice(text);
    MessageBeep(0);
}

// Where people are

void FileRequest::Open(View& view)
{
    mView = &view;
    // Showing a folder may replace the name, so the offered one is put aside and set again
    // afterwards.
    auto const offered = mName;
    // The first folder that can be read wins: the wanted one, the last one used, the home folder,
    // the root.
    for (auto const& folder : {mFolder, lastFolder, GetHomeFolder(), std::string("/")}) {
        if (!folder.empty() && ShowFolder(folder))
            break;
    }
    if (!offered.empty())
        SetAnswer({offered, {}});
    if (opened)
        opened();
}

bool FileRequest::ShowFolder(std::string const& path)
{
    // Reading comes before any change, so a folder that cannot be read leaves the present one as
    // it was.
    auto entries = ReadFolder(path);
    if (!entries)
        return false;
    mFolder = Normalise(path);
    mEntries = std::move(*entries);
    ListRows();
    ForgetChosenFiles();
    return true;
}

bool FileRequest::Enter(std::string const& path)
{
    if (ShowFolder(path))
        return true;
    Complain(GetText("$$$/platform/dialogs/CannotOpen=\u201C@0\u201D cannot be opened.",
        GetShownName(Normalise(path))));
    return false;
}

// Or the next above that is still there.
void FileRequest::EnterParent()
{
    auto parent = mFolder;
    do {
        // With "/a/b/c" shown and "/a/b" gone, this ends at "/a". The root stops the loop in any
        // case.
        parent = Normalise(fs::path(parent) / "..");
    } while (parent != "/" && !IsFolder(parent));
    Enter(parent);
}

void FileRequest::ListRows()
{
    mShown.clear();
    // Selected rows are positions in the list that is about to change, so they mean nothing
    // afterwards.
    mSelected.clear();
    SetNotice(L"");
    for (std::size_t i = 0; i < mEntries.size(); ++i) {
        auto const& entry = mEntries[i];
        // Without a valid type every file is listed. Choosing a folder lists folders alone.
        bool const isWanted = purpose != Purpose::Folder
            && (mType >= mTypes.size() || mTypes[mType].Includes(entry.name));
        if (entry.isFolder || isWanted)
            mShown.push_back(i);
    }
    if (mView)
        mView->ShowFolder();
}

std::wstring FileRequest::MakeFolder(std::wstring const& name)
{
    auto const path = Resolve(name);
    if (mkdir(path.c_str(), 0777) == 0) {
        Enter(path);
        return {};
    }
    // Read first, as the calls below could change errno. An empty text returned above means that
    // the folder was made.
    auto const reason = FromUtf8(std::strerror(errno));
    return GetText("$$$/platform/dialogs/CannotMake=\u201C@0\u201D cannot be made:", name) + L' '
        + reason + L'.';
}

// What people mean

bool FileRequest::HasFiles() const
{
    // Typed text that differs from the name of the answer puts its files out of force without
    // deleting them.
    return mName == mAnswer.name && !mAnswer.files.empty();
}

void FileRequest::SetAnswer(FileAnswer answer)
{
    mAnswer = std::move(answer);
    mName = mAnswer.name;
    if (mView)
        mView->ShowName();
}

// Files that are no longer chosen leave their name to save under. The folder window means the one
// that it shows.
void FileRequest::ForgetChosenFiles()
{
    // When the name was typed, it stays and just the old paths go; otherwise typing the former
    // name again would bring back files of another folder.
    if (purpose == Purpose::Folder)
        SetAnswer({GetShownName(mFolder), {mFolder}});
    else if (HasFiles())
        SetAnswer({purpose == Purpose::Save ? mName : L"", {}});
    else
        mAnswer.files.clear(); // from before people typed
}

// Of many files the name would show but a few, and take long to write them all.
void FileRequest::Select(std::vector<std::size_t> rows)
{
    constexpr std::size_t kMostNames = 50;
    mSelected = std::move(rows);
    auto const folder = mFolder == "/" ? mFolder : mFolder + '/';
    FileAnswer answer;
    answer.files.reserve(mSelected.size());
    std::wstring quoted;
    for (auto const row : mSelected) {
        auto const& entry = GetRow(row);
        // Folders count when a folder is wanted, and files otherwise; the rest of a mixed
        // selection is passed over.
        if (entry.isFolder != (purpose == Purpose::Folder))
            continue;
        answer.files.push_back(folder + entry.name);
        // The path is already kept, so beyond 50 files the names stop but the answer stays
        // complete.
        if (answer.files.size() > kMostNames)
            continue;
        answer.name = FromFileName(entry.name);
        // Several names look like "a" "b", the form that ReadName takes apart. A single one is
        // shown without quotation marks.
        quoted += (quoted.empty() ? L"\"" : L" \"") + answer.name + L"\"";
    }
    auto const count = answer.files.size();
    SetNotice(count > kMostNames ? GetText(
                  "$$$/platform/dialogs/ManyFiles=@0 files are selected.", std::to_wstring(count))
                                 : L"");
    if (count == 0)
        return ForgetChosenFiles();
    if (count > 1)
        answer.name = count > kMostNames ? L"" : quoted;
    SetAnswer(std::move(answer));
    if (selectionChanged)
        selectionChanged();
}

// Who is at the name means that, and no longer a folder in the list.
void FileRequest::GoToName(bool isThere)
{
    mIsAtName = isThere;
}

// A name that is changed and changed back means the same files. Many files have none.
void FileRequest::HandleTypedName(std::wstring const& name)
{
    mSelected.clear();
    mName = name;
    // An answer of many files has an empty name, so an emptied field would match it and still mean
    // them all.
    if (name.empty())
        mAnswer.files.clear();
    SetNotice(L"");
}

void FileRequest::ChooseType(std::size_t type)
{
    SetType(type);
    ListRows();
    SetAnswer({mName, {}}); // whether the file is still in sight or not
    if (typeChanged)
        typeChanged();
}

// Being done

bool FileRequest::OpensFolder() const
{
    // Enter goes into a folder when it is the one selected row and people are not at the name.
    return purpose != Purpose::Folder && !mIsAtName && mSelected.size() == 1
        && GetRow(mSelected[0]).isFolder;
}

// True means that the window is done; going into a folder keeps it open.
bool FileRequest::OpenRow(std::size_t row)
{
    if (!GetRow(row).isFolder)
        return Accept();
    Enter(fs::path(mFolder) / GetRow(row).name);
    return false;
}

bool FileRequest::Accept()
{
    return OpensFolder() ? OpenRow(mSelected[0]) : AcceptNamed();
}

std::string FileRequest::Resolve(std::wstring const& text) const
{
    auto name = ToFileName(text);
    // "~" and "~/x" start at the home folder, while "~x" is an ordinary name. A whole path
    // replaces mFolder when the two are joined below.
    if (name[0] == '~' && (name.size() == 1 || name[1] == '/'))
        name = GetHomeFolder() + name.substr(1);
    return (fs::path(mFolder) / name).lexically_normal().string();
}

std::string FileRequest::FindNamed(std::wstring const& text) const
{
    // What exists exactly as typed comes first, then the name with an ending added: "notes" may
    // find "notes.txt". If the search in the folder fails too, the typed path comes back, so that
    // a complaint can name it.
    auto const path = Resolve(text);
    if (IsThere(path) || mType >= mTypes.size())
        return path;
    // People may leave the ending out, which may be in capitals.
    for (auto const& ending : mTypes[mType].endings) {
        if (IsThere(path + ending))
            return path + ending;
    }
    auto const start = fs::path(path).filename().string();
    std::error_code error;
    for (fs::directory_iterator entry(fs::path(path).parent_path(), error), end;
         !error && entry != end; entry.increment(error)) {
        if (mTypes[mType].Completes(start, entry->path().filename().string()))
            return entry->path().string();
    }
    return path;
}

// What people typed, as whole paths: several stand in quotation marks.
std::vector<std::string> FileRequest::ReadName() const
{
    auto const& text = mName;
    if (text.find_first_not_of(L' ') == std::wstring::npos)
        return {};
    if (purpose != Purpose::Open)
        return {purpose == Purpose::Folder ? Normalise(Resolve(text)) : Resolve(text)};
    // A file may really have quotation marks in its name, so the whole text is tried before it is
    // taken apart.
    if (!takesSeveral || text[0] != L'"' || IsThere(FindNamed(text)))
        return {FindNamed(text)};
    std::vector<std::string> paths;
    for (std::size_t start = 1; start < text.size();) {
        auto const end = std::min(text.find(L'"', start), text.size());
        if (end > start)
            paths.push_back(FindNamed(text.substr(start, end - start)));
        // Jumps behind the next opening mark. In "a" "b" the first name ends at 2, the next mark
        // is at 4, and the search goes on at 5. Without a further mark start becomes the size,
        // which ends the loop.
        start = std::min(text.find(L'"', end + 1), text.size() - 1) + 1;
    }
    return paths;
}

bool FileRequest::IsPossible(std::string const& path)
{
    auto const folder = purpose == Purpose::Folder ? path : fs::path(path).parent_path().string();
    // Opening needs the file itself. Saving needs its folder, and the right to write there unless
    // the file exists already, as then no new entry is made.
    if (purpose != Purpose::Open && !IsFolder(folder))
        Complain(
            GetText("$$$/platform/dialogs/NoSuchFolder=There is no folder \u201C@0\u201D here.",
                GetShownName(Normalise(folder))));
    else if (purpose == Purpose::Save && !IsThere(FindNamed(FromFileName(path)))
        && eaccess(folder.c_str(), W_OK) != 0)
        Complain(GetText("$$$/platform/dialogs/CannotSave=Nothing can be saved in \u201C@0\u201D.",
            GetShownName(Normalise(folder))));
    else if (purpose == Purpose::Open && !IsThere(path))
        Complain(GetText("$$$/platform/dialogs/NoSuchFile=There is no file \u201C@0\u201D here.",
            GetShownName(Normalise(path))));
    else
        return true;
    return false;
}

// A folder opens instead, unless one is wanted.
bool FileRequest::AcceptNamed()
{
    auto const paths = HasFiles() ? mAnswer.files : ReadName();
    if (paths.empty())
        return false;
    for (auto const& path : paths) {
        if (purpose != Purpose::Folder && IsFolder(path)) {
            // Typing left mAnswer.name alone, so it still has the name from before: with "a.txt"
            // offered and "/tmp" typed, the window shows /tmp and proposes "a.txt" again. Further
            // paths are not looked at.
            if (Enter(path))
                SetAnswer({purpose == Purpose::Save ? mAnswer.name : L"", {}});
            return false;
        }
        if (!IsPossible(path))
            return false;
    }
    // Has to come before mayAccept, which reads the results to decide.
    mResults = paths;
    return !mayAccept || mayAccept();
}

} // namespace platform
