#include "zylui/containers/UI_TabItem.h"

#include "TabActions.h"
#include "controls/SuppliedPicture.h"
#include "ui/AddShown.h"
#include "ui/MenuKey.h"
#include "zylcore/localization/Localizer.h"
#include "zylcore/text/Convert.h"
#include "zylui/containers/UI_TabTextControl.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/containers/UI_TabWellFlyout.h"
#include "zylui/containers/UI_TabsContainer.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_PictureButton.h"
#include "zylui/controls/UI_StaticImage.h"
#include "zylui/ui/KeyboardEvent.h"

#include <cmath>

namespace zylui::controls {

using zylcore::config::Localizer;
using zylcore::geom::PixelRounding;
using zylcore::utility::HoldIfCounted;

namespace {

constexpr float kLockWidth = 15; // with the gaps beside them
constexpr float kSwatchWidth = 15;

} // namespace

UI_TabItem::UI_TabItem(TabItemActionFunction actionFunction, UI_TabWell const& well,
    wchar_t const* text, bool canClose, bool showGripper)
    : UI_TabItemBase(actionFunction, well)
    , mCanClose(canClose)
    , mShowGripper(showGripper)
    , mTimerID(ui::UI_NodeManager::Get()->GetUniqueTimerID())
{
    SetAccessibleRole(accessibility::kRolePageTab);
    if (text)
        UI_SetNodeID(zylcore::utility::UTF16to8(text));

    auto const supply = [this](auto getImage) {
        return mHeard.Add(
            [this, getImage](UI_PictureSupplyMessage* message) { (this->*getImage)(message); });
    };
    boost::intrusive_ptr<UI_StaticImage> const gripper(new UI_StaticImage);
    gripper->SetImageSupplyFunction(supply(&UI_TabItem::GetGripperImage));
    ChildPushBack(gripper);
    gripper->UI_Show(showGripper);

    auto const addButton = [&](auto getImage, auto press, UTF16String const& toolTip) {
        boost::intrusive_ptr<UI_PictureButton> const button(new UI_PictureButton);
        button->SetImageSupplyFunction(supply(getImage));
        button->SetDisplayBorderNever(true);
        button->SetStrokeSizes({1, 1});
        button->UI_SetToolTip(toolTip);
        button->NotifyWhenChanged(mHeard.Add(
            [this, press](UI_ControlChangedMessage* message) { (this->*press)(message); }));
        ChildPushBack(button);
        return button;
    };
    auto const closebox = addButton(&UI_TabItem::GetCloseboxImage, &UI_TabItem::DoCloseTab,
        Localizer::Get().Localize("$$$/zylui/controls/UI_TabWell/CloseIcon/TooltipString=Close"));
    closebox->SetChangeFocusOnClick(false);
    closebox->UI_Show(canClose);
    addButton(&UI_TabItem::GetLockedImage, &UI_TabItem::DoLock,
        Localizer::Get().Localize(
            "$$$/zylui/controls/UI_TabWell/LockViewerIcon/TooltipString=Toggle Viewer Lock"));

    auto const label = ui::AddShown(*this, new UI_TabTextControl(false));
    label->SetCornerRadius(2);
    label->SetStrokeSizes({1, 1});
    if (text)
        label->SetValueString(text, /*lookUp=*/false);
    label->SetCustomFontSize(GetFontSize());
}

UI_TabItem::~UI_TabItem() = default;

UI_StaticImage const* UI_TabItem::GetGripper() const
{
    return ChildGetAs<UI_StaticImage>(0, /*plain=*/false);
}

UI_PictureButton const* UI_TabItem::GetClosebox() const
{
    return ChildGetAs<UI_PictureButton>(1, /*plain=*/false);
}

UI_PictureButton const* UI_TabItem::GetLockButton() const
{
    return ChildGetAs<UI_PictureButton>(2, /*plain=*/false);
}

UI_TabTextControl const* UI_TabItem::GetTextControl() const
{
    return ChildGetAs<UI_TabTextControl>(3, /*plain=*/false);
}

RectT<Long32> UI_TabItem::GetGlobalGripperRect() const
{
    return GetGripper()->UI_LocalToGlobal(GetGripper()->GetImageRect());
}

// What shows only on the front tab

void UI_TabItem::SetFrontmost(bool frontmost)
{
    if (frontmost == mFrontmost)
        return;
    auto const keepAlive = HoldIfCounted(this);
    mFrontmost = frontmost;
    GetGripper()->UI_Show(mShowGripper && mFrontmost);
    GetClosebox()->UI_Show(mCanClose && mFrontmost);
    UpdateLockVisibility();
    UI_InvalidateAll();
    if (UI_Node* const window = UI_GetParentEventRecipientNode())
        window->Acc_GetAccessibilityHandler().NotifyAccessibleEvent(
            mFrontmost ? accessibility::kAccEventShow : accessibility::kAccEventHide);
}

void UI_TabItem::SetCanClose(bool canClose)
{
    mCanClose = canClose;
    if (mFrontmost || !canClose)
        GetClosebox()->UI_Show(canClose);
}

void UI_TabItem::SetLockable(bool lockable)
{
    if (SetLook_(lockable, mLockable))
        UpdateLockVisibility();
}

void UI_TabItem::UpdateLockVisibility()
{
    GetLockButton()->UI_Show(mLockable && mFrontmost);
}

// The label

UTF16String UI_TabItem::GetText() const
{
    return GetTextControl()->GetValueString();
}

void UI_TabItem::SetText(wchar_t const* text)
{
    GetTextControl()->SetValueString(text ? text : L"", /*lookUp=*/false);
}

void UI_TabItem::SetToolTip(wchar_t const* text)
{
    GetTextControl()->UI_SetToolTip(text ? text : L"");
}

bool UI_TabItem::IsMultitab() const
{
    return GetTextControl()->GetMultitab();
}

void UI_TabItem::SetMultitab(bool multitab)
{
    if (multitab == IsMultitab())
        return;
    GetTextControl()->SetMultitab(multitab);
    UI_InvalidateAll();
}

// Layout

float UI_TabItem::GetPreTextWidth() const
{
    constexpr float kMargin = 10;
    return kMargin + (mLockable ? kLockWidth : 0) + (HasTabColor() ? kSwatchWidth : 0);
}

float UI_TabItem::GetTextWidth() const
{
    constexpr float kMargin = 2;
    constexpr float kPopupArrow = 35; // with its margins

    UTF16String const text = GetText();
    UTF16String const fontName = GetThemeFontName(0);
    PointT<float> const scale = ui::UI_NodeManager::GetConst()->GetScaleMatrix().GetScale();
    if (!mMeasuredText || mMeasuredText->text != text || mMeasuredText->fontName != fontName
        || mMeasuredText->scale != scale) {
        drawbot::FontP const font(
            GetMeasuringSupplier_(), fontName.c_str(), nullptr, GetFontSize());
        mMeasuredText =
            MeasuredText_{text, fontName, scale, font->MeasureStringWidth(text.c_str(), -1)};
    }
    return mMeasuredText->width + (IsMultitab() ? kPopupArrow : kMargin);
}

RectT<float> UI_TabItem::UpdateRect(float left)
{
    auto const keepAlive = HoldIfCounted(this);
    mGivenWidth = GetNeededWidth_();
    RectT<float> frame(left, 0, mGivenWidth, UI_GetLocalRectF(false).Height());
    frame = RectT<float>(RectToWholePixels(frame, PixelRounding::kOutward));
    UI_SetLocalRectF(frame);
    return frame;
}

// Its panel may have a font of its own.
void UI_TabItem::UI_ThemeUpdated(Flags<ULong32> flags)
{
    UI_TabItemBase::UI_ThemeUpdated(flags);
    ui::UI_Node* const tabs = UI_GetParentNode();
    auto* const well = tabs ? dynamic_cast<UI_TabWell*>(tabs->UI_GetParentNode()) : nullptr;
    if (well && mGivenWidth > 0 && mGivenWidth != GetNeededWidth_())
        well->UpdateTabPositions(static_cast<unsigned long long>(UI_GetIndex()), -1);
}

void UI_TabItem::UI_SizeChanged(RectT<float> const& bounds)
{
    constexpr float kGap = 3;
    constexpr float kLabelTop = 2;

    auto const getButtonSize = [](UI_PictureButton const& button) {
        return PointT<float>(button.GetImageRect().GetSize()) + PointT<float>(2, 2); // its frame
    };
    RectT<float> const gripper({4, 5}, PointT<float>(GetGripper()->GetImageRect().GetSize()));
    GetGripper()->UI_SetLocalRectF(gripper);

    PointT<float> lock(gripper.Right() + kGap, 3);
    if (HasTabColor())
        lock.x += kSwatchWidth;
    GetLockButton()->UI_SetLocalRectF({lock, getButtonSize(*GetLockButton())});

    RectT<float> const label(std::floor(GetPreTextWidth()), kLabelTop, std::ceil(GetTextWidth()),
        std::max(0.f, bounds.Height() - kLabelTop));
    GetTextControl()->UI_SetLocalRectF(label);

    GetClosebox()->UI_SetLocalRectF({{label.Right() + kGap, 6}, getButtonSize(*GetClosebox())});
    UI_TabItemBase::UI_SizeChanged(bounds);
}

// Actions

void UI_TabItem::DoCloseTab(UI_ControlChangedMessage*)
{
    SendTabItemAction(GetActionFunction_(), kTabItemAction_Close, UI_GetIndex());
}

// Delete closes it, and the key for menus, or Alt and Down, opens that of the panel. The keys that
// press a button open the menu of its label.
bool UI_TabItem::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    UI_TabWell const* const well = FindTabWell_();
    UI_TabWellFlyout const* const flyout = well ? well->GetFlyout() : nullptr;
    bool const isPress = event.IsActionKeyDown() && !event.IsRepeat() && !IsDisabled();
    if (isPress && GetClosebox()->UI_IsShown() && event.CompareShortcut(ui::kKeyCodeDel, {})) {
        boost::intrusive_ptr<UI_TabsContainer> const tabs(
            dynamic_cast<UI_TabsContainer*>(UI_GetParentNode()));
        DoCloseTab(nullptr);
        if (tabs)
            tabs->ReturnKeysFromPanel_();
        return true;
    }
    if (isPress && mFrontmost && IsMultitab()
        && ui::UI_NodeManager::GetConst()->CompareControlActivateShortcut(event)) {
        DoMultipanedPopup();
        return true;
    }
    bool const opensMenu = ui::IsMenuKey(event)
        || event.CompareShortcut(ui::kKeyCodeDownArrow, Flags<unsigned char>(ui::kModKeyAlt));
    if (!isPress || !opensMenu || !flyout || !flyout->UI_IsShown())
        return UI_TabItemBase::UI_DoKeyboardEvent(target, event);
    SendTabItemAction(
        GetActionFunction_(), kTabItemAction_FlyoutMenu, UI_GetIndex(), GetGlobalRect(*flyout));
    return true;
}

void UI_TabItem::DoLock(UI_ControlChangedMessage*)
{
    SendTabItemAction(GetActionFunction_(), kTabItemAction_ToggleLock, UI_GetIndex());
}

void UI_TabItem::DoMultipanedPopup()
{
    if (IsMultitab())
        SendTabItemAction(GetActionFunction_(), kTabItemAction_MultitabMenu, UI_GetIndex(),
            GetGlobalRect(*GetTextControl()));
}

// A drag that rests on the tab

bool UI_TabItem::UI_HandleDragEnter(PointT<float>, datatransfer::OS_ReceiveData&, Long32&)
{
    constexpr float kSeconds = 0.8f;
    UI_InstallTimer(kSeconds, mTimerID);
    return false;
}

bool UI_TabItem::UI_DoTimerNotify(Long32 id)
{
    if (id != mTimerID)
        return UI_TabItemBase::UI_DoTimerNotify(id);
    return SendTabItemAction(GetActionFunction_(), kTabItemAction_DragHover, UI_GetIndex());
}

// Pictures

void UI_TabItem::GetGripperImage(UI_PictureSupplyMessage* message) const
{
    message->SetImage(GetIcon(*this, GetMeasuringSupplier_(), "SP_Gripper_3x10_N"));
}

void UI_TabItem::GetCloseboxImage(UI_PictureSupplyMessage* message) const
{
    bool const isHot = message->GetStateFlags().IsSet(kControlStateDown | kControlStateRollover);
    message->SetImage(
        GetIcon(*this, GetMeasuringSupplier_(), isHot ? "SP_Close_5x7_R" : "SP_Close_5x7_N"));
}

void UI_TabItem::GetLockedImage(UI_PictureSupplyMessage* message) const
{
    message->SetImage(
        GetIcon(*this, GetMeasuringSupplier_(), mLocked ? "SP_LockAll_Xs_N" : "SP_UnlockAll_Xs_N"));
}

// Tabs are measured before they come into a window.
drawbot::ImageInterface const* UI_TabItem::GetImage(UTF8String const& name) const
{
    return ui::UI_NodeManager::GetConst()->GetImage(
        GetMeasuringSupplier_(), name, drawbot::kImageFilePNG);
}

// UI_Node

bool UI_TabItem::UI_HitTest(PointT<float> const& point) const
{
    return point.x > 0 && UI_TabItemBase::UI_HitTest(point); // the edge belongs to the tab before
}

bool UI_TabItem::UI_WantsKeyboardFocusFromAdvance() const
{
    auto const* const tabs = dynamic_cast<UI_TabsContainer const*>(UI_GetParentNode());
    return !tabs || tabs->IsTabStop_(*this);
}

// AccessibleObject

bool UI_TabItem::Acc_GetName(UTF16String& name) const
{
    name = GetText();
    return true;
}

bool UI_TabItem::Acc_GetState(Flags<ULong32>& state) const
{
    state.Set(accessibility::kAccStateSelectable);
    state.Set(accessibility::kAccStateSelected, mFrontmost);
    return UI_TabItemBase::Acc_GetState(state);
}

bool UI_TabItem::Acc_IsSelected(bool& selected) const
{
    selected = mFrontmost;
    return true;
}

bool UI_TabItem::Acc_Select(Flags<ULong32> selection)
{
    auto const keepAlive = HoldIfCounted(this);
    auto const* const tabs = dynamic_cast<UI_TabsContainer const*>(UI_GetParentNode());
    if (!tabs || IsDisabled() || selection.IsSet(accessibility::kAccSelectRemoveSelection))
        return false;
    tabs->GetTabWell().ChooseTab_(UI_GetIndex());
    return !selection.IsSet(accessibility::kAccSelectTakeFocus)
        || UI_TabItemBase::Acc_Select(selection);
}

} // namespace zylui::controls
