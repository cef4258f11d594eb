#pragma once

#include "support/FieldTest.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

// Popups that are worked as people do it, with what their owner hears: "begin", "changed 2" with
// the value, "continue", "finish" and "cancel".
class PopupTest : public FieldTest {
protected:
    template <class Popup = UI_Popup, class... Arguments>
    boost::intrusive_ptr<Popup> ShowPopup(Arguments&&... arguments)
    {
        auto const popup =
            Show(new Popup(std::forward<Arguments>(arguments)...), RectT<float>(100, 50, 120, 22));
        popup->SetWantsKeyboardFocus(true);
        popup->SetItems({L"Apple", L"Banana", L"Cherry"});
        popup->SetValue(0);
        Follow(*popup);
        return popup;
    }
    void Follow(UI_Popup& popup)
    {
        popup.NotifyWhenChangedInteractively(
            Callback([this](UI_InteractiveControlChangedMessage* message) {
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                heard.push_back(names[message->GetChangeMessage()]);
            }));
        popup.NotifyWhenChanged(
            Callback([&] { heard.push_back("changed " + std::to_string(popup.GetValue())); }));
    }

    // The part of an editable popup that opens the menu
    static PointT<float> GetArrowOf(UI_Popup const& popup)
    {
        return UI_Popup::GetPopupRectPair(popup.UI_GetLocalRectF(false), popup.GetArrowWidth())
            .second.GetCenter();
    }

    // A dark panel in a light program. Its theme stays registered for the next test.
    boost::intrusive_ptr<ui::Theme> DarkenPanel()
    {
        auto const name = zylcore::utility::ImmutableString::CreateStatic("dark panel");
        auto const theme = ui::Theme::Get().Clone();
        theme->SetColor(ui::kColorText, {1, 1, 1, 1}); // texts, which decide on the icons
        ui::Theme::RegisterTheme(name, theme);
        content->SetThemeName(name, /*updateChildren=*/true);
        return ui::Theme::GetTheme(name);
    }

    void WaitUntilPopupsReopen() { desk.Advance(200); }

    using Heard = std::vector<std::string>;
};

} // namespace zylui::controls
