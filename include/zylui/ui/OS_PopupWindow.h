#pragma once

#include "zylui/ui/OS_Window.h"

namespace zylui::ui {

// A window for menus, flyouts and the like: above all others, with a shadow, and never activated by
// a click. It starts hidden and empty.
class ZYLUI_API OS_PopupWindow : public OS_Window {
public:
    explicit OS_PopupWindow(drawbot::SupplierInterface const* drawSupplier);

    // UI_Node
    void UI_Show(bool show) override;
    bool UI_SupportsDrawbot() const override { return true; }
    drawbot::SupplierInterface const* UI_GetDrawSupplier() const override { return mDrawSupplier; }

    // Makes the native window. A subclass that makes one of its own kind calls Init() in its
    // constructor.
    virtual void UI_CreatePopupWindow(RectT<float> const& rect);

protected:
    void Init();

private:
    drawbot::SupplierInterface const* mDrawSupplier;
};

} // namespace zylui::ui
