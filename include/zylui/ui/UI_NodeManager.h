#pragma once

#include "zylcore/objects/ScIncDec.h"
#include "zylcore/objects/ScopedPtr.h"
#include "zylcore/objects/SharedFunctions.h"
#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/platform/platform.h"
#include "zylui/ui/InteractionRegistry.h"

#include <boost/function.hpp>
#include <boost/intrusive_ptr.hpp>
#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <map>
#include <set>
#include <utility>
#include <vector>

namespace zylcore::threads {
class AsyncEventLoopAdaptor;
}
namespace zylui::controls {
enum EditTextAlignment : int;
class OS_EditText;
} // namespace zylui::controls
namespace zylui::drawbot {
enum ImageFileType : int;
class ImageInterface;
class SupplierInterface;
} // namespace zylui::drawbot
namespace zylui::utility {
class DrawbotImageResourceCache;
class OS_Menu;
class OS_ResourceManager;
class ResourceManager;
} // namespace zylui::utility

namespace zylui::ui {

class CustomSettingsManager;
class GestureCapture;
class InputCapture;
class KeyboardEvent;
class OS_Window;
class TouchCapture;
class UI_Node;
class UI_ToolTipManager;

// The one object for all that more than one node has to do with: who has the focus, the mouse and
// the captures, which window is modal, and the services that drawing and resources need. The host
// derives its own from OS_NodeManager, makes it before the first node and destroys it last.
//
// Nodes that it names are not kept alive; each node that leaves its tree or dies says so with
// ReplaceInAllCachedNodes().
class ZYLUI_API UI_NodeManager : private boost::noncopyable {
public:
    using ActivationChangedFunction = boost::shared_ptr<boost::function<void(bool frontmost)>>;
    using TextEditFocusChangedFunction = boost::shared_ptr<boost::function<void(bool focused)>>;
    using UserResizeFunction =
        boost::shared_ptr<boost::function<void(bool starting, UI_Node* node, bool fromWindow)>>;
    using EditTextCreationFunction = boost::shared_ptr<boost::function<void(
        Flags<ULong32> editFlags, controls::EditTextAlignment alignment, UI_Node* parent,
        boost::intrusive_ptr<UI_Node>& node, controls::OS_EditText*& editText)>>;

    class Scope_;
    class SuspendOSFocusUpdates;
    class SuspendMouseOverUpdates;
    class GroupingFocusChanges;
    class AddAndRemoveMouseEventFilterNode;
    class AddAndRemoveKeyboardEventFilterNode;
    class SetModalWindow;
    class SuspendOSMouseActivates;
    class NotifyUserResizing;

    static void Set(UI_NodeManager* manager) { S_NodeManagerP = manager; }
    static UI_NodeManager* Get(bool = false) { return S_NodeManagerP; } // null before and after
    static UI_NodeManager const* GetConst(bool = false) { return S_NodeManagerP; }

    // Services
    UI_ToolTipManager* GetToolTipManager() const { return mToolTipManager.Get(); }
    CustomSettingsManager* GetCustomSettingsManager() const { return mCustomSettings.Get(); }
    utility::ResourceManager const* GetResourceManager() const;
    utility::DrawbotImageResourceCache* GetDrawbotImageResourceCache() const;
    drawbot::ImageInterface* GetImage(drawbot::SupplierInterface const* supplier,
        UTF8String const& name, drawbot::ImageFileType type) const; // the image cache keeps it
    utility::InteractionRegistry& GetInteractionRegistry() { return mInteractionRegistry; }
    drawbot::SupplierInterface* GetOSDrawSupplier() { return mOSDrawSupplier.Get(); }
    drawbot::SupplierInterface const* GetOSDrawSupplier() const { return mOSDrawSupplier.Get(); }
    boost::shared_ptr<zylcore::threads::AsyncEventLoopAdaptor> GetExecutor() const;
    void TerminateDrawing(); // drops all cached images; for the host's shut-down

    // The scale of the interface. All that is open follows a new one. Dialogs fit their content
    // again; other windows keep their size in pixels until the host gives them another.
    ScaleMatrixT<float> const& GetScaleMatrix() const { return mScaleMatrix; }
    void SetScaleMatrix(ScaleMatrixT<float> const& matrix);

    // Rises with each drawing cache that a node stores.
    unsigned long long GetDrawbotCacheSeed() const { return mDrawbotCacheSeed; }
    void IncrementDrawbotCacheSeed() { ++mDrawbotCacheSeed; }

    void EnableMnemonics() { mMnemonicsEnabled = true; }
    void DisableMnemonics() { mMnemonicsEnabled = false; }
    bool IsMnemonicEnabled() const { return mMnemonicsEnabled; }

    void SetBlockDialogsFromStealingHotTextEditTextKeys(bool block) { mKeepsHotTextKeys = block; }
    bool IsBlockingDialogsFromStealingHotTextEditTextKeys() const { return mKeepsHotTextKeys; }

    Long32 GetUniqueTimerID() { return mNextTimerID--; } // from -2 down

    // Makes the native edit field of a text control, unless the host installed its own way.
    void CreateEditText(Flags<ULong32> editFlags, controls::EditTextAlignment alignment,
        UI_Node* parent, boost::intrusive_ptr<UI_Node>& node, controls::OS_EditText*& editText);
    void InstallEditTextCreationFunction(EditTextCreationFunction function);

    void UnregisterFunctions(); // drops callbacks that their owners emptied

    // Each cached node that is the old one, or lies in it if descendants are included, gives way to
    // the replacement.
    void ReplaceInAllCachedNodes(
        UI_Node const* oldNode, UI_Node* replacement, bool includeDescendants);
    void ReplaceWindowFocusNode(
        UI_Node const* oldNode, UI_Node* replacement, bool includeDescendants);
    void FlushCachedNodes();

    // Captures. One of the mouse and one of gestures at a time, one for each touch, all over one
    // view; a capture over another view cancels them. "Active" are those not cancelled.
    void BeginInputCapture(boost::intrusive_ptr<InputCapture> capture);
    void EndInputCapture(bool cancel);
    boost::intrusive_ptr<InputCapture> GetInputCapture() const;
    bool HasInputCapture() const;
    // Of any node when it is null
    boost::intrusive_ptr<InputCapture> GetActiveInputCapture(UI_Node const* node) const;

    void BeginTouchCapture(boost::intrusive_ptr<TouchCapture> capture);
    void EndTouchCapture(boost::intrusive_ptr<TouchCapture> capture, bool cancel);
    std::vector<boost::intrusive_ptr<TouchCapture>> GetTouchCaptures() const;
    std::vector<boost::intrusive_ptr<TouchCapture>> GetActiveTouchCapture(
        UI_Node const* node) const;
    boost::intrusive_ptr<TouchCapture> GetTouchCaptureForID(int touchID) const;
    bool HasTouchCapture() const;

    void BeginGestureCapture(boost::intrusive_ptr<GestureCapture> capture);
    void EndGestureCapture(bool cancel);
    boost::intrusive_ptr<GestureCapture> GetGestureCapture() const;
    bool HasGestureCapture() const;

    void EndActiveCaptures(bool cancel);
    bool HasCapture() const;
    UI_Node* GetCaptureView() const;

    // Filter nodes see events before the node that they are for, the newest first.
    void AddMouseEventFilterNode(UI_Node* node);
    void RemoveMouseEventFilterNode(UI_Node* node);
    void AddKeyboardEventFilterNode(UI_Node* node);
    void RemoveKeyboardEventFilterNode(UI_Node* node);
    bool DispatchPreKeyboardEvent(UI_Node* target, KeyboardEvent const& event);

    // Asks what is under the mouse for its cursor, such as after a change of the tool.
    bool DispatchCursorToMouseOverRootNode(Flags<unsigned char> const& modifiers);

    // Whether the key presses the control that has the focus
    bool CompareControlActivateShortcut(KeyboardEvent const& event) const;

    bool IsUpdatingFocus() const { return mUpdatingFocus > 0; }
    bool IsSuspendingOSFocusChanges() const { return mSuspendOSFocus > 0; }
    bool IsSuspendingMouseOverUpdates() const { return mSuspendMouseOver > 0; }
    bool IsGroupingFocusChanges() const { return mGroupingFocus > 0; }

    bool IsApplicationFrontmost() const { return mApplicationFrontmost; }
    void InstallApplicationActivationChangedFunction(ActivationChangedFunction function);
    void InstallTextEditFocusChangedFunction(TextEditFocusChangedFunction function);
    void NotifyTextEditFocusChanged(bool focused) const;

    // Modal windows, the innermost on top. Null stands for a dialog of the system.
    void PushModalWindow(OS_Window* window);
    void PopModalWindow(OS_Window* window);
    bool HasModalWindow() const;
    OS_Window* GetModalWindow() const;

    bool IsSuspendingOSMouseActivates() const { return !mSuspendedMouseActivates.empty(); }
    HWND GetSuspendOSMouseActivatePlatformWindow() const;

    // While the user resizes, nodes may put off their repainting until the end.
    void BeginUserResizing(UI_Node* node, bool fromWindow);
    void EndUserResizing(UI_Node* node, bool fromWindow);
    bool IsUserResizing() const { return mUserResizing > 0; }
    bool InvalidateNodeAfterUserResize(UI_Node const* node); // false: do it now
    void InstallUserResizeFunction(UserResizeFunction function);

    bool IsZYLPopupMenuOnscreen() const { return mPopupMenuOnscreen > 0; }

protected:
    UI_NodeManager();
    virtual ~UI_NodeManager();

    UI_Node* GetMouseOverLeafNode() const { return mMouseOverLeaf; }
    void SetMouseOverLeafNode(UI_Node* node) { mMouseOverLeaf = node; }
    UI_Node* GetMouseOverRootNode() const { return mMouseOverRoot; }
    void SetMouseOverRootNode(UI_Node* node) { mMouseOverRoot = node; }
    UI_Node* GetKeyboardFocusLeafNode() const;
    void SetKeyboardFocusLeafNode(UI_Node* node); // the old one becomes the previous one
    UI_Node* GetPreviousKeyboardFocusLeafNode() const;
    void SetPreviousKeyboardFocusLeafNode(UI_Node* node);

    void SetApplicationFrontmost(bool frontmost);
    void InvalidateResizedNodes();
    Long32 GetTooltipTimerID() const { return -1; }

private:
    friend class OS_Window;
    friend class UI_Node;
    friend ULong32 UI_DoPopupMenu(
        utility::OS_Menu&, UI_Node const&, RectT<float> const&, bool beside);
    friend ULong32 UI_DoContextMenu(utility::OS_Menu&, UI_Node const&, PointT<float> const&);

    // Nodes with the times when they were added, counted from 1
    using EventFilters_ = std::multimap<UI_Node*, unsigned long long>;

    // The mouse was in something that has gone. The node hears of it when the mouse moves.
    void InheritMouseOver_(UI_Node* node);

    void ForgetDyingNode_(UI_Node* node);
    void LeaveForNow_(); // the window with the focus, which comes back with the people

    static UI_NodeManager* S_NodeManagerP;

    ScaleMatrixT<float> mScaleMatrix{true};
    EventFilters_ mMouseFilters;
    EventFilters_ mKeyboardFilters;
    unsigned long long mAddedFilters = 0;
    UI_Node* mMouseOverLeaf = nullptr;
    UI_Node* mMouseOverRoot = nullptr;
    std::vector<HWND> mSuspendedMouseActivates;

    int mUpdatingFocus = 0; // these counters belong to the scopes
    int mSuspendOSFocus = 0;
    int mSuspendMouseOver = 0;
    int mGroupingFocus = 0;
    int mUserResizing = 0;
    bool mApplicationFrontmost = true;
    int mPopupMenuOnscreen = 0;

    zylcore::utility::ScopedPtr<UI_ToolTipManager> mToolTipManager;
    zylcore::utility::ScopedPtr<utility::OS_ResourceManager> mResourceManager;
    zylcore::utility::ScopedPtr<CustomSettingsManager> mCustomSettings;
    zylcore::utility::ScopedPtr<utility::DrawbotImageResourceCache> mImageCacheP0;
    std::set<boost::intrusive_ptr<UI_Node>> mInvalidateAfterResize;
    Long32 mNextTimerID = -2;

    zylcore::utility::SharedFunctions<ActivationChangedFunction> mActivationFunctions;
    zylcore::utility::SharedFunctions<TextEditFocusChangedFunction> mTextEditFocusFunctions;
    zylcore::utility::SharedFunctions<UserResizeFunction> mUserResizeFunctions;

    Flags<unsigned char> mLastModifiers;
    boost::shared_ptr<zylcore::threads::AsyncEventLoopAdaptor> mMainThread;
    bool mMnemonicsEnabled = false;
    bool mKeepsHotTextKeys = false;
    unsigned long long mDrawbotCacheSeed = 0;
    EditTextCreationFunction mEditTextCreation;
    zylcore::utility::ScopedPtr<drawbot::SupplierInterface> mOSDrawSupplier;
    utility::InteractionRegistry mInteractionRegistry;
    bool mMouseOverIsInherited = false;
};

// Nodes do not pass focus changes on to the system, which is the one who told them.
class ZYLUI_API UI_NodeManager::SuspendOSFocusUpdates : private zylcore::utility::ScIncDec<int> {
public:
    explicit SuspendOSFocusUpdates(UI_NodeManager* manager)
        : ScIncDec(&manager->mSuspendOSFocus)
    {
    }
};

// What is under the mouse stays as it is.
class ZYLUI_API UI_NodeManager::SuspendMouseOverUpdates : private zylcore::utility::ScIncDec<int> {
public:
    explicit SuspendMouseOverUpdates(UI_NodeManager* manager)
        : ScIncDec(&manager->mSuspendMouseOver)
    {
    }
};

// Makes one loss and one gain of all focus changes within it. The focus ends where it is then, or
// where it was if that is to be remembered.
class ZYLUI_API UI_NodeManager::GroupingFocusChanges : private boost::noncopyable {
public:
    GroupingFocusChanges(UI_NodeManager* manager, bool rememberFocus);
    virtual ~GroupingFocusChanges();

private:
    UI_NodeManager* mManager;
    zylcore::utility::ScopedPtr<zylcore::utility::ScIncDec<int>> mGrouping; // null when nested
    boost::intrusive_ptr<UI_Node> mFocus;
};

// Ends what its constructor began, unless the manager has gone before.
class ZYLUI_API UI_NodeManager::Scope_ : private boost::noncopyable {
protected:
    Scope_(UI_NodeManager* manager, boost::function<void()> end);
    virtual ~Scope_();

private:
    UI_NodeManager* mManager;
    boost::function<void()> mEnd;
};

class ZYLUI_API UI_NodeManager::AddAndRemoveMouseEventFilterNode : private Scope_ {
public:
    AddAndRemoveMouseEventFilterNode(UI_NodeManager* manager, UI_Node* node);
};

class ZYLUI_API UI_NodeManager::AddAndRemoveKeyboardEventFilterNode : private Scope_ {
public:
    AddAndRemoveKeyboardEventFilterNode(UI_NodeManager* manager, UI_Node* node);
};

class ZYLUI_API UI_NodeManager::SetModalWindow : private Scope_ {
public:
    SetModalWindow(UI_NodeManager* manager, OS_Window* window);
};

// Clicks do not activate windows; another program in front gives way to the given window.
class ZYLUI_API UI_NodeManager::SuspendOSMouseActivates : private Scope_ {
public:
    SuspendOSMouseActivates(UI_NodeManager* manager, HWND window);
};

class ZYLUI_API UI_NodeManager::NotifyUserResizing : private Scope_ {
public:
    NotifyUserResizing(UI_NodeManager* manager, UI_Node* node);
};

} // namespace zylui::ui
