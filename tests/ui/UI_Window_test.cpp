/*
 * Checks that a window counts as the modal window's own through a chain of owners of any length
 * tried here, and that a window reports the size of its frame.
 */
#include "support/NodeTest.h"

namespace zylui::ui {

using UI_WindowTest = NodeTest;

TEST_F(UI_WindowTest, BelongsToTheModalWindowThroughItsOwners)
{
    TestWindow other;
    TestWindow modal;
    TestWindow popup;
    popup.SetOwner(&modal);
    EXPECT_FALSE(popup.OwnedByModalWindow());
    // The window is modal for as long as this object lives.
    UI_NodeManager::SetModalWindow const shown(&manager, &modal);
    EXPECT_TRUE(modal.OwnedByModalWindow());
    EXPECT_TRUE(popup.OwnedByModalWindow());
    EXPECT_FALSE(other.OwnedByModalWindow());
    {
        TestWindow between;
        between.SetOwner(&modal);
        popup.SetOwner(&between);
        EXPECT_TRUE(popup.OwnedByModalWindow());
    }
    // The owner died at the brace. Its windows are left without one and do not pass on to its own
    // owner.
    EXPECT_EQ(popup.GetOwner(), nullptr);
    EXPECT_FALSE(popup.OwnedByModalWindow());
}

TEST_F(UI_WindowTest, KnowsItsFrame)
{
    TestWindow plain;
    EXPECT_EQ(plain.UI_GetWindowChromeSize(), PointT<Long32>(0, 0));
    OS_Window framed;
    framed.UI_CreateWindow(L"", nullptr, {0, 0, 300, 200}, WS_CAPTION | WS_THICKFRAME, 0);
    RECT client;
    GetClientRect(framed.GetPlatformWindow(), &client);
    // A client rect starts at 0, 0, so its right and bottom are its size.
    EXPECT_EQ(
        framed.UI_GetWindowChromeSize(), PointT<Long32>(300 - client.right, 200 - client.bottom));
    EXPECT_GT(framed.UI_GetWindowChromeSize().y, 0);
}

} // namespace zylui::ui
