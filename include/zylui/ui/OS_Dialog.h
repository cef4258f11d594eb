#pragma once

#include "zylui/ui/OS_ViewContainer.h"

#include <type_traits>

namespace zylui::ui {

class UI_DialogViewContainer;

// What a dialog opens over: the window that a node lies in, that of another toolkit, or nothing
struct DialogParent {
    DialogParent(HWND itsWindow = nullptr)
        : window(itsWindow)
    {
    }
    template <class Window, class = std::enable_if_t<std::is_convertible_v<Window, HWND>>>
    DialogParent(Window const& itsWindow) // an object of that toolkit
        : window(itsWindow)
    {
    }
    template <class Node, class = std::enable_if_t<std::is_convertible_v<Node*, UI_Node*>>>
    DialogParent(Node* itsNode)
        : node(itsNode)
    {
    }
    template <class Node>
    DialogParent(boost::intrusive_ptr<Node> const& itsNode)
        : node(itsNode.get())
        , keepAlive(itsNode)
    {
    }

    UI_Node* node = nullptr;
    HWND window = nullptr;
    boost::intrusive_ptr<UI_Node> keepAlive; // a window that closes takes those over it along
};

class ZYLUI_API OS_DialogBase {
public:
    explicit OS_DialogBase(HWND parentWindow)
        : mParentWindow(parentWindow)
    {
    }

protected:
    HWND mParentWindow;
};

// The native window of every dialog. Its content lives in a view container, which is a
// UI_DialogViewContainer and fills the window; sizes are those of the content.
//
// Nothing closes it but PostClose(). Subclasses call that in OnCloseButton(), for the close box,
// and in the container's post-close callback, for buttons, Return and Escape. Without that callback
// these two keys come to OnReturnKey() and OnEscapeKey(). A modal dialog has gone for people then,
// and its RunModal() returns when those that opened later have ended. It may be shown or run again.
// One that is closed before it opens for the first time ends at once.
class ZYLUI_API OS_Dialog : public OS_Window, public OS_DialogBase {
public:
    // Hosts may pass one, but all dialogs make the container themselves.
    using ViewContainerFactory =
        boost::function<OS_ViewContainer*(bool, drawbot::SupplierInterface const*)>;

    enum DialogFlag : ULong32 {
        kDialogModalFrame = 2,
        kDialogToolWindow = 4,
        kDialogPopup = 8, // above all others, never activated by a click, with a shadow
    };

    // A style of 0 is the usual one for the other arguments.
    OS_Dialog(UTF16String const& title, PointT<float> position, PointT<float> size, bool resizable,
        DialogParent parent, bool center, bool frameless, bool themedBackground,
        bool doubleBuffered, ULong32 style, Flags<ULong32> flags, ViewContainerFactory factory);
    ~OS_Dialog() override;

    // UI_Node
    void UI_HandleOSEvent(OS_Event* event) override;
    void UI_Show(bool show) override; // a modal dialog that its host hides is over

    // UI_Window
    void UI_PostClose() override; // a dialog whose window dies is closed

    virtual void RunModal(); // BeginModal(), ModalLoop() and, once it is closed, EndModal()
    virtual void BeginModal();
    virtual void ModalDuring(); // for hosts that run the message loop themselves
    virtual void EndModal();

    virtual void OnReturnKey() { }
    virtual void OnEscapeKey() { }
    virtual void OnCloseButton() { }

    virtual void PostClose();
    virtual void SetContentSize(PointT<float> size);

    virtual void ModalLoop(); // returns when the dialog is closed or hidden

    OS_Window* GetDialogParent() const { return UI_GetWindow(mParentWindow); }
    boost::intrusive_ptr<OS_ViewContainer> GetViewContainer() const;
    bool IsClosed() const { return mClosePosted; } // since it opened, or before it ever did
    void Center(); // over the parent window, else on the first screen

    // Limits of the content, in units as for SetContentSize(). UI_GetLocalRectF() has pixels.
    PointT<float> GetMinimumSize() const;
    void SetMinimumSize(PointT<float> size);
    PointT<float> GetMaximumSize() const;
    void SetMaximumSize(PointT<float> size);

protected:
    // OS_Window
    bool UI_PaintBackground(OS_Event* event) override;
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_NodeChanged(NodeChange change) override;

    RectT<Long32> GetMiddle_() const; // where Center() puts it
    void MoveIntoSight_(); // on the screen where most of it is

    virtual bool ActivatesWindowOnBeginModal() const { return true; }

private:
    friend class UI_DialogViewContainer;

    void PaintBehind_(drawbot::SurfaceInterface* content); // that has no background
    bool WasHidden_() const;
    void StandInFront_();
    void LetOthersStandInFront_();
    void GoIfLeft_();
    void EndRun_();

    static INT_PTR CALLBACK DialogProc_(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

    bool mClosePosted = false;
    bool mHasOpened = false;
    bool mRuns = false; // and has to be ended
    boost::intrusive_ptr<UI_DialogViewContainer> mViewContainer;
    bool mModal = false;
    bool mGoesWhenLeft = false; // it has ended, and people are still in it
    PointT<Long32> mMinimumSize{0, 0}; // of the content; where it is 0, that of the system counts
    PointT<Long32> mMaximumSize{0, 0};
    ScaleMatrixT<float> mScale{true}; // that its size was set with
};

} // namespace zylui::ui
