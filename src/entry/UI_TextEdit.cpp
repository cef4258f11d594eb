#include "zylui/entry/UI_TextEdit.h"

#include "ui/AnsweringPeople.h"
#include "ui/CustomSetting.h"
#include "zylcore/text/Text.h"
#include "zylui/controls/OS_EditText_WIN.h"
#include "zylui/themes/DefaultTheme.h"

namespace zylui::controls {

using ui::UI_Node;

UI_TextEdit::UI_TextEdit(
    Flags<ULong32> editFlags, EditTextAlignment alignment, bool isCustomControl)
    : UI_TextControlBase(Flags<unsigned char>(15))
    , mLoseFocusOnPreMouse(ui::GetCustomSetting(ui::LOSE_FOCUS_FROM_TEXTEDIT_ON_PREMOUSE, true))
    , mIsCustomControl(isCustomControl)
{
    UI_SetNodeID("UI_TextEdit");
    SetValueKnown();
    ui::UI_NodeManager::Get()->CreateEditText(
        editFlags, alignment, this, mTextEditContainer, mTextEdit);
    SetMargins(2, 0);
    mTextEditContainer->UI_Show(true);
    SetWantsKeyboardFocus(true);
    ChildPushBack(mAddon);
    ChildPushBack(mSecondary);
    UpdateFont();
    UpdateColors();

    mTextEdit->NotifyWhenChanged(mHeard.Add(
        [this](TextEditAction action, OS_EditText* edit) { TextMessageNotify(action, edit); }));
    ui::InstallThemeChangedFunction(mHeard.Add([this] { ThemeChanged(); }));
}

// Text

UTF16String UI_TextEdit::WithLineEndings(UTF16String text) const
{
    if (IsMultiline())
        zylcore::utility::ConvertLineEndings(0, text);
    return text;
}

// Who hears that people type on after a result still finds that, and not their first letter.
UTF16String UI_TextEdit::GetValue() const
{
    return mPhase == kGoingOn ? GetDraft().GetKnown().text : mTextEdit->GetText();
}

FieldValue UI_TextEdit::GetFieldValue() const
{
    return {GetValue(), ShowsUnknownStateText()};
}

void UI_TextEdit::SetValue(UTF16String const& text)
{
    if (!AcceptsAnyText())
        return SetLabelText(text);
    if (GetDraft().MayRefuse() && IsSetInVain({WithLineEndings(text)}))
        return;
    if (IsEditing()) {
        UTF16String const kept = WithLineEndings(text);
        bool const isMark = IsValueUnknown() && kept == WithLineEndings(mUnknownStateText);
        bool const isThere = IsValueKnown() && kept == GetValue();
        bool const isNews = GetSetter() == SetBy::kOwner && ui::IsAnsweringPeople();
        if (isThere && (isNews || GetDraft().IsUntouched()))
            KeepValue(); // of the next record, say
        if (isThere || !GetDraft().Set({kept, isMark}, GetSetter(), ui::IsAnsweringPeople()))
            return;
    }
    ShowText(text);
}

void UI_TextEdit::SetValueUnknown()
{
    SetBy const by = GetDraft().IsUntouched() ? SetBy::kOwner : GetSetter();
    FieldValue const unknown = {WithLineEndings(mUnknownStateText), true};
    if (IsSetInVain(unknown))
        return;
    bool const isNews = !GetDraft().IsUntouched() && ui::IsAnsweringPeople();
    if (IsEditing() && !GetDraft().Set(unknown, by, isNews))
        return;
    ShowUnknown();
    if (IsEditing() && by == SetBy::kOwner)
        KeepValue();
}

void UI_TextEdit::ShowUnknown()
{
    GetDraft().Choose();
    UI_InteractiveControlView::SetValueUnknown();
    ShowText(mUnknownStateText);
    if (IsEditing())
        SelectAll(); // gives way to what people type
    if (!AcceptsAnyText())
        SetErrorState(false); // no number is wrong
}

// Whoever hears of a step or of the end corrects what people have written, who go on there, as
// after a Save command. Else it may be another text.
bool UI_TextEdit::ShowText(UTF16String const& text)
{
    UTF16String const kept = WithLineEndings(text);
    if (IsValueKnown() && kept == GetValue())
        return false;
    if (mPhase != kNotEditing || mTextEditContainer->UI_HasKeyboardFocus(false))
        mTextEdit->CorrectText(kept, mPhase == kEditing ? GetSetter() : SetBy::kAnswer);
    else
        mTextEdit->SetText(kept);
    SetValueOverride(text);
    return true;
}

void UI_TextEdit::AppendText(UTF16String const& text)
{
    UTF16String const added = WithLineEndings(text);
    auto const selection = GetSelection();
    mTextEdit->AppendText(added);
    if (!IsEditing())
        return;
    GetDraft().Amend([&](FieldValue& known) {
        known.text += added;
        known.isUnknown = known.isUnknown && IsValueUnknown();
    });
    bool const wasAtEnd = selection.first + added.size() == GetSelection().first;
    if (!wasAtEnd)
        SetSelection(selection);
}

void UI_TextEdit::ReplaceSelection(wchar_t const* text)
{
    Run([&](OS_EditText& edit) {
        edit.ReplaceSelection(text ? WithLineEndings(text).c_str() : nullptr);
    });
}

bool UI_TextEdit::ShowsUnknownStateText() const
{
    return IsValueUnknown() && GetValue() == WithLineEndings(mUnknownStateText);
}

void UI_TextEdit::SetUnknownStateText(UTF16String const& text)
{
    bool const isShown = ShowsUnknownStateText();
    mUnknownStateText = text;
    if (!isShown)
        return;
    ShowText(text);
    if (IsEditing())
        KeepValue();
}

// Look

void UI_TextEdit::SetCustomTextColor(drawbot::ColorRGBA const& color, bool whileDisabled)
{
    SetCustomThemeColor(whileDisabled ? ui::kColorFieldTextDisabled : ui::kColorFieldText, color);
    UpdateColors();
}

void UI_TextEdit::ClearCustomTextColor(bool whileDisabled)
{
    ClearCustomThemeColor(whileDisabled ? ui::kColorFieldTextDisabled : ui::kColorFieldText);
    UpdateColors();
}

void UI_TextEdit::UpdateColors(bool)
{
    using Colors = std::pair<drawbot::ColorRGBA, drawbot::ColorRGBA>; // of text and background
    auto const getColors = [&](ui::UI_Color textID, ui::UI_Color backgroundID) {
        return Colors(GetThemeColor(textID), GetThemeColor(backgroundID));
    };
    Colors const colors = mIsCustomControl ? getColors(ui::kColorCustomText, ui::kColorCustomField)
        : IsDisabled() ? getColors(ui::kColorFieldTextDisabled, ui::kColorFieldDisabled)
                       : getColors(ui::kColorFieldText, ui::kColorField);
    Colors shown = colors;
    mTextEdit->GetColors(shown.first, shown.second);
    if (colors != shown) // themes are told anew at each change of the tree
        mTextEdit->SetColors(colors.first, colors.second);
}

void UI_TextEdit::UI_DisabledStateChanged()
{
    UpdateColors();
    UI_InteractiveControlView::UI_DisabledStateChanged();
}

void UI_TextEdit::ThemeChanged()
{
    UpdateColors();
    UpdateFont();
}

void UI_TextEdit::UI_ThemeUpdated(Flags<ULong32> flags)
{
    ThemeChanged();
    UI_InteractiveControlView::UI_ThemeUpdated(flags);
}

// Font. The edit control measures in pixels, all others in the units of their view.

float UI_TextEdit::GetNativeFontSize() const
{
    UI_Node const* const window = UI_GetParentEventRecipientNode();
    if (!window || !GetTextEdit()->GetNode()->UI_ReceivesEventsFromOS())
        return GetFontSize();
    PointT<float> const scale = UI_GetSelfToSpecificParentMatrix(*this, window).GetScale();
    return GetFontSize() * (scale.x + scale.y) / 2;
}

void UI_TextEdit::SetFont(wchar_t const* name, float size, UTF16String const* style)
{
    bool const changed = mFontName != name || (style && mFontStyleName != *style);
    mFontName = name;
    if (style)
        mFontStyleName = *style;
    if (GetFontSize() != size)
        UI_InteractiveControlView::SetCustomFontSize(GetFontSizeId(), size);

    float const nativeSize = GetNativeFontSize();
    if (!changed && nativeSize == mNativeFontSize)
        return;
    mNativeFontSize = nativeSize;
    mTextEdit->SetFont(mFontName.c_str(), nativeSize, &mFontStyleName);
    LayOut(UI_GetLocalRectF(false)); // a line is as high as its font
}

void UI_TextEdit::GetFont(UTF16String& name, UTF16String& style, float& size) const
{
    name = mFontName;
    style = mFontStyleName;
    size = GetFontSize();
}

void UI_TextEdit::SetCustomFontSize(unsigned long long id, float size)
{
    UI_InteractiveControlView::SetCustomFontSize(id, size);
    UpdateFont();
}

void UI_TextEdit::SetFontSizeId(std::size_t id)
{
    UI_TextControlBase::SetFontSizeId(id);
    UpdateFont();
}

void UI_TextEdit::SetFontStyleName(UTF16String const& style)
{
    SetFont(mFontName.c_str(), GetFontSize(), &style);
}

void UI_TextEdit::UI_NodeChanged(NodeChange change)
{
    UI_InteractiveControlView::UI_NodeChanged(change);
    if (change == kNodeChangeParent || change == kNodeChangeGeometry)
        UpdateFont();
}

void UI_TextEdit::UI_SetToolTip(UTF16String const& text, Long32 width)
{
    UI_InteractiveControlView::UI_SetToolTip(text, width);
    UI_Node* const parts[] = {mTextEdit->GetNode(), mAddon.get(), mSecondary.get()};
    for (UI_Node* const part : parts)
        part->UI_SetToolTip(text, width);
}

// Accessibility

bool UI_TextEdit::Acc_GetValue(UTF16String& value) const
{
    if (GetFlags().IsSet(kEditTextFlag_Password))
        return false; // any program may ask
    value = GetLabelText();
    return true;
}

bool UI_TextEdit::Acc_GetRole(accessibility::Role& role) const
{
    UI_Node const* const parent = UI_GetParentNode();
    if (dynamic_cast<UI_TextControlBase const*>(parent)) // whose text this edits in its place
        return parent->Acc_GetRole(role);
    role = accessibility::kRoleText;
    return true;
}

bool UI_TextEdit::Acc_GetState(Flags<ULong32>& state) const
{
    bool const answer = UI_InteractiveControlView::Acc_GetState(state);
    if (GetFlags().IsSet(kEditTextFlag_Password))
        state.Set(accessibility::kAccStateProtected);
    if (GetFlags().IsSet(kEditTextFlag_ReadOnly))
        state.Set(accessibility::kAccStateReadOnly);
    return answer;
}

bool UI_TextEdit::Acc_PutValue(UTF16String const& value)
{
    if (IsDisabled() || GetFlags().IsSet(kEditTextFlag_ReadOnly))
        return false;
    TypeAtOnce([&] {
        SetValueKnown();
        UTF16String const before = GetValue();
        if (!IsEditing())
            KeepValue(); // for HasNewValue()
        SelectAll();
        ReplaceSelection(value.c_str()); // as much as people could type
        return GetValue() != before;
    });
    return true;
}

bool UI_TextEdit::Acc_GetPlatformWindow(HWND& window) const
{
    UI_Node const* const edit = GetTextEdit()->GetNode();
    window = edit->ChildSize() > 0 ? edit->ChildGetAs<ui::OS_Window>(0, false)->GetPlatformWindow()
                                   : nullptr;
    return window != nullptr;
}

} // namespace zylui::controls
