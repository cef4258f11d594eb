#pragma once

#include "zylui/controls/OS_Menu.h"

#include <boost/function.hpp>

#include <map>

namespace zylui::ui {

// Fills a menu from its description, all of it in the constructor:
//
//     <menudef>
//       <menu title="($$$/app/Menu/File=&amp;File)" menuid="file">
//         <menuitem title="$$$/app/Menu/Open=&amp;Open..." command="open"/>
//         <separator/>
//         <menuitem title="$$$/app/Menu/ByName=By Name" id="12" bullet="true"/>
//       </menu>
//     </menudef>
//
// "menuid" names a menu for the host, "command" a command whose ID the host knows. "bullet" counts
// for all below, and so does "os", which leaves out what is for another system than "win". What
// stands in an "appmenu" goes to the top of the first sub-menu.
class ZYLUI_API UI_XMLMenuParser : private boost::noncopyable {
public:
    using Menu_ = boost::intrusive_ptr<utility::OS_Menu>;
    using MenusByID = std::map<UTF16String, Menu_>;
    using CommandToID = boost::function<ULong32(UTF16String const& command)>;

    // Text that is not well-formed raises an error; the menu then has what came before.
    UI_XMLMenuParser(Menu_ rootMenu, UTF8String const& description, MenusByID* menusByID,
        CommandToID commandToID);

    // Null when there is none.
    static Menu_ GetMenuForID(UTF16String const& menuID, MenusByID const& menusByID);
};

} // namespace zylui::ui
