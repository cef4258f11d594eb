#pragma once

#include "zylui/dialogs/UI_ArchivedDialog.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::controls {
class UI_ProgressBar;
class UI_StaticText;
class UI_TextButton;
} // namespace zylui::controls

namespace zylui::dialogs {

// Shows how far a job on the main thread has come and how long it will take, and lets people stop
// it:
//
//     dialog->BeginModal();
//     for (; done < total && !dialog->IsClosed(); ++done) { // closed by Cancel
//         Work(done);
//         dialog->SetProgress(done, total, UTF16String());
//         dialog->ModalDuring();
//     }
//     dialog->EndModal();
class ZYLUI_API UI_ProgressDialog : public ui::UI_ArchivedDialog {
public:
    UI_ProgressDialog(drawbot::SupplierInterface const* supplier, UTF16String const& title,
        UTF16String const& extraText, ui::DialogParent parent, bool frameless, bool cancellable);
    ~UI_ProgressDialog() override;

    // Finds the controls and shows the beginning of a job.
    void Initialize();

    // May be called for every small step. Without a text for the time left, it is estimated.
    void SetProgress(unsigned long current, unsigned long total, UTF16String const& timeText);
    void SetUnknownProgress();
    void ForceFinishProgress(); // the bar alone

    // Both from the next SetProgress() on
    void ShowTimeRemaining(bool show) { mShowTime = show; }
    void ShowPercentComplete(bool show) { mShowPercent = show; }

    void SetExtraText(UTF16String const& text);
    void SetCancelText(UTF16String const& text); // the button grows to the left
    void DisableCancelButton(bool disable); // and shows it

    // OS_Dialog
    void RunModal() override;
    void BeginModal() override;
    void OnReturnKey() override; // nothing
    void OnEscapeKey() override;
    void OnCloseButton() override;

protected:
    // OS_Dialog
    bool ActivatesWindowOnBeginModal() const override;

private:
    long long GetSecondsLeft_(unsigned long long current, unsigned long long total) const;

    boost::intrusive_ptr<controls::UI_TextButton> mCancelButton;
    boost::intrusive_ptr<controls::UI_ProgressBar> mBar;
    boost::intrusive_ptr<controls::UI_StaticText> mPercentField;
    boost::intrusive_ptr<controls::UI_StaticText> mTimeField;
    utility::OS_Time mStart;
    UTF16String mExtraText;
    bool mCancellable;
    bool mShowTime = true;
    bool mShowPercent = true;
    long long mEstimatedSeconds = 0;
    UTF16String mEstimate; // made anew when the seconds change
};

} // namespace zylui::dialogs
