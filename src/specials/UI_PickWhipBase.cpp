#include "zylui/specials/UI_PickWhipBase.h"

#include "zylui/drawbot/GdiOwners.h"
#include "zylui/ui/OS_Input.h"
#include "zylui/utility/ScSelectObject.h"

#include <array>
#include <cmath>
#include <utility>

namespace zylui::controls {

UI_PickWhipBase* UI_PickWhipBase::sActivePickWhip = nullptr;

namespace {

void ReleaseScreen(HDC dc)
{
    ReleaseDC(GetDesktopWindow(), dc);
}

// The line's pen on the screen, over all windows. What it draws twice is gone.
class ScreenPen {
public:
    ScreenPen()
        : mPen(MakePen())
        , mSelected(mScreen.Get(), mPen.Get())
    {
        SetROP2(mScreen.Get(), R2_NOTXORPEN);
    }

    HDC GetDC() const { return mScreen.Get(); }

private:
    static HPEN MakePen()
    {
        constexpr DWORD kWidth = 3;
        LOGBRUSH const brush{BS_SOLID, GetSysColor(COLOR_HOTLIGHT), 0};
        return ExtCreatePen(PS_GEOMETRIC | PS_SOLID, kWidth, &brush, 0, nullptr);
    }

    drawbot::ScOwnedHandle<HDC, ReleaseScreen> mScreen{GetWindowDC(GetDesktopWindow())};
    drawbot::ScOwnedGdiObject<HPEN> mPen;
    utility::ScSelectObject mSelected;
};

POINT ToDesktop(PointT<float> const& point)
{
    POINT result{static_cast<LONG>(point.x), static_cast<LONG>(point.y)};
    ScreenToClient(GetDesktopWindow(), &result);
    return result;
}

PointT<float> GetCursor()
{
    return PointT<float>(ui::GetGlobalMousePosition());
}

// The curve of the line on its way home: its end has come that far, and its middle swings out to
// one side and then to the other.
std::array<POINT, 4> GetSwungLine(POINT start, POINT cursor, double way)
{
    constexpr double kTurn = 2 * 3.14159;

    auto const between = [way](LONG from, LONG to) {
        return static_cast<LONG>(way * from + (1 - way) * to);
    };
    POINT const end{between(start.x, cursor.x), between(start.y, cursor.y)};
    double const swing = std::sin(way * kTurn);
    POINT const aside{-static_cast<LONG>((end.y - start.y) / 2 * swing),
        static_cast<LONG>((end.x - start.x) / 2 * swing)};
    POINT const middle{(end.x + start.x) / 2, (end.y + start.y) / 2};
    return {{start, {middle.x - aside.x, middle.y - aside.y},
        {middle.x + aside.x, middle.y + aside.y}, end}};
}

} // namespace

UI_PickWhipBase::~UI_PickWhipBase()
{
    if (sActivePickWhip == this)
        sActivePickWhip = nullptr;
}

UI_PickWhipBase* UI_PickWhipBase::SetActive(UI_PickWhipBase* whip)
{
    return std::exchange(sActivePickWhip, whip);
}

void UI_PickWhipBase::EnableCursor(bool show)
{
    ShowCursor(show);
}

// The line

void UI_PickWhipBase::WhipOut(PointT<float> const& from, PointT<float> const& to)
{
    ScreenPen const pen;
    POINT const start = ToDesktop(from);
    POINT const end = ToDesktop(to);
    MoveToEx(pen.GetDC(), start.x, start.y, nullptr);
    LineTo(pen.GetDC(), end.x, end.y);
}

void UI_PickWhipBase::DrawLine_(PointT<float> const& start, PointT<float> const& end)
{
    mStart = start;
    mEnd = end;
    FlipLine_();
}

void UI_PickWhipBase::FlipLine_() const
{
    if (mStart != mEnd)
        WhipOut(mEnd, mStart);
}

void UI_PickWhipBase::BeginFeedback()
{
    mStart = {};
    mEnd = {};
}

void UI_PickWhipBase::ContinueFeedback()
{
    PointT<float> const cursor = GetCursor();
    if (!mFeedbackOn || cursor == mEnd)
        return;
    PointT<float> const start = GetCurrentStart();
    FlipLine_();
    DrawLine_(start, cursor);
}

void UI_PickWhipBase::SuspendFeedback()
{
    if (!std::exchange(mFeedbackOn, false))
        return;
    FlipLine_();
    mFeedbackResumed = false;
    if (ShowCursor(true) > 0) // nobody had hidden it
        ShowCursor(false);
}

void UI_PickWhipBase::ResumeFeedback()
{
    if (!std::exchange(mFeedbackOn, true)) {
        DrawLine_(GetCurrentStart(), GetCursor());
        EnableCursor(false);
    }
    mFeedbackResumed = true;
}

void UI_PickWhipBase::WhipBackAnimation(bool slow)
{
    int const frames = slow ? 120 : 12;
    DWORD const milliseconds = slow ? 160 : 16;

    POINT const start = ToDesktop(GetCurrentStart());
    POINT const cursor = ToDesktop(GetCursor());
    ScreenPen const pen;
    std::array<POINT, 4> line{{start, cursor, cursor, cursor}};
    for (int i = 0; i < frames; ++i) {
        PolyBezier(pen.GetDC(), line.data(), 4);
        Sleep(milliseconds);
        PolyBezier(pen.GetDC(), line.data(), 4);
        double const time = static_cast<double>(i) / frames;
        line = GetSwungLine(start, cursor, time * time);
    }
}

} // namespace zylui::controls
