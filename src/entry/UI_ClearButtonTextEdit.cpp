#include "zylui/entry/UI_ClearButtonTextEdit.h"

#include "controls/SuppliedPicture.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_PictureButton.h"

namespace zylui::controls {

UI_ClearButtonTextEdit::UI_ClearButtonTextEdit(
    Flags<ULong32> editFlags, EditTextAlignment alignment, bool)
    : UI_TextEdit(editFlags, alignment)
    , mClearButton(new UI_PictureButton)
{
    UI_SetNodeID("UI_ClearButtonTextEdit");
    SetAddonSubviewWidth(GetDefaultClearButtonSize());
    GetAddonSubView()->ChildPushBack(mClearButton);
    mClearButton->SetImageSupplyFunction(
        mHeard.Add([this](UI_PictureSupplyMessage* message) { GetClearButtonImage(message); }));
    mClearButton->SetDisplayBorderNever(true);
    mClearButton->SetChangeFocusOnClick(false);
    mClearButton->SetDownOffset(GetDefaultClearButtonDownOffset());

    mClearButton->NotifyWhenChanged(mHeard.Add([this](UI_ButtonChangedMessage* message) {
        auto const keepAlive = zylcore::utility::HoldIfCounted(this);
        ButtonChanged(message);
    }));
    NotifyWhenChangedInteractively(Callback([this](UI_InteractiveControlChangedMessage* message) {
        EditTextChangedInteractively(message);
    }));
    NotifyWhenChanged(
        Callback([this](UI_ControlChangedMessage* message) { EditTextChanged(message); }));
}

UI_ClearButtonTextEdit::~UI_ClearButtonTextEdit() = default;

// The button

void UI_ClearButtonTextEdit::ShowHideButton()
{
    mClearButton->UI_Show(
        IsValueKnown() && GetFlags().IsClear(kEditTextFlag_ReadOnly) && !GetValue().empty());
}

void UI_ClearButtonTextEdit::KnownValueStateChanged()
{
    UI_TextEdit::KnownValueStateChanged();
    ShowHideButton();
}

// Its look

void UI_ClearButtonTextEdit::GetClearButtonImage(UI_PictureSupplyMessage* message)
{
    bool const isRollover = message->GetStateFlags().IsSet(kControlStateRollover);
    message->SetImage(GetIcon(*this, UI_GetDrawSupplier(),
        isRollover ? "SP_ClearEditControl_Xs_R" : "SP_ClearEditControl_Xs_N"));
}

void UI_ClearButtonTextEdit::SetClearButtonDownOffset(PointT<float> const& offset)
{
    mClearButton->SetDownOffset(offset);
}

void UI_ClearButtonTextEdit::SetClearButtonToolTip(UTF16String const& text, Long32 width)
{
    mClearButton->UI_SetToolTip(text, width);
}

void UI_ClearButtonTextEdit::PlaceClearButton_(RectT<float> const& frame)
{
    mClearButton->UI_SetLocalRectF(frame);
}

void UI_ClearButtonTextEdit::UI_SizeChanged(RectT<float> const& bounds)
{
    PlaceClearButton_({0, 0, mClearButtonSize - 2.5f, mClearButtonSize});
    UI_TextEdit::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
