#pragma once

#include "zylui/lists/UI_MultiColumnTreeRow.h"

#include <functional>
#include <vector>

namespace zylui::controls {

// The columns of a tree from left to right, each with a line behind it. What is known of a column
// goes along when it moves, or when others come and go.
class ZYLUI_API TreeColumns {
public:
    static constexpr ULong32 kEnd = 0xFFFFFFFF;
    static constexpr Long32 kNone = -1;

    explicit TreeColumns(ULong32 count) { SetCount(count); }

    ULong32 GetCount() const { return static_cast<ULong32>(mWidths.size()); }
    void SetCount(ULong32 count); // adds or takes away at the right
    void Insert(ULong32 place);
    void Move(ULong32 from, ULong32 to); // before that one, or to the end

    float GetWidth(ULong32 column) const { return column < GetCount() ? mWidths[column] : 0; }
    float GetLeft(ULong32 column) const; // of its cells
    float GetWidthOfAll() const { return GetLeft(GetCount()) - kTreeLine; }
    std::vector<float> const& GetWidths() const { return mWidths; }
    std::vector<float> ExchangeWidths(std::vector<float> const& widths)
    {
        return std::exchange(mWidths, widths);
    }

    // Some share what is left of the room, or what is missing. They may be named before they come.
    std::vector<ULong32> const& GetStretching() const { return mStretching; }
    void SetStretching(std::vector<ULong32> const& columns) { mStretching = columns; }
    // The one that people are resizing gives way only when the others cannot.
    std::vector<float> FitInto(float room, std::vector<float> widths,
        std::function<float(ULong32 column)> const& getMinimum, ULong32 resized = kEnd) const;

    // The one of the selected cell
    Long32 GetSelected() const { return mSelected; }
    Long32 Select(Long32 column) { return std::exchange(mSelected, column); }

private:
    void Renumber(std::function<ULong32(ULong32 column)> const& getPlace);

    std::vector<float> mWidths;
    std::vector<ULong32> mStretching;
    Long32 mSelected = kNone;
};

} // namespace zylui::controls
