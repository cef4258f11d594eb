#include "zylui/toolbars/ToolBarPopupWindow.h"

#include "PaletteView.h"
#include "ui/GetNativeWindow.h"
#include "zylui/controls/UI_Divider.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/OS_Event.h"
#include "zylui/utility/StringUtils.h"

#include <algorithm>

namespace zylui::controls {

using ui::UI_DialogViewContainer;

namespace {

constexpr PointT<float> kLeastSize{430, 200};
constexpr float kMargin = 10; // beside and between the buttons
constexpr float kButtonWidth = 95;
constexpr float kButtonHeight = 20;
constexpr float kDividerHeight = 2;
constexpr float kBelowPalette = kButtonHeight + 2 * kMargin + kDividerHeight + 1;

} // namespace

ToolBarPopupWindow::ToolBarPopupWindow(UTF16String const& toolBarID,
    drawbot::SupplierInterface const* drawSupplier, UI_ToolBarBase* owner,
    utility::ResourceManager const* resources, PictureToolBarItem::GetImageFunction getImage,
    PictureToolBarItem::GetTooltipFunction getTooltip, utility::DrawbotImageResourceCache* images,
    ToolBarItemsInfo const& items, boost::shared_ptr<boost::function<void()>> reset,
    bool showResetButton)
    : OS_PopupWindow(drawSupplier)
    , mKeyboardFilter(ui::UI_NodeManager::Get(), this)
    , mContainer(new UI_DialogViewContainer)
    , mPalette(new PaletteView(toolBarID, {resources, images, getImage, getTooltip}))
    , mDivider(new UI_Divider)
{
    UI_SetNodeID("ToolBarPopupWindow");
    DestroyWindow(UI_DetachOSWindow()); // that of a menu
    UI_CreateWindow(utility::LocalizeString(
                        "$$$/zylui/controls/UI_ToolBarPopupWindow/ButtonEditor=Button Editor")
                        .c_str(),
        ui::GetRootWindow(dynamic_cast<ui::UI_Node&>(*owner)), {100, 100, 100, 100},
        WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_CLIPCHILDREN, /*exStyle=*/0);
    mContainer->UI_Show(true);
    ChildPushBack(mContainer);
    mPalette->UI_Show(true);
    mContainer->ChildPushBack(mPalette);
    mDivider->UI_Show(true);
    mContainer->ChildPushBack(mDivider);

    if (showResetButton) {
        mResetButton =
            AddButton_("$$$/zylui/controls/UI_ToolBarPopupWindow/ResetLayout=Reset Layout", 155);
        mResetButton->NotifyWhenChanged(mHeard.Add([reset] { CallFunction(reset); }));
    }
    mOKButton = AddButton_("$$$/zylui/controls/UI_ToolBarPopupWindow/OK=OK", kButtonWidth);
    mCancelButton =
        AddButton_("$$$/zylui/controls/UI_ToolBarPopupWindow/Cancel=Cancel", kButtonWidth);
    mContainer->SetButtons(mOKButton, mCancelButton);
    mContainer->SetPostCloseCallback(
        Callback([closing = owner->GetClosingFunction_()](UI_DialogViewContainer::Response) {
            CallFunction(closing);
            return true;
        }));
    SetItems(items);
}

boost::intrusive_ptr<UI_Button> ToolBarPopupWindow::AddButton_(char const* text, float width)
{
    UTF16String const label = utility::LocalizeString(text);
    boost::intrusive_ptr<UI_TextButton> const button(new UI_TextButton);
    button->SetText(label);
    button->SetWantsKeyboardFocus(true);
    PointT<float> const needed = UI_TextButton::UI_GetRecommendedSize(
        UI_GetDrawSupplier(), label, UI_ControlView::DefaultTextSize());
    button->UI_SetLocalRectF({0, 0, std::max(needed.x, width), kButtonHeight});
    button->UI_Show(true);
    mContainer->ChildPushBack(button);
    return button;
}

bool ToolBarPopupWindow::IsCancelled() const
{
    return mContainer->GetResponse() == UI_DialogViewContainer::kResponseCancel;
}

// The window

// Other programs may cover it.
void ToolBarPopupWindow::UI_Show(bool show)
{
    OS_Window::UI_Show(show);
}

void ToolBarPopupWindow::UI_HandleOSEvent(ui::OS_Event* event)
{
    if (event->GetMsg() == WM_CLOSE)
        mContainer->DefaultCloseCancel();
    else
        OS_PopupWindow::UI_HandleOSEvent(event);
}

void ToolBarPopupWindow::UI_Activate()
{
    OS_PopupWindow::UI_Activate();
    mContainer->SetOkButtonOnFocus();
}

// Keys go to the window of the tool bar once people have moved a tool there.
bool ToolBarPopupWindow::UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    auto* const window = target ? dynamic_cast<ui::UI_Window*>(target->UI_GetRootNode()) : nullptr;
    return window && window == GetOwner() && UI_IsShown()
        && mContainer->UI_DoKeyboardEvent(mContainer.get(), event);
}

// Layout

void ToolBarPopupWindow::SetItems(ToolBarItemsInfo const& items)
{
    mPalette->SetItems(items);
    mPalette->UI_SetLocalRectF({{0, 0}, mPalette->GetContentSize()});
}

PointT<Long32> ToolBarPopupWindow::GetPreferredSize() const
{
    PointT<float> const palette = mPalette->UI_GetLocalRectF(false).GetSize();
    float buttons = kMargin;
    for (auto const& button : {mResetButton, mOKButton, mCancelButton})
        buttons += button ? button->UI_GetLocalRectF(true).Width() + kMargin : 0;
    return {zylcore::geom::RoundToInt(std::max({palette.x, buttons, kLeastSize.x})),
        zylcore::geom::RoundToInt(std::max(palette.y + kBelowPalette, kLeastSize.y))};
}

void ToolBarPopupWindow::UI_SizeChanged(RectT<float> const& bounds)
{
    mContainer->UI_SetLocalRectF(bounds);
    RectT<float> inner = bounds;
    mContainer->UI_GetInverseScaleMatrix().Transform(inner);
    mDivider->UI_SetLocalRectF(
        {inner.Left(), inner.Bottom() - kBelowPalette, inner.Width(), kDividerHeight});
    inner.Inset(kMargin, kMargin);

    float const top = inner.Bottom() - kButtonHeight;
    auto const place = [top](UI_Button& button, float left) {
        button.UI_SetLocalRectF({{left, top}, button.UI_GetLocalRectF(true).GetSize()});
    };
    if (mResetButton)
        place(*mResetButton, inner.Left());
    place(*mCancelButton, inner.Right() - mCancelButton->UI_GetLocalRectF(true).Width());
    place(*mOKButton,
        mCancelButton->UI_GetLocalRectF(true).Left() - kMargin
            - mOKButton->UI_GetLocalRectF(true).Width());
    OS_PopupWindow::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
