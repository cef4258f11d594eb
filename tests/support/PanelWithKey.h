#pragma once

#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/UI_SubView.h"

#include <functional>
#include <utility>

namespace zylui::ui {

// A panel in which its owner has a shortcut, such as Page Down for the next record
class PanelWithKey : public UI_SubView {
public:
    explicit PanelWithKey(std::function<void()> answer = {}, KeyboardCode key = kKeyCodePageDown)
        : act(std::move(answer))
        , mKey(key)
    {
    }

    std::function<void()> act;

private:
    bool UI_DoKeyboardEvent(UI_Node*, KeyboardEvent const& event) override
    {
        bool const isMeant =
            event.IsActionKeyDown() && event.CompareShortcut(mKey, Flags<unsigned char>());
        if (isMeant)
            act();
        return isMeant;
    }

    KeyboardCode const mKey;
};

} // namespace zylui::ui
