#include "zylui/controls/UI_HotTextButton.h"
#include "zylui/themes/DefaultTheme.h"

#include "BaselineGuide.h"
#include "drawbot/Surroundings.h"
#include "ui/Cursor.h"
#include "zylui/controls/DrawHotTextParameters.h"
#include "zylui/controls/UI_HotText.h"
#include "zylui/drawbot/Drawbot.h"

#include <algorithm>

namespace zylui::controls {

namespace {

constexpr float kMargins = 2; // on both sides together
constexpr float kLeastHeight = 14; // shows the line below small letters, too

} // namespace

UI_HotTextButton::UI_HotTextButton()
    : UI_TextControlBase(Flags<unsigned char>(18))
{
    UI_SetNodeID("UI_HotTextButton");
    SetAccessibleRole(accessibility::kRoleLink);
}

void UI_HotTextButton::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (!mText.empty()) {
        DrawHotTextParameters params;
        static_cast<DrawParameters&>(params) = DrawParameters(this);
        params.SetTextString(mText);
        params.SetFontSize(GetFontSize());
        params.SetTextTruncation(mTruncation);
        params.SetDrawDownStateColor(true);
        params.InitializeColors(this);
        UI_HotText::Draw(params, drawbot);
    }
    UI_Node::UI_Draw(drawbot);
}

bool UI_HotTextButton::UI_DoCursor(ui::UI_Node* target, PointT<float> const&, Flags<unsigned char>)
{
    if (target != this || IsDisabled())
        return false;
    return ui::DisplayCursor(ui::kPointingHandCursor);
}

// Size

void UI_HotTextButton::measure(orrivan::extents_t& extents)
{
    UI_Button::measure(extents);
    SetBaselineGuide(extents, *this, GetMeasuringSupplier_());
}

PointT<float> UI_HotTextButton::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    return UI_GetRecommendedSize(drawbot->GetSupplier());
}

PointT<float> UI_HotTextButton::UI_GetRecommendedSize(
    drawbot::SupplierInterface const* supplier) const
{
    PointT<float> size =
        UI_GetRecommendedSize(supplier, UI_GetCurrentTheme(), mText, GetFontSize());
    if (size.x > 0)
        size.y = std::max({size.y, kLeastHeight, UI_GetLocalRectF(false).Height()});
    return size;
}

PointT<float> UI_HotTextButton::UI_GetRecommendedSize(drawbot::SupplierInterface const* supplier,
    boost::intrusive_ptr<ui::Theme> theme, UTF16String const& text, float fontSize)
{
    if (text.empty() || fontSize == 0)
        return {0, 0};
    drawbot::FontP const font(
        GivenOrOwn(supplier), ui::ThemeOrDefault(theme).GetFontName(0).c_str(), nullptr, fontSize);
    return {font->MeasureStringWidth(text.c_str(), -1) + kMargins, fontSize + 2.5f};
}

} // namespace zylui::controls
