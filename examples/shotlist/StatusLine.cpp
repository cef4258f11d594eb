#include "StatusLine.h"

#include "../shared/Host.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/meters/UI_ProgressBar.h"

namespace shotlist {

using namespace zylui::controls;
using host::Callback;
using host::Place;

StatusLine::StatusLine()
    : mText(Place<UI_StaticText>(*this, {16, 6, 560, 16}))
    , mBar(Place<UI_ProgressBar>(*this, {600, 8, 180, 12}))
    , mCancel(Place<UI_TextButton>(*this, {796, 4, 68, 20}))
{
    UI_SetLocalRectF({0, 0, 880, 28});
    UI_SetLayoutsChildren(true);
    host::Follow(mText, host::kGrowRight);
    host::Follow(mBar, host::kMoveRight);
    host::Follow(mCancel, host::kMoveRight);
    mCancel.SetText(L"Cancel");
    mCancel.SetWantsKeyboardFocus(true);
    mCancel.NotifyWhenChanged(Callback([this] { mJob->DoCancelProgress(); }));
    mBar.UI_Show(false);
    mCancel.UI_Show(false);
}

StatusLine::~StatusLine() = default;

void StatusLine::SetText(std::wstring const& text)
{
    mText.SetValue(text);
}

void StatusLine::Follow(boost::intrusive_ptr<zylui::utility::ProgressItem> const& job)
{
    mJob = job;
    mJob->SetProgressItemChangedNotificationFxn(mFunctions.Add(
        Callback([this](auto const&, std::wstring const& status) { ShowJob(status); })));
    ShowJob(L"");
}

void StatusLine::ShowJob(std::wstring const& status)
{
    bool const isRunning = !mJob->IsComplete();
    mBar.SetProgress(
        zylui::ULong32(mJob->GetValue()), std::max(zylui::ULong32(mJob->GetMaxValue()), 1u));
    mBar.UI_Show(isRunning);
    mCancel.UI_Show(isRunning);
    mText.SetValue(isRunning ? L"Exporting " + mJob->GetTitle() : status);
}

} // namespace shotlist
