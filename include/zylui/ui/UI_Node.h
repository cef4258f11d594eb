#pragma once

#include "zylcore/objects/SharedFunctions.h"
#include "zylui/ui/AccessibleObject.h"
#include "zylui/ui/FocusChangeReason.h"
#include "zylui/ui/LayoutRecords.h"
#include "zylui/ui/UI_DragDropHandler.h"
#include "zylui/ui/UI_NodeBase.h"

#include <boost/any.hpp>
#include <boost/function.hpp>
#include <boost/shared_ptr.hpp>
#include <boost/weak_ptr.hpp>

#include <list>
#include <utility>
#include <vector>

namespace zylui::datatransfer {
class OS_DropTarget;
}
namespace zylui::drawbot {
class CacheInterface;
class Drawbot;
class PaintedArea;
class SupplierInterface;
class SurfaceInterface;
} // namespace zylui::drawbot

namespace zylui::ui {

class FocusKeeper;
class GestureEvent;
class KeyboardEvent;
class MouseEvent;
class MultiTouchEvent;
class OS_Event;
class PointerEvent;
class UI_NodeTimerData;
class UI_NodeTimerManager;
struct PathChange;

// One element of the interface: a window, a view, a control. A node has coordinates of its own,
// draws itself and then its children, and is offered the input that its children leave.
//
// Parents hold their children, children know their parent. Nodes are made with new. A window may
// also be a variable of the host, which calls SetNeverDelete() before anything holds it, as
// captures do.
//
// Any event handler, callback or notification may remove or destroy any node, the one that is
// called included: whoever touches a node after calling out keeps a reference to it.
class ZYLUI_API UI_Node : public UI_NodeBase,
                          public UI_DragDropHandler,
                          public accessibility::AccessibleObject {
public:
    enum StateFlag : ULong32 {
        kStateMouseOver = 2, // the mouse is over the node or something in it
        kStateSelfDisabled = 4,
        kStateParentDisabled = 8,
        // Is offered pointer events before its children, then again. The first time, a press has
        // not yet ended what people type elsewhere.
        kStateFiltersChildren = 16,
        kStateSuspended = 32,
    };
    enum NodeChange : int {
        kNodeChangeParent = 0,
        kNodeChangeGeometry = 1, // moved, resized or scaled
        kNodeChangeTransform = 2, // the scale of the interface is another
        kNodeChangeVisibility = 3,
        // A window took it in or let it go, or opened or closed. What comes into another view of a
        // window hears of its new parent only, with all that is in it.
        kNodeChangeNativeWindow = 4,
    };
    enum WindowActivation : int {
        kWindowActivated = 0,
        kWindowActivatedByClick = 1,
        kWindowDeactivated = 2,
    };
    enum CommitChangeReason : int {
        kCommitChangeReason_Cancel = 0,
        kCommitChangeReason_Commit = 1,
    };
    enum DrawCachePolicy : int {
        kDrawCacheAutomatic = 0, // when the drawing supplier prefers to
        kDrawCacheNever = 1,
        kDrawCacheAlways = 2,
        kDrawCacheAutomaticAlternate = 3, // the same, with the other cache preference
    };
    enum InvalidateFlag : ULong32 {
        kInvalidateKeepCaches = 1, // the nodes on the way up keep their drawing caches
    };
    enum UpdateFlag : ULong32 {
        kUpdateWindowNow = 1,
    };

    using NodePath = std::vector<UI_Node*>; // from the root down
    using ClipRects = std::vector<std::pair<UI_Node const*, RectT<float>>>;
    using ClientOSEventFunc = void (*)(OS_Event* event);

    // Callbacks on events see them before the node's own handler. Their answer counts only when
    // they set stop, and then it is the node's answer.
    template <class Event>
    using EventFunction =
        boost::shared_ptr<boost::function<bool(UI_Node* target, Event const& event, bool& stop)>>;
    template <class Event>
    using EventFunctions = zylcore::utility::SharedFunctions<EventFunction<Event>>;
    using CursorFunction = boost::shared_ptr<boost::function<bool(
        UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers, bool& stop)>>;
    using DrawFunction =
        boost::shared_ptr<boost::function<bool(UI_Node const*, drawbot::Drawbot*)>>;
    using TimerFunction = boost::shared_ptr<boost::function<bool(Long32 id)>>;
    using FocusChangedFunction =
        boost::shared_ptr<boost::function<void(UI_Node*, FocusChangeReason)>>;
    using BeforeFocusChangeFunction =
        boost::shared_ptr<boost::function<void(bool gaining, FocusChangeReason)>>;
    using CommitChangedFunction = boost::shared_ptr<boost::function<void(CommitChangeReason)>>;
    using NotifyFunction = boost::shared_ptr<boost::function<void()>>;

    UI_Node(); // needs the node manager
    ~UI_Node() override;

    // UI_Container
    void ChildAdded(boost::intrusive_ptr<UI_Node> child) override;
    void ChildRemoved(boost::intrusive_ptr<UI_Node>) override { UI_InvalidateAll(); }
    void ChildOrderChanged() override { UI_InvalidateAll(); }
    bool IsANode() const override { return true; }

    // ThemeClient
    void UI_SetThemeSupplier(ThemeSupplier supplier) override;
    void UI_ThemeUpdated(Flags<ULong32> flags) override;

    // AccessibleObject. A node that is not accessible is transparent: its accessible descendants
    // appear as children of the nearest accessible ancestor.
    bool Acc_GetParent(AccessibleObject** parent) override;
    bool Acc_GetChildCount(ULong32& count) const override;
    bool Acc_GetChildFromIndex(ULong32 index, AccessibleObject** child) override;
    bool Acc_GetGlobalLocation(RectT<Long32>& rect) const override;
    bool Acc_HitTest(PointT<Long32> const& point, AccessibleObject** hit) override;
    bool Acc_GetName(UTF16String& name) const override;
    bool Acc_GetValue(UTF16String&) const override { return false; }
    bool Acc_GetRole(accessibility::Role& role) const override;
    bool Acc_GetState(Flags<ULong32>& state) const override;
    bool Acc_IsFocused(bool& focused) const override;
    bool Acc_Select(Flags<ULong32> selection) override;
    void CreateAccessibilityProxy(accessibility::PlatformAccessibilityProxy& proxy) override;

    // The tree
    UTF8String const& UI_GetNodeID() const { return mNodeID; }
    void UI_SetNodeID(UTF8String const& id) { mNodeID = id; }
    UI_Container* UI_GetParentContainer() { return mParentContainer; }
    UI_Container const* UI_GetParentContainer() const { return mParentContainer; }
    UI_Node* UI_GetParentNode();
    UI_Node const* UI_GetParentNode() const;
    UI_Node* UI_GetRootNode();
    UI_Container* UI_GetRootContainer();
    NodePath UI_GetNodeParents(); // ends with this node
    std::vector<UI_Node const*> UI_GetNodeParents() const;
    UI_Node* UI_GetParentEventRecipientNode(); // the nearest ancestor with a native window
    UI_Node const* UI_GetParentEventRecipientNode() const;
    bool UI_IsChildOf(UI_Node const& ancestor) const;
    int UI_GetIndex() const; // -1 without a parent
    void UI_SetIndex(int index) { mIndex = index; } // the container's business
    ChildList::iterator UI_ChildFindFromID(UTF8String const& id); // children only
    ChildList::const_iterator UI_ChildFindFromID(UTF8String const& id) const;
    boost::intrusive_ptr<UI_Node> UI_ChildGetFromID(UTF8String const& id) const;
    virtual bool UI_IsSubView() const { return false; }

    // Geometry. Bounds are in the node's own coordinates, the frame in its parent's; global
    // coordinates are those of the screen.
    virtual ScaleMatrixT<float> UI_GetSelfToParentMatrix() const = 0;
    // A view may answer for points around its frame, too.
    virtual bool UI_HitTest(PointT<float> const& point) const;
    virtual RectT<Long32> UI_GetLocalRect(bool inParent) const = 0;
    virtual RectT<float> UI_GetLocalRectF(bool inParent) const = 0;
    virtual void UI_SetLocalRect(RectT<Long32> const& frame) = 0;
    virtual void UI_SetLocalRectF(RectT<float> const& frame) = 0;
    static ScaleMatrixT<float> UI_GetSelfToRootMatrix(UI_Node const& node);
    static ScaleMatrixT<float> UI_GetSelfToSpecificParentMatrix(
        UI_Node const& node, UI_Node const* ancestor);
    PointT<float> UI_LocalToGlobalF(PointT<float> const& point) const;
    RectT<float> UI_LocalToGlobalF(RectT<float> const& rect) const;
    PointT<Long32> UI_LocalToGlobal(PointT<Long32> const& point) const;
    RectT<Long32> UI_LocalToGlobal(RectT<Long32> const& rect) const;
    PointT<float> UI_GlobalToLocalF(PointT<float> const& point) const;
    RectT<float> UI_GlobalToLocalF(RectT<float> const& rect) const;
    PointT<Long32> UI_GlobalToLocal(PointT<Long32> const& point) const;
    RectT<Long32> UI_GlobalToLocal(RectT<Long32> const& rect) const;

    // Shown and enabled
    virtual void UI_Show(bool show) = 0;
    virtual bool UI_IsShown() const = 0;
    virtual bool UI_AreAllParentsVisible() const;
    void UI_Hide(bool hide) { UI_Show(!hide); }
    bool UI_IsHidden() const { return !UI_IsShown(); }
    virtual bool UI_IsDisabled() const; // by itself, through an ancestor or while suspended
    bool UI_IsEnabled() const { return !UI_IsDisabled(); }
    void UI_SetDisabled(bool disabled) { UI_SetDisabledBy_(kStateSelfDisabled, disabled); }
    void UI_SetEnabled(bool enabled) { UI_SetDisabled(!enabled); }
    // Waits for something else in its window, whatever its owner enables or disables meanwhile
    void UI_SetSuspended(bool suspended) { UI_SetDisabledBy_(kStateSuspended, suspended); }
    bool UI_GetSuspended() const { return mStateFlags.IsSet(kStateSuspended); }
    bool UI_GetSelfDisabled() const { return mStateFlags.IsSet(kStateSelfDisabled); }
    bool UI_GetParentDisabled() const { return mStateFlags.IsSet(kStateParentDisabled); }
    // The node alone: what is in it stays as it is.
    void UI_SetSelfDisabled(bool disabled) { UI_ChangeDisabledBy_(kStateSelfDisabled, disabled); }
    void UI_SetParentDisabled(bool disabled)
    {
        UI_ChangeDisabledBy_(kStateParentDisabled, disabled);
    }
    Flags<ULong32> UI_GetStateFlags() const { return mStateFlags; }
    void UI_SetStateFlags(Flags<ULong32> flags); // the node sees to all but kStateFiltersChildren

    // Repainting. A null rect is the whole node.
    virtual void UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags); // InvalidateFlag
    void UI_InvalidateAll() { UI_Invalidate(nullptr, Flags<ULong32>()); }
    virtual void UI_UpdateNow(Flags<ULong32> flags) = 0; // UpdateFlag
    virtual void UI_SetOpacity(float opacity) = 0;

    virtual bool UI_IsChild(boost::intrusive_ptr<UI_Node> node) const; // anywhere below
    virtual void UI_SetParent(UI_Container* parent); // the container's business
    ULong32 UI_GetParentChanges_() const { return mParentChanges; } // how often it came or went

    // Drawing
    virtual bool UI_SupportsDrawbot() const { return false; }
    // It may draw beyond the node's bounds, unless UI_SetClipToSelfEnabled(true).
    virtual void UI_Draw(drawbot::Drawbot* drawbot) const { UI_DispatchDrawToChildren(drawbot); }
    virtual void UI_NotifyBeforeFocusChangeWithOS(bool gaining, FocusChangeReason reason);
    virtual bool UI_UseDrawbotCache(drawbot::Drawbot* drawbot) const;
    virtual void UI_GetDrawSegments(std::vector<RectT<Long32>>& /*segments*/) const { }
    virtual drawbot::SupplierInterface const* UI_GetDrawSupplier() const; // null outside a window
    // Instead of UI_Draw when it answers true
    void UI_SetCustomDrawFunction(DrawFunction function) { mDrawFunction = function; }
    void UI_DispatchDraw(drawbot::Drawbot* drawbot) const;
    static void UI_DispatchDrawToChild(UI_Node const* child, drawbot::Drawbot* drawbot);
    static void UI_ClipToRect(RectT<float> const& rect, drawbot::Drawbot* drawbot);
    void UI_ClipToSelf(drawbot::Drawbot* drawbot) const;
    bool UI_GetClipToSelfEnabled() const { return mClipToSelf; }
    void UI_SetClipToSelfEnabled(bool clip) { mClipToSelf = clip; }
    DrawCachePolicy UI_GetDrawCachePolicy() const { return mDrawCachePolicy; }
    void UI_SetDrawCachePolicy(DrawCachePolicy policy);
    void UI_InvalidateDrawbotCache(bool keepOwn) const; // and those of all ancestors
    bool UI_PerformUserResizingDraw() const;

    // Pointer. Handlers answer whether they used the event. The target is the deepest node hit, and
    // null when a filtering node is asked first. The Pre handlers run while the node is registered
    // as an event filter with the node manager.
    //
    // Who lies around a text gets the presses in there first, such as a strip that they select. A
    // canvas that uses presses itself takes only those on it: target == this.
    virtual bool UI_DoPrePointerEvent(UI_Node* target, PointerEvent const& event);
    virtual bool UI_DoPointerEvent(UI_Node* target, PointerEvent const& event);
    virtual bool UI_DoPreMouseEvent(UI_Node* /*target*/, MouseEvent const&) { return false; }
    virtual bool UI_DoMouseEvent(UI_Node* /*target*/, MouseEvent const&) { return false; }
    // People press the target while they type in here. It may be the window, whose close box they
    // press. Those around may know better than that it ends the typing, as a dialog does for its
    // buttons.
    enum PressWhileTyping {
        kPressEndsTyping,
        kPressGivesUpTyping, // of which nobody hears then
        kPressIsOver, // they stay in a text that is refused
    };
    virtual PressWhileTyping UI_DoPressWhileTyping(UI_Node* target);
    virtual bool UI_DoMouseActivate() { return false; }
    virtual bool UI_DoCursor(UI_Node* /*target*/, PointT<float> const&, Flags<unsigned char>)
    {
        return false;
    }
    virtual bool UI_InvalidateOnMouseOverChange(bool /*isLeaf*/) const { return false; }
    virtual bool UI_IsMouseOver(bool leafOnly) const;
    static UI_Node* UI_GetMouseOverLeafNode();
    void UI_UpdateMouseOverState(MouseEvent const& event);
    bool UI_DispatchPointerEvent(PointerEvent const& event, bool skipNativeChildren);
    UI_Node& UI_GetPointerReceiver_(PointerEvent& event) { return *UI_GetPointerProxy(&event); }
    static bool UI_DispatchPointerEventToLeaf(
        UI_Node* node, UI_Node* target, PointerEvent const& event); // to the node alone
    void UI_AddCustomPointerEventFunction(EventFunction<PointerEvent> function);
    void UI_AddCustomMouseEventFunction(EventFunction<MouseEvent> function);
    void UI_AddCustomPreMouseEventFunction(EventFunction<MouseEvent> function);
    // What the functions of the node answer when one of them sets stop, else false
    static bool UI_DispatchCustomPointerEventToNode(
        UI_Node* target, boost::intrusive_ptr<UI_Node> node, PointerEvent const& event, bool& stop);
    static bool UI_DispatchCustomMouseEventToNode(
        UI_Node* target, boost::intrusive_ptr<UI_Node> node, MouseEvent const& event, bool& stop);
    static bool UI_DispatchCustomPreMouseEventToNode(
        UI_Node* target, boost::intrusive_ptr<UI_Node> node, MouseEvent const& event, bool& stop);
    void UI_SetCustomDoCursorFunction(CursorFunction function) { mCursorFunction = function; }
    CursorFunction& GetCustomDoCursorFunction() { return mCursorFunction; }

    // Keyboard. Events start at the node with the focus, the target, and rise to the root: first a
    // key, then the character that it types. So do those that people type into a field. Shortcuts
    // without Ctrl, such as Space or I, leave them alone while UI_TextEditControlHasFocus().
    virtual bool UI_DoPreKeyboardEvent(UI_Node* /*target*/, KeyboardEvent const&) { return false; }
    virtual bool UI_DoKeyboardEvent(UI_Node* /*target*/, KeyboardEvent const&) { return false; }
    static bool UI_DispatchKeyboardEvent(UI_Node* target, KeyboardEvent const& event);
    void UI_AddCustomKeyboardEventFunction(EventFunction<KeyboardEvent> function);
    void UI_AddCustomPreKeyboardEventFunction(EventFunction<KeyboardEvent> function);
    static bool UI_DispatchCustomKeyboardEventToNode(UI_Node* target,
        boost::intrusive_ptr<UI_Node> node, KeyboardEvent const& event, bool& stop);
    static bool UI_DispatchCustomPreKeyboardEventToNode(UI_Node* target,
        boost::intrusive_ptr<UI_Node> node, KeyboardEvent const& event, bool& stop);

    // The installed event functions themselves
    EventFunctions<PointerEvent>& GetCustomPointerEventFunctions() { return mPointerFunctions; }
    EventFunctions<MouseEvent>& GetCustomMouseEventFunctions() { return mMouseFunctions; }
    EventFunctions<MouseEvent>& GetCustomPreMouseEventFunctions() { return mPreMouseFunctions; }
    EventFunctions<KeyboardEvent>& GetCustomKeyboardFunctions() { return mKeyboardFunctions; }
    EventFunctions<KeyboardEvent>& GetCustomPreKeyboardFunctions() { return mPreKeyboardFunctions; }
    auto const& GetConstCustomPointerEventFunctions() const { return mPointerFunctions; }
    auto const& GetConstCustomMouseEventFunctions() const { return mMouseFunctions; }
    auto const& GetConstCustomPreMouseEventFunctions() const { return mPreMouseFunctions; }
    auto const& GetConstCustomKeyboardFunctions() const { return mKeyboardFunctions; }
    auto const& GetConstCustomPreKeyboardFunctions() const { return mPreKeyboardFunctions; }

    // Focus. One node of the program has it, the leaf; the leaf and its ancestors are the focus
    // path.
    virtual bool UI_InvalidateOnKeyboardFocusChange(bool /*isLeaf*/) const { return false; }
    virtual bool UI_WantsKeyboardFocus() const { return mWantsFocus; }
    virtual bool UI_WantsKeyboardFocusFromAdvance() const { return mWantsFocusFromAdvance; }
    virtual bool UI_GainKeyboardFocus(FocusChangeReason reason); // false when it went elsewhere
    virtual void UI_PrepareForKeyboardFocusFromAdvance(UI_Node* candidate);
    virtual void UI_LoseKeyboardFocus();
    virtual void UI_UpdateKeyboardFocusStateDueToLoss();
    virtual bool UI_HasKeyboardFocus(bool leafOnly) const;
    void UI_SetWantsKeyboardFocus(bool wants) { mWantsFocus = wants; }
    void UI_SetWantsKeyboardFocusFromAdvance(bool wants) { mWantsFocusFromAdvance = wants; }
    unsigned long long UI_GetTabOrderWeight() const { return mTabOrderWeight; }
    void UI_SetTabOrderWeight(unsigned long long weight); // children of lower weight come first
    UI_Node* UI_GetFirstFocusableChildNode();
    static UI_Node* UI_GetKeyboardFocusLeafNode();
    static UI_Node* UI_GetPreviousKeyboardFocusNode();
    static void UI_ClearPreviousKeyboardFocus();
    static bool UI_TextEditControlHasFocus();
    bool UI_DoAdvanceKeyboardFocus(UI_Node* target, KeyboardEvent const& event); // Tab
    void InstallFocusChangedFunction(FocusChangedFunction function);
    void NotifyFocusChanged(UI_Node* node, FocusChangeReason reason) const;
    void UI_SetNotifyBeforeChangingFocusWithOS(BeforeFocusChangeFunction function);

    // Timers repeat until removed, or until no one answers true to a tick. They run while the node
    // is in an open window, and begin anew in the next one. But there is none for a node that is in
    // no window, as in its constructor: install it when UI_NodeChanged() tells of a new parent. The
    // node chooses their identifiers; UI_NodeManager::GetUniqueTimerID() hands out free ones.
    virtual bool UI_DoTimerNotify(Long32 id);
    void UI_InstallTimer(float seconds, Long32 id); // again: in place of the one running
    bool UI_RemoveTimer(Long32 id, bool = false);
    void UI_InstallTimerNotifyFunction(TimerFunction function) { mTimerFunctions.Add(function); }
    virtual UI_NodeTimerManager* UI_GetTimerManager(bool existingOnly); // null in no window
    virtual UI_NodeTimerManager const* UI_GetTimerManager(bool existingOnly) const;

    // The system's mouse capture of the window around the node
    virtual void UI_SetCapture() = 0;
    virtual void UI_ReleaseCapture() = 0;
    virtual bool UI_ReceivesEventsFromOS() const = 0; // has a native window of its own

    // Tool tips. Parts that a node paints have one each when its UI_DoMouseEvent() sets the tip as
    // the mouse moves. Whether UI_GetToolTip() has one is asked when the mouse comes to the node.
    virtual UTF16String UI_GetToolTip() { return mToolTip; }
    virtual Long32 UI_GetToolTipWidth() const { return mToolTipWidth; }
    // A width of 0 keeps each line whole.
    virtual void UI_SetToolTip(UTF16String const& text, Long32 width = 400);
    bool UI_GetToolTipAvoidsBounds() const { return mToolTipAvoidsBounds; }
    void UI_SetToolTipAvoidsBounds(bool avoids) { mToolTipAvoidsBounds = avoids; }
    UI_Node* UI_GetToolTipForDisplay(UI_Node* node) const; // whose tip serves the node
    bool UI_DisplayToolTip(bool immediately);
    void PostDisposeToolTipCleanup() const;

    virtual PointT<float> UI_GetRecommendedSize(drawbot::Drawbot*) const { return {0, 0}; }
    virtual void UI_SetDropTarget(datatransfer::OS_DropTarget*) { }

    // Ends an edit that is under way.
    virtual void CommitChangeTransaction(CommitChangeReason reason);
    void InstallCommitChangedNotifyFunction(CommitChangedFunction function);

    // Measure-and-place layout
    virtual void measure(orrivan::extents_t& extents);
    virtual void measure_vertical(orrivan::extents_t&, orrivan::place_data_t const&) { }
    virtual void place(orrivan::place_data_t const& placement);
    virtual orrivan::place_data_t const& get_placement() const;

    virtual void SetUserData(boost::any const& data) { mUserData = data; }
    virtual boost::any const& GetUserData() const { return mUserData; }

    virtual float GetViewScaleFactor() const { return 1; }

    void UI_InstallSizeChangedNotifyFunction(NotifyFunction function);
    void UI_InstallDisabledStateChangedNotifyFunction(NotifyFunction function);
    void UI_DispatchNodeChange(NodeChange change); // to the node and all below

    // For native messages that nothing handled, instead of the system's own handling
    ClientOSEventFunc UI_GetClientOSEventFunc() const { return mClientOSEventFunc; }
    void UI_SetClientOSEventFunc(ClientOSEventFunc function) { mClientOSEventFunc = function; }

    boost::weak_ptr<void> UI_GetLife() const; // for a WeakNode

    static void TurnOffDebugValidations() { } // they are cheap enough for every build

protected:
    // Something happened to the node. Overrides call the base.
    virtual void UI_ActivationChanged(WindowActivation activation);
    virtual void UI_SizeChanged(RectT<float> const& bounds); // or texts take other room now
    virtual void UI_DisabledStateChanged();
    virtual void UI_NodeChanged(NodeChange change);
    virtual void UI_TellChildren(NodeChange change); // which is one for them, too

    virtual void UI_HandleOSEvent(OS_Event* event) = 0;
    virtual bool UI_DispatchCursor(
        PointT<float> const& point, Flags<unsigned char> modifiers, bool skipNativeChildren);
    virtual bool UI_DispatchEvent(OS_Event* event) = 0; // true: the default handling must still run

    // Whether typed characters that the node leaves go on to its parent
    virtual bool UI_DispatchKeyboardCharEventToParent() { return true; }

    // The areas that native controls below this node paint themselves
    virtual void UI_GetOSControlClipRects(ClipRects* rects) const;

    virtual void UI_MouseOverChanged() { }
    virtual void UI_FocusChanged(FocusChangeReason reason) { NotifyFocusChanged(this, reason); }
    virtual void UI_SetKeyboardFocusWithOS() = 0;
    virtual void UI_ClearKeyboardFocusWithOS() { }
    virtual bool UI_IsDrawbotCacheValid(drawbot::SurfaceInterface const& surface) const;

    // Where the routing of a pointer event starts; may move the event there.
    virtual UI_Node* UI_GetPointerProxy(PointerEvent*) { return this; }

    // Whether this node's tool tip also serves a child without one
    virtual bool UI_DisplaysToolTipForChild(UI_Node const*) const { return false; }

    // How windows hand over what the system tells them
    static void UI_DispatchTouchEvent(MultiTouchEvent const& event);
    static void UI_MouseExited(MouseEvent const* event, UI_Node* window);
    static void UI_SetKeyboardFocusLeafNode(UI_Node* node) { node->UI_SetKeyboardFocusWithOS(); }
    bool UI_DispatchPossibleTimer(UI_NodeTimerData* timer);

    void UI_LeaveForNow(); // a window whose people go to another one

    // For what was hidden or disabled. If it is still so once the program goes on, the focus moves
    // on, and typing, presses and drags in it end.
    void UI_EndUse();
    void UI_RemoveAllTimers();

    // Around a change of the window, for the node and the views in it
    void UI_StopTimers();
    void UI_ResumeTimers();
    void UI_MoveTimers(UI_NodeTimerManager& from, UI_NodeTimerManager& to);

    // For what people do with the mouse at rest: the tip under it goes until that comes elsewhere.
    static void UI_SilenceToolTip();

    // Paints the children over the background, for windows. The node itself draws nothing.
    void UI_DispatchDrawFromRoot(drawbot::ColorRGBA const& background, drawbot::Drawbot* drawbot,
        bool throughIntermediateSurface) const;

    // The steps of painting, of routing and of following the mouse, for nodes that do some of it in
    // their own way
    void UI_DispatchDrawToChildren(drawbot::Drawbot* drawbot) const;
    void UI_DrawAndCache(
        drawbot::Drawbot* drawbot, bool asRoot, drawbot::ColorRGBA const* background) const;
    void UI_DrawSelf(
        drawbot::Drawbot* drawbot, bool asRoot, drawbot::ColorRGBA const* background) const;
    void UI_ClipOSControls(drawbot::Drawbot* drawbot) const;
    boost::intrusive_ptr<drawbot::CacheInterface> const& UI_GetDrawbotCache() const
    {
        return mDrawbotCache;
    }
    void UI_SetDrawbotCache(boost::intrusive_ptr<drawbot::CacheInterface> cache) const;
    unsigned long long UI_GetDrawbotCacheInvalidatedSeed() const { return mInvalidatedSeed; }
    static bool UI_DispatchPointerEventToTarget(
        UI_Node* node, PointerEvent const& event, bool skipNativeChildren);
    std::pair<bool, UI_Node*> UI_DispatchPointerEventTowardsLeaf(
        PointerEvent const& event, bool skipNativeChildren); // whether used, and the deepest hit
    bool UI_DispatchPointerEventTowardsRoot(UI_Node* target, PointerEvent const& event);
    static bool UI_DispatchPrePointerEvent(UI_Node* target, PointerEvent const& event);
    bool UI_DispatchCapturedMouseEvent(MouseEvent const& event);
    bool UI_DispatchCapturedGestureEvent(GestureEvent const& event);
    bool UI_DispatchCapturedTouchEvent(MultiTouchEvent const& event);
    bool UI_DispatchCapturedCursor(PointT<float> const& point, Flags<unsigned char> modifiers);
    std::pair<bool, UI_Node*> UI_DispatchCursorTowardsLeaf(
        PointT<float> const& point, Flags<unsigned char> modifiers, bool skipNativeChildren);
    bool UI_DispatchCursorTowardsRoot(
        UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers);
    static bool UI_DispatchCapturedKeyboardEvent(UI_Node* target, KeyboardEvent const& event);
    static bool UI_DispatchKeyboardEventToNode(
        UI_Node* node, UI_Node* target, KeyboardEvent const& event);
    static void UI_DispatchMouseOverStateToTarget(UI_Node* node, MouseEvent const& event);
    void UI_SetMouseOverLeafNode(MouseEvent const& event); // whose position is on the screen
    static void UI_DispatchMouseExitedToTarget(UI_Node* node, MouseEvent const* event);
    static void UI_InvalidateMouseOverNodes();
    static void UI_UpdateToolTipsAfterMouseOverChange();
    void UI_DispatchParentDisabledChange(bool fromSelf, bool disabled);

    // Does what has waited until the node is painted, such as a layout, whoever then paints it.
    virtual void PrepareToDraw_() const { }

private:
    friend class UI_Container;
    friend class UI_NodeManager;
    friend class FocusKeeper;
    friend class CaptureKeeper;

    struct HitResult_ {
        bool consumed;
        UI_Node* target; // the deepest node hit
        boost::intrusive_ptr<UI_Node> keepAlive;
    };

    // State
    void UI_SetDisabledBy_(StateFlag reason, bool disabled);
    void UI_ChangeDisabledBy_(StateFlag reason, bool disabled);

    static void UI_DrawWithin(
        drawbot::PaintedArea const& area, UI_Node const* child, drawbot::Drawbot* drawbot);

    // Pointer routing. The walks move the event into the coordinates of each node on their way.
    static bool UI_RoutePointerEvent_(UI_Node* node, PointerEvent& event, bool skipNativeChildren);
    bool UI_RouteUncapturedPointerEvent_(PointerEvent& event, bool skipNativeChildren);
    HitResult_ UI_RouteTowardsLeaf_(PointerEvent& event, bool skipNativeChildren);
    bool UI_RouteTowardsRoot_(UI_Node* target, PointerEvent& event);
    bool UI_OfferPointerEvent(UI_Node* target, PointerEvent const& event);

    // Cursor
    HitResult_ UI_OfferCursorTowardsLeaf_(
        PointT<float> const& point, Flags<unsigned char> modifiers, bool skipNativeChildren);
    bool UI_OfferCursor(
        UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers);

    // Mouse-over and tool tips
    static void UI_SetMouseOverState(bool over, MouseEvent const* event, PathChange const& path);
    bool UI_AwaitsToolTip() const;
    void UI_DoToolTipTimer();

    // Focus
    void UI_TakeKeyboardFocus(FocusChangeReason reason); // whether or not it wants that
    static void UI_SetKeyboardFocusState(
        bool focused, PathChange const& path, NodePath& changed, FocusChangeReason reason);
    static void UI_TellOfFocusWithin(UI_Container* container, bool focused);
    static void UI_DispatchFocusChange(NodePath const& changed, FocusChangeReason reason);

    std::list<UI_NodeTimerData*> mTimers; // looked up in the manager before use
    ClientOSEventFunc mClientOSEventFunc = nullptr;
    UI_Container* mParentContainer = nullptr;
    mutable int mIndex = -1; // as it was when somebody last asked
    Flags<ULong32> mStateFlags;
    UTF8String mNodeID;

    UTF16String mToolTip;
    Long32 mToolTipWidth = 0;
    bool mToolTipAvoidsBounds = false;

    bool mOnFocusPath = false;
    ULong32 mParentChanges = 0;
    zylcore::utility::SharedFunctions<TimerFunction> mTimerFunctions;
    zylcore::utility::SharedFunctions<FocusChangedFunction> mFocusChangedFunctions;
    zylcore::utility::SharedFunctions<NotifyFunction> mSizeChangedFunctions;
    zylcore::utility::SharedFunctions<NotifyFunction> mDisabledStateChangedFunctions;
    zylcore::utility::SharedFunctions<CommitChangedFunction> mCommitChangedFunctions;

    mutable boost::intrusive_ptr<drawbot::CacheInterface> mDrawbotCache;
    mutable unsigned long long mCachedThemeChangeCount = 0;
    mutable boost::intrusive_ptr<Theme> mCachedTheme; // that the cache was drawn with
    DrawCachePolicy mDrawCachePolicy = kDrawCacheAutomatic;
    bool mClipToSelf = false;
    bool mWantsFocus = false;
    bool mWantsFocusFromAdvance = false;
    mutable unsigned long long mInvalidatedSeed = 0; // the manager's at the last drop of caches
    DrawFunction mDrawFunction;

    EventFunctions<PointerEvent> mPointerFunctions;
    EventFunctions<MouseEvent> mMouseFunctions;
    EventFunctions<MouseEvent> mPreMouseFunctions;
    EventFunctions<KeyboardEvent> mPreKeyboardFunctions;
    EventFunctions<KeyboardEvent> mKeyboardFunctions;
    zylcore::utility::SharedFunctions<BeforeFocusChangeFunction> mBeforeFocusChangeFunctions;
    CursorFunction mCursorFunction;

    bool mPlaced = false;
    mutable orrivan::place_data_t mPlacement; // the frame until the first place()
    boost::any mUserData;
    unsigned long long mTabOrderWeight = 0;
    mutable boost::shared_ptr<void> mLife; // once there is a WeakNode
};

// The nearest ancestor that is a T. Without one the answer is null if that is allowed, else an
// error.
template <class T, class Node> T* FindParentNodeOfType(Node* node, bool allowNull)
{
    for (auto* parent = node->UI_GetParentNode(); parent; parent = parent->UI_GetParentNode()) {
        if (T* const found = dynamic_cast<T*>(parent))
            return found;
    }
    if (!allowNull)
        zylcore::utility::ThrowInvalidTypeConversion();
    return nullptr;
}

} // namespace zylui::ui
