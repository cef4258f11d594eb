#include "GetScreenSize.h"
#include "zylui/dialogs/UI_MessageBox.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/layout/ControlLayouts.h"
#include "zylui/layout/StrategicLayoutDecorator.h"

namespace zylui::dialogs {

using boost::intrusive_ptr;
using layout::AlignHorizontallyCentered;
using layout::AlignVerticallyCentered;
using layout::LayoutJoiner;
using layout::SmartLayout;

namespace {

// As wide as its button was made for the text that it shows with its letter.
class AnswerLayout : public layout::UI_TextButtonLayout {
public:
    using TextButtonLayoutT::TextButtonLayoutT;

    PointT<float> GetInitialSize() override
    {
        PointT<float> const size = TextButtonLayoutT::GetInitialSize();
        return {std::max(size.x, GetNode()->UI_GetLocalRectF(true).Width()), size.y};
    }
};

} // namespace

// Icon and message side by side, the buttons below at the right
void UI_MessageBox::PopulateControls()
{
    auto const* const supplier = UI_GetDrawSupplier();
    auto const pass = layout::ExtraSpace_Pass::GetSharedPtr();
    auto const below = layout::LayoutPlacement_BelowDO::GetSharedPtr();

    SetContentSize({kLeftAndRightMargins, kTopAndBottomMargins}); // until the box is shown
    if (mText)
        mTextDecorator =
            new LayoutJoiner(new layout::UI_TextLayout(
                                 mText, {std::max(kMaxTextWidth, mMinimumSize.x), 0}, supplier),
                nullptr, below, layout::ExtraSpace_Keep::GetSharedPtr());
    else // a subclass inserts its own message
        mTextDecorator = new layout::SpacerOnTheBottom(nullptr, 0, false);
    mLayout = mTextDecorator;

    if (mIconImage) {
        mIconDecorator = new layout::SpacerOnTheLeft(mLayout, kSpaceBetweenIconAndText, false);
        PointT<float> const size(mIconImage->GetImageRect().GetSize());
        intrusive_ptr<SmartLayout> const icon(
            new AlignHorizontallyCentered(new layout::UI_NodeLayout(mIconImage, size)));
        mLayout = new LayoutJoiner(new layout::SpacerOnTheBottom(icon, 0, true), mIconDecorator,
            layout::LayoutPlacement_LeftOfDO::GetSharedPtr(), pass);
    }
    mPreButtonDecorator = new layout::SpacerOnTheBottom(mLayout, kRowSpacingAboveAndBelow, false);
    mLayout = mPreButtonDecorator;

    intrusive_ptr<SmartLayout> row;
    for (ButtonInfo const& info : mButtons) {
        if (row)
            row = new layout::SpacerOnTheRight(row, kTextButtonSpacingBetween, false);
        intrusive_ptr<SmartLayout> const button(
            new AnswerLayout(info.button, {kTextButtonWidth, kTextButtonHeight}, supplier));
        row = new LayoutJoiner(new AlignHorizontallyCentered(new AlignVerticallyCentered(button)),
            row, layout::LayoutPlacement_RightOfDO::GetSharedPtr(), pass);
    }
    if (row)
        mLayout =
            new LayoutJoiner(new layout::SpacerOnTheLeft(new AlignVerticallyCentered(row), 0, true),
                mLayout, below, pass);
    mLayout = new layout::SpacerOnAllSides(mLayout, kTopAndBottomMargins);
}

// Below the message, in its column
void UI_MessageBox::PopulateCheckbox()
{
    auto const& column = mIconDecorator ? mIconDecorator : mPreButtonDecorator;
    column->InsertLayoutDecorator(
        new layout::SpacerOnTheBottom(nullptr, kRowSpacingAboveAndBelow, false));
    column->InsertLayoutDecorator(new LayoutJoiner(
        new layout::UI_CheckboxLayout(mCheckbox, {0, kCheckboxHeight}, UI_GetDrawSupplier()),
        nullptr, layout::LayoutPlacement_BelowDO::GetSharedPtr(),
        layout::ExtraSpace_Pass::GetSharedPtr()));
}

// The layout has units of its own, the window has pixels.
void UI_MessageBox::LayOut_(RectT<float> bounds)
{
    GetViewContainer()->UI_GetInverseScaleMatrix().Transform(bounds);
    if (intrusive_ptr<SmartLayout> const layout = mLayout)
        layout->SetLocation(bounds);
}

void UI_MessageBox::UpdateSmartLayout()
{
    constexpr float kScrollBarAndMargins = 28;
    if (!mLayout) // a subclass places its controls
        return OS_Dialog::Center();
    PointT<float> size = mLayout->GetInitialSize();
    size = {std::max(size.x, mMinimumSize.x), std::max(size.y, mMinimumSize.y)};
    OS_Dialog::Center(); // its monitor says how high it may be
    float const greatest =
        GetScreenSize(*this).y - kHeightBelowMonitorHeightRequiringVerticalScrollbars;
    bool const scrolls = size.y > greatest;
    float const besideLines = scrolls ? kScrollBarAndMargins : 0;
    SetContentSize({size.x + besideLines, std::min(size.y, greatest)});
    LayOut_(GetViewContainer()->UI_GetLocalRectF(false));
    if (mText) {
        mScrollingText->UI_SetLocalRectF(mText->UI_GetLocalRectF(true));
        mScrollingText->UI_Show(scrolls);
        mText->UI_Show(!scrolls);
    }
    OS_Dialog::Center();
}

void UI_MessageBox::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_Dialog::UI_SizeChanged(bounds);
    if (GetViewContainer())
        LayOut_(bounds);
}

} // namespace zylui::dialogs
