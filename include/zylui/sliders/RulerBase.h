#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/themes/Theme.h"

#include <boost/noncopyable.hpp>

#include <functional>
#include <map>
#include <unordered_map>
#include <vector>

namespace zylui::utility {

// A scale of ticks and numbers that a view draws along one of its edges. Its owner sets the values
// and the pixels at both ends and calls Draw() while it paints. The kinds of rulers decide what is
// queued; labels that would cover an earlier one are left out, and the two at the ends come first.
class ZYLUI_API RulerBase : public zylcore::utility::RefCountedObject, private boost::noncopyable {
public:
    static constexpr int kRecommendedMajorTickLength = 8;
    static constexpr int kRecommendedMinorTickLength = 5;
    static constexpr int kRecommendedHorizontalRulerHeight = 25;
    static constexpr int kRecommendedVerticalRulerWidth = 40;

    RulerBase();

    // Texts at the ends, such as the unit
    UTF16String const& GetLabel1() const { return mLabel1; }
    void SetLabel1(UTF16String const& label) { mLabel1 = label; }
    UTF16String const& GetLabel2() const { return mLabel2; }
    void SetLabel2(UTF16String const& label) { mLabel2 = label; }

    // Values may run downwards, pixels may not. These settings forget the last drawing.
    virtual double GetValue1() const { return mValue1; }
    virtual double GetValue2() const { return mValue2; }
    void SetValueRange(double value1, double value2);
    int GetPixel1() const { return mPixel1; }
    int GetPixel2() const { return mPixel2; }
    void SetPixelRange(int pixel1, int pixel2);
    bool IsVertical() const { return mVertical; }
    void SetVertical(bool vertical) { SetAndClearQueues_(vertical, mVertical); }
    bool IsHidingTruncatedStrings() const { return mHideTruncated; }
    void HideTruncatedStrings(bool hide) { SetAndClearQueues_(hide, mHideTruncated); }
    bool IsHidingAllNumbers() const { return mHideNumbers; }
    void HideAllNumbers(bool hide) { SetAndClearQueues_(hide, mHideNumbers); }
    double GetStepFactor() const { return mStepFactor; }
    // About how many steps; below 1 is automatic
    void SetStepFactor(double factor) { SetAndClearQueues_(factor, mStepFactor); }

    // Ticks reach across the ruler, from its upper or left edge.
    void SetMajorTickExtent(int start, int end) { mMajorExtent = {start, end}; }
    void SetMinorTickExtent(int start, int end) { mMinorExtent = {start, end}; }
    void SetTextNearTickStart(bool atStart) { mTextNearTickStart = atStart; }
    bool IsAbbreviatingNumbers() const { return mAbbreviate; }
    void SetAbbreviateNumbers(bool abbreviate) { mAbbreviate = abbreviate; } // "2.5k"
    bool IsColorEnabled() const { return mColorEnabled; }
    void SetColorEnabled(bool enabled) { mColorEnabled = enabled; }
    void SetTheme(boost::intrusive_ptr<ui::Theme> theme) { mTheme = theme; } // else the default one
    float GetFontSize() const { return mFontSize; }
    void SetFontSize(float size);

    // On an even scale, unless a ruler has another. Pixels far outside every ruler are all the
    // same.
    virtual int GetPixelFromValue(double value) const;
    virtual double GetValueFromPixel(int pixel) const;
    virtual drawbot::ColorRGBA GetMajorColor();
    virtual drawbot::ColorRGBA GetMinorColor() { return GetMajorColor(); }

    // Begins a drawing: clips to the rect and empties the queues
    virtual void Draw(drawbot::Drawbot* drawbot, RectT<Long32> const& rect);

    // The ticks of the last drawing, as far as they are in view
    std::vector<int> GetMajorPixels() const { return mMajorTicks.pixels; }
    std::vector<int> GetMinorPixels() const { return mMinorTicks.pixels; }
    std::vector<double> GetMajorValues() const { return mMajorTicks.values; }
    std::vector<double> GetMinorValues() const { return mMinorTicks.values; }

protected:
    enum LabelFlag_ : ULong32 {
        kStartLabel_ = 1, // before its pixel, but never outside the ruler
        kEndLabel_ = 2, // behind it
        kSecondaryLabel_ = 4, // fainter, and only where no other label is
    };

    // A whole drawing. The function queues the ticks and their numbers.
    void DrawScale_(drawbot::Drawbot* drawbot, RectT<Long32> const& rect,
        std::function<void()> const& queueNumbers);

    void ClearQueues();
    PointT<Long32> MeasureString(drawbot::Drawbot* drawbot, UTF16String const& text) const;
    bool QueueString(drawbot::Drawbot* drawbot, RectT<Long32> const& rect, UTF16String const& text,
        int pixel, Flags<ULong32> flags); // LabelFlag
    void QueueMajorTick(double value, int pixel) { QueueTick_(mMajorTicks, value, pixel); }
    void QueueMinorTick(double value, int pixel) { QueueTick_(mMinorTicks, value, pixel); }
    void DrawMajorTicks(drawbot::Drawbot* drawbot, RectT<Long32> const& rect);
    void DrawMinorTicks(drawbot::Drawbot* drawbot, RectT<Long32> const& rect);
    void DrawTicks(drawbot::Drawbot* drawbot, RectT<Long32> const& rect,
        std::vector<int> const& pixels, drawbot::ColorRGBA const& color, int start, int end);
    void DrawStrings(drawbot::Drawbot* drawbot);

    // The decimals that a number needs when it is counted in the unit
    int FindPrecision(double value, double unit) const;
    virtual void GetRulerNumber(UTF16String& text, double value, int precision) const;
    UTF16String FormatNumber_(double value, int precision) const; // as that says

    // Whether there is any length to draw numbers along
    bool HasScale_() const;
    double GetSpan_() const { return static_cast<double>(mPixel2) - mPixel1; }

private:
    struct RulerLabel {
        UTF16String text;
        RectT<Long32> rect;
    };
    struct Labels_ {
        std::vector<RulerLabel> queue;
        std::multimap<long long, RectT<Long32>> places; // by their starts along the ruler
        long long longest = 0;
    };
    struct TickExtent_ {
        int start;
        int end;
    };
    struct Ticks_ {
        std::vector<double> values;
        std::vector<int> pixels;
    };

    template <class T> void SetAndClearQueues_(T value, T& member)
    {
        member = value;
        ClearQueues();
    }
    void PrepareFont_(drawbot::Drawbot* drawbot) const;
    bool IsInRange_(int pixel) const { return mPixel1 <= pixel && pixel <= mPixel2; }
    void QueueTick_(Ticks_& ticks, double value, int pixel);
    RectT<Long32> PlaceLabel_(RectT<Long32> const& rect, PointT<Long32> const& size, int pixel,
        Flags<ULong32> flags) const;
    bool IsFree_(RectT<Long32> const& place, Labels_ const& labels) const;

    UTF16String mLabel1;
    UTF16String mLabel2;
    double mValue1 = 0;
    double mValue2 = 0;
    int mPixel1 = 0;
    int mPixel2 = 0;
    bool mVertical = false;
    bool mHideTruncated = false;
    bool mHideNumbers = false;
    double mStepFactor = 0;
    UTF16String mFontName;
    float mFontSize = 11;
    mutable drawbot::FontP mFont; // of the last drawing, with what was measured
    mutable boost::intrusive_ptr<drawbot::SupplierInterface const> mFontSupplier;
    mutable std::unordered_map<UTF16String, PointT<Long32>> mTextSizes;
    Ticks_ mMajorTicks;
    TickExtent_ mMajorExtent{0, kRecommendedMajorTickLength};
    Ticks_ mMinorTicks;
    TickExtent_ mMinorExtent{0, kRecommendedMinorTickLength};
    bool mTextNearTickStart = false;
    bool mAbbreviate = false;
    boost::intrusive_ptr<ui::Theme> mTheme;
    bool mColorEnabled = true;
    Labels_ mPrimaryLabels;
    Labels_ mSecondaryLabels;
};

} // namespace zylui::utility
