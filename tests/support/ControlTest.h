#pragma once

#include "support/NodeTest.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_ControlView.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/GdiOwners.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/OS_TopLevelViewContainer.h"
#include "zylui/utility/WinConversions.h"

#include <gmock/gmock.h>

#include <string>

namespace zylui::controls {

// What a host's window shows: the controls on the background of the theme.
class TestContent : public ui::OS_TopLevelViewContainer {
public:
    TestContent()
        : OS_TopLevelViewContainer(/*doubleBuffered=*/false)
    {
    }

    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        UI_DispatchDrawFromRoot(
            ui::GetColor(ui::kColorWindow), drawbot, /*throughIntermediateSurface=*/false);
    }
};

// Shows a window with a content, to which its controls are added.
inline boost::intrusive_ptr<TestContent> ShowContent(
    ui::OS_Window& window, PointT<float> const& size)
{
    boost::intrusive_ptr<TestContent> const content(new TestContent);
    window.ChildPushBack(content);
    content->UI_SetLocalRectF({{0, 0}, size});
    content->UI_Show(true);
    window.UI_Show(true);
    return content;
}

// A headless window with controls, used as a user does: everything enters through the window.
class ControlTest : public ui::NodeTest {
protected:
    ControlTest() { window.UI_Activate(); }

    // A control in the window
    template <class Control>
    boost::intrusive_ptr<Control> Show(Control* control, RectT<float> const& frame)
    {
        boost::intrusive_ptr<Control> const shown(control);
        control->UI_SetLocalRectF(frame);
        control->UI_Show(true);
        content->ChildPushBack(shown);
        return shown;
    }

    // Views take the scale of the interface when they come into a window.
    void SetScale(ui::UI_Node& view, float scale)
    {
        manager.SetScaleMatrix({{0, 0}, {scale, scale}});
        content->ChildRemove(&view);
        content->ChildPushBack(&view);
        desk.Run();
    }

    // Points are in the control's coordinates.
    static POINT OnScreen(ui::UI_Node const& control, PointT<float> const& point)
    {
        return utility::ZYLtoWIN(PointToWholePixels(control.UI_LocalToGlobalF(point)));
    }
    void MoveTo(ui::UI_Node const& control, PointT<float> const& point)
    {
        desk.MoveTo(OnScreen(control, point));
    }
    void Click(ui::UI_Node const& control, PointT<float> const& point = {5, 5})
    {
        desk.Click(OnScreen(control, point));
    }

    // The pixels of the window, with all that is yet to be painted
    std::vector<std::uint32_t> GetPicture()
    {
        return desk.GetScreenshot(window.GetPlatformWindow()).pixels;
    }

    // What the window is about to repaint, in its pixels; all of it is painted afterwards.
    RectT<Long32> PopRepainted()
    {
        drawbot::ScOwnedGdiObject<HRGN> const region(CreateRectRgn(0, 0, 0, 0));
        RECT area{};
        if (GetUpdateRgn(content->GetPlatformWindow(), region.Get(), FALSE) != NULLREGION)
            GetRgnBox(region.Get(), &area);
        desk.Run();
        return utility::WINtoZYL(area);
    }

    // Whether all that was to be repainted has been
    bool IsUpToDate()
    {
        auto const shown = GetPicture();
        content->UI_InvalidateAll();
        return shown == GetPicture();
    }

    // A callback that writes a word down
    ui::MessageCallback OnMessage(std::string word)
    {
        return Callback([this, word] { heard.push_back(word); });
    }

    // For controls that ask their owner for a picture, and one of 18 x 18 pixels for them
    drawbot::ImageInterface const* GetIcon() const
    {
        return manager.GetImage(
            manager.GetOSDrawSupplier(), "SP_IconWell_N", drawbot::kImageFilePNG);
    }
    static ui::ConstMessageCallback Supply(drawbot::ImageInterface const* image)
    {
        return Callback([image](UI_PictureSupplyMessage* message) { message->SetImage(image); });
    }

    ui::TestWindow window{{0, 0, 400, 300}};
    boost::intrusive_ptr<TestContent> content = ShowContent(window, {400, 300});
};

} // namespace zylui::controls
