// The colour window: a field of shades, the colours of the rainbow beside it, numbers, and the
// colours that people keep.

#include "platform/accessibility/oleacc.h"
#include "platform/desktop/settings.h"
#include "platform/dialogs/commdlg.h"
#include "platform/dialogs/panel.h"

#include <array>
#include <cmath>
#include <cwchar>

namespace platform {
namespace {

// All from 0 to 1
struct Shade {
    // Hue 0 is red, 1/3 green and 2/3 blue; 1 is red again, so both ends of the scale look the
    // same.
    double hue, saturation, brightness;
};

// Works out how much of each channel the hue takes away. COLORREF holds red in the lowest byte,
// then green, then blue, which is why the three results are shifted so.
COLORREF ToColour(Shade const& shade)
{
    auto const channel = [&](int place) {
        // The offsets 5, 3 and 1 shift the same curve by a third of the circle for red, green and
        // blue.
        double const sixth = std::fmod(place + shade.hue * 6, 6); // of the rainbow
        // The curve rises from 0 to 1, stays there, falls back and is 0 from 4 to 6. For a hue of
        // 1/12 red is at 5.5 and misses 0, green at 3.5 misses 0.5, blue at 1.5 misses 1: at full
        // saturation and brightness that gives 255, 128, 0.
        double const missing = std::max(0.0, std::min({sixth, 4 - sixth, 1.0}));
        double const level = shade.brightness * (1 - shade.saturation * missing);
        return static_cast<COLORREF>(std::lround(level * 255));
    };
    return channel(5) | channel(3) << 8 | channel(1) << 16;
}

// A grey has no hue, and black no saturation either: these stay as they were.
Shade ToShade(COLORREF colour, Shade const& before)
{
    double const red = (colour & 0xFF) / 255.0, green = (colour >> 8 & 0xFF) / 255.0,
                 blue = (colour >> 16 & 0xFF) / 255.0;
    // The strongest channel is the brightness, and the distance to the weakest, as a share of it,
    // the saturation.
    double const most = std::max({red, green, blue}), range = most - std::min({red, green, blue});
    Shade shade = {before.hue, most > 0 ? range / most : before.saturation, most};
    if (range > 0) {
        // The strongest channel tells the third of the circle, and the difference of the other two
        // the place around its middle. Pure blue gives 0 + 4, thus a hue of 4/6.
        double const sixth = most == red ? (green - blue) / range
            : most == green              ? (blue - red) / range + 2
                                         : (red - green) / range + 4;
        // Red with some blue comes out negative. Adding a whole turn and dropping it again brings
        // that into range: -0.5 becomes 0.917, while 0 stays 0.
        shade.hue = std::fmod(sixth / 6 + 1, 1);
    }
    return shade;
}

std::wstring ToPercent(double share)
{
    return std::to_wstring(std::lround(share * 100)) + L'%';
}

// The end lies one past the last pixel, so the last pixel has to give 1: from 10 to 110, position
// 109 is 99/99. A point outside counts as the nearest edge, and a part without extent does not
// divide by zero.
double GetShare(int position, int start, int end)
{
    return std::clamp(double(position - start) / std::max(end - start - 1, 1), 0.0, 1.0);
}

using Gradient = std::unique_ptr<cairo_pattern_t, Releaser<cairo_pattern_destroy>>;

// Base of the two parts that people drag in. Both change the one shade that the window owns and
// then call back, so that the window can work out the colour and redraw.
class ColourPart : public PanelControl {
public:
    ColourPart(Panel& panel, Shade& shade, std::function<void()> changed)
        : PanelControl(panel)
        , mShade(shade)
        , mChanged(std::move(changed))
    {
    }
    // A click sets the value at once, as a drag to that point would.
    void Press(POINT point, bool) override { Drag(point); }

protected:
    // The gradient must be laid out in the coordinates of the window, as nothing is moved to the
    // corner of the part here.
    void Fill(cairo_t* cairo, Gradient const& gradient) const
    {
        auto const& place = GetPlace();
        cairo_set_source(cairo, gradient.get());
        cairo_rectangle(cairo, place.left, place.top, GetWidth(place), GetHeight(place));
        cairo_fill(cairo);
    }
    void Step(double& share, double by)
    {
        share = std::clamp(share + by, 0.0, 1.0);
        mChanged();
    }
    void DrawEdge(cairo_t* cairo) const
    {
        auto const& look = mPanel.GetLook();
        auto const& place = GetPlace();
        bool const hasFocus = mPanel.HasFocus(*this);
        int const width = GetLineWidth() * (hasFocus ? 2 : 1);
        SetColour(cairo, hasFocus ? look.focus : look.outline);
        cairo_set_line_width(cairo, width);
        // A stroke lies half on either side of its path. Moving the path out by half the width
        // keeps the edge wholly outside the part: with a width of 2 and a left side at 12, it
        // covers 10 to 12 and hides no shade.
        cairo_rectangle(cairo, place.left - width / 2.0, place.top - width / 2.0,
            GetWidth(place) + width, GetHeight(place) + width);
        cairo_stroke(cairo);
    }

    static constexpr double kStep = 1 / 100.0;
    Shade& mShade;
    std::function<void()> mChanged;
};

// Saturation from left to right, brightness from below
class ShadeField : public ColourPart {
public:
    using ColourPart::ColourPart;

    void Draw(HDC, cairo_t* cairo) const override
    {
        auto const& place = GetPlace();
        // The corner at the upper right: the present hue, with nothing missing in saturation or
        // brightness.
        Colour const pure = ToRgb(ToColour({mShade.hue, 1, 1}));
        Gradient const colours(cairo_pattern_create_linear(place.left, 0, place.right, 0));
        cairo_pattern_add_color_stop_rgb(colours.get(), 0, 1, 1, 1);
        cairo_pattern_add_color_stop_rgb(colours.get(), 1, pure.red, pure.green, pure.blue);
        Fill(cairo, colours);
        // Black that grows denser towards the bottom multiplies what lies below it by the
        // brightness, the same product that ToColour forms.
        Gradient const dark(cairo_pattern_create_linear(0, place.top, 0, place.bottom));
        cairo_pattern_add_color_stop_rgba(dark.get(), 0, 0, 0, 0, 0);
        cairo_pattern_add_color_stop_rgba(dark.get(), 1, 0, 0, 0, 1);
        Fill(cairo, dark);

        cairo_save(cairo);
        // The ring may be centred on the border of the field; clipping keeps it from painting over
        // the parts around it.
        cairo_rectangle(cairo, place.left, place.top, GetWidth(place), GetHeight(place));
        cairo_clip(cairo);
        // Reverses GetShare: shares run over the width less one, and the half puts the ring on the
        // middle of the pixel. A saturation of 1 lands on the last column, a brightness of 1 on
        // the top row.
        double const x = place.left + mShade.saturation * (GetWidth(place) - 1) + 0.5;
        double const y = place.bottom - mShade.brightness * (GetHeight(place) - 1) - 0.5;
        // A black ring around a white one, so that the mark shows on light and on dark shades.
        for (auto const& [colour, size] : {std::pair(Colour(0), 6), {Colour(0xFFFFFF), 5}}) {
            SetColour(cairo, colour);
            cairo_set_line_width(cairo, GetLineWidth());
            cairo_arc(cairo, x, y, ToPixels(size), 0, 2 * G_PI);
            cairo_stroke(cairo);
        }
        cairo_restore(cairo);
        DrawEdge(cairo);
    }
    void Drag(POINT point) override
    {
        auto const& place = GetPlace();
        mShade.saturation = GetShare(point.x, place.left, place.right);
        // Positions grow downwards, but brightness grows upwards.
        mShade.brightness = 1 - GetShare(point.y, place.top, place.bottom);
        mChanged();
    }
    bool TakeKey(WPARAM key) override
    {
        if (key == VK_LEFT || key == VK_RIGHT)
            Step(mShade.saturation, key == VK_LEFT ? -kStep : kStep);
        else if (key == VK_UP || key == VK_DOWN)
            Step(mShade.brightness, key == VK_DOWN ? -kStep : kStep);
        else
            return false;
        return true;
    }
    PanelSpeech Speak() const override
    {
        return {ROLE_SYSTEM_SLIDER, GetText("$$$/platform/dialogs/Shade=Saturation and brightness"),
            ToPercent(mShade.saturation) + L", " + ToPercent(mShade.brightness)};
    }
};

// The strip that sets the hue, from 0 at the top to 1 at the bottom. Saturation and brightness
// stay as they are, so the mark in the field of shades does not move.
class Rainbow : public ColourPart {
public:
    using ColourPart::ColourPart;

    void Draw(HDC, cairo_t* cairo) const override
    {
        auto const& place = GetPlace();
        Gradient const hues(cairo_pattern_create_linear(0, place.top, 0, place.bottom));
        // Between two neighbouring sixths one channel changes, and evenly, so seven stops are
        // enough for a linear gradient to meet the hues in between.
        for (int i = 0; i <= 6; ++i) {
            Colour const pure = ToRgb(ToColour({i / 6.0, 1, 1}));
            cairo_pattern_add_color_stop_rgb(hues.get(), i / 6.0, pure.red, pure.green, pure.blue);
        }
        Fill(cairo, hues);
        int const y = place.top + static_cast<int>(mShade.hue * (GetHeight(place) - 1));
        int const line = GetLineWidth();
        // A white band of three lines with a black one in its middle stands out from any hue. At
        // the top it reaches one line over the part, where the edge, drawn last, covers it.
        FillRect(cairo, {place.left, y - line, place.right, y + 2 * line}, 0xFFFFFF);
        FillRect(cairo, {place.left, y, place.right, y + line}, 0);
        DrawEdge(cairo);
    }
    void Drag(POINT point) override
    {
        mShade.hue = GetShare(point.y, GetPlace().top, GetPlace().bottom);
        mChanged();
    }
    bool TakeKey(WPARAM key) override
    {
        if (key != VK_UP && key != VK_DOWN)
            return false;
        // Up lowers the hue, since the strip begins with 0 at the top; the mark moves the way of
        // the key.
        Step(mShade.hue, key == VK_UP ? -kStep : kStep);
        return true;
    }
    PanelSpeech Speak() const override
    {
        return {ROLE_SYSTEM_SLIDER, GetText("$$$/platform/dialogs/Hue=Hue"), ToPercent(mShade.hue)};
    }
};

// The new colour above the one before
class ColourChip : public PanelControl {
public:
    using PanelControl::PanelControl;

    void Draw(HDC, cairo_t* cairo) const override
    {
        auto const& place = GetPlace();
        int const middle = (place.top + place.bottom) / 2;
        int const line = GetLineWidth();
        // The outline fills the whole place first; the two halves leave one line of it free as a
        // border.
        FillRect(cairo, place, mPanel.GetLook().outline);
        FillRect(
            cairo, {place.left + line, place.top + line, place.right - line, middle}, ToRgb(now));
        FillRect(cairo, {place.left + line, middle, place.right - line, place.bottom - line},
            ToRgb(before));
    }
    bool TakesFocus() const override { return false; }

    COLORREF now = 0, before = 0;
};

// Colours that people keep
class KeptColours : public PanelControl {
public:
    // CHOOSECOLOR hands over an array of 16 custom colours. With 8 columns they make two rows,
    // which GetCell counts on when it halves the height.
    static constexpr int kCount = 16, kColumns = 8;

    KeptColours(Panel& panel, std::function<void(COLORREF)> chosen)
        : PanelControl(panel)
        , mChosen(std::move(chosen))
    {
    }

    void Draw(HDC, cairo_t* cairo) const override
    {
        auto const& look = mPanel.GetLook();
        int const line = GetLineWidth();
        for (int i = 0; i < kCount; ++i) {
            auto const cell = GetCell(i);
            bool const isMarked = i == mMarked;
            int const width = isMarked ? 2 * line : line;
            // The frame is a filled cell with a smaller one painted over it. The marked cell gets
            // a frame twice as thick, inwards, so the cells do not shift.
            FillRect(cairo, cell,
                !isMarked                    ? look.outline
                    : mPanel.HasFocus(*this) ? look.focus
                                             : look.text);
            // A value of 0 stands for a free place and shows the paper.
            FillRect(
                cairo, Shrink(cell, width), colours[i] ? Colour(ToRgb(colours[i])) : look.paper);
        }
    }
    void Press(POINT point, bool) override
    {
        for (int i = 0; i < kCount; ++i) {
            if (Contains(GetCell(i), point))
                Choose(i);
        }
    }
    bool TakeKey(WPARAM key) override
    {
        int const step = key == VK_LEFT ? -1
            : key == VK_RIGHT           ? 1
            : key == VK_UP              ? -kColumns
            : key == VK_DOWN            ? kColumns
                                        : 0;
        if (!step && key != VK_SPACE)
            return false;
        // Steps that would leave the places do nothing, but the key counts as taken. From 3, Down
        // goes to 11, and from there no further; Right goes from 7 to 8, the start of the second
        // row. Space has a step of 0 and chooses the marked place.
        if (int const next = mMarked + step; next >= 0 && next < kCount)
            step ? Mark(next) : Choose(next);
        return true;
    }
    PanelSpeech Speak() const override
    {
        return {ROLE_SYSTEM_LIST, GetText("$$$/platform/dialogs/KeptColors=Kept colors")};
    }
    std::size_t GetRowCount() const override { return kCount; }
    // Rows are counted from 1 here, marks from 0; SpeakRow turns the number back.
    std::size_t GetCurrentRow() const override { return static_cast<std::size_t>(mMarked) + 1; }
    PanelSpeech SpeakRow(std::size_t row) const override
    {
        auto const index = static_cast<int>(row) - 1;
        auto const colour = colours[index];
        PanelSpeech speech = {ROLE_SYSTEM_LISTITEM, GetText("$$$/platform/dialogs/FreePlace=Free"),
            {}, 0, GetCell(index)};
        if (colour)
            speech.name = std::to_wstring(colour & 0xFF) + L", "
                + std::to_wstring(colour >> 8 & 0xFF) + L", "
                + std::to_wstring(colour >> 16 & 0xFF);
        return speech;
    }
    void Keep(COLORREF colour) // where the mark is, which goes on
    {
        colours[mMarked] = colour;
        // After place 15 the mark returns to 0, so keeping more colours than there are places
        // writes over the first ones.
        Mark((mMarked + 1) % kCount);
    }

    // The array of the one who asks, not a copy: what Keep writes is there at once, and stays when
    // people cancel the window.
    COLORREF* colours = nullptr;

private:
    RECT GetCell(int index) const
    {
        auto const& place = GetPlace();
        int const gap = ToPixels(4);
        // Eight columns have seven gaps between them, so one gap is added before dividing. A width
        // of 252 with gaps of 4 gives steps of 32 and cells of 28; index 9 is the second cell of
        // the second row.
        int const width = (GetWidth(place) + gap) / kColumns, height = (GetHeight(place) + gap) / 2;
        return MakeRect(
            {place.left + index % kColumns * width, place.top + index / kColumns * height},
            {width - gap, height - gap});
    }
    void Mark(int index)
    {
        mMarked = index;
        Redraw();
        if (mPanel.HasFocus(*this))
            mPanel.TellScreenReader(EVENT_OBJECT_FOCUS, *this);
    }
    void Choose(int index)
    {
        // A free place is marked too, so that people can pick where Keep puts the next colour.
        Mark(index);
        if (colours[index]) // else the place is free
            mChosen(colours[index]);
    }

    std::function<void(COLORREF)> mChosen;
    int mMarked = 0;
};

// Two ways lead to the new colour. The field and the rainbow change mShade and call Show with its
// colour; numbers and kept colours come as a colour, and Take derives mShade from it first. The
// result is mChip.now.
class ColourChooser : public Panel {
public:
    explicit ColourChooser(CHOOSECOLORW& request)
        : Panel({400, 330}, {400, 330})
        , mRequest(request)
    {
        title = GetText("$$$/platform/dialogs/Color=Color");
        mOk.isDefault = true;
        mKept.colours = request.lpCustColors;
        // Without CC_RGBINIT the window starts with black. The mask leaves the three channels and
        // drops the highest byte.
        mChip.before = request.Flags & CC_RGBINIT ? request.rgbResult & 0xFFFFFF : 0;
        Take(mChip.before);
        for (std::size_t i = 0; i < mNumbers.size(); ++i) {
            mNumbers[i].spokenName = mLabels[i].Speak().name;
            // Leaving a field writes the level that is in force, so 300 turns into 255 and an
            // empty field gets its number back.
            mNumbers[i].left = [this, i] { ShowNumber(i); }; // people may type "300", or nothing
        }
    }

    COLORREF Get() const { return mChip.now; }
    void Accept() override { Close(true); }

private:
    void LayOut(SIZE size) override
    {
        int const margin = ToPixels(12), gap = ToPixels(8), height = ToPixels(24);
        int const right = size.cx - margin, bottom = size.cy - margin;
        // At one pixel per unit and a width of 400, the field ends at 216, the rainbow takes 228
        // to 246, and the column of numbers goes from 260 to 388.
        int const fieldEnd = margin + ToPixels(204), column = fieldEnd + ToPixels(44);
        mField.Place({margin, margin, fieldEnd, margin + ToPixels(200)});
        mRainbow.Place(
            {fieldEnd + ToPixels(12), margin, fieldEnd + ToPixels(30), margin + ToPixels(200)});
        // The chip draws its border inside its place and the field outside, so the chip starts one
        // pixel higher to line up with it.
        mChip.Place({column, margin - 1, right, margin + ToPixels(60)});
        int top = margin + ToPixels(72);
        for (std::size_t i = 0; i < mNumbers.size(); ++i, top += height + gap) {
            mLabels[i].Place({column, top, column + ToPixels(50), top + height});
            mNumbers[i].Place({column + ToPixels(54), top, right, top + height});
        }
        int const keptTop = margin + ToPixels(212);
        int const keep = right - mKeep.GetWidth();
        int const keptBottom = // less on small screens
            std::min(keptTop + ToPixels(52), bottom - height - gap);
        mKept.Place({margin, keptTop, keep - 2 * gap, keptBottom});
        mKeep.Place({keep, keptTop, right, keptTop + height});
        int const button = ToPixels(90);
        mOk.Place({right - 2 * button - gap, bottom - height, right - button - gap, bottom});
        mCancel.Place({right - button, bottom - height, right, bottom});
    }

    void Opened() override
    {
        // The hook gets the structure that the caller passed in, as it expects with WM_INITDIALOG.
        if (mRequest.Flags & CC_ENABLEHOOK)
            mRequest.lpfnHook(GetWindow(), WM_INITDIALOG, 0, reinterpret_cast<LPARAM>(&mRequest));
    }

    void ShowNumber(std::size_t channel)
    {
        // Channel 0 is red, 1 green, 2 blue: of 0x0080FF, channel 1 is 0x80 and shows as 128.
        mNumbers[channel].SetText(std::to_wstring(mChip.now >> 8 * channel & 0xFF));
    }
    // Does not touch mShade. Dragging through grey or black therefore keeps hue and saturation,
    // which could not be read back from the colour. The field that people type in is left alone,
    // or its text would change under their hands.
    void Show(COLORREF colour, PanelField const* typedIn = nullptr)
    {
        mChip.now = colour;
        for (std::size_t i = 0; i < mNumbers.size(); ++i) {
            if (&mNumbers[i] != typedIn)
                ShowNumber(i);
        }
        Redraw();
    }
    void Take(COLORREF colour, PanelField const* typedIn = nullptr)
    {
        mShade = ToShade(colour, mShade);
        Show(colour, typedIn);
    }
    void ReadNumber(std::size_t channel)
    {
        auto const& text = mNumbers[channel].GetText();
        wchar_t* end = nullptr;
        auto const number = std::wcstol(text.c_str(), &end, 10);
        // Without digits at the start the colour stays as it is; of "12x" the 12 counts.
        if (end == text.c_str())
            return; // nothing typed yet
        auto const level = static_cast<COLORREF>(std::clamp(number, 0l, 255l));
        auto const shift = 8 * channel;
        // Clears the byte of this channel and puts the new level there: 0x0080FF with 16 typed for
        // green becomes 0x0010FF.
        Take((mChip.now & ~(0xFFu << shift)) | level << shift, &mNumbers[channel]);
    }

    CHOOSECOLORW& mRequest;
    Shade mShade = {0, 0, 0};

    // In the order of Tab
    ShadeField mField{*this, mShade, [this] { Show(ToColour(mShade)); }};
    Rainbow mRainbow{*this, mShade, [this] { Show(ToColour(mShade)); }};
    ColourChip mChip{*this};
    std::array<PanelText, 3> mLabels{{PanelText(*this, GetText("$$$/platform/dialogs/Red=Red")),
        PanelText(*this, GetText("$$$/platform/dialogs/Green=Green")),
        PanelText(*this, GetText("$$$/platform/dialogs/Blue=Blue"))}};
    std::array<PanelField, 3> mNumbers{
        {PanelField(*this, [this] { ReadNumber(0); }), PanelField(*this, [this] { ReadNumber(1); }),
            PanelField(*this, [this] { ReadNumber(2); })}};
    KeptColours mKept{*this, [this](COLORREF colour) { Take(colour); }};
    PanelButton mKeep{*this, GetText("$$$/platform/dialogs/KeepColor=Keep Color"),
        [this] { mKept.Keep(mChip.now); }};
    PanelButton mOk{*this, GetText("$$$/platform/dialogs/OK=OK"), [this] { Accept(); }};
    PanelButton mCancel{
        *this, GetText("$$$/platform/dialogs/Cancel=Cancel"), [this] { Close(false); }};
};

} // namespace
} // namespace platform

using namespace platform;

BOOL ChooseColorW(CHOOSECOLORW* request)
{
    if (request->lStructSize != sizeof *request)
        return FALSE;
    auto& answers = GetSystemSettings().dialogAnswers;
    // Answers laid down beforehand stand in for the window, one for each call, in their order. A
    // refused one leaves rgbResult alone, just as cancelling the window does.
    if (!answers.empty()) {
        auto const answer = answers.front();
        answers.pop_front();
        if (answer.accepted)
            request->rgbResult = answer.colour;
        return answer.accepted;
    }
    ColourChooser chooser(*request);
    if (!chooser.Run(request->hwndOwner))
        return FALSE;
    request->rgbResult = chooser.Get();
    return TRUE;
}
