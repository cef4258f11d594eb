/*
 * Shows text buttons that spring back, that stay down, that repeat while held and that change
 * their name with a key, and then a group of joined buttons. The helper takes the letter for the
 * keyboard out of a label before the button gets its text.
 */
#include "Gallery.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_ButtonGroup.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"

namespace gallery {

using namespace zylui::controls;

namespace {

// A single "&" stands before the letter that presses the button.
UI_TextButton& AddButton(Rows& rows, wchar_t const* label)
{
    auto& button = rows.Add<UI_TextButton>({90, 24});
    // Receives the label without its marker, so "&Loop" is shown as "Loop".
    zylui::UTF16String text;
    button.UI_ProcessStringAndSetMnemonic(label, text);
    button.SetText(text);
    return button;
}

} // namespace

void FillButtonPage(zylui::ui::UI_SubView& page)
{
    Rows rows(page);
    rows.StartGroup(L"States");
    rows.StartRow(L"Comes up again");
    AddButton(rows, L"&Normal");
    AddButton(rows, L"&Default").SetDefaultAppearance(true);
    AddButton(rows, L"Disabled").SetDisabled(true);
    rows.StartRow(L"Stays down");
    for (ButtonValue const value : {kButtonOff, kButtonOn}) {
        auto& toggle = AddButton(rows, value == kButtonOn ? L"Sna&p" : L"&Loop");
        toggle.SetSpringLoaded(false);
        toggle.SetValue(value);
    }

    rows.StartGroup(L"While it is held");
    rows.StartRow(L"Presses again");
    auto& button = AddButton(rows, L"&Count");
    auto& count = rows.Add<UI_StaticText>({200, 16});
    count.SetValue(L"Not pressed yet");
    button.NotifyWhenChangedInteractively(Callback(
        [&count, times = std::make_shared<int>()](UI_InteractiveControlChangedMessage* message) {
            if (message->GetChangeMessage() == message->kContinueChange)
                count.SetValue(L"Counted to " + std::to_wstring(++*times));
        }));
    rows.StartRow(L"Renamed by Shift");
    // Empty flags stand for no key held, so both names are given and the plain one can return.
    auto& save = AddButton(rows, L"Save");
    save.InsertModifiedName(zylui::Flags<unsigned char>(), L"Save");
    save.InsertModifiedName(zylui::Flags<unsigned char>(zylui::ui::kModKeyShift), L"Save all");

    rows.StartGroup(L"Side by side");
    rows.StartRow(L"A group");
    auto& group = rows.Add<UI_ButtonGroup>({214, 22}, 72.f, 22.f);
    for (wchar_t const* text : {L"Cut", L"Copy", L"Paste"}) {
        Place<UI_TextButton>(group, {}).SetText(text);
    }
}

} // namespace gallery
