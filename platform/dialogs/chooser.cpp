/*
 * Runs the window for opening files, saving one or picking a folder, on top of the local file
 * system. Enter is the way into a folder: it reads the entries, sets the crumbs and refills the
 * list through ShowEntries. The name field and the list both feed the answer: a click stores whole
 * paths in mMeant, typing clears them, and TakeName prefers mMeant to the text. Accept closes the
 * window once TakeName has checked the paths, stored them in mResults and asked mayAccept.
 * Prepared answers go through the same TakeName without a window.
 */
#include "platform/dialogs/chooser.h"

#include "platform/accessibility/oleacc.h"
#include "platform/base/file_names.h"
#include "platform/base/text.h"
#include "platform/desktop/settings.h"
#include "platform/dialogs/commdlg.h"
#include "platform/dialogs/icons.h"
#include "platform/dialogs/shell.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <cwchar>
#include <filesystem>
#include <glib.h>
#include <sys/stat.h>
#include <unistd.h>

namespace platform {
namespace {

namespace fs = std::filesystem;

// Shared by the choosers of the process. Choose writes it after a window was accepted, and Opened
// falls back on it when the chooser's own folder cannot be entered.
std::string lastFolder; // in which people chose something

bool IsFolder(std::string const& path)
{
    // With an error code the call does not throw, so a path that cannot be examined counts as no
    // folder.
    std::error_code error;
    return fs::is_directory(path, error);
}

bool IsThere(std::string const& path)
{
    // Links are followed, so a link whose target is gone counts as not there.
    std::error_code error;
    return fs::exists(path, error);
}

std::string GetHome()
{
    return g_get_home_dir();
}

// From the root, without "..", and without a separator behind it
std::string Normalise(fs::path const& path)
{
    // The ".." is resolved in the text alone, without following links. "/home/ann/.." becomes
    // "/home/" and, after the loop, "/home"; a lone "/" stays.
    std::error_code error;
    auto text = fs::absolute(path, error).lexically_normal().string();
    while (text.size() > 1 && text.back() == '/')
        text.pop_back();
    return text;
}

std::wstring GetFileName(std::string const& path)
{
    // The root has an empty last component, so it needs its own case.
    return path == "/" ? L"/" : FromFileName(fs::path(path).filename().string());
}

std::wstring GetRootName()
{
    return GetText("$$$/platform/dialogs/Computer=Computer");
}

} // namespace

// The path

PathCrumbs::PathCrumbs(Panel& panel, std::function<void(std::string)> chosen)
    : PanelControl(panel)
    , mChosen(std::move(chosen))
{
}

void PathCrumbs::SetPath(std::string const& path)
{
    // mHot points at a string inside mCrumbs, so it has to go before the crumbs do.
    mHot = nullptr;
    mCrumbs.clear();
    fs::path part;
    // "/home/ann" yields "/", "home" and "ann", and part grows to "/", "/home" and "/home/ann",
    // the folder that each crumb leads to.
    for (auto const& name : fs::path(path)) {
        part /= name;
        bool const isRoot = name == "/";
        mCrumbs.push_back(
            {isRoot ? GetRootName() : FromFileName(name.string()), part.string(), 0, 0});
    }
    Arrange();
    Redraw();
}

// Lays the crumbs out from zero, drops leading ones until the rest fit, then moves them all so
// that the first one left starts at the place's edge. With room for 300, a gap of 18 and four
// crumbs 100 wide, they start at 0, 118, 236 and 354 and end at 454. From the second on they still
// take 336, from the third 218, so mFirst becomes 2.
void PathCrumbs::Arrange()
{
    int const gap = ToPixels(18);
    int const room = GetWidth(GetPlace());
    int left = 0;
    for (auto& crumb : mCrumbs) {
        // No crumb is wider than the room less a gap, so the last one fits even when it stands
        // alone.
        int const widest = std::max(room - gap, 0);
        crumb.left = left;
        crumb.right = left + std::min<int>(MakeLabel(crumb.text)->GetSize().cx, widest);
        left = crumb.right + gap;
    }
    mFirst = 0;
    // The last crumb, the current folder, stays whatever the room. With no crumbs the first test
    // fails before back() is reached.
    while (mFirst + 1 < mCrumbs.size() && mCrumbs.back().right - mCrumbs[mFirst].left > room)
        ++mFirst;
    int const shift = GetPlace().left - (mCrumbs.empty() ? 0 : mCrumbs[mFirst].left);
    for (auto& crumb : mCrumbs) {
        crumb.left += shift;
        crumb.right += shift;
    }
}

void PathCrumbs::Draw(HDC, cairo_t* cairo) const
{
    auto const& look = mPanel.GetLook();
    auto const& place = GetPlace();
    for (auto i = mFirst; i < mCrumbs.size(); ++i) {
        auto const& crumb = mCrumbs[i];
        auto const label = MakeLabel(crumb.text);
        label->Shorten(crumb.right - crumb.left + 1);
        int const height = label->GetSize().cy;
        int const top = (place.top + place.bottom - height) / 2;
        // mHot is compared by address. It is reset only in SetPath and Hover, so the panel must
        // also agree that the pointer is on this control.
        bool const isHot = mPanel.IsHot(*this) && mHot == &crumb.path;
        bool const isLast = i + 1 == mCrumbs.size();
        label->Draw(cairo, {crumb.left, top}, isLast || isHot ? look.text : look.dimText);
        if (isHot) {
            int const line = GetLineWidth();
            FillRect(
                cairo, {crumb.left, top + height, crumb.right, top + height + line}, look.text);
        }
        if (!isLast)
            MakeLabel(L"\u203A")->Draw(cairo, {crumb.right + ToPixels(7), top}, look.dimText);
    }
}

PanelSpeech PathCrumbs::Speak() const
{
    // A screen reader gets the whole path, including crumbs that did not fit.
    return {ROLE_SYSTEM_STATICTEXT, mCrumbs.empty() ? L"" : FromFileName(mCrumbs.back().path)};
}

PathCrumbs::Crumb const* PathCrumbs::FindAt(POINT point) const
{
    // Crumbs before mFirst are not drawn and lie outside the place, so they cannot be hit. Neither
    // can the gaps between crumbs.
    for (auto i = mFirst; i < mCrumbs.size(); ++i) {
        if (point.x >= mCrumbs[i].left && point.x < mCrumbs[i].right)
            return &mCrumbs[i];
    }
    return nullptr;
}

void PathCrumbs::Hover(POINT point)
{
    auto const* const crumb = FindAt(point);
    auto const* const hot = crumb ? &crumb->path : nullptr;
    // Stores the new crumb and compares it with the old one, so moving within one crumb draws
    // nothing.
    if (std::exchange(mHot, hot) != hot)
        Redraw();
}

void PathCrumbs::Release(POINT point)
{
    // The callback takes its string by value. That matters because it ends in SetPath, which
    // destroys the crumb while the path is still in use.
    if (auto const* const crumb = FindAt(point))
        mChosen(crumb->path);
}

// A new folder

FileChooser::NewFolderField::NewFolderField(FileChooser& chooser)
    : PanelField(chooser, [] {})
    , mChooser(chooser)
{
}

void FileChooser::NewFolderField::FocusChanged(bool hasFocus)
{
    // An empty rectangle puts the field away as soon as the focus leaves it, whatever the cause.
    // MakeFolder and TakeKey rely on this and merely move the focus.
    PanelField::FocusChanged(hasFocus);
    if (!hasFocus)
        PanelControl::Place({0, 0, 0, 0});
}

bool FileChooser::NewFolderField::TakeKey(WPARAM key)
{
    if (key != VK_ESCAPE)
        return false;
    // Moving the focus hides the field through FocusChanged, and no folder is made.
    mChooser.Focus(mChooser.mFiles);
    return true;
}

// The window

FileChooser::FileChooser(Purpose purpose)
    : Panel({680, 450}, {480, 300})
    , mPurpose(purpose)
    , mCrumbs(*this, [this](std::string const& path) { Enter(path); })
    , mNewFolder(
          *this, GetText("$$$/platform/dialogs/NewFolder=New Folder"), [this] { NameFolder(); })
    , mPlaces(*this)
    , mFolderName(*this)
    , mFiles(*this)
    , mNameLabel(*this)
    , mName(*this, [this] { TakeEdit(); })
    , mType(*this,
          [this] {
              // The list is filtered before typeChanged runs, so the callback meets the new state.
              ShowEntries();
              if (typeChanged)
                  typeChanged();
          })
    , mStatus(*this)
    , mOk(*this, L"", [this] { Accept(); })
    , mCancel(*this, GetText("$$$/platform/dialogs/Cancel=Cancel"), [this] { Close(false); })
{
    mOk.isDefault = true;
    mPlaces.spokenName = GetText("$$$/platform/dialogs/Places=Places");
    mFolderName.spokenName = GetText("$$$/platform/dialogs/NameOfNewFolder=Name of the new folder");
    mFiles.spokenName = GetText("$$$/platform/dialogs/Files=Files");
    mType.spokenName = GetText("$$$/platform/dialogs/FileType=File type");
    // The row gets a bare icon handle that mIcons goes on owning.
    mPlaces.getRow = [this](std::size_t row) {
        auto const& place = mPlaceRows[row];
        return PanelList::Row{place.name, GetIcon(place.icon).get()};
    };
    mPlaces.selected = [this] { Enter(mPlaceRows[mPlaces.GetSelected().front()].path); };
    mFiles.getRow = [this](std::size_t row) {
        // A row leads to an entry in two steps: with mShown holding 0 and 2, row 1 is mEntries[2].
        auto const& entry = mEntries[mShown[row]];
        return PanelList::Row{FromFileName(entry.name),
            GetIcon(entry.isFolder ? SIID_FOLDER : SIID_DOCNOASSOC).get()};
    };
    mFiles.selected = [this] { TakeSelection(); };
    mFiles.opened = [this] { OpenRow(); };
    mFiles.goBack = [this] { EnterParent(); };
    // A selected folder would make Accept open it instead of taking the name, so it is deselected
    // here. Selected files may stay, as the field holds their names.
    mName.focused = [this] {
        if (GetSelectedFolder())
            mFiles.Select({});
        NameOkButton();
    };
}

IconPtr const& FileChooser::GetIcon(int identifier) const
{
    // Icons are fetched on first use and kept. If the shell has none, the handle stays null and
    // the next call asks again.
    auto& icon = mIcons[identifier];
    if (icon)
        return icon;
    SHSTOCKICONINFO info = {sizeof info, nullptr};
    // At a scale of 150% the 16 pixels become 24, and the larger icon is taken rather than
    // stretching the small one.
    UINT const size = ToPixels(16) > 16 ? SHGSI_SHELLICONSIZE : SHGSI_SMALLICON;
    SHGetStockIconInfo(static_cast<SHSTOCKICONID>(identifier), SHGSI_ICON | size, &info);
    icon.reset(info.hIcon);
    return icon;
}

// Where people keep their files, and the drives that are plugged in
std::vector<FileChooser::Place> FileChooser::FindPlaces()
{
    std::vector<Place> places = {
        {GetText("$$$/platform/dialogs/Home=Home"), GetHome(), SIID_FOLDER}};
    constexpr GUserDirectory kOwn[] = {G_USER_DIRECTORY_DESKTOP, G_USER_DIRECTORY_DOCUMENTS,
        G_USER_DIRECTORY_DOWNLOAD, G_USER_DIRECTORY_MUSIC, G_USER_DIRECTORY_PICTURES,
        G_USER_DIRECTORY_VIDEOS};
    for (auto const own : kOwn) {
        char const* const path = g_get_user_special_dir(own);
        // GLib gives null for a folder that is not set up, and some setups point one at the home
        // folder, which is listed already.
        if (path && path != GetHome() && IsFolder(path))
            places.push_back({GetFileName(path), path, SIID_FOLDER});
    }
    places.push_back({GetRootName(), "/", SIID_DRIVEFIXED});
    for (std::string const parent : {"/media/", "/run/media/"}) {
        auto const path = parent + g_get_user_name();
        // A mount folder that is missing or unreadable adds no drives.
        for (auto const& drive : ReadFolder(path).value_or(std::vector<FolderEntry>())) {
            if (drive.isFolder)
                places.push_back(
                    {FromFileName(drive.name), path + '/' + drive.name, SIID_DRIVEREMOVE});
        }
    }
    return places;
}

void FileChooser::LayOut(SIZE size)
{
    // In a window 680 wide at a scale of 1, right is 668: the Cancel button spans 578 to 668, OK
    // 480 to 570 and the status 12 to 472.
    int const margin = ToPixels(12), gap = ToPixels(8), height = ToPixels(24);
    int const right = size.cx - margin, bottom = size.cy - margin;
    int const newFolder = right - mNewFolder.GetWidth();
    mCrumbs.Place({margin, margin, newFolder - gap, margin + height});
    mNewFolder.Place({newFolder, margin, right, margin + height});

    int const listTop = margin + height + gap;
    int const nameTop = bottom - 2 * height - gap;
    int const filesLeft = margin + ToPixels(150) + gap;
    mPlaces.Place({margin, listTop, filesLeft - gap, nameTop - gap});
    mFiles.Place({filesLeft, listTop, right, nameTop - gap});
    // Comes after mFiles has its place, from which the field takes its own.
    if (mFolderName.IsShown())
        PlaceFolderName();

    bool const hasTypes = !mTypes.empty() && mPurpose != Purpose::Folder;
    // Without types this lies one gap beyond the right margin, so that the name field, which ends
    // at type - gap, reaches exactly to the margin.
    int const type = hasTypes ? right - std::min(ToPixels(200), size.cx / 3) : right + gap;
    mNameLabel.Place({margin, nameTop, filesLeft - gap, nameTop + height});
    mName.Place({filesLeft, nameTop, type - gap, nameTop + height});
    mType.Place(hasTypes ? RECT{type, nameTop, right, nameTop + height} : RECT{0, 0, 0, 0});

    int const button = ToPixels(90);
    int const ok = right - 2 * button - gap;
    mStatus.Place({margin, bottom - height, ok - gap, bottom});
    mOk.Place({ok, bottom - height, ok + button, bottom});
    mCancel.Place({right - button, bottom - height, right, bottom});
}

void FileChooser::Opened()
{
    // The rows must be there before the count is set, since getRow reads them by index.
    mPlaceRows = FindPlaces();
    mPlaces.SetCount(mPlaceRows.size());
    mName.spokenName = mPurpose == Purpose::Folder
        ? GetText("$$$/platform/dialogs/Folder=Folder")
        : GetText("$$$/platform/dialogs/FileName=File name");
    mNameLabel.SetText(mName.spokenName);
    // Kept aside because Enter puts the folder's own name into the field when a folder is wanted.
    auto const meant = mName.GetText();
    // Takes the first folder that exists and can be read. An unset mFolder is empty, which is no
    // folder, and is passed over.
    for (auto const& folder : {mFolder, lastFolder, GetHome(), std::string("/")}) {
        if (IsFolder(folder) && Enter(folder))
            break;
    }
    // Removes the complaints of folders that failed on the way to the one that opened.
    mStatus.SetText(L"");
    if (!meant.empty())
        SetName(meant);
    NameOkButton();
    if (opened)
        opened();
    Focus(mName);
    mName.SelectAll();
}

// What hooks send: those of the file windows, or of the one for folders
LRESULT FileChooser::TakeOther(UINT message, WPARAM wParam, LPARAM lParam)
{
    bool const isFolder = mPurpose == Purpose::Folder;
    if (message == CDM_GETSPEC && !isFolder) {
        // The length counts the closing zero, so "a.txt" needs 6. A buffer that is too small is
        // left untouched, and the caller learns the size from the result.
        auto const length = GetName().size() + 1;
        if (wParam >= length)
            std::wcscpy(reinterpret_cast<LPWSTR>(lParam), GetName().c_str());
        return static_cast<LRESULT>(length);
    }
    if (message == CDM_SETCONTROLTEXT && !isFolder && wParam == edt1)
        SetName(reinterpret_cast<LPCWSTR>(lParam));
    else if (message == BFFM_SETSELECTIONW && isFolder)
        Enter(Normalise(ToFileName(reinterpret_cast<LPCWSTR>(lParam))));
    else if (message == BFFM_SETSTATUSTEXTW && isFolder)
        mStatus.SetText(reinterpret_cast<LPCWSTR>(lParam));
    else
        return Panel::TakeOther(message, wParam, lParam);
    return 0;
}

bool FileChooser::Choose(HWND owner)
{
    mIcons.clear(); // the scale may have changed
    if (title.empty())
        title = mPurpose == Purpose::Open ? GetText("$$$/platform/dialogs/OpenTitle=Open")
            : mPurpose == Purpose::Save   ? GetText("$$$/platform/dialogs/SaveTitle=Save As")
                                        : GetText("$$$/platform/dialogs/FolderTitle=Choose Folder");
    auto& answers = GetSystemSettings().dialogAnswers;
    // Each prepared answer is used once. One that TakeAnswer turns down gives way to the next, and
    // the window opens when none is left.
    while (!answers.empty()) {
        auto const answer = answers.front();
        answers.pop_front();
        if (!answer.accepted)
            return false;
        if (TakeAnswer(answer))
            return true;
    }
    bool const isChosen = Run(owner);
    if (isChosen && !mResults.empty())
        lastFolder = mPurpose == Purpose::Folder ? mResults[0]
                                                 : fs::path(mResults[0]).parent_path().string();
    return isChosen;
}

bool FileChooser::TakeAnswer(DialogAnswer const& answer)
{
    // The filter counts from 1. A 0 wraps round to a huge number, which SetType ignores, so the
    // type stays as it was.
    SetType(answer.filter - 1);
    mMeant.clear();
    for (auto const& path : answer.paths)
        mMeant.push_back(ToFileName(path));
    if (mMeant.empty()) { // something without a path
        mResults.clear();
        return !mayAccept || mayAccept();
    }
    // The callbacks below may ask for the folder and the name, so both are set first.
    mFolder = fs::path(mMeant[0]).parent_path().string();
    mName.SetText(GetFileName(mMeant[0]));
    if (selectionChanged)
        selectionChanged();
    return TakeName();
}

void FileChooser::SetTypes(std::vector<FileType> types)
{
    mTypes = std::move(types);
    std::vector<std::wstring> names;
    for (auto const& type : mTypes)
        names.push_back(type.name);
    mType.SetItems(std::move(names));
}

void FileChooser::SetType(std::size_t type)
{
    if (type < mTypes.size())
        mType.Set(type);
}

void FileChooser::SetFolder(std::wstring const& path)
{
    mFolder = Normalise(ToFileName(path));
}

void FileChooser::SetName(std::wstring const& name)
{
    // Remembered even when the text is unchanged, since TakeName restores it after a detour into a
    // folder. The early return then keeps the paths in mMeant that belong to this text.
    mProposal = name;
    if (name == mName.GetText())
        return;
    mMeant.clear();
    mName.SetText(name);
}

std::wstring FileChooser::GetSelectedPath() const
{
    // Empty while the name is merely typed, because TakeEdit clears mMeant.
    return mMeant.empty() ? L"" : FromFileName(mMeant.front());
}

std::vector<std::wstring> FileChooser::GetResults() const
{
    std::vector<std::wstring> results;
    std::transform(mResults.begin(), mResults.end(), std::back_inserter(results), FromFileName);
    return results;
}

void FileChooser::Complain(std::wstring const& text)
{
    mStatus.SetText(text);
    TellScreenReader(EVENT_SYSTEM_ALERT, mStatus);
    MessageBeep(0);
}

bool FileChooser::Enter(std::string const& path)
{
    // Nothing changes until the folder has been read, so after a failure the old one stays usable.
    // MarkPlace then moves the mark back from the place that was clicked.
    auto entries = ReadFolder(path);
    if (!entries) {
        MarkPlace();
        Complain(GetText(
            "$$$/platform/dialogs/CannotOpen=\u201C@0\u201D cannot be opened.", GetFileName(path)));
        return false;
    }
    mStatus.SetText(L"");
    mFolder = path;
    mEntries = std::move(*entries);
    mCrumbs.SetPath(path);
    MarkPlace();

    // A name that people clicked on was one of the folder that they left.
    bool const wasClicked = !std::exchange(mMeant, {}).empty();
    // When a folder is wanted, the one just entered is itself the answer. When saving, a clicked
    // name stays in the field and, with mMeant now empty, is resolved against the new folder.
    if (mPurpose == Purpose::Folder) {
        mName.SetText(GetFileName(path));
        mMeant = {path};
    } else if (wasClicked && mPurpose == Purpose::Open) {
        mName.SetText(L"");
    }
    // mShown still holds indexes into the former entries until this call.
    ShowEntries();
    return true;
}

void FileChooser::MarkPlace()
{
    std::vector<std::size_t> here;
    // Stops at the first match, so a folder listed twice is marked once. Paths are compared as
    // text: "/home/ann/" would not match "/home/ann".
    for (std::size_t i = 0; i < mPlaceRows.size() && here.empty(); ++i) {
        if (mPlaceRows[i].path == mFolder)
            here.push_back(i);
    }
    mPlaces.Select(std::move(here));
}

// Or the next above that is still there.
void FileChooser::EnterParent()
{
    // From "/a/b/c" with "/a/b" deleted, this tries "/a/b" and then enters "/a". The root is its
    // own parent, which ends the loop.
    auto parent = mFolder;
    do {
        parent = Normalise(fs::path(parent) / "..");
    } while (parent != "/" && !IsFolder(parent));
    Enter(parent);
}

void FileChooser::ShowEntries()
{
    mShown.clear();
    for (std::size_t i = 0; i < mEntries.size(); ++i) {
        auto const& entry = mEntries[i];
        // Files are hidden when a folder is wanted. Without a valid type, as when there are no
        // types, all files are shown.
        bool const isWanted = mPurpose != Purpose::Folder
            && (GetType() >= mTypes.size() || mTypes[GetType()].Includes(entry.name));
        if (entry.isFolder || isWanted)
            mShown.push_back(i);
    }
    mFiles.emptyText = mEntries.empty()
        ? GetText("$$$/platform/dialogs/Empty=This folder is empty.")
        : mPurpose == Purpose::Folder
        ? GetText("$$$/platform/dialogs/NoFolders=There are no folders in this one.")
        : GetText("$$$/platform/dialogs/NoFiles=There are no files of this type here.");
    mFiles.SetCount(mShown.size());
    NameOkButton();
}

FolderEntry const* FileChooser::GetSelectedFolder() const
{
    // Null also for several rows, and when a folder is wanted, since there it is the answer and
    // not something to open. The pointer is good until Enter replaces mEntries.
    auto const& rows = mFiles.GetSelected();
    if (rows.size() != 1 || mPurpose == Purpose::Folder)
        return nullptr;
    auto const& entry = mEntries[mShown[rows[0]]];
    return entry.isFolder ? &entry : nullptr;
}

void FileChooser::NameOkButton()
{
    // Follows what Accept would do: with a folder selected, even a window for saving says Open.
    mOk.SetText(mPurpose == Purpose::Folder ? GetText("$$$/platform/dialogs/Choose=Choose")
            : mPurpose == Purpose::Save && !GetSelectedFolder()
            ? GetText("$$$/platform/dialogs/Save=Save")
            : GetText("$$$/platform/dialogs/Open=Open"));
}

// A click on a folder leaves the typed name alone. Of many files the field would show but a few,
// and take long to write them all.
void FileChooser::TakeSelection()
{
    constexpr std::size_t kMostNames = 50;
    mStatus.SetText(L"");
    NameOkButton();
    std::vector<std::string> paths;
    std::wstring name, quoted;
    for (auto const row : mFiles.GetSelected()) {
        auto const& entry = mEntries[mShown[row]];
        // Skips what cannot be an answer: folders among files. If nothing else is selected, the
        // return below leaves both the text and mMeant alone.
        if (entry.isFolder != (mPurpose == Purpose::Folder))
            continue;
        paths.push_back((fs::path(mFolder) / entry.name).string());
        // Beyond 50 the names are no longer written out, but the paths are still collected.
        if (paths.size() > kMostNames)
            continue;
        name = FromFileName(entry.name);
        quoted += (quoted.empty() ? L"\"" : L" \"") + name + L"\"";
    }
    if (paths.empty())
        return;
    bool const areMany = paths.size() > kMostNames;
    // One file stands bare, as a.txt, and several as "a.txt" "b.txt". For 51 or more the field is
    // empty, and mMeant alone carries the answer.
    mName.SetText(areMany ? L"" : paths.size() > 1 ? quoted : name);
    if (areMany)
        mStatus.SetText(GetText("$$$/platform/dialogs/ManyFiles=@0 files are selected.",
            std::to_wstring(paths.size())));
    mMeant = std::move(paths);
    mProposal = mName.GetText();
    if (selectionChanged)
        selectionChanged();
}

void FileChooser::TakeEdit()
{
    // The text now counts, so the clicked paths and the selection that stood for it have to go.
    mMeant.clear();
    mFiles.Select({});
    mStatus.SetText(L"");
    NameOkButton();
}

void FileChooser::OpenRow()
{
    auto const& entry = mEntries[mShown[mFiles.GetSelected()[0]]];
    // The path is built before Enter replaces mEntries, to which entry refers. Accept comes back
    // here only for a folder, so the two do not call each other in circles.
    if (entry.isFolder)
        Enter(Normalise(fs::path(mFolder) / entry.name));
    else
        Accept();
}

void FileChooser::Accept()
{
    // Comes first, so that confirming while a new folder is being named makes it and leaves the
    // window open.
    if (mFolderName.IsShown())
        MakeFolder();
    else if (GetSelectedFolder())
        OpenRow();
    else if (TakeName())
        Close(true);
}

std::string FileChooser::Resolve(std::wstring const& text) const
{
    auto name = ToFileName(text);
    // "~" and "~/x" lead to the home folder, while "~x" is an ordinary name. Below, an absolute
    // path replaces mFolder, and a relative one is appended to it.
    if (name[0] == '~' && (name.size() == 1 || name[1] == '/'))
        name = GetHome() + name.substr(1);
    return (fs::path(mFolder) / name).lexically_normal().string();
}

std::string FileChooser::FindNamed(std::wstring const& text) const
{
    auto const path = Resolve(text);
    // With "photo" typed and an ending ".png", "photo.png" is found if "photo" itself does not
    // exist. The first ending that fits wins; if none does, the bare path goes on to IsPossible,
    // which complains.
    if (mPurpose == Purpose::Open && !IsThere(path) && GetType() < mTypes.size()) {
        for (auto const& ending : mTypes[GetType()].endings) { // people may leave it out
            if (IsThere(path + ending))
                return path + ending;
        }
    }
    return path;
}

// What people typed, as whole paths: several stand in quotation marks.
std::vector<std::string> FileChooser::ReadName() const
{
    auto const& text = mName.GetText();
    if (text.find_first_not_of(L' ') == std::wstring::npos)
        return {};
    // A file whose real name begins with a quotation mark is taken as it stands.
    if (!mFiles.takesSeveral || text[0] != L'"' || IsThere(FindNamed(text)))
        return {FindNamed(text)};
    std::vector<std::string> paths;
    // For "a" "bc", 8 characters with the marks, start is 1 and end 2, which gives a. The next
    // opening mark is at 4, so start is 5 and end 7, which gives bc, and start becomes 8. An empty
    // pair is skipped, and a missing last mark reads to the end.
    for (std::size_t start = 1; start < text.size();) {
        auto const end = std::min(text.find(L'"', start), text.size());
        if (end > start)
            paths.push_back(FindNamed(text.substr(start, end - start)));
        start = std::min(text.find(L'"', end + 1), text.size() - 1) + 1;
    }
    return paths;
}

bool FileChooser::IsPossible(std::string const& path)
{
    // The folder must exist unless a file is being opened. Write permission on it is asked for
    // only when the file is new, since replacing the contents of an existing one does not need it.
    auto const folder = mPurpose == Purpose::Folder ? path : fs::path(path).parent_path().string();
    if (mPurpose != Purpose::Open && !IsFolder(folder))
        Complain(
            GetText("$$$/platform/dialogs/NoSuchFolder=There is no folder \u201C@0\u201D here.",
                GetFileName(Normalise(folder))));
    else if (mPurpose == Purpose::Save && !IsThere(path) && eaccess(folder.c_str(), W_OK) != 0)
        Complain(GetText("$$$/platform/dialogs/CannotSave=Nothing can be saved in \u201C@0\u201D.",
            GetFileName(Normalise(folder))));
    else if (mPurpose == Purpose::Open && !IsThere(path))
        Complain(GetText("$$$/platform/dialogs/NoSuchFile=There is no file \u201C@0\u201D here.",
            GetFileName(Normalise(path))));
    else
        return true;
    return false;
}

// Whether what the name says is the answer. A folder opens instead, unless one is wanted.
bool FileChooser::TakeName()
{
    // A copy, because Enter below clears mMeant.
    auto const paths = mMeant.empty() ? ReadName() : mMeant;
    if (paths.empty())
        return false;
    for (auto const& path : paths) {
        if (mPurpose != Purpose::Folder && IsFolder(path)) {
            // When saving under "a.txt" and typing "/tmp", the window moves to /tmp and the field
            // says "a.txt" again. If the folder cannot be opened, the text stays for correction.
            if (Enter(Normalise(path)))
                mName.SetText(mPurpose == Purpose::Save ? mProposal : L"");
            return false;
        }
        if (!IsPossible(path))
            return false;
    }
    // Set before mayAccept, which can then look at the results. If it refuses, the window stays
    // open.
    mResults = paths;
    return !mayAccept || mayAccept();
}

void FileChooser::PlaceFolderName()
{
    // The field covers the first row of the list.
    auto place = mFiles.GetPlace();
    place.bottom = place.top + PanelList::GetRowHeight() + ToPixels(4);
    mFolderName.PanelControl::Place(place);
}

void FileChooser::NameFolder()
{
    mFolderName.SetText(GetText("$$$/platform/dialogs/NewFolder=New Folder"));
    // The field gets its place before the focus, and losing the focus would hide it again.
    PlaceFolderName();
    Focus(mFolderName);
    mFolderName.SelectAll();
}

void FileChooser::MakeFolder()
{
    // Makes one level only, so "a/b" fails without "a". An empty name resolves to the current
    // folder, which exists, and fails too.
    auto const path = Normalise(Resolve(mFolderName.GetText()));
    if (mkdir(path.c_str(), 0777) != 0) {
        // Read at once, before other calls can change errno. After a failure the field keeps its
        // text and focus for another try.
        auto const reason = FromUtf8(std::strerror(errno));
        Complain(GetText("$$$/platform/dialogs/CannotMake=\u201C@0\u201D cannot be made:",
                     mFolderName.GetText())
            + L' ' + reason + L'.');
        return;
    }
    // Taking the focus away hides the name field, so that Accept no longer leads here.
    Focus(mFiles);
    Enter(path);
}

} // namespace platform
