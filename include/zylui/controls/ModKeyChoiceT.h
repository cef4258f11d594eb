#pragma once

#include "zylui/Types.h"

#include <utility>
#include <vector>

namespace zylui::controls {

// Values for sets of modifier keys. The held keys choose the first value inserted for exactly them,
// where keys that no value was inserted for do not count. If there is none, the last one given for
// no keys serves, or the first of all.
template <class T> class ModKeyChoiceT {
public:
    bool IsEmpty() const { return mChoices.empty(); }

    void Insert(Flags<unsigned char> modifiers, T const& value)
    {
        if (modifiers.IsEmpty() || (mChoices.empty() && mOtherwise == T()))
            mOtherwise = value;
        mMask.Set(modifiers.GetValue());
        mChoices.emplace_back(modifiers, value);
    }

    // Serves while no keys are held, in place of what did so far.
    void Replace(T const& value)
    {
        mOtherwise = value;
        for (auto& choice : mChoices) {
            if (choice.first.IsEmpty())
                choice.second = value;
        }
    }

    T const& Get(Flags<unsigned char> held) const
    {
        Flags<unsigned char> const wanted(held.GetValue() & mMask.GetValue());
        for (auto const& [modifiers, value] : mChoices) {
            if (modifiers == wanted)
                return value;
        }
        return mOtherwise;
    }

private:
    Flags<unsigned char> mMask;
    T mOtherwise{};
    std::vector<std::pair<Flags<unsigned char>, T>> mChoices;
};

} // namespace zylui::controls
