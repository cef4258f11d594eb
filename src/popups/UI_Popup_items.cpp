#include "PopupParts.h"
#include "ui/FindTyped.h"

#include <algorithm>
#include <stdexcept>

namespace zylui::controls {

// The list

PopupItemDescriptor const* UI_Popup::FindItem_(long long index) const
{
    return index >= 0 && static_cast<std::size_t>(index) < mItems.size()
        ? &mItems[static_cast<std::size_t>(index)]
        : nullptr;
}

PopupItemDescriptor const& UI_Popup::GetItem(long long index) const
{
    static PopupItemDescriptor const none(L"");
    PopupItemDescriptor const* const item = FindItem_(index);
    return item ? *item : none;
}

std::vector<UTF16String> UI_Popup::GetTextItems() const
{
    std::vector<UTF16String> texts;
    texts.reserve(mItems.size());
    for (auto const& item : mItems)
        texts.push_back(item.text);
    return texts;
}

void UI_Popup::ForgetTexts_()
{
    mWidestText.reset();
    mAccessibleItems.reset();
}

// They have a column of their own, also beside an open field.
void UI_Popup::SetHasIcons_(bool hasIcons)
{
    if (SetLook_(hasIcons, mHasIcons))
        PlaceField_();
}

void UI_Popup::SetItems(std::vector<PopupItemDescriptor> const& items)
{
    if (items == mItems)
        return;
    mItems = items;
    SetHasIcons_(mHasIcons || std::any_of(mItems.begin(), mItems.end(), [](auto const& item) {
        return item.HasPicture();
    }));
    ForgetTexts_();
    mParts->choice.HandleNewItems();
}

long long UI_Popup::InsertItem_(PopupItemDescriptor const& item, int index)
{
    auto const count = static_cast<int>(mItems.size());
    if (index < -1 || (index >= count && index > 0))
        throw std::out_of_range("No item of the popup has this index.");
    int const place = index == -1 ? count : index;
    mItems.insert(mItems.begin() + place, item);
    SetHasIcons_(mHasIcons || item.HasPicture());
    ForgetTexts_();
    UTF16String const& typed = mParts->choice.GetText();
    if (place <= GetValue() || (!typed.empty() && mParts->edit.IsSame(item.text, typed)))
        mParts->choice.HandleNewItems(); // its value is another item now
    return count;
}

long long UI_Popup::AddItemWithCustomIcon(UTF16String const& text, int index)
{
    PopupItemDescriptor item(text);
    item.hasCustomIcon = true;
    long long const count = InsertItem_(item, index);
    return index == -1 ? count : index;
}

std::set<long long> UI_Popup::DeleteValueFromSet(
    std::set<long long> const& set, long long index) const
{
    std::set<long long> moved;
    for (long long const value : set) {
        if (value != index)
            moved.insert(moved.end(), value < index ? value : value - 1);
    }
    return moved;
}

bool UI_Popup::RemoveItem(long long index)
{
    if (!FindItem_(index))
        return false;
    mItems.erase(mItems.begin() + index);
    for (auto* const marks : {&mDisabledItems, &mCheckedItems, &mSkippedItems})
        *marks = DeleteValueFromSet(*marks, index);
    ForgetTexts_();
    if (GetValue() >= index && !mParts->choice.KeepTyping())
        SetValue(-1);
    return true;
}

void UI_Popup::DeleteAllItems()
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    mItems.clear();
    for (auto* const marks : {&mDisabledItems, &mCheckedItems, &mSkippedItems})
        marks->clear();
    SetHasIcons_(false);
    ForgetTexts_();
    if (mParts->choice.KeepTyping())
        return;
    SetValueUnknown();
    SetValue(-1);
}

// One item

bool UI_Popup::SetItemString(long long index, UTF16String const& text)
{
    if (!FindItem_(index))
        return false;
    mItems[static_cast<std::size_t>(index)].text = text;
    ForgetTexts_();
    if (index == GetValue())
        mParts->choice.HandleNewItems();
    return true;
}

bool UI_Popup::SetItemIconName(int index, UTF16String const& name)
{
    if (!FindItem_(index))
        return false;
    if (name.empty())
        return true;
    mItems[static_cast<std::size_t>(index)].iconName = name;
    SetHasIcons_(true);
    UI_InvalidateAll();
    return true;
}

void UI_Popup::SetItemFontStyle(int index, UTF16String const& style)
{
    if (FindItem_(index))
        mItems[static_cast<std::size_t>(index)].fontStyle = style;
}

// Marks

void UI_Popup::Mark_(std::set<long long>& marks, long long index, bool on)
{
    if (on)
        marks.insert(index);
    else
        marks.erase(index);
}

bool UI_Popup::IsItemDisabled(long long index) const
{
    return GetItem(index).IsSeparator() || mDisabledItems.count(index) > 0;
}

bool UI_Popup::IsItemIncrementable(long long index) const
{
    return mSkippedItems.count(index) == 0;
}

bool UI_Popup::CanChoose_(long long index) const
{
    return !IsItemDisabled(index) && IsItemIncrementable(index);
}

// Searching

namespace {

std::size_t GetCommonLength(UTF16String const& folded, UTF16String const& text)
{
    UTF16String const start = ui::FoldStart(text, folded.size());
    auto const [end, other] =
        std::mismatch(folded.begin(), folded.end(), start.begin(), start.end());
    return static_cast<std::size_t>(end - folded.begin());
}

} // namespace

long long UI_Popup::FindStringExact(UTF16String const& text) const
{
    auto const found = std::find_if(
        mItems.begin(), mItems.end(), [&](auto const& item) { return item.text == text; });
    return found == mItems.end() ? -1 : found - mItems.begin();
}

// Looks at so many items from the first one on, and around the end.
long long UI_Popup::FindBeginning_(
    UTF16String const& text, std::size_t first, std::size_t count, unsigned long long& length) const
{
    UTF16String const folded = ui::FoldStart(text, text.size());
    long long best = -1;
    length = 0;
    for (std::size_t i = 0; i < count && length < folded.size(); ++i) {
        std::size_t const index = (first + i) % mItems.size();
        std::size_t const common = GetCommonLength(folded, mItems[index].text);
        if (common > length && CanChoose_(static_cast<long long>(index))) {
            best = static_cast<long long>(index);
            length = common;
        }
    }
    return best;
}

long long UI_Popup::FindStringCaseInsensitive(
    UTF16String const& text, unsigned long long& length) const
{
    return FindBeginning_(text, 0, mItems.size(), length);
}

long long UI_Popup::FindNextStringCaseInsensitive(
    UTF16String const& text, unsigned long long& length) const
{
    PopupItemDescriptor const* const current = IsValueKnown() ? FindItem_(GetValue()) : nullptr;
    if (!current)
        return FindStringCaseInsensitive(text, length);
    // Of items with the same text the first one counts as the current.
    auto const index = static_cast<std::size_t>(FindStringExact(current->text));
    return FindBeginning_(text, index + 1, mItems.size() - 1, length);
}

} // namespace zylui::controls
