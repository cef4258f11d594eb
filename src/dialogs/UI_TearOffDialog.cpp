/*
 * Shows a row of tools in a window of its own. SetTools replaces the row, places the new tools
 * from left to right and fits the window to them. A change in a tool goes on to mToolChanged, and
 * the close button tells mCloseFunctions before the base class acts.
 */
#include "zylui/dialogs/UI_TearOffDialog.h"

#include "zylui/controls/UI_RadioGroup.h"

namespace zylui::controls {

UI_TearOffDialog::UI_TearOffDialog(ui::MessageCallback close, ui::MessageCallback toolChanged,
    PointT<float> const& position, drawbot::SupplierInterface const* supplier,
    UTF16String const& title, TearOffTools& buttons, ui::UI_Node* parent, bool center,
    bool resizable, bool frameless)
    : UI_Dialog(supplier, title, position, {300, 300}, resizable, parent, center, frameless,
        /*themedBackground=*/true, /*doubleBuffered=*/true, 0, Flags<ULong32>(1))
    , mToolChanged(std::move(toolChanged))
    , mGroup(new UI_RadioGroup(/*drawBorder=*/true))
{
    mCloseFunctions.Add(std::move(close));
    GetViewContainer()->ChildPushBack(mGroup);
    mGroup->UI_Show(true);
    // Comes before centring, because it sets the window's size.
    SetTools(buttons);
    if (center)
        Center();
}

UI_TearOffDialog::~UI_TearOffDialog() = default;

void UI_TearOffDialog::SetTools(TearOffTools const& buttons)
{
    mTools = buttons;
    mGroup->DeleteChildren();
    mHeard.Clear(); // some may stay
    PointT<float> size{0, 0};
    for (auto const& tool : mTools) {
        tool->NotifyWhenChanged(mHeard.Add(
            [this](ui::MessageT<ui::UI_Node>* message) { CallFunction(mToolChanged, message); }));
        tool->UI_SetLocalRectF({size.x, 0, 0, size.y}); // it takes the size of its picture
        PointT<float> const own = tool->UI_GetLocalRectF(false).GetSize();
        // Widths add up and the greatest height counts: tools of 20 by 20 and 24 by 22 give 44 by
        // 22, with the second at 20.
        size = {size.x + own.x, std::max(size.y, own.y)};
        tool->UI_Show(true);
        mGroup->ChildPushBack(tool);
    }
    mGroup->UI_SetLocalRectF({{0, 0}, size});
    SetContentSize(size);
}

void UI_TearOffDialog::UpdateToolTip(int index, UTF16String const& text)
{
    // An index outside the row is ignored.
    if (index >= 0 && static_cast<std::size_t>(index) < mTools.size())
        mTools[static_cast<std::size_t>(index)]->UI_SetToolTip(text);
}

// The owner may let go of the last reference.
void UI_TearOffDialog::OnCloseButton()
{
    auto const keepAlive = HoldIfCounted(this);
    // The message lives on the stack, so a close function must not keep its pointer.
    TearOffDialogCloseMessage message(*this, /*isClosing=*/true);
    mCloseFunctions.Tell(&message);
    UI_Dialog::OnCloseButton();
}

} // namespace zylui::controls
