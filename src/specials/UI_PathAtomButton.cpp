#include "UI_PathAtomButton.h"

#include "ui/Cursor.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/drawbot/TruncateString.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"

#include <utility>

namespace zylui::controls {

namespace {

constexpr float kArrowPartWidth = 13;
// Centres the text in what the arrow leaves.
constexpr PointT<float> kOffsetBesideArrow{-kArrowPartWidth / 2, 0};

} // namespace

UI_PathAtomButton::UI_PathAtomButton(UI_PathBar::ActionFunction actionFunc,
    unsigned long long atomIndex, UTF16String const& text, void* data, bool hasArrow,
    bool downstreamOnLeft)
    : mActionFunc(actionFunc)
    , mHasArrow(hasArrow)
    , mDownstreamOnLeft(downstreamOnLeft)
    , mData(data)
    , mAtomIndex(atomIndex)
{
    SetText(text);
    SetDisplayBorderNever(true);
    if (hasArrow)
        SetContentOffset(kOffsetBesideArrow);
}

UI_PathAtomButton::UI_PathAtomButton(boost::intrusive_ptr<UI_PathAtomButton> source)
    : UI_PathAtomButton(source->mActionFunc, source->mAtomIndex, source->GetText(), source->mData,
        source->mHasArrow, source->mDownstreamOnLeft)
{
    mDimmed = source->mDimmed;
    mIsLast = source->mIsLast;
    mSourceAtom = source;
    SetDownState(source->GetDownState());
    SetDisabled(source->IsDisabled());
}

PointT<float> UI_PathAtomButton::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    return {UI_TextButton::UI_GetRecommendedSize(drawbot).x, GetFontSize() + 10};
}

void UI_PathAtomButton::ShortenText(float length)
{
    drawbot::FontP const font(
        GetMeasuringSupplier_(), GetThemeFontName(0).c_str(), nullptr, GetFontSize());
    UTF16String const text = GetText();
    SetText(drawbot::TruncateString(*font.GetImpl(), text.c_str(), drawbot::kTruncateEndEllipsis,
        font->MeasureStringWidth(text.c_str(), -1) - length));
}

UTF16String UI_PathAtomButton::UI_GetToolTip()
{
    UI_PathBar const* const bar = GetPathBar();
    return bar ? bar->GetAtomToolTip(mAtomIndex, mOverArrow) : UTF16String();
}

RectT<float> UI_PathAtomButton::GetArrowRect() const
{
    RectT<float> rect = UI_GetLocalRectF(false);
    rect.SetLeft(rect.Right() - kArrowPartWidth);
    return rect;
}

bool UI_PathAtomButton::UI_DoCursor(ui::UI_Node*, PointT<float> const&, Flags<unsigned char>)
{
    return ui::DisplayCursor(ui::kPointingHandCursor);
}

bool UI_PathAtomButton::UI_DoKeyboardEvent(ui::UI_Node*, ui::KeyboardEvent const& event)
{
    if (!event.IsActionKeyDown() || event.IsRepeat())
        return false;
    UI_PathBar* const bar = GetPathBar();
    if (!bar || !bar->IsPoppedUp()) {
        if (ui::UI_NodeManager::GetConst()->CompareControlActivateShortcut(event) && !IsDisabled())
            Press();
        return !event.CompareCode(ui::kKeyCodeTab);
    }
    bar->ClosePopup();
    return true;
}

// The press

bool UI_PathAtomButton::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    bool const isOverArrow = mHasArrow && GetArrowRect().Contains(event.GetPosition());
    if (std::exchange(mOverArrow, isOverArrow) != isOverArrow)
        UI_DisplayToolTip(/*immediately=*/true); // each part has its own
    if (event.IsLeftButtonSingleDown() && Press())
        return true;
    if (GetValue() != kButtonOn)
        return UI_TextButton::UI_DoMouseEvent(target, event);
    SendHover(event); // else the current atom leaves the mouse to the strip, which is dragged
    return false;
}

bool UI_PathAtomButton::Press()
{
    // The owner may build another path, or remove the bar.
    boost::intrusive_ptr<UI_PathBar> const bar(GetPathBar());
    if (!bar)
        return false;
    bool const closesPopup = bar->IsPoppedUp();
    bool const handled = mActionFunc && *mActionFunc && SendAction(*bar);
    if (bar->IsPoppedUp()) // else it is the owner's
        bar->ClosePopup();
    return handled || closesPopup;
}

bool UI_PathAtomButton::SendAction(UI_PathBar& bar)
{
    boost::intrusive_ptr<UI_PathAtomButton> const atom(mSourceAtom ? mSourceAtom.get() : this);
    if (!mOverArrow) {
        bar.SetDepressed(atom);
        return CallFunction(mActionFunc,
            UI_PathBarAction{kPathBarActionAtomClicked, &bar, mAtomIndex, mData, nullptr});
    }

    // The owner may open a menu, which has closed again when the owner answers. One that is still
    // open from another arrow he closes first.
    bool handled = false;
    bool const isNext = bar.HasPoppedUpControl_();
    zylcore::utility::ScAtEnd const answered([&] {
        if (!handled || isNext)
            bar.SetPoppedUpControl(handled ? atom : nullptr);
    });
    if (!isNext)
        bar.SetPoppedUpControl(atom);
    RectT<float> const arrow = UI_LocalToGlobalF(GetArrowRect());
    handled = CallFunction(
        mActionFunc, UI_PathBarAction{kPathBarActionArrowClicked, &bar, mAtomIndex, mData, &arrow});
    return handled;
}

// The arrow between atoms

UI_PathAtomArrow::UI_PathAtomArrow(UI_PathAtomArrow const& source)
    : mDownstreamOnLeft(source.mDownstreamOnLeft)
{
    SetDisabled(source.IsDisabled());
}

} // namespace zylui::controls
