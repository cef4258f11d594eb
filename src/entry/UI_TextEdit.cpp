#include "zylui/entry/UI_TextEdit.h"

#include "ui/AnsweringPeople.h"
#include "ui/CustomSetting.h"
#include "zylcore/text/Text.h"
#include "zylui/controls/OS_EditText_WIN.h"
#include "zylui/controls/UI_HotText.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/themes/DefaultTheme.h"

#include <algorithm>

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

UTF16String UI_TextEdit::WithLineEndings_(UTF16String text) const
{
    if (IsMultiline())
        zylcore::utility::ConvertLineEndings(0, text);
    return text;
}

// Who hears that people type on after a result still finds that, and not their first letter.
UTF16String UI_TextEdit::GetValue() const
{
    return mPhase == kGoingOn_ ? GetDraft_().GetKnown().text : mTextEdit->GetText();
}

FieldValue UI_TextEdit::GetFieldValue_() const
{
    return {GetValue(), ShowsUnknownStateText_()};
}

void UI_TextEdit::SetValue(UTF16String const& text)
{
    if (!AcceptsAnyText_())
        return SetLabelText(text);
    if (IsSetByPeople_()) {
        UTF16String const before = GetValue();
        SelectAll();
        ReplaceSelection(text.c_str()); // as much as people could type
        if (GetValue() != before)
            SetValueOverride(text);
        return;
    }
    if (GetDraft_().MayRefuse() && IsSetInVain_({WithLineEndings_(text)}))
        return;
    if (IsEditing()) {
        UTF16String const kept = WithLineEndings_(text);
        bool const isMark = IsValueUnknown() && kept == WithLineEndings_(mUnknownStateText);
        bool const isThere = IsValueKnown() && kept == GetValue();
        bool const isNews = GetSetter_() == SetBy::kOwner && ui::IsAnsweringPeople();
        if (isThere && (isNews || GetDraft_().IsUntouched()))
            KeepValue_(); // of the next record, say
        if (isThere || !GetDraft_().Set({kept, isMark}, GetSetter_(), ui::IsAnsweringPeople()))
            return;
    }
    ShowText_(text);
}

void UI_TextEdit::SetValueUnknown()
{
    SetBy const by = GetDraft_().IsUntouched() ? SetBy::kOwner : GetSetter_();
    FieldValue const unknown = {WithLineEndings_(mUnknownStateText), true};
    if (IsSetInVain_(unknown))
        return;
    bool const isNews = !GetDraft_().IsUntouched() && ui::IsAnsweringPeople();
    if (IsEditing() && !GetDraft_().Set(unknown, by, isNews))
        return;
    ShowUnknown_();
    if (IsEditing() && by == SetBy::kOwner)
        KeepValue_();
}

void UI_TextEdit::ShowUnknown_()
{
    GetDraft_().Choose();
    ShowText_(mUnknownStateText);
    UI_InteractiveControlView::SetValueUnknown(); // for which a subclass may have another text
    if (IsEditing())
        SelectAll(); // gives way to what people type
    if (!AcceptsAnyText_())
        SetErrorState(false); // no number is wrong
}

// Whoever hears of a step or of the end corrects what people have written, who go on there, as
// after a Save command. Else it may be another text.
bool UI_TextEdit::ShowText_(UTF16String const& text)
{
    UTF16String const kept = WithLineEndings_(text);
    if (IsValueKnown() && kept == GetValue())
        return false;
    if (mPhase != kNotEditing_ || mTextEditContainer->UI_HasKeyboardFocus(false))
        mTextEdit->CorrectText_(kept, mPhase == kEditing_ ? GetSetter_() : SetBy::kAnswer);
    else
        mTextEdit->SetText(kept);
    SetValueOverride(text);
    return true;
}

void UI_TextEdit::AppendText(UTF16String const& text)
{
    UTF16String const added = WithLineEndings_(text);
    auto const selection = GetSelection();
    mTextEdit->AppendText(added);
    if (!IsEditing())
        return;
    GetDraft_().Amend([&](FieldValue& known) {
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
        edit.ReplaceSelection(text ? WithLineEndings_(text).c_str() : nullptr);
    });
}

bool UI_TextEdit::ShowsUnknownStateText_() const
{
    return IsValueUnknown() && GetValue() == WithLineEndings_(mUnknownStateText);
}

void UI_TextEdit::SetUnknownStateText(UTF16String const& text)
{
    bool const isShown = ShowsUnknownStateText_();
    mUnknownStateText = text;
    if (!isShown)
        return;
    ShowText_(text);
    if (IsEditing())
        KeepValue_();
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

float UI_TextEdit::GetNativeFontSize_() const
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

    float const nativeSize = GetNativeFontSize_();
    if (!changed && nativeSize == mNativeFontSize)
        return;
    mNativeFontSize = nativeSize;
    mTextEdit->SetFont(mFontName.c_str(), nativeSize, &mFontStyleName);
    UI_SizeChanged(UI_GetLocalRectF(false)); // a line is as high as its font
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

// In a control with several fields each has a label. A sign beside one, such as that of degrees, is
// no name.
bool UI_TextEdit::Acc_GetName(UTF16String& name) const
{
    name.clear();
    bool const isPart = dynamic_cast<UI_InteractiveControlView const*>(UI_GetParentNode());
    auto const isLetter = [](wchar_t unit) {
        return unit > 0xFF || (unit >= L'A' && unit <= L'Z') || (unit >= L'a' && unit <= L'z');
    };
    bool const isNamed = isPart
        && accessibility::FindNameInLabels(const_cast<UI_TextEdit&>(*this), name)
        && std::any_of(name.begin(), name.end(), isLetter);
    return isNamed || UI_InteractiveControlView::Acc_GetName(name);
}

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
    bool const isInPlace =
        dynamic_cast<UI_HotText const*>(parent) || dynamic_cast<UI_Popup const*>(parent);
    if (isInPlace) // of whose text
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
    TypeAtOnce_([&] {
        SetValueKnown();
        UTF16String const before = GetValue();
        if (!IsEditing())
            KeepValue_(); // for HasNewValue()
        SetByPeople_([&] { SetLabelText(value); });
        return GetValue() != before;
    });
    return true;
}

bool UI_TextEdit::Acc_GetPlatformWindow(HWND& window) const
{
    UI_Node const* const edit = GetTextEdit()->GetNode();
    auto const* const item =
        edit->ChildSize() > 0 ? edit->ChildGetAs<ui::OS_Window>(0, /*plain=*/true) : nullptr;
    window = item ? item->GetPlatformWindow() : nullptr;
    return window != nullptr;
}

} // namespace zylui::controls
