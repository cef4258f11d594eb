#include "zylui/popups/UI_PicturePopup.h"
#include "zylui/themes/DefaultTheme.h"

#include "controls/SuppliedPicture.h"
#include "skins/PopupArrow.h"
#include "zylui/controls/DrawButtonPicture.h"
#include "zylui/popups/DrawPicturePoppupParameters.h"

namespace zylui::controls {

using namespace drawbot;

UI_PicturePopup::UI_PicturePopup()
{
    UI_SetNodeID("UI_PicturePopup");
    UI_PicturePopup::SetDrawDivider(false);
}

void UI_PicturePopup::SetDrawDivider(bool draw)
{
    SetDrawPopupArrow(draw);
    UI_Popup::SetDrawDivider(draw);
}

ImageInterface const* UI_PicturePopup::GetImage() const
{
    return GetSuppliedImage_(mImageSupply);
}

RectT<Long32> UI_PicturePopup::GetImageRect() const
{
    return GetImageBounds(GetImage());
}

// Drawing

DrawPicturePoppupParameters::DrawPicturePoppupParameters(UI_PicturePopup const* popup)
    : DrawPopupParameters(popup, /*image=*/nullptr) // an item's
{
    if (popup)
        mPicture = {popup->GetImage(), popup->ShouldDrawPopupArrow(), popup->GetScale(),
            popup->GetAlwaysLightTheme()};
}

// An unknown value looks like any other.
DrawPicturePopup::DrawPicturePopup(bool, bool drawDivider, bool drawArrow, bool alwaysLightTheme,
    PointT<float> const& scale, ImageInterface const* image, float arrowWidth)
    : mDrawDivider(drawDivider)
    , mDrawArrow(drawArrow)
    , mAlwaysLightTheme(alwaysLightTheme)
    , mScale(scale)
    , mImage(image)
    , mArrowWidth(arrowWidth)
{
}

void DrawPicturePopup::Draw(Flags<ULong32> state, RectT<float> const& rect,
    PointT<float> const& offset, Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
    ColorChangeMap const* colorChangeMap) const
{
    auto [picture, arrow] = UI_Popup::GetPopupRectPair(rect, mArrowWidth);
    if (!mDrawDivider && !mDrawArrow) {
        picture = rect;
    } else if (!mDrawDivider && mImage) {
        picture.SetWidth(picture.Width() + 16); // the arrow lies in the corner of the picture
        arrow.Offset(2, 0);
    }
    DrawButtonPicture(mScale, mImage).Draw(state, picture, offset, drawbot, theme, colorChangeMap);

    if (arrow.IsEmpty())
        return;
    ui::Theme const& colors = ui::ThemeOrDefault(theme);
    if (mDrawDivider)
        DrawPopupDivider(drawbot, {arrow.Left() - 1, rect.Top() + 4, 3, rect.Height() - 9},
            GetColorForState(colors, ui::kColorPopupDivider, state),
            GetColorForState(colors, ui::kColorPopupDividerEdge, state), /*hasLastEdge=*/true);
    if (mDrawArrow)
        DrawArrow_(arrow, state, drawbot, colors);
}

void DrawPicturePopup::DrawArrow_(
    RectT<float> rect, Flags<ULong32> state, Drawbot* drawbot, ui::Theme const& theme) const
{
    // Its upper edge ends with whole pixels.
    float const margin = (rect.Width() - kPopupArrowWidth) / 2;
    rect.Offset(margin - float(zylcore::geom::RoundToInt(margin)), 0);
    bool const isHot = state.IsSet(kControlStateRollover) || state.IsSet(kControlStateDown);
    ColorRGBA const black(0, 0, 0, 0.9f);
    DrawPopupTriangle(drawbot, GetPopupArrow(rect),
        mAlwaysLightTheme && !isHot
            ? PopupArrowLook{black, black, ColorRGBA(1, 1, 1, 0.2f), /*shadowOffset=*/-1}
            : GetPopupArrowLook(theme, state));
}

void UI_PicturePopup::UI_Draw(Drawbot* drawbot) const
{
    DrawPicturePoppupParameters params(this);
    params.SetDefaultAppearance(GetDefaultAppearance());
    ChooseFrame(*this, params);
    if (params.IsDown())
        params.SetOffset(params.GetOffset() + GetDownOffset());
    Draw(params, drawbot);
    UI_Node::UI_Draw(drawbot);
}

void UI_PicturePopup::Draw(DrawPicturePoppupParameters const& params, Drawbot* drawbot)
{
    DrawPicturePopup const face(params.GetValueUnknown(), params.GetDrawDivider(),
        params.GetDrawArrow(), params.GetAlwaysLightTheme(), params.GetScale(), params.GetImage(),
        params.GetArrowWidth());
    DrawWithFace_(params, face, drawbot);
}

} // namespace zylui::controls
