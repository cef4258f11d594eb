#pragma once

#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/meters/UI_ProgressBar.h"
#include "zylui/progress/ProgressItem.h"

namespace shotlist {

using namespace zylui;
using namespace zylui::controls;

// The line below everything: a text, and how far a job in the background is
class StatusLine : public ui::UI_SubView {
public:
    StatusLine();

    void SetText(std::wstring const& text) { mText.SetValue(text); }
    void Follow(boost::intrusive_ptr<utility::ProgressItem> const& job); // in place of the last one

private:
    void ShowJob();

    boost::intrusive_ptr<utility::ProgressItem> mJob;
    zylcore::utility::SharedFunctions<utility::ProgressItem::ChangedFunction> mFunctions{true};
    UI_StaticText& mText;
    UI_ProgressBar& mBar;
    UI_TextButton& mCancel;
};

} // namespace shotlist
