#pragma once

#include "zylui/controls/DrawCheckBoxParams.h"
#include "zylui/controls/DrawWellParamsT.h"

namespace zylui::controls {

class UI_ImageCheckbox;

class ZYLUI_API DrawImageCheckboxParams : public DrawWellParamsT<DrawCheckBoxParams> {
public:
    DrawImageCheckboxParams() = default;
    explicit DrawImageCheckboxParams(UI_ImageCheckbox const* checkbox);
};

} // namespace zylui::controls
