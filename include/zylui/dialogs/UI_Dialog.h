#pragma once

#include "zylui/dialogs/UI_DialogViewContainer.h"
#include "zylui/ui/OS_Dialog.h"

namespace zylui::ui {

// A window that asks something. Its controls go into GetViewContainer(), and two of them end it:
//
//     boost::intrusive_ptr<UI_Dialog> const dialog(new UI_Dialog(supplier, L"Scene", {0, 0},
//         {300, 120}, /*resizable=*/false, parent, /*center=*/true));
//     dialog->GetViewContainer()->ChildPushBack(field); // all with a frame, and shown
//     dialog->GetViewContainer()->ChildPushBack(ok);
//     dialog->GetViewContainer()->ChildPushBack(cancel);
//     ok->SetWantsKeyboardFocus(true); // so that Tab reaches it
//     dialog->SetButtons(ok, cancel);
//     dialog->RunModal();
//     if (dialog->GetResponse() == UI_DialogViewContainer::kResponseOK)
//         Rename();
//
// With UI_Show(true) in place of RunModal() it is a palette, beside which people go on. After a
// click there it has the keys. Return in a field closes it, too, unless
// SetTextEditReturnClosesDialog(false). Escape takes back what they type, also where the palette
// stays.
//
// The program's shortcuts go on working in a palette where a view of the main window is a filter
// (UI_NodeManager::AddAndRemoveKeyboardEventFilterNode) and takes them in UI_DoPreKeyboardEvent().
// That hears all keys first. While UI_TextEditControlHasFocus(), it takes only those that mean
// nothing in a text, such as Ctrl+S, but not Delete or Ctrl+Z. While
// UI_NodeManager::GetModalWindow() is a dialog, it takes none.
//
// Who closes what: the buttons, Return, Escape and the close box call DefaultCloseOk() or
// DefaultCloseCancel(). These set the response and ask the post-close callback, which may keep the
// dialog open, or call them itself. Unless it stays open, they call PostClose(), once, which ends
// RunModal(). A palette stays in view until its owner, in that callback, hides it or lets go of it.
//
// A dialog with a node identifier of its own remembers where people left it, in programs that have
// called PrefManager::Initialize(): set the identifier and the size first, then call Position(). It
// notes the place when it closes as above, or with its owner. A host that hides its palette by
// itself calls SavePosition() before.
class ZYLUI_API UI_Dialog : public OS_Dialog {
public:
    using Response = UI_DialogViewContainer::Response;
    using ViewContainerFactory = // never called, see OS_Dialog
        boost::function<UI_DialogViewContainer*(bool, drawbot::SupplierInterface const*)>;

    UI_Dialog(drawbot::SupplierInterface const* supplier, UTF16String const& title,
        PointT<float> position, PointT<float> const& contentSize, bool resizable,
        DialogParent parent, bool center, bool frameless = false, bool themedBackground = true,
        bool doubleBuffered = true, ULong32 style = 0,
        Flags<ULong32> const& flags = Flags<ULong32>(),
        ViewContainerFactory const& factory = ViewContainerFactory());

    // Return and Escape press them too.
    void SetOkButton(boost::intrusive_ptr<controls::UI_Button> button);
    void SetCancelButton(boost::intrusive_ptr<controls::UI_Button> button);
    void SetButtons(boost::intrusive_ptr<controls::UI_Button> ok,
        boost::intrusive_ptr<controls::UI_Button> cancel);
    void SetOkButtonOnFocus() { mContainer->SetOkButtonOnFocus(); }
    void SetCancelButtonOnFocus() { mContainer->SetCancelButtonOnFocus(); }

    Response GetResponse() const { return mContainer->GetResponse(); }

    // The callback answers true to keep the dialog open, or when it has hidden it.
    void SetPostCloseCallback(UI_DialogViewContainer::PostCloseCallback const& callback)
    {
        mContainer->SetPostCloseCallback(callback);
    }
    void SetDialogVisibilityChangedCallback(NotifyFunction const& callback)
    {
        mContainer->SetDialogVisibilityChangedCallback(callback);
    }
    void SetTextEditReturnClosesDialog(bool closes)
    {
        mContainer->SetTextEditReturnClosesDialog(closes);
    }
    void AllowUnmodifiedEnterAndReturnKeys(bool allow)
    {
        mContainer->AllowUnmodifiedEnterAndReturnKeys(allow);
    }

    void Position(); // where people left it, else over its parent
    void SavePosition() const;

    // Who has the focus at first, else the container chooses. A node that can't take it leaves it
    // to the next one.
    boost::intrusive_ptr<UI_Node> GetInitialFocus() const { return mInitialFocus; }
    void SetInitialFocus(boost::intrusive_ptr<UI_Node> node) { mInitialFocus = node; }

    // UI_Node
    bool UI_SupportsDrawbot() const override { return true; }
    drawbot::SupplierInterface const* UI_GetDrawSupplier() const override;
    bool UI_GainKeyboardFocus(FocusChangeReason reason) override;

    // UI_Window
    void UI_SetTitle(UTF16String const& title) override;
    void UI_DuringClose() override;

    // AccessibleObject
    bool Acc_GetName(UTF16String& name) const override; // its title
    bool Acc_GetRole(accessibility::Role& role) const override;

    // OS_Dialog
    void OnReturnKey() override;
    void OnEscapeKey() override;
    void OnCloseButton() override;

    virtual void SetResponse(Response response); // closes nothing
    virtual void DefaultCloseOk();
    virtual void DefaultCloseCancel();

protected:
    // What people press ends here, whichever way. Only their owner closes it while he is still
    // answering the same press.
    void PeopleAnswer_(Response response);

    // UI_Node
    void UI_NodeChanged(NodeChange change) override;

private:
    void Close_(Response response);
    bool HasPlaceOfItsOwn_() const;

    drawbot::SupplierInterface const* mSupplier;
    UTF16String mTitle;
    Connections mHeard;
    UI_DialogViewContainer* mContainer = nullptr; // the window's
    boost::intrusive_ptr<UI_Node> mInitialFocus;
    enum class Use_ : unsigned char { None, Shown, HadFocus } mUse = Use_::None; // since it opened
};

} // namespace zylui::ui
