#pragma once

namespace zylcore::utility {

// A set of bits over an integer word. A mask may hold several bits.
template <class T>
class Flags {
public:
    constexpr Flags() = default;
    constexpr Flags(T value)
        : mValue(value)
    {
    }

    constexpr bool IsSet(T mask) const { return (mValue & mask) != 0; } // any of them
    constexpr bool IsClear(T mask) const { return (mValue & mask) == 0; }
    constexpr bool IsEmpty() const { return mValue == 0; }
    constexpr T GetValue() const { return mValue; }

    constexpr Flags& Set(T mask)
    {
        mValue = static_cast<T>(mValue | mask);
        return *this;
    }
    constexpr Flags& Clear(T mask)
    {
        mValue = static_cast<T>(mValue & ~mask);
        return *this;
    }
    constexpr Flags& Set(T mask, bool on) { return on ? Set(mask) : Clear(mask); }

    friend constexpr bool operator==(Flags a, Flags b) { return a.mValue == b.mValue; }
    friend constexpr bool operator!=(Flags a, Flags b) { return a.mValue != b.mValue; }

private:
    T mValue = 0;
};

} // namespace zylcore::utility
