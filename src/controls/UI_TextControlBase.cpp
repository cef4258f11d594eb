/*
 * Gives text controls their font, its size and the place of their baseline, and copies the font
 * settings into parameters for drawing; the size is held as an id that is looked up whenever it is
 * asked for.
 */
#include "zylui/controls/UI_TextControlBase.h"

#include "drawbot/Surroundings.h"
#include "zylui/controls/DrawTextControlBaseParameters.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/themes/DefaultTheme.h"

namespace zylui::controls {

float UI_TextControlBase::GetTextBaseline(drawbot::SupplierInterface const* supplier) const
{
    drawbot::FontP const font(GivenOrOwn(supplier), GetFontName().c_str(), nullptr, GetFontSize());
    return GetFontBaseline(font, GetLabelTextRect());
}

float UI_TextControlBase::GetFontSize() const
{
    return ui::GetFontSize(mFontSizeId);
}

void UI_TextControlBase::SetFontSizeId(std::size_t id)
{
    // Setting the same id again notifies nobody.
    if (id == mFontSizeId)
        return;
    mFontSizeId = id;
    TextControlPropertyChanged();
}

UTF16String UI_TextControlBase::GetFontName() const
{
    return ui::GetFontName(0);
}

DrawTextControlBaseParameters::DrawTextControlBaseParameters(UI_TextControlBase const* control)
{
    // Without a control, the parameters keep what they were made with.
    if (!control)
        return;
    mFontSize = control->GetFontSize();
    mTextAlignment = control->GetTextAlignment();
    mTextTruncation = control->GetTextTruncation();
    mFontName = control->GetFontName();
    mFontStyleName = control->GetFontStyleName();
}

void DrawTextControlBaseParameters::SetDefaults()
{
    // The assignment below resets the style with the rest, so it is put aside first.
    UTF16String const style = std::move(mFontStyleName);
    *this = DrawTextControlBaseParameters();
    mFontStyleName = style;
}

} // namespace zylui::controls
