#include "zylui/popups/DrawPopup.h"

#include "skins/PaintedMark.h"
#include "skins/PopupArrow.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/popups/AlignSizeInRect.h"
#include "zylui/popups/DrawPopupParameters.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/themes/DefaultTheme.h"

#include <cmath>

namespace zylui::controls {

using namespace drawbot;

DrawPopup::DrawPopup(bool valueUnknown, bool editable, bool drawContainer, bool drawDivider,
    wchar_t const* text, ImageInterface const* image, Long32 iconColumnWidth, float fontSize,
    TextAlignment textAlignment, TextTruncation textTruncation, bool arrowPointsRight,
    bool itemHasColor, bool isCustomControl, ColorRGBA const& itemColor,
    PointT<float> const& swatchSize, bool tightMargins, float arrowWidth)
    : mValueUnknown(valueUnknown)
    , mEditable(editable)
    , mDrawContainer(drawContainer)
    , mDrawDivider(drawDivider)
    , mText(text ? text : L"")
    , mImage(image)
    , mIconColumnWidth(static_cast<float>(iconColumnWidth))
    , mFontSize(fontSize)
    , mTextAlignment(textAlignment)
    , mTextTruncation(textTruncation)
    , mArrowPointsRight(arrowPointsRight)
    , mItemHasColor(itemHasColor)
    , mIsCustomControl(isCustomControl)
    , mItemColor(itemColor)
    , mSwatchSize(swatchSize)
    , mTightMargins(tightMargins)
    , mArrowWidth(arrowWidth)
{
}

struct DrawPopup::Painter_ {
    DrawPopup const& face;
    Flags<ULong32> state;
    RectT<float> rect;
    PointT<float> offset;
    Drawbot* drawbot;
    ui::Theme const& theme;
    ColorChangeMap const* colorChangeMap;

    ColorRGBA const& GetColor(ui::UI_Color id) const
    {
        return theme.GetColor(UI_GetColorFromChangeMap(id, colorChangeMap));
    }

    bool IsField() const { return face.mEditable && face.mDrawContainer; }

    // What the text leaves free for the picture. A field begins in the same place for each item.
    float GetPictureRoom() const
    {
        bool const hasPicture = face.mItemHasColor || face.mImage;
        return hasPicture || (IsField() && face.mIconColumnWidth > 0) ? face.mIconColumnWidth + 3
                                                                      : 0;
    }

    void DrawPicture(float left) const
    {
        ImageInterface const* const image = face.mImage;
        if (!face.mItemHasColor && !image)
            return;
        PointT<float> const size = face.mItemHasColor
            ? face.mSwatchSize
            : PointT<float>(float(image->GetWidth()), float(image->GetHeight()));
        RectT<float> const column(
            rect.Left() + left, rect.Top() + 2, face.mIconColumnWidth, rect.Height() - 4);
        RectT<float> const place =
            AlignSizeInRect(column, size, /*margin=*/0, kIconAlignLeft, kIconAlignMiddle);

        ScSaveSurfaceState const saved(drawbot->GetSurface());
        if (face.mItemHasColor) {
            utils::DrawOutline(
                drawbot, place, ui::GetColor(ui::kColorStrongOutline), 0, utils::kAllEdges, 1);
            utils::DrawRect(drawbot, InsetRect(place, 1.f), face.mItemColor);
        } else {
            drawbot->GetSurface()->SetInterpolationPolicy(kInterpolationLow);
            drawbot->GetSurface()->DrawImage(*image, place.GetOrigin(), 1);
        }
    }

    // A frame around the place for the text
    void DrawField(RectT<float> const& area) const
    {
        bool const disabled = state.IsSet(kControlStateDisabled);
        float const left = 2 + GetPictureRoom();
        RectT<float> const frame = InsetRectByEdges(area, {left, 2, 0, 2});
        RectT<float> const field = InsetRectByEdges(area, {left + 1, 3, 1, 3});
        if (field.IsEmpty())
            return;
        ui::UI_Color const shade = disabled ? ui::kColorFieldShadeDisabled : ui::kColorFieldShade;
        utils::DrawGradient(drawbot, frame, GetColor(shade), GetColor(shade + 1), /*middle=*/0.39f,
            /*angle=*/-90);
        utils::DrawRect(
            drawbot, field, GetColor(disabled ? ui::kColorFieldDisabled : ui::kColorField));
    }

    void DrawText(RectT<float> const& area, RectT<float> const& margins) const
    {
        ScSaveSurfaceState const saved(drawbot->GetSurface());
        utils::ClipToRect(area, drawbot);
        if (IsField())
            DrawField(area);
        if (face.mValueUnknown)
            return;

        RectT<float> place = InsetRectByEdges(rect, margins).Offset(offset);
        if (face.mTextAlignment != kTextRight)
            place.SetWidth(std::ceil(place.Width()) + 1);
        bool const disabled = state.IsSet(kControlStateDisabled);
        if (IsField()) {
            utils::DrawString(drawbot, theme.GetFontName(0),
                GetColor(disabled ? ui::kColorFieldTextDisabled : ui::kColorFieldText), face.mText,
                place, face.mFontSize, face.mTextAlignment, face.mTextTruncation,
                /*displayMnemonics=*/false, /*allowMnemonics=*/false, utils::kNoMnemonic, nullptr);
            return;
        }
        bool const isCustom = face.mIsCustomControl && !disabled;
        ui::UI_Color const color = isCustom      ? ui::kColorCustomText
            : disabled                           ? ui::kColorButtonLabelDisabled
            : state.IsSet(kControlStateDown)     ? ui::kColorButtonLabelRolloverDown
            : state.IsSet(kControlStateRollover) ? ui::kColorButtonLabelRollover
                                                 : ui::kColorButtonLabel;
        ui::UI_Color const shadow = isCustom ? ui::kColorCustomTextShadow
            : disabled                       ? ui::kColorButtonLabelShadowDisabled
                                             : ui::kColorButtonLabelShadow;
        utils::DrawTextWithShadow(drawbot, theme.GetFontName(0), GetColor(color), GetColor(shadow),
            face.mText, place, face.mFontSize, theme.GetTextShadowOffset(), face.mTextAlignment,
            face.mTextTruncation, /*allowMnemonics=*/false,
            /*displayMnemonics=*/false, utils::kNoMnemonic, nullptr);
    }

    void DrawDivider(RectT<float> const& arrow) const
    {
        bool const editable = face.mEditable;
        RectT<float> const place(arrow.Left() - 1, rect.Top(), 3, rect.Height());
        DrawPopupDivider(drawbot,
            editable ? InsetRectByEdges(place, {0, 2, 0, 2})
                     : InsetRectByEdges(place, {0, 4, 0, 5}),
            GetColorForState(theme, ui::kColorPopupDivider, state, colorChangeMap),
            GetColorForState(theme, ui::kColorPopupDividerEdge, state, colorChangeMap),
            !editable || !state.IsSet(kControlStateDown));
    }
};

void DrawPopup::Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
    Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
    ColorChangeMap const* colorChangeMap) const
{
    Painter_ const painter{
        *this, state, rect, offset, drawbot, ui::ThemeOrDefault(theme), colorChangeMap};
    bool const tight = mTightMargins;
    float const indent = mEditable ? 0 : 3;
    float const left = (tight ? 1.f : 5.f) + indent;
    painter.DrawPicture(left);
    RectT<float> const margins(
        left + painter.GetPictureRoom(), 4, tight ? 19.f : 22.f, mEditable ? 4.f : 5.f);

    auto const [text, arrow] = UI_Popup::GetPopupRectPair(rect, mArrowWidth);
    if (!text.IsEmpty())
        painter.DrawText(text, margins);
    if (arrow.IsEmpty())
        return;
    if (mDrawDivider && mDrawContainer)
        painter.DrawDivider(arrow);
    DrawPopupArrow(
        arrow, state, drawbot, theme, colorChangeMap, mArrowPointsRight, mIsCustomControl);
}

void DrawPopup::DrawPopupArrow(RectT<float> const& rect, Flags<ULong32> state, Drawbot* drawbot,
    boost::intrusive_ptr<ui::Theme> const& theme, ColorChangeMap const* colorChangeMap,
    bool pointsRight, bool isCustomControl)
{
    ui::Theme const& colors = ui::ThemeOrDefault(theme);
    bool const isCustom = isCustomControl && !state.IsSet(kControlStateDisabled);
    auto const paint = [&](RectT<float> const& area, Drawbot* target) {
        PopupArrowLook look = GetPopupArrowLook(colors, state, colorChangeMap);
        if (isCustom) {
            auto const getColor = [&](ui::UI_Color id) {
                return colors.GetColor(UI_GetColorFromChangeMap(id, colorChangeMap));
            };
            bool const isHot = state.IsSet(kControlStateDown) || state.IsSet(kControlStateRollover);
            look.tip = look.back =
                getColor(isHot ? ui::kColorCustomArrowHot : ui::kColorCustomArrow);
            look.shadow = getColor(ui::kColorCustomArrowShadow);
        }
        DrawPopupTriangle(target, GetPopupArrow(area, pointsRight), look);
    };
    if (colorChangeMap && !colorChangeMap->empty())
        return paint(rect, drawbot);
    constexpr ULong32 kShadowBelow = 0x100;
    state.Set(kShadowBelow, colors.GetIconType() == ui::kIconsForLightTheme)
        .Clear(kControlStateFocused);
    MarkLook const look{pointsRight ? "PopupArrowRight" : "PopupArrowDown", state.GetValue(),
        colors, isCustom ? ui::kColorCustomArrow : ui::kColorArrowTip,
        isCustom ? ui::kColorCustomArrowShadow : ui::kColorArrowShadow + 3};
    DrawPaintedMark(drawbot, rect, look, [&](Drawbot* target) {
        paint({{0, 0}, rect.GetSize()}, target);
    });
}

} // namespace zylui::controls
