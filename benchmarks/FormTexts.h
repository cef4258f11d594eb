#pragma once

// The form of 1,000 controls that every benchmark of forms builds: 250 rows of a label, a check
// box, a radio button and a button.

#include <string>

constexpr int kRows = 250;
constexpr int kRowHeight = 24;
constexpr int kControlHeight = 20;
constexpr int kWidth = 640;
constexpr int kHeight = kRows * kRowHeight;

constexpr int GetColumnX(int column)
{
    return 10 + column * 155;
}

struct RowTexts {
    explicit RowTexts(int number)
        : label(L"Layer " + std::to_wstring(number) + L":")
        , box(L"Visible " + std::to_wstring(number))
        , radio(L"Solo " + std::to_wstring(number))
        , button(L"Edit " + std::to_wstring(number))
    {
    }

    std::wstring label, box, radio, button;
};

// The number of a form's first row. Forms with new texts go on counting, so that no cache knows
// them.
enum class Texts { kSeen, kNew };

inline int GetFirstNumber(Texts texts)
{
    static int last = 1000;
    return texts == Texts::kSeen ? 1000 : last += kRows;
}
