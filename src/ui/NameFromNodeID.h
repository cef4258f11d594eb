#pragma once

#include "zylcore/text/Convert.h"
#include "zylui/ui/UI_Node.h"

#include <boost/core/demangle.hpp>

#include <typeinfo>

namespace zylui::ui {

// For screen readers, when nothing better is known: the identifier that a host gave the node. The
// name of its class says nothing to people.
inline UTF16String GetNameFromNodeID(UI_Node const& node)
{
    UTF8String const& id = node.UI_GetNodeID();
    if (id.compare(0, 3, "UI_") == 0 || id.compare(0, 3, "OS_") == 0)
        return {};
    UTF8String type = boost::core::demangle(typeid(node).name());
    type.erase(0, type.find_last_of(": ") + 1); // without its namespaces
    return type == id || type == "UI_" + id ? UTF16String() : zylcore::utility::UTF8to16(id);
}

// Nodes may make their tip up when they are asked for it.
inline UTF16String GetToolTip(UI_Node const& node)
{
    return const_cast<UI_Node&>(node).UI_GetToolTip();
}

// A control that has its tip for a name, whatever label stands beside it.
template <class Control> class NamedByToolTip : public Control {
public:
    bool Acc_GetName(UTF16String& name) const override
    {
        name = GetToolTip(*this);
        return true;
    }
};

} // namespace zylui::ui
