#include "zylui/controls/OS_EditText.h"

#include "ui/TypingKeeper.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylcore/text/Text.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/KeyboardFocus.h"
#include "zylui/ui/UI_NodeManager.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using ui::KeyboardCode;
using ui::UI_Node;
using zylcore::utility::HoldIfCounted;

bool FieldValue::operator==(FieldValue const& other) const
{
    if (isUnknown || other.isUnknown)
        return isUnknown == other.isUnknown;
    if (!number || !other.number)
        return text == other.text;
    return special == other.special
        && (*number == *other.number || (std::isnan(*number) && std::isnan(*other.number)));
}

OS_EditText::OS_EditText(Flags<ULong32> editFlags)
    : mEditFlags(editFlags)
{
}

void OS_EditText::ReplaceSelection(wchar_t const* text)
{
    auto const [start, end] = GetSelection();
    UTF16String const inserted = text ? text : L"";
    SetText(GetText().replace(start, end - start, inserted));
    std::size_t const caret = start + inserted.size();
    SetSelection({caret, caret});
}

OS_EditText::Difference_ OS_EditText::FindDifference_(UTF16String const& text) const
{
    UTF16String const old = GetText();
    auto const shorter = static_cast<std::ptrdiff_t>(std::min(old.size(), text.size()));
    auto const start =
        std::mismatch(old.begin(), old.begin() + shorter, text.begin()).first - old.begin();
    auto const same =
        std::mismatch(old.rbegin(), old.rbegin() + (shorter - start), text.rbegin()).first
        - old.rbegin();
    auto const first = static_cast<std::size_t>(start);
    auto const kept = static_cast<std::size_t>(start + same);
    return {first, first + old.size() - kept, text.substr(first, text.size() - kept)};
}

void OS_EditText::CorrectText_(UTF16String const& text, SetBy by)
{
    zylcore::utility::ScIncDec<int> const silent(&mReportGuard);
    UTF16String const old = GetText();
    auto const [start, end] = GetSelection();
    if (by == SetBy::kOwner && mEditFlags.IsSet(kEditTextFlag_Multiline)) {
        SetText(text);
        if (start == old.size()) // people go on behind what comes there
            SetSelection({text.size(), text.size()});
        return;
    }
    auto const difference = FindDifference_(text);
    auto const first = difference.start, oldEnd = difference.end;
    auto const newEnd = first + difference.text.size();
    if (by != SetBy::kOwner) {
        SetSelection({first, oldEnd});
        ReplaceSelection(difference.text.c_str());
    }
    if (GetText() != text)
        SetText(text); // people could not have typed it, or it is not about that

    // Places behind the change keep their distance to the end. In it they stay behind what was
    // before them, since owners put signs between digits. A selection grows with its text.
    auto const move = [&](std::size_t place) {
        if (place >= oldEnd)
            return place + text.size() - old.size();
        std::size_t moved = std::min(first, place);
        for (std::size_t i = first; i < place; ++i) {
            moved = text.find(old[i], moved);
            if (moved >= newEnd)
                return std::min(place, newEnd);
            ++moved;
        }
        return moved;
    };
    bool const isBefore = start <= first && !old.empty(); // people go on behind what fills a field
    std::size_t const newStart = isBefore ? start : move(start);
    SetSelection({newStart, start == end ? newStart : move(end)});
}

void OS_EditText::SetColors(drawbot::ColorRGBA const& text, drawbot::ColorRGBA const& background)
{
    mTextColor = text;
    mBackgroundColor = background;
}

void OS_EditText::GetColors(drawbot::ColorRGBA& text, drawbot::ColorRGBA& background) const
{
    text = mTextColor;
    background = mBackgroundColor;
}

wchar_t const* OS_EditText::GetDefaultFontName()
{
    return ui::GetFontName(0).c_str();
}

// Reports

void OS_EditText::SendTextEditAction(TextEditAction action)
{
    if (mReportGuard > 0)
        return;
    auto const keepAlive = HoldIfCounted(GetNode());
    UI_Node& text = *GetNode();
    // A host's edit may say so first, or have the keys where no node knows of them.
    bool const isToldOnly = action == kTextEditAction_Begin && !text.UI_HasKeyboardFocus(false);
    auto& typing = ui::TypingKeeper::Get();
    bool const isLook = (action == kTextEditAction_FocusLost && typing.Keep(text))
        || (action == kTextEditAction_Begin && typing.Add(text));
    if (!isLook)
        Report_(action);
    bool const isEnd = action == kTextEditAction_Enter || action == kTextEditAction_Escape;
    if (isEnd && !text.UI_HasKeyboardFocus(false)) // else the next editing has begun
        typing.Forget(text);
    ui::UI_NodeManager const* const manager = ui::UI_NodeManager::GetConst();
    if (manager && action != kTextEditAction_Changed) // who heard of it may have led people on
        manager->NotifyTextEditFocusChanged(isToldOnly || typing.HasKeys());
}

void OS_EditText::SendChangeNotification()
{
    if (mReportGuard == 0 && mDraft.MayTellSet() && GetText() == mDraft.GetKnown().text)
        mDraft.TellSet();
    SendTextEditAction(kTextEditAction_Changed);
}

void OS_EditText::Report_(TextEditAction action)
{
    if (action == kTextEditAction_Begin)
        mDraft.Begin({GetText()});
    if (action == kTextEditAction_Changed) {
        ++mReports;
        mDraft.Type();
    }
    mChangeCallbacks.Call(action, this);
}

void OS_EditText::TakeBack_()
{
    zylcore::utility::ScAtEnd const done([this] { mIsTakingBack = false; });
    mIsTakingBack = true;
    if (!RestoreText_())
        return;
    zylcore::config::ErrorManager::Get().Run([this] { SendChangeNotification(); });
    RestoreText_(); // though the owner corrects what he heard
}

bool OS_EditText::RestoreText_()
{
    UTF16String const before = mDraft.GetFallback().text;
    if (GetText() == before)
        return false;
    SetText(before); // which people can take back
    if (mEditFlags.IsClear(kEditTextFlag_Multiline)) // in notes people go on where they were
        SelectAll();
    return true;
}

void OS_EditText::CommitChangeTransaction(UI_Node::CommitChangeReason reason)
{
    if (reason == UI_Node::kCommitChangeReason_Commit) {
        if (mFinishesOnEnter)
            SendTextEditAction(kTextEditAction_Enter);
        else
            mDraft.Accept({GetText()});
    } else if (reason == UI_Node::kCommitChangeReason_Cancel) {
        TakeBack_();
        SendTextEditAction(kTextEditAction_Escape);
    }
}

// Keys

bool OS_EditText::DoKeyboardEvent(UI_Node* node, UI_Node*, ui::KeyboardEvent const& event)
{
    static constexpr struct {
        KeyboardCode key;
        unsigned char modifiers;
        void (*perform)(OS_EditText& edit);
    } commands[] = {
        {ui::kKeyCodeEnter, 0, [](OS_EditText& edit) { edit.DoReturn_(); }},
        {ui::kKeyCodeNumEnter, 0,
            [](OS_EditText& edit) { edit.EndByKey_(UI_Node::kCommitChangeReason_Commit); }},
        {ui::kKeyCodeEsc, 0,
            [](OS_EditText& edit) { edit.EndByKey_(UI_Node::kCommitChangeReason_Cancel); }},
        {ui::kKeyCodeDel, 0,
            [](OS_EditText& edit) { edit.Run_([](auto& self) { self.DeleteBeside_(true); }); }},
        {ui::kKeyCodeBackspace, 0,
            [](OS_EditText& edit) { edit.Run_([](auto& self) { self.DeleteBeside_(false); }); }},
        {ui::kKeyCodeTab, 0, [](OS_EditText& edit) { edit.DoTab_(); }},
        {KeyboardCode::CreateFromKeyboardChar(L'A', false), ui::kModKeyControl,
            [](OS_EditText& edit) { edit.SelectAll(); }},
        {KeyboardCode::CreateFromKeyboardChar(L'C', false), ui::kModKeyControl,
            [](OS_EditText& edit) { edit.Copy(); }},
        {KeyboardCode::CreateFromKeyboardChar(L'X', false), ui::kModKeyControl,
            [](OS_EditText& edit) { edit.ChangeBy_(&OS_EditText::Cut); }},
        {KeyboardCode::CreateFromKeyboardChar(L'V', false), ui::kModKeyControl,
            [](OS_EditText& edit) { edit.ChangeBy_(&OS_EditText::Paste); }},
        {KeyboardCode::CreateFromKeyboardChar(L'Z', false), ui::kModKeyControl,
            [](OS_EditText& edit) { edit.ChangeBy_(&OS_EditText::Undo); }},
        {KeyboardCode::CreateFromKeyboardChar(L'Z', false), ui::kModKeyControl | ui::kModKeyShift,
            [](OS_EditText& edit) { edit.ChangeBy_(&OS_EditText::Redo); }},
    };

    if (!event.IsActionKeyDown() && !event.IsActionKeyChar())
        return false;
    for (auto const& command : commands) {
        if (!event.CompareShortcut(command.key, Flags<unsigned char>(command.modifiers)))
            continue;
        if (command.key == ui::kKeyCodeTab && mEditFlags.IsClear(kEditTextFlag_AcceptsTab)
            && mEditFlags.IsSet(kEditTextFlag_TabToParent))
            return false;
        auto const keepAlive = HoldIfCounted(node);
        if (event.IsActionKeyDown())
            command.perform(*this);
        return true; // also the character that follows the key
    }
    return false;
}

void OS_EditText::Run_(Command_ const& command)
{
    if (ReportsChanges_())
        return command(*this);
    auto const keepAlive = HoldIfCounted(GetNode());
    UTF16String const before = GetText();
    unsigned const reports = mReports;
    command(*this);
    if (mReports == reports && GetText() != before)
        SendChangeNotification();
}

void OS_EditText::ChangeBy_(void (OS_EditText::*command)())
{
    UTF16String const before = GetText();
    unsigned const reports = mReports;
    (this->*command)();
    // Whoever heard of it may have ended the edit, or set a text that nobody typed.
    if (GetText() == before || !GetNode()->UI_HasKeyboardFocus(false))
        return;
    if (mReports == reports)
        SendChangeNotification();
    else
        mChangeCallbacks.Call(kTextEditAction_Changed, this);
}

// A line ending goes as a whole.
void OS_EditText::DeleteBeside_(bool forward)
{
    if (IsReadOnly_())
        return;
    auto [start, end] = GetSelection();
    if (start == end) {
        UTF16String const text = GetText();
        UTF16String const ending = zylcore::utility::GetLineEnding(0);
        std::size_t const size = ending.size();
        if (forward && end < text.size())
            end += text.compare(end, size, ending) == 0 ? size : 1;
        else if (!forward && start > 0)
            start -= start >= size && text.compare(start - size, size, ending) == 0 ? size : 1;
        SetSelection({start, end});
    }
    if (start != end)
        Delete();
}

void OS_EditText::DoReturn_()
{
    if (mEditFlags.IsClear(kEditTextFlag_Multiline))
        EndByKey_(UI_Node::kCommitChangeReason_Commit);
    else if (!IsReadOnly_())
        Run_([](OS_EditText& edit) {
            edit.ReplaceSelection(zylcore::utility::GetLineEnding(0).c_str());
        });
}

void OS_EditText::DoTab_()
{
    UI_Node* const node = GetNode();
    if (mEditFlags.IsClear(kEditTextFlag_AcceptsTab)) {
        if (node->UI_GetParentContainer())
            ui::UI_AdvanceFocus(
                /*forward=*/true, node->UI_GetIndex(), node->UI_GetParentContainer());
    } else if (!IsReadOnly_()) {
        Run_([](OS_EditText& edit) { edit.ReplaceSelection(L"\t"); });
    }
}

void OS_EditText::EndByKey_(UI_Node::CommitChangeReason reason)
{
    if (GetNode()->UI_GetParentNode())
        CommitChangeTransaction(reason);
}

} // namespace zylui::controls
