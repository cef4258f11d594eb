#include "zylui/popups/UI_Popup.h"

#include "PopupParts.h"
#include "controls/BaselineGuide.h"
#include "drawbot/Surroundings.h"
#include "ui/AnsweringPeople.h"
#include "ui/CustomSetting.h"
#include "zylcore/text/Convert.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/popups/BasicFlyoutMenuItem.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/themes/Theme.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

bool UI_Popup::sDefaultItemCheckStyleIsRadio = false;

UI_Popup::UI_Popup(PopupType type, bool isNumeric, bool isCustomControl)
    : UI_TextControlBase(Flags<unsigned char>(0x32))
    , mParts(new Parts_(*this, isNumeric))
    , mType(type)
    , mKeyboardSearchable(
          ui::GetCustomSetting(ui::ALLOW_KEYBOARD_TYPEAHEAD_FOR_NONEDITABLE_POPUPS, false))
    , mIsCustomControl(isCustomControl)
    , mDrawDivider(!isCustomControl)
{
    SetItemCheckStyle(sDefaultItemCheckStyleIsRadio);
    UI_SetNodeID("UI_Popup");
    SetAccessibleRole(accessibility::kRoleComboBox);
}

UI_Popup::~UI_Popup() = default;

// The value

namespace {

// In a field that is open, also the value that shows there may be that of the next record.
bool IsNextRecord(UI_Popup const& popup)
{
    return popup.IsEditingInPlace() && ui::IsAnsweringPeople();
}

} // namespace

long long UI_Popup::GetValue() const
{
    return mParts->choice.GetIndex();
}

void UI_Popup::SetValue(long long index)
{
    auto const keepAlive = HoldIfCounted(this);
    auto const before = mParts->choice.Get();
    mParts->choice.ShowItem(index);
    if (mParts->choice.Get() == before && !IsNextRecord(*this))
        mParts->edit.HandleSetByOwner();
    else if (!GetClientManagedEdit())
        mParts->choice.HandleSetByOwner(before);
}

void UI_Popup::SetValueUnknown()
{
    auto const keepAlive = HoldIfCounted(this);
    auto const before = mParts->choice.Get();
    UI_Button::SetValueUnknown();
    bool const isNews = !mParts->choice.IsShowing() && (before.isKnown || IsEditingInPlace());
    if (isNews && !GetClientManagedEdit())
        mParts->choice.HandleSetByOwner(before);
}

UTF16String UI_Popup::GetValueString() const
{
    UTF16String const& text = mParts->choice.GetText();
    return text.empty() ? GetItemString(GetValue()) : text;
}

void UI_Popup::SetValueString(UTF16String const& text, bool lookUp)
{
    auto const keepAlive = HoldIfCounted(this);
    auto const before = mParts->choice.Get();
    if (lookUp)
        mParts->choice.ShowText(text);
    else
        mParts->choice.SetText(text);
    if (mParts->choice.Get() == before && GetEditString() == text && !IsNextRecord(*this))
        return mParts->edit.HandleSetByOwner();
    mParts->choice.HandleSetByOwner(before);
    UI_InvalidateAll();
}

bool UI_Popup::GetValueIcon(UTF8String& name) const
{
    PopupItemDescriptor const* const item = FindItem_(GetValue());
    if (!item || item->hasCustomIcon)
        return item != nullptr;
    name = zylcore::utility::UTF16to8(item->iconName);
    if (!name.empty() && UI_GetCurrentTheme()->GetIconType() == ui::kIconsForDarkTheme)
        name += "_D";
    return false;
}

bool UI_Popup::GetValueColor(drawbot::ColorRGBA& color) const
{
    PopupItemDescriptor const* const item = FindItem_(GetValue());
    if (!item)
        return false;
    color = item->color;
    return item->hasColor;
}

// Size

std::pair<RectT<float>, RectT<float>> UI_Popup::GetPopupRectPair(
    RectT<float> const& rect, float arrowWidth)
{
    float const x = std::min(std::max(rect.Right() - arrowWidth, rect.Left()), rect.Right());
    RectT<float> text = rect;
    RectT<float> arrow = rect;
    text.SetRight(x);
    arrow.SetLeft(x);
    return {text, arrow};
}

void UI_Popup::PlaceField_()
{
    if (IsEditingInPlace())
        GetTextControl(false)->UI_SetLocalRectF(mParts->edit.GetRect());
}

void UI_Popup::UI_SizeChanged(RectT<float> const& bounds)
{
    auto const columnWidth = static_cast<float>(GetIconColumnWidth());
    float const side = std::max(0.f, std::min(columnWidth - 4, bounds.Height() - 8));
    mSwatchSize = {side, side};
    PlaceField_();
    UI_Button::UI_SizeChanged(bounds);
}

namespace {

float MeasureWidestText(drawbot::SupplierInterface const* supplier, UTF16String const& fontName,
    float fontSize, std::vector<PopupItemDescriptor> const& items)
{
    if (items.empty() || fontSize == 0)
        return 0;
    drawbot::FontP const font(GivenOrOwn(supplier), fontName.c_str(), nullptr, fontSize);
    float widest = 0;
    for (auto const& item : items)
        widest = std::max(widest, font->MeasureStringWidth(item.text.c_str(), -1));
    return widest;
}

// A popup is as wide as its text needs it to be, on its face and in a custom-drawn menu.
float GetWidth(float textWidth, bool customDrawn, Long32 iconColumnWidth, bool editable)
{
    constexpr float kFaceMargins = 33; // and arrow
    constexpr float kCheckMark = 18;
    constexpr float kFieldSaves = 3; // its margins are narrower

    float const menuMargins = kCheckMark
        + static_cast<float>(iconColumnWidth + BasicFlyoutMenuItem::GetMenuItemAdditionalSpacing());
    float const width =
        textWidth + (customDrawn ? std::max(menuMargins, kFaceMargins) : kFaceMargins);
    return editable ? width - kFieldSaves : width;
}

float GetHeight(float fontSize)
{
    constexpr float kMargins = 9;
    return fontSize + kMargins;
}

float Limit(float width, float minimum, float maximum)
{
    width = std::max(width, minimum);
    return maximum == 0 ? width : std::min(width, maximum);
}

} // namespace

PointT<float> UI_Popup::UI_GetRecommendedSize(drawbot::SupplierInterface const* supplier,
    std::vector<PopupItemDescriptor> const& items, float fontSize, float minimumWidth,
    float maximumWidth, float, Long32 iconColumnWidth, PointT<float>, bool customDrawn,
    bool editable)
{
    bool const hasPictures =
        std::any_of(items.begin(), items.end(), [](auto const& item) { return item.HasPicture(); });
    float const text = MeasureWidestText(supplier, ui::GetFontName(0), fontSize, items);
    float const width = GetWidth(text, customDrawn, hasPictures ? iconColumnWidth : 0, editable);
    return {Limit(width, minimumWidth, maximumWidth), GetHeight(fontSize)};
}

float UI_Popup::GetNeededWidth_(drawbot::SupplierInterface const* supplier, bool customDrawn) const
{
    UTF16String const fontName = GetThemeFontName(0);
    float const fontSize = GetFontSize();
    if (!mWidestText || mWidestText->fontName != fontName || mWidestText->fontSize != fontSize)
        mWidestText = MeasuredText_{
            fontName, fontSize, MeasureWidestText(supplier, fontName, fontSize, mItems)};
    return GetWidth(mWidestText->width, customDrawn, GetShownIconColumnWidth_(), IsEditable());
}

PointT<float> UI_Popup::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    auto const height = static_cast<float>(zylcore::geom::RoundToInt(GetHeight(GetFontSize())));
    return {GetNeededWidth_(drawbot->GetSupplier(), /*customDrawn=*/mHasIcons),
        std::max(UI_GetLocalRectF(false).Height(), height)};
}

void UI_Popup::measure(orrivan::extents_t& extents)
{
    float const width = Limit(GetNeededWidth_(GetMeasuringSupplier_(), UsesCustomDrawnMenu_()),
        GetOwnSize_().x, static_cast<float>(mMaximumWidth));
    extents.width() = static_cast<Long32>(std::ceil(width));
    extents.height() = static_cast<Long32>(std::ceil(GetHeight(GetFontSize())));
    SetBaselineGuide(extents, *this, GetMeasuringSupplier_());
}

} // namespace zylui::controls
