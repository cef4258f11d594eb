#pragma once

#include "zylui/progress/ProgressItem.h"
#include "zylui/ui/UI_SubView.h"

namespace zylui::controls {
class UI_ProgressBar;
class UI_StaticText;
class UI_TextButton;
} // namespace zylui::controls

namespace shotlist {

// The line below everything: a text, and how far the job in the background is
class StatusLine : public zylui::ui::UI_SubView {
public:
    StatusLine();
    ~StatusLine() override;

    void SetText(std::wstring const& text);
    void Follow(boost::intrusive_ptr<zylui::utility::ProgressItem> const& job);

private:
    void ShowJob(std::wstring const& status);

    boost::intrusive_ptr<zylui::utility::ProgressItem> mJob;
    zylcore::utility::SharedFunctions<zylui::utility::ProgressItem::ChangedFunction> mFunctions{
        true};
    zylui::controls::UI_StaticText& mText;
    zylui::controls::UI_ProgressBar& mBar;
    zylui::controls::UI_TextButton& mCancel;
};

} // namespace shotlist
