#include "StatusLine.h"

#include "../shared/Host.h"

namespace shotlist {

using host::Callback;
using host::Place;

StatusLine::StatusLine()
    : mText(Place<UI_StaticText>(*this, {12, 6, 640, 16}))
    , mBar(Place<UI_ProgressBar>(*this, {680, 8, 180, 12}))
    , mCancel(Place<UI_TextButton>(*this, {876, 4, 72, 20}))
{
    UI_SetLocalRectF({0, 0, 960, 28});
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

void StatusLine::Follow(boost::intrusive_ptr<utility::ProgressItem> const& job)
{
    mFunctions.Clear();
    mJob = job;
    mJob->SetProgressItemChangedNotificationFxn(mFunctions.Add(Callback([this] { ShowJob(); })));
    ShowJob();
}

void StatusLine::ShowJob()
{
    bool const isRunning = !mJob->IsComplete();
    mText.SetValue(isRunning ? L"Exporting " + mJob->GetTitle() : mJob->GetStatusMessage());
    mBar.SetProgress(ULong32(mJob->GetValue()), ULong32(mJob->GetMaxValue()));
    mBar.UI_Show(isRunning);
    mCancel.UI_Show(isRunning);
}

} // namespace shotlist
