/*
 * Builds the controls that show a message box's text and the nested layout that sizes and places
 * icon, message, checkbox and buttons. PopulateControls wraps layouts from the inside out, each
 * new one taking the former as its inner part, and leaves the outermost in mLayout.
 * PopulateCheckbox inserts into decorators that PopulateControls has kept, so it has to come
 * later. UpdateSmartLayout asks the tree for its size, limits that to the screen and places the
 * controls, while a later size change only places them again.
 */
#include "GetScreenSize.h"
#include "Named.h"
#include "zylcore/text/Text.h"
#include "zylui/dialogs/UI_MessageBox.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/layout/ControlLayouts.h"
#include "zylui/layout/StrategicLayoutDecorator.h"

#include <tuple>
#include <utility>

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
        // The button's present frame sets a lower limit for the width: a measured 70 beside a
        // frame of 90 gives 90. The height stays as measured.
        PointT<float> const size = TextButtonLayoutT::GetInitialSize();
        return {std::max(size.x, GetNode()->UI_GetLocalRectF(true).Width()), size.y};
    }
};

// More than any screen shows, as the text control keeps them. People would wait until the others
// are measured.
UTF16String GetFirstLines(UTF16String const& text)
{
    // Each pass moves end to the next newline. In "a\nb" it goes to 1 and then to npos, which ends
    // the loop and makes substr take the whole text. A text with more lines is cut just before the
    // last newline found.
    std::size_t end = 0;
    for (int line = 0; line < 1000 && end != UTF16String::npos; ++line)
        end = text.find(L'\n', end + 1);
    UTF16String lines = text.substr(0, end);
    // Setting and comparing must use the same conversion, since UpdateSmartLayout takes a
    // difference from the control's value for a new text.
    zylcore::utility::ConvertLineEndings(0, lines);
    return lines;
}

// Its owner may write another message, or in another font, before the box opens or in the open one.
class MessageLayout : public layout::UI_TextLayout {
public:
    // mMeasured starts with the look at construction, so GetInitialSize measures again only if
    // that has changed since.
    MessageLayout(intrusive_ptr<controls::UI_StaticText> const& text, float width,
        drawbot::SupplierInterface const* supplier)
        : UI_TextLayout(text, {width, 0}, supplier)
        , mText(text)
        , mWidth(width)
        , mSupplier(supplier)
        , mMeasured(GetLook())
    {
    }

    PointT<float> GetInitialSize() override
    {
        // The exchange stores the new look and returns the old one, so one change costs one
        // measurement. A temporary layout of the same width does it, and its result replaces
        // mInitialSize for the calls that follow.
        if (Look const look = GetLook(); std::exchange(mMeasured, look) != look)
            mInitialSize =
                intrusive_ptr<SmartLayout>(new UI_TextLayout(mText, {mWidth, 0}, mSupplier))
                    ->GetInitialSize();
        return mInitialSize;
    }

private:
    using Look = std::tuple<UTF16String, UTF16String, float>;
    Look GetLook() const
    {
        // Only these three values are compared. Another property that changes the text's extent
        // would have to join the tuple to bring about a new measurement.
        return {mText->GetValue(), mText->GetFontStyleName(), mText->GetFontSize()};
    }

    intrusive_ptr<controls::UI_StaticText> const mText;
    float const mWidth;
    drawbot::SupplierInterface const* const mSupplier;
    Look mMeasured;
};

} // namespace

void UI_MessageBox::InitTextMessage()
{
    mText = new controls::UI_StaticText;
    mText->SetIsMultiline(true);
    mText->SetValue(GetFirstLines(mMessage));
    mText->UI_SetNodeID("Message");
    GetViewContainer()->ChildPushBack(mText);
    mText->UI_Show(true);

    UTF16String title;
    Acc_GetName(title);
    mScrollingText = new NamedTextEdit(title,
        Flags<ULong32>(controls::kEditTextFlag_Multiline | controls::kEditTextFlag_VerticalScrollBar
            | controls::kEditTextFlag_ReadOnly));
    // This control gets the whole message, not just the first lines, because it can scroll.
    mScrollingText->SetValue(mMessage);
    mScrollingText->UI_SetNodeID("Message With Scrollbar");
    GetViewContainer()->ChildPushBack(mScrollingText);
}

// Icon and message side by side, the buttons below at the right
void UI_MessageBox::PopulateControls()
{
    auto const* const supplier = UI_GetDrawSupplier();
    auto const pass = layout::ExtraSpace_Pass::GetSharedPtr();
    auto const below = layout::LayoutPlacement_BelowDO::GetSharedPtr();

    SetContentSize({kLeftAndRightMargins, kTopAndBottomMargins}); // until the box is shown
    if (mText)
        mTextDecorator = new LayoutJoiner(
            new MessageLayout(mText, std::max(kMaxTextWidth, mMinimumSize.x), supplier), nullptr,
            below, layout::ExtraSpace_Keep::GetSharedPtr());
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
    // Kept in a member because PopulateCheckbox inserts here when there is no icon.
    mPreButtonDecorator = new layout::SpacerOnTheBottom(mLayout, kRowSpacingAboveAndBelow, false);
    mLayout = mPreButtonDecorator;

    intrusive_ptr<SmartLayout> row;
    // The row grows by one button at a time with a gap before each but the first, so three buttons
    // get two gaps. Without buttons row stays null and no button row is joined below.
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
    // With an icon the checkbox joins the text beside it; otherwise the column is everything above
    // the buttons.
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
    // The local reference holds the layout while it places its controls, even if mLayout is
    // replaced meanwhile. Without a layout nothing is moved.
    if (intrusive_ptr<SmartLayout> const layout = mLayout)
        layout->SetLocation(bounds);
}

void UI_MessageBox::UpdateSmartLayout()
{
    constexpr float kScrollBarAndMargins = 28;
    if (!mLayout) // a subclass places its controls
        return OS_Dialog::Center();
    // A different value means that the owner wrote into the static control, so that text becomes
    // the message of both controls. An unchanged one must not be copied back, since it may hold
    // only the first lines of mMessage.
    if (mText && mText->GetValue() != GetFirstLines(mMessage)) {
        mMessage = mText->GetValue();
        mScrollingText->SetValue(mMessage);
    }
    PointT<float> size = mLayout->GetInitialSize();
    size = {std::max(size.x, mMinimumSize.x), std::max(size.y, mMinimumSize.y)};
    OS_Dialog::Center(); // its monitor says how high it may be
    float const greatest =
        GetScreenSize(*this).y - kHeightBelowMonitorHeightRequiringVerticalScrollbars;
    // If greatest is 800, a layout of 400 by 1000 scrolls and gets a content size of 428 by 800,
    // while one of 400 by 500 keeps its size.
    bool const scrolls = size.y > greatest;
    float const besideLines = scrolls ? kScrollBarAndMargins : 0;
    SetContentSize({size.x + besideLines, std::min(size.y, greatest)});
    LayOut_(GetViewContainer()->UI_GetLocalRectF(false));
    if (mText) {
        // The scrolling control isn't part of the layout. It borrows the frame that LayOut_ has
        // just given the static text, and only one of the two is shown.
        mScrollingText->UI_SetLocalRectF(mText->UI_GetLocalRectF(true));
        mScrollingText->UI_Show(scrolls);
        mText->UI_Show(!scrolls);
    }
    OS_Dialog::Center();
}

void UI_MessageBox::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_Dialog::UI_SizeChanged(bounds);
    // LayOut_ needs the view container for its matrix, so a size change without one stops here.
    if (GetViewContainer())
        LayOut_(bounds);
}

} // namespace zylui::dialogs
