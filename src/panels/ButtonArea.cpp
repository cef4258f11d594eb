/*
 * Holds command buttons and places them either as tiles from left to right or as rows from top to
 * bottom, depending on mVersion. mSize grows as buttons are added and serves as the next tile's
 * position, while a row's position comes from the number of children.
 */
#include "ButtonArea.h"

#include "ui/AddShown.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/FontP.h"

#include <cmath>

namespace zylui::sharedui {

ButtonArea::ButtonArea(Background background, ResourcePicturesP pictures, WelcomeDlgVersion version)
    : mBackground(background)
    , mPictures(std::move(pictures))
    , mVersion(version)
{
    UI_SetNodeID("ButtonArea");
}

// The next tile. The area is as wide as what it holds, with the margin before the first one.
RectT<float> ButtonArea::PlaceTile()
{
    constexpr float kWidth = 145;
    constexpr float kMargin = 5;

    RectT<float> const frame(mSize.x, kMargin, kWidth, kEmptySize.y - 2 * kMargin);
    // Moved on after the frame is made, as the old width is where this tile begins.
    mSize.x += kWidth;
    return frame;
}

RectT<float> ButtonArea::PlaceRow(UTF16String const& label)
{
    constexpr float kHeight = 19 + 2 * CmdButton::kRowPadding;
    constexpr float kUsualWidth = 270;
    constexpr float kPictureWidth = 22;

    float width = kUsualWidth;
    // The label is measured only without a background; other rows have the usual width.
    if (mBackground == kNone && !label.empty()) {
        drawbot::FontP const font(UI_GetDrawSupplier(), GetThemeFontName(0).c_str(), L"",
            GetThemeFontSize(controls::UI_ControlView::DefaultTextSizeId()));
        width = std::round(
            font->MeasureStringWidth(label.c_str(), -1) + kPictureWidth + 3 * CmdButton::kRowGap);
    }
    // Counts the children before the new button is one of them, so the first row is at 0.
    float const top = kHeight * static_cast<float>(ChildSize());
    mSize = {width + 1, top + kHeight};
    return {0, top, width, kHeight};
}

boost::intrusive_ptr<CmdButton> ButtonArea::AddButton(
    UTF16String const& label, UTF16String const& imageName, UTF16String const& toolTip)
{
    // The frame is an argument and thus worked out before AddShown runs, which PlaceRow's count
    // relies on.
    auto const button = ui::AddShown(*this, new CmdButton(label, imageName, mPictures, mVersion),
        mVersion == kWelcomeRows ? PlaceRow(label) : PlaceTile());
    button->UI_SetToolTip(toolTip);
    return button;
}

void ButtonArea::RemoveAllButtons()
{
    DeleteChildren();
    // Without this the next tile would begin where the removed ones ended.
    mSize = kEmptySize;
}

void ButtonArea::SetButtonsImage(UTF16String const& newName, UTF16String const& oldName)
{
    for (std::size_t i = 0; i < ChildSize(); ++i) {
        auto* const button = dynamic_cast<CmdButton*>(ChildGet(i).get());
        // An empty oldName matches whatever image a button has.
        if (button && (oldName.empty() || oldName == button->GetImageName()))
            button->SetImageName(newName);
    }
}

void ButtonArea::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (mBackground == kWhite)
        utils::DrawRect(drawbot, UI_GetLocalRectF(false), {1, 1});
    // Drawn after the white background, which would otherwise cover it.
    UI_SubView::UI_Draw(drawbot);
}

} // namespace zylui::sharedui
