#pragma once

#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/OS_FileDialog.h"

namespace zylui::controls {

class UI_InteractiveControlChangedMessage;

enum FilePickerType : int {
    kFilePickerOpenFile = 0,
    kFilePickerFolder = 1,
    kFilePickerSaveFile = 2,
};

// A button that asks for a file or a folder, with the chosen path beside it. NotifyWhenChanged()
// gets a UI_ControlChangedMessage after every dialog; GetValue() says whether people chose
// something.
class ZYLUI_API UI_FilePicker : public UI_InteractiveControlView {
public:
    using Filters_ = std::vector<dialogs::FileDialogFilterInfo>;

    // A layout gives the path room for so many characters.
    UI_FilePicker(UTF16String const& label, Long32 measureCharacters);

    FilePickerType GetPickerType() const { return mPickerType; }
    void SetPickerType(FilePickerType const& type) { mPickerType = type; }
    void SetPickTitle(UTF16String const& title) { mPickTitle = title; } // in place of the usual one

    UTF16String const& GetValue() const { return mValue; } // a whole path
    void SetValue(UTF16String const& path);

    void SetFilter(Filters_ const& filters) { mFilters = filters; } // none: every file
    void SetToolTip(UTF16String const& text);
    void SetWantsFocus(bool wants) { mButton->SetWantsKeyboardFocus(wants); }
    void SetWantsKeyboardFocus(bool wants) override { SetWantsFocus(wants); }

    void ChangeNotifier(UI_InteractiveControlChangedMessage* message); // of the button

    // UI_Node
    void measure(orrivan::extents_t& extents) override;

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    void FilePickerDialog();
    void PickFolder();
    void ChooseFile_(dialogs::OS_FileDialog&& dialog);
    PointT<float> GetButtonSize_() const;

    boost::intrusive_ptr<UI_TextButton> mButton;
    boost::intrusive_ptr<UI_StaticText> mPathText;
    Long32 mMeasureCharacters;
    FilePickerType mPickerType = kFilePickerFolder;
    UTF16String mPickTitle; // empty: the one of its type
    UTF16String mValue;
    Filters_ mFilters;
    Connections mHeard;
};

} // namespace zylui::controls
