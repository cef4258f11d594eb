/*
 * Declares the window of the welcome screen, which hands out its parts so that the owner can
 * attach callbacks. The window knows no action ids: it passes keys to the handler and returns
 * buttons, and the owner decides what they do. Fill it first and then call UpdateLayout, since
 * button areas and the exit button are measured there.
 */
#pragma once

#include "ButtonArea.h"
#include "dialogs/PNGDrawingBackground.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_Divider.h"
#include "zylui/controls/UI_HotTextButton.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/UI_Dialog.h"

namespace zylui::sharedui {

// The window of the welcome screen with all that stands in it
class ZYLWelcomeDlogImpl : public ui::UI_Dialog {
public:
    using KeyHandler = boost::shared_ptr<boost::function<bool(ui::KeyboardEvent const&)>>;

    // Filled by position with eight strings of one type, so a new order of the fields must be
    // matched where the list is built, or texts trade places without a compile error.
    struct Texts {
        UTF16String title, topImage, bottomImage, exitButton, recentHeading;
        UTF16String rightTopHeading, rightBottomHeading, extraHeading;
    };

    // The parent must not be null, because its draw supplier is read for the base class.
    ZYLWelcomeDlogImpl(utility::ResourceManager const* resources, ui::OS_Window* parent,
        Texts const& texts, WelcomeDlgVersion version, float brightness);

    // Sees the keys before all others.
    void SetKeyHandler(KeyHandler const& handler) { mKeyHandler = handler; }

    ButtonArea* GetButtonArea(WelcomeDlgBtnPlace place) const; // null when there is none
    boost::intrusive_ptr<controls::UI_Checkbox> AddCheckbox(
        UTF16String const& label, bool checked, UTF16String const& toolTip);
    controls::UI_TextButton& GetExitButton() const { return *mExitButton; }

    void RemoveRecentFiles() { mHeader->DeleteChildren(); }
    boost::intrusive_ptr<controls::UI_HotTextButton> AddRecentFile(
        UTF16String const& text, UTF16String const& toolTip, drawbot::TextTruncation truncation);

    void UpdateLayout(bool positionWindow);

    // UI_Node
    bool UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // OS_Dialog
    void OnReturnKey() override;
    void OnEscapeKey() override; // nothing

protected:
    // UI_Node
    void UI_NodeChanged(NodeChange change) override;

private:
    using Heading = boost::intrusive_ptr<controls::UI_StaticText>;
    using Area = boost::intrusive_ptr<ButtonArea>;

    template <class Node> boost::intrusive_ptr<Node> Place(Node* node);
    Heading PlaceHeading(UTF16String const& text);
    Area PlaceArea(ButtonArea::Background background = ButtonArea::kWhite);
    void UseBrightness(float brightness);
    void LeaveRoomAbove();
    void LayOutRecentFiles();
    void LayOutCheckboxes();
    void LayOutRows(float width, float bottom);

    // One set of pictures, shared by the header, the footer and the button areas.
    ResourcePicturesP mPictures;
    // Set once in the constructor; it decides which of the parts below stay null.
    WelcomeDlgVersion mVersion;
    KeyHandler mKeyHandler;
    ui::UI_NodeManager::AddAndRemoveKeyboardEventFilterNode mKeyboardFilter;
    boost::intrusive_ptr<ui::Theme> mTheme; // with the brightness asked for
    // The program's count when mTheme was cloned. A different count there means that the clone is
    // out of date.
    unsigned long long mThemeChangeCount = 0;
    Connections mHeard;

    boost::intrusive_ptr<PNGDrawingBackground> mHeader; // holds the recent files
    Area mTiles; // in both looks
    boost::intrusive_ptr<PNGDrawingBackground> mFooter;
    boost::intrusive_ptr<controls::UI_TextButton> mExitButton;
    Heading mFirstHeading;
    boost::intrusive_ptr<ui::UI_SubView> mCheckboxes;

    // For rows; the extra ones may be missing even there.
    boost::intrusive_ptr<controls::UI_Divider> mDivider;
    Heading mRightTopHeading, mRightBottomHeading, mExtraHeading;
    // All null without rows, and the extra one also null without an extra heading, so test what
    // GetButtonArea returns.
    Area mAreas[5]; // by their WelcomeDlgBtnPlace
};

} // namespace zylui::sharedui
