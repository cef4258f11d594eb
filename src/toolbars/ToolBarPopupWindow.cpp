#include "zylui/toolbars/ToolBarPopupWindow.h"

#include "PaletteView.h"
#include "zylui/controls/UI_Divider.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/utility/StringUtils.h"

#include <algorithm>

namespace zylui::controls {

namespace {

constexpr float kPaletteTop = 34;
constexpr float kButtonRowHeight = 40;
constexpr float kButtonGap = 10;

} // namespace

ToolBarPopupWindow::ToolBarPopupWindow(UTF16String const& toolBarID,
    drawbot::SupplierInterface const* drawSupplier, UI_ToolBarBase* owner,
    utility::ResourceManager const* resources, PictureToolBarItem::GetImageFunction getImage,
    PictureToolBarItem::GetTooltipFunction getTooltip, utility::DrawbotImageResourceCache* images,
    ToolBarItemsInfo const& items, boost::shared_ptr<boost::function<void()>> reset,
    bool showResetButton)
    : OS_PopupWindow(drawSupplier)
    , mKeyboardFilter(ui::UI_NodeManager::Get(), this)
    , mClosing(owner->GetClosingFunction())
    , mContainer(new PopupWindowViewContainer)
    , mPalette(new PaletteView(toolBarID, resources, images, getImage, getTooltip))
    , mDivider(new UI_Divider)
{
    UI_SetNodeID("ToolBarPopupWindow");
    mContainer->UI_Show(true);
    ChildPushBack(mContainer);

    boost::intrusive_ptr<UI_StaticText> const title(new UI_StaticText);
    title->SetValue(utility::LocalizeString(
        "$$$/zylui/controls/UI_ToolBarPopupWindow/ButtonEditor=Button Editor"));
    title->UI_SetLocalRectF({10, 5, 100, 25});
    title->UI_Show(true);
    mContainer->ChildPushBack(title);

    mPalette->SetItems(items);
    mPalette->UI_Show(true);
    mContainer->ChildPushBack(mPalette);
    mDivider->UI_SetLocalRectF({0, 0, 100, 2});
    mDivider->UI_Show(true);
    mContainer->ChildPushBack(mDivider);

    if (showResetButton)
        mResetButton =
            AddButton("$$$/zylui/controls/UI_ToolBarPopupWindow/ResetLayout=Reset Layout", 155,
                [reset] { UI_ToolBarBase::ClosingFunctions::CallOne(reset); });
    mOKButton = AddButton("$$$/zylui/controls/UI_ToolBarPopupWindow/OK=OK", 95,
        [this] { Close(/*cancelled=*/false); });
    mCancelButton = AddButton("$$$/zylui/controls/UI_ToolBarPopupWindow/Cancel=Cancel", 95,
        [this] { Close(/*cancelled=*/true); });
}

boost::intrusive_ptr<UI_TextButton> ToolBarPopupWindow::AddButton(
    char const* text, float width, boost::function<void()> press)
{
    boost::intrusive_ptr<UI_TextButton> button(new UI_TextButton);
    button->SetText(utility::LocalizeString(text));
    button->NotifyWhenChanged(mHeard.Add([press](auto*) { press(); }));
    button->SetWantsKeyboardFocus(true);
    button->UI_SetLocalRectF({0, 0, width, 20});
    button->UI_Show(true);
    mContainer->ChildPushBack(button);
    return button;
}

void ToolBarPopupWindow::Close(bool cancelled)
{
    mCancelled = cancelled;
    UI_ToolBarBase::ClosingFunctions::CallOne(mClosing);
}

void ToolBarPopupWindow::UI_PostClose()
{
    OS_PopupWindow::UI_PostClose();
    Close(/*cancelled=*/true);
}

// Keys go to the window of the tool bar once people have moved a tool there.
bool ToolBarPopupWindow::UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    auto* const window = target ? dynamic_cast<ui::UI_Window*>(target->UI_GetRootNode()) : nullptr;
    bool const isEscape = event.IsActionKeyDown()
        && event.CompareShortcut(ui::kKeyCodeEsc, Flags<unsigned char>()) && UI_IsShown() && window
        && (window == this || window == GetOwner());
    if (isEscape)
        Close(/*cancelled=*/true);
    return isEscape;
}

bool ToolBarPopupWindow::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    return UI_DoAdvanceKeyboardFocus(target, event);
}

// Layout

void ToolBarPopupWindow::SetItems(ToolBarItemsInfo const& items)
{
    mPalette->SetItems(items);
}

PointT<Long32> ToolBarPopupWindow::GetPreferredSize() const
{
    PointT<float> const palette = mPalette->GetContentSize();
    float const below = 2 + mDivider->UI_GetLocalRectF(true).Height() + kButtonRowHeight;
    return {std::max<Long32>(430, zylcore::geom::RoundToInt(palette.x)),
        std::max<Long32>(200, zylcore::geom::RoundToInt(kPaletteTop + palette.y + below))};
}

void ToolBarPopupWindow::UI_SizeChanged(RectT<float> const& bounds)
{
    mContainer->UI_SetLocalRectF(bounds);
    RectT<float> inner = bounds;
    mContainer->UI_GetInverseScaleMatrix().Transform(inner);

    float const rowTop = inner.Bottom() - kButtonRowHeight;
    float const dividerHeight = mDivider->UI_GetLocalRectF(true).Height();
    float const dividerTop = rowTop - 1 - dividerHeight;
    mDivider->UI_SetLocalRectF({inner.Left(), dividerTop, inner.Width(), dividerHeight});
    mPalette->UI_SetLocalRectF(
        {inner.Left(), kPaletteTop, inner.Width(), std::max(dividerTop - 1 - kPaletteTop, 0.f)});

    auto const place = [rowTop](UI_TextButton& button, float left) {
        button.UI_SetLocalRectF(
            {{left, rowTop + kButtonGap}, button.UI_GetLocalRectF(true).GetSize()});
    };
    if (mResetButton)
        place(*mResetButton, inner.Left() + kButtonGap);
    float const cancelLeft =
        inner.Right() - kButtonGap - mCancelButton->UI_GetLocalRectF(true).Width();
    place(*mCancelButton, cancelLeft);
    place(*mOKButton, cancelLeft - kButtonGap - mOKButton->UI_GetLocalRectF(true).Width());
    OS_PopupWindow::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
