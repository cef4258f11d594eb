// What screen readers hear of a panel: its controls, and the rows of those that have any. A control
// goes by its number, which counts from 1.

#include "platform/accessibility/window_object.h"
#include "platform/dialogs/panel.h"

#include <algorithm>

namespace platform {

// Speaks for the whole panel if mNumber is 0, otherwise for one control. A row has no object of
// its own: its list's Speaker is asked with the row as child id. What Ask finds is passed on;
// where it finds nothing, the window's own answers or an error stand in.
class Panel::Speaker : public WindowObject {
public:
    Speaker(HWND window, LONG id)
        : WindowObject(window, id)
        , mNumber(id > 0 ? static_cast<std::size_t>(id) : 0)
    {
    }

    HRESULT get_accParent(IDispatch** parent) override
    {
        return mNumber ? AccessibleObjectFromWindow(
                   mWindow, DWORD(OBJID_CLIENT), IID_IDispatch, reinterpret_cast<void**>(parent))
                       : WindowObject::get_accParent(parent);
    }
    HRESULT get_accChildCount(LONG* count) override
    {
        auto* const panel = FindPanel();
        *count = !panel ? 0
            : mNumber   ? static_cast<LONG>(panel->mControls[mNumber - 1]->GetRowCount())
                        : static_cast<LONG>(panel->mControls.size());
        return panel ? S_OK : E_FAIL;
    }
    HRESULT get_accChild(VARIANT id, IDispatch** child) override
    {
        LONG count = 0;
        get_accChildCount(&count);
        *child = nullptr;
        // Without a panel the count is 0, so each id is refused here.
        if (id.vt != VT_I4 || id.lVal < 1 || id.lVal > count)
            return E_INVALIDARG;
        if (mNumber)
            return S_FALSE; // a row speaks through its list
        *child = Get<Speaker>(mWindow, id.lVal).detach();
        return S_OK;
    }
    HRESULT get_accName(VARIANT id, BSTR* name) override
    {
        auto const speech = Ask(id);
        return speech ? Tell(speech->name, name) : WindowObject::get_accName(id, name);
    }
    HRESULT get_accValue(VARIANT id, BSTR* value) override
    {
        auto const speech = Ask(id);
        return speech ? Tell(speech->value, value) : DISP_E_MEMBERNOTFOUND;
    }
    HRESULT get_accRole(VARIANT id, VARIANT* role) override
    {
        auto const speech = Ask(id);
        // With no speech but a living panel, the question was about the dialog itself.
        return speech     ? Tell(speech->role, role)
            : FindPanel() ? Tell(ROLE_SYSTEM_DIALOG, role)
                          : E_FAIL;
    }
    HRESULT get_accState(VARIANT id, VARIANT* state) override
    {
        auto const speech = Ask(id);
        return speech ? Tell(speech->state, state) : WindowObject::get_accState(id, state);
    }
    HRESULT get_accFocus(VARIANT* child) override
    {
        *child = {};
        auto* const panel = FindPanel();
        if (!panel || !panel->mFocused)
            return S_FALSE;
        auto const focused = panel->GetNumber(*panel->mFocused);
        // The focused control names its current row as a child id. 0 means the control itself,
        // which also suits controls without rows.
        if (mNumber == focused)
            return Tell(static_cast<LONG>(panel->mFocused->GetCurrentRow()), child);
        if (mNumber)
            return S_FALSE;
        child->vt = VT_DISPATCH;
        child->pdispVal = Get<Speaker>(mWindow, static_cast<LONG>(focused)).detach();
        return S_OK;
    }
    HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT id) override
    {
        auto const speech = Ask(id);
        if (!speech)
            return WindowObject::accLocation(left, top, width, height, id);
        POINT corner = GetOrigin(speech->place);
        ClientToScreen(mWindow, &corner);
        return Tell(MakeRect(corner, GetSize(speech->place)), left, top, width, height);
    }

private:
    Panel* FindPanel() const
    {
        // Looked up anew at each call, since a reader may hold this object longer than the window
        // lives.
        auto const window = FindWindow(mWindow);
        return window ? static_cast<Panel*>(window->control.get()) : nullptr;
    }
    // None: it is about the window, or that is gone.
    std::optional<PanelSpeech> Ask(VARIANT const& id) const
    {
        auto* const panel = FindPanel();
        // Ids that are negative or of another type count as 0, the object itself. The panel's
        // Speaker asked for child 2 thus speaks of control 2, while the Speaker of control 2 asked
        // for child 3 speaks of its row 3.
        auto const child =
            static_cast<std::size_t>(id.vt == VT_I4 ? std::max(id.lVal, LONG{0}) : 0);
        auto const number = mNumber ? mNumber : child;
        if (!panel || !number || number > panel->mControls.size())
            return {};
        auto const& control = *panel->mControls[number - 1];
        // A row past the end gives an empty speech and not none, so that the caller doesn't answer
        // for the window instead.
        if (mNumber && child)
            return child <= control.GetRowCount() ? control.SpeakRow(child) : PanelSpeech();
        auto speech = control.Speak();
        speech.place = control.GetPlace();
        // A control without a place or a role stays in the count, so that the numbers of the
        // others hold, but is marked invisible.
        speech.state |= !control.IsShown() || !speech.role ? STATE_SYSTEM_INVISIBLE : 0;
        speech.state |= control.TakesFocus() ? STATE_SYSTEM_FOCUSABLE : 0;
        speech.state |= panel->HasFocus(control) ? STATE_SYSTEM_FOCUSED : 0;
        return speech;
    }

    std::size_t const mNumber; // of the control; 0: the panel
};

LRESULT Panel::AnswerScreenReader(LONG object) const
{
    // Positive ids are the control numbers that TellScreenReader puts into its events;
    // OBJID_CLIENT is the panel. Other objects get 0, which is no object.
    bool const isControl = object > 0 && static_cast<std::size_t>(object) <= mControls.size();
    if (!isControl && object != OBJID_CLIENT)
        return 0;
    return LresultFromObject(IID_IAccessible, 0, WindowObject::Get<Speaker>(mWindow, object).get());
}

std::size_t Panel::GetNumber(PanelControl const& control) const
{
    // A control that is not in the list gets one more than their count, a number that Ask and
    // AnswerScreenReader both turn away.
    auto const found = std::find(mControls.begin(), mControls.end(), &control);
    return static_cast<std::size_t>(found - mControls.begin()) + 1;
}

void Panel::TellScreenReader(DWORD event, PanelControl const& control) const
{
    // The event carries the control as object and its current row as child, so mCurrent of a list
    // has to be set before this is called.
    if (mWindow)
        NotifyWinEvent(event, mWindow, static_cast<LONG>(GetNumber(control)),
            static_cast<LONG>(control.GetCurrentRow()));
}

} // namespace platform
