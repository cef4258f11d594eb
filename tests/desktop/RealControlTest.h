/*
 * Puts a window titled controls, filled by one container, on the desktop and waits until it has
 * the focus, so that a derived test can type and click at once. Show adds controls to that
 * container.
 */
#pragma once

#include "RealDeskTest.h"
#include "zylui/ui/OS_TopLevelViewContainer.h"

// Gives a test a host's window with controls on a real X server.
class RealControlTest : public RealDeskTest {
protected:
    RealControlTest()
    {
        SetWindowTextW(window.GetPlatformWindow(), L"controls");
        // The place has to be known before the window is shown, as the rule finds it by its title
        // when it appears.
        LetStandAt({100, 100}, "controls");
        window.ChildPushBack(content);
        content->UI_SetLocalRectF({0, 0, 500, 300});
        content->UI_Show(true);
        window.UI_Show(true);
        window.UI_Activate();
        AwaitFocus("controls");
    }

    template <class Control>
    boost::intrusive_ptr<Control> Show(Control* control, zylui::RectT<float> const& frame)
    {
        // Takes a fresh control: this reference keeps it alive until the container holds it too.
        boost::intrusive_ptr<Control> const shown(control);
        control->UI_SetLocalRectF(frame);
        control->UI_Show(true);
        content->ChildPushBack(shown);
        return shown;
    }

    zylui::utility::StartupShutdownGdiPlus const gdiplus;
    zylui::ui::TestNodeManager manager;
    zylui::ui::TestWindow window{{100, 100, 500, 300}};

private:
    boost::intrusive_ptr<zylui::ui::OS_TopLevelViewContainer> const content{
        new zylui::ui::OS_TopLevelViewContainer(/*doubleBuffered=*/false)};
};
