#pragma once

#include "zylui/automation/Action.h"

namespace zylui::automateui {

// Keeps actions in a script, an XML file.
class ZYLUI_API ActionSerializer {
public:
    using Actions = std::deque<boost::intrusive_ptr<Action>>;

    struct ScriptHeaderData {
        float version = 1;
        UTF8String creationTime{"Creation Time (not implimented)"};
        UTF8String creationOS{"Creation OS (not implimented)"};
        UTF8String creationOSVersion{"Creation OS Version (not implimented)"};
    };

    // A file that cannot be written is an error.
    void Serialize(Actions const& actions, UTF16String const& path)
    {
        Serialize(actions, path, ScriptHeaderData());
    }
    void Serialize(Actions const& actions, UTF16String const& path, ScriptHeaderData const& header);

    // False for no script, and for one that breaks off; the actions before that place are there.
    // A file that is no XML is an error.
    bool Deserialize(UTF16String const& path, Actions& actions);
    bool Deserialize(UTF16String const& path, Actions& actions, ScriptHeaderData& header);
};

} // namespace zylui::automateui
