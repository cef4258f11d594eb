#include "zylcore/serialization/Serialization.h"
#include "zylcore/text/Convert.h"
#include "zylui/toolbars/UI_ToolBar.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace zylui::controls {

using zylcore::utility::UTF16to8;
using zylcore::utility::UTF8to16;
namespace serialization = zylcore::serialization;

namespace {

constexpr char const* kToolBarItems = "mToolBarItemsInfo";

// Writing

boost::any WriteObject(std::initializer_list<std::pair<char const*, boost::any>> values)
{
    boost::any object = serialization::Object();
    for (auto const& [key, value] : values)
        serialization::AddToObject(object, key, value);
    return object;
}

boost::any WritePoint(PointT<float> const& point)
{
    return WriteObject({{"x", double(point.x)}, {"y", double(point.y)}});
}

boost::any WriteTool(ToolBarItemInfo const& tool)
{
    auto const number = [](ULong32 value) { return static_cast<unsigned long long>(value); };
    auto const signedNumber = [](Long32 value) { return static_cast<long long>(value); };

    boost::any icons = serialization::Array();
    for (auto const& icon : tool.GetToolIcons())
        serialization::AppendToArray(icons,
            WriteObject({{"mNormal", UTF16to8(icon.mNormal)}, {"mDark", UTF16to8(icon.mDark)}}));
    RectT<float> const size = tool.GetControlSize(/*useCalculated=*/false);
    return WriteObject({
        {"mToolID", number(tool.GetToolID())},
        {"mRow", number(tool.GetRow())},
        {"mColumn", signedNumber(tool.GetColumn())},
        {"mPaletteRow", number(tool.GetPaletteRow())},
        {"mPaletteColumn", signedNumber(tool.GetPaletteColumn())},
        {"mActiveControl", tool.IsActiveControl()},
        {"mItemType", number(tool.GetToolbarItemType())},
        {"mToolIcons", icons},
        {"mToolTip", UTF16to8(tool.GetToolTip())},
        {"mControlSize",
            WriteObject(
                {{"topleft", WritePoint(size.GetOrigin())}, {"size", WritePoint(size.GetSize())}})},
        {"mVariableWidth", tool.GetIsVariableWidth()},
        {"mMinimumVisibleWidth", double(tool.GetMinimumVisibleWidth())},
        {"mDefaultButtonWidth", double(tool.GetDefaultButtonWidth())},
        {"mVariableHeight", tool.GetIsVariableHeight()},
    });
}

// Reading. What is of the wrong kind raises an error, what is missing is nothing.

class SavedObject {
public:
    explicit SavedObject(boost::any const& value)
        : mValues(boost::any_cast<serialization::Object const&>(value))
    {
    }

    bool Has(char const* key) const { return Find(key) != nullptr; }

    template <class T> T Get(char const* key) const
    {
        boost::any const* const value = Find(key);
        return value ? boost::any_cast<T const&>(*value) : T();
    }

    // This one must be there.
    serialization::Array const& GetArray(char const* key) const
    {
        static boost::any const kNothing;
        return boost::any_cast<serialization::Array const&>(Has(key) ? *Find(key) : kNothing);
    }

    ULong32 GetNumber(char const* key) const
    {
        boost::any const* const value = Find(key);
        if (auto const* const number = boost::any_cast<unsigned long long>(value))
            return static_cast<ULong32>(*number);
        return static_cast<ULong32>(Get<long long>(key));
    }

    // A row or a column
    Long32 GetPlace(char const* key) const
    {
        constexpr Long32 kFarthest = 1000000;

        auto const place = static_cast<Long32>(GetNumber(key));
        if (place < -kFarthest || place > kFarthest)
            throw std::out_of_range("No tool stands that far away.");
        return place;
    }

    float GetLength(char const* key, float otherwise = 0) const
    {
        constexpr double kLongest = 1e7;

        if (!Has(key))
            return otherwise;
        auto const* const number = boost::any_cast<double>(Find(key));
        double const length = number ? *number : static_cast<Long32>(GetNumber(key));
        if (!(std::abs(length) <= kLongest))
            throw std::out_of_range("No tool is that large.");
        return static_cast<float>(length);
    }

    UTF16String GetText(char const* key) const { return UTF8to16(Get<UTF8String>(key)); }

    PointT<float> GetPoint(char const* key) const
    {
        if (!Has(key))
            return {0, 0};
        SavedObject const point(*Find(key));
        return {point.GetLength("x"), point.GetLength("y")};
    }

    RectT<float> GetRect(char const* key) const
    {
        if (!Has(key))
            return {};
        SavedObject const rect(*Find(key));
        return {rect.GetPoint("topleft"), rect.GetPoint("size")};
    }

private:
    boost::any const* Find(char const* key) const // null without it
    {
        return serialization::GetVariantInObject(mValues, key).get();
    }

    serialization::Object const& mValues;
};

// The first versions knew no controls and had one icon for each tool.
ToolBarItemInfo::ToolbarItemType ReadType(SavedObject const& saved)
{
    if (saved.Has("mItemType"))
        return static_cast<ToolBarItemInfo::ToolbarItemType>(saved.GetNumber("mItemType"));
    return saved.Get<bool>("mIsSpacer") ? ToolBarItemInfo::kSpacer
                                        : ToolBarItemInfo::kPictureButton;
}

std::vector<ToolBarItemInfo::ToolIcons> ReadIcons(SavedObject const& saved)
{
    if (saved.Has("mToolIconsNormal"))
        return {{saved.GetText("mToolIconsNormal"), saved.GetText("mToolIconsDarkNormal")}};
    std::vector<ToolBarItemInfo::ToolIcons> icons;
    for (boost::any const& value : saved.GetArray("mToolIcons")) {
        SavedObject const icon(value);
        icons.push_back({icon.GetText("mNormal"), icon.GetText("mDark")});
    }
    return icons;
}

// Null for a kind of tool that only later versions know
ToolBarItemInfo::Pointer_ ReadTool(SavedObject const& saved)
{
    ULong32 const id = saved.GetNumber("mToolID");
    Long32 const row = saved.GetPlace("mRow");
    Long32 const column = saved.GetPlace("mColumn");
    auto const paletteRow = static_cast<ULong32>(saved.GetPlace("mPaletteRow"));
    auto const paletteColumn = static_cast<ULong32>(saved.GetPlace("mPaletteColumn"));
    bool const isActive = saved.Get<bool>("mActiveControl");
    auto const icons = ReadIcons(saved);
    UTF16String const toolTip = saved.GetText("mToolTip");
    RectT<float> const size = saved.GetRect("mControlSize");

    ToolBarItemInfo::Pointer_ tool;
    switch (ReadType(saved)) {
    case ToolBarItemInfo::kSpacer:
        return isActive ? ToolBarItemInfo::CreateToolBarSpacer(row, column)
                        : ToolBarItemInfo::CreatePaletteSpacer(paletteRow, paletteColumn);
    case ToolBarItemInfo::kPictureButton:
        tool = ToolBarItemInfo::CreatePictureButton(id, row, column, paletteRow, paletteColumn,
            isActive, icons.at(0).mNormal, icons.at(0).mDark, toolTip, /*springLoaded=*/true,
            /*enabled=*/true, size);
        break;
    case ToolBarItemInfo::kCustomControl:
        tool = ToolBarItemInfo::CreateCustomControl(id, row, column, paletteRow, paletteColumn,
            isActive, icons.at(0).mNormal, icons.at(0).mDark, toolTip, /*enabled=*/true, size,
            saved.GetLength("mMinimumVisibleWidth"), saved.Get<bool>("mVariableWidth"),
            saved.GetLength("mDefaultButtonWidth", /*otherwise=*/44),
            saved.Get<bool>("mVariableHeight"));
        break;
    }
    for (std::size_t i = 1; tool && i < icons.size(); ++i)
        tool->AddCycleIcons(icons[i].mNormal, icons[i].mDark);
    return tool;
}

// The texts and pictures may be those of another language or of the last version of the program.
void CopyLook(ToolBarItemInfo const& known, ToolBarItemsInfo const& saved)
{
    for (auto const& tool : saved) {
        if (tool->GetToolID() == known.GetToolID())
            tool->CopyLook(known);
    }
}

// Tools that are new since the arrangement was saved

bool IsPaletteSpacer(ToolBarItemInfo::Pointer_ const& tool)
{
    return tool->GetToolbarItemType() == ToolBarItemInfo::kSpacer && !tool->IsActiveControl();
}

bool IsMissing(ToolBarItemInfo const& tool, ToolBarItemsInfo const& saved)
{
    if (tool.GetToolbarItemType() == ToolBarItemInfo::kSpacer)
        return !tool.IsActiveControl() && std::none_of(saved.begin(), saved.end(), IsPaletteSpacer);
    return std::none_of(saved.begin(), saved.end(),
        [&tool](auto const& other) { return other->GetToolID() == tool.GetToolID(); });
}

void MoveToFreeColumn(ToolBarItemInfo& tool, ToolBarItemsInfo const& others)
{
    bool const isTaken = std::any_of(others.begin(), others.end(), [&tool](auto const& other) {
        return other->IsActiveControl() && other->GetRow() == tool.GetRow()
            && other->GetColumn() == tool.GetColumn();
    });
    if (!isTaken)
        return;
    bool const isOnRight = tool.GetColumn() >= 0; // and goes to the end there
    for (auto const& other : others) {
        Long32 const column = other->GetColumn();
        if (!other->IsActiveControl() || other->GetRow() != tool.GetRow())
            continue;
        if (isOnRight && column >= tool.GetColumn())
            tool.SetColumn(column + 1);
        else if (!isOnRight && column <= tool.GetColumn())
            tool.SetColumn(column - 1);
    }
}

void MoveToFreePalettePlace(ToolBarItemInfo& tool, ToolBarItemsInfo const& others)
{
    constexpr Long32 kColumns = 8; // that the palette has room for at least

    auto const isTaken = [&](ULong32 row, Long32 column) {
        return std::any_of(others.begin(), others.end(), [=](auto const& other) {
            bool const isInPalette =
                other->GetToolbarItemType() != ToolBarItemInfo::kSpacer || IsPaletteSpacer(other);
            return isInPalette && other->GetPaletteRow() == row
                && other->GetPaletteColumn() == column;
        });
    };
    ULong32 row = tool.GetPaletteRow();
    Long32 column = tool.GetPaletteColumn();
    for (Long32 i = 0; isTaken(row, column); ++i) {
        row = static_cast<ULong32>(i / kColumns);
        column = i % kColumns;
    }
    tool.SetPalettePlace(row, column);
}

} // namespace

void UI_ToolBar::SerializeOutToString(UTF8String& text) const
{
    boost::any tools = serialization::Array();
    for (auto const& tool : mToolBarItemsInfo)
        serialization::AppendToArray(tools, WriteTool(*tool));
    text = serialization::GetJSONUTF8String(WriteObject({{kToolBarItems, tools}}));
}

// All of the text is read before anything changes.
void UI_ToolBar::SerializeInFromString(UTF8String const& text, bool replace)
{
    auto const root = serialization::JSONParse(text);
    ToolBarItemsInfo tools;
    for (boost::any const& value : SavedObject(*root).GetArray(kToolBarItems)) {
        if (auto const tool = ReadTool(SavedObject(value)))
            tools.push_back(tool);
    }
    for (auto const* const known : {&mToolBarItemsInfo, &mDefaultToolBarItemsInfo}) {
        for (auto const& tool : *known)
            CopyLook(*tool, tools);
    }
    ToolBarItemsInfo const saved = tools;
    for (auto const& tool : replace ? mDefaultToolBarItemsInfo : ToolBarItemsInfo()) {
        if (!IsMissing(*tool, saved))
            continue;
        ToolBarItemInfo::Pointer_ const added(new ToolBarItemInfo(*tool));
        MoveToFreeColumn(*added, tools);
        MoveToFreePalettePlace(*added, tools);
        tools.push_back(added);
    }
    if (replace)
        KeepRecords_(tools);
    AddToolBarItems(tools, replace);
}

} // namespace zylui::controls
