/*
 * Wraps a native edit control in a view, so that it can stand in wherever a field with SetValue is
 * expected. The node manager fills in both members during construction; afterwards texts go to the
 * edit and sizes to its container.
 */
#pragma once

#include "zylui/controls/OS_EditText.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/UI_SubView.h"

namespace benchmarks {

using namespace zylui;

// A native edit control, to compare fields with
class BareEdit : public ui::UI_SubView {
public:
    BareEdit()
    {
        ui::UI_NodeManager::Get()->CreateEditText(
            Flags<ULong32>(), controls::kEditTextAlignment_Left, this, mContainer, mEdit);
        mContainer->UI_Show(true);
    }
    void SetValue(wchar_t const* text) { mEdit->SetText(text); }

private:
    void UI_SizeChanged(RectT<float> const& bounds) override
    {
        UI_SubView::UI_SizeChanged(bounds);
        mContainer->UI_SetLocalRectF(bounds);
    }

    boost::intrusive_ptr<ui::UI_Node> mContainer;
    controls::OS_EditText* mEdit = nullptr;
};

} // namespace benchmarks
