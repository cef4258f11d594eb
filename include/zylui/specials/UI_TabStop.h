#pragma once

#include "zylui/controls/UI_ControlView.h"
#include "zylui/specials/TabStopClientInterface.h"

namespace zylui::ui {
class UI_Window;
}

namespace zylui::controls {

// A ruler on which people set tab stops: a press in its upper part sets one or takes hold of one, a
// drag moves it, and a drag out of the ruler removes it. Escape takes all of that back. A click on
// a stop, or a moment over it, opens a small popup with the ways to justify. All changes go to the
// client.
//
// With the focus, one stop is marked. The keys to the sides move it, with Shift ten units at once,
// and those up and down go to the one before it or behind it. The key that presses buttons
// justifies it in the next way, Insert sets another one, and Delete removes it.
class ZYLUI_API UI_TabStop : public UI_ControlView {
public:
    explicit UI_TabStop(boost::intrusive_ptr<TabStopClientInterface> client = nullptr);
    ~UI_TabStop() override;

    void SetClientInterface(boost::intrusive_ptr<TabStopClientInterface> client);

    // Of the stops that are set from now on
    void SetJustificationTool(TabStopInfo::JustificationType justification)
    {
        mJustificationTool = justification;
    }

    ui::UI_Window* GetJustificationPopupWindow();

    static void DrawTabStopMarker(
        drawbot::Drawbot* drawbot, TabStopInfo const& stop, float zoom, float top, bool white);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_DoTimerNotify(Long32 id) override;

    // AccessibleObject
    bool Acc_GetValue(UTF16String& value) const override;
    bool Acc_GetDescription(UTF16String& description) const override;

protected:
    // UI_Node
    void UI_MouseOverChanged() override;
    void UI_FocusChanged(ui::FocusChangeReason reason) override;

private:
    class TabInputCapture;
    class UI_JustifySelectionPopup;
    class UI_InnerJustifySelectionView;

    float GetZoom() const;
    bool HasTabStop_(int index) const; // the client may have fewer than before
    int IndexNearestPosition(float position) const;
    int FindTabStopAt_(float x) const; // -1 for none near
    int FindNextTabStop_(bool forward) const; // from the marked one. -1 for none
    RectT<float> GetRulerTopBounds() const { return UI_GetLocalRectF(false).SetHeight(12); }
    void AddATabStop(float position, TabStopInfo::JustificationType justification);
    void PutTabStop_(int index, TabStopInfo const& stop); // as the marked one
    void SetHoverIndex_(int index);

    void Hover_(float x);
    bool ChangeByKey_(ui::KeyboardEvent const& event);

    bool ShowJustificationPopup();
    void HideJustificationPopup();
    bool JustificationPopupIsShown() const;
    bool KeepJustificationPopup_(); // as long as it is in use
    void Justify_(TabStopInfo::JustificationType justification); // as chosen in the popup

    void DrawScale_(drawbot::Drawbot* drawbot) const;
    static void DrawMarker_(drawbot::Drawbot* drawbot, TabStopInfo const& stop, float zoom,
        float top, drawbot::ColorRGBA const& color);

    boost::intrusive_ptr<TabStopClientInterface> mClient;
    int mHoverIndex = -1; // of the stop that the mouse is over, or that the press or keys are about
    TabStopInfo::JustificationType mJustificationTool = TabStopInfo::kJustifyLeft;
    boost::intrusive_ptr<UI_JustifySelectionPopup> mPopup; // from its first use on
};

} // namespace zylui::controls
