#include "TypingKeeper.h"

#include "FocusKeeper.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylcore/threads/Threads.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/sliders/UI_ScrollBar.h"

#include <algorithm>
#include <utility>

namespace zylui::ui {

using controls::UI_TextEdit;
using zylcore::utility::HoldIfCounted;

UI_Node& GetWholeControl(UI_Node& part)
{
    auto* const field = FindParentNodeOfType<UI_TextEdit>(&part, /*allowNull=*/true);
    UI_Node* whole = field ? field : &part;
    while (dynamic_cast<controls::UI_ControlView*>(whole->UI_GetParentNode()))
        whole = whole->UI_GetParentNode();
    return *whole;
}

TypingKeeper& TypingKeeper::Get()
{
    static auto& keeper = *new TypingKeeper;
    return keeper;
}

// The editing

bool TypingKeeper::Has(UI_Node const& text) const
{
    return std::any_of(
        mTexts.begin(), mTexts.end(), [&](auto const& edited) { return edited.Get() == &text; });
}

bool TypingKeeper::HasKeys() const
{
    return std::any_of(mTexts.begin(), mTexts.end(),
        [](auto const& edited) { return edited && edited->UI_HasKeyboardFocus(false); });
}

bool TypingKeeper::Add(UI_Node& text)
{
    if (Has(text))
        return true;
    mTexts.emplace_back(&text);
    return false;
}

bool TypingKeeper::Keep(UI_Node const& text)
{
    if (!FocusKeeper::Get().ReturnsTo(text))
        Forget(text);
    return Has(text);
}

void TypingKeeper::Forget(UI_Node const& text)
{
    auto const isText = [&](auto const& edited) { return edited.Get() == &text; };
    mTexts.erase(std::remove_if(mTexts.begin(), mTexts.end(), isText), mTexts.end());
}

namespace {

// By its owner, not only as long as a message is open over it
bool IsTakenAway(UI_Node const& text)
{
    if (text.UI_HasKeyboardFocus(false))
        return false; // the keys are looked after first
    UI_Node const* node = &text;
    while (node && !node->UI_IsHidden() && !node->UI_GetSelfDisabled())
        node = node->UI_GetParentNode();
    return node != nullptr;
}

} // namespace

void TypingKeeper::End(UI_Node const* around)
{
    EndIf([&](UI_Node& text) {
        return Concerns(&text, around, /*includeDescendants=*/around != nullptr)
            || !(text.UI_HasKeyboardFocus(false) || FocusKeeper::Get().ReturnsTo(text));
    });
}

void TypingKeeper::EndTakenAway()
{
    EndIf(IsTakenAway);
}

// ReportFocusLost_() tells the owner, who may change the list and send people back. He hears of
// each text once.
template <class IsOver> void TypingKeeper::EndIf(IsOver const& isOver)
{
    for (auto const& edited : std::vector(mTexts)) {
        auto const text = HoldIfCounted(edited.Get());
        if (!text || !Has(*text) || !isOver(*text))
            continue;
        Forget(*text);
        UI_TextEdit* const field =
            FindParentNodeOfType<UI_TextEdit>(text.get(), /*allowNull=*/true);
        auto* const edit =
            field ? field->GetTextEdit() : dynamic_cast<controls::OS_EditText*>(text.get());
        if (edit)
            edit->ReportFocusLost_();
    }
}

// Results before the end

namespace {

UI_TextEdit* FindField(UI_Node* text) // or null
{
    return text ? FindParentNodeOfType<UI_TextEdit>(text, /*allowNull=*/true) : nullptr;
}

UI_TextEdit* FindChanging(UI_Node* text) // or null
{
    UI_TextEdit* const field = FindField(text);
    return field && field->IsChangeOpen_() ? field : nullptr;
}

UI_TextEdit* FindTyped(UI_Node* text) // or null where people only look
{
    UI_TextEdit* const field = FindChanging(text);
    return field && (field->HasTyped_() || field->HasNewValue_()) ? field : nullptr;
}

void TellSoFar(UI_TextEdit& field) // whose owner may fail
{
    zylcore::config::ErrorManager::Get().Run([&] { field.TellResultSoFar_(); });
}

} // namespace

// Controls around the field show the same value in other ways, and a scroll bar chooses nothing. A
// popup belongs to the control that has opened it. Who comes to another window also ends a change
// in which nothing is typed yet, but people are still at what they type when a dialog comes up.
std::vector<UI_TextEdit*> TypingKeeper::FindTypedBeside(UI_Node& chosen) const
{
    std::vector<UI_TextEdit*> fields;
    auto const isScrollBar = [](UI_Node const* node) {
        return dynamic_cast<controls::UI_ScrollBar const*>(node) != nullptr;
    };
    auto const* const window = dynamic_cast<OS_Window const*>(chosen.UI_GetRootNode());
    if (isScrollBar(&chosen) || isScrollBar(chosen.UI_GetParentNode())
        || (window && window->GetOwner()))
        return fields;
    auto const& dialogs = FocusKeeper::Get().GetModalWindows();
    bool const isDialog = window
        && std::any_of(dialogs.begin(), dialogs.end(),
            [=](auto const& dialog) { return dialog.window == window; });
    for (auto const& text : mTexts) {
        UI_TextEdit* const field =
            window == &chosen ? FindChanging(text.Get()) : FindTyped(text.Get());
        if (field && !field->UI_IsChildOf(chosen)
            && !(isDialog && field->UI_GetRootNode() != window)
            && !Concerns(&chosen, &GetWholeControl(*field), /*includeDescendants=*/true))
            fields.push_back(field);
    }
    return fields;
}

bool TypingKeeper::TellBefore(UI_Node& chosen)
{
    auto const keepAlive = HoldIfCounted(&chosen);
    auto const found = FindTypedBeside(chosen);
    if (found.empty())
        return true;
    bool const wasOfUse = MayHaveFocus(chosen); // else the program turns it
    std::vector<boost::intrusive_ptr<UI_TextEdit>> const fields(found.begin(), found.end());
    for (auto const& field : fields)
        TellSoFar(*field);
    return !wasOfUse || MayHaveFocus(chosen);
}

void TypingKeeper::HandleUndo(UI_Node& text)
{
    UI_TextEdit* const field = FindField(&text);
    if (field && field->GetDraft_().GetKnown().isUnknown && field->GetTextEdit()->GetText().empty())
        field->GetDraft_().Withdraw();
}

void TypingKeeper::TellBeforeOthers(UI_Node const* dropTarget)
{
    for (auto const& text : std::vector(mTexts)) {
        UI_TextEdit* const field = FindTyped(text.Get());
        if (field && !Concerns(dropTarget, field, /*includeDescendants=*/true))
            TellSoFar(*field);
    }
}

void TypingKeeper::TellIn(UI_Node const& node)
{
    if (!node.UI_IsHidden() && !node.UI_GetSelfDisabled())
        return; // only waits for a dialog, say
    for (auto const& text : std::vector(mTexts)) {
        bool const isIn = Concerns(text.Get(), &node, /*includeDescendants=*/true);
        UI_TextEdit* const field = isIn ? FindTyped(text.Get()) : nullptr;
        if (field && field->GetSetter_() != controls::SetBy::kAnswer) // else he answers to a letter
            TellSoFar(*field);
    }
}

// Who is sent back

namespace {

// Whether people typed in the node. A control of which that is a part, such as a slider with a
// field, stands for it, and a list in which it lies does not: there is more than controls between.
bool StandsFor(UI_Node const& node, UI_Node const* caret, UI_Node const* control)
{
    if (control && node.UI_IsChildOf(*control))
        return Concerns(caret, &node, /*includeDescendants=*/true);
    while (control && control != &node)
        control = dynamic_cast<controls::UI_ControlView const*>(control->UI_GetParentNode());
    return control != nullptr;
}

} // namespace

bool TypingKeeper::IsEnding(UI_Node const* caret) const
{
    return mEnding.count(caret) > 0;
}

bool TypingKeeper::IsTellingEndIn(UI_Node const& node) const
{
    Left const* const last = FindLastIn(node);
    return last && IsEnding(last->caret.Get());
}

void TypingKeeper::TellEnd(Left const& left, std::function<void()> const& tell)
{
    auto const isOutdated = [&](Left const& other) {
        return !other.control || other.caret.Get() == left.caret.Get();
    };
    mLeft.erase(std::remove_if(mLeft.begin(), mLeft.end(), isOutdated), mLeft.end());
    mLeft.push_back(left);
    UI_Node const* const caret = left.caret.Get();
    mEnding[caret] = nullptr;
    zylcore::utility::ScAtEnd const told([=] {
        auto const ended = mEnding.extract(caret);
        if (ended && ended.mapped())
            zylcore::threads::AsyncCallFromMainThread(ended.mapped());
    });
    tell();
}

void TypingKeeper::SendBackLater(UI_Node const& node, std::function<void()> const& sendBack)
{
    Left const* const last = FindLastIn(node);
    mSendingBack.push_back([=, caret = last ? last->caret.Get() : nullptr] {
        auto const ending = mEnding.find(caret);
        if (ending == mEnding.end())
            sendBack();
        else
            ending->second = sendBack;
    });
    zylcore::threads::AsyncCallFromMainThread([this] { SendBackNow(); });
}

void TypingKeeper::SendBackNow()
{
    for (auto const& sendBack : std::exchange(mSendingBack, {}))
        zylcore::config::ErrorManager::Get().Run(sendBack);
}

void TypingKeeper::HandlePress(UI_Node& window)
{
    UI_Node* const leaf = FocusKeeper::Get().GetPlace().leaf;
    bool const typesOn = IsEnding(leaf) && leaf->UI_GetRootNode() == window.UI_GetRootNode();
    if (typesOn) // such as while a message is open that the owner shows as he hears of the end
        mEnding.erase(leaf);
    auto const isOver = [&](Left const& left) {
        UI_Node* const control = left.control.Get();
        return !control
            || (control->UI_GetRootNode() == window.UI_GetRootNode()
                && !IsEnding(left.caret.Get()));
    };
    mLeft.erase(std::remove_if(mLeft.begin(), mLeft.end(), isOver), mLeft.end());
    if (typesOn)
        FindParentNodeOfType<UI_TextEdit>(leaf, /*allowNull=*/false)->TypeOn_();
}

TypingKeeper::Left const* TypingKeeper::FindLeft(UI_Node const* caret) const
{
    auto const found = std::find_if(mLeft.begin(), mLeft.end(),
        [=](Left const& left) { return caret && left.caret.Get() == caret; });
    return found == mLeft.end() ? nullptr : &*found;
}

bool TypingKeeper::SendBack(UI_Node const& node)
{
    UI_Node* const leaf = FocusKeeper::Get().GetPlace().leaf;
    UI_TextEdit const* const field = UI_Node::UI_TextEditControlHasFocus() && !IsEnding(leaf)
        ? FindParentNodeOfType<UI_TextEdit>(leaf, /*allowNull=*/true)
        : nullptr;
    if (field && StandsFor(node, leaf, field))
        return true;
    Left const* const last = FindLastIn(node);
    if (last)
        GoOn(*last);
    return last;
}

void TypingKeeper::TakeBackIn(UI_Node const& node)
{
    Left const* const last = FindLastIn(node);
    if (UI_TextEdit* const field = last ? FindField(last->caret.Get()) : nullptr)
        field->TakeBackResult_();
}

void TypingKeeper::RefuseIn(UI_Node const& node)
{
    for (auto const& text : std::vector(mTexts)) {
        UI_TextEdit* const field = FindField(text.Get());
        if (field && StandsFor(node, text.Get(), field))
            field->RefuseResult_();
    }
}

bool TypingKeeper::IsInterrupted(UI_Node const& node) const
{
    Left const* const last = FindLastIn(node);
    return last && !last->hasAsked;
}

TypingKeeper::Left const* TypingKeeper::FindLastIn(UI_Node const& node) const
{
    auto const last = std::find_if(mLeft.rbegin(), mLeft.rend(),
        [&](Left const& left) { return StandsFor(node, left.caret.Get(), left.control.Get()); });
    return last == mLeft.rend() ? nullptr : &*last;
}

UI_Node* TypingKeeper::FindControl(UI_Node* caret) const
{
    Left const* const left = FindLeft(caret);
    return left ? left->control.Get() : caret;
}

// Who ends the typing in a text that is at its end, such as to save each result, brings nobody
// back.
bool TypingKeeper::SendBackToCaret(UI_Node& caret)
{
    if (IsEnding(&caret)) {
        Add(*FindParentNodeOfType<controls::OS_EditText>(&caret, false)->GetNode());
        return false;
    }
    Left const* const left = FindLeft(&caret);
    if (left)
        GoOn(*left);
    return left;
}

void TypingKeeper::GoOn(Left const& left)
{
    auto const control = HoldIfCounted(left.control.Get());
    auto const goOn = left.goOn; // the list changes
    if (!control)
        return;
    if (MayHaveFocus(*control))
        goOn();
    else
        FocusKeeper::Get().ReturnTo(*control);
}

void TypingKeeper::RememberClosed(
    UI_Node const& field, UI_Node& control, std::function<void()> const& open)
{
    for (Left& left : mLeft) {
        if (Concerns(left.caret.Get(), &field, /*includeDescendants=*/true))
            left = {left.caret, &control, open, left.hasAsked};
    }
    FocusKeeper::Get().HandleClosed(field, control);
}

} // namespace zylui::ui
