#include "zylui/specials/UI_PathBar.h"

#include "UI_PathAtomButton.h"
#include "UI_WholePathPopup.h"
#include "ui/GetRecommendedSize.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/containers/UI_PlacardView.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/ui/MouseEvent.h"

#include <algorithm>
#include <utility>

namespace zylui::controls {

using zylcore::config::ErrorManager;
using zylcore::utility::HoldIfCounted;

namespace {

constexpr float kEllipsesWidth = 18;

// The atom at the end of the path, or null
UI_PathAtomButton* GetLastAtom(std::vector<boost::intrusive_ptr<UI_ControlView>> const& path)
{
    return path.empty() ? nullptr : dynamic_cast<UI_PathAtomButton*>(path.back().get());
}

} // namespace

// Shows that there are more atoms at one end of a path bar, and opens the whole path.
class UI_PathEllipses : public UI_TextButton {
public:
    UI_PathEllipses()
    {
        SetText(L"...");
        SetDisplayBorderNever(true);
    }

    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override
    {
        boost::intrusive_ptr<UI_PathBar> const bar(FindPathBar(*this)); // the owner may remove it
        bool const mayOpen = bar && bar->MayReopenPopup_();
        bool const handled = UI_TextButton::UI_DoMouseEvent(target, event);
        if (!event.IsLeftButtonSingleDown())
            return handled;
        if (mayOpen)
            bar->OpenWholePathPopup();
        return true;
    }

    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        DrawTextButtonParameters params(this);
        if (params.IsDown())
            params.SetOffset(params.GetOffset() + GetDownOffset());
        DrawPathFace(params, params.IsDown() || params.IsRollover(), drawbot);
        UI_Node::UI_Draw(drawbot);
    }
};

UI_PathBar::UI_PathBar()
    : mLeftEllipses(new UI_PathEllipses)
    , mRightEllipses(new UI_PathEllipses)
    , mPlacard(new UI_PlacardView(
          UI_PlacardView::kPlacardHorizontal, /*gap=*/0, ui::kColorWindow, kPathThickness))
    , mScrollView(new UI_ScrollView(
          Flags<ULong32>(kScrollViewNoVerticalScrollBar | kScrollViewPanWithLeftButton), mPlacard))
{
    UI_SetNodeID("UI_PathBar");
    UI_SetClipToSelfEnabled(true);
    for (UI_SubView* const child : std::initializer_list<UI_SubView*>{
             mScrollView.get(), mLeftEllipses.get(), mRightEllipses.get()}) {
        child->UI_Show(true);
        ChildPushBack(child);
    }
    mScrollView->NotifyWhenChangedInteractively(mHeard.Add(
        [this](UI_InteractiveControlChangedMessage* message) { ScrollBarChanged(message); }));
}

UI_PathBar::~UI_PathBar() = default;

boost::intrusive_ptr<UI_PlacardView> UI_PathBar::GetPlacard() const
{
    return mPlacard;
}

// The path

UI_ScUpdatePathBar::UI_ScUpdatePathBar(UI_PathBar* bar)
    : mPathBar(bar)
    , mKeepAlive(HoldIfCounted(bar))
{
    mPathBar->StartAdding();
}

UI_ScUpdatePathBar::~UI_ScUpdatePathBar()
{
    ErrorManager::Get().Run([this] { mPathBar->FinishAdding(); });
}

UI_PathBar::Seen_ UI_PathBar::GetSeen_() const
{
    Seen_ seen;
    for (auto const& part : mPath) {
        if (auto const* const atom = dynamic_cast<UI_PathAtomButton const*>(part.get()))
            seen.path.push_back(atom->GetText());
    }
    if (mDepressed)
        seen.current = mDepressed->UI_GetIndex();
    seen.left = mScrollView->GetViewedContentRectF().Left();
    return seen;
}

void UI_PathBar::StartAdding()
{
    if (mUpdateCount++ == 0)
        mBefore = GetSeen_();
    if (IsPoppedUp())
        ClosePopup(); // it acts for the atoms that go now
    mDepressed = nullptr;
    mPoppedUpControl = nullptr;
    mPath.clear();
    mPlacard->DeleteChildren();
    mPlacard->UI_SetLocalRectF({0, 0, 0, kPathThickness});
    mScrollView->SetContentRectF({0, 0, 0, kPathThickness});
}

boost::intrusive_ptr<UI_TextButton> UI_PathBar::AddPathAtom(
    drawbot::SupplierInterface const* supplier, UTF16String const& text, void* data,
    boost::intrusive_ptr<drawbot::ImageInterface>, bool hasArrow, bool depressed)
{
    std::size_t const index = mPath.size();
    UI_PathAtomButton const* const last = GetLastAtom(mPath);
    if (last && !last->HasArrow())
        AddToPath_(new UI_PathAtomArrow(mDownstreamOnLeft), kPathArrowWidth);

    boost::intrusive_ptr<UI_PathAtomButton> const atom(
        new UI_PathAtomButton(mActionFunc, index, text, data, hasArrow, mDownstreamOnLeft));
    float const width = ui::GetRecommendedSize(*atom, supplier).x;
    AddToPath_(atom, hasArrow ? width + kPathArrowWidth : width);
    if (depressed)
        SetDepressed(atom);
    return atom;
}

void UI_PathBar::AddToPath_(boost::intrusive_ptr<UI_ControlView> const& control, float width)
{
    mPath.push_back(control);
    mPlacard->AddChildToPlacard(control, width);
    mScrollView->SetContentRectF(mPlacard->UI_GetLocalRectF(true));
}

void UI_PathBar::FinishAdding()
{
    --mUpdateCount;
    if (auto* const last = GetLastAtom(mPath))
        last->SetIsLast(true);
    Seen_ const now = GetSeen_();
    if (now.path == mBefore.path && now.current == mBefore.current) { // people may have scrolled it
        PlaceParts_(UI_GetLocalRectF(false));
        float const left = mScrollView->GetViewedContentRectF().Left();
        mScrollView->OffsetScroll({left - mBefore.left, 0}, nullptr, nullptr, /*updateNow=*/false);
        SyncEllipsesVisibility();
    } else {
        Layout(UI_GetLocalRectF(false));
    }
    ResetDownstreamDimming();
}

// The current atom

void UI_PathBar::SetDepressed(boost::intrusive_ptr<ui::UI_Node> atom)
{
    auto const keepAlive = HoldIfCounted(this);
    auto const latch = [](boost::intrusive_ptr<ui::UI_Node> const& node, bool latched) {
        if (auto* const button = dynamic_cast<UI_Button*>(node.get())) {
            button->SetValue(latched ? kButtonOn : kButtonOff);
            button->SetSpringLoaded(!latched);
        }
    };
    latch(std::exchange(mDepressed, atom), false);
    latch(atom, true);
    if (mUpdateCount > 0)
        return;
    ResetDownstreamDimming();
    ScrollDepressedIntoView();
}

void UI_PathBar::ScrollDepressedIntoView()
{
    if (!mDepressed)
        return;
    mScrollView->ScrollIntoView(mDepressed->UI_GetLocalRectF(true), /*updateNow=*/true);
    SyncEllipsesVisibility();
}

// All before the current atom is on one side of it, the atom itself and the rest on the other.
void UI_PathBar::ResetDownstreamDimming()
{
    if (!mDownstreamDimmed)
        return;
    bool dimmed = mDownstreamOnLeft;
    for (auto const& part : mPath) {
        if (part == mDepressed)
            dimmed = !dimmed;
        if (auto* const atom = dynamic_cast<UI_PathAtomButton*>(part.get()))
            atom->SetDimmed(dimmed);
        else
            part->UI_SetDisabled(dimmed);
    }
}

// Layout

void UI_PathBar::UI_SizeChanged(RectT<float> const& bounds)
{
    Layout(bounds);
    UI_SubView::UI_SizeChanged(bounds);
}

void UI_PathBar::Layout(RectT<float> const& bounds)
{
    PlaceParts_(bounds);
    ScrollDepressedIntoView(); // paints at once
    SyncEllipsesVisibility();
}

void UI_PathBar::PlaceParts_(RectT<float> const& bounds)
{
    constexpr float kMargin = 2;

    float const height = std::max(bounds.Height() - 2 * kMargin, 0.f);
    float const room = std::max(bounds.Width() - 2 * kEllipsesWidth, 0.f);
    mLeftEllipses->UI_SetLocalRectF({bounds.GetOrigin(), {kEllipsesWidth, height}});
    mRightEllipses->UI_SetLocalRectF(
        {bounds.Right() - kEllipsesWidth, bounds.Top(), kEllipsesWidth, height});
    mScrollView->UI_SetLocalRectF({bounds.Left() + kEllipsesWidth, bounds.Top() + kMargin,
        std::min(room, mScrollView->GetContentRectF().Width()), height});
    mScrollView->Update();
}

void UI_PathBar::SyncEllipsesVisibility()
{
    bool const hasRoom = mScrollView->UI_GetLocalRectF(false).Width() > 0;
    UI_ScrollBar const& bar = *mScrollView->GetScrollBarX();
    mLeftEllipses->UI_Show(hasRoom && bar.GetExtent().first < bar.GetValue().first);
    mRightEllipses->UI_Show(hasRoom && bar.GetValue().second < bar.GetExtent().second);
}

void UI_PathBar::ScrollBarChanged(UI_InteractiveControlChangedMessage* message)
{
    if (message->GetChangeMessage() == UI_InteractiveControlChangedMessage::kContinueChange)
        SyncEllipsesVisibility();
}

PointT<float> UI_PathBar::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    UI_PathAtomButton const atom(nullptr, 0, L"M", nullptr, /*hasArrow=*/false, mDownstreamOnLeft);
    PointT<float> const size = atom.UI_GetRecommendedSize(drawbot);
    return {size.x, size.y + 4};
}

// Popups

void UI_PathBar::SetPoppedUpControl(boost::intrusive_ptr<ui::UI_Node> atom)
{
    if (std::exchange(mPoppedUpControl, atom) != atom)
        mPlacard->UI_InvalidateAll();
}

void UI_PathBar::OpenWholePathPopup()
{
    auto const keepAlive = HoldIfCounted(this);
    if (!IsPoppedUp() && UI_AreAllParentsVisible() && UI_IsEnabled())
        OpenPopup(new UI_WholePathPopup(UI_GetDrawSupplier(), this));
}

// Drawing

void UI_PathBar::UI_Draw(drawbot::Drawbot* drawbot) const
{
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    RectT<float> const bounds = UI_GetLocalRectF(false);
    DrawPathBackground(*this, drawbot);
    if (mHasBottomDivider) { // in the two rows that the strip leaves free
        auto const [rect, unit] = utils::FitToPixels(drawbot->GetSurface(), bounds);
        RectT<float> line(rect.Left(), rect.Bottom() - 2 * unit, rect.Width(), unit);
        utils::DrawRect(drawbot, line, GetThemeColor(ui::kColorDividerDark));
        utils::DrawRect(drawbot, line.Offset(0, unit), GetThemeColor(ui::kColorDividerLight));
    }
    UI_SubView::UI_Draw(drawbot);
}

} // namespace zylui::controls
