#pragma once

#include <algorithm>
#include <string>
#include <string_view>

namespace platform {

// A long text that people change letter by letter. Where they did last, its memory has a gap, so
// that the next letter moves none of what stands behind it.
class GapText {
public:
    GapText() = default;
    explicit GapText(std::wstring text)
        : mMemory(std::move(text))
        , mGap(mMemory.size())
    {
    }

    std::size_t size() const { return mMemory.size() - mGapLength; }
    bool empty() const { return size() == 0; }
    wchar_t operator[](std::size_t place) const // 0 behind the end
    {
        return mMemory[place < mGap ? place : place + mGapLength];
    }

    // In one piece, as long as neither the text changes nor a part that overlaps it is asked for
    std::wstring_view GetPart(std::size_t start, std::size_t length) const
    {
        length = std::min(length, size() - start);
        auto const end = start + length;
        if (start < mGap && end > mGap)
            MoveGap(end - mGap < mGap - start ? end : start);
        return {mMemory.data() + (start < mGap ? start : start + mGapLength), length};
    }
    std::wstring_view GetAll() const { return GetPart(0, size()); }

    std::size_t copy(wchar_t* to, std::size_t length) const
    {
        auto const before = mMemory.copy(to, std::min(length, mGap));
        return before + mMemory.copy(to + before, length - before, mGap + mGapLength);
    }

    void Replace(std::size_t start, std::size_t length, std::wstring_view text)
    {
        constexpr std::size_t kNewGap = 1000;

        MoveGap(std::clamp(mGap, start, start + length));
        mGap = start;
        mGapLength += length;
        if (text.size() > mGapLength) {
            auto const more = text.size() - mGapLength + (size() > kNewGap ? kNewGap : 0);
            mMemory.insert(mGap, more, L'\0');
            mGapLength += more;
        }
        text.copy(mMemory.data() + mGap, text.size());
        mGap += text.size();
        mGapLength -= text.size();
    }

private:
    void MoveGap(std::size_t place) const
    {
        auto* const memory = mMemory.data();
        if (place < mGap)
            std::copy_backward(memory + place, memory + mGap, memory + mGap + mGapLength);
        else
            std::copy(memory + mGap + mGapLength, memory + place + mGapLength, memory + mGap);
        mGap = place;
    }

    mutable std::wstring mMemory;
    mutable std::size_t mGap = 0;
    std::size_t mGapLength = 0;
};

} // namespace platform
