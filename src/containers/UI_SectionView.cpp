#include "zylui/containers/UI_SectionView.h"

#include "ui/PlaceUnlessMoved.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_DisclosureTriangleButton.h"

#include <algorithm>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

constexpr float kSeparation = 1; // between header and content
constexpr float kTriangleSize = 20;

} // namespace

UI_SectionView::UI_SectionView(UTF16String const& label, bool opened)
    : UI_TextControlBase(Flags<unsigned char>(1))
    , mContentView(new UI_SubView)
    , mCustomLabelView(new UI_SubView)
    , mTriangle(new UI_DisclosureTriangleButton)
    , mOpened(opened)
    , mLabel(label)
{
    UI_SetNodeID("UI_SectionView");
    UI_SetClipToSelfEnabled(true); // it may be lower than its header
    ChildPushBack(mCustomLabelView);

    mTriangle->SetAccessibilityName(label);
    mTriangle->SetValue(opened ? kButtonOn : kButtonOff);
    mTriangle->NotifyWhenChangedInteractively(
        mHeard.Add([this](UI_InteractiveControlChangedMessage* message) {
            DisclosureButtonChanged(message);
        }));
    mTriangle->UI_Show(true);
    ChildPushBack(mTriangle);

    mContentView->UI_SetClipToSelfEnabled(true);
    ChildPushBack(mContentView);
    mContentView->UI_Show(opened);
}

UI_SectionView::~UI_SectionView() = default;

// Opened and closed

void UI_SectionView::SetOpened(bool opened)
{
    if (opened == mOpened)
        return;
    auto const keepAlive = HoldIfCounted(this);
    SetTriangle_(opened); // before a listener changes it back
    DoSetOpened(opened);
    SetTriangle_(mOpened); // a subclass may refuse
}

void UI_SectionView::SetTriangle_(bool opened)
{
    mTriangle->SetDownState(opened); // also while it turns, when its value is not yet a new one
    mTriangle->SetValue(opened ? kButtonOn : kButtonOff);
}

void UI_SectionView::DoSetOpened(bool opened)
{
    auto const keepAlive = HoldIfCounted(this);
    mOpened = opened;
    if (mTriangle->GetDownState() != opened) // a subclass has taken its time
        SetTriangle_(opened);
    mContentView->UI_Show(opened);
    UI_InvalidateAll();
    NotifyOfOpenedStateChanged();
}

// The triangle's value changes only after its twirl.
void UI_SectionView::DisclosureButtonChanged(UI_InteractiveControlChangedMessage* message)
{
    if (message->GetChangeMessage() != message->kBeginChange)
        SetOpenedFromUserChange(mTriangle->GetDownState());
}

void UI_SectionView::SetOpenedFromUserChange(bool opened)
{
    if (opened == mOpened)
        return;
    auto const keepAlive = HoldIfCounted(this);
    DoSetOpened(opened);
    if (opened != mOpened)
        SetTriangle_(mOpened);
}

void UI_SectionView::AddOpenedStateChangedCallback(OpenedStateChangedFunction const& function)
{
    mOpenedFunctions.Add(function);
}

void UI_SectionView::NotifyOfOpenedStateChanged()
{
    if (!mOpenedFunctions.empty())
        mOpenedFunctions.Call(boost::intrusive_ptr<UI_SectionView>(this));
}

void UI_SectionView::SetUserOpenable(bool openable)
{
    if (SetAndInvalidateIfChanged(*this, openable, mUserOpenable))
        mTriangle->UI_Show(openable);
}

void UI_SectionView::SetDisclosureTriangleWantsFocus(bool wants)
{
    mTriangle->SetWantsKeyboardFocus(wants);
}

void UI_SectionView::GiveKeyboardFocusToDisclosureTriangle(ui::FocusChangeReason reason)
{
    mTriangle->UI_GainKeyboardFocus(reason);
}

// The look

void UI_SectionView::SetLabel(UTF16String const& label)
{
    mTriangle->SetAccessibilityName(label);
    SetAndInvalidateIfChanged(*this, label, mLabel);
}

void UI_SectionView::SetDrawGradientHeader(bool gradient)
{
    SetAndInvalidateIfChanged(*this, gradient, mDrawGradientHeader);
}

bool UI_SectionView::GetShowBorder() const
{
    return mDrawPolicy.IsClear(kSectionDrawNoFrame | kSectionDrawNoHeaderFill);
}

void UI_SectionView::SetShowBorder(bool show)
{
    SetDrawPolicy(Flags<unsigned char>(show ? 0 : kSectionDrawNoFrame | kSectionDrawNoHeaderFill));
}

void UI_SectionView::SetDrawPolicy(Flags<unsigned char> policy)
{
    SetAndInvalidateIfChanged(*this, policy, mDrawPolicy);
}

// Layout

float UI_SectionView::GetBorder_() const
{
    return mDrawPolicy.IsSet(kSectionDrawNoFrame | kSectionDrawNoInset) ? 0.f : 1.f;
}

PointT<float> UI_SectionView::GetSizeFromContentSize(PointT<float> const& size) const
{
    float const border = GetBorder_();
    return {size.x + 2 * border, size.y + border + mHeaderHeight + kSeparation};
}

RectT<float> UI_SectionView::GetLabelTextRect() const
{
    float const start = GetLabelStart_();
    return {start, 1, std::max(0.f, UI_GetLocalRectF(false).Width() - start), mHeaderHeight};
}

// A closed section is often only as high as its header.
void UI_SectionView::UpdateSize(RectT<float> const& bounds)
{
    auto const keepAlive = HoldIfCounted(this);
    float const border = GetBorder_();
    float const top = mHeaderHeight + kSeparation;
    float const start = GetLabelStart_();
    float const height = std::min(kTriangleSize, mHeaderHeight);
    ui::PlaceUnlessMoved(*mTriangle, mTrianglePlace,
        {bounds.Left(), bounds.Top() + (mHeaderHeight - height) / 2, kTriangleSize, height});
    mContentView->UI_SetLocalRectF({bounds.Left() + border, bounds.Top() + top,
        std::max(0.f, bounds.Width() - 2 * border), std::max(0.f, bounds.Height() - top - border)});
    mCustomLabelView->UI_SetLocalRectF({bounds.Left() + start, bounds.Top() + 1,
        std::max(0.f, bounds.Width() - start), mHeaderHeight});
}

void UI_SectionView::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_SubView::UI_SizeChanged(bounds);
    UpdateSize(bounds);
}

void UI_SectionView::UI_SetLayoutsChildren(bool layoutsChildren)
{
    UI_SubView::UI_SetLayoutsChildren(layoutsChildren);
    mContentView->UI_SetLayoutsChildren(layoutsChildren);
}

void UI_SectionView::UI_SetSubViewLayoutFlags(Flags<unsigned char> flags)
{
    UI_SubView::UI_SetSubViewLayoutFlags(flags);
    mContentView->UI_SetSubViewLayoutFlags(flags);
}

} // namespace zylui::controls
