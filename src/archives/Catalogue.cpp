// The adapters of the library's own controls. They stand in the registry before a host's first
// line, since archives may name any of them.

#include "zylui/archives/ViewAdapters.h"

namespace zylui::ui {
namespace {

[[maybe_unused]] UI_NodeAdapterBase const* const gAdapters[] = {
    GetUI_NodeAdapter(),
    GetUI_SubViewAdapter(),
    GetUI_ControlViewAdapter(),
    GetUI_InteractiveControlViewAdapter(),
    GetUI_TransformSubViewAdapter(),
};

} // namespace
} // namespace zylui::ui
