#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylcore/text/ImmutableString.h"
#include "zylui/Export.h"

#include <boost/any.hpp>

namespace zylui::ui {

// Settings that the user makes in the system.
class ZYLUI_API OS_Preferences : public zylcore::utility::RefCountedObject {
public:
    // False when the system has no such setting; the value is then left alone.
    virtual bool Get(zylcore::utility::ImmutableString const& key, boost::any& value) = 0;
    bool Get(char const* key, boost::any& value);
};

class ZYLUI_API OS_Preferences_WIN : public OS_Preferences {
public:
    using OS_Preferences::Get;

    // OS_Preferences
    bool Get(zylcore::utility::ImmutableString const& key, boost::any& value) override;
};

} // namespace zylui::ui
