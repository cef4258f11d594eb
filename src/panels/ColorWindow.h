#pragma once

#include "dialogs/SystemWindow.h"
#include "platform/dialogs/system_dialogs.h"
#include "zylui/controls/UI_Swatch.h"
#include "zylui/panels/UI_ColorPickerControlsContainer.h"

namespace zylui::sharedui {

// The window in which people choose a colour: the library's picker, with the colours that they keep
// below it.
class ColorWindow final : public dialogs::SystemWindow {
public:
    explicit ColorWindow(platform::ColourRequest& request);

    bool Choose(); // false: people gave up

private:
    COLORREF GetColor() const;
    void Keep();
    void ShowKept();

    platform::ColourRequest& mRequest;
    Connections mHeard;
    boost::intrusive_ptr<UI_ColorPickerControlsContainer> mPanel;
    std::vector<boost::intrusive_ptr<controls::UI_Swatch>> mKept;
};

bool ChooseColor(platform::ColourRequest& request);

} // namespace zylui::sharedui
