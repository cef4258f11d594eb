#pragma once

#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_StaticImage.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/UI_Dialog.h"
#include "zylui/layout/SmartLayout.h"

namespace zylui::controls {
class UI_TextEdit;
}

namespace zylui::dialogs {

// A question with one to sixteen answers, with an icon and a check box if wanted. The functions of
// `messagebox` below ask it in one call:
//
//     using Box = dialogs::UI_MessageBox;
//     if (dialogs::messagebox::Messagebox(supplier, L"Shots", L"Save the changes first?",
//             Box::kSave | Box::kDontSave | Box::kCancel, Box::kSave, Box::kCautionIcon, view)
//         == Box::kSave)
//         Save();
//
// Each button has a letter that presses it, and Control+C copies the message.
class ZYLUI_API UI_MessageBox : public ui::UI_Dialog {
public:
    // One of them is an answer, several are a set of buttons.
    enum Button : int {
        kOK = 1,
        kDelete = 2,
        kSave = 4,
        kBrowse = 8,
        kYes = 16,
        kYesToAll = 32,
        kNo = 64,
        kNoToAll = 128,
        kAbort = 256,
        kRetry = 512,
        kIgnore = 1024,
        kCancel = 2048,
        kDontSave = 4096,
        kAppend = 8192,
        kOption1 = 16384,
        kOption2 = 32768,
    };
    enum Icon : int {
        kNoIcon = 0,
        kStopIcon = 1,
        kCautionIcon = 2,
        kBrandIcon = 3,
        kNoteIcon = 4,
    };
    struct ButtonInfo {
        boost::intrusive_ptr<controls::UI_TextButton> button;
        Button id;
        boost::intrusive_ptr<layout::LayoutDecorator> layoutDecorator; // for hosts
        bool displaysMnemonic;
    };
    using ValidateFunction = boost::shared_ptr<boost::function<bool()>>;

    static constexpr float kTopAndBottomMargins = 15;
    static constexpr float kLeftAndRightMargins = 15;
    static constexpr float kRowSpacingAboveAndBelow = 15;
    static constexpr float kSpaceBetweenIconAndText = 20;
    static constexpr float kStaticTextHeight = 15;
    static constexpr float kTextButtonWidth = 80;
    static constexpr float kTextButtonHeight = 19;
    static constexpr float kTextButtonSpacingBetween = 10;
    static constexpr float kCheckboxHeight = 15;
    static constexpr float kMaxTextWidth = 410;
    static constexpr float kHeightBelowMonitorHeightRequiringVerticalScrollbars = 100;
    static constexpr unsigned long kWindowStyle = // of the boxes that the functions below make
        WS_POPUP | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | WS_CAPTION | DS_MODALFRAME;
    static UTF16String const kBlankString;

    // With texts for some of the buttons; null for the usual ones. No button at all means OK.
    UI_MessageBox(drawbot::SupplierInterface const* supplier, UTF16String const& title,
        UTF16String const& message, ui::DialogParent parent, UTF16String const* okText,
        UTF16String const* cancelText, UTF16String const* option1Text,
        UTF16String const* option2Text, int buttons, Button defaultButton, Icon icon,
        unsigned long windowStyle, float minWidth, float minHeight,
        ui::ConstMessageCallback iconSupply);

    UI_MessageBox(drawbot::SupplierInterface const* supplier, UTF16String const& title,
        UTF16String const& message, int buttons, Button defaultButton, Icon icon,
        ui::DialogParent parent, unsigned long windowStyle, float minWidth, float minHeight,
        ui::ConstMessageCallback iconSupply);

    // For subclasses with parts of their own, which call CommonInit()
    UI_MessageBox(drawbot::SupplierInterface const* supplier, UTF16String const& title,
        UTF16String const& message, Button defaultButton, ui::DialogParent parent,
        unsigned long windowStyle, float minWidth, float minHeight);
    ~UI_MessageBox() override;

    Button GetResponse() const { return mResponse; } // Cancel until then

    boost::intrusive_ptr<controls::UI_TextButton> GetSpecificButton(Button id) const; // or null
    boost::intrusive_ptr<layout::LayoutDecorator> GetSpecificButtonButtonLayoutDecorator(
        Button id) const;
    void SetButtonText(Button id, UTF16String const& text); // before RunModal()
    void SetButtonDisplaysMnemonic(Button id, bool displays);

    boost::intrusive_ptr<controls::UI_StaticImage> GetIconImage() const { return mIconImage; }
    boost::intrusive_ptr<controls::UI_StaticText> GetMessageStaticText() const { return mText; }
    boost::intrusive_ptr<controls::UI_Checkbox> GetOptionalCheckbox() const { return mCheckbox; }

    // What the box is laid out by. Further controls are inserted into the decorators.
    boost::intrusive_ptr<layout::SmartLayout> GetSmartLayout() const { return mLayout; }
    boost::intrusive_ptr<layout::LayoutDecorator> GetPreButtonLayoutDecorator() const
    {
        return mPreButtonDecorator;
    }
    boost::intrusive_ptr<layout::LayoutDecorator> GetIconLayoutDecorator() const
    {
        return mIconDecorator;
    }
    boost::intrusive_ptr<layout::LayoutDecorator> GetStaticTextLayoutDecorator() const
    {
        return mTextDecorator;
    }
    void UpdateSmartLayout();

    // UI_Node
    void UI_Show(bool show) override;

    // OS_Dialog
    void RunModal() override;

    // At the position in the order of Tab, or behind all others for -1
    virtual void RegisterForKeyboardFocus(
        boost::intrusive_ptr<controls::UI_ControlView> control, long position, bool makeInitial);
    virtual void InitOptionalCheckbox(UTF16String const& text, bool& checkValue);
    virtual void InitCheckbox(UTF16String const& text, bool& checkValue);
    virtual void PopulateCheckbox();
    virtual std::vector<ButtonInfo> GetButtons() { return mButtons; }
    virtual void RegisterValidateOKClosesCallback(ValidateFunction function) // false keeps it open
    {
        mValidateOK = std::move(function);
    }

protected:
    using ButtonMessage_ = controls::UI_ButtonChangedMessage;

    // UI_Node
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    void UI_SizeChanged(RectT<float> const& bounds) override;

    // UI_Dialog
    void DefaultCloseOk() override;
    void DefaultCloseCancel() override;

    virtual void AttemptToDebugBreak(ButtonMessage_* message);
    virtual void OkButtonChanged(ButtonMessage_* message);
    virtual void DeleteButtonChanged(ButtonMessage_* message) { Close_(message, kDelete); }
    virtual void SaveButtonChanged(ButtonMessage_* message) { Close_(message, kSave); }
    virtual void BrowseButtonChanged(ButtonMessage_* message) { Close_(message, kBrowse); }
    virtual void YesButtonChanged(ButtonMessage_* message) { Close_(message, kYes); }
    virtual void YesToAllButtonChanged(ButtonMessage_* message) { Close_(message, kYesToAll); }
    virtual void NoButtonChanged(ButtonMessage_* message) { Close_(message, kNo); }
    virtual void NoToAllButtonChanged(ButtonMessage_* message) { Close_(message, kNoToAll); }
    virtual void AbortButtonChanged(ButtonMessage_* message) { Close_(message, kAbort); }
    virtual void RetryButtonChanged(ButtonMessage_* message) { Close_(message, kRetry); }
    virtual void IgnoreButtonChanged(ButtonMessage_* message) { Close_(message, kIgnore); }
    virtual void CancelButtonChanged(ButtonMessage_* message) { Close_(message, kCancel); }
    virtual void DontSaveButtonChanged(ButtonMessage_* message) { Close_(message, kDontSave); }
    virtual void AppendButtonChanged(ButtonMessage_* message) { Close_(message, kAppend); }
    virtual void Option1ButtonChanged(ButtonMessage_* message) { Close_(message, kOption1); }
    virtual void Option2ButtonChanged(ButtonMessage_* message) { Close_(message, kOption2); }

    virtual void UpdateTabOrder();
    virtual void CommonInit(Icon icon, int buttons, UTF16String const* okText,
        UTF16String const* cancelText, UTF16String const* option1Text,
        UTF16String const* option2Text);
    virtual void InitIcon(Icon icon);
    virtual void InitTextMessage();
    virtual void InitButtons(int buttons, UTF16String const* okText, UTF16String const* cancelText,
        UTF16String const* option1Text, UTF16String const* option2Text);
    virtual void InitSpecificButton(
        int buttons, Button id, UTF16String const& text, ui::MessageCallback callback);
    virtual void PopulateControls();
    virtual UTF16String GetOriginalButtonText(ButtonInfo* info);
    virtual UTF16String GetButtonTextWithAcc(
        ButtonInfo* info); // with its letter, while Alt is held
    virtual wchar_t GetShortcutKeyFromText(UTF16String& text);
    virtual UTF16String StripAcceleratorString(UTF16String& text);

private:
    struct StandardButton_;
    struct ButtonTexts_ {
        UTF16String original; // may mark its letter
        UTF16String shown;
        UTF16String withAcc;
        UTF16String written; // on the button by the box
    };

    static StandardButton_ const kStandardButtons_[16]; // from left to right

    void Answer_(Button response);
    void Close_(ButtonMessage_* message, Button response);
    bool MayCloseWithOK_();
    ButtonInfo const* FindButton_(Button id) const;
    ButtonTexts_& GetTexts_(controls::UI_TextButton const& button);
    void ChooseMnemonics_();
    void ShowButtonTextsWithAcc_();
    void LayOut_(RectT<float> bounds);

    boost::intrusive_ptr<controls::UI_StaticImage> mIconImage;
    boost::intrusive_ptr<controls::UI_StaticText> mText;
    boost::intrusive_ptr<controls::UI_TextEdit> mScrollingText; // where the other does not fit
    UTF16String mMessage;
    std::map<controls::UI_TextButton const*, ButtonTexts_> mTexts;
    std::vector<ButtonInfo> mButtons;
    boost::intrusive_ptr<controls::UI_Checkbox> mCheckbox;
    Button mDefaultButton;
    Button mResponse = kCancel;
    std::vector<boost::intrusive_ptr<ui::UI_Node>> mFocusControls; // in the order of Tab
    ValidateFunction mValidateOK;
    bool mIsValidating = false;
    ui::ConstMessageCallback mIconSupply;
    boost::intrusive_ptr<layout::SmartLayout> mLayout;
    boost::intrusive_ptr<layout::LayoutDecorator> mPreButtonDecorator;
    boost::intrusive_ptr<layout::LayoutDecorator> mIconDecorator;
    boost::intrusive_ptr<layout::LayoutDecorator> mTextDecorator;
    PointT<float> mMinimumSize;
    Connections mHeard;
};

// In one call
namespace messagebox {

using Button = UI_MessageBox::Button;
using Icon = UI_MessageBox::Icon;

ZYLUI_API Button Messagebox(drawbot::SupplierInterface const* supplier, UTF16String const& title,
    UTF16String const& message, int buttons, Button defaultButton, Icon icon,
    ui::DialogParent parent, ui::ConstMessageCallback iconSupply = nullptr, float minWidth = 0,
    float minHeight = 0);

// With a button for each text that is given, and a check box when there is a value for it
ZYLUI_API Button Messagebox(drawbot::SupplierInterface const* supplier, UTF16String const& title,
    UTF16String const& message, ui::DialogParent parent, UTF16String const& okText,
    UTF16String const& cancelText, UTF16String const& option1Text, UTF16String const& option2Text,
    UTF16String const& checkboxText, bool* checkValue, Button defaultButton, Icon icon,
    ui::ConstMessageCallback iconSupply = nullptr, float minWidth = 0, float minHeight = 0);

ZYLUI_API void ShowNote(drawbot::SupplierInterface const* supplier, UTF16String const& title,
    UTF16String const& message, ui::DialogParent parent);
ZYLUI_API void ShowStop(drawbot::SupplierInterface const* supplier, UTF16String const& title,
    UTF16String const& message, ui::DialogParent parent);
ZYLUI_API void ShowCaution(drawbot::SupplierInterface const* supplier, UTF16String const& title,
    UTF16String const& message, ui::DialogParent parent);
ZYLUI_API Button ShowNoteWithCheckbox(drawbot::SupplierInterface const* supplier,
    UTF16String const& title, UTF16String const& message, UTF16String const& checkboxText,
    bool& checkValue, ui::DialogParent parent, int buttons, Button defaultButton, Icon icon,
    ui::ConstMessageCallback iconSupply);

} // namespace messagebox

} // namespace zylui::dialogs
