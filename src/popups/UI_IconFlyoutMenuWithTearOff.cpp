#include "zylui/popups/UI_IconFlyoutMenuWithTearOff.h"

#include "controls/SuppliedPicture.h"
#include "ui/AddShown.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_PictureButton.h"
#include "zylui/themes/Theme.h"
#include "zylui/utility/StringUtils.h"

#include <algorithm>

namespace zylui::controls {

using ui::UI_SubView;

namespace {

// Looks pressed while the mouse is over it.
class TearOffButton : public UI_PictureButton {
public:
    void UI_MouseOverChanged() override
    {
        SetValue(UI_IsMouseOver(/*leafOnly=*/false) ? kButtonOn : kButtonOff);
    }
};

} // namespace

UI_IconFlyoutMenuWithTearOff::UI_IconFlyoutMenuWithTearOff(ui::MessageCallback menuCallback,
    ui::MessageCallback tearOffCallback, drawbot::SupplierInterface const* drawSupplier,
    boost::intrusive_ptr<ui::UI_Node> owner)
    : UI_IconFlyoutMenu(menuCallback, drawSupplier, owner, /*useScrollBars=*/true)
    , mItemView(AddView_("SUBVIEW1"))
    , mTearOffButtonContainer(AddView_("SUBVIEW2"))
    , mTearOffCallback(tearOffCallback)
{
    using namespace zylcore::geom;
    SetPlacements_({{kTopRight, kTopLeft}, {kTopLeft, kTopRight}, {kBottomRight, kBottomLeft},
        {kBottomLeft, kBottomRight}});
    ShouldIgnoreFirstOutsideClick(false);
}

UI_SubView* UI_IconFlyoutMenuWithTearOff::AddView_(char const* id)
{
    auto const view =
        ui::AddShown(*UI_IconFlyoutMenu::GetIconFlyoutMenuItemContainer(), new UI_SubView);
    view->UI_SetNodeID(id);
    return view.get();
}

void UI_IconFlyoutMenuWithTearOff::AddButtons(Rows& rows)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    UI_IconFlyoutMenu::AddButtons(rows);
    RectT<float> const list({0, 0}, GetListSize_());
    RectT<float> const strip(list.Right(), 0, float(mTearOffButtonWidth), list.Height());
    mItemView->UI_SetLocalRectF(list);
    mTearOffButtonContainer->UI_SetLocalRectF(strip);

    ui::UI_Container& parts = *mTearOffButtonContainer;
    auto const isButton = [](auto const& part) {
        return dynamic_cast<TearOffButton const*>(part.get()) != nullptr;
    };
    if (std::none_of(parts.ChildBegin(), parts.ChildEnd(), isButton))
        AddTearOffButton_(); // else people may be pressing it
    (*std::find_if(parts.ChildBegin(), parts.ChildEnd(), isButton))
        ->UI_SetLocalRectF({{0, 0}, strip.GetSize()});
    Widen_(strip.Width());
}

void UI_IconFlyoutMenuWithTearOff::AddTearOffButton_()
{
    auto const button = ui::AddShown(*mTearOffButtonContainer, new TearOffButton);
    button->SetImageSupplyFunction(
        mHeard.Add([this](UI_PictureSupplyMessage* message) { PutImageIcon(message); }));
    button->SetDisplayBorderAlways(true);
    button->SetInsetUndrawnSpace(false);
    button->SetDrawOuterBevelOutline(false);
    button->SetDrawInnerBevelOutline(false);
    button->NotifyWhenChanged(mTearOffCallback);
    button->SetNotificationOnMouseUp(true);
    button->SetSpringLoaded(false);
    button->UI_SetToolTip(utility::LocalizeString("$$$/zylui/controls/Tearoff=Tearoff"));
}

void UI_IconFlyoutMenuWithTearOff::PutImageIcon(UI_PictureSupplyMessage* message)
{
    message->SetImage(GetIcon(*this, UI_GetDrawSupplier(), "SP_TearOff_8x16_N"));
}

bool UI_IconFlyoutMenuWithTearOff::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    auto* const button = dynamic_cast<TearOffButton*>(target);
    if (button)
        button->UI_MouseOverChanged(); // a click has changed its look
    if (!button || !event.IsAction(ui::PointerEvent::kActionUp))
        return UI_IconFlyoutMenu::UI_DoMouseEvent(target, event);
    UI_GainKeyboardFocus(ui::kFocusMouse);
    return true;
}

} // namespace zylui::controls
