#include "zylui/progress/ProgressItemViewController.h"

#include "PacedProgressBar.h"
#include "StatusTree.h"
#include "controls/SuppliedPicture.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_PictureButton.h"
#include "zylui/drawbot/ShapeHelpers.h"

#include <utility>

namespace zylui::utility {

using controls::UI_PictureButton;

namespace {

constexpr float kButtonSize = 13;
constexpr char kPaused[] =
    "$$$/zylui/utility/ProgressCategory/ProgressItemViewController/Paused=Paused...";
constexpr char kWaiting[] =
    "$$$/zylui/utility/ProgressCategory/ProgressItemViewController/Waiting=Waiting...";
constexpr char kComplete[] =
    "$$$/zylui/utility/ProgressCategory/ProgressItemViewController/Complete=Complete";
constexpr char kCancel[] =
    "$$$/zylui/utility/ProgressCategory/ProgressItemViewController/CancelProgress=Cancel";
constexpr char kPauseOrResume[] = "$$$/zylui/utility/ProgressCategory/ProgressItemViewController/"
                                  "PauseResumeProgress=Pause/Resume";

UTF16String GetText(UTF16String const& statusMessage, char const* otherwise)
{
    return statusMessage.empty() ? LocalizeString(otherwise) : statusMessage;
}

bool IsPaused(ProgressItem::ProgressState state)
{
    return state == ProgressItem::kProgressStatePaused
        || state == ProgressItem::kProgressStateStopped;
}

// A hidden button would hand the focus on to the next one, which people may press by mistake.
void ShowButton(UI_PictureButton& button, bool show)
{
    if (!show && button.UI_HasKeyboardFocus(false))
        button.UI_LoseKeyboardFocus();
    button.UI_Show(show);
}

} // namespace

ProgressItemViewController::ProgressItemViewController(drawbot::SupplierInterface const* supplier)
    : mSupplier(supplier)
    , mBar(new PacedProgressBar(mHeard.Add([this] {
        if (!mReportedItem->IsComplete()) // which shows already
            ShowReportedItem_();
    })))
    , mStatusText(new controls::UI_StaticText)
    , mCancelButton(MakeButton_(kCancel, &ProgressItemViewController::OnProgressCanceled))
    , mPauseResumeButton(
          MakeButton_(kPauseOrResume, &ProgressItemViewController::OnProgressPausedOrResumed))
    , mPlayIcon(controls::SupplyIcon("SP_Play_Xs_N"))
    , mPauseIcon(controls::SupplyIcon("SP_Pause_Xs_N"))
{
    mCancelButton->SetImageSupplyFunction(controls::SupplyIcon("SP_Close_Xs_N"));
}

ProgressItemViewController::~ProgressItemViewController() = default;

boost::intrusive_ptr<UI_PictureButton> ProgressItemViewController::MakeButton_(
    char const* toolTip, void (ProgressItemViewController::*press)())
{
    boost::intrusive_ptr<UI_PictureButton> button(new UI_PictureButton);
    button->SetWantsKeyboardFocus(true);
    button->UI_SetToolTip(LocalizeString(toolTip));
    button->NotifyWhenChanged(mHeard.Add([this, press](auto*) { (this->*press)(); }));
    return button;
}

// In a cell

void ProgressItemViewController::AttachProgressItemControls(
    boost::intrusive_ptr<ui::UI_SubView> const& parent, CancelFunction const& cancel,
    PauseResumeFunction const& pauseResume, float value, float maximum,
    ProgressItem::ProgressState state, UTF16String const& statusMessage)
{
    if (!parent)
        return;
    mCancelFunction = cancel;
    mPauseResumeFunction = pauseResume;
    PlaceControls_(*parent);
    Show_(value, maximum, state, statusMessage);
}

// The bar and the text share the room that the buttons leave.
void ProgressItemViewController::PlaceControls_(ui::UI_SubView& parent)
{
    RectT<float> const cell = parent.UI_GetLocalRectF(false);
    auto const place = [&](ui::UI_SubView& control, RectT<float> const& frame,
                           unsigned char binding) {
        control.UI_SetLayoutBinding(Flags<unsigned char>(binding));
        control.UI_SetLocalRectF(frame);
        parent.ChildPushBack(&control);
    };
    float const barTop = (cell.Height() - kStatusBarHeight) / 2;
    float const textHeight = GetFontBaseline(GetStatusFont(mSupplier, parent), cell);
    float const buttons = (mCancelFunction ? 1.f : 0.f) + (mPauseResumeFunction ? 1.f : 0.f);
    float const width = std::max(
        0.f, cell.Width() - 2 * kStatusMargin - buttons * (kButtonSize + 2 * kStatusMargin));
    place(*mBar, {kStatusMargin, barTop, width, kStatusBarHeight}, ui::UI_SubView::kBindRightEdge);
    place(*mStatusText,
        {cell.Left() + controls::UI_MultiColumnTree::GetCellTextLeftInset(),
            (cell.Height() - textHeight) / 2, width, textHeight},
        ui::UI_SubView::kBindRightEdge);

    constexpr auto kKeepSize = ui::UI_SubView::kBindLeftEdge | ui::UI_SubView::kBindRightEdge;
    float const x = cell.Width() - kStatusMargin - kButtonSize;
    if (mPauseResumeFunction)
        place(*mPauseResumeButton,
            {mCancelFunction ? x - kButtonSize - kStatusMargin : x, barTop, kButtonSize,
                kButtonSize},
            kKeepSize);
    if (mCancelFunction)
        place(*mCancelButton, {x, (cell.Height() - kButtonSize) / 2, kButtonSize, kButtonSize},
            kKeepSize);
}

void ProgressItemViewController::HideProgressItemControls()
{
    if (!ChangeLook_(Look_::kHidden))
        return;
    mBar->UI_Show(false);
    mStatusText->UI_Show(false);
    ShowButton(*mCancelButton, false);
    ShowButton(*mPauseResumeButton, false);
}

bool ProgressItemViewController::HasKeyboardFocus_() const
{
    return mCancelButton->UI_HasKeyboardFocus(false)
        || mPauseResumeButton->UI_HasKeyboardFocus(false);
}

bool ProgressItemViewController::FocusCancelButton_()
{
    return mCancelFunction && mCancelButton->UI_IsShown()
        && mCancelButton->UI_GainKeyboardFocus(ui::kFocusRestored);
}

// While the controls are hidden, the owner of the cell paints there.
bool ProgressItemViewController::ChangeLook_(Look_ look)
{
    Look_ const before = std::exchange(mLook, look);
    ui::UI_Node* const cell = mBar->UI_GetParentNode();
    if (cell && (before == Look_::kHidden) != (look == Look_::kHidden))
        cell->UI_InvalidateAll();
    return look != before;
}

void ProgressItemViewController::SetLook_(Look_ look, UTF16String const& text)
{
    ChangeLook_(look);
    bool const isRunning = look == Look_::kRunning;
    if (!isRunning)
        mStatusText->SetValue(text);
    if (!isRunning && mBar->IsValueUnknown())
        mBar->SetProgress(0, 100); // ends its stripes
    mPauseResumeButton->SetImageSupplyFunction(LooksPaused_() ? mPlayIcon : mPauseIcon);
    mBar->UI_Show(isRunning);
    mStatusText->UI_Show(!isRunning);
    ShowButton(*mCancelButton, !mCancelFunction.empty());
    ShowButton(*mPauseResumeButton, !mPauseResumeFunction.empty() && look != Look_::kWaiting);
}

// The same whether the job has just reported or its row has come into view
void ProgressItemViewController::Show_(
    float value, float maximum, ProgressItem::ProgressState state, UTF16String const& statusMessage)
{
    if (value > 0 && !(maximum > 0))
        mBar->SetValueUnknown();
    else
        mBar->SetProgress(static_cast<ULong32>(GetPercent(value, maximum)), 100);

    if (IsPaused(state))
        SetLook_(Look_::kPaused, GetText(statusMessage, kPaused));
    else if (maximum > 0 && value == maximum)
        SetLook_(Look_::kFinished, GetText(statusMessage, kComplete));
    else if (value > 0 || mLook == Look_::kRunning)
        SetLook_(Look_::kRunning, {});
    else
        SetLook_(Look_::kWaiting, GetText(statusMessage, kWaiting));
}

// What the job reports

void ProgressItemViewController::WeakRefToStrongRef_OnProgressValueChanged(
    boost::weak_ptr<ProgressItemViewController> const& controller,
    boost::intrusive_ptr<ProgressItem> const& item, UTF16String const& statusMessage)
{
    if (auto const held = controller.lock())
        held->OnProgressValueChanged(item, statusMessage);
}

void ProgressItemViewController::OnProgressValueChanged(
    boost::intrusive_ptr<ProgressItem> const& item, UTF16String const& statusMessage)
{
    mReportedItem = item;
    mReportedMessage = statusMessage;
    if (item->IsComplete())
        ShowReportedItem_();
    else
        mBar->Report();
}

void ProgressItemViewController::ShowReportedItem_()
{
    auto const state = mReportedItem->GetProgressState();
    if (mLook == Look_::kPausedByHost && !IsPaused(state) && !mReportedItem->IsComplete())
        return;
    Show_(mReportedItem->GetValue(), mReportedItem->GetMaxValue(), state,
        state == ProgressItem::kProgressStatePaused ? mReportedItem->GetMessageToShow_()
                                                    : mReportedMessage);
}

// What people ask for. It may end the job and this controller.

void ProgressItemViewController::OnProgressCanceled()
{
    auto const keepAlive = shared_from_this();
    CallFunction(mCancelFunction, keepAlive);
}

void ProgressItemViewController::OnProgressPausedOrResumed()
{
    if (!mPauseResumeFunction)
        return;
    auto const keepAlive = shared_from_this();
    ProgressItem::ProgressState state =
        LooksPaused_() ? ProgressItem::kProgressStateRunning : ProgressItem::kProgressStatePaused;
    CallFunction(mPauseResumeFunction, keepAlive, state);
    if (mLook == Look_::kFinished || mLook == Look_::kHidden)
        return; // meanwhile
    if (!IsPaused(state))
        SetLook_(Look_::kRunning, {});
    else if (!LooksPaused_()) {
        bool const isInItem = mReportedItem && IsPaused(mReportedItem->GetProgressState());
        SetLook_(isInItem ? Look_::kPaused : Look_::kPausedByHost, LocalizeString(kPaused));
    }
}

} // namespace zylui::utility
