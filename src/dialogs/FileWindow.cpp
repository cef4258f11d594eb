/*
 * Shows a window for choosing files or a folder, and leaves the decisions to a FileRequest. The
 * controls pass on what people do: places and the path bar enter folders, the file list selects
 * and opens rows, and the name field sends what is typed. ShowFolder, ShowName and ShowNotice
 * bring the state of the request back to the controls, silently where a list's own callback would
 * otherwise start again. Opening a row, Return and the default button meet in EndWhen, which
 * closes the window only if the request agrees. ChooseFile runs it all and tells whether there is
 * an answer.
 */
#include "dialogs/FileWindow.h"

#include "ui/PendingCharacter.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/SimpleBoxes.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/resources/FileIcons.h"
#include "zylui/specials/UI_PathBar.h"
#include "zylui/ui/KeyboardEvent.h"

#include <cmath>
#include <filesystem>

namespace zylui::dialogs {

using controls::UI_InteractiveControlChangedMessage;
using controls::UI_PathBar;
using controls::UI_Popup;
using controls::UI_StaticText;
using controls::UI_TextButton;
using controls::UI_TextEdit;
using platform::FileRequest;
using platform::GetText;
using platform::ItemKind;
using Purpose = FileRequest::Purpose;

namespace {

constexpr PointT<float> kFileWindowSize{680, 450};
constexpr PointT<float> kSmallestSize{480, 300};

} // namespace

// The lists and handlers made here hold a plain pointer to the window, which is why the destructor
// disowns the lists. AddButton already uses mHeard while members are being made, so that one has
// to exist before the buttons.
FileWindow::FileWindow(FileRequest& request)
    : SystemWindow(request.title, kFileWindowSize, /*resizable=*/true, request.GetOwner())
    , mRequest(request)
    , mPlaceRows(platform::FindPlaces())
    , mPath(Add(new UI_PathBar))
    , mNewFolder(AddButton("$$$/platform/dialogs/NewFolder=New Folder", &FileWindow::MakeFolder))
    , mPlaces(Add(new FileList(GetText("$$$/platform/dialogs/Places=Places"),
          [this](std::size_t row) {
              auto const& place = mPlaceRows[row];
              return FileList::Row{place.name, GetIcon(place.kind)};
          })))
    , mFiles(Add(new FileList(GetText("$$$/platform/dialogs/Files=Files"),
          [this](std::size_t row) {
              auto const& entry = mRequest.GetRow(row);
              return FileList::Row{platform::FromFileName(entry.name),
                  GetIcon(entry.isFolder ? ItemKind::Folder : ItemKind::File)};
          })))
    , mEmpty(Add(new UI_StaticText))
    , mNameLabel(Add(new UI_StaticText))
    , mName(Add(new UI_TextEdit))
    , mType(Add<UI_Popup>(new Named<UI_Popup>(GetText("$$$/platform/dialogs/FileType=File type"))))
    , mNotice(Add(new UI_StaticText))
    , mOk(AddButton("", &FileWindow::DefaultCloseOk))
    , mCancel(AddButton("$$$/platform/dialogs/Cancel=Cancel", &FileWindow::DefaultCloseCancel))
{
    mPath->SetDownstreamOnLeft(false);
    mPath->SetHasBottomDivider(false);
    mPath->SetActionFunc(mHeard.Add([this](controls::UI_PathBarAction const& action) {
        // Copied, because the data is a string in mPathParts, and ShowPath clears those.
        std::string const path = *static_cast<std::string const*>(action.GetData());
        if (!mRequest.Enter(path))
            ShowPath(); // the bar has marked that part already
        return true;
    }));

    for (FileList* const list : {mPlaces.get(), mFiles.get()}) {
        list->Init(Flags<ULong32>(controls::kScrollViewNoHorizontalScrollBar));
        list->SetAutoResizableColumns({0});
    }
    mPlaces->SetSupportNoneSelected(false);
    mPlaces->SetCount(mPlaceRows.size());
    mPlaces->selected = [this](FileList::Rows const& rows) {
        // When a place is refused, the mark goes back to where the request still is, but the arrow
        // keys go on from the refused row. If place 2 is refused while 1 is marked, Down tries 3
        // rather than 2 again.
        if (rows.empty() || mRequest.Enter(mPlaceRows[rows.front()].path))
            return;
        MarkPlace();
        mPlaces->GoOnFrom(rows.front());
    };
    mFiles->SetSupportMultipleSelections(mRequest.takesSeveral);
    mFiles->selected = [this](FileList::Rows const& rows) {
        mRequest.Select(rows);
        NameOkButton();
    };
    // A folder may be opened here as well as a file, so the window ends only if OpenRow says so.
    mFiles->opened = [this](std::size_t row) { EndWhen([=] { return mRequest.OpenRow(row); }); };
    mFiles->goBack = [this] { mRequest.EnterParent(); };

    mNameLabel->SetValue(mRequest.purpose == Purpose::Folder
            ? GetText("$$$/platform/dialogs/Folder=Folder")
            : GetText("$$$/platform/dialogs/FileName=File name"));
    mName->SetLoseFocusOnPreMouse(false);
    mName->NotifyWhenChangedInteractively(
        mHeard.Add([this](UI_InteractiveControlChangedMessage* message) { NameChanged(message); }));

    std::vector<controls::PopupItemDescriptor> types;
    // The value of the popup goes to ChooseType as it is, so the items keep the order of the types
    // and a type without a name still gets one.
    for (auto const& type : mRequest.GetTypes())
        types.emplace_back(type.name.empty() ? L" " : type.name);
    mType->SetItems(types);
    mType->SetValue(static_cast<long long>(mRequest.GetType()));
    mType->SetTextTruncation(drawbot::kTruncateEndEllipsis);
    mType->SetWantsKeyboardFocus(true);
    mType->NotifyWhenChanged(
        mHeard.Add([this] { mRequest.ChooseType(static_cast<std::size_t>(mType->GetValue())); }));
    mType->UI_Show(HasTypes());

    // Like Return, a press on the default button is meant for what people are doing, and they go on
    // with that in a new folder.
    mOk->SetChangeFocusOnClick(false);
    mNewFolder->SetChangeFocusOnClick(false);
    mOk->SetDefaultAppearance(true);
    SetInitialFocus(mName);
    SetMinimumSize(kSmallestSize);
    FollowScale();
}

FileWindow::~FileWindow()
{
    // The request lets go of the window first. The lists may live on through other references, so
    // their callbacks into this object are cut next.
    mRequest.Close();
    mPlaces->Disown();
    mFiles->Disown();
}

boost::intrusive_ptr<UI_TextButton> FileWindow::AddButton(
    char const* text, void (FileWindow::*press)())
{
    auto const button = SystemWindow::AddButton(text);
    button->NotifyWhenChanged(mHeard.Add([this, press] { (this->*press)(); }));
    return button;
}

bool FileWindow::Choose()
{
    mRequest.Open(*this);
    // Comes after the request has opened, so that typing replaces a name it has proposed.
    mName->SelectAll();
    Run();
    return GetResponse() == ui::UI_DialogViewContainer::kResponseOK;
}

// What people see

bool FileWindow::HasTypes() const
{
    // A choice of folders shows no types, even if the request has some.
    return !mRequest.GetTypes().empty() && mRequest.purpose != Purpose::Folder;
}

void FileWindow::LayOut()
{
    constexpr float kMargin = 12, kGap = 8, kHeight = 22, kPlaces = 150, kButton = 90;
    PointT<float> size = GetViewContainer()->UI_GetLocalRectF(false).GetSize();
    // The positions below are in units before scaling. At a scale of 1.5, a width of 1020 becomes
    // 680.
    GetViewContainer()->UI_GetInverseScaleMatrix().Transform(size);
    float const right = size.x - kMargin, bottom = size.y - kMargin;
    auto const place = [](ui::UI_Node& node, float left, float top, float end, float height) {
        // In a very small window, sizes end at 0 instead of turning negative.
        node.UI_SetLocalRectF({left, top, std::max(end - left, 0.f), std::max(height, 0.f)});
    };
    float const newFolder = right - 110;
    place(*mPath, 0, kMargin, newFolder - kGap, kHeight); // with the dots in the margin
    place(*mNewFolder, newFolder, kMargin, right, kHeight);

    float const listTop = kMargin + kHeight + kGap + 2;
    // Counted up from the bottom: a row of buttons, a gap of 12, and the name. With a height of
    // 450, the bottom is 438, the name starts at 382 and the buttons at 416.
    float const nameTop = bottom - 2 * kHeight - kGap - 4;
    float const filesLeft = kMargin + kPlaces + kGap;
    place(*mPlaces, kMargin, listTop, filesLeft - kGap, nameTop - kGap - listTop);
    place(*mFiles, filesLeft, listTop, right, nameTop - kGap - listTop);
    place(*mEmpty, filesLeft + kMargin, listTop + kHeight, right - kMargin, kHeight);

    // With a width of 680, right is 668 and the type takes 200, from 468; with 480, it takes a
    // third, 160. Without types it starts a gap beyond the right edge, so the name field reaches
    // that edge and the popup gets no width.
    float const type = HasTypes() ? right - std::min(200.f, size.x / 3) : right + kGap;
    place(*mNameLabel, kMargin, nameTop, filesLeft - kGap, kHeight);
    place(*mName, filesLeft, nameTop, type - kGap, kHeight);
    place(*mType, type, nameTop, std::max(right, type), kHeight);

    float const buttons = bottom - kHeight, ok = right - 2 * kButton - kGap;
    place(*mNotice, kMargin, buttons, ok - kGap, kHeight);
    place(*mOk, ok, buttons, ok + kButton, kHeight);
    place(*mCancel, right - kButton, buttons, right, kHeight);
}

void FileWindow::UI_SizeChanged(RectT<float> const& bounds)
{
    SystemWindow::UI_SizeChanged(bounds);
    LayOut();
}

void FileWindow::UI_NodeChanged(NodeChange change)
{
    if (change == kNodeChangeTransform)
        FollowScale();
    SystemWindow::UI_NodeChanged(change);
}

void FileWindow::FollowScale()
{
    // Icons are made for one size in pixels, so those of the former scale are dropped and GetIcon
    // makes them anew when a row is drawn.
    mIcons.clear();
    LayOut();
}

drawbot::ImageInterface const* FileWindow::GetIcon(ItemKind kind) const
{
    // Kept by kind, so the rows share one image. The pointer is good until FollowScale clears
    // mIcons. An icon that could not be made is tried again the next time.
    auto& icon = mIcons[kind];
    if (icon.GetImpl())
        return icon.GetImpl();
    auto const* const supplier = UI_GetDrawSupplier();
    float const scale = GetViewContainer()->UI_GetScaleMatrix().GetScaleY();
    // At a scale of 1.25, an icon of 16 gets 20 pixels.
    auto const size = static_cast<int>(std::lround(FileList::kIconSize * scale));
    icon = kind == ItemKind::File ? utility::GetGenericFileIcon(supplier, size, size)
        : kind == ItemKind::Folder
        ? utility::GetGenericFolderIcon(supplier, size, size)
        : utility::GetGenericDriveIcon(supplier,
            kind == ItemKind::Drive ? utility::kFixedDrive : utility::kRemovableDrive, size, size);
    return icon.GetImpl();
}

void FileWindow::ShowPath()
{
    controls::UI_ScUpdatePathBar const update(mPath.get());
    // The path bar gets pointers to these strings, so the container must not move its elements as
    // it grows. Every part is the whole path up to there: a folder of three names gives paths of
    // one, two and three names, and the last is shown depressed.
    mPathParts.clear();
    std::filesystem::path const path(mRequest.GetFolder());
    std::filesystem::path part;
    for (auto const& name : path) {
        part /= name;
        mPathParts.push_back(part.string());
        mPath->AddPathAtom(UI_GetDrawSupplier(), platform::GetShownName(part.string()),
            &mPathParts.back(), nullptr, /*hasArrow=*/false, /*depressed=*/part == path);
    }
}

void FileWindow::ShowFolder()
{
    // Until then the list has the rows of the former folder, and painting it would ask the request
    // for places it may not have.
    mFiles->SetCount(mRequest.CountRows()); // what follows may paint
    ShowPath();
    MarkPlace();
    mEmpty->UI_Show(mRequest.CountRows() == 0); // it would take clicks
    // Three cases look the same in the list: a folder with nothing in it, one without folders when
    // a folder is wanted, and one whose files are of other types.
    mEmpty->SetValue(mRequest.IsFolderEmpty()
            ? GetText("$$$/platform/dialogs/Empty=This folder is empty.")
            : mRequest.purpose == Purpose::Folder
            ? GetText("$$$/platform/dialogs/NoFolders=There are no folders in this one.")
            : GetText("$$$/platform/dialogs/NoFiles=There are no files of this type here."));
    NameOkButton();
}

void FileWindow::MarkPlace()
{
    // Only the very folder of a place is marked, not one inside it. Both ways are silent, or
    // `selected` would enter the folder again.
    auto const here = std::find_if(mPlaceRows.begin(), mPlaceRows.end(),
        [this](auto const& place) { return place.path == mRequest.GetFolder(); });
    if (here == mPlaceRows.end())
        mPlaces->DeselectAllRows(/*silent=*/true);
    else
        mPlaces->Select(static_cast<std::size_t>(here - mPlaceRows.begin()));
}

void FileWindow::ShowName()
{
    // The name may have come from this field, so a field that has it already is left alone.
    if (mName->GetValue() != mRequest.GetName())
        mName->SetValue(mRequest.GetName());
    NameOkButton();
}

void FileWindow::ShowNotice()
{
    mNotice->SetValue(mRequest.GetNotice());
    // Screen readers do not notice a changed text by themselves, so they get an alert; an empty
    // notice just clears the text.
    if (!mRequest.GetNotice().empty())
        NotifyWinEvent(EVENT_SYSTEM_ALERT, GetViewContainer()->GetPlatformWindow(),
            static_cast<LONG>(mNotice->Acc_GetUniqueID()), CHILDID_SELF);
}

void FileWindow::NameOkButton()
{
    // Depends on what the request would do now, so it has to be called after each change of the
    // name or the selection. When saving, the button says Open while the answer would lead into a
    // folder.
    mOk->SetText(mRequest.purpose == Purpose::Folder ? GetText("$$$/platform/dialogs/Choose=Choose")
            : mRequest.purpose == Purpose::Save && !mRequest.OpensFolder()
            ? GetText("$$$/platform/dialogs/Save=Save")
            : GetText("$$$/platform/dialogs/Open=Open"));
}

// What people do

void FileWindow::NameChanged(UI_InteractiveControlChangedMessage* message)
{
    auto const change = message->GetChangeMessage();
    // Typing takes the name away from the selected rows. They are deselected silently, since
    // `selected` would tell the request of an empty selection just before it gets the typed name.
    if (change == UI_InteractiveControlChangedMessage::kContinueChange) {
        mFiles->DeselectAllRows(/*silent=*/true);
        mRequest.HandleTypedName(mName->GetValue());
    } else {
        mRequest.GoToName(change == UI_InteractiveControlChangedMessage::kBeginChange);
    }
    NameOkButton();
}

void FileWindow::MakeFolder()
{
    auto const title = GetText("$$$/platform/dialogs/NewFolder=New Folder");
    auto const question = GetText("$$$/platform/dialogs/NameOfNewFolder=Name of the new folder");
    UTF16String name = title;
    UTF16String reason = question;
    // The question starts the loop. After that, the text is the reason why the folder could not be
    // made, shown with the name as it was typed; an empty reason means success, and giving up ends
    // it too.
    while (!reason.empty()
        && SimpleInputBox(UI_GetDrawSupplier(), title, reason, name, /*besideMessage=*/false, this,
            /*allowEmpty=*/false))
        reason = mRequest.MakeFolder(name);
}

void FileWindow::EndWhen(std::function<bool()> const& isDone)
{
    // The answer runs code of the request, which may release the window, so it is held until the
    // end.
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    if (IsClosed())
        return;
    SetSeen(true); // what the host asks about the answer comes after it
    bool const ends = isDone();
    SetSeen(false);
    // The window may have been closed while the request was deciding; then its response is left as
    // it is.
    if (ends && !IsClosed()) {
        SetResponse(ui::UI_DialogViewContainer::kResponseOK);
        PostClose();
    }
}

void FileWindow::DefaultCloseOk()
{
    EndWhen([this] { return mRequest.Accept(); });
}

// Return opens the selected row, also where the button means another thing, or is meant for the
// button. The field goes on with its editing, should the answer be refused.
bool FileWindow::UI_DoPreKeyboardEvent(UI_Node* target, ui::KeyboardEvent const& event)
{
    if (SystemWindow::UI_DoPreKeyboardEvent(target, event))
        return true;
    bool const isReturn = event.IsActionKeyDown()
        && (event.CompareShortcut(ui::kKeyCodeEnter, {})
            || event.CompareShortcut(ui::kKeyCodeNumEnter, {}));
    bool const isInFiles = mFiles->UI_HasKeyboardFocus(false);
    // Return on other controls, such as Cancel or the popup, is left to them.
    if (!isReturn
        || !(isInFiles || mName->UI_HasKeyboardFocus(false) || mPlaces->UI_HasKeyboardFocus(false)))
        return false;
    // Windows makes a '\r' character of this key press. The key is dealt with here, so the
    // character has to go before a control or another window gets it.
    ui::DiscardPendingCharacter(L'\r');
    // With no row or several selected, OpenSelected does nothing and Return acts as the default
    // button.
    if (!isInFiles || !mFiles->OpenSelected())
        DefaultCloseOk();
    return true;
}

// Hooks ask the window of the system, and tell it.
void FileWindow::UI_HandleOSEvent(ui::OS_Event* event)
{
    LRESULT result = 0;
    // A message that the hook takes gets the hook's result and does not reach the window's own
    // handling.
    if (mRequest.handleMessage
        && mRequest.handleMessage(event->GetMsg(), event->GetWParam(), event->GetLParam(), &result))
        event->SetResult(result);
    else
        SystemWindow::UI_HandleOSEvent(event);
}

bool ChooseFile(FileRequest& request)
{
    // Without a node manager no window can be shown, and the caller gets the same false as when
    // people give up.
    if (!ui::UI_NodeManager::GetConst())
        return false;
    // Holds the window until Choose has read its response.
    boost::intrusive_ptr<FileWindow> const window(new FileWindow(request));
    return window->Choose();
}

} // namespace zylui::dialogs
