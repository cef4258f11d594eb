/*
 * Checks which image name an icon menu item gives for a state and a theme, including the fallback
 * while just one image is set.
 */
#include "zylui/controls/IconMenuItem.h"

#include <gtest/gtest.h>

namespace zylui::controls {

TEST(IconMenuItemTest, ShowsAnImageForEachStateAndTheme)
{
    IconMenuItem item(1, L"Pen", L"A", L"");
    // Neither a rollover nor a dark image is set yet, so the plain one serves for both.
    EXPECT_EQ(item.GetImageName(Flags<ULong32>(kControlStateRollover), true), L"A");

    item.SetImageRollover(L"B");
    item.SetImageDarkNormal(L"C");
    item.SetImageDarkRoolover(L"D");
    // Down keeps the rollover image, while disabled brings back the normal one even under the
    // mouse.
    struct {
        ULong32 state;
        wchar_t const *light, *dark;
    } const cases[] = {
        {0, L"A", L"C"},
        {kControlStateRollover, L"B", L"D"},
        {kControlStateRollover | kControlStateDown, L"B", L"D"},
        {kControlStateRollover | kControlStateDisabled, L"A", L"C"},
    };
    for (auto const& c : cases) {
        EXPECT_EQ(item.GetImageName(Flags<ULong32>(c.state), false), c.light) << c.state;
        EXPECT_EQ(item.GetImageName(Flags<ULong32>(c.state), true), c.dark) << c.state;
    }
}

} // namespace zylui::controls
