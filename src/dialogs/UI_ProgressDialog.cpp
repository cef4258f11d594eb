/*
 * Shows how far a job has come, as a bar, a percentage and an estimate of the time left.
 * SetProgress derives all three from the job's count, and the estimate also needs the start time
 * that RunModal or BeginModal sets. Initialize fetches the controls that the other methods use, so
 * it runs in the constructor. mCancellable decides whether Escape and the close button reach the
 * base class.
 */
#include "zylui/dialogs/UI_ProgressDialog.h"

#include "ui/GetRecommendedSize.h"
#include "zylcore/localization/Localizer.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/meters/UI_ProgressBar.h"

namespace zylui::dialogs {
namespace {

UTF16String Localize(char const* key)
{
    return zylcore::config::Localizer::Get().Localize(key);
}

UTF16String FormatCount(long long number, char const* one, char const* many)
{
    // The default words bring their own leading space: 1 gives "1 Hour" and 5 gives "5 Hours".
    return std::to_wstring(number) + Localize(number == 1 ? one : many);
}

// "Estimated Time Remaining: 1 Hour, 5 Minutes". Early in a job of hours, nobody knows the seconds.
UTF16String GetEstimate(long long seconds, bool isEarly)
{
    // 3905 seconds early in the job give "1 Hour, 5 Minutes"; later "5 Seconds" is added. Parts
    // that are zero are left out.
    bool const withSeconds = seconds < 3600 || !isEarly;
    long long const hours = seconds / 3600;
    long long const minutes = seconds / 60 % 60;
    std::vector<UTF16String> parts;
    if (hours > 0)
        parts.push_back(
            FormatCount(hours, "$$$/zylui/dialogs/Hour= Hour", "$$$/zylui/dialogs/Hours= Hours"));
    if (minutes > 0)
        parts.push_back(FormatCount(
            minutes, "$$$/zylui/dialogs/Minute= Minute", "$$$/zylui/dialogs/Minutes= Minutes"));
    if (seconds % 60 > 0 && withSeconds)
        parts.push_back(FormatCount(seconds % 60, "$$$/zylui/dialogs/Second= Second",
            "$$$/zylui/dialogs/Seconds= Seconds"));

    UTF16String text = Localize("$$$/zylui/dialogs/ETA=Estimated Time Remaining: ");
    for (auto const& part : parts)
        text += (&part == &parts.front() ? L"" : Localize("$$$/zylui/dialogs/TimeCommaSpaceSep=, "))
            + part;
    return text;
}

// The host may have written something else there.
void ShowText(controls::UI_StaticText& field, UTF16String const& text)
{
    // Comparing with the field itself, not with a remembered text, notices this, and an equal text
    // isn't set again.
    if (field.GetValue() != text)
        field.SetValue(text);
}

void PaintAllWindows()
{
    // UpdateWindow paints a window's invalid area at once instead of waiting for the message loop.
    // Returning TRUE keeps the enumeration going.
    auto const paint = [](HWND window, LPARAM) -> BOOL {
        UpdateWindow(window);
        return TRUE;
    };
    EnumThreadWindows(GetCurrentThreadId(), paint, 0);
}

} // namespace

UI_ProgressDialog::UI_ProgressDialog(drawbot::SupplierInterface const* supplier,
    UTF16String const& title, UTF16String const& extraText, ui::DialogParent parent, bool frameless,
    bool cancellable)
    : UI_ArchivedDialog(supplier, ui::UI_NodeManager::GetConst()->GetResourceManager(),
        "UI_ProgressDialog", title, parent, /*center=*/true, /*resizable=*/false, {100, 100},
        ui::NodeClassFactory(), frameless, Flags<ULong32>(1))
    , mExtraText(extraText)
    , mCancellable(cancellable)
{
    Initialize();
}

UI_ProgressDialog::~UI_ProgressDialog() = default;

void UI_ProgressDialog::Initialize()
{
    mCancelButton = GetControl<controls::UI_TextButton>("CancelButton");
    if (mCancellable) {
        SetCancelButton(mCancelButton);
    } else {
        mCancelButton->SetDisabled(true);
        mCancelButton->UI_Show(false);
    }
    mBar = GetControl<controls::UI_ProgressBar>("ProgressBar");
    mPercentField = GetControl<controls::UI_StaticText>("PercentageField");
    mPercentField->SetValue(L"0%");
    mTimeField = GetControl<controls::UI_StaticText>("EstimatedTimeField");
    // Has to follow the fetching of mBar, whose tooltip it sets.
    SetExtraText(mExtraText);
}

// Progress

long long UI_ProgressDialog::GetSecondsLeft_(
    unsigned long long current, unsigned long long total) const
{
    // Projects the time used so far onto the whole job and subtracts it: 25 of 100 after 10
    // seconds gives 40 - 10 = 30. The 0.5 rounds to the nearest second. Here current must not be
    // 0, and without a valid start the result is 0.
    double const elapsed = mStart.IsValid() ? utility::CurrentTime() - mStart : 0;
    return static_cast<long long>(
        static_cast<double>(total) / static_cast<double>(current) * elapsed - elapsed + 0.5);
}

void UI_ProgressDialog::SetProgress(
    unsigned long current, unsigned long total, UTF16String const& timeText)
{
    // A total of 0 still needs a divisor: 0 of 0 becomes 0 of 1, or 0%, and 7 of 0 becomes 7 of 7,
    // or 100%. A count beyond the total is cut to it.
    unsigned long const whole = total > 0 ? total : std::max(current, 1ul);
    unsigned long const done = std::min(current, whole);
    mBar->SetProgress(done, whole);

    // The ull makes the product 64 bits wide, as unsigned long has only 32 on Windows and would
    // overflow for large counts.
    auto const percent = static_cast<long long>(done * 100ull / whole);
    ShowText(*mPercentField, mShowPercent ? std::to_wstring(percent) + L"%" : UTF16String());

    // Nothing done gives no speed to estimate from, and GetSecondsLeft_ would divide by zero.
    if (done == 0)
        return;
    UTF16String time = timeText;
    if (mShowTime && time.empty()) {
        long long const seconds = GetSecondsLeft_(done, whole);
        // The text is built again only when the whole seconds change. Below 5 percent the job
        // counts as early.
        if (std::exchange(mEstimatedSeconds, seconds) != seconds)
            mEstimate = seconds == 0 ? UTF16String() : GetEstimate(seconds, percent < 5);
        time = mEstimate;
    }
    ShowText(*mTimeField, mShowTime ? time : UTF16String());
}

void UI_ProgressDialog::SetUnknownProgress()
{
    mBar->SetValueUnknown();
    mPercentField->SetValue(L"");
}

void UI_ProgressDialog::ForceFinishProgress()
{
    // Only the bar is filled; the percentage and the time keep their last text.
    mBar->SetProgress(mBar->GetTotal(), mBar->GetTotal());
}

void UI_ProgressDialog::SetExtraText(UTF16String const& text)
{
    GetControl<controls::UI_StaticText>("ExtraMessageField")->SetValue(text);
    mBar->UI_SetToolTip(text); // by which readers call it
}

// The Cancel button

void UI_ProgressDialog::SetCancelText(UTF16String const& text)
{
    mCancelButton->SetText(text);
    PointT<float> const size = ui::GetRecommendedSize(*mCancelButton, UI_GetDrawSupplier());
    RectT<float> const frame = mCancelButton->UI_GetLocalRectF(true);
    // The lower right corner stays in place while the button grows: a right edge at 300 and a
    // width of 90 put the left edge at 210.
    if (size.x > frame.Width())
        mCancelButton->UI_SetLocalRectF(
            {frame.Right() - size.x, frame.Bottom() - size.y, size.x, size.y});
}

void UI_ProgressDialog::DisableCancelButton(bool disable)
{
    mCancelButton->SetDisabled(disable);
    // Shows the button even where Initialize hid it. mCancellable stays as it was, so Escape and
    // the close button behave as before.
    mCancelButton->UI_Show(true);
}

// The dialog

// A subclass may begin otherwise.
void UI_ProgressDialog::RunModal()
{
    mStart = utility::CurrentTime();
    UI_ArchivedDialog::RunModal();
}

// Until the end of the job's first step, people see what is painted now.
void UI_ProgressDialog::BeginModal()
{
    UI_ArchivedDialog::BeginModal();
    PaintAllWindows();
    // Taken after the painting, so that opening the dialog doesn't count as working time.
    mStart = utility::CurrentTime();
}

// A dialog that can't be cancelled leaves people in their window.
bool UI_ProgressDialog::ActivatesWindowOnBeginModal() const
{
    return mCancellable;
}

void UI_ProgressDialog::OnReturnKey() { }

void UI_ProgressDialog::OnEscapeKey()
{
    if (mCancellable)
        UI_ArchivedDialog::OnEscapeKey();
}

void UI_ProgressDialog::OnCloseButton()
{
    if (mCancellable)
        UI_ArchivedDialog::OnCloseButton();
}

} // namespace zylui::dialogs
