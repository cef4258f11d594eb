#include "zylui/Version.h"

zylcore::UTF16String zylui::config::GetVersionString()
{
    return L"2.0.0.Juniper";
}
