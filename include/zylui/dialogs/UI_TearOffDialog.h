#pragma once

#include "zylui/controls/UI_ImageRadioButton.h"
#include "zylui/dialogs/UI_Dialog.h"

namespace zylui::controls {

class UI_RadioGroup;

// From a palette of tools to its owner, who then lets go of it.
class ZYLUI_API TearOffDialogCloseMessage : public ui::MessageT<ui::UI_Node> {
public:
    TearOffDialogCloseMessage(ui::UI_Node& dialog, bool isClosing)
        : MessageT(dialog)
        , mIsClosing(isClosing)
    {
    }

    bool IsClosing_() const { return mIsClosing; }

private:
    bool mIsClosing;
};

// A small window with a row of tools that was torn off a tool box. Its owner shows and keeps it. Of
// the callbacks, one gets a TearOffDialogCloseMessage and the other a UI_ButtonChangedMessage from
// each tool that is chosen. UI_Dialog.h says how the program's shortcuts go on working meanwhile.
class ZYLUI_API UI_TearOffDialog : public ui::UI_Dialog {
public:
    using TearOffTools = std::vector<boost::intrusive_ptr<UI_ImageRadioButton>>;

    UI_TearOffDialog(ui::MessageCallback close, ui::MessageCallback toolChanged,
        PointT<float> const& position, drawbot::SupplierInterface const* supplier,
        UTF16String const& title, TearOffTools& buttons, ui::UI_Node* parent, bool center,
        bool resizable, bool frameless);
    ~UI_TearOffDialog() override;

    void SetTools(TearOffTools const& buttons); // new ones, in place of the last
    void UpdateToolTip(int index, UTF16String const& text);

    // OS_Dialog
    void OnCloseButton() override;

private:
    ui::MessageCallback const mToolChanged;
    boost::intrusive_ptr<UI_RadioGroup> const mGroup;
    TearOffTools mTools;
    zylcore::utility::SharedFunctions<ui::MessageCallback> mCloseFunctions;
    Connections mHeard; // from the tools
};

} // namespace zylui::controls
