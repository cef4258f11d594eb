/*
 * Checks how popup windows and tool dialogs stack, take the keyboard focus and hand it back, and
 * what becomes of their native windows. The focus tests open a window over a focused field,
 * activate it and close it again, then ask whether the field has the focus once more. They do so
 * for top level windows and for children of a foreign native window, as plug-ins have them.
 */
#include "support/NodeTest.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/OS_Dialog.h"
#include "zylui/ui/OS_PopupViewContainer.h"
#include "zylui/ui/OS_PopupWindow.h"

namespace zylui::ui {

using OS_PopupWindowTest = NodeTest;

TEST_F(OS_PopupWindowTest, ComesToTheFrontWithoutActivation)
{
    TestWindow main({0, 0, 400, 300});
    main.UI_Show(true);
    main.UI_Activate();
    OS_PopupWindow first(manager.GetOSDrawSupplier());
    OS_PopupWindow second(manager.GetOSDrawSupplier());
    // Both lie on the same spot, so the window found at (60, 60) is the one in front.
    for (OS_PopupWindow* const popup : {&first, &second}) {
        popup->UI_SetGlobalStructureRect({50, 50, 100, 100});
        popup->UI_Show(true);
    }
    EXPECT_EQ(WindowFromPoint({60, 60}), second.GetPlatformWindow());
    // Hiding and showing again has to raise the first popup above the second, and neither that nor
    // the click may take the activation from the main window.
    first.UI_Show(false);
    first.UI_Show(true);
    EXPECT_EQ(WindowFromPoint({60, 60}), first.GetPlatformWindow());
    desk.Click({60, 60});
    EXPECT_EQ(GetActiveWindow(), main.GetPlatformWindow());
}

// Such as a plug-in's, around which the system only knows the window of its host
TEST_F(OS_PopupWindowTest, LeadsPeopleBackToThePanelThatItOpenedFor)
{
    HWND const around = CreateWindowExW(0, L"EDIT", L"", WS_POPUP | WS_VISIBLE, 500, 0, 400, 300,
        nullptr, nullptr, nullptr, nullptr);
    OS_Window panel;
    panel.UI_CreateWindow(L"", around, {0, 0, 400, 200}, WS_CHILD | WS_VISIBLE, 0);
    auto const field = Add(panel, {0, 0, 50, 50});
    field->UI_SetWantsKeyboardFocus(true);
    field->UI_GainKeyboardFocus(kFocusMouse);
    // The two get their owner in different ways: the dialog in its constructor, the popup through
    // SetOwner below.
    boost::intrusive_ptr<OS_Window> windows[] = {new OS_PopupWindow(manager.GetOSDrawSupplier()),
        new OS_Dialog(L"", {0, 0}, {100, 100}, false, &panel, false, false, true, false, 0,
            Flags<ULong32>(OS_Dialog::kDialogToolWindow), {})};
    windows[0]->SetOwner(&panel);
    for (auto& over : windows) {
        auto const open = [&] {
            over->UI_Show(true);
            over->UI_Activate();
            // Makes sure the focus has really left, or the checks after closing would prove
            // nothing.
            EXPECT_FALSE(field->UI_HasKeyboardFocus(true));
        };
        open();
        over->UI_Show(false);
        EXPECT_TRUE(field->UI_HasKeyboardFocus(true));
        open();
        // Drops the only reference, so the window ends while it is open and has to give the focus
        // back just as hiding does.
        over = nullptr;
        EXPECT_TRUE(field->UI_HasKeyboardFocus(true));
    }
    // Goes before DestroyWindow, which also destroys the native child windows, the panel's among
    // them.
    panel.DeleteChildren();
    DestroyWindow(around);
}

// And not to that part
TEST_F(OS_PopupWindowTest, WhatAPartOfAWindowOpensLeadsPeopleBackToWhereTheyWere)
{
    for (bool const isPlugIn : {false, true}) {
        SCOPED_TRACE(isPlugIn);
        HWND const around = CreateWindowExW(0, L"EDIT", L"", WS_POPUP | WS_VISIBLE, 500, 0, 400,
            300, nullptr, nullptr, nullptr, nullptr);
        OS_Window window;
        window.UI_CreateWindow(L"", isPlugIn ? around : nullptr, {0, 0, 400, 200},
            WS_VISIBLE | (isPlugIn ? WS_CHILD : WS_POPUP), 0);
        auto const content = Add(window, {0, 0, 400, 200});
        auto const field = Add(*content, {0, 0, 50, 50});
        // The content takes the focus too. A search upwards from the opener for something that
        // wants it would end there, and the test would notice that the field was passed over.
        for (auto const& view : {content, field})
            view->UI_SetWantsKeyboardFocus(true);
        auto const part = Add<OS_PopupViewContainer>(*content, {100, 0, 50, 50});
        auto const opener = Add(*part, {0, 0, 50, 50});
        boost::intrusive_ptr<OS_Dialog> const palette(
            new OS_Dialog(L"", {0, 0}, {100, 100}, false, opener, false, false, true, false, 0,
                Flags<ULong32>(OS_Dialog::kDialogToolWindow), {}));
        window.UI_Activate();
        field->UI_GainKeyboardFocus(kFocusMouse);
        palette->UI_Show(true);
        palette->UI_Activate();
        palette->UI_Show(false);
        EXPECT_TRUE(field->UI_HasKeyboardFocus(true));

        OS_PopupWindow popup(manager.GetOSDrawSupplier());
        popup.SetOwner(part.get());
        popup.UI_Show(true);
        popup.UI_Activate();
        // The dialog comes and goes while the popup is open. Hiding the popup afterwards must
        // still lead to the field, not to anything that had the focus in between.
        palette->BeginModal(); // with a question
        palette->EndModal();
        popup.UI_Show(false);
        EXPECT_TRUE(field->UI_HasKeyboardFocus(true));
        window.DeleteChildren();
        DestroyWindow(around);
    }
}

// Which would call it after its end
TEST_F(OS_PopupWindowTest, MadeAnewItLeavesNoNativeWindowBehind)
{
    OS_PopupWindow popup(manager.GetOSDrawSupplier());
    auto const content = Add<OS_PopupViewContainer>(popup, {0, 0, 100, 100});
    HWND const old = popup.GetPlatformWindow();
    popup.UI_CreatePopupWindow({10, 10, 100, 100});
    EXPECT_FALSE(IsWindow(old));
    // The content has to move into the new native window, since destroying the old one would take
    // its children along.
    EXPECT_EQ(GetParent(content->GetPlatformWindow()), popup.GetPlatformWindow());
}

TEST_F(OS_PopupWindowTest, ItsContentLiesOnTheThemesBackground)
{
    OS_PopupWindow popup(manager.GetOSDrawSupplier());
    popup.UI_SetGlobalStructureRect({50, 50, 100, 100});
    // Covers the whole popup and draws nothing of its own, so the pixel in its middle shows what
    // lies behind the content.
    auto const content = Add<OS_PopupViewContainer>(popup, {0, 0, 100, 100});
    popup.UI_Show(true);
    EXPECT_EQ(
        desk.GetScreenshot(popup.GetPlatformWindow()).At(50, 50), ToPixel(GetColor(kColorWindow)));
}

} // namespace zylui::ui
