#include <X11/Xlib.h>

#include "platform/platform.h"

#include "zylcore/text/Convert.h"
#include "zylcore/text/Text.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/ImageInterface.h"
#include "zylui/platform/testing/testdesk.h"
#include "zylui/resources/OS_ResourceManager.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_NodeManager.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

class Manager : public zylui::ui::OS_NodeManager { };
class Button : public zylui::controls::UI_TextButton { };

class MainWindow : public zylui::ui::OS_Window {
public:
    MainWindow() { UI_CreateWindow(L"", nullptr, {100, 100, 300, 100}, WS_POPUP, 0); }

    // Asking for the kind of an event must not keep a plug-in open.
    bool UI_DoPointerEvent(UI_Node*, zylui::ui::PointerEvent const& event) override
    {
        return zylui::ui::MouseEvent::GetMouseEventForPointerEvent(&event);
    }
};

// Whether the file that the module of this source carries can be read, and a window opens
extern "C" __attribute__((visibility("default"))) bool Greet()
{
    platform::TestDesk desk;
    zylui::utility::StartupShutdownGdiPlus const gdiplus;
    Manager manager;
    zylui::ui::OS_Window::UI_Initialize(nullptr);

    HMODULE module = nullptr;
    GetModuleHandleExW(
        GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS, reinterpret_cast<LPCWSTR>(&Greet), &module);
    std::vector<char> greeting;
    zylui::utility::OS_ResourceManager(module).GetBinary(L"Grüße.en@2x", L"txt", &greeting);

    boost::intrusive_ptr<MainWindow> const window(new MainWindow);
    boost::intrusive_ptr<Button> const button(new Button);
    button->SetText(std::wstring(greeting.begin(), greeting.end()));
    window->ChildPushBack(button);
    window->UI_Show(TRUE);
    desk.Run();

    auto name = zylcore::utility::UTF8to16(GetTextOfHost());
    zylcore::utility::ToUpperCase(name); // by a part that the library loads for it
    using zylui::drawbot::ImageInterface;
    return button->GetText() == L"Hello\n" && name == L"GRÜßE"
        && zylui::utility::GetImageScaleRatioFromScreenScale(2) == ImageInterface::kDoubleRes
        && IsWindowVisible(window->GetPlatformWindow());
}
