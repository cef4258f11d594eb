#include "zylui/dialogs/UI_FilePicker.h"

#include "zylcore/localization/Localizer.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/dialogs/OS_FileOpenDialog.h"
#include "zylui/dialogs/OS_FileSaveAsDialog.h"
#include "zylui/dialogs/OS_FolderChooserDialog.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/DefaultTheme.h"

#include <cmath>

namespace zylui::controls {

using dialogs::OS_NavigationDialog;
using zylcore::config::Localizer;

namespace {

constexpr float kPickerGap = 5; // between the button and the path

char const* GetUsualTitle(FilePickerType type)
{
    switch (type) {
    case kFilePickerOpenFile:
        return "$$$/zylquorlen/controls/UI_FilePicker/OpenFileDlgTitle=Choose File";
    case kFilePickerSaveFile:
        return "$$$/zylquorlen/controls/UI_FilePicker/SaveFileDlgTitle=Save File";
    default:
        return "$$$/zylquorlen/controls/UI_FilePicker/FolderDlgTitle=Choose Folder";
    }
}

UTF16String GetTitle(UTF16String const& pickTitle, FilePickerType type)
{
    return pickTitle.empty() ? Localizer::Get().Localize(GetUsualTitle(type)) : pickTitle;
}

} // namespace

UI_FilePicker::UI_FilePicker(UTF16String const& label, Long32 measureCharacters)
    : mButton(new UI_TextButton)
    , mPathText(new UI_StaticText)
    , mMeasureCharacters(std::max<Long32>(measureCharacters, 0))
{
    UI_SetNodeID("UI_FilePicker");
    UTF16String displayed;
    mButton->UI_ProcessStringAndSetMnemonic(label, displayed);
    mButton->SetText(displayed);
    mButton->NotifyWhenChangedInteractively(mHeard.Add(
        [this](UI_InteractiveControlChangedMessage* message) { ChangeNotifier(message); }));
    if (mMeasureCharacters > 0)
        mPathText->SetMeasureCharacters(mMeasureCharacters);
    mPathText->SetTextTruncation(drawbot::kTruncatePathEllipsis);
    for (UI_ControlView* const child : {static_cast<UI_ControlView*>(mButton.get()),
             static_cast<UI_ControlView*>(mPathText.get())}) {
        child->UI_Show(true);
        ChildPushBack(child);
    }
}

void UI_FilePicker::SetValue(UTF16String const& path)
{
    if (mValue == path)
        return;
    mValue = path;
    mPathText->SetValue(path);
}

void UI_FilePicker::SetToolTip(UTF16String const& text)
{
    mButton->UI_SetToolTip(text);
    mPathText->UI_SetToolTip(text);
}

// The dialog runs in here, and meanwhile anything may happen to the picker.
void UI_FilePicker::ChangeNotifier(UI_InteractiveControlChangedMessage* message)
{
    if (message->GetChangeMessage() != UI_InteractiveControlChangedMessage::kFinishChange)
        return;
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    ScBeginAndEndInteractiveChange change(this);
    FilePickerDialog();
    FinishedUserChange();
    change.Finish();
}

void UI_FilePicker::FilePickerDialog()
{
    Flags<ULong32> flags(OS_NavigationDialog::kNavCenterDialog);
    switch (mPickerType) {
    case kFilePickerOpenFile:
        return ChooseFile_(dialogs::OS_FileOpenDialog(this, mFilters, 0, flags));
    case kFilePickerFolder:
        return PickFolder();
    case kFilePickerSaveFile:
        flags.Set(OS_NavigationDialog::kNavConfirmOverwrite);
        return ChooseFile_(dialogs::OS_FileSaveAsDialog(this, mFilters, 0, {}, flags));
    }
}

void UI_FilePicker::ChooseFile_(dialogs::OS_FileDialog&& dialog)
{
    if (mFilters.empty()) {
        mFilters = {{Localizer::Get().Localize("$$$/zylquorlen/controls/UI_FilePicker/"
                                               "FileDlgAllFilesFilter=All Files (*.*)"),
            L"*", {}}};
    }
    dialog.SetFileFilters(mFilters);
    dialog.SetWindowTitle(GetTitle(mPickTitle, mPickerType));
    zylcore::filesupport::File const file(mValue);
    if (!mValue.empty() && file.Exists())
        dialog.SetDefaultDirectory(file.Parent().FullPath());
    dialog.RunModal();
    if (dialog.GetResponse() == OS_NavigationDialog::kResponseOK)
        SetValue(dialog.GetFile().FullPath());
}

void UI_FilePicker::PickFolder()
{
    dialogs::OS_FolderChooserDialog dialog(
        this, Flags<ULong32>(OS_NavigationDialog::kNavCenterDialog));
    dialog.SetWindowTitle(GetTitle(mPickTitle, mPickerType));
    if (zylcore::filesupport::Dir(mValue).Exists())
        dialog.SetDefaultDirectory(mValue);
    dialog.RunModal();
    if (dialog.GetResponse() == OS_NavigationDialog::kResponseOK)
        SetValue(dialog.GetDirectory().FullPath());
}

PointT<float> UI_FilePicker::GetButtonSize_() const
{
    return UI_TextButton::UI_GetRecommendedSize(
        GetMeasuringSupplier_(), mButton->GetText(), DefaultTextSize());
}

void UI_FilePicker::measure(orrivan::extents_t& extents)
{
    PointT<float> const button = GetButtonSize_();
    drawbot::FontP const font(
        GetMeasuringSupplier_(), ui::GetFontName(0).c_str(), nullptr, DefaultTextSize());
    UTF16String const sample(static_cast<std::size_t>(mMeasureCharacters), L'O');
    float const path = font->MeasureStringWidth(sample.c_str(), -1);
    extents.width() = static_cast<Long32>(std::ceil(button.x + kPickerGap + path));
    extents.height() =
        static_cast<Long32>(std::ceil(std::max(button.y, font->GetAscent() + font->GetDescent())));
}

// The path has what the button leaves.
void UI_FilePicker::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_InteractiveControlView::UI_SizeChanged(bounds);
    RectT<float> const area = UI_GetLocalRectF(false);
    float const button = std::min(GetButtonSize_().x, area.Width());
    float const path = std::min(button + kPickerGap, area.Width());
    mButton->UI_SetLocalRectF({0, 0, button, area.Height()});
    mPathText->UI_SetLocalRectF({path, 0, area.Width() - path, area.Height()});
}

} // namespace zylui::controls
