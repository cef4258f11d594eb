#pragma once

#include "zylui/numbers/UI_HotTextNumberT.h"
#include "zylui/resources/ResourceManager.h"

namespace zylui::controls {

// In an editor that has just opened over a hot text: people go on with the text that they began, or
// see the present value. In place of an unknown one there is the last, only to look at, unless the
// host wants none.
inline void StartTyping(
    UI_NumberEdit& edit, UTF16String const& initialText, UTF16String const& lastValue)
{
    constexpr int kTextCursor = 1;

    if (!edit.UI_HasKeyboardFocus(false)) // a listener has ended it
        return;
    auto const keepAlive = zylcore::utility::HoldIfCounted(&edit);
    if (initialText != kNoInitialText) {
        edit.BeginInteractiveChangeWithText(initialText);
        std::size_t const end = edit.GetLabelText().size();
        edit.SetSelection({end, end});
    } else {
        if (edit.IsValueUnknown())
            edit.SetUnknownStateText(
                UI_HotTextNumberT<UI_NumberEdit>::ShowBlankFieldOnValueUnknown() ? UTF16String()
                                                                                 : lastValue);
        edit.SelectAll();
    }
    ui::UI_NodeManager::GetConst()->GetResourceManager()->DisplayCursor(kTextCursor);
}

} // namespace zylui::controls
