/*
 * Paints a push button in one of two shapes and gives its label as its accessible name. UI_Draw
 * reads the control state, fills the background of a pressed button, passes the pressed flag on to
 * DrawRow or DrawTile, and strokes the focus or rollover outline last, so that picture and text
 * can't cover it. Both shapes ask for the picture by name at each paint, and a button without one
 * still shows its label.
 */
#include "CmdButton.h"

#include "zylui/controls/UI_StaticImage.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/ShapeHelpers.h"

namespace zylui::sharedui {

using controls::UI_StaticImage;

namespace {

// They stand on white, whatever the theme.
constexpr drawbot::ColorRGBA kTextColor(0, 1);
constexpr drawbot::ColorRGBA kDownColor(0.88f, 0.88f, 0.85f, 1);
constexpr drawbot::ColorRGBA kMouseOverColor(0.84f, 0.82f, 0.77f, 1);

} // namespace

CmdButton::CmdButton(UTF16String const& label, UTF16String const& imageName,
    ResourcePicturesP pictures, WelcomeDlgVersion version)
    : mLabel(label)
    , mImageName(imageName)
    , mPictures(std::move(pictures))
    , mVersion(version)
{
    UI_SetNodeID("CmdButton");
    SetWantsKeyboardFocus(true);
}

bool CmdButton::Acc_GetName(UTF16String& name) const
{
    name = mLabel;
    // An empty label leaves the name to the base class.
    return !name.empty() || UI_Button::Acc_GetName(name);
}

// Drawing

void CmdButton::DrawTile(bool isDown, drawbot::Drawbot* drawbot) const
{
    constexpr PointT<float> kDownOffset{2, 2};

    // Only the picture shifts while the button is down; the label keeps its place.
    if (auto const image = GetImage())
        UI_StaticImage::Draw(*image, 1, drawbot, isDown ? kDownOffset : PointT<float>(0, 0));
    RectT<float> const bounds = UI_GetLocalRectF(false);
    drawbot::FontP const font(drawbot->GetSupplier(), GetThemeFontName(0).c_str(), L"",
        GetThemeFontSize(DefaultTextSizeId()));
    // The point is the middle of the baseline. At a height of 127, an ascent of 10 and a descent
    // of 3 put it at 114. Nothing is truncated, so a long label runs past the sides.
    drawbot->GetSurface()->DrawString(drawbot::BrushP(drawbot->GetSupplier(), kTextColor), font,
        mLabel.c_str(),
        {bounds.Width() / 2, bounds.Height() - font->GetAscent() - font->GetDescent()},
        drawbot::kTextCenter, drawbot::kTruncateNone, 0);
}

void CmdButton::DrawRow(bool isDown, drawbot::Drawbot* drawbot) const
{
    constexpr PointT<float> kDownOffset{1, 1};

    RectT<float> const bounds = UI_GetLocalRectF(false);
    // Restores the clip on return, so the outline that UI_Draw strokes afterwards isn't cut by it.
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    UI_ClipToRect(bounds, drawbot); // a picture may be higher
    float x = 2 * kRowPadding;
    if (auto const image = GetImage()) {
        // A picture of 24 in a row of 20 starts at -2, so the clip trims it evenly above and
        // below.
        PointT<float> const place(
            x, (bounds.Height() - static_cast<float>(image->GetHeight())) / 2);
        UI_StaticImage::Draw(*image, 1, drawbot, isDown ? place + kDownOffset : place);
        x += static_cast<float>(image->GetWidth());
    }
    // Added without a picture, too: the label then starts at 9, and beside a picture of 16 at 25.
    x += kRowGap;
    drawbot::FontP const font(drawbot->GetSupplier(), GetThemeFontName(0).c_str(), L"",
        GetThemeFontSize(DefaultTextSizeId()));
    // In a row of 100 with x at 25, the label gets 71 before the ellipsis. A row too narrow for it
    // gives 0, not a negative width.
    drawbot->GetSurface()->DrawString(drawbot::BrushP(drawbot->GetSupplier(), kTextColor), font,
        mLabel.c_str(), {x, GetFontBaseline(font, bounds)}, drawbot::kTextLeft,
        drawbot::kTruncateEndEllipsis, std::max(0.f, bounds.Width() - x - 2 * kRowPadding));
}

void CmdButton::UI_Draw(drawbot::Drawbot* drawbot) const
{
    constexpr float kRadius = 2;

    RectT<float> outline = UI_GetLocalRectF(false);
    // The outline is stroked 2 wide along this path, so half of it needs room outside.
    outline.Inset(1, 1);
    if (outline.IsEmpty())
        return;
    drawbot::PathP path;
    GetRoundedRectPath(drawbot->GetSupplier(), outline, kRadius, &path);

    Flags<ULong32> const state = GetControlState(true);
    bool const isDown = state.IsSet(controls::kControlStateDown);
    if (isDown)
        utils::FillPath(drawbot, path, kDownColor);
    mVersion == kWelcomeRows ? DrawRow(isDown, drawbot) : DrawTile(isDown, drawbot);
    // Focus wins over rollover, so only one outline is drawn.
    if (state.IsSet(controls::kControlStateFocused))
        utils::StrokePath(drawbot, path, GetThemeColor(ui::kColorFocusRing), 2);
    else if (state.IsSet(controls::kControlStateRollover))
        utils::StrokePath(drawbot, path, kMouseOverColor, 2);
}

} // namespace zylui::sharedui
