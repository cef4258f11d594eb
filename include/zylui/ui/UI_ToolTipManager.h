#pragma once

#include "zylui/ui/UI_ToolTip.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::ui {

// Owns the one tool tip on the screen and knows when and how long tips are shown. Times are in
// seconds.
class ZYLUI_API UI_ToolTipManager {
public:
    UI_ToolTipManager() = default;
    UI_ToolTipManager(UI_ToolTipManager const&) = delete;
    UI_ToolTipManager& operator=(UI_ToolTipManager const&) = delete;

    static float GetInitialDisplayDelay() { return sInitialDisplayDelay; }
    static void SetInitialDisplayDelay(float seconds) { sInitialDisplayDelay = seconds; }
    // From tip to tip within this time the next shows at once.
    static float GetReDisplayDelay() { return sReDisplayDelay; }
    static void SetReDisplayDelay(float seconds) { sReDisplayDelay = seconds; }
    static float GetDisplayTime() { return 5; }
    static float GetDisplayTime(UTF16String const& text); // longer texts stay longer

    bool GetTipsEnabled() const { return mTipsEnabled && mSuspendCount == 0; }
    void SetTipsEnabled(bool enabled) { mTipsEnabled = enabled; }
    float GetDisplayDelay() const;

    void DisplayTip(UTF16String const& text, UI_Node const* owner, Long32 width);
    void DisplayTip(boost::intrusive_ptr<UI_ToolTip> tip);
    void DisposeTip();
    bool OwnerOfDisplayedTip(UI_Node const* node) const;
    void ClearOwnerOfDisplayedTip();

    void RegisterForActivationChanges();
    void ApplicationActivationChanged(bool /*active*/) { DisposeTip(); }

private:
    friend class UI_Node;
    friend class UI_NodeManager;
    friend class UI_SuspendToolTips;

    static UI_ToolTipManager* Get(); // null without a node manager
    void DisposeTipIn_(UI_Node const& node); // when it belongs to the node or to something in it
    // Its tip stays away until the mouse is over something else.
    void Silence_(UI_Node const* owner) { mSilenced = owner; }
    bool IsSilenced_(UI_Node const* owner) const { return owner && owner == mSilenced; }
    void SuspendIncrement() { ++mSuspendCount; }
    void SuspendDecrement();

    static float sInitialDisplayDelay;
    static float sReDisplayDelay;

    bool mTipsEnabled = true;
    ULong32 mSuspendCount = 0;
    boost::intrusive_ptr<UI_ToolTip> mDisplayedTip;
    bool mShowsText = false; // beside the pointer, in a tip of our own
    utility::OS_Time mLastChange;
    bool mActivationRegistered = false;
    UI_Node const* mSilenced = nullptr; // compared only
};

// No tool tip shows while one of these lives.
class ZYLUI_API UI_SuspendToolTips {
public:
    UI_SuspendToolTips();
    ~UI_SuspendToolTips();
    UI_SuspendToolTips(UI_SuspendToolTips const&) = delete;
    UI_SuspendToolTips& operator=(UI_SuspendToolTips const&) = delete;
};

} // namespace zylui::ui
