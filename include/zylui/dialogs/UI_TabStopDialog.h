#pragma once

#include "zylui/dialogs/UI_ArchivedDialog.h"
#include "zylui/specials/TabStopClientInterface.h"

namespace zylui::controls {
class UI_OwnerDrawButton;
class UI_TabStop;
} // namespace zylui::controls

namespace zylui::dialogs {

// Edits the host's tab stops on a ruler, with a tool for each way to justify. The host's own stops
// change at once, so taking them back after Cancel is up to it.
class ZYLUI_API UI_TabStopDialog : public ui::UI_ArchivedDialog {
public:
    UI_TabStopDialog(boost::intrusive_ptr<controls::TabStopClientInterface> client,
        drawbot::SupplierInterface const* supplier, UTF16String const& title,
        PointT<float> const& position, int unused, ui::UI_Node* parent);
    ~UI_TabStopDialog() override;

private:
    using JustifyButton_ = boost::intrusive_ptr<controls::UI_OwnerDrawButton>;

    void AddJustifyButton_(char const* id, controls::TabStopInfo::JustificationType justification);
    void Choose_(controls::TabStopInfo::JustificationType justification);

    boost::intrusive_ptr<controls::UI_TabStop> mRuler;
    std::map<controls::TabStopInfo::JustificationType, JustifyButton_> mJustifyButtons;
    Connections mHeard;
};

} // namespace zylui::dialogs
