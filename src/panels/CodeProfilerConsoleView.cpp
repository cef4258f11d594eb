/*
 * Shows the profiler's logs as a table, with controls to start, stop, reset and filter the
 * profiling. Each column is one multiline text, so a row holds together only while all columns get
 * the same lines in the same order. The controls write to the global CodeProfilerManager, and a
 * timer reads it back while the view can be seen, which also picks up changes made elsewhere. The
 * layout is built as soon as there is a draw supplier, and must exist before names can be fitted
 * to their column.
 */
#include "zylui/panels/CodeProfilerConsoleView.h"

#include "ui/AddShown.h"
#include "zylcore/numbers/Numbers.h"
#include "zylcore/text/Text.h"
#include "zylcore/tracing/CodeProfiler.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/drawbot/TruncateString.h"
#include "zylui/layout/ControlLayouts.h"
#include "zylui/layout/SmartLayoutBuilder.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::sharedui {

using controls::UI_StaticText;
using controls::UI_TextButton;
using layout::SmartLayoutBuilder;
using zylcore::debug::CodeProfiler;
using zylcore::debug::CodeProfilerManager;
using zylcore::debug::ProfileData;
using zylcore::debug::ProfileDataLog;

namespace {

// Both the slider's extent and the check in OnVolumeChanged use these limits.
constexpr Long32 kLowestVolume = 1;
constexpr Long32 kHighestVolume = 10;
constexpr std::size_t kNameColumn = 0;

// UpdateDisplayData fills its values in this order, and kColumnCount_ has to match the number of
// entries.
constexpr struct {
    wchar_t const* title;
    float width;
    wchar_t const* toolTip;
} kColumns[] = {
    {L"profile id", 300, L""},
    {L"calls", 65, L"The number of times this code has been called"},
    {L"total time", 80, L"The total execution duration (in milliseconds)"},
    {L"average", 65, L"The average (mean) duration of all executions (in milliseconds)"},
    {L"max", 65, L"The maximum duration of a single execution (in milliseconds)"},
    {L"min", 65, L"The minimum duration of a single execution (in milliseconds)"},
};

constexpr wchar_t kStartStopToolTip[] =
    L"Turn on and off profiling.  Tip:  To have profiling automatically started, set the debug "
    L"database value \"CodeProfiler_AutoStart\"";
constexpr wchar_t kResetToolTip[] = L"Resets all collected profiling data.";
constexpr wchar_t kVolumeToolTip[] =
    L"Volume control.  Controls both the logging and display of profile data.  In other words, "
    L"data collection is turned off when the volume isn't high enough to display that data.";

// The view measures itself, too.
ProfileDataLog* MakeOwnLog(char const* name)
{
    // At the highest volume these logs stay out of the table until the slider stands at 10.
    // Callers keep the result in a local static, so each log is made once, at the first call, and
    // shared by all views.
    return CodeProfilerManager::Get().CreateNewProfileDataLog(
        UTF8String("zylui.CodeProfilerConsoleView::") + name, kHighestVolume);
}

void ResetProfiling()
{
    // Clears the data of every log of the manager, not just of those that the current volume
    // shows. The table follows with its next refresh.
    for (auto const& entry : CodeProfilerManager::Get().GetAllProfileDataLogs())
        entry.second->ClearAllData();
}

// Hours in milliseconds still fit into their column without a fraction.
UTF16String InMilliseconds(double seconds)
{
    // The limit is in seconds, the result in milliseconds: 0.01234 gives 12.34, while 3600 gives
    // 3600000 without decimals.
    Long32 const decimalPlaces = seconds < 1000 ? 2 : 0;
    return zylcore::utility::NumberToString(
        seconds * 1000, 0, decimalPlaces, Flags<unsigned short>());
}

} // namespace

CodeProfilerConsoleView::CodeProfilerConsoleView()
    : mTimerID(ui::UI_NodeManager::Get()->GetUniqueTimerID())
{
    // UpdateLayout may place the controls wider than the view, and what sticks out has to be cut.
    UI_SetClipToSelfEnabled(true);
    CreateControls();
}

CodeProfilerConsoleView::~CodeProfilerConsoleView() = default;

// The controls

template <class Control, class... Arguments>
boost::intrusive_ptr<Control> CodeProfilerConsoleView::Add_(
    wchar_t const* toolTip, Arguments&&... arguments)
{
    auto const control = ui::AddShown(*this, new Control(std::forward<Arguments>(arguments)...));
    control->UI_SetToolTip(toolTip);
    return control;
}

void CodeProfilerConsoleView::CreateControls()
{
    for (std::size_t i = 0; i < kColumnCount_; ++i) {
        mColumns[i] = Add_<UI_StaticText>(kColumns[i].toolTip);
        mColumns[i]->SetIsMultiline(true);
    }
    mStartStopButton = Add_<UI_TextButton>(kStartStopToolTip);
    mStartStopButton->SetWantsKeyboardFocus(true);
    mStartStopButton->NotifyWhenChanged(mHeard.Add([this] { ToggleProfiling(); }));
    UpdateStartStopButtonText();
    mResetButton = Add_<UI_TextButton>(kResetToolTip);
    mResetButton->SetText(L"reset profiling");
    mResetButton->SetWantsKeyboardFocus(true);
    mResetButton->NotifyWhenChanged(Callback(ResetProfiling));

    // The controls start from the manager's volume, so opening the view doesn't change what is
    // profiled.
    Long32 const volume = CodeProfilerManager::Get().GetProfilingVolume();
    mVolumeLabel = Add_<UI_StaticText>(kVolumeToolTip);
    SetVolumeText(volume);
    mVolumeSlider =
        Add_<controls::UI_Slider>(kVolumeToolTip, controls::kSliderPointsDown, /*hasBorder=*/false);
    mVolumeSlider->SetExtent({kLowestVolume, kHighestVolume});
    mVolumeSlider->SetValue(volume);
    mVolumeSlider->SetSnapToIntegralValues(true);
    mVolumeSlider->SetPageSize(3);
    mVolumeSlider->SetShowTicks(true);
    mVolumeSlider->SetWantsKeyboardFocus(true);
    mVolumeSlider->NotifyWhenChangedInteractively(mHeard.Add([this] { OnVolumeChanged(); }));
}

void CodeProfilerConsoleView::ToggleProfiling()
{
    auto& manager = CodeProfilerManager::Get();
    // Flips the manager's own state and keeps no copy here, since others may have switched it
    // since the last refresh.
    manager.SetIsConditionalProfiling(!manager.IsConditionalProfiling());
    UpdateStartStopButtonText();
}

void CodeProfilerConsoleView::UpdateStartStopButtonText()
{
    mStartStopButton->SetText(CodeProfilerManager::Get().IsConditionalProfiling()
            ? L"stop profiling"
            : L"start profiling");
}

void CodeProfilerConsoleView::OnVolumeChanged()
{
    // The cast drops the fraction: 10.6 counts as 10, but 0.9 becomes 0 and is ignored.
    auto const volume = static_cast<Long32>(mVolumeSlider->GetValue());
    if (volume < kLowestVolume || volume > kHighestVolume)
        return;
    CodeProfilerManager::Get().SetProfilingVolume(volume);
    SetVolumeText(volume);
}

void CodeProfilerConsoleView::SetVolumeText(Long32 volume)
{
    mVolumeLabel->SetValue(L"Volume: " + std::to_wstring(volume));
}

// Layout

void CodeProfilerConsoleView::BuildLayout()
{
    constexpr PointT<float> kSize{100, 11};
    constexpr auto kFill = SmartLayoutBuilder::kLayoutSpacingFill;

    // Without a supplier mLayout stays null, and the next UpdateLayout tries again.
    auto const* const supplier = UI_GetDrawSupplier();
    if (!supplier)
        return;
    SmartLayoutBuilder all;
    for (auto const& button : {mStartStopButton, mResetButton})
        all.AddLayout_Right(new layout::UI_TextButtonLayout(button, kSize, supplier), false, kFill);
    all.AddSpacer_Right(0, /*shared=*/true);
    // The label's layout has to be made between this call and the one that puts the real volume
    // back. Otherwise it would be sized for a single digit and "Volume: 10" might not fit.
    SetVolumeText(kHighestVolume); // the widest
    all.AddLayout_Right(new layout::UI_TextLayout(mVolumeLabel, kSize, supplier), false, kFill);
    SetVolumeText(CodeProfilerManager::Get().GetProfilingVolume());
    all.AddUINode_Right(mVolumeSlider, kSize, false, kFill);
    all.AddSpacer_Bottom(4, false);

    SmartLayoutBuilder columns;
    columns.AddSpacer_Right(2, false);
    for (std::size_t i = 0; i < kColumnCount_; ++i)
        columns.AddLayout_Right(
            new layout::UI_NodeLayout(mColumns[i], {kColumns[i].width, kSize.y}),
            /*shared=*/i == kNameColumn, kFill);
    all.AddLayout_Bottom(columns.GetLayout(), /*shared=*/true, kFill);
    all.AddSpacer_AllSides(2);
    mLayout = all.GetLayout();
}

void CodeProfilerConsoleView::UpdateLayout(RectT<float> const& bounds)
{
    constexpr float kLeastWidth = 380; // below it the right is cut, since texts would wrap

    static auto* const log = MakeOwnLog("UpdateLayout");
    CodeProfiler const measured(log);
    if (!mLayout)
        BuildLayout();
    // A view 250 wide is laid out at 380, one 600 wide at 600. The layout may still be null here
    // if there was no supplier.
    if (mLayout)
        mLayout->SetLocation(
            {bounds.GetOrigin(), {std::max(bounds.Width(), kLeastWidth), bounds.Height()}});
    // Names were shortened for the old column width. The texts on display keep them until the next
    // refresh fits them anew.
    mFittedNames.clear();
}

void CodeProfilerConsoleView::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_SubView::UI_SizeChanged(bounds);
    UpdateLayout(bounds);
}

// The refresh

// Only while it can be seen
void CodeProfilerConsoleView::UI_NodeChanged(NodeChange change)
{
    constexpr float kSeconds = 0.2f;

    UI_SubView::UI_NodeChanged(change);
    bool const refreshes = UI_AreAllParentsVisible();
    // Node changes also arrive when visibility stays the same. Acting only when it flips keeps the
    // timer from being installed twice, or removed when there is none.
    if (std::exchange(mRefreshes, refreshes) == refreshes)
        return;
    if (!refreshes) {
        UI_RemoveTimer(mTimerID);
        return;
    }
    // The last resize may have come before there was a supplier. The columns need their widths
    // now, since FitName_ measures against them.
    if (!mLayout)
        UpdateLayout(UI_GetLocalRectF(false));
    // Fills the table at once instead of showing old data until the timer first fires.
    UpdateDisplayData();
    UI_InstallTimer(kSeconds, mTimerID);
}

bool CodeProfilerConsoleView::UI_DoTimerNotify(Long32 id)
{
    // Timers with another ID belong to the base class.
    if (id != mTimerID)
        return UI_SubView::UI_DoTimerNotify(id);
    UpdateDisplayData();
    return true;
}

void CodeProfilerConsoleView::UpdateDisplayData()
{
    static auto* const ownLog = MakeOwnLog("UpdateDisplayData");
    CodeProfiler const measured(ownLog);

    auto const& manager = CodeProfilerManager::Get(); // which the host may have changed
    Long32 const volume = manager.GetProfilingVolume();
    UpdateStartStopButtonText();
    // Compared as whole numbers, so the slider and its label are touched only when the volume was
    // changed elsewhere.
    if (static_cast<Long32>(mVolumeSlider->GetValue()) != volume) {
        mVolumeSlider->SetValue(volume);
        SetVolumeText(volume);
    }

    UTF16String const lineEnd = zylcore::utility::GetLineEnding(0);
    std::array<UTF16String, kColumnCount_> texts;
    // The title is the first line of each column. That of the name column is fitted as well,
    // because a wrapped title would shift every name below it.
    for (std::size_t i = 0; i < kColumnCount_; ++i)
        texts[i] = (i == kNameColumn ? FitName_(kColumns[i].title) : kColumns[i].title) + lineEnd;

    for (auto const& [id, log] : manager.GetAllProfileDataLogs()) {
        // At volume 3, a log of volume 5 is left out. It is skipped before any column is touched,
        // so the rows stay aligned.
        if (log->GetVolume() > volume)
            continue;
        ProfileData const data = log->GetProfileData();
        // One value for each column, in the order of kColumns.
        UTF16String const values[] = {
            FitName_(zylcore::utility::UTF8to16(id)),
            std::to_wstring(data.callCount),
            InMilliseconds(data.total),
            InMilliseconds(data.average),
            InMilliseconds(data.maximum),
            InMilliseconds(data.minimum),
        };
        for (std::size_t i = 0; i < kColumnCount_; ++i)
            texts[i] += values[i] + lineEnd;
    }
    for (std::size_t i = 0; i < kColumnCount_; ++i) {
        // This runs five times a second, so columns whose text is the same are left alone.
        if (mColumns[i]->GetValue() != texts[i])
            mColumns[i]->SetValue(texts[i]);
    }
}

// A name that wrapped would push all below it away from their values.
UTF16String const& CodeProfilerConsoleView::FitName_(UTF16String const& name)
{
    constexpr float kPadding = 4; // that lines of text keep on both sides together

    // Looks the name up and adds an empty entry in one step. Only a new name is measured; later
    // refreshes reuse the result until UpdateLayout clears the map.
    auto const [place, isNew] = mFittedNames.try_emplace(name);
    if (isNew) {
        UI_StaticText const& column = *mColumns[kNameColumn];
        drawbot::FontP const font(
            UI_GetDrawSupplier(), ui::GetFontName(0).c_str(), nullptr, column.GetFontSize());
        // A column of 300 leaves 296 for the name. The lower limit keeps the width positive while
        // the column is narrower than the padding.
        place->second = drawbot::TruncateString(font, name.c_str(), drawbot::kTruncatePathEllipsis,
            std::max(1.f, column.UI_GetLocalRectF(false).Width() - kPadding));
    }
    return place->second;
}

void CodeProfilerConsoleView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    static auto* const log = MakeOwnLog("UI_Draw");
    // Lives until the function returns, so the base class's drawing is what gets timed.
    CodeProfiler const measured(log);
    UI_SubView::UI_Draw(drawbot);
}

} // namespace zylui::sharedui
