#include "zylui/popups/UI_Popup.h"

#include "controls/BaselineGuide.h"
#include "ui/CustomSetting.h"
#include "zylcore/text/Convert.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/popups/BasicFlyoutMenuItem.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/themes/Theme.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

bool UI_Popup::sDefaultItemCheckStyleIsRadio = false;

UI_Popup::UI_Popup(PopupType type, bool isNumeric, bool isCustomControl)
    : UI_TextControlBase(Flags<unsigned char>(0x32))
    , mEdit(*this, isNumeric)
    , mType(type)
    , mKeyboardSearchable(
          ui::GetCustomSetting(ui::ALLOW_KEYBOARD_TYPEAHEAD_FOR_NONEDITABLE_POPUPS, false))
    , mIsCustomControl(isCustomControl)
    , mDrawDivider(!isCustomControl)
{
    mMenu.marksWithRadio = sDefaultItemCheckStyleIsRadio;
    UI_SetNodeID("UI_Popup");
    SetRole(accessibility::kRoleComboBox);
}

UI_Popup::~UI_Popup() = default;

// The value

void UI_Popup::SetValue(long long index)
{
    auto const keepAlive = HoldIfCounted(this);
    Choice const before = GetChoice();
    ShowItem(index);
    if (!(GetChoice() == before) && !GetClientManagedEdit())
        TakeOwnersChoice(before);
}

void UI_Popup::SetValueUnknown()
{
    auto const keepAlive = HoldIfCounted(this);
    Choice const before = GetChoice();
    UI_Button::SetValueUnknown();
    if (before.isKnown && !GetClientManagedEdit())
        TakeOwnersChoice(before);
}

UTF16String UI_Popup::GetValueString() const
{
    return mValueString.empty() ? GetItemString(mValue) : mValueString;
}

void UI_Popup::SetValueString(UTF16String const& text, bool lookUp)
{
    auto const keepAlive = HoldIfCounted(this);
    Choice const before = GetChoice();
    if (lookUp)
        UpdateValueFromString(text);
    else
        mValueString = text;
    if (GetChoice() == before && GetEditString() == text)
        return;
    TakeOwnersChoice(before);
    UI_InvalidateAll();
}

bool UI_Popup::GetValueIcon(UTF8String& name) const
{
    PopupItemDescriptor const* const item = FindItem(mValue);
    if (!item || item->hasCustomIcon)
        return item != nullptr;
    name = zylcore::utility::UTF16to8(item->iconName);
    if (!name.empty() && UI_GetCurrentTheme()->GetIconType() == ui::kIconsForDarkTheme)
        name += "_D";
    return false;
}

bool UI_Popup::GetValueColor(drawbot::ColorRGBA& color) const
{
    PopupItemDescriptor const* const item = FindItem(mValue);
    if (!item)
        return false;
    color = item->color;
    return item->hasColor;
}

// Options

void UI_Popup::BindResourceManager(utility::ResourceManager const* resourceManager,
    utility::DrawbotImageResourceCache const* imageCache)
{
    if (!resourceManager || !imageCache)
        throw std::invalid_argument("Invalid Arguments");
    mMenu.resources = resourceManager;
    mMenu.images = imageCache;
}

void UI_Popup::SetIconMenuParameter(PopupIconMenuParameter parameter, void const* value)
{
    auto const read = [&](auto& member) {
        SetLook(*static_cast<std::decay_t<decltype(member)> const*>(value), member);
    };
    switch (parameter) {
    case kPopupIconMenuParameter_SelectionColumnWidth:
        return read(mMenu.selectionColumnWidth);
    case kPopupIconMenuParameter_IconColumnWidth:
        return read(mMenu.iconColumnWidth);
    case kPopupIconMenuParameter_ItemHeight:
        return read(mMenu.itemHeight);
    case kPopupIconMenuParameter_StoredValue:
        return;
    case kPopupIconMenuParameter_CheckMarkIconName:
        return read(mMenu.checkMarkIconName);
    case kPopupIconMenuParameter_CheckMarkIconNameDark:
        return read(mMenu.checkMarkIconNameDark);
    case kPopupIconMenuParameter_VerticalSeparator:
        return read(mMenu.hasVerticalSeparator);
    }
}

void UI_Popup::SetDecimalPlaces(std::size_t count)
{
    mEdit.decimalPlaces = count;
    if (IsNumeric())
        mEdit.number->SetDecimalPlaces(static_cast<Long32>(count));
}

void UI_Popup::SetEmptyStringsAllowed(bool allowed)
{
    if (allowed == std::exchange(mEdit.allowsEmpty, allowed) || !GetValueString().empty())
        return;
    return allowed ? SetValueKnown() : SetValueUnknown();
}

bool UI_Popup::UI_AllowsSingleKeyMnemonic() const
{
    return !IsEditable() && !mKeyboardSearchable;
}

// Editing

void UI_Popup::BeginInPlaceEdit(ui::FocusChangeReason reason)
{
    if (IsEditable())
        mEdit.Open(reason);
}

UTF16String UI_Popup::GetEditString() const
{
    return IsEditingInPlace() ? GetTextControl(false)->GetValue() : GetValueString();
}

void UI_Popup::EditSelectAll()
{
    if (IsEditingInPlace())
        GetTextControl(false)->SelectAll();
}

std::pair<std::size_t, std::size_t> UI_Popup::GetTextSelection()
{
    return IsEditingInPlace() ? GetTextControl(false)->GetSelection()
                              : std::pair<std::size_t, std::size_t>();
}

void UI_Popup::SetTextSelection(std::pair<std::size_t, std::size_t> selection)
{
    if (IsEditingInPlace())
        GetTextControl(false)->SetSelection(selection);
}

void UI_Popup::ReplaceTextSelection(wchar_t const* text)
{
    if (!IsEditingInPlace())
        return;
    auto const keepAlive = HoldIfCounted(this);
    GetTextControl(false)->ReplaceSelection(text);
    if (IsEditingInPlace())
        UpdateValueFromString(GetEditString());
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

void UI_Popup::UI_SizeChanged(RectT<float> const& bounds)
{
    auto const columnWidth = static_cast<float>(mMenu.iconColumnWidth);
    float const side = std::max(0.f, std::min(columnWidth - 4, bounds.Height() - 8));
    mSwatchSize = {side, side};
    if (IsEditingInPlace())
        GetTextControl(false)->UI_SetLocalRectF(mEdit.GetRect());
    UI_Button::UI_SizeChanged(bounds);
}

namespace {

float MeasureWidestText(drawbot::SupplierInterface const* supplier, UTF16String const& fontName,
    float fontSize, std::vector<PopupItemDescriptor> const& items)
{
    if (items.empty() || fontSize == 0)
        return 0;
    drawbot::FontP const font(supplier, fontName.c_str(), nullptr, fontSize);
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

float UI_Popup::GetNeededWidth(drawbot::SupplierInterface const* supplier) const
{
    UTF16String const fontName = GetThemeFontName(0);
    float const fontSize = GetFontSize();
    if (!mWidestText || mWidestText->fontName != fontName || mWidestText->fontSize != fontSize)
        mWidestText = MeasuredText{
            fontName, fontSize, MeasureWidestText(supplier, fontName, fontSize, mItems)};
    return GetWidth(
        mWidestText->width, UsesCustomDrawnMenu(), GetShownIconColumnWidth(), IsEditable());
}

PointT<float> UI_Popup::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    auto const height = static_cast<float>(zylcore::geom::RoundToInt(GetHeight(GetFontSize())));
    return {
        GetNeededWidth(drawbot->GetSupplier()), std::max(UI_GetLocalRectF(false).Height(), height)};
}

void UI_Popup::measure(orrivan::extents_t& extents)
{
    float const width = Limit(
        GetNeededWidth(GetMeasuringSupplier()), GetOwnSize().x, static_cast<float>(mMaximumWidth));
    extents.width() = static_cast<Long32>(std::ceil(width));
    extents.height() = static_cast<Long32>(std::ceil(GetHeight(GetFontSize())));
    SetBaselineGuide(extents, *this, GetMeasuringSupplier());
}

} // namespace zylui::controls
