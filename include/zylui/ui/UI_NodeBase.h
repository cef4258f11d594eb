#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/themes/ThemeClient.h"
#include "zylui/ui/UI_Container.h"

namespace zylui::ui {

// What a node is besides a node: counted, a container of others, and drawn with a theme.
class ZYLUI_API UI_NodeBase : public zylcore::utility::RefCountedObject,
                              public UI_Container,
                              public ThemeClient {
public:
    ~UI_NodeBase() override;
};

} // namespace zylui::ui
