/*
 * Sets up what a view needs to run without a screen: a test desk, GDI+, a manager and a shown
 * window with one content view that fills it. A benchmark adds its views with Fill or Place and
 * then drives them through the desk. The order of the members in Window decides what is made first
 * and released last.
 */
#pragma once

#include "zylui/platform/testing/testdesk.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/OS_NodeManager.h"
#include "zylui/ui/OS_TopLevelViewContainer.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

// A window on a headless desk, and the views in it
namespace benchmarks {

using namespace zylui;

class Manager : public ui::OS_NodeManager {
public:
    // Runs before the window is created, as Window declares its manager ahead of it.
    Manager() { ui::OS_Window::UI_Initialize(nullptr); }
    ~Manager() override = default;
};

class Content : public ui::OS_TopLevelViewContainer {
public:
    Content()
        : OS_TopLevelViewContainer(/*doubleBuffered=*/false)
    {
    }
    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        UI_DispatchDrawFromRoot(
            ui::GetColor(ui::kColorWindow), drawbot, /*throughIntermediateSurface=*/false);
    }
};

class Window {
public:
    explicit Window(PointT<Long32> size = {800, 600})
        : mWhole({0, 0}, PointT<float>(size))
    {
        mWindow.UI_CreateWindow(L"", nullptr, {{0, 0}, size}, WS_POPUP, 0);
        mWindow.ChildPushBack(mContent);
        mContent->UI_SetLocalRectF(mWhole);
        mContent->UI_Show(true);
        mWindow.UI_Show(true);
        mWindow.UI_Activate();
    }

    template <class View> boost::intrusive_ptr<View> Fill(View* view)
    {
        return Place(view, mWhole);
    }

    template <class View>
    boost::intrusive_ptr<View> Place(
        View* view, RectT<float> const& frame, ui::UI_Container* parent = nullptr)
    {
        // Takes hold of the new view before the calls below; the caller then shares it with the
        // parent.
        boost::intrusive_ptr<View> const shown(view);
        view->UI_SetLocalRectF(frame);
        view->UI_Show(true);
        (parent ? *parent : *mContent).ChildPushBack(shown);
        return shown;
    }

    // First of the members, so it is there before the window and outlives it.
    platform::TestDesk desk;

private:
    RectT<float> const mWhole;
    utility::StartupShutdownGdiPlus const mGdiplus;
    Manager mManager;
    boost::intrusive_ptr<Content> mContent{new Content};
    ui::OS_Window mWindow;
};

} // namespace benchmarks
