#pragma once

#include "zylui/ui/UI_SubView.h"

#include <array>

namespace zylui::controls {
class UI_Slider;
class UI_StaticText;
class UI_TextButton;
} // namespace zylui::controls
namespace zylui::layout {
class SmartLayout;
}

namespace zylui::sharedui {

// What the code profiler has measured, five times a second while it is shown, with buttons to start
// and to reset it and a slider for its volume.
class ZYLUI_API CodeProfilerConsoleView : public ui::UI_SubView {
public:
    CodeProfilerConsoleView();
    ~CodeProfilerConsoleView() override;

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoTimerNotify(Long32 id) override;

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_NodeChanged(NodeChange change) override;

private:
    static constexpr std::size_t kColumnCount_ = 6;

    template <class Control, class... Arguments>
    boost::intrusive_ptr<Control> Add_(wchar_t const* toolTip, Arguments&&... arguments);
    void CreateControls();
    void BuildLayout();
    void UpdateLayout(RectT<float> const& bounds);
    void UpdateDisplayData();

    void ToggleProfiling();
    void UpdateStartStopButtonText();
    void OnVolumeChanged();
    void SetVolumeText(Long32 volume);

    UTF16String const& FitName_(UTF16String const& name);

    Long32 mTimerID;
    bool mRefreshes = false;
    std::array<boost::intrusive_ptr<controls::UI_StaticText>, kColumnCount_> mColumns;
    boost::intrusive_ptr<controls::UI_TextButton> mStartStopButton;
    boost::intrusive_ptr<controls::UI_TextButton> mResetButton;
    boost::intrusive_ptr<controls::UI_StaticText> mVolumeLabel;
    boost::intrusive_ptr<controls::UI_Slider> mVolumeSlider;
    Connections mHeard;
    boost::intrusive_ptr<layout::SmartLayout> mLayout; // null until it can be measured
    std::map<UTF16String, UTF16String> mFittedNames; // for the present width
};

} // namespace zylui::sharedui
