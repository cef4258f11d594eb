/*
 * Opens the system's dialogs for files, folders and colours, and shows pickers that keep a path
 * beside a button. Each helper runs its dialog modally and returns the answer as text. One shared
 * button handler calls the helper and writes that text into a single line at the top, where an
 * empty text reads as "Nothing".
 */
#include "Gallery.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/dialogs/OS_FileOpenDialog.h"
#include "zylui/dialogs/OS_FileSaveAsDialog.h"
#include "zylui/dialogs/OS_FolderChooserDialog.h"
#include "zylui/dialogs/UI_FilePicker.h"
#include "zylui/panels/OS_ColorPicker.h"

namespace gallery {

using namespace zylui::controls;
using namespace zylui::dialogs;
using zylui::Flags;
using zylui::ULong32;
using zylui::UTF16String;

namespace {

std::vector<FileDialogFilterInfo> const kPictures = {
    {L"Images (*.jpg; *.png)", L"jpg;png", L"png"}, {L"All Files (*.*)", L"*", L""}};

// Joins the full paths with a comma and a space. Without any files the loop does not run and the
// text stays empty. The flags decide whether several files can be picked.
UTF16String OpenFiles(zylui::ui::UI_Node& parent, ULong32 flags)
{
    OS_FileOpenDialog dialog(&parent, kPictures, 0, Flags<ULong32>(flags));
    dialog.SetWindowTitle(L"Open");
    dialog.RunModal();
    UTF16String answer;
    for (auto const& file : dialog.GetFiles())
        answer += (answer.empty() ? L"" : L", ") + file.FullPath();
    return answer;
}

UTF16String SaveFile(zylui::ui::UI_Node& parent)
{
    OS_FileSaveAsDialog dialog(
        &parent, kPictures, 0, L"Untitled", Flags<ULong32>(OS_FileDialog::kNavConfirmOverwrite));
    dialog.SetWindowTitle(L"Save As");
    dialog.RunModal();
    return dialog.GetFile().FullPath();
}

UTF16String ChooseFolder(zylui::ui::UI_Node& parent)
{
    OS_FolderChooserDialog dialog(&parent, Flags<ULong32>());
    dialog.SetWindowTitle(L"Choose Folder");
    dialog.RunModal();
    return dialog.GetDirectory().FullPath();
}

UTF16String ChooseColor(zylui::ui::UI_Node& parent)
{
    using zylui::sharedui::OS_ColorPicker;

    zylui::drawbot::ColorRGBA const blue(0.2f, 0.5f, 0.9f, 1);
    OS_ColorPicker picker(OS_ColorPicker::kCentered, blue, blue, &parent);
    picker.RunModal();
    // Any response but OK gives an empty text, so the colour is read only after a real choice.
    if (picker.GetResponse() != OS_ColorPicker::kResponseOK)
        return L"";
    auto const color = picker.GetColorRGB();
    // Rounds each channel to a whole percent, so 0.2 becomes 20.
    auto const percent = [](float channel) { return std::to_wstring(std::lround(channel * 100)); };
    return L"Red " + percent(color.GetRed()) + L", green " + percent(color.GetGreen()) + L", blue "
        + percent(color.GetBlue()) + L" percent";
}

} // namespace

void FillFilePage(zylui::ui::UI_SubView& page)
{
    Rows rows(page);
    rows.StartGroup(L"Windows of the system");
    rows.StartRow(L"Last answer");
    auto* const answer = &rows.Add<UI_StaticText>({410, 16});
    // Paths are often longer than the 410 units of this text and are then shortened with an
    // ellipsis.
    answer->SetTextTruncation(zylui::drawbot::kTruncatePathEllipsis);
    answer->SetValue(L"None yet");

    auto const addButton = [&](wchar_t const* text, auto const& choose) {
        // Runs long after this function has returned, so it copies the pointer to the answer and
        // the helper to call. The page is taken by reference, as it is also the parent of the
        // dialog.
        auto const press = [=, &page](auto&) {
            UTF16String const chosen = choose(page);
            answer->SetValue(chosen.empty() ? L"Nothing" : chosen);
        };
        AddButton(rows, text, press, {110, 22});
    };
    rows.StartRow(L"Files");
    // Opening needs flags, so a lambda fixes them and leaves only the parent open. The helpers
    // without flags are passed as they are.
    addButton(L"Open...", [](auto& parent) { return OpenFiles(parent, OS_FileDialog::kNavNone); });
    addButton(L"Open several...",
        [](auto& parent) { return OpenFiles(parent, OS_FileDialog::kNavAllowMultipleSelection); });
    addButton(L"Save...", SaveFile);
    rows.StartRow(L"Others");
    addButton(L"Folder...", ChooseFolder);
    addButton(L"Colour...", ChooseColor);

    rows.StartGroup(L"Pickers: a button with the chosen path");
    // The first entry sets the type of the list, and the braced ones after it are converted to
    // that type.
    for (auto const& [name, type] : {std::pair(L"Open a file", kFilePickerOpenFile),
             {L"Choose a folder", kFilePickerFolder}, {L"Save a file", kFilePickerSaveFile}}) {
        rows.StartRow(name);
        auto& picker = rows.Add<UI_FilePicker>({410, 22}, L"Browse...", 40);
        picker.SetPickerType(type);
        picker.SetWantsFocus(true);
        if (type == kFilePickerFolder)
            picker.SetValue(L"/home/ann/Films/Summer film/Second unit/Day 12/Harbour/Camera B");
    }
}

} // namespace gallery
