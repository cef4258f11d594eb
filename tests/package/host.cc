/*
 * Reads a text from the resources of the executable's own module, puts it on a button, performs
 * the button's action without a user, and exits with 0 if the button still holds the expected
 * text.
 */
#include "platform/testing/testdesk.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/resources/OS_ResourceManager.h"
#include "zylui/ui/OS_NodeManager.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

class Manager : public zylui::ui::OS_NodeManager { };

int main()
{
    platform::TestDesk desk;
    zylui::utility::StartupShutdownGdiPlus const gdiplus;
    Manager manager;

    std::vector<char> greeting;
    zylui::utility::OS_ResourceManager(GetModuleHandleW(nullptr))
        .GetBinary(L"Grüße.en@2x", L"txt", &greeting);
    boost::intrusive_ptr<zylui::controls::UI_TextButton> const button(
        new zylui::controls::UI_TextButton);
    button->SetText(std::wstring(greeting.begin(), greeting.end()));
    button->PerformAction(/*value=*/true, {}, /*interactive=*/false);
    return button->GetText() == L"Hello\n" ? 0 : 1;
}
