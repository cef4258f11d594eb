#pragma once

#include "zylui/controls/DrawRadioButtonParams.h"
#include "zylui/controls/DrawWellParamsT.h"

namespace zylui::controls {

class UI_ImageRadioButton;

class ZYLUI_API DrawImageRadioParams : public DrawWellParamsT<DrawRadioButtonParams> {
public:
    DrawImageRadioParams() = default;
    explicit DrawImageRadioParams(UI_ImageRadioButton const* button);
};

} // namespace zylui::controls
