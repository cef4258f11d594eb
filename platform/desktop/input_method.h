#pragma once

#include "platform/desktop/input_relay.h"

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>

struct _xcb_xim_t;
struct _xcb_im_preedit_draw_fr_t;

namespace platform {

// Makes texts of keys as the user wishes, be it by dead keys or by whole words. Words come from
// another program, which may end at any moment, so nobody waits long for its answers.
class InputMethod {
public:
    // Reports the texts. Keys that are not for it go to the function.
    InputMethod(Display* display, Reports& reports, std::function<void(XKeyEvent const&)> giveBack);
    InputMethod(InputMethod const&) = delete;
    InputMethod& operator=(InputMethod const&) = delete;

    void BeginAnew();
    bool IsOpen() const { return mIsOpen; }
    bool IsIdle() const { return mDraft.empty() && mWaiting.empty() && !mAsked; }
    void SetWritingPlace(std::optional<POINT> place); // as Desktop's

    void Handle(XKeyEvent const& key);
    bool IsAnswering() const; // to a key, within a moment
    int GetConnection() const; // there is something to read when it must be polled
    void Listen();

private:
    using Context = unsigned short;

    // The method whose present context this is. What is said about a former one comes too late.
    static InputMethod* Find(void* self, Context context);

    void Proceed();
    void TellPlace(POINT place);
    void Forward(XKeyEvent const& key);
    void NoteAnswer();
    bool AwaitAnswer() const; // true: something has come
    void ReturnWaiting();
    std::wstring Read(char const* text, std::size_t size) const;
    void ChangeDraft(_xcb_im_preedit_draw_fr_t const& change);
    void EndDraft();
    void Lose();

    Display* const mDisplay;
    Reports& mReports;
    std::function<void(XKeyEvent const&)> const mGiveBack;
    std::unique_ptr<xcb_connection_t, void (*)(xcb_connection_t*)> mConnection;
    InputRelay mRelay;
    std::unique_ptr<_xcb_xim_t, void (*)(_xcb_xim_t*)> mServer;
    bool mIsOpen = false;
    bool mIsAsked = false; // and has not answered yet
    Context mContext = 0;
    bool mIsSpent = false; // the context; it still knows what was typed elsewhere
    bool mHasFocus = false; // the context
    Time mAsked = 0; // of the last key that it has not given back
    int mUnanswered = 0; // keys
    Clock::time_point mHeard; // when something came of a key, or the first was asked about
    long mWishedKeys = 0; // presses and releases, as X names them
    std::optional<POINT> mPlace; // where people write
    bool mIsPlaceTold = false;
    std::deque<XKeyEvent> mWaiting; // until all questions are answered
    std::wstring mDraft;
};

} // namespace platform
