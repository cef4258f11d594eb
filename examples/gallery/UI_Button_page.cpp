#include "Gallery.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_ButtonGroup.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"

namespace gallery {

using namespace zylui::controls;

namespace {

// A single "&" stands before the letter that presses the button.
UI_TextButton& PlaceButton(zylui::ui::UI_Container& parent, float x, float y, wchar_t const* label)
{
    auto& button = Place<UI_TextButton>(parent, {x, y, 100, 24});
    zylui::UTF16String text;
    button.UI_ProcessStringAndSetMnemonic(label, text);
    button.SetText(text);
    button.SetWantsKeyboardFocus(true);
    return button;
}

} // namespace

void FillButtonPage(zylui::ui::UI_SubView& page)
{
    PlaceCaption(page, 16, L"States");
    PlaceButton(page, 24, 50, L"&Normal");
    PlaceButton(page, 134, 50, L"&Default").SetDefaultAppearance(true);
    PlaceButton(page, 244, 50, L"Disabled").SetDisabled(true);
    auto& toggle = PlaceButton(page, 354, 50, L"Stays do&wn");
    toggle.SetSpringLoaded(false);
    toggle.SetValue(kButtonOn);

    PlaceCaption(page, 100, L"Press and hold");
    auto& count = Place<UI_StaticText>(page, {134, 137, 200, 16});
    count.SetValue(L"Not pressed yet");
    PlaceButton(page, 24, 134, L"&Count")
        .NotifyWhenChangedInteractively(MakeMessageHandler<UI_InteractiveControlChangedMessage>(
            [&count, times = std::make_shared<int>()](auto* message) {
                if (message->GetChangeMessage() == message->kContinueChange)
                    count.SetValue(L"Counted to " + std::to_wstring(++*times));
            }));

    PlaceCaption(page, 184, L"Another name with Shift");
    auto& save = PlaceButton(page, 24, 218, L"Save");
    save.InsertModifiedName(zylui::Flags<unsigned char>(), L"Save");
    save.InsertModifiedName(zylui::Flags<unsigned char>(zylui::ui::kModKeyShift), L"Save all");

    PlaceCaption(page, 268, L"A strip of buttons");
    float x = 24;
    for (wchar_t const* text : {L"Cut", L"Copy", L"Paste"}) {
        auto& group = Place<UI_ButtonGroup>(page, {x, 302, 64, 24}, 64.f, 24.f);
        auto& button = Place<UI_TextButton>(group, {});
        button.SetText(text);
        x += 63;
    }
}

} // namespace gallery
