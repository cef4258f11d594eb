#pragma once

#include "zylui/Mutable.h"
#include "zylui/containers/UI_TabItemBase.h"
#include "zylui/drawbot/ColorRGBA.h"

#include <optional>
#include <utility>

namespace zylui::controls {

class DrawTabItemParameters;
class UI_ControlChangedMessage;
class UI_PictureButton;
class UI_PictureSupplyMessage;
class UI_StaticImage;
class UI_TabTextControl;

// One tab of a well, as wide as its label needs. The well makes, places and changes it; setters
// called on the item itself leave its neighbours where they are.
//
// Gripper, close box and lock show on the front tab alone. A new tab shows the first two until it
// has been in front once.
class ZYLUI_API UI_TabItem : public UI_TabItemBase {
public:
    UI_TabItem(TabItemActionFunction actionFunction, UI_TabWell const& well, wchar_t const* text,
        bool canClose, bool showGripper);
    ~UI_TabItem() override;

    static float GetTabSpacing() { return 1; } // between two tabs
    static float GetPostTextWidth() { return 13; } // for the close box
    static float GetFontSize() { return 11; }
    static RectT<Long32> GetTabColorRect() { return {12, 6, 10, 10}; }

    UTF16String GetText() const;
    void SetText(wchar_t const* text);
    void SetToolTip(wchar_t const* text);
    drawbot::ColorRGBA GetTabColor() const { return mTabColor; } // clear without one
    void SetTabColor(drawbot::ColorRGBA color) { SetLook_(color, mTabColor); }
    bool HasTabColor() const { return mTabColor.GetAlpha() != 0; }

    bool IsFrontmost() const { return mFrontmost; }
    void SetFrontmost(bool frontmost); // for the well
    bool CanClose() const { return mCanClose; }
    void SetCanClose(bool canClose);
    bool IsMultitab() const; // in front, the label opens a menu of the owner
    void SetMultitab(bool multitab);
    bool IsLockable() const { return mLockable; }
    void SetLockable(bool lockable);
    bool GetLocked() const { return mLocked; }
    void SetLocked(bool locked) { SetLook_(locked, mLocked); }
    bool IsTabless() const { return mTabless; } // alone in its well it shows as a UI_SingleTab
    void SetTabless(bool tabless) { mTabless = tabless; }
    void SetWantsComeToFrontOnDrag(bool wants) { mWantsComeToFrontOnDrag = wants; }

    // The label is measured anew only when its text, its font or the scale has changed.
    float GetPreTextWidth() const;
    float GetTextWidth() const;
    RectT<float> UpdateRect(float left); // as wide as needed; answers the new frame

    // In pixels of the screen. A press in it is a kTabItemAction_Select with the pointer's place,
    // from which on an owner may drag the tab.
    RectT<Long32> GetGlobalGripperRect() const;

    static void Draw(DrawTabItemParameters const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    bool UI_HitTest(PointT<float> const& point) const override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_DoTimerNotify(Long32 id) override;
    void UI_ThemeUpdated(Flags<ULong32> flags) override;
    bool UI_WantsKeyboardFocusFromAdvance() const override; // of a well, one for all

    // UI_DragDropHandler. The tab takes no drop; it tells the owner of a drag that rests on it.
    bool UI_WantsDragDropEvents() const override { return mWantsComeToFrontOnDrag; }
    bool UI_HandleDragEnter(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;
    void UI_HandleDragLeave(datatransfer::OS_ReceiveData&) override
    {
        UI_RemoveTimer(mTimerID, true);
    }

    // AccessibleObject
    bool Acc_GetName(UTF16String& name) const override; // the text as it is now
    bool Acc_GetState(Flags<ULong32>& state) const override;
    bool Acc_IsSelected(bool& selected) const override;
    bool Acc_Select(Flags<ULong32> selection) override;

protected:
    friend class UI_TabTextControl;

    void DoCloseTab(UI_ControlChangedMessage* message);
    void DoLock(UI_ControlChangedMessage* message);
    void DoMultipanedPopup();
    void UpdateLockVisibility();

    void GetGripperImage(UI_PictureSupplyMessage* message) const;
    void GetCloseboxImage(UI_PictureSupplyMessage* message) const;
    void GetLockedImage(UI_PictureSupplyMessage* message) const;
    drawbot::ImageInterface const* GetImage(UTF8String const& name) const;

    UI_StaticImage* GetGripper() { return Mutable(std::as_const(*this).GetGripper()); }
    UI_StaticImage const* GetGripper() const;
    UI_PictureButton* GetClosebox() { return Mutable(std::as_const(*this).GetClosebox()); }
    UI_PictureButton const* GetClosebox() const;
    UI_PictureButton* GetLockButton() { return Mutable(std::as_const(*this).GetLockButton()); }
    UI_PictureButton const* GetLockButton() const;
    UI_TabTextControl* GetTextControl() { return Mutable(std::as_const(*this).GetTextControl()); }
    UI_TabTextControl const* GetTextControl() const;

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    friend class UI_TabWell;

    struct MeasuredText_ {
        UTF16String text;
        UTF16String fontName;
        PointT<float> scale; // of the interface
        float width;
    };

    float GetNeededWidth_() const
    {
        return GetPreTextWidth() + GetTextWidth() + GetPostTextWidth();
    }

    drawbot::ColorRGBA mTabColor{0, 0};
    bool mFrontmost = false;
    bool mLockable = false;
    bool mTabless = false;
    bool mLocked = false;
    bool mCanClose;
    bool mShowGripper;
    Long32 mTimerID;
    bool mWantsComeToFrontOnDrag = true;
    mutable std::optional<MeasuredText_> mMeasuredText;
    float mGivenWidth = 0; // when it was placed last
    Connections mHeard;
};

} // namespace zylui::controls
