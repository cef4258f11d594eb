#pragma once

#include "zylui/numbers/UI_HotTextNumberT.h"

namespace zylui::controls {

// Hot text for a plain number, edited in a number field
class ZYLUI_API UI_HotTextNumber : public UI_HotTextNumberT<UI_NumberEdit> {
public:
    using UI_HotTextNumberT::UI_HotTextNumberT;

    // UI_HotEditControlBaseT
    void BeginInPlaceEdit(
        bool beginChange, ui::FocusChangeReason reason, UTF16String const& initialText) override;
};

} // namespace zylui::controls
