// What the programs here share. Hosts may copy it.
#pragma once

#include "platform/platform.h"
#include "zylui/resources/OS_ResourceManager.h"
#include "zylui/themes/KeyframeThemeEditor.h"
#include "zylui/themes/KeyframeThemeParser.h"
#include "zylui/ui/UI_Container.h"
#include "zylui/ui/UI_Node.h"

#include <boost/make_shared.hpp>

#include <string>
#include <utility>
#include <vector>

namespace host {

// Puts a new control into the parent, which keeps it.
template <class Control, class... Arguments>
Control& Place(
    zylui::ui::UI_Container& parent, zylui::RectT<float> const& frame, Arguments&&... arguments)
{
    boost::intrusive_ptr<Control> const control(new Control(std::forward<Arguments>(arguments)...));
    control->UI_SetLocalRectF(frame);
    control->UI_Show(true);
    parent.ChildPushBack(control);
    return *control;
}

// A file that the build has put into the program
inline std::string GetEmbeddedFile(std::wstring const& name, std::wstring const& type)
{
    std::vector<char> bytes;
    zylui::utility::OS_ResourceManager(GetModuleHandleW(nullptr)).GetBinary(name, type, &bytes);
    return {bytes.begin(), bytes.end()};
}

// Makes the default theme dark or light. Controls show it at their next paint.
inline void SetDarkLook(bool dark)
{
    using namespace zylui::ui;
    constexpr unsigned long long kColorCount = 385;

    boost::intrusive_ptr<KeyframeThemeEditor> const look(new KeyframeThemeEditor); // light
    if (dark)
        zylcore::xml::GetParser(boost::make_shared<KeyframeThemeParser>(*look))
            ->Parse(GetEmbeddedFile(L"DarkLook", L"xml"));
    // The theme itself stays, since open controls listen to it.
    for (unsigned long long id = 0; id < kColorCount; ++id)
        Theme::Get().SetColor(id, look->GetColor(id));
    Theme::Get().NotifyThemeChanged();
}

} // namespace host
