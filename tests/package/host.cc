#include "platform/testing/testdesk.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/ui/OS_NodeManager.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

class Manager : public zylui::ui::OS_NodeManager { };

int main()
{
    platform::TestDesk desk;
    zylui::utility::StartupShutdownGdiPlus const gdiplus;
    Manager manager;
    boost::intrusive_ptr<zylui::controls::UI_TextButton> const button(
        new zylui::controls::UI_TextButton);
    button->SetText(L"OK");
    return button->GetText() == L"OK" ? 0 : 1;
}
