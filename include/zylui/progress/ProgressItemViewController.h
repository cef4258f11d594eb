#pragma once

#include "zylui/progress/ProgressItem.h"
#include "zylui/ui/MessageT.h"

#include <boost/enable_shared_from_this.hpp>
#include <boost/weak_ptr.hpp>

namespace zylui::controls {
class UI_PictureButton;
class UI_StaticText;
} // namespace zylui::controls
namespace zylui::drawbot {
class SupplierInterface;
}
namespace zylui::ui {
class UI_SubView;
}

namespace zylui::utility {

class PacedProgressBar;

// What people see of one job: a bar, or a text while it doesn't run, and buttons to cancel and to
// pause it. Hold it by a shared_ptr before it is attached.
class ZYLUI_API ProgressItemViewController
    : public boost::enable_shared_from_this<ProgressItemViewController> {
public:
    using CancelFunction =
        boost::function<void(boost::shared_ptr<ProgressItemViewController> const)>;
    using PauseResumeFunction = boost::function<void(
        boost::shared_ptr<ProgressItemViewController> const, ProgressItem::ProgressState&)>;

    explicit ProgressItemViewController(drawbot::SupplierInterface const* supplier);
    virtual ~ProgressItemViewController();

    // Moves the controls into the parent, with a button for each function that is given. The
    // function for pausing leaves in the state what came of it.
    void AttachProgressItemControls(boost::intrusive_ptr<ui::UI_SubView> const& parent,
        CancelFunction const& cancel, PauseResumeFunction const& pauseResume, float value,
        float maximum, ProgressItem::ProgressState state, UTF16String const& statusMessage);
    void HideProgressItemControls(); // until the next report of a job that goes on

    // For the item's listeners, who may outlive the controller
    static void WeakRefToStrongRef_OnProgressValueChanged(
        boost::weak_ptr<ProgressItemViewController> const& controller,
        boost::intrusive_ptr<ProgressItem> const& item, UTF16String const& statusMessage);

private:
    friend class ProgressCategoryViewController;

    // A pause that the host keeps to himself lasts whatever the job reports.
    enum class Look_ { kHidden, kWaiting, kRunning, kPaused, kPausedByHost, kFinished };

    boost::intrusive_ptr<controls::UI_PictureButton> MakeButton_(
        char const* toolTip, void (ProgressItemViewController::*press)());
    void PlaceControls_(ui::UI_SubView& parent);
    bool HasKeyboardFocus_() const; // one of the buttons
    bool FocusCancelButton_(); // false when there is none to press

    void OnProgressValueChanged(
        boost::intrusive_ptr<ProgressItem> const& item, UTF16String const& statusMessage);
    void ShowReportedItem_();
    void OnProgressCanceled();
    void OnProgressPausedOrResumed();

    bool LooksPaused_() const { return mLook == Look_::kPaused || mLook == Look_::kPausedByHost; }
    bool ChangeLook_(Look_ look); // false when it was so before
    void SetLook_(Look_ look, UTF16String const& statusMessage);
    void Show_(float value, float maximum, ProgressItem::ProgressState state,
        UTF16String const& statusMessage);

    drawbot::SupplierInterface const* mSupplier;
    Connections mHeard;
    boost::intrusive_ptr<PacedProgressBar> mBar;
    boost::intrusive_ptr<controls::UI_StaticText> mStatusText;
    boost::intrusive_ptr<controls::UI_PictureButton> mCancelButton;
    boost::intrusive_ptr<controls::UI_PictureButton> mPauseResumeButton;
    ui::ConstMessageCallback mPlayIcon;
    ui::ConstMessageCallback mPauseIcon;
    CancelFunction mCancelFunction;
    PauseResumeFunction mPauseResumeFunction;
    boost::intrusive_ptr<ProgressItem> mReportedItem; // null until it reports
    UTF16String mReportedMessage;
    Look_ mLook = Look_::kHidden;
};

} // namespace zylui::utility
